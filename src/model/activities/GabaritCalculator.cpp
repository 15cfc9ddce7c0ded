#include "model/activities/GabaritCalculator.h"

#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "model/activities/AltitudeGetter.h"
#include "model/activities/ClassRows.h"
#include "model/elements/AreaShape.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/LinearShape.h"

namespace aec {

namespace {

// An outline between two heights.
MbCube boxOf(const SPtr<const MbContour>& outline, double bottom, double top)
{
    MbRect plan;
    if (outline)
        outline->AddYourGabaritMtr(plan, MbMatrix());
    return plan.IsEmpty() ? MbCube() : MbCube({plan.left, plan.bottom, bottom}, {plan.right, plan.top, top}, true);
}

MbCube measure(const drawing::CLinearShape& shape)
{
    const MbRect1D heights = shape.getVerticalExtent();
    return boxOf(shape.getContour(), heights.min, heights.max);
}

MbCube measure(const drawing::CAreaShape& shape)
{
    const double top = shape.getPlacementZ() + shape.getElevationOffset();
    return boxOf(shape.getContour(), top - shape.getAreaShapeValue(), top);
}

MbCube measure(const drawing::CIfcMeshShape& shape)
{
    if (!shape.findModel())
        return {};
    MbCube box = shape.getLocalGabarit();
    box.Move({0, 0, shape.getElevationOffset()});
    return box;
}

struct Row
{
    TypeCode type;
    MbCube (*measure)(const IModelObject&);
};

template <class Shape>
constexpr Row row{Shape::c_typeCode,
                  [](const IModelObject& object) { return measure(static_cast<const Shape&>(object)); }};

// A row for each class, or for a base whose classes are measured alike.
constexpr Row c_rows[] = {
    row<drawing::CLinearShape>,
    row<drawing::CAreaShape>,
    row<drawing::CIfcMeshShape>,
};

} // namespace

MbCube getGabaritOnLevel(const IModelObject& object)
{
    const Row* row = findClassRow(c_rows, object);
    return row && !object.isDegenerate() ? row->measure(object) : MbCube();
}

MbCube calculateGabarit(const IModelObject& object, const IObjectProvider& provider)
{
    MbCube box = getGabaritOnLevel(object);
    if (!box.IsEmpty())
        box.Move({0, 0, CAltitudeGetter(provider).getAltitude(object)});
    return box;
}

} // namespace aec
