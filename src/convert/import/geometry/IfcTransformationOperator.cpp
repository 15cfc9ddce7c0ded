/*
 * Turns the transformation operators of a file into kernel placements, in plan and in space. Both
 * conversions settle the directions first, then find out whether the axes are mirrored, and
 * multiply the scales into the finished axes last. The scales come from the same functions that
 * callers can ask on their own, so both agree on defaults and limits.
 */
#include "convert/import/geometry/IfcTransformationOperator.h"

#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCartesianTransformationOperator2DnonUniform.h"
#include "ifc2x3/IfcCartesianTransformationOperator3DnonUniform.h"
#include "ifc2x3/IfcDirection.h"

namespace aec::ifc {

namespace {

// The range test is negated so that a NaN, which fails both comparisons, throws as well. Zero
// throws too, while a negative scale passes.
double scaleOr(const IfcPPEntity& transformation, const IfcPPOptional<double>& scale, double otherwise)
{
    if (scale && !(std::abs(*scale) > 1e-9 && std::abs(*scale) < 1e9))
        IFC_IMPORT_THROW(transformation, L"The scale is out of range");
    return scale ? *scale : otherwise;
}

} // namespace

MbVector getCartesianTransformationScales2D(const IfcCartesianTransformationOperator2D& transformation)
{
    const double x = scaleOr(transformation, transformation.m_Scale, 1);
    // A second scale left out follows the first: 2 and nothing give {2, 2}, while nothing and 3
    // give {1, 3}.
    if (const auto* free = dynamic_cast<const IfcCartesianTransformationOperator2DnonUniform*>(&transformation))
        return {x, scaleOr(transformation, free->m_Scale2, x)};
    return {x, x};
}

MbVector3D getCartesianTransformationScales3D(const IfcCartesianTransformationOperator3D& transformation)
{
    const double x = scaleOr(transformation, transformation.m_Scale, 1);
    if (const auto* free = dynamic_cast<const IfcCartesianTransformationOperator3DnonUniform*>(&transformation))
        return {x, scaleOr(transformation, free->m_Scale2, x), scaleOr(transformation, free->m_Scale3, x)};
    return {x, x, x};
}

MbPlacement convertCartesianTransformationOperator2D(const IfcCartesianTransformationOperator2D& transformation,
                                                     const CIfcMeasureFactorsProvider& factors)
{
    required(transformation, transformation.m_LocalOrigin);
    MbVector x = MbVector::xAxis, y = MbVector::yAxis;
    if (transformation.m_Axis2)
        y = makeVector2D(transformation.m_Axis2);
    if (transformation.m_Axis1)
        x = makeVector2D(transformation.m_Axis1);
    else if (transformation.m_Axis2)
        x = -y.Perpendicular();

    // The cross product is negative when Y lies clockwise of X: (1, 0) and (0, -1) give -1, a
    // mirrored placement. The placement gets just X and this flag, so a Y that is not quite square
    // to X still ends up at a right angle.
    const bool left = transformation.m_Axis2 && (x | y) < 0;
    MbPlacement result(makePoint2D(transformation.m_LocalOrigin, factors), x, left);
    const MbVector scale = getCartesianTransformationScales2D(transformation);
    result.SetAxisX(result.GetAxisX() * scale.x);
    result.SetAxisY(result.GetAxisY() * scale.y);
    return result;
}

MbPlacement3D convertCartesianTransformationOperator3D(const IfcCartesianTransformationOperator3D& transformation,
                                                       const CIfcMeasureFactorsProvider& factors)
{
    required(transformation, transformation.m_LocalOrigin);
    MbVector3D x = MbVector3D::xAxis, y = MbVector3D::yAxis, z = MbVector3D::zAxis;
    if (transformation.m_Axis1)
        x = makeVector3D(transformation.m_Axis1);
    if (transformation.m_Axis2)
        y = makeVector3D(transformation.m_Axis2);

    // Z stays upright as long as the given X and Y are horizontal: then they may mirror the plan.
    if (transformation.m_Axis3)
        z = makeVector3D(transformation.m_Axis3);
    else if (transformation.m_Axis1 && transformation.m_Axis2 && !(x | y).Colinear(z))
        z = x | y;
    // Without a first axis X is the model's, so that a second one alone may mirror.
    if (!transformation.m_Axis1) {
        // X must not run along Z, or the two would span no plane.
        x = z.Colinear(MbVector3D::xAxis) ? MbVector3D::yAxis : MbVector3D::xAxis;
        // A Y without any part along z | x says nothing about mirroring and may even coincide with
        // X, so X is derived from it instead. With Z upright and Y = (1, 0, 0), X becomes (0, -1,
        // 0), unmirrored; Y = (0, -1, 0) keeps X = (1, 0, 0) and mirrors.
        if (transformation.m_Axis2 && (z | x).Orthogonal(y))
            x = y | z;
    }

    // The triple product is negative for a left-handed set of axes. It needs the final X and Z, so
    // it comes after all the fallbacks.
    const bool left = transformation.m_Axis2 && (x | y) * z < 0;
    MbPlacement3D result(makePoint3D(transformation.m_LocalOrigin, factors), z, x, left);
    const MbVector3D scale = getCartesianTransformationScales3D(transformation);
    result.SetAxisX(result.GetAxisX() * scale.x);
    result.SetAxisY(result.GetAxisY() * scale.y);
    result.SetAxisZ(result.GetAxisZ() * scale.z);
    return result;
}

} // namespace aec::ifc
