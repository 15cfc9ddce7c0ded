#include "model/rooms/AutomaticRooms.h"

#include "aecmath/BoxTree.h"
#include "aecmath/Contours.h"
#include "kernel/Region.h"
#include "model/elements/LinearShape.h"
#include "model/elements/Room.h"
#include "model/rooms/RoomFinder.h"
#include "model/rooms/RoomPositionValidator.h"
#include "model/rooms/RoomRegions.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"

namespace aec::drawing {

void updateAutomaticRoomsAfterMove(const CItemIdSet& movedRoomIds, ITransaction& transaction)
{
    findRoomRegions(movedRoomIds, transaction, OpenRooms::Shrink);
}

namespace {

bool hasNoSpace(const CRoom& room)
{
    return room.isOpen() || room.isContourDegenerate();
}

double getSharedArea(const CRoom& a, const CRoom& b)
{
    const SPtr<MbRegion> first = a.getRegion(), second = b.getRegion();
    double area = 0;
    for (const SPtr<MbRegion>& part : BooleanRegions({&first, 1}, {&second, 1}, bo_Intersect))
        area += part->GetArea();
    return area;
}

// A place in what a room had and neither walls nor other rooms have now.
std::optional<MbCartPoint> findFreePlace(const CRoom& before, std::uint32_t homelessId, const IObjectProvider& objects)
{
    const SPtr<MbRegion> had = before.getRegion();
    std::vector<SPtr<MbRegion>> taken =
        RoomFinder(objects).getObstacles(before.getLevelId(), before.getVerticalExtent().min, had->GetGabarit());
    for (const std::uint32_t id : objects.getIdsByType(CRoom::c_typeCode))
        if (const auto& room = *shapeCast<CRoom>(objects.get(id));
            id != homelessId && room.getLevelId() == before.getLevelId() && room.isAutomaticRoom() &&
            !room.isContourDegenerate() && room.getContour()->GetGabarit().IsIntersect(had->GetGabarit()))
            taken.push_back(room.getRegion());
    const auto parts = BooleanRegions({&had, 1}, taken, bo_Difference);
    const auto largest = std::ranges::max_element(parts, {}, [](const auto& part) { return part->GetArea(); });
    return largest == parts.end() ? std::nullopt : aecmath::getAnyPointInsideRegion(**largest);
}

// Gives rooms a place again that have none since a change of walls:
//
//   the homeless one had  its seed stands now in      goes on in the rest of its own space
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
                room && room->getLevelId() == seeded.getLevelId() && !hasNoSpace(*room) &&
                room->getRegion()->PointLocation(*seeded.getSeedPoint()) == loc_InItem)
                return id;
        return std::uint32_t(ReservedItemId::ItemNoName);
    };
    struct Leaving
    {
        std::uint32_t id;
        const CRoom* before; // null where there is nothing to go on in
    };
    const auto findLeaving = [&](std::uint32_t homelessId) -> Leaving {
        const CRoom &homeless = *getRoom(homelessId), *own = getBefore(homelessId);
        if (!own)
            return {homelessId, getBefore(findRoomAtSeed(homeless, getBefore))};
        const std::uint32_t holderId = findRoomAtSeed(homeless, getRoom);
        const CRoom *holder = getRoom(holderId), *its = getBefore(holderId);
        if (its && getSharedArea(*own, *holder) > getSharedArea(*its, *holder))
            return {holderId, its};
        return {homelessId, own};
    };
    for (const std::uint32_t homelessId : rooms) {
        const CRoom& homeless = *getRoom(homelessId);
        const auto* known = shapeCast<CRoom>(transaction.getBaseObject(homelessId));
        if (!hasNoSpace(homeless) || !known || known->getSeedPoint() != homeless.getSeedPoint() ||
            (homeless.isOpen() && known->isOpen()))
            continue;
        const Leaving leaving = findLeaving(homelessId);
        const auto place = leaving.before ? findFreePlace(*leaving.before, homelessId, transaction) : std::nullopt;
        if (!place)
            continue;
        const auto seat = [&](const std::optional<MbCartPoint>& point) {
            shapeCast<CRoom>(transaction.getForModify(leaving.id))->setSeedPoint(point);
            findRoomRegions({leaving.id, homelessId}, transaction, OpenRooms::KeepTheirOutline);
        };
        const auto former = getRoom(leaving.id)->getSeedPoint();
        seat(place);
        if (hasNoSpace(*getRoom(leaving.id))) // outdoors: it waits for its walls where it was
            seat(former);
    }
}

// A room that is new, or was put elsewhere.
bool hasOtherPlace(std::uint32_t id, const CModelChanges& changes)
{
    const auto* before = changes.getBefore<CRoom>(id);
    return !before || hasLeft(*before, changes.getNow<CRoom>(id));
}

// A wall, or a wall footing, of which only something else has changed, such as its openings.
bool standsAsBefore(std::uint32_t id, const CModelChanges& changes)
{
    const auto *before = changes.getBefore<CLinearShape>(id), *now = changes.getNow<CLinearShape>(id);
    if (!before || !now || before->getSides() != now->getSides())
        return false;
    const auto was = findRoomObstacle(*before, changes.now.getBase()), is = findRoomObstacle(*now, changes.now);
    return was && is && was->heights == is->heights;
}

// The places in the building where something has changed that bounds automatic rooms, or takes their place.
aecmath::BoxTree findChangedPlaces(const CModelChanges& changes)
{
    std::vector<MbCube> places;
    const auto add = [&](const MbRect& plan, const MbRect1D& heights) {
        if (!plan.IsEmpty())
            places.emplace_back(MbCartPoint3D(plan.left, plan.bottom, heights.min),
                                MbCartPoint3D(plan.right, plan.top, heights.max));
    };
    const IObjectProvider& base = changes.now.getBase();
    const auto addObstacles = [&](const CItemIdSet& ids, const IObjectProvider& model) {
        for (const IModelObject* object : CObjectSet(model, ids))
            if (const auto obstacle = findRoomObstacle(*object, model))
                add(obstacle->getBox(), obstacle->heights);
    };
    for (const ShapeType* type : c_roomObstacleTypes) {
        const CItemIdSet lifted = filterByTypes(changes.now, changes.liftedIds, {type->code}).getIds();
        CItemIdSet changed;
        for (const std::uint32_t id : changes.getChangedIds(type->code) | lifted)
            if (!standsAsBefore(id, changes))
                changed.insert(id);
        addObstacles(changed, changes.now);
        addObstacles(changed | changes.getRemovedIds(type->code), base);
    }
    // Where a room was, another one may have its seed. Where one comes to, another one may be.
    const CItemIdSet lifted = filterByTypes(changes.now, changes.liftedIds, {CRoom::c_typeCode}).getIds();
    for (const std::uint32_t id :
         changes.getRemovedIds(CRoom::c_typeCode) | changes.getChangedIds(CRoom::c_typeCode) | lifted) {
        const auto* now = changes.getNow<CRoom>(id);
        if (now && !lifted.has(id) && !hasOtherPlace(id, changes))
            continue;
        if (const auto* before = shapeCast<CRoom>(base.get(id)); before && before->getContour())
            add(before->getContour()->GetGabarit(), getAbsoluteHeights(*before, base));
        if (now && now->isAutomaticRoom())
            add(MbRect() |= *now->getSeedPoint(), getAbsoluteHeights(*now, changes.now));
    }
    return aecmath::BoxTree(std::move(places));
}

} // namespace

void settleRooms(const CModelChanges& changes)
{
    ITransaction& transaction = changes.now;
    const aecmath::BoxTree changedPlaces = findChangedPlaces(changes);
    const auto touchesChange = [&](const CRoom& room, const MbRect& plan) {
        const MbRect1D heights = getAbsoluteHeights(room, transaction);
        const double top = std::max(heights.min, heights.max - 1); // what stands on the ceiling is another storey's
        bool touches = false;
        changedPlaces.forEachTouching({{plan.left, plan.bottom, heights.min}, {plan.right, plan.top, top}},
                                      Math::LengthEps, [&](std::size_t) { touches = true; });
        return touches;
    };
    const CItemIdSet changed = changes.getChangedIds(CRoom::c_typeCode);
    CItemIdSet rooms, open;
    for (const std::uint32_t id : transaction.getIdsByType(CRoom::c_typeCode)) {
        const auto& room = *shapeCast<CRoom>(transaction.get(id));
        if (!room.isAutomaticRoom())
            continue;
        if (changed.has(id) && hasOtherPlace(id, changes) && !room.isContourDegenerate())
            rooms.insert(id);
        else if (!touchesChange(room, {-MB_MAXDOUBLE, -MB_MAXDOUBLE, MB_MAXDOUBLE, MB_MAXDOUBLE}))
            continue;
        else if (hasNoSpace(room))
            open.insert(id); // a far wall may enclose it
        else if (touchesChange(room, room.getContour()->GetGabarit()))
            rooms.insert(id);
    }
    findRoomRegions(rooms, transaction, OpenRooms::KeepTheirOutline);
    findRoomRegions(open, transaction, OpenRooms::KeepTheirOutline); // none takes the place of a room that was there
    reseatRooms(rooms | open, transaction);
}

} // namespace aec::drawing
