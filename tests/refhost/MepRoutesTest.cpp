/*
 * Checks how routes, the items on them and the segments between those items depend on each other.
 * Most tests share a fixture with one angled water route and two valves, and add pipes, fittings
 * or further routes to it. They then ask the lookup classes for order, neighbours and routes at a
 * point, or change the model and see whether the segments follow. The last test stands apart and
 * measures the rectangle around air equipment.
 */
#include "model/activities/FabricatedObjectNameCreator.h"
#include "model/activities/GabaritCalculator.h"
#include "model/mep/FlowSegmentRelations.h"
#include "model/mep/MepRouteFinder.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RoutePlaces.h"
#include "model/mepstyles/AirEquipmentDesignation.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/storage/ValidationResult.h"
#include "refhost/Measure.h"
#include "refhost/Network.h"

#include <gmock/gmock.h>

using namespace aec;
using refhost::Network;
using testing::ElementsAre;

namespace {

constexpr std::uint32_t c_end = Network::c_end;

// A route of 3 m with valves after one and two metres.
struct MepRoutes : testing::Test
{
    // The members are built from top to bottom and each needs those above it, so their order
    // matters. The second valve is added before the first one, so that a lookup sorting by order
    // of creation instead of place along the route would fail.
    refhost::Project project;
    Network water{project, eSystemType::ColdWater};
    std::uint32_t route = water.addRoute({{0, 0, 0}, {2000, 0, 0}, {2000, 1000, 0}});
    std::uint32_t second = water.add<CPipeAccessory>(route, {2000, 0, 0}, 1);
    std::uint32_t first = water.add<CPipeAccessory>(route, {1000, 0, 0}, 1);
};

// Gives back those of the ids that are valid. Objects in removed count as gone although they are
// still in the project.
CItemIdSet validate(const refhost::Project& project, const CItemIdSet& ids, const CItemIdSet& removed = {})
{
    return CFlowSegmentRelations::validate(ids, removed, project.objects())->getValidObjects();
}

} // namespace

TEST_F(MepRoutes, KnowWhatLiesOnThemInOrder)
{
    // Lies at the same point as the first valve. Of two items at one place, the one added earlier
    // comes first.
    const auto twin = water.add<CPipeComponent>(route, {1000, 0, 0}, 1);
    const auto pipe = water.addSegment<CMepPipe>(route, first, second);
    const CRouteContents contents(project.objects());
    std::vector<std::uint32_t> items;
    for (const RouteStop& stop : getRouteStops(route, contents))
        items.push_back(stop.itemId);
    EXPECT_THAT(items, ElementsAre(c_end, first, twin, second, c_end));

    // Between the stops at 1000 and 2000. Of the two items at 1000 it is the twin, the later one,
    // that counts as the neighbour.
    EXPECT_EQ(getAdjacentRouteItems(route, {1500, 0, 0}, contents), std::pair(twin, second));
    EXPECT_EQ(getAdjacentRouteItems(route, {500, 0, 0}, contents), std::pair(c_end, first));
    // On the second leg, past the valve at the corner, where only the route's end follows.
    EXPECT_EQ(getAdjacentRouteItems(route, {2000, 500, 0}, contents), std::pair(second, c_end));
    EXPECT_EQ(getAdjacentRouteItems(route, {500, 500, 0}, contents), std::pair(c_end, c_end)); // beside the route
    EXPECT_EQ(getNextRouteItem(route, first, contents, {.excluded = {twin}}), second);
    EXPECT_EQ(getNextRouteItem(route, second, contents), c_end);

    // The order of the two items matters: asked from second to first, the same pipe isn't found.
    EXPECT_EQ(contents.getFlowSegmentsBetween(route, first, second), CItemIdSet{pipe});
    EXPECT_TRUE(contents.getFlowSegmentsBetween(route, second, first).empty());
    // A pipe is no route, and asking for its stops throws rather than giving an empty list.
    EXPECT_THROW(getRouteStops(pipe, contents), std::runtime_error);
}

TEST_F(MepRoutes, ValidateTheirSegments)
{
    const auto between = water.addSegment<CMepPipe>(route, first, second);
    // Each of the next four has one flaw: it runs against the route, is an air duct on a water
    // route, ends at an item that doesn't exist, or has only a dummy position and no route.
    const auto backwards = water.addSegment<CMepPipe>(route, second, first);
    const auto duct = water.addSegment<CAirDuct>(route);
    const auto lost = water.addSegment<CMepPipe>(route, first, 4711);
    const auto waiting = project.add<CMepPipe>([](CMepPipe& pipe) { pipe.setDummyPosition({}); });
    EXPECT_EQ(validate(project, {between, backwards, duct, lost, waiting}), CItemIdSet{between});
    // Losing the route or the item at one end is enough to make a good pipe invalid.
    EXPECT_TRUE(validate(project, {between}, {route}).empty());
    EXPECT_TRUE(validate(project, {between}, {second}).empty());
    // An id without an object gives an empty result and no exception.
    EXPECT_TRUE(CFlowSegmentRelations::validate({4711}, {}, project.objects())->isEmpty());
}

TEST_F(MepRoutes, LeadSegmentsPastARemovedValve)
{
    const auto before = water.addSegment<CMepPipe>(route, c_end, first);
    const auto after = water.addSegment<CMepPipe>(route, first, second);
    const auto transaction = project.scene().createTransaction();
    // The valve is reported as removed, and the pipe before it is led on to the next item. The one
    // after it is left untouched, so it isn't among the modified objects.
    CFlowSegmentRelations(CMepPipe::c_typeCode).fix({first}, *transaction);
    // Reads from the transaction, as the changes are looked at there without a commit.
    const auto endOf = [&](std::uint32_t id) { return shapeCast<CFlowSegment>(transaction->get(id))->getEndItemId(); };
    EXPECT_EQ(endOf(before), second);
    EXPECT_EQ(endOf(after), second);
    EXPECT_EQ(transaction->getModifiedIds(), CItemIdSet{before});
}

TEST_F(MepRoutes, RunOnWhereABranchWentIntoAnAssembly)
{
    const auto branch = water.addRoute({{500, 0, 0}, {500, 900, 0}});
    const auto tee = water.add<CPipeComponent>({route, branch}, {500, 0, 0}, 1);
    const auto before = water.addSegment<CMepPipe>(route, c_end, tee);
    const auto after = water.addSegment<CMepPipe>(route, tee, first);
    // Tee and branch go into the assembly, so nothing divides the route at 500 any more and the
    // two pipes become one.
    project.makeAssembly(L"Branch", {branch, tee});
    EXPECT_EQ(project.objects().getIdsByType(CMepPipe::c_typeCode).size(), 1u);
    // Either pipe may be the one that stays, so the test takes whichever still exists.
    const auto& pipe = project.get<CMepPipe>(project.objects().get(before) ? before : after);
    EXPECT_EQ(pipe.getStartItemId(), c_end);
    EXPECT_EQ(pipe.getEndItemId(), first);
}

TEST_F(MepRoutes, AreFoundByPoint)
{
    const auto crossing = water.addRoute({{500, -500, 0}, {500, 500, 0}});
    // Runs through the same point but carries air, so a search among pipes must not return it.
    Network(project, eSystemType::SupplyAir).addRoute({{0, 0, 0}, {1000, 0, 0}});
    const CMepRouteFinder finder(project.objects());
    const auto pipes = eSystemTypeGroup::Pipes;
    EXPECT_EQ(finder.findRouteIdsByPoint(pipes, {500, 0, 0}), (CItemIdSet{route, crossing}));
    // Both water routes pass here, and the one added first is returned.
    EXPECT_EQ(finder.findRouteIdByPoint(pipes, {500, 0, 0}), route);
    // One unit above the route is already too far.
    EXPECT_EQ(finder.findRouteIdByPoint(pipes, {500, 0, 1}), c_end);
    EXPECT_EQ(finder.getRoutesOfGroup(pipes).size(), 2u);
    // With crossing handed to the finder, the same point yields that route instead.
    EXPECT_EQ(CMepRouteFinder(project.objects(), {crossing}).findRouteIdByPoint(pipes, {500, 0, 0}), crossing);
}

TEST_F(MepRoutes, HaveNamesAndExtents)
{
    const CFabricatedObjectNameCreator names(*project.getServices().texts, project.styles());
    const auto nameOf = [&](std::uint32_t id) { return names.createName(*project.objects().get(id)); };
    const auto pipe = water.addSegment<CMepPipe>(route);
    EXPECT_EQ(nameOf(route), L"Route - Cold water");
    EXPECT_EQ(nameOf(first), L"Other - ");
    EXPECT_EQ(nameOf(pipe), L"Pipe - ");

    const MbCube box = calculateGabarit(*project.objects().get(pipe), project.objects());
    // Without items given, the pipe runs along the whole route, 0 to 2000 and 0 to 1000, and its
    // thickness adds 10 on each side.
    refhost::test::expectBox(box, {-10, -10, -10}, {2010, 1010, 10});
}

TEST(AirEquipmentDesignation, SurroundsTerminalsAndRoofFans)
{
    CAirEquipmentStyle terminal(eAirEquipmentCategory::AirTerminal);
    terminal.setParametrics(AirEquipmentAirTerminalParametrics{.sizeX = 600, .sizeY = 300});
    // Half the size plus the same margin all round: 300 + 273.205 across and 150 + 273.205 up.
    EXPECT_TRUE(aecmath::isEqual(getAirEquipmentDesignationRect(terminal),
                                 {-573.2050807568877, -423.2050807568877, 573.2050807568877, 423.2050807568877}));

    CAirEquipmentStyle fan(eAirEquipmentCategory::Fan);
    // Without parameters a fan has no rectangle at all.
    EXPECT_TRUE(getAirEquipmentDesignationRect(fan).IsEmpty());
    // Sets the same fan anew on each call, changing just the kind of body.
    const auto rectOf = [&](std::uint32_t bodyKind) {
        fan.setParametrics(AirEquipmentFanParametrics{
            RoofFanParametrics{.bodyKind = bodyKind, .bodySection = Diameter{500}, .bodyHeight = 400}});
        fan.setConnectors({{{{}, AirPortParameters(eAirConnectorType::SlipOn, 300, eFlowDirection::Sink, {})}}});
        return getAirEquipmentDesignationRect(fan);
    };
    // Kind 0 keeps the body's width of ±250 and adds 359.808 to its height of 400. Kind 1 keeps
    // the height and adds the same amount on both sides, 250 + 359.808. Other kinds such as 2
    // throw.
    EXPECT_TRUE(aecmath::isEqual(rectOf(0), {-250, 0, 250, 759.8076211353315}));
    EXPECT_TRUE(aecmath::isEqual(rectOf(1), {-609.8076211353315, 0, 609.8076211353315, 400}));
    EXPECT_THROW(rectOf(2), std::runtime_error);
}
