#pragma once

#include "model/mepstyles/ParameterTypes.h"

// The fittings of ducts. The run lies along X, branches in the XY plane, Z is up. Settings that have only a number are
// the host's own.
namespace aec {

struct AirComponentOtherParametrics : BodyParametrics
{
    static bool isRotatable() { return false; }
};

struct AirComponentCapParametrics
{
    Length length = 20;

    static Placements getConnectorPlacements() { return {placeAtAngle(0, 180)}; }
    bool operator==(const AirComponentCapParametrics&) const = default;
};

struct AirComponentTransitionParametrics
{
    Length inletLength = 0;
    Length outletLength = 0;
    Length length = 200; // between the two
    // A code of getAnchorPoint. The sides opposite to this point are flush: with 7, the bottom, the tops are level.
    std::uint32_t alignment = 1;
    Length horizontalOffset = 0; // further, of the outlet, towards -Y
    Length verticalOffset = 0;

    Placements getConnectorPlacements(const std::vector<PortParameters>& ports) const;
    bool operator==(const AirComponentTransitionParametrics&) const = default;
};

// The axis of the duct has a step.
bool isOffsetTransition(const AirComponentTransitionParametrics& transition);

struct AirComponentBendParametrics
{
    // Of rectangular ducts that keep their section. All other ducts bend with `radius`.
    enum class eRectBendKind : std::uint32_t
    {
        SharpCorner = 0,
        InnerRadius = 1,
        LegLengths = 2
    };

    Angle angle = 90;
    Length firstLegLength = 100;
    Length secondLegLength = 100;
    std::uint32_t setting1 = 0;
    std::uint32_t setting2 = 4;
    eRectBendKind rectBendKind = eRectBendKind::SharpCorner;
    std::uint32_t setting3 = 0;
    Length innerRadius = 100;
    Length firstExtension = 0;
    Length secondExtension = 0;
    Length radius = 100; // of the centre line

    Placements getConnectorPlacements(const std::vector<PortParameters>& ports) const;
    static bool isRotatable() { return false; }
    bool operator==(const AirComponentBendParametrics&) const = default;
};

struct AirComponentTeeParametrics
{
    Length firstPortLength = 100;
    Length secondPortLength = 100;
    Length thirdPortLength = 100;
    Angle thirdPortAngle = 90; // of the branch
    Angle secondPortAngle = 180;

    Placements getConnectorPlacements() const
    {
        return {placeAtAngle(firstPortLength, 180), placeAtAngle(secondPortLength, secondPortAngle + 180),
                placeAtAngle(thirdPortLength, thirdPortAngle + 180)};
    }
    static bool isRotatable() { return false; }
    bool operator==(const AirComponentTeeParametrics&) const = default;
};

struct AirComponentCouplingParametrics
{
    Length length = 60;
    Length dimension = 100;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const AirComponentCouplingParametrics&) const = default;
};

struct AirComponentCrossParametrics
{
    Length firstPortLength = 100;
    Length secondPortLength = 100;
    Length thirdPortLength = 100;
    Length fourthPortLength = 100;
    Angle angle = 90; // of both branches, to either side

    Placements getConnectorPlacements() const
    {
        return {placeAtAngle(firstPortLength, 180), placeAtAngle(secondPortLength, 0),
                placeAtAngle(thirdPortLength, angle), placeAtAngle(fourthPortLength, -angle)};
    }
    static bool isRotatable() { return false; }
    bool operator==(const AirComponentCrossParametrics&) const = default;
};

struct AirComponentAdapterParametrics
{
    Length length = 60;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const AirComponentAdapterParametrics&) const = default;
};

// The order is the host's.
using AirComponentParametrics =
    std::variant<AirComponentOtherParametrics, AirComponentCapParametrics, AirComponentTransitionParametrics,
                 AirComponentBendParametrics, AirComponentTeeParametrics, AirComponentCouplingParametrics,
                 AirComponentCrossParametrics, AirComponentAdapterParametrics>;

} // namespace aec
