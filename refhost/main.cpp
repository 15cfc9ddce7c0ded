/*
 * Runs one of three commands on a project: export the sample house, import a file and list it, or
 * import and write it again. The log object takes in the library's messages while a command runs
 * and hands back the counts for standard output. Errors travel as exceptions to main, which prints
 * them once and returns 1.
 */
#include "base/Exceptions.h"
#include "base/Text.h"
#include "refhost/ObjectList.h"
#include "refhost/Project.h"
#include "refhost/SampleHouse.h"

#include <glog/logging.h>

#include <algorithm>
#include <iostream>

using namespace refhost;

namespace {

// Some messages hold line breaks, or gaps as wide as a word.
std::string toOneLine(std::string text)
{
    // Line breaks become blanks first, so that the next step also closes gaps made of both: "a\n
    // b" ends as "a b". A single blank at either end stays.
    std::replace(text.begin(), text.end(), '\n', ' ');
    const auto areBlanks = [](char a, char b) { return a == ' ' && b == ' '; };
    text.erase(std::unique(text.begin(), text.end(), areBlanks), text.end());
    return text;
}

// The library's log: what it says of an import as a whole is kept for the list, the rest goes to standard error.
class Log final : public google::LogSink
{
public:
    Log()
    {
        // No severity reaches this threshold, so glog itself writes nothing to standard error and
        // send alone decides what appears there.
        FLAGS_stderrthreshold = google::NUM_SEVERITIES;
        for (int severity = 0; severity < google::NUM_SEVERITIES; ++severity)
            google::SetLogDestination(severity, ""); // no files
        google::AddLogSink(this);
    }
    // glog keeps the bare pointer, so it must be taken back before the object goes.
    ~Log() override { google::RemoveLogSink(this); }

    void send(google::LogSeverity, const char*, const char*, int, const std::tm*, const char* message,
              size_t length) override
    {
        // The length is needed, as glog doesn't promise a closing zero.
        const std::string line = toOneLine({message, length});
        if (line.find(" count: ") != std::string::npos)
            m_counts += line + "\n";
        else if (line.find_first_not_of(' ') != std::string::npos)
            std::cerr << line << "\n";
        m_last = line;
    }

    const std::string& counts() const { return m_counts; }
    const std::string& last() const { return m_last; }

private:
    std::string m_counts, m_last;
};

void exportTo(const std::string& target, const Project& project)
{
    try {
        project.exportToIfc(target);
    } catch (const std::exception& error) {
        throw std::runtime_error(target + " can't be written: " + common::toUtf8(aec::messageOf(error)));
    }
}

int run(const std::vector<std::string>& arguments, const Log& log)
{
    const std::string call = arguments.empty() ? "" : arguments[0];
    if (call == "export" && arguments.size() == 2) {
        Project project(L"House");
        buildSampleHouse(project);
        exportTo(arguments[1], project);
    } else if (call == "import" && arguments.size() == 2) {
        Project project;
        // The counts come in through the log during this call, so they are read only afterwards.
        project.importFromIfc(arguments[1]);
        std::cout << listObjects(project) << log.counts();
    } else if (call == "convert" && arguments.size() == 3) {
        Project project;
        project.importFromIfc(arguments[1]);
        std::cout << log.counts();
        exportTo(arguments[2], project);
    } else {
        std::cerr << "usage: refhost export OUT.ifc | import IN.ifc | convert IN.ifc OUT.ifc\n";
        return 1;
    }
    return 0;
}

} // namespace

int main(int argc, char** argv)
{
    google::InitGoogleLogging(argv[0]);
    const Log log;
    try {
        const int status = run({argv + 1, argv + argc}, log);
        // Flushed here, while a failed write, such as to a full disk, can still change the exit
        // status.
        if (!std::cout.flush())
            throw std::runtime_error("The list can't be written");
        return status;
    } catch (const std::exception& error) {
        const std::string message = toOneLine(common::toUtf8(aec::messageOf(error)));
        // Both texts went through toOneLine, so they can be compared directly.
        if (message != log.last()) // the library logs some of its errors itself
            std::cerr << message << "\n";
        return 1;
    }
}
