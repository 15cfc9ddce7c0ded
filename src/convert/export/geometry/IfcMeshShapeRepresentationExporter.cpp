/*
 * Writes the bodies of mesh shapes as representation maps that several shapes can share, and
 * places them. exportBody splits a shape's placement into a rigid one, a uniform scale and, where
 * these don't suffice, a change to a copy of the model. placeMap then looks for an equal body that
 * was met before, perhaps under another id. exportRepresentation gives the rigid part to a local
 * placement, while exportAbsoluteBody puts it into the mapped item. The maps and known bodies are
 * members, so they serve as long as the exporter lives.
 */
#include "convert/export/geometry/IfcMeshShapeRepresentationExporter.h"

#include "aecmath/Solids.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/EqualBodies.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "convert/export/geometry/IfcMbSolidExporter.h"
#include "ifc2x3/IfcFaceBasedSurfaceModel.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "ifc2x3/IfcSpatialStructureElement.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/elements/IfcMeshShape.h"

namespace aec {

namespace {

using Body = CIfcBodyRepresentationExporter;

} // namespace

std::shared_ptr<IfcRepresentationMap> exportModelMap(CProjectExportContext& context, const MbModel* model)
{
    if (!model)
        return nullptr;
    ifc::CIfcMbSolidExporter::Items items;
    std::vector<std::shared_ptr<IfcMappedItem>> mappedItems;
    // A body found at one place goes straight into the items; one found at several becomes a map
    // with a mapped item for each place. Three equal bolts and a plate give one map used three
    // times, and the plate as it is.
    for (const ifc::EqualBodies& bodies : ifc::findEqualBodies(aecmath::getModelSolids(*model))) {
        auto body = ifc::CIfcMbSolidExporter::exportSolid(context, *bodies.body);
        if (bodies.places.size() == 1)
            items.insert(items.end(), body.begin(), body.end());
        else if (const auto map =
                     Body::createRepresentationMap(context, Body::createBodyRepresentation(context, std::move(body))))
            for (const MbPlacement3D& place : bodies.places)
                mappedItems.push_back(Body::makeMappedItem(context, map, place));
    }
    for (const SPtr<MbMesh>& mesh : aecmath::getModelMeshes(*model))
        if (const auto surface = ifc::CIfcMbMeshExporter::exportMesh(context, *mesh))
            items.push_back(surface);

    const auto others = Body::createBodyRepresentation(context, std::move(items));
    // Without repeated bodies one map of the items is enough. Otherwise the outer representation
    // holds mapped items only, so the remaining items get a map of their own and join through an
    // identity item.
    if (mappedItems.empty())
        return Body::createRepresentationMap(context, others);
    if (others)
        mappedItems.push_back(Body::makeIdentityMappedItem(context, Body::createRepresentationMap(context, others)));
    return Body::createRepresentationMap(context, Body::createMappedRepresentation(context, std::move(mappedItems)));
}

CIfcMeshShapeRepresentationExporter::Result
CIfcMeshShapeRepresentationExporter::exportRepresentation(CProjectExportContext& context,
                                                          const drawing::CIfcMeshShape& shape)
{
    const MappedBody body = exportBody(context, shape);
    return {ifc::createPlacementOnLevel(context, shape.getLevelId(), body.placement),
            body.map
                ? Body::createProductShape(context, Body::createMappedItem(context, body.map, body.inside, body.scale))
                : nullptr};
}

std::shared_ptr<IfcMappedItem>
CIfcMeshShapeRepresentationExporter::exportAbsoluteBody(CProjectExportContext& context,
                                                        const drawing::CIfcMeshShape& shape, double altitude)
{
    MappedBody body = exportBody(context, shape);
    // Takes the place of the storey's placement, which this product doesn't have. The elevation
    // offset was added in exportBody.
    body.placement.Move({0, 0, altitude});
    // One item has to carry both the place of the body inside the shape and that of the shape
    // itself.
    return body.map ? Body::makeMappedItem(context, body.map, body.inside * body.placement, body.scale) : nullptr;
}

CIfcMeshShapeRepresentationExporter::MappedBody
CIfcMeshShapeRepresentationExporter::exportBody(CProjectExportContext& context, const drawing::CIfcMeshShape& shape)
{
    MbPlacement3D given = shape.getPlacement();
    given.Move({0, 0, shape.getElevationOffset()});
    MappedBody body;
    // The rest is what the orthonormal placement can't hold, such as a scale, a shear or a
    // mirroring.
    body.placement = ifc::makeRigid(given);
    const MbMatrix3D rest = given.GetMatrixToPlace(body.placement);

    // Called only where the model is needed. What it returns depends on the model's id and on
    // whether the body keeps its colours, hence the two parts of the key below.
    const auto findModel = [&]() -> SPtr<const MbModel> {
        const SPtr<const MbModel> model = shape.findModel();
        return !model || shape.hasColorsOfBody() ? model : paint(*model, std::nullopt);
    };
    PlacedMap placed;
    // IsIsotropic also fills the scale. A body twice as large in each direction keeps its map, and
    // the mapped item gets a scale of 2, so the map can be kept by the model alone.
    if (rest.IsIsotropic(body.scale) && rest.Determinant() > 0) {
        placed = getOrMake(m_maps, {shape.getModelId(), shape.hasColorsOfBody()},
                           [&] { return placeMap(context, findModel()); });
    } else if (const SPtr<const MbModel> model = findModel()) {
        // A mapped item here carries one scale and no mirroring, so a stretched or mirrored body
        // gets the rest worked into its points. The copy protects the model, which others may use.
        const SPtr<MbModel> copy = model->Duplicate();
        copy->Transform(rest);
        placed = placeMap(context, copy);
        // IsIsotropic may have written another value, for instance for a mirrored body, but the
        // copy already contains it.
        body.scale = 1;
    }
    body.map = placed.map;
    body.inside = placed.placement;
    // The map is scaled before it is moved, so the offset must grow with it: an origin at 3 with a
    // scale of 2 comes to 6.
    body.inside.SetOrigin(placed.placement.GetOrigin() * body.scale);
    return body;
}

// Many files give each element a body of its own, though it is that of others moved, turned or mirrored.
CIfcMeshShapeRepresentationExporter::PlacedMap
CIfcMeshShapeRepresentationExporter::placeMap(CProjectExportContext& context, const SPtr<const MbModel>& model)
{
    const auto isFlat = [](const SPtr<MbSolid>& solid) { return solid->GetShell()->GetPolygons() != nullptr; };
    const auto solids = model ? aecmath::getModelSolids(*model) : std::vector<SPtr<MbSolid>>();
    // Only models made entirely of flat solids are compared with known ones. The others, and a
    // missing model, go directly to exportModelMap with the default placement.
    if (solids.empty() || !std::ranges::all_of(solids, isFlat) || !aecmath::getModelMeshes(*model).empty())
        return {exportModelMap(context, model.get()), {}};
    // The number stands for a group of equal bodies, and the placement says how this one lies to
    // it. The map is kept by number, so a later equal model gets the map of the first and differs
    // only in its placement.
    const auto [number, placement] = m_knownBodies.find(solids);
    return {getOrMake(m_mapsOfKnown, number, [&] { return exportModelMap(context, model.get()); }), placement};
}

} // namespace aec
