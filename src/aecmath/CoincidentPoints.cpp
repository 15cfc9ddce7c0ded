#include "aecmath/CoincidentPoints.h"

#include <algorithm>
#include <array>
#include <span>

namespace aecmath {

namespace {

struct Place
{
    std::array<double, 3> at;
    std::size_t index;

    friend auto operator<=>(const Place&, const Place&) = default;
};

// Points lie at one place when no axis has a gap between them. So they are split at the gaps of one axis after the
// other, until all three have none.
template <class Visit>
void visitPlaces(std::span<Place> points, double tolerance, const Visit& visit, int axis = 0, int gaplessAxes = 0)
{
    if (points.size() < 2)
        return;
    if (gaplessAxes == 3)
        return visit(points);
    std::ranges::stable_sort(points, {}, [&](const Place& point) { return point.at[axis]; });
    const auto isGap = [&](const Place& a, const Place& b) { return b.at[axis] - a.at[axis] > tolerance; };
    for (auto begin = points.begin(); begin != points.end();) {
        const auto last = std::ranges::adjacent_find(begin, points.end(), isGap);
        const auto end = last == points.end() ? last : last + 1;
        const std::span part(begin, end);
        visitPlaces(part, tolerance, visit, (axis + 1) % 3, part.size() == points.size() ? gaplessAxes + 1 : 1);
        begin = end;
    }
}

} // namespace

std::vector<std::vector<std::size_t>> findCoincidentPoints(const std::vector<MbCartPoint3D>& points, double tolerance)
{
    std::vector<Place> places;
    for (std::size_t i = 0; i < points.size(); ++i)
        places.push_back({{points[i].x, points[i].y, points[i].z}, i});
    std::vector<std::vector<std::size_t>> found;
    visitPlaces(std::span(places), tolerance, [&](std::span<Place> place) {
        std::ranges::stable_sort(place, [](const Place& a, const Place& b) { return a < b; });
        std::ranges::transform(place, std::back_inserter(found.emplace_back()), &Place::index);
    });
    return found;
}

} // namespace aecmath
