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

namespace {

constexpr double c_rail = 110; // of the frame round the pane of a leaf

// Leaves are flush with the side of the lining towards which they open: the right one, or the left one when they fold
// or slide.
void build(const CDoorStyleDesc& style, bool isFlipped, const Joinery& joinery, double wallThickness,
           PlaceholderGeometry& door)
{
    // Without a material an export would paint them black.
    const auto color = style.materialId == c_emptyStyleId ? std::optional(MbColor(255, 255, 255)) : std::nullopt;
    const double lining = style.lining.isPresent ? style.lining.thickness.value_or(0) : 0,
                 leafDepth = style.leaf.depth.value_or(40),
                 depth = std::max(style.lining.isPresent ? style.lining.depth.value_or(0) : 0, leafDepth),
                 threshold = style.threshold.isPresent ? style.threshold.thickness.value_or(0) : 0;
    const SPtr<MbContour> inside = joinery.makeOutline(lining, threshold);
    if (!inside)
        return;
    if (style.lining.isPresent)
        joinery.addFrame(door.groups[0], joinery.makeOutline(0, 0),
                         {joinery.makeOutline(lining, threshold > 0 ? threshold : -10)}, 0, depth, color);
    if (style.casing.kind == CDoorStyleDesc::Casing::Described) {
        const double width = style.casing.thickness.value_or(0), thickness = style.casing.depth.value_or(0);
        for (const double face : {-thickness, wallThickness})
            joinery.addFrame(door.groups[1], joinery.makeOutline(-width, 0), {joinery.makeOutline(0, -10)}, face,
                             face + thickness, color);
    }

    double top = 1;
    const MbRect box = joinery.makeOutline(0, 0)->GetGabarit();
    if (style.transom.kind != CDoorStyleDesc::Transom::None && style.transom.offset) {
        top = 1 - *style.transom.offset / box.Height();
        const double bar = style.transom.thickness.value_or(0) / box.Height();
        joinery.addBoard(door.groups[2], joinery.makePart({0, top, 1, top + bar}, *inside), 0, depth, color);
        joinery.addBoard(door.groups[2], joinery.makePart({0, top + bar, 1, 1}, *inside), depth / 2 - 4, depth / 2 + 4,
                         style.glassColor.value_or(c_glass));
    }
    for (const DoorLeafDesc& leaf : style.getLeafs()) {
        const double start = isFlipped ? 1 - leaf.end : leaf.start, end = isFlipped ? 1 - leaf.start : leaf.end;
        const SPtr<MbContour> outline = joinery.makePart({start, 0, end, top}, *inside);
        if (!outline)
            continue;
        PlaceholderGeometry::Leaf& body = door.leaves.emplace_back();
        const bool isGlazed = leaf.kind == eDoorLeafKind::Sliding || leaf.kind == eDoorLeafKind::Folding;
        const SPtr<MbContour> pane = isGlazed ? drawing::offsetContour(*outline, c_rail) : nullptr;
        const double near = isGlazed ? depth - leafDepth : 0, middle = near + leafDepth / 2;
        joinery.addFrame(body.body, outline, {pane}, near, near + leafDepth, color);
        joinery.addBoard(body.glazing, pane, middle - 4, middle + 4);
    }
}

} // namespace

std::unique_ptr<PlaceholderGeometry> makePlaceholder(const drawing::CDoor& door, const CDoorStyleDesc& style,
                                                     const IObjectProvider& objects, const IAecStyleSource& styles)
{
    auto geometry = std::make_unique<PlaceholderGeometry>();
    if (const auto model = findModel(style, styles)) {
        for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*model)) {
            const SPtr<MbSolid> copy = solid->Duplicate();
            copy->Transform(style.modelPlacement.GetMatrixFrom());
            geometry->groups[0].push_back(copy);
        }
        return geometry;
    }
    const drawing::CDoorPlaceholderConstruction construction(door, objects);
    const auto& faces = construction.getFaces();
    build(style, door.getOpeningSide() != 1, Joinery(door, construction.getOffsetContour()),
          faces.minLeftThickness + faces.minRightThickness, *geometry);
    moveInto(getPlaceholderPlacement(door, style, objects), *geometry);
    return geometry;
}

MbPlacement3D getPlaceholderPlacement(const drawing::CDoor& door, const CDoorStyleDesc&, const IObjectProvider& objects)
{
    return drawing::CDoorPlaceholderConstruction(door, objects).makePlaceholderPlacement(door.getVerticalExtent().min);
}

} // namespace refhost
