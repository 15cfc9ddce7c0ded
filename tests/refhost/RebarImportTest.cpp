#include "ifc2x3/IfcReinforcingBar.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour3D.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/reinforcement/Rebar.h"
#include "refhost/ExportedFile.h"
#include "refhost/WallText.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using drawing::CRebar;
using refhost::Project;

namespace {

// A bar of radius 6 along #205, on the ground floor.
const std::string c_bar = "#200=IFCREINFORCINGBAR('r1',$,'Bar',$,$,#7,#201,$,'A500',12.,113.,3000.,.MAIN.,$);\n"
                          "#201=IFCPRODUCTDEFINITIONSHAPE($,$,(#202));\n"
                          "#202=IFCSHAPEREPRESENTATION($,'Body','AdvancedSweptSolid',(#203));\n"
                          "#203=IFCSWEPTDISKSOLID(#205,6.,$,0.,1.);\n"
                          "#204=IFCRELCONTAINEDINSPATIALSTRUCTURE('r2',$,$,$,(#200),#6);\n"
                          "#205=IFCPOLYLINE((#4,#206));\n"
                          "#206=IFCCARTESIANPOINT((3000.,0.,0.));\n"
                          "#207=IFCCARTESIANPOINT((3000.,500.,0.));\n"
                          "#208=IFCAXIS2PLACEMENT3D(#4,#14,#12);\n"
                          "#209=IFCCIRCLE(#208,100.);\n";

const std::string c_mapped = "#202=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#210));\n"
                             "#210=IFCMAPPEDITEM(#211,#212);\n"
                             "#211=IFCREPRESENTATIONMAP(#5,#213);\n"
                             "#212=IFCCARTESIANTRANSFORMATIONOPERATOR3D(#12,$,#206,$,#14);\n"
                             "#213=IFCSHAPEREPRESENTATION($,'Body','AdvancedSweptSolid',(#203));\n";

} // namespace

TEST(RebarImport, MakesNativeBars)
{
    const struct
    {
        const char* what;
        std::string text;
        double length;
        MbCartPoint3D size; // of the axis
    } cases[] = {
        {"straight", c_bar, 3000, {3000, 0, 0}},
        {"bent", replaced(c_bar, "(#4,#206)", "(#4,#206,#207)"), 3500, {3000, 500, 0}},
        {"its last point twice", replaced(c_bar, "(#4,#206)", "(#4,#206,#206)"), 3000, {3000, 0, 0}},
        {"an upright ring",
         replaced(c_bar, "#203=IFCSWEPTDISKSOLID(#205", "#203=IFCSWEPTDISKSOLID(#209"),
         200 * std::numbers::pi,
         {0, 200, 200}},
        {"mapped upright",
         replaced(c_bar, "#202=IFCSHAPEREPRESENTATION($,'Body','AdvancedSweptSolid',(#203));\n", c_mapped),
         3000,
         {0, 0, 3000}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Log log;
        Project project;
        project.importFromIfc(makeFile(c_building + c.text));
        EXPECT_EQ(log.errors, std::vector<std::string>());
        const auto bars = project.getAll<CRebar>();
        ASSERT_EQ(bars.size(), 1u);
        const CRebar& bar = *bars[0];
        EXPECT_EQ(bar.getDiameter(), 12);
        EXPECT_EQ(project.styles().getReinforcementClassName(bar.getReinforcementClassId()), L"A500");
        EXPECT_NEAR(bar.getFilletCurveLength(), c.length, 1e-6);
        EXPECT_FALSE(bar.getAttributePair());
        const MbCube box = bar.getFilletCurve()->GetGabarit();
        EXPECT_TRUE(aecmath::isEqual(MbCartPoint3D() + (box.pmax - box.pmin), c.size, 1e-6))
            << box.GetLengthX() << " " << box.GetLengthY() << " " << box.GetLengthZ();
    }
}

TEST(RebarImport, KeepsOtherBarsAsTheyAre)
{
    const struct
    {
        const char* what;
        std::string text;
        size_t errors;
    } cases[] = {
        {"two pieces",
         replaced(c_bar, "(#203)", "(#203,#220)") + "#220=IFCSWEPTDISKSOLID(#221,6.,$,0.,1.);\n"
                                                    "#221=IFCPOLYLINE((#206,#207));\n",
         0},
        {"a tube", replaced(c_bar, "6.,$,0.", "6.,4.,0."), 0},
        {"an extrusion",
         replaced(c_bar, "#203=IFCSWEPTDISKSOLID(#205,6.,$,0.,1.)", "#203=IFCEXTRUDEDAREASOLID(#220,#5,#12,3000.)") +
             "#220=IFCCIRCLEPROFILEDEF(.AREA.,$,#221,6.);\n#221=IFCAXIS2PLACEMENT2D(#222,$);\n"
             "#222=IFCCARTESIANPOINT((0.,0.));\n",
         0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Log log;
        Project project;
        project.importFromIfc(makeFile(c_building + c.text));
        EXPECT_EQ(log.errors.size(), c.errors);
        EXPECT_TRUE(project.getAll<CRebar>().empty());
        const auto shapes = project.getAll<CIfcMeshShape>();
        ASSERT_EQ(shapes.size(), 1u);
        EXPECT_EQ(shapes[0]->getClassName(), L"IfcReinforcingBar");
        const auto bar = ExportedFile(project).get<IfcReinforcingBar>().at(0);
        EXPECT_EQ(bar->m_NominalDiameter, 12.0);
        EXPECT_EQ(bar->m_BarLength, 3000.0);
        EXPECT_EQ(bar->m_SteelGrade, L"A500");
        EXPECT_EQ(bar->m_BarRole, IfcReinforcingBarRoleEnum::MAIN);
    }

    // A bar without any length costs only itself.
    const Log log;
    Project project;
    project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + replaced(c_bar, "(#4,#206)", "(#4,#4)")));
    EXPECT_FALSE(log.errors.empty());
    EXPECT_EQ(project.getAll<drawing::CWall>().size(), 1u);
    EXPECT_TRUE(project.getAll<CRebar>().empty());
}

// Many programs make the bars parts of what they strengthen.
TEST(RebarImport, LeavesTheBodyOfTheWholeAlone)
{
    const std::string parts = "#230=IFCRELAGGREGATES('r3',$,$,$,#100,(#200));\n";
    const std::pair<const char*, TypeCode> cases[] = {{"IFCWALLSTANDARDCASE", ShapeTypes::Wall.code},
                                                      {"IFCSLAB", ShapeTypes::Floor.code},
                                                      {"IFCCOLUMN", ShapeTypes::Column.code},
                                                      {"IFCBEAM", ShapeTypes::Beam.code},
                                                      {"IFCFOOTING", CIfcMeshShape::c_typeCode}};
    const std::string wall = replaced(makeWall(0, 250, 20), "3000.", "6000."); // higher than wide, as beams have to be
    for (const auto& [ifcClass, type] : cases) {
        Project project;
        project.importFromIfc(makeFile(c_building + replaced(wall, "IFCWALLSTANDARDCASE", ifcClass) + c_bar + parts));
        EXPECT_EQ(project.objects().getIdsByType(type).size(), 1) << ifcClass;
        EXPECT_EQ(project.getAll<CRebar>().size(), 1u) << ifcClass;
        EXPECT_EQ(project.objects().getAllIds().size(), 4) << ifcClass; // with two levels
    }
}
