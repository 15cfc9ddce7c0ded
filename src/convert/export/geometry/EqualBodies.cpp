/*
 * Groups flat-faced solids that are one another moved or turned, so that a shape is kept once with
 * a list of placements. A body's spread, a sum of distances that no move changes, narrows the
 * search, and only known bodies of nearly the same spread are compared in full. That comparison
 * asks for equal numbering of corners, loops and faces, then derives a matrix from three corners
 * and tries it on all of them. A copy whose corners come in another order therefore counts as a
 * new body.
 */
#include "convert/export/geometry/EqualBodies.h"

#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "kernel/Solid.h"

#include <algorithm>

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
        // The cross product's length is the distance from the line along x times the fixed length
        // of x, so the largest one marks the corner farthest off that line. For (0,0,0), (4,0,0),
        // (4,3,0), (0,3,0) onX is 2; corners 1 and 3 tie at 12, and the first of them, 1, is
        // taken.
        inXY = findFarthest([&](const MbCartPoint3D& p) { return (x | (p - points[0])).Length(); });
    }
    MbPlacement3D getFrame(const Points& points) const { return {points[origin], points[onX], points[inXY]}; }
};

const Points& getPoints(const MbSolid& solid)
{
    return solid.GetShell()->GetPolygons()->points;
}

bool isSameButForPlace(const SPtr<MbSolid>& a, const SPtr<MbSolid>& b)
{
    const MbPolygonShell &p = *a->GetShell()->GetPolygons(), &q = *b->GetShell()->GetPolygons();
    const auto isSameFace = [](const MbPolygonShell::Face& f, const MbPolygonShell::Face& g) {
        return f.loopsCount == g.loopsCount && f.tag.color == g.tag.color;
    };
    const auto getRadii = [](const MbSolid& solid) {
        const auto& sweep = solid.GetDiskSweep();
        return sweep ? std::pair(sweep->radius, sweep->innerRadius) : std::pair(0., 0.);
    };
    return p.points.size() == q.points.size() && p.corners == q.corners && p.loopEnds == q.loopEnds &&
           std::equal(p.faces.begin(), p.faces.end(), q.faces.begin(), q.faces.end(), isSameFace) &&
           a->GetColor() == b->GetColor() && getRadii(*a) == getRadii(*b);
}

// What carries the first body onto the other, if one placement does.
std::optional<MbPlacement3D> findMove(const KnownBodies::Body& from, const KnownBodies::Body& to)
{
    if (!std::ranges::equal(from, to, isSameButForPlace))
        return std::nullopt;
    const Points &a = getPoints(*from[0]), &b = getPoints(*to[0]);
    // Chosen on a alone, and the same numbers are then used on b: a choice made anew on b could
    // settle a tie the other way through rounding.
    const Corners corners(a);
    // Into the frame on a, then out of the frame on b. Points are rows, so the left factor acts
    // first.
    const MbMatrix3D matrix = corners.getFrame(a).GetMatrixInto() * corners.getFrame(b).GetMatrixFrom();
    const auto isCarried = [&](const SPtr<MbSolid>& one, const SPtr<MbSolid>& other) {
        return std::ranges::equal(getPoints(*one), getPoints(*other), [&](const auto& p, const auto& q) {
            return (p * matrix).DistanceToPoint(q) < Math::bodyPrecision;
        });
    };
    // Three corners alone gave the matrix, so the others still have to prove that it fits.
    return std::ranges::equal(from, to, isCarried) ? std::optional(MbPlacement3D(matrix)) : std::nullopt;
}

} // namespace

KnownBodies::Place KnownBodies::find(const Body& body)
{
    // The distances of all corners from the first one are the same wherever the body stands.
    double spread = 0, slack = 0;
    for (const SPtr<MbSolid>& solid : body)
        for (const MbCartPoint3D& point : getPoints(*solid)) {
            spread += getPoints(*body[0])[0].DistanceToPoint(point);
            // Both ends of a distance may be off by the precision, hence twice that for each
            // corner.
            slack += 2 * Math::bodyPrecision;
        }
    for (auto known = m_bySpread.lower_bound(spread - slack);
         known != m_bySpread.end() && known->first <= spread + slack; ++known)
        if (const auto placement = findMove(m_bodies[known->second], body))
            return {known->second, *placement};
    // The number is the index that the push_back below fills, so this line must stay before it.
    m_bySpread.emplace(spread, m_bodies.size());
    m_bodies.push_back(body);
    return {m_bodies.size() - 1, {}};
}

std::vector<EqualBodies> findEqualBodies(std::span<const SPtr<MbSolid>> solids)
{
    std::vector<EqualBodies> result;
    KnownBodies bodies;
    std::vector<std::size_t> places; // of the known bodies in the result
    for (const SPtr<MbSolid>& solid : solids) {
        const MbPolygonShell* polygons = solid->GetShell()->GetPolygons();
        if (polygons && polygons->faces.size() > c_fewFaces) {
            const auto [number, placement] = bodies.find({solid});
            // places has one entry for each number given out so far, so a smaller number means a
            // known body. If solids A, B, A again and C come, and B has too few faces, A gets
            // number 0, the second A joins result 0, and C gets number 1 and stands at result 2.
            if (number < places.size()) {
                result[places[number]].places.push_back(placement);
                continue;
            }
            places.push_back(result.size());
        }
        result.push_back({solid});
    }
    return result;
}

} // namespace aec::ifc
