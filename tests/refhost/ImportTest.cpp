#include "aecmath/Solids.h"
#include "base/Exceptions.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Sandwich.h"
#include "model/elements/Wall.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/ExportedFile.h"
#include "refhost/Measure.h"
#include "refhost/SampleHouse.h"

#include <gmock/gmock.h>

#include <regex>

using aec::drawing::CIfcMeshShape;
using aec::drawing::CLevel;
using refhost::Project;
using namespace refhost::test;

namespace {

// Names and elevations of the project's levels, in the order of their ids.
std::vector<std::pair<std::wstring, double>> getLevels(const Project& project)
{
    std::vector<std::pair<std::wstring, double>> levels;
    for (const CLevel* level : project.getAll<CLevel>())
        levels.emplace_back(level->getName(), level->getElevation());
    return levels;
}
using Levels = std::vector<std::pair<std::wstring, double>>;

struct Mesh
{
    std::wstring level;
    MbCube box; // above the level
    double volume;
};

std::vector<Mesh> getMeshes(const Project& project)
{
    std::vector<Mesh> meshes;
    for (const CIfcMeshShape* shape : project.getAll<CIfcMeshShape>())
        meshes.push_back({project.get<CLevel>(shape->getLevelId()).getName(), shape->getLocalGabarit(),
                          aecmath::calculateVolume(*shape->getModel())});
    return meshes;
}

// In metres: a storey at 3, and on it a proxy of 1 x 2 x 0.5 whose lower corner is at (10, 20, 0.3).
const std::string c_proxyOnStorey = "#1=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n"
                                    "#2=IFCUNITASSIGNMENT((#1));\n"
                                    "#3=IFCPROJECT('0000000000000000000001',$,$,$,$,$,$,$,#2);\n"
                                    "#4=IFCCARTESIANPOINT((0.,0.,3.));\n"
                                    "#5=IFCAXIS2PLACEMENT3D(#4,$,$);\n"
                                    "#6=IFCLOCALPLACEMENT($,#5);\n"
                                    "#7=IFCBUILDINGSTOREY('0000000000000000000002',$,'Upper',$,$,#6,$,$,.ELEMENT.,$);\n"
                                    "#10=IFCCARTESIANPOINT((10.,20.,0.3));\n"
                                    "#11=IFCAXIS2PLACEMENT3D(#10,$,$);\n"
                                    "#12=IFCLOCALPLACEMENT(#6,#11);\n"
                                    "#13=IFCBUILDINGELEMENTPROXY('0000000000000000000003',$,'Box',$,$,#12,#14,$,$);\n"
                                    "#14=IFCPRODUCTDEFINITIONSHAPE($,$,(#15));\n"
                                    "#15=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#16));\n"
                                    "#16=IFCEXTRUDEDAREASOLID(#17,#20,#22,0.5);\n"
                                    "#17=IFCRECTANGLEPROFILEDEF(.AREA.,$,#18,1.,2.);\n"
                                    "#18=IFCAXIS2PLACEMENT2D(#19,$);\n"
                                    "#19=IFCCARTESIANPOINT((0.5,1.));\n"
                                    "#20=IFCAXIS2PLACEMENT3D(#21,$,$);\n"
                                    "#21=IFCCARTESIANPOINT((0.,0.,0.));\n"
                                    "#22=IFCDIRECTION((0.,0.,1.));\n"
                                    "#23=IFCRELCONTAINEDINSPATIALSTRUCTURE('0000000000000000000004',$,$,$,(#13),#7);\n";

} // namespace

TEST(Import, MakesALevelOfEachStorey)
{
    Project project;
    const Log log;
    project.importFromIfc(
        makeFile("#1=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n"
                 "#2=IFCUNITASSIGNMENT((#1));\n"
                 "#3=IFCPROJECT('0000000000000000000001',$,$,$,$,$,$,$,#2);\n"
                 "#4=IFCCARTESIANPOINT((5.,2.,3.5));\n"
                 "#5=IFCAXIS2PLACEMENT3D(#4,#15,$);\n"
                 "#15=IFCDIRECTION((0.000002,0.,1.));\n" // rounded
                 "#6=IFCLOCALPLACEMENT($,#5);\n"
                 "#7=IFCBUILDINGSTOREY('0000000000000000000002',$,'Upper',$,$,#6,$,$,.ELEMENT.,$);\n"
                 "#8=IFCBUILDINGSTOREY('0000000000000000000003',$,$,$,$,$,$,$,.ELEMENT.,$);\n"
                 "#14=IFCBUILDINGSTOREY('0000000000000000000005',$,'Told',$,$,$,$,$,.ELEMENT.,7.);\n"
                 // Lies on its side
                 "#9=IFCDIRECTION((1.,0.,0.));\n"
                 "#10=IFCDIRECTION((0.,1.,0.));\n"
                 "#11=IFCAXIS2PLACEMENT3D(#4,#9,#10);\n"
                 "#12=IFCLOCALPLACEMENT($,#11);\n"
                 "#13=IFCBUILDINGSTOREY('0000000000000000000004',$,'Tilted',$,$,#12,$,$,.ELEMENT.,$);\n"));
    EXPECT_EQ(getLevels(project), (Levels{{L"Upper", 3500}, {L"", 0}, {L"Told", 7000}}));
    EXPECT_EQ(log.errors, std::vector<std::string>{"Import error: Unexpected placement orientation. Object type: "
                                                   "IfcBuildingStorey Object id: 13"});
    EXPECT_THAT(log.lines,
                testing::IsSupersetOf({"Imported ifc objects count: 3", "Skipped due to import errors count: 1",
                                       " Object type: IfcBuildingStorey Object id: 13"}));
}

// Room lists have such storeys.
TEST(Import, SpreadsStoreysOfOnePlacementByTheirElevations)
{
    std::string file = c_proxyOnStorey;
    for (const auto& [id, elevation] : {std::pair("101", "3."), {"102", "-2.5"}, {"103", "0."}})
        file += std::string("#") + id + "=IFCBUILDINGSTOREY('" + id + "',$,'" + id + "',$,$,#6,$,$,.ELEMENT.," +
                elevation + ");\n";
    Project project;
    project.importFromIfc(makeFile(file));
    EXPECT_EQ(getLevels(project), (Levels{{L"Upper", 3000}, {L"101", 6000}, {L"102", 500}, {L"103", 3000}}));
    expectBox(getMeshes(project).at(0).box, {-500, -1000, 300}, {500, 1000, 800}); // on "Upper", as before

    Project wings, copy;
    for (const wchar_t* name : {L"West", L"East"})
        wings.add<CLevel>([&](CLevel& level) {
            level.setName(name);
            level.setElevation(3000);
        });
    importText(copy, exportText(wings));
    EXPECT_EQ(getLevels(copy), getLevels(wings));
}

TEST(Import, GivesAFileWithoutStoreysALevel)
{
    Project project;
    project.importFromIfc(makeFile(""));
    EXPECT_EQ(getLevels(project), (Levels{{L"Level 1", 0}}));
    project.importFromIfc(makeFile(""));
    EXPECT_EQ(getLevels(project), (Levels{{L"Level 1", 0}, {L"Level 2", 0}}));
}

TEST(Import, KeepsWhatStandsOnAStoreyThatItLoses)
{
    std::string tilted = c_proxyOnStorey;
    tilted.replace(tilted.find("#4,$,$"), 6, "#4,#30,#22");
    Project project;
    project.importFromIfc(makeFile(tilted + "#30=IFCDIRECTION((1.,0.,0.));\n"));
    const auto meshes = getMeshes(project);
    ASSERT_EQ(meshes.size(), 1u);
    EXPECT_EQ(meshes[0].level, L"Level 1");
    expectBox(meshes[0].box, {-250, -1000, 0}, {250, 1000, 1000});
}

TEST(Import, BringsWhatItImportedToTheOrigin)
{
    Project one;
    one.importFromIfc(makeFile(c_proxyOnStorey));
    EXPECT_EQ(getLevels(one), (Levels{{L"Upper", 0}}));
    auto meshes = getMeshes(one);
    ASSERT_EQ(meshes.size(), 1u);
    EXPECT_EQ(meshes[0].level, L"Upper");
    EXPECT_NEAR(meshes[0].volume, 1e9, 1);
    expectBox(meshes[0].box, {-500, -1000, 0}, {500, 1000, 500});

    // Several levels keep their heights.
    Project two;
    two.importFromIfc(makeFile(c_proxyOnStorey + "#30=IFCCARTESIANPOINT((0.,0.,6.));\n"
                                                 "#31=IFCAXIS2PLACEMENT3D(#30,$,$);\n"
                                                 "#32=IFCLOCALPLACEMENT($,#31);\n"
                                                 "#33=IFCBUILDINGSTOREY('5',$,'Top',$,$,#32,$,$,.ELEMENT.,$);\n"));
    EXPECT_EQ(getLevels(two), (Levels{{L"Upper", 3000}, {L"Top", 6000}}));
    meshes = getMeshes(two);
    ASSERT_EQ(meshes.size(), 1u);
    expectBox(meshes[0].box, {-500, -1000, 300}, {500, 1000, 800});
}

// The house that wrote a file finds its styles again when it comes back, and whoever gets it twice has them once.
TEST(Import, BringsNoStyleTwice)
{
    const auto getStyles = [](Project& project) {
        std::map<std::string, std::vector<std::wstring>> names;
        const auto add = [&]<class Style>(const char* kind, const Style&) {
            for (const auto& [id, style] : project.styles().getStyles<Style>().getStyles())
                if constexpr (requires { style.name; })
                    names[kind].push_back(style.name);
                else
                    names[kind].push_back(style.getName());
        };
        add("materials", aec::Material());
        add("doors", aec::CDoorStyleDesc());
        add("equipment", aec::CMepEquipment2Style());
        add("air equipment", aec::CAirEquipmentStyle());
        add("plumbing fixtures", aec::CPlumbingFixtureStyle());
        add("systems", aec::CMepSystemStyleDescription());
        const auto known = names;
        add("windows", aec::CWindowStyleDesc());
        add("layers", aec::Sandwich());
        return std::pair(known, names);
    };
    Project house;
    buildSampleHouse(house);
    const auto [own, all] = getStyles(house);
    const std::string text = exportText(house);
    importText(house, text);
    EXPECT_EQ(getStyles(house).first, own);
    EXPECT_EQ(std::ranges::count(getStyles(house).second["layers"], L"Outer wall"), 1);

    Project other;
    for (Project* project : {&house, &other}) {
        importText(*project, text);
        const auto before = getStyles(*project);
        importText(*project, text);
        importText(*project, exportText(*project));
        EXPECT_EQ(getStyles(*project), before);
    }
}

// Buildings stand square to the world and near its origin in examples only.
TEST(Import, BringsATurnedHouseFromNationalCoordinates)
{
    Project house;
    buildSampleHouse(house);
    const std::string text = exportText(house);
    const std::regex placement("=IFCLOCALPLACEMENT\\(\\$,(#[0-9]+)\\);\n"); // of the building
    const std::string turned =
        std::regex_replace(text, placement,
                           "=IFCLOCALPLACEMENT(#9000001,$1);\n#9000001=IFCLOCALPLACEMENT($$,#9000002);\n"
                           "#9000002=IFCAXIS2PLACEMENT3D(#9000003,#9000004,#9000005);\n"
                           "#9000003=IFCCARTESIANPOINT((4468123456.7,5333765432.1,520250.));\n"
                           "#9000004=IFCDIRECTION((0.,0.,1.));\n"
                           "#9000005=IFCDIRECTION((0.838670567945424,0.544639035015027,0.));\n"
                           "#9000006=IFCSITE('0000000000000000000009',$,$,$,$,#9000001,$,$,.ELEMENT.,$,$,$,$,$);\n");

    struct Kind
    {
        int count = 0;
        double volume = 0; // in m3
        std::size_t partners = 0;
        bool operator==(const Kind& other) const
        {
            return count == other.count && partners == other.partners && std::abs(volume - other.volume) < 1e-3;
        }
    };
    const auto getKinds = [](const std::string& file) {
        Project project;
        importText(project, file);
        std::map<std::string, Kind> kinds;
        for (const std::uint32_t id : project.objects().getAllIds()) {
            const aec::IModelObject& object = *project.objects().get(id);
            Kind& kind = kinds[Project::getClassName(object)];
            ++kind.count;
            if (const auto* wall = aec::shapeCast<aec::drawing::CWall>(&object))
                kind.partners += wall->getPointConnections().size();
            const auto* geometry = project.geometry().findShapeGeometry(id);
            if (const SPtr<const MbSolid> body = geometry ? geometry->getPrimarySolid() : nullptr)
                kind.volume += body->GetVolume() / 1e9;
        }
        return kinds;
    };
    const auto expected = getKinds(text), found = getKinds(turned);
    EXPECT_GT(expected.size(), 15u);
    for (const auto& [name, kind] : expected) {
        const Kind other = found.contains(name) ? found.at(name) : Kind();
        EXPECT_TRUE(kind == other) << name << ": " << other.count << " of " << kind.count << ", " << other.volume
                                   << " of " << kind.volume << " m3, " << other.partners << " of " << kind.partners
                                   << " joints";
    }
}

TEST(Import, LeavesTheLevelsOfTheProjectAlone)
{
    const std::string inNoStorey = c_proxyOnStorey.substr(0, c_proxyOnStorey.find("#23="));
    Project project;
    project.add<CLevel>([](CLevel& cellar) { cellar.setElevation(-3000); });
    project.importFromIfc(makeFile(inNoStorey));
    const auto meshes = getMeshes(project);
    ASSERT_EQ(meshes.size(), 1u);
    EXPECT_EQ(meshes[0].level, L"Upper");
    expectBox(meshes[0].box, {-500, -1000, 0}, {500, 1000, 500});
}

TEST(Import, LosesOnlyWhatIsBroken)
{
    Project project;
    const Log log;
    project.importFromIfc(makeFile(c_proxyOnStorey +
                                   "#40=IFCWALL('0000000000000000000006',$,'Broken',$,$,#12,#41,$);\n"
                                   "#41=IFCPRODUCTDEFINITIONSHAPE($,$,(#42));\n"
                                   "#42=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#43));\n"
                                   "#43=IFCMAPPEDITEM(#44,$);\n"
                                   "#44=IFCREPRESENTATIONMAP(#20,#15);\n"
                                   "#60=IFCCARTESIANPOINT((1.E300,0.,0.));\n"
                                   "#61=IFCAXIS2PLACEMENT3D(#60,$,$);\n"
                                   "#62=IFCLOCALPLACEMENT(#6,#61);\n"
                                   "#63=IFCSLAB('0000000000000000000008',$,'Out of this world',$,$,#62,#14,$,$);\n"
                                   "#64=IFCBEAM('0000000000000000000010',$,'Endless',$,$,#12,#65,$);\n"
                                   "#65=IFCPRODUCTDEFINITIONSHAPE($,$,(#66));\n"
                                   "#66=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#67));\n"
                                   "#67=IFCEXTRUDEDAREASOLID(#17,#20,#22,1.E400);\n"
                                   "#70=IFCSITE('0000000000000000000009',$,$,$,$,#71,$,$,.ELEMENT.,$,$,$,$,$);\n"
                                   "#71=IFCLOCALPLACEMENT(#71,#11);\n"));
    const auto meshes = getMeshes(project);
    ASSERT_EQ(meshes.size(), 1u);
    expectBox(meshes[0].box, {-500, -1000, 0}, {500, 1000, 500});
    EXPECT_THAT(log.lines,
                testing::IsSupersetOf({"Imported ifc objects count: 2", "Skipped due to import errors count: 3",
                                       " Object type: IfcWall Object id: 40", " Object type: IfcSlab Object id: 63",
                                       " Object type: IfcBeam Object id: 64"}));
    EXPECT_THAT(log.errors, testing::Contains("Import error: Not supported placement type Object type: "
                                              "IfcLocalPlacement Object id: 71"));
}

TEST(Import, ReadsStreamsThatThrowAtTheirEnd)
{
    const auto file = makeFile(c_proxyOnStorey);
    file->exceptions(std::ios::failbit | std::ios::badbit);
    Project project;
    project.importFromIfc(file);
    EXPECT_EQ(getMeshes(project).size(), 1u);
}

TEST(Import, TellsThatAFileWasCutOff)
{
    std::ostringstream whole;
    whole << makeFile(c_proxyOnStorey)->rdbuf();
    Project project;
    const Log log;
    importText(project, whole.str().substr(0, whole.str().find("#23=")));
    EXPECT_EQ(getMeshes(project).size(), 1u);
    EXPECT_EQ(log.errors,
              std::vector<std::string>{"line 28: the end of the data is missing, the file may have been cut off"});
}

namespace {
// Fails after the first characters, as a network drive may do.
struct FailingBuffer : std::stringbuf
{
    using std::stringbuf::stringbuf;
    int_type underflow() override { throw std::runtime_error("the connection was lost"); }
};
} // namespace

TEST(Import, RefusesOtherFiles)
{
    const auto import = [](const std::shared_ptr<std::istream>& file) {
        Project project;
        std::wstring message;
        try {
            project.importFromIfc(file);
        } catch (const aec::IfcImportException& error) {
            message = aec::messageOf(error);
        }
        EXPECT_TRUE(project.objects().getAllIds().empty());
        EXPECT_TRUE(project.styles().getStyles<aec::Sandwich>().getStyles().empty());
        return message;
    };
    EXPECT_EQ(import(makeFile("", "IFC4")), L"This schema version is not supported. Only IFC 2x3 is supported.");
    EXPECT_EQ(import(makeFile("", "IFC2X2")), L"This schema version is not supported. Only IFC 2x3 is supported.");
    EXPECT_EQ(import(std::make_shared<std::istringstream>("Dear reader,\n")), L"This is not an IFC file");
    EXPECT_EQ(import(std::make_shared<std::istringstream>("")), L"This is not an IFC file");
    FailingBuffer buffer("ISO-10303-21;\nHEADER;\nFILE_SCHEMA(('IFC2X3'));\nENDSEC;\nDATA;\n");
    EXPECT_EQ(import(std::make_shared<std::istream>(&buffer)), L"The file can't be read to its end");
    EXPECT_THROW(Project().importFromIfc("missing.ifc"), aec::InvalidArgException);
    EXPECT_THROW(Project().importFromIfc("."), aec::InvalidArgException);

    const Log log;
    EXPECT_EQ(import(makeFile("#1=IFCSITE('0000000000000000000001',$,$,$,$,$,$,$,$,$,$,$,$,$);\n"
                              "#2=IFCSITE('0000000000000000000002',$,$,$,$,$,$,$,$,$,$,$,$,$);\n"
                              "#3=IFCWALL('0000000000000000000003',$,$,$,$,$,$,$);\n"
                              "#4=IFCMATERIAL('Brick');\n"
                              "#5=IFCRELASSOCIATESMATERIAL('0000000000000000000004',$,$,$,(#3),#4);\n"))
                  .substr(0, 54),
              L"Ifc file should have maximum one instance of IfcSite (");
    EXPECT_THAT(log.lines, testing::Contains("==========IFC IMPORT STARTED=========="));
    EXPECT_THAT(log.lines, testing::Contains("==========IFC IMPORT FINISHED=========="));
}
