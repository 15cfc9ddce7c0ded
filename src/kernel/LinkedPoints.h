#pragma once

#include "kernel/Point3D.h"

#include <optional>
#include <vector>

// Points in space that take each other along when some of them are moved: the corners of a route whose pieces keep
// their directions.
namespace linked {

// The sine of the angle within which directions are one: rounded corners leave pieces a little askew.
inline constexpr double c_parallel = 1e-3;

enum class Slide
{
    Never,
    IfNeeded, // only where the others can't hold otherwise
    Freely
};

// Two points that stay to each other as they are, but for a slide along a direction.
struct Link
{
    std::size_t from = 0;
    std::size_t to = 0;
    MbVector3D along{};
    Slide slide = Slide::Never;
    MbVector3D change{}; // how much further `to` goes than `from`, whatever slides
};

// How each point moves when the moves of some are given. All links hold to 1e-6 mm, but for those that slide freely and
// may turn as little as c_parallel. Points slide as little as that needs. What nothing pulls stays exactly where it is.
// Nothing when the links can't all hold.
std::optional<std::vector<MbVector3D>> followMoves(const std::vector<std::optional<MbVector3D>>& given,
                                                   const std::vector<Link>& links);

} // namespace linked
