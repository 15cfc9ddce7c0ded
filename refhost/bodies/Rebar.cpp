/*
 * Sweeps a full disk of half the diameter along the rebar's filleted axis, on a duplicate, so that
 * moving it into the model leaves the source curve alone.
 */
#include "model/reinforcement/Rebar.h"
#include "aecmath/Solids.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

Bodies makeBodies(const drawing::CRebar& rebar, const IObjectProvider& objects)
{
    const SPtr<MbCurve3D> axis = rebar.getLocalFilletCurve()->Duplicate();
    axis->Transform(CAltitudeGetter(objects).getMatrix(rebar));
    const SPtr<MbSolid> body = aecmath::createSweptDiskSolid(rebar.getDiameter() / 2, 0, *axis);
    return {body, body};
}

} // namespace refhost
