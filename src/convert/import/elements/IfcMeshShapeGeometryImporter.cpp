/*
 * Gathers the bodies that make up a product and has them turned into one model. A walk down the
 * aggregated parts collects a source for each body, together with the openings that go through it,
 * and the ids of the products that merely group others. The sources are then imported in one go
 * and their ids sorted into imported and failed ones. The groups join the imported ids at the end,
 * and the product itself is taken out.
 */
#include "convert/import/elements/IfcMeshShapeGeometryImporter.h"

#include "convert/import/IfcImportContext.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/ItemColor.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "convert/import/materials/IfcMaterialAssociation.h"
#include "ifc2x3/IfcOpeningElement.h"

namespace aec {

namespace {

std::vector<std::shared_ptr<IfcOpeningElement>> getOpenings(const IfcProduct& product)
{
    const auto* element = dynamic_cast<const IfcElement*>(&product);
    return element ? ifc::getOpeningElements(*element) : std::vector<std::shared_ptr<IfcOpeningElement>>();
}

// The whole can have one material only, so its parts keep the colours of theirs.
std::optional<MbColor> getMaterialColor(const IfcProduct& part, const CIfcImportContext& context)
{
    const auto layerSet = ifc::findLayerSet(part, context.getMeasureFactors());
    const auto material = layerSet ? layerSet->getMainMaterial() : nullptr;
    return material ? ifc::getMaterialColor(*material) : std::nullopt;
}

} // namespace

CIfcMeshShapeGeometryImporter::ImportResult
CIfcMeshShapeGeometryImporter::importGeometry(const std::shared_ptr<IfcProduct>& product) const
{
    std::vector<SIfcElementBodySource> sources;
    std::set<int> groups;
    addBodies(product, *product, {}, sources, groups);
    // Without any source the result is empty and has no model, which isn't an error. Sources of
    // which none can be read are one, and throw below.
    if (sources.empty())
        return {};
    auto result = importSources(sources);
    if (!result)
        IFC_IMPORT_THROW(*product, L"Couldn't import mesh shape geometry.");
    // Groups have no source, so importSources can't report them. The product itself is in the set
    // either as a group or as the only source.
    result->importedParts.merge(groups);
    result->importedParts.erase(product->m_entity_id);
    return *result;
}

// Parts may have parts of their own. The openings of the whole go through all of them.
void CIfcMeshShapeGeometryImporter::addBodies(const std::shared_ptr<IfcProduct>& product, const IfcProduct& whole,
                                              Openings openings, std::vector<SIfcElementBodySource>& sources,
                                              std::set<int>& groups) const
{
    const ifc::CIfcNestingGuard guard(*product);
    // The list is a copy for each call: parts inherit the openings from above, but don't get those
    // of their siblings.
    for (auto& opening : getOpenings(*product))
        openings.push_back(std::move(opening));
    // The list is shared by the whole walk, so only its growth tells whether the parts below this
    // product gave bodies.
    const size_t count = sources.size();
    const bool hasBody = hasOwnBody(*product, m_context);
    if (!hasBody && !m_isProductOnly)
        for (const auto& object : ifc::getAggregatedParts(*product)) {
            const auto part = std::dynamic_pointer_cast<IfcProduct>(object);
            if (part && !m_excludedPartClasses.count(part->m_entity_enum) && !m_context.isImported(part->m_entity_id))
                addBodies(part, whole, openings, sources, groups);
        }
    if (sources.size() > count) {
        groups.insert(product->m_entity_id);
    } else if (hasBody || CIfcRepresentationGetter(*product, m_context).hasBodyRepresentation()) { // or a box
        const bool isPart = product.get() != &whole;
        sources.push_back({product, m_context.getPlacementImporter().getRelativePlacement(*product, whole), openings,
                           isPart ? getMaterialColor(*product, m_context) : std::nullopt});
    }
}

std::optional<CIfcMeshShapeGeometryImporter::ImportResult>
CIfcMeshShapeGeometryImporter::importSources(const std::vector<SIfcElementBodySource>& sources) const
{
    const auto model = m_modelImporter.importModel(sources);
    // One readable body is enough to go on; the others end up among the failed parts.
    if (model.importedParts.empty())
        return std::nullopt;
    ImportResult result{model.modelId.value_or(NoModelId), {}, {}}; // none where openings swallow everything
    for (const SIfcElementBodySource& source : sources) {
        const int id = source.product->m_entity_id;
        (model.importedParts.count(id) ? result.importedParts : result.failedParts).insert(id);
        // An opening of the whole comes up again with each part. The sets keep its id once, and
        // the answer is the same each time, so it can't be both imported and failed.
        for (const auto& opening : source.openings) {
            const int openingId = opening->m_entity_id;
            const bool isCut = model.cutOpenings.count(openingId) || !opening->m_Representation; // as the body came
            (isCut ? result.importedParts : result.failedParts).insert(openingId);
        }
    }
    return result;
}

} // namespace aec
