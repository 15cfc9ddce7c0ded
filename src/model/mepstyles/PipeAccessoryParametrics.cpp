/*
 * Works out where pipes join each accessory, as a list of points with the directions the
 * connectors face. The control, relief and bypass valves share one helper, which lists the inlet,
 * then the outlet, then a third port that points down. The ball valve has a switch of its own
 * because its side port lies in the XY plane. Gauges and air release valves have one connector,
 * and the option that places it also picks their rotation placement.
 */
#include "model/mepstyles/PipeAccessoryParametrics.h"

#include "base/Assertion.h"

#include <numbers>

namespace aec {

namespace {

const MbVector3D X = MbVector3D::xAxis, Y = MbVector3D::yAxis, Z = MbVector3D::zAxis;

// The inlet of an angled valve is below, and so is the third port of one that has it.
Placements placeValvePorts(eValveForm form, double inletLength, double outletLength, double thirdPortLength)
{
    switch (form) {
    case eValveForm::Straight:
        return placeInRun(inletLength, outletLength);
    case eValveForm::Angled:
        return {{{0, 0, -inletLength}, -Z}, {{outletLength, 0, 0}, X}};
    case eValveForm::ThreePort:
        return {{{-inletLength, 0, 0}, -X}, {{outletLength, 0, 0}, X}, {{0, 0, -thirdPortLength}, -Z}};
    }
    AEC_FAIL("Missed enum");
}

} // namespace

Placements PipeAccessoryBallValveParametrics::getConnectorPlacements() const
{
    switch (ballValveType) {
    case eValveForm::Straight:
        return placeInRun(length / 2, length / 2);
    case eValveForm::Angled:
        // The angled form ignores length and uses its own two lengths, 30 and 30 by default.
        return {{{angledLengthX, 0, 0}, X}, {{0, -angledLengthY, 0}, -Y}};
    case eValveForm::ThreePort:
        return {{{-length / 2, 0, 0}, -X}, {{length / 2, 0, 0}, X}, {{0, -length / 2, 0}, -Y}};
    }
    AEC_FAIL("Unknown BallValveType");
}

Placements PipeAccessoryStrainerParametrics::getConnectorPlacements() const
{
    Placements placements = placeInRun(inletLength, outletLength);
    if (hasDrainPort) {
        const double a = drainAngle * std::numbers::pi / 180;
        // The angle opens from the inlet's direction, -X, through straight down at 90. The default
        // of 135 gives about (0.71, 0, -0.71), so a drain of length 30 ends near (21.2, 0, -21.2),
        // leaning towards the outlet.
        const MbVector3D direction(-std::cos(a), 0, -std::sin(a));
        placements.emplace_back(MbCartPoint3D() + direction * drainLength, direction);
    }
    return placements;
}

Placements PipeAccessoryControlValveParametrics::getConnectorPlacements() const
{
    return placeValvePorts(valveForm, inletLength, outletLength, thirdPortLength);
}

Placements PipeAccessoryPressureReliefValveParametrics::getConnectorPlacements() const
{
    // This has to come before the helper, which accepts three ports and would put the third at the
    // origin, given the length of 0 passed below.
    if (reliefConfiguration != eValveForm::Straight && reliefConfiguration != eValveForm::Angled)
        AEC_FAIL("Unknown relief configuration");
    return placeValvePorts(reliefConfiguration, inletLength, outletLength, 0);
}

Placements PipeAccessoryAirReleaseValveParametrics::getConnectorPlacements() const
{
    switch (flapType) {
    case eFlapType::ConnectorBelow:
        return {{MbCartPoint3D(), -Z}};
    case eFlapType::ConnectorAtSide:
        // By default 46 / 2 + 12 = 35 from the origin.
        return {{{length / 2 + outletLength, 0, 0}, X}};
    }
    AEC_FAIL("unknown flap type");
}

MbPlacement3D PipeAccessoryAirReleaseValveParametrics::getRotationPlacement() const
{
    return flapType == eFlapType::ConnectorAtSide ? MbPlacement3D::global : standingOnPipe();
}

Placements PipeAccessoryBypassValveParametrics::getConnectorPlacements() const
{
    return placeValvePorts(valveForm, inletLength, outletLength, thirdPortLength);
}

Placements PipeAccessoryManometerParametrics::getConnectorPlacements() const
{
    // Any kind but AtSide points down, so an unnamed number is no failure here.
    return {{MbCartPoint3D(), connectionKind == eConnectionKind::AtSide ? X : -Z}};
}

MbPlacement3D PipeAccessoryManometerParametrics::getRotationPlacement() const
{
    return connectionKind == eConnectionKind::AtSide ? MbPlacement3D::global : standingOnPipe();
}

} // namespace aec
