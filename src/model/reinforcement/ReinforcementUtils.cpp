/*
 * Numbers bars for the schedule, shortens and thins them for drawing, and builds placements in the
 * plane. numberBars writes into the items of the units it gets, and trimBarEnds replaces the
 * curves in the items themselves, while makeDetailItems leaves its input alone and returns derived
 * copies. Thinning first splits the placements into equally spaced runs and then shortens each
 * long run on its own.
 */
#include "model/reinforcement/ReinforcementUtils.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "base/NaturalOrder.h"
#include "hostapi/IAecStyleSource.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"

#include <algorithm>

namespace aec::drawing {

namespace {

// An item with its sort keys, fetched once instead of in every comparison. The pointer doesn't own
// the item; the units keep it alive while the numbers are given.
struct Bar
{
    std::wstring styleName;
    double length;
    CReinforcementUnitItem* item;
};

bool hasSimplerShape(const Bar& a, const Bar& b)
{
    // A missing baseline counts as an empty one, so that items without a shape can be ordered,
    // too.
    static const CRebarBaselineData none;
    const auto &first = a.item->getBaselineData(), &second = b.item->getBaselineData();
    return (first ? *first : none) < (second ? *second : none);
}

} // namespace

void numberBars(std::span<const std::shared_ptr<CReinforcementUnit>> units, const IAecStyleSource& styles,
                bool skipGridsAndCages)
{
    std::vector<Bar> bars;
    for (const auto& unit : units) {
        const ReinforcementUnitType type = unit->getType();
        // The bars passed over here get no new number and keep the one they had.
        if (skipGridsAndCages && (type == ReinforcementUnitType::Grid || type == ReinforcementUnitType::Cage))
            continue;
        for (const auto& item : unit->getItems(eReinforcementItemType::Bars))
            bars.push_back(
                {styles.getReinforcementUnitStyle(item->getStyleId()).getName(), item->getLength(), item.get()});
    }
    // Lengths are compared exactly here. A comparison with a tolerance isn't transitive, and the
    // sort needs an order that is.
    std::stable_sort(bars.begin(), bars.end(), [](const Bar& a, const Bar& b) {
        const int order = common::compareNaturally(a.styleName, b.styleName);
        return order != 0 ? order < 0 : a.length > b.length;
    });
    // Within one style, lengths that only rounding tells apart are one.
    std::uint64_t number = 0;
    for (auto first = bars.begin(), last = first; first != bars.end(); first = last) {
        // Each length is compared with the first of the group and not with its neighbour, so many
        // tiny differences can't add up within a group. Styles whose names compare equal fall
        // together even if their ids differ.
        last = std::find_if(first, bars.end(), [&](const Bar& bar) {
            return common::compareNaturally(first->styleName, bar.styleName) != 0 ||
                   !aecmath::MetricPrecise::equal(first->length, bar.length);
        });
        std::stable_sort(first, last, hasSimplerShape);
        for (auto bar = first; bar != last; ++bar) {
            // In a sorted group the shape is new exactly when the bar before is simpler. If one
            // style has the lengths 3000, 3000 and 2000, and the first two differ in shape, the
            // numbers are 1, 2 and 3.
            if (bar == first || hasSimplerShape(*(bar - 1), *bar))
                ++number;
            bar->item->setNumber(number);
        }
    }
}

std::uint32_t convertReinforcementCode(std::uint32_t code)
{
    // The table is its own inverse: 2 gives 3, and 3 gives 2 again. Entries may only be changed in
    // pairs.
    constexpr std::uint32_t codes[] = {0, 1, 3, 2, 5, 4};
    return code < std::size(codes) ? codes[code] : 0;
}

void trimBarEnds(const UnitItems& items, double length, bool atStart, bool atEnd)
{
    for (const auto& item : items) {
        const SPtr<const MbCurve3D> pCenterline = item->getCurve();
        AEC_ASSERT(pCenterline != nullptr);
        // The limit is twice the length even if only one end is cut. With a length of 50, a bar of
        // 100 stays whole, and one of 300 becomes 200, or 250 when cut at one end.
        if (pCenterline->IsClosed() || aecmath::MetricPrecise(pCenterline->GetMetricLength()) <= 2 * length)
            continue;
        // Trimmed wants curve parameters, which needn't be lengths, so DistanceAlong moves each
        // one by the metric length, forwards from the start and backwards from the end.
        double from = pCenterline->GetTMin(), to = pCenterline->GetTMax();
        if (atStart)
            pCenterline->DistanceAlong(from, length, 1);
        if (atEnd)
            pCenterline->DistanceAlong(to, length, -1);
        // setCurve duplicates the temporary curve and drops the placed axes. The baseline and
        // earlier derived copies keep the uncut shape.
        item->setCurve(pCenterline->Trimmed(from, to).get());
    }
}

UnitItems makeDetailItems(const UnitItems& items, size_t count)
{
    UnitItems details;
    for (const auto& item : items) {
        AEC_ASSERT(!item->isEmpty());
        const Matrices& all = item->getPlacements();
        // With a count of 5, four placements all stay and five become two, whatever their spacing.
        // A single placement is copied as it is, since it would be both first and last and so
        // appear twice.
        if (all.size() < count || all.size() == 1)
            details.push_back(CReinforcementUnitItem::derive(item));
        else
            details.push_back(CReinforcementUnitItem::derive(item, {all.front(), all.back()}));
    }
    return details;
}

std::vector<Matrices> splitIntoEquallySpacedRuns(const Matrices& placements)
{
    // Only the distance counts and not the direction, so a row that turns a corner at the same
    // step goes on.
    const auto isAway = [](const MbMatrix3D& a, const MbMatrix3D& b, double step) {
        return aecmath::isEqual(a.origin.DistanceToPoint(b.origin), step, 1e-6);
    };
    std::vector<Matrices> runs;
    double step = 0;
    for (size_t i = 0; i < placements.size(); ++i) {
        const MbMatrix3D& placement = placements[i];
        bool joins = false;
        if (!runs.empty() && runs.back().size() == 1) {
            // The second one joins when the third goes on at the same distance.
            step = runs.back().back().origin.DistanceToPoint(placement.origin);
            // For origins at 0, 100, 250 and 400 the step from 0 to 100 isn't repeated, so 0 stays
            // alone and 100, 250 and 400 form a run. If no third one follows, the last two make a
            // pair at any distance.
            joins = i + 1 == placements.size() || isAway(placement, placements[i + 1], step);
        } else if (!runs.empty()) {
            // The step is still that of the run's first pair, so small deviations don't shift it.
            joins = isAway(runs.back().back(), placement, step);
        }
        if (!joins)
            runs.emplace_back();
        runs.back().push_back(placement);
    }
    return runs;
}

void thinPlacements(Matrices& placements)
{
    constexpr size_t longRun = 5;
    Matrices thinned;
    // Origins at 0, 100, 200, 300, 400, 500 and 1000 give a run of six and a single one, of which
    // 0, 500 and 1000 stay.
    for (const Matrices& run : splitIntoEquallySpacedRuns(placements)) {
        if (run.size() < longRun)
            thinned.insert(thinned.end(), run.begin(), run.end());
        else
            thinned.insert(thinned.end(), {run.front(), run.back()});
    }
    placements = std::move(thinned);
}

MbMatrix3D rotationMoveMatrix(double x, double y, double angle)
{
    MbMatrix3D matrix;
    // The order matters: moving first would swing the new origin about the old one. With x = 10
    // and a quarter turn the origin would end at (0, 10) instead of (10, 0).
    matrix.Rotate(MbAxis3D::zAxis, angle);
    matrix.Move({x, y, 0});
    return matrix;
}

MbMatrix3D placementFromPoints(double x1, double y1, double x2, double y2)
{
    // From (1, 1) to (1, 3) the angle is atan2(2, 0), a quarter turn. For two equal points it is
    // 0, and X keeps its direction.
    return rotationMoveMatrix(x1, y1, std::atan2(y2 - y1, x2 - x1));
}

} // namespace aec::drawing
