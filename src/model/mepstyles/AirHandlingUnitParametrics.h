#pragma once

#include "model/mepstyles/ConnectorArray.h"
#include "model/mepstyles/ParameterTypes.h"

#include <map>

namespace aec {

// A box, or two boxes one on the other, with nipples on its faces. X runs across the unit, Y along it, Z up; the origin
// is below the middle of the lower box.
//
// Nipples have numbers: 0 and 1 are inlet and outlet of the supply or exhaust air, 2 and 3 those of the exhaust air of
// a unit that recovers its heat.
struct AirEquipmentAirHandlingUnitParametrics
{
    enum class eUnitType : std::uint32_t
    {
        Supply = 0,
        Exhaust = 1,
        SupplyHeatRecovery = 2
    };
    enum class eSectionLayout : std::uint32_t
    {
        OneSection = 0,
        OneSectionHeatRecovery = 1,
        TwoSections = 2
    };
    enum class eNipplePosition : std::uint32_t
    {
        Top = 0,
        Bottom = 1,
        Left = 2,
        Right = 3,
        Front = 4,
        Back = 5
    };

    struct SectionParams
    {
        Length length = 2500;
        Length height = 1000;

        bool operator==(const SectionParams&) const = default;
    };

    struct NippleParams
    {
        Length length = 30; // beyond the face
        eNipplePosition position = eNipplePosition::Top;
        // From the front, the left and the underside of its section. The one across the face means nothing.
        Length offsetY = 0;
        Length offsetX = 500;
        Length offsetZ = 500;

        // The offsets that mean something.
        std::optional<Length> getOffsetY() const;
        std::optional<Length> getOffsetX() const;
        std::optional<Length> getOffsetZ() const;
        bool operator==(const NippleParams& other) const;
    };

    struct SectionParams2
    {
        SectionParams size{};
        std::map<int, std::uint32_t> nippleSections{}; // 0 is the lower one, 1 the upper one
        Length offset = 0;                             // along Y, from front to front

        bool operator==(const SectionParams2&) const = default;
    };

    eUnitType unitType = eUnitType::SupplyHeatRecovery;
    eSectionLayout layout = eSectionLayout::TwoSections;
    SectionParams sectionParams1{};
    std::map<int, NippleParams> nipples{};
    Length width = 1000;
    Length baseHeight = 150;
    std::optional<SectionParams2> oSectionParams2{};

    AirEquipmentAirHandlingUnitParametrics(); // of two sections

    bool isTwoSections() const;
    bool hasFourNipples() const { return unitType == eUnitType::SupplyHeatRecovery; }

    // The upper section. All fail for a unit without one.
    const SectionParams& getSectionParams2() const;
    void setSectionParams2(const SectionParams& size);
    double getSecondSectionOffset() const;
    void setSecondSectionOffset(double offset);

    // All that take a number fail for one that isn't 0 to 3. Reading fails for a nipple that isn't there.
    const NippleParams& getNipple(int numNipple) const;
    void setNipple(int numNipple, const NippleParams& nipple);
    std::uint32_t getNippleSection(int numNipple) const; // for a unit of two sections
    void setNippleSection(int numNipple, std::uint32_t section);

    MbPlacement3D getNipplePlacement(int numNipple) const;          // on the face, Z outwards
    MbPlacement3D getNippleConnectorPlacement(int numNipple) const; // at the nipple's end
    eSystemType getNippleSystemType(int numNipple) const;
    static eFlowDirection getNippleFlowDirection(int numNipple);

    // The first port with the nipple's direction and system.
    std::optional<Connector> findNippleConnector(int numNipple, const std::vector<AirPort>& ports) const;

    std::vector<Connector> getConnectors() const;
    // With the ports given for the numbers of nipples, but the system types of the unit.
    std::vector<Connector> getConnectors(const std::map<int, AirPortParameters>& ports) const;

    // The type and the layout show in the sections and nipples, and don't count.
    friend bool operator==(const AirEquipmentAirHandlingUnitParametrics& a,
                           const AirEquipmentAirHandlingUnitParametrics& b);
};

// The other units that a host offers.
AirEquipmentAirHandlingUnitParametrics constructOneSection(AirEquipmentAirHandlingUnitParametrics::eUnitType type);
AirEquipmentAirHandlingUnitParametrics constructOneSectionHeatRecovery();

struct AirEquipmentNonparametricAirHandlingUnitParametrics : BodyParametrics
{};

} // namespace aec
