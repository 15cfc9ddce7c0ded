#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace aec {

struct ElementExport;

// What an opening takes out of elements, whatever these are. Openings of one hole in several elements share the items.
struct OpeningBody
{
    std::uint32_t levelId;
    MbPlacement3D placement; // on the level; the items count from it
    std::vector<std::shared_ptr<IfcRepresentationItem>> items;
    std::wstring name;
    const wchar_t* type = L"Opening"; // "Recess" for one that ends inside the element
};

// Writes it as an opening in an element that was exported before.
std::shared_ptr<IfcOpeningElement> exportOpening(const ElementExport& run, std::uint32_t elementId,
                                                 const OpeningBody& body);

} // namespace aec
