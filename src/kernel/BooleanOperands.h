#pragma once

#include "kernel/PointTable.h"
#include "kernel/PolygonShell.h"
#include "kernel/Types.h"

#include <array>

// What a boolean of flat-faced bodies works on: the faces of all operands, with the points that they share. Points
// closer than the tolerance are one.
class BooleanOperands
{
public:
    using Index = MbPolygonShell::Index;
    // How often the first operand and the tools go round a spot. In a union the tools count as the first.
    using Windings = std::array<int, 2>;

    struct Face
    {
        Index firstLoop, loopsCount;
        std::uint32_t operand; // 0 is the first body
        Index tag;
        MbVector3D areaVector;
        MbCube cube;
        int plane = 0; // on which the face was done, counted from 1; -1 when it was done without
    };

    BooleanOperands(const MbPolygonShell& first, std::span<const MbPolygonShell* const> tools, OperationType type,
                    double tolerance);

    std::span<const Index> loopOf(Index loop) const
    {
        const Index begin = loop == 0 ? 0 : loopEnds[loop - 1];
        return {corners.data() + begin, loopEnds[loop] - begin};
    }
    int groupOf(const Face& face) const { return type != bo_Union && face.operand != 0; }

    // Faces that no other operand comes near go into the result whole or not at all.
    bool isNearOthers(const Face& face) const;
    bool isKeptFarAway(const Face& face) const { return type == bo_Union || (type == bo_Difference && !face.operand); }

    // Whether a spot in space belongs to the result.
    bool isFilled(const Windings& around) const
    {
        const auto [first, tools] = around;
        return first > 0 && (type == bo_Union || (tools > 0) == (type == bo_Intersect));
    }

    // Adds a face to a shell that has the points of the table.
    void copyFace(const Face& face, bool isTurned, MbPolygonShell& to) const;

    const OperationType type;
    const double tolerance;
    PointTable table;
    std::vector<Index> corners, loopEnds; // as in MbPolygonShell
    std::vector<Face> faces;
    std::vector<MbCube> cubes;     // of the operands
    std::vector<size_t> facesEnds; // of each operand
    std::vector<MbFaceTag> tags;

private:
    void addOperand(const MbPolygonShell& shell);
    void addFace(std::span<const std::vector<Index>> loops, Index tag);
};
