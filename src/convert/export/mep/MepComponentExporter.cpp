/*
 * Writes the objects listed in a table of types, one type after the other, through a single
 * exporter. For each object, exportComponent gets an occurrence from the type exporter, works out
 * level and placement, attaches the body and registers the element; systems, type, material,
 * sizes, ports and air properties follow. Types and mapped bodies are held by the context and
 * shared by style, while the boxes for the sizes live as long as the exporter.
 */
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMbMeshExporter.h"
#include "convert/export/mep/AirPropertySets.h"
#include "convert/export/mep/MepExport.h"
#include "convert/export/mep/MepTypeExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IConnectorsProvider.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcDistributionElement.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/StyledObjectMaterialGetter.h"
#include "model/mepstyles/TemplatedStyle.h"

// Fittings, accessories, equipment, fixtures and electrical devices are all made after styles, and all leave in the
// same steps: the style gives the class, the type, the body, the sizes and the material; the object gives the rest.
namespace aec {

namespace {

using Bodies = CIfcBodyRepresentationExporter;

// Each row means one pass over the objects of its type, in this order. A type without a row isn't
// exported here.
constexpr struct
{
    TypeCode type;
    const char* name; // for the log
} c_components[] = {
    {ShapeTypes::PipeComponent.code, "Pipe fitting"},       {ShapeTypes::AirComponent.code, "Duct fitting"},
    {ShapeTypes::PipeAccessory.code, "Pipe accessory"},     {ShapeTypes::AirAccessory.code, "Duct accessory"},
    {ShapeTypes::MepEquipment2.code, "Equipment"},          {ShapeTypes::AirEquipment.code, "Air equipment"},
    {ShapeTypes::PlumbingFixture.code, "Plumbing fixture"}, {ShapeTypes::LightFixture.code, "Light fixture"},
    {ShapeTypes::WiringAccessory.code, "Wiring accessory"}, {ShapeTypes::DistributionBoard.code, "Distribution board"},
};

class CMepComponentExporter
{
public:
    explicit CMepComponentExporter(MepExport& mep)
        : m_mep(mep),
          m_run(mep.run),
          m_context(mep.run.context),
          m_types(m_context.keep<CMepTypeExporter>(m_context, mep.run.styleTemplates)),
          m_bodies(m_context.keep<StyleBodies>())
    {}

    void exportComponent(const char* name, const IModelObject& object);

private:
    using Style = std::pair<eStyleType, std::uint32_t>;
    struct StyleBodies : std::map<Style, Bodies::Map>
    {};

    CLevelIndex::Level findLevel(const IModelObject& object, double height) const;
    std::shared_ptr<IfcProductDefinitionShape> exportBody(const Style& style, const IShapeGeometry* geometry,
                                                          const MbMatrix3D& shape);
    std::optional<std::uint32_t> findTemplatedMaterialId(const IModelObject& object) const;
    void exportMaterial(const std::shared_ptr<IfcElement>& element, const IModelObject& object) const;
    void exportSizes(const std::shared_ptr<IfcElement>& element, const Style& style);

    MepExport& m_mep;
    const ElementExport& m_run;
    CProjectExportContext& m_context;
    CMepTypeExporter& m_types;
    StyleBodies& m_bodies;
    std::map<Style, MbCube> m_boxes; // of the bodies in their own axes
};

// An object's own level counts, whatever its height. The height decides just for objects that have
// no level.
CLevelIndex::Level CMepComponentExporter::findLevel(const IModelObject& object, double height) const
{
    const CAltitudeGetter altitudes(m_run.objects);
    const std::uint32_t id = altitudes.findLevelId(&object);
    return id == ReservedItemId::ItemNoName ? m_mep.levels.findLevel(height)
                                            : CLevelIndex::Level{id, altitudes.getLevelElevation(id)};
}

// All objects of a style share its body, but for those that a placement can't carry, such as mirrored ones.
std::shared_ptr<IfcProductDefinitionShape>
CMepComponentExporter::exportBody(const Style& style, const IShapeGeometry* geometry, const MbMatrix3D& shape)
{
    // A solid is preferred, and the general item is asked for when there is none. With neither,
    // the element is still written, but without a representation.
    SPtr<const MbItem> body = geometry ? geometry->getSolid() : nullptr;
    if (!body && geometry)
        body = geometry->getItem(); // perhaps a mesh
    if (!body)
        return nullptr;
    const auto exportRepresentation = [&] {
        return Bodies::createBodyRepresentation(m_context, ifc::exportItem(m_context, *body, shape));
    };
    // The shared map holds the body in its own axes. If a matrix remains, the body is written for
    // this object alone, with the matrix worked into its geometry.
    if (!aecmath::isEqual(shape, MbMatrix3D::identity))
        return Bodies::createProductShape(m_context, exportRepresentation());
    // The entry stays null when the body gives no map, so the next object of the style tries
    // again.
    Bodies::Map& map = m_bodies[style];
    if (!map)
        map = Bodies::createRepresentationMap(m_context, exportRepresentation());
    return map ? Bodies::createProductShape(m_context, Bodies::createMappedItem(m_context, map, {})) : nullptr;
}

// Nothing when the template asks for no material or is gone, or when the style has none for it.
std::optional<std::uint32_t> CMepComponentExporter::findTemplatedMaterialId(const IModelObject& object) const
{
    // This stands outside the try block on purpose of scope: an out_of_range from reading the
    // object's own style reaches the caller, while one from the search in the templates counts as
    // no material.
    const CTemplatedStyle style = getTemplatedStyleOfObject(m_context.getProjectStyles(), object);
    try {
        const auto ids = getSubStyleIds(getSubStyleContext(*m_run.styleTemplates), eStyleType::eSandwiches, style);
        return ids.empty() ? std::nullopt : std::optional(std::uint32_t(ids.front()));
    } catch (const std::out_of_range&) {
        return std::nullopt;
    }
}

void CMepComponentExporter::exportMaterial(const std::shared_ptr<IfcElement>& element, const IModelObject& object) const
{
    // Electrical objects get their material by way of the template of their style, other objects
    // directly from the getter. Without an id the element gets no material.
    const CStyledObjectMaterialGetter materials(m_context.getProjectStyles());
    const auto sandwichId = dynamic_cast<const CElectricalObject*>(&object) ? findTemplatedMaterialId(object)
                                                                            : materials.getMaterialId(&object);
    if (sandwichId)
        m_run.exportMaterial(element, *sandwichId);
}

// Fittings lie along X, all else stands with its width there.
void CMepComponentExporter::exportSizes(const std::shared_ptr<IfcElement>& element, const Style& style)
{
    // The box belongs to the style and not to the object, so it is made once for each style, and
    // turning or moving an object doesn't change its sizes.
    const MbCube& box =
        getOrMake(m_boxes, style, [&] { return getStyleBox(m_context.getProjectStyles(), style.first, style.second); });
    if (box.IsEmpty())
        return;
    // A box of 300 along X and 100 along Y gives a fitting the length 300 and the width 100, but
    // gives equipment the width 300 and the length 100.
    const bool isFitting = element->m_entity_enum == IFCFLOWFITTING;
    ifc::CIfcQuantitiesMaker sizes(m_context);
    sizes.addLength(L"NominalWidth", isFitting ? box.GetLengthY() : box.GetLengthX());
    sizes.addLength(L"NominalLength", isFitting ? box.GetLengthX() : box.GetLengthY());
    sizes.addLength(L"NominalHeight", box.GetLengthZ());
    sizes.exportTo(element, L"TuvelQuantities");
}

void CMepComponentExporter::exportComponent(const char* name, const IModelObject& object)
{
    // The first style decides on class, body and sizes. The object must be a styled one, or the
    // cast throws, and it must have at least one style, as begin is dereferenced unchecked.
    const Style style = *dynamic_cast<const IStyledObject&>(object).getStyles().begin();
    const auto element = m_types.makeOccurrence(style.first, style.second);
    // The check comes before anything is registered for the object, so a skipped one leaves no
    // element behind.
    if (!element)
        return ElementExport::logSkipped(name, object, "files have no class for what its style says");

    // The element gets the rigid placement. The object's own one is kept, because the ports need
    // the matrix that leads from it to the rigid one.
    const MbPlacement3D own(CAltitudeGetter(m_run.objects).getMatrix(object)), placement = ifc::makeRigid(own);
    // What sits on routes is placed from the lowest level, however high it lies.
    const CLevelIndex::Level level = findLevel(object, placement.GetOrigin().z);
    const bool isOnRoutes = object.castTo(BaseTypes::RouteBasedShape);
    // The base serves the placement alone; the storey that the element is added to is still that
    // of its level.
    const CLevelIndex::Level base = isOnRoutes ? m_mep.levels.getLowestLevel() : level;
    MbPlacement3D onBase = placement;
    // Heights are written relative to the base. An object at 3200 on a level at 3000 gets 200; one
    // on routes, with the lowest level at -500, gets 3700.
    onBase.Move({0, 0, -base.elevation});

    MbMatrix3D matrix; // hosts may have bodies in other coordinates than those of the object
    const IShapeGeometry* geometry = m_run.geometry.getShapeGeometry(object.getId(), matrix);
    // The matrix of the geometry is followed by the step into the axes of the rigid placement.
    // Where the two cancel out, exportBody receives the identity and can use the shared body; what
    // is left over otherwise goes into the geometry.
    element->m_Representation = exportBody(style, geometry, matrix * placement.GetMatrixInto());
    element->m_ObjectPlacement = ifc::createPlacementOnLevel(m_context, base.id, onBase);
    m_context.insertRoot(element);
    m_mep.addElement(element, object, level.id);
    m_types.addOccurrence(style.first, style.second, element);
    exportMaterial(element, object);
    exportSizes(element, style);

    m_mep.ports.assign(element, object, m_run.connectors->getConnectors(object), own.GetMatrixToPlace(placement));
    ifc::CIfcRelationsMaker(m_context).createRelDefinesByProperties(element, exportAirPropertySet(m_mep, object));
}

} // namespace

void exportMepComponents(MepExport& mep)
{
    CMepComponentExporter exporter(mep);
    // The name is copied into the closure, since not every compiler lets a lambda capture a
    // structured binding by reference.
    for (const auto& [type, name] : c_components)
        mep.run.forEach<IModelObject>(
            type, [&, name = name](const IModelObject& object) { exporter.exportComponent(name, object); });
}

} // namespace aec
