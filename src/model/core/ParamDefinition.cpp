#include "model/core/ParamDefinition.h"

namespace aec {

namespace {

template <std::size_t kind>
ParamDefinition makeDefinition(std::wstring name)
{
    using Definition = std::variant_alternative_t<kind, detail::ParamDefinitionVariant>;
    using Traits = ParamValueTraits<CheckedParamValue<static_cast<ParamKind>(kind)>>;

    if constexpr (Traits::c_isNumber)
        return Definition(std::move(name), Traits::defaultValue(), Traits::minValue(), Traits::maxValue(),
                          Traits::c_defaultMeasureUnit);
    else if constexpr (Traits::c_kind == ParamKind::Enumeration)
        return Definition(std::move(name), {}, {}, Traits::c_defaultMeasureUnit);
    else
        return Definition(std::move(name), Traits::defaultValue(), Traits::c_defaultMeasureUnit);
}

template <std::size_t... kinds>
ParamDefinition makeDefinition(std::size_t kind, std::wstring name, std::index_sequence<kinds...>)
{
    using Make = ParamDefinition (*)(std::wstring);
    static constexpr Make makers[] = {makeDefinition<kinds>...};
    AEC_ASSERT(kind < std::size(makers));
    return makers[kind](std::move(name));
}

} // namespace

CEnumParamDefinition::CEnumParamDefinition(std::wstring name, std::wstring defaultValue,
                                           std::vector<std::wstring> items, std::uint32_t measureUnit)
    : CSimpleParamDefinition(std::move(name), std::move(defaultValue), measureUnit), m_items(std::move(items))
{
    if (m_items.empty())
        m_items.push_back(m_defaultValue.get());
    AEC_ASSERT(hasItemWithValue(CSimpleParamDefinition::defaultValue()));
}

bool CEnumParamDefinition::hasItemWithValue(const CheckedParamValue<ParamKind::Enumeration>& value) const
{
    return std::find(m_items.begin(), m_items.end(), value.get()) != m_items.end();
}

ParamDefinition::ParamDefinition() : ParamDefinition(makeDefinition<0>({})) {}

const std::wstring& getParamName(const ParamDefinition& definition)
{
    return std::visit([](const auto& alternative) -> const std::wstring& { return alternative.name(); }, definition);
}

UserAttributeValue makeDefaultValue(const ParamDefinition& definition)
{
    return std::visit(
        []<class Definition>(const Definition& alternative) {
            using TValue = std::remove_cvref_t<decltype(alternative.defaultValue())>;
            return makeUserAttributeValue<ParamValueTraits<TValue>::c_kind>(alternative.defaultValue().get());
        },
        definition);
}

ParamDefinition makeParamDefinition(ParamKind kind, std::wstring name)
{
    return makeDefinition(static_cast<std::size_t>(kind), std::move(name),
                          std::make_index_sequence<std::variant_size_v<detail::ParamDefinitionVariant>>());
}

ParamDefinition makeParamDefinition(ParamKind kind, std::wstring name, std::wstring defaultText,
                                    std::vector<std::wstring> items)
{
    if (kind != ParamKind::Enumeration)
        return {};
    return CEnumParamDefinition(std::move(name), std::move(defaultText), std::move(items), 0);
}

ParamDefinition makeEnumParamDefinition(std::wstring name, std::vector<std::wstring> items)
{
    if (items.empty())
        return makeParamDefinition(ParamKind::Enumeration, std::move(name));
    std::wstring first = items.front();
    return makeParamDefinition(ParamKind::Enumeration, std::move(name), std::move(first), std::move(items));
}

} // namespace aec
