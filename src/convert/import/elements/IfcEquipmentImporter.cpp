/*
 * Makes equipment of flow and energy products whose type is known and keeps the others as meshes.
 * The type importer finds a style, whose class picks the overload of create and with it the object
 * class, the registry and the defaults for ports and system. The shared template then puts body,
 * material and ports into a copy of the style before that is registered. The registries are
 * committed together once the import ends.
 */
#include "convert/import/ElementImport.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/ImportedStyleRegistry.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/geometry/IfcBuildingElementModelImporter.h"
#include "convert/import/mep/EquipmentTypeImporter.h"
#include "convert/import/mep/IfcDistributionPortImporter.h"
#include "ifc2x3/IfcEnergyConversionDevice.h"
#include "ifc2x3/IfcFlowController.h"
#include "ifc2x3/IfcFlowMovingDevice.h"
#include "ifc2x3/IfcFlowStorageDevice.h"
#include "ifc2x3/IfcFlowTerminal.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "kernel/Model.h"
#include "model/elements/BodyMaterial.h"
#include "model/elements/Level.h"
#include "model/mep/Equipment.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

// Makes equipment of products whose type the catalogue knows. Each gets a style with its own body and ports; equal ones
// share it.
class CIfcEquipmentCreator
{
public:
    explicit CIfcEquipmentCreator(ElementImport& run)
        : m_run(run),
          m_fixtures(*run.services.styleSource),
          m_equipment(*run.services.styleSource),
          m_airEquipment(*run.services.styleSource)
    {}

    // The style found for a product is visited, so a further class of style needs an overload
    // here, a registry below and a line in commit.
    void create(const std::shared_ptr<IfcElement>& product, const CPlumbingFixtureStyle& style)
    {
        create<CPlumbingFixture>(product, style, m_fixtures, PipePortParameters(), eSystemType::OtherPipes);
    }
    void create(const std::shared_ptr<IfcElement>& product, const CMepEquipment2Style& style)
    {
        create<CMepEquipment2>(product, style, m_equipment, PipePortParameters(), eSystemType::OtherPipes);
    }
    void create(const std::shared_ptr<IfcElement>& product, const CAirEquipmentStyle& style)
    {
        create<CAirEquipment>(product, style, m_airEquipment, AirPortParameters(), eSystemType::OtherAir);
    }

    void commit()
    {
        m_fixtures.commit();
        m_equipment.commit();
        m_airEquipment.commit();
    }

private:
    // The object stands in the middle below its body.
    template <class Shape, class Style>
    void create(const std::shared_ptr<IfcElement>& product, Style style, CImportedStyleRegistry<Style>& styles,
                const PortParameters& port, eSystemType systemType)
    {
        const CIfcImportContext& context = m_run.context;
        const drawing::CLevel& level = ifc::getTuvelLevel(*product, context, m_run.target);
        MbPlacement3D placement = context.getPlacementImporter().getPlacementOnLevel(*product, level);
        const auto body = m_run.bodies.importModel({{product, {}, ifc::getOpeningElements(*product)}});
        const std::uint32_t materialId = m_run.materials.getSandwichId(SandwichUse::OneLayer, product);
        style.setMaterialId(materialId);
        MbCube box;
        // Without a body the box stays empty, the object stands at the product's own origin, and
        // the style gets the id for no geometry.
        if (body.modelId) {
            const SPtr<const MbModel> model = m_run.bodies.getModel(*body.modelId);
            box = model->GetGabarit();
            // A box from 0 to 600 in x and 0 to 400 in y moves the origin to (300, 200) of the
            // product's own placement; its height stays.
            placement.SetOrigin(placement.PointOn({box.Centre().x, box.Centre().y}));
            // A body of several colours can't be told by one, so the colour is left out.
            style.setFileMaterial(std::pair(
                materialId, hasOneColor(*model) ? std::optional(m_run.materials.getColor(materialId)) : std::nullopt));
        }
        style.setGeometryId(body.modelId.value_or(NoGeometryId));
        // The ports of the found style are passed on as the ones to start from, with a default
        // port sized by the box.
        style.setConnectors(
            ifc::importDistributionPorts(context, *product, style.getConnectors(), ifc::makeDefaultPort(box, port)));

        auto shape = m_run.createObject<Shape>();
        shape->setLevelId(level.getId());
        // The style has to be complete by now, since equal ones are found by what it holds.
        shape->setStyleId(styles.add(style));
        shape->setAnchor(1); // the middle of the body
        shape->setOffsetX(0);
        shape->setOffsetY(0);
        shape->setPlacement(placement);
        shape->setElevationOffset(0);
        shape->setSystemType(systemType);
        // Has to follow the general system type set above, which would otherwise overwrite the
        // result.
        if (styles.isOfProject(shape->getStyleId()))
            shape->refreshSystemType();
        m_run.importMark(*product, *shape);
        m_run.addObject(*product, std::move(shape), body.cutOpenings);
    }

    // The creator lives on until the commit, but uses the run just while products are made.
    ElementImport& m_run;
    // One registry for each class of style; they share their source.
    CImportedStyleRegistry<CPlumbingFixtureStyle> m_fixtures;
    CImportedStyleRegistry<CMepEquipment2Style> m_equipment;
    CImportedStyleRegistry<CAirEquipmentStyle> m_airEquipment;
};

// What is made of parts instead of a body of its own is kept as one mesh of them.
bool hasOnlyParts(const IfcProduct& product, const CIfcImportContext& context)
{
    return !ifc::getAggregatedParts(product).empty() && !hasOwnBody(product, context);
}

// The kinds are gone through in the order in which they are listed, with one type importer for all
// of them.
template <class... Products>
void importProducts(ElementImport& run, CIfcEquipmentCreator& creator)
{
    CEquipmentTypeImporter types(run);
    const auto import = [&](const auto& product) {
        const auto type = hasOnlyParts(*product, run.context) ? std::nullopt : types.import(*product);
        const auto create = [&] { std::visit([&](const auto& style) { creator.create(product, style); }, *type); };
        // The test for a type comes first, because create reads it unchecked. A product whose
        // making fails ends as a mesh, like one of an unknown type.
        if (!type || !run.attempt(*product, create))
            ifc::importAsMeshShape(run, product);
    };
    (run.forEach<Products>(import), ...);
}

} // namespace

void importEquipment(ElementImport& run)
{
    // Held by the commit as well, which comes after this function has returned.
    const auto creator = std::make_shared<CIfcEquipmentCreator>(run);
    importProducts<IfcFlowTerminal, IfcFlowController, IfcFlowMovingDevice, IfcFlowStorageDevice,
                   IfcEnergyConversionDevice>(run, *creator);
    run.commitAtEnd([creator] { creator->commit(); });
}

} // namespace aec
