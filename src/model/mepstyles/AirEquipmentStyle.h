#pragma once

#include "model/mepstyles/AirEquipmentParametrics.h"
#include "model/mepstyles/ComponentStyle.h"

namespace aec {

enum class eAirEquipmentCategory : std::uint32_t
{
    Other = 0,
    AirTerminal = 1,
    VentCowlCap = 2,
    Rangehood = 3,
    AirHandlingUnit = 4,
    Fan = 5,
    AntiDowndraftCowl = 6
};

extern template class CComponentStyle<eAirEquipmentCategory, AirEquipmentParametrics>;

class CAirEquipmentStyle : public CComponentStyle<eAirEquipmentCategory, AirEquipmentParametrics>
{
public:
    explicit CAirEquipmentStyle(Category category = Category::Other)
        : CComponentStyle(eStyleType::eAirEquipmentStyle, category)
    {}

    // Without a stored body, whatever the record is.
    bool isParametric() const { return getId() == 1 || getGeometryId() == NoGeometryId; }

    // That an object of this style may take. Without any, only its connectors have system types.
    std::vector<eSystemType> getAllowedSystemTypes() const;

    // The plane in which the equipment shows its outline.
    MbPlacement3D getBasePlacement() const;
};

} // namespace aec
