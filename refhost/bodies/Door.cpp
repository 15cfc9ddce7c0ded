/*
 * Builds what stands in a door's opening, in one of two ways. If a model is found for the style,
 * copies of its solids become the lining and nothing else is made. Otherwise the style is broken
 * down into boards, which are raised along the offset contour of the opening, sorted into leaves
 * and groups, and at last moved into the coordinates of the placement.
 */
#include "model/openings/Door.h"
#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/openings/DoorPlaceholderConstruction.h"
#include "refhost/bodies/Bodies.h"
#include "refhost/bodies/Joinery.h"

namespace refhost {

using namespace aec;
using drawing::Board;

std::unique_ptr<PlaceholderGeometry> makePlaceholder(const drawing::CDoor& door, const CDoorStyleDesc& style,
                                                     const IObjectProvider& objects, const IAecStyleSource& styles)
{
    auto geometry = std::make_unique<PlaceholderGeometry>();
    // Without a material an export would paint them black.
    const auto color = style.materialId == c_emptyStyleId ? std::optional(MbColor(255, 255, 255)) : std::nullopt;
    if (const auto model = findModel(style, door, styles)) {
        for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*model)) {
            // Placing and colouring act on a copy, so the solid in the model stays as it is.
            const SPtr<MbSolid> copy = solid->Duplicate();
            copy->Transform(style.modelPlacement.GetMatrixFrom());
            // A colour that the solid brings along wins over the one derived from the style.
            if (!copy->GetColor())
                copy->SetColor(color);
            geometry->groups[PlaceholderGeometry::Lining].push_back(copy);
        }
        return geometry;
    }
    const drawing::CDoorPlaceholderConstruction construction(door, objects);
    const auto& faces = construction.getFaces();
    const SPtr<MbContour> line = construction.getOffsetContour();
    const CHoleParametricForm form = door.getRepresentation().form;
    const auto leafColor = findLeafColor(style, styles);
    for (const Board& board : drawing::makeBoards(style, form, faces.minLeftThickness + faces.minRightThickness,
                                                  door.getVerticalExtent().min, door.getOpeningSide() != 1)) {
        const auto add = [&](PlaceholderGeometry::Solids& solids, const std::optional<MbColor>& itsColor) {
            addBoard(solids, board, form.width, *line, itsColor);
        };
        // A leaf opens a new entry and a pane goes into the latest one, so a leaf must come before
        // its panes in the list of boards. The entry is made before addBoard runs and stays, with
        // an empty body, where there is no room for the board.
        if (board.part == Board::Leaf)
            add(geometry->leaves.emplace_back().body, leafColor ? leafColor : color);
        else if (board.part == Board::Pane)
            add(geometry->leaves.back().glazing, std::nullopt);
        else if (board.part == Board::Lining)
            add(geometry->groups[PlaceholderGeometry::Lining], color);
        else if (board.part == Board::Casing)
            add(geometry->groups[PlaceholderGeometry::Casing], color);
        else
            add(geometry->groups[PlaceholderGeometry::Transom],
                board.part == Board::Light ? style.glassColor.value_or(c_clearGlass) : color);
    }
    // Up to here the boards lie on the level. The way through a model returns earlier, as its
    // solids are placed by the style instead.
    moveInto(getPlaceholderPlacement(door, style, objects), *geometry);
    return geometry;
}

MbPlacement3D getPlaceholderPlacement(const drawing::CDoor& door, const CDoorStyleDesc&, const IObjectProvider& objects)
{
    // The lower end of the vertical extent is also what makeBoards gets above; the two have to
    // agree.
    return drawing::CDoorPlaceholderConstruction(door, objects).makePlaceholderPlacement(door.getVerticalExtent().min);
}

} // namespace refhost
