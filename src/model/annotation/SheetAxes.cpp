/*
 * Decides when axes and section lines on a sheet are too small or invalid, and how much room they
 * take with their marks. Both extents start from the element of the base class and widen it
 * through getExtentsWithMarks.
 */
#include "model/annotation/SheetAxes.h"

#include "kernel/Arc.h"
#include "model/annotation/WorkplaneShapes.h"

namespace aec::drawing {

bool CSheetAxis::isArc() const
{
    return getElement().asArc() != nullptr;
}

bool CSheetAxis::isDegenerate() const
{
    constexpr double minArcRadius = 6, minLength = 1;
    // The radius is rounded before it is compared, and exactly 6 is still accepted. A segment of
    // exactly 1 is not. Elements of other types are not degenerate here.
    if (isArc())
        return aecmath::MetricPrecise(getElement().asArc()->GetRadius()) < minArcRadius;
    return getElement().type() == aecmath::Element2DType::LineSegment && getElement().length() <= minLength;
}

AttributeSet CSheetAxis::getConditionalAttributesB() const
{
    // A straight axis reports none of these.
    return isArc() ? AttributeSet{eAttribute::SheetAxisHeadOffset, eAttribute::SheetAxisDisplayOption} : AttributeSet{};
}

MbRect CSheetAxis::getPlanExtents() const
{
    return getExtentsWithMarks(getElement(), getHeadOffset(), getHeadRadius());
}

bool CSheetSection::isValid() const
{
    return isSectionLine(getElement());
}

MbRect CSheetSection::getPlanExtents() const
{
    // The mark lies beyond the end offset, so both lengths are added up; there is no round head,
    // hence the radius 0.
    return getExtentsWithMarks(getElement(), getEndOffset() + CSection::getMarkLength(), 0);
}

} // namespace aec::drawing
