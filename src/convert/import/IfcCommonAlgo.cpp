/*
 * Answers questions that several importers ask of an IFC file: the value of a property, the solid
 * under a chain of boolean results, and the level of a product. The find functions return null
 * when there is nothing, while the get functions for property values throw an import error that
 * names the property. The level functions fall back on one another, from the product's own storey
 * to the lowest level there is, and throw when there is none.
 */
#include "convert/import/IfcCommonAlgo.h"

#include "aecmath/Precise.h"
#include "convert/core/IfcImportError.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcBooleanResult.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcProperty.h"
#include "ifc2x3/IfcPropertyEnumeratedValue.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcSweptAreaSolid.h"
#include "model/elements/Level.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

#include <set>

namespace aec::ifc {

// Of several properties with the same name the first is returned. Those without a name are passed
// over before their text is read.
std::shared_ptr<IfcProperty> findPropertyByName(const std::vector<std::shared_ptr<IfcProperty>>& properties,
                                                std::wstring_view name)
{
    for (const auto& property : properties)
        if (property->m_Name != nullptr && textOf(property->m_Name) == name)
            return property;
    return nullptr;
}

// Null can mean that the set is missing or that the property is missing in it.
std::shared_ptr<IfcProperty> findProperty(const IfcObject& object, std::wstring_view setName, std::wstring_view name)
{
    const auto set = findPropertySetByName(object, setName);
    return set ? findPropertyByName(set->m_HasProperties, name) : nullptr;
}

// The result is never null, so callers may dereference it. It refers into the property and is
// valid as long as that lives.
const IfcValue& getIfcPropertySingleValue(const IfcProperty& property)
{
    const auto* single = dynamic_cast<const IfcPropertySingleValue*>(&property);
    if (!single)
        IFC_IMPORT_THROW(property, L"Unexpected property type");
    if (!single->m_NominalValue)
        IFC_IMPORT_THROW(property, L"Invalid nominal value");
    return single->m_NominalValue;
}

const IfcPPObject& getPropertyObject(const IfcProperty& property, IfcPPEntityEnum valueClass)
{
    const IfcValue& value = getIfcPropertySingleValue(property);
    // Compares the exact class: a value stored as IfcText is refused when IfcLabel is asked for,
    // although both hold text.
    if (value->m_entity_enum != valueClass)
        IFC_IMPORT_THROW(property, L"Unexpected property type");
    return *value;
}

// An enumerated property gives its labels without the empty ones, and so possibly none. Any other
// property is read as a single label, which is returned even if empty.
std::vector<std::wstring> getPropertyTexts(const IfcProperty& property)
{
    const auto* enumerated = dynamic_cast<const IfcPropertyEnumeratedValue*>(&property);
    if (!enumerated)
        return {getPropertyValue<IfcLabel>(property).m_value};
    std::vector<std::wstring> texts;
    for (const IfcValue& value : enumerated->m_EnumerationValues)
        if (const auto label = std::dynamic_pointer_cast<IfcLabel>(value); label && !label->m_value.empty())
            texts.push_back(label->m_value);
    return texts;
}

std::wstring importMark(const IfcObject& object)
{
    const auto single =
        std::dynamic_pointer_cast<IfcPropertySingleValue>(findProperty(object, L"Identity Data", L"Mark"));
    if (!single)
        return {};
    // Reads label or text and doesn't throw, since a missing or odd mark shouldn't cost the
    // element. A null value fails both casts and ends in an empty mark.
    if (const auto label = std::dynamic_pointer_cast<IfcLabel>(single->m_NominalValue))
        return label->m_value;
    if (const auto text = std::dynamic_pointer_cast<IfcText>(single->m_NominalValue))
        return text->m_value;
    return {};
}

// Goes down the first operands alone, as these are what the others are applied to. For (solid - a)
// - b it takes two steps to reach the solid; a and b aren't looked at. Null when the chain ends in
// anything else.
std::shared_ptr<IfcSweptAreaSolid> getFirstSweptAreaSolid(const IfcBooleanResult& result)
{
    std::set<const IfcBooleanResult*> visited;
    // The visited set ends the loop when a broken file has a result that contains itself through
    // its first operands.
    for (const IfcBooleanResult* boolean = &result; boolean && visited.insert(boolean).second;) {
        const IfcBooleanOperand& operand = boolean->m_FirstOperand;
        if (auto solid = std::dynamic_pointer_cast<IfcSweptAreaSolid>(operand))
            return solid;
        boolean = dynamic_cast<const IfcBooleanResult*>(operand.get());
    }
    return nullptr;
}

// A body of two or more items doesn't count, even if all of them are swept solids.
bool isSweptSolidBody(const IfcRepresentation& representation)
{
    return representation.m_Items.size() == 1 && textOf(representation.m_RepresentationIdentifier) == L"Body" &&
           textOf(representation.m_RepresentationType) == L"SweptSolid";
}

const drawing::CLevel& getLevelWithMinimumHeight(const IObjectProvider& provider)
{
    const drawing::CLevel* lowest = nullptr;
    for (const IModelObject* object : CObjectSet(provider, CObjectSet::Content::All, {drawing::CLevel::c_typeCode})) {
        const auto* level = shapeCast<drawing::CLevel>(object);
        // Of levels at the same elevation the first one stays. With 0, -3 and 2 the result is the
        // level at -3.
        if (!lowest || aecmath::MetricPrecise(level->getElevation()) < lowest->getElevation())
            lowest = level;
    }
    if (!lowest)
        AEC_THROW(IfcImportException, L"There is no any levels in the source");
    return *lowest;
}

// The id in the context may lead to no level in this provider. Then all levels are searched, which
// throws if there are none.
const drawing::CLevel& getLowestImportedLevel(const CIfcImportContext& context, const IObjectProvider& provider)
{
    const auto* level = shapeCast<drawing::CLevel>(provider.get(context.getLowestLevelId()));
    return level ? *level : getLevelWithMinimumHeight(provider);
}

const drawing::CLevel& getTuvelLevel(const IfcProduct& product, const CIfcImportContext& context,
                                     const IObjectProvider& provider)
{
    const auto* element = dynamic_cast<const IfcElement*>(&product);
    // Elements and other products, such as spaces, are tied to their storey by different
    // relations, hence the two lookups.
    const auto storey = element ? getStoreyOfElement(*element) : getDecomposingStorey(product);
    const auto* level =
        storey ? shapeCast<drawing::CLevel>(provider.get(context.getObjectId(storey->m_entity_id))) : nullptr;
    // Reached with null when the product has no storey or the storey didn't become a level. The
    // product then goes to the lowest level instead of failing.
    return level ? *level : getLowestImportedLevel(context, provider);
}

} // namespace aec::ifc
