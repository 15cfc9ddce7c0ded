#include "model/annotation/SheetLayerObjects.h"

#include "aecmath/Curves3D.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"

namespace aec {

using aecmath::MetricPrecise;

CSheetHatch::CSheetHatch(const ObjectHost& host) : CSheetLayerClass(host)
{
    constexpr std::uint32_t crossed = 3;
    if (getPattern() == 0)
        setPattern(crossed);
}

bool CSheetHatch::isDegenerate() const
{
    const auto outline = m_element.asContour();
    return !outline || outline->GetSegmentsCount() == 0 ||
           std::any_of(outline->GetSegments().begin(), outline->GetSegments().end(),
                       [](const SPtr<MbCurve>& segment) { return segment->IsDegenerate(); });
}

bool CSheetLine::isDegenerate() const
{
    if (const auto arc = m_element.asArc())
        return MetricPrecise(arc->GetRadius()) < 0.0001;
    return m_element.type() == aecmath::Element2DType::LineSegment &&
           MetricPrecise(m_element.length()) < aecmath::Constants::MINIMAL_LENGTH;
}

bool CSheetText::isDegenerate() const
{
    return MetricPrecise(m_rectangle.getWidth()) < 1 || MetricPrecise(m_rectangle.getHeight()) < 1;
}

MbRect CSheetText::getPlanExtents() const
{
    MbRect rect;
    for (const MbCartPoint& corner : m_rectangle.toPoints())
        rect |= corner;
    return rect;
}

} // namespace aec
