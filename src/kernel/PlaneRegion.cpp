#include "kernel/PlaneRegion.h"

namespace {

using Index = MbPolygonShell::Index;

struct Loop
{
    std::vector<Index> corners;
    std::vector<MbCartPoint> points;
    double area = 0;
};

} // namespace

double getSignedArea(std::span<const MbCartPoint> loop)
{
    double sum = 0;
    for (size_t i = 2; i < loop.size(); ++i)
        sum += (loop[i - 1] - loop[0]) | (loop[i] - loop[0]);
    return sum / 2;
}

bool isInside(const MbCartPoint& p, std::span<const MbCartPoint> loop)
{
    bool inside = false;
    MbCartPoint a = loop.back();
    for (const MbCartPoint& b : loop) {
        if ((a.y <= p.y) != (b.y <= p.y) && a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x) > p.x)
            inside = !inside;
        a = b;
    }
    return inside;
}

PlaneView::PlaneView(const MbVector3D& normal)
{
    const double x = std::abs(normal.x), y = std::abs(normal.y), z = std::abs(normal.z);
    bool forward;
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
    if (!forward)
        std::swap(m_u, m_v);
}

bool addPlaneFaces(MbPolygonShell& shell, const std::vector<MbCartPoint3D>& points, std::span<DirectedEdge> edges,
                   const PlaneView& view, bool away, const MbFaceTag& tag)
{
    std::sort(edges.begin(), edges.end(), [](auto& a, auto& b) { return a.from < b.from; });
    const auto at = [&](Index point) { return view(points[point]); };

    // Where several edges leave a point, the sharpest turn to the left keeps to the same face.
    constexpr Index used = 0xFFFFFFFF;
    const auto findNext = [&](const DirectedEdge& edge) -> DirectedEdge* {
        auto it = std::lower_bound(edges.begin(), edges.end(), edge.to, [](auto& e, Index p) { return e.from < p; });
        DirectedEdge* best = nullptr;
        double bestTurn = -10;
        const MbVector along = at(edge.to) - at(edge.from);
        for (; it != edges.end() && it->from == edge.to; ++it) {
            if (it->to == used)
                continue;
            if (!best && (it + 1 == edges.end() || (it + 1)->from != edge.to))
                return &*it;
            const MbVector next = at(it->to) - at(it->from);
            const double turn = it->to == edge.from ? -4 : std::atan2(along | next, along * next);
            if (turn > bestTurn) {
                best = &*it;
                bestTurn = turn;
            }
        }
        return best;
    };

    std::vector<Loop> outlines, holes;
    for (DirectedEdge& first : edges) {
        if (first.to == used)
            continue;
        Loop loop;
        DirectedEdge* edge = &first;
        do {
            loop.corners.push_back(edge->from);
            loop.points.push_back(at(edge->from));
            const DirectedEdge current = *edge;
            edge->to = used;
            if (current.to == loop.corners.front())
                break;
            edge = findNext(current);
        } while (edge);
        if (!edge)
            return false;
        loop.area = getSignedArea(loop.points);
        if (loop.corners.size() > 2)
            (loop.area > 0 ? outlines : holes).push_back(std::move(loop));
    }
    if (outlines.empty())
        return holes.empty();

    std::vector<std::vector<const Loop*>> holesOf(outlines.size());
    for (const Loop& hole : holes) {
        size_t best = 0;
        if (outlines.size() > 1) {
            const MbCartPoint probe = (hole.points[0] + hole.points[1]) * 0.5;
            double bestArea = MB_MAXDOUBLE;
            for (size_t i = 0; i < outlines.size(); ++i)
                if (outlines[i].area < bestArea && isInside(probe, outlines[i].points)) {
                    best = i;
                    bestArea = outlines[i].area;
                }
        }
        holesOf[best].push_back(&hole);
    }
    for (size_t i = 0; i < outlines.size(); ++i) {
        if (away)
            std::reverse(outlines[i].corners.begin(), outlines[i].corners.end());
        shell.AddFace(outlines[i].corners).tag = tag;
        for (const Loop* hole : holesOf[i]) {
            std::vector<Index> corners = hole->corners;
            if (away)
                std::reverse(corners.begin(), corners.end());
            shell.AddHole(corners);
        }
    }
    return true;
}

// Ear clipping. The corners of the polygon form a ring; each hole is first joined to the ring by a bridge that is
// walked there and back. Then a corner whose triangle holds no other corner is cut off, again and again.
std::vector<std::array<std::uint32_t, 3>> triangulatePolygon(std::span<const MbCartPoint> points,
                                                             std::span<const std::uint32_t> loopEnds)
{
    struct Corner
    {
        Index point, previous, next;
    };
    std::vector<Corner> ring;
    ring.reserve(points.size() + 2 * loopEnds.size());
    const auto at = [&](Index corner) -> const MbCartPoint& { return points[ring[corner].point]; };
    const auto turn = [&](Index a, Index b, Index c) { return (at(b) - at(a)) | (at(c) - at(b)); };
    const auto addRing = [&](Index begin, Index end) {
        const auto first = Index(ring.size());
        const Index count = end - begin;
        for (Index i = 0; i < count; ++i)
            ring.push_back({begin + i, first + (i + count - 1) % count, first + (i + 1) % count});
        return first;
    };
    const auto isInTriangle = [](const MbCartPoint& p, const MbCartPoint& a, const MbCartPoint& b,
                                 const MbCartPoint& c) {
        return ((b - a) | (p - a)) >= 0 && ((c - b) | (p - b)) >= 0 && ((a - c) | (p - c)) >= 0;
    };

    Index start = addRing(0, loopEnds[0]);
    size_t count = loopEnds[0];

    // Holes join from the right to the left, so that a bridge to the right never meets a hole that waits.
    struct Hole
    {
        Index first;
        double x;
    };
    std::vector<Hole> holes;
    for (size_t i = 1; i < loopEnds.size(); ++i) {
        if (loopEnds[i] - loopEnds[i - 1] < 3)
            continue;
        Index rightmost = addRing(loopEnds[i - 1], loopEnds[i]);
        const auto first = rightmost;
        for (Index c = first; c < first + (loopEnds[i] - loopEnds[i - 1]); ++c)
            if (at(c).x > at(rightmost).x)
                rightmost = c;
        holes.push_back({rightmost, at(rightmost).x});
        count += loopEnds[i] - loopEnds[i - 1] + 2;
    }
    std::sort(holes.begin(), holes.end(), [](const Hole& a, const Hole& b) { return a.x > b.x; });
    for (const Hole& hole : holes) {
        // The ray to the right meets the ring on some edge; the edge's right end can be seen from the hole unless other
        // corners stand in the triangle between, then the one nearest to the ray can.
        const MbCartPoint from = at(hole.first);
        Index bridge = start;
        double hit = MB_MAXDOUBLE;
        Index corner = start;
        do {
            const Index next = ring[corner].next;
            const MbCartPoint &a = at(corner), &b = at(next);
            if (a.y <= from.y && b.y >= from.y && a.y != b.y) {
                const double x = a.x + (from.y - a.y) / (b.y - a.y) * (b.x - a.x);
                if (x >= from.x - Math::LengthEps && x < hit) {
                    hit = x;
                    bridge = from.y == a.y ? corner : from.y == b.y ? next : a.x > b.x ? corner : next;
                }
            }
            corner = next;
        } while (corner != start);
        if (hit < MB_MAXDOUBLE && at(bridge).y != from.y) {
            const MbCartPoint target = at(bridge), meeting(hit, from.y);
            const bool above = target.y > from.y;
            double bestSlope = MB_MAXDOUBLE;
            corner = start;
            do {
                const MbCartPoint& p = at(corner);
                if (p.x > from.x &&
                    (above ? isInTriangle(p, from, meeting, target) : isInTriangle(p, from, target, meeting))) {
                    const double slope = std::abs(p.y - from.y) / (p.x - from.x);
                    const Index before = ring[corner].previous, after = ring[corner].next;
                    // The bridge must leave the corner into the polygon.
                    const MbVector out = from - p;
                    const bool left = ((at(after) - p) | out) >= 0, right = (out | (at(before) - p)) >= 0;
                    const bool opens = turn(before, corner, after) >= 0 ? left && right : left || right;
                    if (opens && (slope < bestSlope || (slope == bestSlope && p.x < at(bridge).x))) {
                        bestSlope = slope;
                        bridge = corner;
                    }
                }
                corner = ring[corner].next;
            } while (corner != start);
        }
        // There: bridge -> hole, round the hole, back: hole's copy -> bridge's copy.
        const auto holeCopy = Index(ring.size()), bridgeCopy = holeCopy + 1;
        const Index afterBridge = ring[bridge].next, beforeHole = ring[hole.first].previous;
        ring.push_back({ring[hole.first].point, beforeHole, bridgeCopy});
        ring.push_back({ring[bridge].point, holeCopy, afterBridge});
        ring[beforeHole].next = holeCopy;
        ring[afterBridge].previous = bridgeCopy;
        ring[bridge].next = hole.first;
        ring[hole.first].previous = bridge;
    }

    std::vector<std::array<std::uint32_t, 3>> triangles;
    triangles.reserve(count);
    const auto isEar = [&](Index corner) {
        const Index before = ring[corner].previous, after = ring[corner].next;
        if (turn(before, corner, after) <= 0)
            return false;
        const MbCartPoint &a = at(before), &b = at(corner), &c = at(after);
        const double left = std::min({a.x, b.x, c.x}), right = std::max({a.x, b.x, c.x});
        const double bottom = std::min({a.y, b.y, c.y}), top = std::max({a.y, b.y, c.y});
        for (Index other = ring[after].next; other != before; other = ring[other].next) {
            const MbCartPoint& p = at(other);
            if (p.x < left || p.x > right || p.y < bottom || p.y > top || !isInTriangle(p, a, b, c))
                continue;
            // Copies of the triangle's own corners, which bridges leave, don't stand in the way, and neither does a
            // corner that only touches while the polygon turns outwards there.
            const bool same = (p.x == a.x && p.y == a.y) || (p.x == b.x && p.y == b.y) || (p.x == c.x && p.y == c.y);
            if (!same && turn(ring[other].previous, other, ring[other].next) <= 0)
                return false;
        }
        return true;
    };
    // Where no ear is left, the polygon touches or crosses itself; cutting on all the same keeps the outer edges.
    size_t waited = 0;
    for (; count > 3; ++waited) {
        const Index before = ring[start].previous, after = ring[start].next;
        if (!isEar(start) && waited <= count) {
            start = after;
            continue;
        }
        triangles.push_back({ring[before].point, ring[start].point, ring[after].point});
        ring[before].next = after;
        ring[after].previous = before;
        start = ring[after].next;
        --count;
        waited = 0;
    }
    triangles.push_back({ring[ring[start].previous].point, ring[start].point, ring[ring[start].next].point});
    return triangles;
}
