#pragma once

#include "hostapi/IAttributeDescriptionMap.h"
#include "model/core/Attribute.h"
#include "values/Value.h"

namespace aec::test {

// The host's attribute descriptions of one class, for tests: TestAttributes column({{eAttribute::ColumnHeight,
// 3000.}}).
class TestAttributes : public IAttributeDescriptionMap
{
public:
    // Default and initial values are the same until one is set.
    TestAttributes(AttributeMap values) : m_defaults(values), m_initials(std::move(values)) {}

    CValue getDefaultValue(CEnumAttribute attribute) const override { return m_defaults.at(attribute); }
    CValue getInitialValue(CEnumAttribute attribute) const override { return m_initials.at(attribute); }
    bool has(CEnumAttribute attribute) const override { return m_defaults.contains(attribute); }
    void setDefaultValue(CEnumAttribute attribute, const CValue& value) override
    {
        m_defaults.insert_or_assign(attribute, value);
    }

private:
    AttributeMap m_defaults;
    AttributeMap m_initials;
};

} // namespace aec::test
