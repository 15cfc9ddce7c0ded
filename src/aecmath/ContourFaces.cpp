/*
 * Turns flat outlines into faces: a region into triangles in the caller's grid, a contour into a
 * piece of a plane.
 */
#include "aecmath/Contours.h"
#include "kernel/Surface.h"
#include "kernel/Triangulation.h"

namespace aecmath {

void addRegionTriangulation(const MbRegion& region, double sag, MbPlanarGrid& grid)
{
    CalculateGrid(region, MbStepData{.sag = sag}, grid);
}

SPtr<MbCurveBoundedSurface> createBoundedPlane(const SPtr<MbContour>& contour, const MbPlane& plane)
{
    return new MbCurveBoundedSurface(plane.Duplicate(), {contour});
}

} // namespace aecmath
