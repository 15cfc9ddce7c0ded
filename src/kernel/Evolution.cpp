#include "kernel/Arc.h"
#include "kernel/Arc3D.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/Line3D.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "kernel/SweptFigure.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepOffsetAPI_MakePipe.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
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

// The engine cuts lines and circles at a corner at once, but takes a second for an ellipse or a free curve.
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

// Smaller turns, in radians, are no corners: the figure tilts with them.
constexpr double SmallestCorner = 2.5e-4;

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

// A figure along any other way without corners.
TopoDS_Shape sweepWhole(const TopoDS_Face& start, const MbCurve3D& way)
{
    return BRepOffsetAPI_MakePipe(engine::ToWire(way), start).Shape();
}

bool isCorner(const MbCurve3D& before, const MbCurve3D& after)
{
    return before.GetLimitTangent(2).Angle(after.GetLimitTangent(1)) > SmallestCorner;
}

// From the start of a segment to its end.
void carry(MbPlacement3D& placement, const MbCurve3D& segment)
{
    const MbVector3D from = segment.GetLimitTangent(1), to = segment.GetLimitTangent(2);
    const auto plane = segment.GetPlacement();
    MbVector3D axis = plane ? plane->GetAxisZ() : from | to;
    if (!segment.IsStraight() && !axis.IsZero()) {
        axis.Normalize();
        placement.Rotate(MbAxis3D(segment.GetLimitPoint(1), axis), std::atan2((from | to) * axis, from * to));
    }
    placement.Move(segment.GetLimitPoint(2) - segment.GetLimitPoint(1));
}

// One body of those that touch in some planes: without the faces there, if all others fit together.
SPtr<MbSolid> join(const std::vector<SPtr<MbSolid>>& bodies, const std::vector<MbPlacement3D>& planes)
{
    std::vector<TopoDS_Shape> faces;
    for (const SPtr<MbSolid>& body : bodies)
        for (TopExp_Explorer it(*engine::ToShape(*body->GetShell()).shape, TopAbs_FACE); it.More(); it.Next()) {
            const BRepAdaptor_Surface surface(TopoDS::Face(it.Current()));
            const auto holdsFace = [&](const MbPlacement3D& plane) {
                return engine::FromVector(surface.Plane().Axis().Direction()).Colinear(plane.Normal()) &&
                       plane.PointRelative(engine::FromPoint(surface.Plane().Location())) == 0;
            };
            if (surface.GetType() != GeomAbs_Plane || std::none_of(planes.begin(), planes.end(), holdsFace))
                faces.push_back(it.Current());
        }
    const SPtr<MbFaceShell> shell = engine::Try([&] { return engine::Sew(faces, {}, Math::bodyPrecision); });
    return shell && shell->IsClosed() ? SPtr<MbSolid>(new MbSolid(shell)) : AggregateSolids(bodies);
}

// How far a figure reaches from a point.
double getReach(const std::vector<Figure>& figures, const MbPlacement3D& placement, const MbCartPoint3D& from)
{
    double reach = 0;
    for (const Figure& figure : figures)
        for (const MbCartPoint& p : figure[0].points)
            reach = std::max(reach, placement.PointOn(p).DistanceToPoint(from));
    return reach;
}

// Lengthens a body that comes to a corner along one direction and goes on along another; what is too much of it.
struct Joint
{
    MbVector3D more;
    SPtr<MbSolid> rest;
};

Joint meet(const MbCartPoint3D& corner, const MbVector3D& along, const MbVector3D& other, double reach)
{
    const double length = reach * (std::tan(along.Angle(other) / 2) + 0.1), size = 2 * (reach + length);
    const MbCartPoint square[] = {{-size, -size}, {size, -size}, {size, size}, {-size, size}};
    const MbVector3D normal = along + other;
    return {along * length,
            ExtrusionSolid({MbPlacement3D(corner, normal), MbContour::Polyline(square, true)}, normal, {size})};
}

// A way with corners. At each the figure goes on straight on both sides, and the bodies end at the plane halfway
// between the directions. Null when the way turns back on itself.
SPtr<MbSolid> sweepAroundCorners(const MbSweptData& data, const std::vector<Figure>& figures, const Segments& segments,
                                 bool isClosed)
{
    const double reach = getReach(figures, data.placement, segments[0]->GetLimitPoint(1));
    const size_t count = segments.size();
    const bool endsInCorner = isClosed && isCorner(*segments.back(), *segments.front());
    std::vector<SPtr<MbSolid>> bodies;
    std::vector<MbPlacement3D> corners;
    MbPlacement3D placement = data.placement;
    for (size_t first = 0, next = 0; first < count; first = next) {
        Segments run;
        std::vector<SPtr<MbSolid>> rests;
        MbPlacement3D start = placement;
        if (first > 0 || endsInCorner) {
            const MbCartPoint3D corner = segments[first]->GetLimitPoint(1);
            const Joint joint = meet(corner, segments[first]->GetLimitTangent(1) * -1,
                                     segments[(first + count - 1) % count]->GetLimitTangent(2) * -1, reach);
            run.emplace_back(new MbLineSegment3D(corner + joint.more, corner));
            start.Move(joint.more);
            rests.push_back(joint.rest);
        }
        do {
            carry(placement, *segments[next]);
            run.push_back(segments[next++]);
        } while (next < count && !isCorner(*run.back(), *segments[next]));
        if (next < count || endsInCorner) {
            const MbCartPoint3D corner = run.back()->GetLimitPoint(2);
            const MbVector3D along = run.back()->GetLimitTangent(2), after = segments[next % count]->GetLimitTangent(1);
            if (along * (along + after) < 0.05) // nearly straight back
                return nullptr;
            const Joint joint = meet(corner, along, after, reach);
            run.emplace_back(new MbLineSegment3D(corner, corner + joint.more));
            rests.push_back(joint.rest);
            corners.emplace_back(corner, along + after);
            placement.Rotate(MbAxis3D(corner, along | after), along.Angle(after));
        }
        SPtr<MbSolid> body = EvolutionSolid({start, data.contours}, MbContour3D(run));
        if (body)
            body = UnionResult(*body, rests, bo_Difference);
        if (!body)
            return nullptr;
        bodies.push_back(std::move(body));
    }
    const auto hasHoles = [](const Figure& figure) { return figure.size() > 1; };
    if (isClosed && std::any_of(figures.begin(), figures.end(), hasHoles)) // those would be bodies of their own
        return AggregateSolids(bodies);
    return join(bodies, corners);
}

} // namespace

SPtr<MbSolid> EvolutionSolid(const MbSweptData& data, const MbCurve3D& way)
{
    // A kilometre from the origin the engine leaves edges and faces in the corners.
    constexpr double far = 1e5;
    if (const MbVector3D away = way.GetLimitPoint(1) - MbCartPoint3D(); away.MaxFactor() > far) {
        MbSweptData nearData = data;
        nearData.placement.Move(away * -1);
        const SPtr<MbCurve3D> nearWay = way.Duplicate();
        nearWay->Move(away * -1);
        SPtr<MbSolid> solid = EvolutionSolid(nearData, *nearWay);
        if (solid)
            solid->Move(away);
        return solid;
    }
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
    const bool hasManyPieces = segments.size() > ManyPieces;
    if ((isStraight(figures) || hasManyPieces || !canTurnCorners(figures)) &&
        std::all_of(segments.begin(), segments.end(), isLine))
        if (auto body = makeMitred(figures, data.placement, segments, isClosed, hasManyPieces))
            return new MbSolid(std::move(*body));
    for (size_t i = 0; i < segments.size(); ++i)
        if ((i > 0 || isClosed) && isCorner(*segments[(i + segments.size() - 1) % segments.size()], *segments[i]))
            return sweepAroundCorners(data, figures, segments, isClosed);

    const bool byPieces = !isClosed && std::all_of(segments.begin(), segments.end(), [&](auto& segment) {
        return isLine(segment) || asCircle(*segment);
    });
    std::vector<SPtr<MbSolid>> bodies;
    for (const Figure& figure : figures) {
        const SPtr<MbFaceShell> shell = engine::Try([&] {
            const TopoDS_Face start = engine::ToFace(figure, data.placement);
            return engine::ToOutwardBody(byPieces ? sweepPieces(start, segments) : sweepWhole(start, way));
        });
        if (!shell)
            return nullptr;
        bodies.emplace_back(new MbSolid(shell));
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
