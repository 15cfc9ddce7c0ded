/*
 * Turns a product of the file into one mesh shape and reads named quantities of its objects.
 * importAsMeshShape first imports the body, then collects values from the rules, the type object
 * and the layers, and at last fills the shape and hands it to the run. The values share one map in
 * which the first entry for a key stays, so the order of these steps decides which source wins.
 * CIfcQuantitiesReader stands apart from this and looks up quantities on request.
 */
#include "convert/import/elements/MeshShapeImport.h"

#include "base/Text.h"
#include "convert/core/IfcPredefinedType.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/IfcShapeTraits.h"
#include "convert/import/elements/IfcMeshShapeGeometryImporter.h"
#include "convert/import/materials/IfcMaterialAssociation.h"
#include "convert/import/mep/IfcDistributionPortImporter.h"
#include "ifc2x3/IfcElementQuantity.h"
#include "ifc2x3/IfcElementType.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcQuantityArea.h"
#include "ifc2x3/IfcQuantityLength.h"
#include "ifc2x3/IfcQuantityVolume.h"
#include "kernel/Model.h"
#include "model/elements/Level.h"
#include "model/openings/Hole.h"
#include "model/storage/ITransaction.h"

namespace aec::ifc {

namespace {

// The kinds of elements that have layers. Other products keep whatever the file says.
struct LayeredClass
{
    // These defaults hold for products without a class of their own in getLayeredClass.
    std::uint32_t sandwichUse = SandwichUse::Any;
    drawing::MeshValue thickness = drawing::MeshValue::Width;
};

LayeredClass getLayeredClass(const IfcProduct& product)
{
    switch (product.m_entity_enum) {
    case IFCWALL:
    case IFCWALLSTANDARDCASE:
        return {SandwichUse::Wall, drawing::MeshValue::Width};
    case IFCSLAB:
        if (getRepresentedShapeType(product).guid != ShapeTypes::Roof.guid)
            return {SandwichUse::Slab, drawing::MeshValue::SlabThickness};
        // A slab that is represented as a roof is treated like IFCROOF, so its thickness goes
        // under the key for roofs.
        [[fallthrough]];
    case IFCROOF:
        return {SandwichUse::Roof, drawing::MeshValue::RoofThickness};
    default:
        return {};
    }
}

// How thick the layers are and where they lie.
void readLayers(const IfcProduct& product, double thickness, drawing::MeshValue thicknessKey,
                const CIfcMeasureFactorsProvider& factors, drawing::CIfcMeshShape::Values& values)
{
    using drawing::MeshValue;
    // A thickness that the rules have already read from the body stays, and one of zero leaves no
    // entry.
    if (thickness > 0)
        values.try_emplace(int(thicknessKey), thickness);
    const auto usage = std::dynamic_pointer_cast<IfcMaterialLayerSetUsage>(getAssociatedMaterial(product));
    // Sense and offset are kept only when the file gives both; a usage with just one of them adds
    // neither.
    if (usage && usage->m_DirectionSense != nullptr && usage->m_OffsetFromReferenceLine != nullptr) {
        const bool isAlong = usage->m_DirectionSense == IfcDirectionSenseEnum::POSITIVE;
        values.try_emplace(int(MeshValue::LayersSense), isAlong ? 1.0 : -1.0);
        values.try_emplace(int(MeshValue::LayersOffset), factors.getLength(usage->m_OffsetFromReferenceLine));
    }
}

// The class, the kind and the name of the product's type object.
void readType(const IfcObject& product, drawing::CIfcMeshShape::Values& values)
{
    using drawing::MeshValue;
    const auto type = std::dynamic_pointer_cast<IfcTypeProduct>(getRelatingType(product));
    if (!type)
        return;
    // An empty text leaves no entry, so a missing key means that the file says nothing.
    const auto keep = [&](MeshValue key, const std::wstring& text) {
        if (!text.empty())
            values.try_emplace(int(key), text);
    };
    keep(MeshValue::TypeClass, common::toWide(type->className()));
    keep(MeshValue::TypeName, textOf(type->m_Name));
    keep(MeshValue::TypeKind, getTypeKindText(*type));
    // Only element types carry this label; door and window styles, for instance, are type products
    // without it.
    if (const auto* elementType = dynamic_cast<const IfcElementType*>(type.get()))
        keep(MeshValue::TypeLabel, textOf(elementType->m_ElementType));
}

// Files of this system have a proxy for what they can't write as its own class, and name that.
std::wstring getClassName(const IfcProduct& product, const CIfcImportContext& context)
{
    const std::wstring& named = textOf(product.m_ObjectType);
    const bool isNamed = product.m_entity_enum == IFCBUILDINGELEMENTPROXY && context.isFileFromTuvel();
    return isNamed && !named.empty() ? named : common::toWide(product.className());
}

// Every group other than ducts and electrical gets pipe parameters.
PortParameters makePort(eSystemTypeGroup group)
{
    switch (group) {
    case eSystemTypeGroup::Ducts:
        return AirPortParameters();
    case eSystemTypeGroup::Electrical:
        return ElectricalPortParameters{.oFlowDirection = {}};
    default:
        return PipePortParameters();
    }
}

std::vector<Connector> readPorts(const IfcProduct& product, const Guid& bodyId, const ElementImport& run)
{
    const auto* element = dynamic_cast<const IfcElement*>(&product);
    // Products that aren't elements, and elements without ports, end here before the body is
    // looked up.
    if (!element || getPorts(*element).empty())
        return {};
    // A product without a body has no model to measure, so the default port is made from a default
    // box.
    const MbCube body = bodyId == NoModelId ? MbCube() : run.bodies.getModel(bodyId)->GetGabarit();
    return importDistributionPorts(run.context, *element, {},
                                   makeDefaultPort(body, makePort(getSystemTypeGroup(product))));
}

} // namespace

const drawing::CHole* findFilledHole(const ElementImport& run, const IfcProduct& product)
{
    const auto* element = dynamic_cast<const IfcElement*>(&product);
    // Each step may end in null: the product is no element, it fills no opening, or the object of
    // that opening is not a hole. The lookup goes through the id in the context, so the opening
    // has to be imported before its filling.
    const auto opening = element ? getFilledOpening(*element) : nullptr;
    return opening ? shapeCast<drawing::CHole>(run.target.get(run.context.getObjectId(opening->m_entity_id))) : nullptr;
}

void importAsMeshShape(ElementImport& run, const std::shared_ptr<IfcProduct>& product, const MeshShapeRules& rules)
{
    CIfcMeshShapeGeometryImporter geometryImporter(run.context, run.bodies);
    // Both settings have to be made before importGeometry, which uses them to choose the parts.
    for (const IfcPPEntityEnum partClass : rules.excludedParts)
        geometryImporter.excludePartClass(partClass);
    if (rules.isProductOnly)
        geometryImporter.setProductOnly();
    // This comes before the shape is created, so a body that can't be read throws while nothing
    // has been added for the product.
    const auto geometry = geometryImporter.importGeometry(product);
    const drawing::CLevel& level = rules.level ? *rules.level : getTuvelLevel(*product, run.context, run.target);

    drawing::CIfcMeshShape::Values values;
    // This assigns the whole map and therefore has to come first; later it would wipe the other
    // entries. Without a body the rules are not asked.
    if (rules.readValues && geometry.modelId != NoModelId)
        values = rules.readValues(*run.bodies.getModel(geometry.modelId));
    if (const std::wstring type = getPredefinedTypeText(*product); !type.empty())
        values.try_emplace(int(drawing::MeshValue::PredefinedTypeText), type);
    readType(*product, values);
    LayeredClass layered = getLayeredClass(*product);
    if (const auto layerSet = findLayerSet(*product, run.context.getMeasureFactors())) {
        readLayers(*product, layerSet->getThickness(), layered.thickness, run.context.getMeasureFactors(), values);
        // A layer set marked as a list drops the restriction to walls, slabs or roofs, while the
        // key for its thickness stays that of the class.
        if (layerSet->isList)
            layered.sandwichUse = SandwichUse::Any;
    }

    // The same id goes into the values, the colour and the shape, so that these three agree.
    const std::uint32_t sandwichId = run.materials.getSandwichId(layered.sandwichUse, product);
    values.emplace(int(drawing::MeshValue::BodyMaterial), sandwichId);
    // Only a body of one colour gets the colour of its material as a value; otherwise there is no
    // entry.
    if (geometry.modelId != NoModelId && hasOneColor(*run.bodies.getModel(geometry.modelId)))
        values.emplace(int(drawing::MeshValue::BodyMaterialColor), run.materials.getColor(sandwichId));

    auto shape = run.createObject<drawing::CIfcMeshShape>();
    // The values are moved into the shape here, so anything to be added to them has to come
    // before.
    shape->init(getRepresentedShapeType(*product), getClassName(*product, run.context), std::move(values));
    shape->setModelId(geometry.modelId);
    shape->setPorts(readPorts(*product, geometry.modelId, run));
    shape->setLevelId(level.getId());
    shape->setElevationOffset(0);
    // The placement is asked for on the level whose id is set above. Changing one without the
    // other would shift the shape.
    shape->setPlacement(run.context.getPlacementImporter().getPlacementOnLevel(*product, level));
    shape->setSandwichId(sandwichId);
    shape->setName(textOf(product->m_Name));
    run.importMark(*product, *shape);
    // ItemNoName stands for no host, and then the shape gets no owned id.
    if (rules.hostId != ReservedItemId::ItemNoName)
        shape->addOwnedId(rules.hostId);
    // The shape is given away here, so all its settings and its mark have to be done by now.
    run.addObject(*product, std::move(shape), geometry.importedParts, geometry.failedParts);
}

// Goes through the sets in their order and returns the first quantity of exactly this name,
// whatever its kind. The callers check the kind.
std::shared_ptr<IfcPhysicalQuantity> CIfcQuantitiesReader::findQuantity(std::wstring_view name) const
{
    for (const auto& set : getElementQuantities(m_object))
        for (const auto& quantity : set->m_Quantities)
            if (textOf(quantity->m_Name) == name)
                return quantity;
    return nullptr;
}

std::optional<double> CIfcQuantitiesReader::getLength(std::wstring_view name) const
{
    // The cast gives null both for a missing quantity and for one of another kind, so one test
    // covers both. A length without a value counts as missing too.
    const auto quantity = std::dynamic_pointer_cast<IfcQuantityLength>(findQuantity(name));
    if (!quantity || quantity->m_LengthValue == nullptr)
        return std::nullopt;
    // Converts from the unit of the file: 0.2 in metres becomes 200.
    return m_factors.getLength(quantity->m_LengthValue);
}

std::optional<double> CIfcQuantitiesReader::getArea(std::wstring_view name) const
{
    const auto quantity = std::dynamic_pointer_cast<IfcQuantityArea>(findQuantity(name));
    if (!quantity || quantity->m_AreaValue == nullptr)
        return std::nullopt;
    // Areas need their own factor, as the one for lengths would be wrong by a power: 2 square
    // metres become 2,000,000 mm2.
    return m_factors.getArea(quantity->m_AreaValue);
}

std::optional<double> CIfcQuantitiesReader::getVolume(std::wstring_view name) const
{
    const auto quantity = std::dynamic_pointer_cast<IfcQuantityVolume>(findQuantity(name));
    if (!quantity || quantity->m_VolumeValue == nullptr)
        return std::nullopt;
    // Likewise for volumes, where half a cubic metre becomes 500,000,000 mm3.
    return m_factors.getVolume(quantity->m_VolumeValue);
}

} // namespace aec::ifc
