#pragma once

#include "kernel/Contour.h"
#include "model/openings/WallHoleCoupling.h"

#include <vector>

namespace aec {

class IObjectProvider;

namespace drawing {
class CHole;
class CWall;
} // namespace drawing

// Files give an opening that turns corners as an outline in plan. The model lays it along the centre lines of walls as
// they are joined, from a place in one of them to both sides.
struct WayThrough
{
    double width; // of the opening, along the walls
    drawing::HolePositionParam position;
    MbCartPoint begin, end; // in the direction of the wall
};

// How the opening may run from the wall's centre line, where that lies inside the outline, on into the walls that are
// joined to it. More than one way where it ends in a joint: it turns there, or it goes straight on. The given opening
// is surely too long, and shows the way.
std::vector<WayThrough> findWaysThrough(const drawing::CWall& wall, const MbContour& outline,
                                        const drawing::CHole& longHole, const IObjectProvider& walls);

} // namespace aec
