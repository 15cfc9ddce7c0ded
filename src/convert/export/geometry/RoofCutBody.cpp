#include "convert/export/geometry/RoofCutBody.h"

#include "aecmath/Precise.h"
#include "aecmath/Solids.h"
#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/export/ElementExport.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBooleanClippingResult.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcPlane.h"
#include "ifc2x3/IfcPolygonalBoundedHalfSpace.h"
#include "ifc2x3/IfcPolyline.h"
#include "ifc2x3/IfcSweptAreaSolid.h"
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Solid.h"
#include "model/core/ModelObject.h"

#include <glog/logging.h>

namespace aec {

namespace {

using Item = std::shared_ptr<IfcRepresentationItem>;

// What lies above a lower face of a roof.
struct Clipping
{
    std::vector<MbCartPoint3D> corners; // counter-clockwise, seen from above
    MbVector3D normal;                  // out of the roof, downwards
    SPtr<MbSolid> space;                // as high as the body reaches
};

// A select takes only what is known to be one of its kinds.
IfcBooleanOperand toOperand(const Item& item)
{
    if (const auto result = std::dynamic_pointer_cast<IfcBooleanResult>(item))
        return result;
    return std::dynamic_pointer_cast<IfcSolidModel>(item);
}

SPtr<MbSolid> makePrism(const std::vector<MbCartPoint3D>& corners, double top)
{
    using Index = MbPolygonShell::Index;
    MbPolygonShell shell;
    const auto count = Index(corners.size());
    std::vector<Index> bottom, roof;
    for (Index i = 0; i < count; ++i) {
        bottom.insert(bottom.begin(), i);
        roof.push_back(count + i);
    }
    shell.points = corners;
    for (const MbCartPoint3D& corner : corners)
        shell.points.emplace_back(corner.x, corner.y, top);
    shell.AddFace(bottom);
    shell.AddFace(roof);
    for (Index i = 0; i < count; ++i) {
        const Index next = (i + 1) % count;
        shell.AddFace({i, next, count + next, count + i});
    }
    return new MbSolid(std::move(shell));
}

// The outline of a face that goes on by the margin on all sides.
std::vector<MbCartPoint3D> grow(const std::vector<MbCartPoint3D>& corners, const MbVector3D& normal, double margin)
{
    std::vector<MbCartPoint> plan;
    for (const MbCartPoint3D& corner : corners)
        plan.emplace_back(corner.x, corner.y);
    std::vector<MbCartPoint3D> grown;
    const MbCartPoint3D& first = corners.front();
    for (const SPtr<MbContour>& outline : OffsetContour(*MbContour::Polyline(plan, true), -margin))
        for (const SPtr<MbCurve>& edge : outline->GetSegments()) {
            const MbCartPoint corner = edge->GetStartPoint();
            const double fall = ((corner.x - first.x) * normal.x + (corner.y - first.y) * normal.y) / normal.z;
            grown.emplace_back(corner.x, corner.y, first.z - fall);
        }
    return grown;
}

// For each lower face, grown by the margin, that takes something from the body.
std::vector<Clipping> findClippings(const ElementExport& run, const CItemIdSet& roofs, const MbSolid& body,
                                    double margin)
{
    const MbCube box = body.GetGabarit();
    std::vector<Clipping> clippings;
    for (const std::uint32_t id : roofs) {
        const IShapeGeometry* geometry = run.geometry.findShapeGeometry(id);
        const SPtr<const MbSolid> roof = geometry ? geometry->getPrimarySolid() : nullptr;
        for (std::size_t i = 0; roof && i < roof->GetFacesCount(); ++i) {
            const SPtr<const MbFace> face = roof->GetFace(i);
            MbCube faceBox;
            face->AddYourGabaritTo(faceBox);
            const bool isOver = faceBox.pmin.z < box.pmax.z && faceBox.pmin.x < box.pmax.x &&
                                faceBox.pmin.y < box.pmax.y && faceBox.pmax.x > box.pmin.x &&
                                faceBox.pmax.y > box.pmin.y;
            if (!isOver || face->GetName() != MbName(c_lowerRoofFaceName) || face->GetNormal().z > -Math::AngleEps)
                continue;
            Clipping clipping{{}, face->GetNormal(), nullptr};
            const MbLoop outline = face->GetLoop(0);
            for (std::size_t edge = outline.GetEdgesCount(); edge > 0; --edge)
                clipping.corners.push_back(outline.GetOrientedEdge(edge - 1).GetBegPoint());
            if (margin > 0)
                clipping.corners = grow(clipping.corners, clipping.normal, margin);
            clipping.space = makePrism(clipping.corners, std::max(box.pmax.z, faceBox.pmax.z) + 1);
            if (IsSolidsIntersection(body, MbMatrix3D::identity, *clipping.space, MbMatrix3D::identity))
                clippings.push_back(std::move(clipping));
        }
    }
    return clippings;
}

bool isExact(const std::vector<Clipping>& clippings, const MbSolid& body, const MbSolid& cutBody)
{
    std::vector<SPtr<MbSolid>> spaces;
    for (const Clipping& clipping : clippings)
        spaces.push_back(clipping.space);
    const SPtr<MbSolid> clipped = UnionResult(body, spaces, bo_Difference);
    return clipped && std::abs(clipped->GetVolume() - cutBody.GetVolume()) <= 1e-6 * body.GetVolume();
}

Item exportClippings(CProjectExportContext& context, const std::vector<Clipping>& clippings,
                     const MbPlacement3D& placement, Item body)
{
    const MbMatrix3D into = placement.GetMatrixInto();
    for (const Clipping& clipping : clippings) {
        const auto boundary = std::make_shared<IfcPolyline>();
        for (const MbCartPoint3D& corner : clipping.corners) {
            const MbCartPoint3D local = corner * into;
            boundary->m_Points.push_back(ifc::makeIfcCartesianPoint2D(context, {local.x, local.y}));
        }
        boundary->m_Points.push_back(boundary->m_Points.front());
        context.insertEntity(boundary);
        const auto planePosition = ifc::createIfcAxis2Placement3D(
            context, MbPlacement3D(clipping.corners.front() * into, placement.GetVectorInto(clipping.normal)));
        const auto plane = context.insertEntity<IfcPlane>();
        plane->m_Position = planePosition;
        const auto position = ifc::createIfcAxis2Placement3D(context);
        const auto halfSpace = context.insertEntity<IfcPolygonalBoundedHalfSpace>();
        halfSpace->m_BaseSurface = plane;
        halfSpace->m_AgreementFlag = true; // the normal points away from what is cut off
        halfSpace->m_Position = position;
        halfSpace->m_PolygonalBoundary = boundary;
        const auto result = context.insertEntity<IfcBooleanClippingResult>();
        result->m_Operator = IfcBooleanOperator::DIFFERENCE;
        result->m_FirstOperand = toOperand(body);
        result->m_SecondOperand = halfSpace;
        body = result;
    }
    return body;
}

// The body less what the roofs take away, if that is one piece; else null.
Item exportDifference(CProjectExportContext& context, const MbSolid& body, const MbSolid& cutBody,
                      const MbPlacement3D& placement, const Item& item)
{
    if (!body.GetShell()->GetPolygons())
        return nullptr; // flat pieces would leave slivers of a round wall
    SPtr<MbSolid> removed;
    try {
        removed = aecmath::subtractShellFromShell(body, cutBody);
    } catch (const MathException&) {
        return nullptr;
    }
    if (removed->IsMultiSolid() || !removed->IsClosed())
        return nullptr;
    removed->Transform(placement.GetMatrixInto());
    const auto tool = ifc::CIfcMbSolidExporter::exportSolid(context, *removed);
    if (tool.size() != 1 || !toOperand(tool.front()))
        return nullptr; // so thin that rounding has torn it

    const auto result = context.insertEntity<IfcBooleanResult>();
    result->m_Operator = IfcBooleanOperator::DIFFERENCE;
    result->m_FirstOperand = toOperand(item);
    result->m_SecondOperand = toOperand(tool.front());
    return result;
}

SPtr<MbSolid> cut(const ElementExport& run, const IModelObject& shape, const MbSolid& body, const CItemIdSet& roofs)
{
    std::string fault = "nothing is left";
    try {
        if (const SPtr<MbSolid> cutBody = run.geometry.cutByRoofs(body, roofs))
            return cutBody;
    } catch (const AecException& error) {
        fault = common::toUtf8(messageOf(error));
    }
    LOG(WARNING) << "Export to IFC: the object with id=" << shape.getId().getItemId()
                 << " is written without the cuts of its roofs: " << fault;
    return nullptr;
}

} // namespace

std::vector<Item> cutByRoofs(const ElementExport& run, const IModelObject& shape, const MbPlacement3D& placement,
                             const std::shared_ptr<IfcSweptAreaSolid>& item)
{
    const CItemIdSet roofs =
        filterByTypes(run.objects, run.relations.getRelatedShapeIds(shape.getId()), {ShapeTypes::Roof.code}).getIds();
    const IShapeGeometry* geometry = roofs.empty() ? nullptr : run.geometry.findShapeGeometry(shape.getId());
    const SPtr<const MbSolid> body = geometry ? geometry->getSolid() : nullptr;
    const SPtr<MbSolid> cutBody = body ? cut(run, shape, *body, roofs) : nullptr;
    if (!cutBody)
        return {item};

    // Hosts may also cut what stands a hair beyond the edges of a roof.
    for (const double margin : {0., aecmath::wallMeetingTolerance}) {
        const std::vector<Clipping> clippings = findClippings(run, roofs, *body, margin);
        if (isExact(clippings, *body, *cutBody))
            return {exportClippings(run.context, clippings, placement, item)};
    }
    if (const Item difference = exportDifference(run.context, *body, *cutBody, placement, item))
        return {difference};
    cutBody->Transform(placement.GetMatrixInto());
    return ifc::CIfcMbSolidExporter::exportSolid(run.context, *cutBody);
}

} // namespace aec
