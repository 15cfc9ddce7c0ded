#pragma once

class CItemIdSet;

namespace aec {

class IObjectProvider;
class ITransaction;

// Mesh shapes that lie on others: imported doors, windows and hatches in their openings or in the mesh shape from which
// these were cut, railings on their stair.

// Those that lie on no other objects than these.
CItemIdSet findCarriedMeshes(const CItemIdSet& ids, const IObjectProvider& objects);

// Lets those follow that the transaction has left behind: it has changed the place of what they lie on, but not theirs.
void moveCarriedMeshes(ITransaction& transaction);

} // namespace aec
