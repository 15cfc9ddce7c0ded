/*
 * Boxes a model object by its class. getGabaritOnLevel finds the object's row in c_rows, and the
 * row's function casts the object and calls the `measure` overload that fits it. The overloads
 * either span a plan outline between two heights through boxOf, or take the box of a body, curve
 * or point and lift it by the object's own offsets. calculateGabarit then adds the altitude, so no
 * overload for a single class may add it. Nothing is kept between calls; what an object depends on
 * is fetched through the provider each time.
 */
#include "model/activities/GabaritCalculator.h"

#include "aecmath/Rotation.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/activities/ClassRows.h"
#include "model/annotation/AngularDimension.h"
#include "model/annotation/DrawnShapes.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/SheetAxes.h"
#include "model/annotation/SheetLayerObjects.h"
#include "model/annotation/SheetMarks.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/AreaShape.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Beam.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/Column.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/LinearShape.h"
#include "model/elements/Plate.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/RailingByObjectBaselineGetter.h"
#include "model/elements/Ramp.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Stairway.h"
#include "model/elements/StairwayGabaritCalculator.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RoutePoint.h"
#include "model/mep/StyledShapeTraits.h"
#include "model/mepstyles/AirEquipmentDesignation.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/openings/Hole.h"
#include "model/openings/HoleContour.h"
#include "model/reinforcement/Rebar.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

// An empty plan gives an empty box whatever the heights are, so callers can pass on what a contour
// yields without a test of their own.
MbCube boxOf(const MbRect& plan, double bottom, double top)
{
    return plan.IsEmpty() ? MbCube() : MbCube({plan.left, plan.bottom, bottom}, {plan.right, plan.top, top}, true);
}

// An outline between two heights.
MbCube boxOf(const SPtr<const MbContour>& outline, double bottom, double top)
{
    // No outline counts as an empty rectangle and so ends as an empty box.
    return boxOf(outline ? outline->GetGabarit() : MbRect(), bottom, top);
}

MbCube measure(const drawing::CLinearShape& shape)
{
    const MbRect1D heights = shape.getVerticalExtent();
    return boxOf(shape.getContour(), heights.min, heights.max);
}

// The extent that it gives is that of its rail.
MbCube measure(const drawing::CRailing& railing)
{
    // Only the top of the extent is used; the foot lies the full height below it. With a top of
    // 1000 and a height of 900 the box goes from 100 to 1000.
    const double top = railing.getVerticalExtent().max;
    return boxOf(railing.getContour(), top - railing.getHeight(), top);
}

MbCube measure(const drawing::CStairway& stairway)
{
    // The offset adds to the placement: at 0 with an offset of 150, a flight 3000 high goes from
    // 150 to 3150.
    const double bottom = stairway.getPlacementZ() + stairway.getElevationOffset();
    return boxOf(calculateStairwayGabarit(stairway, {}).outline, bottom, bottom + stairway.getHeight());
}

MbCube measure(const drawing::CRamp& ramp)
{
    const double bottom = ramp.getPlacementZ() + ramp.getElevationOffset();
    return boxOf(ramp.getContour(), bottom, bottom + ramp.getHeight());
}

// It rises with its host, on whose first step it starts.
MbCube measure(const drawing::CRailingByObject& railing, const IObjectProvider& provider)
{
    const IModelObject* host = provider.get(railing.getHostReference().hostId);
    const auto* stairway = shapeCast<drawing::CStairway>(host);
    const auto* ramp = shapeCast<drawing::CRamp>(host);
    // Only stairways and ramps carry such a railing here; past this line exactly one of the two
    // pointers is taken as the host, so the ramp may be used wherever there is no stairway.
    if (!stairway && !ramp)
        return {};
    aecmath::CElement2D line = getRailingByObjectBaseline(railing.getHostReference(), railing.getOffset(), provider);
    if (line.isEmpty())
        return {};
    // The baseline must be brought to its place before its extent is taken, as a turned line has
    // another extent than the turned rectangle around it.
    line.transform(aecmath::toMatrix2D(CAltitudeGetter(provider).getMatrix(railing)));
    // On a stairway 3000 high with steps of 150, a railing of 900 goes from 150 to 3900. On a ramp
    // 500 high it goes from 0 to 1400.
    return boxOf(line.curve()->GetGabarit(), stairway ? stairway->getStepHeight() : 0,
                 railing.getHeight() + (stairway ? stairway->getHeight() : ramp->getHeight()));
}

MbCube measure(const drawing::CAreaShape& shape)
{
    const MbRect1D heights = shape.getZRange();
    return boxOf(shape.getOutlineForExtents(), heights.min, heights.max);
}

// With its label, which may stand outside.
MbCube measure(const drawing::CRoom& room)
{
    // The cast picks the overload for areas. Without it the call would come back to this function
    // without end.
    MbCube box = measure(static_cast<const drawing::CAreaShape&>(room));
    if (room.hasLabelPoint()) {
        const MbCartPoint label = room.getLabelPoint();
        // The label is put at the bottom of the room, so it can widen the box in plan but doesn't
        // change its height.
        box |= MbCartPoint3D(label.x, label.y, room.getZRange().min);
    }
    return box;
}

MbCube measure(const drawing::CIfcMeshShape& shape)
{
    if (!shape.findModel())
        return {};
    MbCube box = shape.getLocalGabarit();
    box.Move({0, 0, shape.getElevationOffset()});
    return box;
}

MbCube measure(const drawing::CBuildingElementShape& element)
{
    const CBuildingElementProxyModel model = element.getModel();
    // Points are multiplied from the left, so the model's own matrix acts first, then the
    // element's, and the lift last, along the vertical of the level. The body is measured through
    // the whole matrix, which keeps the box tight when the element is turned.
    MbMatrix3D matrix = model.getModelMatrix() * element.getMatrix(model);
    matrix.Move({0, 0, element.getElevationOffset()});
    MbCube box;
    if (model.getModel())
        model.getModel()->AddYourGabaritMtr(box, matrix);
    return box;
}

MbCube measure(const drawing::CAssemblyShape& instance)
{
    // Here a finished box is turned, not the parts in it, so the result can be larger than the
    // assembly: a square of 1000 turned by 45 degrees takes about 1414 each way. An empty box has
    // no corners to turn and is left out.
    MbCube box = instance.getAssemblyBox();
    if (!box.IsEmpty())
        box.Transform(instance.getMatrix());
    box.Move({0, 0, instance.getElevationOffset()});
    return box;
}

// Takes any class with a swept section that has an extent; the return type removes it for the
// others. As an exact match it beats an overload for a base, so a class measured through its base
// would change over to this one if it got such a section.
template <class Shape>
auto measure(const Shape& shape) -> decltype(shape.getSweptSection().getGabarit())
{
    return shape.getSweptSection().getGabarit();
}

// As thick as the walls that it cuts, as far as these are there.
MbCube measure(const drawing::CHole& hole, const IObjectProvider& provider)
{
    const CItemIdSet walls = hole.getBaseData().getAllShapeIds();
    // The walls must be there before the hull is made from them through the provider. One missing
    // wall is enough for an empty box.
    if (!std::all_of(walls.begin(), walls.end(), [&](std::uint32_t id) { return provider.get(id); }))
        return {};
    const MbRect1D heights = hole.getVerticalExtent();
    return boxOf(createHullContour(hole, provider).getRegionContour(), heights.min, heights.max);
}

MbCube measure(const drawing::CSingleFooting& footing)
{
    const double bottom = footing.getPlacementZ() + footing.getElevationOffset(), top = bottom + footing.getHeight();
    // Both outlines are spanned over the full height, and the wider one decides: a base of 2000
    // under a top of 600 gives 2000 in plan.
    return boxOf(footing.getLowerContour(), bottom, top) |= boxOf(footing.getUpperContour(), bottom, top);
}

MbCube measure(const drawing::CRebar& rebar)
{
    MbMatrix3D matrix = rebar.getMatrix();
    matrix.Move({0, 0, rebar.getElevationOffset()});
    MbCube box;
    rebar.getLocalFilletCurve()->AddYourGabaritMtr(box, matrix);
    // The curve is the middle of the bar, so a bar of 12 grows by 6 on every side. That includes
    // the ends, where the box may reach past the steel by as much.
    box.Enlarge(rebar.getDiameter() / 2);
    return box;
}

MbCube measure(const CMepRoute& route)
{
    return route.getPath() ? route.getPath()->GetGabarit() : MbCube();
}

MbCube measure(const CRoutePoint& point)
{
    // The two points are opposite corners, so the box also covers the way from the point to where
    // it connects.
    MbCube box(point.getPosition(), point.getConnectionPoint(), true);
    box.Move({0, 0, point.getElevationOffset()});
    return box;
}

MbCube measure(const CFlowSegment& segment, const IObjectProvider& provider)
{
    const SPtr<MbCurve3D> axis = getFlowSegmentAxis(segment, provider);
    if (!axis)
        return {};
    MbCube box = axis->GetGabarit();
    const double half = getSegmentOuterSize(segment) / 2;
    // The axis has no thickness: an outer size of 100 adds 50 on every side, beyond the ends too.
    box.Enlarge(half);
    return box;
}

// The body of the style, or the point where it would stand.
MbCube measureStyle(const IModelObject& object, const MbMatrix3D& matrix)
{
    MbCube box;
    if (const SPtr<const MbSolid> body = getStyledShapeGeometry(object))
        body->AddYourGabaritMtr(box, matrix);
    else
        box |= MbCartPoint3D() * matrix;
    return box;
}

MbCube measure(const CRouteBasedShape& shape)
{
    return measureStyle(shape, shape.getMatrix());
}

MbCube measure(const CElectricalObject& device)
{
    return measureStyle(device, device.getMatrix());
}

MbCube measure(const CEquipment& equipment)
{
    MbMatrix3D matrix = equipment.getMatrix();
    // The lift goes into the matrix and not onto the finished box, because the sign below is
    // placed by the same matrix.
    matrix.Move({0, 0, equipment.getElevationOffset()});
    MbCube box = measureStyle(equipment, matrix);
    if (const auto* ventilation = shapeCast<CAirEquipment>(&equipment)) { // with its sign on drawings
        const CAirEquipmentStyle style = equipment.getStyleSource()->getAirEquipmentStyle(ventilation->getStyleId());
        const MbRect sign = getAirEquipmentDesignationRect(style);
        // The corners are flat coordinates in the base placement of the style; PointOn takes them
        // into space and the matrix to the level. All four are needed, since either step may turn
        // the rectangle. An empty sign ends the loop before its first round.
        for (int corner = 0; corner < 4 && !sign.IsEmpty(); ++corner)
            box |= style.getBasePlacement().PointOn(sign.GetVertex(corner)) * matrix;
    }
    return box;
}

MbCube measure(const drawing::CDimension& dimension)
{
    return dimension.getGabarit();
}

MbCube measure(const drawing::CAngularDimension& angle)
{
    // The centre is tested first, so that the extent is asked only of an angle that has one.
    return angle.getCenter() ? angle.getGabarit() : MbCube();
}

MbCube measure(const drawing::CLine3D& line)
{
    MbCube box = line.getCurve()->GetGabarit();
    box.Move({0, 0, line.getPlacementZ() + line.getElevationOffset()});
    return box;
}

MbCube measure(const drawing::CTextShape& text)
{
    MbCube box;
    for (const MbCartPoint& corner : text.getOutline())
        box |= MbCartPoint3D(corner.x, corner.y, text.getPlacementZ() + text.getElevationOffset());
    return box;
}

// What is drawn on plans and sheets lies flat at height 0.
template <class Shape>
requires requires(const Shape& shape)
{
    shape.getPlanExtents();
}
MbCube measure(const Shape& shape)
{
    return aecmath::toFlatBox(shape.getPlanExtents());
}

// The functions take the common base, so that rows for all classes have one type and fit in one
// array.
struct Row
{
    TypeCode type;
    MbCube (*measure)(const IModelObject&, const IObjectProvider&);
};

// The cast isn't checked: it relies on findClassRow giving a row only to objects of its class or
// of one derived from it. Overloads of `measure` must stand above this template, as those in this
// unnamed namespace aren't found later through their arguments.
template <class Shape>
constexpr Row row{Shape::c_typeCode, [](const IModelObject& object, const IObjectProvider& provider) {
                      const auto& shape = static_cast<const Shape&>(object);
                      // An overload that takes the provider is preferred; the others are called
                      // without it. So a new overload needs no mark in the table, only a row for
                      // its class.
                      if constexpr (requires { measure(shape, provider); })
                          return measure(shape, provider);
                      else
                          return measure(shape);
                  }};

// A row for each class, or for a base whose classes are measured alike.
constexpr Row c_rows[] = {
    row<drawing::CLinearShape>,
    row<drawing::CRailing>,
    row<drawing::CRailingByObject>,
    row<drawing::CStairway>,
    row<drawing::CRamp>,
    row<drawing::CAreaShape>,
    row<drawing::CHole>,
    row<drawing::CColumn>,
    row<drawing::CBeam>,
    row<drawing::CPlate>,
    row<drawing::CSingleFooting>,
    row<drawing::CRebar>,
    row<drawing::CAssemblyShape>,
    row<drawing::CBuildingElementShape>,
    row<drawing::CIfcMeshShape>,
    row<CMepRoute>,
    row<CRoutePoint>,
    row<CFlowSegment>,
    row<CRouteBasedShape>,
    row<CMepEquipment2>,
    row<CAirEquipment>,
    row<CPlumbingFixture>,
    row<CLightFixture>,
    row<CWiringAccessory>,
    row<CDistributionBoard>,
    row<drawing::CRoom>,
    row<drawing::CAxis>,
    row<drawing::CSection>,
    row<drawing::CFacade>,
    row<drawing::CDimension>,
    row<drawing::CAngularDimension>,
    row<drawing::CLine3D>,
    row<drawing::CTextShape>,
    row<drawing::CRegionShape>,
    row<drawing::CSectionProfileShape>,
    row<drawing::CEmbeddedShape>,
    row<drawing::CEmbeddedTabularShape>,
    row<CEmbeddedView>,
    row<CSheetHatch>,
    row<CSheetLine>,
    row<CSheetText>,
    row<drawing::CSheetAxis>,
    row<drawing::CSheetSection>,
    row<drawing::CSheetMark>,
    row<drawing::CSheetCallout>,
};

} // namespace

MbCube getGabaritOnLevel(const IModelObject& object, const IObjectProvider& provider)
{
    const Row* row = findClassRow(c_rows, object);
    // Degenerate objects stop here, before any overload asks for their geometry. A class without a
    // row gives an empty box as well.
    return row && !object.isDegenerate() ? row->measure(object, provider) : MbCube();
}

MbCube calculateGabarit(const IModelObject& object, const IObjectProvider& provider)
{
    MbCube box = getGabaritOnLevel(object, provider);
    // Only a box with content is moved, so that an empty one stays recognisable. At an altitude of
    // 3000 a box from 0 to 2800 becomes one from 3000 to 5800.
    if (!box.IsEmpty())
        box.Move({0, 0, CAltitudeGetter(provider).getAltitude(object)});
    return box;
}

} // namespace aec
