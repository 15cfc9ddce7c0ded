#pragma once

#include "kernel/Cube.h"
#include "model/annotation/AnnotationClass.h"
#include "model/annotation/TextStyle.h"
#include "model/core/LevelBasedShape.h"
#include "values/Value.h"

namespace aec::drawing {

// Who writes the text of a dimension. With any other number nobody changes it.
enum eDimensionTextMode : int
{
    e_MeasuredText = 1,
    e_TypedText = 2,
};

// The attributes that hold the text of a dimension.
struct DimensionAttributes
{
    eAttribute textMode = eAttribute::DimensionTextMode;
    eAttribute text = eAttribute::DimensionText;
    eAttribute viewScale = eAttribute::DimensionViewScale;
};

// The height of a text that would be too small beside a drawing of this scale is taken for one on paper.
TextStyleDescription scaleTextStyle(TextStyleDescription style, double scale);

// An object that measures a length and writes it down. Its points are given in plan, in the coordinates of its level,
// and kept in those of its placement.
class CDimension : public CTextStyleAspect<CLevelBasedShape>
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::Dimension;

    int getTextMode() const { return getAttribute(m_attributes.textMode).asInt(); }
    void setTextMode(int mode) { setAttributeAndNotify(m_attributes.textMode, mode); }
    std::wstring getText() const { return getAttribute(m_attributes.text).asString(); }
    void setText(const std::wstring& text) { setAttributeAndNotify(m_attributes.text, text); }

    // Of the view that the dimension stands in: the length is that of the building, not of the sheet. The scale
    // multiplies it; neither counts for a dimension that doesn't use the view's scale. The text follows the last two at
    // its next update.
    int getViewScale() const { return getAttribute(m_attributes.viewScale).asInt(); }
    void setViewScale(int scale) { setAttributeAndNotify(m_attributes.viewScale, scale); }
    double getScale() const { return m_scale; }
    void setScale(double scale) { m_scale = scale; }
    bool isViewScaleUsed() const { return m_isViewScaleUsed; }
    void setViewScaleUsed(bool isUsed) { m_isViewScaleUsed = isUsed; }

    CEnumAttribute getTextModeAttribute() const { return m_attributes.textMode; }
    CEnumAttribute getTextAttribute() const { return m_attributes.text; }
    CEnumAttribute getViewScaleAttribute() const { return m_attributes.viewScale; }
    CEnumAttribute getTextStyleAttribute() const { return getShapeType().attributes.style.attribute; }
    void resetDimensionAttributes();

    TextStyleDescription getTextStyle() const { return scaleTextStyle(CTextStyleAspect::getTextStyle(), m_scale); }

    // On the level; empty for a dimension that measures nothing yet.
    virtual MbCube getGabarit() const = 0;
    MbCube getGabarit(const MbMatrix3D& matrix) const;
    virtual std::wstring getMeasuredText() const = 0;
    void updateText(); // when it is a measured one

    void setAttributes(const AttributeMap& attributes) override;
    AttributeSet getConditionalAttributesA() const override;
    AttributeSet getConditionalAttributesB() const override;
    AttributeSet getConditionalAttributesC() const override;
    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CDimension& target) const;
    void onAttributeChanged(CEnumAttribute attribute) override;

protected:
    explicit CDimension(const ObjectHost& host, const DimensionAttributes& attributes = {})
        : CTextStyleAspect(host), m_attributes(attributes)
    {}
    CDimension(const CDimension&) = default;
    CDimension& operator=(const CDimension& other); // the codes stay

    std::wstring formatLength(double length) const; // in whole millimetres

private:
    const DimensionAttributes m_attributes;
    double m_scale = 1;
    bool m_isViewScaleUsed = true;
};

// What the dimensions of lengths have in common.
template <class Shape, const ShapeType& type>
class CLengthDimension : public CAnnotationClass<Shape, CDimension, type>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::DimensionTextMode, eAttribute::DimensionText,
                                                    eAttribute::DimensionViewScale, eAttribute::DimensionTextStyleId};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::DimensionTextStyleId};

protected:
    using CAnnotationClass<Shape, CDimension, type>::CAnnotationClass;
};

} // namespace aec::drawing
