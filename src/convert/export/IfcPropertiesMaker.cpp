/*
 * Collects named values as IFC entities and groups them into sets that can be tied to an object.
 * The add methods only build entities in memory; they enter the model when a set, a complex
 * property or the plain list is asked for, so a maker dropped before that leaves nothing behind.
 * Making a set doesn't empty the maker: a second call would make another set from the same
 * entities, so take a new maker for each set.
 */
#include "convert/export/IfcPropertiesMaker.h"

#include "aecmath/Precise.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcComplexProperty.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcOwnerHistory.h"
#include "ifc2x3/IfcPropertyEnumeratedValue.h"
#include "ifc2x3/IfcPropertyListValue.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcQuantityArea.h"
#include "ifc2x3/IfcQuantityLength.h"
#include "ifc2x3/IfcQuantityVolume.h"
#include "ifc2x3/IfcQuantityWeight.h"

namespace aec::ifc {

// clang-format off
void CIfcPropertiesMaker::addReal(const std::wstring& name, double value) { addValue(name, IfcReal(value)); }
void CIfcPropertiesMaker::addInteger(const std::wstring& name, int value) { addValue(name, IfcInteger(value)); }
void CIfcPropertiesMaker::addBoolean(const std::wstring& name, bool value) { addValue(name, IfcBoolean(value)); }
// The wrapper decides the type that is written along with the value: the same 3 is an IfcInteger
// from addInteger and an IfcCountMeasure from here.
void CIfcPropertiesMaker::addCount(const std::wstring& name, int value) { addValue(name, IfcCountMeasure(value)); }
void CIfcPropertiesMaker::addLabel(const std::wstring& name, const std::wstring& value) { addValue(name, IfcLabel(value)); }
void CIfcPropertiesMaker::addIdentifier(const std::wstring& name, const std::wstring& value) { addValue(name, IfcIdentifier(value)); }
// clang-format on

void CIfcPropertiesMaker::addPositiveLength(const std::wstring& name, double value)
{
    // IfcPositiveLengthMeasure allows only values above zero, so for zero or less the whole
    // property is missing.
    if (aecmath::MetricPrecise(value) > 0)
        addValue(name, IfcPositiveLengthMeasure(value));
}

// Names aren't compared with those already collected. IFC wants them unique within a set, which is
// up to the caller.
void CIfcPropertiesMaker::addValue(const std::wstring& name, const IfcValue& value)
{
    auto property = m_context.makeEntity<IfcPropertySingleValue>();
    property->m_Name = name;
    property->m_NominalValue = value;
    addProperty(property);
}

void CIfcPropertiesMaker::addEnumeratedValue(const std::wstring& name, const std::wstring& value)
{
    auto property = m_context.makeEntity<IfcPropertyEnumeratedValue>();
    property->m_Name = name;
    // A list with one label; the enumeration it comes from isn't referenced, so a reader sees just
    // the chosen value.
    property->m_EnumerationValues = {IfcLabel(value)};
    addProperty(property);
}

void CIfcPropertiesMaker::addListValue(const std::wstring& name, std::vector<IfcValue> values)
{
    auto property = m_context.makeEntity<IfcPropertyListValue>();
    property->m_Name = name;
    property->m_ListValues = std::move(values);
    addProperty(property);
}

namespace {
// Shared by properties and quantities, whose base entities differ.
template <class Entity>
void insertAll(CProjectExportContext& context, const std::vector<std::shared_ptr<Entity>>& entities)
{
    for (const auto& entity : entities)
        context.insertEntity(entity);
}
} // namespace

void CIfcPropertiesMaker::exportTo(const std::shared_ptr<IfcObject>& object, const std::wstring& name)
{
    // No check for an empty maker is needed: makePropertySet then returns null, and
    // createRelDefinesByProperties skips a null set.
    CIfcRelationsMaker(m_context).createRelDefinesByProperties(object, makePropertySet(name));
}

std::shared_ptr<IfcPropertySet> CIfcPropertiesMaker::makePropertySet(const std::wstring& name)
{
    // Checked before anything is inserted, since a set without properties isn't valid in IFC.
    if (m_properties.empty())
        return nullptr;
    auto properties = makeProperties();
    auto set = m_context.insertRoot<IfcPropertySet>();
    set->m_Name = name;
    set->m_HasProperties = std::move(properties);
    return set;
}

std::shared_ptr<IfcComplexProperty> CIfcPropertiesMaker::makeComplexProperty(const std::wstring& name,
                                                                             const std::wstring& usageName)
{
    if (m_properties.empty())
        return nullptr;
    auto properties = makeProperties();
    // A complex property is a property and not an IfcRoot, so it has no GUID or owner history and
    // goes in with insertEntity, not insertRoot.
    auto complex = m_context.insertEntity<IfcComplexProperty>();
    complex->m_Name = name;
    complex->m_UsageName = usageName;
    complex->m_HasProperties = std::move(properties);
    return complex;
}

// Returns a copy and keeps the collected list, so hasProperties gives the same answer afterwards.
// An empty maker gives an empty list, not null.
std::vector<std::shared_ptr<IfcProperty>> CIfcPropertiesMaker::makeProperties()
{
    insertAll(m_context, m_properties);
    return m_properties;
}

namespace {
// No quantity may be below zero; what odd sizes and densities lead to is left out.
template <class Quantity, class Value>
void addQuantity(std::vector<std::shared_ptr<IfcPhysicalQuantity>>& quantities, const std::wstring& name,
                 Value Quantity::*member, double value)
{
    // Written as a negated comparison so that NaN is caught as well: NaN >= 0 is false, and the
    // quantity is dropped like -5. Zero is kept.
    if (!(value >= 0))
        return;
    auto quantity = std::make_shared<Quantity>();
    quantity->m_Name = name;
    (*quantity).*member = value;
    quantities.push_back(std::move(quantity));
}
} // namespace

// Digits beyond a millionth of a millimetre are noise: they would make 6300 a 6299.999999999999.
void CIfcQuantitiesMaker::addLength(const std::wstring& name, double value)
{
    // Rounding comes before the check for negative values: -0.0000001 becomes zero and is written,
    // while -0.00001 stays below zero and is dropped.
    addQuantity(m_quantities, name, &IfcQuantityLength::m_LengthValue, aecmath::roundValue(value, 6));
}

void CIfcQuantitiesMaker::addArea(const std::wstring& name, double value)
{
    // Areas, volumes and weights go in unrounded, unlike lengths.
    addQuantity(m_quantities, name, &IfcQuantityArea::m_AreaValue, value);
}

void CIfcQuantitiesMaker::addVolume(const std::wstring& name, double value)
{
    addQuantity(m_quantities, name, &IfcQuantityVolume::m_VolumeValue, value);
}

void CIfcQuantitiesMaker::addWeight(const std::wstring& name, double value)
{
    addQuantity(m_quantities, name, &IfcQuantityWeight::m_WeightValue, value);
}

void CIfcQuantitiesMaker::exportTo(const std::shared_ptr<IfcObject>& object, const std::wstring& name)
{
    // IfcElementQuantity is a property set definition too, so the same relation ties it to the
    // object.
    CIfcRelationsMaker(m_context).createRelDefinesByProperties(object, makeElementQuantity(name));
}

std::shared_ptr<IfcElementQuantity> CIfcQuantitiesMaker::makeElementQuantity(const std::wstring& name)
{
    if (m_quantities.empty())
        return nullptr;
    insertAll(m_context, m_quantities);
    auto set = m_context.insertRoot<IfcElementQuantity>();
    set->m_Name = name;
    set->m_Quantities = m_quantities;
    return set;
}

} // namespace aec::ifc
