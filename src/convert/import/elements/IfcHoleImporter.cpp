#include "convert/import/elements/IfcHoleImporter.h"

#include "aecmath/Contours.h"
#include "aecmath/Rotation.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/OpeningExtrusion.h"
#include "convert/import/materials/IfcDoorStyleImporter.h"
#include "ifc2x3/IfcDoor.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "kernel/Region.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/HoleInfo.h"
#include "model/storage/ITransaction.h"
#include "model/storage/PlainObjectProvider.h"

// Files extrude their openings in two ways. Through the wall: the profile is the form that one sees on the wall. Or
// upwards: the profile is a plan, and the opening is a rectangle as wide as the centre line of the wall runs through
// it.
//
// Either way the result is tested in plan, where it has to cover the same part of the wall as the file's opening does.
// So niches, slanted openings and what else the model can't hold are found without a rule for each.
namespace aec {

namespace {

using drawing::CWall;

constexpr double c_rounding = 0.01; // mm, by which the file's numbers may be off

struct Opening
{
    CHoleParametricRepresentation representation;
    double bottom;
    MbCartPoint middle; // on the centre line of the wall or its extension
    MbVector along;     // the direction in which one sees the form
    SPtr<MbRegion> plan;
};

std::optional<Opening> readThroughWall(const OpeningExtrusion& extrusion, const CWall& wall,
                                       const std::optional<MbVector>& fillerAxis)
{
    // X runs along the opening, with the extrusion to its left unless what fills it looks the other way.
    const MbDirection across(extrusion.way.x, extrusion.way.y);
    const bool isTurned = fillerAxis && (across | *fillerAxis) > 0;
    const MbPlacement plan(MbCartPoint(), isTurned ? across.Perpendicular() : -across.Perpendicular());
    const MbVector& along = plan.GetAxisX();
    const MbPlacement3D face({along.x, along.y, 0}, MbVector3D::zAxis, MbCartPoint3D());
    const SPtr<MbContour> outline = extrusion.profile->Duplicate();
    outline->Transform(aecmath::toMatrix2D(extrusion.placement.GetMatrixToPlace(face)));

    const auto forms = aecmath::tryToFindPrimitiveForm(*outline);
    const auto form = std::find_if(forms.begin(), forms.end(), [](const aecmath::FormAnalysisResult& candidate) {
        return std::abs(std::remainder(candidate.angle, 2 * std::numbers::pi)) <= Math::AngleEps;
    });
    if (form == forms.end())
        return std::nullopt;
    const MbRect box = outline->GetGabarit();
    const MbCartPoint3D& origin = extrusion.placement.GetOrigin();
    const double from = MbVector(origin.x, origin.y) * plan.GetAxisY(),
                 to = from + MbVector(extrusion.way.x, extrusion.way.y) * plan.GetAxisY();
    const auto middle = DirectPointProjection(*aecmath::createExtendedCurve(*wall.getCenterline().curve()),
                                              MbCartPoint(box.GetCenter().x, from) * plan.GetMatrixFrom(), across);
    const SPtr<MbContour> cut =
        aecmath::createRectContour({box.left, std::min(from, to), box.right, std::max(from, to)});
    if (!middle || !cut)
        return std::nullopt;

    SPtr<MbRegion> region = new MbRegion(cut);
    region->Transform(plan.GetMatrixFrom());
    return Opening{{{form->kind, box.Height(), box.Width(), form->parameter, form->parameter}},
                   box.bottom,
                   *middle,
                   along,
                   region};
}

std::optional<Opening> readUpwards(const std::vector<OpeningExtrusion>& extrusions, const CWall& wall,
                                   const std::optional<MbVector>& fillerAxis)
{
    const auto getHeights = [](const OpeningExtrusion& extrusion) {
        const double z = extrusion.placement.GetOrigin().z;
        return MbRect1D(z, z + extrusion.way.z, true);
    };
    const MbRect1D heights = getHeights(extrusions[0]);
    std::vector<SPtr<MbContour>> outlines;
    for (const OpeningExtrusion& extrusion : extrusions) {
        const MbRect1D other = getHeights(extrusion);
        if (!aecmath::isEqual(other.min, heights.min, c_rounding) ||
            !aecmath::isEqual(other.max, heights.max, c_rounding))
            return std::nullopt;
        outlines.push_back(extrusion.profile->Duplicate());
        outlines.back()->Transform(aecmath::toMatrix2D(extrusion.placement.GetMatrixFrom()));
    }
    const SPtr<MbContour> outline = aecmath::createUnionContour(outlines);
    if (!outline)
        return std::nullopt;

    const SPtr<MbCurve> line = aecmath::createExtendedCurve(*wall.getCenterline().curve());
    const std::vector<MbCrossPoint> ends = IntersectTwoCurves(*line, *outline);
    if (ends.size() != 2)
        return std::nullopt;
    SPtr<MbCurve> piece = line->Trimmed(ends[0].t1, ends[1].t1);
    if (line->IsClosed() && outline->PointLocation(piece->GetMiddlePoint()) != loc_InItem)
        piece = line->Trimmed(ends[1].t1, ends[0].t1);
    const bool isStraight = outline->Tangent(ends[0].t2).Colinear(outline->Tangent(ends[1].t2));
    const double width =
        isStraight ? piece->GetStartPoint().DistanceToPoint(piece->GetEndPoint()) : piece->GetMetricLength();
    return Opening{{{aecmath::ePrimitiveForm::Rectangle, heights.GetScale(), width},
                    isStraight ? eCuttingMode::Straight : eCuttingMode::Along},
                   heights.min,
                   piece->GetMiddlePoint(),
                   fillerAxis.value_or(piece->Tangent(piece->GetTMid())),
                   new MbRegion(outline)};
}

// Doors that swing are placed at the left face of the wall, against the direction of their opening.
bool looksBack(const ElementImport& run, const std::shared_ptr<IfcElement>& filler)
{
    const auto door = std::dynamic_pointer_cast<IfcDoor>(filler);
    return door && !hasLeafKind0or3(importDoorStyle(run, door).style.getCommonLeafKind());
}

std::optional<Opening> readOpening(const ElementImport& run, const IfcOpeningElement& source,
                                   const std::shared_ptr<IfcElement>& filler, const CWall& wall,
                                   const drawing::CLevel& level)
{
    const CIfcImportContext& context = run.context;
    const ifc::CIfcPlacementImporter& placements = context.getPlacementImporter();
    const auto extrusions = readOpeningExtrusions(source, level, context);
    std::optional<MbVector> fillerAxis;
    if (filler) {
        const MbVector3D axis = placements.getPlacementOnLevel(*filler, level).GetAxisX();
        fillerAxis = MbVector(axis.x, axis.y) * (looksBack(run, filler) ? -1 : 1);
    }
    if (extrusions.size() == 1 && extrusions[0].way.Orthogonal(MbVector3D::zAxis))
        return readThroughWall(extrusions[0], wall, fillerAxis);
    const auto isUpright = [](const OpeningExtrusion& extrusion) { return extrusion.way.Colinear(MbVector3D::zAxis); };
    if (!extrusions.empty() && std::all_of(extrusions.begin(), extrusions.end(), isUpright))
        return readUpwards(extrusions, wall, fillerAxis);
    return std::nullopt;
}

drawing::HolePositionParam getPosition(const Opening& opening, const CWall& wall)
{
    const MbCurve& centerline = *wall.getCenterline().curve();
    const double t = centerline.PointProjection(opening.middle, true);
    const double onWall = std::clamp(t, centerline.GetTMin(), centerline.GetTMax());
    const double beyond = centerline.CalculateLength(onWall, t);
    const MbCartPoint point = centerline.PointOn(onWall);
    return {.point = {point.x, point.y, opening.bottom},
            .direction = opening.along * centerline.Tangent(onWall) < 0 ? aecmath::e_Backward : aecmath::e_Forward,
            .offset = t < onWall ? -beyond : beyond,
            .supportWallId = wall.getId()};
}

// A wall that isn't in the model yet.
class SingleWall final : public CPlainObjectProvider
{
public:
    explicit SingleWall(const CWall& wall) : m_wall(wall) {}
    const IModelObject* get(std::uint32_t id) const override { return id == m_wall.getId() ? &m_wall : nullptr; }

private:
    const CWall& m_wall;
};

// For nearly all openings: a rectangle straight through the wall. The band reaches a millimetre beyond both faces.
bool isRectangleOver(const drawing::CSegmentCommonInfo& band, const MbContour& opening)
{
    const MbCurve& line = *band.baseline.curve();
    if (line.IsA() != pt_LineSegment || opening.GetSegmentsCount() != 4 || opening.IsAnyCurvilinear())
        return false;
    const MbMatrix into = MbPlacement(line.GetStartPoint(), line.GetLimitTangent(1)).GetMatrixInto();
    int corners = 0;
    for (std::size_t i = 0; i < 4; ++i) {
        const MbCartPoint p = opening.GetBegSegmentPoint(i) * into;
        const bool isAtEnd = aecmath::isEqual(p.x, line.GetMetricLength(), c_rounding), isLeft = p.y > 0;
        if ((!isAtEnd && !aecmath::isEqual(p.x, 0, c_rounding)) ||
            (isLeft ? p.y < band.leftThickness - 1 - c_rounding : -p.y < band.rightThickness - 1 - c_rounding))
            return false;
        corners |= 1 << (2 * isAtEnd + isLeft);
    }
    return corners == 15;
}

bool coversTheSame(const drawing::HoleInfo& pieces, const SPtr<MbRegion>& opening, const SPtr<MbRegion>& wallPlan)
{
    if (pieces.size() == 1 && isRectangleOver(pieces[0].commonInfo, *opening->GetOutContour()))
        return true;
    std::vector<SPtr<MbRegion>> bands;
    for (const drawing::CHoleSegmentInfo& piece : pieces) {
        const drawing::CSegmentCommonInfo& band = piece.commonInfo;
        bands.push_back(aecmath::CSides(*band.baseline.curve(), band.leftThickness, band.rightThickness).getRegion());
    }
    const auto inModel = BooleanRegions({&wallPlan, 1}, bands, bo_Intersect),
               inFile = BooleanRegions({&wallPlan, 1}, {&opening, 1}, bo_Intersect);
    const double common = aecmath::regionsArea(BooleanRegions(inModel, inFile, bo_Intersect));
    const double difference = aecmath::regionsArea(inModel) + aecmath::regionsArea(inFile) - 2 * common;
    return common > 0 && difference <= c_rounding * opening->GetOutContour()->GetMetricLength();
}

} // namespace

std::optional<ImportedHole> importHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                       const CWall& wall, const SPtr<MbRegion>& plan)
{
    const auto& level = *shapeCast<drawing::CLevel>(run.target.get(wall.getLevelId()));
    const std::shared_ptr<IfcElement> filler = ifc::getOpeningFiller(*source);
    const auto opening = readOpening(run, *source, filler, wall, level);
    if (!opening || textOf(source->m_ObjectType) == L"Recess")
        return std::nullopt;

    const bool isDoor = filler && filler->m_entity_enum == IFCDOOR;
    ImportedHole result{source,
                        run.createObject<drawing::CHole>(isDoor ? ShapeTypes::Door.code : ShapeTypes::Window.code),
                        getPosition(*opening, wall), opening->plan};
    drawing::CHole& hole = *result.hole;
    hole.setStyleId(c_emptyStyleId); // until what fills it is imported
    hole.setRepresentation(opening->representation);
    hole.setLevelId(level.getId());
    hole.setElevationOffset(0);
    hole.setPlacementZ(opening->bottom);
    run.importMark(*source, hole);

    const SingleWall walls(wall);
    hole.updateBaseData(result.position, walls);
    if (hole.isDegenerate() || !aecmath::areRectsOverlapped(hole.getVerticalExtent(), wall.getVerticalExtent()) ||
        !coversTheSame(drawing::createBaseInfo(hole, walls, 1), opening->plan, plan))
        return std::nullopt;
    return result;
}

bool cutsTheSame(const ImportedHole& opening, const drawing::CHole& laid, const IObjectProvider& walls,
                 std::uint32_t wallId, const SPtr<MbRegion>& plan)
{
    return laid.getBaseData().getAllShapeIds().has(wallId) &&
           coversTheSame(drawing::createHullInfo(laid, walls, 1), opening.plan, plan);
}

} // namespace aec
