/*
 * Finds out from the faces of a solid whether it is a figure extruded along a straight line, or a
 * round bar of straight and bent pieces. Both searches build a candidate from faces and edges, and
 * accept it only if its calculated volume and surface agree with those measured on the solid. A
 * shell with polygons is refused at once. An empty result means that the shape was not recognised.
 */
#include "convert/export/geometry/SweptBody.h"

#include "kernel/Arc3D.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"

#include <numbers>

namespace aec::ifc {

namespace {

// The engine integrates areas.
bool isNear(double a, double b)
{
    // The tolerance is relative to the measured value b: at 1,000,000 a difference of about 10
    // passes, at 0 only an exact match.
    return std::abs(a - b) <= 1e-5 * std::abs(b);
}

bool isLineOrArc(const SPtr<MbCurve>& segment)
{
    return segment->IsA() == pt_LineSegment || segment->IsA() == pt_Arc;
}

// The figure of a plane face, seen from inside the body. Null for another face.
SPtr<MbRegion> getFigure(const MbFace& face, MbPlacement3D& placement)
{
    if (!face.IsPlanar())
        return nullptr;
    const auto surface = boost::dynamic_pointer_cast<MbCurveBoundedSurface>(face.GetSurface());
    if (!surface)
        return nullptr;
    // One other curve, in the outline or in a hole, is enough to refuse the face.
    for (const SPtr<MbContour>& contour : surface->GetContours())
        if (!std::all_of(contour->GetSegments().begin(), contour->GetSegments().end(), isLineOrArc))
            return nullptr;
    placement = *surface->GetPlanePlacement();
    // The extrusion has to run into the body, so the placement is turned over. The mirror in Y
    // fits the contours to it, and SetCorrect comes last because a mirror reverses the sense in
    // which they run.
    placement.Invert();
    const SPtr<MbRegion> figure = new MbRegion(surface->GetContours(), false);
    figure->Transform(MbMatrix({1, 0}, {0, -1}, {}));
    figure->SetCorrect();
    return figure;
}

} // namespace

std::optional<ExtrudedBody> findExtrusion(const MbSolid& part)
{
    if (part.GetShell()->GetPolygons())
        return std::nullopt;
    const double volume = part.GetVolume(), area = part.GetArea();
    // Each face is tried as the floor until one fits, so a box is found from the first of its
    // faces that has a figure.
    for (size_t i = 0; i < part.GetFacesCount(); ++i) {
        ExtrudedBody body;
        const SPtr<MbRegion> figure = getFigure(*part.GetFace(i), body.placement);
        if (!figure)
            continue;
        MbCube cube;
        // The box in the coordinates of the face gives the height, and its lower limit shows
        // whether a part of the body lies below the floor.
        part.CalculateLocalGabarit(body.placement.GetMatrixInto(), cube);
        body.height = cube.GetLengthZ();

        // With the figure on its floor, only the extrusion has this volume and this surface.
        double around = 0;
        // Contours of holes count too, as their walls belong to the surface.
        for (const SPtr<MbContour>& contour : figure->GetContours())
            around += contour->GetMetricLength();
        // A figure of 2 by 3 with height 4 needs the volume 6 * 4 = 24 and the surface 2 * 6 + 10
        // * 4 = 52. A leaning prism has the same volume but larger sides, so it fails the second
        // test.
        if (std::abs(cube.pmin.z) < 1e-4 && isNear(figure->GetArea() * body.height, volume) &&
            isNear(2 * figure->GetArea() + around * body.height, area)) {
            body.figure = figure;
            return body;
        }
    }
    return std::nullopt;
}

namespace {

// One face of a round bar: an end, with one circle, or a straight or bent piece between two.
struct BarFace
{
    std::vector<SPtr<MbArc3D>> circles;
    SPtr<MbArc3D> seam; // where the engine cuts a bent piece open; it turns about the same axis as the piece
    // Set when the walk in findRoundBar passes the face, so that it can't turn back.
    bool isUsed = false;
};

std::optional<BarFace> getBarFace(const MbFace& face)
{
    BarFace result;
    if (face.GetLoopsCount() != 1)
        return std::nullopt;
    const MbLoop loop = face.GetLoop(0);
    for (size_t i = 0; i < loop.GetEdgesCount(); ++i) {
        if (loop.GetOrientedEdge(i).IsStraight())
            continue;
        const auto arc = boost::dynamic_pointer_cast<MbArc3D>(loop.GetOrientedEdge(i).GetCurve());
        if (!arc || !arc->IsCircle())
            return std::nullopt;
        if (arc->IsClosed())
            result.circles.push_back(arc);
        else
            result.seam = arc;
    }
    // This refuses a polygonal end, which has no circle. A cone with two circles passes, and is
    // left to the sums at the end of findRoundBar.
    if (result.circles.size() != (face.IsPlanar() ? 1 : 2))
        return std::nullopt;
    return result;
}

// The axis of a piece that runs from one centre to another.
SPtr<MbCurve3D> makeAxis(const BarFace& piece, const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    if (!piece.seam)
        return new MbLineSegment3D(from, to);
    // The seam may lie in a plane beside that of the axis, so its centre only fixes the pivot. The
    // projection of the starting point gives the centre of the new arc.
    const MbAxis3D pivot(piece.seam->GetCentre(), piece.seam->GetPlacement().GetAxisZ());
    const MbCartPoint3D start = piece.seam->GetLimitPoint(1);
    // The seam starts on the circle around one of the two centres. If that is the far one, the
    // axis has to turn the other way.
    const int sense = start.DistanceToPoint2(from) < start.DistanceToPoint2(to) ? 1 : -1;
    return new MbArc3D(pivot.PointProjection(from), from, to, pivot.direction, sense);
}

} // namespace

std::optional<RoundBar> findRoundBar(const MbSolid& part)
{
    if (part.GetShell()->GetPolygons())
        return std::nullopt;
    std::vector<BarFace> faces;
    for (size_t i = 0; i < part.GetFacesCount(); ++i) {
        auto face = getBarFace(*part.GetFace(i));
        if (!face)
            return std::nullopt;
        faces.push_back(std::move(*face));
    }
    // A closed ring has no end to start from and is refused.
    const auto end = std::find_if(faces.begin(), faces.end(), [](const BarFace& f) { return f.circles.size() == 1; });
    if (end == faces.end())
        return std::nullopt;

    const double radius = end->circles[0]->GetRadius();
    MbCartPoint3D position = end->circles[0]->GetCentre();
    end->isUsed = true;
    const SPtr<MbContour3D> axis = new MbContour3D;
    // Each step uses up one face. A bar with one bend has five: end, straight, bend, straight,
    // end; four steps follow the first end and add three segments. A face that the walk can't
    // reach makes a step fail, so none is left over.
    for (size_t step = 1; step < faces.size(); ++step) {
        const auto startsHere = [&](const BarFace& face) {
            return !face.isUsed && std::any_of(face.circles.begin(), face.circles.end(), [&](const auto& circle) {
                return circle->GetCentre().IsSame(position, 1e-4);
            });
        };
        const auto next = std::find_if(faces.begin(), faces.end(), startsHere);
        if (next == faces.end())
            return std::nullopt;
        next->isUsed = true;
        if (next->circles.size() == 1)
            continue;
        const bool isFirst = next->circles[0]->GetCentre().IsSame(position, 1e-4);
        const MbCartPoint3D to = next->circles[isFirst ? 1 : 0]->GetCentre();
        axis->AddSegment(makeAxis(*next, position, to));
        position = to;
    }
    // A bend has the volume of its section times the length of its centre line, so one formula
    // serves all pieces. Radius 5 and length 100 need the volume 7854 and the surface 157 + 3142 =
    // 3299. As the radius comes from the first end alone, this also tests the thickness of the
    // other pieces.
    const double length = axis->GetMetricLength(), section = std::numbers::pi * radius * radius;
    if (!isNear(section * length, part.GetVolume()) ||
        !isNear(2 * section + 2 * std::numbers::pi * radius * length, part.GetArea()))
        return std::nullopt;
    return RoundBar{axis, radius};
}

} // namespace aec::ifc
