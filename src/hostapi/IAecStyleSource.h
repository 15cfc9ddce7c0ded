#pragma once

#include "hostapi/StyleType.h"
#include "kernel/RefItem.h"

#include <map>
#include <memory>
#include <string>
#include <typeinfo>

class MbSolid;

namespace aec {

class CAirAccessoryStyle;
class CAirComponentStyle;
class CAirDuctStyleDescription;
class CAirEquipmentStyle;
class CBuildingElementStyle;
class CConductorStyleDescription;
class CDoorStyleDesc;
class CLineElectricalCircuitStyleDescription;
class CMepEquipment2Style;
class CMepPipeStyleDescription;
class CMepSystemStyleDescription;
class CPipeAccessoryStyle;
class CPipeComponentStyle;
class CPlumbingFixtureStyle;
class CReinforcementUnitStyle;
class CTemplatedStyle;
class CUserDefinedSectionProfile;
class CWindowStyleDesc;
class IGeometryModelStorage;
class IStyledObject;
class SectionStyleDescription;
struct MarkStyleDescription;
struct Material;
struct Sandwich;
struct TextStyleDescription;

class IAnyStyles
{
public:
    virtual ~IAnyStyles() = default;
};

// The styles of one kind, by id. Ids 0 and 1 are never given to new styles.
template <class Style>
class IStyles : public IAnyStyles
{
public:
    virtual Style getStyle(std::uint32_t id) const = 0; // one with default values for an unknown id
    virtual std::map<std::uint32_t, Style> getStyles() const = 0;
    // Adds new styles, and replaces those whose ids are there already. An import does so at its end.
    virtual void addStyles(const std::map<std::uint32_t, Style>& styles) = 0;
    virtual std::uint32_t takeNextId() = 0; // above all ids in use
};

// The section styles of beams, columns or plates.
class ISectionStyles
{
public:
    virtual ~ISectionStyles() = default;
    virtual SectionStyleDescription getStyleDescription(std::uint32_t id) const = 0; // with a profile, for every id
    // The id of a style with this name, profile and user attributes; a new one when there is none.
    virtual std::uint32_t registerStyle(const SectionStyleDescription& style) = 0;
    virtual void addStyleUser(eStyleType, IStyledObject*) {}
    virtual void removeStyleUser(eStyleType, IStyledObject*) {}
};

class IStyleGeometrySource
{
public:
    virtual ~IStyleGeometrySource() = default;
    // The body of a style in the style's own axes; null when it has none.
    virtual SPtr<const MbSolid> getStyleSolid(eStyleType type, std::uint32_t id) const = 0;
};

// The styles, materials and 3D models of a project. Id 1 stands for no style of its own: no layered material, a hole
// without door or window.
class IAecStyleSource
{
public:
    virtual ~IAecStyleSource() = default;

    // The record of an id, by value. These are templates so that a caller needs no other styles than its own:
    //
    //     const CDoorStyleDesc style = source.getDoorStyle(door.getStyleId());
    //
    // clang-format off
    template <class S = Material> S getMaterial(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = Sandwich> S getSandwich(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CDoorStyleDesc> S getDoorStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CWindowStyleDesc> S getWindowStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CBuildingElementStyle> S getBuildingElementStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CReinforcementUnitStyle> S getReinforcementUnitStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CMepSystemStyleDescription> S getMepSystemStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CMepPipeStyleDescription> S getMepPipeStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CAirDuctStyleDescription> S getAirDuctStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CLineElectricalCircuitStyleDescription> S getLineElectricalCircuitStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CConductorStyleDescription> S getConductorStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CPipeAccessoryStyle> S getPipeAccessoryStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CAirAccessoryStyle> S getAirAccessoryStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CPipeComponentStyle> S getPipeComponentStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CAirComponentStyle> S getAirComponentStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CMepEquipment2Style> S getMepEquipmentStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CAirEquipmentStyle> S getAirEquipmentStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = CPlumbingFixtureStyle> S getPlumbingFixtureStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    // For light fixtures, wiring accessories and distribution boards.
    template <class S = CTemplatedStyle> S getTemplatedStyle(eStyleType type, std::uint32_t id) const { return getTemplatedStyles(type).getStyle(id); }
    template <class S = TextStyleDescription> S getTextStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    template <class S = TextStyleDescription> S getDefaultTextStyle() const { return getStyles<S>().getStyle(1); }
    template <class S = MarkStyleDescription> S getMarkStyle(std::uint32_t id) const { return getStyles<S>().getStyle(id); }
    // clang-format on

    // All styles of a kind, for those who add to them: getStyles<Sandwich>().takeNextId().
    template <class Style>
    IStyles<Style>& getStyles() const
    {
        return static_cast<IStyles<Style>&>(getStylesOf(typeid(Style)));
    }

    virtual ISectionStyles& getSectionStyles(eStyleType type) const = 0;
    ISectionStyles& getColumnStyles() const { return getSectionStyles(eStyleType::eColumnStyle); }
    ISectionStyles& getBeamStyles() const { return getSectionStyles(eStyleType::eBeamStyle); }
    ISectionStyles& getPlateStyles() const { return getSectionStyles(eStyleType::ePlateStyle); }
    // The profile that the project keeps for an imported one: an equal one, or this itself.
    virtual std::shared_ptr<CUserDefinedSectionProfile>
    adoptSectionProfile(const std::shared_ptr<CUserDefinedSectionProfile>& profile) = 0;

    // Reinforcement classes are steel grades, known by their names. What is missing is made.
    virtual std::wstring getReinforcementClassName(std::uint32_t id) const = 0;
    virtual std::uint32_t getReinforcementClassId(const std::wstring& name) = 0;
    virtual std::uint32_t getReinforcementUnitStyleId(double diameter, std::uint32_t classId,
                                                      std::uint32_t sandwichId) = 0;

    virtual const IGeometryModelStorage& getModelStorage() const = 0;
    virtual const IStyleGeometrySource& getStyleGeometrySource() const = 0;

    // Objects report themselves as users of styles when they come into being, copies included, and before they go. At
    // both times the object is incomplete: the pointer may be kept, not called. The source outlives all objects. As
    // destructors make these calls, none of them may throw, nor may getSectionStyles and its removeStyleUser.
    virtual void registerStyledObject(IStyledObject*) {}
    virtual void unregisterStyledObject(IStyledObject*) {}
    virtual void registerReinforcedObject(IStyledObject*) {}
    virtual void unregisterReinforcedObject(IStyledObject*) {}
    virtual void registerDoorObject(IStyledObject*) {}
    virtual void unregisterDoorObject(IStyledObject*) {}
    virtual void registerWindowObject(IStyledObject*) {}
    virtual void unregisterWindowObject(IStyledObject*) {}
    virtual void registerBuildingElementObject(IStyledObject*) {}
    virtual void unregisterBuildingElementObject(IStyledObject*) {}
    virtual void registerMarkStyledObject(IStyledObject*) {}
    virtual void unregisterMarkStyledObject(IStyledObject*) {}
    virtual void registerEmbeddedStyledObject(IStyledObject*) {}
    virtual void unregisterEmbeddedStyledObject(IStyledObject*) {}
    virtual void registerMepObject(eStyleType, IStyledObject*) {}
    virtual void unregisterMepObject(eStyleType, IStyledObject*) {}

protected:
    // The IStyles of a class of styles. Whatever a file holds, an import asks for materials, sandwiches, doors,
    // windows, plumbing fixtures, equipment, air equipment and MEP systems.
    virtual IAnyStyles& getStylesOf(const std::type_info& style) const = 0;
    virtual IStyles<CTemplatedStyle>& getTemplatedStyles(eStyleType type) const = 0;
};

} // namespace aec
