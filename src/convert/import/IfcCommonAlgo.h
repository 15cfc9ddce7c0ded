#pragma once

#include "ifc2x3/Forward.h"
#include "ifc2x3/IfcPPAttributes.h"

#include <optional>
#include <string>
#include <vector>

// Small things that importers share: properties, levels, forms of representations.
namespace aec {

class CIfcImportContext;
class IObjectProvider;

namespace drawing {
class CLevel;
}

namespace ifc {

// The value of a property, when it is of this very class; for getPropertyValue below.
const IfcPPObject& getPropertyObject(const IfcProperty& property, IfcPPEntityEnum valueClass);

// The first property of this name, or null.
std::shared_ptr<IfcProperty> findPropertyByName(const std::vector<std::shared_ptr<IfcProperty>>& properties,
                                                std::wstring_view name);

// The same in a property set of the object.
std::shared_ptr<IfcProperty> findProperty(const IfcObject& object, std::wstring_view setName, std::wstring_view name);

// The value of a single-value property. Throws IfcImportException when it is another property or has none.
const IfcValue& getIfcPropertySingleValue(const IfcProperty& property);
// The same as exactly this class of values: getPropertyValue<IfcReal>(property), or for a length in mm
// factors.getLength(getPropertyValue<IfcLengthMeasure>(property)).
template <class Value>
Value getPropertyValue(const IfcProperty& property)
{
    return static_cast<const IfcPPValueObject<Value>&>(getPropertyObject(property, Value::s_class));
}
// The labels of an enumerated property, the empty ones left out, or the one of a single-value property. Throws like
// getIfcPropertySingleValue.
std::vector<std::wstring> getPropertyTexts(const IfcProperty& property);

// The object's "Mark", empty when the file has none.
std::wstring importMark(const IfcObject& object);

// The swept solid that a chain of boolean results starts from, or null.
std::shared_ptr<IfcSweptAreaSolid> getFirstSweptAreaSolid(const IfcBooleanResult& result);
// One item, "Body" and "SweptSolid".
bool isSweptSolidBody(const IfcRepresentation& representation);

// The level made from the storey in which the element or space lies. The lowest one of this import when there is no
// such storey, or when it couldn't be imported.
const drawing::CLevel& getTuvelLevel(const IfcProduct& product, const CIfcImportContext& context,
                                     const IObjectProvider& provider);
const drawing::CLevel& getLowestImportedLevel(const CIfcImportContext& context, const IObjectProvider& provider);
const drawing::CLevel& getLevelWithMinimumHeight(const IObjectProvider& provider);

} // namespace ifc
} // namespace aec
