#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <optional>

// Reads the points, directions and placements of files, and computes with placements: A * B is A seen where B is given;
// relative placements undo that.
namespace aec {

namespace drawing {
class CLevel;
}

namespace ifc {

class CIfcMeasureFactorsProvider;

// In mm. Directions come with length 1. What is missing or has another dimension throws an
// IfcImportException that names the entity.
MbCartPoint3D makePoint3D(const std::shared_ptr<IfcCartesianPoint>& point, const CIfcMeasureFactorsProvider& factors);
MbCartPoint makePoint2D(const std::shared_ptr<IfcCartesianPoint>& point, const CIfcMeasureFactorsProvider& factors);
MbVector3D makeVector3D(const std::shared_ptr<IfcDirection>& direction);
MbVector makeVector2D(const std::shared_ptr<IfcDirection>& direction);
MbDirection makeDirection2D(const std::shared_ptr<IfcDirection>& direction);
MbVector3D convertVector3D(const IfcVector& vector, const CIfcMeasureFactorsProvider& factors);
MbVector convertVector2D(const IfcVector& vector, const CIfcMeasureFactorsProvider& factors);
MbAxis3D convertAxis1Placement(const IfcAxis1Placement& placement, const CIfcMeasureFactorsProvider& factors);

// A missing axis is that of the world.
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
// Seen from above; left-handed when Z points down. Nothing for a placement that isn't horizontal.
std::optional<MbPlacement> makePlacement2D(const MbPlacement3D& placement);
MbPlacement3D makePlacement3DFrom2D(const MbPlacement& placement, double height);
// A placement in the XY plane of another one.
MbPlacement3D placement2DOn3D(const MbPlacement& placement, const MbPlacement3D& plane);

} // namespace ifc
} // namespace aec
