#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcPPReaderSTEP.h"
#include "ifc2x3/IfcPPWriterSTEP.h"

#include <cstdlib>
#include <sstream>

// Any text can be read; what came of it can be written, and the copy reads back without complaint to the same file.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size)
{
    const auto read = [](std::string content, IfcPPModel& model) {
        int errors = 0;
        IfcPPReaderSTEP reader;
        reader.setMessageCallBack(&errors,
                                  [](void* count, std::shared_ptr<IfcPPMessage>) { ++*static_cast<int*>(count); });
        reader.removeComments(content);
        reader.readStreamHeader(content, model);
        reader.readStreamData(content, model);
        model.resolveInverseAttributes();
        return errors;
    };
    const auto write = [](const IfcPPModel& model) {
        std::ostringstream out;
        IfcPPWriterSTEP().writeModelToStream(out, model);
        return std::move(out).str();
    };
    IfcPPModel model, copy;
    read(std::string(data, data + size), model);
    model.setFileHeader(L"HEADER;\nENDSEC;\n"); // broken ones are kept as they are
    const std::string text = write(model);
    if (read(text, copy) != 0 || write(copy) != text)
        std::abort();
    return 0;
}
