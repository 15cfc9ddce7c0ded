#pragma once

#include "kernel/Matrix3D.h"
#include "model/core/ItemIdSet.h"

#include <map>
#include <vector>

namespace aec {

class IObjectProvider;
class RouteChange;

// What becomes of the fittings and accessories on routes that change.
struct FollowingShapes
{
    std::map<std::uint32_t, MbMatrix3D> moves; // of those that go along, by id
    CItemIdSet lost; // would lose the place of their ports on a route, or the pipe beside them all its length
};

// The changes of one step. The model of the first is the one before it.
FollowingShapes findFollowingShapes(const std::vector<RouteChange>& changes, const IObjectProvider& provider);

} // namespace aec
