/*
 * Checks where the parameter records put their connectors, and which of their fields count when
 * two records are compared. The placement tests set a few fields, ask the record for its
 * connectors and compare them as text with values that can be worked out from the dimensions. Some
 * records need the ports passed in, as their geometry depends on the sections; others build
 * complete connectors with port data. Enum values that a record doesn't handle are expected to
 * throw, not to give a default place.
 */
#include "model/mepstyles/AirAccessoryParametrics.h"
#include "model/mepstyles/AirComponentParametrics.h"
#include "model/mepstyles/AirEquipmentParametrics.h"
#include "model/mepstyles/ConnectorText.h"
#include "model/mepstyles/MepEquipment2Parametrics.h"
#include "model/mepstyles/PipeAccessoryParametrics.h"
#include "model/mepstyles/PipeComponentParametrics.h"
#include "model/mepstyles/PlumbingFixtureParametrics.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

// A default record with a few changes.
template <class Record, class Change>
Record changed(Change change)
{
    Record record;
    change(record);
    return record;
}

// A flanged rectangular port. The fittings below take their dimensions from width and height; the
// other values are just there to fill the port.
AirPortParameters duct(double width, double height)
{
    return {eAirConnectorType::Flanged, width, height, eFlowDirection::SourceAndSink, eSystemType::None};
}

} // namespace

TEST(ConnectorPlacements, OfPipeAccessories)
{
    using Ball = PipeAccessoryBallValveParametrics;
    using Strainer = PipeAccessoryStrainerParametrics;
    using Control = PipeAccessoryControlValveParametrics;
    using AirRelease = PipeAccessoryAirReleaseValveParametrics;
    using Manometer = PipeAccessoryManometerParametrics;

    EXPECT_EQ(placementText(PipeAccessoryValveParametrics().getConnectorPlacements()), "(-30, 0, 0) -X; (30, 0, 0) +X");

    Ball ball;
    // The angled length applies to the angled form alone: the outlet is then 40 below in Y, while
    // the branch of the three-port form stays at the usual 30.
    ball.angledLengthY = 40;
    ball.ballValveType = eValveForm::Angled;
    EXPECT_EQ(placementText(ball.getConnectorPlacements()), "(30, 0, 0) +X; (0, -40, 0) -Y");
    ball.ballValveType = eValveForm::ThreePort;
    EXPECT_EQ(placementText(ball.getConnectorPlacements()), "(-30, 0, 0) -X; (30, 0, 0) +X; (0, -30, 0) -Y");
    ball.ballValveType = eValveForm{3};
    EXPECT_THROW(ball.getConnectorPlacements(), std::runtime_error);

    Strainer strainer;
    EXPECT_EQ(strainer.getConnectorPlacements().size(), 2u);
    // The drain adds a third connector after the two of the pipe. Its angle starts at the inlet's
    // direction and turns downwards: with a length of 50, 0 degrees gives (-50, 0, 0) and 90
    // degrees gives (0, 0, -50).
    strainer.hasDrainPort = true;
    strainer.drainLength = 50;
    strainer.drainAngle = 90;
    EXPECT_EQ(placementText(strainer.getConnectorPlacements().at(2)), "(0, 0, -50) -Z");
    strainer.drainAngle = 0;
    EXPECT_EQ(placementText(strainer.getConnectorPlacements().at(2)), "(-50, 0, 0) -X");

    Control control;
    // The inlet has its own length, so 40 and the default 33 tell the ports apart. In the angled
    // form the inlet moves from -X to -Z; with three ports it returns to -X and the branch below
    // takes 33.
    control.inletLength = 40;
    control.valveForm = eValveForm::Angled;
    EXPECT_EQ(placementText(control.getConnectorPlacements()), "(0, 0, -40) -Z; (33, 0, 0) +X");
    control.valveForm = eValveForm::ThreePort;
    EXPECT_EQ(placementText(control.getConnectorPlacements()), "(-40, 0, 0) -X; (33, 0, 0) +X; (0, 0, -33) -Z");

    AirRelease release;
    EXPECT_EQ(placementText(release.getConnectorPlacements()), "(0, 0, 0) -Z");
    release.flapType = AirRelease::eFlapType::ConnectorAtSide;
    EXPECT_EQ(placementText(release.getConnectorPlacements()), "(35, 0, 0) +X");

    // Both kinds of connection have the port at the origin. Only its direction tells them apart,
    // so a check of the position alone would miss a mistake.
    Manometer manometer;
    EXPECT_EQ(placementText(manometer.getConnectorPlacements()), "(0, 0, 0) -Z");
    manometer.connectionKind = Manometer::eConnectionKind::AtSide;
    EXPECT_EQ(placementText(manometer.getConnectorPlacements()), "(0, 0, 0) +X");
}

TEST(ConnectorPlacements, OfPipeFittings)
{
    PipeComponentBendParametrics bend{.firstLegLength = 50, .secondLegLength = 60};
    EXPECT_EQ(placementText(bend.getConnectorPlacements()), "(0, -50, 0) -Y; (60, 0, 0) +X");

    // The fields are named from the third port to the first because designated initializers have
    // to follow the order of declaration. In a pipe tee the branch is the second port, while in
    // the duct tee below it is the third.
    PipeComponentTeeParametrics tee{.thirdPortLength = 30, .secondPortLength = 40, .firstPortLength = 70};
    EXPECT_EQ(placementText(tee.getConnectorPlacements()), "(70, 0, 0) +X; (0, -40, 0) -Y; (-30, 0, 0) -X");

    PipeComponentReducerParametrics reducer{.inletDiameter = 50, .outletDiameter = 32};
    EXPECT_EQ(placementText(reducer.getConnectorPlacements()), "(0, 0, 0) -X; (50, 0, 0) +X");
    // An eccentric reducer lifts the outlet by half the difference of the diameters: (50 - 32) / 2
    // = 9. With the diameters swapped the same rule gives -9. The inlet stays at the origin.
    reducer.isEccentric = true;
    EXPECT_EQ(placementText(reducer.getConnectorPlacements()), "(0, 0, 0) -X; (50, 0, 9) +X");
    std::swap(reducer.inletDiameter, reducer.outletDiameter);
    EXPECT_EQ(placementText(reducer.getConnectorPlacements()), "(0, 0, 0) -X; (50, 0, -9) +X");

    PipeComponentCrossingParametrics crossing{.isStraight = true, .inletLength = 50, .outletLength = 50, .length = 400};
    EXPECT_EQ(placementText(crossing.getConnectorPlacements()), "(-200, 0, 0) -X; (200, 0, 0) +X");
    // The ends remain 400 apart, but the origin moves with the unequal end pieces by (50 - 20) / 2
    // = 15. Check: -215 + 50 = -165 and 185 - 20 = 165, so the step is centred on the origin.
    crossing.isStraight = false;
    crossing.outletLength = 20; // the step stays in the middle between the ends
    EXPECT_EQ(placementText(crossing.getConnectorPlacements()), "(-215, 0, 0) -X; (185, 0, 0) +X");

    PipeComponentCrossParametrics cross{.thirdPortLength = 20, .fourthPortLength = 25};
    EXPECT_EQ(placementText(cross.getConnectorPlacements()),
              "(-30, 0, 0) -X; (30, 0, 0) +X; (0, 20, 0) +Y; (0, -25, 0) -Y");
}

TEST(ConnectorPlacements, OfDuctFittingsFollowTheirPorts)
{
    using Bend = AirComponentBendParametrics;
    const std::vector<PortParameters> round(2, getDefaultRoundAirPortParameters()), rectangular(2, duct(200, 100));

    // The values differ from one another so that the expected text shows which of them was used.
    // The rows change only the ports and the kind of bend.
    Bend bend{.firstLegLength = 70, .secondLegLength = 80, .innerRadius = 50, .secondExtension = 10};
    const struct
    {
        const char* name;
        std::vector<PortParameters> ports;
        Bend::eRectBendKind kind;
        const char* expected;
    } bends[] = {
        {"round", round, Bend::eRectBendKind::LegLengths, "(0, -100, 0) -Y; (110, 0, 0) +X"},
        {"unequal",
         {duct(200, 100), duct(200, 150)},
         Bend::eRectBendKind::LegLengths,
         "(0, -100, 0) -Y; (110, 0, 0) +X"},
        {"sharp", rectangular, Bend::eRectBendKind::SharpCorner, "(0, -100, 0) -Y; (110, 0, 0) +X"},
        {"with a radius", rectangular, Bend::eRectBendKind::InnerRadius, "(0, -150, 0) -Y; (160, 0, 0) +X"},
        {"with given legs", rectangular, Bend::eRectBendKind::LegLengths, "(0, -70, 0) -Y; (80, 0, 0) +X"},
    };
    // The given legs of 70 and 80 count only for equal rectangular ports with LegLengths, and the
    // extension isn't added to them. The sharp corner takes half the width, 200 / 2 = 100, and the
    // extension of 10 makes the second leg 110. An inner radius of 50 adds to both: 150 and 160.
    // Round or unequal ports ignore the given legs.
    for (const auto& row : bends) {
        bend.rectBendKind = row.kind;
        EXPECT_EQ(placementText(bend.getConnectorPlacements(row.ports)), row.expected) << row.name;
    }
    // A bend needs both of its ports to find its dimensions, so a list with one is refused.
    EXPECT_THROW(bend.getConnectorPlacements({round[0]}), std::runtime_error);

    const std::vector<PortParameters> narrowing{duct(300, 200), duct(200, 100)};
    AirComponentTransitionParametrics transition;
    EXPECT_EQ(placementText(transition.getConnectorPlacements(narrowing)), "(0, 0, 0) -X; (200, 0, 0) +X");
    EXPECT_FALSE(isOffsetTransition(transition));
    // Aligned by a corner, the outlet's axis shifts by half the difference of the sides: (300 -
    // 200) / 2 = 50 in Y and (200 - 100) / 2 = 50 in Z. The ports aren't passed to
    // isOffsetTransition, so its answer rests on the transition's own fields.
    transition.alignment = 6; // the lower left corners
    EXPECT_EQ(placementText(transition.getConnectorPlacements(narrowing)), "(0, 0, 0) -X; (200, -50, 50) +X");
    EXPECT_TRUE(isOffsetTransition(transition));

    EXPECT_EQ(placementText(AirComponentTeeParametrics{.thirdPortLength = 60}.getConnectorPlacements()),
              "(-100, 0, 0) -X; (100, 0, 0) +X; (0, -60, 0) -Y");
}

TEST(ConnectorPlacements, OfDuctAccessories)
{
    using Silencer = AirAccessorySilencerParametrics;
    // The nipple's placement is on the body's face, at 900 / 2 = 450. The connector is at the
    // nipple's free end, 50 further out.
    Silencer silencer{.length = 900};
    EXPECT_EQ(placementText(silencer.getOutletNipplePlacement()), "(450, 0, 0) +X");
    EXPECT_EQ(placementText(silencer.getConnectorPlacements()), "(-500, 0, 0) -X; (500, 0, 0) +X");
    EXPECT_TRUE(silencer.isRotatable());

    silencer.bodySection = RectSides{400, 300};
    // A shifted outlet leaves the axis, so the silencer can't turn on its route any more. It also
    // needs a position that says which face it is on; without one there is no placement.
    silencer.oNippleShift = 350;
    EXPECT_FALSE(silencer.isRotatable());
    EXPECT_THROW(silencer.getOutletNipplePlacement(), std::runtime_error) << "no position";
    silencer.oNipplePosition = Silencer::eNipplePosition::Top;
    // The origin now lies below the outlet and the inlet is 350 before it. The height is half of
    // the body's 300 plus the nipple's 50, which makes 200.
    EXPECT_EQ(placementText(silencer.getConnectorPlacements()), "(-350, 0, 0) -X; (0, 0, 200) +Z");
    silencer.oNipplePosition = Silencer::eNipplePosition::Side;
    // Here 200 is half of the body's width of 400, without a nipple, since this is the placement
    // on the face.
    EXPECT_EQ(placementText(silencer.getOutletNipplePlacement()), "(0, -200, 0) -Y");
    silencer.oNipplePosition = Silencer::eNipplePosition::End;
    EXPECT_THROW(silencer.getOutletNipplePlacement(), std::runtime_error);

    AirAccessoryInLineFanParametrics fan;
    EXPECT_EQ(placementText(fan.getConnectorPlacements()), "(-125, 0, 0) -X; (125, 0, 0) +X");
    // Shifts have to be given for both ends or for neither: the outlet is placed relative to the
    // inlet, and one side alone leaves nothing to compare with.
    fan.inletParameters.oShifts = {10, 20};
    EXPECT_THROW(fan.getConnectorPlacements(), std::runtime_error);
    // The inlet stays on the axis and the outlet takes the differences. The first shift goes to Z,
    // 30 - 10 = 20, and the second to Y, 50 - 20 = 30.
    fan.oOutletParameters->oShifts = {30, 50};
    EXPECT_EQ(placementText(fan.getConnectorPlacements()), "(-125, 0, 0) -X; (125, 30, 20) +X");
    EXPECT_TRUE(hasOutletParameters(fan));
    // Without outlet parameters only the inlet's connector is left. hasOutletParameters expects
    // either these or a plate, so it throws until the plate is there and then answers false.
    fan.oOutletParameters.reset();
    EXPECT_EQ(placementText(fan.getConnectorPlacements()), "(-125, 0, 0) -X");
    EXPECT_THROW(hasOutletParameters(fan), std::runtime_error);
    fan.oPlateParameters.emplace();
    EXPECT_FALSE(hasOutletParameters(fan));

    AirAccessoryDuctCoolerParametrics cooler;
    cooler.length = 300;
    cooler.outletNippleLength = Length(60);
    // A single placement is measured from the inlet's connector: 50 + 300 + 60 = 410. The full
    // list is measured from the middle of the body: 150 + 50 = 200 to one side and 150 + 60 = 210
    // to the other. The two mustn't be mixed.
    EXPECT_EQ(placementText(cooler.getConnectorPlacement(1)), "(410, 0, 0) +X");
    EXPECT_EQ(placementText(cooler.getConnectorPlacements()), "(-200, 0, 0) -X; (210, 0, 0) +X");

    AirAccessoryDuctHeaterParametrics heater;
    heater.bodySection = Diameter{250};
    EXPECT_EQ(heater.getBodyWidthOrDiameter(), 250);
    // Form and section have to agree: a rectangular body with a diameter throws. Change both
    // before asking for the size.
    heater.bodyForm = AirAccessoryDuctHeaterParametrics::eBodyForm::Rectangular;
    EXPECT_THROW(heater.getBodyWidthOrDiameter(), std::runtime_error);
    heater.bodySection = RectSides{500, 300};
    EXPECT_EQ(heater.getBodyWidthOrDiameter(), 500);
}

TEST(ConnectorPlacements, OfPlumbingFixtures)
{
    EXPECT_EQ(placementText(PlumbingFixtureToiletPanParametrics().getConnectorPlacements()),
              "(0, -100, 150) +Y; (0, 0, 380) +Y");
    EXPECT_EQ(placementText(PlumbingFixtureWashBasinParametrics{.depth = 500, .height = 400}.getConnectorPlacements()),
              "(0, -175, -400) -Z");
    EXPECT_EQ(placementText(PlumbingFixtureBidetParametrics().getConnectorPlacements()),
              "(0, -100, 150) +Y; (0, 0, 380) +Y");

    PlumbingFixtureSinkParametrics sink{.sinkType = 2, .width = 800};
    EXPECT_EQ(placementText(sink.getConnectorPlacements()), "(295, -135, -200) -Z");
    // Going to a share of 1 moves the drain by 400, half of the width of 800, from 295 to -105.
    // The drain point below uses another origin, as its x is 95 for the same bowl.
    sink.bowlShare = 1;
    EXPECT_EQ(placementText(sink.getConnectorPlacements()), "(-105, -135, -200) -Z");
    EXPECT_EQ(sink.getDrainPoint().x, 95);

    PlumbingFixtureShowerParametrics shower;
    EXPECT_EQ(placementText(shower.getConnectorPlacements()), "(-360, -90, 0) -Z");
    // Depth doesn't go below zero for a low tray: a rise of 100 gives 0, and one of 200 gives 60.
    shower.rise = 100;
    EXPECT_EQ(shower.getDepth(), 0);
    shower.rise = 200;
    EXPECT_EQ(shower.getDepth(), 60);

    // Each outlet kind reads its own fields. At the bottom the body's depth of 120 counts; at the
    // side the port is at the outlet's length of 200 and its depth of 80. A new floor drain has
    // its outlet at the side.
    PlumbingFixtureRoofDrainParametrics roofDrain{.bodyDepth = 120, .outletDepth = 80, .outletLength = 200};
    EXPECT_EQ(placementText(roofDrain.getConnectorPlacements()), "(0, 0, -120) -Z");
    roofDrain.outletKind = eOutletKind::Side;
    EXPECT_EQ(placementText(roofDrain.getConnectorPlacements()), "(200, 0, -80) +X");
    PlumbingFixtureFloorDrainParametrics floorDrain;
    EXPECT_EQ(placementText(floorDrain.getConnectorPlacements()), "(100, 0, -75) +X");
    floorDrain.outletKind = eOutletKind::Bottom;
    EXPECT_EQ(placementText(floorDrain.getConnectorPlacements()), "(0, 0, -115) -Z");

    // A bowl that is round by a radius of 30 within a triangle of 360 by 240 in front of the wall.
    PlumbingFixtureUrinalParametrics urinal;
    const auto offset = urinal.getOutletOffset();
    // The fatal check stops the test here, since the next lines read the optional.
    ASSERT_TRUE(offset);
    EXPECT_GT(*offset, 30);
    EXPECT_LT(*offset, urinal.depth);
    // A width of 59 is less than the bowl's diameter of 2 * 30 = 60, so no offset exists. The
    // record still gives both connectors, so callers of getOutletOffset have to handle an empty
    // result that getConnectorPlacements copes with by itself.
    urinal.width = 59;
    EXPECT_FALSE(urinal.getOutletOffset());
    EXPECT_EQ(placementText(urinal.getConnectorPlacements()), "(0, 0, 30) +Y; (0, 30, 505) +Y");
}

TEST(ConnectorPlacements, OfPumps)
{
    using Pump = MepEquipment2PumpParametrics;
    Pump pump;
    EXPECT_EQ(placementText(pump.getConnectors()), "(0, -145, 300) -Y; (0, 50, 495) +Z");

    pump.bodyLength = 400;
    pump.frameParams.height = 100;
    pump.nipple1 = {0, 3, Pump::eNippleFace::PlusZ, 50, 80, 20, 60};
    EXPECT_EQ(placementText(pump.getNipplePlacement(pump.nipple1)), "(-100, 50, 180) +Z");

    // Upright, the same nipple is at the upper end.
    pump.orientation = Pump::ePumpOrientation::Vertical;
    // The base lifts an upright pump: the same nipple is at 260 without it and at 460 with it,
    // while x and y stay.
    pump.hasBase = 0;
    EXPECT_EQ(placementText(pump.getNipplePlacement(pump.nipple1)), "(-20, 0, 260) +Z");
    pump.hasBase = 1;
    EXPECT_EQ(placementText(pump.getNipplePlacement(pump.nipple1)), "(-20, 0, 460) +Z");
    pump.nipple1.face = Pump::eNippleFace::PlusY;
    EXPECT_EQ(placementText(pump.getNipplePlacement(pump.nipple1)), "(-100, 80, 250) +Y");

    // The face is checked when a placement is computed, so a record with an unknown face can exist
    // and fails only in getConnectors.
    pump.nipple1.face = Pump::eNippleFace{6};
    EXPECT_THROW(pump.getConnectors(), std::runtime_error);
}

TEST(ConnectorPlacements, OfBoilers)
{
    using Boiler = MepEquipment2BoilerParametrics;
    using Mount = Boiler::eNippleMountPlacement;
    // The expected placements are in the order of the port numbers. Ports on the mounting side
    // share the width of 400 evenly: three ports are 400 / 4 = 100 apart, and two are 400 / 3 =
    // 133.33 apart. With the second circuit there are five at the top, in steps of 400 / 6 =
    // 66.67. Port 10 is at the top unless the others are mounted there; then it moves to the back
    // and points along +Y.
    const struct
    {
        const char* name;
        std::uint32_t type, extraPorts;
        Mount mount;
        std::vector<int> ports;
        const char* expected;
    } cases[] = {
        {"new",
         0,
         0,
         Mount::MountBottom,
         {2, 3, 8, 9, 10},
         "(300, 150, -25) -Z; (100, 150, -25) -Z; (200, 200, -25) -Z; (200, 150, -25) -Z; (200, 150, 725) +Z"},
        {"with a second circuit",
         0,
         1,
         Mount::MountTop,
         {2, 3, 6, 7, 8, 9, 10},
         "(266.67, 150, 725) +Z; (133.33, 150, 725) +Z; (66.67, 150, 725) +Z; (333.33, 150, 725) +Z; "
         "(200, 200, -25) -Z; (200, 150, 725) +Z; (200, 325, 550) +Y"},
        {"at the side",
         0,
         0,
         Mount::MountPlusX,
         {2, 3, 8, 9, 10},
         "(425, 150, 175) +X; (425, 150, 630) +X; (425, 150, 35) +X; (425, 150, 105) +X; (200, 150, 725) +Z"},
        {"type 1",
         1,
         0,
         Mount::MountBottom,
         {2, 3, 8},
         "(266.67, 150, -25) -Z; (133.33, 150, -25) -Z; (200, 200, -25) -Z"},
        {"type 2",
         2,
         1,
         Mount::MountBottom,
         {2, 3, 6, 7, 8, 10},
         "(240, 150, -25) -Z; (160, 150, -25) -Z; (80, 150, -25) -Z; (320, 150, -25) -Z; (200, 200, -25) -Z; "
         "(200, 150, 725) +Z"},
        {"type 3",
         3,
         0,
         Mount::MountMinusX,
         {0, 1, 2, 3, 8},
         "(-25, 150, 105) -X; (-25, 150, 630) -X; (-25, 150, 332.5) -X; (-25, 150, 192.5) -X; (-25, 150, 35) -X"},
    };
    for (const auto& row : cases) {
        // A new boiler for each row keeps the settings of one case out of the next.
        Boiler boiler;
        boiler.boilerType = row.type;
        boiler.hasExtraPorts = row.extraPorts;
        boiler.nippleMountPlacement = row.mount;
        EXPECT_EQ(boiler.getPresentPorts(), row.ports) << row.name;
        EXPECT_EQ(placementText(boiler.getConnectors()), row.expected) << row.name;
    }

    Boiler boiler;
    EXPECT_EQ(boiler.getPresentNippleDiameters(), (std::vector<double>{21, 21, 15, 21, 150}));
    // This flag swaps ports 2 and 3 for 0 and 1. They take over the same places, and the flag
    // isn't compared, so the record still equals a new one although its port numbers differ.
    boiler.usePorts01 = 1u;
    EXPECT_EQ(boiler.getPresentPorts(), (std::vector{0, 1, 8, 9, 10}));
    EXPECT_EQ(placementText(boiler.getConnectors()), placementText(Boiler().getConnectors()));
    EXPECT_EQ(boiler, Boiler());

    // The port data is kept by port number. Each port that is present needs an entry, and one
    // without it makes getConnectors throw.
    boiler.portParameters.erase(8);
    EXPECT_THROW(boiler.getConnectors(), std::runtime_error);
    boiler.nippleMountPlacement = Mount{4};
    EXPECT_THROW(boiler.getConnectors(), std::runtime_error);
}

TEST(ConnectorPlacements, OfOtherPipeEquipment)
{
    MepEquipment2FaucetParametrics faucet;
    EXPECT_EQ(placementText(faucet.getConnectors()), "(-12.5, 0, 0) -Z; (12.5, 0, 0) -Z");
    faucet.faucetType = 1;
    EXPECT_EQ(placementText(faucet.getConnectors()), "(0, 0, 0) -Z; (150, 0, 0) -Z");
    faucet.mounting = 2;
    EXPECT_EQ(placementText(faucet.getConnectors()), "(0, 60, 0) +Y; (150, 60, 0) +Y");

    // The length follows from the outlets: three of them give 2 * 50 + 2 * 100 = 300, where the
    // second connector is. The outlets come after both ends in the list, at 50, 150 and 250.
    MepEquipment2ManifoldParametrics manifold{.endOffset = 50, .outletSpacing = 100, .outletDepth = 40};
    EXPECT_EQ(placementText(manifold.getConnectors()),
              "(0, 0, 0) -Y; (0, 300, 0) +Y; (0, 50, -40) -Z; (0, 150, -40) -Z; (0, 250, -40) -Z");
    // With no outlets there is no length to work out, so zero is refused.
    manifold.outletNumber = 0;
    EXPECT_THROW(manifold.getConnectors(), std::runtime_error);

    EXPECT_EQ(placementText(MepEquipment2WashingMachineParametrics{.width = 600, .depth = 500}.getConnectors()),
              "(-60, 250, 765) +Y; (60, 250, 765) +Y; (0, 250, 85) +Y");
    EXPECT_EQ(placementText(MepEquipment2ExpansionVesselParametrics().getConnectors()), "(0, 0, -25) -Z");
    EXPECT_EQ(placementText(MepEquipment2PlateHeatExchangerParametrics().getConnectors()),
              "(650, 75, 850) +X; (650, 75, 200) +X; (650, 225, 850) +X; (650, 225, 200) +X");

    using Radiator = MepEquipment2RadiatorParametrics;
    // The value 7 is accepted here and gives a port that points down. Not all enum values written
    // as numbers in these tests are meant to fail.
    Radiator radiator{.side1 = Radiator::eSide{7}, .side2 = Radiator::eSide::PlusX};
    EXPECT_EQ(placementText(radiator.getConnectors()), "(750, 50, -25) -Z; (825, 50, 100) +X");

    using Towel = MepEquipment2TowelRadiatorParametrics;
    Towel towel{.width = 500, .depth = 30, .nippleLength = 40, .connectionSpacing = 300};
    // With no direction given, the record chooses it by the side: the first port is a source at
    // the left side and a sink at the other three. A direction left in the port would hide that
    // choice.
    towel.port.oFlowDirection.reset();
    const struct
    {
        Towel::eTowelRadiatorConnection side;
        const char* expected;
        eFlowDirection first;
    } towels[] = {
        {Towel::eTowelRadiatorConnection::LeftSide, "(-40, 15, 0) -X; (-40, 15, 300) -X", eFlowDirection::Source},
        {Towel::eTowelRadiatorConnection::Bottom, "(100, 15, -40) -Z; (400, 15, -40) -Z", eFlowDirection::Sink},
        {Towel::eTowelRadiatorConnection::Top, "(100, 15, 840) +Z; (400, 15, 840) +Z", eFlowDirection::Sink},
        {Towel::eTowelRadiatorConnection::Back, "(100, 55, 0) +Y; (400, 55, 0) +Y", eFlowDirection::Sink},
    };
    // Two ports 300 apart are centred in the width of 500, at (500 - 300) / 2 = 100 and at 400. At
    // the left side the distance runs upwards from 0. The back port is at half the depth plus the
    // nipple, 15 + 40 = 55.
    for (const auto& row : towels) {
        towel.connectionSide = row.side;
        const auto connectors = towel.getConnectors();
        EXPECT_EQ(placementText(connectors), row.expected);
        EXPECT_EQ(std::get<PipePortParameters>(connectors[0].portParameters).oFlowDirection, row.first) << row.expected;
    }
    towel.connectionSide = Towel::eTowelRadiatorConnection{5};
    EXPECT_THROW(towel.getConnectors(), std::runtime_error);
}

TEST(ConnectorPlacements, OfAirTerminals)
{
    using Terminal = AirEquipmentAirTerminalParametrics;
    Terminal terminal;
    EXPECT_EQ(placementText(terminal.getConnectorPlacements()), "(0, 0, 125) +Z");

    // The sizes and offsets all differ, so that a mix-up of axes shows in the text. At the top the
    // nipple is at 50 + 200 = 250. On +X it is at 100 + 400 / 2 = 300, with the first offset along
    // Y and the second added to the middle height: 50 + 100 - 20 = 130.
    terminal.oPlenum = {.sizeX = 400,
                        .sizeY = 300,
                        .sizeZ = 200,
                        .centerX = 100,
                        .elevation = 50,
                        .nippleOffset1 = 30,
                        .nippleOffset2 = -20};
    using Position = Terminal::ePlenumNipplePosition;
    const std::pair<Position, const char*> positions[] = {
        {Position::Top, "(30, -20, 250) +Z"},     {Position::PlusX, "(300, 30, 130) +X"},
        {Position::MinusX, "(-100, 30, 130) -X"}, {Position::MinusY, "(30, -150, 130) -Y"},
        {Position::PlusY, "(30, 150, 130) +Y"},
    };
    for (const auto& [position, expected] : positions) {
        terminal.oPlenum->nipplePosition = position;
        EXPECT_EQ(placementText(terminal.getNipplePlacement()), expected);
    }
    terminal.oPlenum->nipplePosition = Position{5};
    EXPECT_THROW(terminal.getConnectorPlacements(), std::runtime_error);
}

TEST(ConnectorPlacements, OfRangehoodsAndFans)
{
    using Hood = AirEquipmentRangehoodParametrics;
    const MbRect section(-50, -50, 50, 50);
    Hood hood;
    EXPECT_EQ(placementText(hood.getConnectors()), "(900, 0, 500) +Z; (100, 0, 500) +Z");
    hood.mountType = Hood::eMountType::TwoSided;
    // An odd number of nipples can't be split evenly between the two sides: the +X side takes two,
    // at y of 250 and -250, and the other takes one in the middle.
    hood.supplyNippleCount = 3;
    EXPECT_EQ(placementText(hood.getSupplyPlacements(section)),
              "(400, 250, 500) +Z; (400, -250, 500) +Z; (-400, 0, 500) +Z");
    // An air mode switches off the nipples of the other kind. The answer is then an empty list and
    // not an exception, whatever the nipple count says.
    hood.airMode = Hood::eRangehoodAirMode::SupplyOnly;
    EXPECT_TRUE(hood.getExhaustPlacements(section).empty());
    hood.airMode = Hood::eRangehoodAirMode::ExhaustOnly;
    EXPECT_TRUE(hood.getSupplyPlacements(section).empty());
    EXPECT_EQ(placementText(hood.getExhaustPlacements(section)), "(0, 0, 500) +Z");

    VoluteFanParametrics volute;
    EXPECT_EQ(placementText(volute.getConnectors()), "(0, -160, 410) -Y; (-200, 0, 650) +Z");
    // The outlet turns about the inlet's axis at height 410. Relative to it the outlet starts at
    // (-200, 240) in X and Z; the other hand mirrors it to (200, 240), and 90 degrees turn that
    // into (-240, 200), which is height 610. The inlet doesn't move.
    volute.hand = 2;
    volute.rotationAngle = 90;
    EXPECT_EQ(placementText(volute.getConnectors()), "(0, -160, 410) -Y; (-240, 0, 610) -X");

    // The duct reaches down from the top of the base: 300 - 500 = -200.
    RoofFanParametrics roofFan{.oBase = RoofFanParametrics::Base{0, 0, 300}, .ductDepth = 500};
    EXPECT_EQ(placementText(roofFan.getConnectors()), "(0, 0, -200) -Z");
}

TEST(AirHandlingUnit, PlacesItsNipples)
{
    using Unit = AirEquipmentAirHandlingUnitParametrics;
    using Position = Unit::eNipplePosition;
    Unit unit;
    // This is the place on the casing. The connectors below are 30 further out, at the nipple's
    // end.
    EXPECT_EQ(placementText(unit.getNipplePlacement(0)), "(0, -1250, 650) -Y");
    EXPECT_EQ(placementText(unit.getConnectors()),
              "(0, -1280, 650) -Y; (0, 1280, 1650) +Y; (0, 1280, 650) +Y; (0, -1280, 1650) -Y");

    // The nipple moves into the second section, and that section is shifted by 100 along Y. The
    // front is therefore at -1250 + 100 = -1150 and the back at 1350.
    unit.setNippleSection(0, 1);
    unit.setSecondSectionOffset(100);
    const std::pair<Position, const char*> positions[] = {
        {Position::Top, "(-200, -950, 2150) +Z"},    {Position::Bottom, "(-200, -950, 1150) -Z"},
        {Position::Left, "(-500, -950, 1850) -X"},   {Position::Right, "(500, -950, 1850) +X"},
        {Position::Front, "(-200, -1150, 1850) -Y"}, {Position::Back, "(-200, 1350, 1850) +Y"},
    };
    for (const auto& [position, expected] : positions) {
        // The last three values are measured from the section's left, front and bottom: -500 + 300
        // = -200, -1150 + 200 = -950 and 1150 + 700 = 1850. The face replaces one of the three
        // coordinates, and the other two stay the same in all six rows.
        unit.setNipple(0, {30, position, 200, 300, 700});
        EXPECT_EQ(placementText(unit.getNipplePlacement(0)), expected);
    }

    for (const int number : {-1, 4})
        EXPECT_THROW(unit.getNipple(number), std::runtime_error);

    unit = constructOneSection(Unit::eUnitType::Exhaust);
    EXPECT_EQ(placementText(unit.getConnectors()), "(0, -1280, 650) -Y; (0, 1280, 650) +Y");
    // A unit of one section for a single air stream has two nipples, and asking for data of a
    // second section throws. Check the layout before using these getters.
    EXPECT_THROW(unit.getNipple(3), std::runtime_error);
    EXPECT_THROW(unit.getNippleSection(0), std::runtime_error);
    EXPECT_THROW(unit.getSectionParams2(), std::runtime_error);
    // One section with heat recovery has all four nipples, stacked at heights 400 and 900 in the
    // same casing.
    unit = constructOneSectionHeatRecovery();
    EXPECT_EQ(placementText(unit.getConnectors()),
              "(0, -1280, 400) -Y; (0, 1280, 900) +Y; (0, 1280, 400) +Y; (0, -1280, 900) -Y");
}

TEST(AirHandlingUnit, GivesItsPortsTheirAir)
{
    using Unit = AirEquipmentAirHandlingUnitParametrics;
    const std::vector supplyAndExhaust{eSystemType::SupplyAir, eSystemType::SupplyAir, eSystemType::ExhaustAir,
                                       eSystemType::ExhaustAir};
    const std::pair<Unit, std::vector<eSystemType>> cases[] = {
        {Unit(), supplyAndExhaust},
        {constructOneSectionHeatRecovery(), supplyAndExhaust},
        {constructOneSection(Unit::eUnitType::Supply), {eSystemType::SupplyAir, eSystemType::SupplyAir}},
        {constructOneSection(Unit::eUnitType::Exhaust), {eSystemType::ExhaustAir, eSystemType::ExhaustAir}},
    };
    for (const auto& [unit, systems] : cases) {
        std::vector<eSystemType> found;
        for (const Connector& connector : unit.getConnectors()) {
            const auto& port = std::get<AirPortParameters>(connector.portParameters);
            EXPECT_EQ(port.channelGeometry, ChannelGeometry(RectSides{800, 400}));
            // The number of systems found so far is the index of the current port. Ports come in
            // pairs, with the sink before the source.
            EXPECT_EQ(port.oFlowDirection, found.size() % 2 == 0 ? eFlowDirection::Sink : eFlowDirection::Source);
            found.push_back(port.systemType);
        }
        EXPECT_EQ(found, systems);
    }

    const std::vector<AirPort> ports = connectorsToAirPorts(Unit().getConnectors());
    for (int nipple = 0; nipple < 4; ++nipple)
        EXPECT_EQ(Unit().findNippleConnector(nipple, ports)->placement, ports[nipple].first);
    // The port at index 0 is where the exhaust unit's first nipple is, but it carries supply air.
    // The exhaust sink, index 2, is left out of the list, so nothing is found: an equal place
    // alone isn't enough.
    EXPECT_FALSE(constructOneSection(Unit::eUnitType::Exhaust).findNippleConnector(0, {ports[0], ports[1], ports[3]}));
}

TEST(Parametrics, CompareAsEachFieldSays)
{
    constexpr double little = 1e-7;
    // The record is taken by value, so the lambda can keep an unchanged copy and compare the
    // changed one with it.
    const auto differ = []<class Record>(Record record, auto change) {
        const Record original = record;
        change(record);
        return !(record == original);
    };
    // clang-format off
    EXPECT_FALSE(differ(PipeAccessoryValveParametrics(), [](auto& valve) { valve.length = valve.length + little; }));
    EXPECT_TRUE(differ(PipeAccessoryValveParametrics(), [](auto& valve) { valve.length = valve.length + 0.01; }));
    // The bend's angle is compared exactly, so even 1e-7 counts, whereas the lengths above and the
    // tee's angle below allow for such a small difference. Which rule applies depends on the field
    // and not on the record.
    EXPECT_TRUE(differ(PipeComponentBendParametrics(), [](auto& bend) { bend.angle += little; }));
    EXPECT_FALSE(differ(PipeComponentTeeParametrics(), [](auto& tee) { tee.firstPortAngle = tee.firstPortAngle + little; }));
    // The tolerance of this angle is wider: 5e-6 away from the default of 135 is still equal.
    EXPECT_FALSE(differ(PipeAccessoryStrainerParametrics(), [](auto& strainer) { strainer.drainAngle = 135 + 5e-6; }));
    EXPECT_FALSE(differ(AirAccessoryDuctHeaterParametrics(), [](auto& heater) { heater.inletNippleLength = Length(1); }));
    // A shift of 0 isn't the same as no shift: an optional that holds zero differs from an empty
    // one.
    EXPECT_TRUE(differ(AirAccessorySilencerParametrics(), [](auto& silencer) { silencer.oNippleShift = 0; }));
    EXPECT_FALSE(differ(PlumbingFixtureToiletPanParametrics(), [](auto& pan) { pan.supplyDiameter = Length(50); }));
    EXPECT_FALSE(differ(AirEquipmentAntiDowndraftCowlParametrics(), [](auto& cowl) { cowl.dimension1 = 270 + little; }));
    // Two dimensions of the same record follow different rules: the first tolerates 1e-7 and the
    // third doesn't.
    EXPECT_TRUE(differ(AirEquipmentAntiDowndraftCowlParametrics(), [](auto& cowl) { cowl.dimension3 = 70 + little; }));
    EXPECT_TRUE(differ(MepEquipment2PumpParametrics(), [](auto& pump) { pump.frameParams.dimensions[0] = 1; }));
    EXPECT_TRUE(differ(PlumbingFixtureNonparametricWashBasinParametrics(), [](auto& basin) { basin.basinType = L""; }));
    EXPECT_FALSE(differ(PlumbingFixtureNonparametricFloorDrainParametrics(), [](auto& drain) { drain.coverLength = std::optional(Length(1)); }));

    // A unit's type and layout don't count, nor does an offset across its nipple's face.
    using Unit = AirEquipmentAirHandlingUnitParametrics;
    EXPECT_FALSE(differ(Unit(), [](auto& unit) { unit.nipples[0].offsetY = 7; }));
    EXPECT_TRUE(differ(Unit(), [](auto& unit) { unit.nipples[0].offsetX = 7; }));
    EXPECT_TRUE(differ(Unit(), [](auto& unit) { unit.oSectionParams2.reset(); }));
    EXPECT_FALSE(differ(constructOneSection(Unit::eUnitType::Supply), [](auto& unit) { unit.unitType = Unit::eUnitType::Exhaust; }));
    // clang-format on

    EXPECT_FALSE(PipeAccessoryParametrics(PipeAccessoryWaterMeterParametrics()) ==
                 PipeAccessoryParametrics(PipeAccessoryHeatMeterParametrics()));
}
