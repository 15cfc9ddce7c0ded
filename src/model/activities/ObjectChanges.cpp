/*
 * Moves, copies and removes whole objects in one transaction. Each operation first widens the
 * given set with what depends on it. A copy is made in passes: all clones are created, then their
 * ids are turned to each other, then they are moved together, and openings that didn't get away
 * are taken out again. If the mover fails, the changes made so far stay in the transaction.
 */
#include "model/activities/ObjectChanges.h"

#include "aecmath/Precise.h"
#include "model/activities/Followers.h"
#include "model/activities/ShapesIdFilter.h"
#include "model/activities/ShapesMover.h"
#include "model/core/LevelBasedShape.h"
#include "model/elements/Level.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/StoreyServices.h"
#include "model/openings/Hole.h"
#include "model/openings/WallOpenings.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec {

using namespace drawing;

namespace {

// The order counts: levels bring their objects first, then the segments among all these bring
// their carriers, and followers are sought last, for the whole set.
CItemIdSet findAllToCopy(CItemIdSet ids, const IObjectProvider& objects)
{
    // These come with all that they stand on or join, or not at all.
    ids -= objects.getIdsByType(ShapeTypes::Connection.code) | objects.getIdsByType(ShapeTypes::RailingByObject.code);
    // The levels are picked out once, before the loop widens the set.
    for (const std::uint32_t level : filterByTypes(objects, ids, {CLevel::c_typeCode}).getIds())
        ids |= findObjectsOnLevel(level, objects);
    for (const IModelObject* segment : filterByTypes(objects, ids, {CFlowSegment::c_typeCode}))
        ids |= segment->getCarrierIds();
    return ids | findFollowers(ids, objects);
}

// An opening that can't go that way along its wall. In a turned house whole millimetres shift it a little.
bool standsOn(const CHole& original, const CHole& copy)
{
    // All three tests must hold. A copy whose lower edge is at another height counts as moved,
    // even with the same carriers.
    return !original.getBaseData().empty() && copy.getCarrierIds() == original.getCarrierIds() &&
           aecmath::isEqual(copy.getVerticalExtent().min, original.getVerticalExtent().min) &&
           copy.getBaseMiddlePoint().DistanceToPoint(original.getBaseMiddlePoint()) < aecmath::wallMeetingTolerance;
}

} // namespace

bool moveObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover, ITransaction& transaction)
{
    adoptOpenings(transaction); // copies leave with the copies of their walls
    return mover.moveApart(ids, by, transaction) != nullptr;
}

std::optional<CShapesCopyResult> copyObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover,
                                             ITransaction& transaction)
{
    CShapesCopyResult copies;
    const CObjectSet originals(transaction, findAllToCopy(ids, transaction));
    // Every copy has to exist before the next loop, because an object may refer to one that comes
    // later in this order.
    for (const std::uint32_t id : originals.getIdsOrderedByOrdinal()) {
        std::unique_ptr<IModelObject> copy = transaction.get(id)->cloneData();
        copy->setOwnedIds(transaction.get(id)->getOwnedIds());
        copies.addCopy(id, transaction.create(std::move(copy)));
    }
    for (const auto& [id, copyId] : copies.getCopies()) {
        IModelObject& copy = *transaction.getForModify(copyId);
        copy.remapIds([&](std::uint32_t original) { return copies.getCopyId(original); });
        // Take a wall at the height of a level at 3000, copied by z = 3000. The new level is at
        // 6000, so the wall is lowered by 3000 to stand at 3000 again, and the common move lifts
        // it to 6000.
        if (auto* level = shapeCast<CLevel>(&copy))
            level->setElevation(level->getElevation() + by.z);
        // It stands where the original does until all are moved.
        if (auto* shape = shapeCast<CLevelBasedShape>(&copy);
            shape && shape->getLevelId() != shapeCast<CLevelBasedShape>(transaction.get(id))->getLevelId())
            moveAlone(copy, {0, 0, -by.z});
    }
    if (!mover.moveApart(copies.getCopyIds(), by, transaction))
        return {};
    // Openings can only be compared after the move. With a zero vector every copy is meant to stay
    // in place, so none is dropped.
    CItemIdSet unmoved;
    for (const auto& [id, copyId] : copies.getCopies())
        if (const auto* original = shapeCast<CHole>(transaction.get(id));
            original && !by.IsZero() && standsOn(*original, *shapeCast<CHole>(transaction.get(copyId))))
            unmoved.insert(copyId);
    unmoved |= findSupported(unmoved, transaction);
    removeObjects(unmoved, transaction);
    // The result must not name copies that were just removed.
    copies.removeCopies(unmoved);
    return copies;
}

void removeObjects(const CItemIdSet& ids, ITransaction& transaction)
{
    CItemIdSet removed = ids;
    const CItemIdSet levels = filterByTypes(transaction, ids, {CLevel::c_typeCode}).getIds();
    for (const std::uint32_t level : levels)
        removed |= findObjectsOnLevel(level, transaction);
    removed |= findSupported(removed, transaction);
    if (!levels.empty()) {
        // Services come after the first search, which tells them what goes anyway.
        removed |= takeServicesOfStoreys(levels, removed, transaction);
        removed |= findSupported(removed, transaction); // their pipes
    }
    // Ids that the transaction has no object for are skipped.
    for (const std::uint32_t id : removed)
        if (transaction.get(id))
            transaction.remove(id);
}

} // namespace aec
