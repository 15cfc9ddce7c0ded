#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"
#include "kernel/Placement3D.h"

#include <memory>

// Writes points, directions and placements. All entities are inserted.
//
// Exported placements must be right-handed and orthonormal. In the mirror image of an assembly, therefore, each product
// has its X axis the other way round, and createProductShape turns the shape over.
namespace aec {

class CProjectExportContext;

namespace drawing {
class CBaselineBasedShape;
}

namespace ifc {

// Equal points, and equal directions, are one entity: don't change it.
std::shared_ptr<IfcCartesianPoint> makeIfcCartesianPoint3D(CProjectExportContext& context, const MbCartPoint3D& point);
std::shared_ptr<IfcCartesianPoint> makeIfcCartesianPoint2D(CProjectExportContext& context, const MbCartPoint& point);
std::shared_ptr<IfcDirection> makeIfcDirection3D(CProjectExportContext& context, const MbVector3D& direction);
std::shared_ptr<IfcDirection> makeIfcDirection2D(CProjectExportContext& context, const MbVector& direction);

std::shared_ptr<IfcAxis2Placement3D> createIfcAxis2Placement3D(CProjectExportContext& context,
                                                               const MbPlacement3D& placement = {});
std::shared_ptr<IfcAxis2Placement2D> createIfcAxis2Placement2D(CProjectExportContext& context,
                                                               const MbPlacement& placement = {});
// On the level, at the start of the baseline with X along it. Not for a shape without one.
MbPlacement makeBaselinePlacement(const drawing::CBaselineBasedShape& shape);
// What files can say of a placement, which only turns and moves there. GetMatrixToPlace gives the rest: what a mirror
// or a scale does to the body and the ports.
MbPlacement3D makeRigid(const MbPlacement3D& placement);

// Relative to the placement of a product, or in world coordinates when that is null.
std::shared_ptr<IfcLocalPlacement> createIfcLocalPlacement(CProjectExportContext& context,
                                                           const std::shared_ptr<IfcObjectPlacement>& parent,
                                                           const MbPlacement3D& placement = {});
// For an object of the model: `placement` has the height above its level. Carries the object to its assembly instance
// when one is being written.
std::shared_ptr<IfcLocalPlacement> createPlacementOnLevel(CProjectExportContext& context, std::uint32_t levelId,
                                                          const MbPlacement3D& placement);
// The same for one that has to be placed relative to a product, such as an opening.
std::shared_ptr<IfcLocalPlacement> createPlacementInProduct(CProjectExportContext& context,
                                                            const std::shared_ptr<IfcObjectPlacement>& product,
                                                            std::uint32_t levelId, const MbPlacement3D& placement);

// Carries what is mapped to the placement, and makes it larger by the scales. The placement's axes only give
// directions.
std::shared_ptr<IfcCartesianTransformationOperator3D>
createIfcCartesianTransformationOperator3D(CProjectExportContext& context, const MbPlacement3D& placement,
                                           double scale = 1);
std::shared_ptr<IfcCartesianTransformationOperator3DnonUniform>
createIfcCartesianTransformationOperator3DnonUniform(CProjectExportContext& context, const MbPlacement3D& placement,
                                                     double scaleX, double scaleY, double scaleZ);
std::shared_ptr<IfcCartesianTransformationOperator2DnonUniform>
createIfcCartesianTransformationOperator2DnonUniform(CProjectExportContext& context, const MbPlacement& placement,
                                                     double scaleX, double scaleY);

} // namespace ifc
} // namespace aec
