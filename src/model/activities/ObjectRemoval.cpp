/*
 * Removes objects together with what depends on them, and mends what stays. getSupports tells what
 * one object rests on, and findSupported applies it to the whole model until nothing more is
 * found. Removal widens the set this way, unlinks it from its neighbours, tries to keep openings
 * in the remaining walls, and only then deletes. Levels go last, after the rooms are updated.
 */
#include "model/activities/ObjectRemoval.h"

#include "model/activities/ShapesIdFilter.h"
#include "model/core/CarriedObject.h"
#include "model/elements/Level.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Wall.h"
#include "model/joints/BeamConnectionsProcessor.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteBasedShapeOperations.h"
#include "model/mep/StoreyServices.h"
#include "model/openings/AreaOpenings.h"
#include "model/openings/Hole.h"
#include "model/openings/WallOpenings.h"
#include "model/reinforcement/Connection.h"
#include "model/rooms/AutomaticRooms.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ValidationResult.h"

namespace aec {

using namespace drawing;

namespace {

// Reinforced joints forget what goes. Those that join nothing any more go as well.
void unlinkJoints(const CItemIdSet& ids, ITransaction& transaction)
{
    // Joints that are going anyway are left out, and only those that lose a parent are opened for
    // change.
    for (const std::uint32_t id : transaction.getIdsByType(CConnection::c_typeCode) - ids) {
        const auto& known = *shapeCast<CConnection>(transaction.get(id));
        if (!known.hasParents() || !known.getParentIds().intersects(ids))
            continue;
        auto& joint = *shapeCast<CConnection>(transaction.getForModify(id));
        joint.removeParentIds(ids);
        if (joint.isDegenerate())
            transaction.remove(id);
    }
}

} // namespace

// The order of the cases matters: whatever can be carried answers with its carriers, before the
// tests for single types. An empty set means that the object stands by itself.
CItemIdSet getSupports(const IModelObject& object)
{
    if (const auto* carried = findAspect<ICarriedObject>(&object))
        return carried->getCarrierIds();
    if (const auto* railing = shapeCast<CRailingByObject>(&object))
        return {railing->getHostReference().hostId};
    if (const auto* hole = shapeCast<CHole>(&object); hole && hole->getOwnedIds().empty()) // too long for its wall now
        return hole->getBaseData().getWallIds();
    if (const auto* joint = shapeCast<CConnection>(&object))
        return joint->hasParents() ? joint->getParentIds() : CItemIdSet();
    // For openings that have owners, the owned ids name what they are in.
    return shapeCast<CHole>(&object) || object.castTo(ShapeTypes::Opening.code) ? object.getOwnedIds() : CItemIdSet();
}

// All supports must be in the set, not just one. Given wall 1, the first pass finds opening 2 in
// it, the second finds window 3 in the opening, and the third finds nothing, so the result is 2
// and 3. An opening that also rests on wall 4 isn't found.
CItemIdSet findSupported(const CItemIdSet& ids, const IObjectProvider& objects)
{
    CItemIdSet all = ids, found;
    do {
        found.clear();
        for (const IModelObject* object : CObjectSet(objects, CObjectSet::Content::All))
            if (const CItemIdSet supports = getSupports(*object);
                !supports.empty() && all.includes(supports) && !all.has(object->getId()))
                found.insert(object->getId());
        all |= found;
    } while (!found.empty());
    return all - ids;
}

// Comes while the objects are still in the transaction, since their types are looked up there.
void unlinkObjects(const CItemIdSet& ids, ITransaction& transaction)
{
    joinFlowSegmentsAtShapes(filterByTypes(transaction, ids, {CRouteBasedShape::c_typeCode}).getIds(), transaction);
    disconnectBeams(ids, transaction);
    disconnectLinearShapes({transaction, ids}, transaction);
    unlinkChangedHoles(ids, transaction);
    unlinkOpenings(ids, transaction);
    unlinkJoints(ids, transaction);
}

void removeObjects(const CItemIdSet& ids, ITransaction& transaction)
{
    CItemIdSet removed = ids, owned;
    const CItemIdSet levels = filterByTypes(transaction, ids, {CLevel::c_typeCode}).getIds();
    for (const std::uint32_t level : levels)
        removed |= findObjectsOnLevel(level, transaction);
    removed |= findSupported(removed, transaction);
    if (!levels.empty()) {
        removed |= takeServicesOfStoreys(levels, removed, transaction);
        removed |= findSupported(removed, transaction); // their pipes
    }
    // Gathered before unlinkObjects cuts these links.
    for (const IModelObject* object : CObjectSet(transaction, removed))
        owned |= object->getOwnedIds();
    // Openings that lose an owner but don't go themselves, such as one that also has a wall that
    // stays.
    const CItemIdSet openings = filterByTypes(transaction, owned - removed, {CHole::c_typeCode}).getIds();
    unlinkObjects(removed, transaction);
    const CItemIdSet walls = transaction.getIdsByType(CWall::c_typeCode) - removed;
    // The openings are tried in the walls that are left; those that don't fit there are removed
    // too.
    removed |= validateReanchoringHoles(openings, walls, removed, transaction)->getInvalidObjects();
    removed |= findSupported(removed, transaction); // what stands in the openings
    // Levels are held back, because the update of the rooms still needs them.
    for (const std::uint32_t id : removed - levels)
        if (transaction.get(id))
            transaction.remove(id);
    updateRoomsAfterChange(transaction); // looks at how high the removed walls stood
    for (const std::uint32_t id : levels)
        transaction.remove(id);
}

} // namespace aec
