/*
 * Works out the corner dimension of two straight segments from the crossing of their extended
 * lines. The segments' tangents there are turned or exchanged until the first looks away from the
 * segments and the second towards them. The state records what was done, and angleFromDegrees uses
 * it to convert a dimension's value to match.
 */
#include "model/profiles/SectionProfileConstraintAngleCalculator.h"

#include "aecmath/Curves.h"
#include "base/Assertion.h"

#include <numbers>
#include <utility>

namespace aec {

bool CSectionProfileConstraintAngleCalculator::calculate(const MbCurve* first, const MbCurve* second)
{
    if (!first || !second || !first->IsStraight() || !second->IsStraight())
        return false;
    // Parallel lines have no single crossing; the results of an earlier call then stay.
    const auto crossings = aecmath::intersectionCurvesContinued(*first, *second);
    if (crossings.size() != 1)
        return false;
    m_centre = crossings[0].p;
    const MbCartPoint middle1 = first->GetMiddlePoint(), middle2 = second->GetMiddlePoint();
    // With the middles 100 and 60 from the crossing, the arc gets radius 80.
    m_radius = (m_centre.DistanceToPoint(middle1) + m_centre.DistanceToPoint(middle2)) / 2;

    MbVector &a = m_directions[0], &b = m_directions[1];
    a = first->Tangent(crossings[0].t1);
    b = second->Tangent(crossings[0].t2);
    const MbVector inside = middle1 + (middle2 - middle1) * 0.5 - m_centre;

    // By the signs of a * b, a * inside and b * inside.
    constexpr struct
    {
        bool turnsFirst, turnsSecond, exchanges;
        std::uint32_t state;
    } cases[] = {{true, false, false, 3}, {false, false, true, 1}, {true, true, true, 1},    {false, true, false, 3},
                 {false, true, true, 2},  {true, true, false, 0},  {false, false, false, 0}, {true, false, true, 2}};
    // Tangents (1, 0) and (0, 1) with inside (50, 50) give row 0: the first becomes (-1, 0), the
    // state 3. Turning both leaves the angle between them alone, so such rows have the state of no
    // turn.
    const auto& way = cases[(a * b < 0) * 4 + (a * inside < 0) * 2 + (b * inside < 0)];
    if (way.turnsFirst)
        a = -a;
    if (way.turnsSecond)
        b = -b;
    // The turns refer to the segments' own tangents, so they must come before the exchange.
    if (way.exchanges)
        std::swap(a, b);
    m_state = way.state;
    return true;
}

const MbVector& CSectionProfileConstraintAngleCalculator::getDirection(std::size_t idx) const
{
    AEC_ASSERT(idx == 0 || idx == 1);
    return m_directions[idx];
}

double angleFromDegrees(double value, std::uint32_t angleState)
{
    const double angle = value * std::numbers::pi / 180;
    // Exchanging flips the sign, and turning one direction adds half a turn: 60 degrees become pi
    // / 3, -pi / 3, 2 pi / 3 and -2 pi / 3 for states 0 to 3.
    switch (angleState) {
    case 0:
        return angle;
    case 1:
        return -angle;
    case 2:
        return std::numbers::pi - angle;
    case 3:
        return angle - std::numbers::pi;
    default:
        AEC_FAIL("Wrong value of angle state");
    }
}

} // namespace aec
