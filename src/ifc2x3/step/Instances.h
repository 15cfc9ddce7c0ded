#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace step {

struct Instance
{
    std::uint64_t number;
    const char* at; // behind the equals sign
};

// Called with the place in the text and what is wrong there.
using OnError = std::function<void(const char* at, const std::string& what)>;

// Behind the closing quote of the text that begins at `at`. A text may span lines, but one that runs on into another
// instance has lost its end: null then.
const char* skipText(const char* at, const char* end);

// Appends the instances up to ENDSEC, in the order of the file, and takes their text off the front. What is no instance
// is reported and skipped. The text has no comments and must end with a zero byte that doesn't count.
void takeInstances(std::string_view& text, std::vector<Instance>& instances, const OnError& onError);

// Finds an instance by its number.
class InstanceIndex
{
public:
    // The instances must be sorted by number, and stay where they are.
    explicit InstanceIndex(const std::vector<Instance>& instances);

    // The position in the list, -1 when there is none of this number.
    std::int64_t find(std::uint64_t number) const
    {
        const std::uint64_t group = (number - m_first) >> m_shift;
        if (number < m_first || group + 1 >= m_starts.size())
            return -1;
        const std::uint32_t begin = m_starts[group], end = m_starts[group + 1];
        if (m_shift == 0)
            return begin == end ? -1 : std::int64_t(begin);
        return findBetween(number, begin, end);
    }

private:
    std::int64_t findBetween(std::uint64_t number, std::uint32_t begin, std::uint32_t end) const;

    const std::vector<Instance>& m_instances;
    std::uint64_t m_first = 0;
    // Instances are grouped by (number - m_first) >> m_shift; group i stands from m_starts[i] to m_starts[i + 1]. In
    // nearly all files numbers follow each other closely, and each group is a single instance.
    std::vector<std::uint32_t> m_starts;
    int m_shift = 0;
};

} // namespace step
