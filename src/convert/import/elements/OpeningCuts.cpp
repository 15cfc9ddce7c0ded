#include "convert/import/elements/OpeningCuts.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves.h"
#include "aecmath/Sides.h"
#include "model/openings/Hole.h"
#include "model/openings/HoleInfo.h"

#include <algorithm>

// An opening of the model is tested in plan, where it has to cover the same part of the wall as the file's opening
// does. So niches, slanted openings and what else the model can't hold are found without a rule for each.
namespace aec {

namespace {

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

} // namespace

bool cutsTheSame(const drawing::CHole& laid, const IObjectProvider& walls, const SPtr<MbRegion>& opening,
                 const SPtr<MbRegion>& wallPlan)
{
    return !laid.isDegenerate() && coversTheSame(drawing::createBaseInfo(laid, walls, 1), opening, wallPlan) &&
           runsAlong(*opening, laid);
}

bool cutsTheSame(const drawing::CHole& laid, const IObjectProvider& walls, const SPtr<MbRegion>& opening,
                 std::span<const CutWall> cutWalls, bool mayReachFar)
{
    CItemIdSet cutIds;
    for (const CutWall& wall : cutWalls)
        cutIds.insert(wall.id);
    const drawing::CHoleSpreadingData& way = laid.getBaseData();
    if (laid.isDegenerate() || !cutIds.includes(way.getWallIds() | way.getUpperShapeIds()) ||
        !way.getAllShapeIds().includes(cutIds))
        return false;
    if (cutWalls[0].opening) {
        const drawing::HoleInfo pieces = drawing::createHullInfo(laid, walls);
        return std::ranges::all_of(cutWalls,
                                   [&](const CutWall& wall) { return takesTheSame(pieces, wall.opening, wall.plan); });
    }
    const double reach = mayReachFar ? measureReach(laid, walls, *opening) : 1;
    const drawing::HoleInfo pieces = drawing::createHullInfo(laid, walls, reach);
    return std::ranges::all_of(cutWalls,
                               [&](const CutWall& wall) { return coversTheSame(pieces, opening, wall.plan); });
}

} // namespace aec
