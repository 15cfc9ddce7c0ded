/*
 * Makes a file with a random name beside the target, holds a lock on it and removes it on
 * destruction. The lock tells a file in use from an abandoned one: the constructor first deletes
 * files with the target's prefix whose lock is free, then creates and locks its own. Another
 * process may delete the new file between these two steps, so the constructor checks that it still
 * has a name and otherwise tries again with another.
 */
#include "convert/export/UnfinishedFile.h"

#include "base/Exceptions.h"

#include <boost/filesystem/operations.hpp>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace aec {

namespace fs = boost::filesystem;

namespace {

constexpr std::string_view c_ending = ".unfinished";

bool isThere(int file)
{
    struct stat status;
    return ::fstat(file, &status) == 0 && S_ISREG(status.st_mode) && status.st_nlink > 0;
}

// Those that nobody has locked.
void removeLeftFiles(const fs::path& folder, const std::string& prefix)
{
    boost::system::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        const std::string name = entry->path().filename().string();
        // 8 is the length of the random part that the constructor asks of unique_path, so both
        // must change together.
        if (name.size() != prefix.size() + 8 + c_ending.size() || !name.starts_with(prefix) ||
            !name.ends_with(c_ending))
            continue;
        // O_NONBLOCK keeps a FIFO of such a name from stalling the export, and O_NOFOLLOW refuses
        // symbolic links.
        const int file = ::open(entry->path().c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
        if (file < 0)
            continue;
        if (isThere(file) && ::flock(file, LOCK_EX | LOCK_NB) == 0)
            ::unlink(entry->path().c_str());
        ::close(file);
    }
}

} // namespace

CUnfinishedFile::CUnfinishedFile(const fs::path& target)
{
    const fs::path folder = target.has_parent_path() ? target.parent_path() : fs::path(".");
    const std::string prefix = '.' + target.filename().string().substr(0, 200) + '.'; // names have 255 bytes at most
    removeLeftFiles(folder, prefix);
    for (;;) {
        m_path = folder / (prefix + fs::unique_path("%%%%%%%%").string() + std::string(c_ending));
        m_lock = ::open(m_path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (m_lock < 0)
            AEC_THROW(IfcExporterException, L"Unknown file error");
        ::flock(m_lock, LOCK_EX);
        if (isThere(m_lock)) // not taken for one that was left before it was locked
            return;
        ::close(m_lock);
    }
}

CUnfinishedFile::~CUnfinishedFile()
{
    boost::system::error_code error;
    fs::remove(m_path, error); // a finished one has moved away
    ::close(m_lock);
}

} // namespace aec
