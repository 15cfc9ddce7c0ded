#pragma once

#include "hostapi/StyleType.h"
#include "kernel/Color.h"
#include "model/core/Attribute.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

class CItemIdSet;

// What elements of different classes have in common beside their bases. ElementAspects.h implements it.
namespace aec {

class IObjectProvider;
struct Sandwich;

// An object that refers to styles of the host.
class IStyledObject
{
public:
    virtual ~IStyledObject() = default;
    // Only for the types that the object uses.
    virtual void setStyleId(eStyleType type, std::uint32_t id) = 0;
    virtual std::uint32_t getStyleId(eStyleType type) const = 0;
    virtual std::map<eStyleType, std::uint32_t> getStyles() const = 0;
    // Objects whose styles change with this one's.
    virtual CItemIdSet getRelatedObjectIds() const = 0;
};

// An element made of one material or of layers.
class ILayeredMaterialObject
{
public:
    virtual ~ILayeredMaterialObject() = default;
    virtual std::uint32_t getMaterialId() const = 0; // the id of a sandwich
    virtual void setMaterialId(std::uint32_t id) = 0;
    virtual void resetMaterialId() = 0;
    virtual bool isMaterialSet() const = 0;
    virtual std::optional<Sandwich> getLayeredMaterial() const = 0; // nothing when none is set

    // The colour of the whole body when it has one of its own; without it the materials give theirs. It belongs to the
    // material that the element has when it is set, and isn't there while the element has another one, or that one
    // another colour, if its colour is given here (BodyMaterial.h). A host that loads an element gives the material and
    // then this, with getPlaceholderColor of that material and 0 as the default.
    virtual std::optional<MbColor> getBodyColor() const = 0;
    virtual void setBodyColor(const std::optional<MbColor>& color, std::optional<std::uint32_t> materialColor) = 0;
};

class IReinforcedShape
{
public:
    virtual ~IReinforcedShape() = default;
    virtual std::uint32_t getReinforcementStyleId() const = 0;
    virtual void setReinforcementStyleId(std::uint32_t id) = 0;
    // Holds reinforcement of its own or round one of its openings. The provider finds the openings.
    virtual bool isReinforced(const IObjectProvider& provider) const = 0;
};

// A door or window with reinforcement round its opening.
class IReinforcedAperture
{
public:
    virtual ~IReinforcedAperture() = default;
    virtual std::uint32_t getReinforcementStyleId() const = 0;
    virtual void setReinforcementStyleId(std::uint32_t id) = 0;
    virtual bool hasReinforcementStyle() const = 0;
};

namespace drawing {

// An object that the user labels: W-12.
class IShapeForMarking
{
public:
    virtual ~IShapeForMarking() = default;
    virtual CEnumAttribute getAttrTypeMark() const = 0;
    virtual std::wstring getMark() const = 0; // empty when there is none
    virtual void setMark(const std::wstring& mark) = 0;
};

} // namespace drawing
} // namespace aec
