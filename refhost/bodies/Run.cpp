/*
 * Builds the solid of a stair or ramp run from lines laid across its centre line. The baseline is
 * first cut into such lines at flight ends, at risers and along arcs, each with its distance and
 * the riser counts on both sides. Heights are then asked for at those distances and counts, and
 * faces are spanned between neighbouring lines. All faces draw on one table of points, so that
 * equal corners get equal indices before the faces are sewn.
 */
#include "refhost/bodies/Run.h"

#include "kernel/PointTable.h"
#include "kernel/Solid.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace refhost {

namespace {

using Index = MbPolygonShell::Index;

// Arcs are cut into pieces of this angle, in radians.
constexpr double c_pieceAngle = 0.1;

// Faces whose corners are shared. Where faces of different heights meet in an upright edge, all of them get the corners
// of the others there.
class Faces
{
public:
    // A corner that merges with the one before it is dropped, and a face left with fewer than
    // three is not kept. makeRunBody counts on this where heights do not jump: left, right, right,
    // left become 0, 1, 1, 0, which shrinks to 0, 1 and vanishes.
    void add(std::initializer_list<MbCartPoint3D> corners)
    {
        std::vector<Index> loop;
        for (const MbCartPoint3D& corner : corners)
            if (const Index index = m_points.Add(corner); loop.empty() || index != loop.back())
                loop.push_back(index);
        while (loop.size() > 1 && loop.front() == loop.back())
            loop.pop_back();
        if (loop.size() > 2)
            m_loops.push_back(std::move(loop));
    }

    SPtr<MbSolid> makeBody() const
    {
        // Heights serve as map keys below, and one that is not a number would break their order,
        // so such points end the work here.
        const std::vector<MbCartPoint3D>& points = m_points.GetPoints();
        if (!std::ranges::all_of(points, [](const MbCartPoint3D& p) { return std::isfinite(p.x + p.y + p.z); }))
            return nullptr;
        PointTable plan(Math::bodyPrecision);
        std::vector<Index> columnOf;
        std::map<Index, std::map<double, Index>> columns; // the corners over a place in plan, by height
        for (Index i = 0; i < points.size(); ++i) {
            columnOf.push_back(plan.Add({points[i].x, points[i].y, 0}));
            columns[columnOf.back()].emplace(points[i].z, i);
        }
        MbPolygonShell shell;
        shell.points = points;
        for (const std::vector<Index>& loop : m_loops) {
            std::vector<Index> corners;
            for (size_t i = 0; i < loop.size(); ++i) {
                const Index from = loop[i], to = loop[(i + 1) % loop.size()];
                corners.push_back(from);
                if (columnOf[from] != columnOf[to])
                    continue;
                // Only corners strictly between the ends are added, turned round for an edge that
                // runs down: one from 3 to 0 in a column with corners at 0, 1, 2 and 3 takes in 2,
                // then 1. Without them a tall side face would not share its edges with the lower
                // ones beside it.
                const std::map<double, Index>& column = columns[columnOf[from]];
                const auto low = column.upper_bound(std::min(points[from].z, points[to].z));
                const auto high = column.lower_bound(std::max(points[from].z, points[to].z));
                std::vector<Index> between;
                for (auto corner = low; corner != high; ++corner)
                    between.push_back(corner->second);
                if (points[from].z > points[to].z)
                    std::reverse(between.begin(), between.end());
                corners.insert(corners.end(), between.begin(), between.end());
            }
            shell.AddFace(corners);
        }
        return SewPolygons(std::move(shell));
    }

private:
    PointTable m_points{Math::bodyPrecision};
    std::vector<std::vector<Index>> m_loops;
};

MbCartPoint3D at(const MbCartPoint& point, double z)
{
    return {point.x, point.y, z};
}

} // namespace

// Risers are distances from the start of the run and must ascend, since a single pass over the
// flights takes them up.
std::vector<CrossLine> makeCrossLines(const aecmath::CElement2D& baseline,
                                      const aecmath::LinePositionInObject& position, std::span<const double> risers)
{
    const double half = position.width / 2;
    aecmath::CSidesChain chain(baseline, position);
    chain.addLine(half);
    chain.addLine(-half);
    chain.link();
    if (!chain.areAllSegmentsInitialized())
        return {};

    std::vector<CrossLine> lines;
    double way = 0;
    int step = 0;
    auto riser = risers.begin();
    const auto& flights = chain.getSegments();
    for (size_t i = 0; i < flights.size(); ++i) {
        const MbCurve &middle = *flights[i].getLine(0).curve(), &left = *flights[i].getLine(half).curve(),
                      &right = *flights[i].getLine(-half).curve();
        const double length = middle.GetMetricLength();
        std::map<double, bool> places{{0, false}, {length, false}}; // and whether there is a riser
        // Length times curvature is the angle of the arc: 3 long at a radius of 4 turns by 0.75,
        // which makes 8 pieces with 7 places between. A straight flight gives 0 and adds none.
        const double pieces = std::ceil(length * std::abs(middle.Curvature(middle.GetTMid())) / c_pieceAngle);
        for (int piece = 1; piece < pieces; ++piece)
            places.emplace(length * piece / pieces, false);
        // A riser at the joint of two flights goes to the later one, at its place 0, where the
        // maximum also puts one that falls a hair short.
        for (; riser != risers.end() && *riser < way + length - Math::bodyPrecision; ++riser)
            places[std::max(0.0, *riser - way)] = true;
        for (const auto& [onFlight, isRiser] : places) {
            double t = middle.GetTMin();
            middle.DistanceAlong(t, onFlight);
            const MbCartPoint point = middle.PointOn(t);
            MbCartPoint onLeft = left.PointOn(left.PointProjection(point)),
                        onRight = right.PointOn(right.PointProjection(point));
            // Where the inner side has ended at a corner, the line still passes through the middle.
            if (point.DistanceToPoint(onLeft) > half + Math::bodyPrecision)
                onRight = right.PointOn(right.PointProjection(point + (point - onLeft)));
            else if (point.DistanceToPoint(onRight) > half + Math::bodyPrecision)
                onLeft = left.PointOn(left.PointProjection(point + (point - onRight)));
            lines.push_back({way + onFlight, onLeft, onRight, step, step + isRiser});
            step += isRiser;
        }
        way += length;
        // The next flight begins at the same distance with a line square to itself; this one fills
        // the corner between them and carries no riser.
        if (i + 1 < flights.size()) // round the outer corner
            lines.push_back({way, left.GetEndPoint(), right.GetEndPoint(), step, step});
    }
    return lines;
}

SPtr<MbSolid> makeRunBody(std::span<const CrossLine> lines, const HeightAt& bottom, const HeightAt& top)
{
    if (lines.empty())
        return nullptr;
    Faces faces;
    const auto addAcross = [&](const CrossLine& line, double low, double high) {
        faces.add({at(line.left, low), at(line.right, low), at(line.right, high), at(line.left, high)});
    };
    const CrossLine &first = lines.front(), &last = lines.back();
    // The body lies after the first line and before the last, hence the different step counts.
    addAcross(first, bottom(first.way, first.stepAfter), top(first.way, first.stepAfter));
    addAcross(last, bottom(last.way, last.stepBefore), top(last.way, last.stepBefore));
    for (size_t i = 0; i + 1 < lines.size(); ++i) {
        const CrossLine &a = lines[i], &b = lines[i + 1];
        const double lowA = bottom(a.way, a.stepAfter), lowB = bottom(b.way, b.stepBefore);
        const double highA = top(a.way, a.stepAfter), highB = top(b.way, b.stepBefore);
        // The four corners need not lie in one plane, as on a rising arc, so bottom and top are
        // each split into two triangles.
        for (const auto& [here, there] : {std::pair(lowA, lowB), std::pair(highA, highB)}) {
            faces.add({at(a.left, here), at(a.right, here), at(b.right, there)});
            faces.add({at(a.left, here), at(b.right, there), at(b.left, there)});
        }
        faces.add({at(a.left, lowA), at(b.left, lowB), at(b.left, highB), at(a.left, highA)});
        faces.add({at(a.right, lowA), at(b.right, lowB), at(b.right, highB), at(a.right, highA)});
        // Closes the jump at a riser, such as from 150 to 300 on top. The first line needs none,
        // as its end face already uses the heights after it.
        if (i > 0) {
            addAcross(a, bottom(a.way, a.stepBefore), lowA);
            addAcross(a, top(a.way, a.stepBefore), highA);
        }
    }
    return faces.makeBody();
}

} // namespace refhost
