/*
 * Builds the solid of a stairway. The baseline is crossed at the risers, and the run between those
 * lines gets a top and an underside that depend on the form of the stair. All this happens in
 * local coordinates; makeBodies moves the result into the model as its last step.
 */
#include "model/elements/Stairway.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "refhost/bodies/Bodies.h"
#include "refhost/bodies/Run.h"

#include <algorithm>

namespace refhost {

using namespace aec;
using drawing::CStairway;

namespace {

constexpr double c_board = 40; // the thickness of treads that lie free

SPtr<MbSolid> makeTreads(std::span<const CrossLine> lines, double riser)
{
    std::vector<SPtr<MbSolid>> treads;
    // A line with another stepAfter, or the last line, closes the tread. It belongs to both
    // neighbours: it ends this one and starts the next.
    for (size_t first = 0, i = 1; i < lines.size(); ++i)
        if (lines[i].stepAfter != lines[first].stepAfter || i + 1 == lines.size()) {
            const double top = riser * lines[first].stepAfter;
            treads.push_back(makeRunBody(
                lines.subspan(first, i - first + 1), [&](double, int) { return top - c_board; },
                [&](double, int) { return top; }));
            first = i;
        }
    return AggregateSolids(treads);
}

// The treads lie behind their risers; the last one is level with what the stair leads to.
SPtr<MbSolid> makeSteps(const CStairway& stairway)
{
    const double riser = stairway.getStepHeight(), tread = stairway.getStepLength();
    // The thickness is square to the slope, so it measures more along the vertical: riser 150,
    // tread 200 and thickness 160 give 160 * 250 / 200 = 200.
    const double thickness = stairway.getThickness(), upright = thickness * std::hypot(riser, tread) / tread;
    std::vector<double> risers;
    for (int i = 0; i < stairway.getStepCount(); ++i)
        risers.push_back(i * tread);
    const auto lines =
        makeCrossLines(stairway.getLocalBaseline(), {stairway.getBaselinePosition(), stairway.getWidth()}, risers);
    const HeightAt top = [&](double, int step) { return step * riser; };
    switch (stairway.getForm()) {
    case CStairway::TreadsOnly:
        return makeTreads(lines, riser);
    case CStairway::Solid:
        return makeRunBody(
            lines, [](double, int) { return 0; }, top);
    case CStairway::SawToothed:
        // With riser 150 and thickness 100, step 3 reaches from 200 to 450, while step 1 is held
        // at 0 instead of -100.
        return makeRunBody(
            lines, [&](double, int step) { return std::max(0., (step - 1) * riser - thickness); }, top);
    default:
        return makeRunBody(
            lines, [&](double way, int) { return std::max(0., way * riser / tread - upright); }, top);
    }
}

} // namespace

Bodies makeBodies(const CStairway& stairway, const IObjectProvider& objects)
{
    const SPtr<MbSolid> body = makeSteps(stairway);
    if (body)
        body->Transform(CAltitudeGetter(objects).getMatrix(stairway));
    // Nothing is cut from a stair, so both bodies are the same solid.
    return {body, body};
}

} // namespace refhost
