#pragma once

#include "ifc2x3/Forward.h"
#include "model/mepstyles/ParameterTypes.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace aec {

namespace ifc {
class CIfcMeasureFactorsProvider;
}
namespace mep {
struct CodedProperty;
}

// A property set of a type or a port. What it doesn't have gives nothing, and so does a property that can't be read,
// which is logged.
class CPropertySetReader
{
public:
    CPropertySetReader(std::shared_ptr<IfcPropertySet> set, const ifc::CIfcMeasureFactorsProvider& factors)
        : m_set(std::move(set)), m_factors(factors)
    {}
    CPropertySetReader(const IfcTypeObject& type, const wchar_t* setName,
                       const ifc::CIfcMeasureFactorsProvider& factors);

    std::optional<std::wstring> getText(const wchar_t* name) const;
    std::optional<std::uint32_t> getCode(const mep::CodedProperty& property) const; // of the first text that has one
    std::optional<Length> getLength(const wchar_t* name) const;
    std::optional<Length> getLengthOrNumber(const wchar_t* name) const; // a plain number is in mm
    std::optional<bool> getFlag(const wchar_t* name) const;
    std::optional<std::int64_t> getInteger(const wchar_t* name) const;

private:
    std::shared_ptr<IfcProperty> find(const wchar_t* name) const;
    std::vector<std::wstring> getTexts(const wchar_t* name) const;

    std::shared_ptr<IfcPropertySet> m_set;
    const ifc::CIfcMeasureFactorsProvider& m_factors;
};

} // namespace aec
