#pragma once

#include "model/mep/SegmentStyle.h"
#include "model/mepstyles/ConnectorArray.h"
#include "model/mepstyles/ParameterTypes.h"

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
    Length width = 300;
    Length height = 150;
    Length diameter = 200;
    Length wallThickness = 1;
    Length pieceLength = 6000;
    Length nominalSize = 200;
    std::vector<AirPort> ports{2, {{}, makeRoundPort(diameter)}};
    std::uint32_t materialId = 1;
    Length bendRadius = 300; // of the axis of a circular duct

    friend bool operator==(const DuctSectionParameters&, const DuctSectionParameters&) = default;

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
