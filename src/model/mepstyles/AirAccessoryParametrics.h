#pragma once

#include "model/mepstyles/ParameterTypes.h"

// What sits in ducts. The duct runs along X, from the inlet on the negative side to the outlet; Z is up. Dimensions and
// options that have only a number are the host's own.
namespace aec {

struct AirAccessoryOtherParametrics : BodyParametrics
{
    static bool isRotatable() { return false; }
};

struct AirAccessoryFilterParametrics
{
    BodySection bodySection = Diameter{200};
    Length dimension1 = 150;
    Length length = 300;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const AirAccessoryFilterParametrics&) const = default;
};

struct AirAccessoryControlDamperParametrics
{
    Length length = 200;
    std::uint32_t controlType = 1;
    Length dimension1 = 60;
    Length dimension2 = 60;
    Length dimension3 = 60;
    Length dimension4 = 0;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const AirAccessoryControlDamperParametrics&) const = default;
};

struct AirAccessorySilencerParametrics
{
    enum class eNipplePosition : std::uint32_t
    {
        Top = 0,
        End = 1,
        Side = 2
    };

    BodySection bodySection = Diameter{200};
    Length length = 600;
    Length inletNippleLength = 50;
    Length outletNippleLength = 50;
    // An outlet on top or at the side, and how far along the body it is from the inlet. Without a shift it is at the
    // end.
    std::optional<eNipplePosition> oNipplePosition{};
    std::optional<Length> oNippleShift{};

    MbPlacement3D getOutletNipplePlacement() const; // on the body
    Placements getConnectorPlacements() const;
    bool isRotatable() const { return !oNippleShift; }
    bool operator==(const AirAccessorySilencerParametrics&) const = default;
};

struct AirAccessoryNonReturnDamperParametrics
{
    ChannelGeometry section = Diameter{100};
    Length length = 200;

    Placements getConnectorPlacements() const { return placeInRun(length / 2, length / 2); }
    bool operator==(const AirAccessoryNonReturnDamperParametrics&) const = default;
};

struct AirAccessoryFireDamperParametrics : AirAccessoryControlDamperParametrics
{};

struct AirAccessorySmokeDamperParametrics : AirAccessoryControlDamperParametrics
{};

struct AirAccessoryInLineFanParametrics
{
    struct Shifts
    {
        Length z = 0;
        Length y = 0;

        bool operator==(const Shifts&) const = default;
    };
    struct Nipple
    {
        Length length = 50;
        std::optional<Shifts> oShifts{};

        bool operator==(const Nipple&) const = default;
    };
    struct Plate
    {
        Length dimensions[3]{};

        bool operator==(const Plate&) const = default;
    };

    std::optional<std::uint32_t> option1 = 1;
    BodySection bodySection = Diameter{200};
    Length length = 150;
    std::optional<Plate> oPlateParameters{}; // a fan at the end of its duct blows through a plate,
    Nipple inletParameters{};
    std::optional<Nipple> oOutletParameters = Nipple(); // any other into the next duct

    Placements getConnectorPlacements() const;
    bool operator==(const AirAccessoryInLineFanParametrics&) const = default;
};

// Fails when a fan has both a plate and an outlet, or neither.
bool hasOutletParameters(const AirAccessoryInLineFanParametrics& fan);

struct AirAccessoryDuctHeaterParametrics
{
    enum class eBodyForm : std::uint32_t
    {
        Round = 0,
        Rectangular = 1 // and any other number
    };
    struct ElectricalBox
    {
        struct Offset
        {
            Length x = -100;
            Length y = -100;

            bool operator==(const Offset&) const = default;
        };

        Length length = 280;
        Length width = 100;
        Length height = 100;
        std::optional<Offset> offset{};

        explicit ElectricalBox(bool hasOffset = false) : offset(hasOffset ? std::optional(Offset()) : std::nullopt) {}
        bool operator==(const ElectricalBox&) const = default;
    };

    std::uint32_t option1 = 0;
    eBodyForm bodyForm = eBodyForm::Round;
    ChannelGeometry bodySection = Diameter{100};
    Length length = 280;
    std::uint32_t heatingKind = 1;
    std::optional<ElectricalBox> oElectricalBoxParams = ElectricalBox();
    Uncompared<Length> inletNippleLength = Length(50);
    Uncompared<Length> outletNippleLength = Length(50);

    double getBodyWidthOrDiameter() const;
    Placements getConnectorPlacements() const;
    bool operator==(const AirAccessoryDuctHeaterParametrics&) const = default;
};

struct AirAccessoryDuctCoolerParametrics
{
    Length width = 280;
    Length height = 190;
    Length length = 250;
    std::uint32_t option1 = 0;
    Uncompared<Length> inletNippleLength = Length(50);
    Uncompared<Length> outletNippleLength = Length(50);

    Placements getConnectorPlacements() const;
    // The inlet (0) and the outlet, seen from the inlet.
    MbPlacement3D getConnectorPlacement(int index) const;
    bool operator==(const AirAccessoryDuctCoolerParametrics&) const = default;
};

// The order is the host's.
using AirAccessoryParametrics = std::variant<AirAccessoryOtherParametrics, AirAccessoryFilterParametrics,
                                             AirAccessoryControlDamperParametrics, AirAccessorySilencerParametrics,
                                             AirAccessoryNonReturnDamperParametrics, AirAccessoryFireDamperParametrics,
                                             AirAccessorySmokeDamperParametrics, AirAccessoryInLineFanParametrics,
                                             AirAccessoryDuctHeaterParametrics, AirAccessoryDuctCoolerParametrics>;

} // namespace aec
