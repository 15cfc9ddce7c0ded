#include "convert/export/geometry/EqualBodies.h"

#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "kernel/Solid.h"

#include <algorithm>
#include <map>

namespace aec::ifc {

namespace {

using Points = std::vector<MbCartPoint3D>;

// Three corners that lie far apart, by number: moved bodies have the same frame on them.
struct Corners
{
    size_t origin = 0, onX = 0, inXY = 0;

    explicit Corners(const Points& points)
    {
        const auto findFarthest = [&](auto distance) {
            const auto isNearer = [&](const MbCartPoint3D& a, const MbCartPoint3D& b) {
                return distance(a) < distance(b);
            };
            return size_t(std::max_element(points.begin(), points.end(), isNearer) - points.begin());
        };
        onX = findFarthest([&](const MbCartPoint3D& p) { return points[0].DistanceToPoint(p); });
        const MbVector3D x = points[onX] - points[0];
        inXY = findFarthest([&](const MbCartPoint3D& p) { return (x | (p - points[0])).Length(); });
    }
    MbPlacement3D getFrame(const Points& points) const { return {points[origin], points[onX], points[inXY]}; }
};

bool isSameButForPlace(const MbSolid& a, const MbSolid& b)
{
    const MbPolygonShell &p = *a.GetShell()->GetPolygons(), &q = *b.GetShell()->GetPolygons();
    const auto isSameFace = [](const MbPolygonShell::Face& f, const MbPolygonShell::Face& g) {
        return f.loopsCount == g.loopsCount && f.tag.color == g.tag.color;
    };
    const auto getRadii = [](const MbSolid& solid) {
        const auto& sweep = solid.GetDiskSweep();
        return sweep ? std::pair(sweep->radius, sweep->innerRadius) : std::pair(0., 0.);
    };
    return p.points.size() == q.points.size() && p.corners == q.corners && p.loopEnds == q.loopEnds &&
           std::equal(p.faces.begin(), p.faces.end(), q.faces.begin(), q.faces.end(), isSameFace) &&
           a.GetColor() == b.GetColor() && getRadii(a) == getRadii(b);
}

// What carries the first body onto the other, if one placement does.
std::optional<MbPlacement3D> findMove(const MbSolid& from, const MbSolid& to)
{
    if (!isSameButForPlace(from, to))
        return std::nullopt;
    const Points &a = from.GetShell()->GetPolygons()->points, &b = to.GetShell()->GetPolygons()->points;
    const Corners corners(a);
    const MbMatrix3D matrix = corners.getFrame(a).GetMatrixInto() * corners.getFrame(b).GetMatrixFrom();
    const auto isCarried = [&](const MbCartPoint3D& p, const MbCartPoint3D& q) {
        return (p * matrix).DistanceToPoint(q) < Math::bodyPrecision;
    };
    return std::equal(a.begin(), a.end(), b.begin(), isCarried) ? std::optional(MbPlacement3D(matrix)) : std::nullopt;
}

// Of a body, wherever it stands: the distances of all corners from the first one, summed up.
double getSpread(const MbPolygonShell& shell)
{
    double sum = 0;
    for (const MbCartPoint3D& point : shell.points)
        sum += shell.points[0].DistanceToPoint(point);
    return sum;
}

} // namespace

std::vector<EqualBodies> findEqualBodies(std::span<const SPtr<MbSolid>> solids)
{
    std::vector<EqualBodies> result;
    std::multimap<double, size_t> bySpread; // places in the result
    for (const SPtr<MbSolid>& solid : solids) {
        const MbPolygonShell* polygons = solid->GetShell()->GetPolygons();
        if (!polygons || polygons->faces.size() <= c_fewFaces) {
            result.push_back({solid});
            continue;
        }
        const double spread = getSpread(*polygons), slack = 2 * Math::bodyPrecision * double(polygons->points.size());
        std::optional<MbPlacement3D> place;
        for (auto known = bySpread.lower_bound(spread - slack);
             known != bySpread.end() && known->first <= spread + slack && !place; ++known)
            if ((place = findMove(*result[known->second].body, *solid)))
                result[known->second].places.push_back(*place);
        if (!place) {
            bySpread.emplace(spread, result.size());
            result.push_back({solid});
        }
    }
    return result;
}

} // namespace aec::ifc
