/*
 * Mixins that add route ids or a style to an object class given as Base. Their overrides handle
 * their own data and pass the call on to Base, so that stacked aspects each contribute to
 * comparing, remapping and copying.
 */
#pragma once

#include "model/core/ModelObject.h"
#include "model/elements/ElementAspects.h"

namespace aec {

// An object at which MEP routes end.
class IRouteTerminal
{
public:
    virtual ~IRouteTerminal() = default;
    virtual const CItemIdSet& getRouteIds() const = 0;
    virtual void setRouteIds(const CItemIdSet& ids) = 0;
};

template <class Base>
class CRouteTerminalAspect : public Base, public IRouteTerminal
{
public:
    const CItemIdSet& getRouteIds() const override { return m_routeIds; }
    void setRouteIds(const CItemIdSet& ids) override { m_routeIds = ids; }

    bool isEqualIds(const IModelObject& other) const override
    {
        // The other object may have another Base, so it is asked through the interface; one that
        // is no terminal is unequal.
        const auto* terminal = dynamic_cast<const IRouteTerminal*>(&other);
        return terminal && m_routeIds == terminal->getRouteIds() && Base::isEqualIds(other);
    }
    void remapIds(const IdMap& ids) override
    {
        Base::remapIds(ids);
        m_routeIds = mapIds(m_routeIds, ids);
    }
    void copyDataTo(CRouteTerminalAspect& target) const
    {
        Base::copyDataTo(target);
        target.m_routeIds = m_routeIds;
    }

protected:
    using Base::Base;

private:
    CItemIdSet m_routeIds;
};

// An object that is made after one style. All that have the same style are of the same type.
template <class Base>
class CMepStyleAspect : public CStyleAspect<Base>
{
public:
    using CStyleAspect<Base>::getStyleId;
    using CStyleAspect<Base>::setStyleId;
    // This overload and the setter below would hide the inherited ones that take a style type,
    // hence the using declarations above.
    std::uint32_t getStyleId() const { return getStyleId(this->getShapeType().attributes.style.type); }
    void setStyleId(std::uint32_t id) { setStyleId(this->getShapeType().attributes.style.type, id); }

    bool isSameType(const IModelObject& other) const override
    {
        // The order matters: the unchecked cast relies on Base::isSameType having turned away
        // objects of another class.
        return Base::isSameType(other) && getStyleId() == static_cast<const CMepStyleAspect&>(other).getStyleId();
    }

protected:
    using CStyleAspect<Base>::CStyleAspect;
};

} // namespace aec
