/*
 * Builds, measures and edits a flat-faced shell held in plain lists: a face names a run of loops,
 * a loop is a run of corners, and a corner is a point number. The measures split each loop into a
 * fan of triangles from its first corner; signed sums let holes and whatever reaches past a loop
 * cancel, so the results rest on the direction of the loops. Edits have to keep the three levels
 * of numbering in step.
 */
#include "kernel/PolygonShell.h"

#include "kernel/EdgeTable.h"

namespace {

// The signed volume under a face, seen from an apex, and that volume times its centre (times 4).
struct Cone
{
    double volume = 0;
    MbVector3D moment;
};

// A triangle of the fan and the apex span a tetrahedron with the edges a, b and c. Its volume is a
// sixth of their triple product and its centre lies at (a + b + c) / 4; GetCentre makes up for the
// 4.
Cone coneOver(const MbPolygonShell& shell, const MbPolygonShell::Face& face, const MbCartPoint3D& apex)
{
    Cone cone;
    for (auto loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop) {
        const auto corners = shell.GetLoop(loop);
        const MbVector3D a = shell.points[corners[0]] - apex;
        for (size_t i = 2; i < corners.size(); ++i) {
            const MbVector3D b = shell.points[corners[i - 1]] - apex, c = shell.points[corners[i]] - apex;
            const double volume = (a | b) * c / 6;
            cone.volume += volume;
            cone.moment += (a + b + c) * volume;
        }
    }
    return cone;
}

} // namespace

MbPolygonShell MbPolygonShell::Box(const MbCube& cube)
{
    MbPolygonShell box;
    for (int i = 0; i < 8; ++i)
        box.points.push_back(cube.GetVertex(i));
    box.AddFace({3, 2, 1, 0});
    box.AddFace({4, 5, 6, 7});
    // The remainder closes the ring: i = 3 gives the corners 3, 0, 4, 7.
    for (Index i = 0; i < 4; ++i)
        box.AddFace({i, (i + 1) % 4, (i + 1) % 4 + 4, i + 4});
    return box;
}

// The face starts with no loops because AddHole counts the outline too. The reference holds only
// until the next face is added.
MbPolygonShell::Face& MbPolygonShell::AddFace(std::span<const Index> outline)
{
    faces.push_back({Index(loopEnds.size()), 0, {}});
    AddHole(outline);
    return faces.back();
}

void MbPolygonShell::AddHole(std::span<const Index> hole)
{
    corners.insert(corners.end(), hole.begin(), hole.end());
    loopEnds.push_back(Index(corners.size()));
    ++faces.back().loopsCount;
}

MbVector3D MbPolygonShell::GetAreaVector(const Face& face) const
{
    MbVector3D sum;
    for (Index loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop) {
        const auto loopCorners = GetLoop(loop);
        const MbCartPoint3D& first = points[loopCorners[0]];
        for (size_t i = 2; i < loopCorners.size(); ++i)
            sum += (points[loopCorners[i - 1]] - first) | (points[loopCorners[i]] - first);
    }
    return sum * 0.5;
}

MbCube MbPolygonShell::GetCube() const
{
    MbCube cube;
    for (const MbCartPoint3D& point : points)
        cube |= point;
    return cube;
}

double MbPolygonShell::GetArea() const
{
    double area = 0;
    for (const Face& face : faces)
        area += GetAreaVector(face).Length();
    return area;
}

double MbPolygonShell::GetVolume() const
{
    if (points.empty())
        return 0;
    // A closed shell has the same volume from any apex; an open one does not, so the apex has to
    // be fixed.
    const MbCartPoint3D apex = GetCube().Centre();
    double volume = 0;
    for (const Face& face : faces)
        volume += coneOver(*this, face, apex).volume;
    return volume;
}

MbCartPoint3D MbPolygonShell::GetCentre() const
{
    const MbCartPoint3D apex = GetCube().Centre();
    Cone sum;
    for (const Face& face : faces) {
        const Cone cone = coneOver(*this, face, apex);
        sum.volume += cone.volume;
        sum.moment += cone.moment;
    }
    // Without volume there is nothing to divide by, and the middle of the box stands in.
    return sum.volume == 0 ? apex : apex + sum.moment / (4 * sum.volume);
}

bool MbPolygonShell::IsClosed() const
{
    return !faces.empty() && EdgeTable(*this).isClosed();
}

void MbPolygonShell::Transform(const MbMatrix3D& matrix)
{
    for (MbCartPoint3D& point : points)
        point = point * matrix;
    if (matrix.Determinant() < 0)
        Invert();
}

void MbPolygonShell::Invert()
{
    Index begin = 0;
    for (const Index end : loopEnds) {
        std::reverse(corners.begin() + begin, corners.begin() + end);
        begin = end;
    }
}

void MbPolygonShell::Append(const MbPolygonShell& other)
{
    // Taken before anything is added. After 8 points, corner 3 of the other shell becomes 11.
    const auto pointShift = Index(points.size()), cornerShift = Index(corners.size()),
               loopShift = Index(loopEnds.size());
    points.insert(points.end(), other.points.begin(), other.points.end());
    corners.reserve(corners.size() + other.corners.size());
    for (const Index corner : other.corners)
        corners.push_back(corner + pointShift);
    for (const Index end : other.loopEnds)
        loopEnds.push_back(end + cornerShift);
    for (Face face : other.faces) {
        face.firstLoop += loopShift;
        faces.push_back(face);
    }
}

void MbPolygonShell::RemoveUnusedPoints()
{
    constexpr Index unused = 0xFFFFFFFF;
    std::vector<Index> places(points.size(), unused);
    std::vector<MbCartPoint3D> kept;
    // Points are renumbered in the order of their first use: corners 5, 2, 5 become 0, 1, 0. Point
    // numbers kept elsewhere no longer fit afterwards.
    for (Index& corner : corners) {
        if (places[corner] == unused) {
            places[corner] = Index(kept.size());
            kept.push_back(points[corner]);
        }
        corner = places[corner];
    }
    points = std::move(kept);
}
