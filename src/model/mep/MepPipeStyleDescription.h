/*
 * Describes a pipe style by one set of parameters, which is read and replaced as a whole, and
 * gives the contour of its section.
 */
#pragma once

#include "model/mep/SegmentStyle.h"
#include "model/mepstyles/ConnectorArray.h"
#include "model/mepstyles/ParameterTypes.h"

namespace aec {

// Lengths are in mm.
struct PipeParameters
{
    Length outerDiameter = 20;
    Length innerDiameter = 15.6;
    Length pieceLength = 6000;
    Length nominalDiameter = 20;
    std::vector<PipePort> ports{
        2, {{}, {eConnectorType::Welded, 20, eThreadSize(3), eFlowDirection::SourceAndSink, eSystemType::None}}};
    std::uint32_t materialId = 1;
    // Worked out once, when the parameters are created: 1.5 * 20 = 30 by default. A later change
    // of the outer diameter leaves it as it is, so whoever changes one must see to the other.
    Length bendRadius = 1.5 * outerDiameter; // of the axis

    friend bool operator==(const PipeParameters&, const PipeParameters&) = default;
};

class CMepPipeStyleDescription : public CChannelStyle<PipeParameters, eStyleType::eMepPipeStyle>
{
public:
    using CChannelStyle::CChannelStyle;

    const PipeParameters& getParameters() const { return m_parameters; }
    void setParameters(const PipeParameters& parameters) { m_parameters = parameters; }

    SPtr<MbContour> createSectionContour() const; // the outer circle, about the origin
};

} // namespace aec
