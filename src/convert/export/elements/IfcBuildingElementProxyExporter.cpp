#include "aecmath/Solids.h"
#include "base/Exceptions.h"
#include "convert/core/ElementExport.h"
#include "convert/core/IIfcMaterialSource.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/core/IfcRelationsMaker.h"
#include "convert/core/IfcUserAttributesExporter.h"
#include "convert/export/geometry/IfcBodyRepresentationExporter.h"
#include "convert/export/geometry/IfcMeshShapeRepresentationExporter.h"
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

// Furniture and equipment from catalogues leaves as proxies. All that the elements of one style have in common is
// written once: body, type and materials. An element adds little more than its place.
namespace aec {

namespace {

using drawing::CBuildingElementShape;
using Bodies = CIfcBodyRepresentationExporter;
using Slots = CBuildingElementMaterialsTable::Slots;

MbColor getColor(std::uint32_t sandwichId, const IAecStyleSource& styles)
{
    constexpr ItemPatchKey elements(22);
    const auto colors = getLayeredMaterialColors(sandwichId, styles, getDefaultColor(elements));
    if (colors.size() != 1)
        AEC_THROW(IfcExporterException, L"Error: multi-layer sandwich is assigned to the face of element");
    return toKernelColor(colors.front());
}

// A copy of the model in the colours of its materials. Faces without a material of their own have that of their solid.
SPtr<MbModel> paintModel(const MbModel& model, const CBuildingElementMaterialsTable& table,
                         const IAecStyleSource& styles)
{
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

    SPtr<MbModel> painted = model.Duplicate();
    std::uint64_t solidIndex = 0, faceIndex = 0;
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*painted)) {
        const auto color = find(solidColors, solidIndex++, solid->GetColor());
        solid->SetColor(std::nullopt);
        for (std::size_t face = 0; face < solid->GetFacesCount(); ++face) {
            std::optional<MbColor>& own = solid->GetShell()->SetTag(face).color;
            own = find(faceColors, faceIndex++, own ? own : color);
        }
    }
    for (const SPtr<MbMesh>& mesh : aecmath::getModelMeshes(*painted))
        for (std::size_t grid = 0; grid < mesh->GridsCount(); ++grid)
            mesh->SetGrid(grid)->color = find(faceColors, faceIndex++, mesh->GetGrid(grid)->color);
    return painted;
}

// What the elements of one style have in common.
struct Style
{
    CBuildingElementProxyModel model;
    std::shared_ptr<IfcRepresentationMap> body{}; // null when the style has none
    std::shared_ptr<IfcMappedItem> item{};        // the body as the style turns and scales it
    std::shared_ptr<IfcRelDefinesByType> type{};
    std::shared_ptr<IfcMaterialList> materials{}; // null for none
};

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
    std::shared_ptr<IfcMappedItem> createItem(const Style& style, const MbMatrix3D& matrix) const;
    std::shared_ptr<IfcBuildingElementProxyType> exportType(const CBuildingElementStyle& style) const;
    std::shared_ptr<IfcMaterialList> exportMaterials(const CBuildingElementMaterialsTable& table) const;

    const ElementExport& m_run;
    CProjectExportContext& m_context;
    Styles& m_styles;
};

std::shared_ptr<IfcMappedItem> CIfcBuildingElementProxyExporter::createItem(const Style& style,
                                                                            const MbMatrix3D& matrix) const
{
    return Bodies::makeNonUniformMappedItem(m_context, style.body, MbPlacement3D(matrix), matrix.GetScaleX(),
                                            matrix.GetScaleY(), matrix.GetScaleZ());
}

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

// One for each solid.
std::shared_ptr<IfcMaterialList>
CIfcBuildingElementProxyExporter::exportMaterials(const CBuildingElementMaterialsTable& table) const
{
    if (table.getSolidMaterials().empty())
        return nullptr;
    std::vector<std::shared_ptr<IfcMaterial>> materials;
    for (const auto& [solid, slot] : table.getSolidMaterials())
        materials.push_back(m_context.getStylesExporter().exportOneLayerMaterial(table.getMaterials().at(slot)));
    auto list = m_context.insertEntity<IfcMaterialList>();
    list->m_Materials = std::move(materials);
    return list;
}

const Style& CIfcBuildingElementProxyExporter::getStyle(std::uint32_t id)
{
    if (const auto known = m_styles.find(id); known != m_styles.end())
        return known->second;
    const IAecStyleSource& styles = m_context.getProjectStyles();
    const CBuildingElementStyle record = styles.getBuildingElementStyle(id);
    Style style{.model = {&styles, id}};
    if (style.model.getModel())
        style.body =
            exportModelMap(m_context, paintModel(*style.model.getModel(), record.getMaterialsTable(), styles).get());
    if (style.body)
        style.item = createItem(style, style.model.getModelMatrix());
    style.type = ifc::CIfcRelationsMaker(m_context).createRelDefinesByType(exportType(record));
    style.materials = exportMaterials(record.getMaterialsTable());
    return m_styles.emplace(id, std::move(style)).first->second;
}

void CIfcBuildingElementProxyExporter::exportElement(const CBuildingElementShape& element)
{
    const Style& style = getStyle(element.getStyleId());
    MbPlacement3D frame(element.getMatrix(style.model));
    frame.Move({0, 0, element.getElevationOffset()});
    // A file's placements only turn and move. What else the element's placement does is done to the body.
    const MbPlacement3D placement(frame.GetOrigin(), frame.GetAxisZ(), frame.GetAxisX());
    const auto item = !style.body || frame == placement
                          ? style.item
                          : createItem(style, style.model.getModelMatrix() * frame.GetMatrixToPlace(placement));

    const auto product = m_context.insertRoot<IfcBuildingElementProxy>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(m_context, element.getLevelId(), placement);
    if (item)
        product->m_Representation =
            Bodies::createProductShape(m_context, Bodies::createMappedRepresentation(m_context, {item}));
    m_run.addElement(product, element);
    if (style.materials)
        ifc::CIfcRelationsMaker(m_context).createRelAssociatesMaterial(product, style.materials);
    style.type->m_RelatedObjects.push_back(product);
    ifc::exportUserAttributes(product, element, m_context);
}

} // namespace

void exportBuildingElements(const ElementExport& run)
{
    CIfcBuildingElementProxyExporter exporter(run);
    run.forEach<CBuildingElementShape>([&](const CBuildingElementShape& element) { exporter.exportElement(element); });
}

} // namespace aec
