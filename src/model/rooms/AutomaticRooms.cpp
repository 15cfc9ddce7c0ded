#include "model/rooms/AutomaticRooms.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "kernel/Region.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Column.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/rooms/RoomFinder.h"
#include "model/rooms/RoomPositionValidator.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"

namespace aec::drawing {

namespace {

// The space that a room takes up.
struct Taken
{
    std::uint32_t levelId;
    MbRect1D heights;
    SPtr<MbRegion> region;
    MbRect box;

    Taken(const CRoom& room, SPtr<MbRegion> ground, const IObjectProvider& provider)
        : levelId(room.getLevelId()),
          heights(getAbsoluteHeights(room, provider)),
          region(std::move(ground)),
          box(region->GetGabarit())
    {}
};

} // namespace

void updateAutomaticRoomsAfterMove(const CItemIdSet& movedRoomIds, ITransaction& transaction)
{
    const CObjectSet moved = filterByTypes(transaction, movedRoomIds, {CRoom::c_typeCode});
    const auto isAutomatic = [](const IModelObject* room) { return shapeCast<CRoom>(room)->isAutomaticRoom(); };
    if (std::none_of(moved.begin(), moved.end(), isAutomatic))
        return;

    std::vector<MbCartPoint> seeds;
    std::map<std::uint32_t, MbRect> areas; // by level
    for (const IModelObject* object : moved) {
        const auto& room = *shapeCast<CRoom>(object);
        MbRect& area = areas[room.getLevelId()];
        if (room.isAutomaticRoom())
            seeds.push_back(*room.getSeedPoint());
        if (room.getContour())
            area |= room.getContour()->GetGabarit();
    }
    for (auto& [levelId, area] : areas)
        area.Enlarge(2000);
    const CItemIdSet rest = transaction.getIdsByType(CRoom::c_typeCode) - movedRoomIds;
    std::vector<Taken> others; // that may hold a seed
    for (const std::uint32_t id : rest) {
        const auto& room = *shapeCast<CRoom>(transaction.get(id));
        const SPtr<const MbContour> outline = room.getContour();
        if (!outline || room.isContourDegenerate() || !areas.contains(room.getLevelId()) || transaction.isPhantom(id))
            continue;
        const MbRect box = outline->GetGabarit();
        if (std::ranges::any_of(seeds, [&](const MbCartPoint& seed) { return box.Contains(seed, Math::LengthEps); }))
            others.emplace_back(room, room.getRegion(), transaction);
    }

    RoomFinder finder(transaction, rest.empty() ? std::map<std::uint32_t, MbRect>() : areas);
    for (const std::uint32_t id : moved.getIdsOrderedByOrdinal()) {
        const auto& room = *shapeCast<CRoom>(transaction.get(id));
        if (!room.isAutomaticRoom())
            continue;
        const MbCartPoint seed = *room.getSeedPoint();
        const MbRect1D heights = getAbsoluteHeights(room, transaction);
        const bool isTaken = std::any_of(others.begin(), others.end(), [&](const Taken& other) {
            // One of another storey may reach a little into this one.
            return room.getLevelId() == other.levelId && aecmath::areRectsOverlapped(heights, other.heights) &&
                   other.box.Contains(seed, Math::LengthEps) && other.region->PointLocation(seed) != loc_OutOfItem;
        });
        SPtr<MbRegion> region;
        if (!isTaken)
            region = finder.findRegion(room.getLevelId(), seed, room.getVerticalExtent().min);
        if (region)
            others.emplace_back(room, region, transaction);
        else
            region = new MbRegion(aecmath::PointContour(seed));
        if (const SPtr<MbRegion> present = room.getRegion(); !present || !present->IsSame(*region, 1e-10))
            shapeCast<CRoom>(transaction.getForModify(id))->setRegion(*region);
    }
}

namespace {

double getSharedArea(const CRoom& a, const CRoom& b)
{
    const SPtr<MbRegion> first = a.getRegion(), second = b.getRegion();
    double area = 0;
    for (const SPtr<MbRegion>& part : BooleanRegions({&first, 1}, {&second, 1}, bo_Intersect))
        area += part->GetArea();
    return area;
}

// A place in what a room had and neither walls nor other rooms have now.
std::optional<MbCartPoint> findFreePlace(const CRoom& before, const IObjectProvider& objects)
{
    const SPtr<MbRegion> had = before.getRegion();
    std::vector<SPtr<MbRegion>> taken;
    for (const IModelObject* object :
         filterByTypes(objects, objects.getAllIds(), {CWall::c_typeCode, CRoom::c_typeCode})) {
        if (shapeCast<CLevelBasedShape>(object)->getLevelId() != before.getLevelId())
            continue;
        const auto* room = shapeCast<CRoom>(object);
        const SPtr<MbRegion> region = room ? room->getRegion() : shapeCast<CWall>(object)->getSides().getRegion();
        if (region && region->GetArea() > 0 && region->GetGabarit().IsIntersect(had->GetGabarit()))
            taken.push_back(region);
    }
    const auto parts = BooleanRegions({&had, 1}, taken, bo_Difference);
    const auto largest = std::ranges::max_element(parts, {}, [](const auto& part) { return part->GetArea(); });
    return largest == parts.end() ? std::nullopt : aecmath::getAnyPointInsideContour(*(*largest)->GetOutContour());
}

// Gives empty rooms a place again, after a change of walls:
//
//   the empty room had    its seed stands now in      goes on in the rest of its own space
//   a space               a wall, or outdoors         itself
//   a space               the space of another one    whichever of them had less of that
//   none                  what another one had        itself, in what that has left: a wall is back between them
void reseatRooms(const CItemIdSet& rooms, ITransaction& transaction)
{
    const auto getRoom = [&](std::uint32_t id) { return shapeCast<CRoom>(transaction.get(id)); };
    const auto getBefore = [&](std::uint32_t id) {
        const auto* room = shapeCast<CRoom>(transaction.getBaseObject(id));
        return room && !room->isContourDegenerate() ? room : nullptr;
    };
    const auto findRoomAtSeed = [&](const CRoom& seeded, auto getState) {
        for (const std::uint32_t id : rooms)
            if (const CRoom* room = getState(id);
                room && room->getLevelId() == seeded.getLevelId() && !room->isContourDegenerate() &&
                room->getRegion()->PointLocation(*seeded.getSeedPoint()) == loc_InItem)
                return id;
        return std::uint32_t(ReservedItemId::ItemNoName);
    };
    struct Leaving
    {
        std::uint32_t id;
        const CRoom* before; // null where there is nothing to go on in
    };
    const auto findLeaving = [&](std::uint32_t emptyId) -> Leaving {
        const CRoom &empty = *getRoom(emptyId), *own = getBefore(emptyId);
        if (!own)
            return {emptyId, getBefore(findRoomAtSeed(empty, getBefore))};
        const std::uint32_t holderId = findRoomAtSeed(empty, getRoom);
        const CRoom *holder = getRoom(holderId), *its = getBefore(holderId);
        if (its && getSharedArea(*own, *holder) > getSharedArea(*its, *holder))
            return {holderId, its};
        return {emptyId, own};
    };
    for (const std::uint32_t emptyId : rooms) {
        const CRoom& empty = *getRoom(emptyId);
        const auto* known = shapeCast<CRoom>(transaction.getBaseObject(emptyId));
        if (!empty.isAutomaticRoom() || !empty.isContourDegenerate() || !known ||
            known->getSeedPoint() != empty.getSeedPoint())
            continue;
        const Leaving leaving = findLeaving(emptyId);
        const auto place = leaving.before ? findFreePlace(*leaving.before, transaction) : std::nullopt;
        if (!place)
            continue;
        const auto seat = [&](const std::optional<MbCartPoint>& point) {
            shapeCast<CRoom>(transaction.getForModify(leaving.id))->setSeedPoint(point);
            updateAutomaticRoomsAfterMove({leaving.id, emptyId}, transaction);
        };
        const auto former = getRoom(leaving.id)->getSeedPoint();
        seat(place);
        if (getRoom(leaving.id)->isContourDegenerate()) // outdoors: it waits for its walls where it was
            seat(former);
    }
}

// The room in the building in which something has changed that bounds rooms, or takes their place.
struct ChangedSpace
{
    struct Part
    {
        MbRect plan;
        MbRect1D heights;
    };
    std::map<std::uint32_t, Part> parts; // by the level of what has changed
    bool isRemoval = false;

    void add(std::uint32_t levelId, const std::vector<SPtr<MbRegion>>& regions, MbRect1D extent)
    {
        Part& part = parts[levelId];
        for (const SPtr<MbRegion>& region : regions)
            if (region)
                part.plan |= region->GetGabarit();
        part.heights.Include(extent);
    }
    MbRect getPlanAt(double height) const
    {
        MbRect plan;
        for (const auto& [levelId, part] : parts)
            if (height >= part.heights.min - Math::LengthEps && height <= part.heights.max)
                plan |= part.plan;
        return plan;
    }
};

ChangedSpace findChangedSpace(const CModelChanges& changes)
{
    ChangedSpace space;
    const auto addObstacles = [&](const CItemIdSet& ids, const IObjectProvider& model) {
        for (const IModelObject* object : CObjectSet(model, ids)) {
            const RoomObstacle obstacle = getRoomObstacle(*object);
            const auto& shape = *shapeCast<CLevelBasedShape>(object);
            const double foot = CAltitudeGetter(model).getAbsoluteBaseElevation(shape);
            space.add(shape.getLevelId(), obstacle.plan, {foot, foot + obstacle.height});
        }
    };
    for (const TypeCode type :
         {CWall::c_typeCode, CWallFooting::c_typeCode, CColumn::c_typeCode, CSingleFooting::c_typeCode}) {
        const CItemIdSet changed = changes.getChangedIds(type), removed = changes.getRemovedIds(type);
        space.isRemoval |= !removed.empty();
        addObstacles(changed, changes.now);
        addObstacles(changed | removed, changes.now.getBase());
    }
    for (const std::uint32_t id : changes.getRemovedIds(CRoom::c_typeCode)) // another one may have its seed there
        if (const auto* room = changes.getBefore<CRoom>(id); room->getContour())
            space.add(room->getLevelId(), {room->getRegion()}, getAbsoluteHeights(*room, changes.now.getBase()));
    return space;
}

void followWalls(const CModelChanges& changes)
{
    ITransaction& transaction = changes.now;
    const ChangedSpace space = findChangedSpace(changes);
    CItemIdSet rooms;
    std::vector<const CRoom*> empty, untouched;
    for (const std::uint32_t id : transaction.getIdsByType(CRoom::c_typeCode)) {
        const auto& room = *shapeCast<CRoom>(transaction.get(id));
        const MbRect plan = space.getPlanAt(getAbsoluteHeights(room, transaction).min);
        if (plan.IsEmpty())
            continue;
        if (room.isContourDegenerate())
            empty.push_back(&room);
        else if (room.getContour()->GetGabarit().IsIntersect(plan, Math::LengthEps))
            rooms.insert(id);
        else
            untouched.push_back(&room);
    }
    // A far wall may enclose the seed of an empty one, unless another room has it and keeps it. One that goes doesn't.
    CItemIdSet open;
    for (const CRoom* room : empty) {
        const MbCartPoint seed = room->getSeedPoint().value_or(MbCartPoint());
        const auto holdsIt = [&](const CRoom* other) {
            return other->getLevelId() == room->getLevelId() && other->getContour()->GetGabarit().Contains(seed) &&
                   other->getRegion()->PointLocation(seed) == loc_InItem;
        };
        if (space.getPlanAt(getAbsoluteHeights(*room, transaction).min).Contains(seed, Math::LengthEps) ||
            (!space.isRemoval && std::ranges::none_of(untouched, holdsIt)))
            open.insert(room->getId());
    }
    updateAutomaticRoomsAfterMove(rooms, transaction);
    updateAutomaticRoomsAfterMove(open, transaction); // by themselves: it takes the whole storey to find them outdoors
    reseatRooms(rooms | open, transaction);
}

} // namespace

void settleRooms(const CModelChanges& changes)
{
    CItemIdSet levels; // on which rooms have another place than before
    for (const std::uint32_t id : changes.getChangedIds(CRoom::c_typeCode)) {
        const auto *before = changes.getBefore<CRoom>(id), *now = changes.getNow<CRoom>(id);
        if (!before || before->getSeedPoint() != now->getSeedPoint() || before->getLevelId() != now->getLevelId() ||
            before->getVerticalExtent() != now->getVerticalExtent())
            levels |= {now->getLevelId(), before ? before->getLevelId() : now->getLevelId()};
    }
    CItemIdSet others;
    for (const std::uint32_t id : changes.now.getIdsByType(CRoom::c_typeCode))
        // Walls of raised storeys may reach into other ones, or do so no more.
        if (!changes.liftedIds.empty() || levels.has(changes.getNow<CRoom>(id)->getLevelId()))
            others.insert(id);
    followWalls(changes);
    updateAutomaticRoomsAfterMove(others, changes.now);
}

} // namespace aec::drawing
