/*
 * Checks how placed bars are gathered, thinned, measured and cut. A unit holds items by type, an
 * item holds a curve with a list of placements, and the unit's own placements apply on top of
 * those. The helpers build an upright bar with one placement and rows of shifts along x, so
 * expected positions can be read as plain numbers.
 */
#include "aecmath/Precise.h"
#include "base/Exceptions.h"
#include "kernel/Line3D.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "model/reinforcement/ReinforcementUtils.h"

#include <gtest/gtest.h>

using namespace aec;
using namespace aec::drawing;

namespace {

MbMatrix3D at(double x, double y = 0)
{
    return MbMatrix3D(MbPlacement3D(MbCartPoint3D(x, y, 0)));
}

Matrices row(std::initializer_list<double> places)
{
    Matrices placements;
    for (const double x : places)
        placements.push_back(at(x));
    return placements;
}

std::vector<double> places(const Matrices& placements)
{
    std::vector<double> result;
    for (const MbMatrix3D& placement : placements)
        result.push_back(placement.origin.x);
    return result;
}

// A straight bar upwards.
std::shared_ptr<CReinforcementUnitItem> bar(double length, std::uint32_t styleId = 2)
{
    auto item =
        std::make_shared<CReinforcementUnitItem>(CReinforcementUnitStyle(ReinforcementUnitType::Rebar, styleId));
    const MbLineSegment3D axis({0, 0, 0}, {0, 0, length});
    auto baseline = std::make_shared<CRebarBaselineData>();
    baseline->appendCurve(&axis);
    item->setBaseline(baseline, {});
    item->setCurve(&axis);
    item->addPlacement({});
    return item;
}

} // namespace

TEST(ReinforcementUnit, ThinsLongRows)
{
    // A row is first split where its spacing changes. The third one gives 0, 100, 200, which stays
    // whole with its three places, and 250 to 450 by 50, which has five and keeps only its ends. A
    // run of four still stays whole.
    const struct
    {
        std::initializer_list<double> all;
        std::vector<double> left;
    } cases[] = {
        {{0, 100, 200, 300, 400, 500}, {0, 500}},
        {{0, 100, 200, 300}, {0, 100, 200, 300}},
        {{0, 100, 200, 250, 300, 350, 400, 450}, {0, 100, 200, 250, 450}},
        {{0, 100, 200, 350, 500}, {0, 100, 200, 350, 500}},
    };
    for (const auto& c : cases) {
        const auto item = bar(1000);
        item->setPlacements(row(c.all));
        CReinforcementUnit unit;
        unit.addItem(eReinforcementItemType::Bars, item);
        unit.buildThinnedItems();
        EXPECT_EQ(places(unit.getItems(eReinforcementItemType::Thinned).front()->getPlacements()), c.left);
    }
    EXPECT_EQ(splitIntoEquallySpacedRuns(row({0, 100, 200, 350, 500})).size(), 2u);
}

TEST(ReinforcementUnit, MeasuresAndMergesItsBars)
{
    const auto item = bar(1000), other = bar(1000), copy = std::make_shared<CReinforcementUnitItem>(*item);
    copy->setPlacements({at(500), at(700)});
    for (const std::uint32_t tag : {0, 1}) {
        CReinforcementUnit unit(tag);
        EXPECT_TRUE(unit.getExtents().IsEmpty());
        EXPECT_THROW(unit.transform({}), InternalErrorException);
        // Each round needs a fresh copy, because merging adds placements to it: its own one, the
        // two of copy and the one of other make 4.
        const auto own = std::make_shared<CReinforcementUnitItem>(*item);
        EXPECT_EQ(unit.addOrMergeItem(eReinforcementItemType::Bars, own), own);
        EXPECT_EQ(own->getPlacedCurves().size(), 1u);
        EXPECT_EQ(unit.addOrMergeItem(eReinforcementItemType::Bars, copy), own); // the very same baseline
        EXPECT_EQ(unit.addOrMergeItem(eReinforcementItemType::Bars, other), other);
        EXPECT_EQ(unit.getPlacedCurves(eReinforcementItemType::Bars).size(), 4u);
        unit.addPlacement(at(0, 300));
        unit.transform(at(0, 10));
        // y is 300 + 10, and x runs from 0 + 1 to 700 + 1. The item other is shared by both units,
        // so the shift must stay in the unit, or the second round would find that bar moved
        // already.
        const MbCube box = unit.getExtents(at(1, 0));
        EXPECT_TRUE(aecmath::isEqual(box.pmin, {1, 310, 0}) && aecmath::isEqual(box.pmax, {701, 310, 1000}));
    }
}

TEST(ReinforcementUnit, GivesDetailsTheNumberOfTheirSource)
{
    auto source = bar(1000);
    source->setNumber(7);
    const auto detail = CReinforcementUnitItem::derive(source);
    // The detail follows its source while that lives, hence 8. Once the source is gone it falls
    // back to 7, the number at the time it was derived.
    source->setNumber(8);
    EXPECT_EQ(detail->getNumber(), 8u);
    source.reset();
    EXPECT_EQ(detail->getNumber(), 7u);
}

TEST(ReinforcementUnit, ConvertsCodesBothWays)
{
    // One function serves both directions, so it has to be its own inverse over 1 to 5: 4 gives 5,
    // and 5 gives 4.
    for (std::uint32_t code = 1; code <= 5; ++code)
        EXPECT_EQ(convertReinforcementCode(convertReinforcementCode(code)), code);
    EXPECT_EQ(convertReinforcementCode(4), 5u);
    EXPECT_EQ(convertReinforcementCode(6), 0u);
}

TEST(ReinforcementUnit, PreparesDetails)
{
    const UnitItems items = {bar(100), bar(101)};
    // Cutting 50 off both ends would leave nothing of the bar of 100, so it keeps its length; the
    // one of 101 keeps the stretch from 50 to 51. The flags stand for start and end, so the next
    // cut takes 0.25 from the top alone.
    trimBarEnds(items, 50, true, true);
    EXPECT_NEAR(items[0]->getLength(), 100, 1e-9);
    EXPECT_NEAR(items[1]->getLength(), 1, 1e-9);
    trimBarEnds(items, 0.25, false, true);
    EXPECT_NEAR(items[1]->getCurve()->GetLimitPoint(1).z, 50, 1e-9);
    EXPECT_NEAR(items[1]->getLength(), 0.75, 1e-9);

    items[0]->setPlacements(row({0, 1}));
    items[1]->setPlacements(row({0, 1, 2}));
    // A row of two stays whole and a row of three keeps its first and last place, while an item
    // without placements makes the call throw.
    const UnitItems details = makeDetailItems(items, 3);
    EXPECT_EQ(details[0]->getPlacements().size(), 2u);
    EXPECT_EQ(places(details[1]->getPlacements()), (std::vector<double>{0, 2}));
    items[0]->setPlacements({});
    EXPECT_THROW(makeDetailItems(items, 3), std::runtime_error);
}
