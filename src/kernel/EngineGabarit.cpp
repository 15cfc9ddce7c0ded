#include "kernel/Curve3D.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepBndLib.hxx>
#include <BRepTools.hxx>
#include <BRepTopAdaptor_FClass2d.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <Geom_Curve.hxx>
#include <Standard_Failure.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <gp_Torus.hxx>

#include <numbers>

namespace {

// A surface that a circle or an ellipse sweeps round an axis: torus, sphere, or what the engine makes of a bent pipe or
// beam. `outwards` is where the ellipse stands at u = 0; `start` leads from its centre to v = 0, and `side` to v = 90
// degrees.
struct Ring
{
    gp_XYZ axis, outwards, start, side;
};

// The same angle within the turn that begins at `from`: the engine doesn't do so for every surface that closes.
double turnInto(double from, double angle)
{
    const double fullTurn = 2 * std::numbers::pi;
    return angle - std::floor((angle - from + Math::paramEpsilon) / fullTurn) * fullTurn;
}

// Adds the points at which the normal runs along an outer axis, as far as the face has them.
void addExtremes(const TopoDS_Face& face, const BRepAdaptor_Surface& surface, const Ring& ring,
                 const MbMatrix3D& matrix, MbCube& cube)
{
    BRepTopAdaptor_FClass2d classifier(face, Math::paramEpsilon);
    double uMin, uMax, vMin, vMax;
    BRepTools::UVBounds(face, uMin, uMax, vMin, vMax);
    const gp_XYZ across = ring.axis.Crossed(ring.outwards);
    // The outer x grows fastest along the first column of the matrix, and so on.
    const MbVector3D columns[] = {{matrix.axisX.x, matrix.axisY.x, matrix.axisZ.x},
                                  {matrix.axisX.y, matrix.axisY.y, matrix.axisZ.y},
                                  {matrix.axisX.z, matrix.axisY.z, matrix.axisZ.z}};
    for (const MbVector3D& column : columns) {
        const gp_XYZ d(column.x, column.y, column.z);
        const double x = d * ring.outwards, y = d * across, z = d * ring.axis, flat = std::hypot(x, y);
        const bool isAlongAxis = flat <= Math::LengthEps * d.Modulus(); // then any u serves
        for (const int way : {1, -1})                                   // to the greatest and to the least
            for (const int half : {1, -1}) { // on the outer and on the inner side of the ring
                const gp_XYZ normal = ring.outwards * (half * flat) + ring.axis * (way * z);
                const double u = isAlongAxis ? (uMin + uMax) / 2 : std::atan2(way * half * y, way * half * x);
                const double v = std::atan2(normal * ring.side, normal * ring.start);
                if (classifier.Perform(gp_Pnt2d(turnInto(uMin, u), turnInto(vMin, v))) == TopAbs_OUT)
                    continue;
                cube |= engine::FromPoint(surface.Value(u, v)) * matrix;
            }
    }
}

std::optional<Ring> findRing(const BRepAdaptor_Surface& surface)
{
    if (surface.GetType() == GeomAbs_Torus || surface.GetType() == GeomAbs_Sphere) {
        const gp_Ax3 position =
            surface.GetType() == GeomAbs_Torus ? surface.Torus().Position() : surface.Sphere().Position();
        const gp_XYZ x = position.XDirection().XYZ(), z = position.Direction().XYZ();
        return Ring{position.Direct() ? z : z * -1, x, x, z};
    }
    if (surface.GetType() != GeomAbs_SurfaceOfRevolution)
        return {};
    gp_Elips ellipse;
    if (const auto curve = surface.BasisCurve(); curve->GetType() == GeomAbs_Ellipse)
        ellipse = curve->Ellipse();
    else if (curve->GetType() == GeomAbs_Circle)
        ellipse = {curve->Circle().Position(), curve->Circle().Radius(), curve->Circle().Radius()};
    else
        return {};
    const gp_Ax1 axis = surface.AxeOfRevolution();
    const gp_XYZ z = axis.Direction().XYZ(), toCentre = ellipse.Location().XYZ() - axis.Location().XYZ();
    const gp_XYZ outwards = toCentre - z * (toCentre * z);
    const gp_XYZ normal = ellipse.Axis().Direction().XYZ();
    if (outwards.Modulus() <= Math::LengthEps || std::abs(normal * z) > Math::angleRegion ||
        std::abs(normal * outwards.Normalized()) > Math::angleRegion)
        return {};
    return Ring{z, outwards.Normalized(), ellipse.XAxis().Direction().XYZ() * ellipse.MajorRadius(),
                ellipse.YAxis().Direction().XYZ() * ellipse.MinorRadius()};
}

} // namespace

namespace engine {

// Flat and straight surfaces reach farthest on their edges.
void AddGabarit(const TopoDS_Shape& shape, const MbMatrix3D& matrix, MbCube& cube)
try {
    TopTools_IndexedMapOfShape edges, faces;
    TopExp::MapShapes(shape, TopAbs_EDGE, edges);
    TopExp::MapShapes(shape, TopAbs_FACE, faces);
    for (int i = 1; i <= edges.Extent(); ++i) {
        double first = 0, last = 0;
        const Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(edges(i)), first, last);
        if (!curve.IsNull())
            FromEngine(curve, first, last)->AddYourGabaritMtr(cube, matrix);
    }
    for (int i = 1; i <= faces.Extent(); ++i) {
        const TopoDS_Face& face = TopoDS::Face(faces(i));
        const BRepAdaptor_Surface surface(face, false);
        const GeomAbs_SurfaceType type = surface.GetType();
        if (type == GeomAbs_Plane || type == GeomAbs_Cylinder || type == GeomAbs_Cone ||
            type == GeomAbs_SurfaceOfExtrusion)
            continue;
        if (const auto ring = findRing(surface)) {
            addExtremes(face, surface, *ring, matrix, cube);
            continue;
        }
        const auto moved = matrix.IsSingle() ? std::make_shared<const TopoDS_Shape>(face) : Transform(face, matrix);
        Bnd_Box box;
        if (moved)
            BRepBndLib::AddOptimal(*moved, box, false, false);
        if (box.IsVoid())
            continue;
        cube |= MbCube(FromPoint(box.CornerMin()), FromPoint(box.CornerMax()));
    }
} catch (const Standard_Failure& failure) {
    Rethrow(failure);
}

} // namespace engine
