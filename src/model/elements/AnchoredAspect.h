#pragma once

#include "model/core/ModelObject.h"
#include "model/core/PlacementBinding.h"
#include "values/Value.h"

namespace aec {

// For elements that can be turned any way in space: three attributes repeat the rotation of their placement. The class
// calls angles.updatePlacementFromAttributes in its constructor.
template <class Base, const CPlacementBinding& angles>
class CAnglesAspect : public Base
{
public:
    void setAttributes(const AttributeMap& attributes) override
    {
        Base::setAttributes(angles.applyAngleAttributes(*this, attributes));
    }
    void setPlacement(const MbPlacement3D& placement) override
    {
        Base::setPlacement(placement);
        angles.updateAttributesFromPlacement(*this);
    }
    AttributeSet getConditionalAttributesA() const override
    {
        AttributeSet attributes = Base::getConditionalAttributesA();
        angles.collectDisabledAngleAttributes(*this, attributes);
        return attributes;
    }

protected:
    using Base::Base;
};

// And for those of them that have a body from elsewhere, of which one point stands on the point (X, Y) of the
// placement. getAnchorPoint has the codes of these points; `Anchor` is the type of the value that holds the code.
template <class Base, const CPlacementBinding& angles, class Anchor, eAttribute anchor, eAttribute x, eAttribute y>
class CAnchoredAspect : public CAnglesAspect<Base, angles>
{
public:
    int getInsertPointPlacement() const { return this->getAttribute(anchor).asInt(); }
    void setInsertPointPlacement(int code) { this->setAttributeAndNotify(anchor, Anchor(code)); }
    double getInsertPointX() const { return this->getAttribute(x).asDouble(); }
    void setInsertPointX(double value) { this->setAttributeAndNotify(x, value); }
    double getInsertPointY() const { return this->getAttribute(y).asDouble(); }
    void setInsertPointY(double value) { this->setAttributeAndNotify(y, value); }

    bool isEqualData(const IModelObject& other) const override
    {
        return other.getTypeCode() == this->getTypeCode() && this->hasSameValues(other, {anchor, x, y}) &&
               Base::isEqualData(other);
    }

protected:
    using CAnglesAspect<Base, angles>::CAnglesAspect;

    // From the coordinates of the box into those of the level, less the elevation offset.
    MbMatrix3D makeMatrix(const MbCube& box) const
    {
        return makeAnchorMoveMatrix(getInsertPointPlacement(), box, getInsertPointX(), getInsertPointY()) *
               this->getPlacement().GetMatrixFrom();
    }
};

} // namespace aec
