#pragma once

#include "ifc2x3/Forward.h"

#include <memory>
#include <string>

namespace aec {

class CAirAccessoryStyle;
class CAirComponentStyle;
class CAirEquipmentStyle;
class CMepEquipment2Style;
class CPipeAccessoryStyle;
class CPipeComponentStyle;
class CPlumbingFixtureStyle;
class CProjectExportContext;
class CTemplatedStyle;
class IStyleTemplateSource;
enum class eStyleType : std::uint32_t;

// What a style is in a file: the class and kind of its type, and the class of its occurrences.
struct MepType
{
    // Entities that aren't in the model yet. What is of a kind of the user's own gets the name of the style for it.
    std::shared_ptr<IfcDistributionElementType> (*makeType)(CProjectExportContext&,
                                                            const std::wstring& styleName) = nullptr;
    std::shared_ptr<IfcDistributionElement> (*makeOccurrence)(const std::wstring& styleName) = nullptr;
    bool isGeneric = false; // a type that says no more than its name and what users add
};

MepType getMepType(const CPipeAccessoryStyle& style);
MepType getMepType(const CPipeComponentStyle& style);
MepType getMepType(const CAirAccessoryStyle& style);
MepType getMepType(const CAirComponentStyle& style);
MepType getMepType(const CMepEquipment2Style& style);
MepType getMepType(const CAirEquipmentStyle& style);
MepType getMepType(const CPlumbingFixtureStyle& style);
MepType getMepType(eStyleType type, const CTemplatedStyle& style, const IStyleTemplateSource& templates);

} // namespace aec
