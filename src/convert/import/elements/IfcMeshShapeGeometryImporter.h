#pragma once

#include "base/Guid.h"
#include "convert/import/geometry/IfcBuildingElementModelImporter.h"
#include "ifc2x3/IfcPPEntity.h"
#include "model/core/StyleTypes.h"

namespace aec {

// Makes the model of a product that becomes a mesh-shaped object: its own body, or those of the parts that it is made
// of when it has none. The parts of a product with a body, such as the bars in a wall, are products of their own. All
// openings are cut, those of the parts included.
class CIfcMeshShapeGeometryImporter
{
public:
    struct ImportResult
    {
        Guid modelId = NoModelId; // for a product that the file describes without any body, or that is all opening
        // Parts and openings, but not the product itself.
        std::set<int> importedParts;
        std::set<int> failedParts;
    };

    CIfcMeshShapeGeometryImporter(const CIfcImportContext& context, CIfcBuildingElementModelImporter& modelImporter)
        : m_context(context), m_modelImporter(modelImporter)
    {}

    // Parts of this class are left out.
    void excludePartClass(IfcPPEntityEnum partClass) { m_excludedPartClasses.insert(partClass); }
    // Takes the product's own body and never looks at its parts.
    void setProductOnly() { m_isProductOnly = true; }

    // Throws an IfcImportException when no body can be read.
    ImportResult importGeometry(const std::shared_ptr<IfcProduct>& product) const;

private:
    using Openings = std::vector<std::shared_ptr<IfcOpeningElement>>;

    void addBodies(const std::shared_ptr<IfcProduct>& product, const IfcProduct& whole, Openings openings,
                   std::vector<SIfcElementBodySource>& sources, std::set<int>& groups) const;
    std::optional<ImportResult> importSources(const std::vector<SIfcElementBodySource>& sources) const;

    const CIfcImportContext& m_context;
    CIfcBuildingElementModelImporter& m_modelImporter;
    std::set<IfcPPEntityEnum> m_excludedPartClasses;
    bool m_isProductOnly = false;
};

} // namespace aec
