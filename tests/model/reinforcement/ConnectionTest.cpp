/*
 * Checks how a connection keeps the ids of the elements it joins and the attributes that go with
 * its place. Elements are held as entries of one or two groups, each group a type code with a set
 * of ids; merging and removing work on these entries. The base, a curve or a point, is set
 * separately and decides which style attribute applies, so the attribute test sets it before
 * resetting the attributes.
 */
#include "model/reinforcement/Connection.h"

#include "kernel/Line3D.h"
#include "model/TestAttributes.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

constexpr TypeCode c_column = 5, c_wall = 15, c_beam = 50, c_slab = 17, c_ramp = 25;

// The host points to the attributes, so they are declared first: members are destroyed in reverse
// order, and the map outlives the host.
struct Connections : testing::Test
{
    test::TestAttributes attributes{{{eAttribute::PointConnectionReinforcementStyleId, 1},
                                     {eAttribute::CurveConnectionReinforcementStyleId, 1},
                                     {eAttribute::CurveConnectionLength, 500.}}};
    ObjectHost host{.attributeDescriptionMap = &attributes};

    CConnection make(std::vector<ConnectedElements> elements)
    {
        CConnection connection(host);
        connection.setConnectedElements(std::move(elements));
        return connection;
    }
};

ConnectedElements elements(TypeCode type, CItemIdSet ids)
{
    return {{type, std::move(ids)}, {}};
}

ConnectedElements elements(TypeCode type, CItemIdSet ids, TypeCode otherType, CItemIdSet otherIds)
{
    return {{type, std::move(ids)}, ElementGroup(otherType, std::move(otherIds))};
}

} // namespace

TEST_F(Connections, MergeWhatConnectsTheSameKinds)
{
    // Entries merge when their types match, in either order, and the first connection's order of
    // groups stays; id 2, common to both wall entries, appears once. With walls on both sides the
    // types can't tell which group belongs to which, and the entries stay apart.
    const struct
    {
        const char* what;
        ConnectedElements first, second;
        std::vector<ConnectedElements> merged;
    } cases[] = {
        {"walls", elements(c_wall, {1, 2}), elements(c_wall, {2, 3}), {elements(c_wall, {1, 2, 3})}},
        {"beams on columns, in either order",
         elements(c_beam, {1}, c_column, {2}),
         elements(c_column, {3}, c_beam, {4}),
         {elements(c_beam, {1, 4}, c_column, {2, 3})}},
        {"slabs and ramps",
         elements(c_slab, {1, 2}),
         elements(c_ramp, {3, 4}),
         {elements(c_slab, {1, 2}), elements(c_ramp, {3, 4})}},
        {"walls on walls",
         elements(c_wall, {1}, c_wall, {2}),
         elements(c_wall, {3}, c_wall, {4}),
         {elements(c_wall, {1}, c_wall, {2}), elements(c_wall, {3}, c_wall, {4})}},
    };
    for (const auto& c : cases) {
        CConnection connection = make({c.first});
        connection.mergeConnectedElements(make({c.second}));
        EXPECT_EQ(connection.getConnectedElements(), c.merged) << c.what;
        // The parents are the union of both sides, whether or not the entries were merged.
        EXPECT_EQ(connection.getParentIds(), c.first.getAllIds() | c.second.getAllIds()) << c.what;
    }
}

TEST_F(Connections, EndWithTheirElements)
{
    CConnection connection = make({elements(c_wall, {1, 2}), elements(c_beam, {3, 4, 5})});
    EXPECT_EQ(connection.getConnectionKind(), ConnectionKind::TwoGroups);
    // With false, losing the whole wall group counts, but losing a part of each group doesn't.
    // With true, {1, 3} still leaves beams 4 and 5 together, while {1, 3, 4} leaves one wall and
    // one beam.
    EXPECT_TRUE(connection.isAffectedBy({1, 2}, false));
    EXPECT_FALSE(connection.isAffectedBy({1, 3}, false));
    EXPECT_FALSE(connection.isAffectedBy({1, 3}, true)); // two beams are left
    EXPECT_TRUE(connection.isAffectedBy({1, 3, 4}, true));

    connection.removeParentIds({1});
    // Wall 2 alone no longer shapes the kind, but it remains a parent.
    EXPECT_EQ(connection.getConnectionKind(), ConnectionKind::Beams);
    EXPECT_TRUE(connection.isParent(2));
    connection.removeParentIds({3, 4});
    EXPECT_TRUE(connection.isDegenerate());
    EXPECT_THROW(CConnection(host).getParentIds(), std::runtime_error);
    EXPECT_THROW(elements(c_wall, {ReservedItemId::ItemNoName}), std::runtime_error);
}

TEST_F(Connections, HaveTheStyleOfTheirPlace)
{
    CConnection connection = make({elements(c_wall, {1, 2})});
    const SPtr<MbCurve3D> line = new MbLineSegment3D({0, 0, 0}, {0, 0, 3000});
    // The base comes before the reset: with a curve, the style set below lands in the curve
    // attribute, and the length becomes the 500 of the attribute map.
    connection.setBase(CConnectionBase(line));
    connection.resetReinforcementAttributes();
    connection.setReinforcementStyleId(4);
    EXPECT_EQ(connection.getAttribute(eAttribute::CurveConnectionReinforcementStyleId), CValue(4));
    EXPECT_EQ(connection.getCurveConnectionLength(), 500);

    CConnection heir = make({elements(c_wall, {3, 4})});
    heir.copyAttributesFrom(connection);
    EXPECT_EQ(heir.getAttributes(), connection.getAttributes());

    CConnection other(connection);
    const SPtr<MbCurve3D> back = line->Duplicate();
    // The direction of the base curve doesn't matter for equality.
    back->Inverse();
    other.setBase(CConnectionBase(back));
    EXPECT_TRUE(other.isEqual(connection));
    EXPECT_TRUE(other.isSameType(connection));
    other.setBase(CConnectionBase(MbCartPoint3D(0, 0, 0)));
    EXPECT_FALSE(other.isEqual(connection));
    // The base became a point without a new reset, so the style can't be read.
    EXPECT_THROW(other.getReinforcementStyleId(), std::runtime_error);
    // The distance is squared: 3^2 + 4^2 = 25, though the points lie 5 apart.
    EXPECT_EQ(CConnectionBase(MbCartPoint3D(3, 0, 0)).distance(CConnectionBase(MbCartPoint3D(0, 4, 0))), 25);
}
