/*
 * Finds the walls an opening runs through and where on them it lies. Chain starts with the leg of
 * the support wall nearest to the position, carries on round corners and into joined walls until
 * the width is used up, and then adds the walls stacked above and below and those butting at the
 * ends. All steps work on one list of segments and depend on their order. CWallHoleCoupling wraps
 * this for callers and turns a failure into an empty result, which CHole stores as its base data.
 */
#include "model/openings/WallHoleCoupling.h"

#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "base/Text.h"
#include "kernel/Contour.h"
#include "model/elements/Wall.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/joints/StackedWalls.h"
#include "model/openings/Hole.h"
#include "model/openings/WallLegs.h"
#include "model/storage/IObjectProvider.h"

#include <glog/logging.h>

namespace aec::drawing {

using aecmath::eEndPoints;
using aecmath::MetricPrecise;
using CSegment = CHoleSpreadingData::CSegment;

namespace {

// Lays one opening along its walls. The segments grow as a chain in the direction of the support wall: it lies in the
// middle, what goes on past its begin comes before it, what goes on past its end comes after it.
class Chain
{
public:
    // The chain keeps references to its arguments, so they must outlive it. It serves for one call
    // of build, which moves the segments out.
    Chain(const CHole& hole, const HolePositionParam& position, const CItemIdSet& preferredWallIds,
          const IObjectProvider& provider)
        : m_hole(hole), m_position(position), m_preferredWallIds(preferredWallIds), m_provider(provider)
    {}

    CHoleSpreadingData build()
    {
        // An id that is no wall, or a wall without length, gives an empty result.
        const CWall* wall = findWall(m_position.supportWallId);
        if (!wall || wall->getCenterline().length() == 0)
            return {};
        const Leg leg = findSupportLeg(*wall);
        const bool isStraight = m_hole.getCuttingMode() == eCuttingMode::Straight;
        const auto reach = isStraight ? getStraightReach(leg) : getReach();
        if (!reach)
            return {};
        // What the support leg can't take is left over at either side, and is dealt with in one of
        // two ways below.
        const Reach rest = addSupportLeg(leg, *reach);
        // A straight cut doesn't turn corners: the leftover only prolongs the outermost segments.
        // So there has to be a segment on the support leg, whereas the other mode may start in the
        // next wall.
        if (isStraight) {
            if (m_segments.empty())
                return {};
            extendOuterSegment(eEndPoints::Begin, rest.before);
            extendOuterSegment(eEndPoints::End, rest.after);
        } else {
            continueAtEnd(leg, eEndPoints::Begin, rest.before, eEndPoints::Begin);
            continueAtEnd(leg, eEndPoints::End, rest.after, eEndPoints::End);
        }
        if (!isSound())
            return {};
        // Has to come before the steps for the joints, which take the thickness of a segment
        // together with the walls stacked on it.
        for (CSegment& segment : m_segments)
            segment.upperShapeIds = collectStackedWalls(segment, getWall(segment));
        if (!isStraight) {
            // The outermost segments may change here, so the butting walls are collected
            // afterwards.
            dropSegmentInJoint(eEndPoints::Begin);
            dropSegmentInJoint(eEndPoints::End);
        }
        collectButtWalls(eEndPoints::Begin);
        collectButtWalls(eEndPoints::End);

        CHoleSpreadingData data(std::move(m_segments), std::move(m_buttWallIds));
        // Comes last, as all steps before count begin and end in the direction of the support
        // wall.
        if (m_position.direction == aecmath::e_Backward)
            data.reverse();
        return data;
    }

private:
    // Lengths on both sides of the position, in the direction of the support wall.
    struct Reach
    {
        double before;
        double after;
    };

    struct Leg
    {
        // Belongs to the provider; never null in a leg that is handed on.
        const CWall* wall;
        std::size_t index;
        aecmath::CElement2D line; // up to where the joints of the wall end it
    };

    const CWall* findWall(std::uint32_t id) const { return shapeCast<CWall>(m_provider.get(id)); }
    // Without a test for null, as each segment is made from a wall that was found.
    const CWall& getWall(const CSegment& segment) const { return *findWall(segment.wallId); }
    // Needs a chain with at least one segment.
    CSegment& outerSegment(eEndPoints end) { return end == eEndPoints::Begin ? m_segments.front() : m_segments.back(); }

    Leg findSupportLeg(const CWall& wall) const
    {
        // Kept in a variable because the search returns an iterator into it. The index found here
        // also picks the leg among the original ones, so both lists must have the same order.
        const auto legs = WallLegs(wall).actual;
        const MbCartPoint point(m_position.point.x, m_position.point.y);
        const auto nearest = std::ranges::min_element(
            legs, {}, [&](const aecmath::CElement2D& leg) { return leg.curve()->DistanceToPoint(point); });
        return {&wall, std::size_t(nearest - legs.begin()), *nearest};
    }

    std::optional<Reach> getReach() const
    {
        const double half = m_hole.getFormWidth() / 2, offset = m_position.offset;
        // Beyond half the width the position would lie outside its own opening.
        if (MetricPrecise(std::abs(offset)) > half)
            return std::nullopt;
        // With width 1000 and offset 200 there are 300 before the position and 700 after it.
        return Reach{half - offset, half + offset};
    }

    // A round wall is longer than the chord that the opening takes out of it.
    std::optional<Reach> getStraightReach(const Leg& leg) const
    {
        const double radius = leg.line.curve()->GetRadius(), width = m_hole.getFormWidth();
        if (radius == 0)
            return getReach();
        // The chord has to fit into the inner circle: with radius 1000 and thickness 200 it must
        // stay below 1800. This also keeps the argument of the arc sine below 1.
        if (MetricPrecise(width) >= 2 * radius - leg.wall->getThickness())
            return std::nullopt;
        // Half the arc over the chord: radius 1000 and width 1000 give 523.6 instead of 500.
        const double half = std::asin(width / (2 * radius)) * radius;
        // An offset measured on the chord is scaled to the arc in the same proportion, here 100 to
        // 104.7.
        const double offset = m_position.isOffsetAlongCurve ? m_position.offset : m_position.offset * 2 * half / width;
        return Reach{half - offset, half + offset};
    }

    // Gives the lengths that find no place on the leg.
    Reach addSupportLeg(const Leg& leg, const Reach& reach)
    {
        const MbCurve& curve = *leg.line.curve();
        const double middle = curve.PointProjection({m_position.point.x, m_position.point.y});
        const double from = aecmath::shiftParamOnCurve(curve, middle, reach.before, -1),
                     to = aecmath::shiftParamOnCurve(curve, middle, reach.after, 1);
        // Left out when the position is at the very end of the leg and nothing of the opening lies
        // on it.
        if (aecmath::ParametricPrecise(from) < to)
            addSegment(leg, from, to, false, eEndPoints::End, false);
        // If 700 are wanted after the position and the leg ends after 300, 400 remain.
        return {reach.before - curve.CalculateLength(from, middle), reach.after - curve.CalculateLength(middle, to)};
    }

    // The parameters are those of the leg. Joints have cut it, but it still runs on the original one.
    void addSegment(const Leg& leg, double from, double to, bool isReversed, eEndPoints chainEnd, bool isExtension)
    {
        const MbCurve& curve = *leg.line.curve();
        CSegment segment;
        segment.wallId = leg.wall->getId();
        segment.leg = leg.index;
        segment.centerline = WallLegs(*leg.wall).original[leg.index];
        segment.isReversed = isReversed;
        segment.isExtension = isExtension;
        const MbCurve& original = *segment.centerline.curve();
        // The original line is prolonged for the projection if need be, since a joint may also
        // have made the leg longer than it was drawn.
        segment.startParam = segment.endParam = original.PointProjection(curve.PointOn(from), true);
        // The end is found by length, not by projection, so the piece is as long as on the cut
        // leg.
        original.DistanceAlong(segment.endParam, curve.CalculateLength(from, to));
        if (!m_segments.empty()) { // walls that were drawn apart may miss each other by a little
            // Reads the piece in the opening's direction, so the parameters and isReversed must be
            // set by now.
            const MbCartPoint joint = outerSegment(chainEnd).getElement().limitPoint(chainEnd),
                              start = segment.getElement().limitPoint(aecmath::invertEndPointType(chainEnd));
            // Moves the whole centre line, so that the new piece begins exactly where its
            // neighbour ends.
            if (start != joint)
                segment.centerline.move(joint - start);
        }
        m_segments.insert(chainEnd == eEndPoints::Begin ? m_segments.begin() : m_segments.end(), std::move(segment));
    }

    void extendOuterSegment(eEndPoints end, double length)
    {
        // A leftover of zero or less, within tolerance, changes nothing.
        if (MetricPrecise(length) > 0)
            outerSegment(end).extendEnd(end, length);
    }

    // Follows the wall round its corners, and then the joined walls, for a length; where there is none the opening goes
    // straight on.
    void continueAtEnd(Leg leg, eEndPoints end, double length, eEndPoints chainEnd)
    {
        // Each turn takes the length of one leg off. A ring of walls is left in the same way, once
        // the length is used up; isSound then rejects an opening that has come round to itself.
        while (MetricPrecise(length) > 0) {
            const auto next = findNextLeg(leg, end);
            // Nowhere to go on: the whole remaining length becomes one extension of the last leg,
            // marked as such because no wall stands there.
            if (!next) {
                const MbCurve& curve = *leg.line.curve();
                const double limit = aecmath::getLimitParam(curve, end);
                double beyond = limit;
                curve.DistanceAlong(beyond, length, aecmath::outsideDirectionByTip(end));
                addSegment(leg, std::min(limit, beyond), std::max(limit, beyond), chainEnd != end, chainEnd, true);
                return;
            }
            leg = next->first;
            const eEndPoints joined = next->second;
            const MbCurve& curve = *leg.line.curve();
            const double from = aecmath::getLimitParam(curve, joined),
                         to = aecmath::shiftParamOnCurve(curve, from, length, -aecmath::outsideDirectionByTip(joined));
            // Growing at the chain's end, a leg entered at its own begin runs along and one
            // entered at its end runs against. At the chain's begin it is the other way round.
            addSegment(leg, std::min(from, to), std::max(from, to), chainEnd == joined, chainEnd, false);
            length -= curve.CalculateLength(from, to);
            // The leg was entered at one end, so the next one is looked for at the other.
            end = aecmath::invertEndPointType(joined);
        }
    }

    // The leg that goes on from an end of this one, in this wall or in a joined one, and its end there.
    std::optional<std::pair<Leg, eEndPoints>> findNextLeg(const Leg& leg, eEndPoints end) const
    {
        const auto legs = WallLegs(*leg.wall).actual;
        const bool isOuter = leg.index == (end == eEndPoints::Begin ? 0 : legs.size() - 1);
        // Within a wall of several legs, only the outer ends of an open one lead to other walls.
        if (legs.size() > 1 && (!isOuter || leg.wall->getCenterline().isClosed())) {
            // Wraps round in a closed wall: of four legs, the one before 0 is (0 + 3) % 4 = 3, and
            // the one after 3 is 0.
            const std::size_t next = (leg.index + (end == eEndPoints::Begin ? legs.size() - 1 : 1)) % legs.size();
            return std::pair(Leg{leg.wall, next, legs[next]}, aecmath::invertEndPointType(end));
        }
        const CWall* joined = findWallJoinedAtEnd(*leg.wall, end);
        if (!joined)
            return std::nullopt;
        const eEndPoints joinedEnd =
            aecmath::getEndByPoint(*joined->getCenterline().curve(), leg.wall->getCenterline().limitPoint(end));
        const auto joinedLegs = WallLegs(*joined).actual;
        // A joined wall is entered by its first or its last leg, depending on which of its ends
        // lies at the joint.
        const std::size_t next = joinedEnd == eEndPoints::Begin ? 0 : joinedLegs.size() - 1;
        return std::pair(Leg{joined, next, joinedLegs[next]}, joinedEnd);
    }

    CItemIdSet getWallsConnectedAtEnd(const CWall& wall, eEndPoints end) const
    {
        const CItemIdSet ids =
            getPointConnectedShapeIdsAt(wall, wall.getLimitPoint(end), ePointConnectionType::e_Corner);
        // Where several walls meet, the preferred ones win, and the others count only if none of
        // the preferred is there. This keeps an opening in the walls it had.
        const CItemIdSet preferred = ids.intersection(m_preferredWallIds);
        return preferred.empty() ? ids : preferred;
    }

    const CWall* findWallJoinedAtEnd(const CWall& wall, eEndPoints end) const
    {
        const MbCartPoint point = wall.getCenterline().limitPoint(end);
        for (const std::uint32_t id : getWallsConnectedAtEnd(wall, end)) {
            const CWall* joined = findWall(id);
            // The joined wall must have an end of its own at this point. The first one that does
            // is taken, so the order of the ids decides among several.
            if (joined && MetricPrecise(joined->getCenterline().length()) > 0 &&
                aecmath::isEndPoint(joined->getCenterline(), point, aecmath::wallMeetingTolerance))
                return joined;
        }
        return nullptr;
    }

    // The opening stands in a wall and doesn't meet itself.
    bool isSound() const
    {
        // A lone extension would cut no wall at all.
        if (m_segments.empty() || (m_segments.size() == 1 && m_segments[0].isExtension))
            return false;
        std::vector<aecmath::CElement2D> elements;
        for (const CSegment& segment : m_segments) {
            const aecmath::CElement2D& element = elements.emplace_back(segment.getElement());
            // A full ring leaves no room for a neighbour.
            if (m_segments.size() > 1 && element.isClosed())
                return false;
            // The last element is the new one itself, hence the end before it. In this way each
            // pair is compared once.
            if (std::any_of(elements.begin(), elements.end() - 1, [&](const auto& other) {
                    return aecmath::hasCommonParts(element, other, aecmath::wallMeetingTolerance);
                }))
                return false;
        }
        return true;
    }

    // What the opening takes of the wall's baseline, and goes on beyond its end.
    aecmath::CElement2D getBaselinePiece(const CSegment& segment) const
    {
        const aecmath::CElement2D element = segment.getElement();
        aecmath::CElement2D piece = getWall(segment).getGlobalBaseline();
        // Projected onto the prolonged baseline, so that a piece which goes on past the wall's end
        // keeps its full length there.
        const double from = piece.curve()->PointProjection(element.beginPoint(), true),
                     to = piece.curve()->PointProjection(element.endPoint(), true);
        piece.trimm(from, to, segment.getSense());
        return piece;
    }

    // The walls above and below that the opening reaches, up to its top and down to its bottom: on its own wall, or on
    // one in line.
    CItemIdSet collectStackedWalls(const CSegment& segment, const CWall& wall) const
    {
        if (wall.getCurveConnections().empty())
            return {};
        MbRect1D heights = getAbsoluteVerticalExtent(m_hole, m_provider);
        // The extent is that of the hole where it stands now, while the position may be a new one.
        // A hole placed at 0 and asked about at 900 has its heights moved up by 900.
        heights.Move(m_position.point.z - m_hole.getPlacementZ());
        const aecmath::CElement2D piece = getBaselinePiece(segment);

        CItemIdSet ids;
        for (const auto type : {eCurveConnectionType::e_ShapeAbove, eCurveConnectionType::e_ShapeBelow}) {
            // A fresh set for each direction, so that what is met on the way up doesn't stop the
            // way down. The segment's own wall is in it too, as the search may start from a wall
            // in line.
            CItemIdSet visited{wall.getId(), segment.wallId};
            addStackedWalls(wall, type, piece, heights, visited, ids);
        }
        return ids;
    }

    void addStackedWalls(const CWall& wall, eCurveConnectionType type, const aecmath::CElement2D& piece,
                         const MbRect1D& heights, CItemIdSet& visited, CItemIdSet& ids) const
    {
        for (const CurveConnection& connection : wall.getCurveConnections()) {
            const CWall* other = connection.type == type ? findWall(connection.shapeId) : nullptr;
            // The visited set keeps connections that lead back from going round for ever. A wall
            // out of the opening's height also ends the search in that direction.
            if (!other || !visited.insert(connection.shapeId).second ||
                !aecmath::areRectsOverlapped(getAbsoluteVerticalExtent(*other, m_provider), heights))
                continue;
            // A wall that the opening misses in plan isn't added, but the search still goes on
            // through it to those beyond.
            if (aecmath::hasCommonParts(piece, other->getGlobalBaseline(), aecmath::wallMeetingTolerance))
                ids.insert(connection.shapeId);
            addStackedWalls(*other, type, piece, heights, visited, ids);
        }
    }

    // An opening that runs round a corner by less than the thickness of the walls doesn't get out of the joint. It goes
    // straight on instead.
    void dropSegmentInJoint(eEndPoints end)
    {
        if (m_segments.size() < 2)
            return;
        const CSegment& outer = outerSegment(end);
        const CSegment& next = end == eEndPoints::Begin ? m_segments[1] : m_segments[m_segments.size() - 2];
        // An extension has no wall, and so no joint to get out of.
        if (outer.isExtension || next.isExtension)
            return;
        const MbCartPoint corner = next.getElement().limitPoint(end);

        const auto getLine = [&](const CSegment& segment) {
            aecmath::CElement2D line = WallLegs(getWall(segment)).actual[segment.leg];
            const MbCurve& curve = *line.curve();
            if (curve.IsStraight()) { // a short step may end within the joint
                const eEndPoints far = aecmath::invertEndPointType(aecmath::getEndByPoint(curve, corner));
                double from = curve.GetTMin(), to = curve.GetTMax();
                // Prolonged by 10 m at the end away from the corner, so that the sides are long
                // enough to meet those of the other wall.
                curve.DistanceAlong(far == eEndPoints::Begin ? from : to, 1e4, aecmath::outsideDirectionByTip(far));
                line.trimm(from, to, 1);
            }
            return line;
        };
        const aecmath::CElement2D outerLine = getLine(outer), nextLine = getLine(next);
        const auto getSides = [&](const CSegment& segment, const aecmath::CElement2D& line) {
            // Takes the stacked walls into account, so a thicker wall above makes the joint
            // deeper.
            const auto interval = getUpperLinearShapesInterval(segment.wallId, segment.upperShapeIds, m_provider);
            return aecmath::CSides(*line.curve(), interval.left, interval.right);
        };
        aecmath::CSides outerSides = getSides(outer, outerLine), nextSides = getSides(next, nextLine);
        const eEndPoints outerEnd = aecmath::getEndByPoint(*outerLine.curve(), corner),
                         nextEnd = aecmath::getEndByPoint(*nextLine.curve(), corner);
        // Without a common joint of the sides there is no depth to compare with, and the segment
        // stays.
        if (!aecmath::CSidesLinker::linkSides(outerSides, outerEnd, nextSides, nextEnd, corner))
            return;
        const double depth = std::max(aecmath::CSidesButt(outerSides, outerEnd).getDistanceToExternalLimit(corner),
                                      aecmath::CSidesButt(nextSides, nextEnd).getDistanceToExternalLimit(corner));
        const double length = outer.getElement().length();
        // With a joint 150 deep, a segment of 200 stays, while one of 100 is dropped and the
        // segment before it goes on straight by those 100.
        if (MetricPrecise(depth) < length)
            return;
        m_segments.erase(end == eEndPoints::Begin ? m_segments.begin() : m_segments.end() - 1);
        extendOuterSegment(end, length);
        // Ends at the latest when one segment is left, as each call has removed one.
        dropSegmentInJoint(end); // the one before it may be a short step
    }

    // Imported walls keep their ends, so that one may run through the corner of another.
    bool endsInside(const CItemIdSet& wallIds, const aecmath::CElement2D& piece, eEndPoints end) const
    {
        const MbCurve& curve = *piece.curve();
        // Looks 1 mm before the end, because the end itself may lie just on the outline, which
        // doesn't count as inside.
        const MbCartPoint last = curve.PointOn(aecmath::shiftParamOnCurve(curve, aecmath::getLimitParam(curve, end), 1,
                                                                          -aecmath::outsideDirectionByTip(end)));
        return std::any_of(wallIds.begin(), wallIds.end(), [&](std::uint32_t id) {
            const CWall* wall = findWall(id);
            const SPtr<MbContour> outline = wall ? wall->getSides().getContour() : nullptr;
            return outline && outline->PointLocation(last) == loc_InItem;
        });
    }

    // Where the opening ends in a joint it also cuts the walls that are joined there.
    void collectButtWalls(eEndPoints end)
    {
        CSegment& segment = outerSegment(end);
        const CWall& wall = getWall(segment);
        // The end of the opening may be either end of the leg, depending on the sense in which it
        // runs.
        const eEndPoints legEnd = segment.isReversed ? aecmath::invertEndPointType(end) : end;
        if (segment.leg != (legEnd == eEndPoints::Begin ? 0 : WallLegs(wall).actual.size() - 1))
            return; // a corner of the wall itself
        const MbCartPoint point = segment.getElement().limitPoint(end);
        const MbCartPoint joint = wall.getLimitPoint(legEnd);

        bool isInJoint = false;
        CItemIdSet joined;
        // Starts with the stacked walls and adds the segment's own: any of them may have the joint
        // that the opening reaches. All were found as walls before, so the lookup below isn't
        // tested.
        CItemIdSet ids = segment.upperShapeIds;
        ids.insert(segment.wallId);
        for (const std::uint32_t id : ids) {
            const CWall& candidate = *findWall(id);
            const eEndPoints wallEnd = candidate.getEndByPoint(joint);
            if (!aecmath::isEndPoint(candidate.getGlobalBaseline(), joint, aecmath::wallMeetingTolerance))
                continue;
            // Gathered from each candidate that ends at the joint, even if the opening isn't in
            // its part of it. Whether the walls are used is decided once, after the loop.
            joined |= getWallsConnectedAtEnd(candidate, wallEnd);
            const aecmath::CSidesButt butt(candidate.getSides(), wallEnd);
            // A negative distance means that the end of the opening has passed the inner limit of
            // the joint.
            isInJoint = isInJoint || MetricPrecise(butt.getDistanceToInternalLimit(point)) < 0;
        }
        // The second test catches joints whose limits say nothing of the overlap, because a joined
        // wall runs through the corner.
        if (!isInJoint && !endsInside(joined, segment.getElement(), end))
            return;
        m_buttWallIds |= joined;
        // It goes right through those in line, which may be thicker, and through what stands on them.
        for (const std::uint32_t id : joined)
            if (const CWall* next = findWall(id);
                next && aecmath::hasCommonParts(getBaselinePiece(segment), next->getGlobalBaseline(),
                                                aecmath::wallMeetingTolerance)) {
                // The loop runs over the joined walls, not over this set, so the set may grow
                // meanwhile. The baseline piece doesn't depend on it either.
                segment.upperShapeIds.insert(id);
                segment.upperShapeIds |= collectStackedWalls(segment, *next);
            }
    }

    const CHole& m_hole;
    const HolePositionParam& m_position;
    const CItemIdSet& m_preferredWallIds;
    const IObjectProvider& m_provider;
    std::vector<CSegment> m_segments;
    CItemIdSet m_buttWallIds;
};

} // namespace

CHoleSpreadingData CWallHoleCoupling::collect(const CHole& hole, const HolePositionParam& position,
                                              const CItemIdSet& preferredWallIds) const
{
    // A failure in the geometry is logged and gives the same empty result as an opening without a
    // place, so callers can't tell the two apart.
    try {
        return Chain(hole, position, preferredWallIds, m_provider).build();
    } catch (const AecException& error) {
        LOG(ERROR) << "Opening " << hole.getId().getItemId() << " finds no place in wall " << position.supportWallId
                   << ": " << common::toUtf8(messageOf(error));
        return {};
    }
}

CHoleSpreadingData CWallHoleCoupling::recollect(const CHole& hole, const HolePositionParam& position) const
{
    // The walls that the hole has now are the preferred ones, so at a joint of several walls it
    // goes on into the same as before.
    return collect(hole, position, hole.getBaseData().getWallIds());
}

void CHole::updateBaseData(const HolePositionParam& position, const IObjectProvider& provider)
{
    // Names no preferred walls, unlike recollect. The stored data is replaced in any case, also by
    // an empty result.
    setBaseData(CWallHoleCoupling(provider).collect(*this, position));
}

} // namespace aec::drawing
