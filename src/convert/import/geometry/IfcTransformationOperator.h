#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"
#include "kernel/Placement3D.h"

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// The copies that a file makes of profiles and mapped items: turned, mirrored, scaled and moved. The axes of the
// placement carry the scale, so that its GetMatrixFrom does all at once. Axes that the file leaves out are derived from
// those it gives; all stand at right angles.
MbPlacement convertCartesianTransformationOperator2D(const IfcCartesianTransformationOperator2D& transformation,
                                                     const CIfcMeasureFactorsProvider& factors);
MbPlacement3D convertCartesianTransformationOperator3D(const IfcCartesianTransformationOperator3D& transformation,
                                                       const CIfcMeasureFactorsProvider& factors);

// The factors along the axes.
MbVector getCartesianTransformationScales2D(const IfcCartesianTransformationOperator2D& transformation);
MbVector3D getCartesianTransformationScales3D(const IfcCartesianTransformationOperator3D& transformation);

} // namespace aec::ifc
