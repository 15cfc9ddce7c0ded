/*
 * Fills the members of an entity from the text between its parentheses. readEntity walks through
 * the attributes of the class in the schema's order and hands each value to the attribute's type,
 * together with this Input. The readers share the cursor m_at: one that succeeds moves it behind
 * the value, one that fails mostly calls unexpected, which skips to the next comma or parenthesis
 * so that the following value is found. References become pointers to entities that exist already,
 * so the entities and their index have to be complete before the first call.
 */
#include "ifc2x3/step/Input.h"

#include "ifc2x3/step/Schema.h"
#include "ifc2x3/step/Text.h"

#include <charconv>
#include <cstring>
#include <limits>

namespace step {

namespace {

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

// The zero byte behind the text is neither a digit nor part of a word, so loops over these need no
// check against the end.
bool isWord(char c)
{
    return isDigit(c) || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_';
}

// Reads [sign] digits [. digits] [E [sign] digits]; null when the text begins otherwise. Numbers of up to 15 digits and
// small powers of ten, which is what files hold, are exact in two steps; from_chars rounds the others.
const char* readReal(const char* at, const char* end, double& value)
{
    static constexpr double powers[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,  1e10, 1e11,
                                        1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};
    // from_chars takes no plus sign, so the number begins behind it.
    at += *at == '+';
    const char* const begin = at;
    const bool isNegative = *at == '-';
    at += isNegative;
    // More than 19 digits may wrap around, which does no harm: with more than 15, from_chars reads
    // the number again from its beginning.
    std::uint64_t digits = 0;
    const char* const first = at;
    for (; isDigit(*at); ++at)
        digits = digits * 10 + std::uint64_t(*at - '0');
    std::ptrdiff_t count = at - first, fraction = 0;
    if (*at == '.') {
        const char* const point = ++at;
        for (; isDigit(*at); ++at)
            digits = digits * 10 + std::uint64_t(*at - '0');
        fraction = at - point;
        count += fraction;
    }
    if (count == 0)
        return nullptr;
    // 12.50 gives digits 1250 and fraction 2, thus 1250 / 100. Both operands are exact, so only
    // the division rounds. The limit on count also keeps fraction within the table.
    if (count <= 15 && *at != 'E' && *at != 'e') {
        value = double(digits) / powers[fraction];
        value = isNegative ? -value : value;
        return at;
    }
    const auto [stop, error] = std::from_chars(begin, end, value);
    // from_chars leaves the value alone in this case. The search begins behind the mantissa, so it
    // finds the sign of the exponent and not that of the number: 1E-400 becomes 0, 1E400 the
    // greatest double.
    if (error == std::errc::result_out_of_range) // too small for a double, or too great
        value = std::memchr(at, '-', std::size_t(stop - at)) ? 0.0 : std::numeric_limits<double>::max();
    if (error == std::errc::result_out_of_range && isNegative)
        value = -value;
    return stop;
}

} // namespace

void Input::readEntity(const char* at, IfcPPEntity& entity)
{
    m_at = at;
    m_entity = &entity;
    m_attribute = nullptr;
    if (*m_at != '(') {
        report({"expected an opening parenthesis"});
        return;
    }
    const auto& attributes = classOf(entity).attributes;
    ++m_at;
    for (const Attribute& attribute : attributes) {
        m_attribute = &attribute;
        // Each attribute that is a set gets a number of its own, from 1 on, by which readReference
        // recognizes repeated entities.
        m_set += attribute.isSet;
        skipSpace();
        if (*m_at == '$' || *m_at == '*')
            ++m_at;
        else if (*m_at == ')')
            break;
        else if (attribute.type)
            attribute.type->read(memberAt(entity, attribute.offset), *this);
        else
            skipValue();

        skipSpace();
        // A reader that stopped too early leaves something here. If even skipping finds no comma
        // or parenthesis, the instance is at its end and the remaining members stay unset.
        if (*m_at != ',' && *m_at != ')') {
            unexpected("a comma");
            if (*m_at != ',' && *m_at != ')')
                return;
        }
        if (*m_at == ')') {
            // Points behind the last attribute read, so that the difference below is the number of
            // values: 2 for (1,2). It may lie past the table's end and is reset before report
            // could use it.
            m_attribute = &attribute + 1;
            break;
        }
        ++m_at;
        m_attribute = nullptr;
    }
    const auto count = m_attribute ? m_attribute - attributes.data() : std::ptrdiff_t(attributes.size());
    m_attribute = nullptr;
    if (count < std::ptrdiff_t(attributes.size()))
        report({"has ", std::to_string(count), " values, the schema ", std::to_string(attributes.size())});
    else if (skipSpace(); *m_at != ')')
        report({"has more values than the schema"});
}

bool Input::readValue(double& value)
{
    const char* behind = readReal(m_at, m_end, value);
    if (!behind || isWord(*behind) || *behind == '#') // 1.#INF is none
        return unexpected("a number");
    m_at = behind;
    return true;
}

bool Input::readValue(std::int64_t& value)
{
    // The 3 of 3.0 is read here, but the full stop behind it sends the value on to readReal.
    const auto [behind, error] = std::from_chars(m_at + (*m_at == '+'), m_end, value);
    if (error == std::errc() && *behind != '.' && !isWord(*behind)) {
        m_at = behind;
        return true;
    }
    // Some programs write whole numbers as reals.
    double real = 0;
    const char* realEnd = readReal(m_at, m_end, real);
    // The bound lies below 2^63 and is tested first, because converting a greater double to an
    // integer is undefined. 3.0 passes, 3.5 does not.
    if (!realEnd || isWord(*realEnd) || !(std::abs(real) < 9e18) || real != double(std::int64_t(real)))
        return unexpected("a whole number");
    value = std::int64_t(real);
    m_at = realEnd;
    return true;
}

bool Input::readValue(bool& value)
{
    const char* const at = m_at;
    const std::string text = toCapitals(std::string(readEnumeration()));
    if (text == "T" || text == "F") {
        value = text == "T";
        return true;
    }
    // Back to the first full stop, so that the message quotes the whole value.
    m_at = at;
    return unexpected(".T. or .F.");
}

bool Input::readValue(IfcPPLogicalEnum& value)
{
    const char* const at = m_at;
    const std::string text = toCapitals(std::string(readEnumeration()));
    if (text == "T" || text == "F" || text == "U") {
        value = text == "T"   ? IfcPPLogicalEnum::True
                : text == "F" ? IfcPPLogicalEnum::False
                              : IfcPPLogicalEnum::Unknown;
        return true;
    }
    m_at = at;
    return unexpected(".T., .F. or .U.");
}

bool Input::readValue(IfcPPText& value)
{
    if (*m_at != '\'')
        return unexpected("a text");
    const char* behind = skipText(m_at, m_end);
    // The cursor stays at the quote, which skipValue can't pass either, so readEntity gives up the
    // rest of the instance.
    if (!behind) {
        report({"a text without its closing quote"});
        return false;
    }
    // Without both quotes: 'abc' spans five characters, of which three are decoded.
    decodeText({m_at + 1, std::size_t(behind - m_at) - 2}, value.m_value);
    m_at = behind;
    return true;
}

bool Input::readValue(IfcPPBinary& value)
{
    const char* behind = *m_at == '"' ? m_at + 1 : m_at;
    while (isWord(*behind))
        ++behind;
    if (*m_at != '"' || *behind != '"')
        return unexpected("a binary value");
    value.m_value.assign(m_at + 1, behind);
    m_at = behind + 1;
    return true;
}

std::string_view Input::readEnumeration()
{
    const char* stop = *m_at == '.' ? m_at + 1 : m_at;
    while (isWord(*stop))
        ++stop;
    if (stop == m_at || *stop != '.')
        return {};
    const std::string_view text(m_at + 1, std::size_t(stop - m_at) - 1);
    m_at = stop + 1;
    return text;
}

// The position found becomes the value of the enumeration, so the items must stand in the order of
// its values.
int Input::readItem(const IfcPPItems& items)
{
    const char* const at = m_at;
    int item = -1;
    if (*at == '\'') { // some programs put quotes around the item
        IfcPPText text;
        item = readValue(text) ? items.find(std::wstring_view(text.m_value)) : -1;
    } else {
        item = items.find(readEnumeration());
    }
    if (item < 0) {
        m_at = at;
        unexpected("an item of the enumeration");
    }
    return item;
}

const std::shared_ptr<IfcPPEntity>* Input::readReference()
{
    const char* const digits = *m_at == '#' ? m_at + 1 : m_at;
    const char* at = digits;
    std::uint64_t number = 0;
    // Stops before the number can overflow. The digit left over then counts as a word character
    // below, and the reference is rejected.
    for (; isDigit(*at) && number < UINT64_MAX / 10 - 1; ++at)
        number = number * 10 + std::uint64_t(*at - '0');
    if (digits == m_at || at == digits || isWord(*at)) {
        unexpected("a reference");
        return nullptr;
    }
    const std::int64_t position = m_index.find(number);
    if (position < 0)
        report({"#", std::to_string(number), " is missing"});
    // Moves on before the checks, so that a missing or repeated entity doesn't lead to a second
    // message about a comma.
    m_at = at;
    // In (#5,#7,#5) the first #5 stores the number of this set, and the second finds it there and
    // is dropped without a message.
    if (position < 0 || (m_attribute->isSet && std::exchange(m_lastSets[std::size_t(position)], m_set) == m_set))
        return nullptr;
    return &m_entities[std::size_t(position)].second;
}

const std::shared_ptr<IfcPPEntity>* Input::readReference(IfcPPEntityEnum wanted)
{
    const auto* entity = readReference();
    if (!entity || isKindOf((*entity)->m_entity_enum, wanted))
        return entity;
    // The reference is already behind the cursor, so there is nothing to skip.
    report({"#", std::to_string((*entity)->m_entity_id), " is ", (*entity)->className(), ", which does not fit"});
    return nullptr;
}

std::shared_ptr<IfcPPObject> Input::readObject(const IfcPPClassSet& accepted)
{
    std::shared_ptr<IfcPPObject> object;
    if (!isWord(*m_at) || isDigit(*m_at)) {
        if (*m_at != '#') {
            unexpected("a reference or a value with its type");
            return nullptr;
        }
        if (const auto* entity = readReference())
            object = *entity;
    } else {
        const char* const begin = m_at;
        const char* behind = m_at;
        while (isWord(*behind))
            ++behind;
        const IfcPPEntityEnum number = findClass({begin, std::size_t(behind - begin)});
        // Only value classes can stand here with their name; entities are given by reference.
        const ValueClass* type = number > entityClassCount ? valueClassOf(number) : nullptr;
        m_at = behind;
        skipSpace();
        if (!type || *m_at != '(') {
            m_at = begin;
            unexpected("a value with its type");
            return nullptr;
        }
        ++m_at;
        skipSpace();
        if (*m_at == '$') // IFCLABEL($), which some programs write for an unset value
            ++m_at;
        else
            object = type->read(*this);
        skipSpace();
        if (*m_at != ')') {
            unexpected("a closing parenthesis");
            return nullptr;
        }
        ++m_at;
    }
    if (object && !accepted.contains(object->m_entity_enum)) {
        report({object->className(), " does not fit"});
        return nullptr;
    }
    return object;
}

bool Input::beginList()
{
    // The parenthesis stays, so that nextItem needs not know which item is the first.
    return *m_at == '(' || unexpected("a list");
}

bool Input::nextItem()
{
    skipSpace();
    // In (1 2,3) the 2 is reported and skipped up to the comma, and the list goes on with 3.
    if (*m_at != '(' && *m_at != ',' && *m_at != ')')
        unexpected("a comma");
    if (*m_at == ')') {
        ++m_at;
        return false;
    }
    // The instance ended inside the list. What has been read so far is kept.
    if (*m_at != '(' && *m_at != ',')
        return false;
    ++m_at;
    skipSpace();
    // An empty list ends here, and so does one with a comma behind its last item.
    if (*m_at != ')')
        return true;
    ++m_at;
    return false;
}

// An estimate for reserving memory: (1,2,3) gives 3, but an empty list gives 1, and commas within
// texts count too.
std::size_t Input::countItems() const
{
    std::size_t count = 1;
    for (const char* at = m_at; *at != ')' && *at != ';' && *at != '=' && *at != '\0'; ++at)
        count += *at == ',';
    return count;
}

void Input::skipValue()
{
    for (int depth = 0;; ++m_at) {
        switch (*m_at) {
        case '\'': {
            const char* behind = skipText(m_at, m_end);
            if (!behind)
                return;
            // The loop's own step then leads behind the closing quote.
            m_at = behind - 1;
            break;
        }
        case '(':
            ++depth;
            break;
        case ')':
            // A parenthesis opened within the value is closed and passed; one at depth 0 belongs
            // to the list around it and stays. From (1,(2,3)),4 this leads to the comma before the
            // 4.
            if (depth-- == 0)
                return;
            break;
        case ',':
            if (depth == 0)
                return;
            break;
        case ';':
        case '=':
            return;
        case '\0':
            // Zero bytes within the text are passed over; only the one at m_end stops.
            if (m_at == m_end)
                return;
            break;
        }
    }
}

// Needs m_entity, which readEntity sets first. Without a current attribute the message names the
// instance alone.
void Input::report(std::initializer_list<std::string_view> what) const
{
    std::string message(1, '#');
    message.append(std::to_string(m_entity->m_entity_id)).append(1, ' ').append(m_entity->className());
    if (m_attribute)
        message.append(1, '.').append(m_attribute->name);
    message.append(": ");
    for (const std::string_view part : what)
        message.append(part);
    m_onError(m_at, message);
}

bool Input::unexpected(std::string_view wanted)
{
    const char* const begin = m_at;
    // Skipping comes first, since it shows where the quoted text ends; at most 40 characters of it
    // are shown.
    skipValue();
    report({"expected ", wanted, ", found ", {begin, std::min<std::size_t>(std::size_t(m_at - begin), 40)}});
    return false;
}

} // namespace step
