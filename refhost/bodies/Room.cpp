/*
 * Sweeps the plan region of a room straight up from its absolute base elevation by its height, one
 * solid serving as uncut and finished body alike.
 */
#include "model/elements/Room.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/elements/AltitudeGetter.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

// The air in the room.
Bodies makeBodies(const drawing::CRoom& room, const IObjectProvider& objects)
{
    // Without area the bodies stay empty and the region is not touched.
    if (room.calculateArea() == 0)
        return {};
    const MbPlacement3D floor(MbCartPoint3D(0, 0, CAltitudeGetter(objects).getAbsoluteBaseElevation(room)));
    const SPtr<MbSolid> body = ExtrusionSolid({floor, *room.getRegion()}, MbVector3D::zAxis, {room.getHeight()});
    return {body, body};
}

} // namespace refhost
