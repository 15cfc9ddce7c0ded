/*
 * Writes the mesh shapes of an import as IFC products, in two passes. The first makes a shape's
 * body, creates the product of its class, and then adds attributes, quantities, properties,
 * material, systems, ports and a type object, while ground shapes go to a site that they share.
 * The second pass ties fillings to openings, since these links need products that may come later
 * in the first. Type relations, the site and the known openings are kept in the export context
 * rather than in locals, so what one shape leaves there is found by the next.
 */
#include "aecmath/Solids.h"
#include "base/Text.h"
#include "convert/core/IfcPredefinedType.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/OpeningExport.h"
#include "convert/export/elements/StairsAndRailings.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMeshShapeRepresentationExporter.h"
#include "convert/export/materials/IIfcMaterialSource.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "convert/export/materials/LayerSetUsage.h"
#include "convert/export/mep/AirPropertySets.h"
#include "convert/export/mep/MepExport.h"
#include "ifc2x3/EntityFactory.h"
#include "ifc2x3/IfcBuildingElementProxy.h"
#include "ifc2x3/IfcDistributionElement.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcElementType.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcMaterialList.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcProject.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcReinforcingBar.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcSite.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Sandwich.h"
#include "model/elements/Wall.h"

#include <initializer_list>
#include <numbers>
#include <set>

// Imported products go out as the classes that they came from, with what the import kept of them. What a class needs
// beyond its placement, body, name, mark and material stands in the tables below; a class that isn't there needs
// nothing.
namespace aec {

namespace {

using drawing::CIfcMeshShape;
using drawing::MeshValue;

// --- Quantities

struct Quantity
{
    // Compared with the class of the finished product, not with the imported name. So the rows for
    // walls also serve shapes that came as IfcWallStandardCase, which createProduct turns into
    // IfcWall.
    IfcPPEntityEnum ifcClass;
    const wchar_t* name;
    void (ifc::CIfcQuantitiesMaker::*add)(const std::wstring& name, double value);
    MeshValue value;
};

constexpr auto c_length = &ifc::CIfcQuantitiesMaker::addLength;
constexpr auto c_area = &ifc::CIfcQuantitiesMaker::addArea;
constexpr auto c_volume = &ifc::CIfcQuantitiesMaker::addVolume;

// One key can serve different quantities: Area is the surface of a slab or roof but the cross
// section of a beam or column, and the length of a column is read from Height. A column that kept
// a Height of 3000 and nothing else gets NominalLength 3000 alone, since rows without a value are
// skipped.
constexpr Quantity c_quantities[] = {
    {IFCWALL, L"NominalHeight", c_length, MeshValue::Height},
    {IFCWALL, L"NominalLength", c_length, MeshValue::Length},
    {IFCWALL, L"NominalWidth", c_length, MeshValue::Width},
    {IFCWALL, L"NetVolume", c_volume, MeshValue::Volume},
    {IFCSLAB, L"NominalWidth", c_length, MeshValue::SlabThickness},
    {IFCSLAB, L"NetArea", c_area, MeshValue::Area},
    {IFCSLAB, L"NetVolume", c_volume, MeshValue::Volume},
    {IFCROOF, L"TotalSurfaceArea", c_area, MeshValue::Area},
    {IFCBEAM, L"NominalLength", c_length, MeshValue::Length},
    {IFCBEAM, L"CrossSectionArea", c_area, MeshValue::Area},
    {IFCBEAM, L"NetVolume", c_volume, MeshValue::Volume},
    {IFCCOLUMN, L"NominalLength", c_length, MeshValue::Height},
    {IFCCOLUMN, L"CrossSectionArea", c_area, MeshValue::Area},
    {IFCCOLUMN, L"NetVolume", c_volume, MeshValue::Volume},
};

void exportQuantities(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& product,
                      const CIfcMeshShape& shape)
{
    ifc::CIfcQuantitiesMaker quantities(context);
    for (const Quantity& quantity : c_quantities)
        if (const auto value = shape.getValue(quantity.value); value && quantity.ifcClass == product->m_entity_enum)
            (quantities.*quantity.add)(quantity.name, *value);
    quantities.exportTo(product, L"BaseQuantities");
}

// --- Attributes

// Of a long cylinder, bent or straight, by its volume and surface.
double measureDiameter(const CIfcMeshShape& shape)
{
    // A cylinder has the volume pi r² L and the lateral surface 2 pi r L, so four times the one
    // over the other is 2r. A bar with radius 5 and length 1000 has about 78540 and 31416, which
    // gives 10; its two end faces add 157 to the area and lower the result to about 9.95.
    double volume = 0, area = 0;
    if (const auto model = shape.findModel())
        for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*model)) {
            // A swept disk states its radius exactly, so the first one found ends the search and
            // what was summed before is dropped.
            if (const auto& sweep = solid->GetDiskSweep())
                return 2 * sweep->radius;
            volume += solid->GetVolume();
            area += solid->GetArea();
        }
    // The schema demands a positive diameter, so 1 stands in where there is no model or nothing
    // measurable. The test also keeps a zero area out of the division.
    return volume > 0 && area > 0 ? 4 * volume / area : 1;
}

void setBarAttributes(IfcReinforcingBar& bar, const CIfcMeshShape& shape)
{
    const auto kept = shape.getValue(MeshValue::BarDiameter);
    const double diameter = kept ? *kept : measureDiameter(shape);
    bar.m_NominalDiameter = diameter;
    bar.m_CrossSectionArea = std::numbers::pi / 4 * diameter * diameter;
    // The role is mandatory in the schema and becomes NOTDEFINED when none was kept, whereas
    // surface, length and grade are optional there and stay unset. The numbers of role and surface
    // are taken over as values of these enums, so what stores them must count in the same way.
    bar.m_BarRole = IfcReinforcingBarRoleEnum::Value(
        shape.getUIntValue(MeshValue::BarRole).value_or(IfcReinforcingBarRoleEnum::NOTDEFINED));
    if (const auto surface = shape.getUIntValue(MeshValue::BarSurface))
        bar.m_BarSurface = IfcReinforcingBarSurfaceEnum::Value(*surface);
    if (const auto length = shape.getValue(MeshValue::BarLength))
        bar.m_BarLength = *length;
    if (const auto grade = shape.getStringValue(MeshValue::SteelGrade))
        bar.m_SteelGrade = *grade;
}

void setAttributes(IfcProduct& product, const CIfcMeshShape& shape)
{
    // A kept text wins. The number is used when there is no text, and for footings alone;
    // NOTDEFINED is dropped, so the type then stays empty.
    std::wstring type = shape.getStringValue(MeshValue::PredefinedTypeText).value_or(L"");
    if (const auto number = shape.getUIntValue(MeshValue::PredefinedType); number && type.empty())
        if (product.m_entity_enum == IFCFOOTING && *number < IfcFootingTypeEnum::NOTDEFINED)
            type = common::toWide(IfcFootingTypeEnum(IfcFootingTypeEnum::Value(*number)).getStepText());
    ifc::setPredefinedType(product, type);
    if (product.m_entity_enum == IFCREINFORCINGBAR)
        setBarAttributes(static_cast<IfcReinforcingBar&>(product), shape);
    // Reads m_Name, so run.addElement has to come before this function, as it does in
    // exportProduct. It also follows setPredefinedType, so for these three classes the name is
    // what remains in m_ObjectType.
    if (product.m_entity_enum == IFCWALL || product.m_entity_enum == IFCBEAM ||
        product.m_entity_enum == IFCREINFORCINGBAR)
        product.m_ObjectType = product.m_Name; // as those have it that are no mesh shapes
}

// --- Materials

std::optional<double> findLayersThickness(const CIfcMeshShape& shape)
{
    // The first positive value in this order counts. A Width of 0 doesn't end the search, so with
    // a SlabThickness of 250 beside it the result is 250.
    for (const MeshValue key : {MeshValue::Width, MeshValue::SlabThickness, MeshValue::RoofThickness})
        if (const auto thickness = shape.getValue(key); thickness && *thickness > 0)
            return thickness;
    return std::nullopt;
}

// The layers of walls run across them, those of slabs and roofs downwards from the top, unless the import kept more. A
// single material of unknown thickness is no layer.
IfcMaterialSelect exportMaterial(CProjectExportContext& context, const IfcProduct& product, const CIfcMeshShape& shape)
{
    const bool isWall = product.m_entity_enum == IFCWALL;
    const bool isFlat = product.m_entity_enum == IFCSLAB || product.m_entity_enum == IFCROOF;
    const auto knownThickness = findLayersThickness(shape), offset = shape.getValue(MeshValue::LayersOffset);
    const double thickness = knownThickness.value_or(200);
    const IfcMaterialSelect material = context.getStylesExporter().exportMaterial(shape.getSandwichId(), thickness);
    // A single material counts as a layer once its thickness is known, while a layer set needs no
    // such proof. Other kinds, such as a material list, go out as they are, and so do the layers
    // of a product that is neither wall, slab nor roof and kept no offset.
    const bool hasLayers = material->m_entity_enum == IFCMATERIAL ? knownThickness.has_value()
                                                                  : material->m_entity_enum == IFCMATERIALLAYERSET;
    if (!hasLayers || (!isWall && !isFlat && !offset))
        return material;

    const auto layerSet = context.getStylesExporter().exportMultiLayerMaterial(shape.getSandwichId(), thickness);
    // The sign of the kept sense counts, not its size. With nothing kept, a wall gets AXIS2, 1 and
    // offset 0, and a slab of 250 gets AXIS3, -1 and -250. Other products come here by a kept
    // offset and take the axis and default sense of slabs.
    const bool isAlongAxis = shape.getValue(MeshValue::LayersSense).value_or(isWall ? 1 : -1) > 0;
    return createLayerSetUsage(context, layerSet,
                               isWall ? IfcLayerSetDirectionEnum::AXIS2 : IfcLayerSetDirectionEnum::AXIS3,
                               isAlongAxis ? 1 : -1, offset.value_or(isWall ? 0 : -thickness));
}

// Whether a product is given the default material when none was chosen for it.
bool hasDefaultMaterial(const IfcProduct& product)
{
    // A flow segment is a distribution element in the schema and would get false from the default
    // branch, so its own case has to stay.
    switch (product.m_entity_enum) {
    case IFCBUILDINGELEMENTPROXY:
    case IFCDOOR:
    case IFCREINFORCINGBAR:
    case IFCWINDOW:
        return false;
    case IFCFLOWSEGMENT:
        return true;
    default:
        return !dynamic_cast<const IfcDistributionElement*>(&product);
    }
}

// --- Properties

StairFlightParameters getSteps(const CIfcMeshShape& shape)
{
    return {.riserCount = shape.getUIntValue(MeshValue::RiserCount),
            .treadCount = shape.getUIntValue(MeshValue::TreadCount),
            .riserHeight = shape.getValue(MeshValue::RiserHeight),
            .treadLength = shape.getValue(MeshValue::TreadLength)};
}

void exportProperties(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& product,
                      const CIfcMeshShape& shape)
{
    if (product->m_entity_enum == IFCSTAIR || product->m_entity_enum == IFCSTAIRFLIGHT)
        exportStairProperties(context, product, getSteps(shape));
    if (product->m_entity_enum == IFCRAILING)
        exportRailingProperties(context, product, shape.getValue(MeshValue::Height));
}

// --- Types

// The type objects that products had, one for all that had an equal one.
struct ExportedTypes
{
    // The key holds class, name, kind and label in the order in which addToType reads them. Types
    // that differ in one of these texts stay apart.
    std::map<std::vector<std::wstring>, std::shared_ptr<IfcRelDefinesByType>> relations;
};

std::shared_ptr<IfcRelDefinesByType> exportType(CProjectExportContext& context, const std::wstring& className,
                                                const std::wstring& name, const std::wstring& kind,
                                                const std::wstring& label)
{
    const auto type = std::dynamic_pointer_cast<IfcTypeProduct>(makeIfcEntity(common::toUtf8(className)));
    if (!type)
        return nullptr;
    type->m_Name = name.empty() ? className : name; // it must have one
    if (const auto elementType = std::dynamic_pointer_cast<IfcElementType>(type); elementType && !label.empty())
        elementType->m_ElementType = label;
    ifc::setTypeKind(*type, kind);
    context.insertRoot(type);
    return ifc::CIfcRelationsMaker(context).createRelDefinesByType(type);
}

void addToType(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& product, const CIfcMeshShape& shape)
{
    std::vector<std::wstring> texts;
    for (const MeshValue key : {MeshValue::TypeClass, MeshValue::TypeName, MeshValue::TypeKind, MeshValue::TypeLabel})
        texts.push_back(shape.getStringValue(key).value_or(L""));
    // The relation is made for the first product with these texts, and later ones are added to it:
    // three doors with equal texts give one type object and one relation with three related
    // objects. Texts that weren't kept count as empty and so compare equal.
    const auto& relation = getOrMake(context.keep<ExportedTypes>().relations, texts,
                                     [&] { return exportType(context, texts[0], texts[1], texts[2], texts[3]); });
    if (relation)
        relation->m_RelatedObjects.push_back(product);
}

// --- Products

// A class that is no product, or that needs more than an import keeps, becomes a proxy that names it. Standard walls
// must have an axis, so one that is kept as a mesh is a wall of any form.
std::shared_ptr<IfcProduct> createProduct(CProjectExportContext& context, const CIfcMeshShape& shape)
{
    std::wstring className = shape.getClassName();
    if (className == L"IfcWallStandardCase")
        className = L"IfcWall";
    auto product = std::dynamic_pointer_cast<IfcProduct>(makeIfcEntity(common::toUtf8(className)));
    if (!product || product->m_entity_enum == IFCREINFORCINGMESH || product->m_entity_enum == IFCTENDON ||
        product->m_entity_enum == IFCPROJECTIONELEMENT) {
        // The proxy replaces an entity that was not inserted in the context yet. That is why
        // insertRoot waits until the class is settled.
        product = std::make_shared<IfcBuildingElementProxy>();
        product->m_ObjectType = className;
    }
    context.insertRoot(product);
    return product;
}

// The opening that an object makes. A door may stand on a wall or a mesh shape itself: then its opening has no body,
// since nothing is left to be taken out.
std::shared_ptr<IfcOpeningElement> findOpening(const ElementExport& run, std::uint32_t id)
{
    const auto& openings = run.context.keep<ExportedOpenings>();
    // An opening entered for this object is used as it is. If it was taken back, the result is
    // null, and no opening without a body is made in its stead.
    if (const auto known = openings.find({run.parentId, id}); known != openings.end())
        return run.context.isTakenBack(*known->second) ? nullptr : known->second;
    const auto element = std::dynamic_pointer_cast<IfcElement>(run.context.getProduct(run.parentId, id));
    const IModelObject* host = run.objects.get(id);
    if (!element || (!shapeCast<CIfcMeshShape>(host) && !shapeCast<drawing::CWall>(host)))
        return nullptr;
    // This one isn't entered in ExportedOpenings, so a further call for the same host makes
    // another.
    const auto opening = run.context.insertRoot<IfcOpeningElement>();
    opening->m_ObjectPlacement = ifc::createIfcLocalPlacement(run.context, element->m_ObjectPlacement);
    ifc::CIfcRelationsMaker(run.context).createRelVoidsElement(element, opening);
    return opening;
}

// What fills an opening owns it, or the mesh shape from which that was cut. Railings own their stair, parts their
// whole.
void exportFilling(const ElementExport& run, const CIfcMeshShape& shape)
{
    const auto product = std::dynamic_pointer_cast<IfcElement>(run.context.getProduct(run.parentId, shape.getId()));
    if (!product || product->m_entity_enum == IFCRAILING || shape.getUIntValue(MeshValue::IsPart))
        return;
    for (const std::uint32_t id : shape.getOwnedIds())
        if (const auto opening = findOpening(run, id))
            ifc::CIfcRelationsMaker(run.context).createRelFillsElement(product, opening);
}

std::shared_ptr<IfcProduct> exportProduct(MepExport& mep, CIfcMeshShapeRepresentationExporter& bodies,
                                          const CIfcMeshShape& shape)
{
    const ElementExport& run = mep.run;
    CProjectExportContext& context = run.context;
    const ifc::CIfcRelationsMaker relations(context);
    // The body comes first because it also gives the placement, to which exportFlight later ties
    // the flight. Likewise addElement has to precede setAttributes and exportFlight, which both
    // copy the product's name.
    const auto body = bodies.exportRepresentation(context, shape);
    const auto product = createProduct(context, shape);
    product->m_ObjectPlacement = body.placement;
    run.addElement(product, shape);
    setAttributes(*product, shape);
    exportQuantities(context, product, shape);
    exportProperties(context, product, shape);

    // A stair or ramp with a body hands this and the material to a new flight and stays the whole
    // that has the placement. Without a body no flight is made. For other classes exportFlight
    // returns null and the product keeps both.
    std::shared_ptr<IfcProduct> bodyOwner = product;
    if (const auto flight = body.shape ? exportFlight(context, product, getSteps(shape)) : nullptr)
        bodyOwner = flight;
    bodyOwner->m_Representation = body.shape;
    if (shape.getSandwichId() != c_emptyStyleId || hasDefaultMaterial(*product))
        relations.createRelAssociatesMaterial(bodyOwner, exportMaterial(context, *product, shape));
    const std::vector<std::uint32_t>& systems = shape.getOwnSystemStyleIds(); // one may come for several ports
    for (const std::uint32_t system : std::set(systems.begin(), systems.end()))
        mep.systems.addElementToSystem(product, system);
    // Ports are carried over from the shape's placement to the rigid one made from it, since an
    // IFC placement can hold no scaling.
    if (const auto element = std::dynamic_pointer_cast<IfcElement>(product))
        mep.ports.assign(element, shape, shape.getPorts(),
                         shape.getPlacement().GetMatrixToPlace(ifc::makeRigid(shape.getPlacement())));
    relations.createRelDefinesByProperties(product, exportAirPropertySet(mep, shape));
    return product;
}

struct ExportedSite
{
    std::set<const CIfcMeshShape*> shapes;
    std::shared_ptr<IfcSite> site;
};

// The ground belongs to the project, not to a storey, and stays where it is. In an assembly, too, where it is written
// for the first instance. A file has one site at most, so that of a second import joins the first.
void exportSite(const ElementExport& run, CIfcMeshShapeRepresentationExporter& bodies, const CIfcMeshShape& shape)
{
    auto& [shapes, site] = run.context.keep<ExportedSite>();
    if (!shapes.insert(&shape).second)
        return;
    // The place of the assembly is cleared while the ground is written, so that this isn't moved
    // along with the instance, and is restored in the last line. A return added in between would
    // leave later products without their place.
    const std::optional<AssemblyPlace> assembly = run.context.getAssemblyPlace();
    run.context.setAssemblyPlace({});
    const auto body = bodies.exportAbsoluteBody(run.context, shape, CAltitudeGetter(run.objects).getAltitude(shape));
    // A site that was taken back is replaced. The name site refers into the kept state, so the
    // next shape finds the new one.
    if (!site || run.context.isTakenBack(*site)) {
        site = run.context.insertRoot<IfcSite>();
        site->m_Name = shape.getName();
        site->m_CompositionType = IfcElementCompositionEnum::ELEMENT;
        site->m_ObjectPlacement = ifc::createIfcLocalPlacement(run.context, nullptr);
        run.context.exportMark(site, shape.getMark());
        ifc::CIfcRelationsMaker(run.context).createRelAggregates(run.context.getProject(), site);
    }
    run.context.addObjectEntity(run.parentId, shape.getId(), site);
    if (body && !shape.hasColorsOfBody()) { // sites have no material
        const auto colors = getLayeredMaterialColors(shape.getSandwichId(), run.context.getProjectStyles(), 0xFFFFFFFF);
        if (!colors.empty())
            exportColor(run.context, toKernelColor(colors.front()), {body});
    }
    // A further body joins the items of the first representation, which the other branch made for
    // the site's first body. A shape without a body leaves the representation as it is.
    if (body && site->m_Representation)
        site->m_Representation->m_Representations.front()->m_Items.push_back(body);
    else if (body)
        site->m_Representation = CIfcBodyRepresentationExporter::createProductShape(
            run.context, CIfcBodyRepresentationExporter::createMappedRepresentation(run.context, {body}));
    run.context.setAssemblyPlace(assembly);
}

} // namespace

void exportMeshShapes(const ElementExport& run)
{
    auto& bodies = run.context.keep<CIfcMeshShapeRepresentationExporter>();
    MepExport mep(run);
    run.forEach<CIfcMeshShape>([&](const CIfcMeshShape& shape) {
        if (shape.getClassName() == L"IfcSite")
            exportSite(run, bodies, shape);
        else
            addToType(run.context, exportProduct(mep, bodies, shape), shape);
    });
    run.forEach<CIfcMeshShape>([&](const CIfcMeshShape& shape) { exportFilling(run, shape); });
}

} // namespace aec
