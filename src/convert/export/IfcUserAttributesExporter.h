#pragma once

#include "ifc2x3/Types.h"

#include <memory>
#include <string>
#include <vector>

namespace aec {

class CProjectExportContext;
class IUserAttributeContainer;
struct Guid;

namespace ifc {

// Writes the user attributes of an object, and perhaps of its style, as one property set. Only those are written that
// the host wants in files and that are numbers or texts. Of several with one name the first that has a value counts.
class CIfcUserAttributesExporter
{
public:
    explicit CIfcUserAttributesExporter(CProjectExportContext& context) : m_context(context) {}

    void addUserAttributes(const IUserAttributeContainer& container);
    // With the attributes of another type of objects or styles.
    void addUserAttributes(const IUserAttributeContainer& container, const Guid& attributedEntityId);

    std::shared_ptr<IfcPropertySet> makePropertySet(); // null when there is nothing to write
    void exportTo(const std::shared_ptr<IfcObject>& object);

private:
    void addValue(const std::wstring& name, const IfcValue& value);

    CProjectExportContext& m_context;
    std::vector<std::pair<std::wstring, IfcValue>> m_values; // null for those that aren't set
};

std::shared_ptr<IfcPropertySet> makeUserAttributesPropertySet(const IUserAttributeContainer& container,
                                                              CProjectExportContext& context);
void exportUserAttributes(const std::shared_ptr<IfcObject>& object, const IUserAttributeContainer& container,
                          CProjectExportContext& context);

} // namespace ifc
} // namespace aec
