/*
 * Exports walls in two passes: the first writes each wall and gathers its joints, the second
 * connects the walls that were written. The order is needed because a connection refers to the
 * entities of both walls, and the other one may come later or be skipped. Within a wall, one
 * baseline placement serves the axis, the body and the local placement, so that the three agree.
 */
#include "aecmath/Curves.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcCurveExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/geometry/RoofCutBody.h"
#include "convert/export/materials/IIfcMaterialSource.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "convert/export/materials/LayerSetUsage.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcGeometricRepresentationSubContext.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "model/elements/Wall.h"

#include <tuple>

namespace aec {

namespace {

using drawing::CWall;
using drawing::ePointConnectionType;
using Bodies = CIfcBodyRepresentationExporter;

// Walls leave with their baseline as axis, their body, layers and quantities; then their joints with each other.
class CIfcWallExporter
{
public:
    explicit CIfcWallExporter(const ElementExport& run) : m_run(run), m_context(run.context) {}

    void exportWalls()
    {
        m_run.forEach<CWall>([&](const CWall& wall) { exportWall(wall); });
        // Has to wait for the end of the loop, since a joint may name a wall that hadn't been
        // written when it was recorded.
        exportJoints();
    }

private:
    // A meeting of two walls, where first is the one with the lower ordinal id. The pointers don't
    // own the walls, which must stay alive until exportJoints is done.
    struct Joint
    {
        MbCartPoint point;
        const CWall* first;
        const CWall* second;

        // Orders by x, then y, then the ids of both walls, so the output doesn't depend on the
        // order in which walls were visited. Joints at (0, 5) and (0, 2) leave as (0, 2) and (0,
        // 5).
        auto getOrder() const { return std::tuple(point.x, point.y, first->getOrdinalId(), second->getOrdinalId()); }
    };

    void exportWall(const CWall& wall);
    std::shared_ptr<IfcWall> createWallEntity(const CWall& wall, const MbRegion& plan) const;
    std::shared_ptr<IfcShapeRepresentation> createAxisRepresentation(const CWall&, const MbPlacement&) const;
    std::shared_ptr<IfcMaterialLayerSetUsage> exportLayerSetUsage(const CWall& wall) const;
    void exportQuantities(const std::shared_ptr<IfcWall>& product, const CWall& wall) const;
    void exportBaselineOffsetProperties(const std::shared_ptr<IfcWall>& product, const CWall& wall) const;
    void collectJoints(const CWall& wall);
    void exportJoints();

    const ElementExport& m_run;
    CProjectExportContext& m_context;
    std::vector<Joint> m_joints;
};

// Both checks come before the first entity is made, so a skipped wall inserts nothing and records
// no joints. Its neighbours may still record theirs with it.
void CIfcWallExporter::exportWall(const CWall& wall)
{
    // A degenerate wall isn't asked for its sides at all; it takes the same way out as one whose
    // sides give no region.
    const SPtr<MbRegion> plan = wall.isDegenerate() ? nullptr : wall.getSides().getRegion();
    if (!plan || plan->GetOutContour()->IsSelfIntersect())
        return m_run.logSkipped("Wall", wall, "it has no sound outline");
    if (!(wall.getVerticalExtent().GetScale() > 0))
        return m_run.logSkipped("Wall", wall, "it has no height");

    const auto product = createWallEntity(wall, *plan);
    m_run.addElement(product, wall);
    // Copied only now, because the name isn't set before addElement.
    product->m_ObjectType = product->m_Name;

    const ifc::CIfcRelationsMaker relations(m_context);
    relations.createRelAssociatesMaterial(product, exportLayerSetUsage(wall));
    exportQuantities(product, wall);
    exportBaselineOffsetProperties(product, wall);
    ifc::exportUserAttributes(product, wall, m_context);
    collectJoints(wall);
}

// A wall on a full circle has no axis that begins and ends, and one in a mirror no plain extrusion, so they aren't
// standard cases.
std::shared_ptr<IfcWall> CIfcWallExporter::createWallEntity(const CWall& wall, const MbRegion& plan) const
{
    const MbPlacement placement = ifc::makeBaselinePlacement(wall);
    const MbRect1D heights = wall.getVerticalExtent();
    // Starts at the lower end of the wall, so the extrusion needs only the span: an extent from
    // 100 to 2900 gives an offset of 100 and a depth of 2800.
    const MbPlacement3D onLevel = ifc::makePlacement3DFrom2D(placement, heights.min);
    const bool isStandardCase =
        wall.getGlobalBaseline().type() != aecmath::Element2DType::Circle && !m_context.isMirrored();
    const auto product = isStandardCase ? m_context.insertRoot<IfcWallStandardCase>() : m_context.insertRoot<IfcWall>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(m_context, wall.getLevelId(), onLevel);
    const auto axis = isStandardCase ? createAxisRepresentation(wall, placement) : nullptr;
    // The extrusion is in the wall's own frame, while roofs have frames of their own. The
    // placement in the model is passed along to bring the two together.
    const auto body =
        cutByRoofs(m_run, wall, m_run.getPlacementInModel(wall, onLevel),
                   ifc::CIfcMbSolidExporter::createExtrudedAreaSolid(m_context, plan, placement, heights.GetScale()));
    // Comes after the cut, so the colour goes to the items that are really written.
    exportColor(m_context, wall.getBodyColor(), body);
    // The first entry is null for a wall that isn't a standard case; the body is there in both
    // cases.
    product->m_Representation =
        Bodies::createProductShape(m_context, {axis, Bodies::createBodyRepresentation(m_context, body)});
    return product;
}

std::shared_ptr<IfcShapeRepresentation> CIfcWallExporter::createAxisRepresentation(const CWall& wall,
                                                                                   const MbPlacement& placement) const
{
    // Transform changes the curve in place, so the wall's baseline is copied first.
    const SPtr<MbCurve> axis = wall.getGlobalBaseline().curve()->Duplicate();
    // From global coordinates into those of the wall: a baseline that starts at the origin of the
    // placement now starts at (0, 0).
    axis->Transform(placement.GetMatrixInto());
    const auto curve = ifc::CIfcCurveExporter::convert(m_context, *axis);
    return Bodies::createRepresentation(m_context, m_context.getAxisContext(), L"Axis", L"Curve2D", {curve});
}

// Offsets count from the baseline to the left. The layers start at the left side of the wall or at the right one.
std::shared_ptr<IfcMaterialLayerSetUsage> CIfcWallExporter::exportLayerSetUsage(const CWall& wall) const
{
    const double thickness = wall.getThickness();
    // With a thickness of 200 and a centreline offset of 0, direction 1 starts the layers at 100
    // and runs them down to -100. Any other direction starts them at -100 and runs them up to 100.
    // A centreline offset of 50 shifts both ranges by 50.
    const int side = wall.getLayerDirection() == 1 ? 1 : -1;
    return createLayerSetUsage(
        m_context, m_context.getStylesExporter().exportMultiLayerMaterial(wall.getMaterialId(), thickness),
        IfcLayerSetDirectionEnum::AXIS2, -side, wall.getCenterlineOffset() + side * thickness / 2);
}

void CIfcWallExporter::exportQuantities(const std::shared_ptr<IfcWall>& product, const CWall& wall) const
{
    ifc::CIfcQuantitiesMaker quantities(m_context);
    quantities.addLength(L"NominalHeight", wall.getVerticalExtent().GetScale());
    // The length of the centreline, which differs from that of the baseline when a curved wall has
    // its baseline off centre.
    quantities.addLength(L"NominalLength", wall.getCenterline().length());
    quantities.addLength(L"NominalWidth", wall.getThickness());
    // Measured on the body found for the wall, so it may differ from height by length by width.
    // Without a body the quantity is left out.
    if (const auto body = m_run.findBody(wall))
        quantities.addVolume(L"NetVolume", body->GetVolume());
    quantities.exportTo(product, L"BaseQuantities");
}

void CIfcWallExporter::exportBaselineOffsetProperties(const std::shared_ptr<IfcWall>& product, const CWall& wall) const
{
    const int alignment = wall.getAlignment();
    ifc::CIfcPropertiesMaker properties(m_context);
    // 0 and 2 pass as they are and any other value becomes 1, so an alignment of 3 leaves as 1.
    properties.addInteger(L"BaselineOffset", alignment == 0 || alignment == 2 ? alignment : 1);
    properties.exportTo(product, L"PS_TUVEL_WallBaselineOffset");
}

// Places a joint on one of its walls. Each wall is asked separately, so one joint can be the end
// of the first and lie midway along the second.
IfcConnectionTypeEnum getConnectionType(const CWall& wall, const MbCartPoint& point)
{
    // Has to come first: below, whatever isn't the beginning counts as the end, so a point midway
    // would be taken for one of the two. The tolerance lets a point close to an end count as that
    // end.
    if (!aecmath::isEndPoint(wall.getGlobalBaseline(), point, aecmath::wallMeetingTolerance))
        return IfcConnectionTypeEnum::ATPATH;
    return wall.getEndByPoint(point) == aecmath::eEndPoints::Begin ? IfcConnectionTypeEnum::ATSTART
                                                                   : IfcConnectionTypeEnum::ATEND;
}

// Both walls record a joint; the older one's record is taken. Walls that only cross are not connected.
void CIfcWallExporter::collectJoints(const CWall& wall)
{
    for (const drawing::PointConnection& connection : wall.getPointConnections()) {
        const auto* other = shapeCast<CWall>(m_run.objects.get(connection.shapeId));
        // Of walls 4 and 9, the record of 4 passes and that of 9 doesn't. The strict comparison
        // also drops a wall joined to itself, and other is null if the id leads to something that
        // isn't a wall.
        if (other && wall.getOrdinalId() < other->getOrdinalId() && connection.type != ePointConnectionType::e_Cross)
            m_joints.push_back({connection.point, &wall, other});
    }
}

void CIfcWallExporter::exportJoints()
{
    std::ranges::sort(m_joints, {}, &Joint::getOrder);
    for (const auto& [point, first, second] : m_joints) {
        // Joints hold walls, not entities, so both are looked up by id. A wall that was skipped
        // has no entity here, and its joints are dropped.
        const auto relating = m_context.getBuildingElement(m_run.parentId, first->getId());
        const auto related = m_context.getBuildingElement(m_run.parentId, second->getId());
        if (relating && related)
            ifc::CIfcRelationsMaker(m_context).createRelConnectsPathElements(
                relating, getConnectionType(*first, point), related, getConnectionType(*second, point));
    }
}

} // namespace

void exportWalls(const ElementExport& run)
{
    // The exporter is a temporary, so the joints gathered in one run don't mix with those of
    // another.
    CIfcWallExporter(run).exportWalls();
}

} // namespace aec
