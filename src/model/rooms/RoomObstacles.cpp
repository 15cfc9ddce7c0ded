/*
 * Decides which model objects bound rooms and gives their heights, boxes and plans. Heights are
 * found at once and moved to the building, while box and plan are worked out from the shape on
 * each call. An obstacle only points to its shape, so it must not outlive the object it was made
 * from.
 */
#include "model/rooms/RoomObstacles.h"

#include "aecmath/Contours.h"
#include "aecmath/Rotation.h"
#include "aecmath/Solids.h"
#include "kernel/Model.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Column.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"

namespace aec::drawing {

namespace {

// Curtain walls are told by their class name, the other kinds by their type. A mesh without a
// model is turned down here, because getPlan dereferences the model without asking again.
bool isObstacle(const CIfcMeshShape& mesh)
{
    const Guid kind = mesh.getTypeGuid();
    return (kind == ShapeTypes::Wall.guid || kind == ShapeTypes::WallFooting.guid || kind == ShapeTypes::Column.guid ||
            kind == ShapeTypes::SingleFooting.guid || mesh.getClassName() == L"IfcCurtainWall") &&
           mesh.findModel();
}

// Measured from where the shape starts; nothing for what bounds no rooms.
std::optional<MbRect1D> findHeights(const IModelObject& object)
{
    if (shapeCast<CWall>(&object) || shapeCast<CWallFooting>(&object)) // railings don't
        return MbRect1D(0, shapeCast<CLinearShape>(&object)->getHeight());
    if (const auto* column = shapeCast<CColumn>(&object))
        return MbRect1D(0, column->getHeight());
    if (const auto* footing = shapeCast<CSingleFooting>(&object))
        return MbRect1D(0, footing->getHeight());
    // Automatic rooms pass through all the cases and end up with nothing: they are what obstacles
    // leave free, and must not bound themselves.
    if (const auto* room = shapeCast<CRoom>(&object); room && !room->isAutomaticRoom())
        return MbRect1D(0, room->getHeight());
    if (const auto* mesh = shapeCast<CIfcMeshShape>(&object); mesh && isObstacle(*mesh)) {
        // The box already includes the placement's height, which comes off here because the base
        // elevation is added later. A box from 2900 to 5700 placed at 3000 gives -100 to 2700, so
        // the lower end may be negative.
        const MbCube box = mesh->getLocalGabarit();
        return MbRect1D(box.pmin.z - mesh->getPlacementZ(), box.pmax.z - mesh->getPlacementZ());
    }
    return std::nullopt;
}

} // namespace

std::optional<RoomObstacle> findRoomObstacle(const IModelObject& object, const IObjectProvider& model)
{
    std::optional<MbRect1D> heights = findHeights(object);
    if (!heights)
        return std::nullopt;
    // The cast is dereferenced unchecked, so whatever findHeights accepts has to be a level-based
    // shape. A wall 2800 high with its base at 3000 then reaches from 3000 to 5800.
    const auto& shape = *shapeCast<CLevelBasedShape>(&object);
    heights->Move(CAltitudeGetter(model).getAbsoluteBaseElevation(shape));
    return RoomObstacle{&shape, *heights};
}

// Walls, wall footings and meshes answer without their plan, which for meshes would mean
// projecting all their solids.
MbRect RoomObstacle::getBox() const
{
    if (const auto* linear = shapeCast<CLinearShape>(shape)) {
        MbRect box;
        linear->getSides().addYourGabaritMtr(box, {});
        return box;
    }
    if (const auto* mesh = shapeCast<CIfcMeshShape>(shape)) {
        const MbCube box = mesh->getLocalGabarit();
        return {box.pmin.x, box.pmin.y, box.pmax.x, box.pmax.y};
    }
    return aecmath::getRegionsGabarit(getPlan());
}

// The regions are made for the caller, who may change them, as the room finder does when it
// corrects their contours. That is why profiles and room contours are duplicated. A missing region
// is left out, so the plan may be empty.
std::vector<SPtr<MbRegion>> RoomObstacle::getPlan() const
{
    std::vector<SPtr<MbRegion>> plan;
    const auto add = [&](SPtr<MbRegion> region) {
        if (region)
            plan.push_back(std::move(region));
    };
    if (const auto* linear = shapeCast<CLinearShape>(shape)) {
        add(linear->getSides().getRegion());
    } else if (const auto* footing = shapeCast<CSingleFooting>(shape)) {
        add(new MbRegion(footing->getLowerContour()));
    } else if (const auto* column = shapeCast<CColumn>(shape)) {
        // The profile lies in the frame of the section, and each duplicate is moved from there to
        // its place in the plan. The transformation goes to the last entry, so it relies on add
        // having just appended one.
        const SweptSection section = column->getSweptSection();
        for (const SPtr<const MbRegion>& part : section.profile->getRegions()) {
            add(part->Duplicate());
            plan.back()->Transform(aecmath::toMatrix2D(section.frame.GetMatrixFrom()));
        }
    } else if (const auto* room = shapeCast<CRoom>(shape); room && room->getContour()) {
        add(new MbRegion(room->getContour()->Duplicate()));
    } else if (const auto* mesh = shapeCast<CIfcMeshShape>(shape)) {
        // Duplicates are placed, so that the solids of the mesh's own model stay where they are.
        std::vector<SPtr<MbSolid>> solids;
        for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*mesh->getModel())) {
            solids.push_back(solid->Duplicate());
            solids.back()->Transform(mesh->getMatrix());
        }
        plan = aecmath::calculatePlan(solids); // closed above doors, which the body lacks
    }
    return plan;
}

} // namespace aec::drawing
