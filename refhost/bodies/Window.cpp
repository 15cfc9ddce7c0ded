/*
 * Models what fills a window opening: frames, panes and the sills inside and outside. Boards come
 * from the style, provided it is parametric, while the sills depend on the flags of the window
 * alone. Everything is first built in the coordinates of the wall construction and sorted into
 * groups, and a single move at the end brings all groups into the placement of the placeholder.
 */
#include "model/openings/Window.h"
#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Line.h"
#include "kernel/Solid.h"
#include "model/openings/WindowPlaceholderConstruction.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/bodies/Bodies.h"
#include "refhost/bodies/Joinery.h"

namespace refhost {

using namespace aec;
using drawing::Board;

namespace {

void addSills(const drawing::CWindow& window, const drawing::CWindowPlaceholderConstruction& construction,
              PlaceholderGeometry& geometry)
{
    constexpr double thickness = 30;
    const double bottom = window.getVerticalExtent().min;
    // The flag alone is not enough: without contours from the construction there is no inner sill
    // either.
    if (const auto sill = window.getFirstPlaceholderFlag() ? construction.getSillContours() : std::nullopt) {
        auto& solids = geometry.groups[PlaceholderGeometry::InnerSill];
        solids.push_back(aecmath::createExtrusionSolid(*sill->full, thickness, bottom, 0));
        // The crease hangs one thickness below the full sill: with the bottom at 900 they are
        // placed at 870 and 900.
        solids.push_back(aecmath::createExtrusionSolid(*sill->crease, thickness, bottom - thickness, 0));
    }
    if (window.getSecondPlaceholderFlag()) {
        const SPtr<MbContour> edge = construction.getFullOutwardSillBaseline(),
                              front = drawing::offsetContour(*edge, -construction.getOutwardSillLength());
        // The offset can fail and yield no curve; the outer sill is then left out.
        if (front) {
            const SPtr<MbContour> plan = edge->Duplicate();
            // The front runs the same way as the edge, so it is reversed to make one closed ring:
            // along the edge, across to the end of the front, back along the front and across to
            // the start.
            const SPtr<MbCurve> back = front->InverseDuplicate();
            plan->SegmentsAdd(new MbLineSegment(edge->GetEndPoint(), back->GetStartPoint()));
            plan->SegmentsAdd(back);
            plan->CloseByLineSeg();
            geometry.groups[PlaceholderGeometry::OuterSill].push_back(
                aecmath::createExtrusionSolid(*plan, thickness, bottom, 0));
        }
    }
}

} // namespace

std::unique_ptr<PlaceholderGeometry> makePlaceholder(const drawing::CWindow& window, const CWindowStyleDesc& style,
                                                     const IObjectProvider& objects, const IAecStyleSource& styles)
{
    const drawing::CWindowPlaceholderConstruction construction(style.liningDepth, window, objects);
    auto geometry = std::make_unique<PlaceholderGeometry>();
    if (style.isParametric()) {
        constexpr int mirrored = 2;
        const SPtr<MbContour> line = construction.getNearFaceContour();
        // The boards are laid along this line, so it has to be shifted before the first of them is
        // added.
        line->Move(construction.getExcessShift());
        const std::uint32_t color = getPlaceholderColor(style.materialId, styles, 0xFFFFFFFF);
        // Each cast keeps the low eight bits, so 0xFF7D8790 is split into 7D, 87 and 90 and the
        // top byte is dropped. A sash without a colour of its own takes that of the lining.
        const MbColor lining(std::uint8_t(color >> 16), std::uint8_t(color >> 8), std::uint8_t(color)),
            sash = findLeafColor(style, styles).value_or(lining), glass = style.glassColor.value_or(c_clearGlass);
        const CWindowStyleDesc shown = window.getOpeningSide() == mirrored ? style.makeMirroredStyle() : style;
        const CHoleParametricForm form = window.getRepresentation().form;
        auto &frames = geometry->groups[PlaceholderGeometry::Frames],
             &panes = geometry->groups[PlaceholderGeometry::Panes];
        for (const Board& board : drawing::makeBoards(shown, form, window.getVerticalExtent().min))
            if (board.part == Board::Pane)
                addBoard(panes, board, form.width, *line, glass);
            else
                addBoard(frames, board, form.width, *line, board.part == Board::Leaf ? sash : lining);
    }
    addSills(window, construction, *geometry);
    // This has to stay behind the boards and the sills, since whatever is added later would miss
    // the move.
    moveInto(getPlaceholderPlacement(window, style, objects), *geometry);
    return geometry;
}

// Gives the same placement that makePlaceholder moves its geometry into, as both start from the
// lining depth of the style and the lower end of the window. Change the two together.
MbPlacement3D getPlaceholderPlacement(const drawing::CWindow& window, const CWindowStyleDesc& style,
                                      const IObjectProvider& objects)
{
    return drawing::CWindowPlaceholderConstruction(style.liningDepth, window, objects)
        .makeLiningPlacement(window.getVerticalExtent().min);
}

} // namespace refhost
