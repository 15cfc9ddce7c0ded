/*
 * Cuts the centre line of a wall into legs, once without joints and once with them, so that both
 * lists can be read side by side.
 */
#include "model/openings/WallLegs.h"

#include "aecmath/Curves.h"
#include "kernel/Contour.h"
#include "model/elements/LinearShape.h"

namespace aec::drawing {

namespace {

std::vector<aecmath::CElement2D> split(const aecmath::CElement2D& centerline)
{
    if (!centerline.asContour())
        return {centerline};
    const SPtr<MbContour> legs = aecmath::getCombinedContour(*centerline.curve());
    return {legs->GetSegments().begin(), legs->GetSegments().end()};
}

} // namespace

WallLegs::WallLegs(const CLinearShape& wall)
    : original(split(wall.createOriginalCenterline())), actual(split(wall.getCenterline()))
{
    // With three legs before the joints and two after, an index would no longer name the same leg
    // in both lists.
    if (actual.size() != original.size()) // a joint took a whole leg
        actual = original;
}

} // namespace aec::drawing
