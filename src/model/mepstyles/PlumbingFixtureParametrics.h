#pragma once

#include "model/mepstyles/ParameterTypes.h"

#include <string>

// Sanitary fixtures and drains. Z is up, and the back, where a wall may be, is on the side of +Y. Each parametric
// record is followed by the one of a fixture with a stored body, which keeps what a file said of it. Dimensions and
// options that have only a number are the host's own.
namespace aec {

struct PlumbingFixtureOtherParametrics : BodyParametrics
{};

struct PlumbingFixtureToiletPanParametrics
{
    std::uint32_t installationType = 1; // 0 wall hung, 1 back to wall
    Length spilloverLevel = 400;
    Length length = 560;
    Length width = 380;
    std::uint32_t tankType = 0; // 0 loose coupled, 1 close coupled, 2 other
    Length dimension1 = 300;
    Length dimension2 = 200;
    Length dimension3 = 380;
    Length dimension4 = 400;
    Length dimension5 = -200;
    Length dimension6 = 0;
    Uncompared<Length> supplyDiameter = Length(40);

    Placements getConnectorPlacements() const; // the outlet, then the supply
    bool operator==(const PlumbingFixtureToiletPanParametrics&) const = default;
};

struct PlumbingFixtureNonparametricToiletPanParametrics
{
    std::optional<std::uint32_t> installationType{};
    std::optional<std::uint32_t> tankType{};
    std::optional<Length> spilloverLevel{};
    Guid geometryId = DefaultGeometryId;

    bool operator==(const PlumbingFixtureNonparametricToiletPanParametrics&) const = default;
};

struct PlumbingFixtureWashBasinParametrics
{
    std::uint32_t mountingType = 0; // 0 back to wall, 1 wall hung, 2 counter top
    Length width = 570;
    Length depth = 424;
    Length height = 180;
    Length dimension1 = 130;
    Length dimension2 = 140;
    Length dimension3 = 660;
    Length dimension4 = 0;
    Length dimension5 = -80;
    Length dimension6 = -170;

    Placements getConnectorPlacements() const;
    bool operator==(const PlumbingFixtureWashBasinParametrics&) const = default;
};

struct PlumbingFixtureNonparametricWashBasinParametrics
{
    std::optional<std::wstring> basinType{};
    std::optional<std::uint32_t> mountingType{};
    std::optional<Length> drainSize{};
    Guid geometryId = DefaultGeometryId;

    bool operator==(const PlumbingFixtureNonparametricWashBasinParametrics&) const = default;
};

struct PlumbingFixtureBathParametrics
{
    Length width = 700;
    Length length = 1700;
    Length height = 460;
    Length drainHeight = 140;

    Placements getConnectorPlacements() const;
    bool operator==(const PlumbingFixtureBathParametrics&) const = default;
};

struct PlumbingFixtureNonparametricBathParametrics
{
    std::optional<std::wstring> bathType{};
    std::optional<Length> materialThickness{};
    std::optional<Length> drainSize{};
    std::optional<bool> hasGrabHandles{};
    Guid geometryId = DefaultGeometryId;

    bool operator==(const PlumbingFixtureNonparametricBathParametrics&) const = default;
};

struct PlumbingFixtureSinkParametrics
{
    std::uint32_t sinkType = 0;     // 0 combination left, 1 combination right, 2 other, 3 combination double
    std::uint32_t mountingType = 0; // 0 wall hung, 1 counter top
    std::uint32_t bowlShare = 0;    // of the width: the rows of getShare
    Length width = 820;
    Length length = 470;
    Length depth = 200; // of the bowl

    double getShare() const; // the width that the bowl takes
    MbCartPoint3D getDrainPoint() const;
    Placements getConnectorPlacements() const;
    bool operator==(const PlumbingFixtureSinkParametrics&) const = default;
};

struct PlumbingFixtureNonparametricSinkParametrics
{
    Guid geometryId = DefaultGeometryId;
    std::optional<std::uint32_t> sinkType{};
    std::optional<std::uint32_t> mountingType{};

    bool operator==(const PlumbingFixtureNonparametricSinkParametrics&) const = default;
};

struct PlumbingFixtureShowerParametrics
{
    std::uint32_t option1 = 0;
    Length width = 900;
    Length length = 900;
    Length height = 140;
    Length rise = 0; // of the tray

    double getDepth() const;
    Placements getConnectorPlacements() const;
    bool operator==(const PlumbingFixtureShowerParametrics&) const = default;
};

struct PlumbingFixtureNonparametricShowerParametrics : BodyParametrics
{};

// Where a drain lets the water out.
enum class eOutletKind : std::uint32_t
{
    Side = 0, // and any other number
    Bottom = 1
};

struct PlumbingFixtureFloorDrainParametrics
{
    eOutletKind outletKind = eOutletKind::Side;
    std::uint32_t floorDrainType = 0; // 0 and 1 are the inlet patterns 3 and 4
    Length coverLength = 150;
    Length coverWidth = 150;
    Length coverThickness = 15;
    Length bodySize = 100;
    Length bodyDepth = 100;
    Length outletDepth = 75; // of an outlet at the side, below the origin
    Length outletLength = 100;
    Length dimension1 = 50;

    Placements getConnectorPlacements() const;
    bool operator==(const PlumbingFixtureFloorDrainParametrics&) const = default;
};

// What files say of a drain doesn't tell two of them apart.
struct PlumbingFixtureNonparametricFloorDrainParametrics
{
    Guid geometryId = DefaultGeometryId;
    Uncompared<std::optional<std::uint32_t>> floorDrainType{};
    Uncompared<std::optional<Length>> coverLength{};
    Uncompared<std::optional<Length>> coverWidth{};
    Uncompared<std::optional<Length>> bodyLength{};
    Uncompared<std::optional<Length>> bodyDepth{};

    bool operator==(const PlumbingFixtureNonparametricFloorDrainParametrics&) const = default;
};

struct PlumbingFixtureRoofDrainParametrics
{
    eOutletKind outletKind = eOutletKind::Bottom;
    Length coverDiameter = 215;
    Length dimension1 = 80;
    Length bodyDiameter = 120;
    Length bodyDepth = 150;
    Length outletDepth = 100; // of an outlet at the side, below the origin
    Length outletLength = 150;
    Length dimension2 = 100;

    Placements getConnectorPlacements() const;
    bool operator==(const PlumbingFixtureRoofDrainParametrics&) const = default;
};

struct PlumbingFixtureNonparametricRoofDrainParametrics
{
    Guid geometryId = DefaultGeometryId;
    std::optional<Length> coverLength{};
    std::optional<Length> coverWidth{};
    std::optional<Length> bodyLength{};
    std::optional<Length> bodyDepth{};

    bool operator==(const PlumbingFixtureNonparametricRoofDrainParametrics&) const = default;
};

struct PlumbingFixtureBidetParametrics
{
    std::uint32_t mountingType = 1; // 0 wall hung, 1 back to wall
    Length width = 380;
    Length length = 560;
    Length height = 400;

    Placements getConnectorPlacements() const; // the outlet, then the supply
    bool operator==(const PlumbingFixtureBidetParametrics&) const = default;
};

struct PlumbingFixtureNonparametricBidetParametrics
{
    std::optional<std::uint32_t> mountingType{};
    Guid geometryId = DefaultGeometryId;

    bool operator==(const PlumbingFixtureNonparametricBidetParametrics&) const = default;
};

struct PlumbingFixtureUrinalParametrics
{
    Length width = 360;
    Length depth = 300;
    Length height = 535;
    Length dimension1 = 190;

    // How far the rounded bowl keeps the supply from the wall; nothing for one that is too narrow to be round.
    std::optional<double> getOutletOffset() const;
    Placements getConnectorPlacements() const; // the outlet, then the supply
    bool operator==(const PlumbingFixtureUrinalParametrics&) const = default;
};

struct PlumbingFixtureNonparametricUrinalParametrics : BodyParametrics
{};

// The order is the host's.
using PlumbingFixtureParametrics =
    std::variant<PlumbingFixtureOtherParametrics, PlumbingFixtureToiletPanParametrics,
                 PlumbingFixtureNonparametricToiletPanParametrics, PlumbingFixtureWashBasinParametrics,
                 PlumbingFixtureNonparametricWashBasinParametrics, PlumbingFixtureBathParametrics,
                 PlumbingFixtureNonparametricBathParametrics, PlumbingFixtureSinkParametrics,
                 PlumbingFixtureNonparametricSinkParametrics, PlumbingFixtureShowerParametrics,
                 PlumbingFixtureNonparametricShowerParametrics, PlumbingFixtureFloorDrainParametrics,
                 PlumbingFixtureNonparametricFloorDrainParametrics, PlumbingFixtureRoofDrainParametrics,
                 PlumbingFixtureNonparametricRoofDrainParametrics, PlumbingFixtureBidetParametrics,
                 PlumbingFixtureNonparametricBidetParametrics, PlumbingFixtureUrinalParametrics,
                 PlumbingFixtureNonparametricUrinalParametrics>;

} // namespace aec
