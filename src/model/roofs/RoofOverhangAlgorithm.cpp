#include "model/roofs/RoofOverhangAlgorithm.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"

namespace aec::drawing {

namespace {

struct MovedEdge
{
    MbCartPoint begin, end;
    const Slope* slope; // null for an edge that closes a gap
    double by;
};

// Neighbours that turn by less than this go on in one line: their crossing could lie anywhere.
constexpr double c_straight = 1e-3;

// Where two moved neighbours meet. None when they run side by side.
std::optional<MbCartPoint> findCorner(const MovedEdge& a, const MovedEdge& b)
{
    const MbDirection along(a.begin, a.end), next(b.begin, b.end);
    const double turn = along | next;
    if (std::abs(turn) <= c_straight && !aecmath::isEqual(a.by, b.by))
        return std::nullopt;
    if (std::abs(turn) <= Math::paramEpsilon)
        return a.end;
    return a.end + along * (((b.begin - a.end) | next) / turn);
}

template <class Moves>
std::vector<MovedEdge> moveEdges(const std::vector<Slope>& slopes, Moves moves)
{
    std::vector<MovedEdge> moved;
    for (const Slope& slope : slopes) {
        const MbCartPoint begin = slope.curve->GetStartPoint(), end = slope.curve->GetEndPoint();
        const double by = moves(slope) ? std::max(slope.overhang, 0.) : 0;
        const MbVector outwards = MbDirection(begin, end).Perpendicular() * -by;
        moved.push_back({begin + outwards, end + outwards, &slope, by});
    }

    std::vector<MovedEdge> joined;
    for (std::size_t i = 0; i < moved.size(); ++i) {
        const MovedEdge &before = moved[(i + moved.size() - 1) % moved.size()], &edge = moved[i],
                        &after = moved[(i + 1) % moved.size()];
        const auto begin = findCorner(before, edge), end = findCorner(edge, after);
        if (!begin)
            joined.push_back({before.end, edge.begin, nullptr, 0});
        joined.push_back({begin.value_or(edge.begin), end.value_or(edge.end), edge.slope, edge.by});
        const MovedEdge& result = joined.back();
        if ((result.end - result.begin) * MbDirection(edge.begin, edge.end) <= Math::LengthEps)
            AEC_THROW(MathException, L"Its overhangs are too wide for edge " + std::to_wstring(edge.slope->index) +
                                         L" of its outline.");
    }
    return joined;
}

} // namespace

std::vector<Slope> applyGableOverhangs(const std::vector<Slope>& slopes)
{
    constexpr SlopeInfo gable{std::nullopt, 0, std::nullopt};
    std::vector<Slope> result;
    for (const MovedEdge& edge : moveEdges(slopes, std::mem_fn(&SlopeInfo::isGable)))
        result.emplace_back(edge.slope && !edge.slope->isGable() ? *edge.slope : gable,
                            new MbLineSegment(edge.begin, edge.end), result.size());
    return result;
}

SPtr<MbContour> buildOverhangContour(const std::vector<Slope>& slopes)
{
    const SPtr<MbContour> outline = new MbContour;
    for (const MovedEdge& edge : moveEdges(slopes, [](const Slope&) { return true; }))
        outline->SegmentsAdd(new MbLineSegment(edge.begin, edge.end));
    return outline;
}

} // namespace aec::drawing
