#pragma once

class CItemIdSet;
struct MbVector3D;

namespace aec {

class ITransaction;

// Moves fittings, accessories, pipes, ducts and cables without their routes: onto the route that passes through their
// new place, or off all routes. The pipes that ended at a fitting are joined, and those at its new place are cut. A
// fitting stays where it joins several routes, and anything stays that finds its new place taken. What lies on one of
// `ownRouteIds` is where it belongs, and no other component goes onto these.
//
// A pipe that would come off all routes, and a route that is held at its ends, pull the run in their middle aside where
// the runs next to it can stretch. The answer is what went along with them.
CItemIdSet moveRouteComponents(const CItemIdSet& ids, const CItemIdSet& ownRouteIds, const MbVector3D& by,
                               ITransaction& transaction);

} // namespace aec
