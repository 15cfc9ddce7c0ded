/*
 * Draws a shape that runs along a baseline as a band: a centre line, offset from the baseline,
 * with a side at half the thickness on either hand. A new baseline redraws the band without
 * joints, keeping slanted ends where the end didn't move and no shape is joined to it. A new
 * placement moves the finished band and its connections instead. Connections record which shapes
 * meet this one at points or along curves, and decide which ends may keep their slant.
 */
#include "model/elements/LinearShape.h"

#include "aecmath/Curves.h"
#include "aecmath/Precise.h"
#include "aecmath/Rotation.h"
#include "base/Exceptions.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"
#include "model/core/ItemIdSet.h"

#include <glog/logging.h>

namespace aec::drawing {

using aecmath::eEndPoints;

aecmath::CElement2D CLinearShape::getLeftSide() const
{
    return getSides().initialized() ? aecmath::Element2DFromCurve(getSides().getLeftCurve()) : aecmath::Empty;
}

aecmath::CElement2D CLinearShape::getRightSide() const
{
    return getSides().initialized() ? aecmath::Element2DFromCurve(getSides().getRightCurve()) : aecmath::Empty;
}

aecmath::CElement2D CLinearShape::createOriginalCenterline() const
{
    // This is the line before any joint or slant changed its ends, so it can differ from
    // getCenterline(). An empty baseline has no curve to offset and is returned as it is.
    const aecmath::CElement2D& baseline = getGlobalBaseline();
    const double offset = getCenterlineOffset();
    if (baseline.isEmpty() || aecmath::MetricPrecise::equal(offset, 0))
        return baseline;
    return aecmath::CElement2D(baseline.curve()->Offset(offset));
}

namespace {

// The line on which a band ends; nothing where it ends square at the end of its centre line.
std::optional<MbLine> findSlant(const aecmath::CSides& sides, eEndPoints end, const MbCurve& centerline)
{
    const SPtr<MbCurve>& curve = end == eEndPoints::Begin ? sides.getBeginCurve() : sides.getEndCurve();
    // A closed line has no ends, and the end curve may be used only once the sides are complete,
    // so this check comes before the first use of the curve.
    if (centerline.IsClosed() || !sides.isComplited() || !curve->IsStraight())
        return std::nullopt;
    const MbCartPoint tip = aecmath::getLimitPoint(centerline, end), a = curve->GetStartPoint(),
                      b = curve->GetEndPoint();
    const MbDirection along = aecmath::getLimitTangent(centerline, end);
    // The products measure how far each corner lies from the tip along the band. For a tip at
    // (5000, 0) and corners at (4900, -100) and (5100, 100) they are -100 and 100, so the end is
    // slanted. A square cut 50 beyond the tip gives 50 twice and is kept as a line too.
    if (aecmath::MetricPrecise::equal((a - tip) * along, 0) && aecmath::MetricPrecise::equal((b - tip) * along, 0))
        return std::nullopt;
    return MbLine(a, curve->GetLimitTangent(1));
}

// Where the end of a baseline still is where it was, whatever became of the other one.
std::vector<eEndPoints> findUnmovedEnds(const aecmath::CElement2D& before, const aecmath::CElement2D& now)
{
    std::vector<eEndPoints> ends;
    // The direction must match as well as the point. Lengthening a wall at its end leaves the
    // beginning unmoved, but swinging it round its beginning changes the tangent there, and then
    // neither end is kept.
    for (const eEndPoints end : {eEndPoints::Begin, eEndPoints::End})
        if (!before.isEmpty() && !now.isEmpty() &&
            before.limitPoint(end).IsSame(now.limitPoint(end), aecmath::wallMeetingTolerance) &&
            aecmath::getLimitTangent(*before.curve(), end) == aecmath::getLimitTangent(*now.curve(), end))
            ends.push_back(end);
    return ends;
}

// Without joints. These ends stay as they were, unless a joint had made them.
void drawSides(CLinearShape& shape, const std::vector<eEndPoints>& unmovedEnds)
{
    const aecmath::CElement2D centerline = shape.createOriginalCenterline();
    const double halfWidth = shape.getThickness() / 2;
    // The old sides are the only record of the slants, so they are read before setSides replaces
    // them.
    const aecmath::CSides before = shape.getSides();
    // A thickness of 200 puts the sides 100 from the centre line; with a centre line offset of 50
    // they lie at 150 and -50 from the baseline.
    aecmath::CSides sides =
        centerline.isEmpty() ? aecmath::CSides() : aecmath::CSides(*centerline.curve(), halfWidth, halfWidth);
    shape.setCenterline(centerline);
    for (const eEndPoints end : unmovedEnds) {
        // A slant at a joined end came from the joint, so that end stays square here until the
        // joint is made again.
        if (!sides.isComplited() || shape.getConnectedShapeAtEnd(end) != ReservedItemId::ItemNoName)
            continue;
        const auto slant = findSlant(before, end, *centerline.curve());
        if (slant && aecmath::CSidesLinker::linkToLine(sides, end, *slant, centerline.limitPoint(end)))
            shape.setCenterline(aecmath::CElement2D(
                aecmath::pullCurveToSidesContour(*shape.getCenterline().curve(), end, *sides.getContour())));
    }
    shape.setSides(sides);
}

} // namespace

void CLinearShape::updateCenterlineAndSides()
{
    // Both ends count as unmoved, so after a change of thickness, for example, free slanted ends
    // survive.
    drawSides(*this, {eEndPoints::Begin, eEndPoints::End});
}

SPtr<const MbContour> CLinearShape::getContour() const
{
    return getSides().getContour();
}

MbRect1D CLinearShape::getVerticalExtent() const
{
    // An offset of 100 on a placement at 3000 with a height of 2700 gives 3100 to 5800.
    const double bottom = getElevationOffset() + getPlacementZ();
    return {bottom, bottom + getHeight(), true};
}

MbPlacement CLinearShape::getSectionPlacement() const
{
    // The origin is shifted against the offset: an offset of 50 puts it at (-50, 0).
    return MbPlacement(MbCartPoint(-getCenterlineOffset(), 0));
}

eEndPoints CLinearShape::getCenterlineEndByPoint(const MbCartPoint& point) const
{
    const MbCartPoint begin = getCenterline().beginPoint(), end = getCenterline().endPoint();
    // The beginning is tested first, so a closed centre line answers Begin. The point must be an
    // end of the centre line, not of the baseline; any other is logged and throws.
    if (begin == point)
        return eEndPoints::Begin;
    if (end == point)
        return eEndPoints::End;
    LOG(ERROR) << "Point (" << point.x << ", " << point.y << ") undefined: first centerline point - (" << begin.x
               << ", " << begin.y << "), second centerline point - (" << end.x << ", " << end.y << ")";
    AEC_THROW(InvalidArgException, L"point undefined");
}

// --- Connections

void CLinearShape::addPointConnection(const MbCartPoint& point, std::uint32_t shapeId, ePointConnectionType type)
{
    // Duplicates aren't looked for: adding the same connection twice stores it twice, and
    // removePointConnection then takes out both.
    m_pointConnections.write().push_back({point, shapeId, type});
}

void CLinearShape::removePointConnection(const MbCartPoint& point, std::uint32_t shapeId)
{
    std::erase_if(m_pointConnections.write(), [&](const PointConnection& connection) {
        return connection.shapeId == shapeId && connection.isAt(point);
    });
}

void CLinearShape::addCurveConnection(const aecmath::CElement2D& curve, std::uint32_t shapeId,
                                      eCurveConnectionType type)
{
    m_curveConnections.write().push_back({curve, shapeId, type});
}

void CLinearShape::removeConnectionsWith(std::uint32_t shapeId)
{
    std::erase_if(m_pointConnections.write(), [&](const auto& connection) { return connection.shapeId == shapeId; });
    removeCurveConnectionsWith(shapeId);
}

void CLinearShape::removeCurveConnectionsWith(std::uint32_t shapeId)
{
    // Point connections with the shape stay; removeConnectionsWith clears both lists.
    std::erase_if(m_curveConnections.write(), [&](const auto& connection) { return connection.shapeId == shapeId; });
}

void CLinearShape::clearConnections()
{
    m_pointConnections = {};
    m_curveConnections = {};
}

CItemIdSet CLinearShape::getConnectedShapeIds() const
{
    CItemIdSet ids;
    for (const PointConnection& connection : getPointConnections())
        ids.insert(connection.shapeId);
    for (const CurveConnection& connection : getCurveConnections())
        ids.insert(connection.shapeId);
    return ids;
}

std::uint32_t CLinearShape::getConnectedShapeAtEnd(eEndPoints end) const
{
    const MbCartPoint point = getLimitPoint(end);
    // A crossing doesn't end the shape and so doesn't count. Of several connections at the end,
    // the one added first is returned.
    for (const PointConnection& connection : getPointConnections())
        if (connection.type != ePointConnectionType::e_Cross && connection.isAt(point))
            return connection.shapeId;
    return ReservedItemId::ItemNoName;
}

// --- What the bases ask for

void CLinearShape::setPlacement(const MbPlacement3D& placement)
{
    // Leads from the old place to the new one, so the old placement must be read before the base
    // class replaces it. If the placement shifts by 1000 along x, a stored point at (5000, 0)
    // moves to (6000, 0).
    const MbMatrix move = aecmath::toMatrix2D(getPlacement().GetMatrixInto() * placement.GetMatrixFrom());
    CBaselineBasedShape::setPlacement(placement);
    // A change of height alone leaves the plan as it was, and the stored curves need no work.
    if (move.IsSingle())
        return;
    m_centerline.write().transform(move);
    m_sides.write().transform(move);
    if (!getPointConnections().empty())
        for (PointConnection& connection : m_pointConnections.write())
            connection.point.Transform(move);
    if (!getCurveConnections().empty())
        for (CurveConnection& connection : m_curveConnections.write())
            connection.curve.transform(move);
}

void CLinearShape::setGlobalBaseline(const aecmath::CElement2D& baseline)
{
    // A copy, as the next call replaces the baseline and the comparison needs both.
    const aecmath::CElement2D before = getGlobalBaseline();
    CBaselineBasedShape::setGlobalBaseline(baseline);
    drawSides(*this, findUnmovedEnds(before, baseline));
}

void CLinearShape::setLocalBaseline(const aecmath::CElement2D& baseline)
{
    CBaselineBasedShape::setLocalBaseline(baseline);
    // With no old sides there is no slant to find. Otherwise updateCenterlineAndSides, which takes
    // both ends for unmoved, would carry the old slants over to the new line.
    setSides({});
    updateCenterlineAndSides();
}

bool CLinearShape::isDegenerate() const
{
    constexpr double minLength = 1;
    const auto isTooShort = [](const aecmath::CElement2D& element) {
        return aecmath::MetricPrecise(element.length()) < minLength;
    };
    // The centre line is checked besides the baseline because an offset can shrink it: an arc of
    // radius 200 offset by 200 towards its centre has no length left.
    return isTooShort(getLocalBaseline()) || isTooShort(getCenterline()) || !getSides().isValid() ||
           CBaselineBasedShape::isDegenerate();
}

bool CLinearShape::isEqualData(const IModelObject& other) const
{
    const auto isSamePoint = [](const PointConnection& a, const PointConnection& b) {
        return a.type == b.type && aecmath::isEqual(a.point, b.point);
    };
    const auto isSameCurve = [](const CurveConnection& a, const CurveConnection& b) {
        return a.type == b.type && a.curve == b.curve;
    };
    const auto* shape = shapeCast<CLinearShape>(&other);
    // The order in which connections were added doesn't matter. The ids of the connected shapes
    // are left to isEqualIds, so two walls joined in the same way to different neighbours have
    // equal data.
    return shape && std::ranges::is_permutation(getPointConnections(), shape->getPointConnections(), isSamePoint) &&
           std::ranges::is_permutation(getCurveConnections(), shape->getCurveConnections(), isSameCurve) &&
           getCenterline() == shape->getCenterline() && getSides() == shape->getSides() &&
           CBaselineBasedShape::isEqualData(other);
}

bool CLinearShape::isEqualIds(const IModelObject& other) const
{
    const auto isSamePoint = [](const PointConnection& a, const PointConnection& b) {
        // The place is compared again so that each id is matched with its own point, not merely
        // found somewhere in the list.
        return a.shapeId == b.shapeId && a.type == b.type && a.point == b.point;
    };
    const auto isSameCurve = [](const CurveConnection& a, const CurveConnection& b) {
        return a.shapeId == b.shapeId && a.type == b.type && a.curve == b.curve;
    };
    const auto* shape = shapeCast<CLinearShape>(&other);
    return shape && std::ranges::is_permutation(getPointConnections(), shape->getPointConnections(), isSamePoint) &&
           std::ranges::is_permutation(getCurveConnections(), shape->getCurveConnections(), isSameCurve) &&
           CBaselineBasedShape::isEqualIds(other);
}

void CLinearShape::copyDataTo(CLinearShape& target) const
{
    CBaselineBasedShape::copyDataTo(target);
    std::vector<eEndPoints> ownEnds;
    // The source is asked, since this method doesn't copy the connections and the target can't
    // tell which ends a joint had shaped.
    for (const eEndPoints end : {eEndPoints::Begin, eEndPoints::End})
        if (getConnectedShapeAtEnd(end) == ReservedItemId::ItemNoName)
            ownEnds.push_back(end);
    // Comes before drawSides, which reads the slants of the free ends from the target's sides and
    // then replaces them. Ends that were joined in the source come out square.
    target.setSides(getSides());
    drawSides(target, ownEnds);
}

} // namespace aec::drawing
