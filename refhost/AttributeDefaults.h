#pragma once

#include "hostapi/IAttributeDescriptionMap.h"
#include "model/core/Attribute.h"
#include "values/Value.h"

namespace refhost {

// The attributes of all classes of model objects, with the values of new objects. Codes belong to one class each, so
// one map serves all.
class AttributeDefaults final : public aec::IAttributeDescriptionMap
{
public:
    AttributeDefaults();

    aec::CValue getDefaultValue(aec::CEnumAttribute attribute) const override;
    aec::CValue getInitialValue(aec::CEnumAttribute attribute) const override { return getDefaultValue(attribute); }
    bool has(aec::CEnumAttribute attribute) const override { return m_values.count(attribute) > 0; }
    void setDefaultValue(aec::CEnumAttribute attribute, const aec::CValue& value) override
    {
        m_values[attribute] = value;
    }

private:
    aec::AttributeMap m_values;
};

} // namespace refhost
