/*
 * Turns a loose set of directed edges in one plane into shell faces with holes. EdgeLinker chains
 * the edges into loops, the sign of a loop's area in the PlaneView tells outlines from holes, and
 * each hole is matched to an outline before anything goes to the shell. The geometry is done on 2D
 * copies, while the shell gets the original point indices. The caller's edges are working storage:
 * they are sorted and then overwritten as they are used up.
 */
#include "kernel/PlaneRegion.h"

namespace {

using Index = MbPolygonShell::Index;

// Entry i of corners and of points is the same corner, until the corners are reversed for output.
struct FaceLoop : PlaneLoop
{
    std::vector<Index> corners;
};

// Links edges end to start.
class EdgeLinker
{
public:
    EdgeLinker(const std::vector<MbCartPoint3D>& points, std::span<DirectedEdge> edges, const PlaneView& view)
        : m_points(points), m_edges(edges), m_view(view)
    {
        // findNext searches by start point, so this order must last as long as the linker does.
        std::sort(edges.begin(), edges.end(), [](auto& a, auto& b) { return a.from < b.from; });
    }

    // Marking changes only `to`; `from` stays, and with it the sort order.
    static bool isUsed(const DirectedEdge& edge) { return edge.to == Used; }

    // Uses the edges of a loop up. False: some edge leads nowhere.
    bool follow(DirectedEdge& first, FaceLoop& loop)
    {
        for (DirectedEdge* edge = &first; edge;) {
            loop.corners.push_back(edge->from);
            loop.points.push_back(at(edge->from));
            // Copied before the mark wipes out `to`, which the closing test and findNext still
            // need.
            const DirectedEdge current = *edge;
            edge->to = Used;
            // Only a return to the first corner closes the loop; another point may be passed twice
            // on the way.
            if (current.to == loop.corners.front()) {
                loop.area = getSignedArea(loop.points);
                return true;
            }
            edge = findNext(current);
        }
        return false;
    }

private:
    static constexpr Index Used = 0xFFFFFFFF;

    MbCartPoint at(Index point) const { return m_view(m_points[point]); }

    // Where several edges leave a point, the sharpest turn to the left keeps to the same face.
    DirectedEdge* findNext(const DirectedEdge& edge) const
    {
        auto it =
            std::lower_bound(m_edges.begin(), m_edges.end(), edge.to, [](auto& e, Index p) { return e.from < p; });
        DirectedEdge* best = nullptr;
        double bestTurn = -10;
        const MbVector along = at(edge.to) - at(edge.from);
        for (; it != m_edges.end() && it->from == edge.to; ++it) {
            if (isUsed(*it))
                continue;
            // The last candidate, with all earlier ones used, needs no measuring. This is the
            // usual case of one edge leaving a point.
            if (!best && (it + 1 == m_edges.end() || (it + 1)->from != edge.to))
                return &*it;
            const MbVector next = at(it->to) - at(it->from);
            // Left is positive: heading along (1, 0), a turn to (0, 1) gives pi/2 and one to (0,
            // -1) gives -pi/2. Going straight back could measure pi and pass for the sharpest
            // left, so it gets -4, below every real turn but still above the initial -10.
            const double turn = it->to == edge.from ? -4 : std::atan2(along | next, along * next);
            if (turn > bestTurn) {
                best = &*it;
                bestTurn = turn;
            }
        }
        return best;
    }

    const std::vector<MbCartPoint3D>& m_points;
    std::span<DirectedEdge> m_edges;
    const PlaneView& m_view;
};

} // namespace

double getSignedArea(std::span<const MbCartPoint> loop)
{
    // A fan of triangles from the first point; parts outside a concave loop cancel out. Working
    // with differences keeps precision far from the origin. Fewer than three points give 0.
    double sum = 0;
    for (size_t i = 2; i < loop.size(); ++i)
        sum += (loop[i - 1] - loop[0]) | (loop[i] - loop[0]);
    return sum / 2;
}

MbCartPoint findSpotInside(const PlaneLoop& loop)
{
    // In the middle of the widest piece of a level line at half the height.
    const auto [lowest, highest] =
        std::minmax_element(loop.points.begin(), loop.points.end(), [](auto& a, auto& b) { return a.y < b.y; });
    const double y = (lowest->y + highest->y) / 2;
    std::vector<double> crossings;
    MbCartPoint a = loop.points.back();
    for (const MbCartPoint& b : loop.points) {
        // Counting one end only makes a corner on the line cross consistently, so the crossings
        // come in pairs, and it rules out a division by zero.
        if ((a.y <= y) != (b.y <= y))
            crossings.push_back(a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x));
        a = b;
    }
    std::sort(crossings.begin(), crossings.end());
    // Remains the answer for a flat loop, which has no crossings.
    MbCartPoint spot = loop.points.front();
    double width = 0;
    // Sorted crossings pair up as entry and exit: 0, 1, 4, 9 gives the pieces 0..1 and 4..9, and
    // the spot lands at 6.5.
    for (size_t i = 0; i + 1 < crossings.size(); i += 2)
        if (crossings[i + 1] - crossings[i] > width) {
            width = crossings[i + 1] - crossings[i];
            spot = {crossings[i] + width / 2, y};
        }
    return spot;
}

PlaneView::PlaneView(const MbVector3D& normal)
{
    const double x = std::abs(normal.x), y = std::abs(normal.y), z = std::abs(normal.z);
    bool forward;
    // The pairs (x, y), (y, z) and (z, x) are cyclic, so each is counter-clockwise seen from the
    // positive end of the axis left out.
    if (z >= x && z >= y) {
        m_u = &MbCartPoint3D::x;
        m_v = &MbCartPoint3D::y;
        forward = normal.z > 0;
    } else if (x >= y) {
        m_u = &MbCartPoint3D::y;
        m_v = &MbCartPoint3D::z;
        forward = normal.x > 0;
    } else {
        m_u = &MbCartPoint3D::z;
        m_v = &MbCartPoint3D::x;
        forward = normal.y > 0;
    }
    // Seen from the negative end the picture is mirrored; swapping the coordinates mirrors it
    // back.
    if (!forward)
        std::swap(m_u, m_v);
}

bool addPlaneFaces(MbPolygonShell& shell, const std::vector<MbCartPoint3D>& points, std::span<DirectedEdge> edges,
                   const PlaneView& view, bool away, const MbFaceTag& tag)
{
    EdgeLinker linker(points, edges, view);
    std::vector<FaceLoop> outlines, holes;
    for (DirectedEdge& first : edges) {
        if (EdgeLinker::isUsed(first))
            continue;
        FaceLoop loop;
        if (!linker.follow(first, loop))
            return false;
        // An edge and its reverse make a loop of two corners, which encloses nothing.
        if (loop.corners.size() > 2)
            (loop.area > 0 ? outlines : holes).push_back(std::move(loop));
    }
    // Holes without an outline are a failure as well. Up to here the shell is untouched, so a
    // false result leaves no partial faces.
    if (outlines.empty())
        return holes.empty();

    std::vector<std::vector<FaceLoop*>> holesOf(outlines.size());
    for (FaceLoop& hole : holes) {
        // A single outline takes every hole without a search; among several, a hole that none is
        // found around goes to the first.
        const FaceLoop* outline = outlines.size() > 1 ? findAround(hole, std::span<const FaceLoop>(outlines)) : nullptr;
        holesOf[outline ? outline - outlines.data() : 0].push_back(&hole);
    }
    const auto getCorners = [&](FaceLoop& loop) {
        // Outlines and holes are both reversed, so they still run opposite ways. This has to
        // follow the matching, which relies on the original directions.
        if (away)
            std::reverse(loop.corners.begin(), loop.corners.end());
        return std::span<const Index>(loop.corners);
    };
    for (size_t i = 0; i < outlines.size(); ++i) {
        shell.AddFace(getCorners(outlines[i])).tag = tag;
        // AddHole isn't told which face it is for, so the holes must follow their own outline
        // directly.
        for (FaceLoop* hole : holesOf[i])
            shell.AddHole(getCorners(*hole));
    }
    return true;
}
