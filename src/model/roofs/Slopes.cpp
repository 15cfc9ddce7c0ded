#include "model/roofs/Slopes.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

namespace aec::drawing {

bool operator==(const SlopeInfo& a, const SlopeInfo& b)
{
    return aecmath::isEqual(a.oAngle, b.oAngle) && aecmath::isEqual(a.overhang, b.overhang) &&
           aecmath::isEqual(a.oElevationRelativeToLevel, b.oElevationRelativeToLevel);
}

double getSlopeAngle(const SlopeInfo& slope)
{
    return slope.oAngle.value_or(90) * std::numbers::pi / 180;
}

bool isFlatRoof(const std::vector<Slope>& slopes)
{
    return std::all_of(slopes.begin(), slopes.end(), std::mem_fn(&SlopeInfo::isGable));
}

const Slope& findSlope(const std::vector<Slope>& slopes, std::size_t index)
{
    const auto slope = std::ranges::find(slopes, index, &Slope::index);
    if (slope == slopes.end())
        AEC_THROW(InvalidArgException, L"No such index in slopes array");
    return *slope;
}

SPtr<MbContour> joinEdges(const std::vector<Slope>& slopes)
{
    const SPtr<MbContour> outline = new MbContour;
    for (const Slope& slope : slopes)
        outline->SegmentsAdd(slope.curve);
    return outline;
}

double getVerticalThickness(const std::vector<Slope>& slopes, double thickness)
{
    if (isFlatRoof(slopes))
        return thickness;
    double flattest = std::numbers::pi / 2;
    for (const Slope& slope : slopes)
        flattest = std::min(flattest, getSlopeAngle(slope));
    return thickness / std::cos(flattest);
}

namespace {

// The corners at which the tangents of an arc meet, taken at equal steps of about a metre, with the ends of an open
// arc.
std::vector<MbCartPoint> surroundArc(const MbArc& arc)
{
    constexpr double step = 1000;
    const auto count = int(std::clamp(arc.GetMetricLength() / step + 0.5, 19., 100.));
    const double sweep = arc.GetTMax() - arc.GetTMin();
    const auto parameter = [&](int i) { return arc.GetTMin() + sweep * i / count; };

    std::vector<MbCartPoint> corners;
    if (!arc.IsClosed())
        corners.push_back(arc.GetStartPoint());
    for (int i = 0; i < count; ++i) {
        const MbCartPoint from = arc.PointOn(parameter(i)), to = arc.PointOn(parameter(i + 1));
        const MbDirection tangent = arc.Tangent(parameter(i)), next = arc.Tangent(parameter(i + 1));
        corners.push_back(from + tangent * (((to - from) | next) / (tangent | next)));
    }
    corners.push_back(arc.IsClosed() ? corners.front() : arc.GetEndPoint());
    return corners;
}

// A turned house has its corners rounded, to whole millimetres at the worst.
constexpr double c_rounding = 1;

void setCorners(std::vector<Slope>& slopes, const std::vector<MbCartPoint>& corners)
{
    for (std::size_t i = 0; i < slopes.size(); ++i)
        slopes[i].curve = new MbLineSegment(corners[i], corners[(i + 1) % slopes.size()]);
}

// Where two kinds of edges follow each other in one line, the roof would hang on which way a rounded corner was moved.
void straighten(std::vector<Slope>& slopes)
{
    const std::size_t count = slopes.size();
    std::vector<MbCartPoint> corners;
    for (const Slope& slope : slopes)
        corners.push_back(slope.curve->GetStartPoint());
    const auto isRounded = [&](std::size_t i) {
        const Slope &before = slopes[(i + count - 1) % count], &after = slopes[i % count];
        const MbCartPoint from = before.curve->GetStartPoint(), corner = after.curve->GetStartPoint();
        const MbDirection along(from, after.curve->GetEndPoint());
        return !(static_cast<const SlopeInfo&>(before) == after) && std::abs(along | (corner - from)) <= c_rounding &&
               (corner - from) * (after.curve->GetEndPoint() - corner) > 0;
    };
    std::size_t first = 0;
    while (first < count && isRounded(first))
        ++first;
    if (first == count)
        return;
    for (std::size_t i = first + 1; i < first + count; ++i) {
        const std::size_t begin = i - 1;
        while (isRounded(i))
            ++i;
        const MbCartPoint from = corners[begin % count];
        const MbDirection along(from, corners[i % count]);
        for (std::size_t k = begin + 1; k < i; ++k)
            corners[k % count] = from + along * (along * (corners[k % count] - from));
    }
    setCorners(slopes, corners);
}

// Nor may it hang on that where parallel edges come to meet, over a wing that has ended: they take the direction of the
// longest one.
void alignParallels(std::vector<Slope>& slopes)
{
    struct Edge
    {
        MbCartPoint middle;
        MbDirection along;
        double length;
    };
    std::vector<Edge> drawn;
    for (const Slope& slope : slopes)
        drawn.push_back({slope.curve->GetMiddlePoint(),
                         MbDirection(slope.curve->GetStartPoint(), slope.curve->GetEndPoint()),
                         slope.curve->GetMetricLength()});
    std::vector<Edge> edges = drawn;
    for (std::size_t i = 0; i < edges.size(); ++i)
        for (const Edge& other : drawn)
            if (other.length > edges[i].length &&
                std::abs(drawn[i].along | other.along) * drawn[i].length <= c_rounding)
                edges[i] = {drawn[i].middle, drawn[i].along * other.along > 0 ? other.along : -other.along,
                            other.length};
    std::vector<MbCartPoint> corners;
    for (std::size_t i = 0; i < edges.size(); ++i) {
        const Edge &before = edges[(i + edges.size() - 1) % edges.size()], &after = edges[i];
        const double turn = before.along | after.along;
        corners.push_back(std::abs(turn) <= 0.01
                              ? slopes[i].curve->GetStartPoint()
                              : before.middle + before.along * (((after.middle - before.middle) | after.along) / turn));
    }
    setCorners(slopes, corners);
}

} // namespace

std::vector<Slope> prepareSlopes(std::vector<Slope> slopes)
{
    if (joinEdges(slopes)->GetSense() < 0) {
        std::reverse(slopes.begin(), slopes.end());
        for (Slope& slope : slopes)
            slope.curve = slope.curve->InverseDuplicate();
    }

    std::vector<Slope> prepared;
    for (const Slope& slope : slopes) {
        std::vector<MbCartPoint> corners{slope.curve->GetStartPoint(), slope.curve->GetEndPoint()};
        if (slope.curve->IsA() == pt_Arc)
            corners = surroundArc(static_cast<const MbArc&>(*slope.curve));
        else if (!slope.curve->IsStraight())
            AEC_THROW(MathException, L"Its outline has other edges than lines and arcs.");
        for (std::size_t i = 1; i < corners.size(); ++i)
            if (!aecmath::isEqual(corners[i - 1], corners[i]))
                prepared.emplace_back(slope, new MbLineSegment(corners[i - 1], corners[i]), prepared.size());
    }
    straighten(prepared);
    alignParallels(prepared);
    return prepared;
}

} // namespace aec::drawing
