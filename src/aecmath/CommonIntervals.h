#pragma once

#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Rect.h"

#include <algorithm>
#include <vector>

// Where a curve runs on top of another one; the same for plane curves and for curves in space. For the .cpp files of
// this room.
namespace aecmath {

inline double nearestParameter(const MbCurve& curve, const MbCartPoint& p)
{
    return curve.PointProjection(p);
}
inline double nearestParameter(const MbCurve3D& curve, const MbCartPoint3D& p)
{
    return curve.NearPointProjection(p);
}

// The ends of a curve and its corners.
inline std::vector<double> limitsOf(double from, double to, bool isContour)
{
    std::vector<double> limits{from};
    if (isContour)
        for (double t = from + 1; t < to; ++t)
            limits.push_back(t);
    limits.push_back(to);
    return limits;
}
inline std::vector<double> limitsOf(const MbCurve& curve)
{
    return limitsOf(curve.GetTMin(), curve.GetTMax(), curve.IsA() == pt_Contour);
}
inline std::vector<double> limitsOf(const MbCurve3D& curve)
{
    return limitsOf(curve.GetTMin(), curve.GetTMax(), curve.IsA() == st_Contour3D);
}

// The stretches of `a` that lie on `b` and those that don't, in parameters of `a`, longer than eps. A stretch can only
// begin or end where one of the curves has an end or a corner, so it is enough to look between these places.
template <class Curve>
void splitByCommonParts(const Curve& a, const Curve& b, double eps, std::vector<MbRect1D>& common,
                        std::vector<MbRect1D>* rest = nullptr)
{
    std::vector<double> cuts = limitsOf(a);
    for (const double t : limitsOf(b))
        if (const auto p = b.PointOn(t); a.IsPointOn(p, eps))
            cuts.push_back(nearestParameter(a, p));
    std::sort(cuts.begin(), cuts.end());

    const auto append = [](std::vector<MbRect1D>& intervals, double from, double to) {
        if (!intervals.empty() && intervals.back().max == from)
            intervals.back().max = to;
        else
            intervals.push_back({from, to});
    };
    for (size_t i = 1; i < cuts.size(); ++i) {
        const double from = cuts[i - 1], to = cuts[i];
        if (a.CalculateLength(from, to) <= eps)
            continue;
        const auto onOther = [&](double part) { return b.IsPointOn(a.PointOn(from + part * (to - from)), eps); };
        if (onOther(0.5) && onOther(0.2) && onOther(0.9))
            append(common, from, to);
        else if (rest)
            append(*rest, from, to);
    }
}

} // namespace aecmath
