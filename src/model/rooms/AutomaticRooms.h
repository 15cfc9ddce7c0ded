#pragma once

class CItemIdSet;

namespace aec {

class CModelChanges;
class ITransaction;

namespace drawing {

// Finds the regions of the automatic rooms among these anew, after they were made or moved, in the order in which they
// were created. One whose seed stands in another room, in a wall or outdoors shrinks to its seed, unless it was open
// already. A room whose region stays as it was isn't touched.
void updateAutomaticRoomsAfterMove(const CItemIdSet& movedRoomIds, ITransaction& transaction);

// After changes: automatic rooms get the outlines that walls and footings leave them. Those that touch no changed ones
// keep theirs, and so do those that stand open now. Where a wall has passed the seed of a room, it gets a new one.
void settleRooms(const CModelChanges& changes);

} // namespace drawing
} // namespace aec
