/*
 * Fetches the axis and section curves of columns and beams from the host's geometry, and tests
 * which way an axis runs. A column has its curves in the symbol part of its shape geometry, while
 * a beam gets them from a separate interface of the source. Objects of other kinds, and those
 * without symbolic geometry, give empty curves, which the direction tests then answer with false.
 */
#include "model/activities/SymbolicGeometryAlgo.h"

#include "aecmath/Curves3D.h"
#include "hostapi/GeometryParts.h"
#include "hostapi/IShapeGeometrySource.h"
#include "model/activities/CompositeGeometryAlgo.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/storage/IObjectProvider.h"

#include <algorithm>

namespace aec {

std::optional<SymbolicGeometry> findSymbolicGeometry(const IShapeGeometry* geometry)
{
    const CompositeInstance* root = geometry ? geometry->getPart(GeometryParts::Symbol) : nullptr;
    if (!root)
        return std::nullopt;
    const SymbolicInstances symbolics = collectSymbolicInstances(*root, MbMatrix3D::identity);
    // A symbol part must hold exactly one symbolic instance; its definition is returned as a copy.
    AEC_ASSERT(symbolics.size() == 1);
    return *symbolics.front().m_pDefinition;
}

// --- Axes

SymbolCurves getAxisCurves(std::uint32_t id, const IObjectProvider& objects, const IShapeGeometrySource& source)
{
    const IModelObject* object = objects.get(id);
    if (shapeCast<drawing::CColumn>(object))
        return getColumnAxisCurves(source.findShapeGeometry(id));
    return shapeCast<drawing::CBeam>(object) ? getBeamAxisCurves(id, source) : SymbolCurves();
}

SymbolCurves getColumnAxisCurves(const IShapeGeometry* geometry)
{
    const auto symbol = findSymbolicGeometry(geometry);
    return symbol ? symbol->axisCurves : SymbolCurves();
}

SymbolCurves getBeamAxisCurves(std::uint32_t id, const IShapeGeometrySource& source)
{
    const IBeamSymbolicGeometry* beam = source.getBeamSymbolicGeometry(id);
    return beam ? beam->getAxisGeometry() : SymbolCurves();
}

// --- Sections

SymbolCurves getSectionCurvesAt(std::uint32_t id, const IObjectProvider& objects, const IShapeGeometrySource& source,
                                double t)
{
    const IModelObject* object = objects.get(id);
    if (shapeCast<drawing::CColumn>(object))
        return getColumnSectionCurvesAt(source.findShapeGeometry(id), t);
    return shapeCast<drawing::CBeam>(object) ? getBeamSectionCurvesAt(id, source, t) : SymbolCurves();
}

SymbolCurves getColumnSectionCurvesAt(const IShapeGeometry* geometry, double t)
{
    const auto symbol = findSymbolicGeometry(geometry);
    if (!symbol || symbol->kind != SymbolicGeometry::c_withSection || symbol->axisCurves.empty())
        return {};
    // The section is flat and is set at the point of the first axis curve at parameter t. The
    // placement is made from that point alone, so the direction of the axis does not turn the
    // section.
    return aecmath::make3D(symbol->sectionCurves, MbPlacement3D(symbol->axisCurves.front()->PointOn(t)));
}

SymbolCurves getBeamSectionCurvesAt(std::uint32_t id, const IShapeGeometrySource& source, double t)
{
    const IBeamSymbolicGeometry* beam = source.getBeamSymbolicGeometry(id);
    if (!beam)
        return {};
    std::vector<SPtr<const MbCurve>> section;
    MbPlacement3D placement;
    beam->getSectionAt(t, section, placement);
    return aecmath::make3D(section, placement);
}

// --- Directions

namespace {

// Only the first curve is looked at, and only a straight segment will do; an arc gives null. The
// pointer belongs to axis and must not outlive it.
const MbCurve3D* findFirstSegment(const SymbolCurves& axis)
{
    return !axis.empty() && axis.front()->IsA() == st_LineSegment3D ? axis.front().get() : nullptr;
}

} // namespace

bool isAxisAlongNormal(const SymbolCurves& axis, const MbPlacement3D& placement)
{
    const MbCurve3D* segment = findFirstSegment(axis);
    // A straight segment has the same direction at both ends, so either end would do.
    return segment && segment->GetLimitTangent(1).Colinear(placement.Normal());
}

bool areAxesAlongFirstCurve(const SymbolCurves& axis, std::span<const MbVector3D> directions)
{
    const MbCurve3D* segment = findFirstSegment(axis);
    // A direction too short to have a meaning fails before it is compared. For a vertical axis,
    // (0, 0, 2) passes and (0, 0, 0) does not. An empty list of directions gives true, provided
    // that the axis starts with a segment.
    return segment && std::ranges::all_of(directions, [&](const MbVector3D& direction) {
               return direction.Length() > Math::LengthEps && direction.Colinear(segment->GetLimitTangent(1));
           });
}

std::unique_ptr<GeometryRecord> makeGeometryWithWireframe(const GeometryRecord& record, const SymbolCurves& curves)
{
    auto copy = std::make_unique<GeometryRecord>(record);
    // The curves replace the wireframes of the copy and are not added to them. Without curves the
    // copy keeps those of the record.
    if (!curves.empty())
        copy->wireframes = {{{MbMatrix3D::identity}, aecmath::CWireframe(curves)}};
    return copy;
}

} // namespace aec
