#pragma once

class CItemIdSet;

namespace aec {

class ITransaction;

namespace drawing {

// Finds the regions of the automatic rooms among these anew, in the order in which they were created. One whose seed
// stands in another room, in a wall or outdoors shrinks to its seed. A room whose region stays as it was isn't touched.
void findRoomRegions(const CItemIdSet& roomIds, ITransaction& transaction);

} // namespace drawing
} // namespace aec
