#pragma once

#include "kernel/Contour.h"

#include <array>
#include <boost/container/small_vector.hpp>
#include <functional>
#include <map>

// Plane curves cut at all places where they meet, as edges between numbered vertices. This is the common ground of
// region booleans, of the search for what encloses a point, and of offsets that overlap themselves.
//
// A vertex stands for all ends and contacts within the tolerance. Stretches on which several curves run on top of each
// other become one edge that remembers all of them.
class MbArrangement
{
public:
    // A source curve that runs along an edge, the same way or against it.
    struct Use
    {
        size_t source;
        bool sameSense;
    };

    struct Edge
    {
        SPtr<MbCurve> curve; // named like its first source
        size_t from;
        size_t to;
        boost::container::small_vector<Use, 2> uses;

        MbCartPoint Middle() const { return curve->PointOn(curve->GetTMid()); }
    };

    // An edge and the way it is gone through.
    struct Half
    {
        size_t edge;
        bool forward;
    };
    using Loop = std::vector<Half>;

    // Contours must be given segment by segment. Curves without length are left out.
    MbArrangement(std::span<const SPtr<MbCurve>> curves, double eps);

    const std::vector<Edge>& GetEdges() const { return m_edges; }

    // Links halves end to start; where several go on, the sharpest turn to the left wins, so that each loop keeps to
    // the boundary of what lies on its left. Chains that don't close come out open.
    std::vector<Loop> Link(const std::vector<Half>& halves) const;

    // See OutlinePlaces. Nothing when the tolerance has turned a tangle of edges inside out.
    using Turns = std::array<int, 2>;
    std::optional<std::vector<SPtr<MbContour>>> Outline(size_t firstCount,
                                                        const std::function<bool(const Turns&)>& isKept) const;

    // The curves of a loop; pieces that go on straight (or on the same arc) under the same name are joined again.
    SPtr<MbContour> ToContour(const Loop& loop) const;

private:
    size_t Start(const Half& half) const { return half.forward ? m_edges[half.edge].from : m_edges[half.edge].to; }
    size_t End(const Half& half) const { return half.forward ? m_edges[half.edge].to : m_edges[half.edge].from; }
    static size_t Index(const Half& half) { return 2 * half.edge + !half.forward; }
    class Faces;
    using EdgesBetween = std::map<std::pair<size_t, size_t>, boost::container::small_vector<size_t, 4>>; // vertices
    void AddEdge(Edge edge, EdgesBetween& between);
    double LeavingAngle(const Half& half, double distance) const;
    std::vector<Loop> SplitWhereTouching(const Loop& loop) const;
    void SortHalves();

    double m_eps;
    std::vector<MbCartPoint> m_vertices;
    std::vector<Edge> m_edges;
    std::vector<size_t> m_degrees; // how many halves leave each vertex
    std::vector<size_t> m_ranks;   // of each half among those that leave its vertex, counter-clockwise
};

// The outlines of all places that are kept, which lie on their left. What decides is how often the curves run round a
// place, counter-clockwise counted positive: the first `firstCount` curves and the others. Both must be closed chains.
std::vector<SPtr<MbContour>> OutlinePlaces(std::span<const SPtr<MbCurve>> curves, size_t firstCount,
                                           const std::function<bool(const MbArrangement::Turns&)>& isKept);
