#include "kernel/Sweep.h"

#include "kernel/Arc3D.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"
#include "kernel/Triangulation.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepOffsetAPI_MakePipeShell.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <BRep_Builder.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Pln.hxx>

#include <numbers>

namespace {

using Index = MbPolygonShell::Index;

// A closed contour and its corners, which run counter-clockwise for an outline and clockwise for a hole.
struct Loop
{
    SPtr<MbContour> contour;
    std::vector<MbCartPoint> points;
    double area = 0; // never negative
};

// An outline and its holes.
using Figure = std::vector<Loop>;

double signedArea(const std::vector<MbCartPoint>& points)
{
    double sum = 0;
    for (size_t i = 2; i < points.size(); ++i)
        sum += (points[i - 1] - points[0]) | (points[i] - points[0]);
    return sum / 2;
}

bool isInside(const MbCartPoint& p, const std::vector<MbCartPoint>& loop)
{
    bool inside = false;
    MbCartPoint a = loop.back();
    for (const MbCartPoint& b : loop) {
        if ((a.y <= p.y) != (b.y <= p.y) && a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x) > p.x)
            inside = !inside;
        a = b;
    }
    return inside;
}

// Finds out from the geometry which contours are outlines and which are holes of which.
std::vector<Figure> arrange(const std::vector<SPtr<MbContour>>& contours)
{
    std::vector<Loop> loops;
    for (const SPtr<MbContour>& contour : contours) {
        if (!contour || contour->GetSegmentsCount() == 0)
            continue;
        Loop loop{contour->Duplicate(), CalculatePolygon(*contour), 0};
        loop.contour->CloseByLineSeg();
        const double area = signedArea(loop.points);
        loop.area = std::abs(area);
        if (loop.area <= Math::LengthEps)
            continue;
        if (area < 0) {
            loop.contour->Inverse();
            std::reverse(loop.points.begin(), loop.points.end());
        }
        loops.push_back(std::move(loop));
    }
    std::stable_sort(loops.begin(), loops.end(), [](const Loop& a, const Loop& b) { return a.area > b.area; });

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
            Loop hole = loops[i];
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
        for (const Loop& loop : figure)
            if (loop.contour->IsAnyCurvilinear())
                return false;
    return true;
}

// The prism between two copies of the figure.
MbPolygonShell makePrism(const std::vector<Figure>& figures, const MbPlacement3D& bottom, const MbVector3D& way)
{
    MbPolygonShell prism;
    for (const Figure& figure : figures) {
        std::vector<std::vector<Index>> lower, upper;
        for (const Loop& loop : figure) {
            const auto first = Index(prism.points.size()), count = Index(loop.points.size());
            for (const MbCartPoint& p : loop.points)
                prism.points.push_back(bottom.PointOn(p));
            for (const MbCartPoint& p : loop.points)
                prism.points.push_back(bottom.PointOn(p) + way);
            std::vector<Index>&down = lower.emplace_back(), &up = upper.emplace_back();
            for (Index i = 0; i < count; ++i) {
                down.push_back(first + count - 1 - i);
                up.push_back(first + count + i);
            }
        }
        for (const auto& side : {lower, upper})
            for (size_t i = 0; i < side.size(); ++i)
                i == 0 ? void(prism.AddFace(side[i])) : prism.AddHole(side[i]);
        for (size_t loop = 0; loop < figure.size(); ++loop) {
            const auto count = Index(figure[loop].points.size()), first = upper[loop][0] - count;
            for (Index i = 0; i < count; ++i) {
                const Index next = (i + 1) % count;
                prism.AddFace({first + i, first + next, first + count + next, first + count + i});
            }
        }
    }
    if (bottom.Normal() * way < 0)
        prism.Invert();
    return prism;
}

gp_Pnt toPoint(const MbCartPoint3D& p)
{
    return {p.x, p.y, p.z};
}
gp_Vec toVector(const MbVector3D& v)
{
    return {v.x, v.y, v.z};
}

// The edges of a curve in a row; neighbours share their vertices, also over the small gaps that a contour may have.
TopoDS_Wire makeWire(const MbCurve3D& curve)
{
    std::vector<SPtr<MbCurve3D>> segments;
    if (const auto* contour = dynamic_cast<const MbContour3D*>(&curve))
        segments = contour->GetSegments();
    else
        segments.push_back(curve.Duplicate());
    std::erase_if(segments, [](const SPtr<MbCurve3D>& segment) { return segment->IsDegenerate(); });

    constexpr double gap = 1e-3;
    BRep_Builder builder;
    const auto makeVertex = [&](const MbCartPoint3D& p) {
        TopoDS_Vertex vertex;
        builder.MakeVertex(vertex, toPoint(p), gap);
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
        BRepBuilderAPI_MakeEdge edge(geometry, from, to, begin, end);
        builder.Add(wire, edge.Edge());
        from = to;
    }
    wire.Closed(isClosed);
    return wire;
}

TopoDS_Face makeFace(const Figure& figure, const MbPlacement3D& placement)
{
    const MbVector3D normal = placement.Normal();
    const gp_Pln plane(toPoint(placement.GetOrigin()), gp_Dir(toVector(normal)));
    BRepBuilderAPI_MakeFace face(plane, makeWire(*MakeCurve3D(*figure[0].contour, placement)), true);
    for (size_t i = 1; i < figure.size(); ++i)
        face.Add(makeWire(*MakeCurve3D(*figure[i].contour, placement)));
    return face.Face();
}

// Sweeps every part of a figure with the engine.
template <class Sweep>
SPtr<MbSolid> sweepFaces(const std::vector<Figure>& figures, const MbPlacement3D& placement, Sweep sweep)
{
    const SPtr<MbFaceShell> shell = engine::Try([&]() -> SPtr<MbFaceShell> {
        BRep_Builder builder;
        TopoDS_Compound all;
        builder.MakeCompound(all);
        TopoDS_Shape body;
        for (const Figure& figure : figures) {
            body = sweep(makeFace(figure, placement));
            const double volume = engine::GetVolume(body);
            if (volume == 0)
                return nullptr;
            if (volume < 0)
                body.Reverse();
            builder.Add(all, body);
        }
        return new MbFaceShell(figures.size() == 1 ? body : TopoDS_Shape(all));
    });
    return shell ? new MbSolid(shell) : nullptr;
}

} // namespace

MbSweptData::MbSweptData(const MbPlacement3D& place, SPtr<MbContour> contour)
    : placement(place), contours(1, std::move(contour))
{}
MbSweptData::MbSweptData(const MbPlacement3D& place, std::vector<SPtr<MbContour>> figure)
    : placement(place), contours(std::move(figure))
{}
MbSweptData::MbSweptData(const MbPlacement3D& place, const MbRegion& region)
    : placement(place), contours(region.GetContours())
{}
MbSweptData::~MbSweptData() = default;

SPtr<MbSolid> ExtrusionSolid(const MbSweptData& data, const MbVector3D& direction, const ExtrusionValues& values)
{
    MbVector3D unit = direction;
    unit.Normalize();
    const MbVector3D way = unit * (values.forward + values.backward);
    if (std::abs(way * data.placement.Normal()) <= Math::LengthEps)
        return nullptr;
    const std::vector<Figure> figures = arrange(data.contours);
    if (figures.empty())
        return nullptr;

    MbPlacement3D placement = data.placement;
    placement.Move(unit * -values.backward);
    if (isStraight(figures))
        return new MbSolid(makePrism(figures, placement, way));
    return sweepFaces(figures, placement,
                      [&](const TopoDS_Face& face) { return BRepPrimAPI_MakePrism(face, toVector(way)).Shape(); });
}

SPtr<MbSolid> RevolutionSolid(const MbSweptData& data, const MbAxis3D& axis, const RevolutionValues& values)
{
    const double start = std::min(-values.backward, values.forward);
    const double angle = std::min(std::abs(values.forward + values.backward), 2 * std::numbers::pi);
    const std::vector<Figure> figures = arrange(data.contours);
    if (figures.empty() || angle <= Math::AngleEps || axis.direction.IsZero())
        return nullptr;

    MbPlacement3D placement = data.placement;
    placement.Rotate(axis, start);
    const gp_Ax1 turn(toPoint(axis.origin), gp_Dir(toVector(axis.direction)));
    const bool isFull = angle >= 2 * std::numbers::pi - Math::AngleEps;
    return sweepFaces(figures, placement, [&](const TopoDS_Face& face) {
        return isFull ? BRepPrimAPI_MakeRevol(face, turn).Shape() : BRepPrimAPI_MakeRevol(face, turn, angle).Shape();
    });
}

SPtr<MbSolid> EvolutionSolid(const MbSweptData& data, const MbCurve3D& way)
{
    if (way.IsDegenerate())
        return nullptr;
    if (way.IsStraight()) {
        const MbVector3D along = way.GetLimitPoint(2) - way.GetLimitPoint(1);
        return ExtrusionSolid(data, along, {along.Length(), 0});
    }
    if (const auto* contour = dynamic_cast<const MbContour3D*>(&way); contour && contour->GetSegmentsCount() == 1)
        return EvolutionSolid(data, *contour->GetSegment(0));
    if (const auto* arc = dynamic_cast<const MbArc3D*>(&way); arc && arc->IsCircle())
        return RevolutionSolid(data, MbAxis3D(arc->GetCentre(), arc->GetPlacement().GetAxisZ()), {arc->GetAngle(), 0});

    const std::vector<Figure> figures = arrange(data.contours);
    if (figures.empty())
        return nullptr;
    // The outside and the holes go along the way one by one; then the holes are taken out.
    SPtr<MbSolid> result;
    for (const Figure& figure : figures) {
        std::vector<SPtr<MbSolid>> pipes;
        for (const Loop& loop : figure) {
            const SPtr<MbFaceShell> pipe = engine::Try([&]() -> SPtr<MbFaceShell> {
                BRepOffsetAPI_MakePipeShell maker(makeWire(way));
                maker.SetTransitionMode(BRepBuilderAPI_RightCorner);
                maker.Add(makeWire(*MakeCurve3D(*loop.contour, data.placement)));
                maker.Build();
                if (!maker.IsDone() || !maker.MakeSolid())
                    return nullptr;
                TopoDS_Shape body = maker.Shape();
                if (engine::GetVolume(body) < 0)
                    body.Reverse();
                return new MbFaceShell(body);
            });
            if (!pipe)
                return nullptr;
            pipes.emplace_back(new MbSolid(pipe));
        }
        SPtr<MbSolid> body = UnionResult(*pipes[0], std::span(pipes).subspan(1), bo_Difference);
        if (!body)
            return nullptr;
        result = result ? AggregateSolids(std::vector{result, body}) : body;
    }
    return result;
}

SPtr<MbSolid> SweptDiskSolid(double radius, double innerRadius, const MbCurve3D& way)
{
    if (radius <= Math::LengthEps || innerRadius >= radius || way.IsDegenerate())
        return nullptr;
    const MbPlacement3D start(way.GetLimitPoint(1), way.GetLimitTangent(1));
    std::vector<SPtr<MbContour>> circles{new MbContour(SPtr<MbCurve>(new MbArc(radius)))};
    if (innerRadius > Math::LengthEps)
        circles.emplace_back(new MbContour(SPtr<MbCurve>(new MbArc(innerRadius))));
    return EvolutionSolid({start, std::move(circles)}, way);
}

SPtr<MbSolid> SurfaceShell(const MbSurface& surface)
{
    const auto* bounded = dynamic_cast<const MbCurveBoundedSurface*>(&surface);
    const auto placement = surface.GetPlanePlacement();
    if (bounded && placement) {
        const std::vector<Figure> figures = arrange(bounded->GetContours());
        if (figures.empty())
            return nullptr;
        if (isStraight(figures)) {
            MbPolygonShell sheet;
            for (const Figure& figure : figures)
                for (size_t i = 0; i < figure.size(); ++i) {
                    std::vector<Index> corners;
                    for (const MbCartPoint& p : figure[i].points) {
                        corners.push_back(Index(sheet.points.size()));
                        sheet.points.push_back(placement->PointOn(p));
                    }
                    i == 0 ? void(sheet.AddFace(corners)) : sheet.AddHole(corners);
                }
            return new MbSolid(std::move(sheet));
        }
        const SPtr<MbFaceShell> shell =
            engine::Try([&]() -> SPtr<MbFaceShell> { return new MbFaceShell(makeFace(figures.front(), *placement)); });
        return shell ? new MbSolid(shell) : nullptr;
    }
    const SPtr<MbFaceShell> shell = engine::Try([&]() -> SPtr<MbFaceShell> {
        BRepBuilderAPI_MakeFace face(engine::ToEngine(surface), Math::LengthEps);
        return face.IsDone() ? new MbFaceShell(face.Face()) : nullptr;
    });
    return shell ? new MbSolid(shell) : nullptr;
}
