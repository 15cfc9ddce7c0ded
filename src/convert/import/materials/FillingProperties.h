#pragma once

#include "convert/import/ElementImport.h"
#include "ifc2x3/IfcTypeObject.h"

#include <optional>

// What the imports of door and window styles have in common.
namespace aec {

// The lining of a style, or null, and all of its panels.
template <class Lining, class Panel>
struct FillingProperties
{
    std::shared_ptr<Lining> lining;
    std::vector<std::shared_ptr<Panel>> panels;

    explicit FillingProperties(const IfcTypeObject& style)
    {
        for (const auto& set : style.m_HasPropertySets) {
            if (auto found = std::dynamic_pointer_cast<Lining>(set))
                lining = std::move(found);
            if (auto found = std::dynamic_pointer_cast<Panel>(set))
                panels.push_back(std::move(found));
        }
    }
};

// In mm.
template <class Length>
std::optional<double> readLength(const IfcPPOptional<Length>& length, const CIfcImportContext& context)
{
    return length ? std::optional(context.getMeasureFactors().getLength(length)) : std::nullopt;
}

} // namespace aec
