#pragma once

#include "hostapi/StyleType.h"
#include "model/core/UserAttributeContainer.h"
#include "model/reinforcement/ReinforcementParameters.h"

namespace aec {

class IMui;

// The parameters of a bar.
namespace RebarParameter {
inline constexpr int Diameter = 0; // in mm
inline constexpr int ReinforcementClass = 1;
inline constexpr int Sandwich = 2;
} // namespace RebarParameter

// What a bar, a grid or a cage is made of. Some of the parameters are ids of other styles.
class CReinforcementUnitStyle
{
public:
    // With the default values of its type.
    explicit CReinforcementUnitStyle(ReinforcementUnitType type = ReinforcementUnitType::Rebar, std::uint32_t id = 0,
                                     std::wstring name = {});

    std::uint32_t getId() const { return m_id; }
    void setId(std::uint32_t id) { m_id = id; }
    const std::wstring& getName() const { return m_name; }
    void setName(std::wstring name) { m_name = std::move(name); }
    const Guid& getGuid() const { return m_guid; }
    void setGuid(const Guid& guid) { m_guid = guid; }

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

    // For a style that is deleted: parameters that name it get their default values. And for styles that get new ids.
    // Only layered materials, reinforcement classes and reinforcement units are named. Whether anything changed.
    bool resetReferencesToStyle(eStyleType type, int id);
    bool remapStyleReferences(eStyleType type, const std::map<int, int>& newIds);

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

// What users call styles of this kind.
std::wstring getReinforcementUnitStyleKindName(const IMui& texts);

// Every project has styles under the ids 1 to 3, to which the default values of parameters refer, each with a fixed
// GUID. Id 0 has one, too, and stands for no style.
inline constexpr std::uint32_t c_firstFreeReinforcementUnitStyleId = 4;
constexpr bool isPredefinedReinforcementUnitStyle(std::uint32_t id)
{
    return id > 0 && id < c_firstFreeReinforcementUnitStyleId;
}
const Guid& getPredefinedReinforcementUnitStyleGuid(std::uint32_t id); // std::out_of_range for other ids

} // namespace aec
