/*
 * Builds small projects of routes, pipes, ducts, circuits, devices and building elements, and
 * checks the geometry, placement, styles and systems that come out of them. The fixture supplies a
 * fresh project and a cold water network to each test; further networks are laid over the same
 * project. Adding something yields an id, and the checks look the object up again by that id, so
 * styles, levels and routes have to be added before the objects that refer to them. Lengths are in
 * millimetres and angles in degrees. Expected values are mostly worked out by hand from the route
 * points and the section sizes.
 */
#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Model.h"
#include "model/elements/Beam.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/ElectricalObjectPlacementCalculator.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowDirectionComputer.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/RoutePoint.h"
#include "model/mep/StyledObjectMaterialGetter.h"
#include "model/mep/StyledShapeTraits.h"
#include "model/mep/SystemGetter.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "refhost/Floors.h"
#include "refhost/Measure.h"
#include "refhost/Network.h"

#include <gmock/gmock.h>

using namespace aec;
using namespace refhost::test;
using refhost::Network;

namespace {

struct MepModel : testing::Test
{
    // The returned id is what setStyleId and the style attributes expect, so a style is added
    // first and its id handed to the shape.
    template <class Style>
    std::uint32_t addStyle(const Style& style)
    {
        return project.styles().add(style);
    }
    // The style id is set inside the callback, while the shape is being added. Callers that don't
    // care about the style get id 1.
    template <class Shape>
    std::uint32_t add(std::uint32_t styleId = 1)
    {
        return project.add<Shape>([&](Shape& shape) { shape.setStyleId(styleId); });
    }
    MbCube boxOf(std::uint32_t id) const { return getBody(project, id).GetGabarit(); }
    // Dereferences the axis without a check, so it may be called only for segments that have one.
    // A segment whose route doesn't exist yields no axis and has to be tested through
    // getFlowSegmentAxis itself.
    double lengthOf(std::uint32_t segment) const
    {
        return getFlowSegmentAxis(project.get<CFlowSegment>(segment), project.objects())->GetMetricLength();
    }

    // Has to stay declared before the network, which is built from it: members are initialised in
    // the order of their declaration.
    refhost::Project project;
    Network water{project, eSystemType::ColdWater};
};

} // namespace

TEST_F(MepModel, BendsPipesAlongTheirRoutes)
{
    const auto route = water.addRoute({{0, 0, 1000}, {3000, 0, 1000}, {3000, 2000, 1000}});
    const auto pipe = water.addSegment<CMepPipe>(route);
    // The bend has a radius of 30, so it takes 30 off both legs and puts a quarter circle in their
    // place: 5000 - 60 + 47.12 = 4987.12.
    EXPECT_NEAR(lengthOf(pipe), 5000 - 2 * 30 + std::numbers::pi / 2 * 30, 1e-6);

    // A ring swept along a line has the volume of its area times the length of the centre line,
    // bends included. Outer radius 10 and inner radius 7.8 give about 123 square millimetres.
    EXPECT_NEAR(getBody(project, pipe).GetVolume(), std::numbers::pi * (10 * 10 - 7.8 * 7.8) * lengthOf(pipe), 1);
    // The centre line gets as far as x = 3000 and the outer radius adds 10. The ends are cut
    // square, so y stops at exactly 2000.
    expectBox(boxOf(pipe), {0, -10, 990}, {3010, 2000, 1010}, 0.2);

    // The ports come in the order of the route, start first. The second sits on the last route
    // point and its axis points out of the pipe, along the last leg.
    const auto ports = getFlowSegmentPortPlacements(project.get<CMepPipe>(pipe), project.objects());
    ASSERT_EQ(ports.size(), 2u);
    EXPECT_TRUE(ports[1] == MbPlacement3D({3000, 2000, 1000}, MbVector3D::yAxis));
}

TEST_F(MepModel, BendsAsFarAsThereIsRoom)
{
    // A jog of 20 mm shares its length between two bends, which would like 30 mm each.
    const auto jog =
        water.addSegment<CMepPipe>(water.addRoute({{0, 0, 0}, {1000, 0, 0}, {1000, 20, 0}, {2000, 20, 0}}));
    // Half of the 20 mm goes to each bend, so the radius drops to 10. The long legs keep 990 each,
    // nothing straight is left between the bends, and two quarter circles add 31.42, which makes
    // 2011.42 in all.
    EXPECT_NEAR(lengthOf(jog), 2 * 990 + std::numbers::pi * 10, 1e-6);

    // One that runs back on itself keeps its corner.
    const auto back = water.addSegment<CMepPipe>(water.addRoute({{0, 0, 0}, {1000, 0, 0}, {500, 0, 0}}));
    // No arc can touch both legs of a full reversal, so the length is plainly 1000 + 500.
    EXPECT_NEAR(lengthOf(back), 1500, 1e-6);
}

TEST_F(MepModel, EndsPipesAtThePortsOfAValve)
{
    const std::uint32_t valveStyle = addStyle(CPipeAccessoryStyle(ePipeAccessoryCategory::Valve)); // 60 mm long
    const auto route = water.addRoute({{0, 0, 0}, {3000, 0, 0}});
    // The valve is centred on its point, so its 60 mm cover 1470 to 1530 on the route.
    const auto valve = water.add<CPipeAccessory>(route, {1500, 0, 0}, valveStyle);
    // The two arguments after the route name what bounds the segment at its start and at its end.
    // Network::c_end leaves that side at the end of the route, while a valve's id cuts the pipe at
    // the valve's port: 1500 - 30 = 1470.
    const auto before = water.addSegment<CMepPipe>(route, Network::c_end, valve);
    const auto after = water.addSegment<CMepPipe>(route, valve, Network::c_end);
    EXPECT_NEAR(lengthOf(before), 1470, 1e-6);
    EXPECT_NEAR(lengthOf(after), 1470, 1e-6);
    expectBox(boxOf(valve), {1470, -10, -10}, {1530, 10, 10});

    // A valve that was moved away no longer cuts the pipe.
    const auto elsewhere = water.add<CPipeAccessory>(route, {1500, 500, 0}, valveStyle);
    EXPECT_NEAR(lengthOf(water.addSegment<CMepPipe>(route, Network::c_end, elsewhere)), 3000, 1e-6);
}

TEST_F(MepModel, GivesDuctsTheirSections)
{
    // A second network over the same project, so its ids can be used with the fixture's helpers.
    const Network air(project, eSystemType::SupplyAir);
    const auto route = air.addRoute({{0, 0, 0}, {2000, 0, 0}, {2000, 1000, 0}});
    // The duct reaches 100 to each side of its centre line, which turns at x = 2000, hence 2100.
    expectBox(boxOf(air.addSegment<CAirDuct>(route)), {0, -100, -100}, {2100, 1000, 100}, 1);

    // Only the shape of the section is set. The width of 300 and height of 150 seen in the box
    // below are the defaults.
    DuctSectionParameters section;
    section.section = eDuctSection::Rectangular;
    const auto duct = air.addSegment<CAirDuct>(route, Network::c_end, Network::c_end,
                                               addStyle(CAirDuctStyleDescription(0, L"Flat", section)));
    EXPECT_NEAR(lengthOf(duct), 3000, 1e-6); // no bend
    // Half the width lies in the plane of the route, 2000 + 150 = 2150, and half the height stands
    // above and below it.
    expectBox(boxOf(duct), {0, -150, -75}, {2150, 1000, 75});
    // The sheet is 1 mm thick, so the inside measures 298 by 148 and the section 896 square
    // millimetres. A mitred corner loses outside what it gains inside, so area times centre line
    // length still holds.
    EXPECT_NEAR(getBody(project, duct).GetVolume(), (300 * 150 - 298 * 148) * 3000., 1);
}

TEST_F(MepModel, BundlesTheConductorsOfACircuit)
{
    const Network power(project, eSystemType::Power);
    const auto route = power.addRoute({{0, 0, 0}, {1000, 0, 0}});
    // Each call adds a style and a circuit of its own on the shared route, so the results don't
    // affect one another.
    const auto diameterOf = [&](std::uint32_t conductors) {
        const auto style = addStyle(CLineElectricalCircuitStyleDescription(0, L"", {conductors, 1}));
        const auto circuit = power.addSegment<CLineElectricalCircuit>(route, Network::c_end, Network::c_end, style);
        return getSegmentOuterSize(project.get<CLineElectricalCircuit>(circuit));
    };
    EXPECT_NEAR(diameterOf(1), 9, 1e-9);
    // Four circles in a square are enclosed by one that is 1 + √2 times as wide. The factor is
    // rounded to 2.414: 9 * 2.414 = 21.726. With the exact root the result would be 21.728 and
    // miss this tolerance.
    EXPECT_NEAR(diameterOf(4), 21.726, 1e-9);
    // A style without conductors is drawn as if it had one.
    EXPECT_NEAR(diameterOf(0), 9, 1e-9);
    // Three conductors side by side span 3 * 9 = 27. The wide tolerance leaves room for an
    // approximate packing rule.
    EXPECT_NEAR(diameterOf(7), 27, 2); // six round one
    // Only growth is required here, not a particular size.
    EXPECT_GT(diameterOf(6), diameterOf(5));
}

TEST_F(MepModel, SurvivesLooseEnds)
{
    // No object has this id, so the pipe has no route to follow. The queries must answer with
    // nothing instead of failing.
    const auto lost = water.addSegment<CMepPipe>(123456);
    EXPECT_FALSE(getFlowSegmentAxis(project.get<CMepPipe>(lost), project.objects()));
    EXPECT_FALSE(getFlowSegmentCenter(project.get<CMepPipe>(lost), project.objects()));
    EXPECT_TRUE(getFlowSegmentPortPlacements(project.get<CMepPipe>(lost), project.objects()).empty());
    EXPECT_FALSE(project.geometry().findShapeGeometry(lost));

    // A pipe with only a dummy position does have an axis, of zero length, which is why lengthOf
    // may be used on it. It still gets no body.
    const auto waiting = project.add<CMepPipe>([](CMepPipe& pipe) { pipe.setDummyPosition({100, 200, 300}); });
    EXPECT_EQ(lengthOf(waiting), 0);
    EXPECT_FALSE(project.geometry().findShapeGeometry(waiting));

    // Two routes that branch off each other.
    const auto a = water.addRoute({{0, 0, 0}, {1000, 0, 0}}), b = water.addRoute({{1000, 0, 0}, {0, 0, 0}});
    // The joins form a ring from a to b and back to a. The search for systems has to notice routes
    // it has already visited, or it would never end.
    water.join(a, &RouteTerminals::target, b);
    water.join(b, &RouteTerminals::target, a);
    const CSystemGetter systems(project.objects(), project.styles(), *project.getServices().connectorsProvider);
    // Both routes carry the same system, yet it is reported once.
    EXPECT_THAT(systems.getSystemStyleIds(project.objects().get(a)), testing::ElementsAre(1));
}

// The body of the style reaches from -300 to 500 in x and from 0 to 200 in y.
TEST_F(MepModel, PlacesEquipmentByItsAnchor)
{
    const SPtr<MbModel> model = new MbModel;
    // The contour lies in the xy plane and is extruded by 100 in z. It is off centre on purpose:
    // its middle is at (100, 100), so anchoring by the middle differs from anchoring by the
    // origin.
    model->AddItem(aecmath::createExtrusionSolid(*aecmath::createRectContour(MbRect(-300, 0, 500, 200)), 100, 0, 0));
    CMepEquipment2Style style(eMepEquipment2Category::Other);
    // The style refers to the model by id, so the model is stored first, and the id is set before
    // the style itself is added.
    style.setGeometryId(project.styles().modelStorage().addModel(model));
    const std::uint32_t styleId = addStyle(style);
    const std::uint32_t level = project.add<drawing::CLevel>([](auto& upper) { upper.setElevation(3000); });
    const auto equipment = project.add<CMepEquipment2>([&](CMepEquipment2& object) {
        object.setStyleId(styleId);
        object.setLevelId(level);
        object.setAnchor(1);
        object.setPlacement(MbPlacement3D({1000, 2000, 0}));
    });
    // Anchor 1 brings the middle of the body in plan to the placement: (100, 100) moves to (1000,
    // 2000), a shift of 900 and 1900. So x runs from -300 + 900 = 600 to 500 + 900 = 1400, and the
    // level lifts the whole by 3000.
    expectBox(boxOf(equipment), {600, 1900, 3000}, {1400, 2100, 3100});

    MbMatrix3D matrix;
    // The geometry comes back in the style's own coordinates, with the matrix that takes it to its
    // place. The anchor's shift therefore belongs in the matrix and not in the shape.
    const IShapeGeometry* shared = project.geometry().getShapeGeometry(equipment, matrix);
    EXPECT_TRUE(matrix.origin.IsSame({900, 1900, 3000}, 1e-9));
    // The same pointer shows that the geometry is shared. This call overwrites the matrix, so the
    // origin has to be checked before it.
    EXPECT_EQ(shared, project.geometry().getShapeGeometry(add<CMepEquipment2>(styleId), matrix)); // of equal style
}

TEST_F(MepModel, TurnsElectricalDevicesAboutTheirAxis)
{
    const auto socket = project.add<CWiringAccessory>([](CWiringAccessory& device) {
        device.setOffsetX(100);
        device.setAttributes({{eAttribute::WiringAccessoryRotation, 90.}});
    });
    // The point stands on the left of the matrix. The offset comes first and the turn after it:
    // (0, 0, 0) goes to (100, 0, 0), then by 90 degrees to (0, 100, 0). In the other order it
    // would stay at (100, 0, 0).
    EXPECT_TRUE((MbCartPoint3D() * project.get<CWiringAccessory>(socket).getMatrix()).IsSame({0, 100, 0}, 1e-9));
}

TEST_F(MepModel, FollowsTheSystemTypesOfTheStyle)
{
    // Sets the system type first and then changes the style through the attributes, as that is the
    // path on which the type is adjusted to the new style.
    const auto changedTo = [&](eSystemType before, eMepEquipment2Category category) {
        const std::uint32_t styleId = addStyle(CMepEquipment2Style(category));
        const auto id = project.add<CMepEquipment2>([&](CMepEquipment2& equipment) {
            equipment.setSystemType(before);
            equipment.setAttributes({{eAttribute::MepEquipmentStyleId, int(styleId)}});
        });
        return project.get<CMepEquipment2>(id).getSystemType();
    };
    // A pump accepts heating, so the type stays. Only without a type does it fall back to cold
    // water.
    EXPECT_EQ(changedTo(eSystemType::Heating, eMepEquipment2Category::Pump), eSystemType::Heating);
    EXPECT_EQ(changedTo(eSystemType::None, eMepEquipment2Category::Pump), eSystemType::ColdWater);
    // Heating doesn't suit a washing machine, so the type is replaced by sewage. A radiator ends
    // up with no type of its own at all.
    EXPECT_EQ(changedTo(eSystemType::Heating, eMepEquipment2Category::WashingMachine), eSystemType::Sewage);
    EXPECT_EQ(changedTo(eSystemType::Heating, eMepEquipment2Category::Radiator), eSystemType::None);
}

TEST_F(MepModel, FoldsAnglesOfUprightEquipment)
{
    // With the second angle at 180 the first and third turn about the same line in opposite
    // senses, so only their difference counts. It is folded into the first: 0 - 30 = -30, kept as
    // 330, and the third becomes 0.
    const auto id = project.add<CMepEquipment2>([](CMepEquipment2& equipment) {
        equipment.setAttributes(
            {{eAttribute::MepEquipmentSecondAngle, 180.}, {eAttribute::MepEquipmentThirdAngle, 30.}});
    });
    const auto& equipment = project.get<CMepEquipment2>(id);
    EXPECT_NEAR(equipment.getAttribute(eAttribute::MepEquipmentFirstAngle).asDouble(), 330, 1e-6);
    EXPECT_NEAR(equipment.getAttribute(eAttribute::MepEquipmentThirdAngle).asDouble(), 0, 1e-6);
    // In this position the third angle has nothing left to say, and it is reported as a
    // conditional attribute.
    EXPECT_THAT(equipment.getConditionalAttributesA(),
                testing::ElementsAre(CEnumAttribute(eAttribute::MepEquipmentThirdAngle)));
}

TEST_F(MepModel, KeepsTypeAndGroupOfARoutePointTogether)
{
    const auto changedBy = [&](const AttributeMap& changes) {
        const auto id = project.add<CRoutePoint>([&](CRoutePoint& point) { point.setAttributes(changes); });
        return std::pair(project.get<CRoutePoint>(id).getSystemType(),
                         project.get<CRoutePoint>(id).getSystemTypeGroup());
    };
    const auto type = eAttribute::RoutePointSystemType, group = eAttribute::RoutePointSystemTypeGroup;
    // A type given alone brings its group along.
    EXPECT_EQ(changedBy({{type, 19}}), std::pair(eSystemType::Lighting, eSystemTypeGroup::Electrical));
    // A group given alone brings a type that belongs to it, supply air for the ducts.
    EXPECT_EQ(changedBy({{group, 1}}), std::pair(eSystemType::SupplyAir, eSystemTypeGroup::Ducts));
    // A type of 0 doesn't clear the group: the group decides and supplies cold water.
    EXPECT_EQ(changedBy({{type, 0}, {group, 2}}), std::pair(eSystemType::ColdWater, eSystemTypeGroup::Pipes));

    const auto moved = project.add<CRoutePoint>([](CRoutePoint& point) { point.setPosition({1000, 0, 0}); });
    EXPECT_TRUE(project.get<CRoutePoint>(moved).getConnectionPoint().IsSame({1000, 0, 0}, 1e-9));
}

TEST_F(MepModel, KnowsTheSystemsOfEachObject)
{
    const Network heating(project, eSystemType::Heating);
    // Gets the texts as well, because it is asked for names further down. Looking up ids works
    // without them.
    const CSystemGetter systems(project.objects(), project.styles(), *project.getServices().connectorsProvider,
                                project.getServices().texts);
    const auto cold = water.addRoute({{0, 0, 0}, {1000, 0, 0}}), branch = water.addRoute({{500, 0, 0}, {500, 900, 0}}),
               warm = heating.addRoute({{0, 0, 0}, {1000, 0, 0}});
    // The last id belongs to no object and must be passed over, so three connections count.
    const auto tee = water.add<CPipeComponent>(CItemIdSet{cold, branch, warm, 987654}, {500, 0, 0}, 1);

    const IModelObject* object = project.objects().get(tee);
    // The list has an entry for each connected route, so the two cold ones give 1 twice. The set
    // below holds each id once.
    EXPECT_THAT(systems.getSystemStyleIds(object), testing::ElementsAre(1, 1, 6));
    EXPECT_THAT(systems.getSystemStyleIdSet(object), testing::ElementsAre(1, 6));
    const auto aside = heating.addRoute({{500, 0, 0}, {500, -900, 0}});
    const auto mixer = water.add<CPipeComponent>(
        {cold, aside}, {500, 0, 0}, project.styles().add(CPipeComponentStyle(ePipeComponentCategory::Tee)));
    // The cold route runs through the point and takes the two outer entries, while the heating
    // route ends there and takes the middle one.
    EXPECT_THAT(systems.getPortSystemStyleIds(*project.objects().get(mixer), 3), testing::ElementsAre(1, 6, 1));
    EXPECT_EQ(systems.getSystemTypeNames(object, L", "), L"Cold water, Heating");
    EXPECT_TRUE(systems.getSystemStyleIds(nullptr).empty());
    EXPECT_TRUE(systems.getSystemStyleIds(project.objects().get(add<CMepPipe>())).empty());

    const auto radiator = add<CMepEquipment2>(addStyle(CMepEquipment2Style(eMepEquipment2Category::Radiator)));
    // The join only ties the end of the route to the radiator. The system comes from the route, so
    // going through the water network doesn't make it cold water.
    water.join(warm, &RouteTerminals::target, radiator);
    EXPECT_THAT(systems.getSystemStyleIds(project.objects().get(radiator)), testing::ElementsAre(6));
    // The radiator has one connected route, yet heating is listed twice.
    EXPECT_THAT(systems.getSystemTypes(project.objects().get(radiator)),
                testing::ElementsAre(eSystemType::Heating, eSystemType::Heating));
    EXPECT_TRUE(systems.getCommonSystemTypes({radiator, cold}).empty());
    EXPECT_THAT(getCommonIds({{1, 2, 3}, {2, 3, 4}}), testing::ElementsAre(2, 3));
    // An id repeated within one list doesn't count as common.
    EXPECT_TRUE(getCommonIds({{5, 5}}).empty());
}

TEST_F(MepModel, FindsMaterialsInStyles)
{
    const CStyledObjectMaterialGetter materials(project.styles());
    // Checks the support first, since getMaterialId throws for objects that aren't supported.
    const auto materialOf = [&](std::uint32_t id) {
        const IModelObject* object = project.objects().get(id);
        EXPECT_TRUE(CStyledObjectMaterialGetter::isSupported(*object));
        return materials.getMaterialId(object);
    };
    // The styles get different material ids, so a value read from the wrong style would show.
    CDoorStyleDesc doorStyle;
    doorStyle.materialId = 5;
    PipeParameters sizes;
    sizes.materialId = 6;
    CMepEquipment2Style pump(eMepEquipment2Category::Pump);
    pump.setMaterialId(7);
    CPipeComponentStyle tee(ePipeComponentCategory::Tee);
    tee.setMaterialId(8);
    EXPECT_EQ(materialOf(add<drawing::CDoor>(addStyle(doorStyle))), 5u);
    EXPECT_EQ(materialOf(add<CMepPipe>(addStyle(CMepPipeStyleDescription(0, L"Pipe", sizes)))), 6u);
    EXPECT_EQ(materialOf(add<CMepEquipment2>(addStyle(pump))), 7u);
    EXPECT_EQ(materialOf(add<CPipeComponent>(addStyle(tee))), 8u);

    const IModelObject* route = project.objects().get(water.addRoute({{0, 0, 0}, {1000, 0, 0}}));
    // A route is not among the supported objects. Both it and a null pointer lead to an exception,
    // not to an id of 0.
    EXPECT_FALSE(CStyledObjectMaterialGetter::isSupported(*route));
    EXPECT_THROW(materials.getMaterialId(route), std::runtime_error);
    EXPECT_THROW(materials.getMaterialId(nullptr), std::runtime_error);
}

TEST_F(MepModel, TellsWhereAirFlows)
{
    const CFlowDirectionComputer computer(project.styles(), *project.getServices().connectorsProvider);
    // Gives the direction of equipment with exactly one port. Any other number of ports yields
    // nullopt, which fails the comparisons below.
    const auto directionOf = [&](eAirEquipmentCategory category, eSystemType system) {
        const std::uint32_t style = addStyle(CAirEquipmentStyle(category));
        const auto id = project.add<CAirEquipment>([&](CAirEquipment& equipment) {
            equipment.setStyleId(style);
            equipment.setSystemType(system);
        });
        const auto directions = computer.computeFlowDirections(*project.objects().get(id));
        return directions.size() == 1 ? directions[0] : std::nullopt;
    };
    using enum eAirEquipmentCategory;
    EXPECT_EQ(directionOf(AirTerminal, eSystemType::PressurisationAir), eFlowDirection::Sink);
    EXPECT_EQ(directionOf(AirTerminal, eSystemType::OtherAir), eFlowDirection::SourceAndSink);
    EXPECT_EQ(directionOf(VentCowlCap, eSystemType::SupplyAir), eFlowDirection::Source);
    // A system that doesn't fit the category is an error, not an empty direction.
    EXPECT_THROW(directionOf(VentCowlCap, eSystemType::ProcessExhaust), std::runtime_error);
    EXPECT_THROW(directionOf(AirTerminal, eSystemType::OtherPipes), std::runtime_error);
    EXPECT_EQ(directionOf(AntiDowndraftCowl, eSystemType::ExhaustAir), eFlowDirection::Sink); // as its port says

    const auto pipe = add<CMepPipe>();
    // One entry for each end, even though this pipe has no route.
    EXPECT_EQ(computer.computeFlowDirections(*project.objects().get(pipe)).size(), 2u);
}

// Every class keeps all of its data in a copy, and tells it from another's.
TEST_F(MepModel, CopiesAndComparesAllClasses)
{
    // Expects two objects of one class with different data. clone keeps the id, while cloneData
    // gives the same data under another id, so isEqual has to leave ids out of the comparison. The
    // check against the other object must come before assign, which makes the two equal.
    const auto check = [&](std::uint32_t id, std::uint32_t otherId) {
        const IModelObject &object = *project.objects().get(id), &other = *project.objects().get(otherId);
        const std::unique_ptr<IModelObject> copy = object.clone(), fresh = object.cloneData();
        const std::string name = refhost::Project::getClassName(object);
        EXPECT_TRUE(copy->isEqual(object)) << name;
        EXPECT_EQ(copy->getId().getItemId(), object.getId().getItemId()) << name;
        EXPECT_TRUE(fresh->isEqual(object)) << name;
        EXPECT_NE(fresh->getId().getItemId(), object.getId().getItemId()) << name;
        EXPECT_FALSE(copy->isEqual(other)) << name;
        copy->assign(other);
        EXPECT_TRUE(copy->isEqual(other)) << name;
    };
    const auto first = water.addRoute({{0, 0, 0}, {1000, 0, 0}}), second = water.addRoute({{0, 0, 0}, {900, 0, 0}});
    check(first, second);
    check(water.addSegment<CMepPipe>(first), water.addSegment<CMepPipe>(second));
    // Both ducts share a route and differ only in the order of their ends, so start and end must
    // be compared separately.
    check(water.addSegment<CAirDuct>(first, 7, 8), water.addSegment<CAirDuct>(first, 8, 7));
    check(water.addSegment<CLineElectricalCircuit>(first, 7), add<CLineElectricalCircuit>());
    // The empty type_identity argument only carries the class, so that the template parameter of
    // the lambda can be deduced.
    const auto checkComponent = [&]<class Shape>(std::type_identity<Shape>) {
        check(water.add<Shape>(first, {1, 2, 3}, 1), water.add<Shape>(second, {1, 2, 3}, 1));
    };
    checkComponent(std::type_identity<CPipeAccessory>());
    checkComponent(std::type_identity<CAirAccessory>());
    checkComponent(std::type_identity<CPipeComponent>());
    checkComponent(std::type_identity<CAirComponent>());
    const auto checkTerminal = [&]<class Shape>(std::type_identity<Shape>) {
        const auto id = add<Shape>();
        // The joined object is compared with a bare one, which shows that the connection is part
        // of its data. The offset is then tested alone on another pair.
        water.join(first, &RouteTerminals::source, id);
        check(id, add<Shape>());
        const auto shifted = project.add<Shape>([](Shape& shape) { shape.setOffsetX(5); });
        check(shifted, add<Shape>());
    };
    checkTerminal(std::type_identity<CMepEquipment2>());
    checkTerminal(std::type_identity<CAirEquipment>());
    checkTerminal(std::type_identity<CPlumbingFixture>());
    checkTerminal(std::type_identity<CLightFixture>());
    checkTerminal(std::type_identity<CWiringAccessory>());
    checkTerminal(std::type_identity<CDistributionBoard>());
}

TEST_F(MepModel, TurnsOnlyWhatMayTurn)
{
    // 450 is more than a full turn, so an accessory that may turn has to fold it to 450 - 360 =
    // 90.
    const auto turned = [&](ePipeAccessoryCategory category) {
        const std::uint32_t style = addStyle(CPipeAccessoryStyle(category));
        return project.add<CPipeAccessory>([&](CPipeAccessory& accessory) {
            accessory.setStyleId(style);
            accessory.setRotation(450);
        });
    };
    const auto& valve = project.get<CPipeAccessory>(turned(ePipeAccessoryCategory::Valve));
    EXPECT_NEAR(valve.getRotation(), 90, 1e-9);
    // The sign matters: a quarter turn takes the y axis down to minus z, not up.
    EXPECT_TRUE(aecmath::isEqual(valve.getMatrix().axisY, -MbVector3D::zAxis)); // about the pipe
    EXPECT_TRUE(valve.getConditionalAttributesC().empty());

    const auto& other = project.get<CPipeAccessory>(turned(ePipeAccessoryCategory::Other));
    // An accessory of this category keeps its axes whatever rotation was set, and it reports a
    // conditional attribute where the valve reports none.
    EXPECT_TRUE(aecmath::isEqual(other.getMatrix().axisY, MbVector3D::yAxis));
    EXPECT_EQ(other.getConditionalAttributesC().size(), 1u);
}

TEST_F(MepModel, MountsDevicesOnSurfaces)
{
    const auto beam = project.add<drawing::CBeam>([](drawing::CBeam& shape) {
        shape.setBaseline3D(new MbLineSegment3D({0, 0, 0}, {5000, 0, 0}));
    });
    const auto wall = project.add<drawing::CWall>([](drawing::CWall&) {});
    const auto slab = project.add<refhost::CFloor>([](refhost::CFloor&) {});
    const MbVector3D x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis;
    // On upright faces the expected x axis is the z axis crossed with the normal, which makes the
    // device's own y axis point up: for the normal -y it is x, for y it is -x. On level faces and
    // without a host that product vanishes or isn't needed, and x is taken.
    const struct
    {
        const char* name;
        std::uint32_t host;
        MbVector3D normal, axisX;
    } cases[] = {
        {"nothing", ReservedItemId::ItemNoName, z, x},
        {"south face of a wall", wall, -y, x},
        {"top of a wall", wall, z, x},
        {"ceiling", slab, -z, x},
        {"north face of a beam", beam, y, -x},
        {"south face of a beam", beam, -y, x},
    };
    const CElectricalObjectPlacementCalculator calculator(project.objects());
    for (const auto& c : cases) {
        const MbPlacement3D placement = calculator.calculate({1000, 0, 1500}, c.host, c.normal);
        // The origin is the given point, unchanged. Only the axes depend on the host and the
        // normal.
        EXPECT_TRUE(placement.IsSame(MbPlacement3D({1000, 0, 1500}, c.normal, c.axisX))) << c.name;
        EXPECT_TRUE(placement.IsNormal()) << c.name;
    }
    // An id without an object and an object that can't carry devices are both refused, unlike the
    // case of no host, which is valid.
    EXPECT_THROW(calculator.calculate({}, 123456, x), std::runtime_error);
    EXPECT_THROW(calculator.calculate({}, water.addRoute({{0, 0, 0}, {1, 0, 0}}), x), std::runtime_error);
}

TEST_F(MepModel, LaysFlatDuctsFlatBehindARiser)
{
    DuctSectionParameters flat;
    flat.section = eDuctSection::Rectangular;
    flat.width = 300;
    flat.height = 150;
    const std::uint32_t style = project.styles().add(CAirDuctStyleDescription(0, L"Flat", flat));
    const Network air(project, eSystemType::SupplyAir);
    // Gives the diagonal direction unit length, so its leg is 3000 long like the others.
    const double root = std::sqrt(0.5);
    for (const MbVector3D& along : {MbVector3D(1, 0, 0), MbVector3D(0, -1, 0), MbVector3D(root, root, 0)}) {
        const MbCartPoint3D top(0, 0, 2000);
        // The same path in both directions, as the section must lie flat whether the riser comes
        // first or last.
        for (const auto& way : {std::vector{MbCartPoint3D(), top, top + along * 3000},
                                std::vector{top + along * 3000, top, MbCartPoint3D()}}) {
            const MbCube box =
                boxOf(air.addSegment<CAirDuct>(air.addRoute(way), Network::c_end, Network::c_end, style));
            // Lying flat, the duct rises half its height above the centre line: 2000 + 75. Turned
            // on its edge it would reach 2000 + 150 = 2150.
            EXPECT_NEAR(box.pmax.z, 2075, 1e-6) << along.x << " " << along.y;
        }
    }
}
