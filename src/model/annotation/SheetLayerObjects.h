#pragma once

#include "aecmath/Element2D.h"
#include "aecmath/Rotation.h"
#include "base/FractionalIndex.h"
#include "model/annotation/AnnotationClass.h"
#include "model/annotation/DashPattern.h"
#include "model/annotation/FormattedText.h"
#include "values/Value.h"

// Plain graphics of a sheet: hatches, lines and texts that lie above one another. Coordinates are mm on the sheet.
namespace aec {

// Something with a place in the drawing order of its sheet.
class CSheetLayerObject
{
public:
    virtual ~CSheetLayerObject() = default;
    const common::CFractionalIndex& getIndex() const { return m_index; }
    void setIndex(const common::CFractionalIndex& index) { m_index = index; }

private:
    common::CFractionalIndex m_index;
};

// A class of such objects. The place in the order counts among the ids: it isn't what an object looks like.
template <class Shape, const ShapeType& type>
class CSheetLayerClass : public CAnnotationClass<Shape, CModelObject, type>, public CSheetLayerObject
{
    using Annotation = CAnnotationClass<Shape, CModelObject, type>;

public:
    bool isEqualIds(const IModelObject& other) const override
    {
        const auto* shape = shapeCast<Shape>(&other);
        return shape && getIndex() == shape->getIndex() && Annotation::isEqualIds(other);
    }
    void copyDataTo(Shape& target) const
    {
        Annotation::copyDataTo(target);
        target.setIndex(getIndex());
    }

protected:
    using Annotation::Annotation;
};

class CSheetHatch final : public CSheetLayerClass<CSheetHatch, ShapeTypes::SheetHatch>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::SheetHatchColor, eAttribute::SheetHatchPattern,
                                                    eAttribute::SheetHatchAngle, eAttribute::SheetHatchSpacing};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::SheetHatchPattern, eAttribute::SheetHatchColor,
                                                      eAttribute::SheetHatchSpacing};
    static auto members(auto& hatch) { return std::tie(hatch.m_element); }

    explicit CSheetHatch(const ObjectHost& host);

    const aecmath::CElement2D& getElement() const { return m_element; } // the outline
    void setElement(const aecmath::CElement2D& element) { m_element = element; }

    std::uint32_t getColor() const { return getAttribute(eAttribute::SheetHatchColor).asUInt(); } // ARGB
    void setColor(std::uint32_t color) { setAttributeAndNotify(eAttribute::SheetHatchColor, color); }
    std::uint32_t getPattern() const { return getAttribute(eAttribute::SheetHatchPattern).asUInt(); }
    void setPattern(std::uint32_t pattern) { setAttributeAndNotify(eAttribute::SheetHatchPattern, pattern); }
    double getAngle() const { return getAttribute(eAttribute::SheetHatchAngle).asDouble(); }
    void setAngle(double angle) { setAttributeAndNotify(eAttribute::SheetHatchAngle, angle); }
    double getSpacing() const { return getAttribute(eAttribute::SheetHatchSpacing).asDouble(); }
    void setSpacing(double spacing) { setAttributeAndNotify(eAttribute::SheetHatchSpacing, spacing); }

    bool isDegenerate() const override;
    void move(const MbVector& by) { m_element.move(by); }
    MbRect getPlanExtents() const { return m_element.getGabarit(); }

private:
    aecmath::CElement2D m_element;
};

class CSheetLine final : public CSheetLayerClass<CSheetLine, ShapeTypes::SheetLine>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::SheetLineType, eAttribute::SheetLineColor,
                                                    eAttribute::SheetLineWidth, eAttribute::SheetLineMode};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::SheetLineType, eAttribute::SheetLineColor,
                                                      eAttribute::SheetLineWidth, eAttribute::SheetLineMode};
    static auto members(auto& line) { return std::tie(line.m_element); }

    explicit CSheetLine(const ObjectHost& host) : CSheetLayerClass(host) {}

    const aecmath::CElement2D& getElement() const { return m_element; }
    void setElement(const aecmath::CElement2D& element) { m_element = element; }

    int getLineType() const { return getAttribute(eAttribute::SheetLineType).asInt(); } // see getDashPattern
    void setLineType(int type) { setAttributeAndNotify(eAttribute::SheetLineType, type); }
    void setLineTypeFromPattern(const DashPattern& pattern) { setLineType(int(findLineType(pattern))); }
    std::uint32_t getColor() const { return getAttribute(eAttribute::SheetLineColor).asUInt(); } // ARGB
    void setColor(std::uint32_t color) { setAttributeAndNotify(eAttribute::SheetLineColor, color); }
    double getLineWidth() const { return getAttribute(eAttribute::SheetLineWidth).asDouble(); }
    void setLineWidth(double width) { setAttributeAndNotify(eAttribute::SheetLineWidth, width); }
    int getLineMode() const { return getAttribute(eAttribute::SheetLineMode).asInt(); } // for the host
    void setLineMode(int mode) { setAttributeAndNotify(eAttribute::SheetLineMode, mode); }

    MbRect getBoundingRect(const MbMatrix& matrix = {}) const { return m_element.getGabarit(matrix); }
    MbCube getBoundingBox(const MbMatrix& matrix = {}) const { return aecmath::toFlatBox(getBoundingRect(matrix)); }

    bool isDegenerate() const override;
    void move(const MbVector& by) { m_element.move(by); }
    MbRect getPlanExtents() const { return getBoundingRect(); }

private:
    aecmath::CElement2D m_element = aecmath::LineSegment({}, {});
};

class CSheetText final : public CSheetLayerClass<CSheetText, ShapeTypes::SheetText>
{
public:
    static auto members(auto& text) { return std::tie(text.m_rectangle, text.m_text); }

    explicit CSheetText(const ObjectHost& host) : CSheetLayerClass(host) {}

    const aecmath::CRectangle& getRectangle() const { return m_rectangle; }
    void setRectangle(const aecmath::CRectangle& rectangle) { m_rectangle = rectangle; }
    const FormattedText& getText() const { return m_text; }
    void setText(const FormattedText& text) { m_text = text; }
    void resetTextFormatting() { m_text.resetFormatting(); }

    bool isDegenerate() const override;
    void move(const MbVector& by) { m_rectangle.move(by); }
    MbRect getPlanExtents() const;

private:
    aecmath::CRectangle m_rectangle;
    FormattedText m_text;
};

} // namespace aec
