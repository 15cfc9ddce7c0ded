/*
 * Sorts system types into groups and finds their names, both from one table of ranges. findGroup
 * leads from a type to its row, and the group and the name of a type build on it; lists of types
 * walk the ranges the other way. A new type has to keep the ranges ascending and without gaps, and
 * the host's texts in the same order.
 */
#include "model/mepstyles/SystemType.h"

#include "base/Assertion.h"
#include "hostapi/IMui.h"

#include <stdexcept>

namespace aec {

namespace {

// The groups take the types in order.
constexpr struct
{
    eSystemTypeGroup group;
    eSystemType first, last;
    std::uint32_t firstName; // text of the host
} c_groups[] = {
    {eSystemTypeGroup::Pipes, eSystemType::ColdWater, eSystemType::OtherPipes, 891},
    {eSystemTypeGroup::Ducts, eSystemType::SupplyAir, eSystemType::OtherAir, 945},
    {eSystemTypeGroup::Electrical, eSystemType::Power, eSystemType::OtherElectrical, 951},
    {eSystemTypeGroup::None, eSystemType::None, eSystemType::None, 0},
};

const auto* findGroup(eSystemType type)
{
    // The upper bound suffices because the rows ascend without gaps: 14 is above 11 but not above
    // 17, so it is a duct type. 22 is above all of them and gives null.
    const auto* found = std::ranges::find_if(c_groups, [&](const auto& row) { return type <= row.last; });
    return found == std::end(c_groups) ? nullptr : found;
}

} // namespace

eSystemTypeGroup getGroupOfSystemType(eSystemType type)
{
    const auto* row = findGroup(type);
    if (!row)
        throw std::out_of_range("no MEP system type: " + std::to_string(static_cast<std::uint32_t>(type)));
    return row->group;
}

// The group None gives a list of None alone, and a number that is no group an empty list.
std::vector<eSystemType> getSystemTypesOfGroup(eSystemTypeGroup group)
{
    std::vector<eSystemType> types;
    for (const auto& row : c_groups)
        if (row.group == group)
            for (auto type = static_cast<std::uint32_t>(row.first); type <= static_cast<std::uint32_t>(row.last);
                 ++type)
                types.push_back(static_cast<eSystemType>(type));
    return types;
}

std::vector<eSystemTypeGroup> getAllSystemTypeGroups()
{
    return {eSystemTypeGroup::Pipes, eSystemTypeGroup::Ducts, eSystemTypeGroup::Electrical};
}

void CSystemTypeGroupSwitch::invoke(eSystemTypeGroup group) const
{
    const auto it = m_callbacks.find(group);
    AEC_ASSERT(it != m_callbacks.cend());
    // A callback that is present but empty throws std::bad_function_call here.
    it->second();
}

std::vector<eSystemType> CSystemTypeFactory::getAllSystemTypes() const
{
    std::vector<eSystemType> all;
    for (const eSystemTypeGroup group : getAllSystemTypeGroups())
        for (const eSystemType type : getSystemTypesOfGroup(group))
            all.push_back(type);
    return all;
}

std::wstring CSystemTypeFactory::getSystemTypeName(eSystemType type) const
{
    const auto* row = findGroup(type);
    // None has a row of its own, so the null check alone would let it through.
    if (!row || row->group == eSystemTypeGroup::None)
        AEC_FAIL("Unknown system type");
    // The texts follow the order of the types: PressurisationAir has 945 + 14 - 12 = 947.
    return m_texts.getText(row->firstName + static_cast<std::uint32_t>(type) - static_cast<std::uint32_t>(row->first));
}

std::vector<std::wstring> CSystemTypeFactory::getSystemTypeNames(const std::vector<eSystemType>& types) const
{
    std::vector<std::wstring> names;
    for (const eSystemType type : types)
        names.push_back(getSystemTypeName(type));
    return names;
}

} // namespace aec
