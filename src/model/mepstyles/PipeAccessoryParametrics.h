/*
 * Holds the dimensions of each kind of pipe accessory as plain values and turns them into
 * connector positions. The records declare no virtual functions: they answer the same questions
 * through equal member names, and the variant at the end ties them together. A record that
 * declares no isRotatable or getRotationPlacement gives no answer of its own to that question. The
 * variant compares the kind first and the fields after it, so records of different kinds are
 * unequal even when their numbers agree.
 */
#pragma once

#include "model/mepstyles/ParameterTypes.h"

// The valves, meters and gauges of pipes. The pipe runs along X, from the inlet on the negative side to the outlet; Z
// is up. Dimensions and options that have only a number are the host's own: it draws the body by them.
namespace aec {

// The ball, control, relief and bypass valves share these numbers, so a reordering must keep them.
// The underlying type can hold other numbers too, which is why the switches over this type end in
// a failure.
enum class eValveForm : std::uint32_t
{
    Straight = 0,
    Angled = 1,
    ThreePort = 2
};

// Adds no dimensions to its base. It can't be rotated whatever it holds, so the answer is static.
struct PipeAccessoryOtherParametrics : BodyParametrics
{
    static bool isRotatable() { return false; }
};

// The connectors are centred on the origin: the default length of 60 gives 30 to either side. The
// control type and the numbered dimensions don't move them.
struct PipeAccessoryValveParametrics
{
    Length length = 60;
    Length dimension1 = 40;
    std::uint32_t controlType = 0;
    Length dimension2 = 20;
    Length dimension3 = 60;
    Length dimension4 = 60;
    Length dimension5 = 50;
    Length dimension6 = 20;
    Length dimension7 = 20;
    Length dimension8 = 20;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const PipeAccessoryValveParametrics&) const = default;
};

// The form decides which lengths count. Straight and three-port valves use half of length for each
// port, 30 by default, while an angled one uses angledLengthX and angledLengthY and leaves length
// unread. All of them are compared in every form, so two valves can differ by a length that moves
// no connector.
struct PipeAccessoryBallValveParametrics
{
    eValveForm ballValveType = eValveForm::Straight;
    Length dimension1 = 20;
    Length length = 60;
    Length angledLengthX = 30;
    Length angledLengthY = 30;
    Length dimension2 = 40;
    Length dimension3 = 30;
    Length dimension4 = 20;
    std::uint32_t option1 = 1;
    std::uint32_t controlType = 0;
    Length dimension5 = 60;
    Length dimension6 = 60;
    Length dimension7 = 60;
    Length dimension8 = 60;
    Length dimension9 = 45;
    std::uint32_t option2 = 0;
    Length dimension10 = 50;
    Length dimension11 = 15;

    Placements getConnectorPlacements() const; // in the XY plane
    bool isRotatable() const { return ballValveType == eValveForm::Straight; }
    bool operator==(const PipeAccessoryBallValveParametrics&) const = default;
};

// The origin stays in the middle: a length greater by 10 moves each connector by 5.
struct PipeAccessoryCheckValveParametrics
{
    Length dimension1 = 20;
    Length length = 60;
    Length dimension2 = 20;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const PipeAccessoryCheckValveParametrics&) const = default;
};

// Inlet and outlet are measured from the origin separately, so the body needn't be symmetrical.
// The drain's angle and length place a connector only while hasDrainPort is set, yet they are
// compared either way.
struct PipeAccessoryStrainerParametrics
{
    // This adds the third connector and also ends the rotation, so switching it changes both
    // answers.
    bool hasDrainPort = false;
    Length dimension1 = 20;
    Length inletLength = 30;
    Length outletLength = 30;
    Angle drainAngle = 135; // from the inlet, downwards
    Length drainLength = 30;
    Length dimension2 = 20;

    Placements getConnectorPlacements() const; // the drain is the third
    bool isRotatable() const { return !hasDrainPort; }
    bool operator==(const PipeAccessoryStrainerParametrics&) const = default;
};

// The default length of 160 puts the connectors 80 from the origin. The heat meter inherits this
// record, so a change here reaches both.
struct PipeAccessoryWaterMeterParametrics
{
    Length connectionDiameter = 20;
    Length length = 160;
    Length dimension2 = 70;
    Length dimension3 = 70;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const PipeAccessoryWaterMeterParametrics&) const = default;
};

// In the angled form inletLength is measured down from the origin, in the others back along X. The
// third length counts only with three ports.
struct PipeAccessoryControlValveParametrics
{
    eValveForm valveForm = eValveForm::Straight;
    std::uint32_t controlType = 0;
    Length dimension1 = 25;
    Length inletLength = 33;
    Length outletLength = 33;
    Length thirdPortLength = 33;
    Length dimension2 = 70;
    Length dimension3 = 80;
    Length dimension4 = 60;
    Length dimension5 = 60;
    Length dimension6 = 60;

    Placements getConnectorPlacements() const;
    bool isRotatable() const { return valveForm == eValveForm::Straight; }
    bool operator==(const PipeAccessoryControlValveParametrics&) const = default;
};

// There is no third length to store, since getConnectorPlacements refuses the three-port form. By
// default the inlet is 45 below the origin and the outlet 33 along X.
struct PipeAccessoryPressureReliefValveParametrics
{
    std::uint32_t option1 = 0;
    eValveForm reliefConfiguration = eValveForm::Angled; // never with three ports
    Length dimension1 = 25;
    Length dimension2 = 25;
    Length inletLength = 45;
    Length outletLength = 33;
    Length dimension3 = 40;
    Length dimension4 = 70;

    Placements getConnectorPlacements() const;
    bool isRotatable() const { return reliefConfiguration == eValveForm::Straight; }
    bool operator==(const PipeAccessoryPressureReliefValveParametrics&) const = default;
};

// This is also the base of the globe valve, which takes its fields and defaults from here.
struct PipeAccessoryBalancingValveParametrics
{
    Length dimension1 = 25;
    Length dimension2 = 30;
    Length inletLength = 33;
    Length outletLength = 33;
    Length dimension3 = 70;
    Length dimension4 = 80;
    Length dimension5 = 60;
    Length dimension6 = 60;
    Length dimension7 = 60;
    Length dimension8 = 44;
    std::uint32_t option1 = 0;
    std::uint32_t controlType = 0;

    Placements getConnectorPlacements() const { return placeInRun(inletLength, outletLength); }
    bool operator==(const PipeAccessoryBalancingValveParametrics&) const = default;
};

// A type of its own without new fields, so that the variant can tell a globe valve from a
// balancing valve with the same numbers. It compares by the operator of its base, which sees the
// base's fields only: a field added here would be left out until this struct declares an operator
// too.
struct PipeAccessoryGlobeValveParametrics : PipeAccessoryBalancingValveParametrics
{};

// Only inletLength and outletLength place the connectors, which are 33 + 33 = 66 apart by default.
struct PipeAccessoryPressureReducingValveParametrics
{
    Length dimension1 = 25;
    Length inletLength = 33;
    Length outletLength = 33;
    Length dimension2 = 40;
    Length dimension3 = 20;
    Length dimension4 = 70;
    Length dimension5 = 20;
    Length dimension6 = 10;
    Length dimension7 = 60;

    Placements getConnectorPlacements() const { return placeInRun(inletLength, outletLength); }
    bool operator==(const PipeAccessoryPressureReducingValveParametrics&) const = default;
};

// It has a single connector. flapType decides both where that is and how the body is set on the
// pipe, so the two methods must keep testing the same value. Below, the connector is at the origin
// and neither length nor outletLength counts.
struct PipeAccessoryAirReleaseValveParametrics
{
    // Another number has no fallback here, unlike in the manometer: getConnectorPlacements fails
    // on it.
    enum class eFlapType : std::uint32_t
    {
        ConnectorBelow = 0,
        ConnectorAtSide = 1
    };

    std::uint32_t option1 = 1;
    eFlapType flapType = eFlapType::ConnectorBelow;
    Length dimension1 = 70;
    Length length = 46;
    Length dimension2 = 25;
    Length outletLength = 12;

    Placements getConnectorPlacements() const;
    MbPlacement3D getRotationPlacement() const;
    bool operator==(const PipeAccessoryAirReleaseValveParametrics&) const = default;
};

// Each end has its own length, so the origin is in the middle only while they are equal, as the
// defaults of 55 are.
struct PipeAccessorySystemFillingValveParametrics
{
    Length dimension1 = 25;
    Length dimension2 = 50;
    Length inletLength = 55;
    Length outletLength = 55;
    Length dimension3 = 82;
    Length dimension4 = 68;

    Placements getConnectorPlacements() const { return placeInRun(inletLength, outletLength); }
    bool operator==(const PipeAccessorySystemFillingValveParametrics&) const = default;
};

// The ports are laid out as in the control valve. The third length is declared before that of the
// outlet, so an initialisation by position has to follow this order.
struct PipeAccessoryBypassValveParametrics
{
    eValveForm valveForm = eValveForm::Straight;
    Length dimension1 = 25;
    Length inletLength = 33;
    Length thirdPortLength = 33;
    Length outletLength = 33;
    Length dimension2 = 70;

    Placements getConnectorPlacements() const;
    bool isRotatable() const { return valveForm == eValveForm::Straight; }
    bool operator==(const PipeAccessoryBypassValveParametrics&) const = default;
};

// The connector stays at the origin in both kinds, and only its direction changes, down or along
// X. No dimension moves it.
struct PipeAccessoryManometerParametrics
{
    // The number 0 has no name and counts as Below, because both methods test for AtSide alone.
    enum class eConnectionKind : std::uint32_t
    {
        Below = 1, // and any other number
        AtSide = 2
    };

    Length dimension1 = 100;
    Length dimension2 = 20;
    Length dimension3 = 14;
    Length dimension4 = 15;
    std::uint32_t option1 = 0;
    std::uint32_t option2 = 1;
    Length dimension5 = 50;
    eConnectionKind connectionKind = eConnectionKind::Below;
    Length dimension6 = 360;
    Length dimension7 = 200;
    Length dimension8 = 200;
    std::uint32_t option3 = 1;
    Length dimension9 = 20;
    Length dimension10 = 30;

    Placements getConnectorPlacements() const;
    MbPlacement3D getRotationPlacement() const;
    bool operator==(const PipeAccessoryManometerParametrics&) const = default;
};

// As with the globe valve, a separate type that lets the variant tell two kinds apart, compared by
// the operator of its base.
struct PipeAccessoryHeatMeterParametrics : PipeAccessoryWaterMeterParametrics
{};

// The connectors are the default length of 45 apart, and the larger dimensions have no effect on
// them.
struct PipeAccessoryButterflyValveParametrics
{
    Length dimension1 = 120;
    Length length = 45;
    Length dimension2 = 140;
    std::uint32_t controlType = 0;
    Length dimension3 = 80;
    Length dimension4 = 100;
    Length dimension5 = 60;
    Length dimension6 = 148;
    Length dimension7 = 100;
    Length dimension8 = 180;
    Length dimension9 = 60;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const PipeAccessoryButterflyValveParametrics&) const = default;
};

// No option changes the connector or the stance, so both methods are static and need no record.
// The result is that of a manometer connected from below.
struct PipeAccessoryThermometerParametrics
{
    Length dimension1 = 50;
    Length dimension2 = 20;
    Length dimension3 = 14;
    Length dimension4 = 20;
    std::uint32_t option1 = 0;
    std::uint32_t option2 = 1;
    Length dimension5 = 20;
    Length dimension6 = 30;

    static Placements getConnectorPlacements() { return {{MbCartPoint3D(), -MbVector3D::zAxis}}; }
    static MbPlacement3D getRotationPlacement() { return standingOnPipe(); }
    bool operator==(const PipeAccessoryThermometerParametrics&) const = default;
};

// The order is the host's.
using PipeAccessoryParametrics = std::variant<
    PipeAccessoryOtherParametrics, PipeAccessoryValveParametrics, PipeAccessoryBallValveParametrics,
    PipeAccessoryCheckValveParametrics, PipeAccessoryStrainerParametrics, PipeAccessoryWaterMeterParametrics,
    PipeAccessoryControlValveParametrics, PipeAccessoryPressureReliefValveParametrics,
    PipeAccessoryBalancingValveParametrics, PipeAccessoryGlobeValveParametrics,
    PipeAccessoryPressureReducingValveParametrics, PipeAccessoryAirReleaseValveParametrics,
    PipeAccessorySystemFillingValveParametrics, PipeAccessoryBypassValveParametrics, PipeAccessoryManometerParametrics,
    PipeAccessoryHeatMeterParametrics, PipeAccessoryButterflyValveParametrics, PipeAccessoryThermometerParametrics>;

} // namespace aec
