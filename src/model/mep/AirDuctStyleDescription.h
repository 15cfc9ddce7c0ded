#pragma once

#include "model/mep/SegmentStyle.h"
#include "model/mepstyles/ConnectorArray.h"

namespace aec {

enum class eDuctSection : std::uint32_t
{
    Rectangular = 0,
    Circular = 1
};

// Lengths are in mm. Only the sizes of the section's own kind count.
struct DuctSectionParameters
{
    eDuctSection section = eDuctSection::Circular;
    double width = 300;
    double height = 150;
    double diameter = 200;
    double wallThickness = 1;
    double pieceLength = 6000;
    double nominalSize = 200;
    std::vector<AirPort> ports{2, {{}, makeRoundPort(diameter)}};
    std::uint32_t materialId = 1;
    double bendRadius = 300; // of the axis of a circular duct

    friend bool operator==(const DuctSectionParameters& a, const DuctSectionParameters& b);

    static AirPortParameters makeRoundPort(double diameter);
};

class CAirDuctStyleDescription : public CChannelStyle<DuctSectionParameters, eStyleType::eAirDuctStyle>
{
public:
    using CChannelStyle::CChannelStyle;

    const DuctSectionParameters& getSectionParameters() const { return m_parameters; }

    SPtr<MbContour> createSectionContour() const; // the outer one, about the origin
};

} // namespace aec
