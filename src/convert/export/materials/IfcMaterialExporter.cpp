/*
 * Turns the project's materials into IFC2x3 entities: an IfcMaterial with a coloured
 * representation, density and conductivity where they are set, and a set of extended properties.
 * Requests go through a map of what has been exported, so a repeated id gets the same entity and
 * inserts nothing more. The default material lives in that map under the empty id, but is built on
 * a path of its own, without a colour or a project material behind it. Nothing has to be prepared
 * in advance, as the first request for an id does the writing.
 */
#include "convert/export/materials/IfcMaterialExporter.h"

#include "base/Exceptions.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcExtendedMaterialProperties.h"
#include "ifc2x3/IfcGeneralMaterialProperties.h"
#include "ifc2x3/IfcGeometricRepresentationContext.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialDefinitionRepresentation.h"
#include "ifc2x3/IfcProperty.h"
#include "ifc2x3/IfcStyledItem.h"
#include "ifc2x3/IfcStyledRepresentation.h"
#include "ifc2x3/IfcThermalMaterialProperties.h"
#include "model/annotation/HatchPatterns.h"

namespace aec {

namespace {

std::shared_ptr<IfcMaterial> createMaterial(CProjectExportContext& context, const std::wstring& name)
{
    auto material = context.insertEntity<IfcMaterial>();
    material->m_Name = name;
    return material;
}

// The colour reaches the material through a chain: a styled item without geometry, the
// representation that holds it, and the definition that names the material. The 32-bit colour
// picks the overload that decodes the highest byte, so 0x80FF0000 becomes red with a transparency
// of 127 out of 255.
void exportColor(CProjectExportContext& context, const std::shared_ptr<IfcMaterial>& ifcMaterial, std::uint32_t color)
{
    const auto item = CIfcStyledItemExporter(context).createStyledItem(color, nullptr);
    const auto styled = context.insertEntity<IfcStyledRepresentation>();
    styled->m_ContextOfItems = context.getGeometricContext();
    styled->m_Items = {item};
    const auto definition = context.insertEntity<IfcMaterialDefinitionRepresentation>();
    definition->m_RepresentedMaterial = ifcMaterial;
    definition->m_Representations = {styled};
}

} // namespace

// Inserts a new set on every call, so callers run it once for a material.
void exportExtendedProperties(CProjectExportContext& context, const std::shared_ptr<IfcMaterial>& ifcMaterial,
                              ifc::CIfcPropertiesMaker& properties)
{
    const auto extended = context.insertEntity<IfcExtendedMaterialProperties>();
    extended->m_Name = L"Pset_ExtendedMaterial";
    extended->m_Material = ifcMaterial;
    extended->m_ExtendedProperties = properties.makeProperties();
}

CIfcMaterialExporter::CIfcMaterialExporter(CProjectExportContext& context)
    : m_context(context), m_materials(context.getProjectStyles().getStyles<Material>().getStyles())
{}

std::shared_ptr<IfcMaterial> CIfcMaterialExporter::exportMaterial(MaterialId id)
{
    // Has to come before the lookups: the project's map need not hold the empty id, and a miss
    // there throws.
    if (id == c_emptyMaterialId)
        return getDefaultMaterial();
    if (const auto exported = m_exportedMaterials.find(id); exported != m_exportedMaterials.end())
        return exported->second;
    const auto found = m_materials.find(id);
    if (found == m_materials.end())
        AEC_THROW(BrokenProjectException, L"Finding material by id failed! (id=" + std::to_wstring(id) + L')');

    const Material& material = found->second;
    const auto ifcMaterial = createMaterial(m_context, material.name);
    exportColor(m_context, ifcMaterial, material.color);

    const Material unknown; // what nobody has set isn't said
    // A value equal to that of a default-constructed Material counts as not set, and then no
    // entity is inserted for it.
    if (material.massDensity != unknown.massDensity) {
        const auto general = m_context.insertEntity<IfcGeneralMaterialProperties>();
        general->m_Material = ifcMaterial;
        general->m_MassDensity = material.massDensity;
    }
    if (material.thermalConductivity != unknown.thermalConductivity) {
        const auto thermal = m_context.insertEntity<IfcThermalMaterialProperties>();
        thermal->m_Material = ifcMaterial;
        thermal->m_ThermalConductivity = material.thermalConductivity;
    }

    ifc::CIfcPropertiesMaker properties(m_context);
    properties.addInteger(L"MaterialId", static_cast<int>(id));
    properties.addIdentifier(L"MaterialHachingStyle", std::wstring(getHatchPatternName(material.hatchingStyle)));
    properties.addReal(L"MaterialHachingScale", material.hatchingScale);
    properties.addReal(L"MaterialHachingAngle", material.hatchingAngle);
    exportExtendedProperties(m_context, ifcMaterial, properties);
    // Remembered only after everything is written, so an exception on the way leaves no
    // half-described material in the map.
    return m_exportedMaterials[id] = ifcMaterial;
}

std::shared_ptr<IfcMaterial> CIfcMaterialExporter::getDefaultMaterial()
{
    // The subscript creates a null entry on the first call, so the pointer is tested and not the
    // presence of the key. The reference stays valid meanwhile, because std::map keeps its nodes
    // in place.
    std::shared_ptr<IfcMaterial>& material = m_exportedMaterials[c_emptyMaterialId];
    if (!material) {
        material = createMaterial(m_context, m_context.getNameProvider().getText(79));
        ifc::CIfcPropertiesMaker properties(m_context);
        properties.addBoolean(L"IsDefaultMaterial", true);
        properties.addLabel(L"NameWithoutLayers", m_context.getNameProvider().getText(80)); // in the host's language
        exportExtendedProperties(m_context, material, properties);
    }
    return material;
}

} // namespace aec
