#pragma once

#include "convert/export/IfcPropertiesMaker.h"

namespace aec {

class IUserAttributeContainer;
struct Guid;

namespace ifc {

// Writes the user attributes of an object, and perhaps of its style, as one property set. Only those are written that
// the host wants in files and that are numbers or texts.
class CIfcUserAttributesExporter
{
public:
    explicit CIfcUserAttributesExporter(CProjectExportContext& context) : m_context(context), m_properties(context) {}

    void addUserAttributes(const IUserAttributeContainer& container);
    // With the attributes of another type of objects or styles.
    void addUserAttributes(const IUserAttributeContainer& container, const Guid& attributedEntityId);

    std::shared_ptr<IfcPropertySet> makePropertySet(); // null when there is nothing to write
    void exportTo(const std::shared_ptr<IfcObject>& object);

private:
    CProjectExportContext& m_context;
    CIfcPropertiesMaker m_properties;
};

std::shared_ptr<IfcPropertySet> makeUserAttributesPropertySet(const IUserAttributeContainer& container,
                                                              CProjectExportContext& context);
void exportUserAttributes(const std::shared_ptr<IfcObject>& object, const IUserAttributeContainer& container,
                          CProjectExportContext& context);

} // namespace ifc
} // namespace aec
