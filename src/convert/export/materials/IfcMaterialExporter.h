#pragma once

#include "ifc2x3/Forward.h"
#include "model/elements/Sandwich.h"

#include <map>
#include <memory>

namespace aec {

class CProjectExportContext;

namespace ifc {
class CIfcPropertiesMaker;
}

// Writes the materials of the project with their colours, hatching and physical values, each once.
class CIfcMaterialExporter
{
public:
    explicit CIfcMaterialExporter(CProjectExportContext& context);

    // The default material for the empty id. Throws a BrokenProjectException when the project has no such material.
    std::shared_ptr<IfcMaterial> exportMaterial(MaterialId id);
    // Stands wherever no material was chosen.
    std::shared_ptr<IfcMaterial> getDefaultMaterial();

private:
    CProjectExportContext& m_context;
    const std::map<MaterialId, Material> m_materials;
    std::map<MaterialId, std::shared_ptr<IfcMaterial>> m_exportedMaterials;
};

// What this system adds to a material of a file.
void exportExtendedProperties(CProjectExportContext& context, const std::shared_ptr<IfcMaterial>& ifcMaterial,
                              ifc::CIfcPropertiesMaker& properties);

} // namespace aec
