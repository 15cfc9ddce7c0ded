#pragma once

namespace aec {

class CEnumAttribute;
class CValue;

// The attributes of one class of model objects with their values for new objects. The host keeps one for each class.
// refhost/AttributeDefaults.cpp lists all attributes with values of the right types: an int is no unsigned. A class may
// ask for more than its c_attributes: CWall for the layer direction, CIfcMeshShape for all that AttributeCodes.h has of
// it. Where one is missing, making an object fails with "m_pAttributeDescriptionMap->has(attr)" and its code.
class IAttributeDescriptionMap
{
public:
    virtual ~IAttributeDescriptionMap() = default;

    // The value that the user's settings give to new objects.
    virtual CValue getDefaultValue(CEnumAttribute attribute) const = 0;
    // The value of an attribute that was reset.
    virtual CValue getInitialValue(CEnumAttribute attribute) const = 0;
    virtual bool has(CEnumAttribute attribute) const = 0;
    // From now on the default.
    virtual void setDefaultValue(CEnumAttribute attribute, const CValue& value) = 0;
};

} // namespace aec
