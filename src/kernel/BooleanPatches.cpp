// Each plane of a boolean costs a walk over all faces that reach it, which is too much for thousands of planes. But
// most faces of a large body are far from what cuts it, and needn't be cut.
//
// Where two faces that no other operand comes near share a corner, both lie inside the same operands. So one look from
// each patch of them, all that hang together, settles them all.
#include "kernel/BooleanPatches.h"

#include "kernel/PolygonTopology.h"

#include <numbers>
#include <numeric>

namespace {

using Index = BooleanOperands::Index;
using Face = BooleanOperands::Face;

// The faces near other operands that none of their faces comes near.
std::vector<Index> findUncutFaces(const BooleanOperands& operands)
{
    const std::vector<Face>& faces = operands.faces;
    std::vector<Index> order;
    for (Index i = 0; i < faces.size(); ++i)
        if (operands.isNearOthers(faces[i]))
            order.push_back(i);
    std::sort(order.begin(), order.end(),
              [&](Index a, Index b) { return faces[a].cube.pmin.x < faces[b].cube.pmin.x; });
    std::vector<bool> isCut(faces.size());
    for (size_t i = 0; i < order.size(); ++i) {
        const Face& face = faces[order[i]];
        for (size_t j = i + 1; j < order.size(); ++j) {
            const Face& other = faces[order[j]];
            if (other.cube.pmin.x > face.cube.pmax.x + operands.tolerance)
                break;
            if (other.operand != face.operand && other.cube.IsIntersect(face.cube, operands.tolerance))
                isCut[order[i]] = isCut[order[j]] = true;
        }
    }
    std::erase_if(order, [&](Index i) { return isCut[i]; });
    return order;
}

// How often the other operands go round a corner of a face that they don't come near: the view that their faces take up
// from there.
BooleanOperands::Windings getWindingsOfOthers(const Face& face, const BooleanOperands& operands)
{
    const auto& points = operands.table.GetPoints();
    const MbCartPoint3D eye = points[operands.loopOf(face.firstLoop)[0]];
    std::array<double, 2> views{};
    for (const Face& other : operands.faces) {
        if (other.operand == face.operand || !operands.cubes[other.operand].Contains(eye))
            continue;
        for (Index i = 0; i < other.loopsCount; ++i)
            views[operands.groupOf(other)] +=
                getSolidAngle(points, operands.loopOf(other.firstLoop + i), other.areaVector, eye);
    }
    return {int(std::lround(views[0] / (4 * std::numbers::pi))), int(std::lround(views[1] / (4 * std::numbers::pi)))};
}

enum class Fate : char
{
    Open,
    Dropped,
    Kept,
    Turned
};

Fate findFate(const Face& face, const BooleanOperands& operands)
{
    const BooleanOperands::Windings above = getWindingsOfOthers(face, operands);
    BooleanOperands::Windings below = above;
    ++below[operands.groupOf(face)];
    if (operands.isFilled(below) == operands.isFilled(above))
        return Fate::Dropped;
    return operands.isFilled(below) ? Fate::Kept : Fate::Turned;
}

} // namespace

MbPolygonShell settlePatches(BooleanOperands& operands)
{
    const std::vector<Index> uncut = findUncutFaces(operands);
    const auto outlineOf = [&](Index face) { return operands.loopOf(operands.faces[face].firstLoop); };

    std::vector<Index> parents(
        operands.table.GetPoints().size()); // from each corner towards one that stands for its patch
    std::iota(parents.begin(), parents.end(), 0);
    const auto patchOf = [&](Index corner) {
        while (parents[corner] != corner)
            corner = parents[corner] = parents[parents[corner]];
        return corner;
    };
    for (const Index i : uncut)
        for (const Index corner : outlineOf(i))
            parents[patchOf(corner)] = patchOf(outlineOf(i)[0]);

    MbPolygonShell kept;
    std::vector<Fate> fates(parents.size(), Fate::Open);
    for (const Index i : uncut) {
        Face& face = operands.faces[i];
        Fate& fate = fates[patchOf(outlineOf(i)[0])];
        if (fate == Fate::Open)
            fate = findFate(face, operands);
        face.plane = -1;
        if (fate != Fate::Dropped)
            operands.copyFace(face, fate == Fate::Turned, kept);
    }
    return kept;
}
