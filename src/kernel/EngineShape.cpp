/*
 * Carries bodies between polygon shells and the modelling engine, and sews, checks and measures
 * the engine's shapes. Polygons become faces that share vertices and edges, then shells, solids
 * and perhaps a compound; since gathering can change the order of faces, tags are matched again by
 * looking each face up in the final shape. Volumes are signed, which is how a body turned inside
 * out is recognised. They come from an integral along the outlines where the surfaces allow it,
 * and from the engine otherwise. Engine failures leave either as std::runtime_error through
 * Rethrow or, inside Try, as a null answer.
 */
#include "kernel/EngineShape.h"

#include "kernel/Engine.h"
#include "kernel/PolygonTopology.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Curve2d.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepGProp.hxx>
#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Standard_Failure.hxx>
#include <TColStd_Array1OfReal.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Shell.hxx>
#include <TopoDS_Solid.hxx>
#include <TopoDS_Wire.hxx>
#include <boost/math/quadrature/gauss.hpp>
#include <glog/logging.h>

namespace {

using Index = MbPolygonShell::Index;

// Makes one shell of polygons; neighbours share their edges.
class PolygonBuilder
{
public:
    // Only a reference is kept, so the polygons must outlive the builder. Vertex i stands for
    // point i, and each edge that ends there uses that same vertex.
    explicit PolygonBuilder(const MbPolygonShell& polygons) : m_polygons(polygons), m_edges(polygons.points.size())
    {
        for (const MbCartPoint3D& point : polygons.points) {
            TopoDS_Vertex& vertex = m_vertices.emplace_back();
            m_builder.MakeVertex(vertex, engine::ToPoint(point), Math::LengthEps);
        }
    }

    // Appends the faces to the caller's list in the order of the polygons, so that ToShape can
    // pair them with tags.
    TopoDS_Shell makeShell(std::vector<TopoDS_Shape>& faces)
    {
        TopoDS_Shell shell;
        m_builder.MakeShell(shell);
        for (const MbPolygonShell::Face& face : m_polygons.faces) {
            faces.push_back(makeFace(face));
            m_builder.Add(shell, faces.back());
        }
        // The builder doesn't work this flag out by itself. ToShape reads it to choose between a
        // solid and an open shell.
        shell.Closed(m_polygons.IsClosed());
        return shell;
    }

private:
    TopoDS_Face makeFace(const MbPolygonShell::Face& polygon)
    {
        const auto outline = m_polygons.GetOutline(polygon);
        MbVector3D normal = m_polygons.GetAreaVector(polygon);
        normal.Normalize();
        const MbCartPoint3D& origin = m_polygons.points[outline[0]];
        double deviation = 0;
        // Corners may lie a little off the plane, and the tolerance has to cover them. A square
        // with corners at heights 0, 1, 0, 1 has an upright normal, so the deviation is 1.
        for (const Index corner : outline)
            deviation = std::max(deviation, std::abs((m_polygons.points[corner] - origin) * normal));

        TopoDS_Face face;
        const Handle(Geom_Plane) plane = new Geom_Plane(engine::ToPoint(origin), engine::ToDirection(normal));
        m_builder.MakeFace(face, plane, deviation + Math::LengthEps);
        for (Index loop = polygon.firstLoop; loop < polygon.firstLoop + polygon.loopsCount; ++loop) {
            TopoDS_Wire wire;
            m_builder.MakeWire(wire);
            // Starting from the last corner closes the loop: corners 4, 7, 9 give the edges 9-4,
            // 4-7 and 7-9.
            Index from = m_polygons.GetLoop(loop).back();
            for (const Index to : m_polygons.GetLoop(loop)) {
                m_builder.Add(wire, makeEdge(from, to, deviation));
                from = to;
            }
            wire.Closed(true);
            m_builder.Add(face, wire);
        }
        return face;
    }

    TopoDS_Shape makeEdge(Index from, Index to, double deviation)
    {
        // An edge is stored once, under its lower point and running from low to high, whichever
        // polygon asks first. Looking it up this way is what makes neighbours share it.
        const Index low = std::min(from, to), high = std::max(from, to);
        auto& known = m_edges[low];
        auto it = std::find_if(known.begin(), known.end(), [&](const auto& edge) { return edge.first == high; });
        if (it == known.end()) {
            const MbCartPoint3D &a = m_polygons.points[low], &b = m_polygons.points[high];
            const MbVector3D along = b - a;
            TopoDS_Edge edge;
            m_builder.MakeEdge(edge, new Geom_Line(engine::ToPoint(a), engine::ToDirection(along)), Math::LengthEps);
            m_builder.Add(edge, m_vertices[low].Oriented(TopAbs_FORWARD));
            m_builder.Add(edge, m_vertices[high].Oriented(TopAbs_REVERSED));
            // The line starts at the lower point and its direction has unit length, so the
            // parameter is the distance from there.
            m_builder.Range(edge, 0, along.Length());
            it = known.insert(known.end(), {high, edge});
        }
        // An edge must be at least as tolerant as its faces, and a vertex as its edges. These
        // calls only ever raise a tolerance, so a flatter neighbour doesn't undo it, and wires
        // built earlier see the change because they share the edge.
        if (deviation > Math::LengthEps) {
            m_builder.UpdateEdge(it->second, deviation + Math::LengthEps);
            m_builder.UpdateVertex(m_vertices[low], deviation + Math::LengthEps);
            m_builder.UpdateVertex(m_vertices[high], deviation + Math::LengthEps);
        }
        // Polygons that run 3 to 8 and 8 to 3 get the same edge, once forward and once reversed,
        // as a closed shell needs.
        return it->second.Oriented(from == low ? TopAbs_FORWARD : TopAbs_REVERSED);
    }

    const MbPolygonShell& m_polygons;
    BRep_Builder m_builder;
    std::vector<TopoDS_Vertex> m_vertices;
    std::vector<std::vector<std::pair<Index, TopoDS_Edge>>> m_edges; // by their lower point
};

// One shape of several.
TopoDS_Shape gather(const std::vector<TopoDS_Shape>& bodies)
{
    // A single body stays what it is, a solid or a shell; an empty list gives an empty compound.
    if (bodies.size() == 1)
        return bodies.front();
    BRep_Builder builder;
    TopoDS_Compound compound;
    builder.MakeCompound(compound);
    for (const TopoDS_Shape& body : bodies)
        builder.Add(compound, body);
    return compound;
}

// Three times the volume of the cone from a point to the face, by an integral along its outline: exact for planes, and
// for cylinders and others that are a curve drawn along a line, S(u, v) = c(u) + v d. With f(u) = c * (c' x d) the
// double integral of f over the face is that of -v f du along the outline.
std::optional<double> getCone(const TopoDS_Face& face, const gp_Pnt& from)
{
    const BRepAdaptor_Surface surface(face, false);
    const GeomAbs_SurfaceType type = surface.GetType();
    if (type != GeomAbs_Plane && type != GeomAbs_Cylinder && type != GeomAbs_SurfaceOfExtrusion)
        return {};
    // Taken forward, the edges run around the surface's own normal. The face's real direction is
    // applied once, at the end.
    const TopoDS_Face forward = TopoDS::Face(face.Oriented(TopAbs_FORWARD));
    double sum = 0;
    for (TopExp_Explorer it(forward, TopAbs_EDGE); it.More(); it.Next()) {
        const TopoDS_Edge& edge = TopoDS::Edge(it.Current());
        if (edge.Orientation() != TopAbs_FORWARD && edge.Orientation() != TopAbs_REVERSED)
            continue; // lies within the face
        const BRepAdaptor_Curve2d curve(edge, forward);
        // The integrand -v f(u) u'(t). At v = 0 the surface gives c(u) and its derivatives c' and
        // d. For a unit square at height 3 above the point, f is 3; only the side at v = 1, run
        // backwards, counts and gives 3, three times the cone's volume of 1.
        const auto slope = [&](double t) {
            gp_Pnt2d place;
            gp_Vec2d along;
            curve.D1(t, place, along);
            gp_Pnt point;
            gp_Vec u, v;
            surface.D1(place.X(), 0, point, u, v);
            return -place.Y() * along.X() * gp_Vec(from, point).Dot(u.Crossed(v));
        };
        // Gauss integration needs a smooth integrand, so the curve is cut wherever its second
        // derivative may jump.
        TColStd_Array1OfReal ends(1, curve.NbIntervals(GeomAbs_C2) + 1);
        curve.Intervals(ends, GeomAbs_C2);
        // On a plane f is constant, so a straight edge gives a linear integrand and one piece is
        // exact. On a cylinder f can vary with the angle even along a straight curve, hence the
        // finer division.
        const int pieces = type == GeomAbs_Plane && curve.GetType() == GeomAbs_Line ? 1 : 8;
        double length = 0;
        for (int i = 1; i < ends.Upper(); ++i)
            for (int k = 0; k < pieces; ++k) {
                const double step = (ends(i + 1) - ends(i)) / pieces, begin = ends(i) + k * step;
                length += boost::math::quadrature::gauss<double, 7>::integrate(slope, begin, begin + step);
            }
        // The curve is run in its own direction, whatever the edge's orientation, so a reversed
        // edge counts negatively.
        sum += edge.Orientation() == TopAbs_REVERSED ? -length : length;
    }
    return face.Orientation() == TopAbs_REVERSED ? -sum : sum;
}

// The volume within closed shells, all of whose faces are of that kind.
std::optional<double> sumOfCones(const TopoDS_Shape& placed)
{
    const TopoDS_Shape shape = placed.Located({}); // the engine moves every piece that it's asked for to its place
    // For a closed shell the sum doesn't depend on the point chosen. One on the shape itself keeps
    // the numbers small, however far the shape lies from the origin.
    const TopExp_Explorer vertex(shape, TopAbs_VERTEX);
    if (!vertex.More())
        return {};
    const gp_Pnt from = BRep_Tool::Pnt(TopoDS::Vertex(vertex.Current()));
    double sum = 0;
    // Signs do the work for voids, whose faces look into them: a cube of side 10 with a void of
    // side 2 gives 1000 - 8 = 992. Open shells add nothing, so a shape that has only those gives
    // 0.
    for (TopExp_Explorer shell(shape, TopAbs_SHELL); shell.More(); shell.Next()) {
        if (!BRep_Tool::IsClosed(shell.Current()))
            continue;
        for (TopExp_Explorer it(shell.Current(), TopAbs_FACE); it.More(); it.Next()) {
            const auto cone = getCone(TopoDS::Face(it.Current()), from);
            // One face of another kind leaves the whole shape to the engine.
            if (!cone)
                return {};
            sum += *cone;
        }
    }
    return sum / 3;
}

} // namespace

namespace engine {

TaggedShape ToShape(const MbFaceShell& shell)
try {
    TaggedShape result;
    // A shell that already holds an engine shape gives it back with its tags; otherwise it must
    // have polygons.
    if (shell.GetShape()) {
        result.shape = std::make_shared<TopoDS_Shape>(*shell.GetShape());
        for (size_t i = 0; i < shell.GetFacesCount(); ++i)
            result.tags.push_back(shell.GetTag(i));
        return result;
    }

    BRep_Builder builder;
    std::vector<TopoDS_Shape> faces, bodies;
    std::vector<MbFaceTag> tags;
    for (const MbPolygonShell& part : splitParts(*shell.GetPolygons())) {
        TopoDS_Solid solid;
        for (const MbPolygonShell& piece : splitParts(part, false)) { // the outside and its voids
            const TopoDS_Shell pieceShell = PolygonBuilder(piece).makeShell(faces);
            for (const MbPolygonShell::Face& face : piece.faces)
                tags.push_back(face.tag);
            // An open piece can't bound a solid and becomes a body of its own. The solid is made
            // only at the first closed piece, so a part without any leaves no empty solid behind.
            if (!pieceShell.Closed()) {
                bodies.push_back(pieceShell);
                continue;
            }
            if (solid.IsNull())
                builder.MakeSolid(solid);
            builder.Add(solid, pieceShell);
        }
        if (!solid.IsNull())
            bodies.push_back(solid);
    }
    const TopoDS_Shape shape = gather(bodies);
    // Open pieces enter the list of bodies before their part's solid. With six closed faces and
    // then an open one, the open face comes first in the shape, so tags[6] moves to place 0 and
    // tags[0] to place 1. The lookup ignores orientation.
    TopTools_IndexedMapOfShape order;
    TopExp::MapShapes(shape, TopAbs_FACE, order);
    result.tags.resize(order.Extent());
    for (size_t i = 0; i < faces.size(); ++i)
        result.tags[order.FindIndex(faces[i]) - 1] = tags[i];
    result.shape = std::make_shared<TopoDS_Shape>(shape);
    return result;
} catch (const Standard_Failure& failure) {
    Rethrow(failure);
}

std::optional<MbPolygonShell> ReadPolygons(const TopoDS_Shape& shape, const std::vector<MbFaceTag>& tags)
try {
    for (TopExp_Explorer it(shape, TopAbs_FACE); it.More(); it.Next())
        if (BRepAdaptor_Surface(TopoDS::Face(it.Current()), false).GetType() != GeomAbs_Plane)
            return {};
    for (TopExp_Explorer it(shape, TopAbs_EDGE); it.More(); it.Next())
        if (BRepAdaptor_Curve(TopoDS::Edge(it.Current())).GetType() != GeomAbs_Line)
            return {};
    auto facets = CalculateQuickFacets(shape, {});
    if (!facets)
        return {};
    // Tag i goes to polygon i, which counts on one polygon for each face in the engine's order.
    // Missing tags leave the remaining polygons as they are.
    for (size_t i = 0; i < std::min(tags.size(), facets->polygons.faces.size()); ++i)
        facets->polygons.faces[i].tag = tags[i];
    return std::move(facets->polygons);
} catch (const Standard_Failure& failure) {
    Rethrow(failure);
}

std::vector<TopoDS_Shape> ListBodies(const TopoDS_Shape& shape)
{
    std::vector<TopoDS_Shape> bodies;
    for (TopExp_Explorer it(shape, TopAbs_SOLID); it.More(); it.Next())
        bodies.push_back(it.Current());
    // The last argument skips shells inside solids, and below it skips faces inside shells, so
    // nothing is listed twice.
    for (TopExp_Explorer it(shape, TopAbs_SHELL, TopAbs_SOLID); it.More(); it.Next())
        bodies.push_back(it.Current());
    for (TopExp_Explorer it(shape, TopAbs_FACE, TopAbs_SHELL); it.More(); it.Next())
        bodies.push_back(it.Current());
    return bodies;
}

std::vector<TopoDS_Wire> ListWires(const TopoDS_Face& face)
{
    const TopoDS_Wire outer = BRepTools::OuterWire(face);
    std::vector<TopoDS_Wire> wires;
    if (!outer.IsNull())
        wires.push_back(outer);
    // The outer wire is already in front; IsSame finds it here whatever its orientation.
    for (TopoDS_Iterator it(face); it.More(); it.Next())
        if (it.Value().ShapeType() == TopAbs_WIRE && !it.Value().IsSame(outer))
            wires.push_back(TopoDS::Wire(it.Value()));
    return wires;
}

SPtr<MbFaceShell> Sew(const std::vector<TopoDS_Shape>& faces, const std::vector<MbFaceTag>& tags, double tolerance)
{
    BRepBuilderAPI_Sewing sewing(tolerance);
    for (const TopoDS_Shape& face : faces)
        sewing.Add(face);
    sewing.Perform();

    std::vector<TopoDS_Shape> bodies = ListBodies(sewing.SewedShape());
    BRep_Builder builder;
    // The body is replaced in place, so the order stays. A new solid may be inside out, as sewing
    // only makes its faces agree with each other; OrientClosedSolid then turns it.
    for (TopoDS_Shape& body : bodies)
        if (body.ShapeType() == TopAbs_SHELL && BRep_Tool::IsClosed(body)) {
            TopoDS_Solid solid;
            builder.MakeSolid(solid);
            builder.Add(solid, body);
            BRepLib::OrientClosedSolid(solid);
            body = solid;
        }
    const TopoDS_Shape shape = gather(bodies);
    TopTools_IndexedMapOfShape order;
    TopExp::MapShapes(shape, TopAbs_FACE, order);
    std::vector<MbFaceTag> sewnTags(order.Extent());
    // Sewing may replace a face, so its successor is looked up. Index 0 means that the face is not
    // in the result, and its tag is dropped. There may be no more tags than faces; with none, the
    // sewn faces get default tags.
    for (size_t i = 0; i < tags.size(); ++i)
        if (const int index = order.FindIndex(sewing.IsModified(faces[i]) ? sewing.Modified(faces[i]) : faces[i]);
            index > 0)
            sewnTags[index - 1] = tags[i];
    return new MbFaceShell(shape, std::move(sewnTags));
}

SPtr<MbFaceShell> Try(const std::function<SPtr<MbFaceShell>()>& operation)
{
    try {
        // Standard_Failure is no std::exception, so each needs its own handler. What Rethrow has
        // converted, for instance in GetVolume, arrives at the second.
        return operation();
    } catch (const Standard_Failure& failure) {
        LOG(INFO) << "The modelling engine gave up: " << failure.DynamicType()->Name() << " "
                  << failure.GetMessageString();
    } catch (const std::exception& failure) {
        LOG(INFO) << "The modelling engine gave up: " << failure.what();
    }
    return nullptr;
}

void Rethrow(const Standard_Failure& failure)
{
    throw std::runtime_error(std::string("The modelling engine gave up: ") + failure.DynamicType()->Name() + " " +
                             failure.GetMessageString());
}

SPtr<MbFaceShell> ToOutwardBody(const TopoDS_Shape& shape)
{
    // The sign tells the direction: a cube of side 2 that looks inwards measures -8 and is
    // reversed.
    const double volume = GetVolume(shape);
    return volume == 0 ? nullptr : new MbFaceShell(volume > 0 ? shape : shape.Reversed());
}

// Writes to the edges although the shape is const: shapes are handles to shared data, so others
// that use these edges get the curves too. An edge between two planes needs one for each, hence
// the visit from every face.
void AddPlaneCurves(const TopoDS_Shape& shape)
{
    for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next())
        for (TopExp_Explorer edge(face.Current(), TopAbs_EDGE); edge.More(); edge.Next())
            BRepLib::BuildPCurveForEdgeOnPlane(TopoDS::Edge(edge.Current()), TopoDS::Face(face.Current()));
}

bool IsValid(const TopoDS_Shape& shape)
{
    return !shape.IsNull() && BRepCheck_Analyzer(shape).IsValid();
}

double GetVolume(const TopoDS_Shape& shape, MbCartPoint3D* centre)
try {
    // The sum of cones finds no centre, so a caller who wants one goes to the engine.
    if (const auto volume = centre ? std::nullopt : sumOfCones(shape))
        return *volume;
    // The engine's quick way is exact for planes, cylinders and their kin, but off by a percent for splines.
    bool isExact = true;
    for (TopExp_Explorer it(shape, TopAbs_FACE); it.More() && isExact; it.Next())
        switch (BRepAdaptor_Surface(TopoDS::Face(it.Current()), false).GetType()) {
        case GeomAbs_BezierSurface:
        case GeomAbs_BSplineSurface:
        case GeomAbs_OffsetSurface:
        case GeomAbs_OtherSurface:
            isExact = false;
            break;
        default:
            break;
        }
    GProp_GProps properties;
    // Both calls leave out open shells, as sumOfCones does. The second refines its integral until
    // the relative error is about 1e-5, which takes longer.
    if (isExact)
        BRepGProp::VolumeProperties(shape, properties, true);
    else
        BRepGProp::VolumeProperties(shape, properties, 1e-5, true);
    if (centre)
        *centre = FromPoint(properties.CentreOfMass());
    return properties.Mass();
} catch (const Standard_Failure& failure) {
    Rethrow(failure);
}

double GetArea(const TopoDS_Shape& shape)
try {
    GProp_GProps properties;
    // Open shells and loose faces count here, unlike in GetVolume.
    BRepGProp::SurfaceProperties(shape, properties);
    return properties.Mass();
} catch (const Standard_Failure& failure) {
    Rethrow(failure);
}

} // namespace engine
