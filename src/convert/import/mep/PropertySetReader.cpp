/*
 * Reads values out of a property set by name, as texts, codes, lengths, flags or whole numbers.
 * The getters share one path: find() looks the property up, and readOrLog() runs the conversion
 * and turns an exception into a log entry. Callers get an empty result for a missing property and
 * for an unreadable one, and can't tell the two apart.
 */
#include "convert/import/mep/PropertySetReader.h"

#include "convert/core/IfcImportError.h"
#include "convert/core/IfcMeasureFactorsProvider.h"
#include "convert/core/MepPropertyNames.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcTypeObject.h"

namespace aec {

namespace {

template <class Read>
auto readOrLog(const std::shared_ptr<IfcProperty>& property, Read read) -> std::optional<decltype(read(*property))>
{
    // A missing property leaves no log entry, just a failed reading does.
    if (property)
        try {
            return read(*property);
        } catch (const std::exception& error) {
            CIfcImportLogger::logImportError(error, *property);
        }
    return std::nullopt;
}

} // namespace

// A type without such a set gives a reader that finds nothing, as find() checks for null.
CPropertySetReader::CPropertySetReader(const IfcTypeObject& type, const wchar_t* setName,
                                       const ifc::CIfcMeasureFactorsProvider& factors)
    : CPropertySetReader(ifc::findTypePropertySetByName(type, setName), factors)
{}

std::shared_ptr<IfcProperty> CPropertySetReader::find(const wchar_t* name) const
{
    return m_set ? ifc::findPropertyByName(m_set->m_HasProperties, name) : nullptr;
}

std::vector<std::wstring> CPropertySetReader::getTexts(const wchar_t* name) const
{
    return readOrLog(find(name), ifc::getPropertyTexts).value_or(std::vector<std::wstring>());
}

std::optional<std::wstring> CPropertySetReader::getText(const wchar_t* name) const
{
    const auto texts = getTexts(name);
    return texts.empty() ? std::nullopt : std::optional(texts.front());
}

std::optional<std::uint32_t> CPropertySetReader::getCode(const mep::CodedProperty& property) const
{
    // The code is the index in property.texts, which ends at its size or at the first null. With
    // the texts "a", "b" and null, "b" gives 1. If the property holds "x" and "b", "x" has no code
    // and the search goes on to "b".
    for (const std::wstring& text : getTexts(property.name))
        for (std::uint32_t code = 0; code < property.texts.size() && property.texts[code]; ++code)
            if (text == property.texts[code])
                return code;
    return std::nullopt;
}

std::optional<Length> CPropertySetReader::getLength(const wchar_t* name) const
{
    return readOrLog(find(name), [&](const IfcProperty& property) {
        // The throw below ends in readOrLog(), so a value of another type is logged and gives
        // nothing.
        const auto length = std::dynamic_pointer_cast<IfcLengthMeasure>(ifc::getIfcPropertySingleValue(property));
        if (!length)
            IFC_IMPORT_THROW(property, L"Unexpected property type");
        // In a file in metres, 0.05 becomes 50.
        return Length(m_factors.toMillimetres(length->m_value));
    });
}

std::optional<Length> CPropertySetReader::getLengthOrNumber(const wchar_t* name) const
{
    const auto property = std::dynamic_pointer_cast<IfcPropertySingleValue>(find(name));
    // A real number has no unit and passes unconverted: 50 stays 50 mm even in a file in metres.
    // Other values go to getLength(), which converts or logs them.
    if (const auto number = std::dynamic_pointer_cast<IfcReal>(property ? property->m_NominalValue : nullptr))
        return number->m_value;
    return property ? getLength(name) : std::nullopt;
}

std::optional<bool> CPropertySetReader::getFlag(const wchar_t* name) const
{
    // An empty result means that the flag isn't told, which differs from false.
    return readOrLog(find(name),
                     [](const IfcProperty& property) { return ifc::getPropertyValue<IfcBoolean>(property).m_value; });
}

std::optional<std::int64_t> CPropertySetReader::getInteger(const wchar_t* name) const
{
    // The return type is spelt out so that the optional holds 64 bits, whatever the width of
    // m_value.
    return readOrLog(find(name), [](const IfcProperty& property) -> std::int64_t {
        return ifc::getPropertyValue<IfcInteger>(property).m_value;
    });
}

} // namespace aec
