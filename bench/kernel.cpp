// What the kernel costs, beside the same work done by the modelling engine directly.
#include "aecmath/Profiles.h"
#include "kernel/Arc.h"
#include "kernel/Arc3D.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/EngineShape.h"
#include "kernel/Line3D.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "kernel/Triangulation.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepGProp.hxx>
#include <BRepMesh_IncrementalMesh.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepTools.hxx>
#include <GProp_GProps.hxx>
#include <TopTools_ListOfShape.hxx>
#include <TopoDS_Shape.hxx>
#include <benchmark/benchmark.h>

#include <numbers>

namespace {

// A ball of 2 * n * (n - 1) triangles that share their corners: 9,940 for 71.
MbPolygonShell makeBall(std::uint32_t n)
{
    // Point 0 is the bottom pole, then come n - 1 rings of n points, then the top pole. Point k of
    // ring i has the index 1 + (i - 1) * n + k, and the faces below are built on that order.
    MbPolygonShell ball;
    ball.points.emplace_back(0, 0, -1000);
    // Rings 0 and n would shrink to a point, so they are left out and the poles stand in for them.
    for (std::uint32_t i = 1; i < n; ++i)
        for (std::uint32_t k = 0; k < n; ++k) {
            const double height = std::numbers::pi * i / n, turn = 2 * std::numbers::pi * k / n;
            ball.points.emplace_back(1000 * std::sin(height) * std::cos(turn), 1000 * std::sin(height) * std::sin(turn),
                                     -1000 * std::cos(height));
        }
    ball.points.emplace_back(0, 0, 1000);
    const auto top = std::uint32_t(ball.points.size() - 1);
    // Each k makes one gore from pole to pole: a triangle at the bottom, two for each of the n - 2
    // bands between rings, and one at the top. That is 2 * (n - 1) triangles. All of them are
    // wound to look outwards, which the sign of the volume depends on.
    for (std::uint32_t k = 0; k < n; ++k) {
        // The last point of a ring is followed by its first, which closes the ball.
        const std::uint32_t next = (k + 1) % n;
        ball.AddFace({0, 1 + next, 1 + k});
        // row is the first index of a ring, and the loop ends before the last ring, which has no
        // ring above it. For n = 3 the rings start at 1 and 4 and top is 7, so only row 1 gets a
        // band.
        for (std::uint32_t row = 1; row + n < top; row += n) {
            ball.AddFace({row + k, row + next, row + n + next});
            ball.AddFace({row + k, row + n + next, row + n + k});
        }
        // top - n is where the last ring starts.
        ball.AddFace({top, top - n + k, top - n + next});
    }
    return ball;
}

SPtr<MbSolid> makeBox(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    return new MbSolid(MbPolygonShell::Box({from, to}));
}

// From the corners and triangles of a file to a body that is known to be closed and to look outwards.
void trianglesToSolid(benchmark::State& state)
{
    const MbPolygonShell ball = makeBall(71);
    for (auto _ : state) {
        const SPtr<MbSolid> solid = new MbSolid(ball);
        // A closed body whose faces look inwards would have a negative volume. The check runs
        // inside the loop, so the time includes computing the volume.
        if (!solid->IsClosed() || solid->GetVolume() < 0)
            state.SkipWithError("not closed");
    }
}

// The same when corners are repeated for each triangle and have to be found again.
void looseTrianglesToSolid(benchmark::State& state)
{
    const MbPolygonShell ball = makeBall(71);
    // Every triangle gets three points of its own, 29,820 in all, so no two faces share an index
    // and only equal coordinates tell which corners belong together.
    MbPolygonShell loose;
    for (const auto& face : ball.faces) {
        // Taken before the corners are added, so it is the index of the first of the three.
        const auto first = std::uint32_t(loose.points.size());
        for (const auto corner : ball.GetOutline(face))
            loose.points.push_back(ball.points[corner]);
        loose.AddFace({first, first + 1, first + 2});
    }
    for (auto _ : state)
        if (!SewPolygons(loose)->IsClosed())
            state.SkipWithError("not closed");
}

// Makes a separate planar face from each triangle. Neighbours have nothing in common until Perform
// joins their edges, so that has to come before SewedShape.
TopoDS_Shape sewBall()
{
    const MbPolygonShell ball = makeBall(71);
    BRepBuilderAPI_Sewing sewing;
    for (const auto& face : ball.faces) {
        BRepBuilderAPI_MakePolygon polygon;
        for (const auto corner : ball.GetOutline(face))
            polygon.Add(gp_Pnt(ball.points[corner].x, ball.points[corner].y, ball.points[corner].z));
        // Adds the edge from the last corner back to the first. Without it the wire would be open
        // and bound no face.
        polygon.Close();
        sewing.Add(BRepBuilderAPI_MakeFace(polygon.Wire()).Face());
    }
    sewing.Perform();
    return sewing.SewedShape();
}

// Each pass also makes the ball and its 9,940 faces, so the time covers more than the sewing.
void trianglesToSolidByEngine(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(sewBall());
}

// The engine's own structure, made edge by edge so that neighbours share theirs.
void trianglesToSharedEdgesOfEngine(benchmark::State& state)
{
    // The solid is made once, so only the conversion of its shell is measured.
    const SPtr<MbSolid> ball = new MbSolid(makeBall(71));
    for (auto _ : state)
        benchmark::DoNotOptimize(engine::ToShape(*ball->GetShell()));
}

void volume(benchmark::State& state)
{
    // Building the ball stays outside the loop. DoNotOptimize keeps the compiler from dropping a
    // result that nobody reads.
    const SPtr<MbSolid> ball = new MbSolid(makeBall(71));
    for (auto _ : state)
        benchmark::DoNotOptimize(ball->GetVolume());
}

void volumeByEngine(benchmark::State& state)
{
    // Sewing takes far longer than the question itself, so it is done once before the loop.
    const TopoDS_Shape ball = sewBall();
    for (auto _ : state) {
        GProp_GProps properties;
        BRepGProp::VolumeProperties(ball, properties);
        // Volume properties assume a density of 1, so the mass is the volume.
        benchmark::DoNotOptimize(properties.Mass());
    }
}

// A body of many boxes that don't touch.
void separateParts(benchmark::State& state)
{
    std::vector<SPtr<MbSolid>> boxes;
    // Boxes are 10 wide and start every 20, which leaves gaps of 10: the first spans 0 to 10, the
    // second 20 to 30.
    for (int i = 0; i < state.range(0); ++i)
        boxes.push_back(makeBox({20. * i, 0, 0}, {20. * i + 10, 10, 10}));
    const SPtr<MbSolid> all = AggregateSolids(boxes);
    for (auto _ : state)
        benchmark::DoNotOptimize(DetachParts(*all));
}

void wallMinusOpenings(benchmark::State& state)
{
    const double count = double(state.range(0));
    // Each opening has 2000 of wall to itself and takes 500 to 1500 of it, so openings never meet
    // each other or the ends of the wall.
    const SPtr<MbSolid> wall = makeBox({0, 0, 0}, {2000 * count, 200, 3000});
    std::vector<SPtr<MbSolid>> openings;
    // The openings stick out by 10 on both sides of the 200 thick wall, so their faces never lie
    // in the plane of a wall face.
    for (int i = 0; i < state.range(0); ++i)
        openings.push_back(makeBox({i * 2000. + 500, -10, 900}, {i * 2000. + 1500, 210, 2200}));
    // Front and back stay one face each, with holes in them, and each opening adds its four inner
    // sides: 6 + 4 * 3 = 18 faces for three openings.
    for (auto _ : state)
        if (UnionResult(*wall, openings, bo_Difference)->GetFacesCount() != 6 + 4 * openings.size())
            state.SkipWithError("wrong result");
}

void wallMinusOpeningsByEngine(benchmark::State& state)
{
    // The same wall and openings as in wallMinusOpenings, so that the two times can be compared.
    // All openings go into one operation as its tools.
    TopTools_ListOfShape wall, openings;
    wall.Append(BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), gp_Pnt(2000. * state.range(0), 200, 3000)).Shape());
    for (int i = 0; i < state.range(0); ++i)
        openings.Append(
            BRepPrimAPI_MakeBox(gp_Pnt(i * 2000. + 500, -10, 900), gp_Pnt(i * 2000. + 1500, 210, 2200)).Shape());
    for (auto _ : state) {
        BRepAlgoAPI_Cut cut;
        cut.SetArguments(wall);
        cut.SetTools(openings);
        // The arguments and tools must be set before Build, which does the work. A new operation
        // is made in each pass, so nothing is carried over.
        cut.Build();
        benchmark::DoNotOptimize(cut.Shape());
    }
}

// Extrudes a full circle along the z axis of the placement, which is therefore the axis of the
// cylinder.
SPtr<MbSolid> makeCylinder(const MbPlacement3D& placement, double radius, double height)
{
    return ExtrusionSolid({placement, {SPtr<MbContour>(new MbContour(SPtr<MbCurve>(new MbArc(radius))))}},
                          placement.GetAxisZ(), {height, 0});
}

void wallMinusRoundOpening(benchmark::State& state)
{
    const SPtr<MbSolid> wall = makeBox({0, 0, 0}, {4000, 200, 3000});
    // The axis points along y, through the wall: from -10 a length of 220 reaches 210, again 10
    // beyond each side.
    const SPtr<MbSolid> opening = makeCylinder({{2000, -10, 1500}, MbVector3D(0, 1, 0)}, 300, 220);
    // The six faces of the box and a single round one inside the hole, as the circle is one curve.
    for (auto _ : state)
        if (UnionResult(*wall, *opening, bo_Difference)->GetFacesCount() != 7)
            state.SkipWithError("wrong result");
}

void wallMinusRoundOpeningByEngine(benchmark::State& state)
{
    TopTools_ListOfShape opening;
    opening.Append(BRepPrimAPI_MakeCylinder(gp_Ax2({2000, -10, 1500}, {0, 1, 0}), 300, 220).Shape());
    for (auto _ : state) {
        // The wall is made anew in each pass and counts towards the time, while the opening is
        // made once.
        TopTools_ListOfShape wall;
        wall.Append(BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), gp_Pnt(4000, 200, 3000)).Shape());
        BRepAlgoAPI_Cut cut;
        cut.SetArguments(wall);
        cut.SetTools(opening);
        cut.Build();
        benchmark::DoNotOptimize(cut.Shape());
    }
}

// Two bodies of 10,000 triangles that reach into each other.
void unionOfBalls(benchmark::State& state)
{
    // The copy has to be a body of its own, or the move below would shift both.
    const SPtr<MbSolid> one = new MbSolid(makeBall(71)), other = one->Duplicate();
    // The centres end up about 709 apart, less than the sum of the two radii of 1000, so the balls
    // overlap.
    other->Move({700, 100, 50});
    for (auto _ : state)
        if (!UnionResult(*one, *other, bo_Union))
            state.SkipWithError("no result");
}

void triangulation(benchmark::State& state)
{
    const SPtr<MbSolid> wall = makeBox({0, 0, 0}, {6000, 200, 3000});
    std::vector<SPtr<MbSolid>> openings;
    for (int i = 0; i < 3; ++i)
        openings.push_back(makeBox({i * 2000. + 500, -10, 900}, {i * 2000. + 1500, 210, 2200}));
    // Cut before the loop, so that only the meshing of the finished wall with its 18 faces is
    // timed.
    const SPtr<MbSolid> cut = UnionResult(*wall, openings, bo_Difference);
    for (auto _ : state)
        benchmark::DoNotOptimize(CalculateMesh(*cut));
}

void triangulationByEngine(benchmark::State& state)
{
    TopoDS_Shape cut = BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), gp_Pnt(6000, 200, 3000)).Shape();
    // The openings are cut one after another, each from the result of the one before.
    for (int i = 0; i < 3; ++i)
        cut = BRepAlgoAPI_Cut(
                  cut,
                  BRepPrimAPI_MakeBox(gp_Pnt(i * 2000. + 500, -10, 900), gp_Pnt(i * 2000. + 1500, 210, 2200)).Shape())
                  .Shape();
    for (auto _ : state) {
        // The engine stores the mesh in the shape itself. Without removing it, later passes would
        // find a mesh that is already good enough and measure next to nothing.
        BRepTools::Clean(cut);
        BRepMesh_IncrementalMesh(cut, 1.0);
    }
}

// A rounded tube along a quarter of an ellipse, and along a line and an arc that meet in a slight corner.
void tubeAlongCurves(benchmark::State& state)
{
    const SPtr<MbRegion> tube = aecmath::createHollowRectangleShapeContour({100, 200, 10, 10, 20});
    const MbCartPoint3D corner(2000, 0, 0);
    // The line drops by 30 over 2000 while the arc starts straight along x, so they meet at an
    // angle of a little under one degree. The arc is a quarter circle of radius 3000 about (2000,
    // 3000, 0).
    const MbContour3D bend(
        {SPtr<MbCurve3D>(new MbLineSegment3D({0, 30, 0}, corner)),
         SPtr<MbCurve3D>(new MbArc3D({2000, 3000, 0}, corner, {5000, 3000, 0}, MbVector3D::zAxis, 1))});
    const SPtr<MbCurve3D> ellipse = MakeCurve3D(*MbArc(3000, 2000, {}).Trimmed(0, std::numbers::pi / 2), {});
    // Argument 0 takes the ellipse and 1 the line with the arc. The cast gives both branches the
    // same type, so the reference binds to the curve itself and no copy is made.
    const MbCurve3D& way = state.range() == 0 ? *ellipse : static_cast<const MbCurve3D&>(bend);
    // The tangent becomes the z axis of the placement, so the section stands square to the path
    // where the sweep begins.
    const MbPlacement3D start(way.GetLimitPoint(1), way.GetLimitTangent(1));
    for (auto _ : state)
        benchmark::DoNotOptimize(EvolutionSolid({start, *tube}, way));
}

BENCHMARK(trianglesToSolid)->Unit(benchmark::kMicrosecond);
BENCHMARK(looseTrianglesToSolid)->Unit(benchmark::kMicrosecond);
// A fixed number of passes keeps the library from repeating such a slow run until its usual
// minimum time is filled.
BENCHMARK(trianglesToSolidByEngine)->Unit(benchmark::kMicrosecond)->Iterations(1);
BENCHMARK(trianglesToSharedEdgesOfEngine)->Unit(benchmark::kMicrosecond);
BENCHMARK(volume)->Unit(benchmark::kMicrosecond);
BENCHMARK(volumeByEngine)->Unit(benchmark::kMicrosecond)->Iterations(2);
BENCHMARK(separateParts)->Unit(benchmark::kMicrosecond)->Arg(1000)->Arg(10000);
BENCHMARK(wallMinusOpenings)->Unit(benchmark::kMicrosecond)->Arg(3)->Arg(30)->Arg(300);
BENCHMARK(wallMinusOpeningsByEngine)->Unit(benchmark::kMicrosecond)->Arg(3)->Arg(30);
BENCHMARK(wallMinusRoundOpening)->Unit(benchmark::kMicrosecond);
BENCHMARK(wallMinusRoundOpeningByEngine)->Unit(benchmark::kMicrosecond);
BENCHMARK(unionOfBalls)->Unit(benchmark::kMicrosecond);
BENCHMARK(tubeAlongCurves)->Unit(benchmark::kMillisecond)->Arg(0)->Arg(1);
BENCHMARK(triangulation)->Unit(benchmark::kMicrosecond);
BENCHMARK(triangulationByEngine)->Unit(benchmark::kMicrosecond);

} // namespace
