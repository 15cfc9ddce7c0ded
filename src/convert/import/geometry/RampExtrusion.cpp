/*
 * Recovers the measures of a ramp from the extruded solid that forms its body. The solid is
 * brought into the coordinates of the level, its profile is reduced to corner points, and the
 * direction of extrusion selects the reader: a horizontal one means that the profile is a side
 * view, a vertical one that it is the sloped rectangle itself. The readers return nothing for
 * shapes they don't know, and the entry function turns that into an exception. All comparisons of
 * coordinates share one tolerance.
 */
#include "convert/import/geometry/RampExtrusion.h"

#include "aecmath/Curves.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcProduct.h"
#include "kernel/Contour.h"
#include "model/elements/Ramp.h"

#include <optional>
#include <utility>

namespace aec {

namespace {

using drawing::eRampFormType;

// Files round their coordinates.
bool isSame(double a, double b)
{
    return std::abs(a - b) <= Math::bodyPrecision;
}

// The corners of the profile in space. None for one with arcs.
std::vector<MbCartPoint3D> getCorners(const MbContour& profile, const MbPlacement3D& placement)
{
    // Start points are enough, as each side of the closed profile ends where the next one starts.
    // The readers tell shapes apart by the number of corners, and an empty result makes the caller
    // throw.
    std::vector<MbCartPoint3D> corners;
    const SPtr<MbContour> sides = aecmath::getCombinedContour(profile);
    for (const SPtr<MbCurve>& side : sides->GetSegments()) {
        if (!side->IsStraight())
            return {};
        corners.push_back(placement.PointOn(side->GetStartPoint()));
    }
    return corners;
}

// A side view: X along the ramp, Y up.
struct SideView
{
    eRampFormType form;
    MbCartPoint begin, end; // of the surface, the low end first
    double thickness;
};

// The upright side of a wedge is its high end, and its third corner lies level with the foot of that.
std::optional<SideView> readTriangle(const std::vector<MbCartPoint>& corners)
{
    constexpr double thickness = 200; // of a slab, should the ramp become one
    // Tries each corner as the foot, with the other two in both roles, so neither the first corner
    // nor the sense of the outline matters. For (0, 0), (3000, 0), (3000, 400) the foot is the
    // second corner, the toe the first and the top the third. A wedge that hangs down fails, since
    // its top must be above the foot.
    for (size_t i = 0; i < 3; ++i)
        for (const auto& [toe, top] : {std::pair(corners[(i + 1) % 3], corners[(i + 2) % 3]),
                                       std::pair(corners[(i + 2) % 3], corners[(i + 1) % 3])})
            if (const MbCartPoint& foot = corners[i];
                isSame(toe.y, foot.y) && isSame(top.x, foot.x) && top.y > foot.y && !isSame(toe.x, foot.x))
                return SideView{eRampFormType::RampSolid, toe, top, thickness};
    return std::nullopt;
}

// Both ends are upright and equally high.
std::optional<SideView> readParallelogram(const std::vector<MbCartPoint>& corners)
{
    // The first round takes the sides ab and cd as the upright ends, the second one bc and da.
    for (size_t i = 0; i < 2; ++i) {
        const MbCartPoint &a = corners[i], &b = corners[i + 1], &c = corners[i + 2], &d = corners[(i + 3) % 4];
        // The differences keep their signs, so that both ends must run the same way round; equal
        // lengths alone would let a crossed outline pass.
        if (!isSame(a.x, b.x) || !isSame(c.x, d.x) || !isSame(b.y - a.y, c.y - d.y))
            continue;
        // The surface runs along the upper corners. With a (0, 0), b (0, -200), c (3000, 200) and
        // d (3000, 400) it goes from a to d, 200 thick.
        MbCartPoint low = a.y > b.y ? a : b, high = c.y > d.y ? c : d;
        if (isSame(low.y, high.y))
            continue;
        if (low.y > high.y)
            std::swap(low, high);
        return SideView{eRampFormType::RampThickened, low, high, std::abs(b.y - a.y)};
    }
    return std::nullopt;
}

std::optional<RampExtrusion> readAcross(const std::vector<MbCartPoint3D>& corners, const MbVector3D& way)
{
    // X is level and at a right angle to the extrusion, so it runs along the ramp. This needs a
    // horizontal way: the cross product of a vertical one would vanish.
    const MbPlacement3D view(way | MbVector3D::zAxis, MbVector3D::zAxis, corners.at(0));
    std::vector<MbCartPoint> seen;
    for (const MbCartPoint3D& corner : corners) {
        const MbCartPoint3D p = view.GetPointInto(corner);
        if (!isSame(p.z, 0)) // the profile isn't upright, or the way not at a right angle to it
            return std::nullopt;
        seen.push_back({p.x, p.y});
    }
    const auto side = seen.size() == 3 ? readTriangle(seen) : seen.size() == 4 ? readParallelogram(seen) : std::nullopt;
    if (!side)
        return std::nullopt;
    // The profile lies on one flank of the ramp; half the extrusion leads to the centre line.
    const MbCartPoint3D begin = view.PointOn(side->begin) + way / 2, end = view.PointOn(side->end) + way / 2;
    return RampExtrusion{.form = side->form,
                         .begin = {begin.x, begin.y},
                         .end = {end.x, end.y},
                         .elevation = begin.z,
                         .height = end.z - begin.z,
                         .width = way.Length(),
                         .thickness = side->thickness};
}

// Two sides of the rectangle are level; the ramp rises from one to the other.
std::optional<RampExtrusion> readUpright(const std::vector<MbCartPoint3D>& corners, const MbVector3D& way)
{
    // A right angle at the second corner and a fourth corner that completes the parallelogram make
    // a rectangle.
    if (corners.size() != 4 || !(corners[1] - corners[0]).Orthogonal(corners[2] - corners[1]) ||
        !corners[3].IsSame(corners[0] + (corners[2] - corners[1]), Math::bodyPrecision))
        return std::nullopt;
    // Two neighbouring sides are enough to test, since the opposite ones are parallel to them.
    for (size_t i = 0; i < 2; ++i) {
        const MbVector3D side = corners[i + 1] - corners[i];
        if (!isSame(side.z, 0))
            continue;
        // The opposite side runs backwards, hence the minus. With corners (0, 0, 0), (0, 1200, 0),
        // (3000, 1200, 400), (3000, 0, 400) the middles are (0, 600, 0) and (3000, 600, 400):
        // width 1200, height 400.
        MbCartPoint3D low = corners[i] + side / 2, high = corners[i + 2] - side / 2;
        // Then the whole rectangle is level, and the other pair of sides could not rise either.
        if (isSame(low.z, high.z))
            return std::nullopt;
        if (low.z > high.z)
            std::swap(low, high);
        // The surface is the upper face. Extruded up by 200, it starts 200 above the profile;
        // extruded down, it is the profile itself. The thickness is 200 both times.
        return RampExtrusion{.form = eRampFormType::RampThickened,
                             .begin = {low.x, low.y},
                             .end = {high.x, high.y},
                             .elevation = low.z + std::max(way.z, 0.0),
                             .height = high.z - low.z,
                             .width = side.Length(),
                             .thickness = std::abs(way.z)};
    }
    return std::nullopt;
}

} // namespace

RampExtrusion readRampExtrusion(const IfcProduct& product, const CIfcMappedSweptSolid& solid,
                                const MbPlacement3D& productOnLevel, const ifc::CIfcMeasureFactorsProvider& factors)
{
    // From the solid to the product first, then on to the level, so that heights count from the
    // level.
    const MbPlacement3D placement = solid.getSolidPlacement(factors) * productOnLevel;
    // The solid has to be an extruded one, as a revolved one gives null here.
    const double depth = ifc::requiredLength(product, solid.getExtrudedAreaSolid()->m_Depth, factors);
    const MbVector3D way = solid.getExtrusionDirection(placement) * depth;
    const SPtr<MbContour> profile = CIfcProfileDefImporter::importIfcProfileAsContour(*solid.getSweptArea(), factors);
    const std::vector<MbCartPoint3D> corners = getCorners(*profile, placement);
    const bool isUpright = way.Colinear(MbVector3D::zAxis);
    if (!isUpright && !way.Orthogonal(MbVector3D::zAxis))
        IFC_IMPORT_THROW(product, L"Unsupported direction of extrusion.");
    // Must come before the readers, which take the first corner for granted.
    if (corners.empty())
        IFC_IMPORT_THROW(product, L"Unsupported form of ramp.");
    const auto ramp = isUpright ? readUpright(corners, way) : readAcross(corners, way);
    if (!ramp)
        IFC_IMPORT_THROW(product,
                         isUpright ? L"Unsupported profile. Expect only a rectangle." : L"Unsupported form of ramp.");
    return *ramp;
}

} // namespace aec
