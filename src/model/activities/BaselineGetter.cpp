#include "model/activities/BaselineGetter.h"

#include "kernel/Contour.h"
#include "model/activities/ClassRows.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/Beam.h"
#include "model/openings/Hole.h"
#include "model/reinforcement/Rebar.h"

namespace aec {

namespace {

using aecmath::CElement2D;

CElement2D baselineOf(const drawing::CBaselineBasedShape& shape)
{
    return shape.getGlobalBaseline();
}

CElement2D baselineOf(const CPlacementBasedShape& shape)
{
    const MbCartPoint3D& origin = shape.getPlacement().GetOrigin();
    return aecmath::LineSegment({origin.x, origin.y}, {origin.x, origin.y});
}

CElement2D baselineOf(const drawing::CHole& hole)
{
    return hole.getBaseData().empty() ? CElement2D() : CElement2D(hole.getBaseData().createFullBaseline());
}

CElement2D baselineOf(const drawing::CBeam& beam)
{
    return beam.getBaseline3D() ? CElement2D(beam.getBaseline2D()) : CElement2D();
}

CElement2D baselineOf(const drawing::CRebar& rebar)
{
    const SPtr<const MbCurve3D> axis = rebar.getCurve3D();
    return axis ? CElement2D(drawing::getPlanProjection(*axis)) : CElement2D();
}

struct Row
{
    TypeCode type;
    CElement2D (*baselineOf)(const IModelObject&);
};

template <class Shape>
constexpr Row row{Shape::c_typeCode,
                  [](const IModelObject& object) { return aec::baselineOf(static_cast<const Shape&>(object)); }};

// A row for each class, or for a base whose classes are alike.
constexpr Row c_rows[] = {
    row<CPlacementBasedShape>, row<drawing::CBaselineBasedShape>, row<drawing::CHole>, row<drawing::CBeam>,
    row<drawing::CRebar>,
};

} // namespace

CElement2D getBaseline(const IModelObject& object)
{
    const Row* row = findClassRow(c_rows, object);
    return row ? row->baselineOf(object) : CElement2D();
}

} // namespace aec
