/*
 * Gathers the faces of all operands into flat arrays whose corners are numbers of one shared point
 * table, so that bodies meeting at a point name it by the same number. The constructor adds the
 * first shell as operand 0 and then the tools; for each, addOperand merges the points, tidies the
 * loops and splits faces that aren't flat, and addFace stores the outcome. The const methods read
 * these arrays afterwards, to tell by boxes which faces need cutting and to copy faces into a
 * result.
 */
#include "kernel/BooleanOperands.h"

#include "kernel/EarClipping.h"
#include "kernel/PlaneRegion.h"

namespace {

size_t countPoints(const MbPolygonShell& first, std::span<const MbPolygonShell* const> tools)
{
    size_t count = first.points.size();
    for (const MbPolygonShell* tool : tools)
        count += tool->points.size();
    return count;
}

} // namespace

BooleanOperands::BooleanOperands(const MbPolygonShell& first, std::span<const MbPolygonShell* const> tools,
                                 OperationType operation, double nearness)
    : type(operation), tolerance(nearness), table(nearness, 2 * countPoints(first, tools))
{
    addOperand(first);
    for (const MbPolygonShell* tool : tools)
        addOperand(*tool);
}

void BooleanOperands::addFace(std::span<const std::vector<Index>> loops, Index tag)
{
    // The operand's number is the count of boxes so far, which holds because addOperand pushes its
    // own box last.
    Face face{Index(loopEnds.size()), 0, std::uint32_t(cubes.size()), tag, {}, {}};
    const auto& points = table.GetPoints();
    for (const std::vector<Index>& loop : loops) {
        if (loop.size() < 3)
            continue;
        // A fan of triangles from the first corner sums to twice the area: a square of side 2
        // gives 4 + 4 = 8. A loop that runs the other way subtracts.
        for (size_t i = 2; i < loop.size(); ++i)
            face.areaVector += (points[loop[i - 1]] - points[loop[0]]) | (points[loop[i]] - points[loop[0]]);
        for (const Index corner : loop)
            face.cube |= points[corner];
        corners.insert(corners.end(), loop.begin(), loop.end());
        loopEnds.push_back(Index(corners.size()));
        ++face.loopsCount;
    }
    if (face.loopsCount > 0)
        faces.push_back(face);
}

void BooleanOperands::addOperand(const MbPolygonShell& shell)
{
    std::vector<Index> numbers;
    numbers.reserve(shell.points.size());
    for (const MbCartPoint3D& point : shell.points)
        numbers.push_back(table.Add(point));
    const auto& points = table.GetPoints();

    std::vector<std::vector<Index>> loops;
    for (const MbPolygonShell::Face& face : shell.faces) {
        // A tag not found gets the number tags.size(), which is its place once it is pushed.
        auto tag = Index(std::find(tags.begin(), tags.end(), face.tag) - tags.begin());
        if (tag == tags.size())
            tags.push_back(face.tag);

        loops.resize(face.loopsCount);
        for (Index i = 0; i < face.loopsCount; ++i) {
            loops[i].clear();
            // Merged points can repeat along a loop, also across its end: 4 4 7 9 4 becomes 4 7 9.
            for (const Index corner : shell.GetLoop(face.firstLoop + i))
                if (loops[i].empty() || loops[i].back() != numbers[corner])
                    loops[i].push_back(numbers[corner]);
            while (loops[i].size() > 1 && loops[i].back() == loops[i].front())
                loops[i].pop_back();
        }

        // A face whose corners don't lie in one plane is taken as triangles.
        MbVector3D normal = shell.GetAreaVector(face);
        normal.Normalize();
        bool isFlat = true;
        for (const std::vector<Index>& loop : loops)
            for (const Index corner : loop)
                isFlat &= std::abs((points[corner] - points[loops[0][0]]) * normal) <= tolerance;
        if (isFlat) {
            addFace(loops, tag);
            continue;
        }
        // The triangles index the projected points; all leads from there back to the table's
        // numbers.
        const PlaneView view(normal);
        std::vector<MbCartPoint> plane;
        std::vector<Index> ends, all;
        for (const std::vector<Index>& loop : loops) {
            for (const Index corner : loop) {
                plane.push_back(view(points[corner]));
                all.push_back(corner);
            }
            ends.push_back(Index(all.size()));
        }
        for (const auto& [a, b, c] : triangulatePolygon(plane, ends)) {
            const std::vector<Index> triangle{all[a], all[b], all[c]};
            addFace({&triangle, 1}, tag);
        }
    }
    cubes.push_back(shell.GetCube());
    facesEnds.push_back(faces.size());
}

bool BooleanOperands::isNearOthers(const Face& face) const
{
    // Nothing outside the first body is filled in a difference or intersection, so a tool's face
    // needs comparing with that body's box alone, not with other tools.
    if (type != bo_Union && face.operand != 0)
        return face.cube.IsIntersect(cubes[0], tolerance);
    for (size_t i = 0; i < cubes.size(); ++i)
        if (i != face.operand && face.cube.IsIntersect(cubes[i], tolerance))
            return true;
    return false;
}

void BooleanOperands::copyFace(const Face& face, bool isTurned, MbPolygonShell& to) const
{
    std::vector<Index> loop;
    for (Index i = 0; i < face.loopsCount; ++i) {
        const auto corners = loopOf(face.firstLoop + i);
        loop.assign(corners.begin(), corners.end());
        // Reversed corners turn the normal round, as a tool's face needs where it becomes the wall
        // of a cut.
        if (isTurned)
            std::reverse(loop.begin(), loop.end());
        if (i == 0)
            to.AddFace(loop).tag = tags[face.tag];
        else
            to.AddHole(loop);
    }
}
