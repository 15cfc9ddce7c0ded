#pragma once

class CItemIdSet;

namespace aec {

class IObjectProvider;
class ITransaction;

// What came in with other objects and goes where they go: doors, windows and hatches in their openings or in the mesh
// shape from which these were cut, railings on their stair, bars and other parts of a wall or slab.

// What follows no other objects than these.
CItemIdSet findFollowers(const CItemIdSet& ids, const IObjectProvider& objects);

// Lets those follow that the transaction has left behind, and the electrical devices that are mounted on walls and the
// like: it has changed the place of what they hang on, but not theirs. The lifted ones stand on levels that were
// raised. Returns what has followed.
CItemIdSet moveFollowers(const CItemIdSet& liftedIds, ITransaction& transaction);

} // namespace aec
