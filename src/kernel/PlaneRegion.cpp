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
