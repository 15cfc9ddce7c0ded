/*
 * Reads a bar's values from its unit style and makes the curve with bends from baseline and
 * diameter when it is first asked for. The values are looked up through the style source and not
 * stored in the bar, while a fillet curve that exists is kept. isDegenerate needs the contour and
 * the fillet curve, so unless the latter was set, baseline, style source and geometry provider
 * have to be in place before it is called.
 */
#include "model/reinforcement/Rebar.h"

#include "aecmath/Curves3D.h"
#include "aecmath/Precise.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "hostapi/IRebarGeometryProvider.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "values/Locale.h"

namespace aec::drawing {

CValue CRebar::getStyleParameter(int key) const
{
    AEC_ASSERT(m_pStyleSource != nullptr);
    // The id of the unit style comes from the default branch of getStyleId. A case there that read
    // it through this method would recurse without end.
    return m_pStyleSource->getReinforcementUnitStyle(getStyleId(eStyleType::eReinforcementUnitStyle)).getParameter(key);
}

double CRebar::getDiameter() const
{
    return getStyleParameter(RebarParameter::Diameter).asDouble();
}

std::wstring CRebar::createName(const IMui& texts) const
{
    return texts.formatText(95, {CLocale::system().format(aecmath::roundValue(getDiameter(), 1))});
}

std::uint32_t CRebar::getStyleId(eStyleType styleType) const
{
    switch (styleType) {
    case eStyleType::eReinforcementClass:
        return getStyleParameter(RebarParameter::ReinforcementClass).asUInt();
    case eStyleType::eSandwiches:
        return getStyleParameter(RebarParameter::Sandwich).asUInt();
    default:
        return CLayeredMaterialAspect::getStyleId(styleType);
    }
}

std::map<eStyleType, std::uint32_t> CRebar::getStyles() const
{
    std::map<eStyleType, std::uint32_t> styles;
    for (const eStyleType type :
         {eStyleType::eSandwiches, eStyleType::eReinforcementClass, eStyleType::eReinforcementUnitStyle})
        styles.emplace(type, getStyleId(type));
    return styles;
}

SPtr<const MbCurve3D> CRebar::getLocalFilletCurve() const
{
    // Of two threads that ask at once, the second waits and finds the curve done. A null result
    // isn't remembered, so the next call tries again.
    const std::lock_guard lock(m_filletCurve.mutex);
    if (!m_filletCurve.curve && m_pGeometryProvider && getRebarBaselineData())
        m_filletCurve.curve = m_pGeometryProvider->makeFilletCurve(getRebarBaselineData(), getDiameter());
    return m_filletCurve.curve;
}

double CRebar::getFilletCurveLength() const
{
    const auto curve = getFilletCurve();
    return curve ? curve->GetMetricLength() : 0;
}

std::optional<std::pair<double, double>> CRebar::getAttributePair() const
{
    // One value without the other counts as no pair.
    if (!attributeExists(eAttribute::RebarFirstOfPair) || !attributeExists(eAttribute::RebarSecondOfPair))
        return std::nullopt;
    return std::pair(getAttribute(eAttribute::RebarFirstOfPair).asDouble(),
                     getAttribute(eAttribute::RebarSecondOfPair).asDouble());
}

void CRebar::setAttributePair(const std::pair<double, double>& pair)
{
    setAttributeAndNotify(eAttribute::RebarFirstOfPair, pair.first);
    setAttributeAndNotify(eAttribute::RebarSecondOfPair, pair.second);
}

void CRebar::removeAttributePair()
{
    removeAttribute(eAttribute::RebarFirstOfPair);
    removeAttribute(eAttribute::RebarSecondOfPair);
}

bool CRebar::isDegenerate() const
{
    constexpr double minLength = 0.005;
    // The cast also gives null when no curve is set, so a bar whose baseline was just replaced is
    // degenerate until it gets a new contour.
    const auto* pContour = dynamic_cast<const MbContour3D*>(getLocalCurve3D().get());
    if (!pContour || pContour->GetSegmentsCount() == 0 || pContour->GetMetricLength() < minLength)
        return true;
    const auto& segments = pContour->GetSegments();
    // The fillet curve comes last, so it isn't computed for a bar that has failed another test.
    return std::any_of(segments.begin(), segments.end(), [](const auto& segment) { return segment->IsDegenerate(); }) ||
           aecmath::hasOverlapedParts(*pContour) || !getLocalFilletCurve();
}

bool CRebar::isSameType(const IModelObject& other) const
{
    // Bars of one style are of one type, whatever their shape or length.
    return shapeCast<CRebar>(&other) && hasSameValues(other, {eAttribute::RebarStyleId});
}

bool CRebar::isEqualData(const IModelObject& other) const
{
    const auto* rebar = shapeCast<CRebar>(&other);
    if (!rebar || !CLayeredMaterialAspect::isEqualData(other))
        return false;
    const auto pair = getAttributePair(), otherPair = rebar->getAttributePair();
    // A pair on one side alone makes the bars unequal; if both lack it, they are equal here.
    return pair && otherPair
               ? aecmath::isEqual(pair->first, otherPair->first) && aecmath::isEqual(pair->second, otherPair->second)
               : !pair && !otherPair;
}

void CRebar::copyDataTo(CRebar& target) const
{
    CLayeredMaterialAspect::copyDataTo(target);
    // This assignment copies the curve pointer and leaves out the mutex, so both bars share the
    // curve but lock separately.
    target.m_filletCurve = m_filletCurve;
    target.m_pGeometryProvider = m_pGeometryProvider;
}

} // namespace aec::drawing
