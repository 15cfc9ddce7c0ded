#pragma once

class CItemIdSet;
struct MbVector3D;

namespace aec {

class ITransaction;

// Moves fittings, accessories, pipes, ducts and cables without their routes: onto the route that passes through their
// new place, or off all routes. A pipe stays that finds its new place taken. Fittings needn't have room there yet, nor
// pipes that end at them: that is settled afterwards. What lies on one of `ownRouteIds` is where it belongs, and no
// other component goes onto these.
//
// A pipe that would come off all routes, and a route that is held at its ends, pull the run in their middle aside where
// the runs next to it can stretch. The answer is what went along with them.
CItemIdSet moveRouteComponents(const CItemIdSet& ids, const CItemIdSet& ownRouteIds, const MbVector3D& by,
                               ITransaction& transaction);

} // namespace aec
