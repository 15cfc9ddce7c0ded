#pragma once

#include <utility>

class MbCurve;

namespace aec::drawing {

// From the start of a curve, in mm; negative before it.
double getDistance(const MbCurve& curve, double t);

// Carries places from the line that a wall had to the one that it has now, as distances from the start. On a round wall
// that gets another radius, or one that is bent, they are spread: a window stays on its side of a tower.
class PlaceOnWall
{
public:
    PlaceOnWall(const MbCurve& before, const MbCurve& now);

    // In the order in which they lie on the old line, and as far apart.
    std::pair<double, double> operator()(double from, double to) const;

    int getSense() const { return m_sense; } // -1 when the wall is drawn from its other end

private:
    double m_ring; // the length of a closed line
    double m_origin = 0;
    double m_stretch = 1;
    int m_sense = 1;
};

} // namespace aec::drawing
