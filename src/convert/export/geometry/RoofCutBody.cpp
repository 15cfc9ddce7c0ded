/*
 * Applies the cuts of related roofs to an extruded body and picks the simplest description that
 * still gives the right shape. The host's own cut serves as the reference. Half-spaces above the
 * lower roof faces are tried first, with and without a margin, and are accepted only if they
 * reproduce its volume and area. Failing that, the removed part is subtracted as one solid, and as
 * a last resort the cut body is written outright. Comparisons run in model coordinates; what is
 * written is in the coordinates of the placement.
 */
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
#include "kernel/Solid.h"
#include "model/core/ModelObject.h"

#include <glog/logging.h>

#include <array>

namespace aec {

namespace {

using Item = std::shared_ptr<IfcRepresentationItem>;
using Corners = std::vector<MbCartPoint3D>;

// What lies above a lower face of a roof.
struct Clipping
{
    Corners corners;     // counter-clockwise, seen from above
    MbVector3D normal;   // out of the roof, downwards
    SPtr<MbSolid> space; // as high as the body reaches
};

// A select takes only what is known to be one of its kinds.
IfcBooleanOperand toOperand(const Item& item)
{
    // An item of neither kind gives an empty operand, which exportDifference tests for.
    if (const auto result = std::dynamic_pointer_cast<IfcBooleanResult>(item))
        return result;
    return std::dynamic_pointer_cast<IfcSolidModel>(item);
}

SPtr<MbSolid> makePrism(const Corners& corners, double top)
{
    using Index = MbPolygonShell::Index;
    MbPolygonShell shell;
    const auto count = Index(corners.size());
    std::vector<Index> bottom, roof;
    for (Index i = 0; i < count; ++i) {
        // Each face must be counter-clockwise seen from outside, so the lower one runs backwards.
        // For a triangle the bottom is 2, 1, 0, the top 3, 4, 5 and the first side 0, 1, 4, 3.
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

// None for other faces than lower ones.
Corners getLowerCorners(const MbFace& face)
{
    Corners corners;
    // Upright faces are dropped along with upper ones. Callers rely on this, as grow divides by
    // the normal's z.
    if (face.GetName() != MbName(c_lowerRoofFaceName) || face.GetNormal().z > -Math::AngleEps)
        return corners;
    // Only the outer loop and the starts of its edges are taken, so holes and curved edges are not
    // followed; isExact decides whether the result still fits. The loop is walked backwards
    // because it is counter-clockwise from below, where the face looks.
    const MbLoop outline = face.GetLoop(0);
    for (std::size_t edge = outline.GetEdgesCount(); edge > 0; --edge)
        corners.push_back(outline.GetOrientedEdge(edge - 1).GetBegPoint());
    return corners;
}

// Lets a lower face go on in its plane by the margin, wherever the roof ends.
void grow(Clipping& clipping, const MbSolid& roof, double margin)
{
    std::vector<Corners> faces;
    for (std::size_t i = 0; i < roof.GetFacesCount(); ++i)
        faces.push_back(getLowerCorners(*roof.GetFace(i)));
    // Outlines all run the same way round, so a neighbour has a common edge in the opposite
    // direction.
    const auto hasEdge = [&](const MbCartPoint3D& from, const MbCartPoint3D& to) {
        return std::ranges::any_of(faces, [&](const Corners& face) {
            for (std::size_t i = 0; i < face.size(); ++i)
                if (face[i].IsSame(from) && face[(i + 1) % face.size()].IsSame(to))
                    return true;
            return false;
        });
    };

    const Corners corners = clipping.corners;
    const std::size_t count = corners.size();
    std::vector<std::pair<MbCartPoint, MbDirection>> lines; // of the edges, in plan
    for (std::size_t i = 0; i < count; ++i) {
        const MbCartPoint3D &from = corners[i], &to = corners[(i + 1) % count];
        const MbDirection along({from.x, from.y}, {to.x, to.y});
        // An edge shared with another lower face stays put, so that the clipping doesn't reach
        // over into its neighbour; a free edge moves outwards.
        lines.emplace_back(MbCartPoint(from.x, from.y) - along.Perpendicular() * (hasEdge(to, from) ? 0 : margin),
                           along);
    }
    for (std::size_t i = 0; i < count; ++i) {
        const auto& [before, alongBefore] = lines[(i + count - 1) % count];
        const auto& [after, along] = lines[i];
        const double turn = alongBefore | along;
        // The new corner is where the two shifted lines meet. For a square from 0 to 10 with free
        // edges and a margin of 1, the corner (10, 0) has lines through (0, -1) and (11, 0), and
        // they meet at (11, -1). Parallel lines have no such point, so the start of the shifted
        // edge is used.
        const MbCartPoint corner =
            std::abs(turn) > Math::AngleEps ? before + alongBefore * (((after - before) | along) / turn) : after;
        const MbVector3D &normal = clipping.normal, way(corner.x - corners[i].x, corner.y - corners[i].y, 0);
        // The height follows from staying in the face's plane. With a normal of (0.6, 0, -0.8), a
        // step of 1 along x raises the corner by 0.75.
        clipping.corners[i] = {corner.x, corner.y, corners[i].z - way * normal / normal.z};
    }
}

// For each lower face, grown by the margin, that takes something from the body.
std::vector<Clipping> findClippings(const ElementExport& run, const CItemIdSet& roofs, const MbSolid& body,
                                    double margin)
{
    const MbCube box = body.GetGabarit();
    const MbSolid pieces(CalculatePolygons(*body.GetShell())); // round walls take far longer
    std::vector<Clipping> clippings;
    for (const std::uint32_t id : roofs) {
        const IShapeGeometry* geometry = run.geometry.findShapeGeometry(id);
        const SPtr<const MbSolid> roof = geometry ? geometry->getPrimarySolid() : nullptr;
        for (std::size_t i = 0; roof && i < roof->GetFacesCount(); ++i) {
            const SPtr<const MbFace> face = roof->GetFace(i);
            MbCube faceBox;
            face->AddYourGabaritTo(faceBox);
            // There is no test for a face that lies wholly below the body, because the space above
            // it still takes the body away.
            const bool isOver = faceBox.pmin.z < box.pmax.z && faceBox.pmin.x < box.pmax.x &&
                                faceBox.pmin.y < box.pmax.y && faceBox.pmax.x > box.pmin.x &&
                                faceBox.pmax.y > box.pmin.y;
            Clipping clipping{isOver ? getLowerCorners(*face) : Corners(), face->GetNormal(), nullptr};
            if (clipping.corners.empty())
                continue;
            if (margin > 0)
                grow(clipping, *roof, margin);
            // The extra 1 keeps the prism's top clear of the body's, and gives it height even over
            // a level face.
            clipping.space = makePrism(clipping.corners, std::max(box.pmax.z, faceBox.pmax.z) + 1);
            // Boxes can overlap where the shapes don't, so this keeps clippings without effect out
            // of the file.
            if (IsSolidsIntersection(pieces, MbMatrix3D::identity, *clipping.space, MbMatrix3D::identity))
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
    // Both limits are relative: a body of 2 m³ may differ by 2 cm³. Volume alone would miss a fin,
    // which has hardly any volume but two large sides.
    return clipped && std::abs(clipped->GetVolume() - cutBody.GetVolume()) <= 1e-6 * body.GetVolume() &&
           std::abs(clipped->GetArea() - cutBody.GetArea()) <= 1e-7 * body.GetArea(); // nor is there a thin fin
}

Item exportClippings(CProjectExportContext& context, const std::vector<Clipping>& clippings,
                     const MbPlacement3D& placement, Item body)
{
    const MbMatrix3D into = placement.GetMatrixInto();
    for (const Clipping& clipping : clippings) {
        const auto boundary = std::make_shared<IfcPolyline>();
        for (const MbCartPoint3D& corner : clipping.corners) {
            // The boundary is flat and its height is dropped, so this relies on the placement's Z
            // being upright, the direction in which the corners were laid out in plan.
            const MbCartPoint3D local = corner * into;
            boundary->m_Points.push_back(ifc::makeIfcCartesianPoint2D(context, {local.x, local.y}));
        }
        // A boundary polyline is closed by repeating its first point.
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
        // Each result is the first operand of the next, so clippings A and B give (item - A) - B.
        // With no clippings the item comes back as it was.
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
        // Null isn't an error for the caller, which goes on to write the cut body itself.
        return nullptr;
    }
    if (removed->IsMultiSolid() || !removed->IsClosed())
        return nullptr;
    // The item is described in the placement's coordinates, and the tool must share them.
    removed->Transform(placement.GetMatrixInto());
    const auto tool = ifc::CIfcMbSolidExporter::exportSolid(context, *removed);
    if (tool.size() != 1 || !toOperand(tool.front()))
        return nullptr; // so thin that rounding has torn it

    // A clipping result takes a half-space as its second operand; a solid tool needs the general
    // kind.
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
        // A null result and an AecException end alike, in a warning and an uncut body; other
        // exceptions pass through.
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
    // Without related roofs this stays null, and so do the body and its cut; the item is then
    // returned untouched and nothing is logged.
    const IShapeGeometry* geometry = roofs.empty() ? nullptr : run.geometry.findShapeGeometry(shape.getId());
    const SPtr<const MbSolid> body = geometry ? geometry->getSolid() : nullptr;
    const SPtr<MbSolid> cutBody = body ? cut(run, shape, *body, roofs) : nullptr;
    if (!cutBody)
        return {item};

    // Hosts may also end what stands a hair beyond the edges of a roof. Round walls need that in any case, since
    // programs that read them as flat pieces put some of these there.
    std::array margins{0., aecmath::wallMeetingTolerance};
    if (!body->GetShell()->GetPolygons())
        std::ranges::reverse(margins);
    // The first margin with an exact result wins, so the order decides which one is written when
    // both would fit.
    for (const double margin : margins) {
        const std::vector<Clipping> clippings = findClippings(run, roofs, *body, margin);
        if (isExact(clippings, *body, *cutBody))
            return {exportClippings(run.context, clippings, placement, item)};
    }
    if (const Item difference = exportDifference(run.context, *body, *cutBody, placement, item))
        return {difference};
    // This must come last, since the attempts above compare the cut body with the uncut one in
    // model coordinates. The export may give more than one item.
    cutBody->Transform(placement.GetMatrixInto());
    return ifc::CIfcMbSolidExporter::exportSolid(run.context, *cutBody);
}

} // namespace aec
