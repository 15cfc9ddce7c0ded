#pragma once

#include "aecmath/Element2D.h"
#include "kernel/Curve3D.h"
#include "model/annotation/AnnotationClass.h"
#include "model/annotation/DashPattern.h"
#include "model/annotation/FormattedText.h"
#include "model/core/LevelBasedShape.h"
#include "values/Value.h"

// Lines, texts and areas that are drawn in the building itself.
namespace aec {

class IObjectProvider;

namespace drawing {

// A curve in space, in the coordinates of its level.
class CLine3D final : public CAnnotationClass<CLine3D, CLevelBasedShape, ShapeTypes::Line3D>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::Line3DElevation,
                                                    eAttribute::Line3DType,
                                                    eAttribute::Line3DColor,
                                                    eAttribute::Line3DWidth,
                                                    {eAttribute::Line3DLevelId, NewAttribute::Initial}};
    static auto members(auto& line) { return std::tie(line.m_curve); }

    explicit CLine3D(const ObjectHost& host) : CAnnotationClass(host) {}

    // Null for a new line. Copies share it, so nobody changes it: set a changed duplicate.
    const SPtr<const MbCurve3D>& getCurve() const { return m_curve; }
    void setCurve(const SPtr<const MbCurve3D>& curve) { m_curve = curve; }
    SPtr<MbCurve3D> getAbsoluteCurve(const IObjectProvider& provider) const; // in the coordinates of the model
    SPtr<MbCurve> getPlanCurve() const; // a vertical line gives a segment without length

    std::uint32_t getColor() const { return getAttribute(eAttribute::Line3DColor).asUInt(); } // ARGB
    void setColor(std::uint32_t color) { setAttributeAndNotify(eAttribute::Line3DColor, color); }
    double getLineWidth() const { return getAttribute(eAttribute::Line3DWidth).asDouble(); }
    void setLineWidth(double width) { setAttributeAndNotify(eAttribute::Line3DWidth, width); }
    int getLineType() const { return getAttribute(eAttribute::Line3DType).asInt(); } // see getDashPattern
    void setLineType(int type) { setAttributeAndNotify(eAttribute::Line3DType, type); }
    void setLineTypeFromPattern(const DashPattern& pattern) { setLineType(int(findLineType(pattern))); }

    bool isDegenerate() const override;
    void move(const MbVector3D& by);

private:
    SPtr<const MbCurve3D> m_curve;
};

// A block of text that lies in the plane of its placement, from its origin to the width and height.
class CTextShape final : public CAnnotationClass<CTextShape, CLevelBasedShape, ShapeTypes::TextShape>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::TextShapeElevation,
                                                    {eAttribute::TextShapeLevelId, NewAttribute::Initial}};
    static auto members(auto& shape) { return std::tie(shape.m_width, shape.m_height, shape.m_text); }

    explicit CTextShape(const ObjectHost& host) : CAnnotationClass(host) {}

    const FormattedText& getText() const { return m_text; }
    void setText(const FormattedText& text) { m_text = text; }
    void resetTextFormatting() { m_text.resetFormatting(); }

    double getWidth() const { return m_width; }
    void setWidth(double width) { m_width = width; }
    double getHeight() const { return m_height; }
    void setHeight(double height) { m_height = height; }
    void setRectangle(const aecmath::CRectangle& rectangle); // at the height at which it stands
    std::array<MbCartPoint, 4> getOutline() const;           // in plan, from the origin along the width

    bool isDegenerate() const override;

private:
    double m_width = 0;
    double m_height = 0;
    FormattedText m_text;
};

// An area in plan.
class CRegionShape final : public CAnnotationClass<CRegionShape, CModelObject, ShapeTypes::RegionShape>
{
public:
    explicit CRegionShape(const ObjectHost& host) : CAnnotationClass(host) {}
    static auto members(auto& shape) { return std::tie(shape.m_region); }

    const SPtr<const MbPlaneItem>& getRegion() const { return m_region; } // or null
    void setRegion(const SPtr<const MbPlaneItem>& region);                // takes a copy

    void move(const MbVector& by);
    MbRect getPlanExtents() const { return m_region ? m_region->GetGabarit() : MbRect(); }

private:
    SPtr<const MbPlaneItem> m_region;
};

// A piece of the drawing of a section profile.
class CSectionProfileShape final
    : public CAnnotationClass<CSectionProfileShape, CModelObject, ShapeTypes::SectionProfileShape>
{
public:
    static constexpr std::uint64_t c_noKind = 2;
    static auto members(auto& shape) { return std::tie(shape.m_element, shape.m_kind); }

    explicit CSectionProfileShape(const ObjectHost& host) : CAnnotationClass(host) {}

    const aecmath::CElement2D& getElement() const { return m_element; }
    void setElement(const aecmath::CElement2D& element) { m_element = element; }

    std::uint64_t getKind() const { return m_kind; }
    void setKind(std::uint64_t kind) { m_kind = kind; }
    void setKindFromCode(std::uint32_t code); // 53 or 54, for the kinds 0 and 1
    int getKindGroup() const;                 // 0 for a shape without a kind, else 1

    bool isSameType(const IModelObject& other) const override;
    void move(const MbVector& by) { m_element.move(by); }
    MbRect getPlanExtents() const { return m_element.getGabarit(); }

private:
    aecmath::CElement2D m_element;
    std::uint64_t m_kind = c_noKind;
};

} // namespace drawing
} // namespace aec
