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
#include "model/mep/ElectricalObjects.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "refhost/ExportedFile.h"
#include "refhost/SampleHouse.h"

#include <gmock/gmock.h>

namespace {

using Element = std::shared_ptr<IfcElement>;

// All elements to which water, air or current gets from one, through ports that are joined.
std::set<Element> findReached(const refhost::test::ExportedFile& file, const Element& source)
{
    std::map<std::shared_ptr<IfcPort>, Element> owners;
    for (const auto& relation : file.get<IfcRelConnectsPortToElement>())
        owners[relation->m_RelatingPort] = relation->m_RelatedElement;
    std::multimap<Element, Element> joints;
    for (const auto& relation : file.get<IfcRelConnectsPorts>()) {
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

// The occurrences of a type, by its name.
std::vector<Element> getOccurrences(const refhost::test::ExportedFile& file, const std::wstring& typeName)
{
    std::vector<Element> elements;
    for (const auto& relation : file.get<IfcRelDefinesByType>())
        if (textOf(relation->m_RelatingType->m_Name) == typeName)
            for (const auto& object : relation->m_RelatedObjects)
                elements.push_back(std::dynamic_pointer_cast<IfcElement>(object));
    return elements;
}

// Each fixture and each radiator has what it needs.
void expectSupplied(const refhost::test::ExportedFile& file)
{
    const struct
    {
        const wchar_t* from;
        const wchar_t* to;
        std::size_t count;
    } ways[] = {
        {L"Combi boiler", L"Radiator 800", 6}, {L"Combi boiler", L"Tap", 2},    {L"Water meter", L"Combi boiler", 1},
        {L"Water meter", L"Toilet", 1},        {L"Toilet", L"Kitchen sink", 1}, {L"Toilet", L"Wash basin", 1},
        {L"Cowl", L"Exhaust valve", 2},        {L"Cowl", L"Fan 100", 1},
    };
    for (const auto& way : ways) {
        const std::vector<Element> sources = getOccurrences(file, way.from), ends = getOccurrences(file, way.to);
        ASSERT_EQ(sources.size(), 1u);
        EXPECT_EQ(ends.size(), way.count);
        const std::set<Element> reached = findReached(file, sources[0]);
        for (const Element& end : ends)
            EXPECT_TRUE(reached.contains(end)) << common::toUtf8(way.from) << " to " << common::toUtf8(way.to);
    }
}

} // namespace

TEST(SampleHouse, LeadsWaterAndAirToWhereTheyAreUsed)
{
    refhost::Project house(L"House");
    refhost::buildSampleHouse(house);
    const refhost::test::ExportedFile file(house);

    std::set<std::wstring> systems;
    for (const auto& group : file.get<IfcRelAssignsToGroup>())
        systems.insert(textOf(group->m_RelatingGroup->m_Name));
    EXPECT_EQ(systems.size(), 6u);
    expectSupplied(file);
}

TEST(SampleHouse, HoldsTogetherWhenItsPartsAreMoved)
{
    refhost::Project house(L"House");
    refhost::buildSampleHouse(house);
    const aec::IObjectProvider& objects = house.objects();
    const std::size_t joints = refhost::test::ExportedFile(house).get<IfcRelConnectsPorts>().size();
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

    const refhost::test::ExportedFile file(house);
    EXPECT_EQ(file.get<IfcRelConnectsPorts>().size(), joints);
    expectSupplied(file);
}

TEST(SampleHouse, KeepsThePortsOfEachSystem)
{
    refhost::Project house(L"House"), copy;
    refhost::buildSampleHouse(house);
    const auto countPorts = [](const refhost::test::ExportedFile& file) {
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
    const refhost::test::ExportedFile file(house);
    copy.importFromIfc(std::make_shared<std::istringstream>(file.text));
    const auto before = countPorts(file);
    EXPECT_GT(before.size(), 30u);
    EXPECT_EQ(countPorts(refhost::test::ExportedFile(copy)), before);
}
