// Every edge of the outline carries a plane that rises inwards. Cut the roof at a growing height: the cut is a front of
// closed rings, and each piece of it moves inwards, the faster the flatter its plane is. A corner of the front draws
// the line along which two planes meet. All corners move straight until the front changes its shape, at an event:
//
//   - a piece of the front has shrunk to nothing,
//   - a reflex corner runs into another piece, and cuts the ring in two there,
//   - the front reaches the elevation of an edge. Below it the edge is an upright wall, as a gable is at any height.
//
// The first two are one operation, `pinch`: two corners of a ring that stand in one place are joined crosswise, which
// leaves two rings. A piece without length leaves a ring of one corner, which is nothing. A ring of two corners is a
// ridge: its two pieces lie on each other. Whatever happens at one height is done at once, so that symmetrical
// outlines, in which many corners meet, need no special care.
#include "model/roofs/Skeleton.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"

#include <limits>

namespace aec::drawing {

namespace {

constexpr double c_never = std::numeric_limits<double>::infinity();
constexpr double c_near = Math::bodyPrecision; // places as near as this are one
constexpr int c_gone = -2; // as the ring of a corner: it is gone; -1 has one that waits for its ring

struct Edge
{
    MbDirection along;
    MbVector inwards;
    double speed;     // how far the plane leads inwards for each mm of height; 0 for a gable
    double elevation; // from which the plane rises
};

struct Corner
{
    int previous, next;
    std::uint32_t edge; // the piece of the front from here to the next corner belongs to it

    // The way of the corner.
    MbCartPoint point;
    double height;
    MbVector velocity; // for each mm of height

    // The line that it draws, with the edges before and after it. None along a wall that has no plane yet.
    std::uint32_t begin = 0, before = 0, after = 0;
    bool isBeforeRising = false, isAfterRising = false, isDrawing = false;

    // The first piece of the front that a reflex corner runs into: the one after `hitCorner`.
    bool isReflex = false;
    double hitHeight = c_never, hitSpeed = 0;
    int hitCorner = -1;

    int ring = -1;
    int changed = 0; // the event since which it goes this way; none for a new corner
};

struct Ring
{
    int corner;
    double height;
    int event; // that made it
};

struct Event
{
    double height = c_never;
    int corner = -1; // -1 when an edge begins to rise
    bool isHit = false;
};

class CSkeleton
{
public:
    explicit CSkeleton(const std::vector<Slope>& slopes);

    Skeleton calculate();

private:
    bool isNear(const MbCartPoint& a, const MbCartPoint& b) const { return a.IsSame(b, c_near); }
    const Edge& edgeOf(const Corner& corner) const { return m_edges[corner.edge]; }
    bool isRising(const Edge& edge) const { return m_height >= edge.elevation; }
    double speedOf(const Edge& edge) const { return isRising(edge) ? edge.speed : 0; }
    MbCartPoint at(const Corner& corner) const { return corner.point + corner.velocity * (m_height - corner.height); }

    Event findEvent(const Ring& ring);
    void findHit(Corner& corner, int piece) const;
    void process(const Ring& ring, const Event& event);
    void meet(int corner);
    int insert(int after, const MbCartPoint& point);
    void pinch(int a, int b);

    void tidy(int corner);
    int collapseSpike(int corner);
    double findFlattest(int corner) const;
    int mergeStraight(int corner);
    void redirect(int corner, int ring);
    void drawRidge(int a, int b);

    std::uint32_t markPlace(const Corner& corner);
    std::uint32_t findPlace(std::uint32_t point) const;
    void join(std::uint32_t a, std::uint32_t b);
    void drawUntilHere(Corner& corner);
    void draw(std::uint32_t begin, std::uint32_t end, std::uint32_t left, std::uint32_t right);

    std::vector<Edge> m_edges;
    std::vector<Corner> m_corners;
    std::vector<Ring> m_rings;
    double m_height = c_never;
    int m_event = 1;
    bool m_isPinched = false; // in this event
    int m_ringsCount = 0;

    Skeleton m_skeleton;
    std::vector<std::uint32_t> m_same;   // for each point, one that is the same place, or itself
    std::vector<std::uint32_t> m_places; // points of this event
};

CSkeleton::CSkeleton(const std::vector<Slope>& slopes)
{
    const int count = int(slopes.size());
    for (int i = 0; i < count; ++i) {
        const Slope& slope = slopes[i];
        const MbCartPoint begin = slope.curve->GetStartPoint();
        const MbDirection along(begin, slope.curve->GetEndPoint());
        const double speed = slope.isGable() ? 0 : 1 / std::tan(getSlopeAngle(slope));
        if (!slope.isGable() && !(speed > 1e-6 && speed < 1e6))
            AEC_THROW(MathException, L"Edge " + std::to_wstring(i) + L" of its outline doesn't rise.");
        const double elevation = slope.isGable() ? -c_never : slope.oElevationRelativeToLevel.value_or(0);
        m_edges.push_back({along, along.Perpendicular(), speed, elevation});
        m_corners.push_back({.previous = (i + count - 1) % count,
                             .next = (i + 1) % count,
                             .edge = std::uint32_t(i),
                             .point = begin,
                             .height = 0,
                             .velocity = {}});
        if (!slope.isGable())
            m_height = std::min(m_height, elevation);
    }
}

Skeleton CSkeleton::calculate()
{
    tidy(0);
    const int limit = 100 + 20 * int(m_edges.size());
    while (!m_rings.empty()) {
        const Ring ring = m_rings.back();
        m_rings.pop_back();
        m_height = ring.height;
        const Event event = findEvent(ring);
        if (event.height == c_never || ++m_event > limit)
            AEC_THROW(MathException, L"Its faces don't meet.");
        process(ring, event);
    }
    for (SkeletonArc& arc : m_skeleton.arcs) {
        arc.begin = findPlace(arc.begin);
        arc.end = findPlace(arc.end);
    }
    std::erase_if(m_skeleton.arcs, [](const SkeletonArc& arc) { return arc.begin == arc.end; });
    return std::move(m_skeleton);
}

// What happens next to a ring. What a corner runs into stays true until one of the two changes its way.
Event CSkeleton::findEvent(const Ring& ring)
{
    Event event;
    std::vector<int> changed;
    const auto isChanged = [&](int piece) {
        return m_corners[piece].changed == ring.event || m_corners[m_corners[piece].next].changed == ring.event;
    };
    int i = ring.corner;
    do {
        const Corner &corner = m_corners[i], &next = m_corners[corner.next];
        const Edge& edge = edgeOf(corner);
        if (isChanged(i))
            changed.push_back(i);
        if (!isRising(edge) && edge.elevation < event.height)
            event = {edge.elevation, -1, false};
        const double shrinking = edge.along * (corner.velocity - next.velocity);
        if (shrinking > 0) {
            const double length = std::max(edge.along * (at(next) - at(corner)), 0.);
            if (const double height = m_height + length / shrinking; height < event.height)
                event = {height, i, false};
        }
        i = corner.next;
    } while (i != ring.corner);

    do {
        Corner& corner = m_corners[i];
        if (corner.isReflex) {
            const bool isHitGone = corner.hitCorner >= 0 &&
                                   (m_corners[corner.hitCorner].ring != corner.ring || isChanged(corner.hitCorner));
            if (corner.changed == ring.event || isHitGone) {
                corner.hitHeight = c_never;
                corner.hitCorner = -1;
                for (int piece = corner.next; piece != i; piece = m_corners[piece].next)
                    findHit(corner, piece);
            } else {
                for (const int piece : changed)
                    findHit(corner, piece);
            }
            if (corner.hitHeight < event.height)
                event = {corner.hitHeight, i, true};
        }
        i = corner.next;
    } while (i != ring.corner);
    return event;
}

// Whether a corner runs into a piece of the front sooner than into the one that it is known to hit.
void CSkeleton::findHit(Corner& corner, int piece) const
{
    const Corner &from = m_corners[piece], &to = m_corners[from.next];
    if (&from == &corner || &to == &corner)
        return;
    const Edge& edge = edgeOf(from);
    const MbCartPoint point = at(corner), begin = at(from);
    const double distance = edge.inwards * (point - begin);
    const double speed = speedOf(edge) - edge.inwards * corner.velocity;
    if (speed <= 0 || distance < -c_near)
        return;
    const double way = std::max(distance, 0.) / speed;
    if (m_height + way >= corner.hitHeight)
        return;
    const MbCartPoint hit = point + corner.velocity * way;
    if (edge.along * (hit - (begin + from.velocity * way)) < -c_near ||
        edge.along * (at(to) + to.velocity * way - hit) < -c_near)
        return;
    corner.hitHeight = m_height + way;
    corner.hitSpeed = speed;
    corner.hitCorner = piece;
}

void CSkeleton::process(const Ring& ring, const Event& event)
{
    m_height = std::max(m_height, event.height);
    m_places.clear();
    std::vector<int> corners, hitting, gone;
    int i = ring.corner;
    do {
        const Corner& corner = m_corners[i];
        corners.push_back(i);
        const bool isDue = i == event.corner;
        if (corner.isReflex && (corner.hitHeight - m_height) * corner.hitSpeed <= c_near)
            hitting.push_back(i);
        if ((isDue && !event.isHit) || edgeOf(corner).along * (at(m_corners[corner.next]) - at(corner)) <= c_near)
            gone.push_back(i);
        i = corner.next;
    } while (i != ring.corner);

    const std::size_t known = m_corners.size();
    m_isPinched = false;
    for (const int corner : hitting)
        meet(corner);
    if (event.isHit && !m_isPinched) // it just misses by rounding
        pinch(event.corner, insert(m_corners[event.corner].hitCorner, at(m_corners[event.corner])));
    for (const int corner : gone)
        if (m_corners[corner].next != corner)
            pinch(corner, m_corners[corner].next);
    for (std::size_t added = known; added < m_corners.size(); ++added)
        corners.push_back(int(added));
    for (const int corner : corners)
        m_corners[corner].ring = -1;
    for (const int corner : corners)
        if (m_corners[corner].ring == -1)
            tidy(corner);
}

// Cuts the ring wherever it touches the corner.
void CSkeleton::meet(int corner)
{
    const MbCartPoint point = at(m_corners[corner]);
    for (int i = m_corners[corner].next; i != corner; i = m_corners[i].next) {
        int other = i;
        const int next = m_corners[i].next;
        const MbCartPoint begin = at(m_corners[i]);
        if (!isNear(begin, point)) {
            const Edge& edge = edgeOf(m_corners[i]);
            if (next == corner || std::abs(edge.inwards * (point - begin)) > c_near ||
                edge.along * (point - begin) < 0 || edge.along * (at(m_corners[next]) - point) < 0 ||
                isNear(at(m_corners[next]), point))
                continue;
            other = insert(i, point);
        }
        pinch(corner, other);
        meet(corner);
        return meet(other);
    }
}

// A new corner on the piece of the front that begins at `after`.
int CSkeleton::insert(int after, const MbCartPoint& point)
{
    const int added = int(m_corners.size()), next = m_corners[after].next;
    m_corners.push_back({.previous = after,
                         .next = next,
                         .edge = m_corners[after].edge,
                         .point = point,
                         .height = m_height,
                         .velocity = {}});
    m_corners[after].next = added;
    m_corners[next].previous = added;
    return added;
}

void CSkeleton::pinch(int a, int b)
{
    m_isPinched = true;
    join(markPlace(m_corners[a]), markPlace(m_corners[b]));
    std::swap(m_corners[a].previous, m_corners[b].previous);
    m_corners[m_corners[a].previous].next = a;
    m_corners[m_corners[b].previous].next = b;
}

// Takes ridges off a ring, joins what has come to lie in one line, and sends the corners on their new ways.
void CSkeleton::tidy(int corner)
{
    const int ring = m_ringsCount++;
    int last = corner;
    for (;;) {
        const Corner &current = m_corners[corner], &next = m_corners[current.next];
        if (current.next == corner) {
            drawUntilHere(m_corners[corner]);
            m_corners[corner].ring = ring;
            return;
        }
        if (next.next == corner)
            return drawRidge(corner, current.next);
        const MbDirection &before = edgeOf(m_corners[current.previous]).along, &after = edgeOf(current).along;
        int changed = -1;
        if (before.Colinear(after))
            changed = before * after < 0 ? collapseSpike(corner) : mergeStraight(corner);
        if (changed >= 0) {
            // The corners around it have new neighbours.
            last = corner = m_corners[changed].previous;
            continue;
        }
        corner = current.next;
        if (corner == last)
            break;
    }
    int i = corner;
    do {
        redirect(i, ring);
        i = m_corners[i].next;
    } while (i != corner);
    m_rings.push_back({corner, m_height, m_event});
}

// The two pieces at the corner lie on each other: they have met in a ridge. Answers a corner that is left.
int CSkeleton::collapseSpike(int corner)
{
    const int previous = m_corners[corner].previous, next = m_corners[corner].next;
    const MbCartPoint tip = at(m_corners[corner]), from = at(m_corners[previous]), to = at(m_corners[next]);
    const double before = tip.DistanceToPoint(from), after = tip.DistanceToPoint(to);
    int end = previous, rest = next;
    if (before < after - c_near)
        rest = insert(corner, from);
    else if (after < before - c_near)
        end = insert(previous, to);
    pinch(end, rest);
    drawRidge(end, corner);
    return rest;
}

// How fast the flattest plane leads inwards over the pieces that lie in one line with those at the corner.
double CSkeleton::findFlattest(int corner) const
{
    const auto isStraight = [&](int i) {
        const MbDirection &before = edgeOf(m_corners[m_corners[i].previous]).along, &after = edgeOf(m_corners[i]).along;
        return before.Colinear(after) && before * after > 0;
    };
    double flattest = speedOf(edgeOf(m_corners[corner]));
    for (int i = m_corners[corner].next; i != corner && isStraight(i); i = m_corners[i].next)
        flattest = std::max(flattest, speedOf(edgeOf(m_corners[i])));
    for (int i = m_corners[corner].previous; i != corner && isStraight(m_corners[i].next); i = m_corners[i].previous)
        flattest = std::max(flattest, speedOf(edgeOf(m_corners[i])));
    return flattest;
}

// Of two pieces in one line the one with the flatter plane goes on over both; the other plane ends there. The flattest
// of a longer line comes first, or a plane that ends would reach over its neighbour. Answers a corner that is left, or
// -1 when both stay.
int CSkeleton::mergeStraight(int corner)
{
    Corner &current = m_corners[corner], &previous = m_corners[current.previous], &next = m_corners[current.next];
    const double before = speedOf(edgeOf(previous)), after = speedOf(edgeOf(current));
    if (aecmath::isEqual(before, after) || !aecmath::isEqual(std::max(before, after), findFlattest(corner)))
        return -1;
    const bool isFirstFlatter = before > after;
    const Corner &begin = isFirstFlatter ? current : previous, &end = isFirstFlatter ? next : current;
    const std::uint32_t flatter = isFirstFlatter ? previous.edge : current.edge,
                        steeper = isFirstFlatter ? current.edge : previous.edge;
    if (isRising(m_edges[flatter]) && isRising(m_edges[steeper]))
        draw(markPlace(begin), markPlace(end), flatter, steeper);
    drawUntilHere(current);
    current.ring = c_gone;
    previous.edge = flatter;
    previous.next = current.next;
    next.previous = current.previous;
    return current.next;
}

// Sends a corner on between the edges that it now stands between.
void CSkeleton::redirect(int index, int ring)
{
    Corner& corner = m_corners[index];
    corner.ring = ring;
    const std::uint32_t before = m_corners[corner.previous].edge, after = corner.edge;
    const Edge &first = m_edges[before], &second = m_edges[after];
    if (corner.changed != 0 && corner.before == before && corner.after == after &&
        corner.isBeforeRising == isRising(first) && corner.isAfterRising == isRising(second))
        return;

    drawUntilHere(corner);
    corner.begin = markPlace(corner);
    corner.point = m_skeleton.points[corner.begin];
    corner.height = m_height;
    corner.before = before;
    corner.after = after;
    corner.isBeforeRising = isRising(first);
    corner.isAfterRising = isRising(second);
    corner.isDrawing = corner.isBeforeRising && corner.isAfterRising;
    corner.changed = m_event;

    const bool isStraight = first.along.Colinear(second.along);
    const double turn = first.along | second.along, speed = speedOf(first), nextSpeed = speedOf(second);
    corner.velocity = isStraight ? first.inwards * speed : (second.along * speed - first.along * nextSpeed) / turn;
    corner.isReflex = turn < 0 && !isStraight;
    corner.hitHeight = c_never;
    corner.hitCorner = -1;
}

// Ends a ring of two corners.
void CSkeleton::drawRidge(int a, int b)
{
    Corner &first = m_corners[a], &second = m_corners[b];
    drawUntilHere(first);
    drawUntilHere(second);
    if (isRising(edgeOf(first)) && isRising(edgeOf(second)))
        draw(markPlace(first), markPlace(second), second.edge, first.edge);
    first.ring = second.ring = c_gone;
}

// The point of the skeleton where a corner stands now.
std::uint32_t CSkeleton::markPlace(const Corner& corner)
{
    const MbCartPoint point = at(corner);
    const auto found = std::find_if(m_places.begin(), m_places.end(),
                                    [&](std::uint32_t place) { return isNear(m_skeleton.points[place], point); });
    if (found != m_places.end())
        return *found;
    const auto added = std::uint32_t(m_skeleton.points.size());
    m_skeleton.points.push_back(point);
    m_same.push_back(added);
    m_places.push_back(added);
    return added;
}

void CSkeleton::join(std::uint32_t a, std::uint32_t b)
{
    m_same[findPlace(a)] = findPlace(b);
}

std::uint32_t CSkeleton::findPlace(std::uint32_t point) const
{
    while (m_same[point] != point)
        point = m_same[point];
    return point;
}

void CSkeleton::drawUntilHere(Corner& corner)
{
    if (corner.isDrawing)
        draw(corner.begin, markPlace(corner), corner.before, corner.after);
    corner.isDrawing = false;
}

// A line without length makes its ends one place.
void CSkeleton::draw(std::uint32_t begin, std::uint32_t end, std::uint32_t left, std::uint32_t right)
{
    if (isNear(m_skeleton.points[begin], m_skeleton.points[end]))
        join(begin, end);
    else
        m_skeleton.arcs.push_back({begin, end, left, right});
}

} // namespace

Skeleton calculateSkeleton(const std::vector<Slope>& slopes)
{
    return CSkeleton(slopes).calculate();
}

} // namespace aec::drawing
