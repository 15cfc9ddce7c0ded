/*
 * Checks the parts that constraints on profiles are built from, without solving anything: the
 * constraint kinds and their rules of equality, the way from a point on a contour to an item and
 * back, the iterator over the segments of a profile, and the shape that keeps such items in a
 * drawing model. Each test makes its own objects and depends on no other.
 */
#include "aecmath/Contours.h"
#include "kernel/Arc.h"
#include "model/BuildingTest.h"
#include "model/profiles/LogicConstraintShape.h"
#include "model/profiles/ProfileItemGeometry.h"
#include "model/profiles/SectionProfileConstraints.h"
#include "model/profiles/UserDefinedSectionProfile.h"
#include "model/profiles/UserDefinedSectionProfileIterator.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using namespace aec::constraint;

namespace {

const ProfileItemRef c_first{0, 0, 0, e_Curve}, c_second{0, 0, 1, e_Curve};

} // namespace

TEST(Constraints, EveryKindIsMadeCopiedAndToldApart)
{
    for (std::uint32_t type = 0; type < 16; ++type) {
        const auto made = createConstraint(type);
        ASSERT_TRUE(made);
        EXPECT_EQ(made->getType(), type);
        EXPECT_NE(made->getId(), Guid());
        made->setItems(made->getRequiredItemsCount() == 2 ? CConstraint::Items{c_first, c_second}
                                                          : CConstraint::Items{c_first});
        // Three items are too many for the kinds that take one as well as for those that take two.
        EXPECT_THROW(made->setItems({c_first, c_first, c_first}), std::runtime_error);
        EXPECT_TRUE(*made == *made->clone()) << type;
        // A copy with a new id has equal contents but is another constraint: isEqual leaves the id
        // out, operator== counts it.
        const auto copy = made->copyWithNewId();
        EXPECT_TRUE(made->isEqual(*copy) && !(*made == *copy)) << type;
        // The later kind is asked about the earlier one and not the reverse, for equality need not
        // be mutual: a CDistance accepts a CHorizontalDistance. Equal items are set where the
        // counts agree, so that the kind alone must tell the two apart.
        for (std::uint32_t other = 0; other < type; ++other) {
            const auto different = createConstraint(other);
            if (different->getRequiredItemsCount() == made->getRequiredItemsCount())
                different->setItems(made->getItems());
            EXPECT_FALSE(made->isEqual(*different)) << type << " " << other;
        }
    }
    EXPECT_FALSE(createConstraint(16));
}

TEST(Constraints, WhatCountsForEquality)
{
    EXPECT_FALSE(CParallelity(c_first, c_second).isEqual(CParallelity(c_second, c_first)));
    const CDistance distance(c_first, c_second, 120.);
    // A difference of 1e-9 is within the tolerance, one of 1 is not.
    CDistance other(c_first, c_second, 120. + 1e-9);
    other.setShift(7); // only moves the drawing of the dimension
    EXPECT_TRUE(distance.isEqual(other));
    other.setTexts(L"a", L"", L"");
    EXPECT_FALSE(distance.isEqual(other));
    EXPECT_FALSE(distance.isEqual(CDistance(c_first, c_second, 121.)));
    // A horizontal distance is a distance, too.
    EXPECT_TRUE(distance.isEqual(CHorizontalDistance(c_first, c_second, 120.)));
    EXPECT_FALSE(CHorizontalDistance(c_first, c_second, 120.).isEqual(distance));
}

TEST(ProfileItems, LeadToPointsAndBack)
{
    const MbArc circle({10, 20}, 5), arc({0, 0}, 10, 0, std::numbers::pi, 1);
    EXPECT_EQ(getArcPoint(&circle, e_CirclePoint90), MbCartPoint(10, 25));
    // A full circle has no middle, while the upper half circle has one at (0, 10). In turn the
    // half circle does not offer the point at 0 degrees, although it starts there.
    EXPECT_EQ(getArcPoint(&circle, e_ArcMiddlePoint), std::nullopt);
    EXPECT_EQ(getArcPoint(&arc, e_ArcMiddlePoint), MbCartPoint(0, 10));
    EXPECT_EQ(getArcPoint(&arc, e_CirclePoint0), std::nullopt);
    EXPECT_EQ(getArcItemKind(&circle, {5, 20}, false), e_CirclePoint180);
    EXPECT_EQ(getArcItemKind(&circle, {10, 20}, true), e_NoItem);

    const auto rectangle = aecmath::createRectContour({0, 0, 100, 50});
    ConstraintShapeItem item;
    // (100, 25) is halfway up the right side, segment 1. An empty list of kinds allows the middle,
    // while a list with start points only finds nothing at the same place.
    EXPECT_TRUE(findContourPointItem(rectangle.get(), {100, 25}, item, {}, false));
    EXPECT_EQ(item, (ConstraintShapeItem{0, 1, e_LineMiddlePoint}));
    const std::uint32_t onlyStarts[] = {e_StartPoint};
    EXPECT_FALSE(findContourPointItem(rectangle.get(), {100, 25}, item, onlyStarts, false));
    const MbePlaneType lines[] = {pt_LineSegment};
    EXPECT_TRUE(findContourSegmentItem(rectangle.get(), {70, 50}, lines, item));
    EXPECT_EQ(item, (ConstraintShapeItem{0, 2, e_Curve}));
}

TEST(ProfileItems, AreVisitedContourByContour)
{
    const auto square = aecmath::createRectContour({0, 0, 10, 10});
    const CUserDefinedSectionProfile profile({square, square}, {new MbContour(new MbArc(3))});
    int count = 0;
    for (CUserDefinedSectionProfileIterator i(profile); !i.isAtEnd(); ++i)
        ++count;
    // 4 + 4 + 1: the same square counts twice, then comes the circle.
    EXPECT_EQ(count, 9);
    // The reference only picks the contour: the circle has no segment 5, and the visit starts at
    // segment 0 all the same. An empty list visits nothing, unlike no list at all.
    CUserDefinedSectionProfileIterator only(profile, {{1, 0, 5, 5}});
    EXPECT_EQ((*only).second, (ProfileItemRef{1, 0, 0, e_Curve}));
    EXPECT_EQ(++only, CUserDefinedSectionProfileIterator::end(profile));
    EXPECT_TRUE(CUserDefinedSectionProfileIterator(profile, {}).isAtEnd());
}

TEST(LogicConstraintShape, ListsItsItemsInAnyOrder)
{
    using drawing::CLogicConstraintShape;
    const ConstraintShapeItem a{5, 0, 2}, b{6, 1, 0};
    const MbCartPoint p(1, 2), q(3, 4);
    const auto make = [](std::vector<ConstraintShapeItem> items, std::vector<MbCartPoint> positions) {
        CLogicConstraintShape shape{ObjectHost{}};
        shape.setItems(items);
        shape.setPositions(std::move(positions));
        return shape;
    };
    const CLogicConstraintShape shape = make({a, b}, {p, q});
    // Items and positions are compared in pairs, so both lists may be reordered together but not
    // one alone. A missing position counts as p again, which makes {p} equal to {p, p}.
    EXPECT_TRUE(shape.isEqual(make({b, a}, {q, p})));
    EXPECT_FALSE(shape.isEqual(make({a, b}, {q, p})));
    EXPECT_TRUE(make({a, b}, {p}).isEqual(make({a, b}, {p, p})));
    EXPECT_TRUE(shape.isEqualIgnoringIds(*shape.cloneData()));

    drawing::CShapeStorage storage;
    CTransaction model(storage, {});
    const std::uint32_t id = model.create(shape.clone());
    // The set names the object of a but not that of b, which is enough with false and not with
    // true.
    EXPECT_EQ(drawing::findConstraintShapes(model, CItemIdSet{5}, false), CItemIdSet{id});
    EXPECT_TRUE(drawing::findConstraintShapes(model, CItemIdSet{5}, true).empty());

    CLogicConstraintShape moved = shape;
    // Ids that are not in the map stay as they are, here 6.
    moved.remapIds({{5, 9}});
    EXPECT_EQ(moved.getItems()[0].objectId, 9u);
    EXPECT_EQ(moved.getItems()[1].objectId, 6u);
}
