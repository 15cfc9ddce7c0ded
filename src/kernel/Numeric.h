#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

// The small numeric tools of the kernel's curves, for 2D and 3D alike.
namespace numeric {

// Where pieces that follow a curve are compared with it, as parts of their length. In the middle regular waves may
// agree with them.
inline constexpr double probes[] = {0.382, 0.618};

// The integral of a smooth function by eight Gauss points, halved where that isn't yet exact.
template <class Function>
double Integrate(const Function& f, double a, double b)
{
    static constexpr double nodes[] = {0.1834346424956498, 0.5255324099163290, 0.7966664774136267, 0.9602898564975363};
    static constexpr double weights[] = {0.3626837833783620, 0.3137066458778873, 0.2223810344533745,
                                         0.1012285362903763};
    double size = 0; // of the function over the whole range, so that an integral of 0 comes to an end, too
    const auto gauss = [&](double from, double to) {
        const double middle = (from + to) / 2, half = (to - from) / 2;
        double sum = 0, absolute = 0;
        for (int i = 0; i < 4; ++i)
            for (const double node : {nodes[i], -nodes[i]}) {
                const double value = weights[i] * f(middle + half * node);
                sum += value;
                absolute += std::abs(value);
            }
        size = std::max(size, absolute * std::abs(half));
        return sum * half;
    };
    const auto refine = [&](const auto& self, double from, double to, double whole, int depth) -> double {
        const double middle = (from + to) / 2, left = gauss(from, middle), right = gauss(middle, to);
        if (depth == 0 || std::abs(left + right - whole) <= 1e-13 * size)
            return left + right;
        return self(self, from, middle, left, depth - 1) + self(self, middle, to, right, depth - 1);
    };
    return refine(refine, a, b, gauss(a, b), 12);
}

// The parameter between a and b whose point is nearest to p. From each sample that is nearer than its neighbours,
// Newton's steps, or halves where they fail, lead to the point that sees p at a right angle.
template <class Curve, class Point>
double NearestParameter(const Curve& curve, double a, double b, const Point& p, int samples)
{
    const double step = (b - a) / samples;
    const auto distance2 = [&](double t) { return curve.PointOn(t).DistanceToPoint2(p); };
    const auto refine = [&](double t) {
        double from = std::max(a, t - step), to = std::min(b, t + step);
        for (int i = 0; i < 60; ++i) {
            const auto away = curve.PointOn(t) - p;
            const auto first = curve.FirstDer(t);
            const double slope = away * first, bend = first * first + away * curve.SecondDer(t);
            (slope < 0 ? from : to) = t;
            double next = t - slope / bend;
            if (!(bend > 0 && next >= from && next <= to))
                next = (from + to) / 2;
            const bool done = std::abs(next - t) <= 1e-15 * (std::abs(t) + std::abs(step));
            t = next;
            if (done)
                break;
        }
        return t;
    };
    double best = a, least = distance2(a), before = least, here = least;
    const auto take = [&](double t, double d) {
        if (d < least) {
            least = d;
            best = t;
        }
    };
    for (int i = 0; i <= samples; ++i) {
        const double t = a + i * step, after = i < samples ? distance2(t + step) : here;
        if (here <= before && here <= after) {
            take(t, here);
            const double foot = refine(t);
            take(foot, distance2(foot));
        }
        before = here;
        here = after;
    }
    return best;
}

// Moves t along the curve until the way is as long as asked; the speed must not be 0 for long.
template <class Curve>
bool WalkAlong(const Curve& curve, double& t, double length)
{
    const double direction = length < 0 ? -1 : 1;
    double at = t, left = std::abs(length);
    double notYet = t, tooFar = direction * std::numeric_limits<double>::infinity(); // between them lies the end
    for (int i = 0; i < 100 && std::abs(left) > 1e-10; ++i) {
        const double v = curve.FirstDer(at).Length();
        if (v == 0)
            return false;
        (left > 0 ? notYet : tooFar) = at;
        // A long step is cut so that a change of speed on the way can't throw it off, and halved where it would leave
        // the piece in which the end must lie.
        const double limit = (curve.GetTMax() - curve.GetTMin()) / 4;
        double next = at + std::clamp(left / v, -limit, limit) * direction;
        if (next != at && ((next - notYet) * direction <= 0 || (tooFar - next) * direction <= 0))
            next = (notYet + tooFar) / 2;
        if (next == at) // as near as numbers go
            break;
        left -= std::copysign(curve.CalculateLength(at, next), (next - at) * direction);
        at = next;
    }
    t = at;
    return true;
}

} // namespace numeric
