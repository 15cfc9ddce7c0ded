// A steel frame of 10,000 beams of 500 sections, out and in.

#include "kernel/Line3D.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Beam.h"
#include "model/elements/Level.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "refhost/Project.h"

#include <boost/filesystem/fstream.hpp>
#include <boost/filesystem/operations.hpp>

#include <benchmark/benchmark.h>
#include <glog/logging.h>

#include <sstream>

namespace {

using aec::drawing::CBeam;

constexpr int c_beams = 10000, c_sections = 500;

// Storeys of 256 bays of six metres, whose beams meet at their ends. All sections go by one name.
const refhost::Project& getFrame()
{
    static const std::unique_ptr<refhost::Project> frame = [] {
        FLAGS_minloglevel = google::GLOG_FATAL;
        auto project = std::make_unique<refhost::Project>(L"Frame");
        const std::uint32_t level = project->add<aec::drawing::CLevel>([](auto&) {});
        const aec::Guid& type = aec::getStyleTypeGuid(aec::eStyleType::eBeamStyle);
        std::vector<std::uint32_t> styles;
        for (int i = 0; i < c_sections; ++i) {
            const aecmath::ProfileIShapeDesc desc{100. + i, 200, 6, 9, 12};
            styles.push_back(project->styles().getBeamStyles().registerStyle(
                {type, 0, L"Section", aec::CParametrizedSectionProfile<aecmath::ProfileIShapeDesc>(desc)}));
        }
        for (int i = 0; i < c_beams; ++i)
            project->add<CBeam>([&](CBeam& beam) {
                const int bay = i / 2;
                const MbCartPoint3D from(bay % 16 * 6000, bay / 16 % 16 * 6000, bay / 256 * 3000);
                const MbVector3D along = i % 2 ? MbVector3D(6000, 0, 0) : MbVector3D(0, 6000, 0);
                beam.setLevelId(level);
                beam.setStyleId(styles[i % c_sections]);
                beam.setBaseline3D(new MbLineSegment3D(from, from + along));
            });
        return project;
    }();
    return *frame;
}

boost::filesystem::path getPath()
{
    static const boost::filesystem::path path =
        boost::filesystem::temp_directory_path() / boost::filesystem::unique_path("%%%%%%%%.ifc");
    return path;
}

// The host has made the bodies before.
void exportBeams(benchmark::State& state)
{
    const refhost::Project& frame = getFrame();
    frame.exportToIfc(getPath());
    for (auto _ : state)
        frame.exportToIfc(getPath());
    state.counters["megabytes"] = double(boost::filesystem::file_size(getPath())) / 1e6;
    boost::filesystem::remove(getPath());
}

void importBeams(benchmark::State& state)
{
    getFrame().exportToIfc(getPath());
    std::ostringstream text;
    text << boost::filesystem::ifstream(getPath()).rdbuf();
    boost::filesystem::remove(getPath());
    for (auto _ : state) {
        refhost::Project project;
        project.importFromIfc(std::make_shared<std::istringstream>(text.str()));
        state.counters["beams"] = double(project.objects().getIdsByType(CBeam::c_typeCode).size());
    }
}

// Beams that know which others they meet.
void exportImportedBeams(benchmark::State& state)
{
    refhost::Project project;
    getFrame().exportToIfc(getPath());
    project.importFromIfc(getPath());
    project.exportToIfc(getPath());
    for (auto _ : state)
        project.exportToIfc(getPath());
    state.counters["megabytes"] = double(boost::filesystem::file_size(getPath())) / 1e6;
    boost::filesystem::remove(getPath());
}

} // namespace

BENCHMARK(exportBeams)->Unit(benchmark::kMillisecond);
BENCHMARK(importBeams)->Unit(benchmark::kMillisecond);
BENCHMARK(exportImportedBeams)->Unit(benchmark::kMillisecond);
