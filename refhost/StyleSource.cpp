/*
 * Fills a new style source and answers for two things that are made on demand: bar styles and the
 * bodies of styles. The constructor first creates an empty store for each kind of style, then puts
 * the predefined styles into them. Each change of a store raises the shared version, and
 * getStyleSolid compares that version with the one its kept bodies belong to. Making a bar style
 * is the exception that leaves the version as it was.
 */
#include "refhost/StyleSource.h"

#include "aecmath/Contours.h"
#include "aecmath/Solids.h"
#include "model/annotation/TextStyle.h"
#include "model/elements/BuildingElementStyle.h"
#include "model/elements/Sandwich.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mep/StyleReader.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/WindowStyleDesc.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "refhost/bodies/Bodies.h"
#include "values/Locale.h"

namespace refhost {

using namespace aec;

StyleSource::StyleSource(const IMui& texts)
{
    addKind<Material>();
    addKind<Sandwich>();
    addKind<CReinforcementUnitStyle>();
    addKind<CDoorStyleDesc>();
    addKind<CWindowStyleDesc>();
    addKind<CBuildingElementStyle>();
    addKind<TextStyleDescription>();
    addKind<MarkStyleDescription>();
    // Needs the store of CReinforcementUnitStyle, so it comes after the kinds are added.
    addReinforcementUnitStyles();
    addMepKinds(texts);
}

void StyleSource::addReinforcementUnitStyles()
{
    std::map<std::uint32_t, CReinforcementUnitStyle> styles;
    const auto add = [&](std::uint32_t id, ReinforcementUnitType type, const wchar_t* name) {
        CReinforcementUnitStyle style(type, id, name);
        style.setGuid(getPredefinedStyleGuid(id));
        styles.emplace(id, std::move(style));
    };
    add(1, ReinforcementUnitType::Rebar, L"Bar");
    add(2, ReinforcementUnitType::Grid, L"Grid");
    add(3, ReinforcementUnitType::Cage, L"Cage");
    // Adding ids 1 to 3 moves the next free id to 4, so bar styles made later can't take the place
    // of these.
    getStyles<CReinforcementUnitStyle>().addStyles(styles);
}

// Gives equal combinations of diameter, class and sandwich the same style, which is made at the
// first request.
std::uint32_t StyleSource::getReinforcementUnitStyleId(double diameter, std::uint32_t classId, std::uint32_t sandwichId)
{
    // Looks up and reserves in one step. The 0 is a placeholder that is replaced below when the
    // entry is new.
    const auto [known, isNew] = m_barStyleIds.try_emplace({diameter, classId, sandwichId}, 0);
    if (isNew) {
        auto& styles = getStyles<CReinforcementUnitStyle>();
        known->second = styles.takeNextId();
        CReinforcementUnitStyle style(ReinforcementUnitType::Rebar, known->second,
                                      CLocale::system().format(diameter) + L" " + getReinforcementClassName(classId));
        style.setParameter(RebarParameter::Diameter, diameter);
        style.setParameter(RebarParameter::ReinforcementClass, int(classId));
        style.setParameter(RebarParameter::Sandwich, int(sandwichId));
        // addStyles raises m_version through the reference that the store holds. Putting the old
        // value back keeps the bodies made so far from being thrown away for each new bar style.
        const std::uint64_t version = m_version;
        styles.addStyles({{style.getId(), style}});
        m_version = version; // no body can show it yet
    }
    return known->second;
}

std::uint32_t StyleSource::add(eStyleType type, const CTemplatedStyle& style) const
{
    return add(getTemplatedStyles(type), style);
}

void StyleSource::addMepKinds(const IMui& texts)
{
    addKind<CMepSystemStyleDescription>();
    addKind<CMepPipeStyleDescription>();
    addKind<CAirDuctStyleDescription>();
    addKind<CLineElectricalCircuitStyleDescription>();
    addKind<CConductorStyleDescription>();
    addKind<CPipeAccessoryStyle>();
    addKind<CAirAccessoryStyle>();
    addKind<CPipeComponentStyle>();
    addKind<CAirComponentStyle>();
    addKind<CMepEquipment2Style>();
    addKind<CAirEquipmentStyle>();
    addKind<CPlumbingFixtureStyle>();
    // These kinds share the class CTemplatedStyle, so they can't be told apart by type and are
    // kept by eStyleType instead. Each answers unknown ids with a style that carries the GUID of
    // its kind.
    for (const eStyleType type :
         {eStyleType::eLightFixtureStyle, eStyleType::eWiringAccessoryStyle, eStyleType::eDistributionBoardStyle})
        m_templatedKinds.emplace(
            type, std::make_unique<Styles<CTemplatedStyle>>(m_version, CTemplatedStyle(getStyleTypeGuid(type))));

    const CSystemTypeFactory types(texts);
    std::map<std::uint32_t, CMepSystemStyleDescription> systems;
    // One system per type, under the fixed id and GUID that getDefaultStyle names for it.
    for (const eSystemType type : types.getAllSystemTypes()) {
        const auto [guid, id] = CMepSystemStyleDescription::getDefaultStyle(type);
        systems.emplace(id,
                        CMepSystemStyleDescription(id, guid, types.getSystemTypeName(type), SystemParameters(type)));
    }
    getStyles<CMepSystemStyleDescription>().addStyles(systems);

    // Of a style that has neither parameters nor a body of its own.
    const SPtr<MbModel> unknownBody(new MbModel);
    // The base is a square of 100 by 100 around the origin.
    unknownBody->AddItem(aecmath::createExtrusionSolid(*aecmath::createRectContour({-50, -50, 50, 50}), 100, 0, 0));
    m_models.setModel(DefaultGeometryId, unknownBody);
}

// Returns the kept body of a style or makes it. Bodies of all styles are dropped at the first
// request after a version change, since a changed style may show in any of them.
SPtr<const MbSolid> StyleSource::getStyleSolid(eStyleType type, std::uint32_t id) const
{
    if (m_bodiesVersion != m_version)
        m_bodies.clear();
    m_bodiesVersion = m_version;
    const auto [place, isNew] = m_bodies.try_emplace({type, id});
    // Whatever makeStyleBody returns is kept, so a style is worked out once per version.
    if (isNew)
        place->second = makeStyleBody(*this, type, id);
    return place->second;
}

} // namespace refhost
