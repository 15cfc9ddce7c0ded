#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <cstdint>
#include <map>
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

// Where mesh shapes may stand, also beside a door: by the parent and the id of the object that makes the opening.
struct ExportedOpenings : std::map<std::pair<std::uint32_t, std::uint32_t>, std::shared_ptr<IfcOpeningElement>>
{};

} // namespace aec
