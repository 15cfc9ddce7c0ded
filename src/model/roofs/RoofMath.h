#pragma once

#include "kernel/CurveBoundedSurface.h"
#include "model/roofs/Skeleton.h"

class MbContour;

namespace aec::drawing {

// The plane that rises from an edge of a prepared outline, its normal upwards and its X axis along the edge.
MbPlane makeSlopePlane(const Slope& slope);

// The faces over the sloped edges, in their order, each a piece of its edge's plane. The skeleton is that of the
// slopes; the outline may lie outside theirs, by the overhangs of the eaves. In plan the faces cover the outline,
// without gaps and without overlaps; where they can't, MathException says why.
std::vector<SPtr<MbCurveBoundedSurface>> buildRoofFaces(const std::vector<Slope>& slopes, Skeleton skeleton,
                                                        const MbContour& outline);

} // namespace aec::drawing
