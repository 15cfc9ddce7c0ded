#pragma once

#include <boost/filesystem/path.hpp>

namespace aec {

// The file that an export writes beside its target. It goes when the export doesn't finish it; one that stayed because
// a program was stopped in the middle goes with the next export to that target.
class CUnfinishedFile
{
public:
    explicit CUnfinishedFile(
        const boost::filesystem::path& target); // the folder can't be written: IfcExporterException
    ~CUnfinishedFile();
    CUnfinishedFile(const CUnfinishedFile&) = delete;
    CUnfinishedFile& operator=(const CUnfinishedFile&) = delete;

    const boost::filesystem::path& getPath() const { return m_path; }

private:
    boost::filesystem::path m_path;
    int m_lock = -1; // held as long as the export runs, by which others know that it does
};

} // namespace aec
