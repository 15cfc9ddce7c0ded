#pragma once

#include "aecmath/Element2D.h"
#include "model/core/CopyOnWrite.h"
#include "model/core/LevelBasedShape.h"

namespace aec::drawing {

// An element that is laid out along a curve on its storey: a wall, a stairway, the outline of a roof. The curve is kept
// in the shape's own coordinates, so it follows the placement.
class CBaselineBasedShape : public CLevelBasedShape
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::BaselineBasedShape;

    const aecmath::CElement2D& getLocalBaseline() const { return *m_localBaseline; }
    const aecmath::CElement2D& getGlobalBaseline() const { return *m_globalBaseline; } // in the level's coordinates

    // A baseline in the level's coordinates. The placement is made straight and keeps its height.
    virtual void setGlobalBaseline(const aecmath::CElement2D& baseline);
    virtual void setLocalBaseline(const aecmath::CElement2D& baseline);
    void setPlacement(const MbPlacement3D& placement) override;

    // The outline on the level. Of a baseline that is no contour it is one segment; null without a baseline.
    virtual SPtr<const MbContour> getContour() const;

    MbCartPoint getLimitPoint(aecmath::eEndPoints end) const;
    aecmath::eEndPoints getEndByPoint(const MbCartPoint& point) const; // the nearer one; not for an empty baseline

    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CBaselineBasedShape& target) const;

protected:
    using CLevelBasedShape::CLevelBasedShape;

private:
    void updateGlobalBaseline();

    CopyOnWrite<aecmath::CElement2D> m_localBaseline;
    CopyOnWrite<aecmath::CElement2D> m_globalBaseline;
};

} // namespace aec::drawing
