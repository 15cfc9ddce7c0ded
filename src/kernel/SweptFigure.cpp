/*
 * Sorts the loose contours of a sweep into outlines with their holes and builds the engine's wires
 * and faces from them. arrangeFigures works on copies and leaves each figure with its outline
 * first and the holes after it, turned the other way. ToFace relies on that order: it places each
 * loop in space and has ToWire make a row of edges of it, which share their vertices. isStraight
 * tells callers whether the figures consist of straight segments alone.
 */
#include "kernel/SweptFigure.h"

#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Engine.h"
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

namespace {

// Curve, corners and signed area must change together, because later code reads the sense of a
// loop from each of them.
void invert(FigureLoop& loop)
{
    loop.contour->Inverse();
    std::reverse(loop.points.begin(), loop.points.end());
    loop.area *= -1;
}

} // namespace

std::vector<Figure> arrangeFigures(const std::vector<SPtr<MbContour>>& contours)
{
    std::vector<FigureLoop> loops;
    for (const SPtr<MbContour>& contour : contours) {
        if (!contour || contour->GetSegmentsCount() == 0)
            continue;
        // The contour is duplicated because closing and inverting would otherwise change the
        // caller's own curve.
        FigureLoop loop{{CalculatePolygon(*contour)}, contour->Duplicate()};
        loop.contour->CloseByLineSeg();
        loop.area = getSignedArea(loop.points);
        if (loop.area < 0)
            invert(loop);
        // Comparisons with a NaN are false, so such an area drops the loop here as well.
        if (loop.area > Math::LengthEps && loop.area < MB_MAXDOUBLE) // else it may be no number, either
            loops.push_back(std::move(loop));
    }
    // With the largest first, a loop comes after those that can enclose it, so the search for what
    // lies around it needs only the loops before.
    std::stable_sort(loops.begin(), loops.end(),
                     [](const FigureLoop& a, const FigureLoop& b) { return a.area > b.area; });

    constexpr size_t none = size_t(-1);
    std::vector<Figure> figures;
    // Runs parallel to `loops`: one entry is added for each loop, so the index of the loop around
    // also finds its figure.
    std::vector<size_t> figureOf; // of outlines; none for holes
    for (const FigureLoop& loop : loops) {
        // Take nested squares with areas 100, 50 and 10. The first opens figure 0 and the second
        // becomes its hole, with the entry `none`. If the second is what is found around the
        // third, that entry makes the third an island, which opens figure 1.
        const FigureLoop* around = findAround(loop, std::span<const FigureLoop>(loops.data(), &loop));
        const size_t figure = around ? figureOf[around - loops.data()] : none;
        if (figure == none) {
            figureOf.push_back(figures.size());
            figures.push_back({loop});
        } else {
            figureOf.push_back(none);
            figures[figure].push_back(loop);
            invert(figures[figure].back());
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
    // When the ends meet within the gap, the last edge gets the first vertex itself and not a
    // second one at the same place. A single closed segment thus begins and ends at one vertex.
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
    // The low-level builder doesn't work out closedness by itself, so the flag is set by hand.
    wire.Closed(isClosed);
    return wire;
}

TopoDS_Face ToFace(const Figure& figure, const MbPlacement3D& placement)
{
    const MbVector3D normal = placement.Normal();
    const gp_Pln plane(ToPoint(placement.GetOrigin()), ToDirection(normal));
    // The engine is to look which side of the outline is inside only where the placement mirrors it.
    BRepBuilderAPI_MakeFace face(plane, ToWire(*MakeCurve3D(*figure[0].contour, placement)), placement.IsLeft());
    // The holes go in as they are turned, so they must already run against the outline.
    for (size_t i = 1; i < figure.size(); ++i)
        face.Add(ToWire(*MakeCurve3D(*figure[i].contour, placement)));
    return face.Face();
}

} // namespace engine
