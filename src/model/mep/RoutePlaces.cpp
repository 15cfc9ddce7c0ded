/*
 * Projects points, ports and whole fittings onto a route path. findPipeEnds works in path
 * parameters and sorts the ports of a shape to the two sides of its centre; getRouteStretch turns
 * the result into lengths from the start of the path. An empty optional means that the thing
 * doesn't lie on the path. Nothing is kept between calls.
 */
#include "model/mep/RoutePlaces.h"

#include "aecmath/Curves3D.h"
#include "model/mep/RouteBasedShape.h"

namespace aec {

using aecmath::Constants::ROUTE_PORT_ANGLE_PRECISION_SIN;

static double getPortTolerance(const MbCartPoint3D& port, const MbCartPoint3D& centre)
{
    // A small error in angle shifts a port in proportion to its distance from the centre, so the
    // tolerance grows with that arm, but never falls below c_onRoute.
    return std::max(c_onRoute, port.DistanceToPoint(centre) * ROUTE_PORT_ANGLE_PRECISION_SIN);
}

std::optional<double> findOnRoute(const MbCurve3D& path, const MbCartPoint3D& point)
{
    return path.IsPointOn(point, c_onRoute) ? std::optional(path.NearPointProjection(point)) : std::nullopt;
}

std::optional<MbCartPoint3D> findOnRouteInPlan(const MbContour3D& path, const MbCartPoint3D& point, double height)
{
    for (const SPtr<MbCurve3D>& piece : path.GetSegments()) {
        const MbCartPoint3D start = piece->GetLimitPoint(1);
        const MbVector3D along = piece->GetLimitPoint(2) - start, inPlan(along.x, along.y, 0);
        if (inPlan.IsZero())
            continue; // a riser
        // The fraction is measured in plan and applied to the sloping vector, which gives the
        // height. With along = (1000, 0, -20) and a point 500 further in x, the fraction is 0.5
        // and the result lies 10 below the start. It isn't clamped: findOnRoute below rejects what
        // falls beyond the ends of the piece.
        const MbCartPoint3D found = start + along * ((point - start) * inPlan / inPlan.Length2());
        const MbVector3D way = found - point;
        if (std::hypot(way.x, way.y) <= c_onRoute && std::abs(way.z) <= height && findOnRoute(*piece, found))
            return found;
    }
    return std::nullopt;
}

std::optional<double> findPortOnRoute(const MbCurve3D& piece, const MbPlacement3D& port, const MbCartPoint3D& centre)
{
    return port.GetAxisZ().Colinear(piece.GetLimitTangent(1), ROUTE_PORT_ANGLE_PRECISION_SIN)
               ? aecmath::getCurveT(piece, port.GetOrigin(), {}, getPortTolerance(port.GetOrigin(), centre))
               : std::nullopt;
}

std::optional<PipeEnds> findPipeEnds(const CRouteBasedShape& shape, const MbCurve3D& path, const MbMatrix3D& move)
{
    const MbCartPoint3D centre = shape.getPlacement().GetOrigin() * move;
    const std::optional<double> middle = findOnRoute(path, centre);
    if (!middle)
        return std::nullopt;
    // Both ends begin at the centre, which remains the answer for a side where no port qualifies.
    PipeEnds ends{{*middle}, {*middle}};
    const MbMatrix3D matrix = shape.getMatrix() * move;
    for (std::size_t i = 0; const MbPlacement3D& port : getConnectorPlacements(&shape)) {
        // Counted before any skip, so that it stays the index among all connectors of the shape.
        const std::size_t index = i++;
        const MbCartPoint3D point = port.GetOrigin() * matrix;
        const auto t = aecmath::getCurveT(path, point, middle, getPortTolerance(point, centre));
        if (!t || aecmath::ParametricPrecise(*t) == *middle)
            continue;
        // Where a ring closes, only one side counts: the other one lies at the far end of the path.
        if (path.IsClosed() && std::abs(*t - *middle) > (path.GetTMax() - path.GetTMin()) / 2)
            continue;
        // The first port that qualifies on a side wins; later ones there are ignored.
        PipeEnd& end = *t < *middle ? ends.before : ends.after;
        const MbVector3D outwards = port.GetAxisZ() * matrix;
        if (!end.port && outwards.Colinear(path.PointOn(*t) - centre, ROUTE_PORT_ANGLE_PRECISION_SIN))
            end = {*t, index};
    }
    return ends;
}

std::optional<RouteStretch> getRouteStretch(const CRouteBasedShape& shape, const MbCurve3D& path,
                                            const MbMatrix3D& move)
{
    const std::optional<PipeEnds> ends = findPipeEnds(shape, path, move);
    if (!ends)
        return std::nullopt;
    RouteStretch stretch{path.CalculateLength(path.GetTMin(), ends->before.t),
                         path.CalculateLength(path.GetTMin(), ends->after.t)};
    for (const PipeEnd& end : {ends->before, ends->after})
        if (end.port)
            stretch.ports.push_back(*end.port);
    // They were gathered in path order: port 1 before the centre and port 0 behind it become {0,
    // 1}.
    std::ranges::sort(stretch.ports);
    return stretch;
}

} // namespace aec
