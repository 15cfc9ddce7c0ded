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

// The finished body is what the openings of the wall and the roofs over it leave of it.
Bodies makeBodies(const drawing::CWall& wall, const IObjectProvider& objects)
{
    const MbRect1D heights = getAbsoluteVerticalExtent(wall, objects);
    const MbPlacement3D bottom(MbCartPoint3D(0, 0, heights.min));
    const SPtr<MbSolid> body =
        ExtrusionSolid({bottom, *wall.getSides().getRegion()}, MbVector3D::zAxis, {heights.GetScale()});
    if (!body)
        return {};
    std::vector<SPtr<MbSolid>> cuts; // null for openings without a body
    for (const std::uint32_t id : wall.getOwnedIds())
        if (const auto* hole = shapeCast<drawing::CHole>(objects.get(id)); hole && !hole->isDegenerate())
            cuts.push_back(makeHoleBody(*hole, objects, 5));
    const CItemIdSet roofs =
        addRoofCuts(*body, objects, cuts, {wall.getSides().getLeftCurve(), wall.getSides().getRightCurve()});
    return {body, cuts.empty() ? body : UnionResult(*body, cuts, bo_Difference), roofs};
}

} // namespace refhost
