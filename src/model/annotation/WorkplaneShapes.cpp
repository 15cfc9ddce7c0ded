/*
 * Works out from their geometry whether axes and section lines are usable, and what rectangle each
 * shape on the plan takes up with its marks. Axes and sections share getExtentsWithMarks, which
 * adds room beyond the ends of their curve. A facade has only a point and an angle, and its
 * placement and extents come from these.
 */
#include "model/annotation/WorkplaneShapes.h"

#include "base/Assertion.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"

#include <numbers>

namespace aec::drawing {

using aecmath::Element2DType;
using aecmath::MetricPrecise;

bool CAxis::isArc() const
{
    return m_element.asArc() != nullptr;
}

// An arc is judged by its radius alone, however short it is; an element that is neither arc nor
// line segment passes.
bool CAxis::isDegenerate() const
{
    if (isArc())
        return MetricPrecise(m_element.asArc()->GetRadius()) < getMinArcRadius();
    return m_element.type() == Element2DType::LineSegment && m_element.length() < getMinLength();
}

AttributeSet CAxis::getConditionalAttributesB() const
{
    return isArc() ? AttributeSet{eAttribute::AxisHeadOffset} : AttributeSet{};
}

MbRect CAxis::getPlanExtents() const
{
    return getExtentsWithMarks(m_element, getHeadOffset(), getHeadRadius());
}

bool CSection::isValid() const
{
    return isSectionLine(m_element);
}

MbRect CSection::getPlanExtents() const
{
    return getExtentsWithMarks(m_element, getEndOffset() + getMarkLength(), 0);
}

std::wstring CFacade::getShortName() const
{
    // Without a blank rfind gives npos, and npos + 1 is 0, so the whole name comes back.
    const std::wstring name = getName();
    return name.substr(name.rfind(L' ') + 1);
}

MbPlacement3D CFacade::getPlacement() const
{
    const MbDirection along(m_angle * std::numbers::pi / 180);
    return {MbVector3D(along.x, along.y, 0), MbVector3D::zAxis, MbCartPoint3D(m_point.x, m_point.y, 0)};
}

// The line under the name.
MbRect CFacade::getPlanExtents() const
{
    // Room for one character: 12 of them give 400 + 3350.4 = 3750.4, so the minimum of 4000 still
    // holds; 13 exceed it.
    constexpr double letterWidth = 349 * 0.8;
    const double length = std::max(getMarkMargin() + double(getName().size()) * letterWidth, getMinMarkLength());
    const MbVector half = MbDirection(m_angle * std::numbers::pi / 180) * (length / 2);
    MbRect rect;
    rect |= m_point - half;
    rect |= m_point + half;
    return rect;
}

bool isSectionLine(const aecmath::CElement2D& element)
{
    const auto contour = element.asContour();
    if (!contour || contour->GetSegmentsCount() == 0)
        return false;
    const auto& segments = contour->GetSegments();
    if (std::any_of(segments.begin(), segments.end(), [](const auto& segment) {
            AEC_ASSERT(segment != nullptr);
            return segment->GetMetricLength() < 0.001;
        }))
        return false;
    if (segments.size() != 2)
        return true;
    AEC_ASSERT(segments[0]->IsStraight() && segments[1]->IsStraight());
    // Unit tangents that point opposite ways have the product -1; a right angle gives 0 and
    // passes.
    return !aecmath::isEqual(segments[0]->GetLimitTangent(1) * segments[1]->GetLimitTangent(1), -1);
}

MbRect getExtentsWithMarks(const aecmath::CElement2D& element, double length, double margin)
{
    MbRect rect;
    if (element.isEmpty())
        return rect;
    const MbCurve& curve = *element.curve();
    curve.AddYourGabaritTo(rect);
    if (!curve.IsClosed()) {
        rect |= curve.GetStartPoint() - curve.GetLimitTangent(1) * (length + margin);
        rect |= curve.GetEndPoint() + curve.GetLimitTangent(2) * (length + margin);
    }
    // Open ends get the margin twice, above and here: with length 100 and margin 400 they reach
    // out by 900, which leaves room for a head 800 across.
    rect.Enlarge(margin);
    return rect;
}

} // namespace aec::drawing
