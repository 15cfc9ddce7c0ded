/*
 * Turns user attributes into one property set. Attributes of several containers can be added
 * before the set is made; they are merged by name in m_values, where a null value stands for an
 * attribute that is defined but has no usable value. The free functions at the end do all steps
 * for a single container.
 */
#include "convert/export/IfcUserAttributesExporter.h"

#include "base/Assertion.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/ProjectExportContext.h"
#include "hostapi/IMui.h"
#include "hostapi/IUserAttributeRegistry.h"
#include "ifc2x3/IfcObject.h"
#include "ifc2x3/IfcPropertySet.h"
#include "model/core/ShapeTypes.h"
#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"

#include <glog/logging.h>

#include <cmath>

namespace aec::ifc {

void CIfcUserAttributesExporter::addUserAttributes(const IUserAttributeContainer& container)
{
    addUserAttributes(container, container.getAttributedEntityId());
}

// The id decides which definitions are looked up, the container only supplies the values, so the
// two may come from different places.
void CIfcUserAttributesExporter::addUserAttributes(const IUserAttributeContainer& container,
                                                   const Guid& attributedEntityId)
{
    AEC_ASSERT(attributedEntityId != ShapeTypes::UndefinedType);
    AEC_ASSERT(attributedEntityId != StyleTypes::UndefinedStyle);

    const IUserAttributeRegistry& registry = m_context.getAttributeDefinitions();
    for (const Guid& id : registry.getAttributeIds(attributedEntityId)) {
        const ParamDefinition& definition = registry.getParamDefinition(id);
        const ParamKind kind = definition.getKind();
        // Only Real and Text get past this point; the last branch of the loop relies on it when it
        // takes whatever isn't a number as text.
        if (!registry.getAttributeFlags(attributedEntityId, id).isExported ||
            (kind != ParamKind::Real && kind != ParamKind::Text))
            continue;

        const std::wstring& name = getParamName(definition);
        if (!container.hasUserAttribute(id, registry)) {
            // The name is kept even without a value, so the property still appears in the set.
            addValue(name, nullptr);
            continue;
        }
        const UserAttributeValue value = container.getUserAttribute(id, registry);
        const double* number = std::get_if<std::size_t(ParamKind::Real)>(&value);
        // A value of another kind than its definition, a NaN or an infinity counts as missing, and
        // the export goes on.
        if (value.index() != definition.index() || (number && !std::isfinite(*number))) {
            LOG(WARNING) << "Export to IFC: User attribute " << guidToString(id)
                         << " was written without its value, which doesn't fit its definition.";
            addValue(name, nullptr);
        } else if (number) {
            addValue(name, IfcReal(*number));
        } else {
            addValue(name, IfcIdentifier(std::get<std::size_t(ParamKind::Text)>(value)));
        }
    }
}

// The first real value wins, and a null only holds the place. For one name, adding null, "red" and
// "blue" in turn leaves "red", at the position where the name first came up.
void CIfcUserAttributesExporter::addValue(const std::wstring& name, const IfcValue& value)
{
    const auto known = std::ranges::find(m_values, name, &std::pair<std::wstring, IfcValue>::first);
    if (known == m_values.end())
        m_values.emplace_back(name, value);
    else if (!known->second)
        known->second = value;
}

std::shared_ptr<IfcPropertySet> CIfcUserAttributesExporter::makePropertySet()
{
    constexpr std::uint32_t setName = 98;
    CIfcPropertiesMaker properties(m_context);
    // What is still null is written as a default IfcIdentifier, also for an attribute defined as
    // Real.
    for (const auto& [name, value] : m_values)
        properties.addValue(name, value ? value : IfcIdentifier());
    return properties.makePropertySet(m_context.getNameProvider().getText(setName));
}

void CIfcUserAttributesExporter::exportTo(const std::shared_ptr<IfcObject>& object)
{
    // Without any attributes the set is null, and no relation is made.
    CIfcRelationsMaker(m_context).createRelDefinesByProperties(object, makePropertySet());
}

// For callers that attach the set themselves; exportUserAttributes also ties it to the object.
std::shared_ptr<IfcPropertySet> makeUserAttributesPropertySet(const IUserAttributeContainer& container,
                                                              CProjectExportContext& context)
{
    CIfcUserAttributesExporter exporter(context);
    exporter.addUserAttributes(container);
    return exporter.makePropertySet();
}

void exportUserAttributes(const std::shared_ptr<IfcObject>& object, const IUserAttributeContainer& container,
                          CProjectExportContext& context)
{
    CIfcUserAttributesExporter exporter(context);
    exporter.addUserAttributes(container);
    exporter.exportTo(object);
}

} // namespace aec::ifc
