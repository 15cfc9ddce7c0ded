#pragma once

#include "base/Assertion.h"
#include "hostapi/StyleType.h"
#include "model/mepstyles/LocalizedString.h"

#include <array>
#include <variant>

// The parameters of electrical devices. Their styles have no fixed record: a template of the host defines the
// parameters of a kind of devices, and a style holds a value for each.
namespace aec {

// The id of another style, from 1.
class StyleIdValue
{
public:
    StyleIdValue(std::int32_t value) : m_value(value) { AEC_ASSERT(m_value >= 1); }
    operator std::int32_t() const { return m_value; }

private:
    std::int32_t m_value;
};

// The order is that of the alternatives of both variants; the host relies on it.
enum class eTemplateParam : std::size_t
{
    Integer,
    Real,
    Text,
    ListItem, // the value of the item chosen
    CodedText,
    StyleId
};

// What a style says of a parameter. Texts are compared by their bytes and numbers exactly.
using ParamValueVariant = std::variant<std::int32_t, double, std::string, std::string, std::string, StyleIdValue>;

template <eTemplateParam kind, class Content>
ParamValueVariant makeParamValue(Content&& content)
{
    return ParamValueVariant(std::in_place_index<static_cast<std::size_t>(kind)>, std::forward<Content>(content));
}

struct ParamDefinitionBase
{
    CLocalizedString name{};
    std::string text{}; // the host's own, as are the codes of measure units
};

template <class Value>
struct NumberParamDefinition : ParamDefinitionBase
{
    Value defaultValue{};
    std::uint32_t measureUnit = 0;
    Value minValue{};
    Value maxValue{};
};

struct TextParamDefinition : ParamDefinitionBase
{
    std::string defaultValue{};
    std::uint32_t measureUnit = 0;
};

struct ListParamDefinition : TextParamDefinition
{
    struct Item
    {
        CLocalizedString caption{};
        std::string value{};
    };
    std::vector<Item> items{};
};

struct CodedTextParamDefinition : TextParamDefinition
{
    std::uint32_t code = 0;
};

struct StyleParamDefinition : NumberParamDefinition<std::int32_t>
{
    eStyleType styleType = eStyleType::Undefined; // of the style that the parameter names
};

using ParamDefinitionVariant =
    std::variant<NumberParamDefinition<std::int32_t>, NumberParamDefinition<double>, TextParamDefinition,
                 ListParamDefinition, CodedTextParamDefinition, StyleParamDefinition>;

class CStyleTemplate
{
public:
    std::vector<Guid> getParamIds() const; // in the order of their bytes
    bool hasParam(const Guid& id) const { return m_definitions.contains(id); }
    void removeParam(const Guid& id) { m_definitions.erase(id); }
    const ParamDefinitionVariant& getParamDefinition(const Guid& id) const; // std::out_of_range when there is none
    void setParamDefinition(const Guid& id, ParamDefinitionVariant definition);

    const std::vector<CLocalizedItemList>& getParamGroups() const { return m_groups; }
    std::vector<CLocalizedItemList>& getParamGroups() { return m_groups; }

    // Four ids of the host's own; std::out_of_range for another index.
    const Guid& getLinkedId(std::size_t index) const { return m_linkedIds.at(index); }
    void setLinkedId(std::size_t index, const Guid& id) { m_linkedIds.at(index) = id; }

    // The kind of devices: one of those listed in TemplateKinds.cpp.
    const Guid& getTemplateKindId() const { return m_kindId; }
    void setTemplateKindId(const Guid& id) { m_kindId = id; }

    const CLocalizedString& getName() const { return m_name; }
    CLocalizedString& getName() { return m_name; }

private:
    std::map<Guid, ParamDefinitionVariant> m_definitions;
    std::vector<CLocalizedItemList> m_groups;
    std::array<Guid, 4> m_linkedIds{};
    Guid m_kindId{};
    CLocalizedString m_name;
};

} // namespace aec
