#include "model/annotation/SheetMarks.h"

#include "hostapi/IAecStyleSource.h"

namespace aec::drawing {

static MbRect spannedBy(const MbCartPoint& first, const MbCartPoint& second)
{
    MbRect rect;
    rect |= first;
    rect |= second;
    return rect;
}

MarkStyleDescription CSheetMark::getMarkStyle() const
{
    return getStyleSource()->getMarkStyle(getStyleId(eStyleType::eMarkStyle));
}

void CSheetMark::move(const MbVector& by)
{
    m_firstCorner += by;
    m_secondCorner += by;
}

MbRect CSheetMark::getPlanExtents() const
{
    return spannedBy(m_firstCorner, m_secondCorner);
}

void CSheetCallout::move(const MbVector& by)
{
    m_firstPoint += by;
    m_secondPoint += by;
}

MbRect CSheetCallout::getPlanExtents() const
{
    return spannedBy(m_firstPoint, m_secondPoint);
}

} // namespace aec::drawing
