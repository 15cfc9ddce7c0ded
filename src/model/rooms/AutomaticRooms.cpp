#include "model/rooms/AutomaticRooms.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "kernel/Region.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "model/rooms/RoomFinder.h"
#include "model/rooms/RoomPositionValidator.h"
#include "model/storage/ITransaction.h"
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

    CItemIdSet levelIds;
    std::vector<MbCartPoint> seeds;
    MbRect area; // which nearly always tells enough about a few rooms
    for (const IModelObject* object : moved) {
        const auto& room = *shapeCast<CRoom>(object);
        levelIds.insert(room.getLevelId());
        if (room.isAutomaticRoom())
            seeds.push_back(*room.getSeedPoint());
        if (room.getContour())
            area |= room.getContour()->GetGabarit();
    }
    area.Enlarge(2000);
    const CItemIdSet rest = transaction.getIdsByType(CRoom::c_typeCode) - movedRoomIds;
    std::vector<Taken> others; // that may hold a seed
    for (const std::uint32_t id : rest) {
        const auto& room = *shapeCast<CRoom>(transaction.get(id));
        const SPtr<const MbContour> outline = room.getContour();
        if (!outline || room.isContourDegenerate() || !levelIds.has(room.getLevelId()) || transaction.isPhantom(id))
            continue;
        const MbRect box = outline->GetGabarit();
        if (std::ranges::any_of(seeds, [&](const MbCartPoint& seed) { return box.Contains(seed, Math::LengthEps); }))
            others.emplace_back(room, room.getRegion(), transaction);
    }

    RoomFinder finder(transaction), finderNearby(transaction, area);
    const auto findRegion = [&, areFew = !rest.empty()](const CRoom& room) {
        const auto ask = [&](RoomFinder& source) {
            return source.findRegion(room.getLevelId(), *room.getSeedPoint(), room.getVerticalExtent().min);
        };
        const SPtr<MbRegion> region = areFew ? ask(finderNearby) : nullptr;
        const MbRect box = region ? region->GetGabarit() : MbRect();
        const bool isWhole = region && area.Contains(box.GetVertex(0)) && area.Contains(box.GetVertex(2));
        return isWhole ? region : ask(finder);
    };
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
            region = findRegion(room);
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

// Where a wall has passed the seed of a room, two seeds stand in one space, or one in the wall, and a room is empty.
// That which had less of the space goes on in the rest of its own. One that was empty before, as while the wall between
// it and its neighbour was away, goes on in what the neighbour has left.
void reseatRooms(const CItemIdSet& rooms, ITransaction& transaction)
{
    const auto getRoom = [&](std::uint32_t id) { return shapeCast<CRoom>(transaction.get(id)); };
    const auto getBefore = [&](std::uint32_t id) {
        const auto* room = shapeCast<CRoom>(transaction.getBaseObject(id));
        return room && !room->isContourDegenerate() ? room : nullptr;
    };
    const auto findRoomAt = [&](const MbCartPoint& seed, std::uint32_t levelId, auto getState) {
        for (const std::uint32_t id : rooms)
            if (const CRoom* room = getState(id); room && room->getLevelId() == levelId &&
                                                  !room->isContourDegenerate() &&
                                                  room->getRegion()->PointLocation(seed) == loc_InItem)
                return id;
        return std::uint32_t(ReservedItemId::ItemNoName);
    };
    for (const std::uint32_t emptied : rooms) {
        const CRoom& now = *getRoom(emptied);
        const auto* known = shapeCast<CRoom>(transaction.getBaseObject(emptied));
        if (!now.isAutomaticRoom() || !now.isContourDegenerate() || !known ||
            known->getSeedPoint() != now.getSeedPoint())
            continue;
        const MbCartPoint seed = *now.getSeedPoint();
        std::uint32_t leaving = emptied;
        const CRoom* before = getBefore(emptied);
        if (!before) {
            before = getBefore(findRoomAt(seed, now.getLevelId(), getBefore));
        } else if (const std::uint32_t holder = findRoomAt(seed, now.getLevelId(), getRoom); getBefore(holder)) {
            const CRoom& inIt = *getRoom(holder);
            if (getSharedArea(*before, inIt) > getSharedArea(*getBefore(holder), inIt)) {
                leaving = holder;
                before = getBefore(holder);
            }
        }
        const auto place = before ? findFreePlace(*before, transaction) : std::nullopt;
        if (!place)
            continue;
        const auto seat = [&](const std::optional<MbCartPoint>& point) {
            shapeCast<CRoom>(transaction.getForModify(leaving))->setSeedPoint(point);
            updateAutomaticRoomsAfterMove({leaving, emptied}, transaction);
        };
        const auto former = getRoom(leaving)->getSeedPoint();
        seat(place);
        if (getRoom(leaving)->isContourDegenerate()) // outdoors: it waits for its walls where it was
            seat(former);
    }
}

} // namespace

void updateRoomsAfterChange(ITransaction& transaction)
{
    MbRect plan;
    MbRect1D heights;
    bool isRemoval = false;
    for (const std::uint32_t id : transaction.getCreatedIds() | transaction.getModifiedIds() |
                                      transaction.getMovedIds() | transaction.getRemovedIds())
        for (const IModelObject* object : {transaction.getBaseObject(id), transaction.get(id)})
            if (const auto* shape = shapeCast<CLinearShape>(object); shape && shape->getContour()) {
                plan |= shape->getContour()->GetGabarit();
                MbRect1D extent = shape->getVerticalExtent();
                extent.Move(CAltitudeGetter(transaction).getAltitude(*shape));
                heights.Include(extent);
                isRemoval = isRemoval || !transaction.get(id);
            } else if (const auto* room = shapeCast<CRoom>(object);
                       room && room->getContour() && !transaction.get(id)) {
                plan |= room->getContour()->GetGabarit(); // another one may have its seed there
                heights.Include(getAbsoluteHeights(*room, transaction));
            }
    CItemIdSet rooms;
    std::vector<const CRoom*> empty, untouched;
    for (const std::uint32_t id : transaction.getIdsByType(CRoom::c_typeCode)) {
        const auto& room = *shapeCast<CRoom>(transaction.get(id));
        const double floor = getAbsoluteHeights(room, transaction).min;
        if (floor < heights.min - Math::LengthEps || floor > heights.max)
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
        if (plan.Contains(seed, Math::LengthEps) || (!isRemoval && std::ranges::none_of(untouched, holdsIt)))
            open.insert(room->getId());
    }
    updateAutomaticRoomsAfterMove(rooms, transaction);
    updateAutomaticRoomsAfterMove(open, transaction); // by themselves: it takes the whole storey to find them outdoors
    rooms |= open;
    reseatRooms(rooms, transaction);
}

} // namespace aec::drawing
