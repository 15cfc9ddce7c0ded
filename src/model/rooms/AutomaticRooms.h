#pragma once

class CItemIdSet;

namespace aec {

class ITransaction;

namespace drawing {

// Finds the regions of the automatic rooms among these anew, after they were made or moved, in the order in which they
// were created. One whose seed stands in another room, in a wall or outdoors shrinks to its seed. A room whose region
// stays as it was isn't touched.
void updateAutomaticRoomsAfterMove(const CItemIdSet& movedRoomIds, ITransaction& transaction);

// Gives automatic rooms the outlines that the changed, moved and removed walls and footings of the transaction leave
// them. Those that touch none keep theirs. Where a wall has passed the seed of a room, it gets a new one.
void updateRoomsAfterChange(ITransaction& transaction);

} // namespace drawing
} // namespace aec
