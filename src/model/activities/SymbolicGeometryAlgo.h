#pragma once

#include "kernel/Curve3D.h"

#include <vector>

namespace aec {

class IShapeGeometrySource;

// How a beam is drawn as lines: its axis, and its cross-section wherever one is wanted along it. In model coordinates;
// empty for an object that is no beam or has none.
using SymbolCurves = std::vector<SPtr<const MbCurve3D>>;
SymbolCurves getBeamAxisCurves(std::uint32_t id, const IShapeGeometrySource& source);
// At a parameter of the axis.
SymbolCurves getBeamSectionCurvesAt(std::uint32_t id, const IShapeGeometrySource& source, double t);

// Whether the first curve is a line segment at a right angle to the placement's plane.
bool isAxisAlongNormal(const SymbolCurves& axis, const MbPlacement3D& placement);

} // namespace aec
