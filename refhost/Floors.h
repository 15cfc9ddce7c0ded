#pragma once

#include "aecmath/Precise.h"
#include "model/core/ShapeClass.h"
#include "model/elements/AreaShape.h"
#include "model/elements/ElementAspects.h"

// The classes that the library leaves to its hosts.
namespace refhost {

// An outline with a thickness. Its top lies at the height of its placement.
class CFlatShape : public aec::drawing::CAreaShape
{
public:
    double getAreaShapeValue() const override { return m_thickness; }
    void setAreaShapeValue(double thickness) override { m_thickness = thickness; }

    bool isEqualData(const aec::IModelObject& other) const override
    {
        const auto* shape = dynamic_cast<const CFlatShape*>(&other);
        return shape && aecmath::MetricPrecise::equal(m_thickness, shape->m_thickness) &&
               CAreaShape::isEqualData(other);
    }
    void copyDataTo(CFlatShape& target) const
    {
        CAreaShape::copyDataTo(target);
        target.m_thickness = m_thickness;
    }

protected:
    using CAreaShape::CAreaShape;

private:
    double m_thickness = 200;
};

// A slab. It owns the ids of its openings.
class CFloor final : public aec::CShapeClass<CFloor, aec::CLayeredMaterialAspect<CFlatShape>, aec::ShapeTypes::Floor>
{
public:
    static constexpr aec::NewAttribute c_attributes[] = {aec::eAttribute::FloorElevation,
                                                         {aec::eAttribute::FloorLevelId, aec::NewAttribute::Initial},
                                                         aec::eAttribute::FloorMaterial,
                                                         aec::eAttribute::FloorMark};

    using CShapeClass::CShapeClass;
};

// The library knows no mark of these openings; the host gives it a code of its own.
inline constexpr aec::eAttribute c_openingMark{1001};
inline constexpr aec::ShapeType c_openingType{
    aec::ShapeTypes::Opening.code, aec::BaseTypes::AreaShape, aec::ShapeTypes::Opening.guid, {.mark = c_openingMark}};

// An opening in slabs and roofs. It owns the ids of those that it cuts.
class COpening final : public aec::CShapeClass<COpening, aec::CMarkAspect<CFlatShape>, c_openingType>
{
public:
    static constexpr aec::NewAttribute c_attributes[] = {c_openingMark};

    using CShapeClass::CShapeClass;
};

} // namespace refhost
