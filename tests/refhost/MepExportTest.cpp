/*
 * Exports small networks of pipes, ducts and circuits and checks the entities in the IFC 2x3 file.
 * The fixture gives a project with a ground level at 0 and a network for cold water. A test adds
 * its objects and then makes an ExportedFile, which shows the project as it was at that moment, so
 * objects added later need a new one. Whether things are joined is mostly told by the number of
 * IfcRelConnectsPorts, one for two ports that meet. The free functions before the tests pick
 * elements, bodies, systems and properties out of the file.
 */
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcCableSegmentType.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcFlowController.h"
#include "ifc2x3/IfcFlowFitting.h"
#include "ifc2x3/IfcFlowSegment.h"
#include "ifc2x3/IfcFlowTerminal.h"
#include "ifc2x3/IfcPipeSegmentType.h"
#include "ifc2x3/IfcPropertyEnumeratedValue.h"
#include "ifc2x3/IfcRelAggregates.h"
#include "ifc2x3/IfcRelAssignsToGroup.h"
#include "ifc2x3/IfcRelConnectsPortToElement.h"
#include "ifc2x3/IfcRelConnectsPorts.h"
#include "ifc2x3/IfcRelContainedInSpatialStructure.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRelReferencedInSpatialStructure.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "ifc2x3/IfcSystem.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Level.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/mepstyles/StyleTemplate.h"
#include "model/mepstyles/TemplatedStyle.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/IfcText.h"
#include "refhost/Network.h"
#include "refhost/house/Lines.h"

#include <gmock/gmock.h>

using namespace aec;
using refhost::Network;
using refhost::test::ExportedFile;
using refhost::test::getLocation;
using refhost::test::getNumbers;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

struct MepElements : testing::Test
{
    std::uint32_t addLevel(double elevation)
    {
        return project.add<drawing::CLevel>([&](drawing::CLevel& level) { level.setElevation(elevation); });
    }
    template <class Shape>
    std::uint32_t addOn(std::uint32_t levelId, std::uint32_t styleId, eSystemType type = eSystemType::Heating)
    {
        return project.add<Shape>([&](Shape& shape) {
            shape.setStyleId(styleId);
            shape.setLevelId(levelId);
            shape.setSystemType(type);
        });
    }

    // Declared before ground and water, which are both made from it. The ground level is added
    // before a test begins, and the test of the risers counts on it being the first storey in the
    // file.
    refhost::Project project;
    std::uint32_t ground = addLevel(0);
    Network water{project, eSystemType::ColdWater};
};

// Of all classes, in the order of the file.
std::vector<std::shared_ptr<IfcDistributionElement>> getElements(const ExportedFile& file)
{
    std::vector<std::shared_ptr<IfcDistributionElement>> elements;
    // The cast to the common base takes in segments, fittings, terminals and the rest alike. A
    // test that compares by index counts on this order being the one in which the objects were
    // added.
    for (const auto& [id, entity] : file.model.getMapIfcEntities())
        if (auto element = std::dynamic_pointer_cast<IfcDistributionElement>(entity))
            elements.push_back(std::move(element));
    return elements;
}

// The items of a product's body.
template <class Item>
std::shared_ptr<Item> getItem(const IfcProduct& product)
{
    // The first item of the first representation: at throws when there is none, and the cast gives
    // null when the item is of another class.
    return std::dynamic_pointer_cast<Item>(product.m_Representation->m_Representations.at(0)->m_Items.at(0));
}

// The elements that each system has, and how many ports.
std::map<std::wstring, std::pair<std::vector<std::string>, std::size_t>> getSystems(const ExportedFile& file)
{
    std::map<std::wstring, std::pair<std::vector<std::string>, std::size_t>> systems;
    for (const auto& group : file.get<IfcRelAssignsToGroup>()) {
        auto& [elements, portCount] = systems[textOf(group->m_RelatingGroup->m_Name)];
        // A set drops repeated members, so equal sizes mean that nothing is in the group twice.
        const std::set members(group->m_RelatedObjects.begin(), group->m_RelatedObjects.end());
        EXPECT_EQ(members.size(), group->m_RelatedObjects.size());
        for (const auto& member : group->m_RelatedObjects)
            if (member->m_entity_enum == IFCDISTRIBUTIONPORT)
                ++portCount;
            else
                elements.push_back(member->className());
    }
    return systems;
}

// The enumerated properties of an object by their names, from the property sets attached to the
// object itself and not to its type. Other kinds of property are passed over. Of the values the
// first is taken, and it has to be a label; when two sets have a property of the same name, the
// later one stays.
std::map<std::wstring, std::wstring> getChoices(const IfcObject& object)
{
    std::map<std::wstring, std::wstring> choices;
    for (const auto& relation : object.m_IsDefinedBy)
        if (const auto byProperties = std::dynamic_pointer_cast<IfcRelDefinesByProperties>(relation))
            if (const auto set = std::dynamic_pointer_cast<IfcPropertySet>(byProperties->m_RelatingPropertyDefinition))
                for (const auto& property : set->m_HasProperties)
                    if (const auto choice = std::dynamic_pointer_cast<IfcPropertyEnumeratedValue>(property))
                        choices[textOf(property->m_Name)] =
                            std::dynamic_pointer_cast<IfcLabel>(choice->m_EnumerationValues.at(0))->m_value;
    return choices;
}

} // namespace

TEST_F(MepElements, PipesAreTubesFromTheirStart)
{
    // The pipe lies at the height of this level, so it belongs to that storey and its place in the
    // file is 3000 - 3000 = 0 high.
    addLevel(3000);
    PipeParameters sizes;
    sizes.outerDiameter = 32;
    sizes.innerDiameter = 26;
    const std::uint32_t style = project.styles().add(CMepPipeStyleDescription(0, L"PEX 32", sizes));
    // c_end in place of a fitting lets the pipe go to the end of its route.
    water.addSegment<CMepPipe>(water.addRoute({{1000, 2000, 3000}, {4000, 2000, 3000}}), Network::c_end, Network::c_end,
                               style);
    const ExportedFile file(project);
    const auto pipe = file.get<IfcFlowSegment>().at(0);
    EXPECT_THAT(getLocation(*pipe), ElementsAre(1000, 2000, 0));
    const auto body = getItem<IfcSweptDiskSolid>(*pipe);
    EXPECT_EQ(body->m_Radius->m_value, 16);
    EXPECT_EQ(body->m_InnerRadius->m_value, 13);
    EXPECT_EQ(getNumbers(*pipe).at(L"NominalLength"), 3000);
    EXPECT_EQ(pipe->m_ObjectType, pipe->m_Name);

    // A hole as wide as the pipe would leave no wall, so the file gets a full disk with no inner
    // radius. The pipe is the second in a new export, hence at(1).
    sizes.innerDiameter = sizes.outerDiameter; // as careless styles have it
    water.addSegment<CMepPipe>(water.addRoute({{0, 0, 0}, {4000, 0, 0}}), Network::c_end, Network::c_end,
                               project.styles().add(CMepPipeStyleDescription(0, L"Full", sizes)));
    EXPECT_FALSE(getItem<IfcSweptDiskSolid>(*ExportedFile(project).get<IfcFlowSegment>().at(1))->m_InnerRadius);
}

TEST_F(MepElements, ValvesAndTeesJoinTheirPipes)
{
    const auto& styles = project.styles();
    const auto route = water.addRoute({{0, 0, 0}, {3000, 0, 0}});
    const auto valve =
        water.add<CPipeAccessory>(route, {1500, 0, 0}, styles.add(CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)));
    water.addSegment<CMepPipe>(route, Network::c_end, valve);
    water.addSegment<CMepPipe>(route, valve, Network::c_end);
    const auto branch = water.addRoute({{2500, 0, 0}, {2500, 1000, 0}});
    water.add<CPipeComponent>({route, branch}, {2500, 0, 0},
                              styles.add(CPipeComponentStyle(ePipeComponentCategory::Tee)));

    const ExportedFile file(project);
    // Fittings lie along their length, accessories across it.
    const auto valveSizes = getNumbers(*file.get<IfcFlowController>().at(0)),
               teeSizes = getNumbers(*file.get<IfcFlowFitting>().at(0));
    EXPECT_NEAR(valveSizes.at(L"NominalWidth"), 60, 1e-6);
    EXPECT_NEAR(teeSizes.at(L"NominalLength"), 60, 1e-6);

    // Both are at the valve. The second pipe goes from the valve to 3000 and so past the tee at
    // 2500, where no pipe ends, and the branch has no pipe at all.
    EXPECT_EQ(file.get<IfcRelConnectsPorts>().size(), 2u);
    const auto systems = getSystems(file);
    ASSERT_EQ(systems.size(), 1u);
    EXPECT_THAT(systems.begin()->second.first,
                UnorderedElementsAre("IfcFlowFitting", "IfcFlowController", "IfcFlowSegment", "IfcFlowSegment"));
    // Two ports of the valve, two for each of the two pipes and three of the tee: 9, in the one
    // system.
    EXPECT_EQ(systems.begin()->second.second, 2 + 4 + 3u);
}

// Drains fall, and hosts round where things stand.
TEST_F(MepElements, FittingsJoinPipesThatLieALittleAskew)
{
    const auto tee = project.styles().add(CPipeComponentStyle(ePipeComponentCategory::Tee)),
               valve = project.styles().add(CPipeAccessoryStyle(ePipeAccessoryCategory::BallValve));
    const struct
    {
        // The fall is how far the drain drops for each unit of length, 180 over 9000 at 0.02; the
        // rounding is how far to the side of the pipes the fittings stand.
        double fall, rounding;
    } cases[] = {{0, 0}, {0.01, 0}, {0.02, 0}, {0, 0.01}, {0.02, 0.01}};
    // Counts over all cases, as they stay in the one project and each export holds the earlier
    // ones too. It also sets y for the next drain, 0, 8000, 16000 and so on, which keeps the cases
    // apart.
    std::size_t joints = 0;
    for (const auto& [fall, rounding] : cases) {
        refhost::Lines<CMepPipe, CPipeComponent> sewage(project, eSystemType::Sewage);
        const auto at = [&](double x) { return MbCartPoint3D(x, double(joints) * 1000, -fall * x); };
        const auto drain = sewage.add({}, {at(0), at(9000)}, {}, 1);
        const MbVector3D aside(0, rounding, 0);
        // One branch comes from above and one from the side, both 500 long, and they end on the
        // axis of the drain. It is the tee that the rounding moves aside, not the pipes.
        for (const auto& [place, from] : {std::pair(at(3000), MbVector3D::zAxis), {at(5000), MbVector3D::yAxis}})
            sewage.addTee(drain, sewage.add({}, {place + from * 500, place}, {}, 1), place + aside, tee);
        sewage.addAccessory<CPipeAccessory>(drain, at(7000) + aside, valve);
        sewage.finish();
        // Three for each tee and two for the valve: 8 more with each case, 40 after the fifth.
        joints += 3 + 3 + 2;
        EXPECT_EQ(ExportedFile(project).get<IfcRelConnectsPorts>().size(), joints) << fall << ' ' << rounding;
    }
}

// However they are turned, and when they come back from a file.
TEST_F(MepElements, CouplingsWithoutLengthJoinTheirPipes)
{
    CPipeComponentStyle style(ePipeComponentCategory::Coupling);
    std::vector<Connector> ports = style.getConnectors();
    // Both ports are now at the middle of the coupling, so their place can't tell them apart and
    // it takes their directions.
    for (Connector& port : ports)
        port.placement.SetOrigin({});
    style.setConnectors(ports);
    const std::uint32_t styleId = project.styles().add(style);
    for (int i = 0; i < 20; ++i) {
        // The number serves as an angle in radians, so this has length 1 and points another way
        // each time. The middles are 5000 apart and the routes reach 1000 to both sides, so no
        // coupling comes near the next.
        const MbVector3D along(std::cos(i), std::sin(i), 0);
        const MbCartPoint3D middle(5000. * i, 0, 0);
        const auto route = water.addRoute({middle - along * 1000, middle + along * 1000});
        const auto coupling = water.add<CPipeComponent>(route, middle, styleId, along);
        water.addSegment<CMepPipe>(route, Network::c_end, coupling);
        water.addSegment<CMepPipe>(route, coupling, Network::c_end);
    }
    refhost::Project copy;
    refhost::test::importText(copy, refhost::test::exportText(project));
    for (const refhost::Project* exported : {&project, &copy}) {
        const ExportedFile file(*exported);
        // Two joints for each of the 20 couplings. The count alone could also come out with one
        // port taken twice and another left free, so the ports are looked at as well.
        EXPECT_EQ(file.get<IfcRelConnectsPorts>().size(), 40u);
        for (const auto& port : file.get<IfcDistributionPort>())
            EXPECT_LE(port->m_ConnectedTo.size() + port->m_ConnectedFrom.size(), 1u);
    }
}

// On no wall and no route, and in an assembly.
TEST_F(MepElements, WhatHangsFreeKeepsItsTurn)
{
    // The cosine and sine of 30 degrees, so its length is 1. The cross product of the z axis with
    // it gives a second axis that is level and at a right angle to it.
    const MbVector3D along(std::sqrt(0.75), 0.5, 0); // by 30 degrees
    const MbPlacement3D place(along, MbVector3D::zAxis | along, {1000, 2000, 2500});
    const auto lamp = project.add<CLightFixture>([&](CLightFixture& object) { object.setPlacement(place); });
    const auto valve = project.add<CPipeAccessory>([&](CPipeAccessory& object) {
        object.setStyleId(project.styles().add(CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)));
        object.setPlacement(place);
    });
    const Guid assembly = project.makeAssembly(L"Free", {lamp, valve});
    project.add<drawing::CAssemblyShape>([&](drawing::CAssemblyShape& instance) {
        instance.setAssemblyId(assembly);
        instance.setLevelId(ground);
    });
    const ExportedFile file(project);
    const auto elements = getElements(file);
    ASSERT_EQ(elements.size(), 2u);
    for (const auto& element : elements) {
        const auto local = std::dynamic_pointer_cast<IfcLocalPlacement>(element->m_ObjectPlacement);
        const auto axes = std::dynamic_pointer_cast<IfcAxis2Placement3D>(local->m_RelativePlacement);
        // The reference direction is the x axis of a placement in IFC. It would be (1, 0, 0) if
        // the turn were lost, where 0.866 and 0.5 are wanted.
        EXPECT_NEAR(axes->m_RefDirection->m_DirectionRatios[0], along.x, 1e-9) << element->className();
        EXPECT_NEAR(axes->m_RefDirection->m_DirectionRatios[1], along.y, 1e-9) << element->className();
    }
}

// A placement in a file can't mirror, so the body and the ports do.
TEST_F(MepElements, MirroredFittingsStillMeetTheirPipes)
{
    const std::uint32_t style = project.styles().add(CPipeComponentStyle(ePipeComponentCategory::Bend));
    for (const bool isMirrored : {false, true}) {
        // The routes mirror each other: the first comes from y = -1000, the second from 1000, and
        // both turn towards plus x at their corner. One style serves both, so the second bend fits
        // only when mirrored.
        const double x = isMirrored ? 5000 : 0, y = isMirrored ? 1000 : -1000;
        const auto route = water.addRoute({{x, y, 0}, {x, 0, 0}, {x + 1000, 0, 0}});
        const auto bend = project.add<CPipeComponent>([&](CPipeComponent& shape) {
            shape.setStyleId(style);
            shape.setRoutes({route}, eRoutePlacement::Attached);
            shape.setPlacement(MbPlacement3D({x, 0, 0}, MbVector3D::zAxis, MbVector3D::xAxis, isMirrored));
        });
        water.addSegment<CMepPipe>(route, Network::c_end, bend);
        water.addSegment<CMepPipe>(route, bend, Network::c_end);
    }
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcFlowFitting>().size(), 2u);
    // Two at each bend. A bend that lost its mirroring would have a port on the wrong side, away
    // from its pipe.
    EXPECT_EQ(file.get<IfcRelConnectsPorts>().size(), 4u);
}

TEST_F(MepElements, LeadPipesToEccentricFittings)
{
    // In an eccentric reducer the two ports aren't on one axis, so a pipe has to leave the line of
    // the route to meet its port.
    CPipeComponentStyle style(ePipeComponentCategory::Reducer);
    std::get<PipeComponentReducerParametrics>(style.getParametrics()).isEccentric = true;
    style.updateConnectorPlacements();
    const Network water(project, eSystemType::ColdWater);
    // The pipe from the reducer to the valve also goes round the corner at x = 1000, so it has
    // both a shift at its start and a bend. The four joints are two at the reducer and two at the
    // valve.
    const auto route = water.addRoute({{-1000, 0, 0}, {1000, 0, 0}, {1000, 2000, 0}});
    const auto reducer = water.add<CPipeComponent>(route, {0, 0, 0}, project.styles().add(style)),
               valve = water.add<CPipeAccessory>(
                   route, {1000, 1000, 0}, project.styles().add(CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)),
                   MbVector3D::yAxis);
    water.addSegment<CMepPipe>(route, Network::c_end, reducer);
    water.addSegment<CMepPipe>(route, reducer, valve);
    water.addSegment<CMepPipe>(route, valve);
    EXPECT_EQ(ExportedFile(project).get<IfcRelConnectsPorts>().size(), 4u);
}

TEST_F(MepElements, PipesWithBendsMakeTheirTypeFlexible)
{
    PipeParameters sizes;
    // Style 2 gets two straight pipes. Style 3 gets one that is 500 aside at its end and then a
    // straight one, so a single bent pipe has to be enough for the type, and the straight one
    // after it must not undo that.
    for (const double bend : {0., 500.})
        for (const double y : {bend, 0.})
            water.addSegment<CMepPipe>(water.addRoute({{0, 0, 0}, {1000, 0, 0}, {2000, y, 0}}), Network::c_end,
                                       Network::c_end, bend ? 3 : 2);
    project.styles().getStyles<CMepPipeStyleDescription>().addStyles(
        {{2, CMepPipeStyleDescription(2, L"Rigid", sizes)}, {3, CMepPipeStyleDescription(3, L"Bent", sizes)}});
    const ExportedFile file(project);
    const auto types = file.get<IfcPipeSegmentType>();
    ASSERT_EQ(types.size(), 2u);
    for (const auto& type : types)
        EXPECT_EQ(type->m_PredefinedType->m_enum == IfcPipeSegmentTypeEnum::RIGIDSEGMENT,
                  textOf(type->m_Name) == L"Rigid");
}

TEST_F(MepElements, RisersPassThroughStoreys)
{
    addLevel(3000);
    addLevel(6000);
    for (const double x : {0., 500.})
        water.addSegment<CMepPipe>(water.addRoute({{x, 0, 6000}, {x, 0, 100}}));
    const ExportedFile file(project);
    const auto containments = file.get<IfcRelContainedInSpatialStructure>();
    // Both with the ground storey, as the lower ends are at 100. The two upper storeys refer to
    // the risers instead, one relation for a storey with both risers in it.
    ASSERT_EQ(containments.size(), 2u);
    for (const auto& contained : containments)
        EXPECT_EQ(contained->m_RelatingStructure, file.get<IfcBuildingStorey>().at(0));
    const auto references = file.get<IfcRelReferencedInSpatialStructure>();
    ASSERT_EQ(references.size(), 2u);
    for (const auto& reference : references)
        EXPECT_EQ(reference->m_RelatedElements.size(), 2u);
    EXPECT_THAT(getLocation(*file.get<IfcFlowSegment>().at(0)), ElementsAre(0, 0, 6000));
}

// Equal equipment on two storeys is joined to its own pipes, not to its twin.
TEST_F(MepElements, PortsMeetWhereTheyStandInTheBuilding)
{
    const std::uint32_t style = project.styles().add(CMepEquipment2Style(eMepEquipment2Category::Radiator));
    for (const double elevation : {0., 3000.}) {
        const auto radiator = addOn<CMepEquipment2>(elevation ? addLevel(elevation) : ground, style);
        const auto& shape = project.get<CMepEquipment2>(radiator);
        for (const Connector& port : project.getServices().connectorsProvider->getConnectors(shape)) {
            // From the radiator's own coordinates to those of its level. The level's elevation
            // isn't in the matrix, so it is added by itself; without it the pipes of both storeys
            // would lie at the ground.
            MbCartPoint3D point = port.placement.GetOrigin() * shape.getMatrix();
            point.z += elevation;
            const MbVector3D away = port.placement.GetAxisZ() * shape.getMatrix() * 500;
            water.addSegment<CMepPipe>(water.addRoute({point, point + away}));
        }
    }
    const ExportedFile file(project);
    ASSERT_EQ(file.get<IfcFlowSegment>().size(), 4u);
    std::map<std::shared_ptr<IfcPort>, std::string> owners;
    for (const auto& relation : file.get<IfcRelConnectsPortToElement>())
        owners[relation->m_RelatingPort] = relation->m_RelatedElement->className();
    const auto joints = file.get<IfcRelConnectsPorts>();
    EXPECT_EQ(joints.size(), 4u);
    // A pipe and a radiator differ in class, so equal classes would mean that a radiator met its
    // twin or a pipe another pipe.
    for (const auto& joint : joints)
        EXPECT_NE(owners.at(joint->m_RelatingPort), owners.at(joint->m_RelatedPort));
}

TEST_F(MepElements, CircuitsHoldTheirConductorsAndCores)
{
    const Network light(project, eSystemType::Lighting);
    const auto style = project.styles().add(CLineElectricalCircuitStyleDescription(0, L"2 x NYM", {2, 1}));
    light.addSegment<CLineElectricalCircuit>(light.addRoute({{0, 0, 0}, {1000, 0, 0}}), Network::c_end, Network::c_end,
                                             style);
    const ExportedFile file(project);
    // The circuit itself, its two cables and three cores in each of them: 1 + 2 + 6 = 9. Of the
    // relations counted next, 3 are theirs: the circuit with its cables and each cable with its
    // cores.
    EXPECT_EQ(file.get<IfcFlowSegment>().size(), 9u);
    EXPECT_EQ(file.get<IfcRelAggregates>().size(), 2 + 3u);      // with the building and its storeys
    std::map<std::size_t, IfcCableSegmentTypeEnum::Value> types; // by the number of their segments
    for (const auto& relation : file.get<IfcRelDefinesByType>())
        types[relation->m_RelatedObjects.size()] =
            std::dynamic_pointer_cast<IfcCableSegmentType>(relation->m_RelatingType)->m_PredefinedType->m_enum;
    EXPECT_THAT(types, ElementsAre(std::pair(2, IfcCableSegmentTypeEnum::CABLESEGMENT),
                                   std::pair(6, IfcCableSegmentTypeEnum::CONDUCTORSEGMENT)));
    const auto bodies = file.get<IfcSweptDiskSolid>();
    ASSERT_EQ(bodies.size(), 1u);
    EXPECT_EQ(bodies[0]->m_Radius->m_value, 9);
    EXPECT_FALSE(bodies[0]->m_InnerRadius);
    EXPECT_EQ(bodies[0]->m_StyledByItem.size(), 1u); // in the colour of its system
}

TEST_F(MepElements, DuctsHaveTheSizesOfTheirSection)
{
    const Network air(project, eSystemType::SupplyAir);
    const auto route = air.addRoute({{0, 0, 0}, {2000, 0, 0}});
    // Without a style the duct has the default section, round and 200 wide, with a wall of 1: 100
    // - 99.
    air.addSegment<CAirDuct>(route);
    DuctSectionParameters section;
    section.section = eDuctSection::Rectangular;
    air.addSegment<CAirDuct>(route, Network::c_end, Network::c_end,
                             project.styles().add(CAirDuctStyleDescription(0, L"Flat", section)));
    const ExportedFile file(project);
    const auto ducts = file.get<IfcFlowSegment>();
    const auto round = getItem<IfcSweptDiskSolid>(*ducts.at(0));
    EXPECT_EQ(round->m_Radius->m_value, 100);
    EXPECT_EQ(round->m_InnerRadius->m_value, 99);
    EXPECT_EQ(getNumbers(*ducts.at(1)).at(L"CrossSectionHeight"), 150);
    EXPECT_EQ(getNumbers(*ducts.at(1)).at(L"CrossSectionWidth"), 300);
}

// The air that comes out of a terminal is supplied, that which comes out of a cowl is let out.
TEST_F(MepElements, AirTerminalsAndFansTellTheirUse)
{
    using Category = eAirEquipmentCategory;
    const std::map<std::wstring, std::wstring> supply{{L"AirflowType", L"SUPPLYAIR"}, {L"Location", L"OTHER"}},
        exhaust{{L"AirflowType", L"EXHAUSTAIR"}, {L"Location", L"OTHER"}},
        unset{{L"AirflowType", L"UNSET"}, {L"Location", L"OTHER"}};
    const auto fan = [](const wchar_t* application) {
        return std::map<std::wstring, std::wstring>{
            {L"ApplicationOfFan", application}, {L"DischargeType", L"DUCT"}, {L"FanMountingType", L"OTHER"}};
    };
    const struct
    {
        Category category;
        eSystemType system;
        std::map<std::wstring, std::wstring> choices;
    } cases[] = {
        {Category::AirTerminal, eSystemType::PressurisationAir, supply},
        {Category::AirTerminal, eSystemType::ExhaustAir, exhaust},
        {Category::AirTerminal, eSystemType::OtherAir, unset},
        {Category::AirTerminal, eSystemType::None, unset}, // costs its ports their direction, not the export
        {Category::VentCowlCap, eSystemType::ExhaustAir, exhaust},
        {Category::Fan, eSystemType::ExhaustAir, fan(L"EXHAUST")},
        {Category::Fan, eSystemType::OtherPipes, fan(L"OTHER")}, // as files of others have it
        {Category::Other, eSystemType::SupplyAir, {}},
        {Category::AirHandlingUnit, eSystemType::SupplyAir, {}},
    };
    for (const auto& c : cases)
        project.add<CAirEquipment>([&](CAirEquipment& equipment) {
            equipment.setStyleId(project.styles().add(CAirEquipmentStyle(c.category)));
            equipment.setLevelId(ground);
            equipment.setAttribute(eAttribute::AirEquipmentSystemType, static_cast<std::int32_t>(c.system));
        });
    const ExportedFile file(project);
    const auto elements = getElements(file);
    // Elements and cases go by the same index, so the numbers have to be equal before the loop. It
    // also shows that the system None cost no element.
    ASSERT_EQ(elements.size(), std::size(cases));
    for (std::size_t i = 0; i < elements.size(); ++i)
        EXPECT_EQ(getChoices(*elements[i]), cases[i].choices) << i;
}

TEST_F(MepElements, OddObjectsCostNoOthers)
{
    // This pipe has a place but no route, and the next one names a route that isn't there. Neither
    // makes a segment: those counted below come from the circuit.
    project.add<CMepPipe>([](CMepPipe& pipe) { pipe.setDummyPosition({100, 200, 300}); });
    water.addSegment<CMepPipe>(123456);
    const Network power(project, eSystemType::Power);
    power.addSegment<CLineElectricalCircuit>(
        power.addRoute({{0, 0, 0}, {1000, 0, 0}}), Network::c_end, Network::c_end,
        project.styles().add(CLineElectricalCircuitStyleDescription(0, L"Six", {6, 1})));
    const auto fan = project.styles().add(CAirAccessoryStyle(eAirAccessoryCategory::InLineFan));
    project.add<CAirAccessory>([&](CAirAccessory& shape) { shape.setStyleId(fan); });
    // Lamps of a template that is gone, and of one that asks for a material that their style doesn't have.
    CStyleTemplate asking;
    asking.setTemplateKindId(getLightFixtureKindId(1));
    StyleParamDefinition material;
    material.styleType = eStyleType::eSandwiches;
    asking.setParamDefinition(createGuid(), material);
    const Guid known = createGuid();
    project.styleTemplates().add(known, asking);
    // One id belongs to the template that asks for a material, the other is new and belongs to no
    // template. Both lamps still have to come out with one port.
    for (const Guid& id : {known, createGuid()}) {
        CTemplatedStyle style(getStyleTypeGuid(eStyleType::eLightFixtureStyle), L"Lamp");
        style.setTemplateId(id);
        const auto lamp = project.styles().add(eStyleType::eLightFixtureStyle, style);
        project.add<CLightFixture>([&](CLightFixture& shape) { shape.setStyleId(lamp); });
    }
    CMepEquipment2Style boiler(eMepEquipment2Category::Boiler);
    MepEquipment2BoilerParametrics bare;
    // Takes away the diameters while the nipples are to be on top. This is the one object here
    // that the export gives up with an error, which tells its id.
    bare.nippleDiameters.clear();
    bare.nippleMountPlacement = MepEquipment2BoilerParametrics::eNippleMountPlacement::MountTop;
    boiler.setParametrics(bare);
    const auto boilerId = addOn<CMepEquipment2>(addLevel(0), project.styles().add(boiler));

    // Made before the export, so that it gets the errors that come up in it.
    const refhost::test::Log log;
    const ExportedFile file(project);
    // The circuit, its six cables and three cores in each: 1 + 6 x 4 = 25.
    EXPECT_EQ(file.get<IfcFlowSegment>().size(), 1 + 6 * 4u);
    // The fan, the circuit, the two lamps and the 24 cables and cores: 28. The boiler isn't among
    // them.
    EXPECT_EQ(getElements(file).size(), 1 + 1 + 2 + 6 * 4u);
    ASSERT_EQ(file.get<IfcFlowTerminal>().size(), 2u);
    for (const auto& lamp : file.get<IfcFlowTerminal>())
        EXPECT_EQ(lamp->m_HasPorts.size(), 1u);
    // The list has to match as a whole, so an error about the pipes or the lamps would fail here
    // too.
    EXPECT_THAT(log.errors, ElementsAre(testing::StartsWith("Export to IFC: MepEquipment2 (id=" +
                                                            std::to_string(boilerId) + ") can't be written: ")));
}
