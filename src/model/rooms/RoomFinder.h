#pragma once

#include "kernel/Rect.h"
#include "kernel/RefItem.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

class MbEnclosures;
class MbRegion;

namespace aec {

class IModelObject;
class IObjectProvider;

namespace drawing {

// What walls, columns and footings take of the rooms around them; on the level, with the height above the foot.
struct RoomObstacle
{
    std::vector<SPtr<MbRegion>> plan; // empty for any other object
    double height = 0;
};
RoomObstacle getRoomObstacle(const IModelObject& object);

// Finds the outline of automatic rooms: what walls, footings, columns and drawn rooms leave free around a point.
//
// The building is cut at the height of a room's floor, whatever the levels of what stands there. A shape that begins at
// that height counts, one that ends there doesn't. Each height is cut once, so a finder serves one operation on a model
// that doesn't change meanwhile; what the operation does to automatic rooms is of no account.
class RoomFinder
{
public:
    // It looks first at what reaches into the area of a level, if that has one. An outline that lies in it whole is the
    // right one all the same.
    explicit RoomFinder(const IObjectProvider& objects, std::map<std::uint32_t, MbRect> areas = {});
    ~RoomFinder();

    // Null when the point stands in a wall or outdoors. The seed is given on the plan, the floor's height is measured
    // from the level. The outline runs counter-clockwise, holes clockwise. A single wall or column that stands free in
    // the room makes no hole; drawn rooms and what encloses other spaces, such as a shaft, do.
    SPtr<MbRegion> findRegion(std::uint32_t levelId, const MbCartPoint& seed, double height);

private:
    struct Bound
    {
        const IModelObject* object;
        double bottom, top;
    };

    const MbEnclosures& getEnclosures(double cutHeight, const MbRect& area);

    const IObjectProvider& m_objects;
    const std::map<std::uint32_t, MbRect> m_areas;
    std::vector<Bound> m_bounds;
    // By height, in millionths of a mm, and area.
    std::map<std::pair<std::int64_t, const MbRect*>, std::unique_ptr<const MbEnclosures>> m_enclosures;
};

} // namespace drawing
} // namespace aec
