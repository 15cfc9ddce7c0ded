#pragma once

#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

#include <numbers>

// Outlines for tests of what a file says of them.
namespace aec::test {

constexpr double pi = std::numbers::pi;

inline SPtr<MbContour> makeRectangle(double x, double y, double width, double height)
{
    const MbCartPoint corners[] = {{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}};
    return MbContour::Polyline(corners, true);
}

inline SPtr<MbContour> makePolygon(int corners, double radius)
{
    std::vector<MbCartPoint> points;
    for (int i = 0; i < corners; ++i)
        points.emplace_back(radius * std::cos(2 * pi * i / corners), radius * std::sin(2 * pi * i / corners));
    return MbContour::Polyline(points, true);
}

inline SPtr<MbContour> makeCircle(double x, double radius)
{
    return new MbContour(SPtr<MbCurve>(new MbArc(MbCartPoint(x, 0), radius)));
}

// From (0, 0) right, round a half circle to the left, and back.
inline SPtr<MbContour> makeHook()
{
    const SPtr<MbContour> hook = new MbContour;
    hook->AddSegment(new MbLineSegment({0, 0}, {100, 0}));
    hook->AddSegment(new MbArc({100, 50}, 50, -pi / 2, pi / 2, 1));
    hook->AddSegment(new MbLineSegment({100, 100}, {0, 100}));
    return hook;
}

} // namespace aec::test
