/*
 * Builds the section contours of pipe and duct styles from their sizes, and turns the numeric
 * codes of conductor styles into texts. The codes are indices with a fixed range, which is
 * asserted before use.
 */
#include "aecmath/Contours.h"
#include "hostapi/IMui.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "values/Locale.h"

namespace aec {

SPtr<MbContour> CMepPipeStyleDescription::createSectionContour() const
{
    return aecmath::createCircleContour(m_parameters.outerDiameter);
}

AirPortParameters DuctSectionParameters::makeRoundPort(double diameter)
{
    // Only the geometry is replaced; everything else stays as in the default round port.
    AirPortParameters port = getDefaultRoundAirPortParameters();
    port.channelGeometry = Diameter{diameter};
    return port;
}

SPtr<MbContour> CAirDuctStyleDescription::createSectionContour() const
{
    // Stays null for a section that is neither rectangular nor circular, which the assertion below
    // reports.
    SPtr<MbContour> pResult;
    if (m_parameters.section == eDuctSection::Rectangular)
        pResult = aec::createSectionContour(RectSides{m_parameters.width, m_parameters.height});
    else if (m_parameters.section == eDuctSection::Circular)
        pResult = aec::createSectionContour(Diameter{m_parameters.diameter});
    AEC_ASSERT(pResult);
    return pResult;
}

// Both constructors set it, so a default style and a filled one carry the same id.
static constexpr Guid c_conductorStyle = guidFromString("694D171E-8DF3-408E-8CF2-3571FCD39FD6");

CConductorStyleDescription::CConductorStyleDescription()
{
    setGuid(c_conductorStyle);
}

CConductorStyleDescription::CConductorStyleDescription(std::uint32_t id, const std::wstring& name,
                                                       const ConductorParameters& parameters)
    : CAttributedSegmentStyle(id, name, parameters)
{
    setGuid(c_conductorStyle);
}

std::wstring CConductorStyleDescription::getConductorMaterialText(const IMui& texts, std::uint32_t conductorMaterial)
{
    AEC_ASSERT(conductorMaterial < 2);
    // Text ids follow the codes: 281 and 282 here, 283 to 286 for insulation. The ranges adjoin,
    // so a code of 2 would fetch the first insulation text.
    return texts.getText(281 + conductorMaterial);
}

std::wstring CConductorStyleDescription::getInsulationMaterialText(const IMui& texts, std::uint32_t insulationMaterial)
{
    AEC_ASSERT(insulationMaterial < 4);
    return texts.getText(283 + insulationMaterial);
}

std::wstring CConductorStyleDescription::getVoltageText(std::uint32_t voltage)
{
    // Entry 0 is only a placeholder, as 0.66 doesn't fit an integer and is formatted separately.
    // Code 3 gives 6.
    static constexpr unsigned kilovolts[] = {0, 1, 3, 6, 10};
    AEC_ASSERT(voltage < std::size(kilovolts));
    return voltage == 0 ? CLocale::system().format(0.66, {.notation = 'f', .precision = 2})
                        : CLocale::system().format(kilovolts[voltage]);
}

} // namespace aec
