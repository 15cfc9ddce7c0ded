/*
 * Checks bodies with flat faces, from building and measuring to sewing, cutting and triangulating,
 * against volumes, areas and face counts worked out by hand. The tests start from axis-aligned
 * boxes, either as bodies or as bare polygons that are shifted, turned or robbed of a face before
 * SewPolygons or the MbSolid constructor takes them. UnionResult then combines them, and
 * DetachParts, CalculateMesh or the measuring calls read the result. No state passes from one test
 * to the next. The last one covers MbModel, the container of such bodies. Lengths are in
 * millimetres.
 */
#include "kernel/Solid.h"

#include "kernel/Bodies.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Sweep.h"
#include "kernel/Triangulation.h"

#include <numbers>

namespace {

constexpr double cubicMetre = 1e9;

// The cube of 1000 mm in faces that share no corner, each side cut into n x n squares.
MbPolygonShell looseCube(int n)
{
    const double step = 1000. / n;
    const MbPolygonShell sides = makeBox({0, 0, 0}, {1000, 1000, 1000});
    MbPolygonShell loose;
    for (const MbPolygonShell::Face& side : sides.faces) {
        const auto corners = sides.GetOutline(side);
        const MbCartPoint3D origin = sides.points[corners[0]];
        // A side is 1000 long, so these are unit vectors along the two edges that leave corner 0:
        // one to the next corner, one to the last.
        const MbVector3D u = (sides.points[corners[1]] - origin) / 1000, v = (sides.points[corners[3]] - origin) / 1000;
        for (int i = 0; i < n; ++i)
            for (int k = 0; k < n; ++k) {
                const auto first = std::uint32_t(loose.points.size());
                // The order follows the corners of the side, so each square faces outwards as the
                // side does. For n = 2 this makes 24 faces with 96 points, many of them at equal
                // places.
                for (const auto& [a, b] : {std::pair(i, k), {i + 1, k}, {i + 1, k + 1}, {i, k + 1}})
                    loose.points.push_back(origin + u * (a * step) + v * (b * step));
                loose.AddFace({first, first + 1, first + 2, first + 3});
            }
    }
    return loose;
}

TEST(Solid, MeasuresOfABox)
{
    const SPtr<MbSolid> box = makeBoxSolid({100, 200, 300}, {1100, 700, 500});
    EXPECT_DOUBLE_EQ(box->GetVolume(), 1000. * 500 * 200);
    EXPECT_DOUBLE_EQ(box->GetArea(), 2 * (1000. * 500 + 500. * 200 + 200. * 1000));
    EXPECT_EQ(box->GetCentre(), MbCartPoint3D(600, 450, 400));
    EXPECT_TRUE(box->IsClosed());
    EXPECT_FALSE(box->IsMultiSolid());
    EXPECT_EQ(box->GetFace(0)->GetNormal(), MbVector3D(0, 0, -1));
    EXPECT_EQ(box->GetFace(0)->GetArea(), 500000);
    // The six faces have the indices 0 to 5; the first one past the end gives null.
    EXPECT_EQ(box->GetFace(6), nullptr);

    MbMatrix3D mirror;
    // The determinant is -6: a mirror, which by itself turns faces inwards. The volume must still
    // come out positive, 6 times that of the box.
    mirror.Scale(-2, 1, 3);
    mirror.Rotate(MbAxis3D::zAxis, 1);
    SPtr<MbSolid> copy = box->Duplicate();
    copy->Transform(mirror);
    EXPECT_NEAR(copy->GetVolume(), 6 * box->GetVolume(), 1);
    EXPECT_EQ(box->GetCentre(), MbCartPoint3D(600, 450, 400));

    MbCube cube;
    MbMatrix3D shift;
    shift.Move({10, 20, 30});
    // The matrix is applied before measuring: 100 + 10 = 110 for the lowest x, 1100 + 10 = 1110
    // for the highest.
    box->CalculateLocalGabarit(shift, cube);
    EXPECT_EQ(cube.pmin, MbCartPoint3D(110, 220, 330));
    EXPECT_EQ(cube.pmax, MbCartPoint3D(1110, 720, 530));
}

TEST(Solid, SewsLooseFaces)
{
    // With 16 there are 1536 squares that have to be merged back into six sides.
    for (const int n : {1, 2, 16}) {
        SCOPED_TRACE(n);
        MbPolygonShell faces = looseCube(n);
        // Files round their corners and turn single faces the wrong way.
        for (size_t i = 0; i < faces.points.size(); ++i)
            faces.points[i].x += 0.0005 * (i % 3);
        // The corner indices of the faces lie one after the other in one array, so the first four
        // are those of the first face. Reversed, they turn it inwards, and sewing has to turn it
        // back to match its neighbours.
        std::reverse(faces.corners.begin(), faces.corners.begin() + 4);
        // The points are off by at most 0.001, well below the tolerance of 0.01, so the copies of
        // a corner still become one.
        const SPtr<MbSolid> cube = SewPolygons(std::move(faces), 0.01);
        ASSERT_TRUE(cube);
        EXPECT_TRUE(cube->IsClosed());
        EXPECT_EQ(cube->GetFacesCount(), 6);
        // A side of 1e6 mm² that moves by 0.001 changes the volume by 1000, hence the wide margin.
        EXPECT_NEAR(cube->GetVolume(), cubicMetre, 2000);
    }

    // All faces looking inwards, and an open box.
    MbPolygonShell inside = looseCube(2);
    // The faces agree with each other here, so comparing neighbours finds nothing wrong; it takes
    // the sign of the whole volume to see that they look inwards.
    inside.Invert();
    EXPECT_NEAR(SewPolygons(inside)->GetVolume(), cubicMetre, 1e-3);

    // A box that looks inwards is a void inside a body, but not between the legs of an angle.
    MbPolygonShell box = makeBox({400, 400, 400}, {600, 600, 600}), hollow = looseCube(1);
    box.Invert();
    hollow.Append(box);
    EXPECT_NEAR(SewPolygons(hollow)->GetVolume(), cubicMetre - 8e6, 1e-3);
    // An L of 1000 x 100 and 100 x 900, so 190000 in area and, 1000 high, 0.19 cubic metres. The
    // box from 400 to 600 lies within its bounding box but in the empty corner, so it counts as a
    // body of its own and adds its 8e6.
    const MbCartPoint corners[] = {{0, 0}, {1000, 0}, {1000, 100}, {100, 100}, {100, 1000}, {0, 1000}};
    const SPtr<MbSolid> angle =
        ExtrusionSolid({MbPlacement3D::global, MbContour::Polyline(corners, true)}, MbVector3D::zAxis, {1000});
    angle->GetShell()->SetPolygons()->Append(box);
    EXPECT_NEAR(SewPolygons(*angle->GetShell()->GetPolygons())->GetVolume(), 0.19 * cubicMetre + 8e6, 1e-3);

    MbPolygonShell open = looseCube(1);
    // Five sides enclose nothing: sewing still gives a body, but its volume is 0. An empty shell
    // gives null instead.
    open.faces.pop_back();
    const SPtr<MbSolid> sheet = SewPolygons(open);
    EXPECT_FALSE(sheet->IsClosed());
    EXPECT_EQ(sheet->GetFacesCount(), 5);
    EXPECT_EQ(sheet->GetVolume(), 0);
    EXPECT_EQ(SewPolygons({}), nullptr);

    // A face whose hole comes first and runs the same way as the outline.
    MbPolygonShell frame;
    for (const double half : {1., 2.})
        for (const auto& [x, y] : {std::pair(-half, -half), {half, -half}, {half, half}, {-half, half}})
            frame.points.emplace_back(x, y, 0);
    // Points 0 to 3 are the square of side 2, points 4 to 7 that of side 4, so the loops are
    // passed the wrong way round. Sewing has to find the outer one from the geometry: 16 - 4 = 12.
    frame.AddFace({0, 1, 2, 3});
    frame.AddHole(std::vector<std::uint32_t>{4, 5, 6, 7});
    EXPECT_DOUBLE_EQ(SewPolygons(frame)->GetArea(), 12);

    // One face meets two of its neighbour's: the long edge is split.
    MbPolygonShell mixed = looseCube(1);
    const MbPolygonShell fine = looseCube(2);
    // The first four squares of fine cover the same side as the face that is removed here.
    mixed.faces.erase(mixed.faces.begin());
    for (int i = 0; i < 4; ++i) {
        std::vector<std::uint32_t> corners;
        for (const auto corner : fine.GetOutline(fine.faces[i])) {
            // The index is taken before the point is added, so it names the point of the next
            // line.
            corners.push_back(std::uint32_t(mixed.points.size()));
            mixed.points.push_back(fine.points[corner]);
        }
        mixed.AddFace(corners);
    }
    // With false as the last argument the squares stay apart; by default faces in one plane are
    // merged, which gives six sides again.
    EXPECT_TRUE(SewPolygons(mixed, 0.01, false)->IsClosed());
    EXPECT_EQ(SewPolygons(mixed)->GetFacesCount(), 6);
}

TEST(Solid, PartsComeApartAndTogether)
{
    // The null is skipped, so the box at x = 200 comes back with the index 1.
    const SPtr<MbSolid> parts[] = {makeBoxSolid({0, 0, 0}, {100, 100, 100}), nullptr,
                                   makeBoxSolid({200, 0, 0}, {300, 100, 100})};
    const SPtr<MbSolid> both = AggregateSolids(parts);
    EXPECT_TRUE(both->IsMultiSolid());
    EXPECT_DOUBLE_EQ(both->GetVolume(), 2e6);
    const auto again = DetachParts(*both);
    ASSERT_EQ(again.size(), 2);
    EXPECT_EQ(again[1]->GetCentre(), MbCartPoint3D(250, 50, 50));
    EXPECT_EQ(AggregateSolids({}), nullptr);

    // Each keeps its colour.
    const MbColor red(200, 0, 0), blue(0, 0, 200);
    parts[0]->SetColor(red);
    parts[2]->SetColor(blue);
    const auto coloured = DetachParts(*AggregateSolids(parts));
    EXPECT_EQ(coloured[0]->GetShell()->GetTag(5).color, red);
    EXPECT_EQ(coloured[1]->GetShell()->GetTag(0).color, blue);

    // A sheet beside a closed part.
    MbPolygonShell sheet = makeBox({200, 0, 0}, {300, 100, 100});
    sheet.faces.pop_back();
    const SPtr<MbSolid> mixed = AggregateSolids(std::vector{parts[0], SPtr<MbSolid>(new MbSolid(std::move(sheet)))});
    // The five-sided sheet adds no volume, but it makes the whole count as open.
    EXPECT_DOUBLE_EQ(mixed->GetVolume(), 1e6);
    EXPECT_FALSE(mixed->IsClosed());

    // The inner box becomes a void of 80 x 80 x 80. Its six faces touch none of the outer ones,
    // yet both sets belong to one part with 12 faces.
    const SPtr<MbSolid> hollow = UnionResult(*parts[0], *makeBoxSolid({10, 10, 10}, {90, 90, 90}), bo_Difference);
    EXPECT_NEAR(hollow->GetVolume(), 1e6 - 512000, 1e-3);
    EXPECT_FALSE(hollow->IsMultiSolid());
    EXPECT_EQ(DetachParts(*hollow)[0]->GetFacesCount(), 12);
}

TEST(Solid, NamesAndColoursSurvive)
{
    const SPtr<MbSolid> wall = makeBoxSolid({0, 0, 0}, {4000, 200, 3000});
    for (size_t i = 0; i < 6; ++i)
        wall->GetFace(i)->SetName(MbName(SimpleName(100 + i)));
    wall->GetFace(1)->SetColor(MbColor(255, 0, 0));
    const SPtr<MbSolid> window = makeBoxSolid({1000, 0, 1000}, {2000, 200, 2000});
    for (size_t i = 0; i < 6; ++i)
        window->GetFace(i)->SetName(MbName(200));
    // The window is exactly as thick as the wall, so its two ends vanish in the wall's sides: 6
    // faces and 4 reveals make 10.
    const SPtr<MbSolid> result = UnionResult(*wall, *window, bo_Difference);
    ASSERT_EQ(result->GetFacesCount(), 10);
    EXPECT_EQ(result->GetShell()->FindFaceByName(MbName(101))->GetColor(), MbColor(255, 0, 0));
    EXPECT_NEAR(result->GetShell()->FindFaceByName(MbName(102))->GetArea(), 4000 * 3000 - 1e6, 1e-3);
    EXPECT_EQ(result->GetShell()->FindFaceByName(MbName(102))->GetLoopsCount(), 2);
    EXPECT_TRUE(result->GetShell()->FindFaceByName(MbName(200)));
    EXPECT_EQ(result->GetShell()->FindFaceByName(MbName(7)), nullptr);

    // Neighbours of one plane stay apart while their names differ.
    const SPtr<MbSolid> next = makeBoxSolid({4000, 0, 0}, {5000, 200, 3000});
    // The bodies meet at x = 4000, where both lose an end, so 5 + 5 faces are left. Once face 2 of
    // the second has the same name as its neighbour in the wall, that pair merges and 9 remain.
    EXPECT_EQ(UnionResult(*wall, *next, bo_Union)->GetFacesCount(), 10);
    next->GetFace(2)->SetName(MbName(102));
    EXPECT_EQ(UnionResult(*wall, *next, bo_Union)->GetFacesCount(), 9);
}

TEST(Solid, BooleanCodes)
{
    const SPtr<MbSolid> box = makeBoxSolid({0, 0, 0}, {100, 100, 100});
    const SPtr<MbSolid> far = makeBoxSolid({500, 0, 0}, {600, 100, 100});
    const SPtr<MbSolid> around = makeBoxSolid({-1, -1, -1}, {101, 101, 101});
    MbeBooleanCode code;
    // The code tells what the body alone can't: the box comes back whole if nothing was cut, and
    // null can mean that nothing is left or that the operation failed.
    EXPECT_DOUBLE_EQ(UnionResult(*box, *far, bo_Difference, &code)->GetVolume(), 1e6);
    EXPECT_EQ(code, bc_Unchanged);
    EXPECT_EQ(UnionResult(*box, *around, bo_Difference, &code), nullptr);
    EXPECT_EQ(code, bc_NothingLeft);
    EXPECT_EQ(UnionResult(*box, *far, bo_Intersect, &code), nullptr);
    EXPECT_EQ(code, bc_NothingLeft);
    EXPECT_DOUBLE_EQ(UnionResult(*box, *far, bo_Union, &code)->GetVolume(), 2e6);
    EXPECT_EQ(code, bc_Success);

    EXPECT_TRUE(IsSolidsIntersection(*box, {}, *around, {}));
    EXPECT_FALSE(IsSolidsIntersection(*box, {}, *far, {}));
    MbMatrix3D touch, overlap;
    // The far box starts at x = 500. Moved by -400 it shares a face with the box at x = 100, which
    // is no intersection; moved by -401 it overlaps by 1.
    touch.Move({-400, 0, 0});
    overlap.Move({-401, 0, 0});
    EXPECT_FALSE(IsSolidsIntersection(*box, {}, *far, touch));
    EXPECT_TRUE(IsSolidsIntersection(*box, {}, *far, overlap));

    // A body with a gap cuts nothing, so nobody knows what it shares.
    MbPolygonShell leaky = makeBox({50, 50, 50}, {150, 150, 150});
    leaky.faces.pop_back();
    const SPtr<MbSolid> unsound = new MbSolid(leaky);
    EXPECT_EQ(UnionResult(*box, *unsound, bo_Intersect, &code), nullptr);
    EXPECT_EQ(code, bc_Failure);
    // When in doubt the answer is yes, although the intersection above gave no body.
    EXPECT_TRUE(IsSolidsIntersection(*box, {}, *unsound, {}));
}

TEST(Solid, VoidsMayTouchTheOutside)
{
    // A shaft that stands on its edge, which lies in the top of the box, but for a rounding error.
    MbPolygonShell shaft = makeBox({0, 10, 0}, {1, 90, 1});
    // The unit square of the section becomes one with corners at z 20, 60, 60 and 100. Its sides
    // are 40 * sqrt(2) long, so its area is 3200; the shaft is 80 long.
    shaft.Transform(MbMatrix3D({40, 0, 40}, {0, 1, 0}, {-40, 0, 40}, {50, 0, 20 + 1e-9}));
    const SPtr<MbSolid> box = makeBoxSolid({0, 0, 0}, {100, 100, 100});
    const SPtr<MbSolid> hollow = UnionResult(*box, *SPtr<MbSolid>(new MbSolid(shaft)), bo_Difference);
    EXPECT_NEAR(hollow->GetVolume(), 1e6 - 3200 * 80, 1);
    EXPECT_EQ(DetachParts(*hollow).size(), 1);
}

TEST(Solid, VoidsStayInTheirBody)
{
    // A hollow bar through a ring, whose box is the smaller one.
    const SPtr<MbSolid> bar = UnionResult(*makeBoxSolid({0, -500, 0}, {100, 500, 100}),
                                          *makeBoxSolid({10, 10, 10}, {90, 90, 90}), bo_Difference);
    // The ring leaves a gap of 10 around the bar. Its bounding box has 9e6 against the bar's 1e7,
    // and the void from 10 to 90 lies in both. Giving a void to the smallest box around it would
    // put it into the wrong body.
    const SPtr<MbSolid> ring = UnionResult(*makeBoxSolid({-100, 0, -100}, {200, 100, 200}),
                                           *makeBoxSolid({-10, -1, -10}, {110, 101, 110}), bo_Difference);
    const auto parts = DetachParts(*AggregateSolids(std::vector{bar, ring}));
    ASSERT_EQ(parts.size(), 2);
    EXPECT_NEAR(parts[0]->GetVolume(), 1e7 - 512000, 1);
    EXPECT_NEAR(parts[1]->GetVolume(), 1e7 * 0.9 - 14400 * 100, 1);
}

TEST(Solid, CutsLeaveNoSkins)
{
    // Takes half of the box away, but its end leans by a few thousandths and misses an edge of the box.
    MbPolygonShell tool = makeBox({50, -1, -1}, {100, 101, 101});
    // The end runs from x = 100.0015 at y = 0 to 99.9975 at y = 100 and crosses the side of the
    // box at y = 37.5. Beyond that an exact cut leaves a wedge up to 0.0025 thick, which must not
    // survive.
    for (MbCartPoint3D& p : tool.points)
        if (p.x == 100)
            p.x = 100.0015 - 4e-5 * p.y;
    const SPtr<MbSolid> box = makeBoxSolid({0, 0, 0}, {100, 100, 100});
    const SPtr<MbSolid> half = UnionResult(*box, *SPtr<MbSolid>(new MbSolid(tool)), bo_Difference);
    EXPECT_EQ(half->GetFacesCount(), 6);
    EXPECT_DOUBLE_EQ(half->GetGabarit().pmax.x, 50);
}

// Bodies of many faces are cut only where they meet; the rest is kept, dropped or turned as a whole.
TEST(Solid, ManyFacesAreCutLikeFew)
{
    const SPtr<MbSolid> cube = SewPolygons(looseCube(16), 0.01, false);
    ASSERT_EQ(cube->GetFacesCount(), 6 * 16 * 16);
    // The corner box shares 100 x 100 x 100 with the cube, so it adds 8e6 - 1e6, and six faces of
    // either body remain. The box set on top continues four sides of the cube, which merge with
    // its own and leave six faces.
    const struct
    {
        const char* name;
        SPtr<MbSolid> other;
        OperationType type;
        double volume;
        size_t faces;
    } cases[] = {
        {"opening", makeBoxSolid({100, -1, 100}, {200, 1001, 200}), bo_Difference, 0.99e9, 10},
        {"void", makeBoxSolid({100, 100, 100}, {200, 200, 200}), bo_Difference, 0.999e9, 12},
        {"body inside", makeBoxSolid({100, 100, 100}, {200, 200, 200}), bo_Union, 1e9, 6},
        {"shared body inside", makeBoxSolid({100, 100, 100}, {200, 200, 200}), bo_Intersect, 1e6, 6},
        {"corner", makeBoxSolid({900, 900, 900}, {1100, 1100, 1100}), bo_Union, 1.007e9, 12},
        {"set on top", makeBoxSolid({0, 0, 1000}, {1000, 1000, 1500}), bo_Union, 1.5e9, 6},
    };
    for (const auto& [name, other, type, volume, faces] : cases) {
        SCOPED_TRACE(name);
        const SPtr<MbSolid> result = UnionResult(*cube, *other, type);
        ASSERT_TRUE(result);
        EXPECT_TRUE(result->IsClosed());
        EXPECT_NEAR(result->GetVolume(), volume, 1);
        // The counts also demand that the squares of a plane are merged in the result, even far
        // away from the cut.
        EXPECT_EQ(result->GetFacesCount(), faces);
    }
    // Here the body of many faces is the tool, and nothing of it meets the outer box: 8e9 - 1e9.
    const SPtr<MbSolid> around = makeBoxSolid({-500, -500, -500}, {1500, 1500, 1500});
    EXPECT_NEAR(UnionResult(*around, *cube, bo_Difference)->GetVolume(), 7e9, 1);
}

TEST(Solid, OpenSheetsAreCut)
{
    // A wall with a gap in one end is still cut like a body.
    const SPtr<MbSolid> window = makeBoxSolid({1000, -10, 1000}, {2000, 210, 2000});
    MbPolygonShell leaky = makeBox({0, 0, 0}, {4000, 200, 3000});
    leaky.faces.pop_back();
    // The triangle covers half of the removed end, so there are six faces but a gap remains. The
    // window adds its four reveals all the same.
    leaky.AddFace({3, 0, 4});
    const SPtr<MbSolid> cut = UnionResult(*SPtr<MbSolid>(new MbSolid(leaky)), *window, bo_Difference);
    ASSERT_TRUE(cut);
    EXPECT_EQ(cut->GetFacesCount(), 10);

    // Five sides of a box only get a hole.
    MbPolygonShell open = makeBox({0, 0, 0}, {4000, 200, 3000});
    open.faces.erase(open.faces.begin() + 1);
    const SPtr<MbSolid> sheet = new MbSolid(open);
    // A sheet has no inside, so there are no reveals, just two holes of 1000 x 1000. The
    // intersection is the two pieces cut out, and the union keeps the five faces beside the
    // window's six.
    const SPtr<MbSolid> pierced = UnionResult(*sheet, *window, bo_Difference);
    ASSERT_TRUE(pierced);
    EXPECT_EQ(pierced->GetFacesCount(), 5);
    EXPECT_NEAR(pierced->GetArea(), sheet->GetArea() - 2e6, 1e-3);
    EXPECT_NEAR(UnionResult(*sheet, *window, bo_Intersect)->GetArea(), 2e6, 1e-3);
    EXPECT_EQ(UnionResult(*sheet, *window, bo_Union)->GetFacesCount(), 11);
}

TEST(Solid, TrianglesCoverFacesWithHoles)
{
    const SPtr<MbSolid> wall = makeBoxSolid({0, 0, 0}, {4000, 200, 3000});
    // Two plain holes, a door that notches the outline at the floor, and a small window whose sill
    // is level with the tops of the others.
    const SPtr<MbSolid> windows[] = {
        makeBoxSolid({500, -1, 1000}, {1000, 201, 2000}), makeBoxSolid({1500, -1, 1000}, {2000, 201, 2000}),
        makeBoxSolid({3000, -1, 0}, {3500, 201, 2000}), makeBoxSolid({2500, -1, 2000}, {2700, 201, 2200})};
    const SPtr<MbSolid> cut = UnionResult(*wall, windows, bo_Difference);
    const SPtr<MbMesh> mesh = CalculateMesh(*cut);
    ASSERT_EQ(mesh->GridsCount(), cut->GetFacesCount());
    EXPECT_EQ(mesh->GetRefItem().get(), cut->GetShell());
    for (size_t i = 0; i < mesh->GridsCount(); ++i) {
        double area = 0;
        const MbVector3D normal = cut->GetFace(i)->GetNormal();
        for (size_t k = 0; k < mesh->GetGrid(i)->TrianglesCount(); ++k) {
            const auto [a, b, c] = mesh->GetGrid(i)->GetTrianglePoints(k);
            // Here | is the cross product and * the scalar one, so this is the area of the
            // triangle, negative if it is turned against the face. With no negative part and the
            // right sum, no triangle can overlap another unnoticed or fill a hole.
            const double part = ((b - a) | (c - a)) * normal / 2;
            EXPECT_GE(part, 0);
            area += part;
        }
        EXPECT_NEAR(area, cut->GetFace(i)->GetArea(), 1e-3);
    }
}

TEST(Solid, TrianglesKeepClearOfNotches)
{
    // A corner lies on the straight way between two others.
    const std::vector<MbCartPoint> notched{{0, 0},     {900, 0},   {900, 600}, {700, 600},
                                           {700, 400}, {300, 400}, {300, 600}, {0, 600}};
    // Steps of 15 degrees make a full turn. The four corners at y = 600 lie on one line, and
    // rounding puts them now on this side of it, now on that.
    for (int turn = 0; turn < 24; ++turn) {
        const SPtr<MbSolid> slab =
            ExtrusionSolid({MbPlacement3D(), {MbContour::Polyline(notched, true)}}, MbVector3D::zAxis, {200, 0});
        slab->Rotate(MbAxis3D::zAxis, turn * std::numbers::pi / 12);
        const SPtr<MbMesh> mesh = CalculateMesh(*slab);
        double area = 0;
        for (size_t i = 0; i < mesh->GridsCount(); ++i)
            for (size_t k = 0; k < mesh->GetGrid(i)->TrianglesCount(); ++k) {
                const auto [a, b, c] = mesh->GetGrid(i)->GetTrianglePoints(k);
                // This area has no sign, so a triangle laid across the notch adds to the sum
                // instead of cancelling out.
                area += ((b - a) | (c - a)).Length() / 2;
            }
        EXPECT_NEAR(area, slab->GetArea(), 1) << turn;
    }
}

TEST(Model, HoldsItemsInOrder)
{
    SPtr<MbModel> model = new MbModel;
    EXPECT_TRUE(model->GetGabarit().IsEmpty());
    // A null is ignored, so the box that follows gets the index 0.
    model->AddItem(nullptr);
    model->AddItem(makeBoxSolid({0, 0, 0}, {1, 1, 1}));
    SPtr<MbModel> other = new MbModel;
    other->AddItem(makeBoxSolid({5, 5, 5}, {7, 7, 7}), 3);
    // The items go in behind the present ones and bring their names along.
    model->AddModel(*other->Duplicate());
    EXPECT_EQ(model->ItemsCount(), 2);
    EXPECT_EQ(model->GetItemName(0), UNDEFINED_SNAME);
    EXPECT_EQ(model->GetItemName(1), 3);
    SPtr<MbModel> copy = model->Duplicate();
    // The original must stay where it is, so the duplicate can't share the position of its bodies.
    copy->Move({1, 0, 0});
    EXPECT_EQ(copy->GetGabarit().pmax, MbCartPoint3D(8, 7, 7));
    EXPECT_EQ(model->GetGabarit().pmax, MbCartPoint3D(7, 7, 7));
}

} // namespace
