/*
 * Runs the section profile solver on small sketches and checks the outline it leaves behind. The
 * solver is bound to one profile: constraints are set on that profile, a solve or a drag changes
 * its contours, and the tests read size, area and angles back from it. Constraints refer to
 * segments by their place in a contour, and are themselves reported by their index in the
 * profile's list. Contours stay as the last call left them, so the steps within a test may build
 * on each other.
 */
#include "model/profiles/SectionProfileSolver.h"

#include "aecmath/Contours.h"
#include "kernel/Arc.h"
#include "kernel/Line.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionProfileConstraintAngleCalculator.h"
#include "model/profiles/SectionProfileConstraints.h"
#include "model/profiles/SectionProfileExpressionsCalculator.h"
#include "model/profiles/UserDefinedSectionProfile.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;
using namespace aec::constraint;

namespace {

using Indices = CSectionProfileSolver::Indices;

ProfileItemRef outer(std::uint64_t segment, eProfileItemKind kind = e_Curve)
{
    return {0, 0, segment, kind};
}

template <class Kind, class... Arguments>
std::shared_ptr<Kind> make(const Arguments&... arguments)
{
    return std::make_shared<Kind>(arguments...);
}

// Returns the dimension it was given, changed in place. Without an expression it keeps the value
// it was made with; with one, the value is worked out from the dimensions named there.
std::shared_ptr<CDimension> named(std::shared_ptr<CDimension> dimension, const std::wstring& name,
                                  const std::wstring& expression = {})
{
    dimension->setTexts(name, {}, expression);
    return dimension;
}

template <class Desc>
std::shared_ptr<CAbstractSectionProfile> drawn()
{
    return std::make_shared<CParametrizedSectionProfile<Desc>>();
}

// A drawn rectangle, 100 by 50. Its sides run from the lower left corner along the bottom.
class SectionProfileSolver : public testing::Test
{
protected:
    CUserDefinedSectionProfile profile{{aecmath::createRectContour({0, 0, 100, 50})}, {}};
    // Bound to the profile above and so declared after it, since members are constructed in the
    // order of declaration.
    CSectionProfileSolver solver{profile};
    // These take the indices 0 to 3, so what constrain adds begins at index 4, or at 0 when they
    // are left out.
    CUserDefinedSectionProfile::Constraints upright{make<CHorizontality>(outer(0)), make<CVerticality>(outer(1)),
                                                    make<CHorizontality>(outer(2)), make<CVerticality>(outer(3))};

    // Replaces the whole list of constraints but leaves the contours alone, so a size reached by
    // an earlier solve is still there.
    void constrain(CUserDefinedSectionProfile::Constraints more, bool isUpright = true)
    {
        CUserDefinedSectionProfile::Constraints all = isUpright ? upright : CUserDefinedSectionProfile::Constraints();
        all.insert(all.end(), more.begin(), more.end());
        profile.setConstraints(all);
    }
    void expectSize(double width, double height, double accuracy = 1e-7)
    {
        EXPECT_NEAR(profile.getSize().width, width, accuracy);
        EXPECT_NEAR(profile.getSize().height, height, accuracy);
    }
    std::shared_ptr<CDimension> width(double value) const
    {
        return make<CHorizontalDistance>(outer(0, e_StartPoint), outer(1, e_StartPoint), value);
    }
    std::shared_ptr<CDimension> height(double value) const
    {
        return make<CVerticalDistance>(outer(1, e_StartPoint), outer(2, e_StartPoint), value);
    }
};

} // namespace

TEST_F(SectionProfileSolver, FollowsADimension)
{
    constrain({width(120)});
    // Judges the drawing as it stands, before any solving: it is 100 wide and not 120.
    EXPECT_EQ(solver.getUnsatisfiedConstraints(), Indices{4});
    ASSERT_TRUE(solver.solve());
    expectSize(120, 50);
    EXPECT_EQ(solver.getUnsatisfiedConstraints(), Indices{});
    EXPECT_TRUE(profile.getDependentConstraintIndices().empty());
}

TEST_F(SectionProfileSolver, ReportsWhatIsSaidTwice)
{
    // The repeated constraint is reported by its own index 4, not by the 0 it repeats, and does
    // not keep the solver from succeeding.
    constrain({make<CHorizontality>(outer(0)), width(120)});
    ASSERT_TRUE(solver.solve());
    EXPECT_EQ(profile.getDependentConstraintIndices(), Indices{4});
}

TEST_F(SectionProfileSolver, AContradictionIsNamedAndChangesNothing)
{
    constrain({width(100), width(120)});
    EXPECT_FALSE(solver.solve());
    expectSize(100, 50);
    // The drawing is still 100 wide, so the dimension at index 4 holds and only the 120 at index 5
    // does not.
    EXPECT_EQ(solver.getUnsatisfiedConstraints(), Indices{5});
}

// Flanges of 60 to either side of a web don't fit into a width of 100.
TEST_F(SectionProfileSolver, DoesNotTearASection)
{
    profile.setContours({aecmath::createIShapeContour({100, 200, 6, 9, 0})}, {});
    const double area = profile.getArea();
    ConstraintInferenceOptions options;
    options.contours = {outer(0)};
    solver.inferConstraints(options);
    // Inference adds to the profile's own list, so the list is read back before the two dimensions
    // are appended; setting only those two would drop what was inferred.
    auto constraints = profile.getConstraints();
    constraints.push_back(make<CHorizontalDistance>(outer(11, e_StartPoint), outer(0, e_StartPoint), 100.));
    constraints.push_back(make<CHorizontalDistance>(outer(2, e_StartPoint), outer(1, e_StartPoint), 60.));
    profile.setConstraints(constraints);
    EXPECT_FALSE(solver.solve());
    // Compared exactly: after a failure the contour must be untouched, not just close.
    EXPECT_EQ(profile.getArea(), area);
}

// A dimension has the value of the arc that is drawn for it, and bends the corner to it.
TEST_F(SectionProfileSolver, SetsTheAngleOfACornerWhicheverWayItsSidesRun)
{
    for (const double degrees : {75., 90., 120., 150.})
        for (const bool isClockwise : {false, true}) {
            const auto contour = aecmath::createRectContour({0, 0, 100, 50});
            if (isClockwise)
                contour->Inverse();
            profile.setContours({contour}, {});
            // The upright constraints stay out, because they would hold the corner at 90.
            constrain({make<CAngularDimension>(outer(0), outer(1), degrees)}, false);
            ASSERT_TRUE(solver.solve()) << degrees;
            const MbContour& solved = *profile.getContours(false)[0];
            CSectionProfileConstraintAngleCalculator corner;
            ASSERT_TRUE(corner.calculate(solved.GetSegment(0).get(), solved.GetSegment(1).get()));
            // The scalar product of two unit directions is the cosine of the angle between them,
            // -0.5 for 120. The sense checked below shows that the outline still runs the way it
            // did.
            const double drawn = std::acos(corner.getDirection(0) * corner.getDirection(1));
            EXPECT_NEAR(drawn * 180 / std::numbers::pi, degrees, 1e-6);
            EXPECT_EQ(solved.GetSense(), isClockwise ? -1 : 1);
        }
}

TEST_F(SectionProfileSolver, RefusesWhatNamesNoItem)
{
    // In turn: a point where a curve is needed, segment 7 of a contour with four, a radius on a
    // straight side, an angle between parallel sides, a straight angle, and the centre of a line.
    // Each is tried without the others, so that each must be refused on its own account.
    const std::shared_ptr<CConstraint> cases[] = {make<CHorizontality>(outer(0, e_StartPoint)),
                                                  make<CHorizontality>(outer(7)),
                                                  make<CRadiusDimension>(outer(0), 5.),
                                                  make<CAngularDimension>(outer(0), outer(2), 30.),
                                                  make<CAngularDimension>(outer(0), outer(1), 180.),
                                                  make<CFixation>(outer(0, e_CentrePoint))};
    for (const auto& constraint : cases) {
        constrain({constraint});
        EXPECT_FALSE(solver.solve()) << constraint->getType();
        // No value at all means that the constraints could not be judged; an empty list would mean
        // that all of them are met.
        EXPECT_EQ(solver.getUnsatisfiedConstraints(), std::nullopt);
    }
}

TEST_F(SectionProfileSolver, DragsCornersAndSides)
{
    constrain({width(100)});
    // Only the width is fixed, so the top can follow the corner from (100, 50) to (100, 80). The
    // size is compared less strictly than after a plain solve.
    ASSERT_TRUE(solver.dragItem(outer(2, e_StartPoint), {100, 80}));
    expectSize(100, 80, 1e-4);

    // The side goes along, as long as it was and as it lay.
    constrain({}, false);
    // The rectangle is 80 high since the first drag, and that is the length the side has to keep.
    // Its middle goes from (100, 40) to (150, 60).
    ASSERT_TRUE(solver.dragItem(outer(1, e_LineMiddlePoint), {150, 60}));
    const MbCurve& side = *profile.getContours(false)[0]->GetSegment(1);
    EXPECT_NEAR(side.GetMiddlePoint().DistanceToPoint({150, 60}), 0, 1e-5);
    EXPECT_NEAR(side.GetMetricLength(), 80, 1e-4);
    EXPECT_NEAR(side.Tangent(0.5).x, 0, 1e-7);
    EXPECT_FALSE(solver.dragItem(outer(9, e_StartPoint), {0, 0}));
}

TEST_F(SectionProfileSolver, KeepsAFixedCorner)
{
    constrain({width(160)});
    // The corner has to stay at (100, 50), so the extra 60 must come from the left side.
    ASSERT_TRUE(solver.solveWithFixedItem(outer(2, e_StartPoint)));
    EXPECT_EQ(profile.getContours(false)[0]->GetBegSegmentPoint(2), MbCartPoint(100, 50));
    expectSize(160, 50);
}

// Two lines and two half circles: a slot, with a round hole in it.
TEST_F(SectionProfileSolver, SolvesArcsAndCircles)
{
    const SPtr<MbContour> slot = new MbContour;
    slot->SegmentsAdd(new MbLineSegment({0, 0}, {100, 0}));
    slot->SegmentsAdd(new MbArc(MbCartPoint(100, 20), {100, 0}, {100, 40}, 1));
    slot->SegmentsAdd(new MbLineSegment({100, 40}, {0, 40}));
    slot->SegmentsAdd(new MbArc(MbCartPoint(0, 20), {0, 40}, {0, 0}, 1));
    profile.setContours({slot}, {new MbContour(new MbArc(MbCartPoint(50, 20), 10))});
    const ProfileItemRef hole{1, 0, 0, e_Curve};
    profile.setConstraints({make<CHorizontality>(outer(0)), make<CParallelity>(outer(0), outer(2)),
                            make<CTangency>(outer(0), outer(1)), make<CTangency>(outer(1), outer(2)),
                            make<CTangency>(outer(2), outer(3)), make<CTangency>(outer(3), outer(0)),
                            make<CRadiusDimension>(outer(1), 30.), make<CDiameterDimension>(hole, 25.),
                            make<CDistance>(outer(1, e_CentrePoint), outer(3, e_CentrePoint), 140.)});
    ASSERT_TRUE(solver.solve());
    // 140 between the centres and a radius of 30 at each end make 200 by 60. Only the right arc
    // has a radius of its own; the left one gets 30 through its tangency to the parallel lines.
    expectSize(200, 60);
    EXPECT_NEAR(profile.getArea(), 140 * 60 + std::numbers::pi * (30 * 30 - 12.5 * 12.5), 1e-4);
    // A full circle has no start point to hold, but it has a centre, and no constraint ties the
    // hole to the slot.
    EXPECT_FALSE(solver.solveWithFixedItem(hole.with(e_StartPoint)));
    EXPECT_TRUE(solver.dragItem(hole.with(e_CentrePoint), {60, 30}));
}

// A plate with a round top.
TEST_F(SectionProfileSolver, KnowsTheMiddleOfAnArc)
{
    const SPtr<MbContour> plate =
        MbContour::Polyline(std::vector<MbCartPoint>{{0, 100}, {0, 0}, {100, 0}, {100, 100}}, false);
    // The arc closes the outline over the top. Its middle is (50, 150), 50 to the right of the
    // left side, where 60 is asked for.
    plate->SegmentsAdd(new MbArc(MbCartPoint(50, 100), {100, 100}, {0, 100}, 1));
    profile.setContours({plate}, {});
    profile.setConstraints({make<CVerticality>(outer(0)), make<CHorizontality>(outer(1)), make<CVerticality>(outer(2)),
                            make<CHorizontalDistance>(outer(1, e_StartPoint), outer(3, e_ArcMiddlePoint), 60.)});
    ASSERT_TRUE(solver.solve());
    EXPECT_EQ(solver.getUnsatisfiedConstraints(), Indices{});
}

TEST_F(SectionProfileSolver, InfersWhatTheDrawingShows)
{
    constrain({}, false);
    // Without a named contour nothing is inferred. The reference to segment 0 below stands for its
    // whole contour, as all four sides get a constraint.
    EXPECT_TRUE(solver.inferConstraints({}).empty());

    ConstraintInferenceOptions options;
    options.contours = {outer(0)};
    const Indices added = solver.inferConstraints(options);
    std::map<std::uint32_t, int> kinds;
    for (const std::size_t index : added)
        ++kinds[profile.getConstraints().at(index)->getType()];
    // Four upright sides. Whatever else is true follows from them, but for middles in line with nothing else.
    EXPECT_EQ(kinds, (std::map<std::uint32_t, int>{{7, 2}, {8, 2}}));
    // What the profile already has is not added again. Once existing constraints are ignored, the
    // four sides come a second time, after the five set below, as 5 to 8.
    EXPECT_TRUE(solver.inferConstraints(options).empty());

    constrain({width(100)});
    options.ignoreExistingConstraints = true;
    EXPECT_EQ(solver.inferConstraints(options), (Indices{5, 6, 7, 8}));
}

TEST_F(SectionProfileSolver, ExpressionsMayComeInAnyOrder)
{
    // The height at index 4 names a width that comes after it: 120 / 2 + 5 is 65, which replaces
    // the 1 it was made with. Only the width, which has a name and no expression, counts as a
    // parameter.
    constrain({named(height(1), L"Höhe", L"ширина / 2 + 5"), named(width(120), L"ширина")});
    const auto parameters = profile.getParameterIds();
    ASSERT_EQ(parameters, std::vector<Guid>{profile.getConstraints()[5]->getId()});
    ASSERT_TRUE(solver.solve());
    expectSize(120, 65);
    double value = 0;
    EXPECT_TRUE(profile.getParameterValue(parameters[0], value));
    EXPECT_EQ(value, 120);

    // One that never got a value keeps nobody from theirs, but for those that name it.
    constrain({named(make<CHorizontalDistance>(), L"n"), named(make<CVerticalDistance>(), L"m", L"n + 1"),
               named(width(130), L"w")});
    EXPECT_TRUE(solver.solve());
    // The 65 is left from the solve before, since no height of the rectangle is set now.
    expectSize(130, 65);
    // n has no value and m has an expression, so w is the only parameter.
    EXPECT_EQ(profile.getParameterIds().size(), 1u);
}

TEST_F(SectionProfileSolver, FindsFaultsInExpressions)
{
    SectionProfileExpressionsCalculator calculator(profile);
    constrain({named(width(1), L"a", L"b + 1"), named(height(2), L"b", L"a"), named(height(3), L"c", L"a"),
               named(height(4), L"d")},
              false);
    EXPECT_FALSE(calculator.calculate(true));
    // a needs b and b needs a. c only hangs on the ring and is not part of it, though it stands
    // among the dependent dimensions, each listed with the indices of those it names.
    EXPECT_EQ(calculator.getRing(), (std::vector<std::wstring>{L"a", L"b"}));
    EXPECT_EQ(calculator.getDependentDimensions(), (std::map<std::size_t, Indices>{{0, {1}}, {1, {0}}, {2, {0}}}));
    EXPECT_TRUE(calculator.getIndependentDimensions().empty());

    constrain({named(width(1), L"a", L"2 *"), named(width(7), L"b"), named(width(1), L"c", L"x")}, false);
    EXPECT_FALSE(calculator.calculate(true));
    // The first breaks off after the operator, and x in the third is not the name of a dimension.
    EXPECT_EQ(calculator.getInvalidDimensions(), (Indices{0, 2}));

    constrain({named(width(5), L"a", L"1 / (b - 7)"), named(width(7), L"b")}, false);
    EXPECT_FALSE(calculator.calculate(true));
    // With b at 7 this divides by zero. The dimension is reported and keeps its 5.
    EXPECT_EQ(calculator.getInvalidDimensions(), Indices{0});
    EXPECT_EQ(std::dynamic_pointer_cast<CDimension>(profile.getConstraints()[0])->getValue(), 5);
}

// The parametrized kinds, drawn again as sketches: what their outlines show holds them together when a side grows.
TEST_F(SectionProfileSolver, HoldsEveryParametrizedKindTogether)
{
    using namespace aecmath;
    const std::shared_ptr<CAbstractSectionProfile> kinds[] = {drawn<ProfileRectangleDesc>(),
                                                              drawn<ProfileEllipseDesc>(),
                                                              drawn<ProfileTShapeDesc>(),
                                                              drawn<ProfileIShapeDesc>(),
                                                              drawn<ProfileLShapeDesc>(),
                                                              drawn<ProfileUShapeDesc>(),
                                                              drawn<ProfileTrapeziumShapeDesc>(),
                                                              drawn<ProfileTriangleShapeDesc>(),
                                                              drawn<ProfileOneBevelGussetPlateDesc>(),
                                                              drawn<ProfileTwoBevelGussetPlateDesc>(),
                                                              drawn<ProfileFourBevelGussetPlateDesc>()};
    for (const auto& kind : kinds) {
        const int type = int(kind->getProfileType());
        std::vector<SPtr<MbRegion>> regions;
        // The regions of a kind are const and solving changes contours, so the profile gets
        // copies.
        for (const SPtr<const MbRegion>& region : kind->getRegions())
            regions.push_back(new MbRegion(*region));
        profile.setContoursFromRegions(regions);
        // Clears what was set for the kind before, which refers to another outline.
        profile.setConstraints({});
        ConstraintInferenceOptions options;
        options.contours = {outer(0)};
        solver.inferConstraints(options);
        ASSERT_TRUE(solver.solve()) << type;
        EXPECT_NEAR(profile.getArea(), kind->getArea(), 1e-9 * kind->getArea()) << type;

        auto constraints = profile.getConstraints();
        const MbCurve& first = *profile.getContours(false)[0]->GetSegment(0);
        // A first segment with a radius grows by its radius, a straight one by its length, a tenth
        // in both cases.
        const double size = first.GetRadius() > 0 ? first.GetRadius() * 1.1 : first.GetMetricLength() * 1.1;
        if (first.GetRadius() > 0)
            constraints.push_back(make<CRadiusDimension>(outer(0), size));
        else
            constraints.push_back(make<CDistance>(outer(0, e_StartPoint), outer(1, e_StartPoint), size));
        profile.setConstraints(constraints);
        ASSERT_TRUE(solver.solve()) << type;
        EXPECT_GT(profile.getArea(), kind->getArea()) << type;
        EXPECT_EQ(solver.getUnsatisfiedConstraints(), Indices{}) << type;
    }
}

// Only the height has a dimension, and only the web gives way.
TEST_F(SectionProfileSolver, KeepsTheThicknessOfFlanges)
{
    // The two differ only in depth, 200 and 150. If the flanges had changed their thickness along
    // with it, the area would not match that of the parametrized profile.
    const aecmath::ProfileIShapeDesc before{100, 200, 6, 9, 12}, after{100, 150, 6, 9, 12};
    profile.setContours({aecmath::createIShapeContour(before)}, {});
    ConstraintInferenceOptions options;
    options.contours = {outer(0)};
    solver.inferConstraints(options);
    auto constraints = profile.getConstraints();
    constraints.push_back(make<CVerticalDistance>(outer(0, e_StartPoint), outer(7, e_StartPoint), after.Depth));
    profile.setConstraints(constraints);
    ASSERT_TRUE(solver.solve());
    EXPECT_NEAR(profile.getArea(), CParametrizedSectionProfile(after).getArea(), 1);
}
