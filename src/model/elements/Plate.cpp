/*
 * Works out where a plate stands and what body it fills. The box round the style's outline gives
 * the anchor point, getMatrix brings that point to the offsets in the placement, and
 * getSweptSection sweeps the outline along the resulting Z axis by the thickness.
 */
#include "model/elements/Plate.h"

#include "kernel/Line3D.h"

namespace aec::drawing {

CPlate::CPlate(const ObjectHost& host) : CShapeClass(host)
{
    c_plateAngles.updatePlacementFromAttributes(*this);
}

MbCube CPlate::getLocalGabarit() const
{
    MbRect box;
    for (const SPtr<const MbRegion>& region : getSectionProfile()->getRegions())
        region->AddYourGabaritMtr(box, MbMatrix());
    return MbCube({box.left, box.bottom, 0}, {box.right, box.top, getThickness()});
}

MbMatrix3D CPlate::getMatrix() const
{
    // The left factor acts first: the anchor shift is measured in the outline's own coordinates,
    // so it has to come before the turn into those of the level.
    return makeAnchorMoveMatrix(int(getBaselinePlacement()), getLocalGabarit(), getOffsetX(), getOffsetY()) *
           CShapeClass::getMatrix();
}

SweptSection CPlate::getSweptSection() const
{
    const MbPlacement3D frame(getMatrix());
    const MbCartPoint3D& foot = frame.GetOrigin();
    SweptSection swept{getSectionProfile(), frame, new MbLineSegment3D(foot, foot + frame.GetAxisZ() * getThickness())};
    swept.move({0, 0, getElevationOffset()});
    return swept;
}

bool CPlate::isSameType(const IModelObject& other) const
{
    return CShapeClass::isSameType(other) &&
           hasSameValues(other, {eAttribute::PlateStyleId, eAttribute::PlateMaterial});
}

bool CPlate::isEqualData(const IModelObject& other) const
{
    return CShapeClass::isEqualData(other) &&
           hasSameValues(other, {eAttribute::PlateBaselinePlacement, eAttribute::PlateOffsetX, eAttribute::PlateOffsetY,
                                 eAttribute::PlateThickness});
}

} // namespace aec::drawing
