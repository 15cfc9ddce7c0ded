#include "kernel/Arrangement.h"

#include "kernel/Arc.h"
#include "kernel/Contacts.h"
#include "kernel/Line.h"
#include "kernel/PointTable.h"

#include <numbers>
#include <numeric>
#include <stdexcept>

using std::numbers::pi;

// Hardly any vertex has more edges than a few, nor any curve more cuts.
template <class Item>
using Few = boost::container::small_vector<Item, 4>;

namespace {

// A vertex may lie this many tolerances beside its curves.
constexpr double c_reach = 4;

struct Cut
{
    double t;
    size_t vertex;
};

// The places at which curves are cut, and the vertices there.
class CurveCuts
{
public:
    CurveCuts(std::span<const SPtr<MbCurve>> curves, double eps)
        : m_curves(curves), m_eps(eps), m_near(c_reach * eps), m_table(m_near, 2 * curves.size()), m_cuts(curves.size())
    {
        addEnds();
        cutAtContacts();
        for (const MbCartPoint3D& p : m_table.GetPoints())
            m_vertices.emplace_back(p.x, p.y);
        cutAtVertices();
        for (size_t i = 0; i < curves.size(); ++i) {
            std::stable_sort(m_cuts[i].begin() + 1, m_cuts[i].end(),
                             [](const Cut& a, const Cut& b) { return a.t < b.t; });
            m_cuts[i].push_back(m_ends[i]);
        }
    }

    const std::vector<MbCartPoint>& getVertices() const { return m_vertices; }
    const Few<Cut>& getCuts(size_t curve) const { return m_cuts[curve]; } // from its start to its end

private:
    size_t vertexAt(const MbCartPoint& p) { return m_table.Add({p.x, p.y, 0}); }

    // The given ends come first, so that they and not computed crossings place the vertices.
    void addEnds()
    {
        for (size_t i = 0; i < m_curves.size(); ++i) {
            const MbCurve& curve = *m_curves[i];
            m_cuts[i] = {{curve.GetTMin(), vertexAt(curve.GetStartPoint())}};
            m_ends.push_back({curve.GetTMax(), vertexAt(curve.GetEndPoint())});
            m_rects.push_back(curve.GetGabarit());
            if (!curve.IsDegenerate(2 * m_eps))
                m_order.push_back(i);
        }
        std::sort(m_order.begin(), m_order.end(),
                  [this](size_t a, size_t b) { return m_rects[a].left < m_rects[b].left; });
    }

    // Curves meet only those that begin before they end.
    void cutAtContacts()
    {
        MbContacts contacts;
        size_t contactCount = 0;
        for (size_t i = 0; i < m_order.size(); ++i)
            for (size_t k = i + 1; k < m_order.size(); ++k) {
                const size_t a = std::min(m_order[i], m_order[k]), b = std::max(m_order[i], m_order[k]);
                if (m_rects[m_order[k]].left > m_rects[m_order[i]].right + m_eps)
                    break;
                if (!m_rects[a].IsIntersect(m_rects[b], m_eps))
                    continue;
                contacts.clear();
                FindContacts(*m_curves[a], *m_curves[b], m_eps, contacts);
                contactCount += contacts.size();
                if (contactCount > 100'000 + 10 * m_curves.size()) // outlines of real things hardly touch themselves
                    throw std::length_error("The curves cross each other too often");
                for (const MbContact& contact : contacts) {
                    const size_t vertex = vertexAt(contact.p);
                    m_cuts[a].push_back({contact.t1, vertex});
                    m_cuts[b].push_back({contact.t2, vertex});
                }
            }
    }

    // A vertex that the tolerance puts on a curve cuts it, too: otherwise edges would cross without a vertex.
    void cutAtVertices()
    {
        std::vector<size_t> byX(m_vertices.size()), cutBy(m_vertices.size(), m_curves.size());
        std::iota(byX.begin(), byX.end(), 0);
        std::sort(byX.begin(), byX.end(), [this](size_t a, size_t b) { return m_vertices[a].x < m_vertices[b].x; });
        for (const size_t i : m_order) {
            const MbRect& rect = m_rects[i];
            cutBy[m_ends[i].vertex] = i;
            for (const Cut& cut : m_cuts[i])
                cutBy[cut.vertex] = i;
            auto it = std::lower_bound(byX.begin(), byX.end(), rect.left - m_near,
                                       [this](size_t vertex, double x) { return m_vertices[vertex].x < x; });
            for (; it != byX.end() && m_vertices[*it].x <= rect.right + m_near; ++it) {
                const MbCartPoint& p = m_vertices[*it];
                if (cutBy[*it] == i || !rect.Contains(p, m_near))
                    continue;
                const double t = m_curves[i]->PointProjection(p);
                if (m_curves[i]->PointOn(t).DistanceToPoint(p) <= m_near)
                    m_cuts[i].push_back({t, *it});
            }
        }
    }

    std::span<const SPtr<MbCurve>> m_curves;
    double m_eps, m_near;
    PointTable m_table;
    std::vector<MbCartPoint> m_vertices;
    std::vector<Few<Cut>> m_cuts; // the start, and what lies between; the ends come last
    std::vector<Cut> m_ends;
    std::vector<MbRect> m_rects;
    std::vector<size_t> m_order; // from left to right, without those that have no length
};

SPtr<MbCurve> makePiece(const MbCurve& curve, const Cut& from, const Cut& to, const std::vector<MbCartPoint>& vertices)
{
    SPtr<MbCurve> piece;
    if (from.vertex == to.vertex)
        piece = Prolonged(curve, vertices[from.vertex]); // a whole circle, whatever is missing at its seam
    else if (from.t == curve.GetTMin() && to.t == curve.GetTMax())
        piece = curve.Duplicate();
    else if (curve.IsA() != pt_LineSegment)
        piece = curve.Trimmed(from.t, to.t);
    if (!piece)
        piece = new MbLineSegment(vertices[from.vertex], vertices[to.vertex]);
    piece->SetCurveName(curve.GetCurveName());
    return piece;
}

} // namespace

MbArrangement::MbArrangement(std::span<const SPtr<MbCurve>> curves, double eps) : m_eps(eps)
{
    const CurveCuts curveCuts(curves, eps);
    m_vertices = curveCuts.getVertices();
    m_edges.reserve(curves.size());
    EdgesBetween between;
    for (size_t i = 0; i < curves.size(); ++i) {
        const MbCurve& curve = *curves[i];
        const Few<Cut>& cuts = curveCuts.getCuts(i);
        for (size_t k = 0; k + 1 < cuts.size();) {
            const Cut& from = cuts[k];
            // The next cut at the same vertex is the same cut, unless the curve has gone round.
            const auto isSame = [&](const Cut& cut) {
                return cut.vertex == from.vertex &&
                       (curve.IsStraight() || curve.CalculateLength(from.t, cut.t) <= 4 * c_reach * eps);
            };
            while (++k < cuts.size() && isSame(cuts[k])) {
            }
            if (k < cuts.size())
                AddEdge({makePiece(curve, from, cuts[k], m_vertices), from.vertex, cuts[k].vertex, {{i, true}}},
                        between);
        }
    }
    SortHalves();
}

// Where another curve runs already, its edge remembers this one, too.
void MbArrangement::AddEdge(Edge edge, EdgesBetween& between)
{
    const double near = 2 * c_reach * m_eps;
    const MbCartPoint middle = edge.Middle();
    auto& same = between[std::minmax(edge.from, edge.to)];
    const auto twin = std::find_if(same.begin(), same.end(), [&](size_t other) {
        return m_edges[other].curve->IsPointOn(middle, near) && edge.curve->IsPointOn(m_edges[other].Middle(), near);
    });
    if (twin == same.end()) {
        same.push_back(m_edges.size());
        m_edges.push_back(std::move(edge));
        return;
    }
    Edge& other = m_edges[*twin];
    bool sameSense = other.from == edge.from;
    if (edge.from == edge.to)
        sameSense =
            other.curve->Tangent(other.curve->PointProjection(middle)) * edge.curve->Tangent(edge.curve->GetTMid()) > 0;
    other.uses.push_back({edge.uses[0].source, sameSense});
}

// The direction in which a half leaves its start, seen from some way along it.
double MbArrangement::LeavingAngle(const Half& half, double distance) const
{
    const MbCurve& curve = *m_edges[half.edge].curve;
    if (curve.IsStraight())
        return (m_vertices[End(half)] - m_vertices[Start(half)]).DirectionAngle();
    const double start = half.forward ? curve.GetTMin() : curve.GetTMax();
    if (distance == 0)
        return (half.forward ? curve.FirstDer(start) : -curve.FirstDer(start)).DirectionAngle();
    double t = start;
    curve.DistanceAlong(t, distance, half.forward ? 1 : -1);
    return (curve.PointOn(t) - curve.PointOn(start)).DirectionAngle();
}

// By their tangents. Those that nearly touch there are told apart a little way off, before the shortest of them ends.
void MbArrangement::SortHalves()
{
    constexpr double touching = 0.01;
    struct Leaving
    {
        double angle;
        Half half;
    };
    std::vector<Few<Leaving>> leaving(m_vertices.size());
    for (size_t i = 0; i < m_edges.size(); ++i)
        for (const Half& half : {Half{i, true}, Half{i, false}}) {
            const double angle = LeavingAngle(half, 0);
            leaving[Start(half)].push_back({angle > pi - touching ? angle - 2 * pi : angle, half});
        }
    m_ranks.resize(2 * m_edges.size());
    const auto byAngle = [](const Leaving& a, const Leaving& b) { return a.angle < b.angle; };
    for (auto& all : leaving) {
        m_degrees.push_back(all.size());
        std::sort(all.begin(), all.end(), byAngle);
        for (auto first = all.begin(), last = first; first != all.end(); first = last) {
            double shortest = MB_MAXDOUBLE;
            const double angle = first->angle;
            for (; last != all.end() && (last == first || last->angle - std::prev(last)->angle < touching); ++last)
                shortest = std::min(shortest, m_edges[last->half.edge].curve->GetMetricLength());
            if (last - first == 1)
                continue;
            for (auto it = first; it != last; ++it)
                it->angle = std::remainder(LeavingAngle(it->half, shortest / 4) - angle, 2 * pi);
            std::sort(first, last, byAngle);
        }
        for (size_t rank = 0; rank < all.size(); ++rank)
            m_ranks[Index(all[rank].half)] = rank;
    }
}

std::vector<MbArrangement::Loop> MbArrangement::Link(const std::vector<Half>& halves) const
{
    std::vector<Few<size_t>> leaving(m_vertices.size());
    std::vector<int> arriving(m_vertices.size());
    for (size_t i = 0; i < halves.size(); ++i) {
        leaving[Start(halves[i])].push_back(i);
        ++arriving[End(halves[i])];
    }

    const auto next = [&](const Half& half) {
        auto& choices = leaving[End(half)];
        const size_t degree = m_degrees[End(half)], back = m_ranks[Index({half.edge, !half.forward})];
        // Clockwise from where we came, and the same way back as the last choice.
        const auto turn = [&](size_t i) { return (back + degree - 1 - m_ranks[Index(halves[i])]) % degree; };
        return std::min_element(choices.begin(), choices.end(), [&](size_t a, size_t b) { return turn(a) < turn(b); });
    };

    std::vector<Loop> loops;
    std::vector<bool> used(halves.size());
    const auto follow = [&](size_t first) {
        Loop loop;
        size_t i = first;
        while (true) {
            used[i] = true;
            loop.push_back(halves[i]);
            auto& choices = leaving[End(halves[i])];
            const auto choice = next(halves[i]);
            if (choice == choices.end())
                break;
            i = *choice;
            choices.erase(choice);
            if (i == first)
                break;
        }
        loops.push_back(std::move(loop));
    };
    for (size_t vertex = 0; vertex < leaving.size(); ++vertex)
        while (arriving[vertex] == 0 && !leaving[vertex].empty()) {
            const size_t first = leaving[vertex].back();
            leaving[vertex].pop_back();
            follow(first);
        }
    for (size_t i = 0; i < halves.size(); ++i)
        if (!used[i])
            follow(i);
    return loops;
}

// The faces into which the curves cut the plane, and how often the curves run round each of them. From face to face
// across an edge, the turns change by the curves that run along it, so they follow for all faces that hang together
// from one of them: the outer one, whose loop runs clockwise. Round that one run only the curves of other parts.
class MbArrangement::Faces
{
public:
    Faces(const MbArrangement& plane, size_t firstCount) : m_plane(plane), m_runs(plane.m_edges.size())
    {
        std::vector<Half> halves;
        for (size_t i = 0; i < plane.m_edges.size(); ++i) {
            halves.push_back({i, true});
            halves.push_back({i, false});
            for (const Use& use : plane.m_edges[i].uses)
                m_runs[i][use.source >= firstCount] += use.sameSense ? 1 : -1;
        }
        m_loops = plane.Link(halves);
        m_faceOf.resize(halves.size());
        for (size_t i = 0; i < m_loops.size(); ++i)
            for (const Half& half : m_loops[i])
                m_faceOf[Index(half)] = i;
    }

    // False when they contradict each other.
    bool countTurns()
    {
        measureEdges();
        m_turns.resize(m_loops.size());
        m_partOf.resize(m_plane.m_edges.size());
        for (size_t face = 0; face < m_loops.size(); ++face)
            if (!m_turns[face] && !addPart(face))
                return false;
        addTurnsOfOtherParts();
        return true;
    }

    const Turns& getTurnsOnLeft(const Half& half) const { return *m_turns[m_faceOf[Index(half)]]; }

private:
    struct Part // of the edges, which hangs together
    {
        std::vector<size_t> faces;
        size_t outer;
    };

    static void add(Turns& sum, const Turns& turns, int factor)
    {
        sum[0] += factor * turns[0];
        sum[1] += factor * turns[1];
    }

    void measureEdges()
    {
        const std::vector<MbCartPoint>& vertices = m_plane.m_vertices;
        for (const auto& [curve, from, to, uses] : m_plane.m_edges) {
            m_areas.push_back(((vertices[from] - vertices[0]) | (vertices[to] - vertices[0])) / 2);
            if (!curve->IsStraight())
                m_areas.back() += MbContour(curve).GetArea();
        }
    }

    // Counted as if the curves didn't run round the first face.
    bool addPart(size_t first)
    {
        m_turns[first] = Turns{};
        Part part{{first}, first};
        double least = MB_MAXDOUBLE;
        for (size_t i = 0; i < part.faces.size(); ++i) {
            const size_t face = part.faces[i];
            double area = 0;
            for (const Half& half : m_loops[face]) {
                const int sense = half.forward ? 1 : -1;
                const size_t next = m_faceOf[Index({half.edge, !half.forward})];
                area += sense * m_areas[half.edge];
                m_partOf[half.edge] = m_parts.size();
                Turns across = *m_turns[face];
                add(across, m_runs[half.edge], -sense);
                if (m_turns[next] && *m_turns[next] != across)
                    return false;
                if (!m_turns[next])
                    part.faces.push_back(next);
                m_turns[next] = across;
            }
            if (area < least) {
                least = area;
                part.outer = face;
            }
        }
        m_parts.push_back(std::move(part));
        return true;
    }

    void addTurnsOfOtherParts()
    {
        std::vector<MbRect> rects;
        if (m_parts.size() > 1)
            for (const Edge& edge : m_plane.m_edges) {
                rects.push_back(edge.curve->GetGabarit());
                rects.back().Enlarge(10 * m_plane.m_eps); // the vertices may lie outside
            }
        for (size_t i = 0; i < m_parts.size(); ++i) {
            const MbCartPoint& place = m_plane.m_vertices[m_plane.Start(m_loops[m_parts[i].outer].front())];
            Turns more{};
            add(more, *m_turns[m_parts[i].outer], -1);
            for (size_t k = 0; k < rects.size(); ++k) {
                if (rects[k].right < place.x || rects[k].bottom > place.y || rects[k].top < place.y || m_partOf[k] == i)
                    continue;
                const auto& [curve, from, to, uses] = m_plane.m_edges[k];
                add(more, m_runs[k], CountCrossings(*curve, m_plane.m_vertices[from], m_plane.m_vertices[to], place));
            }
            for (const size_t face : m_parts[i].faces)
                add(*m_turns[face], more, 1);
        }
    }

    const MbArrangement& m_plane;
    std::vector<Turns> m_runs;   // more on the left of an edge than on its right
    std::vector<double> m_areas; // between an edge and the first vertex
    std::vector<Loop> m_loops;
    std::vector<size_t> m_faceOf; // of each half
    std::vector<Part> m_parts;
    std::vector<size_t> m_partOf; // of each edge
    std::vector<std::optional<Turns>> m_turns;
};

std::optional<std::vector<SPtr<MbContour>>>
MbArrangement::Outline(size_t firstCount, const std::function<bool(const Turns&)>& isKept) const
{
    Faces faces(*this, firstCount);
    if (!faces.countTurns())
        return std::nullopt;
    std::vector<Half> halves;
    for (size_t i = 0; i < m_edges.size(); ++i)
        for (const bool forward : {true, false})
            if (isKept(faces.getTurnsOnLeft({i, forward})) && !isKept(faces.getTurnsOnLeft({i, !forward})))
                halves.push_back({i, forward});
    std::vector<SPtr<MbContour>> outlines;
    for (const Loop& linked : Link(halves))
        for (const Loop& loop : SplitWhereTouching(linked))
            if (SPtr<MbContour> outline = ToContour(loop); outline->IsClosed() && outline->GetSense() != 0)
                outlines.push_back(std::move(outline));
    return outlines;
}

// A hole that touches the outline, or another hole, in a point is linked to it there.
std::vector<MbArrangement::Loop> MbArrangement::SplitWhereTouching(const Loop& loop) const
{
    std::vector<Loop> loops;
    Loop open;
    for (const Half& half : loop) {
        open.push_back(half);
        const auto start =
            std::find_if(open.begin(), open.end(), [&](const Half& earlier) { return Start(earlier) == End(half); });
        if (start == open.end())
            continue;
        loops.emplace_back(start, open.end());
        open.erase(start, open.end());
    }
    if (!open.empty())
        loops.push_back(std::move(open));
    return loops;
}

SPtr<MbContour> MbArrangement::ToContour(const Loop& loop) const
{
    const auto join = [&](const MbCurve& a, const MbCurve& b) {
        return a.GetCurveName() == b.GetCurveName() ? Joined(a, b, c_reach * m_eps) : nullptr;
    };
    std::vector<SPtr<MbCurve>> segments;
    for (const Half& half : loop) {
        SPtr<MbCurve> curve = m_edges[half.edge].curve->Duplicate();
        if (!half.forward)
            curve->Inverse();
        if (const SPtr<MbCurve> both = segments.empty() ? nullptr : join(*segments.back(), *curve))
            segments.back() = both;
        else
            segments.push_back(std::move(curve));
    }
    if (segments.size() > 1 && End(loop.back()) == Start(loop.front()))
        if (const SPtr<MbCurve> both = join(*segments.back(), *segments.front())) {
            segments.front() = both;
            segments.pop_back();
        }
    return new MbContour(std::move(segments));
}

std::vector<SPtr<MbContour>> OutlinePlaces(std::span<const SPtr<MbCurve>> curves, size_t firstCount,
                                           const std::function<bool(const MbArrangement::Turns&)>& isKept)
{
    // Points that are about as far from each other as the tolerance make tangles that another one resolves.
    for (const double factor : {1., 10., 0.1, 100., 0.01})
        if (auto outlines = MbArrangement(curves, factor * Math::LengthEps).Outline(firstCount, isKept))
            return std::move(*outlines);
    return {};
}
