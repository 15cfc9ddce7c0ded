/*
 * Measures the solver of section profiles on a stepped outline whose number of sides is the
 * benchmark's argument. buildSteps draws the outline and constrains it with a first tread that
 * must grow, so that solve has work to do. solve and infer take a fresh clone in each pass, while
 * drag keeps one solver and moves a corner to and fro.
 */
#include "kernel/Line.h"
#include "model/profiles/SectionProfileConstraints.h"
#include "model/profiles/SectionProfileSolver.h"
#include "model/profiles/UserDefinedSectionProfile.h"

#include <benchmark/benchmark.h>

using namespace aec;

namespace {

// A flight of steps with as many sides as asked: all upright, each tread as wide as the first, which is given.
void buildSteps(CUserDefinedSectionProfile& profile, int sides)
{
    std::vector<MbCartPoint> corners{{0, 0}};
    // Two sides go to the top and the back, two to each step: 50 sides give 24 steps, and an odd
    // number is rounded down.
    const int steps = (sides - 2) / 2;
    for (int i = 0; i < steps; ++i) {
        corners.emplace_back(30. * (i + 1), 20. * i);
        corners.emplace_back(30. * (i + 1), 20. * (i + 1));
    }
    corners.emplace_back(0, 20. * steps);
    profile.setContours({MbContour::Polyline(corners, true)}, {});

    CUserDefinedSectionProfile::Constraints constraints;
    const auto side = [](int i) { return ProfileItemRef{0, 0, std::uint64_t(i), e_Curve}; };
    // Side i starts at corner i, so even sides are level and odd ones upright, the top and the
    // back included.
    for (int i = 0; i < int(corners.size()); ++i)
        if (i % 2 == 0)
            constraints.push_back(std::make_shared<constraint::CHorizontality>(side(i)));
        else
            constraints.push_back(std::make_shared<constraint::CVerticality>(side(i)));
    // Stops before side 2 * steps, the long top, which must not equal a tread.
    for (int i = 2; i < 2 * steps; i += 2)
        constraints.push_back(std::make_shared<constraint::CLengthEquality>(side(0), side(i)));
    // The tread is drawn 30 wide and must become 35; with 24 steps the far end has to move by 120.
    constraints.push_back(
        std::make_shared<constraint::CDistance>(side(0).with(e_StartPoint), side(1).with(e_StartPoint), 35.));
    profile.setConstraints(constraints);
}

void solve(benchmark::State& state)
{
    CUserDefinedSectionProfile drawn;
    buildSteps(drawn, int(state.range(0)));
    for (auto _ : state) {
        // Solving changes the profile, so each pass needs an unsolved copy; the cloning is part of
        // the time.
        const auto profile = std::static_pointer_cast<CUserDefinedSectionProfile>(drawn.clone());
        if (!CSectionProfileSolver(*profile).solve())
            state.SkipWithError("not solved");
    }
}

void drag(benchmark::State& state)
{
    CUserDefinedSectionProfile profile;
    buildSteps(profile, int(state.range(0)));
    CSectionProfileSolver solver(profile);
    // Solved beforehand, so that the loop measures dragging alone.
    solver.solve();
    double y = 0;
    for (auto _ : state) {
        // Changes between -5 and 0, so each pass has a new target; x stays at the 35 that the
        // distance asks for.
        y = y == 0 ? -5 : 0;
        if (!solver.dragItem({0, 0, 1, e_StartPoint}, {35, y}))
            state.SkipWithError("not solved");
    }
}

// The constraints that a section drawn freely has.
void infer(benchmark::State& state)
{
    CUserDefinedSectionProfile drawn;
    buildSteps(drawn, int(state.range(0)));
    // Drops the constraints but keeps the outline, which still has its level and upright sides to
    // be found.
    drawn.setConstraints({});
    ConstraintInferenceOptions options;
    options.contours = {{0, 0, 0, 2}};
    for (auto _ : state) {
        const auto profile = std::static_pointer_cast<CUserDefinedSectionProfile>(drawn.clone());
        if (CSectionProfileSolver(*profile).inferConstraints(options).empty())
            state.SkipWithError("nothing found");
    }
}

} // namespace

BENCHMARK(infer)->Arg(50)->Arg(200)->Unit(benchmark::kMillisecond);
BENCHMARK(solve)->Arg(10)->Arg(50)->Arg(200)->Unit(benchmark::kMillisecond);
BENCHMARK(drag)->Arg(10)->Arg(50)->Arg(200)->Unit(benchmark::kMillisecond);
