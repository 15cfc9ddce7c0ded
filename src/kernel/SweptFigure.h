#pragma once

#include "kernel/Placement3D.h"
#include "kernel/PlaneRegion.h"
#include "kernel/RefItem.h"

class MbContour;
class MbCurve3D;
class TopoDS_Face;
class TopoDS_Wire;

// The plane figure of a sweep, put in order. For the .cpp files of the kernel.

// A closed contour and its corners, which run counter-clockwise for an outline and clockwise for a hole.
struct FigureLoop : PlaneLoop
{
    SPtr<MbContour> contour;
};

// An outline and its holes.
using Figure = std::vector<FigureLoop>;

// Finds out from the geometry which contours are outlines and which are holes of which. Contours without an area are
// left out, open ones closed by a straight line.
std::vector<Figure> arrangeFigures(const std::vector<SPtr<MbContour>>& contours);

bool isStraight(const std::vector<Figure>& figures);

namespace engine {

// The edges of a curve in a row; neighbours share their vertices, also over the small gaps that a contour may have.
TopoDS_Wire ToWire(const MbCurve3D& curve);
TopoDS_Face ToFace(const Figure& figure, const MbPlacement3D& placement);

} // namespace engine
