#pragma once

#include "kernel/Region.h"

// The boundary of the space around a point, one loop after another: loop 0 encloses the point, the others lie in it.
class MpLoop
{
public:
    // A piece of a source curve, which the loop follows the way the source ran or against it.
    struct Edge
    {
        bool sameSense = true;
    };

    MpLoop(SPtr<MbContour> contour, std::vector<Edge> edges) : m_contour(std::move(contour)), m_edges(std::move(edges))
    {}

    const SPtr<MbContour>& GetContour() const { return m_contour; }
    size_t GetEdgesCount() const { return m_edges.size(); }
    const Edge& GetEdge(size_t index) const { return m_edges[index]; }

private:
    SPtr<MbContour> m_contour;
    std::vector<Edge> m_edges;
};

class MpGraph
{
public:
    explicit MpGraph(std::vector<MpLoop> loops = {}) : m_loops(std::move(loops)) {}

    size_t GetLoopsCount() const { return m_loops.size(); }
    const MpLoop& GetLoop(size_t index) const { return m_loops[index]; }

    SPtr<MbRegion> GetRegion() const; // copies of all loops; null without any

private:
    std::vector<MpLoop> m_loops;
};

// Finds what encloses a point among loose curves that may cross, overlap and overrun one another. Loop 0 runs
// counter-clockwise round the point, the others clockwise round what stands in the space; segments keep the names of
// their source curves, contours included. No loop when nothing encloses the point.
//
// The curves are cut into spaces once, after which each search takes next to no time. Contours of the answers are
// shared: change a duplicate.
class MbEnclosures
{
public:
    explicit MbEnclosures(std::span<const SPtr<MbCurve>> curves, double eps = Math::LengthEps);

    MpGraph Find(const MbCartPoint& point) const;

private:
    struct Space
    {
        MpLoop outline;
        MbRect rect;
        double area;
        std::vector<MpLoop> islands;
    };
    // The smallest one that has the point and is larger than the island on which it lies.
    const Space* FindSpace(const MbCartPoint& point, double islandArea = 0) const;

    double m_eps;
    std::vector<Space> m_spaces; // from the smallest to the largest
};

// The same for a single search.
MpGraph EncloseContoursBuilder(std::span<const SPtr<MbCurve>> curves, const MbCartPoint& point,
                               double eps = Math::LengthEps);
