#pragma once

#include "model/core/ItemIdSet.h"
#include "model/mep/MepRoute.h"

namespace aec {

class ITransaction;

// A route on its way to a new path.
struct RouteChange
{
    std::uint32_t routeId;
    RoutePath path;
    std::vector<MbVector3D> cornerMoves; // of the old path, ends included; empty for one drawn with other corners

    bool isRigid() const; // all corners move alike
};

// How far a place on a route goes when that is drawn with other corners: from a corner to the next of these, from
// anywhere else to the next piece that runs the same way, if there is one.
MbVector3D findMoveToPath(const CMepRoute& route, double t, const MbContour3D& path);

RouteChange makeRigidChange(const CMepRoute& route, const MbVector3D& move);

// Gives the routes their new paths and takes along the fittings and accessories on them. A shape goes with the corner
// at which it sits, or with that end of its segment that moves less; only aside when the ends part or meet. Returns the
// routes and shapes that moved; nothing, and the model is as it was, when a shape would lose the place of its ports on
// a route, or the pipe beside it all its length.
std::optional<CItemIdSet> changeRoutes(const std::vector<RouteChange>& changes, ITransaction& transaction);

} // namespace aec
