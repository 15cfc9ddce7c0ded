#include "model/elements/Roof.h"
#include "aecmath/Precise.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Curve3D.h"
#include "kernel/PointTable.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/Floors.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

namespace {

using Index = MbPolygonShell::Index;

constexpr MbRect c_everywhere(-MB_MAXDOUBLE, -MB_MAXDOUBLE, MB_MAXDOUBLE, MB_MAXDOUBLE);

MbRect getPlan(const MbCube& box)
{
    return {box.pmin.x, box.pmin.y, box.pmax.x, box.pmax.y};
}

// What lies on the faces of a roof that reach into the plan, up to the given height above them. Sides stand where a
// face has no neighbour. Null without faces.
SPtr<MbSolid> raiseFaces(const drawing::CRoof& roof, const IObjectProvider& objects, double height, const MbRect& plan)
{
    const MbMatrix3D matrix = CAltitudeGetter(objects).getMatrix(roof);
    PointTable places(Math::bodyPrecision); // in plan, where neighbours have the same corners
    MbPolygonShell shell;
    std::vector<std::vector<Index>> faces;
    std::set<std::pair<Index, Index>> edges;
    for (const auto& face : roof.getRoofData().faces) {
        std::vector<MbCartPoint3D> outline;
        MbRect extent;
        for (const SPtr<MbCurve>& edge : face->GetContours().front()->GetSegments()) {
            const MbCartPoint3D& corner = outline.emplace_back(face->PointOn(edge->GetStartPoint()) * matrix);
            extent |= MbCartPoint(corner.x, corner.y);
        }
        if (!extent.IsIntersect(plan))
            continue;
        std::vector<Index>& loop = faces.emplace_back();
        for (const MbCartPoint3D& corner : outline) {
            loop.push_back(places.Add({corner.x, corner.y, 0}));
            if (loop.back() == shell.points.size())
                shell.points.push_back(corner);
        }
        for (std::size_t i = 0; i < loop.size(); ++i)
            edges.emplace(loop[i], loop[(i + 1) % loop.size()]);
    }

    if (faces.empty())
        return nullptr;
    const auto count = Index(shell.points.size());
    for (Index i = 0; i < count; ++i)
        shell.points.push_back(shell.points[i] + MbVector3D(0, 0, height));
    for (std::vector<Index>& loop : faces) {
        std::reverse(loop.begin(), loop.end());
        shell.AddFace(loop).tag.name = MbName(c_lowerRoofFaceName);
    }
    for (std::vector<Index>& loop : faces) {
        std::reverse(loop.begin(), loop.end());
        for (Index& corner : loop)
            corner += count;
        shell.AddFace(loop);
    }
    for (const auto& [from, to] : edges)
        if (!edges.contains({to, from}))
            shell.AddFace({from, to, to + count, from + count});
    return new MbSolid(std::move(shell));
}

// Also where it runs along the edge, beside which rounding may have put it. Its very ends may touch what is round a
// corner.
bool isPartlyIn(const MbCurve& curve, const MbRegion& plan)
{
    constexpr double step = 100;
    const double length = curve.GetMetricLength(), end = 2 * aecmath::wallMeetingTolerance / length;
    const int count = 1 + int(length / step);
    for (int i = 0; i <= count; ++i) {
        const double part = std::lerp(end, 1 - end, double(i) / count);
        if (plan.PointLocation(curve.PointOn(std::lerp(curve.GetTMin(), curve.GetTMax(), part)),
                               aecmath::wallMeetingTolerance) != loc_OutOfItem)
            return true;
    }
    return false;
}

// A roof as a wall below it sees it, with its heights in the building.
struct RoofPlan
{
    const drawing::CRoof& roof;
    MbRegion region;
    MbRect1D heights;

    // Whether the other one is as high and meets this one, as the roofs of twin houses do over the wall between them.
    bool goesOnIn(const RoofPlan& other) const
    {
        const auto isSame = [](double a, double b) { return std::abs(a - b) <= aecmath::wallMeetingTolerance; };
        return &roof != &other.roof && isSame(heights.min, other.heights.min) &&
               isSame(heights.max, other.heights.max) && (hasCornerIn(other) || other.hasCornerIn(*this));
    }

private:
    bool hasCornerIn(const RoofPlan& other) const
    {
        return std::ranges::any_of(region.GetOutContour()->GetSegments(), [&](const SPtr<MbCurve>& edge) {
            return other.region.PointLocation(edge->GetStartPoint(), aecmath::wallMeetingTolerance) != loc_OutOfItem;
        });
    }
};

// What lies below and above the openings that come out of a roof somewhere, in the height of the space above it.
std::vector<SPtr<MbSolid>> findWaysOut(const drawing::CRoof& roof, const IObjectProvider& objects, const MbSolid& above)
{
    const MbCube box = above.GetGabarit();
    MbMatrix3D down; // so that what is over the roof is over its underside
    down.Move({0, 0, -roof.getVerticalThickness()});
    std::vector<SPtr<MbSolid>> ways;
    for (const std::uint32_t id : roof.getOwnedIds())
        if (const auto* opening = shapeCast<COpening>(objects.get(id))) {
            const SPtr<const MbSolid> body = makeBodies(*opening, objects).finished;
            if (body && IsSolidsIntersection(*body, down, above, MbMatrix3D::identity))
                ways.push_back(makeFlatBody(*opening, {box.pmin.z - 1, box.pmax.z + 1}));
        }
    return ways;
}

// The outline of the lowest face.
SPtr<MbContour> getPlan(const MbSolid& body)
{
    const SPtr<MbContour> plan = new MbContour;
    for (std::size_t i = 0; i < body.GetFacesCount() && plan->GetSegmentsCount() == 0; ++i) {
        const SPtr<const MbFace> face = body.GetFace(i);
        if (!face->IsPlanar() || face->GetNormal().z > -0.5)
            continue;
        const MbLoop loop = face->GetLoop(0);
        for (std::size_t edge = 0; edge < loop.GetEdgesCount(); ++edge)
            plan->SegmentsAdd(loop.GetOrientedEdge(edge).GetCurve()->GetProjection({}));
    }
    return plan;
}

// Whether a corner of one lies a hair beside the other, as rounding parts what was drawn flush.
bool areNearlyFlush(const MbContour& a, const MbContour& b)
{
    const auto hasCornerBeside = [](const MbContour& outline, const MbContour& other) {
        return std::ranges::any_of(outline.GetSegments(), [&](const SPtr<MbCurve>& edge) {
            const double distance = other.DistanceToPoint(edge->GetStartPoint());
            return distance > Math::LengthEps && distance <= aecmath::wallMeetingTolerance;
        });
    };
    return hasCornerBeside(a, b) || hasCornerBeside(b, a);
}

// A roof that goes on a hair beyond its edges. Null when there is no such roof.
std::unique_ptr<IModelObject> widen(const drawing::CRoof& roof)
{
    std::unique_ptr<IModelObject> copy = roof.clone();
    auto& wider = *shapeCast<drawing::CRoof>(copy.get());
    std::vector<drawing::SlopeInfo> slopes = roof.getSlopesInfo();
    for (drawing::SlopeInfo& slope : slopes)
        slope.overhang += aecmath::wallMeetingTolerance;
    wider.setSlopesInfo(slopes);
    return wider.getRoofData().isValid() ? std::move(copy) : nullptr;
}

// The space above a roof, up to its edges.
SPtr<MbSolid> raiseSpace(const drawing::CRoof& roof, const IObjectProvider& objects, const MbCube& box)
{
    const double height = box.pmax.z - CAltitudeGetter(objects).getAltitude(roof) - roof.getZRange().min;
    const SPtr<MbSolid> above =
        roof.getRoofData().isValid() && height > 0 ? raiseFaces(roof, objects, height + 1, getPlan(box)) : nullptr;
    if (!above)
        return nullptr;
    const std::vector<SPtr<MbSolid>> waysOut = findWaysOut(roof, objects, *above);
    return waysOut.empty() ? above : UnionResult(*above, waysOut, bo_Difference);
}

} // namespace

Bodies makeBodies(const drawing::CRoof& roof, const IObjectProvider& objects)
{
    if (!roof.getRoofData().isValid())
        return {};
    const SPtr<MbSolid> body = raiseFaces(roof, objects, roof.getVerticalThickness(), c_everywhere);
    return {body, cutByOpenings(body, roof, objects)};
}

std::vector<SPtr<MbSolid>> makeSpacesAbove(const CItemIdSet& roofs, const IObjectProvider& objects, const MbSolid& body)
{
    std::vector<SPtr<const MbContour>> outlines{getPlan(body)};
    std::vector<const drawing::CRoof*> shapes;
    for (const std::uint32_t id : roofs)
        if (const auto* roof = shapeCast<drawing::CRoof>(objects.get(id)); roof && roof->getRoofData().isValid()) {
            shapes.push_back(roof);
            outlines.push_back(roof->getOutlineForExtents());
        }
    std::vector<SPtr<MbSolid>> spaces;
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        const bool isParted = std::ranges::any_of(
            outlines, [&](const SPtr<const MbContour>& other) { return areNearlyFlush(*outlines[i + 1], *other); });
        const std::unique_ptr<IModelObject> wider = isParted ? widen(*shapes[i]) : nullptr;
        spaces.push_back(
            raiseSpace(wider ? *shapeCast<drawing::CRoof>(wider.get()) : *shapes[i], objects, body.GetGabarit()));
    }
    return spaces;
}

CItemIdSet addRoofCuts(const MbSolid& body, const IObjectProvider& objects, std::vector<SPtr<MbSolid>>& cuts,
                       const std::vector<SPtr<MbCurve>>& sides)
{
    const MbCube box = body.GetGabarit();
    std::vector<RoofPlan> plans;
    for (const std::uint32_t id : objects.getIdsByType(drawing::CRoof::c_typeCode)) {
        const auto& roof = *shapeCast<drawing::CRoof>(objects.get(id));
        const auto outline = roof.getOutlineForExtents();
        if (!outline || !outline->GetGabarit().IsIntersect(getPlan(box)))
            continue;
        MbRect1D heights = roof.getZRange();
        heights.Move(CAltitudeGetter(objects).getAltitude(roof));
        if (heights.max > box.pmin.z) // else a roof below
            plans.push_back({roof, MbRegion(outline->Duplicate()), heights});
    }
    CItemIdSet roofs;
    for (const RoofPlan& plan : plans) {
        const auto isUnderRoof = [&](const SPtr<MbCurve>& side) {
            return isPartlyIn(*side, plan.region) || std::ranges::any_of(plans, [&](const RoofPlan& other) {
                       return plan.goesOnIn(other) && isPartlyIn(*side, other.region);
                   });
        };
        if (!std::ranges::all_of(sides, isUnderRoof))
            continue;
        const SPtr<MbSolid> above = raiseSpace(plan.roof, objects, box);
        const bool takesSomething = above && above->GetGabarit().IsIntersect(box) &&
                                    IsSolidsIntersection(body, MbMatrix3D::identity, *above, MbMatrix3D::identity);
        if (takesSomething && UnionResult(body, *above, bo_Difference))
            roofs.insert(plan.roof.getId());
    }
    std::ranges::move(makeSpacesAbove(roofs, objects, body), std::back_inserter(cuts));
    return roofs;
}

} // namespace refhost
