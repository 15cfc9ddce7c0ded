/*
 * Writes small IFC files as text, imports them into a Project and compares the result with volumes
 * worked out by hand. The make functions give the lines of products, openings and wholes,
 * importFromIfc reads them together with c_common, and getVolumes turns the shapes into a map from
 * name to litres. Whole maps are compared, so an object too many fails a test just as a wrong
 * volume does. Entity ids are handed out by hand, and new ones must keep clear of the ranges that
 * the helpers take.
 */
#include "aecmath/Solids.h"
#include "base/Exceptions.h"
#include "convert/core/IfcImporterCreator.h"
#include "hostapi/IShapeValidator.h"
#include "hostapi/ITerminalMounter.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Sandwich.h"
#include "model/storage/OperationEnvironment.h"
#include "refhost/ExportedFile.h"
#include "refhost/IfcText.h"

#include <gmock/gmock.h>

#include <numbers>

using namespace aec;
using namespace refhost::test;
using drawing::CIfcMeshShape;
using refhost::Project;

namespace {

// In mm. #6 is the placement of all products, #20 a clipping at the height 2500 that keeps what is below, #30 a plate
// of 1 x 1 x 0.1 m that others map.
const std::string c_common = "#1=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);\n"
                             "#2=IFCUNITASSIGNMENT((#1));\n"
                             "#3=IFCPROJECT('0000000000000000000001',$,$,$,$,$,$,$,#2);\n"
                             "#4=IFCCARTESIANPOINT((0.,0.,0.));\n"
                             "#5=IFCAXIS2PLACEMENT3D(#4,$,$);\n"
                             "#6=IFCLOCALPLACEMENT($,#5);\n"
                             "#7=IFCDIRECTION((0.,0.,1.));\n"
                             "#8=IFCCARTESIANPOINT((0.,0.));\n"
                             "#9=IFCAXIS2PLACEMENT2D(#8,$);\n"
                             "#20=IFCHALFSPACESOLID(#21,.F.);\n"
                             "#21=IFCPLANE(#22);\n"
                             "#22=IFCAXIS2PLACEMENT3D(#23,$,$);\n"
                             "#23=IFCCARTESIANPOINT((0.,0.,2500.));\n"
                             "#30=IFCREPRESENTATIONMAP(#5,#31);\n"
                             "#31=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#32));\n"
                             "#32=IFCEXTRUDEDAREASOLID(#33,#5,#7,100.);\n"
                             "#33=IFCRECTANGLEPROFILEDEF(.AREA.,$,#9,1000.,1000.);\n"
                             "#34=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#4,$,$);\n"
                             "#35=IFCMAPPEDITEM(#30,#34);\n"
                             "#36=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#35));\n"
                             "#37=IFCPRODUCTDEFINITIONSHAPE($,$,(#36));\n";

// A product with its id as its name. Its shape is an entity of its own or one of those above.
std::string makeProduct(int id, const std::string& ifcClass, int shape)
{
    const std::string name = "'" + std::to_string(id) + "'";
    // These classes have one more attribute at the end than the others, and an assembly has two.
    // They stay unset but must be written, since IFC tells attributes apart by position alone.
    const bool hasKind = ifcClass == "IFCROOF" || ifcClass == "IFCSLAB" || ifcClass == "IFCBUILDINGELEMENTPROXY" ||
                         ifcClass == "IFCSTAIR" || ifcClass == "IFCRAILING";
    // A shape of 0 gives $, a product without a body, as the wholes need that take theirs from
    // their parts.
    return numbered(id, "@=" + ifcClass + "(" + name + ",$," + name + ",$,$,#6,") +
           (shape ? "#" + std::to_string(shape) : "$") + ",$" +
           (ifcClass == "IFCELEMENTASSEMBLY" ? ",$,$"
            : hasKind                        ? ",$"
                                             : "") +
           ");\n";
}

// The shape of a box, given by the middle of its bottom and its size.
std::string makeBox(int id, const std::string& at, const std::string& size)
{
    // The last comma parts the plan from the height: 4000.,300.,3000. gives 4000.,300. and 3000.
    const std::string plan = size.substr(0, size.rfind(',')), height = size.substr(size.rfind(',') + 1);
    // For @n stands id + n, so a box takes the six ids from id to id + 5. The solid is id + 2,
    // which can be used alone, as the clipping does with #112.
    return numbered(id, "@=IFCPRODUCTDEFINITIONSHAPE($,$,(@1));\n"
                        "@1=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(@2));\n"
                        "@2=IFCEXTRUDEDAREASOLID(@3,@4,#7," +
                            height + ");\n@3=IFCRECTANGLEPROFILEDEF(.AREA.,$,#9," + plan +
                            ");\n@4=IFCAXIS2PLACEMENT3D(@5,$,$);\n@5=IFCCARTESIANPOINT((" + at + "));\n");
}

// An opening through the element, with a shape as above.
std::string makeOpening(int id, int element, const std::string& at, const std::string& size)
{
    // Takes eight ids: the opening, the relation at id + 1 and the box from id + 2 to id + 7.
    // Another opening may borrow that box, as product 140 does with #132.
    return makeProduct(id, "IFCOPENINGELEMENT", id + 2) +
           numbered(id + 1, "@=IFCRELVOIDSELEMENT('" + std::to_string(id + 1) + "',$,$,$,#" + std::to_string(element) +
                                ",#" + std::to_string(id) + ");\n") +
           makeBox(id + 2, at, size);
}

std::string makeWhole(int id, int whole, const std::string& parts)
{
    const std::string number = std::to_string(id);
    return "#" + number + "=IFCRELAGGREGATES('" + number + "',$,$,$,#" + std::to_string(whole) + ",(" + parts + "));\n";
}

// Volumes in litres by the names of the objects.
std::map<std::wstring, long> getVolumes(const Project& project)
{
    std::map<std::wstring, long> volumes;
    for (const CIfcMeshShape* shape : project.getAll<CIfcMeshShape>()) {
        const SPtr<const MbModel> body = shape->findModel();
        // Shapes of the same name are added up. One without a body still gets an entry, with 0,
        // which sets it apart from a product that was not imported. A litre is 1e6 cubic
        // millimetres, so the plate of 1000 x 1000 x 100 gives 100.
        volumes[shape->getName()] += body ? std::lround(aecmath::calculateVolume(*body) * 1e-6) : 0;
    }
    return volumes;
}
using Volumes = std::map<std::wstring, long>;

} // namespace

TEST(BodyImport, CutsOpenings)
{
    const std::string proxy = "IFCBUILDINGELEMENTPROXY", door = "1000.,1000.,2000.", roofWindow = "500.,500.,500.";
    // The clipping leaves 4 x 0.3 x 2.5 m, 3000 litres, and the door takes 1 x 0.3 x 2 m, 600.
    // Products that share the plate are cut one by one: 500 x 500 x 100 mm costs 25 litres, while
    // the opening at x = 500 lies half beyond the edge and costs 200 x 500 x 100, 10 litres.
    const struct
    {
        const char* name;
        std::string products;
        // The roof is listed alone, as its slabs go into its body with 400 litres each. Three
        // openings take 25 each; the roof's own lies across the joint at x = 1000 and cuts 12.5
        // from either slab.
        Volumes volumes;
    } cases[] = {
        {"a clipped body",
         makeProduct(100, proxy, 101) + makeBox(110, "0.,0.,0.", "4000.,300.,3000.") +
             "#101=IFCPRODUCTDEFINITIONSHAPE($,$,(#102));\n"
             "#102=IFCSHAPEREPRESENTATION($,'Body','Clipping',(#103));\n"
             "#103=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#112,#20);\n" +
             makeOpening(120, 100, "0.,0.,0.", door),
         {{L"100", 3000 - 600}}},
        {"one body of several products, with openings of their own",
         makeProduct(100, proxy, 37) + makeProduct(101, proxy, 37) + makeProduct(102, proxy, 37) +
             makeOpening(120, 101, "0.,0.,0.", roofWindow) + makeOpening(130, 102, "500.,0.,0.", "400.,500.,500."),
         {{L"100", 100}, {L"101", 75}, {L"102", 90}}},
        {"a panel that is nothing but opening",
         makeProduct(100, proxy, 37) + makeOpening(120, 100, "0.,0.,-10.", "2000.,2000.,200."),
         {{L"100", 0}}},
        {"a roof of slabs, where each has openings and the roof has one, too",
         makeProduct(100, "IFCROOF", 0) + makeProduct(101, "IFCSLAB", 200) + makeProduct(102, "IFCSLAB", 210) +
             makeBox(200, "0.,0.,0.", "2000.,2000.,100.") + makeBox(210, "2000.,0.,0.", "2000.,2000.,100.") +
             makeWhole(103, 100, "#101,#102") + makeOpening(120, 101, "0.,0.,0.", roofWindow) +
             makeOpening(130, 102, "2000.,0.,0.", roofWindow) + makeOpening(140, 100, "1000.,0.,0.", roofWindow),
         {{L"100", 800 - 75}}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        Project project;
        const Log log;
        project.importFromIfc(makeFile(c_common + test.products));
        EXPECT_EQ(getVolumes(project), test.volumes);
        EXPECT_EQ(log.errors, std::vector<std::string>());
    }
}

// A part whose body goes into its whole must not come a second time under its own name. Each wall
// has two plates side by side, 200 litres, less 25 for an opening across their joint at x = 500.
// Wall 110 uses the shapes of wall 100 again, so their bodies are equal.
TEST(BodyImport, TakesPartsOnce)
{
    // Two equal curtain walls of plates and an opening, and a stair with a railing, which stays a product of its own.
    Project project;
    const Log log;
    project.importFromIfc(makeFile(
        c_common + makeProduct(100, "IFCCURTAINWALL", 0) + makeProduct(101, "IFCPLATE", 37) +
        makeProduct(102, "IFCPLATE", 200) + makeBox(200, "1000.,0.,0.", "1000.,1000.,100.") +
        makeWhole(103, 100, "#101,#102") + makeProduct(110, "IFCCURTAINWALL", 0) + makeProduct(111, "IFCPLATE", 37) +
        makeProduct(112, "IFCPLATE", 200) + makeWhole(113, 110, "#111,#112") +
        makeOpening(130, 100, "500.,0.,0.", "500.,500.,500.") + makeProduct(140, "IFCOPENINGELEMENT", 132) +
        "#141=IFCRELVOIDSELEMENT('141',$,$,$,#110,#140);\n" + makeProduct(120, "IFCSTAIR", 0) +
        makeProduct(121, "IFCMEMBER", 37) + makeProduct(122, "IFCRAILING", 200) + makeWhole(123, 120, "#121,#122") +
        // A cable, whose core has the same body
        makeProduct(150, "IFCFLOWSEGMENT", 37) + makeProduct(149, "IFCFLOWSEGMENT", 37) + makeWhole(151, 150, "#149")));
    // The core 149 has the lower id, yet the body is kept under the name of the cable.
    EXPECT_EQ(getVolumes(project),
              (Volumes{{L"100", 175}, {L"110", 175}, {L"120", 100}, {L"122", 100}, {L"150", 100}}));
    // The 13 are eleven products and two openings, so parts that went into a whole count as
    // imported, too.
    EXPECT_THAT(log.lines, testing::IsSupersetOf({"Imported ifc objects count: 13", "Unsupported objects count: 0",
                                                  "Skipped due to import errors count: 0"}));

    // Equal bodies are stored once.
    std::map<Guid, int> models;
    for (const CIfcMeshShape* shape : project.getAll<CIfcMeshShape>())
        ++models[shape->getModelId()];
    // Five shapes share three models: one for the walls, one for the stair and the cable, both
    // made of #37, and one for the railing, whose plate lies 1000 further on.
    EXPECT_EQ(models.size(), 3u);
}

// The representation lists the solid #32 twice. Added up as two bodies it would give 200 litres.
TEST(BodyImport, TakesItemsOnce)
{
    Project project;
    project.importFromIfc(makeFile(c_common + makeProduct(100, "IFCBUILDINGELEMENTPROXY", 101) +
                                   "#101=IFCPRODUCTDEFINITIONSHAPE($,$,(#102));\n"
                                   "#102=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#32,#32));\n"));
    EXPECT_EQ(getVolumes(project), (Volumes{{L"100", 100}}));
}

// Assemblies without a body leave no object, and their parts stay products, even 103 two levels
// down. An assembly with a body is kept beside its part though both have the same plate, unlike
// the cable in TakesPartsOnce.
TEST(BodyImport, TakesAssembliesApart)
{
    Project project;
    const Log log;
    project.importFromIfc(makeFile(c_common + makeProduct(100, "IFCELEMENTASSEMBLY", 0) +
                                   makeProduct(101, "IFCELEMENTASSEMBLY", 0) + makeProduct(102, "IFCMEMBER", 37) +
                                   makeProduct(103, "IFCFASTENER", 37) + makeWhole(104, 100, "#101,#102") +
                                   makeWhole(105, 101, "#103") + makeProduct(110, "IFCELEMENTASSEMBLY", 37) +
                                   makeProduct(111, "IFCMEMBER", 37) + makeWhole(112, 110, "#111")));
    EXPECT_EQ(getVolumes(project), (Volumes{{L"102", 100}, {L"103", 100}, {L"110", 100}, {L"111", 100}}));
    EXPECT_EQ(log.errors, std::vector<std::string>());
}

// The roof has a body, so it does not take in the beam of 400 litres. The curtain wall has none
// and takes the plate, but not the accessory below that, 100 x 100 x 1000 mm or 10 litres. The
// fitting stays as an object with the volume 0.
TEST(BodyImport, KeepsBodiesBesideThoseOfTheirParts)
{
    // A roof with a body and a beam; a curtain wall of a plate that has an anchor of its own.
    Project project;
    project.importFromIfc(
        makeFile(c_common + makeProduct(100, "IFCROOF", 37) + makeProduct(101, "IFCMEMBER", 200) +
                 makeBox(200, "2000.,0.,0.", "2000.,2000.,100.") + makeWhole(102, 100, "#101") +
                 makeProduct(110, "IFCCURTAINWALL", 0) + makeProduct(111, "IFCPLATE", 37) +
                 makeProduct(112, "IFCDISCRETEACCESSORY", 210) + makeBox(210, "0.,0.,100.", "100.,100.,1000.") +
                 makeWhole(113, 110, "#111") + makeWhole(114, 111, "#112") +
                 // Lines are no body
                 makeProduct(120, "IFCFLOWFITTING", 121) +
                 "#121=IFCPRODUCTDEFINITIONSHAPE($,$,(#122));\n"
                 "#122=IFCSHAPEREPRESENTATION($,'Body','GeometricCurveSet',(#123));\n#123=IFCPOLYLINE((#4,#23));\n"));
    EXPECT_EQ(getVolumes(project), (Volumes{{L"100", 100}, {L"101", 400}, {L"110", 100}, {L"112", 10}, {L"120", 0}}));
}

TEST(BodyImport, KeepsWhatStandsOutOfElements)
{
    // A pilaster, which stands on no storey of its own.
    Project project;
    project.importFromIfc(makeFile(
        c_common + makeProduct(100, "IFCWALL", 37) + makeProduct(101, "IFCPROJECTIONELEMENT", 200) +
        makeBox(200, "600.,0.,0.", "200.,300.,1000.") + "#102=IFCRELPROJECTSELEMENT('102',$,$,$,#100,#101);\n"));
    EXPECT_EQ(getVolumes(project), (Volumes{{L"100", 100}, {L"101", 60}}));
    const std::vector<const CIfcMeshShape*> shapes = project.getAll<CIfcMeshShape>();
    // The second shape holds the id of the first, so this relies on the order in which getAll
    // gives them.
    EXPECT_EQ(shapes.at(1)->getOwnedIds(), CItemIdSet{shapes.at(0)->getId()});

    Project back;
    importText(back, exportText(project));
    EXPECT_EQ(getVolumes(back), getVolumes(project));
}

TEST(BodyImport, KeepsTheGround)
{
    // Written by hand, as a site has more attributes than makeProduct gives and a name other than
    // its id.
    const std::string text = c_common + "#100=IFCSITE('100',$,'Ground',$,$,#6,#37,$,.ELEMENT.,$,$,$,$,$);\n" +
                             makeProduct(101, "IFCBUILDINGELEMENTPROXY", 37) + makeWhole(102, 100, "#101");
    Project project;
    project.importFromIfc(makeFile(text));
    EXPECT_EQ(getVolumes(project), (Volumes{{L"Ground", 100}, {L"101", 100}}));

    // Files have one site, also those of a project that came out of two.
    project.importFromIfc(makeFile(text));
    Project copy;
    importText(copy, exportText(project));
    // Both imports use the same names, so getVolumes adds them up: 200 shows that neither ground
    // was lost when the two went into one file.
    EXPECT_EQ(getVolumes(copy), (Volumes{{L"Ground", 200}, {L"101", 200}}));
}

TEST(BodyImport, LosesOnlyWhatIsBroken)
{
    // The item is put in before the numbering, so its own entities count from @4 on. The ids in
    // the messages follow from that: the profile of product 100 is 104, the face of product 120 is
    // 125.
    const auto makeBroken = [](int id, const std::string& item) {
        return makeProduct(id, "IFCBUILDINGELEMENTPROXY", id + 1) +
               numbered(id, "@1=IFCPRODUCTDEFINITIONSHAPE($,$,(@2));\n"
                            "@2=IFCSHAPEREPRESENTATION($,'Body','SolidModel',(@3));\n@3=" +
                                item);
    };
    const std::string extruded = "IFCEXTRUDEDAREASOLID(@4,#5,#7,100.);\n";
    Project project;
    const Log log;
    // The circle has no radius, the composite profile lists itself, the face has a loop of two
    // points and the roof is its own part. Plate 90 must arrive all the same.
    project.importFromIfc(makeFile(c_common + makeProduct(90, "IFCBUILDINGELEMENTPROXY", 37) +
                                   makeBroken(100, extruded + "@4=IFCCIRCLEPROFILEDEF(.AREA.,$,#9,$);\n") +
                                   makeBroken(110, extruded + "@4=IFCCOMPOSITEPROFILEDEF(.AREA.,$,(@4,#33),$);\n") +
                                   makeBroken(120, "IFCFACETEDBREP(@4);\n@4=IFCCLOSEDSHELL((@5));\n@5=IFCFACE((@6));\n"
                                                   "@6=IFCFACEOUTERBOUND(@7,.T.);\n@7=IFCPOLYLOOP((#4,#23));\n") +
                                   // A roof that is a part of itself
                                   makeProduct(130, "IFCROOF", 0) + makeWhole(131, 130, "#130")));
    EXPECT_EQ(getVolumes(project), (Volumes{{L"90", 100}}));
    for (const char* error :
         {"A required attribute is missing Object type: IfcCircleProfileDef Object id: 104",
          "nested too deeply Object type: IfcCompositeProfileDef Object id: 114",
          "Outer contour not found. Object type: IfcFace Object id: 125",
          "Couldn't import mesh shape geometry. Object type: IfcBuildingElementProxy Object id: 120",
          "nested too deeply Object type: IfcRoof Object id: 130"})
        EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr(error)));
    EXPECT_THAT(log.lines, testing::Contains("Skipped due to import errors count: 4"));
}

// A turn by 120 degrees about (1, 1, 1) swaps the axes in a ring, so the box of 2000 x 1000 x 300
// stands as 300 x 2000 x 1000 with a footprint of 6e5. After 240 degrees it is 1000 x 300 x 2000,
// with 3e5.
TEST(BodyImport, OutlinesWhereBodiesStand)
{
    Project project;
    project.importFromIfc(
        makeFile(c_common + makeProduct(100, "IFCCOVERING", 200) + makeBox(200, "0.,0.,0.", "2000.,1000.,300.")));
    const auto copy = project.getAll<CIfcMeshShape>().at(0)->clone();
    auto& shape = *shapeCast<CIfcMeshShape>(copy.get());
    const MbAxis3D slanting(MbCartPoint3D(1, 2, 3), MbVector3D(1, 1, 1));
    for (const auto& [degrees, area] : {std::pair(0, 2e6), {120, 6e5}, {240, 3e5}}) {
        MbPlacement3D placement;
        // Seven equal turns add up to degrees + 360. The extra full turn makes even the case of 0
        // degrees go through real rotations.
        for (int i = 0; i < 7; ++i) // leaves rounding errors
            placement.Rotate(slanting, (degrees + 360) / 7. * std::numbers::pi / 180);
        shape.setPlacement(placement);
        EXPECT_NEAR(std::abs(shape.getFootprintContour()->GetArea()), area, 1e-3) << degrees;
    }
}

namespace {

// Breaks off the import when all objects are made.
struct BrokenValidator final : IShapeValidator
{
    // The look at the environment proves that the failure comes late, when there are objects to
    // take back.
    std::shared_ptr<IValidationResult> validate(std::uint64_t, const COperationEnvironment& environment,
                                                ITransaction&) const override
    {
        EXPECT_FALSE(environment.getObjects().empty());
        AEC_THROW(InternalErrorException, L"The host is out of order");
    }
    std::shared_ptr<IValidationResult> validateDependents(std::uint64_t, const COperationEnvironment&,
                                                          const CItemIdSet&, ITransaction&) const override
    {
        return nullptr;
    }
};

struct NoMounter final : activity::ITerminalMounter
{
    std::optional<activity::TerminalMounting> mount(const MbCartPoint3D&) const override { return std::nullopt; }
};

// Being handed a result is a failure here, even if the exception follows.
struct Sink final : IImportResultSink
{
    void accept(ITransaction&) override { ADD_FAILURE() << "a failed import has no result"; }
};

} // namespace

TEST(BodyImport, LeavesNothingWhenItFails)
{
    Project project;
    const Log log;
    const BrokenValidator validator;
    NoMounter mounter;
    Sink sink;
    const auto importer =
        CIfcImporterCreatorProvider::create()->create(&project, &validator, &sink, nullptr, nullptr, mounter);
    const std::string file = c_common + makeProduct(100, "IFCMEMBER", 37) +
                             "#101=IFCMATERIAL('Oak');\n#102=IFCRELASSOCIATESMATERIAL('102',$,$,$,(#100),#101);\n";
    // The exception must reach the caller, unlike errors in single products, which are logged
    // while the import goes on.
    EXPECT_THROW(importer->import(makeFile(file), &project), InternalErrorException);
    EXPECT_TRUE(project.objects().getAllIds().empty());
    EXPECT_EQ(project.styles().getStyles<Material>().getStyles().size(), 1u); // validators look materials up
    // The closing line is written after a failure as well, so it is no sign of success.
    EXPECT_THAT(log.lines, testing::Contains("==========IFC IMPORT FINISHED=========="));

    project.importFromIfc(makeFile(file));
    EXPECT_EQ(getVolumes(project), (Volumes{{L"100", 100}}));
    // The second import must make do with the Oak left by the first; adding it again would give 2.
    EXPECT_EQ(project.styles().getStyles<Material>().getStyles().size(), 1u);
}
