#pragma once

#include "kernel/RefItem.h"

// Between the kernel's own points, curves and surfaces and those of the modelling engine. For the .cpp files of the
// kernel.

class Geom_Curve;
class Geom_Surface;
class MbCurve3D;
class MbSurface;
class gp_Dir;
class gp_Pnt;
class gp_Trsf;
class gp_Vec;
struct MbCartPoint3D;
struct MbMatrix3D;
struct MbVector3D;
namespace opencascade {
template <class T>
class handle;
}

namespace engine {

// Where the angles of arcs and cylinders begin, as seen from their axis. The engine doesn't cut an opening that has a
// corner there, so it is a direction in which hardly anybody builds; one for all, since it never came back from joining
// faces of one cylinder that differed in it.
inline constexpr double angleOrigin[] = {-3.4, 9.9, 4.3};

gp_Pnt ToPoint(const MbCartPoint3D& p);
gp_Vec ToVector(const MbVector3D& v);
gp_Dir ToDirection(const MbVector3D& v);
MbCartPoint3D FromPoint(const gp_Pnt& p);
MbVector3D FromVector(const gp_Vec& v);

// Only for equal scale in all directions.
gp_Trsf ToTransformation(const MbMatrix3D& matrix);

// The curve without its ends, and the range of its parameters that the curve covers. Null for a contour, whose segments
// go one by one.
opencascade::handle<Geom_Curve> ToEngine(const MbCurve3D& curve, double& first, double& last);

// Lines and conics come as line segments and arcs. A reversed curve runs from `last` to `first`.
SPtr<MbCurve3D> FromEngine(const opencascade::handle<Geom_Curve>& curve, double first, double last,
                           bool reversed = false);

// A bounded surface gives the surface below it; null for a curved one that was scaled unequally.
opencascade::handle<Geom_Surface> ToEngine(const MbSurface& surface);
SPtr<MbSurface> FromEngine(const opencascade::handle<Geom_Surface>& surface);

} // namespace engine
