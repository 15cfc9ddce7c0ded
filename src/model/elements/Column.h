#pragma once

#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/elements/SectionAspect.h"
#include "model/profiles/SweptSection.h"

namespace aec::drawing {

// An upright prism on a level. The placement gives its foot and, by its angle, turns the section; the anchor point of
// the section stands on the foot.
class CColumn final
    : public CShapeClass<CColumn,
                         CAxialSectionAspect<CLevelBasedShape, unsigned, eAttribute::ColumnInsertPointPlacement,
                                             eAttribute::ColumnOffsetX, eAttribute::ColumnOffsetY>,
                         ShapeTypes::Column>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::ColumnStyleId,
                                                    eAttribute::ColumnHeight,
                                                    eAttribute::ColumnAngle,
                                                    eAttribute::ColumnElevation,
                                                    eAttribute::ColumnMaterial,
                                                    eAttribute::ColumnReinforcementStyleId,
                                                    eAttribute::ColumnInsertPointPlacement,
                                                    eAttribute::ColumnOffsetX,
                                                    eAttribute::ColumnOffsetY,
                                                    eAttribute::ColumnMark,
                                                    {eAttribute::ColumnLevelId, NewAttribute::Initial}};

    explicit CColumn(const ObjectHost& host);

    double getHeight() const { return getAttribute(eAttribute::ColumnHeight).asDouble(); }
    void setHeight(double height) { setAttributeAndNotify(eAttribute::ColumnHeight, height); }

    double getSectionAngle() const override;
    MbCartPoint getSectionOrigin() const; // of the section's coordinates, on the level
    SweptSection getSweptSection() const; // upwards, on the level

    // From the foot to the top, in the coordinates of the placement's origin.
    SPtr<MbCurve3D> getAxis() const;
    MbVector getMassCentreShift() const;       // from the anchor point, in the section's coordinates
    SPtr<MbCurve3D> getMassCentreAxis() const; // downwards

    bool isReinforcementSupported() const override; // rectangles and circles hold bars
    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    void setAttributes(const AttributeMap& attributes) override;
    void setPlacement(const MbPlacement3D& placement) override;

private:
    void applyAngleToPlacement();
};

} // namespace aec::drawing
