#include "convert/import/elements/IfcHoleImporter.h"

#include "aecmath/Contours.h"
#include "aecmath/Rotation.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/OpeningExtrusion.h"
#include "convert/import/elements/OpeningsRoundCorners.h"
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
// it. One that turns corners is laid along the walls as they are joined, as far as its plan reaches.
//
// Any way the result is tested in plan, where it has to cover the same part of the wall as the file's opening does.
// So niches, slanted openings and what else the model can't hold are found without a rule for each.
namespace aec {

namespace {

using drawing::CWall;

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

bool isUpright(const std::vector<OpeningExtrusion>& extrusions)
{
    return !extrusions.empty() && std::all_of(extrusions.begin(), extrusions.end(), [](const auto& extrusion) {
        return extrusion.way.Colinear(MbVector3D::zAxis);
    });
}

struct UprightOpening
{
    SPtr<MbContour> outline; // in plan
    MbRect1D heights;
};

std::optional<UprightOpening> readPlan(const std::vector<OpeningExtrusion>& extrusions)
{
    const auto getHeights = [](const OpeningExtrusion& extrusion) {
        const double z = extrusion.placement.GetOrigin().z;
        return MbRect1D(z, z + extrusion.way.z, true);
    };
    const MbRect1D heights = getHeights(extrusions[0]);
    std::vector<SPtr<MbContour>> outlines;
    for (const OpeningExtrusion& extrusion : extrusions) {
        const MbRect1D other = getHeights(extrusion);
        if (!aecmath::isEqual(other.min, heights.min, aecmath::meetingTolerance) ||
            !aecmath::isEqual(other.max, heights.max, aecmath::meetingTolerance))
            return std::nullopt;
        outlines.push_back(extrusion.profile->Duplicate());
        outlines.back()->Transform(aecmath::toMatrix2D(extrusion.placement.GetMatrixFrom()));
    }
    const SPtr<MbContour> outline = aecmath::createUnionContour(outlines);
    return outline ? std::optional(UprightOpening{outline, heights}) : std::nullopt;
}

std::optional<UprightOpening> readPlan(const ElementImport& run, const IfcOpeningElement& source,
                                       const drawing::CLevel& level)
{
    const auto extrusions = readOpeningExtrusions(source, level, run.context);
    return isUpright(extrusions) ? readPlan(extrusions) : std::nullopt;
}

// Of openings in several walls, which are as high as the given one.
std::optional<UprightOpening> joinPlans(std::span<const CutWall> walls, const std::optional<ImportedHole>& opening)
{
    if (!opening || opening->hole->getRepresentation().form.kind != aecmath::ePrimitiveForm::Rectangle)
        return std::nullopt;
    std::vector<SPtr<MbContour>> outlines;
    for (const CutWall& wall : walls)
        outlines.push_back(wall.opening->GetOutContour()->Duplicate());
    const SPtr<MbContour> outline = aecmath::createUnionContour(outlines);
    return outline ? std::optional(UprightOpening{outline, opening->hole->getVerticalExtent()}) : std::nullopt;
}

std::optional<Opening> readUpwards(const std::vector<OpeningExtrusion>& extrusions, const CWall& wall,
                                   const std::optional<MbVector>& fillerAxis)
{
    const auto plan = readPlan(extrusions);
    if (!plan)
        return std::nullopt;
    const auto& [outline, heights] = *plan;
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
    return isUpright(extrusions) ? readUpwards(extrusions, wall, fillerAxis) : std::nullopt;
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
        const bool isAtEnd = aecmath::isEqual(p.x, line.GetMetricLength(), aecmath::meetingTolerance), isLeft = p.y > 0;
        if ((!isAtEnd && !aecmath::isEqual(p.x, 0, aecmath::meetingTolerance)) ||
            (isLeft ? p.y < band.leftThickness - 1 - aecmath::meetingTolerance
                    : -p.y < band.rightThickness - 1 - aecmath::meetingTolerance))
            return false;
        corners |= 1 << (2 * isAtEnd + isLeft);
    }
    return corners == 15;
}

bool takesTheSame(const drawing::HoleInfo& pieces, const SPtr<MbRegion>& opening, const SPtr<MbRegion>& wallPlan)
{
    std::vector<SPtr<MbRegion>> bands;
    for (const drawing::CHoleSegmentInfo& piece : pieces) {
        const drawing::CSegmentCommonInfo& band = piece.commonInfo;
        if (const auto& clean = piece.cleanPartInfo)
            bands.push_back(
                aecmath::CSides(*clean->baseline.curve(), band.leftThickness, band.rightThickness).getRegion());
        for (const auto* joint : {&piece.firstButtInfo, &piece.secondButtInfo})
            if (*joint)
                bands.push_back(new MbRegion((*joint)->buttContour.asContour()));
    }
    const auto inModel = BooleanRegions({&wallPlan, 1}, bands, bo_Intersect),
               inFile = BooleanRegions({&wallPlan, 1}, {&opening, 1}, bo_Intersect);
    const double common = aecmath::regionsArea(BooleanRegions(inModel, inFile, bo_Intersect));
    const double difference = aecmath::regionsArea(inModel) + aecmath::regionsArea(inFile) - 2 * common;
    return common > 0 && difference <= aecmath::meetingTolerance * opening->GetOutContour()->GetMetricLength();
}

bool coversTheSame(const drawing::HoleInfo& pieces, const SPtr<MbRegion>& opening, const SPtr<MbRegion>& wallPlan)
{
    return (pieces.size() == 1 && isRectangleOver(pieces[0].commonInfo, *opening->GetOutContour())) ||
           takesTheSame(pieces, opening, wallPlan);
}

// An opening that turns a corner looks like a shorter one from each of its walls.
bool runsAlong(const MbRegion& opening, const drawing::CHole& laid)
{
    const SPtr<MbContour> way = aecmath::getCombinedContour(*laid.getCuttingBaseline());
    const auto sides = aecmath::CSides::fromRegion(opening, *way->GetSegment(0));
    return sides.isComplited() && sides.getBeginCurve()->IsStraight() && sides.getEndCurve()->IsStraight();
}

// How far the file's opening goes beyond both faces of the walls. That much it may take too much of their neighbours.
double measureReach(const drawing::CHole& laid, const IObjectProvider& walls, const MbRegion& opening)
{
    const drawing::CSegmentCommonInfo band = drawing::createHullInfo(laid, walls).front().commonInfo;
    const MbCurve& line = *band.baseline.curve();
    double t = line.GetTMin();
    line.DistanceAlong(t, 1);
    const MbCartPoint point = line.PointOn(t);
    const MbDirection across = line.Normal(t);
    double reach = MB_MAXDOUBLE;
    for (const MbCrossPoint& crossing : IntersectTwoCurves(MbLine(point, across), *opening.GetOutContour())) {
        const double distance = (crossing.p - point) * across;
        reach = std::min(reach, distance > 0 ? distance - band.leftThickness : -distance - band.rightThickness);
    }
    return reach < MB_MAXDOUBLE ? std::max(reach, 1.0) : 1;
}

ImportedHole makeHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                      const std::shared_ptr<IfcElement>& filler, const drawing::CLevel& level,
                      const CHoleParametricRepresentation& representation, double bottom, const SPtr<MbRegion>& plan)
{
    const bool isDoor = filler && filler->m_entity_enum == IFCDOOR;
    auto hole = run.createObject<drawing::CHole>(isDoor ? ShapeTypes::Door.code : ShapeTypes::Window.code);
    hole->setStyleId(c_emptyStyleId); // until what fills it is imported
    hole->setRepresentation(representation);
    hole->setLevelId(level.getId());
    hole->setElevationOffset(0);
    hole->setPlacementZ(bottom);
    run.importMark(*source, *hole);
    return {source, std::move(hole), {}, plan};
}

// What fills an opening stands where that begins, or ends if it looks back.
bool startsAtOtherEnd(const ElementImport& run, const std::shared_ptr<IfcElement>& filler, const WayThrough& way,
                      const drawing::CLevel& level)
{
    const MbCartPoint3D origin = run.context.getPlacementImporter().getPlacementOnLevel(*filler, level).GetOrigin();
    const MbCartPoint place(origin.x, origin.y);
    return (place.DistanceToPoint(way.end) < place.DistanceToPoint(way.begin)) != looksBack(run, filler);
}

// Where the middle of an opening lies on a corner of its wall, it may be laid the wrong way round.
bool looksAlong(const drawing::CHole& laid, const Opening& opening)
{
    const SPtr<MbContour> way = laid.getCuttingBaseline();
    return way->Tangent(way->PointProjection(opening.middle)) * opening.along > 0;
}

// One that doesn't turn.
std::optional<ImportedHole> importPlainHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                            const CWall& wall, const SPtr<MbRegion>& plan)
{
    const auto& level = *shapeCast<drawing::CLevel>(run.target.get(wall.getLevelId()));
    const std::shared_ptr<IfcElement> filler = ifc::getOpeningFiller(*source);
    const auto opening = readOpening(run, *source, filler, wall, level);
    if (!opening || textOf(source->m_ObjectType) == L"Recess")
        return std::nullopt;

    ImportedHole result = makeHole(run, source, filler, level, opening->representation, opening->bottom, opening->plan);
    result.position = getPosition(*opening, wall);
    drawing::CHole& hole = *result.hole;
    const SingleWall walls(wall);
    hole.updateBaseData(result.position, walls);
    if (hole.isDegenerate() || !aecmath::areRectsOverlapped(hole.getVerticalExtent(), wall.getVerticalExtent()) ||
        !coversTheSame(drawing::createBaseInfo(hole, walls, 1), opening->plan, plan) ||
        !runsAlong(*opening->plan, hole) || !looksAlong(hole, *opening))
        return std::nullopt;
    return result;
}

} // namespace

std::optional<ImportedHole> importHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                       const CWall& wall, const SPtr<MbRegion>& plan)
{
    if (!wall.getCenterline().asContour())
        return importPlainHole(run, source, wall, plan);
    // It may turn a corner of the wall itself.
    const CutWall cutWall{wall.getId(), plan};
    auto hole = importSharedHole(run, source, SingleWall(wall), {&cutWall, 1}, true);
    if (hole && !aecmath::areRectsOverlapped(hole->hole->getVerticalExtent(), wall.getVerticalExtent()))
        return std::nullopt;
    return hole;
}

bool passesBy(const ElementImport& run, const IfcOpeningElement& source, const CWall& wall, const SPtr<MbRegion>& plan)
{
    if (!source.m_Representation)
        return true;
    const auto& level = *shapeCast<drawing::CLevel>(run.target.get(wall.getLevelId()));
    const auto opening = readOpening(run, source, nullptr, wall, level);
    if (!opening)
        return false;
    const MbRect1D heights(opening->bottom, opening->bottom + opening->representation.form.height);
    const auto taken = BooleanRegions({&plan, 1}, {&opening->plan, 1}, bo_Intersect);
    return !aecmath::areRectsOverlapped(heights, wall.getVerticalExtent()) ||
           aecmath::regionsArea(taken) <= aecmath::meetingTolerance * opening->plan->GetOutContour()->GetMetricLength();
}

std::optional<ImportedHole> importSharedHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                             const IObjectProvider& walls, std::span<const CutWall> cutWalls,
                                             bool mayTurn)
{
    CItemIdSet cutIds;
    for (const CutWall& wall : cutWalls)
        cutIds.insert(wall.id);
    const auto cutsTheSame = [&](ImportedHole& opening) {
        drawing::CHole& hole = *opening.hole;
        hole.updateBaseData(opening.position, walls);
        const drawing::CHoleSpreadingData& way = hole.getBaseData();
        if (hole.isDegenerate() || !cutIds.includes(way.getWallIds() | way.getUpperShapeIds()) ||
            !way.getAllShapeIds().includes(cutIds))
            return false;
        if (cutWalls[0].opening) {
            const drawing::HoleInfo pieces = drawing::createHullInfo(hole, walls);
            return std::ranges::all_of(
                cutWalls, [&](const CutWall& wall) { return takesTheSame(pieces, wall.opening, wall.plan); });
        }
        const double reach = run.context.isFileFromTuvel() ? measureReach(hole, walls, *opening.plan) : 1;
        const drawing::HoleInfo pieces = drawing::createHullInfo(hole, walls, reach);
        return std::ranges::all_of(cutWalls,
                                   [&](const CutWall& wall) { return coversTheSame(pieces, opening.plan, wall.plan); });
    };
    const auto getWall = [&](const CutWall& wall) -> const CWall& { return *shapeCast<CWall>(walls.get(wall.id)); };
    if (std::any_of(cutWalls.begin(), cutWalls.end(),
                    [&](const CutWall& wall) { return getWall(wall).getCenterline().isEmpty(); }))
        return std::nullopt;
    std::optional<ImportedHole> inFirstWall;
    for (const CutWall& wall : cutWalls) { // of some it may take no more than a bit of their end
        auto plain = importPlainHole(run, source, getWall(wall), wall.plan);
        if (plain && cutsTheSame(*plain))
            return plain;
        if (&wall == &cutWalls.front())
            inFirstWall = std::move(plain);
    }

    const CWall& firstWall = getWall(cutWalls[0]);
    const auto& level = *shapeCast<drawing::CLevel>(run.target.get(firstWall.getLevelId()));
    const auto plan = cutWalls[0].opening ? joinPlans(cutWalls, inFirstWall) : readPlan(run, *source, level);
    if (!plan || !mayTurn || textOf(source->m_ObjectType) == L"Recess")
        return std::nullopt;
    const std::shared_ptr<IfcElement> filler = ifc::getOpeningFiller(*source);
    const auto makeAlong = [&](double width) {
        return makeHole(run, source, filler, level,
                        {{.height = plan->heights.GetScale(), .width = width}, eCuttingMode::Along}, plan->heights.min,
                        new MbRegion(plan->outline));
    };
    const ImportedHole longest = makeAlong(plan->outline->GetMetricLength());
    for (const CutWall& wall : cutWalls)
        for (const WayThrough& way : findWaysThrough(getWall(wall), *plan->outline, *longest.hole, walls)) {
            ImportedHole opening = makeAlong(way.width);
            opening.position = way.position;
            if (filler && startsAtOtherEnd(run, filler, way, level))
                opening.position.direction = aecmath::e_Backward;
            if (cutsTheSame(opening))
                return opening;
        }
    return std::nullopt;
}

} // namespace aec
