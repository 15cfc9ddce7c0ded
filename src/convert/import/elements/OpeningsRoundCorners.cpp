/*
 * Finds how an opening given as an outline in plan can be laid along joined walls. It takes a
 * place on the wall's centre line inside the outline, lets the overlong hole spread from there
 * through the joints, and follows the resulting baseline to both sides until it leaves the
 * outline. The ends found on the two sides are then combined into widths and offsets.
 */
#include "convert/import/elements/OpeningsRoundCorners.h"

#include "aecmath/Curves.h"
#include "model/elements/Wall.h"
#include "model/openings/Hole.h"

#include <optional>

namespace aec {

namespace {

// A place in the opening, on the centre line of the wall.
std::optional<MbCartPoint> findPlaceInside(const MbCurve& centerline, const MbContour& outline)
{
    // The crossings, taken in their order along the line, divide it into stretches, and the middle
    // of a stretch stands for all of it. For a line from 0 to 10 crossed at 4 and 6 the places
    // tried are 2, 5 and 8, and 5 lies inside.
    std::vector<double> places{centerline.GetTMin()};
    for (const MbCrossPoint& crossing : IntersectTwoCurves(centerline, outline))
        places.push_back(crossing.t1);
    places.push_back(centerline.GetTMax());
    for (std::size_t i = 1; i < places.size(); ++i)
        if (const MbCartPoint middle = centerline.PointOn((places[i - 1] + places[i]) / 2);
            outline.PointLocation(middle) == loc_InItem)
            return middle;
    return std::nullopt;
}

// Where a way that starts inside the outline may leave it: the distance and the place. An opening that ends in a joint
// doesn't turn there but goes straight on.
std::vector<std::pair<double, MbCartPoint>> findEnds(const MbCurve& way, const MbContour& outline)
{
    const std::vector<MbCrossPoint> exits = IntersectTwoCurves(way, outline);
    auto exit = exits.begin();
    // It may touch the outline where it turns.
    while (exits.end() - exit > 1 && outline.PointLocation(way.PointOn((exit[0].t1 + exit[1].t1) / 2)) == loc_InItem)
        ++exit;
    if (exit == exits.end())
        return {};
    std::vector<std::pair<double, MbCartPoint>> ends{{way.CalculateLength(way.GetTMin(), exit->t1), exit->p}};
    double toCorner = 0;
    SPtr<MbCurve> last; // before the corner
    // Adds up the pieces that end before the exit; the last of them leads to the corner nearest to
    // it. If the exit lies on the first piece, there is no corner and only one end.
    for (const SPtr<MbCurve>& piece : aecmath::getSimpleCurves(way)) {
        if (toCorner + piece->GetMetricLength() >= ends[0].first)
            break;
        toCorner += piece->GetMetricLength();
        last = piece;
    }
    if (last) {
        const SPtr<MbCurve> onward = aecmath::createExtendedCurve(*last);
        const double corner = onward->PointProjection(last->GetEndPoint());
        // Only crossings past the corner count, as the extended piece also runs back through the
        // opening.
        for (const MbCrossPoint& end : IntersectTwoCurves(*onward, outline))
            if (end.t1 > corner) {
                ends.emplace(ends.begin(), toCorner + onward->CalculateLength(corner, end.t1), end.p);
                break;
            }
    }
    return ends;
}

} // namespace

std::vector<WayThrough> findWaysThrough(const drawing::CWall& wall, const MbContour& outline,
                                        const drawing::CHole& longHole, const IObjectProvider& walls)
{
    const auto inside = findPlaceInside(*wall.getCenterline().curve(), outline);
    if (!inside)
        return {};
    drawing::HolePositionParam position{.point = {inside->x, inside->y, longHole.getPlacementZ()},
                                        .supportWallId = wall.getId()};

    const drawing::CHoleSpreadingData longest = drawing::CWallHoleCoupling(walls).collect(longHole, position);
    if (longest.empty())
        return {};
    const SPtr<MbContour> way = longest.createFullBaseline();
    const double t = way->PointProjection(*inside);
    std::vector<WayThrough> ways;
    // Both halves start at the place inside, the first one running backwards, so lengths on each
    // are distances from that place. A side without an end leaves no way at all.
    for (const auto& [before, begin] : findEnds(*way->Trimmed(t, way->GetTMin(), -1), outline))
        for (const auto& [after, end] : findEnds(*way->Trimmed(t, way->GetTMax()), outline)) {
            // The offset leads from the place inside to the middle of the opening. With 300 before
            // and 900 after, the width is 1200 and the offset 300.
            position.offset = (after - before) / 2;
            ways.push_back({before + after, position, begin, end});
        }
    return ways;
}

} // namespace aec
