// A building is the same whichever way it stands, also when its corners were rounded.
#include "ifc2x3/IfcRoot.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "model/elements/Beam.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Room.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/openings/Hole.h"
#include "refhost/ExportedFile.h"
#include "refhost/SampleHouse.h"

#include <gtest/gtest.h>

using namespace aec;
using refhost::Project;

namespace {

// A turn about the origin that rounds the corners of what is laid out in plan to a grid.
struct Turn
{
    // The grid is in millimetres and must not be 0, since coordinates are divided by it.
    double angle, grid;

    MbMatrix3D getMatrix() const
    {
        MbMatrix3D matrix;
        matrix.Rotate(MbAxis3D(MbCartPoint3D(), MbVector3D::zAxis), angle);
        return matrix;
    }
    MbCartPoint apply(const MbCartPoint& point) const
    {
        const MbCartPoint3D turned = MbCartPoint3D(point.x, point.y, 0) * getMatrix();
        // With a grid of 0.01, 1234.567 becomes 1234.57. A coordinate moves by half a grid step at
        // most.
        return {std::round(turned.x / grid) * grid, std::round(turned.y / grid) * grid};
    }
    // Builds the element anew from its turned points instead of transforming the curve, so that
    // the rounding gets into the corners.
    aecmath::CElement2D apply(const aecmath::CElement2D& element) const
    {
        if (const SPtr<MbContour> contour = element.asContour()) {
            const SPtr<MbContour> turned = new MbContour;
            // Segments are turned one by one. Neighbours share an end point, which is rounded
            // alike for both, and so the contour stays connected.
            for (const SPtr<MbCurve>& segment : contour->GetSegments())
                turned->SegmentsAdd(apply(aecmath::Element2DFromCurve(segment)).curve());
            return aecmath::CElement2D(turned);
        }
        const MbCartPoint from = apply(element.beginPoint()), to = apply(element.endPoint());
        const SPtr<MbArc> arc = element.asArc();
        // A turn does not change the sense of an arc, so it is carried over. Whatever is neither a
        // contour nor an arc becomes a straight segment.
        return arc ? aecmath::ArcByCenter(from, apply(arc->GetCentre()), to, !arc->IsClockwise())
                   : aecmath::LineSegment(from, to);
    }
};

// What has no baseline hangs together, and so it goes in one step.
void turnPlaced(Project& project, const MbMatrix3D& matrix)
{
    // Works on a copy of the placement, which takes effect when it is set back.
    const auto turn = [&](auto* shape) {
        MbPlacement3D placement = shape->getPlacement();
        placement.Transform(matrix);
        shape->setPlacement(placement);
    };
    project.edit([&](ITransaction& model) {
        // The ids are copied, so that the loop does not run over a set of the model while its
        // objects are being modified.
        for (const std::uint32_t id : CItemIdSet(model.getAllIds())) {
            IModelObject* object = model.getForModify(id);
            if (auto* route = shapeCast<CMepRoute>(object)) {
                // Turned as a copy and then set, so the shape gets its new path through its own
                // setter and not by a change behind its back.
                const SPtr<MbContour3D> path = route->getPath()->Duplicate();
                path->Transform(matrix);
                // The point ids are kept. The turned path has the same points in the same order,
                // so they still fit.
                route->setRoutePath({path, route->getRoutePath().pointIds});
            } else if (auto* beam = shapeCast<drawing::CBeam>(object)) {
                const SPtr<MbCurve3D> axis = beam->getBaseline3D()->Duplicate();
                axis->Transform(matrix);
                beam->setBaseline3D(axis);
            } else if (auto* fitting = shapeCast<CRouteBasedShape>(object)) {
                turn(fitting);
            } else if (auto* shape = shapeCast<CPlacementBasedShape>(object);
                       shape && !shapeCast<drawing::CBaselineBasedShape>(object) &&
                       !shapeCast<drawing::CHole>(object) && !shapeCast<drawing::CRailingByObject>(object) &&
                       collectHostElements({id}, model).empty()) {
                // Comes last, for what the branches above did not take. Shapes with a baseline are
                // turned by it later, and holes, railings on an object and whatever else has a
                // host go with that host; turning them here would turn them twice.
                turn(shape);
            }
        }
    });
}

// Placed shapes come first, then baselines, and rooms at the very end.
void turn(Project& project, const Turn& by)
{
    turnPlaced(project, by.getMatrix());
    for (const std::uint32_t id : CItemIdSet(project.objects().getAllIds()))
        if (const auto* known = shapeCast<drawing::CBaselineBasedShape>(project.objects().get(id));
            known && !known->getGlobalBaseline().isEmpty())
            project.change<drawing::CBaselineBasedShape>(id, [&](drawing::CBaselineBasedShape& shape) {
                // Each baseline is changed in a step of its own, so for a while turned and
                // unturned walls stand side by side.
                shape.setGlobalBaseline(by.apply(shape.getGlobalBaseline()));
                // The seed point marks where the room is and has to turn with the walls around it,
                // or the search below would start in the wrong place.
                if (auto* room = shapeCast<drawing::CRoom>(&shape); room && room->getSeedPoint())
                    room->setSeedPoint(by.apply(*room->getSeedPoint()));
            });
    // Has to wait until all baselines are turned, because only then do the walls close around the
    // rooms again.
    project.findRooms();
}

// How many elements, joints, openings, quantities and so on a file has.
std::map<std::string, int> countExported(const Project& project)
{
    // Only entities derived from IfcRoot count. Points, profiles and other geometry are left out,
    // as their number may well change with the direction of a wall.
    std::map<std::string, int> counts;
    const refhost::test::ExportedFile file(project);
    for (const auto& [line, entity] : file.model.getMapIfcEntities())
        if (dynamic_cast<const IfcRoot*>(entity.get()))
            ++counts[entity->className()];
    return counts;
}

// In m3, by id.
std::map<std::uint32_t, double> getVolumes(const Project& project)
{
    std::map<std::uint32_t, double> volumes;
    for (const std::uint32_t id : project.objects().getAllIds()) {
        // Null for what has no geometry, and the body may be null too. Such objects get no entry.
        const auto* geometry = project.geometry().findShapeGeometry(id);
        if (const SPtr<const MbSolid> body = geometry ? geometry->getPrimarySolid() : nullptr)
            volumes[id] = body->GetVolume() / 1e9;
    }
    return volumes;
}

} // namespace

TEST(TurnedHouse, IsTheSame)
{
    Project house;
    buildSampleHouse(house);
    const auto counts = countExported(house);
    const auto volumes = getVolumes(house);
    // The turns add up: the house stands at 0.3, then 1.4, then 3.9, and roundings pile up as
    // well. The results are still compared with the house as first built.
    for (const Turn& by : {Turn{0.3, 1e-4}, {1.1, 0.01}, {2.5, 1}}) {
        SCOPED_TRACE(testing::Message() << "turned by " << by.angle << ", corners rounded to " << by.grid << " mm");
        turn(house, by);
        EXPECT_EQ(countExported(house), counts);
        auto found = getVolumes(house);
        // The tolerance grows with the grid: at 1 mm a body of 4 m3 may be off by 0.004 m3. A body
        // that got lost reads as 0 from the map and fails unless it is tiny.
        for (const auto& [id, volume] : volumes)
            EXPECT_NEAR(found[id], volume, 1e-5 + 1e-3 * by.grid * volume)
                << Project::getClassName(*house.objects().get(id)) << " " << id;
    }
}

TEST(CopiedHouse, IsTheSameWithoutTheFirstOne)
{
    Project house;
    buildSampleHouse(house);
    const auto counts = countExported(house);
    const auto volumes = getVolumes(house);
    // Taken before copying, as afterwards the ids of the copies would be among them.
    const CItemIdSet originals = house.objects().getAllIds();
    const CShapesCopyResult copies = house.copy(originals, {30000, 1000, 0});
    // A copy that still leaned on an original, say on its host, would vanish or lose its shape
    // here.
    house.remove(originals);
    EXPECT_EQ(countExported(house), counts);
    auto found = getVolumes(house);
    // Copies have new ids, so each volume is looked up by way of the copy result.
    for (const auto& [id, volume] : volumes)
        EXPECT_NEAR(found[copies.getCopyId(id)], volume, 1e-5) << id;
}
