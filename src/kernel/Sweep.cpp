/*
 * Makes bodies by carrying a plane figure along a vector or round an axis, and sheets from bounded
 * flat or finite curved surfaces. Contours are first arranged into figures, each an outline
 * followed by its holes; when there are none the answer is null. Figures with straight edges are
 * extruded or laid out as polygons without the engine. The others, and every revolution, go to the
 * engine figure by figure, and the bodies are gathered into one solid. One figure that fails there
 * makes the whole result null.
 */
#include "kernel/Sweep.h"

#include "kernel/Contour.h"
#include "kernel/CurveBoundedSurface.h"
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/SweptFigure.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <Geom_Surface.hxx>
#include <Precision.hxx>
#include <TopoDS_Face.hxx>

#include <numbers>

namespace {

using Index = MbPolygonShell::Index;

// The prism between two copies of the figure.
MbPolygonShell makePrism(const std::vector<Figure>& figures, const MbPlacement3D& bottom, const MbVector3D& way)
{
    size_t edges = 0;
    for (const Figure& figure : figures)
        for (const FigureLoop& loop : figure)
            edges += loop.points.size();
    MbPolygonShell prism;
    // A square has 4 edges and gives 8 points, 4 + 4 + 16 = 24 corners and 6 faces, for which 8
    // places are reserved.
    prism.points.reserve(2 * edges);
    prism.corners.reserve(6 * edges);
    prism.loopEnds.reserve(2 * edges);
    prism.faces.reserve(2 * edges);
    for (const Figure& figure : figures) {
        std::vector<std::vector<Index>> lower, upper;
        for (const FigureLoop& loop : figure) {
            const auto first = Index(prism.points.size()), count = Index(loop.points.size());
            for (const MbCartPoint& p : loop.points)
                prism.points.push_back(bottom.PointOn(p));
            for (const MbCartPoint& p : loop.points)
                prism.points.push_back(bottom.PointOn(p) + way);
            std::vector<Index>&down = lower.emplace_back(), &up = upper.emplace_back();
            down.reserve(count);
            up.reserve(count);
            for (Index i = 0; i < count; ++i) {
                // With 4 points from index 0 the bottom is 3 2 1 0 and the top 4 5 6 7, so the two
                // look opposite ways.
                down.push_back(first + count - 1 - i);
                up.push_back(first + count + i);
            }
        }
        // The first loop opens a face and the others become its holes, so one side is finished
        // before the next begins.
        for (const auto* side : {&lower, &upper})
            for (const std::vector<Index>& loop : *side)
                &loop == &side->front() ? void(prism.AddFace(loop)) : prism.AddHole(loop);
        for (size_t loop = 0; loop < figure.size(); ++loop) {
            // The top loop starts at the first point of its copy, and the lower copy lies count
            // places before it.
            const auto count = Index(figure[loop].points.size()), first = upper[loop][0] - count;
            for (Index i = 0; i < count; ++i) {
                const Index next = (i + 1) % count;
                // Walls run along shared edges against the caps: 0 1 5 4 goes from 0 to 1 where
                // the bottom goes from 1 to 0, and from 5 to 4 where the top goes from 4 to 5.
                prism.AddFace({first + i, first + next, first + count + next, first + count + i});
            }
        }
    }
    // Carried against the normal, the second copy lies below the first and the faces would look
    // inwards.
    if (bottom.Normal() * way < 0)
        prism.Invert();
    return prism;
}

// Lets the engine make something of every part of a figure.
template <class Make>
SPtr<MbSolid> makeOfFaces(const std::vector<Figure>& figures, const MbPlacement3D& placement, Make make)
{
    std::vector<SPtr<MbSolid>> bodies;
    for (const Figure& figure : figures) {
        const SPtr<MbFaceShell> shell = engine::Try([&] { return make(engine::ToFace(figure, placement)); });
        if (!shell)
            return nullptr;
        bodies.emplace_back(new MbSolid(shell));
    }
    return AggregateSolids(bodies);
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

namespace {

// Moves the figures to the origin of their plane, and that with them, so that they stay where they are.
void centre(std::vector<Figure>& figures, MbPlacement3D& placement)
{
    const MbVector way = figures[0][0].contour->GetStartPoint() - MbCartPoint();
    for (Figure& figure : figures)
        for (FigureLoop& loop : figure) {
            // Duplicates are moved, since the contours may still belong to the given data.
            loop.contour = loop.contour->Duplicate();
            loop.contour->Move(way * -1);
            for (MbCartPoint& point : loop.points)
                point -= way;
        }
    // A start point of (1000, 500) becomes (0, 0), and the origin goes to where that point was.
    // Contours and corner points have to shift by the same amount.
    placement.SetOrigin(placement.PointOn({way.x, way.y}));
}

} // namespace

SPtr<MbSolid> ExtrusionSolid(const MbSweptData& data, const MbVector3D& direction, const ExtrusionValues& values)
{
    MbVector3D unit = direction;
    unit.Normalize();
    const MbVector3D way = unit * (values.forward + values.backward);
    const double height = std::abs(way * data.placement.Normal());
    // A way within the plane encloses nothing. Put as a negation, the test also turns down a
    // height that is not a number.
    if (!(height > Math::LengthEps && height < MB_MAXDOUBLE))
        return nullptr;
    std::vector<Figure> figures = arrangeFigures(data.contours);
    if (figures.empty())
        return nullptr;

    MbPlacement3D placement = data.placement;
    // Forward 10 and backward 5 start the body 5 behind the plane and make it 15 long; with
    // backward -4 it starts 4 ahead and is 6 long.
    placement.Move(unit * -values.backward);
    if (isStraight(figures))
        return new MbSolid(makePrism(figures, placement, way));
    centre(figures, placement);
    const MbVector3D away = placement.GetOrigin() - MbCartPoint3D(); // near the origin the engine is exact
    placement.Move(away * -1);
    SPtr<MbSolid> solid = makeOfFaces(figures, placement, [&](const TopoDS_Face& face) -> SPtr<MbFaceShell> {
        return new MbFaceShell(BRepPrimAPI_MakePrism(face, engine::ToVector(way)).Shape()); // comes out outwards
    });
    if (solid)
        solid->Move(away);
    return solid;
}

SPtr<MbSolid> RevolutionSolid(const MbSweptData& data, const MbAxis3D& axis, const RevolutionValues& values)
{
    // In radians. Forward 2 and backward 1 turn from -1 to 2; forward -2 and backward 0 turn from
    // -2 to 0, so the angle is positive either way.
    const double start = std::min(-values.backward, values.forward);
    const double angle = std::min(std::abs(values.forward + values.backward), 2 * std::numbers::pi);
    const std::vector<Figure> figures = arrangeFigures(data.contours);
    if (figures.empty() || !(angle > Math::AngleEps && axis.direction.Length() > 0))
        return nullptr;

    MbPlacement3D placement = data.placement;
    placement.Rotate(axis, start);
    const gp_Ax1 turn(engine::ToPoint(axis.origin), engine::ToDirection(axis.direction));
    // A full turn closes on itself without end faces, so the engine gets no angle then, even if it
    // falls short by AngleEps.
    const bool isFull = angle >= 2 * std::numbers::pi - Math::AngleEps;
    return makeOfFaces(figures, placement, [&](const TopoDS_Face& face) {
        return engine::ToOutwardBody(isFull ? BRepPrimAPI_MakeRevol(face, turn).Shape()
                                            : BRepPrimAPI_MakeRevol(face, turn, angle).Shape());
    });
}

SPtr<MbSolid> SurfaceShell(const MbSurface& surface)
{
    const auto* bounded = dynamic_cast<const MbCurveBoundedSurface*>(&surface);
    const auto placement = surface.GetPlanePlacement();
    if (bounded && placement) {
        const std::vector<Figure> figures = arrangeFigures(bounded->GetContours());
        if (!isStraight(figures))
            return makeOfFaces(figures, *placement,
                               [](const TopoDS_Face& face) { return SPtr<MbFaceShell>(new MbFaceShell(face)); });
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
        return sheet.faces.empty() ? nullptr : new MbSolid(std::move(sheet));
    }
    // An unbounded plane has no finite sheet, and for a bounded curved surface none is made here.
    if (bounded || placement)
        return nullptr;
    const SPtr<MbFaceShell> shell = engine::Try([&]() -> SPtr<MbFaceShell> {
        const Handle(Geom_Surface) whole = engine::ToEngine(surface);
        double u1 = 0, u2 = 0, v1 = 0, v2 = 0;
        if (!whole.IsNull())
            whole->Bounds(u1, u2, v1, v2);
        // The bounds stay 0 when the engine has no surface, so the first test catches that too. A
        // cylinder without ends has an infinite v.
        if (u1 == u2 || Precision::IsInfinite(v1) || Precision::IsInfinite(v2))
            return nullptr;
        return new MbFaceShell(BRepBuilderAPI_MakeFace(whole, Math::LengthEps).Face());
    });
    return shell ? new MbSolid(shell) : nullptr;
}
