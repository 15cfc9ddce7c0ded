#include "base/Exceptions.h"
#include "model/elements/Level.h"
#include "refhost/IfcText.h"

#include <gmock/gmock.h>

using aec::drawing::CLevel;
using refhost::Project;
using namespace refhost::test;

namespace {

// Names and elevations of the project's levels, in the order of their ids.
std::vector<std::pair<std::wstring, double>> getLevels(const Project& project)
{
    std::vector<std::pair<std::wstring, double>> levels;
    for (const std::uint32_t id : project.objects().getIdsByType(CLevel::c_typeCode)) {
        const auto* level = aec::shapeCast<CLevel>(project.objects().get(id));
        levels.emplace_back(level->getName(), level->getElevation());
    }
    return levels;
}
using Levels = std::vector<std::pair<std::wstring, double>>;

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
                 "#5=IFCAXIS2PLACEMENT3D(#4,$,$);\n"
                 "#6=IFCLOCALPLACEMENT($,#5);\n"
                 "#7=IFCBUILDINGSTOREY('0000000000000000000002',$,'Upper',$,$,#6,$,$,.ELEMENT.,$);\n"
                 "#8=IFCBUILDINGSTOREY('0000000000000000000003',$,$,$,$,$,$,$,.ELEMENT.,$);\n"
                 // Lies on its side
                 "#9=IFCDIRECTION((1.,0.,0.));\n"
                 "#10=IFCDIRECTION((0.,1.,0.));\n"
                 "#11=IFCAXIS2PLACEMENT3D(#4,#9,#10);\n"
                 "#12=IFCLOCALPLACEMENT($,#11);\n"
                 "#13=IFCBUILDINGSTOREY('0000000000000000000004',$,'Tilted',$,$,#12,$,$,.ELEMENT.,$);\n"));
    EXPECT_EQ(getLevels(project), (Levels{{L"Upper", 3500}, {L"", 0}}));
    EXPECT_EQ(log.errors, std::vector<std::string>{"Import error: Unexpected placement orientation. Object type: "
                                                   "IfcBuildingStorey Object id: 13"});
    EXPECT_THAT(log.lines,
                testing::IsSupersetOf({"Imported ifc objects count: 2", "Skipped due to import errors count: 1",
                                       " Object type: IfcBuildingStorey Object id: 13"}));
}

TEST(Import, GivesAFileWithoutStoreysALevel)
{
    Project project;
    project.importFromIfc(makeFile(""));
    EXPECT_EQ(getLevels(project), (Levels{{L"Level 1", 0}}));
    project.importFromIfc(makeFile(""));
    EXPECT_EQ(getLevels(project), (Levels{{L"Level 1", 0}, {L"Level 2", 0}}));
}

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
        return message;
    };
    EXPECT_EQ(import(makeFile("", "IFC4")), L"This schema version is not supported. Only IFC 2x3 is supported.");
    EXPECT_EQ(import(makeFile("", "IFC2X2")), L"This schema version is not supported. Only IFC 2x3 is supported.");
    EXPECT_EQ(import(std::make_shared<std::istringstream>("Dear reader,\n")), L"This is not an IFC file");
    EXPECT_EQ(import(std::make_shared<std::istringstream>("")), L"This is not an IFC file");

    const Log log;
    EXPECT_EQ(import(makeFile("#1=IFCSITE('0000000000000000000001',$,$,$,$,$,$,$,$,$,$,$,$,$);\n"
                              "#2=IFCSITE('0000000000000000000002',$,$,$,$,$,$,$,$,$,$,$,$,$);\n"))
                  .substr(0, 54),
              L"Ifc file should have maximum one instance of IfcSite (");
    EXPECT_THAT(log.lines, testing::Contains("==========IFC IMPORT STARTED=========="));
    EXPECT_THAT(log.lines, testing::Contains("==========IFC IMPORT FINISHED=========="));
}
