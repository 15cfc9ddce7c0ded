#pragma once

#include "model/mep/SegmentStyle.h"
#include "model/mepstyles/ParameterTypes.h"

namespace aec {

class IMui;

struct CircuitParameters
{
    std::uint32_t conductorCount = 1;
    std::uint32_t conductorStyleId = 1;

    friend bool operator==(const CircuitParameters&, const CircuitParameters&) = default;
};

// An electrical circuit: a bundle of equal conductors.
class CLineElectricalCircuitStyleDescription : public CSegmentStyle<CircuitParameters>
{
public:
    using CSegmentStyle::CSegmentStyle;

    const CircuitParameters& getParameters() const { return m_parameters; }
    void setParameters(const CircuitParameters& parameters) { m_parameters = parameters; }
};

struct ConductorParameters
{
    using Number = TolerantNumber<aecmath::MetricPrecise>;

    std::uint32_t coreCount = 3;
    Number crossSectionalArea = 2.5; // of a core, in mm2
    std::uint32_t voltage = 0;
    std::uint32_t conductorMaterial = 1;
    std::uint32_t insulationMaterial = 0;
    Number maxOperatingTemperature = 70; // degrees Celsius
    Number outerDiameter = 9;            // mm
    Number bendRadiusFactor = 8;         // bend radius of the axis, in outer diameters

    friend bool operator==(const ConductorParameters&, const ConductorParameters&) = default;
};

// A cable of one or more cores.
class CConductorStyleDescription : public CAttributedSegmentStyle<ConductorParameters, eStyleType::eConductorStyle>
{
public:
    CConductorStyleDescription();
    CConductorStyleDescription(std::uint32_t id, const std::wstring& name, const ConductorParameters& parameters);

    const ConductorParameters& getParameters() const { return m_parameters; }
    void setParameters(const ConductorParameters& parameters) { m_parameters = parameters; }

    // What the codes of the parameters mean: "Copper", "PVC", and "0.66" kV. They fail for other codes.
    static std::wstring getConductorMaterialText(const IMui& texts, std::uint32_t conductorMaterial);
    static std::wstring getInsulationMaterialText(const IMui& texts, std::uint32_t insulationMaterial);
    static std::wstring getVoltageText(std::uint32_t voltage);
};

} // namespace aec
