/*
 * Turns the text of a STEP file into the entities of a model. The header is taken statement by
 * statement up to its ENDSEC. The data sections are split into instances, which are sorted by
 * number, made as empty entities and only then filled. Errors go to the callback with their line.
 * Comments have to be blanked by removeComments first, because takeStatement doesn't know them,
 * and the text must stay unchanged during reading, as instances point into it.
 */
#include "ifc2x3/IfcPPReaderSTEP.h"

#include "base/Text.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/step/Input.h"
#include "ifc2x3/step/Schema.h"
#include "ifc2x3/step/Text.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace {

// Tells the line of a place in the text. Counts once, at the first question, so that a file full of errors is no
// slower to report than to read.
class Lines
{
public:
    explicit Lines(const std::string& text) : m_text(text) {}

    std::size_t at(const char* place)
    {
        const auto count = [](const char* from, const char* to) { return std::size_t(std::count(from, to, '\n')); };
        const char* const begin = m_text.data();
        if (m_before.empty()) {
            m_before.push_back(1);
            // Only blocks with text behind them add an entry: 1024 characters give two, for the
            // places 0 and 512.
            for (std::size_t i = 0; i + block < m_text.size(); i += block)
                m_before.push_back(m_before.back() + count(begin + i, begin + i + block));
        }
        // The end of the text may lie a block further than the last entry: place 1024 of 1024
        // gives 2, which is cut to 1.
        const std::size_t index = std::min(std::size_t(place - begin) / block, m_before.size() - 1);
        return m_before[index] + count(begin + index * block, place);
    }

private:
    static constexpr std::size_t block = 512;
    const std::string& m_text;
    std::vector<std::size_t> m_before; // the line on which each block begins
};

// Takes the next statement, without its semicolon, off the front; false at the end.
bool takeStatement(std::string_view& text, std::string_view& statement)
{
    // Without the cast, bytes from 0x80 up would be negative where char is signed, and would pass
    // for space.
    while (!text.empty() && static_cast<unsigned char>(text.front()) <= ' ')
        text.remove_prefix(1);
    const char* const end = text.data() + text.size();
    const char* at = text.data();
    while (at != end && *at != ';') {
        // Texts are skipped whole, as a semicolon inside them ends nothing. Where skipText gives
        // null, the apostrophe counts as an ordinary character.
        const char* behind = *at == '\'' ? step::skipText(at, end) : nullptr;
        at = behind ? behind : at + 1;
    }
    statement = text.substr(0, std::size_t(at - text.data()));
    // A rest without a semicolon counts as the end; the callers here don't use it.
    if (at == end)
        return false;
    text.remove_prefix(statement.size() + 1);
    return true;
}

// The first text among the parameters.
std::wstring firstText(std::string_view statement)
{
    std::wstring result;
    const std::size_t quote = statement.find('\'');
    if (quote == std::string_view::npos)
        return result;
    const char* const begin = statement.data() + quote;
    // The length leaves out both quotes: for 'ab' the distance is 4 and the text has 2 characters.
    if (const char* behind = step::skipText(begin, statement.data() + statement.size()))
        step::decodeText({begin + 1, std::size_t(behind - begin) - 2}, result);
    return result;
}

// Moves behind the next statement DATA; false when there is none.
bool enterData(std::string_view& text)
{
    std::string_view statement;
    // On success the text begins right behind the semicolon of DATA. Nothing after END-ISO is
    // looked at.
    while (takeStatement(text, statement) && !step::beginsWith(statement, "END-ISO"))
        if (step::beginsWith(statement, "DATA"))
            return true;
    return false;
}

IfcPPSchemaVersion versionOf(const std::wstring& schema)
{
    const std::wstring name = step::toCapitals(schema);
    // The longer name is tested first, since it begins with IFC too: IFC2X3 is told from IFC4,
    // which gives Other.
    return name.starts_with(L"IFC2X3") ? IfcPPSchemaVersion::IFC2X3
           : name.starts_with(L"IFC")  ? IfcPPSchemaVersion::Other
                                       : IfcPPSchemaVersion::Undefined;
}

// Reads the class name and moves to the parenthesis behind it.
std::string_view takeName(const char*& at)
{
    const auto skipSpace = [&] {
        while (static_cast<unsigned char>(*at) <= ' ' && *at != '\0')
            ++at;
    };
    skipSpace();
    const char* const begin = at;
    at += *at == '!'; // marks a class that the standard leaves to the user
    while ((*at >= 'A' && *at <= 'Z') || (*at >= '0' && *at <= '9') || (*at >= 'a' && *at <= 'z') || *at == '_')
        ++at;
    // Empty for an instance of several classes, such as #5=(A()B()), which begins with a
    // parenthesis. The caller reports it.
    const std::string_view name(begin, std::size_t(at - begin));
    skipSpace();
    return name;
}

} // namespace

void IfcPPReaderSTEP::setMessageCallBack(void* object, MessageCallBack function)
{
    m_object = object;
    m_callBack = function;
}

// Overwrites comments with spaces instead of cutting them out, and keeps their line feeds, so that
// later messages still name the right lines.
void IfcPPReaderSTEP::removeComments(std::string& content) const
{
    const auto isPrintControl = [](const char* at) { // \N\ and \F\ may stand wherever a comment may
        return at[0] == '\\' && (at[1] == 'N' || at[1] == 'F') && at[2] == '\\';
    };
    if (content.find("/*") == std::string::npos && content.find("\\N\\") == std::string::npos &&
        content.find("\\F\\") == std::string::npos)
        return;
    char* const end = content.data() + content.size();
    for (char* at = content.data(); at != end;) {
        // What looks like a comment within quotes is content and has to stay.
        if (*at == '\'') {
            const char* behind = step::skipText(at, end);
            at = behind ? const_cast<char*>(behind) : at + 1;
        } else if (*at == '/' && at[1] == '*') {
            const std::size_t close = content.find("*/", std::size_t(at - content.data()) + 2);
            char* const stop = close == std::string::npos ? end : content.data() + close + 2;
            std::replace_if(
                at, stop, [](char c) { return c != '\n'; }, ' ');
            at = stop;
        } else if (isPrintControl(at)) {
            at = std::fill_n(at, 3, ' ');
        } else {
            ++at;
        }
    }
}

void IfcPPReaderSTEP::readStreamHeader(const std::string& content, IfcPPModel& model) const
{
    std::string_view rest = content, statement;
    if (rest.starts_with("\xEF\xBB\xBF"))
        rest.remove_prefix(3);
    const char* const begin = rest.data();
    model.setFileName({});
    model.setIfcSchemaVersion(IfcPPSchemaVersion::Undefined);
    while (takeStatement(rest, statement) && !step::beginsWith(statement, "DATA")) {
        if (step::beginsWith(statement, "FILE_NAME")) {
            model.setFileName(firstText(statement));
        } else if (step::beginsWith(statement, "FILE_SCHEMA")) {
            model.setIfcSchemaVersion(versionOf(firstText(statement)));
        } else if (step::beginsWith(statement, "ENDSEC")) {
            // The rest now begins behind the semicolon of ENDSEC, which makes this the whole
            // header, without a byte order mark.
            std::string header(begin, rest.data());
            std::erase(header, '\r');
            model.setFileHeader(common::toWide(header) + L'\n');
            return;
        }
    }
}

void IfcPPReaderSTEP::readStreamData(const std::string& content, IfcPPModel& model) const
{
    Lines lines(content);
    const step::OnError onError = [&](const char* at, const std::string& what) {
        if (m_callBack)
            m_callBack(m_object, std::make_shared<IfcPPMessage>(
                                     IfcPPMessage{IfcPPMessage::Error, L"line " + std::to_wstring(lines.at(at)) +
                                                                           L": " + common::toWide(what)}));
    };

    std::vector<step::Instance> instances;
    bool hasData = false;
    // Instances of several data sections go into one list and share one numbering.
    for (std::string_view rest = content; enterData(rest); hasData = true)
        step::takeInstances(rest, instances, onError);
    if (!hasData)
        onError(content.data() + content.size(), "the data section is missing");
    const auto byNumber = [](const step::Instance& a, const step::Instance& b) { return a.number < b.number; };
    // Stable, so that among equal numbers the first in the file stays first; that one is kept
    // below.
    if (!std::is_sorted(instances.begin(), instances.end(), byNumber))
        std::stable_sort(instances.begin(), instances.end(), byNumber);

    // Make all entities first, so that references can point ahead.
    model.clearEntities();
    model.m_entities.reserve(instances.size());
    // The list is sorted, so its two ends tell whether all numbers fit an int above 0. If not, the
    // entities are counted from 1: 5 and 3000000000 become 1 and 2, while the instances keep the
    // numbers of the file for the index.
    const bool fits = instances.empty() || (instances.front().number > 0 &&
                                            instances.back().number <= std::uint64_t(std::numeric_limits<int>::max()));
    std::size_t count = 0;
    // A copy, because takeName moves its place and accepted instances are written to the front of
    // the same list.
    for (step::Instance instance : instances) {
        const char* const begin = instance.at;
        const std::string_view name = takeName(instance.at);
        const IfcPPEntityEnum number = step::findClass(name);
        const auto reject = [&](const char* why) {
            onError(
                begin,
                std::string(1, '#').append(std::to_string(instance.number)).append(1, ' ').append(name).append(why));
        };
        if (number == 0 || number > step::entityClassCount) {
            reject(name.empty() ? "is not of one class" : ": the schema has no such class");
        } else if (count > 0 && instances[count - 1].number == instance.number) {
            // Compares with the last accepted instance, so one that was rejected doesn't block its
            // number for the next.
            reject(": another instance before it has the same number");
        } else {
            // Stores the place of the parenthesis, where readEntity will begin.
            instances[count++] = instance;
            model.append(fits ? int(instance.number) : int(count),
                         step::create(*step::entityClasses[number], model.m_memory));
        }
    }
    // From here on, instance i and entity i of the model belong together.
    instances.resize(count);

    const step::InstanceIndex index(instances);
    step::Input input(content.data() + content.size(), index, model.m_entities, onError);
    for (std::size_t i = 0; i < count; ++i)
        input.readEntity(instances[i].at, *model.m_entities[i].second);
    // Comes last, since units are read from attributes that were empty until now.
    model.updateCache();
}
