#pragma once

class CItemIdSet;
struct MbVector3D;

namespace aec {

class CShapesMover;
class IConnectorsProvider;
class ITransaction;

// Changes of a building that stays whole: after each there is nothing left to do but to commit the transaction.
// ObjectRemoval.h has what goes. A host that wants to do some of it in another way, or for many objects at once, finds
// the single steps in joints/LinearShapeConnections.h.

// Lets everything follow objects that the transaction has changed. Walls are joined anew with those that they meet,
// and their openings go where they go, as do those of floors and roofs; automatic rooms get the outlines that walls
// leave them; pipes, ducts and cables follow what they are joined to as far as they can.
void updateAfterChange(const CItemIdSet& changedIds, const IConnectorsProvider& connectors, ITransaction& transaction);

// Moves objects with all that hangs on them. Walls that leave others are taken out of their joints, and joined anew
// where they come to stand. False when the mover can't; then the transaction is of no use any more.
bool moveObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover, ITransaction& transaction);

} // namespace aec
