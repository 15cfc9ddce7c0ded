#pragma once

#include "kernel/Point3D.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

namespace aec {

class IObjectProvider;
class RouteChange;

// How far fittings and accessories go with their routes when these change, by id. Nothing when one would lose the place
// of its ports on a route, or the pipe beside it all its length.
std::optional<std::map<std::uint32_t, MbVector3D>> findFollowingShapes(const std::vector<RouteChange>& changes,
                                                                       const IObjectProvider& provider);

} // namespace aec
