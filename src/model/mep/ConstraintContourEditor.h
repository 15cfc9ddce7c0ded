#pragma once

#include "kernel/LinkedPoints.h"
#include "model/mep/MepRoute.h"

// Reshapes routes so that they stay joined when their ends are moved. Each segment keeps its direction, and its length
// unless it may stretch. Points of several routes are tied to each other; then some are moved, and solve() finds where
// the others go.
namespace aec::cce {

using CPoint = std::size_t; // a number that the editor gave out

struct CSegment
{
    CPoint start;
    CPoint end;
    std::size_t link; // that holds the end
};

struct CRoute
{
    RoutePath path; // as it was
    std::vector<CSegment> segments;

    CPoint getFirstPoint() const { return segments.front().start; }
    CPoint getLastPoint() const { return segments.back().end; }
    CPoint getCorner(std::size_t i) const { return i < segments.size() ? segments[i].start : getLastPoint(); }
};

class CConstraintContourEditor
{
public:
    CPoint createPoint(const MbCartPoint3D& position);
    CSegment createSegment(CPoint start, CPoint end);
    CRoute createRoute(const RoutePath& path); // one that has segments

    // Where a point is, and after solve() how far it went.
    MbCartPoint3D getPoint(CPoint point) const { return m_positions[point] + m_moves[point]; }
    const MbVector3D& getMove(CPoint point) const { return m_moves[point]; }

    void movePoint(CPoint point, const MbVector3D& move) { m_given[point] = move; }
    void fix(CPoint point) { movePoint(point, {}); }
    void movePointIfPossible(CPoint point, const MbVector3D& move); // else as near to there as the others allow

    // Moves a segment aside, whatever its ends do along it. It doesn't turn round.
    void pull(const CSegment& segment, const MbVector3D& move);

    void setStretchable(const CSegment& segment, bool isStretchable);
    // Lets a segment turn aside where the others can't hold otherwise.
    void addLean(const CSegment& segment, const MbVector3D& aside);
    void addCoincidence(CPoint a, CPoint b);
    // The point stays on the segment. Where it can, it keeps its distance from the anchor, one of the segment's ends.
    void addPointOnSegmentConstraint(CPoint point, const CSegment& segment, CPoint anchor);
    void putOnSegment(CPoint point, const MbCurve3D& segment); // one that isn't edited
    // A segment that would turn round is left a hundredth of a millimetre long instead, so that it still has its
    // direction.
    void addSegmentDirectionConstraint(const CSegment& segment);

    // False when the constraints can't all hold.
    bool solve();
    // Corners that fell together are one, under the id of the first. A route that stayed keeps its path.
    RoutePath toPath(const CRoute& route) const;

private:
    // What isn't a matter of links alone: it is looked at when the links hold, and mended by another link.
    struct CustomConstraint
    {
        std::size_t link;
        CSegment segment;
        std::optional<CPoint> point; // on the segment; without it the direction counts
    };

    std::size_t addLink(const linked::Link& link);
    bool evaluate(const std::vector<linked::Link>& links);
    bool isSatisfied(const CustomConstraint& constraint) const;
    linked::Link relax(const CustomConstraint& constraint) const;

    std::vector<MbCartPoint3D> m_positions; // before the edit
    std::vector<MbVector3D> m_moves;
    std::vector<std::optional<MbVector3D>> m_given;
    std::vector<linked::Link> m_links;
    std::vector<CustomConstraint> m_customConstraints;
};

} // namespace aec::cce
