/*
 * Finds the line of a railing from its host. getRailingByObjectBaseline looks the host up, checks
 * the offset against the width and leaves the rest to one helper for stairways and one for ramps.
 * Both helpers count distances to the left as positive and get the inward direction from toLeft.
 */
#include "model/elements/RailingByObjectBaselineGetter.h"

#include "kernel/Line.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Ramp.h"
#include "model/elements/Stairway.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

using drawing::RailingHostReference;

// How far an edge moves to the left when it moves inwards by a distance.
double toLeft(int side, double inwards)
{
    return side == 0 ? -inwards : side == 2 ? inwards : 0;
}

SPtr<MbCurve> getStairwayEdgeCurve(const drawing::CStairway& stairway, const RailingHostReference& reference,
                                   double offset)
{
    const auto index = stairway.getSegmentIndexByName(std::uint32_t(reference.segmentName));
    if (!index)
        return nullptr;
    const double edge = reference.side == 0   ? stairway.getWidth() / 2
                        : reference.side == 2 ? -stairway.getWidth() / 2
                                              : 0;
    // On a stairway 1000 mm wide with an offset of 100 mm, the left edge gives 500 - 100 = 400 and
    // the right one -500 + 100 = -400.
    const double position = edge + toLeft(reference.side, offset);
    aecmath::CSidesChain chain = stairway.getSidesChain();
    chain.addLine(position);
    chain.link();
    const auto& flights = chain.getSegments();
    // getLine has to be asked with the same value that addLine got. An index past the last flight
    // gives no curve.
    return *index < flights.size() ? flights[*index].getLine(position).clone().curve() : nullptr;
}

SPtr<MbCurve> offsetCurve(const MbCurve& curve, double distance)
{
    SPtr<MbCurve> result = curve.Offset(distance);
    // Where a curve with a centre has no parallel at this distance, a segment of no length at that
    // centre stands in for it.
    if (const auto centre = curve.GetCentre(); !result && centre)
        result = new MbLineSegment(*centre, *centre);
    AEC_ASSERT(result);
    return result;
}

SPtr<MbCurve> getRampEdgeCurve(const drawing::CRamp& ramp, const RailingHostReference& reference, double offset)
{
    const SPtr<MbCurve> side = ramp.getSideCurve(reference.side);
    return side ? offsetCurve(*side, toLeft(reference.side, offset)) : nullptr;
}

} // namespace

aecmath::CElement2D getRailingByObjectBaseline(const RailingHostReference& reference, double offset,
                                               const IObjectProvider& objects)
{
    const IModelObject* host = objects.get(reference.hostId);
    const auto* stairway = shapeCast<drawing::CStairway>(host);
    const auto* ramp = shapeCast<drawing::CRamp>(host);
    if (!stairway && !ramp)
        AEC_FAIL("a railing stands on a stairway or a ramp");
    // At half the width the railing would reach the centre line, so 500 mm on a host 1000 mm wide
    // already gives an empty line.
    if (offset >= (stairway ? stairway->getWidth() : ramp->getWidth()) / 2)
        return aecmath::Empty;
    return aecmath::CElement2D(stairway ? getStairwayEdgeCurve(*stairway, reference, offset)
                                        : getRampEdgeCurve(*ramp, reference, offset));
}

} // namespace aec
