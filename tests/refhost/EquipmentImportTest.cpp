/*
 * Imports small IFC texts into a Project and checks what the equipment in them becomes: an element
 * with a style, or a plain mesh shape. Except for the test with units of its own, the cases start
 * from c_basin, put c_building before it and swap parts of the text with replaced. Elements are
 * then read with getAll, their styles by id through styles(), and some tests export again to see
 * what is kept. The swaps work on literal text, so whoever changes a line of c_basin has to change
 * the tests that quote it.
 */
#include "kernel/Solid.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Wall.h"
#include "model/mep/Equipment.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "refhost/ExportedFile.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

#include <numbers>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using refhost::Project;
using testing::ElementsAre;

namespace {

// On the upper storey at (1000, 2000, 500), with a body of x 100 to 500, y -200 to 200, z 0 to 300 and two ports at its
// ends.
const std::string c_basin =
    "#200=IFCFLOWTERMINAL('t1',$,'Basin',$,$,#201,#204,$);\n"
    "#201=IFCLOCALPLACEMENT(#9,#202);\n"
    "#202=IFCAXIS2PLACEMENT3D(#203,#12,#14);\n"
    "#203=IFCCARTESIANPOINT((1000.,2000.,500.));\n"
    "#204=IFCPRODUCTDEFINITIONSHAPE($,$,(#205));\n"
    "#205=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#206));\n"
    "#206=IFCEXTRUDEDAREASOLID(#207,#5,#12,300.);\n"
    "#207=IFCRECTANGLEPROFILEDEF(.AREA.,$,#208,400.,400.);\n"
    "#208=IFCAXIS2PLACEMENT2D(#209,$);\n"
    "#209=IFCCARTESIANPOINT((300.,0.));\n"
    "#210=IFCRELCONTAINEDINSPATIALSTRUCTURE('t2',$,$,$,(#200),#8);\n"
    "#211=IFCSANITARYTERMINALTYPE('t3',$,'Round basin',$,$,(#250),$,$,$,.WASHHANDBASIN.);\n"
    "#212=IFCRELDEFINESBYTYPE('t4',$,$,$,(#200),#211);\n"
    "#220=IFCDISTRIBUTIONPORT('t5',$,'Right',$,$,#221,$,.SOURCE.);\n"
    "#221=IFCLOCALPLACEMENT(#201,#222);\n"
    "#222=IFCAXIS2PLACEMENT3D(#223,#14,#12);\n"
    "#223=IFCCARTESIANPOINT((500.,0.,100.));\n"
    "#224=IFCRELCONNECTSPORTTOELEMENT('t6',$,$,$,#220,#200);\n"
    "#225=IFCPROPERTYSET('t7',$,'Pset_DistributionPortPipe',$,(#226,#227));\n"
    "#226=IFCPROPERTYSINGLEVALUE('PortNumber',$,IFCINTEGER(0),$);\n"
    "#227=IFCPROPERTYENUMERATEDVALUE('ConnectionType',$,(IFCLABEL('FLANGED')),$);\n"
    "#228=IFCRELDEFINESBYPROPERTIES('t8',$,$,$,(#220),#225);\n"
    "#230=IFCDISTRIBUTIONPORT('t9',$,'Left',$,$,#231,$,.SINK.);\n"
    "#231=IFCLOCALPLACEMENT(#201,#232);\n"
    "#232=IFCAXIS2PLACEMENT3D(#233,#14,#12);\n"
    "#233=IFCCARTESIANPOINT((100.,0.,100.));\n"
    "#234=IFCRELCONNECTSPORTTOELEMENT('t10',$,$,$,#230,#200);\n"
    "#235=IFCPROPERTYSET('t11',$,'Pset_DistributionPortPipe',$,(#236));\n"
    "#236=IFCPROPERTYSINGLEVALUE('PortNumber',$,IFCINTEGER(1),$);\n"
    "#238=IFCRELDEFINESBYPROPERTIES('t12',$,$,$,(#230),#235);\n"
    "#240=IFCSYSTEM('t13',$,'W1',$,$);\n"
    "#241=IFCRELASSIGNSTOGROUP('t14',$,$,$,(#200),$,#240);\n"
    "#250=IFCPROPERTYSET('t15',$,'Pset_SanitaryTerminalTypeWashHandBasin',$,(#251,#252));\n"
    "#251=IFCPROPERTYENUMERATEDVALUE('WashHandBasinMounting',$,(IFCLABEL('Glued'),IFCLABEL('CounterTop')),$);\n"
    "#252=IFCPROPERTYSINGLEVALUE('DrainSize',$,IFCPOSITIVELENGTHMEASURE(50.),$);\n";

// Each test gets a new fixture and so an empty project. Tests that run through a table of cases
// make a Project of their own for each case instead, so that one case can't leave elements or
// styles to the next.
struct EquipmentImport : testing::Test
{
    // The text may refer to entities of c_building, as c_basin does with #5, #8, #9, #12 and #14,
    // but must not define their numbers again. A second call adds to what the project already
    // holds.
    void import(const std::string& text) { project.importFromIfc(makeFile(c_building + text)); }

    CPlumbingFixtureStyle styleOf(const CPlumbingFixture& fixture)
    {
        return project.styles().getPlumbingFixtureStyle(fixture.getStyleId());
    }

    Project project;
};

// Nothing for a mesh shape.
using Category = std::variant<std::monostate, ePlumbingFixtureCategory, eMepEquipment2Category, eAirEquipmentCategory>;

// Appends the category of each element of one kind. Shape and Style have to belong together,
// because the style id of the shape is looked up among the styles of that type. The name "T" is
// the one that the types in the catalogue below bear, so a style named after the product would
// show here. The checks don't stop the test, so the category is still reported.
template <class Shape, class Style>
void addCategories(Project& project, std::vector<Category>& categories)
{
    for (const Shape* shape : project.getAll<Shape>()) {
        const Style style = project.styles().getStyles<Style>().getStyle(shape->getStyleId());
        EXPECT_EQ(style.getName(), L"T");
        EXPECT_NE(style.getGeometryId(), NoGeometryId);
        categories.push_back(style.getCategory());
    }
}

} // namespace

// The expected numbers follow from c_basin. The origin lies in the middle of the body's underside:
// 1000 plus the middle of 100 to 500 gives x 1300, with y 2000 and z 500. In the turned case the X
// axis of the product points along Y, so the same 300 are added to y, which gives (1000, 2300,
// 500).
TEST_F(EquipmentImport, StandsWhereItStood)
{
    const struct
    {
        const char* what;
        std::string text;
        MbCartPoint3D origin; // on the level
        // Its z starts at 6500 where the origin has 500, since the origin leaves out the 6000 of
        // the storey. When turned, the 100 to 500 along X become y 2100 to 2500, and the width of
        // 400 becomes x 800 to 1200.
        MbCube body;          // seen from the corner of the wall
    } cases[] = {
        {"along the axes", c_basin, {1300, 2000, 500}, {{1100, 1800, 6500}, {1500, 2200, 6800}}},
        {"turned",
         replaced(c_basin, "#202=IFCAXIS2PLACEMENT3D(#203,#12,#14)", "#202=IFCAXIS2PLACEMENT3D(#203,#12,#260)") +
             "#260=IFCDIRECTION((0.,1.,0.));\n",
         {1000, 2300, 500},
         {{800, 2100, 6500}, {1200, 2500, 6800}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Log log;
        // Hides the project of the fixture, so that each case finds exactly one basin and one
        // wall.
        Project project;
        project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + c.text));
        EXPECT_THAT(log.errors, ElementsAre());
        const auto fixtures = project.getAll<CPlumbingFixture>();
        const auto walls = project.getAll<drawing::CWall>();
        ASSERT_EQ(fixtures.size(), 1u);
        ASSERT_EQ(walls.size(), 1u);
        // The lowest corner of the wall is the point of reference. A displacement that the import
        // gives to the whole model is in the wall and the basin alike and drops out of the
        // comparison.
        const MbVector3D shift = getBody(project, walls[0]->getId()).GetGabarit().pmin - MbCartPoint3D();
        const MbCube body = getBody(project, fixtures[0]->getId()).GetGabarit();
        expectBox(body, c.body.pmin + shift, c.body.pmax + shift, 1e-3);
        EXPECT_TRUE((fixtures[0]->getPlacement().GetOrigin() - shift).IsSame(c.origin, 1e-3));
        EXPECT_EQ(fixtures[0]->getSystemType(), eSystemType::OtherPipes);
    }
}

// Follows one basin from its type and property set to the style, and from its group to a system.
// The later imports go into the same project and must find the system again instead of adding
// another.
TEST_F(EquipmentImport, ReadsStyleAndSystem)
{
    import(c_basin);
    const auto fixtures = project.getAll<CPlumbingFixture>();
    ASSERT_EQ(fixtures.size(), 1u);
    const CPlumbingFixtureStyle style = styleOf(*fixtures[0]);
    EXPECT_EQ(style.getName(), L"Round basin");
    // Comes from .WASHHANDBASIN. of the type, which also decides which alternative the parametrics
    // hold.
    EXPECT_EQ(style.getCategory(), ePlumbingFixtureCategory::WashBasin);
    const auto* basin = std::get_if<PlumbingFixtureNonparametricWashBasinParametrics>(&style.getParametrics());
    ASSERT_TRUE(basin);
    EXPECT_EQ(basin->mountingType, 2u);
    EXPECT_EQ(basin->drainSize, Length(50));
    // The property set has no entry for it, so it stays empty instead of getting a default.
    EXPECT_FALSE(basin->basinType);

    auto& projectSystems = project.styles().getStyles<CMepSystemStyleDescription>();
    // A copy of the state after the first import, against which the later counts are compared.
    const auto systems = projectSystems.getStyles();
    // The first system that an import adds to a new project is expected under this id. The check
    // stops the test before at() would throw.
    ASSERT_TRUE(systems.count(10001));
    EXPECT_EQ(systems.at(10001).getName(), L"W1");
    EXPECT_EQ(systems.at(10001).getSystemParameters().systemType, eSystemType::OtherPipes);
    import(c_basin);
    // W1 came a second time and was recognised by its name.
    EXPECT_EQ(projectSystems.getStyles().size(), systems.size());

    // Exports write the label of a system behind its name.
    SystemParameters parameters(eSystemType::ColdWater);
    parameters.label = L"K2";
    // Overwrites the system with id 1, which the project has from the start. If it were an
    // addition, the last count would be one too high.
    projectSystems.addStyles({{1, {1, Guid(), L"Cold water", parameters}}});
    import(replaced(c_basin, "'W1'", "'Cold water - K2'"));
    // "Cold water - K2" has to be taken apart into the name "Cold water" and the label "K2" to
    // match the system above. Taken as a whole it would become a new system.
    EXPECT_EQ(projectSystems.getStyles().size(), systems.size());
}

// W1 is no name that tells a purpose, so the purpose has to come from the products in the system.
// The type of the product goes first: a duct segment gives OtherAir even though its ports carry
// the property set for pipes. Only where the type is a general IFCDISTRIBUTIONELEMENTTYPE do the
// ports decide.
TEST_F(EquipmentImport, TellsWhatNewSystemsAreFor)
{
    const struct
    {
        const char *product, *type;
        eSystemType system;
        // The default is what c_basin already has, so the swap changes nothing for rows that leave
        // it out.
        const char* ports = "Pset_DistributionPortPipe";
    } cases[] = {
        {"IFCFLOWSEGMENT", "IFCDUCTSEGMENTTYPE('x',$,'T',$,$,$,$,$,$,.RIGIDSEGMENT.)", eSystemType::OtherAir},
        {"IFCFLOWSEGMENT", "IFCCABLESEGMENTTYPE('x',$,'T',$,$,$,$,$,$,.CABLESEGMENT.)", eSystemType::OtherElectrical},
        {"IFCFLOWTERMINAL", "IFCLIGHTFIXTURETYPE('x',$,'T',$,$,$,$,$,$,.POINTSOURCE.)", eSystemType::OtherElectrical},
        {"IFCFLOWTERMINAL", "IFCAIRTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.GRILLE.)", eSystemType::OtherAir},
        {"IFCFLOWFITTING", "IFCPIPEFITTINGTYPE('x',$,'T',$,$,$,$,$,$,.BEND.)", eSystemType::OtherPipes},
        // Their ports tell it.
        {"IFCFLOWCONTROLLER", "IFCDISTRIBUTIONELEMENTTYPE('x',$,'T',$,$,$,$,$,$)", eSystemType::OtherAir,
         "Pset_DistributionPortDuct"},
        {"IFCFLOWTERMINAL", "IFCDISTRIBUTIONELEMENTTYPE('x',$,'T',$,$,$,$,$,$)", eSystemType::OtherElectrical,
         "Pset_DistributionPortElectrical"},
    };
    for (const auto& c : cases) {
        std::string text = replaced(c_basin, "IFCFLOWTERMINAL", c.product);
        // Has to quote the whole entity of #211 as c_basin writes it. The reference to #250 goes
        // with it, so the properties of a wash basin don't reach the other types.
        text = replaced(text, "IFCSANITARYTERMINALTYPE('t3',$,'Round basin',$,$,(#250),$,$,$,.WASHHANDBASIN.)", c.type);
        text = replaced(text, "Pset_DistributionPortPipe", c.ports);
        Project host;
        host.importFromIfc(makeFile(c_building + text));
        const auto system = host.styles().getMepSystemStyle(10001);
        EXPECT_EQ(system.getSystemParameters().systemType, c.system) << c.type;
        // The ports have to leave with the same kind of property set that they came with, also
        // where it doesn't fit the type.
        EXPECT_THAT(exportText(host), testing::HasSubstr(c.ports)) << c.type;
    }
}

// What a type makes of a product with a body. The others stay what they are.
TEST_F(EquipmentImport, KnowsTheKindsOfTheCatalogue)
{
    using Fixture = ePlumbingFixtureCategory;
    using Equipment = eMepEquipment2Category;
    using Air = eAirEquipmentCategory;
    // The rows show the order in which the sources count. A predefined type decides if there is
    // one: a valve that is ISOLATING stays a mesh shape although its property set is that of a
    // faucet. With $ in its place the name of the property set can decide, as for the urinal and
    // the second faucet, and some types, such as a fan, need neither. The type must also fit the
    // class of the product: a pump type on an energy conversion device makes no pump.
    const struct
    {
        const char* product;
        const char* type;
        // Written as {} it holds std::monostate, which stands for a mesh shape.
        Category category;
    } cases[] = {
        {"IFCFLOWTERMINAL", "IFCSANITARYTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.TOILETPAN.)", Fixture::ToiletPan},
        {"IFCFLOWTERMINAL", "IFCSANITARYTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.BIDET.)", Fixture::Bidet},
        {"IFCFLOWTERMINAL", "IFCSANITARYTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.CISTERN.)", Fixture::Other},
        {"IFCFLOWTERMINAL", "IFCSANITARYTERMINALTYPE('x',$,'T',$,$,(#301),$,$,$,$)", Fixture::Urinal},
        {"IFCFLOWTERMINAL", "IFCWASTETERMINALTYPE('x',$,'T',$,$,$,$,$,$,.ROOFDRAIN.)", Fixture::RoofDrain},
        {"IFCFLOWTERMINAL", "IFCWASTETERMINALTYPE('x',$,'T',$,$,$,$,$,$,.GULLYTRAP.)", {}},
        {"IFCFLOWTERMINAL", "IFCELECTRICAPPLIANCETYPE('x',$,'T',$,$,$,$,$,$,.WASHINGMACHINE.)",
         Equipment::WashingMachine},
        {"IFCFLOWTERMINAL", "IFCELECTRICAPPLIANCETYPE('x',$,'T',$,$,$,$,$,$,.FREEZER.)", {}},
        {"IFCFLOWTERMINAL", "IFCAIRTERMINALTYPE('x',$,'T',$,$,$,$,$,$,.GRILLE.)", Air::AirTerminal},
        {"IFCFLOWTERMINAL", "IFCLIGHTFIXTURETYPE('x',$,'T',$,$,$,$,$,$,.POINTSOURCE.)", {}},
        {"IFCFLOWCONTROLLER", "IFCVALVETYPE('x',$,'T',$,$,$,$,$,$,.FAUCET.)", Equipment::Faucet},
        {"IFCFLOWCONTROLLER", "IFCVALVETYPE('x',$,'T',$,$,(#302),$,$,$,.ISOLATING.)", {}},
        {"IFCFLOWCONTROLLER", "IFCVALVETYPE('x',$,'T',$,$,(#302),$,$,$,$)", Equipment::Faucet},
        {"IFCFLOWMOVINGDEVICE", "IFCPUMPTYPE('x',$,'T',$,$,$,$,$,$,.CIRCULATOR.)", Equipment::Pump},
        {"IFCFLOWMOVINGDEVICE", "IFCFANTYPE('x',$,'T',$,$,$,$,$,$,.CENTRIFUGALRADIAL.)", Air::Fan},
        {"IFCFLOWMOVINGDEVICE", "IFCFANTYPE('x',$,'T',$,$,$,$,$,$,.TUBEAXIAL.)", {}},
        {"IFCFLOWMOVINGDEVICE", "IFCFANTYPE('x',$,'T',$,$,$,$,$,$,$)", Air::Fan},
        {"IFCFLOWSTORAGEDEVICE", "IFCTANKTYPE('x',$,'T',$,$,$,$,$,$,$)", Equipment::ExpansionVessel},
        {"IFCFLOWSTORAGEDEVICE", "IFCTANKTYPE('x',$,'T',$,$,$,$,$,$,.SECTIONAL.)", {}},
        {"IFCENERGYCONVERSIONDEVICE", "IFCSPACEHEATERTYPE('x',$,'T',$,$,$,$,$,$,.CONVECTOR.)", Equipment::Radiator},
        {"IFCENERGYCONVERSIONDEVICE", "IFCSPACEHEATERTYPE('x',$,'T',$,$,$,$,$,$,.UNITHEATER.)", {}},
        {"IFCENERGYCONVERSIONDEVICE", "IFCBOILERTYPE('x',$,'T',$,$,$,$,$,$,.WATER.)", Equipment::Boiler},
        {"IFCENERGYCONVERSIONDEVICE", "IFCUNITARYEQUIPMENTTYPE('x',$,'T',$,$,$,$,$,$,$)", Air::AirHandlingUnit},
        {"IFCENERGYCONVERSIONDEVICE", "IFCPUMPTYPE('x',$,'T',$,$,$,$,$,$,$)", {}},
    };
    // Goes into the file of each case, whether its type refers to the sets or not. The numbers
    // from 300 on keep clear of those in c_basin.
    const std::string sets = "#300=IFCPROPERTYSINGLEVALUE('a',$,IFCLABEL('b'),$);\n"
                             "#301=IFCPROPERTYSET('s1',$,'Pset_SanitaryTerminalTypeUrinal',$,(#300));\n"
                             "#302=IFCPROPERTYSET('s2',$,'Pset_ValveTypeFaucet',$,(#300));\n";
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        const Log log;
        Project project;
        project.importFromIfc(makeFile(
            c_building + sets +
            replaced(replaced(c_basin, "IFCFLOWTERMINAL", c.product),
                     "IFCSANITARYTERMINALTYPE('t3',$,'Round basin',$,$,(#250),$,$,$,.WASHHANDBASIN.)", c.type)));
        // A kind that the catalogue doesn't have is no error, it just stays a mesh shape.
        EXPECT_THAT(log.errors, ElementsAre());

        // Collects from all the kinds, so that a product that arrived twice, or as two kinds at
        // once, gives two entries and fails the comparison with a single one.
        std::vector<Category> found;
        addCategories<CPlumbingFixture, CPlumbingFixtureStyle>(project, found);
        addCategories<CMepEquipment2, CMepEquipment2Style>(project, found);
        addCategories<CAirEquipment, CAirEquipmentStyle>(project, found);
        // Anything but exactly one mesh shape adds no entry, so a product that got lost leaves the
        // list empty and is noticed.
        if (project.getAll<CIfcMeshShape>().size() == 1)
            found.push_back({});
        EXPECT_THAT(found, ElementsAre(c.category));
    }
}

// Two connectors each time, whatever the file numbers.
TEST_F(EquipmentImport, PutsPortsInOrder)
{
    // A number is a place counted from 0, not a rank. In "from 1 on" the right port has 1 and
    // comes second, and the left one with 2, a place that two ports don't have, gets the free
    // first place. A ranking would give 500 before 100 there. When both claim 0, one of them moves
    // on to the other place.
    const struct
    {
        const char* what;
        const char *right, *left;
        // The right port of c_basin is at 500 and the left one at 100, so the order of the two
        // numbers tells the order of the ports.
        std::vector<double> places; // along X
    } cases[] = {
        {"numbered", "0", "1", {500, 100}},      {"the other way round", "1", "0", {100, 500}},
        {"from 1 on", "1", "2", {100, 500}},     {"all the same", "0", "0", {500, 100}},
        {"out of range", "-1", "7", {100, 500}}, {"far out of range", "1", "99999999999999", {100, 500}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Project project;
        // The blank after the bracket keeps the two swaps apart. When the right port gets 1, the
        // text would otherwise read IFCINTEGER(1), and the second swap, meant for the left port,
        // would find it as well.
        project.importFromIfc(makeFile(
            c_building + replaced(replaced(c_basin, "$,IFCINTEGER(0)", "$,IFCINTEGER( " + std::string(c.right) + ")"),
                                  "$,IFCINTEGER(1)", "$,IFCINTEGER( " + std::string(c.left) + ")")));
        const auto fixtures = project.getAll<CPlumbingFixture>();
        ASSERT_EQ(fixtures.size(), 1u);
        const auto style = project.styles().getPlumbingFixtureStyle(fixtures[0]->getStyleId());
        std::vector<double> places;
        // The order of this list is what is tested, so it must not be sorted before the
        // comparison.
        for (const Connector& connector : style.getConnectors())
            places.push_back(connector.placement.GetOrigin().x);
        EXPECT_EQ(places, c.places);
    }
}

// Each of these keeps its two ports, and what stands beside it arrives.
TEST_F(EquipmentImport, LosesNothingToOneBadProduct)
{
    // Turns the basin into a floor drain: the class of the type, its predefined type and the name
    // of its property set have to change together. Only the last case uses it.
    const std::string drain =
        replaced(replaced(replaced(c_basin, "#211=IFCSANITARYTERMINALTYPE", "#211=IFCWASTETERMINALTYPE"),
                          ".WASHHANDBASIN.", ".FLOORTRAP."),
                 "Pset_SanitaryTerminalTypeWashHandBasin", "Pset_WasteTerminalTypeFloorTrap");
    // The cases differ in how much a defect costs. A joint given as a single value instead of an
    // enumerated one is read without a word. A wrong port number or placement costs one error, but
    // the product stays a fixture. A drain whose ports are those of a duct costs one error too and
    // stays a mesh shape.
    const struct
    {
        const char* what;
        std::size_t errors;
        bool isFixture; // or a mesh shape
        std::string text;
    } cases[] = {
        {"a joint of another kind of property", 0, true,
         replaced(c_basin, "#227=IFCPROPERTYENUMERATEDVALUE('ConnectionType',$,(IFCLABEL('FLANGED')),$)",
                  "#227=IFCPROPERTYSINGLEVALUE('ConnectionType',$,IFCLABEL('FLANGED'),$)")},
        {"a number that is a text", 1, true, replaced(c_basin, "IFCINTEGER(0)", "IFCLABEL('0')")},
        {"a port on a grid", 1, true,
         replaced(c_basin, "#221=IFCLOCALPLACEMENT(#201,#222)", "#221=IFCGRIDPLACEMENT($,$)")},
        {"the duct of a drain", 1, false,
         replaced(replaced(drain, "'DrainSize'", "'OutletConnectionSize'"), "Pset_DistributionPortPipe",
                  "Pset_DistributionPortDuct")},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Log log;
        Project project;
        project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + c.text));
        EXPECT_EQ(log.errors.size(), c.errors);
        // The wall is what stands beside the product in the file, and it has to arrive in spite of
        // the error.
        EXPECT_EQ(project.getAll<drawing::CWall>().size(), 1u);
        const auto fixtures = project.getAll<CPlumbingFixture>();
        const auto meshes = project.getAll<CIfcMeshShape>();
        // The product arrives once, as one kind or the other, and not as both.
        EXPECT_EQ(fixtures.size() + meshes.size(), 1u);
        // The flag counts as 1 or 0 here. The test stops on a difference, since fixtures[0] is
        // read next.
        ASSERT_EQ(fixtures.size(), c.isFixture);
        // A fixture has its ports in its style, a mesh shape holds them itself.
        const auto ports = c.isFixture
                               ? project.styles().getPlumbingFixtureStyle(fixtures[0]->getStyleId()).getConnectors()
                               : meshes[0]->getPorts();
        EXPECT_EQ(ports.size(), 2u);
    }
}

// What stands in a storey that can't be read comes to the lowest one, where it stood.
TEST_F(EquipmentImport, SurvivesATiltedStorey)
{
    // Gives the storey #14 as its axis and #12 as its X direction, the reverse of what c_basin
    // does for its own placement, so the storey's Z axis no longer points up.
    const std::string tilted =
        replaced(c_building, "#10=IFCAXIS2PLACEMENT3D(#11,$,$)", "#10=IFCAXIS2PLACEMENT3D(#11,#14,#12)");
    const Log log;
    project.importFromIfc(makeFile(tilted + makeWall(0, 250, 24) + c_basin));
    // The storey is reported once, not once more for each thing that stands in it.
    EXPECT_EQ(log.errors.size(), 1u);
    EXPECT_EQ(project.getAll<drawing::CWall>().size(), 1u);
    EXPECT_EQ(project.getAll<CPlumbingFixture>().size(), 1u);
}

// A file in metres with a drain that has neither a placement nor a body. Its lengths have to
// arrive in millimetres, and one property that can't be read must not take the others along.
TEST_F(EquipmentImport, ReadsDrainsInTheUnitsOfTheFile)
{
    // A whole file in itself, without c_building, because the length unit has to be its own.
    const std::string metres = "#1=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n"
                               "#2=IFCUNITASSIGNMENT((#1));\n"
                               "#3=IFCPROJECT('0000000000000000000001',$,$,$,$,$,$,$,#2);\n"
                               "#4=IFCFLOWTERMINAL('t1',$,'Drain',$,$,$,$,$);\n"
                               "#5=IFCWASTETERMINALTYPE('t2',$,'Drain',$,$,(#6),$,$,$,.FLOORTRAP.);\n"
                               "#6=IFCPROPERTYSET('t3',$,'Pset_WasteTerminalTypeFloorTrap',$,(#7,#8,#9));\n"
                               "#7=IFCPROPERTYSINGLEVALUE('OutletConnectionSize',$,IFCPOSITIVELENGTHMEASURE(0.1),$);\n"
                               "#8=IFCPROPERTYSINGLEVALUE('CoverLength',$,IFCPOSITIVELENGTHMEASURE(0.15),$);\n"
                               "#9=IFCPROPERTYSINGLEVALUE('CoverWidth',$,IFCLABEL('wide'),$);\n"
                               "#10=IFCRELDEFINESBYTYPE('t4',$,$,$,(#4),#5);\n"
                               "#11=IFCDISTRIBUTIONPORT('t5',$,$,$,$,$,$,$);\n"
                               "#12=IFCRELCONNECTSPORTTOELEMENT('t6',$,$,$,#11,#4);\n"
                               "#13=IFCPROPERTYSET('t7',$,'Pset_DistributionPortPipe',$,(#14));\n"
                               "#14=IFCPROPERTYENUMERATEDVALUE('ConnectionType',$,(IFCLABEL('FLANGED')),$);\n"
                               "#15=IFCRELDEFINESBYPROPERTIES('t8',$,$,$,(#11),#13);\n";
    const Log log;
    project.importFromIfc(makeFile(metres));
    EXPECT_EQ(log.errors.size(), 1u); // of the width, which costs only itself
    const auto fixtures = project.getAll<CPlumbingFixture>();
    // The type alone makes the product a fixture, even without a body.
    ASSERT_EQ(fixtures.size(), 1u);
    const CPlumbingFixtureStyle style = styleOf(*fixtures[0]);
    const auto* drain = std::get_if<PlumbingFixtureNonparametricFloorDrainParametrics>(&style.getParametrics());
    ASSERT_TRUE(drain);
    // 0.15 m times 1000. The tolerance is for the rounding of the product.
    EXPECT_NEAR(drain->coverLength.value.value(), 150, 1e-9);
    EXPECT_FALSE(drain->coverWidth.value);
    ASSERT_EQ(style.getConnectors().size(), 1u);
    const auto* port = std::get_if<PipePortParameters>(&style.getConnectors()[0].portParameters);
    ASSERT_TRUE(port);
    // The port itself tells only its joint. The diameter is the OutletConnectionSize of the type,
    // 0.1 m, which becomes 100.
    EXPECT_EQ(port->oDiameter, 100u);
    EXPECT_EQ(port->oConnectorType, eConnectorType::Flanged);

    // The export writes millimetres whatever the unit of the source was. The outlet size has to
    // come back as a property of the type although the import put it into the port.
    const std::string text = exportText(project);
    for (const char* kept :
         {"'CoverLength',$,IFCPOSITIVELENGTHMEASURE(150.)", "'OutletConnectionSize',$,IFCPOSITIVELENGTHMEASURE(100.)"})
        EXPECT_THAT(text, testing::HasSubstr(kept));
}

// One style for equal products, else a name for each. Their type is read once.
TEST_F(EquipmentImport, SharesStyles)
{
    // Three more products of type #211. #400 and #501 have the same body and no ports, so they are
    // equal although separate relations give them their type. #500 has no body and #200 has ports,
    // so each of those two needs a style of its own.
    const std::string second = "#400=IFCFLOWTERMINAL('u1',$,'Basin',$,$,#401,#404,$);\n"
                               "#401=IFCLOCALPLACEMENT(#7,#5);\n"
                               "#404=IFCPRODUCTDEFINITIONSHAPE($,$,(#205));\n"
                               "#412=IFCRELDEFINESBYTYPE('u4',$,$,$,(#400,#500),#211);\n"
                               "#500=IFCFLOWTERMINAL('v1',$,'Basin',$,$,#401,$,$);\n"
                               "#501=IFCFLOWTERMINAL('v2',$,'Basin',$,$,#401,#404,$);\n"
                               "#512=IFCRELDEFINESBYTYPE('v4',$,$,$,(#501),#211);\n";
    const Log log;
    // The project is kept between the rounds, so styles have to be recognised and not added again
    // under further names.
    for (const int times : {1, 2, 3}) { // the file comes again
        import(replaced(c_basin, "IFCPOSITIVELENGTHMEASURE(50.)", "IFCLABEL('wide')") + second);
        // One error a round for the 'wide' drain size, though three relations lead to the type.
        EXPECT_EQ(log.errors.size(), std::size_t(times));
        // Counts the products that use a style, by its name. After the second round the numbers
        // are 2, 4 and 2: more users, but still three names.
        std::map<std::wstring, int> users;
        for (const CPlumbingFixture* fixture : project.getAll<CPlumbingFixture>())
            ++users[styleOf(*fixture).getName()];
        EXPECT_EQ(users, (std::map<std::wstring, int>{
                             {L"Round basin", times}, {L"Round basin (1)", 2 * times}, {L"Round basin (2)", times}}));
    }
}

// The colour of a body goes with the material that it came with, and with the colour of that.
TEST_F(EquipmentImport, ShowsTheMaterialThatAStyleIsGiven)
{
    import(c_basin + "#260=IFCCOLOURRGB($,1.,0.,0.);\n"
                     "#261=IFCSURFACESTYLERENDERING(#260,0.,$,$,$,$,$,$,.FLAT.);\n"
                     "#262=IFCSURFACESTYLE($,.BOTH.,(#261));\n"
                     "#263=IFCPRESENTATIONSTYLEASSIGNMENT((#262));\n"
                     "#264=IFCSTYLEDITEM(#206,(#263),$);\n"
                     "#265=IFCRELASSOCIATESMATERIAL('x',$,$,$,(#200),#20);\n");
    // Looks through a new export each time, so it tells what is written now and not what the
    // import once stored.
    const auto isRed = [&] { return exportText(project).find("IFCCOLOURRGB($,1.,0.,0.)") != std::string::npos; };
    EXPECT_TRUE(isRed());

    auto& styles = project.styles().getStyles<CPlumbingFixtureStyle>();
    const std::uint32_t id = project.getAll<CPlumbingFixture>().at(0)->getStyleId();
    // Kept so that the style can be put back exactly as it came.
    const CPlumbingFixtureStyle imported = styles.getStyle(id);
    CPlumbingFixtureStyle changed = imported;
    // The id names a Sandwich, not a Material, so the new material is wrapped into a single layer
    // first.
    changed.setMaterialId(
        project.styles().add(Sandwich{._layers = {{project.styles().add(Material{.name = L"Steel"}), std::nullopt}},
                                      .name = L"Steel",
                                      .sandwichType = Sandwich::c_oneLayerTypes}));
    styles.addStyles({{id, changed}});
    // The red belongs to the material that came with the body. With steel in its place it must not
    // be written.
    EXPECT_FALSE(isRed());
    const std::size_t count = styles.getStyles().size();
    importText(project, exportText(project));
    // The changed style is found again in its own export, so reading that back adds none.
    EXPECT_EQ(styles.getStyles().size(), count);
    styles.addStyles({{id, imported}});
    // The red was only set aside: with the first material it shows again.
    EXPECT_TRUE(isRed());

    auto& materials = project.styles().getStyles<Material>();
    // Each entry is a copy, so the new colour reaches the project only through addStyles, which
    // replaces the material under its id.
    for (auto [materialId, material] : materials.getStyles()) {
        material.color = 0xFF0000FF;
        materials.addStyles({{materialId, material}});
    }
    // The material is the same as at the import but its colour is not, and that is enough to end
    // the colour of the body.
    EXPECT_FALSE(isRed());
}

// A cable is one object, made of its cores, wherever those stand in the file.
TEST_F(EquipmentImport, KeepsCablesWhole)
{
    // Makes #200 the cable as a whole. It keeps its type, body and ports.
    std::string text = replaced(c_basin, "IFCFLOWTERMINAL", "IFCFLOWSEGMENT");
    // The cores get the numbers 60 and 61, before the whole, and the relations 300 and 301, after
    // it. Each relation names one core, so the parts of #200 have to be gathered from more than
    // one relation.
    for (int cable = 0; cable < 2; ++cable) {
        const std::string number = std::to_string(60 + cable), cores = std::to_string(300 + cable);
        text += "#" + number + "=IFCFLOWSEGMENT('c" + number + "',$,'Core',$,$,#201,#204,$);\n";
        text += "#" + cores + "=IFCRELAGGREGATES('d" + number + "',$,$,$,#200,(#" + number + "));\n";
    }
    import(text + "#310=IFCCABLESEGMENTTYPE('e',$,'Core',$,$,$,$,$,$,.CONDUCTORSEGMENT.);\n"
                  "#311=IFCRELDEFINESBYTYPE('f',$,$,$,(#60,#61),#310);\n");
    const auto shapes = project.getAll<CIfcMeshShape>();
    // Three products have a body in the file, the whole and its two cores, but only one shape may
    // come of them.
    ASSERT_EQ(shapes.size(), 1u);
    // The name is that of the whole, not the 'Core' of its parts.
    EXPECT_EQ(shapes[0]->getName(), L"Basin");
}
