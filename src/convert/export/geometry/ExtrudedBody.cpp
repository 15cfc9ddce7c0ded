/*
 * Tells whether a solid without polygons is an extrusion by trying its plane faces, one after
 * another, as the base. The body's box in the frame of the face gives the height, and the volume
 * and surface that follow from figure and height are held against those of the solid. The first
 * face that passes is taken, so either end of a column may become its floor.
 */
#include "convert/export/geometry/ExtrudedBody.h"

#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"

namespace aec::ifc {

namespace {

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
    for (const SPtr<MbContour>& contour : surface->GetContours())
        if (!std::all_of(contour->GetSegments().begin(), contour->GetSegments().end(), isLineOrArc))
            return nullptr;
    placement = *surface->GetPlanePlacement();
    placement.Invert();
    const SPtr<MbRegion> figure = new MbRegion(surface->GetContours(), false);
    // The placement has been turned over, so Y changes its sign in the figure too: (3, 2) becomes
    // (3, -2).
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
    for (size_t i = 0; i < part.GetFacesCount(); ++i) {
        ExtrudedBody body;
        const SPtr<MbRegion> figure = getFigure(*part.GetFace(i), body.placement);
        if (!figure)
            continue;
        MbCube cube;
        part.CalculateLocalGabarit(body.placement.GetMatrixInto(), cube);
        body.height = cube.GetLengthZ();

        // The engine integrates areas.
        const auto isNear = [](double a, double b) { return std::abs(a - b) <= 1e-5 * std::abs(b); };
        // With the figure on its floor, only the extrusion has this volume and this surface.
        double around = 0;
        // Contours of holes are added as well, since the walls of a hole belong to the surface.
        for (const SPtr<MbContour>& contour : figure->GetContours())
            around += contour->GetMetricLength();
        // A cone of radius 100 and height 1000 stands on its base at zero too, but has only a
        // third of the volume asked for here.
        if (std::abs(cube.pmin.z) < 1e-4 && isNear(figure->GetArea() * body.height, volume) &&
            isNear(2 * figure->GetArea() + around * body.height, area)) {
            body.figure = figure;
            return body;
        }
    }
    return std::nullopt;
}

} // namespace aec::ifc
