#include "convert/export/IfcUserAttributesExporter.h"

#include "base/Assertion.h"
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

namespace aec::ifc {

void CIfcUserAttributesExporter::addUserAttributes(const IUserAttributeContainer& container)
{
    addUserAttributes(container, container.getAttributedEntityId());
}

void CIfcUserAttributesExporter::addUserAttributes(const IUserAttributeContainer& container,
                                                   const Guid& attributedEntityId)
{
    AEC_ASSERT(attributedEntityId != ShapeTypes::UndefinedType);
    AEC_ASSERT(attributedEntityId != StyleTypes::UndefinedStyle);

    const IUserAttributeRegistry& registry = m_context.getAttributeDefinitions();
    for (const Guid& id : registry.getAttributeIds(attributedEntityId)) {
        const ParamDefinition& definition = registry.getParamDefinition(id);
        const ParamKind kind = definition.getKind();
        if (!registry.getAttributeFlags(attributedEntityId, id).isExported ||
            (kind != ParamKind::Real && kind != ParamKind::Text))
            continue;

        const std::wstring& name = getParamName(definition);
        if (!container.hasUserAttribute(id, registry)) {
            m_properties.addIdentifier(name, {});
            continue;
        }
        const UserAttributeValue value = container.getUserAttribute(id, registry);
        if (value.index() != definition.index()) {
            LOG(WARNING) << "Export to IFC: User attribute " << guidToString(id)
                         << " was written without its value: the kind differs from its definition.";
            m_properties.addIdentifier(name, {});
        } else if (kind == ParamKind::Real) {
            m_properties.addReal(name, std::get<std::size_t(ParamKind::Real)>(value));
        } else {
            m_properties.addIdentifier(name, std::get<std::size_t(ParamKind::Text)>(value));
        }
    }
}

std::shared_ptr<IfcPropertySet> CIfcUserAttributesExporter::makePropertySet()
{
    constexpr std::uint32_t setName = 98;
    return m_properties.makePropertySet(m_context.getNameProvider().getText(setName));
}

void CIfcUserAttributesExporter::exportTo(const std::shared_ptr<IfcObject>& object)
{
    CIfcRelationsMaker(m_context).createRelDefinesByProperties(object, makePropertySet());
}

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
