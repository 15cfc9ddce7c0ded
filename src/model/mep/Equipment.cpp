/*
 * Keeps the attributes of equipment in step with its style and its placement: a new style may
 * change the system type, and a new placement rewrites the angles.
 */
#include "model/mep/Equipment.h"

#include "hostapi/IAttributeDescriptionMap.h"
#include "model/mep/StyleReader.h"
#include "model/mep/TerminalMatrix.h"

namespace aec {

eSystemType CEquipment::getSystemType() const
{
    return static_cast<eSystemType>(getAttribute(getEquipmentAttributes().systemType).asInt());
}

void CEquipment::setSystemType(eSystemType type)
{
    setAttributeAndNotify(getEquipmentAttributes().systemType, static_cast<int>(type));
}

MbMatrix3D CEquipment::getMatrix() const
{
    return makeTerminalMatrix(*this, {getAnchor(), getOffsetX(), getOffsetY()});
}

void CEquipment::setPlacement(const MbPlacement3D& placement)
{
    // The placement is stored first, because the angles are then worked out from the object
    // itself.
    CMepStyleAspect::setPlacement(placement);
    getEquipmentAttributes().angles.updateAttributesFromPlacement(*this);
}

void CEquipment::updateSystemTypeFromStyle(std::uint32_t styleId)
{
    // The lambda is compiled for each kind of style. One without getAllowedSystemTypes() gives an
    // empty list, which ends in None below.
    const auto allowed = readMepStyle(*getStyleSource(), getShapeType().attributes.style.type, styleId,
                                      [](const auto& style) -> std::vector<eSystemType> {
                                          if constexpr (requires { style.getAllowedSystemTypes(); })
                                              return style.getAllowedSystemTypes();
                                          else
                                              return {};
                                      });
    if (allowed.empty())
        setSystemType(eSystemType::None);
    else if (std::ranges::find(allowed, getSystemType()) == allowed.end())
        setSystemType(allowed.front());
}

void CEquipment::setAttributes(const AttributeMap& attributes)
{
    // This runs before the base class stores the attributes, so the style's id is taken from the
    // map: getStyleId() would still give the old one.
    if (const auto style = findAttributeValue(attributes, getShapeType().attributes.style.attribute))
        updateSystemTypeFromStyle(style->asUInt());
    CMepStyleAspect::setAttributes(getEquipmentAttributes().angles.applyAngleAttributes(*this, attributes));
}

AttributeSet CEquipment::getConditionalAttributesA() const
{
    AttributeSet attributes;
    getEquipmentAttributes().angles.collectDisabledAngleAttributes(*this, attributes);
    return attributes;
}

// A style with a body from elsewhere has one system type.
AttributeSet CEquipment::getConditionalAttributesB() const
{
    // A style without isParametric() counts as parametric, and so adds nothing to the set.
    const bool isParametric = readMepStyle(*this, [](const auto& style) {
        if constexpr (requires { style.isParametric(); })
            return style.isParametric();
        else
            return true;
    });
    return isParametric ? AttributeSet() : AttributeSet{getEquipmentAttributes().systemType};
}

AttributeSet CEquipment::getConditionalAttributesC() const
{
    // None is what updateSystemTypeFromStyle() sets when the style allows no type.
    return getSystemType() == eSystemType::None ? AttributeSet{getEquipmentAttributes().systemType} : AttributeSet();
}

bool CEquipment::isEqualData(const IModelObject& other) const
{
    const Attributes& own = getEquipmentAttributes();
    // The type is compared first, as the attribute ids in own belong to this object's class.
    return getTypeCode() == other.getTypeCode() &&
           hasSameValues(other, {own.systemType, own.anchor, own.offsetX, own.offsetY}) &&
           CMepStyleAspect::isEqualData(other);
}

} // namespace aec
