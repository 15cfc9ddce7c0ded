#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <optional>

// Between the placements of files and those of the kernel.
//
// A * B, for placements, is A seen where B is given; relative placements undo that. Exported placements must be
// right-handed and orthonormal. In the mirror image of an assembly, therefore, each product has its X axis the other
// way round, and createProductShape turns the shape over.
namespace aec {

class CProjectExportContext;

namespace drawing {
class CBaselineBasedShape;
class CLevel;
} // namespace drawing

namespace ifc {

class CIfcMeasureFactorsProvider;

// From a file. A missing axis is that of the world. Throws IfcImportException for points and directions of another
// dimension.
MbPlacement3D convertAxis2Placement3D(const IfcAxis2Placement3D& placement, const CIfcMeasureFactorsProvider& factors);
MbPlacement convertAxis2Placement2D(const IfcAxis2Placement2D& placement, const CIfcMeasureFactorsProvider& factors);
MbPlacement3D convertAxis2Placement2DTo3D(const IfcAxis2Placement2D& placement,
                                          const CIfcMeasureFactorsProvider& factors);
// Through all placements that this one is relative to, into the file's world coordinates or those of one on the way.
// Throws InvalidArgException for a placement on a grid, a 2D one, or a chain that runs in a ring.
MbPlacement3D calculateGlobalPlacement(const IfcLocalPlacement& placement, const CIfcMeasureFactorsProvider& factors,
                                       const IfcObjectPlacement* frame = nullptr);

// A, given in the same frame as B, in the coordinates of B.
MbPlacement3D calculateRelativePlacement(const MbPlacement3D& a, const MbPlacement3D& b);
MbPlacement3D makeLevelPlacement(const drawing::CLevel& level);
// On the level, at the start of the baseline with X along it. Not for a shape without one.
MbPlacement makeBaselinePlacement(const drawing::CBaselineBasedShape& shape);
// Seen from above; left-handed when Z points down. Nothing for a placement that isn't horizontal.
std::optional<MbPlacement> makePlacement2D(const MbPlacement3D& placement);
MbPlacement3D makePlacement3DFrom2D(const MbPlacement& placement, double height);
// A placement in the XY plane of another one.
MbPlacement3D placement2DOn3D(const MbPlacement& placement, const MbPlacement3D& plane);

// What files can say of a placement, which only turns and moves there. GetMatrixToPlace gives the rest: what a mirror
// or a scale does to the body and the ports.
MbPlacement3D makeRigid(const MbPlacement3D& placement);

// Into a file. All entities are inserted.
std::shared_ptr<IfcAxis2Placement3D> createIfcAxis2Placement3D(CProjectExportContext& context,
                                                               const MbPlacement3D& placement = {});
std::shared_ptr<IfcAxis2Placement2D> createIfcAxis2Placement2D(CProjectExportContext& context,
                                                               const MbPlacement& placement = {});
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
