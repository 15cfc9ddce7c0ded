// Takes equal elements of a catalogue out of a project: a shell of 20,000 triangles, placed once and many times. What
// more of them cost is what their places cost. The second benchmark places them in assemblies, ten in each; the third
// does so with the sample house, and the last one with a steel frame, whose sections are written once.

#include "bench/Exchange.h"
#include "kernel/Line3D.h"
#include "kernel/Mesh.h"
#include "kernel/Model.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Beam.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/BuildingElementStyle.h"
#include "model/elements/Column.h"
#include "model/elements/Level.h"
#include "refhost/SampleHouse.h"

#include <numbers>

namespace {

using namespace aec::drawing;

// An open tube with a waved side: 101 rings of 100 points, and two triangles in each of the 100 *
// 100 fields between them, which makes 20,000. The points go in ring by ring, since the triangles
// find them by ring * sides + side.
SPtr<MbModel> makeShell()
{
    constexpr std::uint32_t rings = 100, sides = 100;
    const SPtr<MbGrid> grid = new MbGrid;
    for (std::uint32_t ring = 0; ring <= rings; ++ring)
        for (std::uint32_t side = 0; side < sides; ++side) {
            // The radius starts at 300 and stays between 200 and 400.
            const double turn = side * 2 * std::numbers::pi / sides, radius = 300 + 100 * std::sin(ring * 0.05);
            grid->AddPoint({radius * std::cos(turn), radius * std::sin(turn), ring * 10.});
        }
    for (std::uint32_t ring = 0; ring < rings; ++ring)
        for (std::uint32_t side = 0; side < sides; ++side) {
            // The remainder closes the ring: for side 99 of ring 0, a is 99 and b is 0, which
            // gives the triangles (99, 0, 100) and (99, 100, 199).
            const std::uint32_t a = ring * sides + side, b = ring * sides + (side + 1) % sides;
            grid->AddTriangle({a, b, b + sides});
            grid->AddTriangle({a, b + sides, a + sides});
        }
    const SPtr<MbMesh> mesh = new MbMesh;
    mesh->AddGrid(grid);
    const SPtr<MbModel> model = new MbModel;
    model->AddItem(mesh);
    return model;
}

struct Hall
{
    refhost::Project project;
    // Made with `project`, which must therefore stay declared before it.
    std::uint32_t level = project.add<CLevel>([](CLevel&) {});

    // The shell is stored once as a model; the style refers to it by id, and the elements refer to
    // the style. The style always takes id 2, so this is meant for one call per hall.
    CItemIdSet addElements(int count)
    {
        aec::CBuildingElementStyle style;
        style.setId(2);
        style.setModelId(project.styles().modelStorage().addModel(makeShell()));
        project.styles().getStyles<aec::CBuildingElementStyle>().addStyles({{style.getId(), style}});
        CItemIdSet ids;
        for (int i = 0; i < count; ++i)
            ids.insert(project.add<CBuildingElementShape>([&](CBuildingElementShape& element) {
                element.setLevelId(level);
                element.setStyleId(style.getId());
                // Rows of 40, a metre apart: element 41 stands at (1000, 1000, 0). The shells are
                // at most 800 wide and do not touch.
                element.setPlacement(MbPlacement3D(MbCartPoint3D(i % 40 * 1000, i / 40 * 1000, 0)));
            }));
        return ids;
    }
    // Puts the instances in a line along Y, the first at the origin. The distance has to suit the
    // size of the assembly, as nothing here checks for overlaps.
    void place(const aec::Guid& assembly, int count, double distance)
    {
        for (int i = 0; i < count; ++i)
            project.add<CAssemblyShape>([&](CAssemblyShape& instance) {
                instance.setAssemblyId(assembly);
                instance.setLevelId(level);
                instance.setPlacement(MbPlacement3D(MbCartPoint3D(0, i * distance, 0)));
            });
    }
};

void exportElements(benchmark::State& state)
{
    Hall hall;
    hall.addElements(int(state.range(0)));
    bench::measureExport(state, hall.project);
}

void exportElementsInAssemblies(benchmark::State& state)
{
    constexpr int elementsInEach = 10;
    Hall hall;
    const aec::Guid row = hall.project.makeAssembly(L"Row", hall.addElements(elementsInEach));
    // The argument counts elements, not assemblies: 1000 gives 100 instances of ten. An argument
    // below ten would place none.
    hall.place(row, int(state.range(0)) / elementsInEach, 1000);
    bench::measureExport(state, hall.project);
}

void exportHouses(benchmark::State& state)
{
    Hall hall;
    refhost::buildSampleHouse(hall.project);
    CItemIdSet content = hall.project.objects().getAllIds();
    // Takes out the levels, both that of the hall and those of the house, so that the assembly
    // holds only what stands on them. The instances go to the level of the hall.
    content -= CItemIdSet(hall.project.objects().getIdsByType(CLevel::c_typeCode));
    hall.place(hall.project.makeAssembly(L"House", content), int(state.range(0)), 30000);
    bench::measureExport(state, hall.project);
}

void exportFrames(benchmark::State& state)
{
    Hall hall;
    CItemIdSet frame;
    // Two columns 3000 apart and a beam that joins their axes at a height of 3000. The frames then
    // follow one another every 4000 along Y, across the beam.
    for (const double x : {0., 3000.})
        frame.insert(hall.project.add<CColumn>([&](CColumn& column) {
            column.setLevelId(hall.level);
            column.setPlacement(MbPlacement3D(MbCartPoint3D(x, 0, 0)));
        }));
    frame.insert(hall.project.add<CBeam>([&](CBeam& beam) {
        beam.setLevelId(hall.level);
        beam.setBaseline3D(new MbLineSegment3D({0, 0, 3000}, {3000, 0, 3000}));
    }));
    hall.place(hall.project.makeAssembly(L"Frame", frame), int(state.range(0)), 4000);
    bench::measureExport(state, hall.project);
}

} // namespace

// The shell is the same in both runs, so the difference between their times is what 999 further
// places cost.
BENCHMARK(exportElements)->Arg(1)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(exportElementsInAssemblies)->Arg(10)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(exportHouses)->Arg(1)->Arg(40)->Unit(benchmark::kMillisecond);
BENCHMARK(exportFrames)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);
