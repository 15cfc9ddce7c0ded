#pragma once

#include "refhost/Project.h"

#include <glog/logging.h>

#include <sstream>

namespace refhost::test {

// A file with these instances.
inline std::shared_ptr<std::istream> makeFile(const std::string& instances, const char* schema = "IFC2X3")
{
    return std::make_shared<std::istringstream>(
        std::string(
            "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('test.ifc','',(''),(''),'','','');\n"
            "FILE_SCHEMA(('") +
        schema + "'));\nENDSEC;\nDATA;\n" + instances + "ENDSEC;\nEND-ISO-10303-21;\n");
}

// The lines that the library logs while this lives.
class Log final : public google::LogSink
{
public:
    Log() { google::AddLogSink(this); }
    ~Log() override { google::RemoveLogSink(this); }
    void send(google::LogSeverity severity, const char*, const char*, int, const std::tm*, const char* message,
              size_t length) override
    {
        lines.emplace_back(message, length);
        if (severity == google::GLOG_ERROR)
            errors.push_back(lines.back());
    }

    std::vector<std::string> lines, errors;
};

} // namespace refhost::test
