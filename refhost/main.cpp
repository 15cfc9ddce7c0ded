#include "base/Exceptions.h"
#include "base/Text.h"
#include "refhost/ObjectList.h"
#include "refhost/Project.h"
#include "refhost/SampleHouse.h"

#include <glog/logging.h>

#include <iostream>

using namespace refhost;

namespace {

// Keeps the lines of the library's log that count what became of a file's entities.
class ImportCounts final : public google::LogSink
{
public:
    ImportCounts() { google::AddLogSink(this); }
    ~ImportCounts() override { google::RemoveLogSink(this); }

    void send(google::LogSeverity, const char*, const char*, int, const std::tm*, const char* message,
              size_t length) override
    {
        const std::string line(message, length);
        if (line.find(" count: ") != std::string::npos)
            m_lines += line + "\n";
    }

    const std::string& lines() const { return m_lines; }

private:
    std::string m_lines;
};

int run(const std::vector<std::string>& arguments)
{
    const std::string call = arguments.empty() ? "" : arguments[0];
    if (call == "export" && arguments.size() == 2) {
        Project project(L"House");
        buildSampleHouse(project);
        project.exportToIfc(arguments[1]);
    } else if (call == "import" && arguments.size() == 2) {
        Project project;
        const ImportCounts counts;
        project.importFromIfc(arguments[1]);
        std::cout << listObjects(project) << counts.lines();
    } else if (call == "convert" && arguments.size() == 3) {
        Project project;
        project.importFromIfc(arguments[1]);
        project.exportToIfc(arguments[2]);
    } else {
        std::cerr << "usage: refhost export OUT.ifc | import IN.ifc | convert IN.ifc OUT.ifc\n";
        return 1;
    }
    return 0;
}

} // namespace

int main(int argc, char** argv)
{
    FLAGS_logtostderr = true;
    google::InitGoogleLogging(argv[0]);
    try {
        return run({argv + 1, argv + argc});
    } catch (const std::exception& error) {
        std::cerr << common::toUtf8(aec::messageOf(error)) << "\n";
        return 1;
    }
}
