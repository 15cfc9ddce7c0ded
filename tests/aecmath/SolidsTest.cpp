/*
 * Checks how solids are made, cut, measured and sewn against volumes, areas and bounds that can be
 * worked out by hand. Blocks from box() and disks swept along a path are the usual input; a swept
 * volume is the ring area times the path length. Input with nothing to build from gives null,
 * while a cut that leaves nothing throws aec::MathException.
 */
#include "aecmath/Solids.h"

#include "aecmath/HoleForms.h"
#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Arc3D.h"
#include "kernel/Boolean.h"
#include "kernel/Contour3D.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"
#include "kernel/Model.h"
#include "kernel/Surface.h"
#include "kernel/Triangulation.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aecmath;
using std::numbers::pi;

namespace {

constexpr SimpleName holeName = 90004;

SPtr<MbSolid> box(double x, double y, double width, double depth, double height)
{
    const MbRect plan(x, y, x + width, y + depth);
    const MbCartPoint corners[] = {plan.GetVertex(0), plan.GetVertex(1), plan.GetVertex(2), plan.GetVertex(3)};
    return createExtrusionSolid(*MbContour::Polyline(corners, true), height, 0, holeName);
}

} // namespace

TEST(Solids, OpeningsStandOnTheirWall)
{
    // A wall that runs along y, 200 to its left and 100 to its right; the opening starts 500 above the floor.
    const MbLineSegment wall({1000, 2000}, {1000, 5000});
    // Seen from the start of the wall, left is towards smaller x: 1000 - 200 to 1000 + 100. The
    // contour's width runs along the wall, y from 2000 to 2900, and its height upwards, z from 500
    // to 1700.
    const SPtr<MbSolid> hole = createExtrusionSolid(*createRectContour(900, 1200, 500), wall, 200, 100, holeName);
    const MbCube cube = hole->GetGabarit();
    EXPECT_TRUE(isEqual(cube.pmin, MbCartPoint3D(800, 2000, 500)));
    EXPECT_TRUE(isEqual(cube.pmax, MbCartPoint3D(1100, 2900, 1700)));
    EXPECT_EQ(hole->GetFace(0)->GetName(), MbName(holeName));

    // Round a wall the widths count on the middle line.
    const MbArc round({0, 0}, 5000, 0, pi / 2, 1);
    // 900 along a radius of 5000 is an angle of 0.18, and 0.18 / 2 * (5150² - 4850²) = 270000, the
    // same plan area as 900 * 300 at a straight wall.
    const SPtr<MbSolid> bent = createExtrusionSolid(*createRectContour(900, 1200, 0), round, 150, 150, holeName);
    EXPECT_NEAR(bent->GetVolume(), 900.0 * 300 * 1200, 900.0 * 300 * 1200 * 1e-6);
}

TEST(Solids, AreCutAndUnited)
{
    // The hole sticks out by 5 on both sides of the wall, y from -5 to 305. Only 300 of its depth
    // count in the cut; the other 10 turn up in the union.
    const SPtr<MbSolid> wall = box(0, 0, 4000, 300, 3000), hole = box(1000, -5, 900, 310, 2100);
    CRigidCutter cutter;
    cutter.setRigidSolid(wall);
    cutter.addCuttingSolid(hole);
    const SPtr<MbSolid> rest = cutter.process();
    EXPECT_NEAR(rest->GetVolume(), 4000.0 * 300 * 3000 - 900.0 * 300 * 2100, 1);
    EXPECT_NEAR(subtractShellFromShell(*wall, *rest)->GetVolume(), 900.0 * 300 * 2100, 1);

    // Null entries are skipped. If one solid remains, the result is that very solid; if none does,
    // it is null.
    const SPtr<MbSolid> parts[] = {nullptr, wall, nullptr, hole};
    EXPECT_NEAR(uniteSolids(parts)->GetVolume(), wall->GetVolume() + 900.0 * 10 * 2100, 1);
    EXPECT_EQ(uniteSolids(std::span(parts, 3)), wall);
    EXPECT_FALSE(uniteSolids(std::span(parts, 1)));
    EXPECT_THROW(subtractShellFromShell(*wall, *wall), aec::MathException);

    // Side -1 keeps what lies below the plane, 1 what lies above. The plane at 9000 misses the
    // wall, so -1 keeps it whole and 1 leaves nothing.
    const MbPlane roof(MbPlacement3D(MbCartPoint3D(0, 0, 2500)));
    EXPECT_NEAR(cutSolidBySurface(*wall, roof, -1)->GetVolume(), 4000.0 * 300 * 2500, 1);
    const MbPlane sky(MbPlacement3D(MbCartPoint3D(0, 0, 9000)));
    EXPECT_NEAR(cutSolidBySurface(*wall, sky, -1)->GetVolume(), wall->GetVolume(), 1);
    EXPECT_THROW(cutSolidBySurface(*wall, sky, 1), aec::MathException);
}

TEST(Solids, SweepDisksRoundCorners)
{
    const MbLineSegment3D straight({0, 0, 0}, {0, 0, 1000});
    EXPECT_NEAR(createSweptDiskSolid(50, 0, straight)->GetVolume(), pi * 2500 * 1000, 100);
    // The thickness goes inwards from the radius: 50 - 10 leaves a bore of 40, hence 2500 - 1600.
    EXPECT_NEAR(createSweptDiskSolid(50, 10, straight)->GetVolume(), pi * (2500 - 1600) * 1000, 100);
    const MbContour3D corner(std::vector<SPtr<MbCurve3D>>{new MbLineSegment3D({0, 0, 0}, {1000, 0, 0}),
                                                          new MbLineSegment3D({1000, 0, 0}, {1000, 1000, 0})});
    EXPECT_NEAR(createSweptDiskSolid(50, 0, corner)->GetVolume(), pi * 2500 * 2000, 1000);
    // A mitre at a right angle would use up legs of 50 entirely on the inner side of a tube of
    // radius 50. The expected volume is that of a straight tube between the two ends, 70.7 long
    // instead of 100.
    const MbContour3D elbow(std::vector<SPtr<MbCurve3D>>{new MbLineSegment3D({0, 0, 0}, {50, 0, 0}),
                                                         new MbLineSegment3D({50, 0, 0}, {50, 50, 0})});
    EXPECT_NEAR(createSweptDiskSolid(50, 10, elbow)->GetVolume(), pi * 900 * std::hypot(50, 50), 10);
    EXPECT_FALSE(createSweptDiskSolid(0, 0, straight));
    EXPECT_FALSE(createSweptDiskSolid(-5, 0, straight));

    // Half a circle in 60 chords.
    const SPtr<MbContour3D> polyline = new MbContour3D;
    for (int i = 0; i < 60; ++i)
        polyline->AddSegment(
            new MbLineSegment3D({1000 * std::cos(i * pi / 60), 1000 * std::sin(i * pi / 60), 0},
                                {1000 * std::cos((i + 1) * pi / 60), 1000 * std::sin((i + 1) * pi / 60), 0}));
    const SPtr<MbSolid> hose = createSweptDiskSolid(10, 5, *polyline);
    EXPECT_NEAR(hose->GetVolume(), 75 * pi * polyline->GetMetricLength(), 1);
    EXPECT_TRUE(hose->GetShell()->GetPolygons() && hose->IsClosed());

    for (const double angle : {pi / 2, 2 * pi}) {
        const MbArc3D ellipse(MbPlacement3D(), 3000, 1500, angle);
        const SPtr<MbSolid> tube = createSweptDiskSolid(100, 10, ellipse);
        EXPECT_NEAR(tube->GetVolume() / (1900 * pi * ellipse.GetMetricLength()), 1, 0.005);
        EXPECT_TRUE(tube->GetShell()->GetPolygons() && tube->IsClosed());
        EXPECT_TRUE(tube->GetDiskSweep()->way->IsSame(ellipse));
    }

    // A bar round a tank of 40 m stays within its cover; one of a file that has lost its unit doesn't take for ever.
    const SPtr<MbCurve3D> ring = new MbArc3D(MbArc(MbCartPoint(), 20000, 0, pi, 1), MbPlacement3D());
    const SPtr<MbSolid> bar = createSweptDiskSolid(10, 0, MbContour3D(std::vector{ring}));
    // Averages the corners of a face as vectors from the origin, the centre of the ring. Of the 11
    // allowed, 10 is the bar's radius, which leaves about 1 between a chord and the true arc.
    for (const MbPolygonShell::Face& face : bar->GetShell()->GetPolygons()->faces) {
        MbVector3D middle;
        const auto corners = bar->GetShell()->GetPolygons()->GetOutline(face);
        for (const auto corner : corners)
            middle += bar->GetShell()->GetPolygons()->points[corner] - MbCartPoint3D();
        EXPECT_NEAR(middle.Length() / double(corners.size()), 20000, 11);
    }
    const SPtr<MbCurve3D> hugeRing = new MbArc3D(MbArc(MbCartPoint(), 2e10, 0, pi, 1), MbPlacement3D());
    // Chords within 1 of an arc of radius 2e10 would span some 2e-5 radians, over 150000 of them
    // for half a circle. The number of steps must therefore have a bound.
    EXPECT_LT(createSweptDiskSolid(1e7, 0, MbContour3D(std::vector{hugeRing}))->GetFacesCount(), 20000u);
}

TEST(Solids, AreMeasured)
{
    const SPtr<MbSolid> slab = box(0, 0, 4000, 5000, 200), beam = box(0, 0, 300, 400, 5000);
    const SPtr<MbModel> model = new MbModel, group = new MbModel;
    model->AddItem(slab);
    model->AddItem(new MbMesh);
    group->AddItem(beam);
    model->AddItem(group);
    EXPECT_EQ(getModelSolids(*model).size(), 2);
    EXPECT_EQ(getModelMeshes(*model).size(), 1);
    EXPECT_NEAR(calculateVolume(*model), 4e9 + 6e8, 1);
    // Densities go by the order in which the solids are found, slab before beam: 10000 + 4710.
    const double densities[] = {2.5e-6, 7.85e-6};
    EXPECT_NEAR(calculateMass(*model, densities), 4e9 * 2.5e-6 + 6e8 * 7.85e-6, 1e-3);

    EXPECT_NEAR(*CMeasurement::calculateHorizontalFaceUpPlanarFacesArea(*slab), 2e7, 1);
    const SPtr<MbSolid> leaning = slab->Duplicate();
    leaning->Rotate(MbAxis3D::xAxis, pi / 6);
    EXPECT_FALSE(CMeasurement::calculateHorizontalFaceUpPlanarFacesArea(*leaning));
    // Besides the top, the 4000 by 200 side at the far y now faces upwards. Areas are true, not
    // projected, and the two ends stay vertical and don't count.
    EXPECT_NEAR(*CMeasurement::calculateFaceUpPlanarFacesArea(*leaning), 2e7 + 4000 * 200, 1);
}

TEST(Solids, ComeBackFromTheirTriangles)
{
    const SPtr<MbSolid> wall = UnionResult(*box(0, 0, 4000, 300, 3000), *box(1000, -5, 900, 310, 2100), bo_Difference);
    const SPtr<MbSolid> again = createMeshSolid(*CalculateMesh(*wall));
    EXPECT_TRUE(again->IsClosed());
    EXPECT_NEAR(again->GetVolume(), wall->GetVolume(), 1);
    // True means that triangles were merged; the flat faces of the wall must be whole again
    // afterwards.
    EXPECT_TRUE(again->GetShell()->UnifyOwnComplanarFaces());
    EXPECT_EQ(again->GetFacesCount(), wall->GetFacesCount());
    EXPECT_FALSE(createMeshSolid(MbMesh()));
}

TEST(Solids, SewTheirFaces)
{
    const SPtr<MbSolid> cube = box(0, 0, 1000, 1000, 1000);
    std::vector<SPtr<MbSolid>> faces;
    for (size_t i = 0; i < cube->GetFacesCount(); ++i) {
        const auto& polygons = *cube->GetShell()->GetPolygons();
        // Each face gets its own copies of its corners, numbered from 0. Neighbours share no
        // index, so sewing has to match them by position.
        MbPolygonShell one;
        std::vector<MbPolygonShell::Index> outline;
        for (const auto corner : polygons.GetOutline(polygons.faces[i])) {
            outline.push_back(MbPolygonShell::Index(one.points.size()));
            one.points.push_back(polygons.points[corner]);
        }
        one.AddFace(outline);
        faces.push_back(new MbSolid(std::move(one)));
    }
    const SPtr<MbSolid> sewn = stitchToOneSheetSolid(faces, true);
    EXPECT_TRUE(sewn->IsClosed());
    EXPECT_NEAR(sewn->GetVolume(), 1e9, 1);
    EXPECT_THROW(stitchToOneSheetSolid({}, true), aec::MathException);
}
