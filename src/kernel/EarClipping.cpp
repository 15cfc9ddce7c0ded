// The corners of the polygon form a ring; each hole is first joined to the ring by a bridge that is walked there and
// back. Then an ear, a corner whose triangle holds no other corner, is cut off, again and again.
#include "kernel/EarClipping.h"

#include "kernel/Math.h"

#include <algorithm>

namespace {

using Index = std::uint32_t;

// Or beside it by no more than the margin.
bool isInTriangle(const MbCartPoint& p, const MbCartPoint& a, const MbCartPoint& b, const MbCartPoint& c,
                  double margin = 0)
{
    const auto isInside = [&](const MbCartPoint& from, const MbVector& side) {
        return (side | (p - from)) >= -margin * side.MaxFactor();
    };
    return isInside(a, b - a) && isInside(b, c - b) && isInside(c, a - c);
}

class EarClipper
{
public:
    EarClipper(std::span<const MbCartPoint> points, std::span<const Index> loopEnds) : m_points(points)
    {
        m_ring.reserve(points.size() + 2 * loopEnds.size());
        m_start = addLoop(0, loopEnds[0]);

        // Holes join from the right to the left, so that a bridge to the right never meets a hole that waits.
        std::vector<Index> holes; // by their rightmost corners
        for (size_t i = 1; i < loopEnds.size(); ++i)
            if (loopEnds[i] - loopEnds[i - 1] >= 3)
                holes.push_back(findRightmost(addLoop(loopEnds[i - 1], loopEnds[i])));
        std::sort(holes.begin(), holes.end(), [this](Index a, Index b) { return at(a).x > at(b).x; });
        for (const Index hole : holes)
            join(hole, findBridge(at(hole)));
    }

    std::vector<std::array<Index, 3>> clip()
    {
        std::vector<std::array<Index, 3>> triangles;
        size_t count = m_ring.size();
        triangles.reserve(count);
        const auto cutOff = [&](Index ear) {
            triangles.push_back(
                {m_ring[m_ring[ear].previous].point, m_ring[ear].point, m_ring[m_ring[ear].next].point});
        };
        // Where no ear is left, the polygon touches or crosses itself; cutting on all the same keeps the outer edges.
        for (size_t waited = 0; count > 3; ++waited) {
            const Index before = m_ring[m_start].previous, after = m_ring[m_start].next;
            if (waited <= 2 * count && !isEar(m_start, waited <= count ? Math::LengthEps : 0)) {
                m_start = after;
                continue;
            }
            cutOff(m_start);
            m_ring[before].next = after;
            m_ring[after].previous = before;
            m_start = m_ring[after].next;
            --count;
            waited = 0;
        }
        cutOff(m_start);
        return triangles;
    }

private:
    struct Corner
    {
        Index point, previous, next;
    };

    const MbCartPoint& at(Index corner) const { return m_points[m_ring[corner].point]; }
    double turn(Index a, Index b, Index c) const { return (at(b) - at(a)) | (at(c) - at(b)); }

    // As a ring of its own. Returns its first corner.
    Index addLoop(Index begin, Index end)
    {
        const auto first = Index(m_ring.size());
        const Index count = end - begin;
        for (Index i = 0; i < count; ++i)
            m_ring.push_back({begin + i, first + (i + count - 1) % count, first + (i + 1) % count});
        return first;
    }

    // Of the loop that was added last.
    Index findRightmost(Index first) const
    {
        Index rightmost = first;
        for (Index corner = first; corner < m_ring.size(); ++corner)
            if (at(corner).x > at(rightmost).x)
                rightmost = corner;
        return rightmost;
    }

    // A corner of the ring that can be seen from the rightmost corner of a hole. The ray to the right meets the ring on
    // some edge, and the edge's right end is seen unless other corners stand in the triangle between.
    Index findBridge(const MbCartPoint& from) const
    {
        Index bridge = m_start, corner = m_start;
        double hit = MB_MAXDOUBLE;
        do {
            const Index next = m_ring[corner].next;
            const MbCartPoint &a = at(corner), &b = at(next);
            if (a.y <= from.y && b.y >= from.y && a.y != b.y) {
                const double x = a.x + (from.y - a.y) / (b.y - a.y) * (b.x - a.x);
                if (x >= from.x - Math::LengthEps && x < hit) {
                    hit = x;
                    bridge = from.y == a.y ? corner : from.y == b.y ? next : a.x > b.x ? corner : next;
                }
            }
            corner = next;
        } while (corner != m_start);
        return hit < MB_MAXDOUBLE && at(bridge).y != from.y ? findNearerBridge(from, {hit, from.y}, bridge) : bridge;
    }

    // Of the corners in the triangle between a point, where its ray meets the ring, and a corner there: the one nearest
    // to the ray. Without any it is that corner.
    Index findNearerBridge(const MbCartPoint& from, const MbCartPoint& meeting, Index bridge) const
    {
        const MbCartPoint target = at(bridge);
        const bool above = target.y > from.y;
        double bestSlope = MB_MAXDOUBLE;
        Index corner = m_start;
        do {
            const MbCartPoint& p = at(corner);
            if (p.x > from.x &&
                (above ? isInTriangle(p, from, meeting, target) : isInTriangle(p, from, target, meeting))) {
                const double slope = std::abs(p.y - from.y) / (p.x - from.x);
                if (opensTo(from, corner) && (slope < bestSlope || (slope == bestSlope && p.x < at(bridge).x))) {
                    bestSlope = slope;
                    bridge = corner;
                }
            }
            corner = m_ring[corner].next;
        } while (corner != m_start);
        return bridge;
    }

    // Whether the way from the corner to the point leads into the polygon.
    bool opensTo(const MbCartPoint& point, Index corner) const
    {
        const Index before = m_ring[corner].previous, after = m_ring[corner].next;
        const MbCartPoint& p = at(corner);
        const MbVector out = point - p;
        const bool left = ((at(after) - p) | out) >= 0, right = (out | (at(before) - p)) >= 0;
        return turn(before, corner, after) >= 0 ? left && right : left || right;
    }

    // There: bridge -> hole, round the hole, back: hole's copy -> bridge's copy.
    void join(Index hole, Index bridge)
    {
        const auto holeCopy = Index(m_ring.size()), bridgeCopy = holeCopy + 1;
        const Index afterBridge = m_ring[bridge].next, beforeHole = m_ring[hole].previous;
        m_ring.push_back({m_ring[hole].point, beforeHole, bridgeCopy});
        m_ring.push_back({m_ring[bridge].point, holeCopy, afterBridge});
        m_ring[beforeHole].next = holeCopy;
        m_ring[afterBridge].previous = bridgeCopy;
        m_ring[bridge].next = hole;
        m_ring[hole].previous = bridge;
    }

    // Corners within the margin stand in the way of a triangle, too: rounding might lead the cut past them.
    bool isEar(Index corner, double margin) const
    {
        const Index before = m_ring[corner].previous, after = m_ring[corner].next;
        if (turn(before, corner, after) <= 0)
            return false;
        const MbCartPoint &a = at(before), &b = at(corner), &c = at(after);
        const double left = std::min({a.x, b.x, c.x}) - margin, right = std::max({a.x, b.x, c.x}) + margin;
        const double bottom = std::min({a.y, b.y, c.y}) - margin, top = std::max({a.y, b.y, c.y}) + margin;
        for (Index other = m_ring[after].next; other != before; other = m_ring[other].next) {
            const MbCartPoint& p = at(other);
            if (p.x < left || p.x > right || p.y < bottom || p.y > top || !isInTriangle(p, a, b, c, margin))
                continue;
            // Copies of the triangle's own corners, which bridges leave, don't stand in the way, and neither does a
            // corner that only touches while the polygon turns outwards there.
            const bool same = p.IsSame(a, margin) || p.IsSame(b, margin) || p.IsSame(c, margin);
            if (!same && turn(m_ring[other].previous, other, m_ring[other].next) <= 0)
                return false;
        }
        return true;
    }

    std::span<const MbCartPoint> m_points;
    std::vector<Corner> m_ring;
    Index m_start = 0;
};

} // namespace

std::vector<std::array<std::uint32_t, 3>> triangulatePolygon(std::span<const MbCartPoint> points,
                                                             std::span<const std::uint32_t> loopEnds)
{
    return EarClipper(points, loopEnds).clip();
}
