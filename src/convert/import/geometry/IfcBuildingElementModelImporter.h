#pragma once

#include "base/Guid.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "kernel/RefItem.h"

#include <map>
#include <optional>
#include <set>

class MbModel;
class MbSolid;

namespace aec {

class IGeometryModelStorage;

// A product whose body goes into a model.
struct SIfcElementBodySource
{
    std::shared_ptr<IfcProduct> product;
    MbPlacement3D placement; // of the product in the model
    std::vector<std::shared_ptr<IfcOpeningElement>> openings;
    std::optional<MbColor> color = std::nullopt; // for what has none of its own
};

// Turns the bodies of products into models and gives these to the host. One importer serves a whole import: what many
// products share is converted once, and equal bodies with equal openings are one model.
class CIfcBuildingElementModelImporter
{
public:
    struct ImportResult
    {
        std::optional<Guid> modelId; // nothing when no product has a body
        std::set<int> importedParts; // the products whose bodies are in the model
        std::set<int> cutOpenings;
    };

    CIfcBuildingElementModelImporter(const CIfcImportContext& context, IGeometryModelStorage& storage);
    ~CIfcBuildingElementModelImporter();

    // What can't be converted is logged and left out.
    ImportResult importModel(const std::vector<SIfcElementBodySource>& sources);
    // Of an id that was given before; throws when the host has lost it.
    SPtr<const MbModel> getModel(const Guid& id) const;

private:
    using Solids = std::vector<SPtr<MbSolid>>;

    // How a representation gets into the model.
    struct Mapping
    {
        MbPlacement3D placement;
        std::optional<MbColor> color; // for what has none of its own
        friend bool operator==(const Mapping&, const Mapping&) = default;
    };
    // The representations of a product or an opening.
    using Body = std::vector<std::pair<std::shared_ptr<IfcRepresentation>, Mapping>>;
    struct Source
    {
        Body body;
        std::vector<Body> openings;
    };
    // By the places of the sources and their openings, since other products may have the same model.
    struct Model
    {
        std::vector<Mapping> mappings;
        std::optional<Guid> id;
        std::vector<bool> isImported;
        std::vector<std::vector<bool>> isCut;
    };

    Body getBody(const IfcProduct& product, const MbPlacement3D& placement) const;
    Source getSource(const SIfcElementBodySource& source) const;
    const Model& getModelOf(const std::vector<Source>& sources);
    Model makeModel(const std::vector<Source>& sources);
    Solids importBody(const Body& body);
    const Solids& importRepresentation(const IfcRepresentation& representation);

    const CIfcImportContext& m_context;
    IGeometryModelStorage& m_storage;
    std::map<int, Solids> m_solids; // by representation, in its own coordinates and uncut

    // Programs give each product a representation of its own, but let them share items.
    int identify(const IfcRepresentation& representation);
    std::map<std::vector<int>, int> m_firstWithItems;
    std::map<std::vector<int>, std::vector<Model>> m_models; // by what is in them, and about where
};

} // namespace aec
