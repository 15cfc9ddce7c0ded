#pragma once

#include "kernel/Rect.h"
#include "model/rooms/RoomObstacles.h"

#include <cstdint>
#include <map>

class MbRegion;

namespace aec {

class IObjectProvider;

namespace drawing {

inline constexpr double c_floorStep = 200; // the floors of rooms that share a space are hardly further apart, in mm

// Finds the outline of automatic rooms: what walls, footings, columns and drawn rooms leave free around a point.
//
// The building is cut at the height of a room's floor, whatever the levels of what stands there. A shape that begins at
// that height counts, one that ends there doesn't; a drawn room may begin a step higher. Each height is cut once, so a
// finder serves one operation on a model that doesn't change meanwhile; what the operation does to automatic rooms is
// of no account.
class RoomFinder
{
public:
    explicit RoomFinder(const IObjectProvider& objects);
    ~RoomFinder();

    // Null when the point stands in a wall or outdoors. The seed is given on the plan, the floor's height is measured
    // from the level. The outline runs counter-clockwise, holes clockwise. A single wall or column that stands free in
    // the room makes no hole; drawn rooms and what encloses other spaces, such as a shaft, do.
    //
    // The answer is the same with any area, and comes sooner with one that is little larger than the region, and with
    // the number of rooms at this height that will be asked for.
    SPtr<MbRegion> findRegion(std::uint32_t levelId, const MbCartPoint& seed, double height, const MbRect& area = {},
                              std::size_t roomCount = 1);

    // The plans of what bounds rooms with a floor at this height, in the area or near it.
    std::vector<SPtr<MbRegion>> getObstacles(std::uint32_t levelId, double height, const MbRect& area);

private:
    struct Cut;
    class Spaces;

    Cut& getCut(double height);

    const IObjectProvider& m_objects;
    std::vector<RoomObstacle> m_obstacles;
    std::map<std::int64_t, Cut> m_cuts; // by height, in millionths of a mm
};

} // namespace drawing
} // namespace aec
