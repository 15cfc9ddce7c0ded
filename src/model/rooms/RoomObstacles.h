#pragma once

#include "kernel/Rect.h"
#include "kernel/RefItem.h"
#include "model/core/ShapeTypes.h"

#include <optional>
#include <vector>

class MbRegion;

namespace aec {

class CLevelBasedShape;
class IModelObject;
class IObjectProvider;

namespace drawing {

// What bounds rooms: walls, footings and columns, also those that an import has kept as meshes, and drawn rooms.
struct RoomObstacle
{
    const CLevelBasedShape* shape;
    MbRect1D heights; // in the building

    MbRect getBox() const;                       // on the level
    std::vector<SPtr<MbRegion>> getPlan() const; // none for a shape without a sound outline
};

// The classes of which some or all are obstacles.
inline constexpr const ShapeType* c_roomObstacleTypes[] = {&ShapeTypes::Room,          &ShapeTypes::Wall,
                                                           &ShapeTypes::WallFooting,   &ShapeTypes::Column,
                                                           &ShapeTypes::SingleFooting, &ShapeTypes::IfcMeshShape};

// Nothing for any other object.
std::optional<RoomObstacle> findRoomObstacle(const IModelObject& object, const IObjectProvider& model);

} // namespace drawing
} // namespace aec
