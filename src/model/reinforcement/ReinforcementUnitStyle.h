#pragma once

#include "model/core/UserAttributeContainer.h"
#include "model/reinforcement/IParametricStyle.h"

#include <array>

namespace aec {

class IMui;

// The parameters of a bar.
namespace RebarParameter {
inline constexpr int Diameter = 0; // in mm
inline constexpr int ReinforcementClass = 1;
inline constexpr int Sandwich = 2;
} // namespace RebarParameter

// What a bar, a grid or a cage is made of. Some of the parameters are ids of other styles.
class CReinforcementUnitStyle final : public IParametricStyle
{
public:
    // With the default values of its type.
    explicit CReinforcementUnitStyle(ReinforcementUnitType type = ReinforcementUnitType::Rebar, std::uint32_t id = 0,
                                     std::wstring name = {});

    const std::wstring& getName() const override { return m_name; }
    void setName(std::wstring name) override { m_name = std::move(name); }
    std::uint32_t getId() const override { return m_id; }
    void setId(std::uint32_t id) override { m_id = id; }
    const Guid& getGuid() const override { return m_guid; }
    void setGuid(const Guid& guid) override { m_guid = guid; }

    ReinforcementUnitType getType() const { return m_type; }
    // Drops the user attributes, and gives default values to the parameters that the old type hasn't or means
    // otherwise.
    void setType(ReinforcementUnitType type);

    bool hasParameter(int key) const { return m_parameters.contains(key); }
    const CValue& getParameter(int key) const; // throws std::out_of_range when there is none
    void setParameter(int key, const CValue& value) { m_parameters.insert_or_assign(key, value); }
    const std::map<int, CValue>& getParameters() const { return m_parameters; }
    void setParameters(std::map<int, CValue> parameters) { m_parameters = std::move(parameters); }

    CUserAttributeContainer& getUserAttributes() { return m_userAttributes; }
    const CUserAttributeContainer& getUserAttributes() const { return m_userAttributes; }

    // Only layered materials, reinforcement classes and reinforcement units are named.
    bool resetReferencesToStyle(eStyleType type, int id) override;
    bool remapStyleReferences(eStyleType type, const std::map<int, int>& newIds) override;
    // The parameters that name them.
    const std::set<int>& getSandwichKeys() const { return getKeys(eStyleType::eSandwiches); }
    const std::set<int>& getReinforcementClassKeys() const { return getKeys(eStyleType::eReinforcementClass); }
    const std::set<int>& getUnitStyleKeys() const { return getKeys(eStyleType::eReinforcementUnitStyle); }

    // Whatever the id and the GUID.
    friend bool operator==(const CReinforcementUnitStyle& a, const CReinforcementUnitStyle& b);

private:
    const std::set<int>& getKeys(eStyleType type) const;

    std::uint32_t m_id;
    std::wstring m_name;
    std::map<int, CValue> m_parameters;
    CUserAttributeContainer m_userAttributes;
    ReinforcementUnitType m_type;
    Guid m_guid;
};

// Fails for a style of another kind.
ReinforcementUnitType getReinforcementUnitType(const IParametricStyle& style);

// In the order in which they are offered.
constexpr std::array<ReinforcementUnitType, 3> getReinforcementUnitTypes()
{
    return {ReinforcementUnitType::Rebar, ReinforcementUnitType::Cage, ReinforcementUnitType::Grid};
}

class CReinforcementUnitStyleCreator final : public IParametricStyleCreator
{
public:
    explicit CReinforcementUnitStyleCreator(const IMui& texts) : m_texts(texts) {}

    std::shared_ptr<IParametricStyle> create(const std::wstring& name, ReinforcementUnitType type) const override;
    std::wstring getStyleKindName() const override;

private:
    const IMui& m_texts;
};

// Every project has reinforcement unit styles under the ids 1 to 3, to which the default values of parameters refer,
// each with a fixed GUID. Id 0 has one, too, and stands for no style.
constexpr std::uint32_t getFirstFreeStyleId()
{
    return 4;
}
constexpr bool isPredefinedStyleId(std::uint32_t id)
{
    return id > 0 && id < getFirstFreeStyleId();
}
const Guid& getPredefinedStyleGuid(std::uint32_t id); // std::out_of_range for other ids

} // namespace aec
