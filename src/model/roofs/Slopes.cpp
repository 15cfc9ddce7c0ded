#include "model/roofs/Slopes.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

#include <functional>
#include <numeric>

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

// The corners at which the tangents of an arc meet, taken at equal steps of about a metre.
std::vector<MbCartPoint> surroundArc(const MbArc& arc)
{
    constexpr double step = 1000;
    const auto count = int(std::clamp(arc.GetMetricLength() / step + 0.5, 19., 100.));
    const double sweep = arc.GetTMax() - arc.GetTMin();
    const auto parameter = [&](int i) { return arc.GetTMin() + sweep * i / count; };

    std::vector<MbCartPoint> corners;
    for (int i = 0; i < count; ++i) {
        const MbCartPoint from = arc.PointOn(parameter(i)), to = arc.PointOn(parameter(i + 1));
        const MbDirection tangent = arc.Tangent(parameter(i)), next = arc.Tangent(parameter(i + 1));
        corners.push_back(from + tangent * (((to - from) | next) / (tangent | next)));
    }
    return corners;
}

// A turned house has its corners rounded, to whole millimetres at the worst, and its roof would hang on which way:
// eaves in one line would part, and ridges that meet would miss each other by a hair. So each edge goes back on to the
// line on which it was drawn.
struct EdgeLine
{
    MbCartPoint point;
    MbDirection along;
    double length;
    bool isRound;        // the chord of an arc
    std::size_t longest; // the longest edge that is parallel or square to it, perhaps itself
};

constexpr double c_rounding = 1.5; // how far parallel edges may part over the length of the shorter one

// What was drawn parallel or square to a longer edge becomes exactly so. Answers how far it was off.
double sortIntoDirections(std::vector<EdgeLine>& lines)
{
    std::vector<std::size_t> byLength(lines.size());
    std::iota(byLength.begin(), byLength.end(), 0);
    std::ranges::stable_sort(byLength, std::greater(), [&](std::size_t i) { return lines[i].length; });
    double rounding = 0;
    for (auto i = byLength.begin(); i != byLength.end(); ++i) {
        EdgeLine& line = lines[*i];
        const auto getDeviation = [&](const MbDirection& along) {
            return line.length * std::min(std::abs(line.along | along), std::abs(line.along * along));
        };
        const auto longest = std::find_if(byLength.begin(), i, [&](std::size_t other) {
            return !line.isRound && !lines[other].isRound && getDeviation(lines[other].along) <= c_rounding;
        });
        if (longest == i)
            continue;
        MbDirection along = lines[*longest].along;
        rounding = std::max(rounding, getDeviation(along));
        while (along * line.along < 0.7)
            along = along.Perpendicular();
        line.along = along;
        line.longest = *longest;
    }
    return rounding;
}

// An arc that was drawn to run on from a line, or into one, does so again, so that all hips over it meet in one point.
// Its ends move along the lines for that.
void joinSmoothly(SPtr<MbCurve>& curve, const EdgeLine& before, const EdgeLine& after, MbCartPoint& begin,
                  MbCartPoint& end)
{
    const auto& arc = static_cast<const MbArc&>(*curve);
    const MbVector drawn = end - begin;
    const auto isSmooth = [&](const EdgeLine& line, const MbDirection& tangent) {
        const double deviation = std::abs(line.along | tangent) * drawn.Length();
        return arc.IsCircle() && !line.isRound && line.along * tangent > 0 && deviation <= 4 * c_rounding &&
               deviation <= std::abs(drawn | tangent) / 4; // else the arc is hardly one
    };
    const bool isSmoothBefore = isSmooth(before, arc.Tangent(arc.GetTMin())),
               isSmoothAfter = isSmooth(after, arc.Tangent(arc.GetTMax()));
    if (!isSmoothBefore && !isSmoothAfter)
        return;

    const auto moveOnto = [](const EdgeLine& line, MbCartPoint& place) {
        place = line.point + line.along * (line.along * (place - line.point));
    };
    if (isSmoothBefore)
        moveOnto(before, begin);
    if (isSmoothAfter)
        moveOnto(after, end);
    if (isSmoothBefore && isSmoothAfter) { // both ends lie equally far from where the lines meet
        const MbVector turn = before.along - after.along;
        const double way = (end - begin) * turn / (turn * turn);
        begin = begin + before.along * way;
        end = end + after.along * way;
    }
    const MbVector chord = end - begin, aside = (isSmoothBefore ? before : after).along.Perpendicular();
    const double radius = chord * chord / (2 * std::abs(chord * aside));
    curve = new MbArc((isSmoothBefore ? begin : end) + aside * (radius * arc.GetSense()), begin, end, arc.GetSense());
}

// Answers where each edge begins. Only the curves of arcs are changed.
std::vector<MbCartPoint> undoRounding(std::vector<Slope>& edges)
{
    const std::size_t count = edges.size();
    std::vector<MbCartPoint> corners;
    std::vector<EdgeLine> lines;
    for (std::size_t i = 0; i < count; ++i) {
        const MbCartPoint begin = edges[i].curve->GetStartPoint(), end = edges[i].curve->GetEndPoint();
        corners.push_back(begin);
        lines.push_back({begin, MbDirection(begin, end), begin.DistanceToPoint(end), !edges[i].curve->IsStraight(), i});
    }

    // Houses are drawn in rounder numbers than the corners of a turned one have.
    const double rounding = std::max(4 * sortIntoDirections(lines), Math::LengthEps);
    const double step = std::min(std::pow(10, std::ceil(std::log10(rounding))), 1.);
    const auto round = [&](double distance) { return std::round(distance / step) * step; };

    const auto isInLine = [&](std::size_t corner) {
        const EdgeLine &before = lines[(corner + count - 1) % count], &after = lines[corner % count];
        return !before.isRound && !after.isRound && before.along == after.along;
    };
    std::size_t begin = 0;
    while (begin < count && isInLine(begin))
        ++begin;
    for (const std::size_t last = begin + count; begin < last;) {
        std::size_t end = begin + 1;
        while (end < last && isInLine(end))
            ++end;
        const MbCartPoint middle = (corners[begin % count] + corners[end % count]) * 0.5;
        for (; begin < end; ++begin) {
            EdgeLine& line = lines[begin % count];
            const MbVector aside = line.along.Perpendicular();
            line.point = corners[line.longest] + aside * round(aside * (middle - corners[line.longest]));
        }
    }

    // An arc ends on its tangent there.
    const auto getLineAt = [&](std::size_t corner, std::size_t edge, bool isEnd) {
        EdgeLine line = lines[edge];
        if (line.isRound) {
            const MbCurve& arc = *edges[edge].curve;
            line.point = corners[corner];
            line.along = arc.Tangent(isEnd ? arc.GetTMax() : arc.GetTMin());
        }
        return line;
    };
    std::vector<MbCartPoint> aligned;
    for (std::size_t i = 0; i < count; ++i) {
        const EdgeLine before = getLineAt(i, (i + count - 1) % count, true), after = getLineAt(i, i, false);
        const double way = isInLine(i) ? round(before.along * (corners[i] - before.point))
                                       : ((after.point - before.point) | after.along) / (before.along | after.along);
        const MbCartPoint corner = before.point + before.along * way;
        // Lines that are nearly parallel may cross anywhere.
        aligned.push_back(corner.DistanceToPoint(corners[i]) <= 2 * c_rounding ? corner : corners[i]);
    }
    for (std::size_t i = 0; i < count; ++i)
        if (lines[i].isRound)
            joinSmoothly(edges[i].curve, lines[(i + count - 1) % count], lines[(i + 1) % count], aligned[i],
                         aligned[(i + 1) % count]);
    return aligned;
}

} // namespace

std::vector<Slope> prepareSlopes(std::vector<Slope> slopes)
{
    if (joinEdges(slopes)->GetSense() < 0) {
        std::reverse(slopes.begin(), slopes.end());
        for (Slope& slope : slopes)
            slope.curve = slope.curve->InverseDuplicate();
    }

    std::erase_if(slopes, [](const Slope& slope) { return slope.curve->IsDegenerate(); });
    for (const Slope& slope : slopes)
        if (slope.curve->IsA() != pt_Arc && !slope.curve->IsStraight())
            AEC_THROW(MathException, L"Its outline has other edges than lines and arcs.");

    std::vector<Slope> prepared;
    const std::vector<MbCartPoint> begins = undoRounding(slopes);
    for (std::size_t i = 0; i < slopes.size(); ++i) {
        std::vector<MbCartPoint> corners;
        if (slopes[i].curve->IsA() == pt_Arc)
            corners = surroundArc(static_cast<const MbArc&>(*slopes[i].curve));
        if (slopes[i].curve->IsClosed()) {
            corners.push_back(corners.front());
        } else {
            corners.insert(corners.begin(), begins[i]);
            corners.push_back(begins[(i + 1) % slopes.size()]);
        }
        for (std::size_t k = 1; k < corners.size(); ++k)
            prepared.emplace_back(slopes[i], new MbLineSegment(corners[k - 1], corners[k]), prepared.size());
    }
    // Steps that are no longer than the rounding are gone.
    std::erase_if(prepared, [](const Slope& slope) { return slope.curve->IsDegenerate(); });
    for (std::size_t i = 0; i < prepared.size(); ++i)
        prepared[i].index = i;
    return prepared;
}

} // namespace aec::drawing
