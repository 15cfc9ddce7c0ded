#include "convert/core/IfcPlacementAlgo.h"

#include "aecmath/Curves.h"
#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "convert/core/IfcCommonAlgo.h"
#include "convert/core/ProjectExportContext.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcCartesianTransformationOperator2DnonUniform.h"
#include "ifc2x3/IfcCartesianTransformationOperator3DnonUniform.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcSpatialStructureElement.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/Level.h"

#include <set>

namespace aec::ifc {

MbPlacement3D convertAxis2Placement3D(const IfcAxis2Placement3D& placement, const CIfcMeasureFactorsProvider& factors)
{
    return {makePoint3D(placement.m_Location, factors),
            placement.m_Axis ? makeVector3D(placement.m_Axis) : MbVector3D::zAxis,
            placement.m_RefDirection ? makeVector3D(placement.m_RefDirection) : MbVector3D::xAxis};
}

MbPlacement convertAxis2Placement2D(const IfcAxis2Placement2D& placement, const CIfcMeasureFactorsProvider& factors)
{
    return MbPlacement(makePoint2D(placement.m_Location, factors),
                       placement.m_RefDirection ? makeDirection2D(placement.m_RefDirection) : MbDirection());
}

MbPlacement3D convertAxis2Placement2DTo3D(const IfcAxis2Placement2D& placement,
                                          const CIfcMeasureFactorsProvider& factors)
{
    return makePlacement3DFrom2D(convertAxis2Placement2D(placement, factors), 0);
}

MbPlacement3D calculateGlobalPlacement(const IfcLocalPlacement& placement, const CIfcMeasureFactorsProvider& factors,
                                       const IfcObjectPlacement* frame)
{
    MbPlacement3D global;
    std::set<const IfcLocalPlacement*> visited;
    for (const IfcLocalPlacement* local = &placement; local;) {
        const auto relative = std::dynamic_pointer_cast<IfcAxis2Placement3D>(local->m_RelativePlacement);
        if (!relative)
            AEC_THROW(InvalidArgException, L"Relative placement is invalid");
        if (!visited.insert(local).second)
            AEC_THROW(InvalidArgException, L"Placement is relative to itself");
        global = global * convertAxis2Placement3D(*relative, factors);

        const IfcObjectPlacement* parent = local->m_PlacementRelTo.get();
        if (parent == frame)
            break;
        local = dynamic_cast<const IfcLocalPlacement*>(parent);
        if (parent && !local)
            AEC_THROW(InvalidArgException, L"Not supported placement type");
    }
    return global;
}

MbPlacement3D calculateRelativePlacement(const MbPlacement3D& a, const MbPlacement3D& b)
{
    return MbPlacement3D(a.GetMatrixToPlace(b));
}

MbPlacement3D makeLevelPlacement(const drawing::CLevel& level)
{
    return MbPlacement3D(MbCartPoint3D(0, 0, level.getElevation()));
}

MbPlacement makeBaselinePlacement(const drawing::CBaselineBasedShape& shape)
{
    const MbCurve& baseline = *shape.getGlobalBaseline().curve();
    return aecmath::getCurvePlacement(baseline, baseline.GetTMin());
}

std::optional<MbPlacement> makePlacement2D(const MbPlacement3D& placement)
{
    if (!placement.GetAxisZ().Colinear(MbVector3D::zAxis))
        return std::nullopt;
    const MbCartPoint3D& origin = placement.GetOrigin();
    const MbVector3D& x = placement.GetAxisX();
    return MbPlacement({origin.x, origin.y}, MbDirection(x.x, x.y), placement.GetAxisZ().z < 0);
}

MbPlacement3D makePlacement3DFrom2D(const MbPlacement& placement, double height)
{
    return placement2DOn3D(placement, MbPlacement3D(MbCartPoint3D(0, 0, height)));
}

MbPlacement3D placement2DOn3D(const MbPlacement& placement, const MbPlacement3D& plane)
{
    return {plane.VectorOn(placement.GetAxisX()), plane.VectorOn(placement.GetAxisY()),
            plane.PointOn(placement.GetOrigin())};
}

MbPlacement3D makeRigid(const MbPlacement3D& placement)
{
    return {placement.GetOrigin(), placement.GetAxisZ(), placement.GetAxisX()};
}

std::shared_ptr<IfcAxis2Placement3D> createIfcAxis2Placement3D(CProjectExportContext& context,
                                                               const MbPlacement3D& placement3D)
{
    AEC_ASSERT(!placement3D.IsLeft() && "Placement should be right!");
    AEC_ASSERT(placement3D.IsNormal() && "Placement should be orthonormality!");
    auto placement = std::make_shared<IfcAxis2Placement3D>();
    placement->m_Location = makeIfcCartesianPoint3D(context, placement3D.GetOrigin());
    placement->m_Axis = makeIfcDirection3D(context, placement3D.GetAxisZ());
    placement->m_RefDirection = makeIfcDirection3D(context, placement3D.GetAxisX());
    context.insertEntity(placement);
    return placement;
}

std::shared_ptr<IfcAxis2Placement2D> createIfcAxis2Placement2D(CProjectExportContext& context,
                                                               const MbPlacement& placement2D)
{
    AEC_ASSERT(!placement2D.IsLeft() && "Placement should be right!");
    AEC_ASSERT(placement2D.IsNormal() && "Placement should be orthonormality!");
    auto placement = std::make_shared<IfcAxis2Placement2D>();
    placement->m_Location = makeIfcCartesianPoint2D(context, placement2D.GetOrigin());
    placement->m_RefDirection = makeIfcDirection2D(context, placement2D.GetAxisX());
    context.insertEntity(placement);
    return placement;
}

namespace {

std::shared_ptr<IfcLocalPlacement> createPlacement(CProjectExportContext& context,
                                                   const std::shared_ptr<IfcObjectPlacement>& parent,
                                                   const MbPlacement3D& placement)
{
    auto local = std::make_shared<IfcLocalPlacement>();
    local->m_PlacementRelTo = parent;
    local->m_RelativePlacement = createIfcAxis2Placement3D(context, placement);
    context.insertEntity(local);
    return local;
}

MbPlacement3D turnAxisX(MbPlacement3D placement)
{
    placement.SetAxisX(-placement.GetAxisX());
    return placement;
}

MbPlacement3D placeOnStorey(const CProjectExportContext& context, std::uint32_t levelId, const MbPlacement3D& placement)
{
    const MbPlacement3D placed(placement.GetMatrixFrom() * context.getTransformation(levelId));
    return context.isMirrored() ? turnAxisX(placed) : placed;
}

} // namespace

std::shared_ptr<IfcLocalPlacement> createIfcLocalPlacement(CProjectExportContext& context,
                                                           const std::shared_ptr<IfcObjectPlacement>& parent,
                                                           const MbPlacement3D& placement)
{
    if (!parent || !context.isMirrored())
        return createPlacement(context, parent, placement);
    return createPlacement(context, parent, turnAxisX(placement) * turnAxisX({}));
}

std::shared_ptr<IfcLocalPlacement> createPlacementOnLevel(CProjectExportContext& context, std::uint32_t levelId,
                                                          const MbPlacement3D& placement)
{
    return createPlacement(context, context.getLevelPlacement(levelId), placeOnStorey(context, levelId, placement));
}

std::shared_ptr<IfcLocalPlacement> createPlacementInProduct(CProjectExportContext& context,
                                                            const std::shared_ptr<IfcObjectPlacement>& product,
                                                            std::uint32_t levelId, const MbPlacement3D& placement)
{
    const auto toWorld = [&](const std::shared_ptr<IfcObjectPlacement>& local) {
        return calculateGlobalPlacement(dynamic_cast<const IfcLocalPlacement&>(*local), context.getMeasureFactors());
    };
    const MbPlacement3D placed =
        placeOnStorey(context, levelId, placement) * toWorld(context.getLevelPlacement(levelId));
    return createPlacement(context, product, calculateRelativePlacement(placed, toWorld(product)));
}

namespace {
template <class Operator>
std::shared_ptr<Operator> createOperator3D(CProjectExportContext& context, const MbPlacement3D& placement, double scale)
{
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

std::shared_ptr<IfcCartesianTransformationOperator3DnonUniform>
createIfcCartesianTransformationOperator3DnonUniform(CProjectExportContext& context, const MbPlacement3D& placement,
                                                     double scaleX, double scaleY, double scaleZ)
{
    auto result = createOperator3D<IfcCartesianTransformationOperator3DnonUniform>(context, placement, scaleX);
    result->m_Scale2 = scaleY;
    result->m_Scale3 = scaleZ;
    return result;
}

std::shared_ptr<IfcCartesianTransformationOperator2DnonUniform>
createIfcCartesianTransformationOperator2DnonUniform(CProjectExportContext& context, const MbPlacement& placement,
                                                     double scaleX, double scaleY)
{
    auto result = std::make_shared<IfcCartesianTransformationOperator2DnonUniform>();
    result->m_Axis1 = makeIfcDirection2D(context, placement.GetAxisX());
    result->m_Axis2 = makeIfcDirection2D(context, placement.GetAxisY());
    result->m_LocalOrigin = makeIfcCartesianPoint2D(context, placement.GetOrigin());
    result->m_Scale = scaleX;
    result->m_Scale2 = scaleY;
    context.insertEntity(result);
    return result;
}

} // namespace aec::ifc
