#include "model/rooms/AutomaticRooms.h"

#include "aecmath/Precise.h"
#include "kernel/Region.h"
#include "model/elements/Room.h"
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
    MbRect area; // which nearly always tells enough about a few rooms
    for (const IModelObject* object : moved) {
        const auto& room = *shapeCast<CRoom>(object);
        levelIds.insert(room.getLevelId());
        if (room.getContour())
            area |= room.getContour()->GetGabarit();
    }
    area.Enlarge(2000);
    std::vector<Taken> others;
    for (const IModelObject* object :
         filterByTypes(transaction, transaction.getNonPhantomIds() - movedRoomIds, {CRoom::c_typeCode}))
        if (const auto& room = *shapeCast<CRoom>(object); levelIds.has(room.getLevelId()) && room.getContour())
            others.emplace_back(room, room.getRegion(), transaction);

    RoomFinder finder(transaction), finderNearby(transaction, area);
    const auto findRegion = [&, areFew = !others.empty()](const CRoom& room) {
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

} // namespace aec::drawing
