#pragma once

#include "ifc2x3/Forward.h"

#include <string>

// What kind of slab, covering, stair and so on a product is: the one enumeration that its class has for that.
namespace aec::ifc {

// In the form of a file, ".CEILING."; empty for none.
std::wstring getPredefinedTypeText(const IfcProduct& product);

// For a text that names no type, a product that must have one gets NOTDEFINED. A type of the user's own needs a name:
// the product's, unless it has an ObjectType.
void setPredefinedType(IfcProduct& product, const std::wstring& text);

// The same for the types of products. The styles of doors and windows have several such attributes, with commas between
// them. A type of the user's own is called by its name, unless it has an ElementType.
bool hasTypeKind(const IfcTypeProduct& type); // false when the file leaves it open
std::wstring getTypeKindText(const IfcTypeProduct& type);
void setTypeKind(IfcTypeProduct& type, const std::wstring& text);

} // namespace aec::ifc
