#include "ifc2x3/IfcPPWriterSTEP.h"

#include "base/Parallel.h"
#include "base/Text.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/step/Output.h"
#include "ifc2x3/step/Text.h"

#include <ostream>

void IfcPPWriterSTEP::writeModelToStream(std::ostream& stream, const IfcPPModel& model) const
{
    const auto write = [&](const std::string& text) { stream.write(text.data(), std::streamsize(text.size())); };
    std::string header;
    step::encodeForeign(model.getFileHeader(), header);
    write(header += "DATA;\n");

    // Each core writes a part of the entities at a time, few enough to keep the text small.
    constexpr std::size_t partSize = 1 << 14;
    const IfcPPModel::Entities& entities = model.getMapIfcEntities();
    std::vector<step::Output> parts(std::max(1u, std::thread::hardware_concurrency()));
    for (std::size_t begin = 0; begin < entities.size(); begin += parts.size() * partSize) {
        const std::size_t left = entities.size() - begin;
        const std::size_t count = std::min(parts.size(), (left + partSize - 1) / partSize);
        common::forEachInParallel(count, [&](std::size_t i) {
            parts[i].text().clear();
            for (std::size_t at = i * partSize; at < std::min(left, (i + 1) * partSize); ++at)
                parts[i].writeEntity(*entities[begin + at].second);
        });
        for (std::size_t i = 0; i < count; ++i)
            write(parts[i].text());
    }
    write("ENDSEC;\nEND-ISO-10303-21;\n");
}
