/*
 * Turns points, directions and placements of the geometry kernel into IFC entities and inserts
 * them into the model. Points and directions go through makeCoordinates, which rounds them and
 * shares equal ones through the context's table. Objects of the model go through placeOnStorey,
 * which brings them into the coordinates of their storey or building, and then createPlacement
 * writes the result. Inside a mirrored assembly that path reverses the X axis, and
 * createIfcLocalPlacement adapts whatever is placed relative to a product so turned.
 */
#include "convert/export/PlacementExport.h"

#include "aecmath/Curves.h"
#include "base/Assertion.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCartesianTransformationOperator2DnonUniform.h"
#include "ifc2x3/IfcCartesianTransformationOperator3DnonUniform.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcSpatialStructureElement.h"
#include "model/elements/BaselineBasedShape.h"

#include <cmath>

namespace aec::ifc {

namespace {

// Noise in the last digits makes files large and equal points different. But the ends of walls that meet have to be
// found equal again, within a millionth of a millimetre: points are rounded to a hundredth of that, and directions so
// finely that they lead no farther astray within a building.
constexpr double c_pointSteps = 1e8, c_directionSteps = 1e12;

// Rounds to a multiple of 1 / steps: with 1e8 steps, 0.30000000000000004 becomes 0.3. From 1e15
// scaled steps on, a double has hardly any digits left behind the point, so the value stays as it
// is. The comparison is false for NaN and infinity too, which also pass unchanged.
double roundTo(double value, double steps)
{
    const double scaled = value * steps;
    // A tiny negative value such as -1e-10 would otherwise be rounded to -0 at 1e8 steps.
    return std::abs(scaled) < 1e15 ? std::round(scaled) / steps + 0.0 : value; // + 0.0 makes -0 a plain 0
}

// Finds or makes the one entity for these numbers. The numbers are rounded before the lookup, so
// values that differ only by noise meet in the same key.
template <class Entity, class Numbers>
std::shared_ptr<Entity> makeCoordinates(CProjectExportContext& context, Numbers Entity::*member, double steps,
                                        std::initializer_list<double> values)
{
    // The class keeps a point apart from a direction with the same numbers, and the count keeps
    // the 2D point (1, 2) apart from the 3D point (1, 2, 0), as the unused numbers of the key are
    // zero.
    CCoordinatesTable::Key key{{}, Entity::s_class, values.size()};
    std::transform(values.begin(), values.end(), key.numbers.begin(),
                   [steps](double value) { return roundTo(value, steps); });
    // A new key gets a null entry, which is filled only after the entity was inserted and has its
    // numbers. If that throws, the entry stays null and the next call tries again.
    std::shared_ptr<IfcPPEntity>& place = context.getCoordinates()[key];
    if (!place) {
        auto entity = context.insertEntity<Entity>();
        // The file gets the rounded numbers of the key, not those of the caller, so that what is
        // shared doesn't depend on who asked first.
        for (size_t i = 0; i < values.size(); ++i)
            ((*entity).*member).push_back(key.numbers[i]);
        place = std::move(entity);
    }
    // The class is part of the key, so the entry can only be an Entity.
    return std::static_pointer_cast<Entity>(place);
}

} // namespace

std::shared_ptr<IfcCartesianPoint> makeIfcCartesianPoint3D(CProjectExportContext& context, const MbCartPoint3D& point)
{
    return makeCoordinates(context, &IfcCartesianPoint::m_Coordinates, c_pointSteps, {point.x, point.y, point.z});
}

std::shared_ptr<IfcCartesianPoint> makeIfcCartesianPoint2D(CProjectExportContext& context, const MbCartPoint& point)
{
    return makeCoordinates(context, &IfcCartesianPoint::m_Coordinates, c_pointSteps, {point.x, point.y});
}

std::shared_ptr<IfcDirection> makeIfcDirection3D(CProjectExportContext& context, const MbVector3D& direction)
{
    return makeCoordinates(context, &IfcDirection::m_DirectionRatios, c_directionSteps,
                           {direction.x, direction.y, direction.z});
}

std::shared_ptr<IfcDirection> makeIfcDirection2D(CProjectExportContext& context, const MbVector& direction)
{
    return makeCoordinates(context, &IfcDirection::m_DirectionRatios, c_directionSteps, {direction.x, direction.y});
}

// Only the origin, Z and X are written. A reader derives Y from Z and X as a right-handed system,
// so a left-handed placement would lose its mirroring without notice; callers have to turn an axis
// first.
std::shared_ptr<IfcAxis2Placement3D> createIfcAxis2Placement3D(CProjectExportContext& context,
                                                               const MbPlacement3D& placement3D)
{
    AEC_ASSERT(!placement3D.IsLeft() && "Placement should be right!");
    AEC_ASSERT(placement3D.IsNormal() && "Placement should be orthonormality!");
    auto placement = context.makeEntity<IfcAxis2Placement3D>();
    placement->m_Location = makeIfcCartesianPoint3D(context, placement3D.GetOrigin());
    placement->m_Axis = makeIfcDirection3D(context, placement3D.GetAxisZ());
    placement->m_RefDirection = makeIfcDirection3D(context, placement3D.GetAxisX());
    context.insertEntity(placement);
    return placement;
}

// Here X alone gives the rotation, and Y follows a quarter turn counterclockwise from it.
std::shared_ptr<IfcAxis2Placement2D> createIfcAxis2Placement2D(CProjectExportContext& context,
                                                               const MbPlacement& placement2D)
{
    AEC_ASSERT(!placement2D.IsLeft() && "Placement should be right!");
    AEC_ASSERT(placement2D.IsNormal() && "Placement should be orthonormality!");
    auto placement = context.makeEntity<IfcAxis2Placement2D>();
    placement->m_Location = makeIfcCartesianPoint2D(context, placement2D.GetOrigin());
    placement->m_RefDirection = makeIfcDirection2D(context, placement2D.GetAxisX());
    context.insertEntity(placement);
    return placement;
}

// Starts at the curve's own smallest parameter, since the range of a curve needn't begin at 0.
MbPlacement makeBaselinePlacement(const drawing::CBaselineBasedShape& shape)
{
    const MbCurve& baseline = *shape.getGlobalBaseline().curve();
    return aecmath::getCurvePlacement(baseline, baseline.GetTMin());
}

// Y isn't handed over, so it is derived anew from Z and X. A placement with X (1, 0, 0), Y (0, -1,
// 0) and Z (0, 0, 1) gets Y (0, 1, 0): the mirroring is gone, the position and the two other axes
// stay.
MbPlacement3D makeRigid(const MbPlacement3D& placement)
{
    return {placement.GetOrigin(), placement.GetAxisZ(), placement.GetAxisX()};
}

namespace {

// The last step for all local placements. Expects a placement that is already in the coordinates
// of the parent and right-handed.
std::shared_ptr<IfcLocalPlacement> createPlacement(CProjectExportContext& context,
                                                   const std::shared_ptr<IfcObjectPlacement>& parent,
                                                   const MbPlacement3D& placement)
{
    auto local = context.makeEntity<IfcLocalPlacement>();
    local->m_PlacementRelTo = parent;
    local->m_RelativePlacement = createIfcAxis2Placement3D(context, placement);
    context.insertEntity(local);
    return local;
}

// Reversing one axis changes the handedness, so a left-handed placement becomes right-handed.
// Applied to the default placement, it gives the mirroring at the YZ plane.
MbPlacement3D turnAxisX(MbPlacement3D placement)
{
    placement.SetAxisX(-placement.GetAxisX());
    return placement;
}

// From the object's own level to its container. The left matrix acts first: the object is placed
// on its level, then carried by the assembly's matrix, and only then raised by the height of the
// level in the container. On a level at 3000 without a storey, an object at height 100 thus comes
// to 3100 in the building. A mirroring matrix makes the result left-handed, which turning X puts
// right.
MbPlacement3D placeOnStorey(const CProjectExportContext& context, std::uint32_t levelId, const MbPlacement3D& placement)
{
    MbPlacement3D placed(placement.GetMatrixFrom() * context.getTransformation(levelId));
    placed.Move({0, 0, context.getHeightInContainer(levelId)});
    return context.isMirrored() ? turnAxisX(placed) : placed;
}

} // namespace

// In a mirrored assembly the parent was written with its X axis reversed, so what lies in it must
// be expressed in those turned axes, and its own X is reversed as well. An origin of (5, 2, 0)
// becomes (-5, 2, 0), and a rotation by 30 degrees about Z becomes one by -30, while the placement
// stays right-handed. Without a parent there is nothing turned to adapt to.
std::shared_ptr<IfcLocalPlacement> createIfcLocalPlacement(CProjectExportContext& context,
                                                           const std::shared_ptr<IfcObjectPlacement>& parent,
                                                           const MbPlacement3D& placement)
{
    if (!parent || !context.isMirrored())
        return createPlacement(context, parent, placement);
    return createPlacement(context, parent, turnAxisX(placement) * turnAxisX({}));
}

// The parent and the height in placeOnStorey both come from the context for the same level, so
// they refer to the same container.
std::shared_ptr<IfcLocalPlacement> createPlacementOnLevel(CProjectExportContext& context, std::uint32_t levelId,
                                                          const MbPlacement3D& placement)
{
    return createPlacement(context, context.getContainer(levelId)->m_ObjectPlacement,
                           placeOnStorey(context, levelId, placement));
}

// Goes through world coordinates, because the object is known on its level but has to be written
// relative to the product. With parallel axes, an opening at (2500, 0, 1000) on a storey at 3000
// lies at (2500, 0, 4000) in the world, and at (500, 0, 1000) in a wall that starts at (2000, 0,
// 3000).
std::shared_ptr<IfcLocalPlacement> createPlacementInProduct(CProjectExportContext& context,
                                                            const std::shared_ptr<IfcObjectPlacement>& product,
                                                            std::uint32_t levelId, const MbPlacement3D& placement)
{
    // Both the product and the container need a local placement; one of another kind throws
    // std::bad_cast.
    const auto toWorld = [&](const std::shared_ptr<IfcObjectPlacement>& local) {
        return calculateGlobalPlacement(dynamic_cast<const IfcLocalPlacement&>(*local), context.getMeasureFactors());
    };
    const MbPlacement3D placed =
        placeOnStorey(context, levelId, placement) * toWorld(context.getContainer(levelId)->m_ObjectPlacement);
    // Not createIfcLocalPlacement: in a mirrored assembly both placements already have their X
    // axis turned, and it would turn once more.
    return createPlacement(context, product, calculateRelativePlacement(placed, toWorld(product)));
}

namespace {
// Common to the uniform and the non-uniform operator. Y is written too, as an operator, unlike a
// placement, can state all three axes.
template <class Operator>
std::shared_ptr<Operator> createOperator3D(CProjectExportContext& context, MbPlacement3D placement, double scale)
{
    placement.Normalize(); // its scale is said by itself
    auto result = std::make_shared<Operator>();
    result->m_Axis1 = makeIfcDirection3D(context, placement.GetAxisX());
    result->m_Axis2 = makeIfcDirection3D(context, placement.GetAxisY());
    result->m_Axis3 = makeIfcDirection3D(context, placement.GetAxisZ());
    result->m_LocalOrigin = makeIfcCartesianPoint3D(context, placement.GetOrigin());
    result->m_Scale = scale;
    context.insertEntity(result);
    return result;
}
} // namespace

std::shared_ptr<IfcCartesianTransformationOperator3D>
createIfcCartesianTransformationOperator3D(CProjectExportContext& context, const MbPlacement3D& placement, double scale)
{
    return createOperator3D<IfcCartesianTransformationOperator3D>(context, placement, scale);
}

// The first scale belongs to X, the second to Y and the third to Z. The last two are set after the
// insertion, which the context allows.
std::shared_ptr<IfcCartesianTransformationOperator3DnonUniform>
createIfcCartesianTransformationOperator3DnonUniform(CProjectExportContext& context, const MbPlacement3D& placement,
                                                     double scaleX, double scaleY, double scaleZ)
{
    auto result = createOperator3D<IfcCartesianTransformationOperator3DnonUniform>(context, placement, scaleX);
    result->m_Scale2 = scaleY;
    result->m_Scale3 = scaleZ;
    return result;
}

// The axes are written without normalizing them, as only the proportion of a direction's numbers
// counts in IFC.
std::shared_ptr<IfcCartesianTransformationOperator2DnonUniform>
createIfcCartesianTransformationOperator2DnonUniform(CProjectExportContext& context, const MbPlacement& placement,
                                                     double scaleX, double scaleY)
{
    auto result = context.makeEntity<IfcCartesianTransformationOperator2DnonUniform>();
    result->m_Axis1 = makeIfcDirection2D(context, placement.GetAxisX());
    result->m_Axis2 = makeIfcDirection2D(context, placement.GetAxisY());
    result->m_LocalOrigin = makeIfcCartesianPoint2D(context, placement.GetOrigin());
    result->m_Scale = scaleX;
    result->m_Scale2 = scaleY;
    context.insertEntity(result);
    return result;
}

} // namespace aec::ifc
