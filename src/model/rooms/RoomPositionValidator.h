#pragma once

#include "kernel/Rect.h"
#include "model/storage/ObjectSet.h"

#include <memory>

namespace aec {

class IValidationResult;

namespace drawing {

class CRoom;

// In the building, from the floor to the ceiling.
MbRect1D getAbsoluteHeights(const CRoom& room, const IObjectProvider& provider);

// Whether a drawn room lies in one of the candidates, or one of them in it, at heights that overlap. Automatic rooms
// never stand in the way, and are never asked about.
bool hasPositionConflict(const CRoom& room, const CObjectSet& candidates);

// The rooms that stand where they may, compared with the others and, if asked to, with each other. Both sets hold
// nothing but rooms.
CObjectSet validateRoomPositions(const CObjectSet& rooms, const CObjectSet& others, bool includeRooms);

} // namespace drawing

// Rooms that an import has just made, compared with each other and with all that was imported before. They are invalid
// in a wrong position, and degenerate as well without a sound outline.
std::shared_ptr<IValidationResult> validateImportedRooms(const CItemIdSet& candidates, const CItemIdSet& importedIds,
                                                         const IObjectProvider& provider);

} // namespace aec
