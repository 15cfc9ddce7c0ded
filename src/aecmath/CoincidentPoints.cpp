#include "aecmath/CoincidentPoints.h"

#include "aecmath/Precise.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>

namespace aecmath {

namespace {

constexpr double c_tolerance = 1e-6; // mm

// Space is cut into cubes of 1 mm, and each point is looked for only in its own cube, and in the next ones when it lies
// that near to them. Few points do: the faces of the cubes are off the round numbers at which things stand.
class CPointGroups
{
public:
    explicit CPointGroups(const std::vector<MbCartPoint3D>& points)
        : m_points(points),
          m_groups(points.size()),
          m_nextInCube(points.size()),
          m_cubes(std::bit_ceil(2 * points.size()), c_none)
    {
        std::iota(m_groups.begin(), m_groups.end(), 0u);
        for (std::uint32_t i = 0; i < points.size(); ++i)
            addPoint(i);
    }

    // Named after its first point.
    std::uint32_t getGroup(std::uint32_t i)
    {
        while (m_groups[i] != i)
            i = m_groups[i] = m_groups[m_groups[i]];
        return i;
    }

private:
    static constexpr std::uint32_t c_none = ~0u;

    static double getCubeNumber(double coordinate) { return std::floor(coordinate + 0.381966); }

    std::uint32_t& getCube(double x, double y, double z)
    {
        std::uint64_t hash = 0;
        for (const double number : {x, y, z})
            hash = (hash ^ std::bit_cast<std::uint64_t>(number)) * 0x9E3779B97F4A7C15u, hash ^= hash >> 32;
        return m_cubes[hash & (m_cubes.size() - 1)];
    }

    // True when the point stands for one that was there exactly.
    bool joinWithCube(std::uint32_t i, std::uint32_t first)
    {
        const MbCartPoint3D& p = m_points[i];
        for (std::uint32_t j = first; j != c_none; j = m_nextInCube[j]) {
            const MbCartPoint3D& q = m_points[j];
            if (!isEqual(p, q, c_tolerance))
                continue;
            const auto [a, b] = std::minmax({getGroup(i), getGroup(j)});
            m_groups[b] = a;
            if (p.x == q.x && p.y == q.y && p.z == q.z)
                return true;
        }
        return false;
    }

    void addPoint(std::uint32_t i)
    {
        const MbCartPoint3D& p = m_points[i];
        const auto forBoth = [](double coordinate, const auto& visit) {
            const double low = getCubeNumber(coordinate - c_tolerance), high = getCubeNumber(coordinate + c_tolerance);
            visit(low);
            if (high != low)
                visit(high);
        };
        bool isKnown = false;
        forBoth(p.x, [&](double x) {
            forBoth(p.y, [&](double y) {
                forBoth(p.z, [&](double z) { isKnown = joinWithCube(i, getCube(x, y, z)) || isKnown; });
            });
        });
        if (isKnown)
            return;
        std::uint32_t& cube = getCube(getCubeNumber(p.x), getCubeNumber(p.y), getCubeNumber(p.z));
        m_nextInCube[i] = std::exchange(cube, i);
    }

    const std::vector<MbCartPoint3D>& m_points;
    std::vector<std::uint32_t> m_groups; // an earlier point of the same group, or the point itself
    std::vector<std::uint32_t> m_nextInCube;
    std::vector<std::uint32_t> m_cubes; // the last point of each; several cubes may share a place
};

} // namespace

std::vector<std::pair<std::size_t, std::size_t>> findCoincidentPoints(const std::vector<MbCartPoint3D>& points)
{
    constexpr std::uint32_t none = ~0u;
    CPointGroups groups(points);
    std::vector<std::uint32_t> nextInGroup(points.size(), none); // from the point after which the group is named
    for (std::uint32_t i = 0; i < points.size(); ++i)
        if (const std::uint32_t group = groups.getGroup(i); group != i)
            nextInGroup[i] = std::exchange(nextInGroup[group], i);

    std::vector<std::pair<std::size_t, std::size_t>> pairs;
    std::vector<std::uint32_t> members;
    for (std::uint32_t group = 0; group < points.size(); ++group) {
        if (nextInGroup[group] == none || groups.getGroup(group) != group)
            continue;
        members.clear();
        for (std::uint32_t i = group; i != none; i = nextInGroup[i])
            members.push_back(i);
        std::ranges::sort(members, [&](std::uint32_t a, std::uint32_t b) {
            return points[a] < points[b] || (!(points[b] < points[a]) && a < b);
        });
        for (std::size_t i = 1; i < members.size(); ++i)
            pairs.emplace_back(members[i - 1], members[i]);
    }
    return pairs;
}

} // namespace aecmath
