#include "ifc2x3/step/Instances.h"

#include "ifc2x3/step/Text.h"

#include <algorithm>
#include <cstring>

namespace step {

namespace {

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool isSpace(char c)
{
    return static_cast<unsigned char>(c) <= ' ';
}

const char* skipSpace(const char* at, const char* end)
{
    while (at != end && isSpace(*at))
        ++at;
    return at;
}

// Reads "#12 =" and gives the place behind it; null when something else stands there.
const char* readNumber(const char* at, const char* end, std::uint64_t& number)
{
    if (*at != '#' || !isDigit(at[1]))
        return nullptr;
    number = 0;
    for (++at; isDigit(*at); ++at) {
        if (number > (UINT64_MAX - 9) / 10)
            return nullptr;
        number = number * 10 + std::uint64_t(*at - '0');
    }
    at = skipSpace(at, end);
    return *at == '=' ? at + 1 : nullptr;
}

// The next character outside texts that ends a statement: ';', the '=' of another instance, or the end.
const char* findStatementEnd(const char* at, const char* end)
{
    for (;; ++at) {
        at += std::strcspn(at, ";'=");
        if (*at == '\'') {
            const char* behind = skipText(at, end);
            if (!behind) // goes on in the next line that begins an instance
                return std::find(at, end, '=');
            at = behind - 1;
        } else if (*at != '\0' || at == end) {
            return at;
        }
    }
}

// Whether what stands here can follow a text.
bool endsText(const char* behind, const char* end)
{
    behind = skipSpace(behind, end);
    return behind == end || *behind == ',' || *behind == ')' || *behind == ';' || (*behind == '/' && behind[1] == '*');
}

// Whether this quote is an apostrophe that should have been doubled: the text ends soon, in the same line. No further
// look, so that a text full of them takes no longer.
bool isApostrophe(const char* quote, const char* end)
{
    const char* const stop = end - quote > 500 ? quote + 500 : end;
    for (const char* at = quote + 1; at != stop && *at != '\n'; ++at)
        if (*at == '\'' && endsText(at + 1, end))
            return true;
    return false;
}

} // namespace

const char* skipText(const char* at, const char* end)
{
    const char* const begin = ++at;
    const char* line = begin; // up to here, no other instance begins
    for (;;) {
        at = static_cast<const char*>(std::memchr(at, '\'', std::size_t(end - at)));
        if (!at)
            return nullptr;
        std::uint64_t number;
        while (const void* lineEnd = std::memchr(line, '\n', std::size_t(at - line))) {
            line = skipSpace(static_cast<const char*>(lineEnd), at);
            if (readNumber(line, end, number))
                return nullptr;
        }
        line = at;
        // \S\' is a paragraph sign, whose quote only some programs double.
        const auto isParagraph = [&] { return at - begin >= 3 && std::memcmp(at - 3, "\\S\\", 3) == 0; };
        if (at[1] == '\'' && !(endsText(at + 2, end) && isParagraph()))
            at += 2;
        else if (endsText(at + 1, end) || !isApostrophe(at, end))
            return at + 1;
        else
            ++at;
    }
}

void takeInstances(std::string_view& text, std::vector<Instance>& instances, const OnError& onError)
{
    const char* at = text.data();
    const char* const end = at + text.size();
    bool isReported = false; // one message for all that stands between two instances
    for (at = skipSpace(at, end); at != end; at = skipSpace(at, end)) {
        Instance instance{};
        instance.at = readNumber(at, end, instance.number);
        if (instance.at) {
            instances.push_back(instance);
            isReported = false;
        } else if (beginsWith({at, end}, "ENDSEC")) {
            text = {at, end};
            return;
        } else if (*at != ';' && !isReported) {
            const char* const last = at + std::min<std::ptrdiff_t>(end - at, 30);
            onError(at, std::string("expected an instance, found ").append(at, std::find(at, last, '\n')));
            isReported = true;
        }
        const char* stop = findStatementEnd(instance.at ? instance.at : at, end);
        if (stop != end && *stop == '=') { // the next instance begins before this one has ended
            const char* next = stop;
            while (next != at && *next != '#')
                --next;
            if (next == at) {
                at = stop + 1;
                continue;
            }
            onError(next, "a semicolon is missing before this instance");
            at = next;
        } else {
            at = stop == end ? end : stop + 1;
        }
    }
    onError(end, "the end of the data is missing, the file may have been cut off");
    text = {end, end};
}

InstanceIndex::InstanceIndex(const std::vector<Instance>& instances) : m_instances(instances)
{
    if (instances.empty())
        return;
    m_first = instances.front().number;
    const std::uint64_t range = instances.back().number - m_first;
    while (range >> m_shift > 2 * instances.size())
        ++m_shift;
    m_starts.resize(std::size_t(range >> m_shift) + 2);
    std::size_t group = 0;
    for (std::size_t i = 0; i < instances.size(); ++i)
        while (group <= (instances[i].number - m_first) >> m_shift)
            m_starts[group++] = std::uint32_t(i);
    m_starts[group] = std::uint32_t(instances.size());
}

std::int64_t InstanceIndex::findBetween(std::uint64_t number, std::uint32_t begin, std::uint32_t end) const
{
    const auto last = m_instances.begin() + end;
    const auto found = std::lower_bound(m_instances.begin() + begin, last, number,
                                        [](const Instance& instance, std::uint64_t n) { return instance.number < n; });
    return found != last && found->number == number ? found - m_instances.begin() : -1;
}

} // namespace step
