/*
 * Derives the plan and the section of a strip from its two widths. Reads of the upper width pass
 * through getAttribute(), which puts the lower width in its place for form 1, so that thickness,
 * centre line and attribute map agree on it. getStoredUpperWidth() goes round that by calling the
 * base class.
 */
#include "model/elements/WallFooting.h"

namespace aec::drawing {

double CWallFooting::getStoredUpperWidth() const
{
    return CModelObject::getAttribute(eAttribute::WallFootingUpperWidth).asDouble();
}

double CWallFooting::getWidthAtHeight(double z) const
{
    const double lower = getLowerWidth(), upper = getUpperWidth();
    // Equal widths need no division by the height. Otherwise, 600 below and 400 above with a
    // height of 300 give 500 at z = 150.
    return lower == upper ? lower : std::lerp(lower, upper, z / getHeight());
}

double CWallFooting::getCenterlineOffset() const
{
    const int alignment = getAlignment();
    // The wider of the two widths counts here, as getThickness() returns it.
    const double shift = alignment == 0 ? -getThickness() / 2 : alignment == 2 ? getThickness() / 2 : 0;
    return shift - getOffset();
}

SPtr<MbCurve> CWallFooting::getEdgeOffsetCurve(int part) const
{
    // Half the difference falls on each side: 600 and 400 give 100.
    return getSides().getOffsetFromEdge(part, std::abs(getUpperWidth() - getLowerWidth()) / 2);
}

AttributeMap CWallFooting::getAttributes() const
{
    AttributeMap attributes = CReinforcementAspect::getAttributes();
    // Puts the width into the map as it reads, not as it is stored.
    attributes.insert_or_assign(eAttribute::WallFootingUpperWidth, getAttribute(eAttribute::WallFootingUpperWidth));
    return attributes;
}

CValue CWallFooting::getAttribute(CEnumAttribute attribute) const
{
    // getForm() comes back here to read the form, but that fails the first test, so the calls end
    // there.
    return CModelObject::getAttribute(attribute == eAttribute::WallFootingUpperWidth && getForm() == 1
                                          ? eAttribute::WallFootingLowerWidth
                                          : attribute);
}

AttributeSet CWallFooting::getConditionalAttributesB() const
{
    return getForm() == 1 ? AttributeSet{eAttribute::WallFootingUpperWidth} : AttributeSet();
}

void CWallFooting::onAttributeChanged(CEnumAttribute attribute)
{
    // The height isn't among these, as it changes nothing in plan.
    for (const eAttribute inPlan :
         {eAttribute::WallFootingForm, eAttribute::WallFootingLowerWidth, eAttribute::WallFootingUpperWidth,
          eAttribute::WallFootingOffset, eAttribute::WallFootingAlignment})
        if (attribute == inPlan)
            updateCenterlineAndSides();
}

bool CWallFooting::isSameType(const IModelObject& other) const
{
    // For other forms, a different upper width doesn't make another type.
    constexpr int formWithUpperWidth = 6;
    return shapeCast<CWallFooting>(&other) &&
           hasSameValues(other,
                         {eAttribute::WallFootingForm, eAttribute::WallFootingLowerWidth, eAttribute::WallFootingHeight,
                          eAttribute::WallFootingMaterial, eAttribute::WallFootingReinforcementStyleId}) &&
           (getForm() != formWithUpperWidth || hasSameValues(other, {eAttribute::WallFootingUpperWidth}));
}

bool CWallFooting::isEqualData(const IModelObject& other) const
{
    return shapeCast<CWallFooting>(&other) &&
           hasSameValues(other, {eAttribute::WallFootingForm, eAttribute::WallFootingHeight,
                                 eAttribute::WallFootingUpperWidth, eAttribute::WallFootingLowerWidth,
                                 eAttribute::WallFootingAlignment, eAttribute::WallFootingOffset}) &&
           CReinforcementAspect::isEqualData(other);
}

} // namespace aec::drawing
