/*
 * Checks the helpers that join, compare and look up attribute maps, combine attribute sets, and
 * find the anchor point of a rectangle or box. The maps differ in one shared key and one missing
 * key, which shows whose value wins and what a missing attribute leads to.
 */
#include "model/core/Attribute.h"
#include "kernel/Cube.h"
#include "kernel/Rect.h"
#include "model/core/PlacementBinding.h"
#include "values/Value.h"

using namespace aec;

static const CEnumAttribute one(1), two(2), three(3);

TEST(Attribute, MapsAreJoinedWithOneOrTheOtherWinning)
{
    const AttributeMap first{{one, L"a"}}, second{{one, L"b"}, {two, L"c"}};
    // The first map wins here, so one keeps "a"; mergeAttributeMaps below lets the second win and
    // changes its argument in place.
    EXPECT_EQ(uniteAttributeMaps(first, second), (AttributeMap{{one, L"a"}, {two, L"c"}}));
    AttributeMap merged = first;
    mergeAttributeMaps(merged, second);
    EXPECT_EQ(merged, second);

    EXPECT_TRUE(isAttributeValueDifferent(first, second, one));
    // Comparing needs the attribute in both maps; two is missing from the first, and that is an
    // error, not a difference.
    EXPECT_THROW(isAttributeValueEqual(first, second, two), std::runtime_error);
    EXPECT_EQ(getAttributeValueFromMapOrDefault(first, two, 5), 5);
    EXPECT_EQ(findAttributeValue(first, two), std::nullopt);
    EXPECT_EQ(findAttributeValue(second, two), CValue(L"c"));
}

TEST(Attribute, SetsAreIntersectedAndSubtracted)
{
    // No sets at all give an empty result, not an unlimited one.
    EXPECT_EQ(intersectAttributeSets({}), AttributeSet{});
    EXPECT_EQ(intersectAttributeSets({{one, two}}), (AttributeSet{one, two}));
    EXPECT_EQ(intersectAttributeSets({{one, two}, {two, three}, {one, two, three}}), AttributeSet{two});
    EXPECT_EQ(subtractAttributeSet({one, two, three}, {two}), (AttributeSet{one, three}));
}

TEST(AnchorPoint, LiesOnTheRectangle)
{
    // Anchors 0 to 8 go in threes from left to right, at middle height, then Y 2, then Y 0: anchor
    // 5 is (4, 2). Anchors 9 and 10 fall on the minimum corner, and other numbers throw.
    const MbCartPoint expected[] = {{0, 1}, {2, 1}, {4, 1}, {0, 2}, {2, 2}, {4, 2},
                                    {0, 0}, {2, 0}, {4, 0}, {0, 0}, {0, 0}};
    for (int anchor = 0; anchor <= 10; ++anchor)
        EXPECT_EQ(getAnchorPoint(anchor, {0, 0, 4, 2}), expected[anchor]) << anchor;
    EXPECT_THROW(getAnchorPoint(11, {0, 0, 4, 2}), std::runtime_error);
    EXPECT_THROW(getAnchorPoint(-1, {0, 0, 4, 2}), std::runtime_error);

    const MbCube box({0, 0, -5}, {4, 2, 5});
    // Anchor 1 of the box is (2, 1), which is moved to (10, 20); Z passes through unchanged. An
    // empty box has no anchor, so the next line moves the origin there instead.
    EXPECT_EQ(MbCartPoint3D(2, 1, 9) * makeAnchorMoveMatrix(1, box, 10, 20), MbCartPoint3D(10, 20, 9));
    EXPECT_EQ(MbCartPoint3D() * makeAnchorMoveMatrix(1, MbCube(), 10, 20), MbCartPoint3D(10, 20, 0)); // nothing there
}
