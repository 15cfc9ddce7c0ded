/*
 * Keeps the parameters of a reinforcement unit style as values by key, and knows from the style's
 * type which of them are ids of other styles. The type selects a ReinforcementParameters table,
 * which supplies the default values and the sets of referencing keys; a type without a table has
 * neither. Resetting and remapping references both take their keys from getKeys, so they follow
 * the current type. The rest creates new styles and gives the predefined ones their GUIDs.
 */
#include "model/reinforcement/ReinforcementUnitStyle.h"

#include "base/Assertion.h"
#include "hostapi/IMui.h"
#include "model/core/StyleTypes.h"

#include <stdexcept>

namespace aec {

namespace {

// Users give bars other attributes than grids and cages.
Guid getAttributedEntityId(ReinforcementUnitType type)
{
    switch (type) {
    case ReinforcementUnitType::None:
        return StyleTypes::UndefinedStyle;
    case ReinforcementUnitType::Rebar:
        return guidFromString("608EDB78-96F3-40A6-A0EC-71000105581B");
    default:
        return getStyleTypeGuid(eStyleType::eReinforcementUnitStyle);
    }
}

} // namespace

CReinforcementUnitStyle::CReinforcementUnitStyle(ReinforcementUnitType type, std::uint32_t id, std::wstring name)
    : m_id(id), m_name(std::move(name)), m_userAttributes(getAttributedEntityId(type)), m_type(type)
{
    // The defaults are copied, so later changes stay in this style. For a type without a table the
    // map stays empty, and getParameter throws for every key.
    if (const ReinforcementParameters* parameters = getReinforcementParameters(type))
        m_parameters = parameters->defaultValues;
}

void CReinforcementUnitStyle::setType(ReinforcementUnitType type)
{
    // Without this, setting the same type again would drop the user attributes.
    if (type == m_type)
        return;
    // A value stays if the new type has the same key with the same value type: a diameter changed
    // by the user survives when the new default under key 0 is a double, too. Keys that only the
    // old type has also stay in the map, and operator== compares them.
    if (const ReinforcementParameters* parameters = getReinforcementParameters(type))
        for (const auto& [key, value] : parameters->defaultValues)
            if (const auto known = m_parameters.find(key);
                known == m_parameters.end() || known->second.getTypeId() != value.getTypeId())
                m_parameters.insert_or_assign(key, value);
    m_type = type;
    m_userAttributes = CUserAttributeContainer(getAttributedEntityId(type));
}

const CValue& CReinforcementUnitStyle::getParameter(int key) const
{
    const auto found = m_parameters.find(key);
    if (found == m_parameters.end())
        throw std::out_of_range("The reinforcement unit style has no parameter " + std::to_string(key));
    return found->second;
}

const std::set<int>& CReinforcementUnitStyle::getKeys(eStyleType type) const
{
    // The function returns references into the table, so the empty substitute has to be static to
    // outlive the call.
    static const ReinforcementParameters none;
    const ReinforcementParameters* known = getReinforcementParameters(m_type);
    const ReinforcementParameters& parameters = known ? *known : none;
    switch (type) {
    case eStyleType::eSandwiches:
        return parameters.sandwichKeys;
    case eStyleType::eReinforcementClass:
        return parameters.reinforcementClassKeys;
    case eStyleType::eReinforcementUnitStyle:
        return parameters.unitStyleKeys;
    default:
        AEC_FAIL("Wrong value of eStyleType");
    }
}

bool CReinforcementUnitStyle::resetReferencesToStyle(eStyleType type, int id)
{
    return resetParametersReferencingStyle(getReinforcementParameters(m_type), m_parameters, getKeys(type), id);
}

bool CReinforcementUnitStyle::remapStyleReferences(eStyleType type, const std::map<int, int>& newIds)
{
    // The qualification is needed, because the member of the same name hides the free function.
    return aec::remapStyleReferences(m_parameters, getKeys(type), newIds);
}

bool operator==(const CReinforcementUnitStyle& a, const CReinforcementUnitStyle& b)
{
    return a.m_type == b.m_type && a.m_name == b.m_name && a.m_parameters == b.m_parameters &&
           a.m_userAttributes == b.m_userAttributes;
}

ReinforcementUnitType getReinforcementUnitType(const IParametricStyle& style)
{
    const auto* pReinforcementUnitStyle = dynamic_cast<const CReinforcementUnitStyle*>(&style);
    // The cast of a pointer gives null for another class instead of throwing, and the assertion
    // catches that.
    AEC_ASSERT(pReinforcementUnitStyle);
    return pReinforcementUnitStyle->getType();
}

std::shared_ptr<IParametricStyle> CReinforcementUnitStyleCreator::create(const std::wstring& name,
                                                                         ReinforcementUnitType type) const
{
    // Id 0 stands for no style, so the new one needs a real id from setId before anything can
    // refer to it.
    return std::make_shared<CReinforcementUnitStyle>(type, 0, name);
}

std::wstring CReinforcementUnitStyleCreator::getStyleKindName() const
{
    return m_texts.getText(149);
}

const Guid& getPredefinedStyleGuid(std::uint32_t id)
{
    // The position is the id, so the order must not change. The size comes from
    // getFirstFreeStyleId: raising that limit calls for another GUID here. The array is static
    // because a reference into it is returned.
    static constexpr std::array<Guid, getFirstFreeStyleId()> guids = {
        guidFromString("581CF7E9-724D-42C4-8522-7EC3D68F9938"), guidFromString("17C47D66-F05A-4419-886D-F84047564A50"),
        guidFromString("7D440DA1-FCAC-46DB-A079-BE00503EB653"), guidFromString("85B1C37B-C90B-4474-8849-B00FA330E002")};
    return guids.at(id);
}

} // namespace aec
