#pragma once

#include "model/core/AttributeCodes.h"

#include <boost/container/flat_map.hpp>

#include <compare>
#include <optional>
#include <set>
#include <vector>

// Typed attributes: what a model object tells about itself under the codes of eAttribute.
namespace aec {

class CValue;

class CEnumAttribute
{
public:
    constexpr CEnumAttribute(eAttribute code) : m_code(static_cast<int>(code)) {}
    explicit constexpr CEnumAttribute(int code) : m_code(code) {}

    constexpr int getCode() const { return m_code; }
    friend constexpr auto operator<=>(CEnumAttribute, CEnumAttribute) = default;

private:
    int m_code;
};

// Write with insert_or_assign: g++ 12 takes operator[] for the use of a value that was never set.
using AttributeMap = boost::container::flat_map<CEnumAttribute, CValue>;
using AttributeSet = std::set<CEnumAttribute>;

// An absent code throws AecException, or gives the default, or nothing.
CValue getAttributeValueFromMap(const AttributeMap& attributes, CEnumAttribute code);
CValue getAttributeValueFromMapOrDefault(const AttributeMap& attributes, CEnumAttribute code, const CValue& byDefault);
std::optional<CValue> findAttributeValue(const AttributeMap& attributes, CEnumAttribute code);
bool attributeExists(const AttributeMap& attributes, CEnumAttribute code);

// Both maps must hold the code.
bool isAttributeValueEqual(const AttributeMap& first, const AttributeMap& second, CEnumAttribute attribute);
bool isAttributeValueDifferent(const AttributeMap& first, const AttributeMap& second, CEnumAttribute attribute);

// Where both hold a code, merging takes the value of the source and uniting that of the first map.
void mergeAttributeMaps(AttributeMap& target, const AttributeMap& source);
AttributeMap uniteAttributeMaps(const AttributeMap& first, const AttributeMap& second);

AttributeSet intersectAttributeSets(const std::vector<AttributeSet>& sets); // in every one of them
AttributeSet intersectAttributeSet(const AttributeSet& first, const AttributeSet& second);
AttributeSet subtractAttributeSet(const AttributeSet& from, const AttributeSet& codes);

} // namespace aec
