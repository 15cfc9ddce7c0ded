#pragma once

#include "model/elements/ElementAspects.h"
#include "model/profiles/PlacedSection.h"
#include "model/profiles/SectionProfile.h"
#include "values/Value.h"

#include <numbers>

namespace aec {

// The section of a style of columns, beams or plates. The source may not be null.
std::shared_ptr<const CAbstractSectionProfile> findSectionProfile(const IAecStyleSource* source, eStyleType type,
                                                                  std::uint32_t styleId);

// For elements that have the section of their style. Stands on the aspects of ElementAspects.h that they have.
template <class Base>
class CSectionAspect : public Base
{
public:
    using Base::getStyleId;
    using Base::setStyleId;
    std::uint32_t getStyleId() const { return this->getStyleId(this->getShapeType().attributes.style.type); }
    void setStyleId(std::uint32_t id) { this->setStyleId(this->getShapeType().attributes.style.type, id); }

    std::shared_ptr<const CAbstractSectionProfile> getSectionProfile() const
    {
        return findSectionProfile(this->getStyleSource(), this->getShapeType().attributes.style.type, getStyleId());
    }

protected:
    using Base::Base;
};

// For columns and beams: one point of the section stands on an axis. `Anchor` is the type of the value that says which.
// Without a section that can hold bars, reinforcement falls away.
template <class Base, class Anchor, eAttribute anchorKind, eAttribute offsetX, eAttribute offsetY>
class CAxialSectionAspect : public CSectionAspect<CReinforcementAspect<Base>>
{
    using Aspects = CSectionAspect<CReinforcementAspect<Base>>;

public:
    int getInsertPointPlacement() const { return this->getAttribute(anchorKind).asInt(); }
    void setInsertPointPlacement(int kind) { this->setAttributeAndNotify(anchorKind, Anchor(kind)); }
    double getOffsetX() const { return this->getAttribute(offsetX).asDouble(); }
    void setOffsetX(double offset) { this->setAttributeAndNotify(offsetX, offset); }
    double getOffsetY() const { return this->getAttribute(offsetY).asDouble(); }
    void setOffsetY(double offset) { this->setAttributeAndNotify(offsetY, offset); }
    SectionAnchor getSectionAnchor() const { return {getInsertPointPlacement(), getOffsetX(), getOffsetY()}; }

    // In radians, about the axis.
    virtual double getSectionAngle() const = 0;
    // The section's coordinates, seen where the axis is the origin.
    MbPlacement getSectionPlacement() const
    {
        return placeSection(*this->getSectionProfile(), getSectionAnchor(), getSectionAngle());
    }
    PlacedSection getPlacedSection() const
    {
        return makePlacedSection(*this->getSectionProfile(), getSectionPlacement());
    }
    double getProfileWidth() const { return this->getSectionProfile()->getSize().width; }
    double getProfileHeight() const { return this->getSectionProfile()->getSize().height; }

    virtual bool isReinforcementSupported() const = 0;
    void resetUnsupportedReinforcement()
    {
        if (!isReinforcementSupported())
            this->setReinforcementStyleId(c_emptyStyleId);
    }
    AttributeSet getConditionalAttributesC() const override
    {
        return isReinforcementSupported() ? AttributeSet()
                                          : AttributeSet{this->getShapeType().attributes.reinforcement};
    }
    void onAttributeChanged(CEnumAttribute attribute) override
    {
        if (attribute == this->getShapeType().attributes.style.attribute)
            resetUnsupportedReinforcement();
    }

    bool isEqualData(const IModelObject& other) const override
    {
        return other.getTypeCode() == this->getTypeCode() &&
               this->hasSameValues(other, {anchorKind, offsetX, offsetY}) && Aspects::isEqualData(other);
    }

protected:
    using Aspects::Aspects;
};

} // namespace aec
