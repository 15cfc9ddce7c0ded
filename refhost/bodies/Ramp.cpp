/*
 * Fills the space between the ramp's cross lines with one solid, whose top rises evenly along the
 * way, then moves it from local to model coordinates.
 */
#include "model/elements/Ramp.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "refhost/bodies/Bodies.h"
#include "refhost/bodies/Run.h"

namespace refhost {

using namespace aec;
using drawing::CRamp;

Bodies makeBodies(const CRamp& ramp, const IObjectProvider& objects)
{
    const auto lines = makeCrossLines(ramp.getLocalBaseline(), {-ramp.getCentreOffset(), ramp.getWidth()});
    if (lines.empty() || !(lines.back().way > 0))
        return {};
    // Needs the check above: 600 over a way of 6000 gives 0.1, a way of 0 would divide by zero.
    const double slope = ramp.getHeight() / lines.back().way;
    const bool isSlab = ramp.getStyle() == drawing::eRampFormType::RampThickened;
    const SPtr<MbSolid> body = makeRunBody(
        lines, [&](double way, int) { return isSlab ? way * slope - ramp.getThickness() : 0; },
        [&](double way, int) { return way * slope; });
    if (body)
        body->Transform(CAltitudeGetter(objects).getMatrix(ramp));
    return {body, body};
}

} // namespace refhost
