/*
 * Keeps the text of a dimension in step with what it measures. Changes of attributes end in
 * updateText, which in measured mode asks the derived class for its text and stores it. Derived
 * classes can build that text with formatLength, which takes the scales into account.
 */
#include "model/annotation/Dimension.h"

#include "aecmath/Views.h"
#include "values/Locale.h"

#include <limits>

namespace aec::drawing {

// With scale 50 a height of 2.5 gives 0.05, below 1, and becomes 125; a height of 100 gives 2 and
// stays.
TextStyleDescription scaleTextStyle(TextStyleDescription style, double scale)
{
    const float factor = float(scale);
    if (style.height / factor < 1)
        style.height *= factor;
    return style;
}

// Written out because the constant attribute codes rule out a default assignment. A new data
// member has to be added here, in copyDataTo and in isEqualData.
CDimension& CDimension::operator=(const CDimension& other)
{
    CTextStyleAspect::operator=(other);
    m_scale = other.m_scale;
    m_isViewScaleUsed = other.m_isViewScaleUsed;
    return *this;
}

void CDimension::resetDimensionAttributes()
{
    resetAttributeToDefault(m_attributes.textMode);
    resetAttributeToDefault(m_attributes.text);
    if (m_isViewScaleUsed)
        resetAttributeToDefault(m_attributes.viewScale);
    else
        setAttribute(m_attributes.viewScale, int(aecmath::e_NoScale));
    resetAttributeToDefault(getTextStyleAttribute());
    updateText();
}

MbCube CDimension::getGabarit(const MbMatrix3D& matrix) const
{
    MbCube box = getGabarit();
    box.Transform(matrix);
    return box;
}

// Storing the text doesn't lead back here, as onAttributeChanged ignores the text attribute.
void CDimension::updateText()
{
    if (getTextMode() == e_MeasuredText)
        setText(getMeasuredText());
}

std::wstring CDimension::formatLength(double length) const
{
    // The length is divided by the product of both scales: at 0.02 a length of 50 reads 2500. A
    // product of 0 leaves the length as it is.
    const double scale = m_isViewScaleUsed ? aecmath::getViewScaleFactor(getViewScale()) * m_scale : 1;
    const double value = aecmath::roundValue(scale == 0 ? length : length / scale, 0);
    // Converting a double beyond the range of int is undefined, so the value is limited before the
    // cast.
    constexpr double greatest = std::numeric_limits<int>::max();
    return CLocale::system().format(int(std::clamp(value, -greatest, greatest)));
}

// The mode comes first: while it is that of a measured text, one that was typed wouldn't last.
void CDimension::setAttributes(const AttributeMap& attributes)
{
    if (const auto mode = attributes.find(m_attributes.textMode); mode != attributes.end())
        CTextStyleAspect::setAttributes({*mode});
    // The update that follows replaces a text from the map if the mode is that of a measured one.
    CTextStyleAspect::setAttributes(attributes);
    updateText();
}

// For a mode that is neither measured nor typed, both this set and the next one are filled.
AttributeSet CDimension::getConditionalAttributesA() const
{
    return getTextMode() == e_TypedText ? AttributeSet{} : AttributeSet{m_attributes.text};
}

AttributeSet CDimension::getConditionalAttributesB() const
{
    return getTextMode() == e_MeasuredText ? AttributeSet{} : AttributeSet{m_attributes.viewScale};
}

AttributeSet CDimension::getConditionalAttributesC() const
{
    return m_isViewScaleUsed ? AttributeSet{} : AttributeSet{m_attributes.viewScale};
}

bool CDimension::isEqualData(const IModelObject& other) const
{
    const auto* dimension = shapeCast<CDimension>(&other);
    return dimension && aecmath::isEqual(m_scale, dimension->m_scale) &&
           m_isViewScaleUsed == dimension->m_isViewScaleUsed && CTextStyleAspect::isEqualData(other);
}

void CDimension::copyDataTo(CDimension& target) const
{
    CTextStyleAspect::copyDataTo(target);
    target.m_scale = m_scale;
    target.m_isViewScaleUsed = m_isViewScaleUsed;
}

void CDimension::onAttributeChanged(CEnumAttribute attribute)
{
    if (attribute == m_attributes.viewScale || attribute == m_attributes.textMode)
        updateText();
}

} // namespace aec::drawing
