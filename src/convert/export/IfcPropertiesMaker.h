#pragma once

#include "ifc2x3/Forward.h"

#include <memory>
#include <string>
#include <vector>

namespace aec {

class CProjectExportContext;

namespace ifc {

// Collects properties, then makes one set of them, or one complex property:
//
//     CIfcPropertiesMaker properties(context);
//     properties.addBoolean(L"IsExternal", true);
//     properties.exportTo(wall, L"Pset_WallCommon");
//
// Values are written as they come, lengths in mm.
class CIfcPropertiesMaker
{
public:
    explicit CIfcPropertiesMaker(CProjectExportContext& context) : m_context(context) {}

    void addReal(const std::wstring& name, double value);
    void addInteger(const std::wstring& name, int value);
    void addBoolean(const std::wstring& name, bool value);
    void addCount(const std::wstring& name, int value);
    void addPositiveLength(const std::wstring& name, double value); // nothing for 0, as inside a full pipe
    void addLabel(const std::wstring& name, const std::wstring& value);
    void addIdentifier(const std::wstring& name, const std::wstring& value);
    void addValue(const std::wstring& name, const IfcValue& value);
    void addEnumeratedValue(const std::wstring& name, const std::wstring& value);
    void addListValue(const std::wstring& name, std::vector<IfcValue> values);
    void addProperty(const std::shared_ptr<IfcProperty>& property) { m_properties.push_back(property); }
    bool hasProperties() const { return !m_properties.empty(); }

    // As a set of the object's own; nothing happens when nothing was collected.
    void exportTo(const std::shared_ptr<IfcObject>& object, const std::wstring& name);
    // Null when nothing was collected.
    std::shared_ptr<IfcPropertySet> makePropertySet(const std::wstring& name);
    std::shared_ptr<IfcComplexProperty> makeComplexProperty(const std::wstring& name, const std::wstring& usageName);
    // For what has a list of its own.
    std::vector<std::shared_ptr<IfcProperty>> makeProperties();

private:
    CProjectExportContext& m_context;
    std::vector<std::shared_ptr<IfcProperty>> m_properties;
};

// The same for quantities, in mm, mm2, mm3 and kg.
class CIfcQuantitiesMaker
{
public:
    explicit CIfcQuantitiesMaker(CProjectExportContext& context) : m_context(context) {}

    void addLength(const std::wstring& name, double value);
    void addArea(const std::wstring& name, double value);
    void addVolume(const std::wstring& name, double value);
    void addWeight(const std::wstring& name, double value);

    void exportTo(const std::shared_ptr<IfcObject>& object, const std::wstring& name);
    // Null when nothing was collected.
    std::shared_ptr<IfcElementQuantity> makeElementQuantity(const std::wstring& name);

private:
    CProjectExportContext& m_context;
    std::vector<std::shared_ptr<IfcPhysicalQuantity>> m_quantities;
};

} // namespace ifc
} // namespace aec
