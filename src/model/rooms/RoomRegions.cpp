#include "model/rooms/RoomRegions.h"

#include "aecmath/Precise.h"
#include "model/elements/Room.h"
#include "model/rooms/RoomBorders.h"
#include "model/rooms/RoomFinder.h"
#include "model/rooms/RoomPositionValidator.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec::drawing {

namespace {

constexpr double c_sameRegion = 1e-10; // a region that differs by less isn't written

// Goes from room to room. Each takes its place from those that follow, but none from those that share its space.
class RegionSearch
{
public:
    RegionSearch(const CItemIdSet& roomIds, ITransaction& transaction)
        : m_model(transaction), m_finder(transaction), m_waiting(roomIds)
    {
        for (const std::uint32_t id : roomIds)
            ++m_counts[getRoom(id).getLevelId()];
        for (const std::uint32_t id : transaction.getIdsByType(CRoom::c_typeCode)) {
            const CRoom& room = getRoom(id);
            if (!m_counts.contains(room.getLevelId()) || room.isContourDegenerate() || transaction.isPhantom(id))
                continue;
            m_before.push_back({id, room.getContour()->GetGabarit()});
            if (!roomIds.has(id))
                m_found.push_back(m_before.back());
        }
        for (const std::uint32_t id : transaction.getBase().getIdsByType(CRoom::c_typeCode))
            if (const auto& room = *shapeCast<CRoom>(transaction.getBaseObject(id));
                m_counts.contains(room.getLevelId()) && !room.isContourDegenerate() &&
                hasLeft(room, shapeCast<CRoom>(transaction.get(id))))
                m_gone.push_back(&room);
    }

    void update(std::uint32_t id, OpenRooms openRooms)
    {
        m_waiting.erase(id);
        const CRoom& room = getRoom(id);
        const SPtr<MbRegion> present = room.getRegion(), outline = findOutline(room);
        const bool isFree = !isTaken(room);
        SPtr<MbRegion> region = isFree ? findRegion(room, outline) : nullptr;
        const bool isOpen = isFree && !region && outline && (openRooms == OpenRooms::KeepTheirOutline || room.isOpen());
        if (isOpen)
            region = outline;
        if (region)
            m_found.push_back({id, region->GetGabarit()});
        else
            region = new MbRegion(aecmath::PointContour(*room.getSeedPoint()));
        if (isOpen != room.isOpen())
            shapeCast<CRoom>(m_model.getForModify(id))->setOpen(isOpen);
        if (!present || !present->IsSame(*region, c_sameRegion)) {
            m_former.emplace(id, present);
            shapeCast<CRoom>(m_model.getForModify(id))->setRegion(*region);
        }
    }

private:
    struct Outline
    {
        std::uint32_t roomId;
        MbRect box;
    };

    const CRoom& getRoom(std::uint32_t id) const { return *shapeCast<CRoom>(m_model.get(id)); }

    // The one round the seed that the room has, or had before it became empty. Null when there is none.
    SPtr<MbRegion> findOutline(const CRoom& room) const
    {
        for (const CRoom* state : {&room, shapeCast<CRoom>(m_model.getBaseObject(room.getId()))})
            if (state && !state->isContourDegenerate())
                if (const SPtr<MbRegion> region = state->getRegion();
                    region->PointLocation(*room.getSeedPoint()) != loc_OutOfItem)
                    return region;
        return nullptr;
    }

    bool isTaken(const CRoom& room) const
    {
        const MbCartPoint seed = *room.getSeedPoint();
        return std::ranges::any_of(m_found, [&](const Outline& outline) {
            if (!outline.box.Contains(seed, Math::LengthEps))
                return false;
            const CRoom& other = getRoom(outline.roomId);
            // One of another storey may reach a little into this one.
            return room.getLevelId() == other.getLevelId() &&
                   aecmath::areRectsOverlapped(getAbsoluteHeights(room, m_model), getAbsoluteHeights(other, m_model)) &&
                   other.getRegion()->PointLocation(seed) != loc_OutOfItem;
        });
    }

    // The space between the walls, less what others have of it.
    SPtr<MbRegion> findRegion(const CRoom& room, const SPtr<MbRegion>& outline)
    {
        MbRect area;
        if (outline) {
            area = outline->GetGabarit();
            area.Enlarge(2000); // rooms seldom grow by more
        }
        const MbCartPoint seed = *room.getSeedPoint();
        const SPtr<MbRegion> space = m_finder.findRegion(room.getLevelId(), seed, room.getVerticalExtent().min, area,
                                                         m_counts.at(room.getLevelId()));
        if (!space || (outline && space->IsSame(*outline, c_sameRegion)))
            return space;
        SPtr<MbRegion> own = space;
        if (outline) {
            std::vector<SPtr<MbRegion>> neighbours;
            for (const CRoom* other : findNeighbours(room, outline->GetGabarit()))
                // A wall may stand between them now.
                if (!other->isAutomaticRoom() || space->PointLocation(*other->getSeedPoint()) != loc_OutOfItem)
                    neighbours.push_back(getRegionBefore(*other));
            own = cutAtBorders(space, *outline, neighbours, seed);
        }
        const std::vector<SPtr<MbRegion>> held = findHeld(room, space, own);
        if (held.empty())
            return own;
        for (const SPtr<MbRegion>& part : BooleanRegions({&own, 1}, held, bo_Difference))
            if (part->PointLocation(seed) != loc_OutOfItem)
                return part;
        return nullptr;
    }

    // What other rooms have of the space, and what those that wait keep of it: all that they have when they were drawn
    // until now, and what they have of its own part when they shared a space before, or another one has left it. One
    // that had its own, which has become one with this, keeps nothing.
    std::vector<SPtr<MbRegion>> findHeld(const CRoom& room, const SPtr<MbRegion>& space,
                                         const SPtr<MbRegion>& own) const
    {
        const MbRect box = space->GetGabarit();
        const auto isIn = [&](const SPtr<MbRegion>& region, const CRoom& other) {
            return other.isAutomaticRoom() && areOnOneFloor(room, other) &&
                   region->PointLocation(*other.getSeedPoint()) == loc_InItem;
        };
        std::vector<SPtr<MbRegion>> held;
        for (const Outline& outline : m_found)
            if (box.IsIntersect(outline.box))
                if (const CRoom& other = getRoom(outline.roomId); isIn(space, other))
                    held.push_back(other.getRegion());
        const bool isLeft = std::ranges::any_of(m_gone, [&](const CRoom* gone) { return isIn(own, *gone); });
        const MbRect ownBox = own->GetGabarit();
        for (const Outline& outline : m_before)
            if (m_waiting.has(outline.roomId) && ownBox.IsIntersect(outline.box))
                if (const CRoom& other = getRoom(outline.roomId);
                    wasDrawn(other) ? isIn(space, other)
                                    : isIn(own, other) && (isLeft || sharesItsSpace(other, outline.box)))
                    held.push_back(other.getRegion());
        return held;
    }

    bool wasDrawn(const CRoom& room) const
    {
        const auto* before = shapeCast<CRoom>(m_model.getBaseObject(room.getId()));
        return before && !before->isAutomaticRoom();
    }

    bool sharesItsSpace(const CRoom& room, const MbRect& box) const
    {
        return std::ranges::any_of(findNeighbours(room, box), [&](const CRoom* other) {
            return other->isAutomaticRoom() && haveBorder(*room.getRegion(), getRegionBefore(*other));
        });
    }

    std::vector<const CRoom*> findNeighbours(const CRoom& room, const MbRect& box) const
    {
        std::vector<const CRoom*> neighbours;
        for (const Outline& outline : m_before)
            if (outline.box.IsIntersect(box, aecmath::wallMeetingTolerance))
                if (const CRoom& other = getRoom(outline.roomId); areOnOneFloor(room, other))
                    neighbours.push_back(&other);
        return neighbours;
    }

    bool areOnOneFloor(const CRoom& room, const CRoom& other) const
    {
        return room.getId() != other.getId() && room.getLevelId() == other.getLevelId() &&
               std::abs(getAbsoluteHeights(room, m_model).min - getAbsoluteHeights(other, m_model).min) <= c_floorStep;
    }

    SPtr<MbRegion> getRegionBefore(const CRoom& room) const
    {
        const auto former = m_former.find(room.getId());
        return former == m_former.end() ? room.getRegion() : former->second;
    }

    ITransaction& m_model;
    RoomFinder m_finder;
    std::map<std::uint32_t, std::size_t> m_counts;    // of the rooms that are looked for, by level
    std::vector<Outline> m_before;                    // of all rooms on these levels
    std::vector<const CRoom*> m_gone;                 // as they stood on these levels
    std::vector<Outline> m_found;                     // of those that stay, and of those that have been found
    std::map<std::uint32_t, SPtr<MbRegion>> m_former; // of those that have another one now
    CItemIdSet m_waiting;                             // for their turn
};

} // namespace

bool hasLeft(const CRoom& before, const CRoom* now)
{
    return !now || before.getSeedPoint() != now->getSeedPoint() || before.getLevelId() != now->getLevelId() ||
           before.getVerticalExtent() != now->getVerticalExtent();
}

void findRoomRegions(const CItemIdSet& roomIds, ITransaction& transaction, OpenRooms openRooms)
{
    CObjectSet rooms(transaction, CObjectSet::Content::Empty);
    for (const IModelObject* room : filterByTypes(transaction, roomIds, {CRoom::c_typeCode}))
        if (shapeCast<CRoom>(room)->isAutomaticRoom())
            rooms.insert(room->getId());
    if (rooms.isEmpty())
        return;
    RegionSearch search(rooms.getIds(), transaction);
    for (const std::uint32_t id : rooms.getIdsOrderedByOrdinal())
        search.update(id, openRooms);
}

} // namespace aec::drawing
