/*
 * Makes one stored model out of the bodies of several products, with their openings cut out.
 * importModel gathers representations and placements with getSource, and getModelOf looks for a
 * model already made from the same contents before makeModel builds one. Two caches save work:
 * solids by the items of their representation, in its own coordinates, and whole models by
 * contents and mappings. Errors in single items, bodies or openings are logged, and the rest goes
 * on.
 */
#include "convert/import/geometry/IfcBuildingElementModelImporter.h"

#include "base/Exceptions.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/geometry/BodyBooleans.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/ItemColor.h"
#include "hostapi/IGeometryModelStorage.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"

namespace aec {

CIfcBuildingElementModelImporter::CIfcBuildingElementModelImporter(const CIfcImportContext& context,
                                                                   IGeometryModelStorage& storage)
    : m_context(context), m_storage(storage)
{}

CIfcBuildingElementModelImporter::~CIfcBuildingElementModelImporter() = default;

SPtr<const MbModel> CIfcBuildingElementModelImporter::getModel(const Guid& id) const
{
    if (SPtr<const MbModel> model = m_storage.getModel(id))
        return model;
    AEC_THROW(InvalidArgException, L"The host has no model under the id of an imported body");
}

CIfcBuildingElementModelImporter::ImportResult
CIfcBuildingElementModelImporter::importModel(const std::vector<SIfcElementBodySource>& sources)
{
    std::vector<Source> bodies;
    for (const SIfcElementBodySource& source : sources)
        bodies.push_back(getSource(source));
    // The reference points into a vector that a later getModelOf may enlarge, so it is used up
    // within this call.
    const Model& model = getModelOf(bodies);

    ImportResult result;
    result.modelId = model.id;
    for (size_t i = 0; i < sources.size(); ++i) {
        // A model found in the cache may come from other products. It therefore knows parts and
        // openings by position, and the ids are taken from the present sources.
        if (model.isImported[i])
            result.importedParts.insert(sources[i].product->m_entity_id);
        for (size_t opening = 0; opening < sources[i].openings.size(); ++opening)
            if (model.isCut[i][opening])
                result.cutOpenings.insert(sources[i].openings[opening]->m_entity_id);
    }
    return result;
}

// A representation with a location of its own is placed by that first, then by the placement of
// the product. The facetation serves only where there is no body representation. After an error
// the answer holds what was read before it.
CIfcBuildingElementModelImporter::Body CIfcBuildingElementModelImporter::getBody(const IfcProduct& product,
                                                                                 const MbPlacement3D& placement) const
{
    Body body;
    try {
        const CIfcRepresentationGetter getter(product, m_context);
        for (const auto& [representation, location, color] : getter.getBodyRepresentations())
            body.push_back({representation, {location ? *location * placement : placement, color}});
        if (body.empty() && getter.hasFacetationRepresentation())
            body.push_back({getter.getFacetationRepresentation(), {placement, std::nullopt}});
    } catch (const std::exception& error) {
        CIfcImportLogger::logImportError(error, product);
    }
    return body;
}

CIfcBuildingElementModelImporter::Source
CIfcBuildingElementModelImporter::getSource(const SIfcElementBodySource& source) const
{
    Source result;
    result.body = getBody(*source.product, source.placement);
    // The colour of the source is the last resort, for representations that bring none.
    for (auto& [representation, mapping] : result.body)
        if (!mapping.color)
            mapping.color = source.color;
    for (const auto& opening : source.openings) {
        // Added before anything can fail, so that the openings keep the positions they have in the
        // source.
        Body& body = result.openings.emplace_back();
        try {
            const MbPlacement3D own = m_context.getPlacementImporter().getRelativePlacement(*opening, *source.product);
            body = getBody(*opening, own * source.placement);
        } catch (const std::exception& error) {
            CIfcImportLogger::logImportError(error, *opening);
        }
    }
    return result;
}

// Representations with the same items in the same order share the id of the first one met. If 40
// and then 57 both list items 31 and 32, both answer 40, and their solids are converted once.
int CIfcBuildingElementModelImporter::identify(const IfcRepresentation& representation)
{
    std::vector<int> items;
    for (const auto& item : representation.m_Items)
        items.push_back(item->m_entity_id);
    return m_firstWithItems.try_emplace(std::move(items), representation.m_entity_id).first->second;
}

// The key is a coarse one: the ids of the representations and their rounded origins. Models that
// share it are told apart by their full mappings, so a clash of hashes costs a comparison but
// never gives a wrong model.
const CIfcBuildingElementModelImporter::Model&
CIfcBuildingElementModelImporter::getModelOf(const std::vector<Source>& sources)
{
    std::vector<int> contents;
    std::vector<Mapping> mappings;
    const auto add = [&](const Body& body) {
        for (const auto& [representation, mapping] : body) {
            contents.push_back(identify(*representation));
            const MbCartPoint3D& place = mapping.placement.GetOrigin();
            // The border between two values lies at .618: 999.7 and 1000.5 both give 1000, while
            // 1000.62 gives 1001. Coordinates that scatter slightly around a whole or half
            // millimetre thus keep one key.
            for (const double coordinate : {place.x, place.y, place.z}) // to the millimetre, but not at its half
                contents.push_back(int(std::hash<double>()(std::floor(coordinate + 0.381966))));
            mappings.push_back(mapping);
        }
        // Ends a body, as the zero further down ends a source. Without them, a body of two
        // representations would have the same key as a body of one with an opening of one.
        contents.push_back(0);
    };
    for (const Source& source : sources) {
        add(source.body);
        for (const Body& opening : source.openings)
            add(opening);
        contents.push_back(0);
    }

    std::vector<Model>& models = m_models[contents];
    for (const Model& model : models)
        if (model.mappings == mappings)
            return model;
    Model model = makeModel(sources);
    model.mappings = std::move(mappings);
    return models.emplace_back(std::move(model));
}

CIfcBuildingElementModelImporter::Model CIfcBuildingElementModelImporter::makeModel(const std::vector<Source>& sources)
{
    Model result;
    const SPtr<MbModel> model = new MbModel;
    for (const Source& source : sources) {
        Solids solids = importBody(source.body);
        // Noted before the cut, so a part that its openings swallow whole still counts as
        // imported.
        result.isImported.push_back(!solids.empty());

        std::vector<Solids> openings;
        if (!solids.empty())
            for (const Body& opening : source.openings)
                openings.push_back(importBody(opening));
        // Openings of a part without solids aren't converted. Empty ones take their places, so
        // that isCut has an answer for each, here false.
        openings.resize(source.openings.size());
        result.isCut.push_back(cutOpenings(solids, openings));
        for (SPtr<MbSolid>& solid : solids)
            model->AddItem(std::move(solid));
    }
    // An empty model isn't stored, and the id keeps its initial value.
    if (model->ItemsCount() > 0)
        result.id = m_storage.addModel(model);
    return result;
}

CIfcBuildingElementModelImporter::Solids CIfcBuildingElementModelImporter::importBody(const Body& body)
{
    Solids solids;
    for (const auto& [representation, mapping] : body)
        for (const SPtr<MbSolid>& solid : importRepresentation(*representation)) {
            // The cached solids serve every use of the representation, so only a copy may be moved
            // and coloured.
            solids.push_back(solid->Duplicate());
            solids.back()->Transform(mapping.placement.GetMatrixFrom());
            if (!solid->GetColor())
                solids.back()->SetColor(mapping.color);
        }
    return solids;
}

// Solids come without any mapping, in the coordinates of the representation. Items that fail are
// left out, and the outcome is kept even if it is empty, so they are neither tried nor logged
// again.
const CIfcBuildingElementModelImporter::Solids&
CIfcBuildingElementModelImporter::importRepresentation(const IfcRepresentation& representation)
{
    const auto [place, isNew] = m_solids.try_emplace(identify(representation));
    Solids& solids = place->second;
    // A bounding box counts only where the representation has no real body; otherwise it would be
    // added as a block around it.
    const bool isOnlyBox = !ifc::CIfcMbSolidImporter::hasBody(representation);
    if (isNew)
        for (const auto& item : representation.m_Items)
            try {
                if (ifc::CIfcMbSolidImporter::isBody(*item) || (isOnlyBox && item->m_entity_enum == IFCBOUNDINGBOX)) {
                    solids.push_back(ifc::CIfcMbSolidImporter(m_context.getMeasureFactors()).convert(*item));
                    solids.back()->SetColor(ifc::getItemColor(*item));
                }
            } catch (const std::exception& error) {
                CIfcImportLogger::logImportError(error, *item);
            }
    return solids;
}

} // namespace aec
