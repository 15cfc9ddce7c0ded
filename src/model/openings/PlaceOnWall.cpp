/*
 * Works out how distances along an old wall line translate to a new one. The constructor compares
 * the ends of both lines, then their direction and middle, and settles an origin, a sense and a
 * stretch; the call operator applies these to a pair of distances. When no case fits, distances
 * from the start stay as they are.
 */
#include "model/openings/PlaceOnWall.h"

#include "aecmath/Precise.h"
#include "kernel/Curve.h"

#include <cmath>

namespace aec::drawing {

double getDistance(const MbCurve& curve, double t)
{
    // The sign comes from the parameters, as the length doesn't carry it.
    const double length = curve.CalculateLength(curve.GetTMin(), t);
    return t < curve.GetTMin() ? -length : length;
}

PlaceOnWall::PlaceOnWall(const MbCurve& before, const MbCurve& now) : m_ring(now.IsClosed() ? now.GetMetricLength() : 0)
{
    const MbCartPoint start = before.GetStartPoint(), end = before.GetEndPoint(), middle = before.GetMiddlePoint();
    const double newLength = now.GetMetricLength();
    const auto isTurned = [&](const MbCartPoint& p) {
        return before.Tangent(before.PointProjection(p)) * now.Tangent(now.PointProjection(p)) < 0;
    };
    const bool isRing = before.IsClosed() && now.IsClosed();
    // Another alignment or thickness moves the line square to itself.
    const auto getShift = [&](const MbCartPoint& p, const MbCartPoint& q) {
        // Only the part along the old line counts: an end moved square to it gives 0.
        return std::abs((p - q) * before.Tangent(before.PointProjection(q)));
    };
    const auto isAt = [&](const MbCartPoint& p, const MbCartPoint& q) {
        return getShift(p, q) <= aecmath::wallMeetingTolerance;
    };
    const bool hasItsEnds =
        isRing || (!before.IsClosed() && isAt(now.GetStartPoint(), start) && isAt(now.GetEndPoint(), end));
    // An arc that grows from 3000 to 3300 between the same ends gives 1.1.
    if (hasItsEnds && (before.IsA() == pt_Arc || now.IsA() == pt_Arc))
        m_stretch = newLength / before.GetMetricLength();
    const double length = before.GetMetricLength() * m_stretch;
    const bool endMovedLess =
        aecmath::MetricPrecise(now.GetEndPoint().DistanceToPoint(end)) < now.GetStartPoint().DistanceToPoint(start);
    // The start holds, so the defaults do. If both ends pass, the one that moved less decides.
    if (!isRing && isAt(now.GetStartPoint(), start) && !endMovedLess)
        return;
    if (!isRing && isAt(now.GetEndPoint(), end)) {
        // A wall prolonged at its start from 4000 to 5000 gets origin 1000: what was at 500 is now
        // at 1500.
        m_origin = newLength - length;
    } else if (!isRing && isAt(now.GetEndPoint(), start) && isTurned(start)) { // drawn from the other end
        m_sense = -1;
        m_origin = newLength;
    } else if (!isRing && isAt(now.GetStartPoint(), end) && isTurned(end)) {
        m_sense = -1;
        m_origin = length;
    } else if ((isRing || !aecmath::MetricPrecise::equal(length, newLength)) &&
               now.IsPointOn(middle, aecmath::wallMeetingTolerance)) {
        m_sense = isTurned(middle) ? -1 : 1; // still runs there, with other ends
        // Chosen so that half the old length falls on the old middle.
        m_origin = getDistance(now, now.PointProjection(middle)) - m_sense * length / 2;
    }
}

std::pair<double, double> PlaceOnWall::operator()(double from, double to) const
{
    // Moves the middle of the pair but keeps its width: with stretch 1.1, 1000 to 2000 becomes
    // 1150 to 2150.
    const double spread = (m_stretch - 1) * (from + to) / 2;
    const double a = m_origin + m_sense * (from + spread), b = m_origin + m_sense * (to + spread);
    // Whole turns are taken off until the smaller distance lies within the ring; the larger may
    // pass its end.
    const double turns = m_ring > 0 ? m_ring * std::floor(std::min(a, b) / m_ring) : 0;
    return {a - turns, b - turns};
}

} // namespace aec::drawing
