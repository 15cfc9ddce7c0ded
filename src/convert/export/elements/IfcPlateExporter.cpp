/*
 * Writes plates as IfcPlate products with their quantities and user attributes. The swept section
 * of a plate supplies the frame, the profile for the body and the area for the quantities. One
 * section exporter serves all plates of a run. If it returns no solid, the body of the host is
 * exported in the same frame instead.
 */
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/elements/SectionElement.h"
#include "convert/export/geometry/SectionExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcPlate.h"
#include "kernel/Solid.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Plate.h"
#include "model/profiles/SectionStyleDescription.h"

namespace aec {

namespace {

using drawing::CPlate;
using Bodies = CIfcBodyRepresentationExporter;

void exportPlate(const ElementExport& run, CSectionExporter& sections, const CPlate& plate)
{
    // Asked for even when the section will do as the body, so a plate without a host body is
    // skipped in either case.
    const auto body = run.findBody(plate);
    if (!body)
        return ElementExport::logSkipped("Plate", plate, "it has no body");

    CProjectExportContext& context = run.context;
    const SweptSection section = plate.getSweptSection();
    const auto solid = sections.exportBody(section, plate.getStyleId(), section.frame, {});
    const auto product = context.insertRoot<IfcPlate>();
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(context, plate.getLevelId(), section.frame);
    product->m_Representation = Bodies::createProductShape(
        context, solid ? createSweptBody(context, plate, solid)
                       : Bodies::createBodyRepresentation(context, exportHostBody(run, plate, *body, section.frame)));

    const IAecStyleSource& styles = context.getProjectStyles();
    // The quantities come from profile and thickness, not from the exported body.
    const double area = section.profile->getArea(), volume = area * plate.getThickness();
    ifc::CIfcQuantitiesMaker quantities(context);
    // Weight is given only for a plate of one layer. The factor turns cubic millimetres into cubic
    // metres: an area of 1000000 and a thickness of 10 make 10000000, or 0.01 cubic metres, which
    // at a density of 7850 weighs 78.5.
    if (const auto sandwich = plate.getLayeredMaterial(); sandwich && sandwich->isOneLayer())
        if (const double density = styles.getMaterial(sandwich->getOneLayerMaterialId()).massDensity;
            density != Material().massDensity) // what nobody has set isn't said
            quantities.addWeight(L"NetWeight", volume * 1e-9 * density);
    quantities.addArea(L"CrossSectionArea", area);
    quantities.addVolume(L"NetVolume", volume);
    addSectionElement(run, product, plate, quantities);

    // Gathers the attributes of the plate first and those of its style second, the latter under
    // the GUID of the style type. They reach the product only with exportTo, so that call must
    // stay last.
    ifc::CIfcUserAttributesExporter attributes(context);
    attributes.addUserAttributes(plate);
    attributes.addUserAttributes(styles.getPlateStyles().getStyleDescription(plate.getStyleId()).getUserAttributes(),
                                 getStyleTypeGuid(eStyleType::ePlateStyle));
    attributes.exportTo(product);
}

} // namespace

void exportPlates(const ElementExport& run)
{
    CSectionExporter sections(run.context, eStyleType::ePlateStyle);
    run.forEach<CPlate>([&](const CPlate& plate) { exportPlate(run, sections, plate); });
}

} // namespace aec
