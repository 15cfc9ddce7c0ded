#include "aecmath/Precise.h"

namespace aecmath {

double roundValue(double value, int decimals)
{
    const double scale = std::pow(10.0, decimals);
    // A decimal such as 1.005 lies just below its half; the small factor brings it back.
    const double scaled = value * scale * (1 + 1e-15);
    const double rounded = std::isfinite(scaled) ? std::round(scaled) / scale : value;
    return rounded == 0 ? 0.0 : rounded;
}

double clampByPeriod(double value, double period, double tolerance)
{
    double result = std::fmod(value, period);
    if (result < 0)
        result += period;
    return period - result <= tolerance ? 0.0 : result;
}

bool isEqualAngleDegrees(double a, double b, double eps)
{
    return std::abs(std::remainder(a - b, 360)) <= eps;
}

} // namespace aecmath
