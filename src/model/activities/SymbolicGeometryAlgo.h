#pragma once

#include "hostapi/CompositeGeometry.h"

#include <optional>
#include <span>
#include <string>

namespace aec {

class IObjectProvider;
class IShapeGeometry;
class IShapeGeometrySource;

// How columns and beams are drawn as lines: their axis, and their cross-section wherever one is wanted along it. In
// model coordinates; empty for an object that has none.
using SymbolCurves = std::vector<SPtr<const MbCurve3D>>;

SymbolCurves getAxisCurves(std::uint32_t id, const IObjectProvider& objects, const IShapeGeometrySource& source);
SymbolCurves getColumnAxisCurves(const IShapeGeometry* geometry);
SymbolCurves getBeamAxisCurves(std::uint32_t id, const IShapeGeometrySource& source);

// At a parameter of the axis; for a column, of its first curve.
SymbolCurves getSectionCurvesAt(std::uint32_t id, const IObjectProvider& objects, const IShapeGeometrySource& source,
                                double t);
SymbolCurves getColumnSectionCurvesAt(const IShapeGeometry* geometry, double t);
SymbolCurves getBeamSectionCurvesAt(std::uint32_t id, const IShapeGeometrySource& source, double t);

// What the geometry of a column holds for this. Fails when it has the part, but not exactly one symbol in it.
std::optional<SymbolicGeometry> findSymbolicGeometry(const IShapeGeometry* geometry);

// Whether the first curve is a line segment at a right angle to the placement's plane.
bool isAxisAlongNormal(const SymbolCurves& axis, const MbPlacement3D& placement);
// Whether it is a line segment, and all the directions are its own or against it.
bool areAxesAlongFirstCurve(const SymbolCurves& axis, std::span<const MbVector3D> directions);

// Geometry as hosts keep it.
struct GeometryRecord
{
    std::uint32_t id = 0;
    MbCartPoint3D origin;
    std::wstring name;
    std::vector<aecmath::ConstSolidDuplicatedData> solids;
    std::vector<aecmath::WireframeDuplicatedData> wireframes;
    std::vector<std::vector<MbCartPoint3D>> polylines;
};

// A copy that shows these curves instead of its wireframes. Without curves it keeps them.
std::unique_ptr<GeometryRecord> makeGeometryWithWireframe(const GeometryRecord& record, const SymbolCurves& curves);

} // namespace aec
