#pragma once

#include "model/annotation/Dimension.h"

namespace aec::drawing {

// A height written on a sheet: that of the second point above the first, in metres of the building with three decimals
// and a sign. From the second point a shelf runs to the text. All coordinates are mm on the sheet.
class CSheetElevationMark final
    : public CAnnotationClass<CSheetElevationMark, CDimension, ShapeTypes::SheetElevationMark>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::SheetElevationMarkTextMode, eAttribute::SheetElevationMarkText,
        eAttribute::SheetElevationMarkViewScale, eAttribute::SheetElevationMarkTextStyleId};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::SheetElevationMarkTextStyleId};
    static auto members(auto& mark)
    {
        return std::tie(mark.m_firstPoint, mark.m_secondPoint, mark.m_directionToMark, mark.m_shelfLength,
                        mark.m_secondDirection);
    }

    explicit CSheetElevationMark(const ObjectHost& host);

    const MbCartPoint& getFirstPoint() const { return m_firstPoint; }
    void setFirstPoint(const MbCartPoint& point);
    const MbCartPoint& getSecondPoint() const { return m_secondPoint; }
    void setSecondPoint(const MbCartPoint& point);
    const MbDirection& getDirectionToMark() const { return m_directionToMark; }
    void setDirectionToMark(const MbDirection& direction) { m_directionToMark = direction; }
    double getShelfLength() const { return m_shelfLength; }
    void setShelfLength(double length) { m_shelfLength = length; }
    const MbDirection& getSecondDirection() const { return m_secondDirection; } // for the host
    void setSecondDirection(const MbDirection& direction) { m_secondDirection = direction; }
    MbCartPoint getShelfEnd() const { return m_secondPoint + m_directionToMark * m_shelfLength; }

    using CDimension::getGabarit;
    MbCube getGabarit() const override;
    std::wstring getMeasuredText() const override;
    void move(const MbVector& by);

private:
    MbCartPoint m_firstPoint;
    MbCartPoint m_secondPoint;
    MbDirection m_directionToMark{1, 0};
    double m_shelfLength = 0;
    MbDirection m_secondDirection{0, 1};
};

} // namespace aec::drawing
