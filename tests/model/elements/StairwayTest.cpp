/*
 * Checks stairways and ramps and the railings that stand on them or alone. Steps, angles and
 * slopes are derived from the baseline, the height and the step count, and must not be overwritten
 * by attributes copied from another object. Railings on a host find their baseline through the
 * host's id, the name of a segment and a side, so the hosts have to be created in the model first.
 * Lengths are in millimetres.
 */
#include "model/elements/Stairway.h"
#include "aecmath/Precise.h"
#include "kernel/Contour.h"
#include "model/TestAttributes.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/RailingByObjectBaselineGetter.h"
#include "model/elements/Ramp.h"
#include "model/elements/StairwayDescriptor.h"
#include "model/elements/StairwayGabaritCalculator.h"
#include "model/storage/ShapeStorage.h"
#include "model/storage/Transaction.h"

#include <gtest/gtest.h>

using namespace aec;
using namespace aec::drawing;

namespace {

struct Stairs : testing::Test
{
    // The defaults with which new objects start. The 0 for step length, step height, flight angle
    // and slope are placeholders, as the objects work these values out themselves.
    test::TestAttributes attributes{{{eAttribute::StairwayAlignment, 1},
                                     {eAttribute::StairwayHeight, 3000.},
                                     {eAttribute::StairwayWidth, 1000.},
                                     {eAttribute::StairwayStepCount, 15},
                                     {eAttribute::StairwayForm, 1},
                                     {eAttribute::StairwayThickness, 150.},
                                     {eAttribute::StairwayStepLength, 0.},
                                     {eAttribute::StairwayStepHeight, 0.},
                                     {eAttribute::StairwayFlightAngle, 0.},
                                     {eAttribute::StairwayElevation, 0.},
                                     {eAttribute::StairwayBaselineOffset, 0.},
                                     {eAttribute::StairwayLevelId, 100000u},
                                     {eAttribute::StairwayMaterial, 1},
                                     {eAttribute::StairwayMark, L""},
                                     {eAttribute::RampAlignment, 0},
                                     {eAttribute::RampHeight, 500.},
                                     {eAttribute::RampWidth, 1200.},
                                     {eAttribute::RampSlope, 0.},
                                     {eAttribute::RampStyle, 1},
                                     {eAttribute::RampThickness, 200.},
                                     {eAttribute::RampElevation, 0.},
                                     {eAttribute::RampBaselineOffset, 0.},
                                     {eAttribute::RampLevelId, 100000u},
                                     {eAttribute::RampMaterial, 1},
                                     {eAttribute::RampMark, L""},
                                     {eAttribute::RailingHeight, 900.},
                                     {eAttribute::RailingSpacing, 300.},
                                     {eAttribute::RailingOffset, 50.},
                                     {eAttribute::RailingElevation, 100.},
                                     {eAttribute::RailingLevelId, 100000u},
                                     {eAttribute::RailingMark, L""}}};
    // Keeps the address of the map above, so attributes must be declared first and outlive the
    // host. The same goes for storage and model below.
    ObjectHost host{.attributeDescriptionMap = &attributes};
    CShapeStorage storage;
    CTransaction model{storage, {}};

    std::unique_ptr<CStairway> makeStairway(const std::vector<MbCartPoint>& points) const
    {
        auto stairway = std::make_unique<CStairway>(host);
        const SPtr<MbContour> line = MbContour::Polyline(points, false);
        std::vector<std::uint32_t> names;
        // Segments are named 10, 20 and so on, so a name can't be mistaken for an index in the
        // tests.
        for (size_t i = 1; i < points.size(); ++i)
            names.push_back(10 * i);
        line->SetSegmentsNames(names);
        stairway->setGlobalBaseline(aecmath::CElement2D(line));
        return stairway;
    }
};

} // namespace

TEST_F(Stairs, KeepTheirStepsInLine)
{
    CStairway stairway(host);
    EXPECT_EQ(stairway.getStepLength(), 0);
    // Without a baseline the steps have no length and the flight goes straight up. The height of a
    // step is known already: 3000 / 15 = 200.
    EXPECT_EQ(stairway.getFlightAngle(), 90);
    EXPECT_EQ(stairway.getStepHeight(), 200);
    EXPECT_TRUE(stairway.isDegenerate());
    // makeStairway hands over even a single flight as a contour. This bare segment is refused by
    // an exception and not just marked as degenerate.
    EXPECT_THROW(stairway.setGlobalBaseline(aecmath::LineSegment({0, 0}, {1, 0})), std::runtime_error);

    stairway = *makeStairway({{0, 0}, {4500, 0}});
    stairway.setStepCount(10);
    EXPECT_NEAR(stairway.getStepHeight(), 300, 1e-9);
    EXPECT_NEAR(stairway.getStepLength(), 450, 1e-9);
    // The angle whose tangent is 300 / 450.
    EXPECT_NEAR(stairway.getFlightAngle(), 33.690, 1e-3);
    EXPECT_FALSE(stairway.isDegenerate());
    // A count of 0 is accepted, and the stairway becomes degenerate instead of throwing.
    stairway.setStepCount(0);
    EXPECT_TRUE(stairway.isDegenerate());

    // Round a corner to the left, the middle is shorter when the baseline runs on the right edge.
    const auto turning = makeStairway({{0, 0}, {3000, 0}, {3000, 3000}});
    turning->setAlignment(2);
    // The middle line lies 500 to the left of the baseline, which shortens both legs from 3000 to
    // 2500.
    EXPECT_NEAR(turning->getStepLength(), 5000. / 15, 1e-9);
    EXPECT_EQ(turning->getSegmentIndexByName(20), 1u);
    EXPECT_FALSE(turning->getSegmentIndexByName(7));

    turning->setAttributes(makeStairway({{0, 0}, {4500, 0}})->getAttributes());
    // The attributes bring alignment 1, which puts the middle back on the baseline of 3000 + 3000.
    // The step length of 4500 / 15 = 300 that comes with them must not be taken over.
    EXPECT_NEAR(turning->getStepLength(), 6000. / 15, 1e-9);
}

TEST_F(Stairs, HaveOneDescriptorForOneShape)
{
    const std::uint32_t first = model.create(makeStairway({{0, 0}, {4500, 0}}));
    // As long as the first one, but turned by a quarter and moved by 100. A descriptor leaves the
    // place out, so that equal stairways can share one shape.
    const std::uint32_t moved = model.create(makeStairway({{100, 0}, {100, 4500}}));
    const std::uint32_t longer = model.create(makeStairway({{0, 0}, {4600, 0}}));
    const auto descriptor = createDescriptor(first, model);
    EXPECT_EQ(*descriptor, *createDescriptor(moved, model));
    EXPECT_FALSE(*descriptor == *createDescriptor(longer, model));
    const MbMatrix3D matrix = getTransitionMatrix(*descriptor, *createDescriptor(moved, model));
    // The matrix leads from the first to the second: the far end on the X axis lands at the end of
    // the moved baseline, and the height of 7 is kept.
    EXPECT_TRUE((MbCartPoint3D(4500, 0, 7) * matrix).IsSame({100, 4500, 7}, 1e-6));
    EXPECT_THROW(createDescriptor(12345, model), std::runtime_error);
}

TEST_F(Stairs, GoRoundInnerCornersInArcs)
{
    const auto stairway = makeStairway({{0, 0}, {3000, 0}, {3000, 3000}});
    aecmath::CSidesChain chain = stairway->getSidesChain();
    // The rounded centre line below expects its turn among the linked ones, so the sides are
    // linked before it is made.
    chain.link();
    const RoundedCenterline line = createRoundedCenterline(chain, stairway->getWidth());
    ASSERT_EQ(line.linkedTurns.size() + line.unlinkedTurns.size(), 1u);
    // A quarter circle round the inner corner with half the width as its radius. It takes 500 off
    // both legs, which leaves 2500 of the first.
    EXPECT_NEAR(line.linkedTurns.at(0)->GetMetricLength(), 500 * 1.5707963, 1e-3);
    ASSERT_EQ(line.pieces.size(), 2u);
    EXPECT_NEAR(line.pieces[0]->GetMetricLength(), 2500, 1e-6);

    const StairwayGabarit box = calculateStairwayGabarit(*stairway, {});
    // Half the width is added beside the line, to -500 and 3500, but nothing at its ends, which
    // stay at 0 and 3000.
    EXPECT_TRUE(aecmath::isEqual(box.outline, {0, -500, 3500, 3000}));
    EXPECT_TRUE(aecmath::isEqual(box.full, box.outline));
}

TEST_F(Stairs, CarryRailingsInsideTheirEdges)
{
    const std::uint32_t stair = model.create(makeStairway({{0, 0}, {4500, 0}}));
    auto sloped = std::make_unique<CRamp>(host);
    sloped->setGlobalBaseline(aecmath::LineSegment({0, 0}, {6000, 0}));
    // The angle whose tangent is 500 / 6000. The slope of 0 in the attributes copied next must not
    // replace it.
    EXPECT_NEAR(sloped->getSlope(), 4.7636, 1e-4);
    sloped->setAttributes(CRamp(host).getAttributes());
    EXPECT_NEAR(sloped->getSlope(), 4.7636, 1e-4);
    const std::uint32_t ramp = model.create(std::move(sloped));

    const struct
    {
        // Host id, name of the segment and side, where 0 is the left edge, 1 the middle and 2 the
        // right edge. A ramp is addressed with -1 as the name.
        RailingHostReference reference;
        // The offset goes inwards from an edge. The stairway is centred and has edges at 500 and
        // -500, so 50 gives 450 and -450. The ramp lies right of its baseline, from 0 to -1200,
        // which gives -50 and -1150.
        double offset, y;
    } cases[] = {{{stair, 10, 0}, 50, 450}, {{stair, 10, 1}, 0, 0},   {{stair, 10, 2}, 50, -450},
                 {{ramp, -1, 0}, 50, -50},  {{ramp, -1, 1}, 0, -600}, {{ramp, -1, 2}, 50, -1150}};
    for (const auto& [reference, offset, y] : cases)
        EXPECT_NEAR(getRailingByObjectBaseline(reference, offset, model).beginPoint().y, y, 1e-6) << y;
    // A segment that isn't there leaves the railing without a baseline, while a host that isn't
    // there is an error.
    EXPECT_TRUE(getRailingByObjectBaseline({stair, 99, 0}, 50, model).isEmpty());
    // From an edge of a ramp 1200 wide, 600 reaches the middle, and no room is left inside.
    EXPECT_TRUE(getRailingByObjectBaseline({ramp, -1, 0}, 600, model).isEmpty());
    EXPECT_THROW(getRailingByObjectBaseline({12345, -1, 0}, 0, model), std::runtime_error);
}

TEST_F(Stairs, HaveRailingsOfAGivenHeight)
{
    // Wraps CRailingByObject in CShapeClass and takes over its constructors, so that the test can
    // create railings with a height and an offset of their own.
    struct Railing : CShapeClass<Railing, CRailingByObject, ShapeTypes::RailingByObject>
    {
        using CShapeClass::CShapeClass;
    };
    Railing usual(host), high(host, 1100, 80);
    EXPECT_EQ(usual.getHeight(), 900);
    EXPECT_EQ(high.getHeight(), 1100);
    EXPECT_EQ(high.getOffset(), 0); // on the centre line
    // The side of the reference decides here: 2 is an edge, so the offset of 80 applies. No object
    // 7 has to exist for that.
    high.setHostReference({7, 10, 2});
    EXPECT_EQ(high.getOffset(), 80);
    high.setMark(L"R1");
    EXPECT_TRUE(high.isEqualData(*high.cloneData()));
}

TEST_F(Stairs, HaveRailingsWithRoomBetweenPosts)
{
    const aecmath::CElement2D line = aecmath::LineSegment({0, 0}, {1000, 0});
    // Posts stand at both ends and at the spacing between them. For 300 on a length of 1000 that
    // is 0, 300, 600 and 1000, as 900 is dropped. A spacing of 40 is too narrow and leaves the two
    // ends.
    const auto countPosts = [&](double spacing) { return calculatePostParameters(line, spacing).size(); };
    EXPECT_EQ(countPosts(300), 4u); // the next one would stand 100 before the end
    EXPECT_EQ(countPosts(250), 5u);
    EXPECT_EQ(countPosts(40), 2u);
    EXPECT_EQ(countPosts(1000), 2u);
    EXPECT_TRUE(calculatePostParameters({}, 300).empty());

    CRailing railing(host);
    railing.setGlobalBaseline(aecmath::LineSegment({0, 0}, {90000, 0}));
    railing.setPlacement(MbPlacement3D(MbCartPoint3D(0, 0, 3000)));
    EXPECT_FALSE(railing.isDegenerate());
    railing.setSpacing(100);
    // At 300 the line takes about 300 posts, at 100 about 900, which is too many for a valid
    // railing.
    EXPECT_TRUE(railing.isDegenerate());
    EXPECT_FALSE(railing.canSetAttributes({{eAttribute::RailingSpacing, 40.}}));
    EXPECT_TRUE(railing.canSetAttributes({{eAttribute::RailingSpacing, 40.5}}));
    // The placement at 3000, the elevation of 100 and the height of 900 add up to 4000, and the
    // extent begins 50 below that.
    EXPECT_NEAR(railing.getVerticalExtent().min, 3950, 1e-6); // of its rail
}
