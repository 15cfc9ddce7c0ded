#pragma once

#include "base/Assertion.h"
#include "model/core/Aspects.h"
#include "model/core/ItemIdSet.h"
#include "model/core/ModelObject.h"
#include "model/elements/BodyMaterial.h"
#include "values/Value.h"

// Aspects.h made true for any class. An aspect stands between the class and its base, and has the aspects above it:
//
//     CMarkAspect<Base>               a mark
//     CStylesAspect<Base>             styles, without a mark
//     CStyleAspect<Base>              a mark and styles
//     CLayeredMaterialAspect<Base>    ... and a layered material, and a colour
//     CReinforcementAspect<Base>      ... and reinforcement
//
//     class CWall final : public CShapeClass<CWall, CReinforcementAspect<CLinearShape>, ShapeTypes::Wall>
//
// The class's row of ShapeTypes names the attributes that hold all of this. Marks count as data when objects are
// compared, styles as ids.
namespace aec {

// Fails for a type that the class doesn't use.
eAttribute getStyleAttribute(const ShapeType& type, eStyleType styleType);

// Tells the host that an object uses styles, or no longer does. The row of its class says which.
void registerStyleUser(const ShapeType& type, IAecStyleSource* source, IStyledObject* object);
void unregisterStyleUser(const ShapeType& type, IAecStyleSource* source, IStyledObject* object);

// Reinforcement of its own, or round a door or window that belongs to it.
bool isReinforced(const IModelObject& object, std::uint32_t ownStyleId, const IObjectProvider& provider);

std::optional<Sandwich> findSandwich(const IAecStyleSource& source, std::uint32_t id);

template <class Base>
class CMarkAspect : public Base, public drawing::IShapeForMarking
{
public:
    CEnumAttribute getAttrTypeMark() const override { return this->getShapeType().attributes.mark; }
    std::wstring getMark() const override
    {
        return this->attributeExists(getAttrTypeMark()) ? this->getAttribute(getAttrTypeMark()).asString() : L"";
    }
    void setMark(const std::wstring& mark) override
    {
        AEC_ASSERT(this->attributeExists(getAttrTypeMark()));
        this->setAttributeAndNotify(getAttrTypeMark(), mark);
    }

    bool isEqualData(const IModelObject& other) const override
    {
        const auto* marked = dynamic_cast<const drawing::IShapeForMarking*>(&other);
        return marked && getMark() == marked->getMark() && Base::isEqualData(other);
    }

protected:
    using Base::Base;
};

template <class Base>
class CStylesAspect : public Base, public IStyledObject
{
public:
    void registerStyleUser(const ShapeType& type) { aec::registerStyleUser(type, this->getStyleSource(), this); }
    void unregisterStyleUser(const ShapeType& type) { aec::unregisterStyleUser(type, this->getStyleSource(), this); }

    void setStyleId(eStyleType styleType, std::uint32_t id) override
    {
        this->setAttributeAndNotify(getStyleAttribute(this->getShapeType(), styleType), static_cast<int>(id));
    }
    std::uint32_t getStyleId(eStyleType styleType) const override
    {
        return this->getAttribute(getStyleAttribute(this->getShapeType(), styleType)).asUInt();
    }
    std::map<eStyleType, std::uint32_t> getStyles() const override
    {
        std::map<eStyleType, std::uint32_t> styles;
        for (const auto& [type, attribute] : this->getShapeType().attributes.getStyles())
            if (attribute != eAttribute::None)
                styles.emplace(type, this->getAttribute(attribute).asUInt());
        return styles;
    }
    CItemIdSet getRelatedObjectIds() const override { return {}; }

    bool isEqualIds(const IModelObject& other) const override
    {
        const auto* styled = dynamic_cast<const IStyledObject*>(&other);
        return styled && getStyles() == styled->getStyles() && Base::isEqualIds(other);
    }

protected:
    using Base::Base;
};

template <class Base>
class CStyleAspect : public CStylesAspect<CMarkAspect<Base>>
{
protected:
    using CStylesAspect<CMarkAspect<Base>>::CStylesAspect;
};

template <class Base>
class CLayeredMaterialAspect : public CStyleAspect<Base>, public ILayeredMaterialObject
{
public:
    std::uint32_t getMaterialId() const override { return this->getStyleId(eStyleType::eSandwiches); }
    void setMaterialId(std::uint32_t id) override { this->setStyleId(eStyleType::eSandwiches, id); }
    void resetMaterialId() override { setMaterialId(c_emptyStyleId); }
    bool isMaterialSet() const override { return getMaterialId() != c_emptyStyleId; }
    std::optional<Sandwich> getLayeredMaterial() const override
    {
        return isMaterialSet() ? findSandwich(*this->getStyleSource(), getMaterialId()) : std::nullopt;
    }

    std::optional<MbColor> getBodyColor() const override
    {
        return m_bodyColor && m_bodyMaterial.isStill(getMaterialId(), *this->getStyleSource()) ? m_bodyColor
                                                                                               : std::nullopt;
    }
    void setBodyColor(const std::optional<MbColor>& color, std::optional<std::uint32_t> materialColor) override
    {
        m_bodyColor = color;
        m_bodyMaterial = {getMaterialId(), materialColor};
    }

    bool isEqualData(const IModelObject& other) const override
    {
        const auto* layered = dynamic_cast<const CLayeredMaterialAspect*>(&other);
        return layered && getBodyColor() == layered->getBodyColor() && CStyleAspect<Base>::isEqualData(other);
    }
    void copyDataTo(CLayeredMaterialAspect& target) const
    {
        CStyleAspect<Base>::copyDataTo(target);
        target.m_bodyColor = m_bodyColor;
        target.m_bodyMaterial = m_bodyMaterial;
    }

protected:
    using CStyleAspect<Base>::CStyleAspect;

private:
    std::optional<MbColor> m_bodyColor;
    BodyMaterial m_bodyMaterial;
};

template <class Base>
class CReinforcementAspect : public CLayeredMaterialAspect<Base>, public IReinforcedShape
{
public:
    std::uint32_t getReinforcementStyleId() const override { return this->getStyleId(eStyleType::eReinforcementStyle); }
    void setReinforcementStyleId(std::uint32_t id) override { this->setStyleId(eStyleType::eReinforcementStyle, id); }
    bool isReinforced(const IObjectProvider& provider) const override
    {
        return aec::isReinforced(*this, getReinforcementStyleId(), provider);
    }

protected:
    using CLayeredMaterialAspect<Base>::CLayeredMaterialAspect;
};

} // namespace aec
