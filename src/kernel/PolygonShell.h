#pragma once

#include "kernel/Color.h"
#include "kernel/Cube.h"
#include "kernel/Name.h"

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <vector>

// What a face carries along through copies, moves and booleans.
struct MbFaceTag
{
    MbName name;
    std::optional<MbColor> color;

    friend bool operator==(const MbFaceTag&, const MbFaceTag&) = default;
};

// The boundary of a flat-faced body as plain data, and the short way in and out of a solid: corners are shared by
// index, a face is a plane polygon that may have holes. Seen from outside the body the first loop of a face, its
// outline, runs counter-clockwise and its holes run clockwise.
class MbPolygonShell
{
public:
    using Index = std::uint32_t;

    struct Face
    {
        Index firstLoop = 0;
        Index loopsCount = 0;
        MbFaceTag tag;
    };

    std::vector<MbCartPoint3D> points;
    std::vector<Index> corners;  // the loops of all faces in a row
    std::vector<Index> loopEnds; // loop i covers corners [loopEnds[i - 1], loopEnds[i])
    std::vector<Face> faces;

    // The faces of a box: its bottom, its top, then those between. Corners are numbered as MbCube::GetVertex has them.
    static MbPolygonShell Box(const MbCube& cube);

    // A face begins with its outline; holes are added to the face that was begun last.
    Face& AddFace(std::span<const Index> outline);
    Face& AddFace(std::initializer_list<Index> outline) { return AddFace(std::span(outline.begin(), outline.size())); }
    void AddHole(std::span<const Index> hole);

    std::span<const Index> GetLoop(Index loop) const
    {
        const Index begin = loop == 0 ? 0 : loopEnds[loop - 1];
        return {corners.data() + begin, loopEnds[loop] - begin};
    }
    std::span<const Index> GetOutline(const Face& face) const { return GetLoop(face.firstLoop); }

    // Points out of the body; its length is the area of the face.
    MbVector3D GetAreaVector(const Face& face) const;

    MbCube GetCube() const;
    double GetArea() const;

    // Positive when the faces look outwards. Of an open shell: the volume between it and its own middle.
    double GetVolume() const;
    MbCartPoint3D GetCentre() const; // of mass

    // Every edge has as many faces on its one side as on its other.
    bool IsClosed() const;

    // Mirroring turns the loops round, so that the faces go on looking outwards.
    void Transform(const MbMatrix3D& matrix);

    // Turns every face round.
    void Invert();

    // Adds the faces of another shell; nothing is joined.
    void Append(const MbPolygonShell& other);

    // Drops the points that no face uses.
    void RemoveUnusedPoints();
};
