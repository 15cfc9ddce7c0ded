#pragma once

#include "aecmath/Precise.h"
#include "kernel/Placement3D.h"

#include <optional>
#include <vector>

class MbContour3D;
class MbCurve3D;

// What lies on a route, and where. Hosts and files round the places of things, drains fall a little, and the fittings
// on them are square: who lays pipes, or places, moves or draws what sits on them, asks here, so that all get one
// answer.
//
// A path is that of a route or a piece of it, and a place is a parameter of the path.
namespace aec {

class CRouteBasedShape;

inline constexpr double c_onRoute = aecmath::meetingTolerance;
inline constexpr double c_leastPipe = aecmath::meetingTolerance; // less is no room for a pipe: its neighbours meet
inline constexpr double c_leastMove = 1e-7;                      // less is rounding

std::optional<double> findOnRoute(const MbCurve3D& path, const MbCartPoint3D& point);

// The point of the path straight above or below another one, no more than the height from it: where something comes to
// lie that is moved in plan on a route that falls.
std::optional<MbCartPoint3D> findOnRouteInPlan(const MbContour3D& path, const MbCartPoint3D& point, double height);

// Where a port lies on a straight piece along which it looks. The farther it is from the centre of its component, the
// farther it may lie beside the piece.
std::optional<double> findPortOnRoute(const MbCurve3D& piece, const MbPlacement3D& port, const MbCartPoint3D& centre);

// Where a pipe ends at a fitting or an accessory: at the port that looks its way, or at the origin without such a port.
struct PipeEnd
{
    double t = 0;
    std::optional<std::size_t> port{};
};
struct PipeEnds
{
    PipeEnd before; // of the pipe that comes from the start of the path
    PipeEnd after;
};
// Nothing for a shape that isn't on the path. It is taken to be moved first.
std::optional<PipeEnds> findPipeEnds(const CRouteBasedShape& shape, const MbCurve3D& path, const MbMatrix3D& move = {});

// What a fitting or an accessory takes of a route, from one pipe end to the other, in mm from the start of the path.
struct RouteStretch
{
    double first = 0;
    double last = 0;
    std::vector<std::size_t> ports{}; // at which pipes end
};
std::optional<RouteStretch> getRouteStretch(const CRouteBasedShape& shape, const MbCurve3D& path,
                                            const MbMatrix3D& move = {});

} // namespace aec
