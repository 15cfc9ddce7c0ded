#include "model/elements/Roof.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/PointTable.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

namespace {

using Index = MbPolygonShell::Index;

// What lies on the faces of a roof, up to the given height above them. Sides stand where a face has no neighbour.
SPtr<MbSolid> raiseFaces(const drawing::CRoof& roof, const IObjectProvider& objects, double height)
{
    const MbMatrix3D matrix = CAltitudeGetter(objects).getMatrix(roof);
    PointTable corners(Math::bodyPrecision);
    std::vector<std::vector<Index>> faces;
    std::set<std::pair<Index, Index>> edges;
    for (const auto& face : roof.getRoofData().faces) {
        std::vector<Index>& loop = faces.emplace_back();
        for (const SPtr<MbCurve>& edge : face->GetContours().front()->GetSegments())
            if (const Index corner = corners.Add(face->PointOn(edge->GetStartPoint()) * matrix);
                loop.empty() || (corner != loop.back() && corner != loop.front()))
                loop.push_back(corner);
        for (std::size_t i = 0; i < loop.size(); ++i)
            edges.emplace(loop[i], loop[(i + 1) % loop.size()]);
    }

    MbPolygonShell shell;
    shell.points = corners.GetPoints();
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

} // namespace

Bodies makeBodies(const drawing::CRoof& roof, const IObjectProvider& objects)
{
    if (!roof.getRoofData().isValid())
        return {};
    const SPtr<MbSolid> body = raiseFaces(roof, objects, roof.getVerticalThickness());
    return {body, cutByOpenings(body, roof, objects)};
}

SPtr<MbSolid> makeSpaceAbove(const drawing::CRoof& roof, const IObjectProvider& objects, double top)
{
    const double bottom = CAltitudeGetter(objects).getAltitude(roof) + roof.getZRange().min;
    return roof.getRoofData().isValid() && top > bottom ? raiseFaces(roof, objects, top - bottom + 1) : nullptr;
}

CItemIdSet addRoofCuts(const MbSolid& body, const IObjectProvider& objects, std::vector<SPtr<MbSolid>>& cuts)
{
    const MbCube box = body.GetGabarit();
    CItemIdSet roofs;
    for (const std::uint32_t id : objects.getIdsByType(drawing::CRoof::c_typeCode)) {
        const SPtr<MbSolid> above = makeSpaceAbove(*shapeCast<drawing::CRoof>(objects.get(id)), objects, box.pmax.z);
        const bool takesSomething = above && above->GetGabarit().IsIntersect(box) &&
                                    IsSolidsIntersection(body, MbMatrix3D::identity, *above, MbMatrix3D::identity);
        if (takesSomething && UnionResult(body, *above, bo_Difference)) {
            roofs.insert(id);
            cuts.push_back(above);
        }
    }
    return roofs;
}

} // namespace refhost
