#pragma once

#include "aecmath/Element2D.h"
#include "kernel/Placement3D.h"
#include "model/annotation/AnnotationClass.h"
#include "model/core/NamedObject.h"
#include "values/Value.h"

// What is drawn on the plan and belongs to all storeys: grid axes, section lines and facades. Coordinates are those of
// the model.
namespace aec {

class CWorkplaneShape : public CModelObject
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::WorkplaneShape;

protected:
    using CModelObject::CModelObject;
};

namespace drawing {

// A grid axis, straight or on an arc, with a label in a round head beyond each end.
class CAxis final : public CAnnotationClass<CAxis, CWorkplaneShape, ShapeTypes::Axis>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::AxisLabel, eAttribute::AxisHeadOffset};
    static auto members(auto& axis) { return std::tie(axis.m_element); }

    explicit CAxis(const ObjectHost& host) : CAnnotationClass(host) {}

    const aecmath::CElement2D& getElement() const { return m_element; }
    void setElement(const aecmath::CElement2D& element) { m_element = element; }
    bool isArc() const;

    std::wstring getAttributeAsString() const { return getAttribute(eAttribute::AxisLabel).asString(); } // the label
    void setAttributeFromString(const std::wstring& label) { setAttributeAndNotify(eAttribute::AxisLabel, label); }
    double getHeadOffset() const { return getAttribute(eAttribute::AxisHeadOffset).asDouble(); } // from the line's end
    void setHeadOffset(double offset) { setAttributeAndNotify(eAttribute::AxisHeadOffset, offset); }

    static constexpr double getHeadRadius() { return 400; }
    static constexpr double getMinArcRadius() { return 600; }
    static constexpr double getMinLength() { return 1; }

    bool isDegenerate() const override;
    AttributeSet getConditionalAttributesB() const override;

    void move(const MbVector& by) { m_element.move(by); }
    MbRect getPlanExtents() const;

private:
    aecmath::CElement2D m_element;
};

// A section line: a contour of straight pieces. Every second piece of a stepped one only leads to the next and isn't
// cut.
class CSection final : public CAnnotationClass<CSection, CWorkplaneShape, ShapeTypes::Section>, public INamedObject
{
public:
    static constexpr NewAttribute c_attributes[] = {{eAttribute::SectionName, NewAttribute::Initial},
                                                    eAttribute::SectionEndOffset};
    static auto members(auto& section) { return std::tie(section.m_element, section.m_isStepped); }

    explicit CSection(const ObjectHost& host) : CAnnotationClass(host) {}

    const aecmath::CElement2D& getElement() const { return m_element; }
    void setElement(const aecmath::CElement2D& element) { m_element = element; }
    bool isStepped() const { return m_isStepped; }
    void setStepped(bool isStepped) { m_isStepped = isStepped; }

    std::wstring getName() const override { return getAttribute(eAttribute::SectionName).asString(); }
    void setName(const std::wstring& name) override { setAttributeAndNotify(eAttribute::SectionName, name); }
    double getEndOffset() const { return getAttribute(eAttribute::SectionEndOffset).asDouble(); }
    void setEndOffset(double offset) { setAttributeAndNotify(eAttribute::SectionEndOffset, offset); }

    static constexpr double getMarkLength() { return 1200; } // beyond the end offset

    bool isValid() const;
    bool isDegenerate() const override { return !isValid(); }

    void move(const MbVector& by) { m_element.move(by); }
    MbRect getPlanExtents() const;

private:
    aecmath::CElement2D m_element;
    bool m_isStepped = false;
};

// An elevation of the building, seen by one who stands at the point and looks at a line that has this angle.
class CFacade final : public CAnnotationClass<CFacade, CWorkplaneShape, ShapeTypes::Facade>, public INamedObject
{
public:
    static constexpr NewAttribute c_attributes[] = {{eAttribute::FacadeName, NewAttribute::Initial}};
    static auto members(auto& facade) { return std::tie(facade.m_point, facade.m_angle); }

    explicit CFacade(const ObjectHost& host) : CAnnotationClass(host) {}

    const MbCartPoint& getPoint() const { return m_point; }
    void setPoint(const MbCartPoint& point) { m_point = point; }
    double getAngle() const { return m_angle; } // degrees, of the line
    void setAngle(double angle) { m_angle = angle; }

    std::wstring getName() const override { return getAttribute(eAttribute::FacadeName).asString(); }
    void setName(const std::wstring& name) override { setAttributeAndNotify(eAttribute::FacadeName, name); }
    std::wstring getShortName() const; // what follows the last blank

    // The plane of the view: X along the facade, Y up, Z towards the viewer.
    MbPlacement3D getPlacement() const;

    static constexpr double getMinMarkLength() { return 4000; }
    static constexpr double getMarkMargin() { return 400; } // added to the length of the mark's text

    void move(const MbVector& by) { m_point += by; }
    MbRect getPlanExtents() const;

private:
    MbCartPoint m_point;
    double m_angle = 0;
};

// A contour with segments, none of them shorter than a thousandth of a millimetre. One of two segments doesn't run back
// on itself.
bool isSectionLine(const aecmath::CElement2D& element);

// The extents of a line with marks: its ends reach out by a length, and everything has a margin.
MbRect getExtentsWithMarks(const aecmath::CElement2D& element, double length, double margin);

} // namespace drawing
} // namespace aec
