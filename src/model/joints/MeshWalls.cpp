/*
 * Turns imported wall meshes into straight bands, and bands into temporary walls for joints. The
 * constructor measures the meshes once and puts their boxes in a tree. Both queries find bands
 * through it, then work in a band's own coordinates, where x runs along it and y across it, from 0
 * to its thickness.
 */
#include "model/joints/MeshWalls.h"

#include "aecmath/Curves.h"
#include "aecmath/Precise.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "model/core/ItemIdSet.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Wall.h"
#include "model/storage/IObjectProvider.h"

namespace aec::drawing {

CMeshWalls::CMeshWalls(const IObjectProvider& model, const CItemIdSet& meshes, const CItemIdSet& levels,
                       const MbRect& area)
{
    std::vector<MbCube> boxes;
    // The bands keep plain pointers to the meshes and read their levels later, so the meshes must
    // outlive this object.
    for (const std::uint32_t id : meshes) {
        const auto* mesh = shapeCast<CIfcMeshShape>(model.get(id));
        if (!mesh || mesh->getTypeGuid() != ShapeTypes::Wall.guid || !levels.has(mesh->getLevelId()))
            continue;
        const auto thickness = mesh->getValue(MeshValue::Width);
        if (!thickness || !mesh->findModel())
            continue;
        const MbCube box = mesh->getLocalGabarit();
        if (!area.IsIntersect({box.pmin.x, box.pmin.y, box.pmax.x, box.pmax.y}))
            continue;
        const SPtr<MbContour> plan = mesh->getFootprintContour();
        if (plan->GetSense() < 0)
            plan->Inverse();
        const double sides[] = {plan->GetSegment(0)->GetMetricLength(), plan->GetSegment(1)->GetMetricLength()};
        const std::size_t along = sides[0] < sides[1];
        // The shorter of the first two sides has to match the width: sides of 200 and 5000 give
        // along = 1, and 200 is compared.
        if (!aecmath::isEqual(sides[1 - along], *thickness, aecmath::wallMeetingTolerance))
            continue;
        const MbCurve& side = *plan->GetSegment(along);
        m_bands.push_back({mesh, MbPlacement(side.GetStartPoint(), side.GetLimitTangent(1)), sides[along], *thickness,
                           MbRect1D(box.pmin.z, box.pmax.z)});
        // One box for each band, in the same order, as the tree answers with indices into m_bands.
        // Heights are flattened to 0, where the queries look.
        boxes.emplace_back(MbCartPoint3D(box.pmin.x, box.pmin.y, 0), MbCartPoint3D(box.pmax.x, box.pmax.y, 0));
    }
    m_boxes = aecmath::BoxTree(std::move(boxes));
}

std::vector<std::unique_ptr<CWall>> CMeshWalls::makeStandIns(const MbCartPoint& point, const CWall& member) const
{
    std::vector<std::unique_ptr<CWall>> walls;
    const double reach = member.getThickness(); // by which a wall may end before the joint or beyond it
    m_boxes.forEachAt({point.x, point.y, 0}, reach, [&](std::size_t index) {
        const Band& band = m_bands[index];
        const MbCartPoint place = point * band.placement.GetMatrixInto();
        // The point has to lie inside the band, not on a face: at a thickness of 200, y = 100
        // passes and y = 200 does not.
        if (band.mesh->getLevelId() != member.getLevelId() ||
            std::abs(place.y - band.thickness / 2) >= band.thickness / 2 - aecmath::wallMeetingTolerance)
            return;
        // An end within reach moves to the point: at length 5000 and reach 200, x = -150 gives a
        // baseline from -150 to 5000, and x = 2500 leaves both ends alone. If both ends of a short
        // band are within reach, the baseline has no length.
        const bool startsHere = std::abs(place.x) <= reach, endsHere = std::abs(place.x - band.length) <= reach;
        const MbCartPoint start(startsHere ? place.x : 0, place.y), end(endsHere ? place.x : band.length, place.y);
        auto wall = std::make_unique<CWall>(member.getHost());
        const ObjectIdentity& identity = band.mesh->getId();
        wall->setIdentity(identity.getItemId(), identity.getOrdinalId(), identity.getGuid());
        wall->setLevelId(member.getLevelId());
        wall->setElevationOffset(0);
        wall->setPlacement(MbPlacement3D(MbCartPoint3D(0, 0, band.heights.min)));
        wall->setHeight(band.heights.GetScale());
        wall->setThickness(band.thickness);
        wall->setAlignment(1);
        // The baseline runs through the point, and the offset keeps the body where the mesh is: y
        // = 50 at a thickness of 200 gives -50.
        wall->setOffset(place.y - band.thickness / 2);
        const MbMatrix from = band.placement.GetMatrixFrom();
        wall->setGlobalBaseline(aecmath::LineSegment(start * from, end * from));
        const bool liesOnMember = aecmath::hasCommonParts(wall->getGlobalBaseline(), member.getGlobalBaseline(),
                                                          aecmath::wallMeetingTolerance);
        if (!wall->isDegenerate() && !liesOnMember)
            walls.push_back(std::move(wall));
    });
    return walls;
}

bool CMeshWalls::touch(const MbCartPoint& point, std::uint32_t levelId) const
{
    bool found = false;
    m_boxes.forEachAt({point.x, point.y, 0}, aecmath::wallMeetingTolerance, [&](std::size_t index) {
        const Band& band = m_bands[index];
        // Faces and ends count here, where makeStandIns wants a point between the faces.
        const MbRect plan(0, 0, band.length, band.thickness);
        found |= band.mesh->getLevelId() == levelId &&
                 plan.Contains(point * band.placement.GetMatrixInto(), aecmath::wallMeetingTolerance);
    });
    return found;
}

} // namespace aec::drawing
