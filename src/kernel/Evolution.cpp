#include "kernel/Arc.h"
#include "kernel/Arc3D.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "kernel/SweptFigure.h"

#include <BRepOffsetAPI_MakePipeShell.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Shell.hxx>
#include <TopoDS_Solid.hxx>
#include <TopoDS_Wire.hxx>

namespace {

using Index = MbPolygonShell::Index;
using Segments = std::vector<SPtr<MbCurve3D>>;

// The engine takes some ms for each corner. Ways with more straight pieces than this, which files have in place of
// arcs, go without it, even if the figure then overlaps itself a little at the inside of sharp bends.
constexpr size_t ManyPieces = 6;

// The engine takes lines and circles round a corner, but neither ellipses nor free curves.
bool canTurnCorners(const std::vector<Figure>& figures)
{
    for (const Figure& figure : figures)
        for (const FigureLoop& loop : figure)
            for (const SPtr<MbCurve>& segment : loop.contour->GetSegments()) {
                const auto* arc = dynamic_cast<const MbArc*>(segment.get());
                if (arc ? !arc->IsCircle() : !segment->IsStraight())
                    return false;
            }
    return true;
}

// The pieces of a curve that have a length.
Segments listSegments(const MbCurve3D& way)
{
    Segments segments;
    if (const auto* contour = dynamic_cast<const MbContour3D*>(&way))
        segments = contour->GetSegments();
    else
        segments.push_back(way.Duplicate());
    std::erase_if(segments, [](const SPtr<MbCurve3D>& segment) { return segment->IsDegenerate(); });
    return segments;
}

const MbArc3D* asCircle(const MbCurve3D& curve)
{
    const auto* arc = dynamic_cast<const MbArc3D*>(&curve);
    return arc && arc->IsCircle() ? arc : nullptr;
}

// A figure of straight segments along straight pieces. At each corner its points go on to the plane halfway between
// both directions, so all faces stay flat. Nothing when the way turns back on itself, or when a piece is too short for
// the figure to get round its corner and must not overlap itself there.
std::optional<MbPolygonShell> makeMitred(const std::vector<Figure>& figures, const MbPlacement3D& placement,
                                         const Segments& segments, bool isClosed, bool mayOverlap)
{
    const size_t count = segments.size();
    std::vector<MbVector3D> directions;
    for (const SPtr<MbCurve3D>& segment : segments)
        directions.push_back(segment->GetLimitTangent(1));

    MbPolygonShell body;
    for (const Figure& figure : figures) {
        std::vector<std::vector<Index>> firstCap, lastCap;
        for (const FigureLoop& loop : figure) {
            const auto size = Index(loop.points.size()), first = Index(body.points.size());
            // Ring i stands where segment i begins.
            const Index rings = Index(count + !isClosed);
            for (Index ring = 0; ring < rings; ++ring) {
                const MbVector3D along = directions[ring == 0 ? 0 : ring - 1];
                MbVector3D normal = along;
                if (ring > 0 && ring < count)
                    normal += directions[ring];
                else if (ring == 0 && isClosed)
                    normal += directions[count - 1];
                if (along * normal < 0.05) // nearly straight back
                    return {};
                const MbCartPoint3D origin =
                    segments[std::min(size_t(ring), count - 1)]->GetLimitPoint(ring < count ? 1 : 2);
                for (Index i = 0; i < size; ++i) {
                    if (ring == 0 && !isClosed) {
                        body.points.push_back(placement.PointOn(loop.points[i]));
                        continue;
                    }
                    const MbCartPoint3D from =
                        ring == 0 ? placement.PointOn(loop.points[i]) : body.points[first + (ring - 1) * size + i];
                    const double step = (origin - from) * normal / (along * normal);
                    if (ring > 0 && step <= Math::LengthEps && !mayOverlap)
                        return {};
                    body.points.push_back(from + along * step);
                }
            }
            for (Index ring = 0; ring < count; ++ring) {
                const Index from = first + ring * size, to = first + (ring + 1) % rings * size;
                for (Index i = 0; i < size; ++i)
                    body.AddFace({from + i, from + (i + 1) % size, to + (i + 1) % size, to + i});
            }
            std::vector<Index>&down = firstCap.emplace_back(), &up = lastCap.emplace_back();
            for (Index i = 0; i < size; ++i) {
                down.push_back(first + size - 1 - i);
                up.push_back(first + (rings - 1) * size + i);
            }
        }
        if (!isClosed)
            for (const auto& cap : {firstCap, lastCap})
                for (size_t i = 0; i < cap.size(); ++i)
                    i == 0 ? void(body.AddFace(cap[i])) : body.AddHole(cap[i]);
    }
    if (placement.Normal() * directions[0] < 0)
        body.Invert();
    return body;
}

// A figure along lines and arcs that run into each other smoothly: each piece is swept from the end face of the one
// before, and the faces between the pieces are left out.
TopoDS_Shape sweepPieces(const TopoDS_Face& start, const Segments& segments)
{
    BRep_Builder builder;
    TopoDS_Shell shell;
    builder.MakeShell(shell);
    TopoDS_Shape section = start;
    for (size_t i = 0; i < segments.size(); ++i) {
        TopoDS_Shape piece, first, last;
        if (const MbArc3D* arc = asCircle(*segments[i])) {
            const gp_Ax1 axis(engine::ToPoint(arc->GetCentre()), engine::ToDirection(arc->GetPlacement().GetAxisZ()));
            BRepPrimAPI_MakeRevol sweep(section, axis, arc->GetAngle());
            piece = sweep.Shape();
            first = sweep.FirstShape();
            last = sweep.LastShape();
        } else {
            const MbVector3D step = segments[i]->GetLimitPoint(2) - segments[i]->GetLimitPoint(1);
            BRepPrimAPI_MakePrism sweep(section, engine::ToVector(step));
            piece = sweep.Shape();
            first = sweep.FirstShape();
            last = sweep.LastShape();
        }
        for (TopExp_Explorer it(piece, TopAbs_FACE); it.More(); it.Next())
            if ((i == 0 || !it.Current().IsSame(first)) && (i + 1 == segments.size() || !it.Current().IsSame(last)))
                builder.Add(shell, it.Current());
        section = last.Oriented(section.Orientation());
    }
    shell.Closed(true);
    TopoDS_Solid solid;
    builder.MakeSolid(solid);
    builder.Add(solid, shell);
    return solid;
}

// Any other way: the outside and the holes go along it one by one, then the holes are taken out.
SPtr<MbSolid> sweepLoops(const Figure& figure, const MbPlacement3D& placement, const MbCurve3D& way)
{
    std::vector<SPtr<MbSolid>> pipes;
    for (const FigureLoop& loop : figure) {
        const SPtr<MbFaceShell> pipe = engine::Try([&]() -> SPtr<MbFaceShell> {
            BRepOffsetAPI_MakePipeShell maker(engine::ToWire(way));
            maker.SetTransitionMode(BRepBuilderAPI_RightCorner);
            maker.Add(engine::ToWire(*MakeCurve3D(*loop.contour, placement)));
            maker.Build();
            if (!maker.IsDone() || !maker.MakeSolid())
                return nullptr;
            return engine::ToOutwardBody(maker.Shape());
        });
        if (!pipe)
            return nullptr;
        pipes.emplace_back(new MbSolid(pipe));
    }
    return UnionResult(*pipes[0], std::span(pipes).subspan(1), bo_Difference);
}

} // namespace

SPtr<MbSolid> EvolutionSolid(const MbSweptData& data, const MbCurve3D& way)
{
    const Segments segments = listSegments(way);
    if (segments.empty())
        return nullptr;
    if (segments.size() == 1) {
        const MbCurve3D& only = *segments[0];
        if (only.IsStraight()) {
            const MbVector3D along = only.GetLimitPoint(2) - only.GetLimitPoint(1);
            return ExtrusionSolid(data, along, {along.Length(), 0});
        }
        if (const MbArc3D* arc = asCircle(only))
            return RevolutionSolid(data, MbAxis3D(arc->GetCentre(), arc->GetPlacement().GetAxisZ()),
                                   {arc->GetAngle(), 0});
    }

    const std::vector<Figure> figures = arrangeFigures(data.contours);
    if (figures.empty())
        return nullptr;
    const bool isClosed = way.IsClosed();
    const auto isLine = [](const SPtr<MbCurve3D>& segment) { return segment->IsStraight(); };
    if ((isStraight(figures) || !canTurnCorners(figures)) && std::all_of(segments.begin(), segments.end(), isLine))
        if (auto body = makeMitred(figures, data.placement, segments, isClosed, segments.size() > ManyPieces))
            return new MbSolid(std::move(*body));

    const bool isSmooth = !isClosed && MbContour3D(segments).IsSmoothConnected() &&
                          std::all_of(segments.begin(), segments.end(),
                                      [&](auto& segment) { return isLine(segment) || asCircle(*segment); });
    std::vector<SPtr<MbSolid>> bodies;
    for (const Figure& figure : figures) {
        SPtr<MbSolid> body;
        if (isSmooth) {
            const SPtr<MbFaceShell> shell = engine::Try(
                [&] { return engine::ToOutwardBody(sweepPieces(engine::ToFace(figure, data.placement), segments)); });
            if (shell)
                body = new MbSolid(shell);
        }
        if (!body)
            body = sweepLoops(figure, data.placement, way);
        if (!body)
            return nullptr;
        bodies.push_back(std::move(body));
    }
    return AggregateSolids(bodies);
}

SPtr<MbSolid> MitredSolid(const MbSweptData& data, const MbContour3D& way)
{
    const Segments segments = listSegments(way);
    const std::vector<Figure> figures = arrangeFigures(data.contours);
    if (segments.empty() || figures.empty())
        return nullptr;
    auto body = makeMitred(figures, data.placement, segments, way.IsClosed(), true);
    return body ? SPtr<MbSolid>(new MbSolid(std::move(*body))) : nullptr;
}

SPtr<MbSolid> SweptDiskSolid(double radius, double innerRadius, const MbCurve3D& way)
{
    if (radius <= Math::LengthEps || innerRadius >= radius || way.IsDegenerate())
        return nullptr;
    const MbPlacement3D start(way.GetLimitPoint(1), way.GetLimitTangent(1));
    std::vector<SPtr<MbContour>> circles;
    for (const double r : {radius, innerRadius})
        if (r > Math::LengthEps)
            circles.emplace_back(new MbContour(SPtr<MbCurve>(new MbArc(r))));
    SPtr<MbSolid> solid = EvolutionSolid({start, std::move(circles)}, way);
    if (solid)
        solid->SetDiskSweep(MbDiskSweep{way.Duplicate(), radius, std::max(innerRadius, 0.0)});
    return solid;
}
