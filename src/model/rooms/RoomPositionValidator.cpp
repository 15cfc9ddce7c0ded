/*
 * Finds drawn rooms that lie within one another on the same level at overlapping heights. Each
 * room is first reduced to a place with outline, box and heights, and places are then compared in
 * pairs. Rooms that merely cross each other's outline don't conflict; one must lie within the
 * other. Automatic rooms and those without an outline have no place, so they neither block others
 * nor fail the position check themselves.
 */
#include "model/rooms/RoomPositionValidator.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Room.h"
#include "model/storage/ValidationResult.h"

#include <optional>

namespace aec {

namespace drawing {

MbRect1D getAbsoluteHeights(const CRoom& room, const IObjectProvider& provider)
{
    MbRect1D heights = room.getVerticalExtent();
    heights.Move(CAltitudeGetter(provider).getAltitude(room));
    return heights;
}

namespace {

// The space that a drawn room takes up.
struct Place
{
    // A reference, so a place is only good as long as the room it was made from.
    const CRoom& room;
    SPtr<const MbContour> outline;
    MbRect box;
    MbRect1D heights;

    // Not when it stands in a hole of the other. The boxes answer for most neighbours.
    bool isInside(const Place& other) const
    {
        // The cheap tests come first: two opposite corners of the box must lie in the other box
        // before any curves are compared. Holes matter only for a room that has passed both.
        const auto& holes = other.room.getHoles();
        return other.box.Contains(box.GetVertex(0), aecmath::meetingTolerance) &&
               other.box.Contains(box.GetVertex(2), aecmath::meetingTolerance) &&
               aecmath::isCurveInContour(*outline, *other.outline) &&
               std::none_of(holes.begin(), holes.end(), [&](const SPtr<const MbContour>& hole) {
                   // With the tolerance a room that fills the hole right up to its edge still
                   // counts as standing in it.
                   return aecmath::isCurveInContour(*outline, *hole, aecmath::wallMeetingTolerance);
               });
    }

    bool isInConflictWith(const Place& other) const
    {
        // A room may be among its own candidates and would lie in itself without the comparison of
        // ids. Asking both ways makes the conflict mutual: a small room in a large one puts both
        // in the wrong.
        return other.room.getId() != room.getId() && other.room.getLevelId() == room.getLevelId() &&
               box.IsIntersect(other.box) && aecmath::areRectsOverlapped(heights, other.heights) &&
               (isInside(other) || other.isInside(*this));
    }
};

std::optional<Place> findPlace(const CRoom& room, const IObjectProvider& provider)
{
    const SPtr<const MbContour> outline = room.getContour();
    if (room.isAutomaticRoom() || !outline)
        return std::nullopt;
    return Place{room, outline, outline->GetGabarit(), getAbsoluteHeights(room, provider)};
}

std::vector<Place> getPlaces(const CObjectSet& rooms)
{
    std::vector<Place> places;
    // The cast isn't checked, so the set may hold nothing but rooms.
    for (const IModelObject* room : rooms)
        if (const auto place = findPlace(*shapeCast<CRoom>(room), rooms.getProvider()))
            places.push_back(*place);
    return places;
}

bool isTaken(const Place& place, const std::vector<Place>& others)
{
    return std::ranges::any_of(others, [&](const Place& other) { return place.isInConflictWith(other); });
}

} // namespace

bool hasPositionConflict(const CRoom& room, const CObjectSet& candidates)
{
    AEC_ASSERT(!room.isAutomaticRoom());
    const auto place = findPlace(room, candidates.getProvider());
    return place && isTaken(*place, getPlaces(candidates));
}

CObjectSet validateRoomPositions(const CObjectSet& rooms, const CObjectSet& others, bool includeRooms)
{
    // The ids of both sets are looked up in the provider of the first, so both have to belong to
    // the same model.
    const CObjectSet candidates(rooms.getProvider(), includeRooms ? rooms.getIds() | others.getIds() : others.getIds());
    const std::vector<Place> taken = getPlaces(candidates);
    // Starts from all rooms, so those without a place stay valid. The places taken don't shrink as
    // rooms drop out, which keeps the result independent of order: if A holds B and B holds C, all
    // three fail when the rooms are compared with each other.
    CItemIdSet valid = rooms.getIds();
    for (const Place& place : getPlaces(rooms))
        if (isTaken(place, taken))
            valid.erase(place.room.getId());
    return {rooms.getProvider(), valid};
}

} // namespace drawing

std::shared_ptr<IValidationResult> validateImportedRooms(const CItemIdSet& candidates, const CItemIdSet& importedIds,
                                                         const IObjectProvider& provider)
{
    const CObjectSet rooms = filterByTypes(provider, candidates, {drawing::CRoom::c_typeCode});
    CItemIdSet sound;
    // Degenerate rooms are sorted out beforehand and can't become valid for want of an outline to
    // compare.
    for (const IModelObject* room : rooms)
        if (!room->isDegenerate())
            sound.insert(room->getId());
    const CItemIdSet valid =
        drawing::validateRoomPositions({provider, sound},
                                       filterByTypes(provider, importedIds, {drawing::CRoom::c_typeCode}), true)
            .getIds();
    // If room 2 lies in room 1 and room 3 is degenerate, none is valid, 1 to 3 are invalid, and 3
    // is listed as degenerate too. Candidates that aren't rooms appear in none of the sets.
    return std::make_shared<CValidationSingleResult>(valid, rooms.getIds() - valid, rooms.getIds() - sound);
}

} // namespace aec
