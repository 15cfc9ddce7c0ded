/*
 * Makes one mesh model of a product and the parts it is made of, and tells which parts and
 * openings went in. importGeometry first lets addParts walk the tree of parts and list the
 * sources, then has importSources build a model of them. If that gives none, the product is tried
 * alone, and if that fails too, it throws. The identifiers of everything used are split into
 * imported and failed ones.
 */
#include "convert/import/geometry/IfcMeshShapeGeometryImporter.h"

#include "convert/core/IfcImportContext.h"
#include "convert/core/IfcObjectRelations.h"
#include "convert/core/IfcRepresentationGetter.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/ItemColor.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "convert/import/materials/IfcMaterialAssociation.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRepresentationItem.h"

namespace aec {

namespace {

// Only elements are asked for openings; other products get an empty list.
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

// A box around it is none.
bool hasBodyOfItsOwn(const IfcProduct& product, const CIfcImportContext& context)
{
    const CIfcRepresentationGetter getter(product, context);
    const auto isBody = [](const auto& item) { return ifc::CIfcMbSolidImporter::isBody(*item); };
    const auto& bodies = getter.getBodyRepresentations();
    return std::any_of(bodies.begin(), bodies.end(), [&](const SIfcRepresentationAndLocation& body) {
        const auto& items = body.representation->m_Items;
        return std::any_of(items.begin(), items.end(), isBody);
    });
}

} // namespace

CIfcMeshShapeGeometryImporter::ImportResult
CIfcMeshShapeGeometryImporter::importGeometry(const std::shared_ptr<IfcProduct>& product) const
{
    const Openings openings = getOpenings(*product);
    std::vector<SIfcElementBodySource> parts;
    std::set<int> groups;
    if (!m_isProductOnly)
        addParts(*product, *product, openings, parts, groups);
    // A product can have a body beside its parts, and then it is one more source. Without parts
    // nothing is added, as the attempt further down takes the product alone anyway.
    if (!parts.empty() && hasBodyOfItsOwn(*product, m_context))
        parts.push_back({product, {}, openings});
    if (auto result = importSources(parts)) {
        // Groups have no source of their own, so importSources can't know them. The product is
        // what the caller asked for and doesn't count as its own part.
        result->importedParts.merge(groups);
        result->importedParts.erase(product->m_entity_id);
        return *result;
    }
    if (auto result = importSources({{product, {}, openings}})) {
        result->importedParts.erase(product->m_entity_id);
        return *result;
    }
    IFC_IMPORT_THROW(*product, L"Couldn't import mesh shape geometry.");
}

// Parts may have parts of their own. The openings of the whole go through all of them.
void CIfcMeshShapeGeometryImporter::addParts(const IfcProduct& product, const IfcProduct& whole,
                                             const Openings& openings, std::vector<SIfcElementBodySource>& sources,
                                             std::set<int>& groups) const
{
    const ifc::CIfcNestingGuard guard(product);
    for (const auto& object : ifc::getAggregatedParts(product)) {
        const auto part = std::dynamic_pointer_cast<IfcProduct>(object);
        // Leaving out a part leaves out everything below it too, since the descent comes later.
        if (!part || m_excludedPartClasses.count(part->m_entity_enum) || m_context.isImported(part->m_entity_id))
            continue;
        // Openings add up on the way down: with one in the whole and two in this part, the parts
        // below it get all three.
        Openings all = openings;
        for (auto& opening : getOpenings(*part))
            all.push_back(std::move(opening));
        const size_t count = sources.size();
        addParts(*part, whole, all, sources, groups);
        // If the descent added sources, the part is only a group and its own body isn't used. If
        // it added none, also because all parts below were left out, the part is a source itself.
        // Its placement is relative to the whole, not to its direct parent, because all sources
        // end up in one model.
        if (sources.size() > count)
            groups.insert(part->m_entity_id);
        else
            sources.push_back({part, m_context.getPlacementImporter().getRelativePlacement(*part, whole), all,
                               getMaterialColor(*part, m_context)});
    }
}

std::optional<CIfcMeshShapeGeometryImporter::ImportResult>
CIfcMeshShapeGeometryImporter::importSources(const std::vector<SIfcElementBodySource>& sources) const
{
    const auto model = m_modelImporter.importModel(sources);
    // No model isn't an error yet: importGeometry decides whether there is something else to try.
    if (!model.modelId)
        return std::nullopt;
    ImportResult result{*model.modelId, {}, {}};
    for (const SIfcElementBodySource& source : sources) {
        const int id = source.product->m_entity_id;
        (model.importedParts.count(id) ? result.importedParts : result.failedParts).insert(id);
        // An opening may come with several sources. Whether it was cut is known for the model as a
        // whole, so it gets the same answer each time and never stands in both sets.
        for (const auto& opening : source.openings) {
            const int openingId = opening->m_entity_id;
            (model.cutOpenings.count(openingId) ? result.importedParts : result.failedParts).insert(openingId);
        }
    }
    return result;
}

} // namespace aec
