#include "aecmath/Curves.h"
#include "convert/core/ElementExport.h"
#include "convert/core/IIfcMaterialSource.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/core/IfcPropertiesMaker.h"
#include "convert/core/IfcRelationsMaker.h"
#include "convert/core/IfcUserAttributesExporter.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcCurveExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/materials/LayerSetUsage.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcGeometricRepresentationSubContext.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "model/elements/Wall.h"

#include <tuple>

// Walls leave with their baseline as axis, their body, layers and quantities; then their joints with each other.
namespace aec {

namespace {

using drawing::CWall;
using drawing::ePointConnectionType;
using Bodies = CIfcBodyRepresentationExporter;

// --- Shape

Bodies::Representation createAxisRepresentation(CProjectExportContext& context, const CWall& wall,
                                                const MbPlacement& placement)
{
    const SPtr<MbCurve> axis = wall.getGlobalBaseline().curve()->Duplicate();
    axis->Transform(placement.GetMatrixInto());
    const auto curve = ifc::CIfcCurveExporter::convert(context, *axis);
    auto representation = context.insertEntity<IfcShapeRepresentation>();
    representation->m_ContextOfItems = context.getAxisContext();
    representation->m_RepresentationIdentifier = L"Axis";
    representation->m_RepresentationType = L"Curve2D";
    representation->m_Items = {curve};
    return representation;
}

// A wall on a full circle has no axis that begins and ends, so it isn't a standard case.
std::shared_ptr<IfcWall> createWallEntity(CProjectExportContext& context, const CWall& wall, const MbRegion& plan)
{
    const MbPlacement placement = ifc::makeBaselinePlacement(wall);
    const MbRect1D heights = wall.getVerticalExtent();
    const bool isStandardCase = wall.getGlobalBaseline().type() != aecmath::Element2DType::Circle;

    const auto product = isStandardCase ? context.insertRoot<IfcWallStandardCase>() : context.insertRoot<IfcWall>();
    product->m_ObjectPlacement =
        ifc::createPlacementOnLevel(context, wall.getLevelId(), ifc::makePlacement3DFrom2D(placement, heights.min));
    const auto axis = isStandardCase ? createAxisRepresentation(context, wall, placement) : nullptr;
    const auto body = ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(context, plan, placement, heights.GetScale());
    product->m_Representation =
        Bodies::createProductShape(context, {axis, Bodies::createBodyRepresentation(context, body)});
    return product;
}

// --- Data

// Offsets count from the baseline to the left. The layers start at the left side of the wall or at the right one.
std::shared_ptr<IfcMaterialLayerSetUsage> exportLayerSetUsage(CProjectExportContext& context, const CWall& wall)
{
    const double thickness = wall.getThickness();
    const int side = wall.getLayerDirection() == 1 ? 1 : -1;
    return createLayerSetUsage(
        context, context.getStylesExporter().exportMultiLayerMaterial(wall.getMaterialId(), thickness),
        IfcLayerSetDirectionEnum::AXIS2, -side, wall.getCenterlineOffset() + side * thickness / 2);
}

std::shared_ptr<IfcElementQuantity> exportQuantities(const ElementExport& run, const CWall& wall)
{
    ifc::CIfcQuantitiesMaker quantities(run.context);
    quantities.addLength(L"NominalHeight", wall.getHeight());
    quantities.addLength(L"NominalLength", wall.getCenterline().length());
    quantities.addLength(L"NominalWidth", wall.getThickness());
    if (const auto body = run.findBody(wall))
        quantities.addVolume(L"NetVolume", body->GetVolume());
    return quantities.makeElementQuantity(L"BaseQuantities");
}

std::shared_ptr<IfcPropertySet> exportBaselineOffsetProperties(CProjectExportContext& context, const CWall& wall)
{
    const int alignment = wall.getAlignment();
    ifc::CIfcPropertiesMaker properties(context);
    properties.addInteger(L"BaselineOffset", alignment == 0 || alignment == 2 ? alignment : 1);
    return properties.makePropertySet(L"PS_TUVEL_WallBaselineOffset");
}

void exportWall(const ElementExport& run, const CWall& wall)
{
    const SPtr<MbRegion> plan = wall.isDegenerate() ? nullptr : wall.getSides().getRegion();
    if (!plan || plan->GetOutContour()->IsSelfIntersect())
        return run.logSkipped("Wall", wall, "it has no sound outline");

    const auto product = createWallEntity(run.context, wall, *plan);
    run.addElement(product, wall);
    product->m_ObjectType = product->m_Name;

    const ifc::CIfcRelationsMaker relations(run.context);
    relations.createRelAssociatesMaterial(product, exportLayerSetUsage(run.context, wall));
    relations.createRelDefinesByProperties(product, exportQuantities(run, wall));
    relations.createRelDefinesByProperties(product, exportBaselineOffsetProperties(run.context, wall));
    ifc::exportUserAttributes(product, wall, run.context);
}

// --- Joints

IfcConnectionTypeEnum getConnectionType(const CWall& wall, const MbCartPoint& point)
{
    if (!aecmath::isEndPoint(wall.getGlobalBaseline(), point))
        return IfcConnectionTypeEnum::ATPATH;
    return wall.getEndByPoint(point) == aecmath::eEndPoints::Begin ? IfcConnectionTypeEnum::ATSTART
                                                                   : IfcConnectionTypeEnum::ATEND;
}

// Both walls record a joint; the older one's record is taken. Walls that only cross are not connected.
void exportConnections(const ElementExport& run)
{
    struct Joint
    {
        MbCartPoint point;
        const CWall* first;
        const CWall* second;

        auto getOrder() const { return std::tuple(point.x, point.y, first->getOrdinalId(), second->getOrdinalId()); }
    };
    std::vector<Joint> joints;
    run.forEach<CWall>([&](const CWall& wall) {
        for (const drawing::PointConnection& connection : wall.getPointConnections()) {
            const auto* other = shapeCast<CWall>(run.objects.get(connection.shapeId));
            if (other && wall.getOrdinalId() < other->getOrdinalId() &&
                connection.type != ePointConnectionType::e_Cross)
                joints.push_back({connection.point, &wall, other});
        }
    });
    std::sort(joints.begin(), joints.end(), [](const Joint& a, const Joint& b) { return a.getOrder() < b.getOrder(); });

    for (const auto& [point, first, second] : joints) {
        const auto relating = run.context.getBuildingElement(run.parentId, first->getId());
        const auto related = run.context.getBuildingElement(run.parentId, second->getId());
        if (relating && related)
            ifc::CIfcRelationsMaker(run.context)
                .createRelConnectsPathElements(relating, getConnectionType(*first, point), related,
                                               getConnectionType(*second, point));
    }
}

} // namespace

void exportWalls(const ElementExport& run)
{
    run.forEach<CWall>([&](const CWall& wall) { exportWall(run, wall); });
    exportConnections(run);
}

} // namespace aec
