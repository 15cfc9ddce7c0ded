#include "model/rooms/RoomPositionValidator.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Room.h"
#include "model/storage/ValidationResult.h"

namespace aec {

namespace drawing {

MbRect1D getAbsoluteHeights(const CRoom& room, const IObjectProvider& provider)
{
    MbRect1D heights = room.getVerticalExtent();
    heights.Move(CAltitudeGetter(provider).getAltitude(room));
    return heights;
}

// Not one that stands in a hole of the room.
static bool isInside(const MbContour& outline, const CRoom& room, const MbContour& roomOutline)
{
    const auto& holes = room.getHoles();
    return aecmath::isCurveInContour(outline, roomOutline) &&
           std::none_of(holes.begin(), holes.end(),
                        [&](const SPtr<const MbContour>& hole) { return aecmath::isCurveInContour(outline, *hole); });
}

bool hasPositionConflict(const CRoom& room, const CObjectSet& candidates)
{
    AEC_ASSERT(!room.isAutomaticRoom());
    const SPtr<const MbContour> outline = room.getContour();
    if (!outline)
        return false;
    const IObjectProvider& provider = candidates.getProvider();
    const MbRect1D heights = getAbsoluteHeights(room, provider);
    const MbRect box = outline->GetGabarit();
    const auto isInConflict = [&](const IModelObject* object) {
        const auto& other = *shapeCast<CRoom>(object);
        if (other.getId() == room.getId() || other.isAutomaticRoom() ||
            !aecmath::areRectsOverlapped(heights, getAbsoluteHeights(other, provider)))
            return false;
        const SPtr<const MbContour> otherOutline = other.getContour();
        return otherOutline && box.IsIntersect(otherOutline->GetGabarit()) &&
               (isInside(*outline, other, *otherOutline) || isInside(*otherOutline, room, *outline));
    };
    return std::any_of(candidates.begin(), candidates.end(), isInConflict);
}

CObjectSet validateRoomPositions(const CObjectSet& rooms, const CObjectSet& others, bool includeRooms)
{
    const CObjectSet candidates(rooms.getProvider(), includeRooms ? rooms.getIds() | others.getIds() : others.getIds());
    CItemIdSet valid;
    for (const IModelObject* object : rooms) {
        const auto& room = *shapeCast<CRoom>(object);
        if (room.isAutomaticRoom() || !hasPositionConflict(room, candidates))
            valid.insert(room.getId());
    }
    return {rooms.getProvider(), valid};
}

} // namespace drawing

std::shared_ptr<IValidationResult> validateImportedRooms(const CItemIdSet& candidates, const CItemIdSet& importedIds,
                                                         const IObjectProvider& provider)
{
    const CObjectSet rooms = filterByTypes(provider, candidates, {drawing::CRoom::c_typeCode});
    CItemIdSet sound;
    for (const IModelObject* room : rooms)
        if (!room->isDegenerate())
            sound.insert(room->getId());
    const CItemIdSet valid =
        drawing::validateRoomPositions({provider, sound},
                                       filterByTypes(provider, importedIds, {drawing::CRoom::c_typeCode}), true)
            .getIds();
    return std::make_shared<CValidationSingleResult>(valid, rooms.getIds() - valid, rooms.getIds() - sound);
}

} // namespace aec
