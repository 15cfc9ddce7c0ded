#include "model/elements/Roof.h"
#include "aecmath/Precise.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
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

bool isPartlyIn(const MbCurve& curve, const MbRegion& plan)
{
    constexpr double step = 100;
    const int count = 1 + int(curve.GetMetricLength() / step);
    for (int i = 0; i <= count; ++i)
        if (plan.PointLocation(curve.PointOn(std::lerp(curve.GetTMin(), curve.GetTMax(), double(i) / count))) !=
            loc_OutOfItem)
            return true;
    return false;
}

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

SPtr<MbSolid> makeSpaceAbove(const drawing::CRoof& roof, const IObjectProvider& objects, const MbCube& box)
{
    const std::unique_ptr<IModelObject> copy = roof.clone();
    auto& wider = *shapeCast<drawing::CRoof>(copy.get());
    std::vector<drawing::SlopeInfo> slopes = roof.getSlopesInfo();
    for (drawing::SlopeInfo& slope : slopes)
        slope.overhang += aecmath::wallMeetingTolerance;
    wider.setSlopesInfo(slopes);
    return raiseSpace(wider.getRoofData().isValid() ? wider : roof, objects, box);
}

CItemIdSet addRoofCuts(const MbSolid& body, const IObjectProvider& objects, std::vector<SPtr<MbSolid>>& cuts,
                       const std::vector<SPtr<MbCurve>>& sides)
{
    const MbCube box = body.GetGabarit();
    CItemIdSet roofs;
    for (const std::uint32_t id : objects.getIdsByType(drawing::CRoof::c_typeCode)) {
        const auto& roof = *shapeCast<drawing::CRoof>(objects.get(id));
        const auto outline = roof.getOutlineForExtents();
        if (!outline || !outline->GetGabarit().IsIntersect(getPlan(box)) ||
            CAltitudeGetter(objects).getAltitude(roof) + roof.getZRange().max <= box.pmin.z) // a roof below
            continue;
        const MbRegion plan(outline->Duplicate());
        if (!std::ranges::all_of(sides, [&](const SPtr<MbCurve>& side) { return isPartlyIn(*side, plan); }))
            continue;
        const SPtr<MbSolid> above = raiseSpace(roof, objects, box);
        const bool takesSomething = above && above->GetGabarit().IsIntersect(box) &&
                                    IsSolidsIntersection(body, MbMatrix3D::identity, *above, MbMatrix3D::identity);
        if (takesSomething && UnionResult(body, *above, bo_Difference)) {
            roofs.insert(id);
            cuts.push_back(makeSpaceAbove(roof, objects, box));
        }
    }
    return roofs;
}

} // namespace refhost
