/*
 * Points are kept as starting positions plus moves, and links say how one point's move follows
 * another's. Callers create points, segments and constraints, give moves to some points, then call
 * solve(), which passes the given moves and the links to linked::followMoves(). What links can't
 * express is checked on the result, and a link is replaced where the check fails. toPath() then
 * builds the reshaped route from the moved corners, so it belongs after a solve() that returned
 * true.
 */
#include "model/mep/ConstraintContourEditor.h"

#include "kernel/Line3D.h"

namespace aec::cce {

using linked::Link;
using linked::Slide;

namespace {

constexpr double c_leastLength = 0.01; // mm
constexpr double c_accuracy = 1e-5;    // mm; that of the links is better

MbVector3D getUnit(MbVector3D vector)
{
    vector.Normalize();
    return vector;
}

} // namespace

// The three vectors grow together, so that one index serves as the point's number in each of them.
CPoint CConstraintContourEditor::createPoint(const MbCartPoint3D& position)
{
    m_positions.push_back(position);
    m_moves.emplace_back();
    m_given.emplace_back();
    return m_positions.size() - 1;
}

std::size_t CConstraintContourEditor::addLink(const Link& link)
{
    m_links.push_back(link);
    return m_links.size() - 1;
}

CSegment CConstraintContourEditor::createSegment(CPoint start, CPoint end)
{
    return {start, end, addLink({start, end, getUnit(m_positions[end] - m_positions[start])})};
}

// Neighbouring segments share the corner's point, so they can't come apart. A path without
// segments would leave getFirstPoint() and getLastPoint() nothing to read.
CRoute CConstraintContourEditor::createRoute(const RoutePath& path)
{
    CRoute route{path, {}};
    CPoint last = createPoint(path.curve->GetLimitPoint(1));
    for (const SPtr<MbCurve3D>& piece : path.curve->GetSegments()) {
        route.segments.push_back(createSegment(last, createPoint(piece->GetLimitPoint(2))));
        last = route.segments.back().end;
    }
    return route;
}

// The wish is given to a helper point, not to the point itself. Three links, along X, Y and Z,
// lead from it to the point by way of two more helpers, so each coordinate can give way
// separately.
void CConstraintContourEditor::movePointIfPossible(CPoint point, const MbVector3D& move)
{
    CPoint from = createPoint(m_positions[point]);
    movePoint(from, move);
    for (const MbVector3D& axis : {MbVector3D::xAxis, MbVector3D::yAxis, MbVector3D::zAxis}) {
        const CPoint to = axis.z > 0 ? point : createPoint(m_positions[point]);
        addLink({from, to, axis, Slide::IfNeeded});
        from = to;
    }
}

// The handle takes the whole move, but its link slides along the segment. So the start follows
// only across the segment, and its place along it is left to the other links.
void CConstraintContourEditor::pull(const CSegment& segment, const MbVector3D& move)
{
    const CPoint handle = createPoint(m_positions[segment.start]);
    movePoint(handle, move);
    addLink({handle, segment.start, m_links[segment.link].along, Slide::Freely});
    setStretchable(segment, true);
    addSegmentDirectionConstraint(segment);
}

void CConstraintContourEditor::setStretchable(const CSegment& segment, bool isStretchable)
{
    m_links[segment.link].slide = isStretchable ? Slide::Freely : Slide::Never;
}

void CConstraintContourEditor::addLean(const CSegment& segment, const MbVector3D& aside)
{
    const CPoint straightOn = createPoint(m_positions[segment.end]);
    // The segment's own link now ends at the new point, and the link aside leads from there to the
    // old end. segment.link still governs direction and stretch.
    addLink({straightOn, std::exchange(m_links[segment.link].to, straightOn), aside, Slide::IfNeeded});
}

void CConstraintContourEditor::addCoincidence(CPoint a, CPoint b)
{
    addLink({a, b});
}

void CConstraintContourEditor::addPointOnSegmentConstraint(CPoint point, const CSegment& segment, CPoint anchor)
{
    const std::size_t link = addLink({anchor, point, m_links[segment.link].along, Slide::IfNeeded});
    m_customConstraints.push_back({link, segment, point});
}

void CConstraintContourEditor::putOnSegment(CPoint point, const MbCurve3D& segment)
{
    const CPoint start = createPoint(segment.GetLimitPoint(1)), end = createPoint(segment.GetLimitPoint(2));
    fix(start);
    fix(end);
    addPointOnSegmentConstraint(point, createSegment(start, end), start);
}

void CConstraintContourEditor::addSegmentDirectionConstraint(const CSegment& segment)
{
    // A shorter segment would fail isSatisfied() even if nothing moved, and would be lengthened
    // for no reason.
    if (m_positions[segment.start].DistanceToPoint(m_positions[segment.end]) >= c_leastLength - c_accuracy)
        m_customConstraints.push_back({segment.link, segment, {}});
}

// On failure m_moves keeps the result of the last evaluation that succeeded.
bool CConstraintContourEditor::evaluate(const std::vector<Link>& links)
{
    auto moves = linked::followMoves(m_given, links);
    if (moves)
        m_moves = std::move(*moves);
    return moves.has_value();
}

bool CConstraintContourEditor::isSatisfied(const CustomConstraint& constraint) const
{
    const MbCartPoint3D start = getPoint(constraint.segment.start), end = getPoint(constraint.segment.end);
    if (constraint.point) {
        const MbCartPoint3D point = getPoint(*constraint.point);
        // Past an end the two distances add up to more than the length: 10 mm beyond a 1000 mm
        // segment gives 1010 + 10 = 1020.
        return start.DistanceToPoint(point) + point.DistanceToPoint(end) <= start.DistanceToPoint(end) + c_accuracy;
    }
    // The direction is taken from m_links, since relax() returns links without one.
    return (end - start) * m_links[constraint.link].along >= c_leastLength - c_accuracy;
}

// A point that left its segment goes to the end that it passed.
Link CConstraintContourEditor::relax(const CustomConstraint& constraint) const
{
    const CSegment& segment = constraint.segment;
    if (!constraint.point) {
        const MbVector3D now = m_positions[segment.end] - m_positions[segment.start];
        const MbVector3D least = m_links[segment.link].along * c_leastLength;
        // The last value is how much the end's move differs from the start's. For a segment of 500
        // mm it is 0.01 - 500 = -499.99 along it, which leaves the end 0.01 mm after the start.
        return {segment.start, segment.end, {}, Slide::Never, least - now};
    }
    const MbCartPoint3D start = getPoint(segment.start), point = getPoint(*constraint.point);
    const CPoint end = (point - start) * (getPoint(segment.end) - start) > 0 ? segment.end : segment.start;
    return {end, *constraint.point, {}, Slide::Never, m_positions[end] - m_positions[*constraint.point]};
}

bool CConstraintContourEditor::solve()
{
    // Links are replaced in a copy, so m_links keeps the constraints as they were set up.
    std::vector<Link> links = m_links;
    if (!evaluate(links))
        return false;
    std::vector<bool> isRelaxed(m_customConstraints.size());
    // Mending one constraint can break another that was already checked, so the passes go on until
    // one changes nothing. Each constraint is relaxed at most once, which bounds the loop.
    for (bool isChanged = true; isChanged;) {
        isChanged = false;
        for (std::size_t i = 0; i < m_customConstraints.size(); ++i) {
            const CustomConstraint& constraint = m_customConstraints[i];
            if (isSatisfied(constraint))
                continue;
            if (isRelaxed[i])
                return false;
            links[constraint.link] = relax(constraint);
            isRelaxed[i] = isChanged = true;
            if (!evaluate(links))
                return false;
        }
    }
    return true;
}

RoutePath CConstraintContourEditor::toPath(const CRoute& route) const
{
    const std::size_t count = route.segments.size();
    bool hasMoved = false;
    for (std::size_t i = 0; i <= count; ++i)
        hasMoved |= getMove(route.getCorner(i)).Length2() > 0;
    if (!hasMoved)
        return route.path;

    std::vector<SPtr<MbCurve3D>> pieces;
    std::vector<std::uint32_t> ids;
    // An id is added only when each earlier corner has its piece. If the second of three segments
    // vanishes, corner 1 adds its id, corner 2 finds two ids for one piece and is passed over, and
    // the ids are those of corners 0, 1 and 3.
    const auto addCorner = [&](std::size_t i) {
        if (ids.size() == pieces.size())
            ids.push_back(i < route.path.pointIds.size() ? route.path.pointIds[i] : std::uint32_t(i));
    };
    const auto addPiece = [&](CPoint start, CPoint end) {
        pieces.emplace_back(new MbLineSegment3D(getPoint(start), getPoint(end)));
    };
    for (std::size_t i = 0; i < count; ++i) {
        addCorner(i);
        const CSegment& segment = route.segments[i];
        if (getPoint(segment.start).DistanceToPoint(getPoint(segment.end)) > Math::metricPrecision) {
            addPiece(segment.start, segment.end);
            pieces.back()->SetCurveName(route.path.curve->GetSegment(i)->GetCurveName());
        }
    }
    // If all segments vanished, one piece still joins the ends, so the contour isn't empty and has
    // two ids.
    if (pieces.empty())
        addPiece(route.getFirstPoint(), route.getLastPoint());
    addCorner(count);
    return {new MbContour3D(std::move(pieces)), std::move(ids)};
}

} // namespace aec::cce
