// Reads and writes a building file of 50 MB, in the mix of instances that such files have: mostly points and faces,
// then properties.

#include "ifc2x3/GuidText.h"
#include "ifc2x3/IfcBuildingElementProxy.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcClosedShell.h"
#include "ifc2x3/IfcFace.h"
#include "ifc2x3/IfcFaceOuterBound.h"
#include "ifc2x3/IfcFacetedBrep.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcPPReaderSTEP.h"
#include "ifc2x3/IfcPPWriterSTEP.h"
#include "ifc2x3/IfcPolyLoop.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcShapeRepresentation.h"

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <random>
#include <sstream>

namespace {

// The entity enters the model while still empty; callers fill in its attributes later through the
// shared pointer.
template <class T>
std::shared_ptr<T> insertNew(IfcPPModel& model)
{
    auto entity = std::make_shared<T>();
    model.insertEntity(entity);
    return entity;
}

// A body of 40 points and 76 triangles with 16 properties, about 14 kB.
void addElement(IfcPPModel& model, int number, std::mt19937& random)
{
    // Whole micrometres divided by 1000 give at most three decimals: 1234567 becomes 1234.567. The
    // coordinates thus have the length in the text that real ones have, within 9000 either way.
    std::uniform_int_distribution<int> micrometres(-9000000, 9000000);
    std::vector<std::shared_ptr<IfcCartesianPoint>> points;
    for (int i = 0; i < 40; ++i) {
        points.push_back(insertNew<IfcCartesianPoint>(model));
        points.back()->m_Coordinates = {micrometres(random) / 1000.0, micrometres(random) / 1000.0, i * 75.0};
    }
    const auto shell = insertNew<IfcClosedShell>(model);
    // Each triangle takes three entities, a loop, a bound and a face, which makes 228 of the 291
    // in an element. The indices wrap round the 40 points: i = 39 takes points 39, 0 and 35. The
    // points are shared, so the text is full of references back to them.
    for (int i = 0; i < 76; ++i) {
        const auto loop = insertNew<IfcPolyLoop>(model);
        loop->m_Polygon = {points[i % 40], points[(i + 1) % 40], points[(i * 7 + 2) % 40]};
        const auto bound = insertNew<IfcFaceOuterBound>(model);
        bound->m_Bound = loop;
        bound->m_Orientation = true;
        shell->m_CfsFaces.push_back(insertNew<IfcFace>(model));
        shell->m_CfsFaces.back()->m_Bounds = {bound};
    }
    const auto body = insertNew<IfcFacetedBrep>(model);
    body->m_Outer = shell;
    const auto representation = insertNew<IfcShapeRepresentation>(model);
    representation->m_RepresentationIdentifier = L"Body";
    representation->m_Items = {body};
    const auto shape = insertNew<IfcProductDefinitionShape>(model);
    shape->m_Representations = {representation};
    const auto element = insertNew<IfcBuildingElementProxy>(model);
    element->m_GlobalId = CreateCompressedGuidString22();
    element->m_Name = L"Element " + std::to_wstring(number);
    element->m_Representation = shape;

    const auto set = insertNew<IfcPropertySet>(model);
    set->m_Name = L"Pset_BuildingElementProxyCommon";
    for (int i = 0; i < 16; ++i) {
        const auto property = insertNew<IfcPropertySingleValue>(model);
        property->m_Name = L"Property " + std::to_wstring(i);
        // Half of the properties hold text and half a number, so that both kinds of value are read
        // and written. The eight texts of one element are equal.
        if (i % 2 == 0)
            property->m_NominalValue = IfcLabel(L"Value " + std::to_wstring(number));
        else
            property->m_NominalValue = IfcLengthMeasure(micrometres(random) / 1000.0);
        set->m_HasProperties.push_back(property);
    }
    // The element and its set do not name each other; this relation alone ties them together.
    const auto relation = insertNew<IfcRelDefinesByProperties>(model);
    relation->m_RelatedObjects = {element};
    relation->m_RelatingPropertyDefinition = set;
}

std::string write(const IfcPPModel& model)
{
    std::ostringstream out;
    IfcPPWriterSTEP().writeModelToStream(out, model);
    // Moves the text out of the stream, which spares a second copy of some 50 MB.
    return std::move(out).str();
}

// Stands at the very end of the text, where readFile can put it back without searching.
constexpr std::string_view comment = "/* generated */\n";

const std::string& file()
{
    // Made once and then shared. The generator starts from a fixed seed, so the coordinates are
    // the same in every run with the same library. 4100 elements make 1,193,100 entities.
    static const std::string text = [] {
        IfcPPModel model;
        std::mt19937 random(1);
        for (int i = 0; i < 4100; ++i)
            addElement(model, i, random);
        return write(model).append(comment);
    }();
    return text;
}

// Linux gives this value in kilobytes. It is the peak of the whole process and never falls, so it
// also includes the making of the file and any benchmark that ran before.
double residentMegabytes()
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return double(usage.ru_maxrss) / 1024;
}

// The parts that an import runs, from the text to resolved objects.
void readFile(benchmark::State& state)
{
    // A copy, since removeComments changes the text that it is given.
    std::string text = file();
    for (auto _ : state) {
        // Every round is to find a comment to remove. This counts on removeComments keeping the
        // length of the text: the last 16 characters must still be the place of the comment, or
        // data would be overwritten.
        text.replace(text.size() - comment.size(), comment.size(), comment); // the last round took it out
        IfcPPModel model;
        const IfcPPReaderSTEP reader;
        reader.removeComments(text);
        reader.readStreamHeader(text, model);
        reader.readStreamData(text, model);
        model.resolveInverseAttributes();
        // Emptying the model is not part of an import, so the clock stands meanwhile.
        state.PauseTiming();
        model.clearIfcModel();
        state.ResumeTiming();
    }
    state.SetBytesProcessed(std::int64_t(state.iterations() * text.size()));
    state.counters["file MB"] = double(text.size()) / 1e6;
    state.counters["peak MB"] = residentMegabytes();
}

void writeFile(benchmark::State& state)
{
    IfcPPModel model;
    // The model to write comes from the reader, once and before the timing.
    IfcPPReaderSTEP().readStreamData(file(), model);
    for (auto _ : state)
        benchmark::DoNotOptimize(write(model).size());
    // The rate is based on the size of the shared text, not on what each round has written.
    state.SetBytesProcessed(std::int64_t(state.iterations() * file().size()));
}

} // namespace

BENCHMARK(readFile)->Unit(benchmark::kMillisecond);
BENCHMARK(writeFile)->Unit(benchmark::kMillisecond);
