// A steel frame of 10,000 beams of 500 sections, out and in.

#include "bench/Exchange.h"
#include "kernel/Line3D.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Beam.h"
#include "model/elements/Level.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"

namespace {

using aec::drawing::CBeam;

constexpr int c_beams = 10000, c_sections = 500;

// Storeys of 256 bays of six metres, whose beams meet at their ends. All sections go by one name.
const refhost::Project& getFrame()
{
    // Built at the first call and shared by the benchmarks of this file, so what it costs to build
    // is paid once, before their timed loops begin.
    static const std::unique_ptr<refhost::Project> frame = [] {
        auto project = std::make_unique<refhost::Project>(L"Frame");
        const std::uint32_t level = project->add<aec::drawing::CLevel>([](auto&) {});
        const aec::Guid& type = aec::getStyleTypeGuid(aec::eStyleType::eBeamStyle);
        std::vector<std::uint32_t> styles;
        for (int i = 0; i < c_sections; ++i) {
            // Only the first measure varies, from 100 for i = 0 to 599 for i = 499. That keeps the
            // sections different although their names are equal.
            const aecmath::ProfileIShapeDesc desc{100. + i, 200, 6, 9, 12};
            styles.push_back(project->styles().getBeamStyles().registerStyle(
                {type, 0, L"Section", aec::CParametrizedSectionProfile<aecmath::ProfileIShapeDesc>(desc)}));
        }
        for (int i = 0; i < c_beams; ++i)
            project->add<CBeam>([&](CBeam& beam) {
                // Two beams start from the corner of each bay: the even one runs along Y, the odd
                // one along X. The divisions are of whole numbers: beam 9999 is in bay 4999, which
                // begins at (42000, 48000, 57000).
                const int bay = i / 2;
                const MbCartPoint3D from(bay % 16 * 6000, bay / 16 % 16 * 6000, bay / 256 * 3000);
                const MbVector3D along = i % 2 ? MbVector3D(6000, 0, 0) : MbVector3D(0, 6000, 0);
                beam.setLevelId(level);
                // 20 beams share a style. As 500 is even, a style keeps to one direction: those
                // with even indices go along Y.
                beam.setStyleId(styles[i % c_sections]);
                beam.setBaseline3D(new MbLineSegment3D(from, from + along));
            });
        return project;
    }();
    return *frame;
}

void exportBeams(benchmark::State& state)
{
    bench::measureExport(state, getFrame());
}

void importBeams(benchmark::State& state)
{
    bench::measureImport(state, getFrame());
}

// Beams that know which others they meet.
void exportImportedBeams(benchmark::State& state)
{
    refhost::Project project;
    // Carries the frame into the new project before anything is timed; measureExport then writes
    // to a file of its own.
    const bench::File file;
    getFrame().exportToIfc(file.path);
    project.importFromIfc(file.path);
    bench::measureExport(state, project);
}

} // namespace

BENCHMARK(exportBeams)->Unit(benchmark::kMillisecond);
BENCHMARK(importBeams)->Unit(benchmark::kMillisecond);
BENCHMARK(exportImportedBeams)->Unit(benchmark::kMillisecond);
