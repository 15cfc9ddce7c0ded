/*
 * Reads the materials of a file with their properties and adds them to the project on demand. The
 * constructor first enters every IfcMaterial in m_materials, then the properties, which look their
 * material up there. A material reaches the project when getMaterialId asks for it; only the names
 * of the empty one are passed on while reading. The overload with a colour works on a copy and
 * leaves the map unchanged.
 */
#include "convert/import/materials/IfcMaterialImporter.h"

#include "convert/core/IfcImportError.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/geometry/ItemColor.h"
#include "convert/import/materials/IfcSandwichImportContext.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcExtendedMaterialProperties.h"
#include "ifc2x3/IfcGeneralMaterialProperties.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProperty.h"
#include "ifc2x3/IfcThermalMaterialProperties.h"
#include "model/annotation/HatchPatterns.h"

namespace aec {

namespace {

// Opaque materials have 255 in the highest byte, and none has 0.
std::uint32_t toArgb(MbColor color)
{
    // Transparency 0 gives 255, and 255 would give 0, which is raised to 1.
    const std::uint32_t alpha = std::max(255 - color.Transparency(), 1);
    return alpha << 24 | std::uint32_t(color.Red()) << 16 | std::uint32_t(color.Green()) << 8 | color.Blue();
}

// What can't be read leaves the material as it was.
template <class Entity, class Read>
void forEach(const CIfcImportContext& context, Read read)
{
    // The try is inside the loop, so one faulty entity is logged and the following ones are still
    // read.
    for (const auto& entity : context.getEntitiesOfType<Entity>())
        try {
            read(*entity);
        } catch (const std::exception& error) {
            CIfcImportLogger::logImportError(error, *entity);
        }
}

} // namespace

CIfcMaterialImporter::CIfcMaterialImporter(const CIfcImportContext& context, const IMui& texts,
                                           CIfcSandwichImportContext& project)
    : m_texts(texts), m_project(project)
{
    for (const auto& entity : context.getEntitiesOfType<IfcMaterial>()) {
        const std::wstring& name = textOf(entity->m_Name);
        // By entity id, not by name: two materials of the same name stay apart.
        Material& material = m_materials[entity->m_entity_id];
        material.name = name.empty() ? texts.getText(123) : name;
        if (const auto color = ifc::getMaterialColor(*entity))
            material.color = toArgb(*color);
    }
    forEach<IfcGeneralMaterialProperties>(context, [&](const IfcGeneralMaterialProperties& properties) {
        Material& material = getMaterial(properties, properties.m_Material);
        if (properties.m_MassDensity != nullptr)
            material.massDensity = properties.m_MassDensity->m_value;
    });
    forEach<IfcThermalMaterialProperties>(context, [&](const IfcThermalMaterialProperties& properties) {
        Material& material = getMaterial(properties, properties.m_Material);
        if (properties.m_ThermalConductivity != nullptr)
            material.thermalConductivity = properties.m_ThermalConductivity->m_value;
    });
    forEach<IfcExtendedMaterialProperties>(context,
                                           [&](const auto& properties) { readExtendedProperties(properties); });
}

Material& CIfcMaterialImporter::getMaterial(const IfcPPEntity& owner, const std::shared_ptr<IfcMaterial>& material)
{
    // Inside forEach this error is logged and the entity skipped, just like the exception that at
    // throws for an id that isn't in the map.
    if (!material)
        IFC_IMPORT_THROW(owner, L"Incorrect material representation.");
    return m_materials.at(material->m_entity_id);
}

void CIfcMaterialImporter::readExtendedProperties(const IfcExtendedMaterialProperties& properties)
{
    // Property sets of other names are ignored, even if they hold properties of the same names.
    if (textOf(properties.m_Name) != L"Pset_ExtendedMaterial")
        return;
    Material& material = getMaterial(properties, properties.m_Material);
    const auto find = [&](const wchar_t* name) {
        return ifc::findPropertyByName(properties.m_ExtendedProperties, name);
    };
    // The id is settled here, ahead of getMaterialId, which adds only materials whose id is still
    // 0. The hatching isn't read for such a material.
    if (const auto isDefault = find(L"IsDefaultMaterial"); isDefault && ifc::getPropertyValue<IfcBoolean>(*isDefault)) {
        material.id = c_emptyMaterialId;
        m_project.addEmptyName(material.name);
        if (const auto name = find(L"NameWithoutLayers"))
            m_project.addEmptyName(ifc::getPropertyValue<IfcLabel>(*name).m_value);
        return;
    }
    // A pattern name that isn't found gives style 0; without the property the style stays as it
    // was.
    if (const auto style = find(L"MaterialHachingStyle"))
        material.hatchingStyle = findHatchPattern(ifc::getPropertyValue<IfcIdentifier>(*style).m_value).value_or(0);
    if (const auto scale = find(L"MaterialHachingScale"))
        material.hatchingScale = ifc::getPropertyValue<IfcReal>(*scale);
    if (const auto angle = find(L"MaterialHachingAngle"))
        material.hatchingAngle = ifc::getPropertyValue<IfcReal>(*angle);
}

MaterialId CIfcMaterialImporter::getMaterialId(const IfcMaterial& entity)
{
    Material& material = m_materials.at(entity.m_entity_id);
    // 0 means not added yet. The id is kept in the map, so later calls for the same entity don't
    // add it again.
    if (material.id == 0)
        material.id = addMaterial(material, true);
    return material.id;
}

MaterialId CIfcMaterialImporter::getMaterialId(const std::shared_ptr<IfcMaterial>& entity, MbColor color)
{
    // A copy, so that the new colour doesn't change the material for other objects. Without an
    // entity it has only the general name.
    Material material = entity ? m_materials.at(entity->m_entity_id) : Material{.name = m_texts.getText(123)};
    // The file's own colour needs no variant, and this way the id that is kept in the map is used.
    if (entity && material.color == toArgb(color))
        return getMaterialId(*entity);
    // The copy may carry the id of the material already added in its own colour. The new id isn't
    // kept here, so each call for a variant asks the project again.
    material.id = 0;
    material.color = toArgb(color);
    return addMaterial(material, false);
}

MaterialId CIfcMaterialImporter::addMaterial(const Material& material, bool isColorFree)
{
    const MaterialId id = m_project.addMaterial(material, isColorFree);
    // The project may already have a one-layer sandwich for this id, so one is added only when it
    // is missing. Its layer has no thickness.
    if (m_project.getOneLayerSandwichId(id) == c_emptyStyleId)
        m_project.addSandwich(
            {._layers = {{id, std::nullopt}}, .name = material.name, .sandwichType = Sandwich::c_oneLayerTypes});
    return id;
}

} // namespace aec
