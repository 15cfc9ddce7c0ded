#pragma once

class CItemIdSet;

namespace aec {

class IObjectProvider;
class ITransaction;

// What came in with other objects and goes where they go: doors, windows and hatches in their openings or in the mesh
// shape from which these were cut, railings on their stair, bars and other parts of a wall or slab.

// What follows no other objects than these.
CItemIdSet findFollowers(const CItemIdSet& ids, const IObjectProvider& objects);

// Lets those follow that the transaction has left behind: it has changed the place of what they follow, but not theirs.
void moveFollowers(ITransaction& transaction);

} // namespace aec
