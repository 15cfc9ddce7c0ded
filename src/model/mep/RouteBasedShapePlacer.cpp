/*
 * Finds the ways to seat a shape by turning its ports as a rigid body until their axes follow
 * nearby route segments. A turn counts only if every port then lies on some segment.
 * getPlacementCandidates collects the segments and the ports, lets
 * computeRouteBasedShapePlacements try the turns, and adds route ids and the orientation on
 * risers. The order of the results matters, because a shape's placement index is a position in
 * this list.
 */
#include "model/mep/RouteBasedShapePlacer.h"

#include "aecmath/Curves3D.h"
#include "kernel/Line3D.h"
#include "kernel/Solid.h"
#include "model/mep/MepRoute.h"
#include "model/mep/NearbyRouteSegmentsGetter.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/mep/StyledShapeTraits.h"

#include <numbers>

namespace aec {

namespace {

// X along a direction, Y horizontal.
MbPlacement3D makePlacementAlong(const MbCartPoint3D& origin, const MbVector3D& direction)
{
    // For a vertical direction the cross product with Z vanishes and gives no Y, so the X axis of
    // the model helps to fix the frame instead.
    return direction.Colinear(MbVector3D::zAxis) ? MbPlacement3D(origin, MbVector3D::xAxis, direction)
                                                 : MbPlacement3D(direction, MbVector3D::zAxis | direction, origin);
}

// Turns what stands to one frame as it shall stand to the other.
MbMatrix3D makeMoveBetweenPlacements(const MbPlacement3D& from, const MbPlacement3D& to)
{
    // The left matrix acts first: what has the coordinates (10, 0, 0) in the first frame gets the
    // same coordinates in the second.
    return from.GetMatrixInto() * to.GetMatrixFrom();
}

// The segments that hold the ports; none when one of them has no segment.
std::set<std::size_t> matchConnectorsToSegments(const std::vector<MbPlacement3D>& ports,
                                                const std::vector<RouteSegment>& segments, const MbCartPoint3D& point)
{
    std::set<std::size_t> found;
    for (const MbPlacement3D& port : ports) {
        const auto segment = std::ranges::find_if(segments, [&](const RouteSegment& candidate) {
            return findPortOnRoute(MbLineSegment3D(candidate.start, candidate.end), port, point).has_value();
        });
        // One port without a segment rejects the whole placement, as the caller drops empty sets.
        // Otherwise the first match counts, and two ports on one segment give one entry.
        if (segment == segments.end())
            return {};
        found.insert(std::size_t(segment - segments.begin()));
    }
    return found;
}

// The frames that the axes of ports or the directions of segments span, two and two.
std::vector<MbPlacement3D> makePairPlacements(const std::vector<MbVector3D>& directions, const MbCartPoint3D& point)
{
    // Pairs are ordered, and parallel ones are left out. Directions a, -a and b give (a, b), (-a,
    // b), (b, a) and (b, -a).
    std::vector<MbPlacement3D> placements;
    for (const MbVector3D& x : directions)
        for (const MbVector3D& y : directions)
            if (!x.Colinear(y))
                placements.emplace_back(x, y, point);
    return placements;
}

std::vector<MbPlacement3D> makeSinglePlacements(const std::vector<MbVector3D>& directions, const MbCartPoint3D& point)
{
    std::vector<MbPlacement3D> placements;
    for (const MbVector3D& direction : directions)
        placements.push_back(makePlacementAlong(point, direction));
    return placements;
}

bool isStraightTwoConnectorShape(const std::vector<MbPlacement3D>& ports)
{
    return ports.size() == 2 && ports[0].GetAxisZ().Colinear(ports[1].GetAxisZ());
}

// What lies along a riser turns about it until it faces the nearest run that isn't vertical.
MbPlacement3D orientVerticalPlacement(const MbPlacement3D& placement, const MbContour3D& path)
{
    const MbCartPoint3D origin = placement.GetOrigin();
    const auto segment = aecmath::findContourSegment(path, origin, c_onRoute);
    if (!segment || !placement.GetAxisX().Colinear(MbVector3D::zAxis))
        return placement;
    const MbCurve3D& riser = *path.GetSegment(*segment);

    MbPlacement3D frame; // with Z along the riser
    // The axes change roles for the tuning: X of the placement, which runs along the riser,
    // becomes Z here, and its Z becomes Y.
    frame.InitYZ(origin, placement.GetAxisZ(), placement.GetAxisX());
    if (aecmath::tuneToNearestRun(frame, riser.PointOn(riser.GetTMid()), path)) {
        // Where the shape points against the riser's own direction, it makes a half turn about the
        // riser. This leaves its direction alone and swaps its sides.
        if (frame.GetAxisZ() * riser.GetLimitTangent(1) < 0)
            frame.Rotate(MbAxis3D(origin, frame.GetAxisZ()), std::numbers::pi);
    } else {
        frame = aecmath::createRoutePlacement(placement.GetAxisX());
    }
    MbPlacement3D result;
    // Undoes the change of roles, so that X runs along the riser again.
    result.InitXZ(origin, frame.GetAxisZ(), frame.GetAxisY());
    return result;
}

} // namespace

std::vector<ShapePlacementCandidate> computeRouteBasedShapePlacements(const std::vector<MbPlacement3D>& ports,
                                                                      const std::vector<RouteSegment>& segments,
                                                                      const MbCartPoint3D& point)
{
    std::vector<ShapePlacementCandidate> candidates;
    const auto add = [&](std::set<std::size_t> found, const MbPlacement3D& placement) {
        // Different turns can end in the same placement. Only the first is kept, so that each
        // index stands for a distinct one.
        const bool isNew =
            std::ranges::find(candidates, placement, &ShapePlacementCandidate::placement) == candidates.end();
        if (!found.empty() && isNew)
            candidates.push_back({std::move(found), placement});
    };
    std::vector<MbVector3D> directions, axes;
    for (const RouteSegment& segment : segments)
        directions.push_back(segment.getVector());
    // X points against the segment, back towards the point. Without ports there are no axes
    // either, so the loops further down add nothing.
    if (ports.empty())
        for (std::size_t i = 0; i < segments.size(); ++i)
            add({i}, makePlacementAlong(point, -directions[i]));

    // The body's origin is brought to the point first; after that, turns about the point are
    // enough.
    std::vector<MbPlacement3D> moved = ports;
    for (MbPlacement3D& port : moved) {
        port.Move(point - MbCartPoint3D());
        axes.push_back(port.GetAxisZ());
    }
    // Two axes that aren't parallel fix the whole frame; else each port may take each direction.
    std::vector<MbPlacement3D> from = makePairPlacements(axes, point);
    const bool isFlat = from.empty();
    // One frame of the ports is enough here, because the target frames hold the pairs in both
    // orders. For a straight shape every axis is tried on every direction: two opposite horizontal
    // axes on a straight horizontal route make four trials, but only two distinct placements.
    from = isFlat ? makeSinglePlacements(axes, point) : std::vector{from.front()};
    for (const MbPlacement3D& to :
         isFlat ? makeSinglePlacements(directions, point) : makePairPlacements(directions, point))
        for (const MbPlacement3D& frame : from) {
            const MbMatrix3D matrix = makeMoveBetweenPlacements(frame, to);
            std::vector<MbPlacement3D> turned = moved;
            for (MbPlacement3D& port : turned)
                port.Transform(matrix);
            // Gets the same matrix as the ports, so that body and ports stay together.
            MbPlacement3D placement(point);
            placement.Transform(matrix);
            add(matchConnectorsToSegments(turned, segments, point), placement);
        }
    return candidates;
}

std::vector<RoutePlacementCandidate> getPlacementCandidates(const MbCartPoint3D& point, const CRouteBasedShape& shape,
                                                            std::uint32_t routeId, const IObjectProvider& provider)
{
    const CMepRoute* route = findRoute(provider, routeId);
    if (!route || route->getSystemTypeGroup() != shape.getSystemTypeGroup())
        return {};
    MbCube box;
    if (const SPtr<const MbSolid> body = getStyledShapeGeometry(shape))
        body->AddYourGabaritTo(box);
    // The search reaches as far as the body's diagonal, 500 for a box of 300 by 400 by 0. Without
    // a body a tiny reach remains, which still yields the segments at the point, as pieces aren't
    // cut.
    const double distance = box.IsEmpty() ? 3 * aecmath::MetricPrecise::epsilon() : box.GetDiagonal();
    const std::vector<RouteSegment> segments = getNearbyRouteSegments(provider, routeId, point, distance);
    const std::vector<MbPlacement3D> ports = getConnectorPlacements(&shape);
    const bool isInLine = isStraightTwoConnectorShape(ports);

    std::vector<RoutePlacementCandidate> candidates;
    for (const ShapePlacementCandidate& found : computeRouteBasedShapePlacements(ports, segments, point)) {
        // The route that was asked for is included even if no port lies on it.
        CItemIdSet routeIds{routeId};
        for (const std::size_t segment : found.segments)
            routeIds.insert(segments[segment].routeId);
        candidates.push_back(
            {routeIds, isInLine ? orientVerticalPlacement(found.placement, *route->getPath()) : found.placement});
    }
    return candidates;
}

} // namespace aec
