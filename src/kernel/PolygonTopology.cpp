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
    std::erase_if(shell.faces, isThin);
}

// The part each face belongs to, numbered by their first faces.
std::vector<Index> findParts(const MbPolygonShell& shell, const EdgeTable& edges, Index& count)
{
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

double getSolidAngle(std::span<const MbCartPoint3D> points, std::span<const Index> loop, const MbVector3D& normal,
                     const MbCartPoint3D& eye)
{
    const MbVector3D a = points[loop[0]] - eye;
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

void weldPoints(MbPolygonShell& shell, double tolerance)
{
    PointTable table(tolerance, shell.points.size());
    std::vector<Index> numbers;
    numbers.reserve(shell.points.size());
    for (const MbCartPoint3D& point : shell.points)
        numbers.push_back(table.Add(point));
    shell.points = table.GetPoints();
    rebuildLoops(shell, [&](std::span<const Index> corners, std::vector<Index>& loop) {
        for (const Index corner : corners)
            if (loop.empty() || loop.back() != numbers[corner])
                loop.push_back(numbers[corner]);
        while (loop.size() > 1 && loop.back() == loop.front())
            loop.pop_back();
    });
}

bool closeSeams(MbPolygonShell& shell, double tolerance)
{
    removeThinFaces(shell, tolerance);
    const EdgeTable edges(shell);
    std::vector<Index> open;
    for (Index corner = 0; corner < shell.corners.size(); ++corner)
        if (edges.isOpen(corner))
            open.push_back(corner);
    if (open.empty())
        return true;

    // The corners that may split an open edge are ends of other open edges.
    struct End
    {
        double x;
        Index point;
    };
    std::vector<End> ends;
    for (const Index corner : open) {
        ends.push_back({shell.points[edges.fromOf(corner)].x, edges.fromOf(corner)});
        ends.push_back({shell.points[edges.toOf(corner)].x, edges.toOf(corner)});
    }
    std::sort(ends.begin(), ends.end(), [](auto& a, auto& b) { return a.x != b.x ? a.x < b.x : a.point < b.point; });
    ends.erase(std::unique(ends.begin(), ends.end(), [](auto& a, auto& b) { return a.point == b.point; }), ends.end());

    struct Split
    {
        Index corner;
        double place;
        Index point;
    };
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
            const double place = way * along / length2;
            if (it->point != from && it->point != to && place > 0 && place < 1 &&
                (way - along * place).Length2() <= tolerance * tolerance)
                splits.push_back({corner, place, it->point});
        }
    }
    if (splits.empty())
        return false;
    std::sort(splits.begin(), splits.end(),
              [](auto& a, auto& b) { return a.corner != b.corner ? a.corner < b.corner : a.place < b.place; });

    const Index* const firstCorner = shell.corners.data();
    rebuildLoops(shell, [&](std::span<const Index> corners, std::vector<Index>& loop) {
        for (const Index& corner : corners) {
            loop.push_back(corner);
            const auto place = Index(&corner - firstCorner);
            auto split =
                std::lower_bound(splits.begin(), splits.end(), place, [](auto& s, Index c) { return s.corner < c; });
            for (; split != splits.end() && split->corner == place; ++split)
                loop.push_back(split->point);
        }
    });
    return EdgeTable(shell).isClosed();
}

double getOpenLength(const MbPolygonShell& shell)
{
    const EdgeTable edges(shell);
    double length = 0;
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
        if (more || two == None)
            continue;
        const MbVector3D along = shell.points[two] - shell.points[one], way = shell.points[i] - shell.points[one];
        const double length2 = along.Length2(), place = way * along;
        if (place <= 0 || place >= length2 || (way | along).Length2() > tolerance * tolerance * length2)
            continue;
        isStraight[i] = any = true;
    }
    if (any)
        rebuildLoops(shell, [&](std::span<const Index> corners, std::vector<Index>& loop) {
            for (const Index corner : corners)
                if (!isStraight[corner])
                    loop.push_back(corner);
        });
}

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

void orientFaces(MbPolygonShell& shell)
{
    const EdgeTable edges(shell);
    struct Part
    {
        MbPolygonShell::Face* first;
        std::vector<Index> faces;
        MbCube cube;
    };
    enum State : char
    {
        New,
        Kept,
        Turned
    };
    std::vector<State> states(shell.faces.size(), New);
    std::vector<std::vector<Index>> parts;
    for (Index first = 0; first < shell.faces.size(); ++first) {
        if (states[first] != New)
            continue;
        std::vector<Index>& part = parts.emplace_back(1, first);
        states[first] = Kept;
        size_t turned = 0;
        for (size_t i = 0; i < part.size(); ++i)
            edges.forEachCorner(part[i], [&](Index corner) {
                const Index neighbour = edges.findEitherNeighbour(corner);
                if (neighbour == None || states[edges.faceOf(neighbour)] != New)
                    return;
                const bool agrees = edges.fromOf(neighbour) != edges.fromOf(corner);
                State& state = states[edges.faceOf(neighbour)];
                state = (states[part[i]] == Kept) == agrees ? Kept : Turned;
                turned += state == Turned;
                part.push_back(edges.faceOf(neighbour));
            });
        // The greater number is right.
        const State wrong = 2 * turned > part.size() ? Kept : Turned;
        for (const Index face : part)
            if (states[face] == wrong)
                invertFace(shell, shell.faces[face]);
    }

    std::vector<MbCube> cubes(parts.size());
    for (size_t i = 0; i < parts.size(); ++i)
        for (const Index face : parts[i])
            for (const Index corner : shell.GetOutline(shell.faces[face]))
                cubes[i] |= shell.points[corner];
    // The faces of a part that is closed take up the whole view from inside it, and nothing of it from outside.
    const auto encloses = [&](const std::vector<Index>& part, const MbCartPoint3D& eye) {
        double view = 0;
        for (const Index face : part)
            view += getView(shell, shell.faces[face], eye);
        return std::abs(view) > 2 * std::numbers::pi;
    };
    const EdgeTable agreed(shell);
    for (size_t i = 0; i < parts.size(); ++i) {
        double volume = 0;
        bool isOpen = false;
        const MbCartPoint3D apex = cubes[i].Centre();
        for (const Index face : parts[i]) {
            volume +=
                (shell.points[shell.GetOutline(shell.faces[face])[0]] - apex) * shell.GetAreaVector(shell.faces[face]);
            agreed.forEachCorner(face, [&](Index corner) { isOpen |= agreed.isOpen(corner); });
        }
        if (volume >= 0 || isOpen)
            continue;
        const MbCartPoint3D eye = getSpot(shell, shell.faces[parts[i][0]]);
        bool isVoid = false;
        for (size_t j = 0; j < parts.size() && !isVoid; ++j)
            isVoid = j != i && contains(cubes[j], cubes[i]) && !contains(cubes[i], cubes[j]) && encloses(parts[j], eye);
        if (!isVoid)
            for (const Index face : parts[i])
                invertFace(shell, shell.faces[face]);
    }
}

bool joinCoplanarFaces(MbPolygonShell& shell, double tolerance)
{
    const EdgeTable edges(shell);
    std::vector<Index> regions(shell.faces.size(), None), region;
    MbPolygonShell result;
    bool any = false;
    for (Index first = 0; first < shell.faces.size(); ++first) {
        if (regions[first] != None)
            continue;
        const MbPolygonShell::Face& seed = shell.faces[first];
        MbVector3D normal = shell.GetAreaVector(seed);
        normal.Normalize();
        const MbCartPoint3D& origin = shell.points[shell.GetOutline(seed)[0]];
        const auto fits = [&](Index index) {
            const MbPolygonShell::Face& face = shell.faces[index];
            if (face.tag != seed.tag || shell.GetAreaVector(face) * normal <= 0)
                return false;
            const auto outline = shell.GetOutline(face);
            return std::all_of(outline.begin(), outline.end(), [&](Index corner) {
                return std::abs((shell.points[corner] - origin) * normal) <= tolerance;
            });
        };
        regions[first] = first;
        region.assign(1, first);
        for (size_t i = 0; i < region.size(); ++i)
            edges.forEachCorner(region[i], [&](Index corner) {
                const Index neighbour = edges.findNeighbour(corner);
                if (neighbour == None)
                    return;
                const Index face = edges.faceOf(neighbour);
                if (regions[face] == None && fits(face)) {
                    regions[face] = first;
                    region.push_back(face);
                }
            });

        const auto copyFaces = [&] {
            for (const Index index : region) {
                const MbPolygonShell::Face& face = shell.faces[index];
                result.AddFace(shell.GetOutline(face)).tag = face.tag;
                for (Index i = 1; i < face.loopsCount; ++i)
                    result.AddHole(shell.GetLoop(face.firstLoop + i));
            }
        };
        if (region.size() == 1) {
            copyFaces();
            continue;
        }
        std::vector<DirectedEdge> boundary;
        for (const Index face : region)
            edges.forEachCorner(face, [&](Index corner) {
                const Index neighbour = edges.findNeighbour(corner);
                if (neighbour == None || regions[edges.faceOf(neighbour)] != first)
                    boundary.push_back({edges.fromOf(corner), edges.toOf(corner)});
            });
        if (addPlaneFaces(result, shell.points, boundary, PlaneView(normal), false, seed.tag))
            any = true;
        else
            copyFaces();
    }
    if (!any)
        return false;
    result.points = std::move(shell.points);
    shell = std::move(result);
    removeStraightCorners(shell, tolerance);
    shell.RemoveUnusedPoints();
    return true;
}

std::vector<MbPolygonShell> splitParts(const MbPolygonShell& shell, bool keepVoids)
{
    const EdgeTable edges(shell);
    Index count = 0;
    const std::vector<Index> partOf = findParts(shell, edges, count);
    if (count == 0)
        return {};
    if (count == 1)
        return {shell};

    std::vector<MbPolygonShell> parts(count);
    for (Index i = 0; i < shell.faces.size(); ++i) {
        const MbPolygonShell::Face& face = shell.faces[i];
        parts[partOf[i]].AddFace(shell.GetOutline(face)).tag = face.tag;
        for (Index loop = 1; loop < face.loopsCount; ++loop)
            parts[partOf[i]].AddHole(shell.GetLoop(face.firstLoop + loop));
    }
    std::vector<MbCube> cubes;
    std::vector<bool> isVoid;
    std::vector<Index> users(shell.points.size(), None), places(shell.points.size()); // the last part to use a point
    for (MbPolygonShell& part : parts) {
        for (Index& corner : part.corners) {
            if (std::exchange(users[corner], Index(cubes.size())) != cubes.size()) {
                places[corner] = Index(part.points.size());
                part.points.push_back(shell.points[corner]);
            }
            corner = places[corner];
        }
        cubes.push_back(part.GetCube());
        isVoid.push_back(keepVoids && part.IsClosed() && part.GetVolume() < 0);
    }
    // The smallest part around a void is the one that it hollows.
    std::vector<MbPolygonShell> result;
    std::vector<size_t> resultOf(count);
    for (size_t i = 0; i < parts.size(); ++i)
        if (!isVoid[i]) {
            resultOf[i] = result.size();
            result.push_back(std::move(parts[i]));
        }
    for (size_t i = 0; i < parts.size(); ++i) {
        if (!isVoid[i])
            continue;
        std::vector<size_t> around;
        for (size_t j = 0; j < count; ++j)
            if (!isVoid[j] && contains(cubes[j], cubes[i]))
                around.push_back(j);
        std::sort(around.begin(), around.end(),
                  [&](size_t a, size_t b) { return cubes[a].GetDiagonal() < cubes[b].GetDiagonal(); });
        const MbCartPoint3D eye = getSpot(parts[i], parts[i].faces[0]);
        const auto encloses = [&](size_t part) { // or touches the void there
            if (part == around.back())
                return true; // no other is left
            double view = 0;
            for (const MbPolygonShell::Face& face : result[resultOf[part]].faces)
                view += getView(result[resultOf[part]], face, eye);
            return std::abs(view) > 0.01;
        };
        const auto best = std::find_if(around.begin(), around.end(), encloses);
        if (best != around.end())
            result[resultOf[*best]].Append(parts[i]);
        else
            result.push_back(std::move(parts[i]));
    }
    return result;
}
