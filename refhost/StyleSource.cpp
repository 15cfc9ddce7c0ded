#include "refhost/StyleSource.h"

#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "values/Locale.h"

namespace refhost {

using namespace aec;

void StyleSource::addReinforcementUnitStyles()
{
    std::map<std::uint32_t, CReinforcementUnitStyle> styles;
    const auto add = [&](std::uint32_t id, ReinforcementUnitType type, const wchar_t* name) {
        CReinforcementUnitStyle style(type, id, name);
        style.setGuid(getPredefinedReinforcementUnitStyleGuid(id));
        styles.emplace(id, std::move(style));
    };
    add(1, ReinforcementUnitType::Rebar, L"Bar");
    add(2, ReinforcementUnitType::Grid, L"Grid");
    add(3, ReinforcementUnitType::Cage, L"Cage");
    getStyles<CReinforcementUnitStyle>().addStyles(styles);
}

std::uint32_t StyleSource::getReinforcementUnitStyleId(double diameter, std::uint32_t classId, std::uint32_t sandwichId)
{
    const auto [known, isNew] = m_barStyleIds.try_emplace({diameter, classId, sandwichId}, 0);
    if (isNew) {
        auto& styles = getStyles<CReinforcementUnitStyle>();
        known->second = styles.takeNextId();
        CReinforcementUnitStyle style(ReinforcementUnitType::Rebar, known->second,
                                      CLocale::system().format(diameter) + L" " + getReinforcementClassName(classId));
        style.setParameter(RebarParameter::Diameter, diameter);
        style.setParameter(RebarParameter::ReinforcementClass, int(classId));
        style.setParameter(RebarParameter::Sandwich, int(sandwichId));
        styles.addStyles({{style.getId(), style}});
    }
    return known->second;
}

} // namespace refhost
