#pragma once

#include "model/mepstyles/AirHandlingUnitParametrics.h"

// Equipment that ducts end at. Z is up. Dimensions and options that have only a number are the host's own.
namespace aec {

struct AirEquipmentOtherParametrics : BodyParametrics
{};

// A diffuser or grille: its face lies in the XY plane, the duct comes from above.
struct AirEquipmentAirTerminalParametrics
{
    enum class eDiffuserForm : std::uint32_t
    {
        Round = 0,
        Rectangular = 1
    };
    enum class eAirFlowDirection : std::uint32_t
    {
        SingleDeflection = 0,
        DoubleDeflection = 1,
        Other = 2,
        FourWayPattern = 3
    };
    enum class ePlenumNipplePosition : std::uint32_t
    {
        Top = 0,
        PlusX = 1,
        MinusX = 2,
        MinusY = 3,
        PlusY = 4
    };

    // A box between the face and the duct.
    struct PlenumParams
    {
        Length sizeX = 0;
        Length sizeY = 0;
        Length sizeZ = 0;
        Length centerX = 0;
        Length centerY = 0;
        Length elevation = 0; // of its underside
        Length dimension1 = 0;
        ePlenumNipplePosition nipplePosition = ePlenumNipplePosition::Top;
        Length nippleOffset1 = 0; // on top: x and y in the terminal's axes,
        Length nippleOffset2 = 0; // at a side: along it and up from half its height

        bool operator==(const PlenumParams&) const = default;
    };

    eDiffuserForm form = eDiffuserForm::Round;
    Length sizeX = 150;
    Length sizeY = 150;
    Length height = 25;
    eAirFlowDirection flowDirection = eAirFlowDirection::FourWayPattern;
    Length nippleLength = 100;
    std::optional<PlenumParams> oPlenum{};

    MbPlacement3D getNipplePlacement() const; // on the body
    Placements getConnectorPlacements() const;
    bool operator==(const AirEquipmentAirTerminalParametrics&) const = default;
};

struct AirEquipmentNonparametricAirTerminalParametrics : BodyParametrics
{};

struct AirEquipmentVentCowlCapParametrics
{
    Length dimension1 = 150;
    Length dimension2 = 30;

    static Placements getConnectorPlacements();
    bool operator==(const AirEquipmentVentCowlCapParametrics&) const = default;
};

// Hangs along X, with nipples on its top. A two-sided one is a pair of hoods, back to back.
struct AirEquipmentRangehoodParametrics
{
    enum class eMountType : std::uint32_t
    {
        OneSided = 0,
        TwoSided = 1
    };
    enum class eRangehoodAirMode : std::uint32_t
    {
        ExhaustOnly = 0,
        SupplyOnly = 1,
        SupplyAndExhaust = 2
    };

    Length length = 1000;
    Length height = 400;
    Length depth = 700;
    std::uint32_t supplyAtThird = 0; // else the supply nipples are at the end
    eMountType mountType = eMountType::OneSided;
    eRangehoodAirMode airMode = eRangehoodAirMode::SupplyAndExhaust;
    std::uint32_t option1 = 0;
    Length nippleLength = 100;
    std::uint16_t supplyNippleCount = 1;
    std::uint16_t exhaustNippleCount = 1;

    // For nipples of a section.
    Placements getSupplyPlacements(const MbRect& section) const;
    Placements getExhaustPlacements(const MbRect& section) const;
    std::vector<Connector> getConnectors() const; // supply first
    bool operator==(const AirEquipmentRangehoodParametrics&) const = default;
};

struct AirEquipmentNonparametricRangehoodParametrics : BodyParametrics
{};

struct RoofFanParametrics
{
    struct Base
    {
        Length dimension1 = 0;
        Length dimension2 = 0;
        Length height = 0;

        bool operator==(const Base&) const = default;
    };

    std::uint32_t bodyKind = 0; // 0 or 1
    BodySection bodySection = Diameter{};
    Length bodyHeight = 0;
    std::optional<Base> oBase{};
    Length ductDepth = 0; // below the fan

    std::vector<Connector> getConnectors() const;
    bool operator==(const RoofFanParametrics&) const = default;
};

// A wheel about an axis parallel to Y, in a housing that blows upwards unless it is turned about the axis.
struct VoluteFanParametrics
{
    struct AuxParams
    {
        Length dimensions[5]{};

        bool operator==(const AuxParams&) const = default;
    };

    Length dimension1 = 550;
    Length outletOffsetX = 200;
    Length axisHeight = 410;
    Length outletHeight = 240; // above the axis
    Length inletOffsetY = 160; // towards -Y
    std::uint32_t hand = 1;    // 1: the outlet is on the side of -X, else of +X
    Length rotationAngle = 0;  // degrees, away from the outlet's side
    std::optional<AuxParams> oAuxParams = AuxParams{{350, 350, 50, -175, -140}};
    AuxParams auxParams{{300, 280, 0, 110, 0}};

    std::vector<Connector> getConnectors() const; // the inlet, then the outlet
    bool operator==(const VoluteFanParametrics&) const = default;
};

struct AirEquipmentFanParametrics
{
    std::variant<RoofFanParametrics, VoluteFanParametrics> kind = VoluteFanParametrics();

    std::vector<Connector> getConnectors() const;
    bool operator==(const AirEquipmentFanParametrics&) const = default;
};

struct AirEquipmentNonparametricFanParametrics : BodyParametrics
{};

struct AirEquipmentAntiDowndraftCowlParametrics
{
    struct AuxParams
    {
        std::uint32_t option1 = 0;
        Length dimensions[3]{};

        bool operator==(const AuxParams&) const = default;
    };

    std::uint32_t option1 = 1;
    Length dimension1 = 270;
    Length dimension2 = 260;
    double dimension3 = 70;
    std::optional<AuxParams> oAuxParams{};

    static Placements getConnectorPlacements();
    bool operator==(const AirEquipmentAntiDowndraftCowlParametrics&) const = default;
};

// The order is the host's.
using AirEquipmentParametrics = std::variant<
    AirEquipmentOtherParametrics, AirEquipmentAirTerminalParametrics, AirEquipmentNonparametricAirTerminalParametrics,
    AirEquipmentVentCowlCapParametrics, AirEquipmentRangehoodParametrics, AirEquipmentAirHandlingUnitParametrics,
    AirEquipmentNonparametricAirHandlingUnitParametrics, AirEquipmentNonparametricRangehoodParametrics,
    AirEquipmentFanParametrics, AirEquipmentNonparametricFanParametrics, AirEquipmentAntiDowndraftCowlParametrics>;

} // namespace aec
