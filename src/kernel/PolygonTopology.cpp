/*
 * Repairs and rearranges shells: welds points, closes seams, turns loops and faces the right way,
 * merges coplanar faces and takes bodies apart. Neighbours are found through an EdgeTable, whose
 * corner and face numbers fit only the lists it was built from, so a shell with changed lists
 * needs a new table. Operations that change the number of corners build a second shell, move the
 * points over and then replace the first. orientFaces gives closed parts the direction by which
 * splitParts tells voids from bodies.
 */
#include "kernel/PolygonTopology.h"

#include "kernel/EdgeTable.h"
#include "kernel/PlaneRegion.h"
#include "kernel/PointTable.h"

#include <numbers>

namespace {

using Index = MbPolygonShell::Index;
constexpr Index None = EdgeTable::None;

// Copies the shell face by face. `change` may rewrite the corners of a loop; a loop of fewer than three corners is
// dropped, an outline with its whole face.
template <class Change>
void rebuildLoops(MbPolygonShell& shell, Change change)
{
    // The old shell stays whole until the end, because `change` is handed spans of its corners.
    // Loops that no face names are left behind here.
    MbPolygonShell result;
    result.corners.reserve(shell.corners.size());
    result.loopEnds.reserve(shell.loopEnds.size());
    result.faces.reserve(shell.faces.size());
    std::vector<Index> loop;
    for (const MbPolygonShell::Face& face : shell.faces)
        for (Index i = 0; i < face.loopsCount; ++i) {
            const auto corners = shell.GetLoop(face.firstLoop + i);
            loop.clear();
            change(corners, loop);
            // An outline that is dropped must end the face at once, or its holes would be added to
            // the face before it.
            if (loop.size() > 2)
                i == 0 ? void(result.AddFace(loop).tag = face.tag) : result.AddHole(loop);
            else if (i == 0)
                break;
        }
    result.points = std::move(shell.points);
    shell = std::move(result);
}

void removeThinFaces(MbPolygonShell& shell, double tolerance)
{
    // For a triangle, the doubled area over the longest edge is its height. With an edge of 10 and
    // an area of 0.004 that is 0.0008, so the face goes at a tolerance of 0.001. `longest` holds a
    // square, hence the root.
    const auto isThin = [&](const MbPolygonShell::Face& face) {
        double longest = 0;
        const auto outline = shell.GetOutline(face);
        Index from = outline.back();
        for (const Index to : outline) {
            longest = std::max(longest, shell.points[from].DistanceToPoint2(shell.points[to]));
            from = to;
        }
        return 2 * shell.GetAreaVector(face).Length() <= tolerance * std::sqrt(longest);
    };
    // Only the face entries go. Their corners and loop ends stay in the lists, so firstLoop of the
    // other faces remains right.
    std::erase_if(shell.faces, isThin);
}

// The part each face belongs to, numbered by their first faces.
std::vector<Index> findParts(const MbPolygonShell& shell, const EdgeTable& edges, Index& count)
{
    // A flood fill from each face that has no part yet. A face gets its number when it is put on
    // the stack, not when it is taken off, so it is never stacked twice.
    std::vector<Index> parts(shell.faces.size(), None), waiting;
    count = 0;
    for (Index first = 0; first < shell.faces.size(); ++first) {
        if (parts[first] != None)
            continue;
        parts[first] = count;
        waiting.push_back(first);
        while (!waiting.empty()) {
            const Index face = waiting.back();
            waiting.pop_back();
            edges.forEachCorner(face, [&](Index corner) {
                const Index neighbour = edges.findNeighbour(corner);
                if (neighbour != None && parts[edges.faceOf(neighbour)] == None) {
                    parts[edges.faceOf(neighbour)] = count;
                    waiting.push_back(edges.faceOf(neighbour));
                }
            });
        }
        ++count;
    }
    return parts;
}

void invertFace(MbPolygonShell& shell, const MbPolygonShell::Face& face)
{
    for (Index loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop) {
        const Index begin = loop == 0 ? 0 : shell.loopEnds[loop - 1];
        std::reverse(shell.corners.begin() + begin, shell.corners.begin() + shell.loopEnds[loop]);
    }
}

// A void may touch the outside.
bool contains(const MbCube& outer, const MbCube& inner)
{
    return outer.Contains(inner.pmin, Math::bodyPrecision) && outer.Contains(inner.pmax, Math::bodyPrecision);
}

// How much of the view a face takes up; see getSolidAngle.
double getView(const MbPolygonShell& shell, const MbPolygonShell::Face& face, const MbCartPoint3D& eye)
{
    double view = 0;
    // Holes run against the outline, so their angles have the other sign and are taken off. The
    // normal of the face serves them too, as it only tells whether the eye lies in the plane.
    const MbVector3D normal = shell.GetAreaVector(face);
    for (Index loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop)
        view += getSolidAngle(shell.points, shell.GetLoop(loop), normal, eye);
    return view;
}

// A spot on the first edge.
MbCartPoint3D getSpot(const MbPolygonShell& shell, const MbPolygonShell::Face& face)
{
    const auto outline = shell.GetOutline(face);
    return (shell.points[outline[0]] + shell.points[outline[1]]) * 0.5;
}

} // namespace

// Each triangle of the fan from the first corner adds its signed solid angle, found from the
// tangent of half of it. For a = (1, 0, 0), b = (0, 1, 0), c = (0, 0, 1) both arguments of atan2
// are 1, which gives 2 * pi / 4, an eighth of the full 4 pi. atan2 also keeps the quadrant right
// when the denominator is negative, for angles above pi.
double getSolidAngle(std::span<const MbCartPoint3D> points, std::span<const Index> loop, const MbVector3D& normal,
                     const MbCartPoint3D& eye)
{
    const MbVector3D a = points[loop[0]] - eye;
    // The length of the normal on the right makes this a test of distance. In the plane the triple
    // product is 0 up to rounding, and atan2 could give 0 or pi either way. A zero normal ends
    // here too.
    if (std::abs(a * normal) <= Math::bodyPrecision * normal.Length())
        return 0; // triangles that reach past a loop wouldn't cancel out
    double sum = 0;
    for (size_t i = 2; i < loop.size(); ++i) {
        const MbVector3D b = points[loop[i - 1]] - eye, c = points[loop[i]] - eye;
        const double la = a.Length(), lb = b.Length(), lc = c.Length();
        sum += 2 * std::atan2(a * (b | c), la * lb * lc + a * b * lc + b * c * la + c * a * lb);
    }
    return sum;
}

// Corner numbers are copied as they stand. The two shells must be different ones, since the spans
// view the corner list of `from`, which could move if it grew.
void copyFace(const MbPolygonShell& from, const MbPolygonShell::Face& face, MbPolygonShell& to)
{
    to.AddFace(from.GetOutline(face)).tag = face.tag;
    for (Index loop = face.firstLoop + 1; loop < face.firstLoop + face.loopsCount; ++loop)
        to.AddHole(from.GetLoop(loop));
}

void weldPoints(MbPolygonShell& shell, double tolerance)
{
    PointTable table(tolerance, shell.points.size());
    std::vector<Index> numbers;
    numbers.reserve(shell.points.size());
    for (const MbCartPoint3D& point : shell.points)
        numbers.push_back(table.Add(point));
    shell.points = table.GetPoints();
    // Corners in a row that fall on one point become one, also across the end of the loop. Corners
    // welded to 2, 2, 3, 2 give 2, 3, 2, then 2, 3 after the end is trimmed, and rebuildLoops
    // drops a loop of two.
    rebuildLoops(shell, [&](std::span<const Index> corners, std::vector<Index>& loop) {
        for (const Index corner : corners)
            if (loop.empty() || loop.back() != numbers[corner])
                loop.push_back(numbers[corner]);
        while (loop.size() > 1 && loop.back() == loop.front())
            loop.pop_back();
    });
}

namespace {

// A point on an edge, which is named by its first corner.
struct Split
{
    Index corner;
    double place; // between the ends
    Index point;
};

std::vector<Index> findOpenCorners(const MbPolygonShell& shell, const EdgeTable& edges)
{
    std::vector<Index> open;
    for (Index corner = 0; corner < shell.corners.size(); ++corner)
        if (edges.isOpen(corner))
            open.push_back(corner);
    return open;
}

// The corners that may split an open edge are ends of other open edges.
std::vector<Split> findSplits(const MbPolygonShell& shell, const EdgeTable& edges, const std::vector<Index>& open,
                              double tolerance)
{
    struct End
    {
        double x;
        Index point;
    };
    std::vector<End> ends;
    for (const Index corner : open)
        for (const Index point : {edges.fromOf(corner), edges.toOf(corner)})
            ends.push_back({shell.points[point].x, point});
    // The order by x lets each edge look only at points within its own range of x, widened by the
    // tolerance. Ties go by point number, so copies of a point stand together and unique can drop
    // them.
    std::sort(ends.begin(), ends.end(), [](auto& a, auto& b) { return a.x != b.x ? a.x < b.x : a.point < b.point; });
    ends.erase(std::unique(ends.begin(), ends.end(), [](auto& a, auto& b) { return a.point == b.point; }), ends.end());

    std::vector<Split> splits;
    for (const Index corner : open) {
        const Index from = edges.fromOf(corner), to = edges.toOf(corner);
        const MbCartPoint3D &a = shell.points[from], &b = shell.points[to];
        const MbVector3D along = b - a;
        const double length2 = along.Length2();
        auto it = std::lower_bound(ends.begin(), ends.end(), std::min(a.x, b.x) - tolerance,
                                   [](auto& end, double x) { return end.x < x; });
        for (; it != ends.end() && it->x <= std::max(a.x, b.x) + tolerance; ++it) {
            const MbVector3D way = shell.points[it->point] - a;
            // How far along the edge the point projects. On an edge from (0, 0, 0) to (10, 0, 0)
            // the point (4, 0.0005, 0) gives 40 / 100 = 0.4 and lies 0.0005 off, near enough for a
            // tolerance of 0.001. An edge without length gives NaN, which fails the tests below.
            const double place = way * along / length2;
            if (it->point != from && it->point != to && place > 0 && place < 1 &&
                (way - along * place).Length2() <= tolerance * tolerance)
                splits.push_back({corner, place, it->point});
        }
    }
    // closeSeams searches these by corner and inserts them as they come, so the splits of an edge
    // must run from its start to its end.
    std::sort(splits.begin(), splits.end(),
              [](auto& a, auto& b) { return a.corner != b.corner ? a.corner < b.corner : a.place < b.place; });
    return splits;
}

} // namespace

bool closeSeams(MbPolygonShell& shell, double tolerance)
{
    removeThinFaces(shell, tolerance);
    // Built after the thin faces are gone, since erasing them shifts face numbers and takes
    // neighbours away.
    const EdgeTable edges(shell);
    const std::vector<Index> open = findOpenCorners(shell, edges);
    if (open.empty())
        return true;
    const std::vector<Split> splits = findSplits(shell, edges, open, tolerance);
    // Edges are open but no corner lies on them, so splitting can't help. Thin faces have been
    // removed all the same.
    if (splits.empty())
        return false;

    // The number of a corner is worked out from its address, so the spans must view shell.corners
    // itself and the loop below must take its corners by reference.
    const Index* const firstCorner = shell.corners.data();
    rebuildLoops(shell, [&](std::span<const Index> corners, std::vector<Index>& loop) {
        for (const Index& corner : corners) {
            loop.push_back(corner);
            const auto place = Index(&corner - firstCorner);
            auto split =
                std::lower_bound(splits.begin(), splits.end(), place, [](auto& s, Index c) { return s.corner < c; });
            // A loop 0, 1, 2, 3 whose edge from 1 to 2 is split at point 9 becomes 0, 1, 9, 2, 3.
            for (; split != splits.end() && split->corner == place; ++split)
                loop.push_back(split->point);
        }
    });
    // The inserted corners have shifted the numbering, so `edges` no longer fits.
    return EdgeTable(shell).isClosed();
}

double getOpenLength(const MbPolygonShell& shell)
{
    const EdgeTable edges(shell);
    double length = 0;
    // A corner stands for the edge that starts there. A gap between two faces therefore counts
    // once for each side that is open.
    for (Index corner = 0; corner < shell.corners.size(); ++corner)
        if (edges.isOpen(corner))
            length += shell.points[edges.fromOf(corner)].DistanceToPoint(shell.points[edges.toOf(corner)]);
    return length;
}

void removeStraightCorners(MbPolygonShell& shell, double tolerance)
{
    // A corner may go when all its edges lead to the same two points and these lie opposite each other.
    struct Neighbours
    {
        Index one = None, two = None;
        bool more = false;
    };
    std::vector<Neighbours> neighbours(shell.points.size());
    // Counts distinct points, not edges: an edge shared by several faces is entered repeatedly but
    // fills one place. A third point sets `more`, which keeps the corner.
    const auto connect = [&](Index point, Index other) {
        Neighbours& n = neighbours[point];
        if (n.one == other || n.two == other)
            return;
        if (n.one == None)
            n.one = other;
        else if (n.two == None)
            n.two = other;
        else
            n.more = true;
    };
    for (Index loop = 0; loop < shell.loopEnds.size(); ++loop) {
        Index from = shell.GetLoop(loop).back();
        for (const Index to : shell.GetLoop(loop)) {
            connect(from, to);
            connect(to, from);
            from = to;
        }
    }
    std::vector<bool> isStraight(shell.points.size());
    bool any = false;
    for (Index i = 0; i < shell.points.size(); ++i) {
        const auto& [one, two, more] = neighbours[i];
        // Points that no loop uses have no neighbours and are passed over as well.
        if (more || two == None)
            continue;
        const MbVector3D along = shell.points[two] - shell.points[one], way = shell.points[i] - shell.points[one];
        // `place` is not divided by length2, so it has to lie between 0 and length2; outside that
        // the path turns back at the corner. The cross product below is the distance from the line
        // times the length of `along`, which is why length2 stands on the other side.
        const double length2 = along.Length2(), place = way * along;
        if (place <= 0 || place >= length2 || (way | along).Length2() > tolerance * tolerance * length2)
            continue;
        isStraight[i] = any = true;
    }
    // A corner leaves all its loops at once, so neighbours go on sharing whole edges. Its point
    // stays in the list.
    if (any)
        rebuildLoops(shell, [&](std::span<const Index> corners, std::vector<Index>& loop) {
            for (const Index corner : corners)
                if (!isStraight[corner])
                    loop.push_back(corner);
        });
}

// The greatest loop keeps its direction and so decides which way the face looks. With loop areas
// of (0, 0, 1) and (0, 0, 9) the second becomes the outline, and the first is reversed because the
// product 9 is positive. Of equal loops the first is taken.
void arrangeLoops(MbPolygonShell& shell)
{
    if (std::all_of(shell.faces.begin(), shell.faces.end(), [](auto& face) { return face.loopsCount == 1; }))
        return;
    MbPolygonShell result;
    std::vector<MbVector3D> areas;
    for (const MbPolygonShell::Face& face : shell.faces) {
        areas.clear();
        for (Index i = 0; i < face.loopsCount; ++i)
            areas.push_back(shell.GetAreaVector({face.firstLoop + i, 1, {}}));
        const auto outline = Index(
            std::max_element(areas.begin(), areas.end(), [](auto& a, auto& b) { return a.Length2() < b.Length2(); }) -
            areas.begin());
        result.AddFace(shell.GetLoop(face.firstLoop + outline)).tag = face.tag;
        for (Index i = 0; i < face.loopsCount; ++i) {
            if (i == outline)
                continue;
            const auto corners = shell.GetLoop(face.firstLoop + i);
            std::vector<Index> hole(corners.begin(), corners.end());
            if (areas[i] * areas[outline] > 0)
                std::reverse(hole.begin(), hole.end());
            result.AddHole(hole);
        }
    }
    result.points = std::move(shell.points);
    shell = std::move(result);
}

namespace {

using Faces = std::vector<Index>;

// Turns the fewer faces round where neighbours disagree. Returns the parts that hang together.
std::vector<Faces> agreeWithNeighbours(MbPolygonShell& shell)
{
    enum State : char
    {
        New,
        Kept,
        Turned
    };
    const EdgeTable edges(shell);
    std::vector<State> states(shell.faces.size(), New);
    std::vector<Faces> parts;
    for (Index first = 0; first < shell.faces.size(); ++first) {
        if (states[first] != New)
            continue;
        // Both the queue and the result. It grows while it is walked, so the walk goes by index.
        Faces& part = parts.emplace_back(1, first);
        states[first] = Kept;
        size_t turned = 0;
        for (size_t i = 0; i < part.size(); ++i)
            edges.forEachCorner(part[i], [&](Index corner) {
                const Index neighbour = edges.findEitherNeighbour(corner);
                if (neighbour == None || states[edges.faceOf(neighbour)] != New)
                    return;
                // Neighbours agree when they run along the shared edge in opposite directions, and
                // so start from different ends. One that agrees takes the state of this face,
                // another the opposite. The comparison needs the directions from before any
                // turning, so invertFace waits until the part is complete.
                const bool agrees = edges.fromOf(neighbour) != edges.fromOf(corner);
                State& state = states[edges.faceOf(neighbour)];
                state = (states[part[i]] == Kept) == agrees ? Kept : Turned;
                turned += state == Turned;
                part.push_back(edges.faceOf(neighbour));
            });
        // With 5 of 6 faces marked Turned, 10 > 6 and the single Kept face is reversed instead. At
        // a tie the marked ones are.
        const State wrong = 2 * turned > part.size() ? Kept : Turned;
        for (const Index face : part)
            if (states[face] == wrong)
                invertFace(shell, shell.faces[face]);
    }
    return parts;
}

bool isClosedAndInsideOut(const MbPolygonShell& shell, const EdgeTable& edges, const Faces& part, const MbCube& cube)
{
    double volume = 0;
    bool isOpen = false;
    for (const Index face : part) {
        const MbCartPoint3D& corner = shell.points[shell.GetOutline(shell.faces[face])[0]];
        // Adds three times the signed volume of the cone over the face, as only the sign of the
        // sum matters. A unit cube that looks outwards gives 6 * 0.5 = 3. One corner will do,
        // since the face is plane.
        volume += (corner - cube.Centre()) * shell.GetAreaVector(shell.faces[face]);
        edges.forEachCorner(face, [&](Index corner) { isOpen |= edges.isOpen(corner); });
    }
    return volume < 0 && !isOpen;
}

} // namespace

void orientFaces(MbPolygonShell& shell)
{
    // Has to come first: the volume of a part tells inside from outside only once its faces agree.
    const std::vector<Faces> parts = agreeWithNeighbours(shell);
    std::vector<MbCube> cubes(parts.size());
    for (size_t i = 0; i < parts.size(); ++i)
        for (const Index face : parts[i])
            for (const Index corner : shell.GetOutline(shell.faces[face]))
                cubes[i] |= shell.points[corner];
    // The faces of a part that is closed take up the whole view from inside it, and nothing of it from outside.
    const auto encloses = [&](const Faces& part, const MbCartPoint3D& eye) {
        double view = 0;
        for (const Index face : part)
            view += getView(shell, shell.faces[face], eye);
        // Half of the full view parts inside from outside. The absolute value lets a part count
        // the same whether it has been turned yet or not.
        return std::abs(view) > 2 * std::numbers::pi;
    };
    const EdgeTable edges(shell);
    for (size_t i = 0; i < parts.size(); ++i) {
        // Open parts, and closed ones that already look outwards, stay as they are.
        if (!isClosedAndInsideOut(shell, edges, parts[i], cubes[i]))
            continue;
        const MbCartPoint3D eye = getSpot(shell, shell.faces[parts[i][0]]);
        bool isVoid = false;
        // Boxes that contain each other are equal within the precision, and then neither part
        // counts as lying around the other. The view is worked out only after the box tests have
        // passed.
        for (size_t j = 0; j < parts.size() && !isVoid; ++j)
            isVoid = j != i && contains(cubes[j], cubes[i]) && !contains(cubes[i], cubes[j]) && encloses(parts[j], eye);
        if (!isVoid)
            for (const Index face : parts[i])
                invertFace(shell, shell.faces[face]);
    }
}

namespace {

// Adds the neighbours of a region's first face, and their neighbours, that lie in its plane and look like it.
// `regions` has the first face of the region that each face belongs to.
void growRegion(const MbPolygonShell& shell, const EdgeTable& edges, double tolerance, Faces& region,
                std::vector<Index>& regions)
{
    const Index first = region.front();
    const MbPolygonShell::Face& seed = shell.faces[first];
    MbVector3D normal = shell.GetAreaVector(seed);
    normal.Normalize();
    const MbCartPoint3D& origin = shell.points[shell.GetOutline(seed)[0]];
    // Faces are measured against the plane of the first one, not of the neighbour they were
    // reached from, so small bends can't add up along a strip. Faces that look the other way or
    // have no area are refused.
    const auto fits = [&](const MbPolygonShell::Face& face) {
        if (face.tag != seed.tag || shell.GetAreaVector(face) * normal <= 0)
            return false;
        const auto outline = shell.GetOutline(face);
        return std::all_of(outline.begin(), outline.end(), [&](Index corner) {
            return std::abs((shell.points[corner] - origin) * normal) <= tolerance;
        });
    };
    regions[first] = first;
    for (size_t i = 0; i < region.size(); ++i)
        edges.forEachCorner(region[i], [&](Index corner) {
            const Index neighbour = edges.findNeighbour(corner);
            if (neighbour == None)
                return;
            const Index face = edges.faceOf(neighbour);
            // A refused face keeps None, so it can still be reached from another side or start a
            // region of its own.
            if (regions[face] == None && fits(shell.faces[face])) {
                regions[face] = first;
                region.push_back(face);
            }
        });
}

std::vector<DirectedEdge> findBoundary(const EdgeTable& edges, const Faces& region, const std::vector<Index>& regions)
{
    std::vector<DirectedEdge> boundary;
    for (const Index face : region)
        edges.forEachCorner(face, [&](Index corner) {
            // Edges between two faces of the region are left out from both sides. What remains are
            // its rims, in the direction of the faces' own loops.
            const Index neighbour = edges.findNeighbour(corner);
            if (neighbour == None || regions[edges.faceOf(neighbour)] != region.front())
                boundary.push_back({edges.fromOf(corner), edges.toOf(corner)});
        });
    return boundary;
}

} // namespace

bool joinCoplanarFaces(MbPolygonShell& shell, double tolerance)
{
    // The shell must not change before the end of the loop, since the table, the regions and the
    // corners of `result` all go by its numbers.
    const EdgeTable edges(shell);
    std::vector<Index> regions(shell.faces.size(), None);
    Faces region;
    MbPolygonShell result;
    bool any = false;
    for (Index first = 0; first < shell.faces.size(); ++first) {
        if (regions[first] != None)
            continue;
        region.assign(1, first);
        growRegion(shell, edges, tolerance, region, regions);
        if (region.size() > 1) {
            const MbPolygonShell::Face& seed = shell.faces[first];
            std::vector<DirectedEdge> boundary = findBoundary(edges, region, regions);
            // When this fails, the faces of the region are copied below as they were.
            if (addPlaneFaces(result, shell.points, boundary, PlaneView(shell.GetAreaVector(seed)), false, seed.tag)) {
                any = true;
                continue;
            }
        }
        for (const Index face : region)
            copyFace(shell, shell.faces[face], result);
    }
    if (!any)
        return false;
    result.points = std::move(shell.points);
    shell = std::move(result);
    // The order matters: joining leaves corners inside straight edges, and only when these are
    // gone can all points without a use be dropped.
    removeStraightCorners(shell, tolerance);
    shell.RemoveUnusedPoints();
    return true;
}

namespace {

// Each with the points that it uses, in the order of its corners.
std::vector<MbPolygonShell> takeApart(const MbPolygonShell& shell, const std::vector<Index>& partOf, Index count)
{
    std::vector<MbPolygonShell> parts(count);
    for (Index i = 0; i < shell.faces.size(); ++i)
        copyFace(shell, shell.faces[i], parts[partOf[i]]);
    std::vector<Index> users(shell.points.size(), None), places(shell.points.size()); // the last part to use a point
    for (Index i = 0; i < count; ++i)
        for (Index& corner : parts[i].corners) {
            // An entry of `places` counts only while `users` names the current part, so nothing
            // has to be cleared between parts. A point used by parts 0 and 1 is copied into both:
            // the exchange finds None the first time and 0 the second.
            if (std::exchange(users[corner], i) != i) {
                places[corner] = Index(parts[i].points.size());
                parts[i].points.push_back(shell.points[corner]);
            }
            corner = places[corner];
        }
    return parts;
}

// The smallest body that encloses a void, or touches it.
std::optional<size_t> findBodyAround(const MbPolygonShell& hollow, const std::vector<MbPolygonShell>& bodies,
                                     const std::vector<MbCube>& cubes)
{
    const MbCube cube = hollow.GetCube();
    std::vector<size_t> around;
    for (size_t i = 0; i < cubes.size(); ++i)
        if (contains(cubes[i], cube))
            around.push_back(i);
    std::sort(around.begin(), around.end(),
              [&](size_t a, size_t b) { return cubes[a].GetDiagonal() < cubes[b].GetDiagonal(); });
    const MbCartPoint3D eye = getSpot(hollow, hollow.faces[0]);
    for (const size_t body : around) {
        if (body == around.back())
            return body; // no other is left
        double view = 0;
        for (const MbPolygonShell::Face& face : bodies[body].faces)
            view += getView(bodies[body], face, eye);
        // From outside the faces cancel to 0 up to rounding, from inside they add up to 4 pi. A
        // spot on the surface, where a void touches, sees only a share of that, 2 pi in the middle
        // of a plane face, so the bar is low.
        if (std::abs(view) > 0.01)
            return body;
    }
    return {};
}

} // namespace

std::vector<MbPolygonShell> splitParts(const MbPolygonShell& shell, bool keepVoids)
{
    const EdgeTable edges(shell);
    Index count = 0;
    const std::vector<Index> partOf = findParts(shell, edges, count);
    if (count == 0)
        return {};
    if (count == 1)
        return {shell};
    std::vector<MbPolygonShell> parts = takeApart(shell, partOf, count);
    if (!keepVoids)
        return parts;

    // A void is known by a closed surface with negative volume, so the faces must have been
    // oriented before.
    std::vector<MbPolygonShell> bodies, voids;
    for (MbPolygonShell& part : parts)
        (part.IsClosed() && part.GetVolume() < 0 ? voids : bodies).push_back(std::move(part));
    if (voids.empty())
        return bodies;
    std::vector<MbCube> cubes;
    for (const MbPolygonShell& body : bodies)
        cubes.push_back(body.GetCube());
    // `cubes` doesn't grow when a void without a body is added to `bodies`, so no later void can
    // be put into that one. The numbers found still fit, as `bodies` grows only at its end.
    for (MbPolygonShell& hollow : voids)
        if (const auto body = findBodyAround(hollow, bodies, cubes))
            bodies[*body].Append(hollow);
        else
            bodies.push_back(std::move(hollow));
    return bodies;
}
