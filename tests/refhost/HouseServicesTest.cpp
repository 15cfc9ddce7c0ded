#include "base/Text.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcPort.h"
#include "ifc2x3/IfcRelAssignsToGroup.h"
#include "ifc2x3/IfcRelConnectsPortToElement.h"
#include "ifc2x3/IfcRelConnectsPorts.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcSystem.h"
#include "ifc2x3/IfcTypeObject.h"
#include "model/core/PlacementBasedShape.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Level.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "refhost/ExportedFile.h"
#include "refhost/SampleHouse.h"
#include "refhost/house/Lines.h"

#include <gmock/gmock.h>

using namespace refhost::test;

namespace {

using Element = std::shared_ptr<IfcElement>;

std::wstring getSystem(const IfcPort& port)
{
    std::wstring names;
    for (const auto& assignment : port.m_HasAssignments)
        if (const auto toGroup = std::dynamic_pointer_cast<IfcRelAssignsToGroup>(assignment))
            names += textOf(toGroup->m_RelatingGroup->m_Name);
    return names;
}

// All elements to which water, air or current gets from one, through joined ports of a system.
std::set<Element> findReached(const ExportedFile& file, const Element& source, const std::wstring& system)
{
    std::map<std::shared_ptr<IfcPort>, Element> owners;
    for (const auto& relation : file.get<IfcRelConnectsPortToElement>())
        owners[relation->m_RelatingPort] = relation->m_RelatedElement;
    std::multimap<Element, Element> joints;
    for (const auto& relation : file.get<IfcRelConnectsPorts>())
        if (getSystem(*relation->m_RelatingPort) == system) {
            const Element &a = owners.at(relation->m_RelatingPort), &b = owners.at(relation->m_RelatedPort);
            joints.emplace(a, b);
            joints.emplace(b, a);
        }
    std::set<Element> reached{source};
    for (std::vector<Element> open{source}; !open.empty();) {
        const auto [first, last] = joints.equal_range(open.back());
        open.pop_back();
        for (auto joint = first; joint != last; ++joint)
            if (reached.insert(joint->second).second)
                open.push_back(joint->second);
    }
    return reached;
}

// The occurrences of a type, by its name, behind which imports put a number for each other body.
std::vector<Element> getOccurrences(const ExportedFile& file, const std::wstring& typeName)
{
    std::vector<Element> elements;
    for (const auto& relation : file.get<IfcRelDefinesByType>())
        if (textOf(relation->m_RelatingType->m_Name).starts_with(typeName))
            for (const auto& object : relation->m_RelatedObjects)
                elements.push_back(std::dynamic_pointer_cast<IfcElement>(object));
    return elements;
}

struct Way
{
    const wchar_t* system;
    const wchar_t* from;
    const wchar_t* to;
    std::size_t count;
};

// All joints lie within one system, and lead from the one element to all of the others.
void expectWays(const ExportedFile& file, std::initializer_list<Way> ways)
{
    for (const auto& joint : file.get<IfcRelConnectsPorts>())
        EXPECT_EQ(getSystem(*joint->m_RelatingPort), getSystem(*joint->m_RelatedPort));
    for (const Way& way : ways) {
        SCOPED_TRACE(common::toUtf8(way.system) + " from " + common::toUtf8(way.from) + " to " +
                     common::toUtf8(way.to));
        const std::vector<Element> sources = getOccurrences(file, way.from), ends = getOccurrences(file, way.to);
        ASSERT_EQ(sources.size(), 1u);
        EXPECT_EQ(ends.size(), way.count);
        const std::set<Element> reached = findReached(file, sources[0], way.system);
        for (const Element& end : ends)
            EXPECT_TRUE(reached.contains(end));
    }
}

// Each fixture, radiator and fan of the house has what it needs.
void expectSupplied(const ExportedFile& file)
{
    expectWays(file, {
                         {L"Heating", L"Combi boiler", L"Radiator 800", 6},
                         {L"Heating", L"Combi boiler", L"Expansion vessel", 1},
                         {L"Hot water", L"Combi boiler", L"Tap", 2},
                         {L"Cold water", L"Water meter", L"Combi boiler", 1},
                         {L"Cold water", L"Water meter", L"Toilet", 1},
                         {L"Cold water", L"Water meter", L"Tap", 2},
                         {L"Sewage", L"Toilet", L"Kitchen sink", 1},
                         {L"Sewage", L"Toilet", L"Wash basin", 1},
                         {L"Exhaust air", L"Cowl", L"Exhaust valve", 2},
                         {L"Exhaust air", L"Cowl", L"Fan 100", 1},
                     });
}

} // namespace

TEST(SampleHouse, LeadsWaterAndAirToWhereTheyAreUsed)
{
    refhost::Project house(L"House"), copy;
    refhost::buildSampleHouse(house);
    const ExportedFile file(house);
    importText(copy, file.text);
    const ExportedFile again(copy);
    for (const ExportedFile* each : {&file, &again}) {
        SCOPED_TRACE(each == &file ? "drawn" : "brought back");
        std::set<std::wstring> systems;
        for (const auto& group : each->get<IfcRelAssignsToGroup>())
            systems.insert(textOf(group->m_RelatingGroup->m_Name));
        EXPECT_EQ(systems.size(), 6u);
        expectSupplied(*each);
    }
}

TEST(SampleHouse, HoldsTogetherWhenItsPartsAreMoved)
{
    refhost::Project house(L"House");
    refhost::buildSampleHouse(house);
    const aec::IObjectProvider& objects = house.objects();
    const std::size_t joints = ExportedFile(house).get<IfcRelConnectsPorts>().size();
    const auto getPlace = [&](std::uint32_t id) {
        return aec::shapeCast<aec::CPlacementBasedShape>(objects.get(id))->getPlacement().GetOrigin();
    };

    int moved = 0;
    for (const std::uint32_t id : aec::filterRouteTerminals(objects.getAllIds(), objects)) {
        const MbCartPoint3D before = getPlace(id);
        moved += house.move({id}, {20, 10, 15}) && !getPlace(id).IsSame(before);
    }
    EXPECT_GE(moved, 15);

    const std::uint32_t toggle = *objects.getIdsByType(aec::CWiringAccessory::c_typeCode).begin();
    const MbCartPoint3D before = getPlace(toggle);
    EXPECT_TRUE(house.move(objects.get(toggle)->getOwnedIds(), {0, 0, 30}));
    EXPECT_TRUE(getPlace(toggle).IsSame(before + MbVector3D(0, 0, 30)));

    for (const std::uint32_t level : objects.getIdsByType(aec::drawing::CLevel::c_typeCode))
        house.change<aec::drawing::CLevel>(level,
                                           [](auto& raised) { raised.setElevation(1.05 * raised.getElevation()); });

    const ExportedFile file(house);
    EXPECT_EQ(file.get<IfcRelConnectsPorts>().size(), joints);
    expectSupplied(file);
}

TEST(SampleHouse, KeepsThePortsOfEachSystem)
{
    refhost::Project house(L"House"), copy;
    refhost::buildSampleHouse(house);
    const auto countPorts = [](const ExportedFile& file) {
        std::map<std::tuple<std::wstring, std::wstring, std::wstring>, int> counts; // by system, type and port
        for (const auto& relation : file.get<IfcRelConnectsPortToElement>())
            for (const auto& assignment : relation->m_RelatingPort->m_HasAssignments)
                for (const auto& definition : relation->m_RelatedElement->m_IsDefinedBy)
                    if (const auto byType = std::dynamic_pointer_cast<IfcRelDefinesByType>(definition))
                        ++counts[{textOf(std::dynamic_pointer_cast<IfcRelAssignsToGroup>(assignment)
                                             ->m_RelatingGroup->m_Name),
                                  textOf(byType->m_RelatingType->m_Name), textOf(relation->m_RelatingPort->m_Name)}];
        return counts;
    };
    const ExportedFile file(house);
    importText(copy, file.text);
    auto expected = countPorts(file);
    EXPECT_GT(expected.size(), 30u);
    EXPECT_EQ(countPorts(ExportedFile(copy)), expected);

    // A new pipe changes nothing but the port to which it is laid.
    constexpr std::uint64_t port = 4;
    const CItemIdSet equipment = copy.objects().getIdsByType(aec::CMepEquipment2::c_typeCode);
    const std::uint32_t boiler = *std::ranges::find_if(equipment, [&](std::uint32_t id) {
        return copy.getServices().connectorsProvider->getConnectors(*copy.objects().get(id)).size() == port + 1;
    });
    refhost::Lines<aec::CMepPipe, aec::CPipeComponent> heating(copy, aec::eSystemType::Heating);
    heating.add({}, {heating.getPoint({boiler, port}) + MbVector3D(0, 0, 500)}, {boiler, port}, 1);
    heating.finish();
    std::erase_if(expected, [&](const auto& row) {
        return std::get<1>(row.first) == L"Combi boiler" && std::get<2>(row.first) == std::to_wstring(port);
    });
    expected[{L"Heating", L"Combi boiler", std::to_wstring(port)}] = 1;
    auto found = countPorts(ExportedFile(copy));
    const std::wstring pipe = copy.styles().getMepPipeStyle(1).getName();
    for (const wchar_t* end : {L"0", L"1"})
        EXPECT_EQ(found.extract({L"Heating", pipe, end}).mapped(), 1);
    EXPECT_EQ(found, expected);
}

// The same toilet on three storeys, the last time mirrored, with a riser and a stack that pass outside.
TEST(Bathrooms, MeetTheRisersOfTheHouse)
{
    using namespace aec;
    refhost::Project house(L"House"), copy;
    const auto addLevel = [&](double elevation) {
        return house.add<drawing::CLevel>([&](drawing::CLevel& level) { level.setElevation(elevation); });
    };
    const std::uint32_t levels[] = {addLevel(0), addLevel(3000), addLevel(6000)};
    const std::uint32_t tee = refhost::addStyle(house, L"Tee", CPipeComponentStyle(ePipeComponentCategory::Tee)),
                        meter =
                            refhost::addStyle(house, L"Meter", CPipeAccessoryStyle(ePipeAccessoryCategory::WaterMeter)),
                        valve = refhost::addStyle(house, L"Backflow valve",
                                                  CPipeAccessoryStyle(ePipeAccessoryCategory::CheckValve));
    const std::uint32_t toilet = refhost::addTerminal<CPlumbingFixture>(
        house, levels[0], {2000, 0, 0},
        refhost::addStyle(house, L"Toilet", CPlumbingFixtureStyle(ePlumbingFixtureCategory::ToiletPan)),
        eSystemType::ColdWater);

    using Pipes = refhost::Lines<CMepPipe, CPipeComponent>;
    const struct
    {
        eSystemType system;
        double y, height;
        std::uint64_t port; // of the toilet
        std::uint32_t start;
    } services[] = {{eSystemType::ColdWater, 0, 900, 1, meter}, {eSystemType::Sewage, 200, 100, 0, valve}};
    for (const auto& [system, y, height, port, start] : services) {
        Pipes pipes(house, system);
        const std::uint32_t riser = pipes.add({}, {{0, y, -1000}, {0, y, 8000}}, {}, 1);
        pipes.addAccessory<CPipeAccessory>(riser, {0, y, -500}, start);
        for (const double elevation : {0., 3000., 6000.}) {
            const MbCartPoint3D point(0, y, elevation + height), end(elevation == 6000 ? -500 : 500, y, point.z);
            pipes.addTee(riser, pipes.add({}, {point, end}, {}, 1), point, tee);
        }
        pipes.finish();
    }
    const CItemIdSet outside = house.objects().getAllIds() - CItemIdSet{toilet};
    for (const auto& [system, y, height, port, start] : services) {
        Pipes pipes(house, system);
        pipes.add({}, {{500, y, height}}, {toilet, port}, 1);
        pipes.finish();
    }
    const Guid bathroom = house.makeAssembly(L"Bathroom", house.objects().getAllIds() - outside);
    for (const std::uint32_t level : levels)
        house.add<drawing::CAssemblyShape>([&](drawing::CAssemblyShape& instance) {
            instance.setAssemblyId(bathroom);
            instance.setLevelId(level);
            if (level == levels[2])
                instance.setPlacement(MbPlacement3D({}, MbVector3D::zAxis, -MbVector3D::xAxis, true));
        });
    const ExportedFile file(house);
    importText(copy, file.text);
    const ExportedFile again(copy);
    for (const ExportedFile* each : {&file, &again})
        expectWays(*each, {{L"Cold water", L"Meter", L"Toilet", 3}, {L"Sewage", L"Backflow valve", L"Toilet", 3}});
}

// A file that has lost its unit holds bodies of kilometres or of micrometres.
TEST(SampleHouse, GoesInAndOutInAnyUnit)
{
    refhost::Project house;
    refhost::buildSampleHouse(house);
    const std::string text = exportText(house), unit = ".LENGTHUNIT.,.MILLI.";
    for (const char* other : {".LENGTHUNIT.,$", ".LENGTHUNIT.,.MICRO.", ".LENGTHUNIT.,.KILO."}) {
        SCOPED_TRACE(other);
        refhost::Project copy;
        importText(copy, std::string(text).replace(text.find(unit), unit.size(), other));
        const std::string again = exportText(copy);
        EXPECT_GT(again.size(), text.size() / 4);
        EXPECT_LT(again.size(), text.size() * 4);
    }
}
