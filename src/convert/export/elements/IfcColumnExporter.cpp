/*
 * Writes each column that has a body as a product on its level, with its shape, quantities,
 * attributes and type. The shape is the section swept along its way and cut by roofs or, where no
 * sweep can be made, the host's body. Type relations are kept in the context by style; getType
 * makes one on first use and exportColumn appends the product to it.
 */
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/SectionElement.h"
#include "convert/export/geometry/RoofCutBody.h"
#include "convert/export/geometry/SectionExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcColumn.h"
#include "ifc2x3/IfcColumnType.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "kernel/Solid.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Column.h"
#include "model/profiles/SectionStyleDescription.h"

namespace aec {

namespace {

using drawing::CColumn;

// By style.
struct ColumnTypes : std::map<std::uint32_t, std::shared_ptr<IfcRelDefinesByType>>
{};

// Columns leave as their section goes up, and those of one style have one type.
class CIfcColumnExporter
{
public:
    explicit CIfcColumnExporter(const ElementExport& run)
        : m_run(run),
          m_context(run.context),
          m_sections(run.context, eStyleType::eColumnStyle),
          m_types(run.context.keep<ColumnTypes>())
    {}

    void exportColumn(const CColumn& column);

private:
    std::shared_ptr<IfcRelDefinesByType> getType(std::uint32_t styleId);
    std::shared_ptr<IfcColumnType> exportColumnType(std::uint32_t styleId) const;

    const ElementExport& m_run;
    CProjectExportContext& m_context;
    CSectionExporter m_sections;
    // Lives in the context rather than here, so that another exporter on the same context can go
    // on with the same types.
    ColumnTypes& m_types;
};

void CIfcColumnExporter::exportColumn(const CColumn& column)
{
    // Needed even when the sweep is written, because the net volume is measured on it.
    const auto body = m_run.findBody(column);
    if (!body)
        return ElementExport::logSkipped("Column", column, "it has no body");

    const SweptSection section = column.getSweptSection();
    // Just the start of the way, so the product keeps the axes of the level.
    const MbPlacement3D placement(section.way->GetLimitPoint(1));
    const auto solid = m_sections.exportBody(section, column.getStyleId(), placement, column.getSectionPlacement());

    const auto product = m_context.insertRoot<IfcColumn>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(m_context, column.getLevelId(), placement);
    // The sweep knows only the section and its way, so the roofs have to be cut from it here. The
    // host's body, used when there is no sweep, is written without this step.
    const auto items = solid ? cutByRoofs(m_run, column, m_run.getPlacementInModel(column, placement), solid)
                             : exportHostBody(m_run, column, *body, placement);
    exportColor(m_context, column.getBodyColor(), items);
    product->m_Representation = CIfcBodyRepresentationExporter::createProductShape(
        m_context, CIfcBodyRepresentationExporter::createBodyRepresentation(m_context, items));

    ifc::CIfcQuantitiesMaker quantities(m_context);
    quantities.addLength(L"NominalLength", column.getHeight());
    quantities.addArea(L"CrossSectionArea", section.profile->getArea());
    // A section of 0.09 and a height of 3 make 0.27 however much has been cut away, so the volume
    // comes from the body instead.
    quantities.addVolume(L"NetVolume", body->GetVolume());
    addSectionElement(m_run, product, column, quantities);
    ifc::exportUserAttributes(product, column, m_context);
    // Asked for last, so a style whose columns were all skipped gets no type.
    getType(column.getStyleId())->m_RelatedObjects.push_back(product);
}

std::shared_ptr<IfcRelDefinesByType> CIfcColumnExporter::getType(std::uint32_t styleId)
{
    // operator[] enters a null for a new style, and the reference lets it be filled in place. If
    // making the type throws, the null stays and the next column of that style tries again.
    std::shared_ptr<IfcRelDefinesByType>& type = m_types[styleId];
    if (!type)
        type = ifc::CIfcRelationsMaker(m_context).createRelDefinesByType(exportColumnType(styleId));
    return type;
}

std::shared_ptr<IfcColumnType> CIfcColumnExporter::exportColumnType(std::uint32_t styleId) const
{
    const SectionStyleDescription style = m_context.getProjectStyles().getColumnStyles().getStyleDescription(styleId);
    ifc::CIfcUserAttributesExporter attributes(m_context);
    attributes.addUserAttributes(style.getUserAttributes(), getStyleTypeGuid(eStyleType::eColumnStyle));
    const auto properties = attributes.makePropertySet();

    auto type = m_context.insertOwnRoot<IfcColumnType>();
    type->m_Name = style.getName();
    type->m_ElementType = style.getName();
    type->m_PredefinedType = IfcColumnTypeEnum::COLUMN;
    // makePropertySet may give null, and then the type goes without a set.
    if (properties)
        type->m_HasPropertySets.push_back(properties);
    return type;
}

} // namespace

void exportColumns(const ElementExport& run)
{
    CIfcColumnExporter exporter(run);
    run.forEach<CColumn>([&](const CColumn& column) { exporter.exportColumn(column); });
}

} // namespace aec
