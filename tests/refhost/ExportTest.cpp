/*
 * Exports projects and checks the files: their structure, ids and texts, and how they get to the
 * disk. Some tests look at the plain text, others read it back, either as a model through
 * ExportedFile or into a second Project through importText. The tests of file handling write to a
 * folder that the fixture makes for each test and removes afterwards, and they look at the other
 * entries there as well, since an export must leave nothing behind but its target.
 */
#include "base/Exceptions.h"
#include "base/Text.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcProject.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcSIUnit.h"
#include "model/elements/Level.h"
#include "refhost/ExportedFile.h"

#include <gmock/gmock.h>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace fs = boost::filesystem;
using aec::drawing::CLevel;
using refhost::Project;
using namespace refhost::test;

namespace {

// The members are set before the constructor runs, so folder has its random name when the
// directory is made. The destructor also runs after a failed check, so nothing stays in the
// temporary directory.
struct Export : testing::Test
{
    Export() { fs::create_directory(folder); }
    ~Export() override { fs::remove_all(folder); }

    std::uint32_t addLevel(const wchar_t* name, double elevation)
    {
        return project.add<CLevel>([&](CLevel& level) {
            level.setName(name);
            level.setElevation(elevation);
        });
    }

    // Gives an empty text for a file that can't be opened, so a comparison with the expected text
    // fails instead of throwing.
    static std::string read(const fs::path& file)
    {
        std::ostringstream text;
        text << fs::ifstream(file).rdbuf();
        return text.str();
    }

    const fs::path folder = fs::temp_directory_path() / fs::unique_path();
    Project project{L"House"};
};

} // namespace

// The elevation of a level stands twice in the file, as an attribute of the storey and as the Z of
// its placement, and both have to agree.
TEST_F(Export, WritesAStoreyForEachLevel)
{
    addLevel(L"Ground floor", 0);
    addLevel(L"Upper floor", 3000);
    addLevel(L"Attic", 6000);
    const ExportedFile file(project);
    const IfcPPModel& model = file.model;
    EXPECT_EQ(model.getIfcSchemaVersion(), IfcPPSchemaVersion::IFC2X3);
    // The file is in millimetres, and the area unit below has to go with that.
    EXPECT_EQ(model.getUnitConverter().getLengthInMeterFactor(), 0.001);
    EXPECT_THAT(file.text, testing::HasSubstr(".AREAUNIT.,.MILLI.,.SQUARE_METRE."));
    ASSERT_EQ(model.getEntities<IfcProject>().size(), 1u);
    EXPECT_EQ(model.getEntities<IfcProject>()[0]->m_Name, L"House");
    ASSERT_EQ(model.getEntities<IfcBuilding>().size(), 1u);
    const auto building = model.getEntities<IfcBuilding>()[0];

    const std::pair<const wchar_t*, double> expected[] = {
        {L"Ground floor", 0}, {L"Upper floor", 3000}, {L"Attic", 6000}};
    const auto storeys = building->m_IsDecomposedBy.first()->m_RelatedObjects;
    ASSERT_EQ(storeys.size(), 3u);
    for (int i = 0; i < 3; ++i) {
        const auto storey = std::dynamic_pointer_cast<IfcBuildingStorey>(storeys[i]);
        const auto placement = std::dynamic_pointer_cast<IfcLocalPlacement>(storey->m_ObjectPlacement);
        const auto relative = std::dynamic_pointer_cast<IfcAxis2Placement3D>(placement->m_RelativePlacement);
        EXPECT_EQ(storey->m_Name, expected[i].first);
        EXPECT_EQ(storey->m_Elevation->m_value, expected[i].second);
        EXPECT_EQ(relative->m_Location->m_Coordinates[2], expected[i].second);
        // Compares the pointers: the storey has to refer to the very placement of the building,
        // not to an equal one.
        EXPECT_EQ(placement->m_PlacementRelTo, building->m_ObjectPlacement);
    }

    const auto count = std::dynamic_pointer_cast<IfcPropertySingleValue>(
        model.getEntities<IfcPropertySet>().at(0)->m_HasProperties.at(0));
    EXPECT_EQ(count->m_Name, L"NumberOfStoreys");
    // The number of levels that were added above.
    EXPECT_EQ(std::dynamic_pointer_cast<IfcInteger>(count->m_NominalValue)->m_value, 3);
}

TEST_F(Export, LeavesOutWhatHasNoMembers)
{
    const std::string text = exportText(project);
    EXPECT_EQ(text.find("IFCPRESENTATIONLAYERASSIGNMENT"), std::string::npos);
    // An empty list is written as "()", and IFC relations such as IFCRELAGGREGATES need at least
    // one member, so a relation without any has to be left out as a whole.
    EXPECT_EQ(text.find("()"), std::string::npos);
}

TEST_F(Export, RepeatsItselfButForTheTime)
{
    // The header's FILE_NAME and the owner history hold the time.
    const auto exportWithoutTimes = [&](const aec::Guid& guids) {
        // Passing the same guids has to give the same ids, so whatever is left after dropping the
        // two kinds of lines must be equal.
        std::istringstream lines(exportText([&](const fs::path& path) { project.exportToIfc(path, guids); }));
        std::string rest;
        for (std::string line; std::getline(lines, line);)
            if (line.find("FILE_NAME") != 0 && line.find("IFCOWNERHISTORY") == std::string::npos)
                rest += line + "\n";
        return rest;
    };
    addLevel(L"Ground floor", 0);
    const auto seed = aec::guidFromString("0f0adba0-5c06-46c0-9c8a-b9d69ef1251f");
    const std::string first = exportWithoutTimes(seed);
    EXPECT_EQ(exportWithoutTimes(seed), first);
    // Shows that the ids do depend on the argument; without this an export with fixed ids would
    // pass.
    EXPECT_NE(exportWithoutTimes(aec::createGuid()), first);
}

TEST_F(Export, SharesNoGlobalIdsWithOtherProjects)
{
    // Exports anew on each call, so the second comparison below is between two exports of one
    // project, which must differ as well.
    const auto getProjectId = [](const Project& exported) {
        return textOf(ExportedFile(exported).get<IfcProject>().at(0)->m_GlobalId);
    };
    EXPECT_NE(getProjectId(project), getProjectId(Project(L"Neighbour")));
    EXPECT_NE(getProjectId(project), getProjectId(project));
}

TEST_F(Export, NamesTheFileInItsHeader)
{
    std::string longest = ".ifc";
    // Adds two bytes at a time and ends at 254: 125 letters and ".ifc". Linux allows 255 bytes in
    // a name, so a working file can't be named by adding to this one.
    while (longest.size() + 2 < 255)
        longest = "\xD0\xB6" + longest; // a Cyrillic letter
    for (const std::string& name : {std::string("it's \xD0\xB6 \\X.ifc"), std::string("two\nlines\t.ifc"), longest}) {
        project.exportToIfc(folder / name);
        const ExportedFile file(read(folder / name));
        EXPECT_EQ(file.model.getFileName(), common::toWide(name));
        // A line break in the name must be encoded. Written as it is, it would add a seventh line
        // to the header.
        EXPECT_EQ(std::ranges::count(file.model.getFileHeader(), L'\n'), 6);
    }
}

TEST_F(Export, KeepsTextsAsTheyAre)
{
    // Each name would be changed or misread if written plainly: quotes and backslashes, characters
    // beyond 16 bits, line breaks, a text that looks like an encoded letter, one that looks like a
    // comment and an entity, the sign for a missing value, and one of great length.
    const std::vector<std::wstring> names = {L"",
                                             L"O'Brien's \\ \"one\"",
                                             L"\u00C9tage \u0436 \u968E \U0001F3E0",
                                             L"two\nlines\t",
                                             L"\\X2\\0436\\X0\\",
                                             L"/* not a comment */ #1=IFCWALL();",
                                             L"$",
                                             std::wstring(5000, L'\u0436')};
    for (const std::wstring& name : names)
        addLevel(name.c_str(), 0);
    project.settings().organisationName = names[1];
    Project copy;
    importText(copy, exportText(project));
    std::vector<std::wstring> arrived;
    for (const CLevel* level : copy.getAll<CLevel>())
        arrived.push_back(level->getName());
    // Also compares the order, which the elevations can't give, as they are all 0.
    EXPECT_EQ(arrived, names);
}

TEST_F(Export, ReportsWhatItCannotWrite)
{
    // Returns a text in either case, so that an export that wrongly succeeds shows as a
    // difference.
    const auto messageOfExport = [&](const fs::path& target) {
        try {
            project.exportToIfc(target);
        } catch (const aec::IfcExporterException& error) {
            return aec::messageOf(error);
        }
        return std::wstring(L"no exception");
    };
    EXPECT_EQ(messageOfExport(folder / "missing" / "house.ifc"), L"Unknown file error");
    EXPECT_FALSE(fs::exists(folder / "missing"));
    // This Linux device can be opened but refuses what is written, so the failure comes only with
    // the writing.
    EXPECT_EQ(messageOfExport("/dev/full"), L"The file could not be written completely");
    EXPECT_EQ(messageOfExport(folder), L"Unknown file error");

    // Nothing stays beside the files either.
    EXPECT_TRUE(fs::is_empty(folder));
    fs::ofstream(folder / "house.ifc") << "an older file";
    // Other rights than a new file usually gets, so it shows if the export replaces the file
    // without carrying them over.
    fs::permissions(folder / "house.ifc", fs::owner_read | fs::owner_write);
    project.exportToIfc(folder / "house.ifc");
    EXPECT_EQ(fs::status(folder / "house.ifc").permissions(), fs::owner_read | fs::owner_write);
    EXPECT_EQ(read(folder / "house.ifc").substr(0, 13), "ISO-10303-21;");
    EXPECT_EQ(std::distance(fs::directory_iterator(folder), fs::directory_iterator()), 1);
}

// What a program left that was stopped in the middle goes with the next export to the same target.
TEST_F(Export, RemovesWhatAStoppedOneLeft)
{
    // Has the form of a leftover for this target. Only the lock taken below tells that its export
    // still runs.
    const fs::path running = folder / ".house.ifc.4567cdef.unfinished";
    // None of these may go: one is in use, one belongs to another target, and the last two lack a
    // part of the form.
    const std::set<fs::path> others{running, folder / ".other.ifc.0123abcd.unfinished", folder / ".house.ifc.notes",
                                    folder / ".house.ifc.unfinished"};
    for (const fs::path& other : others)
        fs::ofstream(other) << "ISO";
    fs::ofstream(folder / ".house.ifc.0123abcd.unfinished") << "ISO";
    // A lock of flock belongs to the opened file and not to the process, so the export meets it
    // even though it runs in the same process.
    const int lock = ::open(running.c_str(), O_RDONLY);
    ASSERT_EQ(::flock(lock, LOCK_EX), 0);
    project.exportToIfc(folder / "house.ifc");
    ::close(lock);
    std::set<fs::path> found(fs::directory_iterator(folder), fs::directory_iterator{});
    EXPECT_EQ(found.erase(folder / "house.ifc"), 1u);
    EXPECT_EQ(found, others);
}

TEST_F(Export, WritesUserAttributesOfLevels)
{
    using namespace aec;
    const Guid height = guidFromString("00000000-0000-0000-0000-000000000001");
    const Guid use = guidFromString("00000000-0000-0000-0000-000000000002");
    const Guid count = guidFromString("00000000-0000-0000-0000-000000000003");
    const Guid sameName = guidFromString("00000000-0000-0000-0000-000000000004");
    const Guid ratio = guidFromString("00000000-0000-0000-0000-000000000005");
    auto& attributes = project.userAttributes();
    attributes.define(ShapeTypes::Level, use, makeParamDefinition(ParamKind::Text, L"Use"));
    attributes.define(ShapeTypes::Level, sameName, makeParamDefinition(ParamKind::Text, L"Clear height"));
    // Has the same name as the definition before it, but only this one gets a value below, so this
    // is the one to be written.
    attributes.define(ShapeTypes::Level, height, makeParamDefinition(ParamKind::Real, L"Clear height"));
    attributes.define(ShapeTypes::Level, ratio, makeParamDefinition(ParamKind::Real, L"Ratio"));
    attributes.define(ShapeTypes::Level, count, makeParamDefinition(ParamKind::Integer, L"Not for files"));
    project.add<CLevel>([&](CLevel& level) {
        level.setUserAttribute(height, makeUserAttributeValue<ParamKind::Real>(2.5));
        level.setUserAttribute(use, makeUserAttributeValue<ParamKind::Real>(1.)); // no longer fits its definition
        // There is no way to write NaN as a number in the file.
        level.setUserAttribute(ratio, makeUserAttributeValue<ParamKind::Real>(std::nan("")));
    });
    const std::string text = exportText(project);
    // A value that can't be used leaves the attribute in the set with an empty text.
    EXPECT_NE(text.find("IFCPROPERTYSINGLEVALUE('Use',$,IFCIDENTIFIER(''),$)"), std::string::npos);
    EXPECT_NE(text.find("IFCPROPERTYSINGLEVALUE('Ratio',$,IFCIDENTIFIER(''),$)"), std::string::npos);
    EXPECT_NE(text.find("IFCPROPERTYSINGLEVALUE('Clear height',$,IFCREAL(2.5),$)"), std::string::npos);
    EXPECT_EQ(text.find("'Clear height',$,IFCIDENTIFIER"), std::string::npos); // a set has each name once
    EXPECT_EQ(text.find("Not for files"), std::string::npos);
    EXPECT_NE(text.find("'User attributes'"), std::string::npos);
}
