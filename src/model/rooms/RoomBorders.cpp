/*
 * Divides a space that several rooms share along the stretches where their former outlines
 * touched. Both entry points rest on the same search for shared borders. The cut then lengthens
 * border ends that stand loose in the space until they meet its edge, and an enclosure search over
 * space contours, borders and extensions picks the part around the seed. When there is nothing to
 * cut or the search finds nothing, the caller gets back the very space it passed in, not a copy.
 */
#include "model/rooms/RoomBorders.h"

#include "aecmath/Curves.h"
#include "kernel/Graph.h"
#include "kernel/Line.h"

#include <ranges>

namespace aec::drawing {

namespace {

using aecmath::wallMeetingTolerance;

// The stretches that an outline shares with rooms on their other side.
std::vector<SPtr<MbCurve>> findBorders(const MbRegion& outline, std::span<const SPtr<MbRegion>> others)
{
    std::vector<SPtr<MbCurve>> borders;
    // Corrected outlines keep their inside on the same hand, so two rooms on either side of a
    // border run along it in opposite directions. With rooms from x = 0 to 4 and from 4 to 7, the
    // edge at x = 4 goes up in the first and down in the second. The same direction means that the
    // rooms overlap there, which is no border.
    const auto add = [&](const SPtr<MbContour>& own, const SPtr<MbContour>& other) {
        for (const aecmath::CElement2D& part : aecmath::getCommonParts(
                 aecmath::Element2DFromCurve(own), aecmath::Element2DFromCurve(other), wallMeetingTolerance))
            if (!aecmath::isSameDirection(*part.curve(), *other))
                borders.push_back(part.curve()->Duplicate());
    };
    // SetCorrect may turn contours round, so it works on duplicates and leaves the caller's
    // regions alone.
    const SPtr<MbRegion> room = outline.Duplicate();
    room->SetCorrect();
    for (const SPtr<MbRegion>& region : others) {
        const SPtr<MbRegion> neighbour = region->Duplicate();
        neighbour->SetCorrect();
        for (const SPtr<MbContour>& own : room->GetContours())
            for (const SPtr<MbContour>& other : neighbour->GetContours())
                add(own, other);
    }
    return borders;
}

// The way straight on from the end of a border to the edge of the space; null where it has one there already.
SPtr<MbCurve> findWayOn(const SPtr<MbRegion>& space, const MbCurve& border, aecmath::eEndPoints end)
{
    const MbCartPoint from = aecmath::getLimitPoint(border, end);
    if (space->PointLocation(from, wallMeetingTolerance) != loc_InItem)
        return nullptr;
    // The tangent at the beginning points into the border, hence the -1. The diagonal of the
    // space's box is long enough to leave the space from any point in it: 5000 for a box of 4000
    // by 3000.
    const MbVector along = aecmath::getLimitTangent(border, end);
    const MbLineSegment way(from, from + along * (end == aecmath::eEndPoints::Begin ? -1 : 1) *
                                             space->GetGabarit().GetDiagonal());
    // The nearest crossing wins. With crossings 1200 and 3000 away the way ends at 1200, and so
    // doesn't run on through a hole or into another arm of the space.
    MbCartPoint to = way.GetPoint2();
    for (const SPtr<MbContour>& contour : space->GetContours())
        for (const MbCrossPoint& crossing : IntersectTwoCurves(way, *contour))
            if (crossing.p.DistanceToPoint(from) < to.DistanceToPoint(from))
                to = crossing.p;
    return new MbLineSegment(from, to);
}

} // namespace

bool haveBorder(const MbRegion& a, const SPtr<MbRegion>& b)
{
    return !findBorders(a, {&b, 1}).empty();
}

SPtr<MbRegion> cutAtBorders(const SPtr<MbRegion>& space, const MbRegion& outline,
                            std::span<const SPtr<MbRegion>> others, const MbCartPoint& seed)
{
    const std::vector<SPtr<MbCurve>> borders = findBorders(outline, others);
    if (borders.empty())
        return space;
    std::vector<SPtr<MbCurve>> edges = borders;
    for (const SPtr<MbContour>& contour : space->GetContours())
        edges.push_back(contour);
    for (const SPtr<MbCurve>& border : borders)
        for (const auto end : {aecmath::eEndPoints::Begin, aecmath::eEndPoints::End}) {
            const MbCartPoint point = aecmath::getLimitPoint(*border, end);
            const auto goesOn = [&](const SPtr<MbCurve>& other) { // at a corner of three rooms
                return other != border && (other->GetStartPoint().IsSame(point, wallMeetingTolerance) ||
                                           other->GetEndPoint().IsSame(point, wallMeetingTolerance));
            };
            // A closed border has no loose ends, and an end where another border goes on needs no
            // extension: a line from there would cut into the third room.
            if (!border->IsClosed() && std::ranges::none_of(borders, goesOn))
                if (const SPtr<MbCurve> way = findWayOn(space, *border, end))
                    edges.push_back(way);
        }
    const SPtr<MbRegion> part = EncloseContoursBuilder(edges, seed, aecmath::meetingTolerance).GetRegion();
    return part ? part : space;
}

} // namespace aec::drawing
