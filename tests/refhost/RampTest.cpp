/*
 * Checks ramps against plain numbers: drawn ones are measured, written to IFC and read back, while
 * others are imported from IFC text put together here. That text is makeRamp's, joined to
 * c_building and wrapped by makeFile, which have to supply the entities it only refers to, such as
 * #7 and #12. The cases cover a wedge and a slab, a bend too tight for the width, the slope along
 * a curved way, and the fallback to a mesh for a side view that is not taken as a ramp. Each test
 * has projects of its own, so their order does not matter.
 */
#include "model/elements/Ramp.h"
#include "aecmath/Precise.h"
#include "ifc2x3/IfcRamp.h"
#include "ifc2x3/IfcRampFlight.h"
#include "ifc2x3/IfcRectangleProfileDef.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"
#include "kernel/Solid.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "refhost/ExportedFile.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

#include <numbers>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using drawing::CRamp;
using drawing::eRampFormType;
using refhost::Project;

namespace {

// A flight whose side view is 6000 long, in a plane that stands across the extrusion of 1500.
std::string makeRamp(const std::string& outline)
{
    // The caller chooses the side view by naming points out of #210 to #214; those left out stay
    // in the file unused. The second coordinate of the profile becomes the height and the depth of
    // 1500 the width.
    return "#200=IFCRAMP('20',$,'Ramp',$,$,#201,$,$,.STRAIGHT_RUN_RAMP.);\n"
           "#201=IFCLOCALPLACEMENT(#7,#5);\n"
           "#202=IFCRAMPFLIGHT('21',$,$,$,$,#201,#203,$);\n"
           "#203=IFCPRODUCTDEFINITIONSHAPE($,$,(#204));\n"
           "#204=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#205));\n"
           "#205=IFCEXTRUDEDAREASOLID(#206,#209,#12,1500.);\n"
           "#206=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#207);\n"
           "#207=IFCPOLYLINE(" +
           outline +
           ");\n#209=IFCAXIS2PLACEMENT3D(#4,#215,#14);\n#215=IFCDIRECTION((0.,-1.,0.));\n"
           "#210=IFCCARTESIANPOINT((0.,0.));\n#211=IFCCARTESIANPOINT((6000.,0.));\n"
           "#212=IFCCARTESIANPOINT((6000.,600.));\n#213=IFCCARTESIANPOINT((6000.,450.));\n"
           "#214=IFCCARTESIANPOINT((0.,-150.));\n"
           "#220=IFCRELCONTAINEDINSPATIALSTRUCTURE('22',$,$,$,(#200),#6);\n"
           "#221=IFCRELAGGREGATES('23',$,$,$,#200,(#202));\n";
}

} // namespace

TEST(Ramp, ComesBackAsARamp)
{
    // The wedge has 6000 * 500 / 2 * 1200 = 1.8e9, the slab 6000 * 200 * 1200 = 1.44e9. Height
    // 500, width 1200 and thickness 200 are not set below, so these figures change with the values
    // a new ramp starts with.
    const struct
    {
        eRampFormType form;
        double volume;
    } cases[] = {{eRampFormType::RampSolid, 1.8e9}, {eRampFormType::RampThickened, 1.44e9}};
    for (const auto& [form, volume] : cases) {
        Project project(L"House");
        const std::uint32_t level =
            project.add<drawing::CLevel>([](drawing::CLevel& upper) { upper.setElevation(3000); });
        const std::uint32_t id = project.add<CRamp>([&](CRamp& ramp) {
            ramp.setLevelId(level);
            ramp.setElevationOffset(100);
            ramp.setStyle(form);
            ramp.setAlignment(0);
            ramp.setGlobalBaseline(aecmath::LineSegment({1000, 0}, {1000, 6000}));
        });
        EXPECT_NEAR(getBody(project, id).GetVolume(), volume, 1);

        const ExportedFile file(project);
        EXPECT_TRUE(file.findUnsetAttributes().empty());
        const auto profiles = file.get<IfcRectangleProfileDef>();
        // Only the slab goes out as a rectangle that is extruded. Its long side is the slant, not
        // the plan length: the root of 6000 * 6000 + 500 * 500 is 6020.8.
        EXPECT_EQ(profiles.size(), form == eRampFormType::RampThickened ? 1u : 0u);
        for (const auto& profile : profiles)
            EXPECT_NEAR(profile->m_XDim->m_value, 6020.8, 0.01);
        Project copy;
        importText(copy, file.text);
        const auto ramps = copy.getAll<CRamp>();
        ASSERT_EQ(ramps.size(), 1u);
        EXPECT_TRUE(ramps[0]->getStyle() == form);
        // In degrees: a climb of 500 over 6000 is 0.08333, the tangent of 4.7636.
        EXPECT_NEAR(ramps[0]->getSlope(), 4.7636, 1e-4);
        EXPECT_NEAR(getBody(copy, ramps[0]->getId()).GetVolume(), volume, 1e3);
        // A second trip through a file must not shift the ramp. It is compared with the first copy
        // and not with the drawn ramp, because the import moves what it reads.
        Project second;
        importText(second, exportText(copy));
        EXPECT_TRUE(getBody(second, second.getAll<CRamp>().at(0)->getId())
                        .GetCentre()
                        .IsSame(getBody(copy, ramps[0]->getId()).GetCentre(), 0.01));
    }
}

TEST(Ramp, IsLeftOutWhereItIsTooWideForItsTurn)
{
    Project project;
    const std::uint32_t id = project.add<drawing::CRamp>([&](drawing::CRamp& ramp) {
        const SPtr<MbContour> way(new MbContour);
        way->SegmentsAdd(new MbLineSegment({0, 0}, {3000, 0}));
        // The quarter turn has a radius of 500. Half the width of 1200 is already 600, so the
        // inner edge has no room to go round.
        way->SegmentsAdd(new MbArc({3000, 500}, {3000, 0}, {3500, 500}, 1));
        way->SegmentsAdd(new MbLineSegment({3500, 500}, {3500, 4000}));
        ramp.setWidth(1200);
        ramp.setAlignment(1);
        ramp.setGlobalBaseline(aecmath::CElement2D(way));
    });
    // The ramp stays in the project without a shape, and the export then writes no IfcRamp for it.
    EXPECT_FALSE(project.geometry().findShapeGeometry(id));
    EXPECT_TRUE(ExportedFile(project).get<IfcRamp>().empty());
}

// Its middle is longer or shorter then.
TEST(Ramp, ChangesItsSlopeWhenItGrowsWiderRoundABend)
{
    Project project;
    const std::uint32_t id = project.add<CRamp>([](CRamp& ramp) {
        ramp.setAlignment(0);
        ramp.setHeight(500);
        ramp.setWidth(1000);
        ramp.setGlobalBaseline(aecmath::ArcByCenter({0, 0}, {5000, 0}, {0, 5000}, true));
    });
    // Looks the ramp up again at each call, so that the value after the change is not taken from
    // an object fetched before it.
    const auto getSlope = [&] { return project.getAll<CRamp>().at(0)->getSlope(); };
    const double narrow = getSlope();
    project.change<CRamp>(id, [](CRamp& ramp) { ramp.setWidth(3000); });
    const double length = project.getAll<CRamp>().at(0)->getGlobalCentreCurve()->GetMetricLength();
    // The climb of 500 is spread over the middle line, not over the baseline. With the middle half
    // a width off the arc of radius 5000, its radius goes from 4500 to 3500 or from 5500 to 6500,
    // depending on the side, and the slope changes by more than half a degree either way.
    EXPECT_NEAR(std::tan(getSlope() * std::numbers::pi / 180), 500 / length, 1e-9);
    EXPECT_GT(std::abs(getSlope() - narrow), 0.1);
}

TEST(Ramp, IsReadFromItsSideView)
{
    // The wedge has no thickness to read, so it keeps the 200 of a new ramp. In the slab the lower
    // edge runs 150 below the upper one at both ends: 0 to -150 and 600 to 450. Height is the
    // climb of the upper edge, 600 in both.
    const struct
    {
        const char* outline;
        eRampFormType form;
        double thickness;
    } cases[] = {{"(#210,#211,#212,#210)", eRampFormType::RampSolid, 200},
                 {"(#212,#210,#214,#213,#212)", eRampFormType::RampThickened, 150}};
    for (const auto& [outline, form, thickness] : cases) {
        Project project;
        project.importFromIfc(
            makeFile(c_building + makeRamp(outline) + "#222=IFCRELASSOCIATESMATERIAL('24',$,$,$,(#200),#23);\n"));
        const auto ramps = project.getAll<CRamp>();
        ASSERT_EQ(ramps.size(), 1u) << outline;
        EXPECT_TRUE(ramps[0]->getStyle() == form);
        EXPECT_NEAR(ramps[0]->getHeight(), 600, 1e-6);
        EXPECT_NEAR(ramps[0]->getWidth(), 1500, 1e-6);
        EXPECT_NEAR(ramps[0]->getThickness(), thickness, 1e-6);
        // It runs up along X; the import has brought it to the origin.
        EXPECT_TRUE(aecmath::isEqual(
            ramps[0]->getGlobalBaseline().endPoint() - ramps[0]->getGlobalBaseline().beginPoint(), MbVector(6000, 0)));
        EXPECT_EQ(ramps[0]->getPlacementZ(), 0);
        ASSERT_TRUE(ramps[0]->isMaterialSet());
        EXPECT_EQ(ramps[0]->getLayeredMaterial()->_layers.size(), 1u); // ramps have no others
    }
}

// A wedge that hangs upside down is none.
TEST(Ramp, StaysAsItIsInAnotherForm)
{
    Project project;
    const Log log;
    // The points (0,0), (6000,0) and (0,-150) give a level top with the slope beneath it. The
    // import reports this and keeps the object as a mesh under its IFC class name instead of
    // dropping it.
    project.importFromIfc(makeFile(c_building + makeRamp("(#210,#211,#214,#210)")));
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("Unsupported form of ramp.")));
    ASSERT_EQ(project.getAll<CIfcMeshShape>().size(), 1u);
    EXPECT_EQ(project.getAll<CIfcMeshShape>()[0]->getClassName(), L"IfcRamp");
}
