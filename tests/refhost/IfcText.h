#pragma once

#include "refhost/Project.h"

#include <boost/filesystem/fstream.hpp>
#include <boost/filesystem/operations.hpp>
#include <glog/logging.h>

#include <functional>
#include <sstream>

// The texts of files, and what the library says of them.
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

// Writes entities with the ids that follow each other: "@" stands for the first one, "@1" for the one after it.
inline std::string numbered(int id, std::string text)
{
    for (size_t at; (at = text.find('@')) != std::string::npos;) {
        const bool isNext = at + 1 < text.size() && std::isdigit(text[at + 1]);
        text.replace(at, isNext ? 2 : 1, "#" + std::to_string(id + (isNext ? text[at + 1] - '0' : 0)));
    }
    return text;
}

inline void importText(Project& project, const std::string& text)
{
    project.importFromIfc(std::make_shared<std::istringstream>(text));
}

// What the function writes to a path.
inline std::string exportText(const std::function<void(const boost::filesystem::path&)>& write)
{
    namespace fs = boost::filesystem;
    const fs::path path = fs::temp_directory_path() / fs::unique_path("%%%%%%%%.ifc");
    write(path);
    std::ostringstream text;
    text << fs::ifstream(path).rdbuf();
    fs::remove(path);
    return text.str();
}
inline std::string exportText(const Project& project)
{
    return exportText([&](const boost::filesystem::path& path) { project.exportToIfc(path); });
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
