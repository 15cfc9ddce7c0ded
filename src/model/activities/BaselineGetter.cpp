/*
 * Gives the plan line or outline that stands for a model object, whatever its class. A set of
 * baselineOf overloads holds the rule for each kind, and a table pairs type codes with functions
 * that cast the object and call the fitting overload. getBaseline looks up the row for an object
 * and calls through it. A further class needs both an overload that fits it and a row in the
 * table; without a row the answer is an empty element.
 */
#include "model/activities/BaselineGetter.h"

#include "aecmath/Contours.h"
#include "model/activities/ClassRows.h"
#include "model/annotation/AngularDimension.h"
#include "model/annotation/DrawnShapes.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/LinearDimension.h"
#include "model/annotation/RoundDimensions.h"
#include "model/annotation/SheetAxes.h"
#include "model/annotation/SheetElevationMark.h"
#include "model/annotation/SheetLayerObjects.h"
#include "model/annotation/SheetMarks.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/Beam.h"
#include "model/elements/RailingByObject.h"
#include "model/openings/Hole.h"
#include "model/reinforcement/Rebar.h"

#include <numbers>

namespace aec {

namespace {

using aecmath::CElement2D;

CElement2D baselineOf(const drawing::CBaselineBasedShape& shape)
{
    return shape.getGlobalBaseline();
}

CElement2D baselineOf(const CPlacementBasedShape& shape)
{
    // Both ends are the same point, so the element keeps the position without being empty; the
    // height is dropped.
    const MbCartPoint3D& origin = shape.getPlacement().GetOrigin();
    return aecmath::LineSegment({origin.x, origin.y}, {origin.x, origin.y});
}

CElement2D baselineOf(const drawing::CHole& hole)
{
    // A full baseline is asked for only when there is base data to build it from; otherwise the
    // answer is empty.
    return hole.getBaseData().empty() ? CElement2D() : CElement2D(hole.getBaseData().createFullBaseline());
}

CElement2D baselineOf(const drawing::CBeam& beam)
{
    // The baseline in space decides whether there is one at all, the plan version is what is
    // returned.
    return beam.getBaseline3D() ? CElement2D(beam.getBaseline2D()) : CElement2D();
}

CElement2D baselineOf(const drawing::CRebar& rebar)
{
    // The axis runs in space, so it is projected to the plan; a bar without a curve gives an empty
    // element.
    const SPtr<const MbCurve3D> axis = rebar.getCurve3D();
    return axis ? CElement2D(drawing::getPlanProjection(*axis)) : CElement2D();
}

// Its stairway or ramp has the line: see RailingByObjectBaselineGetter.h.
CElement2D baselineOf(const drawing::CRailingByObject&)
{
    return {};
}

// Axes, sections, lines and hatches are one element.
template <class Shape>
requires requires(const Shape& shape)
{
    shape.getElement();
}
// Taken for classes that have getElement(). For a derived class this template wins over an
// overload that takes its base, as it needs no conversion. A class with both getElement() and
// getSheetRect() would make the call ambiguous unless it has an overload of its own.
CElement2D baselineOf(const Shape& shape)
{
    return shape.getElement();
}

// What stands in a frame on a sheet.
template <class Shape>
requires requires(const Shape& shape)
{
    shape.getSheetRect();
}
CElement2D baselineOf(const Shape& shape)
{
    return CElement2D(aecmath::createRectContour(shape.getSheetRect()));
}

CElement2D baselineOf(const drawing::CFacade& facade)
{
    // The facade's angle is in degrees and the line wants radians: 90 becomes about 1.5708.
    return aecmath::Line(facade.getPoint(), facade.getAngle() * std::numbers::pi / 180);
}

CElement2D baselineOf(const CSheetText& text)
{
    return CElement2D(text.getRectangle().toContour());
}

CElement2D baselineOf(const drawing::CSheetMark& mark)
{
    // Runs from the second corner to the first, so the beginning of the segment is the second one.
    // Callouts do the same, elevation marks run from first to second.
    return aecmath::LineSegment(mark.getSecondCorner(), mark.getFirstCorner());
}

CElement2D baselineOf(const drawing::CSheetCallout& callout)
{
    return aecmath::LineSegment(callout.getSecondPoint(), callout.getFirstPoint());
}

CElement2D baselineOf(const drawing::CSheetElevationMark& mark)
{
    return aecmath::LineSegment(mark.getFirstPoint(), mark.getSecondPoint());
}

CElement2D baselineOf(const drawing::CLine3D& line)
{
    return line.getCurve() ? CElement2D(line.getPlanCurve()) : CElement2D();
}

CElement2D baselineOf(const drawing::CTextShape& text)
{
    // The outline is a list of points, which is closed here to make a contour.
    return CElement2D(aecmath::createClosedContourByPoints(text.getOutline()));
}

// Dimensions that measure nothing yet have none.
CElement2D baselineOf(const drawing::CLinearDimension& dimension)
{
    const auto first = dimension.getBasePoint(0), second = dimension.getBasePoint(1);
    // Both base points are optional and are read only when both are there.
    return first && second ? aecmath::LineSegment(*first, *second) : CElement2D();
}

CElement2D baselineOf(const drawing::CRadialDimension& dimension)
{
    const auto centre = dimension.getCenter();
    // The radius as drawn: from the centre to the tip of the arrow.
    return centre ? aecmath::LineSegment(*centre, dimension.getArrowPoint()) : CElement2D();
}

CElement2D baselineOf(const drawing::CDiametralDimension& dimension)
{
    // The centre serves only as the test that something is measured; the line itself joins the two
    // end points.
    return dimension.getCenter() ? aecmath::LineSegment(dimension.getEndPoint(0), dimension.getEndPoint(1))
                                 : CElement2D();
}

CElement2D baselineOf(const drawing::CAngularDimension& dimension)
{
    const auto centre = dimension.getCenter();
    // Without a centre and both directions there is no angle, and the base points below are not
    // read.
    if (!centre || !dimension.getDirection(0) || !dimension.getDirection(1))
        return {};
    // The arc goes about the centre from base point 0 to base point 1. An arc side of 0 passes
    // false and any other value true, which chooses between the two arcs that join them.
    return aecmath::ArcByCenter(*dimension.getBasePoint(0), *centre, *dimension.getBasePoint(1),
                                dimension.getArcSide() != 0);
}

// A plain function pointer rather than std::function lets the table be a compile-time constant.
struct Row
{
    TypeCode type;
    CElement2D (*baselineOf)(const IModelObject&);
};

// The static cast is unchecked, so a row may only be called for an object of its class or one
// derived from it. The qualified name finds just the overloads declared above, so a new one has to
// stand before this template.
template <class Shape>
constexpr Row row{Shape::c_typeCode,
                  [](const IModelObject& object) { return aec::baselineOf(static_cast<const Shape&>(object)); }};

// A row for each class, or for a base whose classes are alike.
constexpr Row c_rows[] = {
    row<CPlacementBasedShape>,
    row<drawing::CBaselineBasedShape>,
    row<drawing::CHole>,
    row<drawing::CBeam>,
    row<drawing::CRebar>,
    row<drawing::CRailingByObject>,
    row<drawing::CAxis>,
    row<drawing::CSection>,
    row<drawing::CFacade>,
    row<drawing::CLinearDimension>,
    row<drawing::CRadialDimension>,
    row<drawing::CDiametralDimension>,
    row<drawing::CAngularDimension>,
    row<drawing::CLine3D>,
    row<drawing::CTextShape>,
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
    row<drawing::CSheetElevationMark>,
};

} // namespace

CElement2D getBaseline(const IModelObject& object)
{
    const Row* row = findClassRow(c_rows, object);
    // No row is an ordinary case, not an error: kinds without a baseline end here.
    return row ? row->baselineOf(object) : CElement2D();
}

} // namespace aec
