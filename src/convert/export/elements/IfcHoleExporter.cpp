#include "convert/export/elements/IfcHoleExporter.h"

#include "aecmath/Curves.h"
#include "base/Exceptions.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/ElementExport.h"
#include "convert/export/elements/OpeningExport.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "convert/export/geometry/IfcProfileDefExporter.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcBuildingElement.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "kernel/Boolean.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "model/activities/FabricatedObjectNameCreator.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/LinearShape.h"
#include "model/openings/Hole.h"
#include "model/openings/HoleContour.h"
#include "model/openings/HoleInfo.h"

// All openings of a hole in straight walls share one body, and so do those in round walls. Nearly every hole is its
// form, carried straight through the wall. A rectangle in a round wall is its plan, carried upwards. What else there
// is, such as a hole round a corner, leaves as a body of faces.
namespace aec {

namespace {

using drawing::CHole;
using drawing::HoleInfo;
using ifc::CIfcMbSolidExporter;

// How far the body goes beyond both faces of the walls, in mm, so that no skin stays in the opening. Readers draw arcs
// as chords, which may leave them by a hundredth of the radius, but never by more than the one chord of a flat arc
// does.
double getReach(const CHole& hole)
{
    double sag = 0;
    for (const drawing::CHoleSpreadingData::CSegment& segment : hole.getBaseData().getSegments())
        if (const double radius = segment.centerline.curve()->GetRadius(); radius > 0)
            sag = std::max(sag, std::min(radius / 100, std::pow(segment.centerline.length(), 2) / (8 * radius)));
    return 5 + sag;
}

// The same on both sides of the walls.
struct Reach
{
    double right, left;
    auto operator<=>(const Reach&) const = default;
};

bool runsStraight(const CHole& hole)
{
    const SPtr<MbContour> way = aecmath::getCombinedContour(*hole.getCuttingBaseline());
    return way->GetSegmentsCount() == 1 && way->IsStraight();
}

// A wall that a straight hole only touches in a corner goes on behind it, and there loses no more than the hole.
Reach getReach(const CHole& hole, std::uint32_t wallId, const drawing::CLinearShape* wall,
               const MbPlacement3D& placement, double thickness)
{
    // A straight wall that stands on the end of a round one isn't cut deeper than others.
    const double plain = wall && wall->getGlobalBaseline().curve()->IsStraight() ? 5 : getReach(hole);
    Reach reach{plain, plain};
    const bool isTouched = wall && !hole.getBaseData().getWallIds().has(wallId) && runsStraight(hole);
    if (const SPtr<MbContour> outline = isTouched ? wall->getSides().getContour() : nullptr) {
        outline->Transform(ifc::makePlacement2D(placement)->GetMatrixInto());
        const MbRect box = outline->GetGabarit();
        if (box.bottom < -2 * plain)
            reach.right = 0;
        if (box.top > thickness + 2 * plain)
            reach.left = 0;
    }
    return reach;
}

// On the level: X along the hole from its start, Y through the walls from the face on the right, at the lower edge.
MbPlacement3D makeHolePlacement(const CHole& hole, double rightThickness)
{
    const SPtr<MbContour> baseline = hole.getCuttingBaseline();
    MbPlacement placement = aecmath::getCurvePlacement(*baseline, baseline->GetTMin());
    placement.Move(placement.GetAxisY() * -rightThickness);
    return ifc::makePlacement3DFrom2D(placement, hole.getVerticalExtent().min);
}

std::shared_ptr<IfcProfileDef> exportForm(CProjectExportContext& context, const CHoleParametricForm& form)
{
    if (form.kind == aecmath::ePrimitiveForm::Rectangle)
        return CIfcProfileDefExporter::exportRectangleProfile(
            context, {form.width, form.height}, MbPlacement(MbCartPoint(form.width / 2, form.height / 2)));
    return CIfcProfileDefExporter::exportContourProfile(context, *form.createContour(0));
}

CIfcMbSolidExporter::Items exportBody(const ElementExport& run, const CHole& hole, const MbPlacement3D& placement,
                                      double thickness, const Reach& reach)
{
    const CHoleParametricForm form = hole.getRepresentation().form;
    if (runsStraight(hole)) {
        const MbPlacement3D face(MbVector3D::xAxis, MbVector3D::zAxis,
                                 {0, -reach.right, 0}); // its Z looks out of the wall
        return {CIfcMbSolidExporter::createExtrudedAreaSolid(run.context, exportForm(run.context, form),
                                                             thickness + reach.right + reach.left, -MbVector3D::zAxis,
                                                             face)};
    }
    if (aecmath::getCombinedContour(*hole.getCuttingBaseline())->GetSegmentsCount() == 1 &&
        form.kind == aecmath::ePrimitiveForm::Rectangle) {
        const SPtr<MbContour> plan = drawing::createHullContour(hole, run.objects, 2 * reach.left).getRegionContour();
        if (!plan)
            AEC_THROW(InvalidArgException, L"The opening has no outline in its wall");
        return {CIfcMbSolidExporter::createExtrudedAreaSolid(run.context, MbRegion(plan),
                                                             *ifc::makePlacement2D(placement), form.height)};
    }
    const SPtr<MbSolid> body = drawing::makeHoleSolid(drawing::createHullInfo(hole, run.objects, reach.left), 0);
    body->Transform(placement.GetMatrixInto());
    return CIfcMbSolidExporter::exportSolid(run.context, *body);
}

// By model and hole. All instances of an assembly have the same model.
struct CutWalls : std::map<std::pair<const IObjectProvider*, std::uint32_t>, CItemIdSet>
{};

// Bodies that only touch the hole are not cut.
const CItemIdSet& findCutWalls(const ElementExport& run, const CHole& hole, const HoleInfo& info)
{
    auto& known = run.context.keep<CutWalls>();
    const std::pair key(&run.objects, hole.getId().getItemId());
    if (const auto found = known.find(key); found != known.end())
        return found->second;
    CItemIdSet walls;
    const SPtr<MbSolid> body = drawing::makeHoleSolid(info, CAltitudeGetter(run.objects).getAltitude(hole));
    for (const std::uint32_t id : hole.getBaseData().getAllShapeIds()) {
        const IShapeGeometry* geometry = run.geometry.findShapeGeometry(id);
        const SPtr<const MbSolid> wall = geometry ? geometry->getSolid() : nullptr;
        if (body && wall && IsSolidsIntersection(*wall, {}, *body, {}))
            walls.insert(id);
    }
    return known.emplace(key, std::move(walls)).first->second;
}

} // namespace

std::vector<IfcHoleOpening> exportHole(const ElementExport& run, const CHole& hole)
{
    const HoleInfo info = drawing::createHullInfo(hole, run.objects);
    const CItemIdSet& walls = findCutWalls(run, hole, info);
    if (walls.empty())
        return {};

    double left = 0, right = 0;
    for (const drawing::CHoleSegmentInfo& piece : info) {
        left = std::max(left, piece.commonInfo.leftThickness);
        right = std::max(right, piece.commonInfo.rightThickness);
    }
    OpeningBody opening{.levelId = hole.getLevelId(),
                        .placement = makeHolePlacement(hole, right),
                        .items = {},
                        .name = createOpeningName(hole, run.context.getNameProvider())};

    std::map<Reach, CIfcMbSolidExporter::Items> bodies;
    std::vector<IfcHoleOpening> openings;
    for (const std::uint32_t id : walls) {
        if (!run.context.getBuildingElement(run.parentId, id))
            continue;
        const auto* wall = shapeCast<drawing::CLinearShape>(run.objects.get(id));
        const Reach reach = getReach(hole, id, wall, opening.placement, left + right);
        CIfcMbSolidExporter::Items& body = bodies[reach];
        if (body.empty())
            body = exportBody(run, hole, opening.placement, left + right, reach);
        opening.items = body;
        openings.push_back(
            {exportOpening(run, id, opening), hole.getBaseData().getWallIds().has(id), opening.placement});
    }
    return openings;
}

} // namespace aec
