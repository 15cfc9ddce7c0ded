/*
 * Gathers the header, the data section and the closing lines in one buffer and passes them to the
 * stream in pieces.
 */
#include "ifc2x3/IfcPPWriterSTEP.h"

#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/step/Output.h"
#include "ifc2x3/step/Text.h"

#include <ostream>

void IfcPPWriterSTEP::writeModelToStream(std::ostream& stream, const IfcPPModel& model) const
{
    step::Output output;
    std::string& text = output.text();
    step::encodeForeign(model.getFileHeader(), text);
    text += "DATA;\n";
    for (const auto& [id, entity] : model.getMapIfcEntities()) {
        output.writeEntity(*entity);
        // Beyond 65536 characters the buffer is emptied, so its size doesn't grow with the model.
        if (text.size() > 1 << 16) {
            stream.write(text.data(), std::streamsize(text.size()));
            text.clear();
        }
    }
    text += "ENDSEC;\nEND-ISO-10303-21;\n";
    stream.write(text.data(), std::streamsize(text.size()));
}
