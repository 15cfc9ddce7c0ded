/*
 * Builds the sloped faces of a roof from the skeleton of its outline and checks that together they
 * cover it. CFaceBuilder first lets lines that stop short of the outline meet or run on to it,
 * then notes for each point and face which line goes on from there, and sorts the ends of lines
 * along the outline. After that findBoundary walks round one face, along lines and stretches of
 * outline in turn, and buildRoofFaces lays that boundary on the plane of its edge. A skeleton that
 * allows no such walk ends in a MathException.
 */
#include "model/roofs/RoofMath.h"

#include "aecmath/Contours.h"
#include "base/Exceptions.h"
#include "kernel/Contour.h"

#include <limits>
#include <numeric>

namespace aec::drawing {

namespace {

constexpr double c_near = Math::bodyPrecision;

// The boundary of each face runs along lines of the skeleton and, from where one of them ends, along the outline to
// where the next one begins. Such ends lie on the outline, or inside it when the eaves have overhangs: then the line is
// prolonged, since two planes go on meeting in it.
class CFaceBuilder
{
public:
    CFaceBuilder(Skeleton skeleton, const std::vector<Slope>& slopes, const MbContour& outline);

    // The plan of a face, counter-clockwise.
    std::vector<MbCartPoint> findBoundary(std::uint32_t slope) const;

private:
    using Way = std::pair<std::uint32_t, std::uint32_t>; // a point, and the face to the left of a line that leaves it

    struct End
    {
        double place; // along the outline, 1 for each edge
        std::uint32_t point;

        bool operator<(const End& other) const { return place < other.place; }
    };

    // The end of a line that is to be prolonged, and the faces beside it.
    struct OpenEnd
    {
        std::uint32_t point, left, right;
        MbDirection ahead;
    };

    std::vector<OpenEnd> findOpenEnds() const;
    bool joinOpenEnds(const std::vector<Slope>& slopes);
    void addWay(std::uint32_t from, std::uint32_t to, std::uint32_t left);
    End findEnd(std::uint32_t point);
    std::optional<double> findPlace(const MbCartPoint& point) const;
    double getWayToOutline(const MbCartPoint& from, const MbDirection& ahead) const; // infinite where there is none
    double prolong(std::uint32_t point);
    const End& followOutline(std::uint32_t from, std::vector<MbCartPoint>& boundary) const;

    Skeleton m_skeleton;
    std::vector<MbCartPoint> m_outline;
    std::map<Way, std::uint32_t> m_ways;
    std::vector<End> m_ends; // of lines, in the order of the outline
    // Index into m_ends for each point of the skeleton, or m_ends.size() for a point that isn't
    // among them.
    std::vector<std::uint32_t> m_endOfPoint;
};

CFaceBuilder::CFaceBuilder(Skeleton skeleton, const std::vector<Slope>& slopes, const MbContour& outline)
    : m_skeleton(std::move(skeleton))
{
    for (const SPtr<MbCurve>& segment : outline.GetSegments())
        m_outline.push_back(segment->GetStartPoint());
    // Each round turns two open ends into one meeting point and adds at most one new open end, so
    // the loop comes to an end. It has to run before the ways are noted, since it moves points and
    // adds lines.
    while (joinOpenEnds(slopes)) {
    }

    // A line's end at which some face doesn't go on.
    std::map<Way, int> open;
    for (const auto& [begin, end, left, right] : m_skeleton.arcs) {
        addWay(begin, end, left);
        addWay(end, begin, right);
        // Leaving a point with a face on the left counts 1, arriving counts -1, and the two cancel
        // out where the face goes on along another line. A hip that ends alone at a corner leaves
        // -1 for one face and 1 for the other: there both boundaries pass over to the outline.
        ++open[{begin, left}];
        --open[{end, left}];
        --open[{begin, right}];
        ++open[{end, right}];
    }
    // The map is ordered by point first, so the entries of one point follow each other, and
    // comparing with the last end is enough to add it once.
    for (const auto& [way, count] : open)
        if (count != 0 && (m_ends.empty() || m_ends.back().point != way.first))
            m_ends.push_back(findEnd(way.first));
    std::sort(m_ends.begin(), m_ends.end());
    m_endOfPoint.resize(m_skeleton.points.size(), std::uint32_t(m_ends.size()));
    for (std::size_t i = 0; i < m_ends.size(); ++i)
        m_endOfPoint[m_ends[i].point] = std::uint32_t(i);
}

std::vector<CFaceBuilder::OpenEnd> CFaceBuilder::findOpenEnds() const
{
    std::vector<int> lines(m_skeleton.points.size());
    for (const SkeletonArc& arc : m_skeleton.arcs)
        for (const std::uint32_t point : {arc.begin, arc.end})
            ++lines[point];
    std::vector<OpenEnd> ends;
    for (const auto& [begin, end, left, right] : m_skeleton.arcs) {
        const MbDirection along(m_skeleton.points[begin], m_skeleton.points[end]);
        // Seen from its beginning the line runs the other way, so the faces change sides there.
        for (const OpenEnd& open : {OpenEnd{begin, right, left, -along}, OpenEnd{end, left, right, along}})
            if (lines[open.point] == 1 && !findPlace(m_skeleton.points[open.point]))
                ends.push_back(open);
    }
    return ends;
}

// Where two of them meet before they reach the outline, the face between them ends there, and its neighbours go on
// meeting in one line. On the outline nothing is left for that line. The highest meeting comes first, since it may take
// the others their lines. False when there are none.
bool CFaceBuilder::joinOpenEnds(const std::vector<Slope>& slopes)
{
    // A vector in plan that points uphill, as long as the height gained for each unit of way. Its
    // product with an offset from the eave is the rise there.
    const auto getRise = [](const Slope& slope) {
        return MbDirection(slope.curve->GetStartPoint(), slope.curve->GetEndPoint()).Perpendicular() *
               std::tan(getSlopeAngle(slope));
    };
    const auto canReach = [&](const OpenEnd& end, double way) {
        return way > c_near && way <= getWayToOutline(m_skeleton.points[end.point], end.ahead) + Math::LengthEps;
    };
    const std::vector<OpenEnd> ends = findOpenEnds();
    const OpenEnd *first = nullptr, *second = nullptr;
    MbCartPoint point;
    double highest = -std::numeric_limits<double>::infinity();
    for (const OpenEnd& a : ends)
        for (const OpenEnd& b : ends) {
            const Slope &left = slopes[a.left], &right = slopes[b.right];
            const double turn = a.ahead | b.ahead;
            // Each pair comes up in both orders; the one that counts has the shared face to the
            // right of `a` and to the left of `b`. An end paired with itself has no turn and drops
            // out.
            if (a.right != b.left || a.left == b.right || left.isGable() || right.isGable() ||
                std::abs(turn) <= Math::AngleEps)
                continue;
            const MbVector between = m_skeleton.points[b.point] - m_skeleton.points[a.point];
            // Solves for the crossing by cross products. With `a` at (0, 0) heading (1, 0) and `b`
            // at (3, -4) heading (0, 1), the turn is 1, way is 3 and otherWay is 4: they meet at
            // (3, 0).
            const double way = (between | b.ahead) / turn, otherWay = (between | a.ahead) / turn;
            if (!canReach(a, way) || !canReach(b, otherWay))
                continue;
            const MbCartPoint meeting = m_skeleton.points[a.point] + a.ahead * way;
            const double height =
                left.oElevationRelativeToLevel.value_or(0) + getRise(left) * (meeting - left.curve->GetStartPoint());
            if (height > highest) {
                first = &a;
                second = &b;
                point = meeting;
                highest = height;
            }
        }
    if (!first)
        return false;

    m_skeleton.points[first->point] = m_skeleton.points[second->point] = point;
    // The second point is given up. Its lines now end at the first, so that findOpenEnds counts at
    // least two lines there and no longer takes it for open.
    for (SkeletonArc& arc : m_skeleton.arcs) {
        arc.begin = arc.begin == second->point ? first->point : arc.begin;
        arc.end = arc.end == second->point ? first->point : arc.end;
    }
    if (!findPlace(point)) {
        // Two planes are equally high along a line square to the difference of their rises. With
        // rises (0, 1) and (1, 0) the difference is (-1, 1) and the line runs along (-1, -1), the
        // diagonal. Of its two directions the one that keeps on with the old lines is taken.
        const MbVector difference = getRise(slopes[first->left]) - getRise(slopes[second->right]);
        const MbDirection along(MbCartPoint(), MbCartPoint(-difference.y, difference.x)),
            ahead = along * first->ahead + along * second->ahead > 0 ? along : -along;
        // Uses the index of the point that is added right after it, so the order of the two
        // matters. That point stays short of the outline, at most half the way, so that the new
        // line counts as open in the next round and may meet others before it is prolonged.
        m_skeleton.arcs.push_back({first->point, std::uint32_t(m_skeleton.points.size()), first->left, second->right});
        m_skeleton.points.push_back(point + ahead * std::min(1., getWayToOutline(point, ahead) / 2));
    }
    return true;
}

// A face may leave a point by one line only, because findBoundary looks up its next step by point
// and face.
void CFaceBuilder::addWay(std::uint32_t from, std::uint32_t to, std::uint32_t left)
{
    if (!m_ways.emplace(Way(from, left), to).second)
        AEC_THROW(MathException, L"The face over edge " + std::to_wstring(left) + L" of its outline touches itself.");
}

CFaceBuilder::End CFaceBuilder::findEnd(std::uint32_t point)
{
    const auto place = findPlace(m_skeleton.points[point]);
    return {place ? *place : prolong(point), point};
}

// None for a point off the outline.
std::optional<double> CFaceBuilder::findPlace(const MbCartPoint& point) const
{
    // A corner gives a whole number, a point between corners the number of the edge plus the part
    // of its length: 4 along an edge of 10 that starts at corner 2 is 2.4.
    for (std::size_t i = 0; i < m_outline.size(); ++i) {
        const MbCartPoint &begin = m_outline[i], &end = m_outline[(i + 1) % m_outline.size()];
        if (begin.IsSame(point, c_near))
            return double(i);
        const MbVector edge = end - begin, way = point - begin;
        if (const double area = edge | way; area * area > c_near * c_near * (edge * edge))
            continue;
        const double length = edge.Length(), along = edge * way / length;
        if (along > 0 && along < length - c_near)
            return double(i) + along / length;
    }
    return std::nullopt;
}

double CFaceBuilder::getWayToOutline(const MbCartPoint& from, const MbDirection& ahead) const
{
    double nearest = std::numeric_limits<double>::infinity();
    for (std::size_t i = 0; i < m_outline.size(); ++i) {
        const MbCartPoint &begin = m_outline[i], &end = m_outline[(i + 1) % m_outline.size()];
        const MbDirection along(begin, end);
        const double turn = ahead | along;
        if (std::abs(turn) <= Math::paramEpsilon)
            continue;
        const double way = ((begin - from) | along) / turn;
        const MbCartPoint hit = from + ahead * way;
        // The allowance at both ends lets a line that runs through a corner hit one of its two
        // edges in spite of rounding.
        if (way > 0 && way < nearest && along * (hit - begin) >= -c_near && along * (end - hit) >= -c_near)
            nearest = way;
    }
    return nearest;
}

// Carries the end of a line on to the outline.
double CFaceBuilder::prolong(std::uint32_t point)
{
    const auto isHere = [&](const SkeletonArc& arc) { return arc.begin == point || arc.end == point; };
    const auto arc = std::find_if(m_skeleton.arcs.begin(), m_skeleton.arcs.end(), isHere);
    if (std::find_if(arc + 1, m_skeleton.arcs.end(), isHere) != m_skeleton.arcs.end())
        AEC_THROW(MathException, L"Its faces don't reach the eaves.");
    MbCartPoint& from = m_skeleton.points[point];
    const MbDirection ahead(m_skeleton.points[arc->begin == point ? arc->end : arc->begin], from);
    const double nearest = getWayToOutline(from, ahead);
    const MbCartPoint end = from + ahead * nearest;
    const auto place = std::isfinite(nearest) ? findPlace(end) : std::nullopt;
    if (!place)
        AEC_THROW(MathException, L"Its faces don't reach the eaves.");
    // Moves the point itself, so the faces that share it follow. At a corner, which findPlace
    // marks with a whole number, the exact coordinates of the outline are taken.
    from = *place == std::floor(*place) ? m_outline[std::size_t(*place)] : end;
    return *place;
}

// Adds the corners of the outline up to the next end of a line.
const CFaceBuilder::End& CFaceBuilder::followOutline(std::uint32_t from, std::vector<MbCartPoint>& boundary) const
{
    const std::size_t index = m_endOfPoint[from];
    if (index == m_ends.size())
        AEC_THROW(MathException, L"Its faces don't close.");
    const End &begin = m_ends[index], &end = m_ends[(index + 1) % m_ends.size()];
    // Past the last corner the count goes on instead of starting again. From 3.5 to an end at 1.25
    // on an outline of 4 corners, stop is 5.25, and the corners 4 and 5 are added, which are 0 and
    // 1. With a single end the way leads once all round.
    const double count = double(m_outline.size()), stop = end.place > begin.place ? end.place : end.place + count;
    for (double corner = std::floor(begin.place) + 1; corner < stop; ++corner)
        boundary.push_back(m_outline[std::size_t(std::fmod(corner, count))]);
    return end;
}

std::vector<MbCartPoint> CFaceBuilder::findBoundary(std::uint32_t slope) const
{
    std::vector<MbCartPoint> boundary;
    std::size_t lines = 0, followed = 0;
    std::uint32_t first = 0;
    for (const auto& [begin, end, left, right] : m_skeleton.arcs)
        if (left == slope || right == slope) {
            // Starts where a line leaves with this face on its left, the direction in which m_ways
            // is read. At least one line has to lie beside the face, which buildRoofFaces checks
            // beforehand.
            first = left == slope ? begin : end;
            ++lines;
        }
    std::uint32_t point = first;
    do {
        auto way = m_ways.find({point, slope});
        if (way == m_ways.end()) {
            point = followOutline(point, boundary).point;
            way = m_ways.find({point, slope});
            boundary.push_back(m_skeleton.points[point]);
            if (point == first)
                break;
        }
        // More steps than there are lines would mean going in circles without coming back to the
        // first point.
        if (way == m_ways.end() || ++followed > lines)
            AEC_THROW(MathException, L"Its faces don't close.");
        point = way->second;
        boundary.push_back(m_skeleton.points[point]);
    } while (point != first);
    if (followed < lines)
        AEC_THROW(MathException, L"The face over edge " + std::to_wstring(slope) + L" of its outline falls apart.");
    return boundary;
}

} // namespace

MbPlane makeSlopePlane(const Slope& slope)
{
    const MbCartPoint begin = slope.curve->GetStartPoint();
    const MbDirection along(begin, slope.curve->GetEndPoint());
    // Cosine inwards and sine upwards make a vector of length 1: at 30° it leads 0.866 inwards and
    // 0.5 up.
    const MbVector inwards = along.Perpendicular() * std::cos(getSlopeAngle(slope));
    const MbCartPoint3D origin(begin.x, begin.y, slope.oElevationRelativeToLevel.value_or(0));
    const MbVector3D rising(inwards.x, inwards.y, std::sin(getSlopeAngle(slope)));
    return MbPlane(MbPlacement3D(MbVector3D(along.x, along.y, 0), rising, origin));
}

std::vector<SPtr<MbCurveBoundedSurface>> buildRoofFaces(const std::vector<Slope>& slopes, Skeleton skeleton,
                                                        const MbContour& outline)
{
    for (const Slope& slope : slopes)
        if (!slope.isGable() && std::none_of(skeleton.arcs.begin(), skeleton.arcs.end(), [&](const SkeletonArc& arc) {
                return arc.left == slope.index || arc.right == slope.index;
            }))
            AEC_THROW(MathException,
                      L"No face is left over edge " + std::to_wstring(slope.index) + L" of its outline.");

    const CFaceBuilder builder(std::move(skeleton), slopes, outline);
    std::vector<SPtr<MbCurveBoundedSurface>> faces;
    double covered = 0;
    for (const Slope& slope : slopes) {
        if (slope.isGable())
            continue;
        const std::vector<MbCartPoint> boundary = builder.findBoundary(std::uint32_t(slope.index));
        const SPtr<MbContour> plan = aecmath::createClosedContourByPoints(boundary);
        const double area = plan->GetArea();
        if (!(area > 0) || plan->IsSelfIntersect())
            AEC_THROW(MathException,
                      L"The face over edge " + std::to_wstring(slope.index) + L" of its outline crosses itself.");
        covered += area;

        const MbPlane plane = makeSlopePlane(slope);
        const MbCartPoint origin = slope.curve->GetStartPoint();
        const MbDirection along(origin, slope.curve->GetEndPoint());
        // The way up the slope is longer than its plan: at 60° the cosine is 0.5, and a point 1000
        // inwards lies 2000 up the plane. Points in the overhang of the eave lie outside the edge
        // and get a negative Y.
        const double stretch = 1 / std::cos(getSlopeAngle(slope));
        std::vector<MbCartPoint> onPlane;
        for (const MbCartPoint& point : boundary)
            onPlane.emplace_back(along * (point - origin), (along | (point - origin)) * stretch);
        faces.push_back(aecmath::createBoundedPlane(aecmath::createClosedContourByPoints(onPlane), plane));
    }
    // The plan areas add up to more than the outline where faces overlap and to less where a gap
    // is left. The allowance is a millionth, 100 for an area of 1e8.
    if (std::abs(covered - outline.GetArea()) > 1e-6 * outline.GetArea())
        AEC_THROW(MathException, L"Its faces don't cover its outline.");
    return faces;
}

} // namespace aec::drawing
