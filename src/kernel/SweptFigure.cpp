#include "kernel/SweptFigure.h"

#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Engine.h"
#include "kernel/PlaneRegion.h"
#include "kernel/Triangulation.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRep_Builder.hxx>
#include <Geom_Curve.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Vertex.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Pln.hxx>

std::vector<Figure> arrangeFigures(const std::vector<SPtr<MbContour>>& contours)
{
    std::vector<FigureLoop> loops;
    for (const SPtr<MbContour>& contour : contours) {
        if (!contour || contour->GetSegmentsCount() == 0)
            continue;
        FigureLoop loop{contour->Duplicate(), CalculatePolygon(*contour), 0};
        loop.contour->CloseByLineSeg();
        const double area = getSignedArea(loop.points);
        loop.area = std::abs(area);
        if (!(loop.area > Math::LengthEps && loop.area < MB_MAXDOUBLE)) // no number, either
            continue;
        if (area < 0) {
            loop.contour->Inverse();
            std::reverse(loop.points.begin(), loop.points.end());
        }
        loops.push_back(std::move(loop));
    }
    std::stable_sort(loops.begin(), loops.end(),
                     [](const FigureLoop& a, const FigureLoop& b) { return a.area > b.area; });

    constexpr size_t none = size_t(-1);
    std::vector<Figure> figures;
    std::vector<size_t> figureOf; // of outlines; none for holes
    for (size_t i = 0; i < loops.size(); ++i) {
        const MbCartPoint probe = (loops[i].points[0] + loops[i].points[1]) * 0.5;
        size_t around = none;
        for (size_t j = 0; j < i; ++j)
            if (isInside(probe, loops[j].points))
                around = j;
        if (around != none && figureOf[around] != none) {
            FigureLoop hole = loops[i];
            hole.contour->Inverse();
            std::reverse(hole.points.begin(), hole.points.end());
            figures[figureOf[around]].push_back(std::move(hole));
            figureOf.push_back(none);
        } else {
            figureOf.push_back(figures.size());
            figures.push_back({loops[i]});
        }
    }
    return figures;
}

bool isStraight(const std::vector<Figure>& figures)
{
    for (const Figure& figure : figures)
        for (const FigureLoop& loop : figure)
            if (loop.contour->IsAnyCurvilinear())
                return false;
    return true;
}

namespace engine {

TopoDS_Wire ToWire(const MbCurve3D& curve)
{
    std::vector<SPtr<MbCurve3D>> segments;
    if (const auto* contour = dynamic_cast<const MbContour3D*>(&curve))
        segments = contour->GetSegments();
    else
        segments.push_back(curve.Duplicate());
    std::erase_if(segments, [](const SPtr<MbCurve3D>& segment) { return segment->IsDegenerate(); });

    constexpr double gap = Math::bodyPrecision;
    BRep_Builder builder;
    const auto makeVertex = [&](const MbCartPoint3D& p) {
        TopoDS_Vertex vertex;
        builder.MakeVertex(vertex, ToPoint(p), gap);
        return vertex;
    };
    TopoDS_Wire wire;
    builder.MakeWire(wire);
    if (segments.empty())
        return wire;
    const bool isClosed = segments.back()->GetLimitPoint(2).IsSame(segments.front()->GetLimitPoint(1), gap);
    const TopoDS_Vertex first = makeVertex(segments.front()->GetLimitPoint(1));
    TopoDS_Vertex from = first;
    for (size_t i = 0; i < segments.size(); ++i) {
        const TopoDS_Vertex to =
            isClosed && i + 1 == segments.size() ? first : makeVertex(segments[i]->GetLimitPoint(2));
        double begin = 0, end = 0;
        const Handle(Geom_Curve) geometry = engine::ToEngine(*segments[i], begin, end);
        if (geometry.IsNull()) // the engine would crash
            throw std::invalid_argument("A segment of a contour can't be an edge");
        BRepBuilderAPI_MakeEdge edge(geometry, from, to, begin, end);
        builder.Add(wire, edge.Edge());
        from = to;
    }
    wire.Closed(isClosed);
    return wire;
}

TopoDS_Face ToFace(const Figure& figure, const MbPlacement3D& placement)
{
    const MbVector3D normal = placement.Normal();
    const gp_Pln plane(ToPoint(placement.GetOrigin()), ToDirection(normal));
    // The engine is to look which side of the outline is inside only where the placement mirrors it.
    BRepBuilderAPI_MakeFace face(plane, ToWire(*MakeCurve3D(*figure[0].contour, placement)), placement.IsLeft());
    for (size_t i = 1; i < figure.size(); ++i)
        face.Add(ToWire(*MakeCurve3D(*figure[i].contour, placement)));
    return face.Face();
}

} // namespace engine
