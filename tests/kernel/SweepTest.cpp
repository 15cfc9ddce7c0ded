/*
 * Checks bodies made by moving a flat figure, by extrusion, by revolution, along a way or bent
 * round an arc, and then what boolean operations make of them. A figure is a set of contours in a
 * placement; the bodies go on to UnionResult or CutSolid, and CalculatePolygons turns them into
 * flat faces. Expected volumes come from plain geometry, often the area of the section times the
 * length of its middle line. Volumes of curved bodies mostly get narrow margins, those of their
 * polygons wider ones. Input that can make no body has to give null.
 */
#include "kernel/Sweep.h"

#include "kernel/Arc.h"
#include "kernel/Arc3D.h"
#include "kernel/Bodies.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/CurveBoundedSurface.h"
#include "kernel/Fillet.h"
#include "kernel/Line.h"
#include "kernel/Line3D.h"

#include <BRepPrimAPI_MakeCylinder.hxx>
#include <gp_Ax2.hxx>

#include <numbers>

namespace {

constexpr double pi = std::numbers::pi;

SPtr<MbContour> rectangle(double x1, double y1, double x2, double y2)
{
    // The corners run counter-clockwise as long as x1 < x2 and y1 < y2. Equal y values give a
    // figure without area, which the extrusion test uses on purpose.
    return MbContour::Polyline(std::vector<MbCartPoint>{{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}}, true);
}

SPtr<MbContour> circle(const MbCartPoint& centre, double radius)
{
    // One arc that closes on itself is the whole contour, so a body extruded from it has a single
    // round side.
    return new MbContour(SPtr<MbCurve>(new MbArc(centre, radius)));
}

// The volume of the polygons that an exporter would write.
double facetVolume(const MbSolid& solid)
{
    const MbPolygonShell polygons = CalculatePolygons(*solid.GetShell());
    // The volume of polygons means little while they have gaps. A failure is reported here, but
    // the calling test goes on with the number.
    EXPECT_TRUE(polygons.IsClosed());
    return polygons.GetVolume();
}

TEST(Sweep, Extrusions)
{
    // The two directions are the figure's own axes: its x runs along x and its y upwards, so the
    // plane stands and has to be extruded along y.
    const MbPlacement3D upright(MbVector3D::xAxis, MbVector3D::zAxis, {0, 0, 500});
    // The contours don't say which is outline, hole or island; that has to come from how they lie
    // in each other. The tube below even names its bore first.
    const std::vector<SPtr<MbContour>> frame{rectangle(0, 0, 1000, 1000), rectangle(100, 100, 900, 900),
                                             rectangle(400, 400, 600, 600)};
    const std::vector<SPtr<MbContour>> tube{circle({0, 0}, 60), circle({0, 0}, 100)};
    // The small circle reaches to 80 + 20 = 100 and so touches the large one in a single point.
    const std::vector<SPtr<MbContour>> touching{circle({0, 0}, 100), circle({80, 0}, 20)};
    // The first extrusion value goes along the direction, the second against it: {6, 1} makes a
    // height of 7 and, with a figure of 4 x 5, a volume of 140. The length of the direction
    // doesn't count, as (0, 0, -2) shows. The oblique body goes 10 along (3, 0, 4), so it rises by
    // 10 * 4 / 5 = 8 and has 20 * 8 = 160.
    const struct
    {
        const char* name;
        MbSweptData figure;
        MbVector3D direction;
        ExtrusionValues values;
        double volume;
        size_t faces, parts;
        MbCartPoint3D lowest;
    } cases[] = {
        {"box", {{}, rectangle(0, 0, 4, 5)}, {0, 0, 1}, {6, 1}, 140, 6, 1, {0, 0, -1}},
        {"downwards", {{}, rectangle(0, 0, 4, 5)}, {0, 0, -1}, {6, 1}, 140, 6, 1, {0, 0, -6}},
        {"oblique", {{}, rectangle(0, 0, 4, 5)}, {3, 0, 4}, {10, 0}, 160, 6, 1, {0, 0, 0}},
        {"standing", {upright, rectangle(0, 0, 10, 20)}, {0, -1, 0}, {5, 0}, 1000, 6, 1, {0, -5, 500}},
        {"hole and island", {{}, frame}, {0, 0, 1}, {10, 0}, 10 * (1e6 - 64e4 + 4e4), 16, 2, {0, 0, 0}},
        {"tube", {{}, tube}, {0, 0, 1}, {1000, 0}, 64e5 * pi, 4, 1, {-100, -100, 0}},
        {"tube whose bore touches its side", {{}, touching}, {0, 0, 1}, {1000, 0}, 96e5 * pi, 4, 1, {-100, -100, 0}},
        {"tube downwards", {{}, tube}, {0, 0, -2}, {1000, 0}, 64e5 * pi, 4, 1, {-100, -100, -1000}},
    };
    for (const auto& [name, figure, direction, values, volume, faces, parts, lowest] : cases) {
        SCOPED_TRACE(name);
        const SPtr<MbSolid> solid = ExtrusionSolid(figure, direction, values);
        ASSERT_TRUE(solid);
        EXPECT_NEAR(solid->GetVolume(), volume, 1e-6 * volume);
        // The frame has 4 + 4 sides and 2 ends, and the island is a box with 6 faces of its own:
        // 16 in 2 parts. A tube has two round sides and two ends.
        EXPECT_EQ(solid->GetFacesCount(), faces);
        EXPECT_EQ(DetachParts(*solid).size(), parts);
        EXPECT_TRUE(solid->IsClosed());
        EXPECT_TRUE(solid->GetGabarit().pmin.IsSame(lowest, 1e-5));
        // Flat pieces only come near a round side, hence 3 percent here against a millionth above.
        EXPECT_NEAR(facetVolume(*solid), volume, 0.03 * volume);
    }
    // In turn: no height, a direction that lies in the plane of the figure, a figure without area,
    // and a contour without segments.
    EXPECT_EQ(ExtrusionSolid({{}, rectangle(0, 0, 4, 5)}, {0, 0, 1}, {0, 0}), nullptr);
    EXPECT_EQ(ExtrusionSolid({{}, rectangle(0, 0, 4, 5)}, {1, 0, 0}, {10, 0}), nullptr);
    EXPECT_EQ(ExtrusionSolid({{}, rectangle(0, 0, 4, 0)}, {0, 0, 1}, {10, 0}), nullptr);
    EXPECT_EQ(ExtrusionSolid({{}, SPtr<MbContour>(new MbContour)}, {0, 0, 1}, {10, 0}), nullptr);

    // What a division by 0 leaves makes no body, either.
    const double nan = std::nan("");
    const SPtr<MbContour> square = rectangle(0, 0, 4, 4);
    // Comparisons with nan are false, so a plain check such as "length < limit" lets it pass. It
    // is tried here in a centre, a length, an angle and an axis.
    EXPECT_EQ(ExtrusionSolid({{}, circle({nan, 0}, 5)}, {0, 0, 1}, {10, 0}), nullptr);
    EXPECT_EQ(ExtrusionSolid({{}, square}, {0, 0, 1}, {nan, 0}), nullptr);
    EXPECT_EQ(RevolutionSolid({{}, square}, MbAxis3D::xAxis, {nan, 0}), nullptr);
    EXPECT_EQ(RevolutionSolid({{}, square}, MbAxis3D({}, MbVector3D(nan, 0, 0)), {1, 0}), nullptr);
}

TEST(Sweep, RevolutionsAndWays)
{
    // A square of 10 whose middle runs on a circle of 100 about the z axis.
    const MbPlacement3D upright(MbVector3D::xAxis, MbVector3D::zAxis, {0, 0, 0});
    const MbSweptData square(upright, rectangle(95, -5, 105, 5));
    // The area of the section, 10 * 10, times the way of its centre, 2 * pi * 100.
    const double ring = 100 * 2 * pi * 100;
    const SPtr<MbSolid> whole = RevolutionSolid(square, MbAxis3D::zAxis, {2 * pi, 0});
    EXPECT_NEAR(whole->GetVolume(), ring, 1);
    const SPtr<MbSolid> quarter = RevolutionSolid(square, MbAxis3D::zAxis, {pi / 2, 0});
    EXPECT_NEAR(quarter->GetVolume(), ring / 4, 1);
    EXPECT_NEAR(quarter->GetGabarit().pmax.y, 105, 1e-5);
    // The angles work like the extrusion values: the first turns counter-clockwise about the axis,
    // to y = 105, the second the other way, to y = -105.
    EXPECT_NEAR(RevolutionSolid(square, MbAxis3D::zAxis, {0, pi / 2})->GetGabarit().pmin.y, -105, 1e-5);
    EXPECT_EQ(RevolutionSolid(square, MbAxis3D::zAxis, {0, 0}), nullptr);

    const MbArc3D bend({0, 0, 0}, {100, 0, 0}, {0, 100, 0}, MbVector3D::zAxis, 1);
    // The bend starts at (100, 0, 0), the middle of the square, so the sweep must give the same
    // volume as the quarter revolution.
    EXPECT_NEAR(EvolutionSolid(square, bend)->GetVolume(), ring / 4, 1);

    // A square bar round a corner and a square frame: mitred, so the volume is that of the middle line.
    const MbPlacement3D across({0, 0, 0}, MbVector3D::xAxis);
    const SPtr<MbContour> section = rectangle(-5, -5, 5, 5);
    const MbCartPoint3D corners[] = {{0, 0, 0}, {1000, 0, 0}, {1000, 500, 0}, {0, 500, 0}};
    std::vector<SPtr<MbCurve3D>> sides;
    for (int i = 0; i < 4; ++i)
        sides.emplace_back(new MbLineSegment3D(corners[i], corners[(i + 1) % 4]));
    // Two sides are 1500 long: 1500 * 100. Each piece has four faces, and the two ends make it 10.
    // The closed frame has no ends, so 4 * 4 faces and 3000 * 100.
    const SPtr<MbSolid> bar = EvolutionSolid({across, section}, MbContour3D({sides[0], sides[1]}));
    EXPECT_NEAR(bar->GetVolume(), 150000, 1e-6);
    EXPECT_EQ(bar->GetFacesCount(), 10);
    const SPtr<MbSolid> frame = EvolutionSolid({across, section}, MbContour3D(sides));
    EXPECT_NEAR(frame->GetVolume(), 300000, 1e-6);
    EXPECT_EQ(frame->GetFacesCount(), 16);
    EXPECT_TRUE(bar->IsClosed() && frame->IsClosed());

    // A pipe: 1000 straight, a quarter bend of radius 100, 1000 straight.
    const SPtr<MbCurve3D> first = new MbLineSegment3D({100, -1000, 0}, {100, 0, 0});
    const SPtr<MbCurve3D> last = new MbLineSegment3D({0, 100, 0}, {-1000, 100, 0});
    const MbContour3D way({first, bend.Duplicate(), last});
    const double length = 2000 + 50 * pi;
    // An inner radius of 0 makes a full rod. Each of the three pieces of the way gives one round
    // face, and the ends make it five.
    const SPtr<MbSolid> rod = SweptDiskSolid(10, 0, way);
    ASSERT_TRUE(rod);
    EXPECT_NEAR(rod->GetVolume(), 100 * pi * length, 1e-3);
    EXPECT_EQ(rod->GetFacesCount(), 5);
    EXPECT_TRUE(rod->GetGabarit().pmin.IsSame({-1000, -1000, -10}));
    EXPECT_TRUE(rod->GetGabarit().pmax.IsSame({110, 110, 10}));
    EXPECT_TRUE(rod->IsClosed());
    EXPECT_NEAR(facetVolume(*rod), 100 * pi * length, 0.03 * 100 * pi * length);
    // The arc has a radius of 100 and passes its lowest point, z = -100, halfway between ends at z
    // = -60. With the rod's radius of 10 that makes -110, which a box taken from the ends alone
    // would miss.
    const MbArc3D sag({0, 0, 0}, {-80, 0, -60}, {80, 0, -60}, -MbVector3D::yAxis, 1);
    EXPECT_NEAR(SweptDiskSolid(10, 0, sag)->GetGabarit().pmin.z, -110, 1e-5); // in its middle
    // A beam with an elliptical section, on an arc of 20 m in a plane that leans over by 60 degrees.
    const MbCartPoint3D foot(20000 * std::sin(0.1), 20000 * std::cos(0.1), 0);
    const MbArc3D bow({0, 0, 0}, foot, {-foot.x, foot.y, 0}, MbVector3D::zAxis, 1);
    const SPtr<MbSolid> beam =
        EvolutionSolid({MbPlacement3D(foot, bow.GetLimitTangent(1)), new MbContour(new MbArc(200, 100, {}))}, bow);
    beam->Rotate(MbAxis3D::xAxis, pi / 3);
    // Leaning by 60 degrees brings the crown to y = 20000 * cos(60°) = 10000. An ellipse reaches
    // as far as the root of the squares of its projected half axes, here about 132; a rectangle
    // around the section would give 100 + 87 = 187.
    EXPECT_NEAR(beam->GetGabarit().pmax.y, 20000 / 2 + std::hypot(200 / 2, 100 * std::sin(pi / 3)), 1e-5);
    const SPtr<MbSolid> pipe = SweptDiskSolid(10, 8, way);
    ASSERT_TRUE(pipe);
    // The bore leaves 10 * 10 - 8 * 8 = 36 of the section.
    EXPECT_NEAR(pipe->GetVolume(), 36 * pi * length, 1e-3);
    EXPECT_NEAR(SweptDiskSolid(10, 8, *first)->GetVolume(), 36 * pi * 1000, 1e-2);

    // A sharp corner is a mitre, so the volume is that of the middle line.
    const MbContour3D corner({first, new MbLineSegment3D({100, 0, 0}, {-900, 0, 0})});
    EXPECT_NEAR(SweptDiskSolid(10, 0, corner)->GetVolume(), 100 * pi * 2000, 100);

    // The same for an ellipse.
    const MbContour3D gentle(
        {new MbLineSegment3D({0, 0, 0}, {2000, 0, 0}), new MbLineSegment3D({2000, 0, 0}, {4000, 800, 0})});
    const SPtr<MbSolid> ellipse = EvolutionSolid({across, new MbContour(new MbArc(180, 33, {}))}, gentle);
    ASSERT_TRUE(ellipse);
    // The way turns by about 22 degrees, since it rises 800 over 2000.
    EXPECT_NEAR(ellipse->GetVolume() / (180 * 33 * pi * gentle.GetMetricLength()), 1, 0.01);
    // Neither a radius of 0 nor a bore as wide as the pipe leaves any material.
    EXPECT_EQ(SweptDiskSolid(0, 0, corner), nullptr);
    EXPECT_EQ(SweptDiskSolid(10, 10, corner), nullptr);
}

// A section whose middle is on the way has the volume of that middle line, whatever the corners.
TEST(Sweep, FiguresGoRoundCorners)
{
    const auto line = [](const MbCartPoint3D& from, const MbCartPoint3D& to) {
        return SPtr<MbCurve3D>(new MbLineSegment3D(from, to));
    };
    // The centre is placed so that the arc of radius 3000 leaves the end of the line at the given
    // angle. At 0 it would go on smoothly; 0.01 is so close to it that the corner is easily taken
    // for none, and -60 bends sharply.
    const auto lineAndArc = [&](double degrees) {
        const double angle = degrees * pi / 180;
        const MbCartPoint3D corner(2000, 0, 0), centre(2000 - 3000 * std::sin(angle), 3000 * std::cos(angle), 0);
        MbCartPoint3D end = corner;
        // The end comes from turning the corner about the centre, so both ends have the same
        // radius.
        end.Rotate(MbAxis3D(centre, MbVector3D::zAxis), pi / 4);
        return SPtr<MbCurve3D>(new MbContour3D(
            {line({}, corner), SPtr<MbCurve3D>(new MbArc3D(centre, corner, end, MbVector3D::zAxis, 1))}));
    };
    const SPtr<MbCurve3D> ellipse = MakeCurve3D(*MbArc(3000, 2000, {}).Trimmed(0, pi / 2), {});
    // The polyline leaves its plane at the last corner. The triangle comes back to its start, so
    // the body has no ends and has a mitre there, too.
    const std::pair<const char*, SPtr<MbCurve3D>> ways[] = {
        {"hardly a corner", lineAndArc(0.01)},
        {"a degree", lineAndArc(1)},
        {"a sharp one", lineAndArc(-60)},
        {"ellipse", ellipse},
        {"polyline", new MbContour3D({line({}, {0, 1000, 0}), line({0, 1000, 0}, {500, 1500, 0}),
                                      line({500, 1500, 0}, {500, 1500, 900})})},
        {"triangle",
         new MbContour3D({line({}, {0, 1000, 0}), line({0, 1000, 0}, {1500, 1500, 0}), line({1500, 1500, 0}, {})})},
    };
    const SPtr<MbContour> slot = CreateContourFillets(*rectangle(-50, -100, 50, 100), std::vector<double>(4, 20));
    const std::pair<const char*, std::vector<SPtr<MbContour>>> figures[] = {
        {"box", {rectangle(-50, -100, 50, 100)}},
        {"tube", {circle({}, 80), circle({}, 72)}},
        {"rounded tube", {slot, rectangle(-40, -90, 40, 90)}},
    };
    for (const auto& [wayName, way] : ways)
        for (const auto& [figureName, figure] : figures) {
            SCOPED_TRACE(std::string(figureName) + " along " + wayName);
            // The argument 1 asks for the start of the way. The figure stands square to the way
            // there, with its middle on it, which the expected volume relies on.
            const SPtr<MbSolid> body =
                EvolutionSolid({MbPlacement3D(way->GetLimitPoint(1), way->GetLimitTangent(1)), figure}, *way);
            ASSERT_TRUE(body);
            EXPECT_TRUE(body->IsClosed());
            // The first contour is the outline and the second, if there is one, the bore. The
            // absolute values keep the sense of the contours out of the result.
            const double area =
                std::abs(figure[0]->GetArea()) - (figure.size() > 1 ? std::abs(figure[1]->GetArea()) : 0);
            EXPECT_NEAR(body->GetVolume() / (area * way->GetMetricLength()), 1, 1e-4);

            const SPtr<MbCurve3D> farWay = way->Duplicate();
            // The way now lies more than 10 km off, where doubles are coarser. Tolerances that
            // hang on the size of the coordinates would show as another number of faces.
            farWay->Move({1e7, -3e6, 2e5});
            const SPtr<MbSolid> farBody =
                EvolutionSolid({MbPlacement3D(farWay->GetLimitPoint(1), farWay->GetLimitTangent(1)), figure}, *farWay);
            ASSERT_TRUE(farBody);
            EXPECT_EQ(farBody->GetFacesCount(), body->GetFacesCount());
        }
}

TEST(Sweep, BentProfiles)
{
    // An opening 1000 long and 500 high through a round wall of 200, its baseline in the middle.
    const MbArc guide({0, 0}, {3000, 0}, {0, 3000}, 1);
    // The area that a ring from 2900 to 3100 has per radian, 600000. The opening takes 1000 / 3000
    // of a radian, so it has 600000 / 3 * 500 = 1e8.
    const double area = (3100. * 3100 - 2900. * 2900) / 2;
    // The x of the profile is measured along the guide and its y is the height. The last two
    // values are the thickness on either side of the guide.
    const SPtr<MbSolid> box = BentSolid(*rectangle(500, 0, 1500, 500), guide, 100, 100);
    ASSERT_TRUE(box);
    EXPECT_NEAR(box->GetVolume(), area * 1000 / 3000 * 500, 10);
    // The panes take 300 x 300 and 400 x 300 out of the profile, together 700 x 300.
    const std::vector<SPtr<MbContour>> panes{rectangle(600, 100, 900, 400), rectangle(1000, 100, 1400, 400)};
    const SPtr<MbSolid> frame = BentSolid(*rectangle(500, 0, 1500, 500), guide, 100, 100, panes);
    ASSERT_TRUE(frame);
    EXPECT_NEAR(frame->GetVolume(), area / 3000 * (1000 * 500 - 700 * 300), 1000);
    const SPtr<MbSolid> round = BentSolid(*circle({1000, 1000}, 300), guide, 100, 100);
    ASSERT_TRUE(round);
    EXPECT_NEAR(round->GetVolume(), area / 3000 * pi * 300 * 300, 1000);

    // This guide starts at (0, 3000) and runs towards (3000, 0). The first thickness lies on its
    // outer side, so y reaches 3000 + 50, and the profile begins at the start of the guide, so x
    // doesn't go below 0.
    const MbArc clockwise({0, 0}, {0, 3000}, {3000, 0}, -1);
    const SPtr<MbSolid> outside = BentSolid(*rectangle(0, 0, 100, 100), clockwise, 50, 0);
    ASSERT_TRUE(outside);
    EXPECT_NEAR(outside->GetGabarit().pmax.y, 3050, 0.01);
    EXPECT_GT(outside->GetGabarit().pmin.x, -1e-3);
}

// A round tower with five windows, one across the seam of its surfaces: few flat faces show it, and neighbours share
// their corners.
TEST(Boolean, LeavesFewFlatFacesOfRoundWallsWithWindows)
{
    const std::vector<SPtr<MbContour>> ring{circle({0, 0}, 3200), circle({0, 0}, 2900)};
    const SPtr<MbSolid> tower = ExtrusionSolid({{}, ring}, {0, 0, 1}, {6000, 0});
    std::vector<SPtr<MbSolid>> windows;
    // A window is 1200 long on a radius of 3000, which is 0.4 radians. Turning the guide by angle
    // - 0.2 puts the middle of the window at angle; the first one thus reaches from -0.2 to 0.2.
    for (const auto& [angle, low] : {std::pair(0., 900.), {0.2, 3900.}, {1.2, 900.}, {1.25, 2600.}, {4., 100.}}) {
        MbArc guide({0, 0}, {3000, 0}, {0, 3000}, 1);
        guide.Rotate({0, 0}, MbDirection(angle - 0.2));
        // With 300 to either side the tool spans the radii 2700 to 3300 and sticks out of the
        // wall, which goes from 2900 to 3200.
        windows.push_back(BentSolid(*rectangle(0, low, 1200, low + 1200), guide, 300, 300));
    }
    const SPtr<MbSolid> pierced = UnionResult(*tower, windows, bo_Difference);
    ASSERT_TRUE(pierced);
    const MbPolygonShell faces = CalculatePolygons(*pierced->GetShell());
    EXPECT_TRUE(faces.IsClosed());
    EXPECT_NEAR(faces.GetVolume(), pierced->GetVolume(), 0.005 * pierced->GetVolume());
    EXPECT_LT(faces.faces.size(), 500u);
    for (const MbPolygonShell::Face& face : faces.faces) {
        const auto corners = faces.GetOutline(face);
        // The area vector is square to the face, so its product with the way from the first
        // corner, divided by its length, is how far a corner lies off the plane of the face.
        const MbVector3D normal = faces.GetAreaVector(face);
        for (const auto corner : corners)
            EXPECT_NEAR((faces.points[corner] - faces.points[corners[0]]) * normal / normal.Length(), 0, 1e-6);
    }
}

// Boxes tell little of round bodies, nor does the middle of what the boxes share.
TEST(Boolean, TellsWhetherRoundBodiesMeet)
{
    const MbArc guide({0, 0}, {3000, 0}, {0, 3000}, 1), around({0, 0}, {3200, 0}, {0, 3200}, 1);
    // The wall fills the radii 2900 to 3100 over almost a quarter circle. The far corner of the
    // column is at 1900 * sqrt(2) = 2687, so it stands clear of the wall although its box lies
    // within the wall's. That of the stake is at 2970 and reaches in. The shell begins at 3100,
    // just where the wall ends.
    const SPtr<MbSolid> wall = BentSolid(*rectangle(0, 0, 4700, 500), guide, 100, 100),
                        opening = BentSolid(*rectangle(200, 100, 4500, 400), guide, 150, 150),
                        shell = BentSolid(*rectangle(0, 0, 5000, 500), around, 100, 100),
                        column = makeBoxSolid({1400, 1400, 0}, {1900, 1900, 500}),
                        stake = makeBoxSolid({1400, 1400, 0}, {2100, 2100, 500});
    // The middle of the box that these two share is about 2330 from the centre, in neither of
    // them, though they have a large volume in common.
    EXPECT_TRUE(IsSolidsIntersection(*wall, {}, *opening, {}));
    EXPECT_TRUE(IsSolidsIntersection(*wall, {}, *stake, {}));
    EXPECT_FALSE(IsSolidsIntersection(*wall, {}, *column, {}));
    EXPECT_FALSE(IsSolidsIntersection(*wall, {}, *shell, {})); // they only touch
}

// Plans in national coordinates lie thousands of kilometres away.
TEST(Sweep, RaisesRoundPlansWhereverTheyLie)
{
    for (const double radius : {900., 2500., 9540., 31000.})
        for (const MbCartPoint& centre : {MbCartPoint(0, 0), MbCartPoint(3.5e9, 5.6e9)}) {
            SCOPED_TRACE(testing::Message() << "radius " << radius << ", at " << centre.x);
            // With 700 / radius to either side of the direction at 1 radian, the middle line of
            // the wall is 1400 long whatever the radius.
            const double half = 700 / radius;
            // The sense also swaps the ends: 1 goes from 1 - half to 1 + half and -1 goes back. So
            // the inner arc starts at the angle where the outer one stops, and a straight line
            // joins them.
            const auto arc = [&](double r, int sense) {
                return MbArc(centre, centre + MbDirection(1 - sense * half) * r,
                             centre + MbDirection(1 + sense * half) * r, sense);
            };
            const MbArc outer = arc(radius + 100, 1), inner = arc(radius - 100, -1);
            const SPtr<MbContour> plan = new MbContour(
                {outer.Duplicate(), new MbLineSegment(outer.GetEndPoint(), inner.GetStartPoint()), inner.Duplicate()});
            plan->CloseByLineSeg();
            const SPtr<MbSolid> wall = ExtrusionSolid({{}, plan}, {0, 0, 1}, {3000, 0});
            ASSERT_TRUE(wall);
            // The outer arc is longer than 1400 by as much as the inner one is shorter, so the
            // volume is that of a straight wall. At the far centre neighbouring doubles are up to
            // 1e-6 mm apart.
            EXPECT_NEAR(wall->GetVolume(), 200. * 1400 * 3000, 1e4);
        }
}

// A window in a round wall, wherever the wall stands about its centre, and the centre on the site.
TEST(Boolean, CutsRoundWallsEverywhere)
{
    const MbCartPoint centres[] = {{0, 0}, {1e7, -3e6}};
    for (const MbCartPoint& centre : centres)
        for (const double radius : {2500., 9540.})
            for (const double angle : {0., 1., pi}) {
                SCOPED_TRACE(testing::Message() << "radius " << radius << ", angle " << angle << ", at " << centre.x);
                const double half = 2000 / radius;
                const auto arc = [&](double r, int sense) {
                    return MbArc(centre, centre + MbDirection(angle - sense * half) * r,
                                 centre + MbDirection(angle + sense * half) * r, sense);
                };
                // The guide covers the same angles as the wall, 4000 along its middle line, so
                // 2000 on it is the middle of the wall for each radius and angle.
                const MbArc guide = arc(radius, 1), outer = arc(radius + 100, 1), inner = arc(radius - 100, -1);
                const SPtr<MbContour> plan =
                    new MbContour({outer.Duplicate(), new MbLineSegment(outer.GetEndPoint(), inner.GetStartPoint()),
                                   inner.Duplicate()});
                plan->CloseByLineSeg();
                const SPtr<MbSolid> wall = ExtrusionSolid({{}, plan}, {0, 0, 1}, {3000, 0});
                for (const double width : {500., 1642.})
                    for (const double slope : {0., 70., -70.}) { // of the upper edge
                        const double left = 2000 - width / 2, right = 2000 + width / 2;
                        // The slope lowers the right corner by as much as it raises the left one.
                        // The mean height stays 1000, so the volume cut out is 200 * width * 1000
                        // for each slope.
                        const std::vector<MbCartPoint> corners = {
                            {left, 500}, {right, 500}, {right, 1500 - slope / 2}, {left, 1500 + slope / 2}};
                        // The tool is 105 thick on either side and the wall 100, so their round
                        // faces don't fall together.
                        const SPtr<MbSolid> window = BentSolid(*MbContour::Polyline(corners, true), guide, 105, 105);
                        const SPtr<MbSolid> rest = UnionResult(*wall, *window, bo_Difference);
                        ASSERT_TRUE(rest);
                        EXPECT_NEAR(rest->GetVolume(), 200 * (4000. * 3000 - width * 1000), 1000);
                        // Six faces of the wall and four reveals. More would mean that a round
                        // face came back in pieces.
                        EXPECT_EQ(rest->GetFacesCount(), 10);
                    }
            }
}

// The engine makes no flat pieces of a face that touches itself.
TEST(Boolean, KeepsTheFacesOfARoundWallWhoseWindowTouchesItsTop)
{
    // The guide is 4400 * 2.6 = 11440 long, enough for the wall of 11000.
    const MbArc guide({0, 0}, 4400, 0, 2.6, 1);
    // The tip of the gable is 0.0001 above the top of the wall, so the opening meets the upper
    // edge in practically one point, and the round sides of the wall touch themselves there.
    const std::vector<MbCartPoint> whole{{0, 0}, {11000, 0}, {11000, 3400}, {0, 3400}},
        gable{{300, 300}, {2000, 300}, {2000, 2890}, {1150, 3400.0001}, {300, 2890}};
    const SPtr<MbSolid> wall = BentSolid(*MbContour::Polyline(whole, true), guide, 185, 185);
    const SPtr<MbSolid> window = BentSolid(*MbContour::Polyline(gable, true), guide, 370, 370);
    const SPtr<MbSolid> cut = UnionResult(*wall, *window, bo_Difference);
    ASSERT_TRUE(cut);
    const MbPolygonShell polygons = CalculatePolygons(*cut->GetShell());
    EXPECT_TRUE(polygons.IsClosed());
    EXPECT_NEAR(polygons.GetVolume(), cut->GetVolume(), 1e-2 * cut->GetVolume());
}

TEST(Boolean, CurvedBodies)
{
    const SPtr<MbSolid> column = ExtrusionSolid({{}, circle({0, 0}, 200)}, {0, 0, 1}, {3000, 0});
    const double whole = 200 * 200 * pi * 3000;
    column->GetFace(2)->SetColor(MbColor(1, 2, 3));
    column->GetFace(0)->SetName(MbName(5));
    MbeBooleanCode code;
    // Cut in the middle, twice in one go.
    const SPtr<MbSolid> slots[] = {makeBoxSolid({-300, -300, 1000}, {300, 0, 1500}),
                                   makeBoxSolid({-300, 0, 2000}, {300, 300, 2500})};
    const SPtr<MbSolid> cut = UnionResult(*column, slots, bo_Difference, &code);
    ASSERT_TRUE(cut);
    // Each slot takes half of the section over 500 of the height of 3000, which is a twelfth of
    // the column. The two together take a sixth.
    EXPECT_NEAR(cut->GetVolume(), whole * 5 / 6, 10);
    EXPECT_TRUE(cut->IsClosed());
    EXPECT_TRUE(cut->GetShell()->FindFaceByName(MbName(5)));
    EXPECT_NEAR(facetVolume(*cut), whole * 5 / 6, 0.02 * whole);

    // A round opening in a wall, then the rest of the wall cut by a slope.
    const SPtr<MbSolid> wall = makeBoxSolid({-1000, -100, 0}, {1000, 100, 2000});
    // The opening goes 100 to either side of the middle, exactly as far as the wall, so its ends
    // lie in the wall's sides. One round face joins the six.
    const SPtr<MbSolid> hole =
        ExtrusionSolid({MbPlacement3D({0, 0, 1000}, MbVector3D::yAxis), circle({0, 0}, 300)}, {0, 1, 0}, {100, 100});
    const SPtr<MbSolid> pierced = UnionResult(*wall, *hole, bo_Difference);
    ASSERT_TRUE(pierced);
    const double left = 2000. * 200 * 2000 - 300 * 300 * pi * 200;
    EXPECT_NEAR(pierced->GetVolume(), left, 100);
    EXPECT_EQ(pierced->GetFacesCount(), 7);
    // What the wall shares with two openings that overlap; the round top of one is above the wall.
    const SPtr<MbContour> arch = rectangle(-300, -500, 300, 1100);
    // Segment 2 is the upper edge, from (300, 1100) to (-300, 1100). The arc put in its place has
    // the same ends in the same order, so the contour stays closed.
    arch->DeleteSegment(2);
    arch->InsertSegment(2, new MbArc({0, 1100}, {300, 1100}, {-300, 1100}, 1));
    const SPtr<MbSolid> openings[] = {
        ExtrusionSolid({MbPlacement3D(MbVector3D::xAxis, MbVector3D::zAxis, {0, 0, 1000}), arch}, {0, 1, 0},
                       {100, 100}),
        makeBoxSolid({-400, -100, 1000}, {400, 100, 1800})};
    // The arch is 600 wide and its straight part goes from z = 500 to 2100, while the wall ends at
    // 2000. The box gives 800 x 800 from 1000 to 1800; the arch adds 600 x 500 below it and 600 x
    // 200 above. What the openings have in common must count once.
    const SPtr<MbSolid> shared = UnionResult(*wall, openings, bo_Intersect);
    ASSERT_TRUE(shared);
    EXPECT_NEAR(shared->GetVolume(), (800. * 800 + 600 * 700) * 200, 100);
    // An oval opening: the volume is exact, too.
    const SPtr<MbContour> oval = new MbContour(SPtr<MbCurve>(new MbArc(900, 175, MbPlacement())));
    const SPtr<MbSolid> slot =
        ExtrusionSolid({MbPlacement3D({0, 0, 1000}, MbVector3D::yAxis), oval}, {0, 1, 0}, {100, 100});
    EXPECT_NEAR(UnionResult(*wall, *slot, bo_Difference)->GetVolume(), (2000. * 2000 - 900 * 175 * pi) * 200, 100);
    // The plane goes through the middle of the wall and of its opening, so both parts have the
    // same volume. Side 1 is the one the normal points to, here upwards.
    const MbPlane slope(MbPlacement3D({0, 0, 1000}, MbVector3D(-1, 0, 1)));
    const SPtr<MbSolid> below = CutSolid(*pierced, slope, -1), above = CutSolid(*pierced, slope, 1);
    EXPECT_NEAR(below->GetVolume(), left / 2, 100);
    EXPECT_NEAR(above->GetVolume(), left / 2, 100);
    EXPECT_EQ(UnionResult(*column, *makeBoxSolid({-300, -300, -1}, {300, 300, 3001}), bo_Difference, &code), nullptr);
    EXPECT_EQ(code, bc_NothingLeft);

    MbMatrix3D mirror;
    mirror.Scale(-1, 1, 1);
    MbMatrix3D stretch;
    stretch.Scale(1, 2, 3);
    // The mirror must not make the volume negative. The stretch multiplies it by 1 * 2 * 3 = 6 and
    // makes the round section an ellipse, which the faces have to follow while they keep their
    // names.
    for (const auto& [matrix, factor] : {std::pair(mirror, 1), {stretch, 6}}) {
        const SPtr<MbSolid> copy = cut->Duplicate();
        copy->Transform(matrix);
        EXPECT_NEAR(copy->GetVolume(), factor * whole * 5 / 6, 1e-4 * whole);
        EXPECT_NEAR(facetVolume(*copy), factor * whole * 5 / 6, 0.02 * factor * whole);
        EXPECT_TRUE(copy->GetShell()->FindFaceByName(MbName(5)));
    }
    MbMatrix3D flatten;
    flatten.Scale(1, 1, 0);
    // The move comes after the scaling; the other way round the factor of 0 would bring z back to
    // 0. What remains is a disk without volume at z = 70, and measuring it must still work.
    flatten.Move({0, 0, 70});
    column->Transform(flatten);
    EXPECT_NEAR(column->GetVolume(), 0, 1e-6);
    EXPECT_DOUBLE_EQ(column->GetGabarit().pmax.z, 70);
}

TEST(Boolean, HalfSpaces)
{
    const SPtr<MbSolid> box = makeBoxSolid({0, 0, 0}, {1000, 1000, 1000});
    // Side 1 keeps what lies where the normal points, -1 the other part. For "one corner off" the
    // plane is x + y + z = 500, which cuts off a pyramid of 500 * 500 * 500 / 6. A volume of 0
    // stands for a null result. Planes that lie flush with a side count as cutting nothing.
    const struct
    {
        const char* name;
        MbPlacement3D plane;
        int side;
        double volume;
        MbeBooleanCode code;
    } cases[] = {
        {"above the middle", MbPlacement3D({0, 0, 500}, {0, 0, 1}), 1, 5e8, bc_Success},
        {"below a quarter", MbPlacement3D({0, 0, 250}, {0, 0, 1}), -1, 2.5e8, bc_Success},
        {"through two edges", MbPlacement3D({0, 0, 0}, {-1, 0, 1}), 1, 5e8, bc_Success},
        {"one corner off", MbPlacement3D({500, 0, 0}, {-1, -1, -1}), -1, 1e9 - 1.25e8 / 6, bc_Success},
        {"flush, all kept", MbPlacement3D({0, 0, 1000}, {0, 0, 1}), -1, 1e9, bc_Unchanged},
        {"flush, all gone", MbPlacement3D({0, 0, 1000}, {0, 0, 1}), 1, 0, bc_NothingLeft},
        {"beside, all kept", MbPlacement3D({0, 0, 5000}, {0, 0, 1}), -1, 1e9, bc_Unchanged},
    };
    for (const auto& [name, plane, side, volume, expected] : cases) {
        SCOPED_TRACE(name);
        MbeBooleanCode code;
        const SPtr<MbSolid> part = CutSolid(*box, MbPlane(plane), side, &code);
        // The code starts without a value and is read whatever comes back, so CutSolid has to set
        // it in each of these cases.
        EXPECT_EQ(code, expected);
        EXPECT_EQ(bool(part), volume > 0);
        EXPECT_NEAR(part ? part->GetVolume() : 0, volume, 1);
    }
}

// The engine would take minutes for so many faces, so the round opening is cut with flat pieces.
TEST(Boolean, CutsBodiesOfManyFaces)
{
    std::vector<MbCartPoint> corners;
    // Steps of pi / 1050 take 2100 corners once round, so the drum has as many flat sides.
    for (int i = 0; i < 2100; ++i)
        corners.emplace_back(1e4 * std::cos(i * pi / 1050), 1e4 * std::sin(i * pi / 1050));
    const SPtr<MbSolid> drum = ExtrusionSolid({{}, MbContour::Polyline(corners, true)}, {0, 0, 1}, {100, 0});
    SPtr<MbSolid> tools[] = {makeBoxSolid({0, 0, -1}, {100, 100, 101}),
                             ExtrusionSolid({{}, circle({500, 500}, 100)}, {0, 0, 1}, {100, 0})};
    MbeBooleanCode code;
    const SPtr<MbSolid> rest = UnionResult(*drum, tools, bo_Difference, &code);
    ASSERT_TRUE(rest);
    // The box takes 100 x 100 x 100 out of the drum and the round tool pi times as much. The
    // margin is a share of the hole, not of the far larger drum, so a tool that had no effect
    // would show.
    const double hole = 100. * 100 * 100 * (1 + pi);
    EXPECT_NEAR(rest->GetVolume(), drum->GetVolume() - hole, 0.01 * hole);

    // The flat tools go first; that they worked says nothing about one that isn't closed.
    tools[1] =
        new MbSolid(new MbFaceShell(BRepPrimAPI_MakeCylinder(gp_Ax2({500, 500, -1}, {0, 0, 1}), 100, 102).Face()));
    // Face() gives the round side of the cylinder without its ends, so this tool is open. The box
    // beside it is sound, yet the whole operation has to fail rather than return a drum with one
    // cut missing.
    EXPECT_FALSE(UnionResult(*drum, tools, bo_Difference, &code));
    EXPECT_EQ(code, bc_Failure);
}

TEST(Sweep, Sheets)
{
    const auto cover = [](std::vector<SPtr<MbContour>> contours) {
        return SurfaceShell(MbCurveBoundedSurface(new MbPlane, std::move(contours)));
    };
    // Each outline becomes a face, and a hole goes to the outline around it even if another one
    // stands between them in the list: 100 + 100 - 2 * 2 = 196.
    const struct
    {
        const char* name;
        SPtr<MbSolid> sheet;
        size_t faces;
        double area;
    } cases[] = {
        {"two rectangles, one with a hole",
         cover({rectangle(0, 0, 10, 10), rectangle(20, 0, 30, 10), rectangle(1, 1, 3, 3)}), 2, 196},
        {"two disks", cover({circle({0, 0}, 1), circle({9, 0}, 2)}), 2, 5 * pi},
    };
    for (const auto& [name, sheet, faces, area] : cases) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(sheet);
        EXPECT_EQ(sheet->GetFacesCount(), faces);
        EXPECT_NEAR(sheet->GetArea(), area, 1e-6);
        EXPECT_EQ(sheet->GetFace(1)->GetNormal(), MbVector3D::zAxis);
    }
    const SPtr<MbSurface> cylinder = MbCurvedSurface::Cylinder({}, 10);
    // No contours at all, a plane without bounds, and a cylinder with and without bounds: none of
    // these gives a sheet.
    EXPECT_FALSE(cover({}));
    EXPECT_FALSE(SurfaceShell(MbPlane()));
    EXPECT_FALSE(SurfaceShell(*cylinder));
    EXPECT_FALSE(SurfaceShell(MbCurveBoundedSurface(cylinder, {rectangle(0, 0, 1, 10)})));
}

TEST(Boolean, FacesMeet)
{
    const SPtr<MbSolid> box = makeBoxSolid({0, 0, 0}, {100, 100, 100});
    // The sheet lies halfway up and sticks out of the box at x < 0 and at y > 100. Its edges at x
    // = 50 and y = 20 end inside, so it doesn't reach the faces at x = 100 and y = 0, and it is
    // parallel to the top and the bottom.
    const MbCurveBoundedSurface roof(new MbPlane(MbPlacement3D({0, 0, 50}, {0, 0, 1})), {rectangle(-50, 20, 50, 200)});
    const SPtr<MbSolid> sheet = SurfaceShell(roof);
    ASSERT_TRUE(sheet);
    EXPECT_FALSE(sheet->IsClosed());
    double length = 0;
    for (size_t i = 0; i < box->GetFacesCount(); ++i)
        for (const SPtr<MbCurve3D>& curve : IntersectionCurve(*sheet->GetFace(0), *box->GetFace(i)))
            length += curve->GetMetricLength();
    EXPECT_NEAR(length, 80 + 50, 1e-9); // x = 0 from y 20 to 100, y = 100 from x 0 to 50
    const SPtr<MbSolid> beside = makeBoxSolid({50, 50, 0}, {200, 200, 100});
    EXPECT_TRUE(IntersectionCurve(*box->GetFace(1), *beside->GetFace(1)).empty()); // they lie in one plane

    // A face shows its plane and outline, the normal out of the body.
    const SPtr<MbSurface> surface = box->GetFace(1)->GetSurface();
    ASSERT_EQ(surface->IsA(), st_CurveBoundedSurface);
    const auto& bounded = static_cast<const MbCurveBoundedSurface&>(*surface);
    EXPECT_EQ(bounded.GetSurface()->IsA(), st_Plane);
    ASSERT_EQ(bounded.GetCurvesCount(), 1);
    EXPECT_NEAR(bounded.GetContours()[0]->GetArea(), 10000, 1e-9);
    EXPECT_EQ(surface->GetPlanePlacement()->Normal(), MbVector3D::zAxis);
}

TEST(Sweep, BallsHaveAClosedNetWithPoles)
{
    // The arc bulges out to x = 500. The line that closes it lies on the axis of revolution, so it
    // sweeps no face of its own.
    const SPtr<MbContour> half = new MbContour(new MbArc(MbCartPoint(), {0, -500}, {0, 500}, 1));
    half->CloseByLineSeg();
    const MbPlacement3D upright(MbVector3D::xAxis, MbVector3D::zAxis, MbCartPoint3D());
    const SPtr<MbSolid> ball = RevolutionSolid({upright, half}, {{}, MbVector3D::zAxis}, {2 * std::numbers::pi});
    const MbPolygonShell net = CalculatePolygons(*ball->GetShell(), {0.5, 0.1});
    // At the two points on the axis the corners of a whole round fall together. The net closes
    // only if the faces there do without the edges that have no length.
    EXPECT_TRUE(net.IsClosed());
    EXPECT_NEAR(net.GetVolume(), ball->GetVolume(), 0.01 * ball->GetVolume());
}

// A handrail along an oval stair shows as few faces as one along an arc.
TEST(Sweep, TubesAlongFreeCurvesHaveFewFaces)
{
    const SPtr<MbCurve> quarter = MbArc(5000, 3000, {}).Trimmed(0, pi / 2);
    const SPtr<MbCurve3D> way = MakeCurve3D(*quarter, MbPlacement3D());
    const std::vector<SPtr<MbContour>> tube{circle({0, 0}, 50), circle({0, 0}, 45)};
    const SPtr<MbSolid> body =
        EvolutionSolid({MbPlacement3D(way->GetLimitPoint(1), way->GetLimitTangent(1)), tube}, *way);
    ASSERT_TRUE(body);
    // The curvature of an ellipse changes all along the way, so there is no constant step as on an
    // arc; the limit keeps the net from being cut too finely.
    EXPECT_LT(CalculatePolygons(*body->GetShell()).faces.size(), 2500u);
    EXPECT_NEAR(facetVolume(*body), body->GetVolume(), 0.01 * body->GetVolume());
}

// A hall is smooth, also a long one; what a lost unit has blown up to thousands of kilometres takes no more polygons.
TEST(Sweep, RoundBodiesAreAsSmoothAsBuildingsNeed)
{
    const struct
    {
        const char* name;
        MbArc outline;
        double length;
    } cases[] = {
        {"hall", MbArc(50e3), 20e3},
        {"tunnel", MbArc(5e3), 5e6},
        {"oval hall", MbArc(50e3, 40e3, {}), 20e3},
        {"huge", MbArc(5e9), 5e9},
        {"huge oval", MbArc(5e9, 4e9, {}), 5e9},
    };
    for (const auto& [name, outline, length] : cases) {
        SCOPED_TRACE(name);
        const SPtr<MbContour> contour = new MbContour(outline.Duplicate());
        const SPtr<MbSolid> body = ExtrusionSolid({{}, contour}, MbVector3D::zAxis, {length});
        const MbPolygonShell polygons = CalculatePolygons(*body->GetShell());
        EXPECT_LT(polygons.faces.size(), 3000u);
        double sag = 0;
        for (const MbPolygonShell::Face& face : polygons.faces) {
            const auto corners = polygons.GetOutline(face);
            for (size_t i = 0; i < corners.size(); ++i) {
                const MbCartPoint3D a = polygons.points[corners[i]],
                                    b = polygons.points[corners[(i + 1) % corners.size()]];
                // The area vector of the ends points along z, that of the mantle lies level. The
                // middle of an edge is about where a chord is farthest from its arc, so the
                // largest distance found there tells how coarse the net is.
                if (std::abs(polygons.GetAreaVector(face).z) < 1) // on the mantle
                    sag = std::max(sag, outline.DistanceToPoint({(a.x + b.x) / 2, (a.y + b.y) / 2}));
            }
        }
        // A sag of 2 on a radius of 50 m takes some 350 sides. For a radius of 5e9 a whole
        // kilometre is allowed, since the same 2 would need far more faces than the limit above.
        EXPECT_LT(sag, length < 1e9 ? 2 : 1e6);
    }
}

} // namespace
