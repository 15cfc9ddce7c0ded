#pragma once

#include "model/mepstyles/ComponentStyle.h"
#include "model/mepstyles/PlumbingFixtureParametrics.h"

namespace aec {

enum class ePlumbingFixtureCategory : std::uint32_t
{
    Other = 0,
    ToiletPan = 1,
    WashBasin = 2,
    Bath = 3,
    Sink = 4,
    Shower = 5,
    FloorDrain = 6,
    RoofDrain = 7,
    Bidet = 8,
    Urinal = 9
};

extern template class CComponentStyle<ePlumbingFixtureCategory, PlumbingFixtureParametrics>;

class CPlumbingFixtureStyle : public CComponentStyle<ePlumbingFixtureCategory, PlumbingFixtureParametrics>
{
public:
    explicit CPlumbingFixtureStyle(Category category = Category::Other)
        : CComponentStyle(eStyleType::ePlumbingFixtureStyle, category)
    {}

    // That an object of this style may take. Without any, only its connectors have system types.
    std::vector<eSystemType> getAllowedSystemTypes() const;

    // At the connector by which the fixture is placed, its Z axis normal to the wall; the world's without that
    // connector.
    MbPlacement3D getBasePlacement() const;
};

} // namespace aec
