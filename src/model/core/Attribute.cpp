/*
 * Looks up, compares and combines maps from attribute code to value, and sets of codes. The
 * lookups differ just in what an absent code gives: an exception, the caller's default or an empty
 * optional. They return the value itself and no reference into the map. The set functions rest on
 * the ascending order that std::set keeps.
 */
#include "model/core/Attribute.h"

#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "values/Value.h"

#include <algorithm>
#include <iterator>

namespace aec {

CValue getAttributeValueFromMap(const AttributeMap& attributes, CEnumAttribute code)
{
    const auto entry = attributes.find(code);
    if (entry == attributes.end())
        AEC_THROW(AecException, L"Try to get nonexistent attribute! (code=" + std::to_wstring(code.getCode()) + L')');
    return entry->second;
}

CValue getAttributeValueFromMapOrDefault(const AttributeMap& attributes, CEnumAttribute code, const CValue& byDefault)
{
    const auto entry = attributes.find(code);
    return entry == attributes.end() ? byDefault : entry->second;
}

std::optional<CValue> findAttributeValue(const AttributeMap& attributes, CEnumAttribute code)
{
    const auto entry = attributes.find(code);
    return entry == attributes.end() ? std::nullopt : std::optional(entry->second);
}

bool attributeExists(const AttributeMap& attributes, CEnumAttribute code)
{
    return attributes.contains(code);
}

bool isAttributeValueEqual(const AttributeMap& first, const AttributeMap& second, CEnumAttribute attribute)
{
    // isAttributeValueDifferent comes through here too, so a code missing from either map is a
    // broken precondition and not a difference.
    AEC_ASSERT(attributeExists(first, attribute));
    AEC_ASSERT(attributeExists(second, attribute));
    return first.at(attribute) == second.at(attribute);
}

bool isAttributeValueDifferent(const AttributeMap& first, const AttributeMap& second, CEnumAttribute attribute)
{
    return !isAttributeValueEqual(first, second, attribute);
}

void mergeAttributeMaps(AttributeMap& target, const AttributeMap& source)
{
    // A target {1: a, 2: b} with the source {2: c, 3: d} becomes {1: a, 2: c, 3: d}.
    for (const auto& [code, value] : source)
        target.insert_or_assign(code, value);
}

AttributeMap uniteAttributeMaps(const AttributeMap& first, const AttributeMap& second)
{
    AttributeMap result = first;
    // insert passes over codes that are already there, which lets the first map win: {1: a} and
    // {1: b, 2: c} give {1: a, 2: c}.
    result.insert(second.begin(), second.end());
    return result;
}

AttributeSet intersectAttributeSets(const std::vector<AttributeSet>& sets)
{
    // front() below needs at least one set.
    if (sets.empty())
        return {};
    AttributeSet result = sets.front();
    // The first round meets the first set with itself and changes nothing. {1, 2, 3}, {2, 3} and
    // {3, 4} leave {3}.
    for (const AttributeSet& set : sets)
        result = intersectAttributeSet(result, set);
    return result;
}

AttributeSet intersectAttributeSet(const AttributeSet& first, const AttributeSet& second)
{
    AttributeSet result;
    std::set_intersection(first.begin(), first.end(), second.begin(), second.end(),
                          std::inserter(result, result.end()));
    return result;
}

AttributeSet subtractAttributeSet(const AttributeSet& from, const AttributeSet& codes)
{
    AttributeSet result;
    std::set_difference(from.begin(), from.end(), codes.begin(), codes.end(), std::inserter(result, result.end()));
    return result;
}

} // namespace aec
