/*
 * Moves each edge of an outline square to itself and finds the corners anew. The three functions
 * at the end differ in the distance that they hand to moveEdges: the overhang of gables only, that
 * of each edge, or a way inwards that makes up for the greater height of a steep slab. They turn
 * its result into slopes or into a contour. Slopes are numbered afresh by their place, since edges
 * may have been dropped or added.
 */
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

// Where two moved neighbours meet. None when they run side by side.
std::optional<MbCartPoint> findCorner(const MovedEdge& a, const MovedEdge& b)
{
    const MbDirection along(a.begin, a.end), next(b.begin, b.end);
    const double turn = along | next;
    if (along.Colinear(next))
        return aecmath::isEqual(a.by, b.by) ? std::optional(a.end) : std::nullopt;
    return a.end + along * (((b.begin - a.end) | next) / turn);
}

// `getDistance` says how far outwards. Between inner corners an edge shrinks until its neighbours meet without it, as
// the first pieces of a round bay do; `cause` says what is wrong when they can't, or when all edges have to stay.
template <class GetDistance>
std::vector<MovedEdge> moveEdges(const std::vector<Slope>& slopes, GetDistance getDistance, const wchar_t* cause,
                                 bool haveToStay = false)
{
    std::vector<MovedEdge> moved;
    for (const Slope& slope : slopes) {
        const MbCartPoint begin = slope.curve->GetStartPoint(), end = slope.curve->GetEndPoint();
        const double by = getDistance(slope);
        // The perpendicular points inwards, so a positive distance leads outwards and a negative
        // one inwards.
        const MbVector outwards = MbDirection(begin, end).Perpendicular() * -by;
        moved.push_back({begin + outwards, end + outwards, &slope, by});
    }

    // Each round drops one edge, gives up or returns. Corners are found again from the moved
    // edges, not from the joined ones, so that the neighbours of a dropped edge meet on their own
    // lines.
    for (;;) {
        const std::size_t count = moved.size();
        std::vector<MovedEdge> joined;
        std::size_t shortest = 0; // for its length before
        double leastPart = MB_MAXDOUBLE;
        for (std::size_t i = 0; i < count; ++i) {
            const MovedEdge &before = moved[(i + count - 1) % count], &edge = moved[i], &after = moved[(i + 1) % count];
            const auto begin = findCorner(before, edge), end = findCorner(edge, after);
            if (!begin)
                joined.push_back({before.end, edge.begin, nullptr, 0});
            joined.push_back({begin.value_or(edge.begin), end.value_or(edge.end), edge.slope, edge.by});
            const MbVector whole = edge.end - edge.begin, rest = joined.back().end - joined.back().begin;
            // The part of its length that is left, negative once the edge has turned round. An
            // edge of 1000 between two square inner corners, whose neighbours each move 600
            // outwards, is left with -200, a part of -0.2.
            if (const double part = rest * whole / (whole * whole); part < leastPart) {
                leastPart = part;
                shortest = i;
            }
        }
        if (leastPart > Math::LengthEps)
            return joined;
        const MovedEdge &before = moved[(shortest + count - 1) % count], &after = moved[(shortest + 1) % count];
        // Neighbours in parallel would have no corner to meet in without the edge between them.
        if (haveToStay || MbDirection(before.begin, before.end).Colinear(MbDirection(after.begin, after.end)))
            AEC_THROW(MathException,
                      cause + (L" for edge " + std::to_wstring(moved[shortest].slope->index)) + L" of its outline.");
        moved.erase(moved.begin() + std::ptrdiff_t(shortest));
    }
}

constexpr const wchar_t* c_tooWide = L"Its overhangs are too wide";

double getOverhang(const Slope& slope)
{
    return std::max(slope.overhang, 0.);
}

std::vector<Slope> rebuildSlopes(const std::vector<MovedEdge>& edges)
{
    constexpr SlopeInfo gable{std::nullopt, 0, std::nullopt};
    std::vector<Slope> slopes;
    // An edge that closes a gap has no slope to copy and becomes a gable.
    for (const MovedEdge& edge : edges)
        slopes.emplace_back(edge.slope ? *edge.slope : gable, new MbLineSegment(edge.begin, edge.end), slopes.size());
    return slopes;
}

} // namespace

std::vector<Slope> applyGableOverhangs(const std::vector<Slope>& slopes)
{
    const auto getDistance = [](const Slope& slope) { return slope.isGable() ? getOverhang(slope) : 0; };
    std::vector<Slope> result = rebuildSlopes(moveEdges(slopes, getDistance, c_tooWide));
    // The outline already contains these overhangs; if they were kept, buildOverhangContour would
    // apply them a second time.
    for (Slope& slope : result)
        if (slope.isGable())
            slope.overhang = 0;
    return result;
}

std::vector<Slope> alignSlopeThickness(const std::vector<Slope>& slopes, double thickness)
{
    const double common = getVerticalThickness(slopes, thickness);
    const auto getDistance = [&](const Slope& slope) {
        // The upright height of a slab is its thickness over the cosine: 200 at 60° is 400. Over a
        // common height of 231 the excess is 169, and 169 / 1.732 moves the eave about 98 inwards.
        const double angle = getSlopeAngle(slope), excess = thickness / std::cos(angle) - common;
        return slope.isGable() || excess <= Math::LengthEps ? 0 : -excess / std::tan(angle);
    };
    return rebuildSlopes(moveEdges(slopes, getDistance, L"It is too thick", true));
}

SPtr<MbContour> buildOverhangContour(const std::vector<Slope>& slopes)
{
    const SPtr<MbContour> outline = new MbContour;
    for (const MovedEdge& edge : moveEdges(slopes, getOverhang, c_tooWide))
        outline->SegmentsAdd(new MbLineSegment(edge.begin, edge.end));
    return outline;
}

} // namespace aec::drawing
