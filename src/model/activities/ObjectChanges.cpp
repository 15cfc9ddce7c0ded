#include "model/activities/ObjectChanges.h"

#include "aecmath/Precise.h"
#include "model/activities/Followers.h"
#include "model/activities/ShapesIdFilter.h"
#include "model/activities/ShapesMover.h"
#include "model/elements/Level.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "model/joints/BeamConnectionsProcessor.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/mep/ServicesAfterChange.h"
#include "model/openings/AreaOpenings.h"
#include "model/openings/Hole.h"
#include "model/openings/WallOpenings.h"
#include "model/rooms/AutomaticRooms.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec {

using namespace drawing;

namespace {

template <class Shape>
bool hasOtherHeights(const Shape& before, const Shape& now)
{
    const MbRect1D from = before.getVerticalExtent(), to = now.getVerticalExtent();
    return before.getLevelId() != now.getLevelId() || from.min != to.min || from.max != to.max;
}

// Calls the function for each changed object of a class, with what it was before.
template <class Shape, class Function>
void forEachChanged(const CItemIdSet& ids, const ITransaction& transaction, Function function)
{
    for (const std::uint32_t id : ids)
        if (const auto* now = shapeCast<Shape>(transaction.get(id)))
            if (const auto* before = shapeCast<Shape>(transaction.getBaseObject(id)))
                function(*before, *now);
}

// Those of the shapes that share a height with others beside them than before. Shapes above one another aren't joined.
CItemIdSet selectWithOtherNeighbours(const CItemIdSet& ids, const ITransaction& transaction)
{
    struct Shape
    {
        const CLinearShape *before, *now;
        MbRect box;
    };
    std::vector<Shape> shapes;
    if (!ids.empty())
        forEachChanged<CLinearShape>(transaction.getIdsByType(CLinearShape::c_typeCode), transaction,
                                     [&](const CLinearShape& before, const CLinearShape& now) {
                                         shapes.push_back({&before, &now, now.getGlobalBaseline().getGabarit()});
                                     });
    const auto shareHeight = [](const CLinearShape& a, const CLinearShape& b) {
        return aecmath::areRectsOverlapped(a.getVerticalExtent(), b.getVerticalExtent());
    };
    CItemIdSet found;
    for (const Shape& a : shapes)
        if (ids.has(a.now->getId()) && std::ranges::any_of(shapes, [&](const Shape& b) {
                return a.box.IsIntersect(b.box, aecmath::wallMeetingTolerance) &&
                       a.now->getLevelId() == b.now->getLevelId() && a.now->getTypeCode() == b.now->getTypeCode() &&
                       shareHeight(*a.before, *b.before) != shareHeight(*a.now, *b.now);
            }))
            found.insert(a.now->getId());
    return found;
}

// Walls and footings are joined anew, and take their openings along.
void followWalls(const CItemIdSet& ids, ITransaction& transaction)
{
    CItemIdSet joined, stacked, openings;
    forEachChanged<CLinearShape>(ids, transaction, [&](const CLinearShape& before, const CLinearShape& now) {
        if (before.getSides() != now.getSides() || before.getLevelId() != now.getLevelId())
            joined.insert(now.getId());
        else if (hasOtherHeights(before, now))
            stacked.insert(now.getId());
    });
    forEachChanged<CHole>(ids, transaction, [&](const CHole& before, const CHole& now) {
        if (before.getRepresentation() != now.getRepresentation() || hasOtherHeights(before, now))
            openings.insert(now.getId());
    });
    joined |= selectWithOtherNeighbours(stacked, transaction);
    stacked -= joined;
    if (!joined.empty())
        validateLinearShapes(joined, transaction.getIdsByType(CLinearShape::c_typeCode), transaction);
    if (!stacked.empty())
        updateStackedWalls(stacked, transaction);
    const CItemIdSet walls = joined | stacked;
    if (!walls.empty() || !openings.empty())
        updateWallOpenings(walls | openings, transaction);
    if (!walls.empty())
        updateRoomsAfterChange(transaction);
}

void followRooms(const CItemIdSet& ids, ITransaction& transaction)
{
    CItemIdSet neighbours;
    forEachChanged<CRoom>(ids, transaction, [&](const CRoom& before, const CRoom& now) {
        if (before.getSeedPoint() != now.getSeedPoint() || hasOtherHeights(before, now))
            neighbours |= findObjectsOnLevel(now.getLevelId(), transaction);
    });
    updateAutomaticRoomsAfterMove(neighbours, transaction);
}

} // namespace

void updateAfterChange(const CItemIdSet& changedIds, const IConnectorsProvider& connectors, ITransaction& transaction)
{
    followWalls(changedIds, transaction);
    forEachChanged<CAreaShape>(changedIds, transaction, [&](const CAreaShape& before, const CAreaShape& now) {
        updateOpeningsAfterChange(before, now, transaction);
    });
    followRooms(changedIds, transaction);
    CItemIdSet lifted;
    for (const std::uint32_t level : filterByTypes(transaction, changedIds, {CLevel::c_typeCode}).getIds())
        lifted |= findObjectsOnLevel(level, transaction);
    if (!lifted.empty()) {
        updateWallOpenings(updateStackedWalls(lifted, transaction), transaction);
        // Their walls may reach into other storeys, or do so no more.
        updateAutomaticRoomsAfterMove(transaction.getIdsByType(CRoom::c_typeCode), transaction);
    }
    reconnectBeams(changedIds | lifted, transaction);
    moveFollowers(lifted, transaction);
    settleServices(connectors, transaction);
}

bool moveObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover, ITransaction& transaction)
{
    adoptOpenings(transaction); // copies leave with the copies of their walls
    // Walls that leave others behind are taken out of their joints, and those that come to others are joined anew.
    const auto findWalls = [&](auto isWanted) {
        CItemIdSet walls;
        for (const IModelObject* object : filterByTypes(transaction, ids, {CLinearShape::c_typeCode}))
            if (isWanted(shapeCast<CLinearShape>(object)->getConnectedShapeIds()))
                walls.insert(object->getId());
        return walls;
    };
    const auto findLeaving = [&] {
        return findWalls([&](const CItemIdSet& partners) { return !ids.includes(partners); });
    };
    CItemIdSet leaving;
    // Where some have left a joint, others may have been joined with what stays.
    for (CItemIdSet next = findLeaving(); !next.empty(); next = findLeaving()) {
        disconnectLinearShapes({transaction, next}, transaction);
        leaving |= next;
    }
    CItemIdSet lifted; // openings that may come to the wall of another storey
    if (by.z != 0)
        for (const IModelObject* hole : filterByTypes(transaction, ids, {CHole::c_typeCode}))
            if (!hole->getOwnedIds().intersects(ids))
                lifted.insert(hole->getId());
    if (!mover.move(ids, by, transaction))
        return false;
    const CItemIdSet alone = findWalls([](const CItemIdSet& partners) { return partners.empty(); });
    const CItemIdSet joined = findWalls([](const CItemIdSet& partners) { return !partners.empty(); });
    const CItemIdSet all = transaction.getIdsByType(CLinearShape::c_typeCode);
    const CItemIdSet arrived = alone | selectMeeting(joined, all - alone - joined, transaction);
    validateLinearShapes(arrived, all, transaction);
    updateWallOpenings(leaving | arrived | lifted | updateStackedWalls(joined, transaction), transaction);
    const std::vector<TypeCode> areaTypes{ShapeTypes::Floor.code, ShapeTypes::Roof.code, ShapeTypes::Opening.code};
    const CItemIdSet moved = ids | transaction.getModifiedIds() | transaction.getMovedIds();
    if (const CItemIdSet areas = filterByTypes(transaction, moved, areaTypes).getIds(); !areas.empty())
        validateOpenings(areas, transaction.getAllIds() - areas, transaction);
    updateRoomsAfterChange(transaction);
    reconnectBeams(ids, transaction);
    moveFollowers({}, transaction);
    return true;
}

} // namespace aec
