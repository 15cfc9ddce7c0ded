#pragma once

#include "ifc2x3/Forward.h"
#include "ifc2x3/IfcPPEntity.h"
#include "kernel/Color.h"
#include "model/elements/Sandwich.h"

#include <map>

namespace aec {

class CIfcImportContext;
class CIfcSandwichImportContext;
class IMui;

// Reads the materials of a file with their colours, hatching and physical values. Those that an imported object uses
// get into the project, each with a sandwich of its own.
class CIfcMaterialImporter
{
public:
    CIfcMaterialImporter(const CIfcImportContext& context, const IMui& texts, CIfcSandwichImportContext& project);

    MaterialId getMaterialId(const IfcMaterial& material);
    // Of one that is like the material but for its colour. Without a material it has only that.
    MaterialId getMaterialId(const std::shared_ptr<IfcMaterial>& material, MbColor color);

private:
    // Throws when the owner names no material.
    Material& getMaterial(const IfcPPEntity& owner, const std::shared_ptr<IfcMaterial>& material);
    MaterialId addMaterial(const Material& material, bool isColorFree);
    void readExtendedProperties(const IfcExtendedMaterialProperties& properties);

    const IMui& m_texts;
    CIfcSandwichImportContext& m_project;
    std::map<int, Material> m_materials; // by entity; the id is 0 until the project has the material
};

} // namespace aec
