#pragma once

class CItemIdSet;
struct MbVector3D;

namespace aec {

class ITransaction;

// Moves fittings, accessories, pipes, ducts and cables without their routes: onto the route that passes through their
// new place, or off all routes. What lies on one of `ownRouteIds` is where it belongs and stays there, and no other
// component goes onto these.
void moveRouteComponents(const CItemIdSet& ids, const CItemIdSet& ownRouteIds, const MbVector3D& by,
                         ITransaction& transaction);

} // namespace aec
