#include "model/elements/Wall.h"
#include "kernel/Boolean.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/openings/Hole.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

// The finished body is what the openings of the wall leave of it.
Bodies makeBodies(const drawing::CWall& wall, const IObjectProvider& objects)
{
    const MbRect1D heights = getAbsoluteVerticalExtent(wall, objects);
    const MbPlacement3D bottom(MbCartPoint3D(0, 0, heights.min));
    const SPtr<MbSolid> body =
        ExtrusionSolid({bottom, *wall.getSides().getRegion()}, MbVector3D::zAxis, {heights.GetScale()});
    std::vector<SPtr<MbSolid>> holes; // null for those without a body
    for (const std::uint32_t id : wall.getOwnedIds())
        if (const auto* hole = shapeCast<drawing::CHole>(objects.get(id)); hole && !hole->isDegenerate())
            holes.push_back(makeHoleBody(*hole, objects, 5));
    return {body, body && !holes.empty() ? UnionResult(*body, holes, bo_Difference) : body};
}

} // namespace refhost
