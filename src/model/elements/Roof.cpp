/*
 * Turns an outline and a list of slope settings into roof geometry, and lets one setting at a time
 * be edited through the roof's attributes. The curve name of an outline edge is an index into the
 * settings, so outline and settings must fit before there is geometry. Changes of either end in
 * updateRoofData, which stores the result that the outline, thickness and height queries read.
 * Editing runs from selectSlopeAtPoint through setAttributes to applyCurrentSlope; until that last
 * step the change lives only in the current slope.
 */
#include "model/elements/Roof.h"

#include "aecmath/Precise.h"
#include "aecmath/Rotation.h"
#include "kernel/Contour.h"

namespace aec::drawing {

namespace {

constexpr int c_sloped = 1;
constexpr int c_gable = 2;

// These exist only while there is a current slope; getAttributes and attributeExists must both
// hide the same four.
constexpr eAttribute c_slopeAttributes[] = {eAttribute::RoofSlopeKind, eAttribute::RoofSlopeAngle,
                                            eAttribute::RoofSlopeElevation, eAttribute::RoofSlopeOverhang};

bool isSlopeAttribute(CEnumAttribute attribute)
{
    return std::find(std::begin(c_slopeAttributes), std::end(c_slopeAttributes), attribute) !=
           std::end(c_slopeAttributes);
}

// Whether each edge of an outline names one of so many slopes.
bool isNumberedFor(std::size_t slopesCount, const MbContour* outline)
{
    if (!outline)
        return false;
    const std::vector<std::uint32_t> names = outline->GetSegmentsNames();
    return names.size() <= slopesCount &&
           std::all_of(names.begin(), names.end(), [&](std::uint32_t name) { return name < slopesCount; }) &&
           std::adjacent_find(names.begin(), names.end()) == names.end();
}

} // namespace

// The current slope starts with the values of the attributes but without an edge. So the slope
// attributes exist from the start, while applyCurrentSlope does nothing until an edge is selected.
CRoof::CRoof(const ObjectHost& host) : CShapeClass(host)
{
    m_currentSlope = CurrentSlope{{getAttribute(eAttribute::RoofSlopeAngle).asDouble(),
                                   getAttribute(eAttribute::RoofSlopeOverhang).asDouble(),
                                   getAttribute(eAttribute::RoofSlopeElevation).asDouble()},
                                  {}};
}

void CRoof::setGlobalBaseline(const aecmath::CElement2D& baseline)
{
    // The base class must store the baseline first, because updateRoofData reads it back in local
    // coordinates.
    CLayeredMaterialAspect::setGlobalBaseline(baseline);
    updateRoofData();
}

void CRoof::setLocalBaseline(const aecmath::CElement2D& baseline)
{
    CLayeredMaterialAspect::setLocalBaseline(baseline);
    updateRoofData();
}

bool CRoof::isSlopesFitsBaseline() const
{
    return isNumberedFor(m_slopesInfo->size(), getLocalBaseline().asContour().get());
}

// If the edge names already fit, only the geometry is recalculated. Otherwise a copy of the
// outline gets the names 0, 1, 2 and so on in edge order, which needs exactly one setting per
// edge.
void CRoof::setSlopesInfo(const std::vector<SlopeInfo>& slopes)
{
    const SPtr<const MbContour> outline = getLocalBaseline().asContour();
    const bool isNumbered = isNumberedFor(slopes.size(), outline.get());
    if (isNumbered && slopes == *m_slopesInfo)
        return;
    AEC_ASSERT(isNumbered || (outline && outline->GetSegmentsCount() == slopes.size()));
    // The settings are stored before the outline, since setLocalBaseline recalculates the roof
    // from them.
    m_slopesInfo.write() = slopes;
    if (isNumbered)
        return updateRoofData();
    const SPtr<MbContour> numbered = outline->Duplicate();
    for (std::size_t i = 0; i < slopes.size(); ++i)
        numbered->GetSegment(i)->SetCurveName(std::uint32_t(i));
    // This calls the base class directly, so no roof is calculated for the passing empty baseline.
    CLayeredMaterialAspect::setLocalBaseline({}); // or a single edge, which is number 0, keeps its old name
    setLocalBaseline(aecmath::CElement2D(numbered));
}

// Without a fit the old geometry is dropped, so that no roof of an earlier outline or earlier
// settings remains.
void CRoof::updateRoofData()
{
    if (!isSlopesFitsBaseline()) {
        m_roofData = {};
        return;
    }
    std::vector<Slope> slopes;
    // The setting is looked up by the edge's name, but the last argument is the edge's position,
    // as the size is read before the slope is added. With names 0, 1, 0, 1 the third edge gets
    // setting 0 and position 2.
    for (const SPtr<MbCurve>& edge : getLocalBaseline().asContour()->GetSegments())
        slopes.emplace_back((*m_slopesInfo)[edge->GetCurveName()], edge, slopes.size());
    m_roofData.write() = calculateRoofData(slopes);
}

SPtr<MbContour> CRoof::getRoofDataOutlineGlobal() const
{
    if (!m_roofData->outline)
        return nullptr;
    // Transform changes the curve in place, so it works on a copy; the stored outline stays in the
    // roof's own coordinates.
    const SPtr<MbContour> outline = m_roofData->outline->Duplicate();
    outline->Transform(aecmath::toMatrix2D(getMatrix()));
    return outline;
}

SPtr<const MbContour> CRoof::getOutlineForExtents() const
{
    const SPtr<const MbContour> outline = getRoofDataOutlineGlobal();
    return outline ? outline : getContour();
}

double CRoof::getVerticalThickness() const
{
    // The namespace is needed to reach the free function, which this method's own name would hide.
    return drawing::getVerticalThickness(m_roofData->slopes, getAreaShapeValue());
}

MbRect1D CRoof::getZRange() const
{
    // Without a valid roof the body counts as a flat slab. With a thickness of 200, an elevation
    // offset of 3000 and a placement at 0, the range is 3000 to 3200.
    MbRect1D range(0, getAreaShapeValue());
    if (m_roofData->isValid()) {
        range = m_roofData->getZRange();
        range.max += getVerticalThickness();
    }
    range.Move(getElevationOffset() + getPlacementZ());
    return range;
}

double CRoof::getSingleEdgeSlopeElevation() const
{
    if (!isSlopesFitsBaseline())
        return 0;
    const SPtr<const MbContour> outline = getLocalBaseline().asContour();
    if (outline->GetSegmentsCount() > 2)
        return 0;
    // For an outline of two arcs the setting of the first one speaks for both.
    return (*m_slopesInfo)[outline->GetSegment(0)->GetCurveName()].oElevationRelativeToLevel.value_or(0);
}

// A corner belongs to the edge that ends there.
void CRoof::selectSlopeAtPoint(const MbCartPoint& point)
{
    const SPtr<const MbContour> outline = getContour();
    AEC_ASSERT(outline);
    const auto& edges = outline->GetSegments();
    const auto edge = std::find_if(edges.begin(), edges.end(), [&](const SPtr<MbCurve>& curve) {
        // Leaving out the start point gives a corner to one edge only. A closed curve is exempt,
        // because its start is also its end and no other edge could claim that point.
        return curve->IsPointOn(point) && (curve->IsClosed() || !aecmath::isEqual(curve->GetStartPoint(), point));
    });
    AEC_ASSERT(edge != edges.end() && (*edge)->GetCurveName() < m_slopesInfo->size());
    // This comes before the attributes are set, because they exist only with a current slope.
    m_currentSlope = CurrentSlope{(*m_slopesInfo)[(*edge)->GetCurveName()], aecmath::Element2DFromCurve(*edge)};

    setAttribute(eAttribute::RoofSlopeKind, m_currentSlope->isGable() ? c_gable : c_sloped);
    setAttribute(eAttribute::RoofSlopeOverhang, m_currentSlope->overhang);
    // A gable has no angle or elevation to show, so both attributes return to their defaults. Any
    // other slope must have an angle, while a missing elevation is shown as 0.
    if (m_currentSlope->isGable()) {
        resetAttributeToDefault(eAttribute::RoofSlopeAngle);
        resetAttributeToDefault(eAttribute::RoofSlopeElevation);
    } else {
        setAttribute(eAttribute::RoofSlopeAngle, *m_currentSlope->oAngle);
        setAttribute(eAttribute::RoofSlopeElevation, m_currentSlope->oElevationRelativeToLevel.value_or(0));
    }
}

// The setting is found through the name of the selected edge, so all edges with that name change
// together. Without a difference the roof is not recalculated.
void CRoof::applyCurrentSlope()
{
    if (!m_currentSlope || m_currentSlope->element.isEmpty())
        return;
    const std::uint32_t name = m_currentSlope->element.curve()->GetCurveName();
    // The settings may have been replaced since the edge was selected, so its name is checked
    // again.
    AEC_ASSERT(name < m_slopesInfo->size());
    if ((*m_slopesInfo)[name] == *m_currentSlope)
        return;
    m_slopesInfo.write()[name] = *m_currentSlope;
    updateRoofData();
}

std::optional<int> CRoof::getSlopeKind() const
{
    return m_currentSlope ? std::optional(getAttribute(eAttribute::RoofSlopeKind).asInt()) : std::nullopt;
}

AttributeMap CRoof::getAttributes() const
{
    AttributeMap attributes = CLayeredMaterialAspect::getAttributes();
    if (!m_currentSlope)
        for (const eAttribute attribute : c_slopeAttributes)
            attributes.erase(attribute);
    return attributes;
}

bool CRoof::attributeExists(CEnumAttribute attribute) const
{
    return CLayeredMaterialAspect::attributeExists(attribute) && (m_currentSlope || !isSlopeAttribute(attribute));
}

void CRoof::setAttributes(const AttributeMap& attributes)
{
    CLayeredMaterialAspect::setAttributes(attributes);
    if (!m_currentSlope)
        return;
    // Only the edited copy follows the attributes here. The optional values are cleared first, so
    // that a change from sloped to gable leaves no old angle or elevation behind.
    m_currentSlope->overhang = getAttribute(eAttribute::RoofSlopeOverhang).asDouble();
    m_currentSlope->oAngle.reset();
    m_currentSlope->oElevationRelativeToLevel.reset();
    if (getSlopeKind() == c_sloped) {
        m_currentSlope->oAngle = getAttribute(eAttribute::RoofSlopeAngle).asDouble();
        m_currentSlope->oElevationRelativeToLevel = getAttribute(eAttribute::RoofSlopeElevation).asDouble();
    }
}

AttributeSet CRoof::getConditionalAttributesB() const
{
    // Without a current slope the kind counts as sloped, which gives the empty set.
    if (getSlopeKind().value_or(c_sloped) == c_sloped)
        return {};
    return {eAttribute::RoofSlopeAngle, eAttribute::RoofSlopeElevation};
}

bool CRoof::isSameType(const IModelObject& other) const
{
    return shapeCast<CRoof>(&other) && hasSameValues(other, {eAttribute::RoofThickness, eAttribute::RoofMaterial});
}

bool CRoof::isEqualData(const IModelObject& other) const
{
    const auto* roof = shapeCast<CRoof>(&other);
    return roof && hasSameValues(other, {eAttribute::RoofThickness}) && getSlopeKind() == roof->getSlopeKind() &&
           std::optional<SlopeInfo>(m_currentSlope) == std::optional<SlopeInfo>(roof->m_currentSlope) &&
           *m_slopesInfo == *roof->m_slopesInfo && CLayeredMaterialAspect::isEqualData(other);
}

void CRoof::copyDataTo(CRoof& target) const
{
    CLayeredMaterialAspect::copyDataTo(target);
    target.m_slopesInfo = m_slopesInfo;
    target.m_currentSlope = m_currentSlope;
    // The geometry is copied along with the settings it was calculated from, which saves a
    // recalculation.
    target.m_roofData = m_roofData;
}

} // namespace aec::drawing
