#include "model/annotation/SheetElevationMark.h"

#include "aecmath/Views.h"
#include "model/core/ElevationText.h"

namespace aec::drawing {

CSheetElevationMark::CSheetElevationMark(const ObjectHost& host)
    : CAnnotationClass(host,
                       DimensionAttributes{eAttribute::SheetElevationMarkTextMode, eAttribute::SheetElevationMarkText,
                                           eAttribute::SheetElevationMarkViewScale})
{
    updateText();
}

void CSheetElevationMark::setFirstPoint(const MbCartPoint& point)
{
    m_firstPoint = point;
    updateText();
}

void CSheetElevationMark::setSecondPoint(const MbCartPoint& point)
{
    m_secondPoint = point;
    updateText();
}

MbCube CSheetElevationMark::getGabarit() const
{
    MbCube box;
    for (const MbCartPoint& point : {m_firstPoint, m_secondPoint, getShelfEnd()})
        box |= MbCartPoint3D(point.x, point.y, 0);
    return box;
}

std::wstring CSheetElevationMark::getMeasuredText() const
{
    const double metre = 1000 * aecmath::getViewScaleFactor(getViewScale());
    return formatElevation((m_secondPoint.y - m_firstPoint.y) / metre, L"");
}

void CSheetElevationMark::move(const MbVector& by)
{
    m_firstPoint += by;
    m_secondPoint += by;
}

} // namespace aec::drawing
