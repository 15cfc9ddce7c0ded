/*
 * Checks how wall openings are tied to the walls they cut through and what becomes of them when
 * those walls are edited, moved, disconnected or removed. The fixture joins two walls at a corner,
 * and addHole only places an opening: the links between it and its walls are written by
 * validateAfterChange, so tests that rely on owned ids call that first. Changes go through the
 * model by id, and results are read back from owned ids, base data or bounding boxes.
 */
#include "model/openings/WallOpenings.h"

#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "model/AllowingValidator.h"
#include "model/BuildingTest.h"
#include "model/activities/GabaritCalculator.h"
#include "model/activities/ShapesMover.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/openings/HoleInfo.h"
#include "model/openings/HolePositionParamSolver.h"
#include "model/openings/Window.h"

using namespace aec;
using namespace aec::drawing;
using aecmath::LineSegment;

namespace {

// Two walls that meet at (5000, 0), and openings 1000 wide in them.
struct Openings : test::BuildingTest
{
    const std::uint32_t first = addWall(LineSegment({0, 0}, {5000, 0})),
                        second = addWall(LineSegment({5000, 0}, {5000, 4000}));

    Openings() { connectLinearShapes(all(), set({}), model); }

    // The point is the middle of the opening along its wall, and the height has to go into both
    // the placement and the base data. supportWallId names the wall but creates no ownership yet.
    std::uint32_t addHole(std::uint32_t wallId, const MbCartPoint& point, double bottom = 0)
    {
        auto hole = std::make_unique<CWindow>(host);
        hole->setAttributeAndNotify(eAttribute::WindowCuttingMode, unsigned(eCuttingMode::Along));
        hole->setPlacement(MbPlacement3D({0, 0, bottom}));
        hole->updateBaseData({.point = {point.x, point.y, bottom}, .supportWallId = wallId}, model);
        return model.create(std::move(hole));
    }
    const CWindow& hole(std::uint32_t id) const { return *shapeCast<CWindow>(model.get(id)); }
};

} // namespace

TEST_F(Openings, AreLinkedWithTheirWalls)
{
    // The corner opening has 500 in each wall. The other two cannot stand: one begins at a height
    // of 3000, the other lies 4000 beyond the end of the wall and has its base data emptied as
    // well.
    const std::uint32_t corner = addHole(first, {5000, 0}), high = addHole(first, {1000, 0}, 3000),
                        lost = addHole(first, {9000, 0}, 3000);
    shapeCast<CWindow>(model.getForModify(lost))->setBaseData({});
    // checkChanged only reports: the opening is listed as valid and still owns no wall.
    EXPECT_EQ(checkChanged({corner, high}, {}, model)->getValidObjects(), CItemIdSet({corner}));
    EXPECT_TRUE(hole(corner).getOwnedIds().empty());

    // Links are written on both sides, opening to walls and walls to opening, while the openings
    // that cannot be placed end up in no wall's owned ids.
    const auto result = validateAfterChange({first, corner, high, lost}, {second}, {}, model);
    EXPECT_EQ(result->getValidObjects(), CItemIdSet({corner}));
    EXPECT_EQ(result->getDegenerateObjects(), CItemIdSet({high, lost}));
    EXPECT_EQ(hole(corner).getOwnedIds(), CItemIdSet({first, second}));
    EXPECT_EQ(wall(first).getOwnedIds(), CItemIdSet({corner}));
    EXPECT_EQ(wall(second).getOwnedIds(), CItemIdSet({corner}));
    EXPECT_FALSE(checkChanged({corner}, {first, second}, model)->hasValidObjects());

    // The one at the corner stands in both walls, the other only in the one that stays.
    const std::uint32_t beside = addHole(second, {5000, 2000});
    validateAfterChange({beside}, {second}, {}, model);
    // Only the first wall is named, yet the corner opening is taken out of the second as well, so
    // that no half of a link is left.
    unlinkChangedHoles({first}, model);
    EXPECT_EQ(wall(second).getOwnedIds(), CItemIdSet({beside}));
    EXPECT_EQ(hole(beside).getOwnedIds(), CItemIdSet({second}));
    EXPECT_TRUE(hole(corner).getOwnedIds().empty());
}

TEST_F(Openings, FollowAChangedWall)
{
    const std::uint32_t corner = addHole(first, {5000, 0});
    validateAfterChange({corner}, {first, second}, {}, model);

    // The second wall now turns the other way.
    disconnectLinearShapes(set({second}), model);
    shapeCast<CWall>(model.getForModify(second))->setGlobalBaseline(LineSegment({5000, -4000}, {5000, 0}));
    connectLinearShapes(set({second}), set({first}), model);
    // Only walls are passed in; the opening is found through them. It still reaches 500 to either
    // side of the corner, now down the turned wall, so it ends at (5000, -500).
    const auto result = validateAfterChange({second}, {first}, {}, model);
    EXPECT_EQ(result->getValidObjects(), CItemIdSet({corner}));
    EXPECT_EQ(hole(corner).getBaseData().createFullBaseline()->GetEndPoint(), MbCartPoint(5000, -500));

    // It goes away.
    disconnectLinearShapes(set({second}), model);
    // With the joint gone the opening has only the first wall to follow. It keeps its 1000 and
    // runs straight on from 4500 to 5500, past the end of the wall.
    EXPECT_TRUE(validateReanchoringHoles({corner}, {first}, {}, model)->hasValidObjects());
    EXPECT_EQ(hole(corner).getOwnedIds(), CItemIdSet({first}));
    EXPECT_TRUE(wall(second).getOwnedIds().empty());
    EXPECT_EQ(hole(corner).getBaseData().createFullBaseline()->GetEndPoint(), MbCartPoint(5500, 0));
}

TEST_F(Openings, GoElsewhereWithTheirWalls)
{
    const std::uint32_t corner = addHole(first, {5000, 0}), own = addHole(first, {2000, 0}),
                        lost = addHole(second, {5000, 3000}), stays = addHole(second, {5000, 2000});
    validateAfterChange({corner, own, lost, stays}, {first, second}, {}, model);

    // The set holds the first wall but not the second. An opening in the set whose wall is missing
    // from it loses its base data, and the corner opening keeps just the first wall. The opening
    // that stays is reported too, although it was not passed in.
    const auto result = validateDroppingHolesOffWalls({first, corner, own, lost}, model);
    EXPECT_EQ(result->getValidObjects(), CItemIdSet({corner, own, stays}));
    EXPECT_EQ(result->getInvalidObjects(), CItemIdSet({lost}));
    EXPECT_EQ(hole(corner).getOwnedIds(), CItemIdSet({first}));
    EXPECT_TRUE(hole(lost).getBaseData().empty());
    EXPECT_EQ(wall(first).getOwnedIds(), CItemIdSet({corner, own}));
    EXPECT_EQ(wall(second).getOwnedIds(), CItemIdSet({stays}));
}

TEST_F(Openings, AreFoundAgain)
{
    const std::uint32_t id = addHole(second, {5000, 300});
    const CHolePositionParamSolver solver(model);
    const CWindow& window = hole(id); // 800 in the second wall, 200 in the first
    // Either wall alone, a point, the placement and the stored base data must all lead to the same
    // place. The point (4900, 0) is the middle of the 200 in the first wall, not of the opening.
    const HolePositionParam positions[] = {
        *solver.calculateForMovedWalls(window, {first}),
        *solver.calculateForMovedWalls(window, {second}),
        solver.calculateAtPoint(window, {4900, 0, 0}, first),
        solver.calculateFromPlacement(window),
        *solver.calculateFromBaseData(window),
    };
    for (const HolePositionParam& position : positions) {
        const std::unique_ptr<IModelObject> copy = window.clone();
        auto& again = *shapeCast<CWindow>(copy.get());
        applyHolePosition(again, position, model);
        EXPECT_TRUE(again.isEqualData(window)) << position.supportWallId << " " << position.offset;
    }
    EXPECT_FALSE(solver.calculateForMovedWalls(window, {id}));
}

TEST_F(Openings, KeepTheirPlaceAlongAChangedWall)
{
    const auto line = LineSegment({0, 0}, {5000, 0});
    const auto arc = aecmath::ArcByCenter({-3000, 0}, {0, 0}, {0, 3000}, false);
    const auto bent = [](const MbCartPoint& start, double x) {
        return aecmath::CElement2D(MbContour::Polyline(std::vector{start, MbCartPoint(x, 0), {5000, 0}}, false));
    };
    const double angle = 500. / 3000; // half the opening, as seen from the centre of the arc
    // 500 / 3000 is 1/6. With its middle there, the opening begins right at the start of the arc,
    // (-3000, 0).
    const MbCartPoint onArc(-3000 * std::cos(angle), 3000 * std::sin(angle));
    const aecmath::CElement2D circle(new MbArc(MbCartPoint(1000, 3000), 3000));
    // Twice the radius halves the angle for the same 500 of arc, which puts the start near (500.6,
    // -2979.2).
    const MbCartPoint onLarge(1000 - 6000 * std::sin(angle / 2), 3000 - 6000 * std::cos(angle / 2));
    // A straight wall shifted by 2000 at the same length carries the opening along, from 500 to
    // 2500. One that only grows or shrinks leaves it in place, even when a start at -3000 makes
    // the distance from there 3500. Drawing a wall from its other end does not turn the opening
    // round either, so its start stays at 500 and does not become 1500.
    const struct
    {
        const char* name;
        aecmath::CElement2D before, after;
        MbCartPoint start; // of the opening, which stood 1000 from the start of the wall, or 500 from that of the arc
        int alignment = 1;
    } cases[] = {
        {"slides along its own line", line, LineSegment({2000, 0}, {7000, 0}), {2500, 0}},
        {"moves aside", line, LineSegment({0, 900}, {5000, 900}), {500, 900}},
        {"turns about its start", line, LineSegment({0, 0}, {0, 5000}), {0, 500}},
        {"grows at its end", line, LineSegment({0, 0}, {9000, 0}), {500, 0}},
        {"grows at its start", line, LineSegment({-3000, 0}, {5000, 0}), {500, 0}},
        {"grows by a millimetre at its start", line, LineSegment({-1, 0}, {5000, 0}), {500, 0}},
        {"grows at both ends", line, LineSegment({-100, 0}, {6000, 0}), {500, 0}},
        {"is drawn from its other end", line, LineSegment({5000, 0}, {0, 0}), {500, 0}},
        {"is drawn from its other end, and shorter", line, LineSegment({4000, 0}, {0, 0}), {500, 0}},
        {"drawn on a face, is drawn from its other end", line, LineSegment({5000, 0}, {0, 0}), {500, 100}, 0},
        {"a round wall stays", arc, arc, {-3000, 0}},
        {"a round wall is drawn from its other end",
         arc,
         aecmath::ArcByCenter({0, 3000}, {0, 0}, {-3000, 0}, true),
         {-3000, 0}},
        {"a closed wall stays", circle, circle, {1000 - onArc.y, 3000 + onArc.x}},
        {"a closed wall loses a half",
         circle,
         aecmath::ArcByCenter({-2000, 3000}, {1000, 3000}, {4000, 3000}, true),
         {1000 - onArc.y, 3000 + onArc.x}},
        {"a closed wall grows", circle, aecmath::CElement2D(new MbArc(MbCartPoint(1000, 3000), 6000)), onLarge},
        {"another leg grows", bent({0, -2000}, 0), bent({0, -3000}, 0), {500, 0}},
        {"a corner moves", bent({0, -2000}, 0), bent({-1000, -2000}, -1000), {500, 0}},
        {"loses a leg", bent({0, -2000}, 0), line, {500, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const std::uint32_t id = addWall(c.before);
        shapeCast<CWall>(model.getForModify(id))->setAlignment(c.alignment);
        const std::uint32_t holeId = addHole(id, c.before == arc ? onArc : MbCartPoint(1000, 0));
        shapeCast<CWall>(model.getForModify(id))->setGlobalBaseline(c.after);
        auto& changed = *shapeCast<CWindow>(model.getForModify(holeId));
        applyHolePosition(changed, CHolePositionParamSolver(model).calculateForMovedWalls(changed, {id}), model);
        EXPECT_FALSE(changed.isDegenerate());
        EXPECT_TRUE(changed.getBaseData().createFullBaseline()->GetStartPoint().IsSame(c.start, 1e-3));

        // A narrower one stays where its middle is.
        const MbCartPoint middle = changed.getBaseMiddlePoint();
        changed.setAttributeAndNotify(eAttribute::WindowSecondFormParameter, 400.);
        applyHolePosition(changed, CHolePositionParamSolver(model).calculateForMovedWalls(changed, {id}), model);
        EXPECT_FALSE(changed.isDegenerate());
        EXPECT_TRUE(changed.getBaseMiddlePoint().IsSame(middle, 1e-3));
    }
}

TEST_F(Openings, OutliveTheirWalls)
{
    const std::uint32_t corner = addHole(first, {5000, 0}), other = addHole(second, {5000, 2000});
    validateAfterChange({corner, other}, {first, second}, {}, model);
    model.remove(second);
    // One hull is left, for the first wall. An opening with no wall left throws here, but
    // checkChanged below merely leaves it out.
    EXPECT_EQ(createHullInfo(hole(corner), model).size(), 1u);
    EXPECT_THROW(createHullInfo(hole(other), model), InvalidArgException);
    EXPECT_EQ(checkChanged({corner, other}, {}, model)->getValidObjects(), CItemIdSet({corner}));
}

TEST_F(Openings, MoveWithTheirWalls)
{
    const test::AllowingValidator validator;
    const std::uint32_t id = addHole(first, {5000, 0}, 500);
    validateAfterChange({id}, {first, second}, {}, model);
    const MbCube before = calculateGabarit(hole(id), model);
    // From 500 before the corner to 100 beyond the baseline of the second wall, and 500 up that
    // wall; the lower edge is at the given height of 500.
    EXPECT_EQ(before.pmin, MbCartPoint3D(4500, -100, 500));
    EXPECT_EQ(before.pmax, MbCartPoint3D(5100, 500, 2600));

    const CShapesMover mover(validator, nullptr);
    // The opening is owned by both walls, yet must be shifted once, not once for each of them.
    mover.move({first, second}, {100, -200, 300}, model);
    EXPECT_EQ(calculateGabarit(hole(id), model).pmin, before.pmin + MbVector3D(100, -200, 300));
    EXPECT_FALSE(hole(id).isDegenerate());

    // Moved by itself, the opening slides down inside its walls: 500 + 300 - 300 is 500 again,
    // while the shift by 100 and -200 remains.
    mover.move({id}, {0, 0, -300}, model);
    EXPECT_EQ(calculateGabarit(hole(id), model).pmin, before.pmin + MbVector3D(100, -200, 0));
}
