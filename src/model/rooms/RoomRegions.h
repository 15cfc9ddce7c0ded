#pragma once

class CItemIdSet;

namespace aec {

class ITransaction;

namespace drawing {

class CRoom;

// What becomes of a room around whose seed walls enclose no space.
enum class OpenRooms
{
    KeepTheirOutline, // they are open then
    Shrink,           // to the seed, unless they were open before
};

// Whether a room is gone or was put elsewhere. What walls make of it is of no account.
bool hasLeft(const CRoom& before, const CRoom* now);

// Finds the regions of the automatic rooms among these anew, in the order in which they were created. One whose seed
// stands in another room shrinks to its seed. A room whose region stays as it was isn't touched.
void findRoomRegions(const CItemIdSet& roomIds, ITransaction& transaction, OpenRooms openRooms);

} // namespace drawing
} // namespace aec
