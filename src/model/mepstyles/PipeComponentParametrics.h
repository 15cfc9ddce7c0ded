/*
 * Describes pipe fittings by their dimensions and derives the connectors from them. Angles are in
 * degrees, with 180 on the inlet side of a straight run and 0 on the outlet side. The connectors
 * stay in the XY plane, except that an eccentric reducer shifts its outlet along Z. The variant at
 * the end joins the kinds, which share member names but no virtual functions.
 */
#pragma once

#include "model/mepstyles/ParameterTypes.h"

// The fittings of pipes. The run lies along X, branches in the XY plane, Z is up. Dimensions that have only a number
// are the host's own. Only tees compare within tolerances.
namespace aec {

struct PipeComponentOtherParametrics : BodyParametrics
{
    static bool isRotatable() { return false; }
};

struct PipeComponentBendParametrics
{
    double diameter = 20;
    double firstLegLength = 30;
    double secondLegLength = 30;
    double dimension2 = 30;
    double angle = 90; // degrees by which the pipe turns

    Placements getConnectorPlacements() const
    {
        // The first leg lies opposite to the direction of flow, hence the 180. A turn of 90 gives
        // 270 and 0, and a turn of 0 gives 180 and 0, a straight pipe.
        return {placeAtAngle(firstLegLength, angle + 180), placeAtAngle(secondLegLength, 0)};
    }
    static bool isRotatable() { return false; }
    bool operator==(const PipeComponentBendParametrics&) const = default;
};

struct PipeComponentTeeParametrics
{
    Length mainDiameter = 20;
    Length branchDiameter = 20;
    // The lengths are declared from the third port to the first, the reverse of the order in which
    // the connectors are returned.
    Length thirdPortLength = 30;
    Length secondPortLength = 30;
    Length firstPortLength = 30;
    Angle secondPortAngle = 90; // of the branch
    Angle firstPortAngle = 180;

    Placements getConnectorPlacements() const
    {
        // By default the angles are 360, 270 and 180: the first and third ports form the run and
        // the second is the branch.
        return {placeAtAngle(firstPortLength, firstPortAngle + 180),
                placeAtAngle(secondPortLength, secondPortAngle + 180), placeAtAngle(thirdPortLength, 180)};
    }
    static bool isRotatable() { return false; }
    bool operator==(const PipeComponentTeeParametrics&) const = default;
};

struct PipeComponentReducerParametrics
{
    bool isEccentric = false; // the tops are level
    double inletDiameter = 25;
    double outletDiameter = 20;
    double inletLength = 10;
    double transitionLength = 30;
    double outletLength = 10;

    Placements getConnectorPlacements() const;
    // Only the eccentric form can be rotated, the opposite of the valves, where it is the straight
    // one.
    bool isRotatable() const { return isEccentric; }
    bool operator==(const PipeComponentReducerParametrics&) const = default;
};

// The origin is in the middle, so the default length of 30 gives 15 to either side.
struct PipeComponentCouplingParametrics
{
    double diameter = 20;
    double length = 30;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    static bool isRotatable() { return false; }
    bool operator==(const PipeComponentCouplingParametrics&) const = default;
};

// A pipe that steps over another one.
struct PipeComponentCrossingParametrics
{
    bool isStraight = false;
    double diameter = 20;
    double inletLength = 20;
    double outletLength = 20;
    double length = 160;
    double height = 33;

    Placements getConnectorPlacements() const // the step is in the middle between the straight ends
    {
        // Half of the step is (length - inletLength - outletLength) / 2, and adding inletLength
        // gives this. An inlet of 40 with the other defaults gives 90 here and 70 for the outlet,
        // with the step's middle at the origin.
        const double inlet = (length + inletLength - outletLength) / 2;
        return placeInRun(inlet, length - inlet);
    }
    bool operator==(const PipeComponentCrossingParametrics&) const = default;
};

// The only connector is at the origin whatever the dimensions, so the placements are static.
struct PipeComponentCapParametrics
{
    double diameter = 20;
    double dimension2 = 22;

    static Placements getConnectorPlacements() { return {placeAtAngle(0, 180)}; }
    static bool isRotatable() { return false; }
    bool operator==(const PipeComponentCapParametrics&) const = default;
};

struct PipeComponentCrossParametrics
{
    double mainDiameter = 20;
    double firstBranchDiameter = 20;
    double secondBranchDiameter = 20;
    // The length of the second port is declared last, so an initialisation by position must not
    // follow the order of the ports.
    double firstPortLength = 30;
    double thirdPortLength = 30;
    double fourthPortLength = 30;
    double secondPortLength = 30;
    double angle = 90; // of both branches, to either side

    Placements getConnectorPlacements() const
    {
        // The run comes first, then the branches. One angle serves both, so 60 puts them at 60 and
        // -60.
        return {placeAtAngle(firstPortLength, 180), placeAtAngle(secondPortLength, 0),
                placeAtAngle(thirdPortLength, angle), placeAtAngle(fourthPortLength, -angle)};
    }
    static bool isRotatable() { return false; }
    bool operator==(const PipeComponentCrossParametrics&) const = default;
};

// The origin isn't in the middle: by default the inlet is 138 from it and the outlet 100.
struct PipeComponentCleanoutParametrics
{
    double diameter = 110;
    double dimension2 = 120;
    double inletLength = 138;
    double dimension3 = 100;
    double outletLength = 100;

    Placements getConnectorPlacements() const { return placeInRun(inletLength, outletLength); }
    bool operator==(const PipeComponentCleanoutParametrics&) const = default;
};

// The order is the host's.
using PipeComponentParametrics =
    std::variant<PipeComponentOtherParametrics, PipeComponentBendParametrics, PipeComponentTeeParametrics,
                 PipeComponentReducerParametrics, PipeComponentCouplingParametrics, PipeComponentCrossingParametrics,
                 PipeComponentCapParametrics, PipeComponentCrossParametrics, PipeComponentCleanoutParametrics>;

} // namespace aec
