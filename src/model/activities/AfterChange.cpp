#include "model/activities/AfterChange.h"

#include "model/activities/Followers.h"
#include "model/activities/ObjectChanges.h"
#include "model/activities/ShapesIdFilter.h"
#include "model/elements/Level.h"
#include "model/joints/BeamConnectionsProcessor.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/mep/MepRoute.h"
#include "model/mep/ServicesAfterChange.h"
#include "model/openings/AreaOpenings.h"
#include "model/openings/WallOpenings.h"
#include "model/reinforcement/Connection.h"
#include "model/rooms/AutomaticRooms.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"

namespace aec {

using namespace drawing;

namespace {

// What stands on levels that have another height now.
CItemIdSet findLifted(const CModelChanges& changes)
{
    CItemIdSet lifted;
    for (const std::uint32_t id : changes.getChangedIds(CLevel::c_typeCode))
        if (const auto* before = changes.getBefore<CLevel>(id);
            before && before->getElevation() != changes.getNow<CLevel>(id)->getElevation())
            lifted |= findObjectsOnLevel(id, changes.now);
    return lifted;
}

// Nobody names any longer what is gone.
void forgetRemoved(ITransaction& transaction)
{
    const IObjectProvider& before = transaction.getBase();
    const CItemIdSet removed = transaction.getRemovedIds();
    CItemIdSet others = before.getCarriedIds(removed);
    for (const IModelObject* object : CObjectSet(before, removed)) {
        others |= object->getOwnedIds();
        if (const auto* route = shapeCast<CMepRoute>(object))
            others |= route->getRelatedObjectIds();
        if (const auto* end = dynamic_cast<const IRouteTerminal*>(object))
            others |= end->getRouteIds();
    }
    for (const std::uint32_t id : CObjectSet(transaction, others).getIds()) {
        IModelObject& object = *transaction.getForModify(id);
        object.remapIds([&](std::uint32_t named) {
            return removed.has(named) ? std::uint32_t(ReservedItemId::ItemNoName) : named;
        });
        if (object.castTo(CConnection::c_typeCode) && object.isDegenerate())
            transaction.remove(id);
    }
}

} // namespace

// Each step compares the model before the change with the model now, and looks at nothing that is far from a
// difference. It finds all that the steps before it have done, so their order is that in which one thing follows
// another.
void updateAfterChange(const CItemIdSet& addedIds, const IConnectorsProvider& connectors, ITransaction& transaction)
{
    CModelChanges changes(transaction, addedIds);
    changes.liftedIds = findLifted(changes);
    forgetRemoved(transaction);

    // Walls, railings and footings that have another form, or meet others than before, are joined anew.
    const CItemIdSet walls = settleJoints(changes);
    // Openings go where their wall goes, and into those that it has met. Without any they go with what stands in them.
    removeObjects(settleWallOpenings(walls, changes), transaction);
    // Openings go with their floor or roof, and cut others that they come to.
    settleAreaOpenings(changes);
    // Rooms get the outlines that walls leave them.
    settleRooms(changes);
    // Beams are joined where they cross.
    settleBeams(changes);
    // Sockets, bars, and doors from files stay on what they hang on.
    settleFollowers(changes);
    // Pipes, ducts and cables run to what they are joined to, with all that sits on them.
    settleServices(connectors, changes);
}

} // namespace aec
