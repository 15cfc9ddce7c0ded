#pragma once

#include "kernel/Cube.h"
#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/elements/AnchoredAspect.h"
#include "model/elements/SectionAspect.h"
#include "model/profiles/SweptSection.h"

namespace aec::drawing {

inline constexpr CPlacementBinding c_plateAngles(eAttribute::PlateFirstAngle, eAttribute::PlateSecondAngle,
                                                 eAttribute::PlateThirdAngle);

// A flat body that stands freely in space: the outline that its style gives, as thick as the plate along its own Z
// axis.
class CPlate final
    : public CShapeClass<CPlate, CAnglesAspect<CSectionAspect<CLayeredMaterialAspect<CLevelBasedShape>>, c_plateAngles>,
                         ShapeTypes::Plate>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::PlateStyleId,     eAttribute::PlateMaterial,   eAttribute::PlateBaselinePlacement,
        eAttribute::PlateOffsetX,     eAttribute::PlateOffsetY,    eAttribute::PlateElevation,
        eAttribute::PlateThickness,   eAttribute::PlateMark,       eAttribute::PlateFirstAngle,
        eAttribute::PlateSecondAngle, eAttribute::PlateThirdAngle, {eAttribute::PlateLevelId, NewAttribute::Initial}};

    explicit CPlate(const ObjectHost& host);

    double getThickness() const { return getAttribute(eAttribute::PlateThickness).asDouble(); }
    void setThickness(double thickness) { setAttributeAndNotify(eAttribute::PlateThickness, thickness); }

    // The point of the outline's box that stands on the point (offset X, offset Y) of the placement; getAnchorPoint has
    // the codes.
    unsigned getBaselinePlacement() const { return getAttribute(eAttribute::PlateBaselinePlacement).asUInt(); }
    void setBaselinePlacement(unsigned kind) { setAttributeAndNotify(eAttribute::PlateBaselinePlacement, kind); }
    double getOffsetX() const { return getAttribute(eAttribute::PlateOffsetX).asDouble(); }
    void setOffsetX(double offset) { setAttributeAndNotify(eAttribute::PlateOffsetX, offset); }
    double getOffsetY() const { return getAttribute(eAttribute::PlateOffsetY).asDouble(); }
    void setOffsetY(double offset) { setAttributeAndNotify(eAttribute::PlateOffsetY, offset); }

    MbCube getLocalGabarit() const; // in the coordinates of the outline
    // From these into those of the level, less the elevation offset.
    MbMatrix3D getMatrix() const override;
    SweptSection getSweptSection() const; // on the level

    bool isSameType(const IModelObject& other) const override; // whatever the thickness
    bool isEqualData(const IModelObject& other) const override;
};

} // namespace aec::drawing
