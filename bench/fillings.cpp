// Takes the 2,000 doors and windows of a large building out of a project and in again.

#include "bench/Exchange.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"

namespace {

using namespace aec::drawing;

constexpr int c_walls = 1000;

// Walls with a door and a window each, of ten styles. Each door may be wider than the last one, in mm.
struct Building
{
    // The constructor needs it ready: styles come first, then each wall, then the openings that
    // name the wall and a style by id.
    refhost::Project project;

    explicit Building(double widening = 0)
    {
        const std::uint32_t level = project.add<CLevel>([](CLevel&) {});
        constexpr std::uint32_t styles = 10;
        // Ids 2 to 11. A door style and a window style share each id, as they are added to
        // separate collections by type.
        for (std::uint32_t id = 2; id < 2 + styles; ++id) {
            aec::CDoorStyleDesc door;
            door.id = id;
            door.name = L"Door " + std::to_wstring(id);
            door.setLeafs({{.side = id % 2, .kind = aec::eDoorLeafKind::Swinging}});
            door.lining.isPresent = true;
            project.styles().getStyles<aec::CDoorStyleDesc>().addStyles({{id, door}});
            aec::CWindowStyleDesc window;
            window.id = id;
            window.name = L"Window " + std::to_wstring(id);
            // Gives the ten styles ten different sash numbers: 2 to 9, then 0 and 1 for ids 10 and
            // 11.
            window.sashes = {{{0, 0, 1, 1}, aec::eSashType(id % 10)}};
            project.styles().getStyles<aec::CWindowStyleDesc>().addStyles({{id, window}});
        }
        for (int i = 0; i < c_walls; ++i) {
            // Whole numbers put 30 walls in a row: wall 999 starts at (54000, 165000). Walls of
            // 5000 at steps of 6000 leave gaps, so none meets its neighbour.
            const double x = i % 30 * 6000, y = i / 30 * 5000;
            const std::uint32_t wall = project.add<CWall>([&](CWall& shape) {
                shape.setLevelId(level);
                shape.setThickness(300);
                shape.setGlobalBaseline(aecmath::LineSegment({x, y}, {x + 5000, y}));
            });
            const std::uint32_t style = 2 + std::uint32_t(i) % styles;
            // The two points are 2500 apart, more than the width of either opening, so door and
            // window stay clear of each other. With a widening of 0.1 the last door is 999.9 wide.
            project.addOpening({.point = {x + 1000, y, 0}, .supportWallId = wall},
                               {{.height = 2100, .width = 900 + widening * i}}, 0, {CDoor::c_typeCode, style, 50});
            project.addOpening({.point = {x + 3500, y, 0}, .supportWallId = wall}, {{.height = 1300, .width = 1500}},
                               900, {CWindow::c_typeCode, style, 100});
        }
    }
};

void exportFillings(benchmark::State& state, double widening)
{
    // The temporary building lives until the whole call has returned, so the reference to its
    // project stays valid during the measurement.
    bench::measureExport(state, Building(widening).project);
}

void importFillings(benchmark::State& state)
{
    bench::measureImport(state, Building().project);
}

} // namespace

BENCHMARK_CAPTURE(exportFillings, alike, 0.)->Unit(benchmark::kMillisecond);
// Gives each door a width of its own, from 900 to 999.9, while the windows stay alike. Set against
// the run before, it shows what doors cost that have no equal.
BENCHMARK_CAPTURE(exportFillings, all_different, 0.1)->Unit(benchmark::kMillisecond);
BENCHMARK(importFillings)->Unit(benchmark::kMillisecond);
