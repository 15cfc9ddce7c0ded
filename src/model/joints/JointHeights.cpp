/*
 * Ranks shapes by their vertical extents and finds which of them stand side by side at some
 * height. Extents are compared with the meeting tolerance, so tiny differences neither rank shapes
 * nor make bands. findLargestBands() starts from splitIntoBands() and relies on its order by size.
 */
#include "model/joints/JointHeights.h"

#include "aecmath/Precise.h"
#include "model/elements/LinearShape.h"

#include <algorithm>
#include <ranges>

namespace aec::drawing {

namespace {

using Shapes = std::vector<CLinearShape*>;
constexpr aecmath::UserPrecise c_precise(aecmath::meetingTolerance);

} // namespace

bool isHigher(const CLinearShape& shape, const CLinearShape& other)
{
    const MbRect1D own = shape.getVerticalExtent(), others = other.getVerticalExtent();
    // The extent counts, not the top: 0 to 3000 is higher than 1000 to 3500, as 3000 is more than
    // 2500.
    const int sense = c_precise.sense(own.GetScale(), others.GetScale());
    return sense > 0 || (sense == 0 && c_precise.less(own.min, others.min));
}

void sortByHeight(Shapes& shapes)
{
    std::vector<std::pair<std::ptrdiff_t, CLinearShape*>> ranked; // by how many are higher
    // With a tolerance, a may equal b and b equal c while a is higher than c, so isHigher() can't
    // serve as the comparison of a sort. The counts are plain numbers and can.
    for (CLinearShape* shape : shapes)
        ranked.emplace_back(
            std::ranges::count_if(shapes, [&](const CLinearShape* other) { return isHigher(*other, *shape); }), shape);
    std::ranges::stable_sort(ranked, {}, [](const auto& entry) { return entry.first; });
    std::ranges::copy(ranked | std::views::values, shapes.begin());
}

std::vector<Shapes> splitIntoBands(const Shapes& shapes)
{
    std::vector<double> bounds;
    for (const CLinearShape* shape : shapes) {
        const MbRect1D heights = shape->getVerticalExtent();
        bounds.insert(bounds.end(), {heights.min, heights.max});
    }
    std::ranges::sort(bounds);
    std::vector<Shapes> bands;
    for (std::size_t i = 1; i < bounds.size(); ++i) {
        if (!c_precise.less(bounds[i - 1], bounds[i]))
            continue;
        // No bound lies between these two, so the middle speaks for the whole band. Of 0 to 3000,
        // 0 to 2000 and 2000 to 3000, the height 1000 finds the first two, and 2500 the first and
        // third.
        const double height = (bounds[i - 1] + bounds[i]) / 2;
        Shapes band;
        std::ranges::copy_if(shapes, std::back_inserter(band), [&](const CLinearShape* shape) {
            const MbRect1D heights = shape->getVerticalExtent();
            return heights.min < height && height < heights.max;
        });
        if (band.size() > 1 && std::ranges::find(bands, band) == bands.end())
            bands.push_back(std::move(band));
    }
    std::ranges::stable_sort(bands, {}, &Shapes::size);
    return bands;
}

std::vector<Shapes> findLargestBands(const Shapes& shapes)
{
    std::vector<Shapes> bands = splitIntoBands(shapes);
    for (auto band = bands.begin(); band != bands.end();) {
        const auto holdsIt = [&](const Shapes& larger) {
            return std::ranges::all_of(
                *band, [&](const CLinearShape* shape) { return std::ranges::find(larger, shape) != larger.end(); });
        };
        // Bands differ from each other and smaller ones come first, so only a later one can hold
        // this one.
        band = std::any_of(band + 1, bands.end(), holdsIt) ? bands.erase(band) : band + 1;
    }
    return bands;
}

} // namespace aec::drawing
