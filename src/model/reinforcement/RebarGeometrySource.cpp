/*
 * Has the host's provider turn a raw curve or segments into baseline data with a matrix, and sets
 * these on a shape, a bar or a unit item, together with the curve that the provider makes from the
 * same data.
 */
#include "model/reinforcement/RebarGeometrySource.h"

#include "hostapi/IRebarGeometryProvider.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/ReinforcementUnit.h"

namespace aec {

PlacedRebarBaseline CRebarGeometrySource::getPlacedBaseline(bool flag) const
{
    PlacedRebarBaseline baseline = m_curve ? m_provider.makeBaselineFromCurve(*m_curve, flag)
                                           : m_provider.makeBaselineFromSegments(m_segments, flag);
    baseline.m_matrix.Multiply(m_matrix);
    return baseline;
}

void CRebarGeometrySource::applyBaselineTo(drawing::CCurve3DBasedShape& shape, bool flag) const
{
    const PlacedRebarBaseline baseline = getPlacedBaseline(flag);
    shape.setRebarBaselineData(baseline.m_baselineData, baseline.m_matrix);
    shape.setCurve3D(m_provider.makeCurve(baseline.m_baselineData));
}

void CRebarGeometrySource::applyTo(drawing::CRebar& rebar, bool flag) const
{
    // Must come first: the fillet curve below is made from the baseline data that this call sets
    // on the bar.
    applyBaselineTo(rebar, flag);
    rebar.setFilletCurve(m_provider.makeFilletCurve(rebar.getRebarBaselineData(), rebar.getDiameter()));
    rebar.setRebarGeometryProvider(&m_provider);
}

void CRebarGeometrySource::applyToUnitItem(drawing::CReinforcementUnitItem& item) const
{
    const PlacedRebarBaseline baseline = getPlacedBaseline();
    item.setBaseline(baseline.m_baselineData, baseline.m_matrix);
    item.setCurve(m_provider.makeFilletCurve(baseline.m_baselineData, item.getDiameter()).get());
}

} // namespace aec
