#pragma once

#include "kernel/Curve.h"

#include <cstdint>

namespace aec {

// Where the lines of two segments meet, and how the dimension of their corner is drawn there: as an arc between two
// directions, from one that looks away from the segments to one that looks towards them.
class CSectionProfileConstraintAngleCalculator
{
public:
    // False unless both are straight and their lines meet in one point.
    bool calculate(const MbCurve* first, const MbCurve* second);

    const MbCartPoint& getCentre() const { return m_centre; }
    double getRadius() const { return m_radius; }
    const MbVector& getDirection(std::size_t idx) const;
    // How the directions follow from those of the segments. 0: they are the same, 1: exchanged, 2: exchanged and one
    // turned round, 3: one turned round.
    std::uint32_t getAngleState() const { return m_state; }

private:
    MbCartPoint m_centre;
    double m_radius = 0;
    std::uint32_t m_state = 0;
    MbVector m_directions[2];
};

// The value of a dimension for GCE_AddAngle.
double angleFromDegrees(double value, std::uint32_t angleState);

} // namespace aec
