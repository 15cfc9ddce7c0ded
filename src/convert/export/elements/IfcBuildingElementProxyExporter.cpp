/*
 * Turns each placed shape into a proxy that maps a body shared through its style. For the first
 * element of a style, getStyle paints a copy of the model, writes it as a map, gathers the
 * materials and opens a type relation, then caches all this in the export context. exportElement
 * adds the placement, the mapped body with its turn and scale, the materials and the attributes,
 * and appends the product to the cached relation.
 */
#include "aecmath/Solids.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMeshShapeRepresentationExporter.h"
#include "convert/export/materials/IIfcMaterialSource.h"
#include "convert/export/materials/IfcStyledItemExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcBuildingElementProxy.h"
#include "ifc2x3/IfcBuildingElementProxyType.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcMaterialList.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcShapeRepresentation.h"
#include "kernel/Model.h"
#include "model/core/DefaultColors.h"
#include "model/core/ItemPatches.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/BuildingElementStyle.h"

// Furniture and equipment from catalogues leaves as proxies. The body and the type of a style are written once, however
// many elements it has. An element adds little more than its place.
namespace aec {

namespace {

using drawing::CBuildingElementShape;
using Bodies = CIfcBodyRepresentationExporter;
using Slots = CBuildingElementMaterialsTable::Slots;

// Of several layers the first one shows.
MbColor getColor(std::uint32_t sandwichId, const IAecStyleSource& styles)
{
    const std::uint32_t other = getDefaultColor(ItemPatchKey(ItemPatch::BuildingElementShape));
    // The default colour also serves when the list comes back empty, so there is a colour in
    // either case.
    const auto colors = getLayeredMaterialColors(sandwichId, styles, other);
    return toKernelColor(colors.empty() ? other : colors.front());
}

// A copy of the model in the colours of its materials. Faces without a material of their own have that of their solid.
SPtr<MbModel> paintModel(const MbModel& model, const CBuildingElementMaterialsTable& table,
                         const IAecStyleSource& styles)
{
    // The table leads from an index to a slot and from the slot to a material. The result holds
    // only indices that the table names; the others are left to the fallback in find.
    const auto getColors = [&](const Slots& slots) {
        std::map<std::uint64_t, MbColor> colors;
        for (const auto& [index, slot] : slots)
            colors.emplace(index, getColor(table.getMaterials().at(slot), styles));
        return colors;
    };
    const auto solidColors = getColors(table.getSolidMaterials()), faceColors = getColors(table.getFaceMaterials());
    const auto find = [](const auto& colors, std::uint64_t index, std::optional<MbColor> other) {
        const auto color = colors.find(index);
        return color == colors.end() ? other : color->second;
    };

    // The colours go onto a duplicate, as the model belongs to the style and is const.
    SPtr<MbModel> painted = model.Duplicate();
    // Both counters run through the whole model and never restart. With solids of 6 and 4 faces,
    // the second solid has faces 6 to 9 and the first mesh grid is 10. The table is looked up by
    // these numbers, so another order of walking would colour the wrong faces.
    std::uint64_t solidIndex = 0, faceIndex = 0;
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*painted)) {
        const auto color = find(solidColors, solidIndex++, solid->GetColor());
        // The colour is handed down to the faces below, so the solid itself gives it up.
        solid->SetColor(std::nullopt);
        for (std::size_t face = 0; face < solid->GetFacesCount(); ++face) {
            std::optional<MbColor>& own = solid->GetShell()->SetTag(face).color;
            // The table's entry for the face comes first, then the face's own colour, then that of
            // the solid. A red face without an entry stays red in a solid that the table makes
            // blue. The counter moves on for faces without an entry too.
            own = find(faceColors, faceIndex++, own ? own : color);
        }
    }
    for (const SPtr<MbMesh>& mesh : aecmath::getModelMeshes(*painted)) {
        const auto color = mesh->GetColor();
        mesh->SetColor(std::nullopt);
        for (std::size_t grid = 0; grid < mesh->GridsCount(); ++grid) {
            // A grid counts as one face. Entries for solids don't reach meshes, so the last resort
            // is the colour that the mesh had.
            std::optional<MbColor>& own = mesh->SetGrid(grid)->color;
            own = find(faceColors, faceIndex++, own ? own : color);
        }
    }
    return painted;
}

// What the elements of one style have in common.
struct Style
{
    CBuildingElementProxyModel model;
    std::vector<std::uint32_t> materials{};       // ids of sandwiches, one for each solid, else those of the faces
    std::shared_ptr<IfcRepresentationMap> body{}; // null when the style has none
    std::shared_ptr<IfcRelDefinesByType> type{};
};

// By style id. References into a std::map stay valid when others are added, so what getStyle
// returns can be held.
struct Styles : std::map<std::uint32_t, Style>
{};

class CIfcBuildingElementProxyExporter
{
public:
    explicit CIfcBuildingElementProxyExporter(const ElementExport& run)
        : m_run(run), m_context(run.context), m_styles(run.context.keep<Styles>())
    {}

    void exportElement(const CBuildingElementShape& element);

private:
    const Style& getStyle(std::uint32_t id);
    std::shared_ptr<IfcBuildingElementProxyType> exportType(const CBuildingElementStyle& style) const;
    void exportMaterials(const std::shared_ptr<IfcBuildingElementProxy>& product, const Style& style) const;

    // Held by reference, so the run must outlive the exporter.
    const ElementExport& m_run;
    CProjectExportContext& m_context;
    Styles& m_styles;
};

std::shared_ptr<IfcBuildingElementProxyType>
CIfcBuildingElementProxyExporter::exportType(const CBuildingElementStyle& style) const
{
    const auto properties = ifc::makeUserAttributesPropertySet(style.getUserAttributes(), m_context);
    auto type = m_context.insertOwnRoot<IfcBuildingElementProxyType>();
    type->m_Name = style.getName();
    type->m_PredefinedType = IfcBuildingElementProxyTypeEnum::NOTDEFINED;
    if (properties)
        type->m_HasPropertySets.push_back(properties);
    return type;
}

void CIfcBuildingElementProxyExporter::exportMaterials(const std::shared_ptr<IfcBuildingElementProxy>& product,
                                                       const Style& style) const
{
    // IFC wants at least one entry in a material list, so a style without materials gets neither
    // list nor relation.
    if (style.materials.empty())
        return;
    std::vector<std::shared_ptr<IfcMaterial>> materials;
    for (const std::uint32_t id : style.materials)
        materials.push_back(m_context.getStylesExporter().exportOneLayerMaterial(id));
    auto list = m_context.insertEntity<IfcMaterialList>();
    list->m_Materials = std::move(materials);
    ifc::CIfcRelationsMaker(m_context).createRelAssociatesMaterial(product, list);
}

const Style& CIfcBuildingElementProxyExporter::getStyle(std::uint32_t id)
{
    if (const auto known = m_styles.find(id); known != m_styles.end())
        return known->second;
    const IAecStyleSource& styles = m_context.getProjectStyles();
    const CBuildingElementStyle record = styles.getBuildingElementStyle(id);
    const CBuildingElementMaterialsTable& table = record.getMaterialsTable();
    Style style{.model = {&styles, id}};
    // One entry for each solid listed, repeated or not: ids 7, 7, 9 stay 7, 7, 9.
    for (const auto& [solid, slot] : table.getSolidMaterials())
        style.materials.push_back(table.getMaterials().at(slot));
    // Faces count only when no solid has a material, and here each id is taken once: 7, 9, 7 gives
    // 7, 9.
    if (style.materials.empty())
        for (const auto& [face, slot] : table.getFaceMaterials())
            if (const std::uint32_t id = table.getMaterials().at(slot);
                std::ranges::find(style.materials, id) == style.materials.end())
                style.materials.push_back(id);
    if (style.model.getModel())
        style.body = exportModelMap(m_context, paintModel(*style.model.getModel(), table, styles).get());
    // The relation starts without products; exportElement appends them one by one.
    style.type = ifc::CIfcRelationsMaker(m_context).createRelDefinesByType(exportType(record));
    // Stored only when complete, so an exception further up leaves no half-made style behind for
    // the next element.
    return m_styles.emplace(id, std::move(style)).first->second;
}

// An element stands upright at the middle of its body. How it is turned and scaled is said where the body is mapped.
void CIfcBuildingElementProxyExporter::exportElement(const CBuildingElementShape& element)
{
    const Style& style = getStyle(element.getStyleId());
    // The left matrix acts first: the model's own, then the element's, then the lift by the
    // elevation offset.
    MbMatrix3D matrix = style.model.getModelMatrix() * element.getMatrix(style.model);
    matrix.Move({0, 0, element.getElevationOffset()});
    // Only a point is given, so the product keeps the axes of the level and all turning stays in
    // the matrix.
    const MbPlacement3D placement(style.model.getModelGabarit().Centre() * matrix);
    // Takes the product's origin out of the matrix, or it would count twice. If the centre lands
    // at (500, 200, 900), the matrix now brings it to (0, 0, 0) and the placement adds the rest.
    matrix.Move(MbCartPoint3D() - placement.GetOrigin());

    const auto product = m_context.insertRoot<IfcBuildingElementProxy>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(m_context, element.getLevelId(), placement);
    // A determinant of 0 means that the body is flattened. Such an element, like one whose style
    // has no body, still gets its product, materials and type, but no shape.
    if (style.body && matrix.Determinant() != 0) // files have no scale of 0
        product->m_Representation = Bodies::createProductShape(
            m_context, Bodies::createNonUniformMappedItem(m_context, style.body, MbPlacement3D(matrix),
                                                          matrix.GetScaleX(), matrix.GetScaleY(), matrix.GetScaleZ()));
    m_run.addElement(product, element);
    exportMaterials(product, style);
    style.type->m_RelatedObjects.push_back(product);
    ifc::exportUserAttributes(product, element, m_context);
}

} // namespace

// Styles are written as elements ask for them, so one without elements adds nothing here.
void exportBuildingElements(const ElementExport& run)
{
    CIfcBuildingElementProxyExporter exporter(run);
    run.forEach<CBuildingElementShape>([&](const CBuildingElementShape& element) { exporter.exportElement(element); });
}

} // namespace aec
