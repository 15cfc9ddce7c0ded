#include "model/openings/HolePositionParamSolver.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "kernel/Contour.h"
#include "model/elements/Wall.h"
#include "model/openings/Hole.h"
#include "model/storage/IObjectProvider.h"

namespace aec::drawing {

using CSegment = CHoleSpreadingData::CSegment;

namespace {

// A position at a point of the opening that lies on one of its segments.
HolePositionParam makePosition(const CHole& hole, const CSegment& segment, const MbCartPoint& pointOfHole,
                               const MbCartPoint3D& point)
{
    const SPtr<MbContour> baseline = hole.getBaseData().createFullBaseline();
    const double toPoint = baseline->CalculateLength(baseline->GetTMin(), baseline->PointProjection(pointOfHole));
    return {.point = point,
            .direction = segment.isReversed ? aecmath::e_Backward : aecmath::e_Forward,
            .offset = (baseline->GetMetricLength() / 2 - toPoint) * segment.getSense(),
            .supportWallId = segment.wallId};
}

} // namespace

std::optional<HolePositionParam> CHolePositionParamSolver::calculateForMovedWalls(const CHole& hole,
                                                                                  const CItemIdSet& movedWallIds) const
{
    for (const std::uint32_t id : movedWallIds.intersection(hole.getBaseData().getWallIds())) {
        const auto* wall = shapeCast<CWall>(m_provider.get(id));
        if (!wall || wall->getCenterline().isEmpty())
            continue;
        const aecmath::CElement2D original = wall->createOriginalCenterline();
        const auto [from, to] = aecmath::curveOnCurveProjection(*wall->getCenterline().curve(), *original.curve());
        for (const CSegment& segment : hole.getBaseData().getSegmentsForWall(id)) {
            const MbRect1D rest = MbRect1D(segment.startParam, segment.endParam).Intersection({from, to, true});
            if (rest.IsDegenert())
                continue;
            const double start = segment.isReversed ? rest.max : rest.min;
            const MbCartPoint before = segment.centerline.curve()->PointOn(start);
            const MbCartPoint now = wall->getCenterline().isPointOn(before) ? before : original.curve()->PointOn(start);
            return makePosition(hole, segment, before, {now.x, now.y, hole.getPlacementZ()});
        }
    }
    return std::nullopt;
}

HolePositionParam CHolePositionParamSolver::calculateAtPoint(const CHole& hole, const MbCartPoint3D& point,
                                                             std::uint32_t wallId) const
{
    for (const CSegment& segment : hole.getBaseData().getSegmentsForWall(wallId))
        if (segment.getElement().isPointOn({point.x, point.y}))
            return makePosition(hole, segment, {point.x, point.y}, point);
    AEC_FAIL("the opening has no such wall at the point");
}

HolePositionParam CHolePositionParamSolver::calculateFromPlacement(const CHole& hole) const
{
    const MbCartPoint middle = hole.getBaseMiddlePoint();
    HolePositionParam position{.point = {middle.x, middle.y, hole.getPlacementZ()}};
    const MbRect1D heights = getAbsoluteVerticalExtent(hole, m_provider);
    const SPtr<MbContour> baseline = hole.getBaseData().createFullBaseline();
    const MbVector normal = baseline->Normal(baseline->PointProjection(middle));
    for (const std::uint32_t id : m_provider.getIdsByType(CWall::c_typeCode)) {
        const auto& wall = *shapeCast<CWall>(m_provider.get(id));
        if (wall.getLevelId() != hole.getLevelId() || !wall.getCenterline().isPointOn(middle) ||
            !aecmath::areRectsOverlapped(getAbsoluteVerticalExtent(wall, m_provider), heights))
            continue;
        position.supportWallId = id;
        if (!aecmath::isAcuteAngleWithCurve(normal, *wall.getCenterline().curve(), middle))
            position.direction = aecmath::e_Backward;
        break;
    }
    return position;
}

std::optional<HolePositionParam> CHolePositionParamSolver::calculateFromBaseData(const CHole& hole) const
{
    if (hole.getBaseData().empty())
        return std::nullopt;
    const MbCartPoint middle = hole.getBaseMiddlePoint();
    const CSegment* segment = hole.getBaseData().findSegmentAt(middle);
    const auto* wall = segment ? shapeCast<CWall>(m_provider.get(segment->wallId)) : nullptr;
    if (!wall || wall->getCenterline().isEmpty())
        return std::nullopt;
    // The middle may lie beyond the end of the wall.
    const MbCurve& curve = *wall->getCenterline().curve();
    const double t = curve.PointProjection(middle, true), onWall = curve.CorrectParameter(t);
    const MbCartPoint point = curve.PointOn(onWall);
    const double length = curve.CalculateLength(onWall, t);
    return HolePositionParam{.point = {point.x, point.y, hole.getPlacementZ()},
                             .direction = segment->isReversed ? aecmath::e_Backward : aecmath::e_Forward,
                             .offset = t < onWall ? -length : length,
                             .supportWallId = segment->wallId};
}

void applyHolePosition(CHole& hole, const std::optional<HolePositionParam>& position, const IObjectProvider& provider)
{
    hole.setBaseData(position ? CWallHoleCoupling(provider).recollect(hole, *position) : CHoleSpreadingData());
    CItemIdSet levels;
    for (const std::uint32_t id : hole.getBaseData().getWallIds())
        levels.insert(shapeCast<CWall>(provider.get(id))->getLevelId());
    if (levels.size() == 1)
        hole.setLevelId(*levels.begin());
}

} // namespace aec::drawing
