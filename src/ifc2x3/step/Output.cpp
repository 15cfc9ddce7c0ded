/*
 * Appends entities and their values to m_text, one instance to a line. writeEntity walks the
 * attribute table of the class and calls the write function of each member's type, which comes
 * back to the overloads here. A number that isn't finite, or a reference to an entity without an
 * id, throws when the beginning of the instance is already in the text.
 */
#include "ifc2x3/step/Output.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "ifc2x3/step/Schema.h"
#include "ifc2x3/step/Text.h"

#include <charconv>
#include <cmath>

namespace step {

namespace {

std::wstring nameOf(const IfcPPEntity& entity)
{
    return L'#' + std::to_wstring(entity.m_entity_id) + L' ' + common::toWide(entity.className());
}

// Most numbers of a file have six decimals at most. When such a text reads back as the number, no other one of up to 15
// digits does, so it is the shortest, and a division finds it sooner than std::to_chars. False for any other number.
bool writeFewDecimals(double value, std::string& text)
{
    const double size = std::abs(value);
    if (!(size >= 1e-3 && size < 1e5)) // beyond, a power of ten may be shorter
        return false;
    // 12.5 gives 12500000, which divided by 1e6 is 12.5 again; 1.0/3 gives 333333, which doesn't
    // lead back, and is left to std::to_chars.
    const auto millionths = std::uint64_t(size * 1e6 + 0.5);
    if (double(millionths) / 1e6 != size)
        return false;
    char buffer[16] = {'-'};
    char* const begin = buffer + 1;
    char* end = std::to_chars(begin, buffer + sizeof buffer, millionths / 1000000).ptr;
    *end++ = '.';
    // Takes the leading digit and moves the others up: 50000 gives 0, then 500000 gives 5, so .05.
    // It stops at zero, so no trailing zeros appear and a whole number ends with its point.
    for (auto rest = std::uint32_t(millionths % 1000000); rest != 0; rest = rest % 100000 * 10)
        *end++ = char('0' + rest / 100000);
    const char* const first = value < 0 ? buffer : begin;
    text.append(first, std::size_t(end - first));
    return true;
}

} // namespace

void Output::writeEntity(const IfcPPEntity& entity)
{
    // Must come before the attributes, as the error messages further down dereference it.
    m_entity = &entity;
    writeNumber(entity.m_entity_id);
    m_text += '=';
    m_text += upperNames[entity.m_entity_enum];
    char before = '(';
    for (const Attribute& attribute : classOf(entity).attributes) {
        m_text += before;
        before = ',';
        if (!attribute.type)
            m_text += '*';
        else if (!attribute.type->write(memberAt(entity, attribute.offset), *this))
            m_text += attribute.isOptional ? "$" : attribute.type->unset;
    }
    // Without attributes the opening parenthesis is still to be written.
    m_text += before == '(' ? "();\n" : ");\n";
}

void Output::writeValue(double value)
{
    if (!std::isfinite(value))
        AEC_THROW(aec::InternalErrorException, nameOf(*m_entity) + L" holds a number that is not finite");
    if (writeFewDecimals(value, m_text))
        return;
    char buffer[40];
    char* const end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    // The point belongs before the exponent: 1e-05 has none, and becomes 1.E-05.
    char* const exponent = std::find(buffer, end, 'e');
    const bool hasPoint = std::find(buffer, exponent, '.') != exponent;
    m_text.append(buffer, std::size_t(exponent - buffer)).append(hasPoint ? 0 : 1, '.');
    if (exponent != end)
        m_text.append(1, 'E').append(exponent + 1, std::size_t(end - exponent) - 1);
}

void Output::writeValue(std::int64_t value)
{
    char buffer[24];
    m_text.append(buffer, std::size_t(std::to_chars(buffer, buffer + sizeof buffer, value).ptr - buffer));
}

void Output::writeValue(const IfcPPCount& value)
{
    // Whole numbers below 1e15 convert exactly and get no point: 3.0 becomes 3, but 2.5 stays 2.5.
    // NaN and infinity fail the first test and reach the throw in writeValue(double).
    if (std::abs(value.m_value) < 1e15 && value.m_value == std::trunc(value.m_value))
        writeValue(std::int64_t(value.m_value));
    else
        writeValue(value.m_value);
}

void Output::writeValue(IfcPPLogicalEnum value)
{
    m_text += value == IfcPPLogicalEnum::True ? ".T." : value == IfcPPLogicalEnum::False ? ".F." : ".U.";
}

void Output::writeValue(const IfcPPText& value)
{
    encodeText(value.m_value, m_text);
}

void Output::writeValue(const IfcPPBinary& value)
{
    m_text.append(1, '"').append(value.m_value).append(1, '"');
}

void Output::writeReference(const IfcPPEntity& entity)
{
    if (entity.m_entity_id == 0)
        AEC_THROW(aec::InternalErrorException, nameOf(*m_entity) + L" refers to an " +
                                                   common::toWide(entity.className()) + L" that is not in the model");
    writeNumber(entity.m_entity_id);
}

void Output::writeNumber(int id)
{
    char buffer[16] = {'#'};
    m_text.append(buffer, std::size_t(std::to_chars(buffer + 1, buffer + sizeof buffer, id).ptr - buffer));
}

void Output::writeObject(const IfcPPObject& object)
{
    if (isEntity(object)) {
        writeReference(static_cast<const IfcPPEntity&>(object));
        return;
    }
    m_text += upperNames[object.m_entity_enum];
    m_text += '(';
    // There is no value class for types that no select takes, so the object has to be one that a
    // select can hold.
    valueClassOf(object.m_entity_enum)->write(object, *this);
    m_text += ')';
}

} // namespace step
