#pragma once

#include "kernel/Contour.h"
#include "model/core/ShapeClass.h"
#include "model/elements/AreaShape.h"
#include "values/Value.h"

#include <optional>
#include <vector>

class MbRegion;

namespace aec::drawing {

// A room. Its outline is either drawn, or found between the walls around a seed point: rooms/AutomaticRooms.h
// keeps such an automatic room up to date.
//
// Points and holes are given in the coordinates of the level. Perimeter, area and volume are attributes in metres that
// follow the outline; setHeight alone leaves the volume as it was.
class CRoom final : public CShapeClass<CRoom, CAreaShape, ShapeTypes::Room>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::RoomHeight,    eAttribute::RoomNumber,
        eAttribute::RoomName,      eAttribute::RoomPerimeter,
        eAttribute::RoomArea,      eAttribute::RoomVolume,
        eAttribute::RoomElevation, {eAttribute::RoomLevelId, NewAttribute::Initial}};

    using CShapeClass::CShapeClass;
    using Holes = std::vector<SPtr<const MbContour>>;

    std::wstring getNumber() const { return getAttribute(eAttribute::RoomNumber).asString(); }
    void setNumber(const std::wstring& number) { setAttributeAndNotify(eAttribute::RoomNumber, number); }
    std::wstring getName() const { return getAttribute(eAttribute::RoomName).asString(); }
    void setName(const std::wstring& name) { setAttributeAndNotify(eAttribute::RoomName, name); }
    double getHeight() const { return getAttribute(eAttribute::RoomHeight).asDouble(); }
    void setHeight(double height) { setAttributeAndNotify(eAttribute::RoomHeight, height); }

    // The stored quantities, in mm2 and mm3.
    double getArea() const { return getAttribute(eAttribute::RoomArea).asDouble() * 1e6; }
    double getVolume() const { return getAttribute(eAttribute::RoomVolume).asDouble() * 1e9; }
    // In metres, such as 18,50.
    std::wstring getPerimeterText() const;
    std::wstring getAreaText() const;

    // Of the region, in mm and mm2. 0 when an outline crosses itself.
    double calculatePerimeter() const;
    double calculateArea() const;
    void updateComputedAttributes();

    // The outline and the holes. Null without an outline.
    SPtr<MbRegion> getRegion() const;
    void setRegion(const MbRegion& region);
    const Holes& getHoles() const { return *m_holes; }
    void setHoles(Holes holes) { m_holes.write() = std::move(holes); }

    // Where the label stands. Unless a point was set, a place inside the room, in its middle if that is inside.
    bool hasLabelPoint() const { return m_labelPoint.has_value(); }
    MbCartPoint getLabelPoint() const;
    void setLabelPoint(const MbCartPoint& point) { m_labelPoint = point; }

    // With a seed point the room is automatic.
    const std::optional<MbCartPoint>& getSeedPoint() const { return m_seedPoint; }
    void setSeedPoint(const std::optional<MbCartPoint>& point) { m_seedPoint = point; }
    bool isAutomaticRoom() const { return m_seedPoint.has_value(); }

    // An automatic room whose walls enclose no space keeps the outline that it had, and is open until they do.
    bool isOpen() const { return m_isOpen; }
    void setOpen(bool isOpen) { m_isOpen = isOpen; }

    void movePoints(const MbVector& by); // label, seed and holes, which the placement leaves where they are

    bool isContourDegenerate() const;   // the outline is no more than a point
    MbRect1D getVerticalExtent() const; // from the floor to the ceiling, measured from the level
    MbRect1D getZRange() const override { return getVerticalExtent(); }

    double getAreaShapeValue() const override { return 0; }
    void setAreaShapeValue(double) override {}
    void setGlobalBaseline(const aecmath::CElement2D& baseline) override;
    void setLocalBaseline(const aecmath::CElement2D& baseline) override;
    bool isDegenerate() const override { return !isAutomaticRoom() && CAreaShape::isDegenerate(); }
    AttributeSet getConditionalAttributesA() const override;
    void setAttributes(const AttributeMap& attributes) override;
    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CRoom& target) const;

private:
    std::optional<MbCartPoint> m_labelPoint;
    std::optional<MbCartPoint> m_seedPoint;
    CopyOnWrite<Holes> m_holes;
    bool m_isOpen = false;
};

} // namespace aec::drawing
