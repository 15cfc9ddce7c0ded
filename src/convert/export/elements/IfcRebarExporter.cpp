/*
 * Turns a bar into an IfcReinforcingBar: its fillet curve gives the axis, its unit style the
 * diameter, steel grade and material. A bar without a curve or a positive diameter is logged and
 * left out before any entity is inserted. The body store comes from the context, so the bars of a
 * whole export draw on the same one.
 */
#include "convert/export/elements/IfcRebarExporter.h"

#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/PlacementExport.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcProductDefinitionShape.h"
#include "ifc2x3/IfcReinforcingBar.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"

#include <numbers>

namespace aec {

void CIfcRebarExporter::exportRebar(const drawing::CRebar& rebar)
{
    const SPtr<const MbCurve3D> axis = rebar.getFilletCurve();
    if (!axis)
        return m_run.logSkipped("Rebar", rebar, "it can't be bent");
    CProjectExportContext& context = m_run.context;
    const CReinforcementUnitStyle style =
        context.getProjectStyles().getReinforcementUnitStyle(rebar.getStyleId(eStyleType::eReinforcementUnitStyle));
    const double diameter = style.getParameter(RebarParameter::Diameter).asDouble();
    // Negated so that a NaN diameter is turned away along with zero and negative ones.
    if (!(diameter > 0))
        return m_run.logSkipped("Rebar", rebar, "it has no diameter");

    const auto product = context.insertRoot<IfcReinforcingBar>();
    // The placement only lifts the bar above its level; where it lies in plan comes from the axis
    // curve.
    product->m_ObjectPlacement = ifc::createPlacementOnLevel(
        context, rebar.getLevelId(), MbPlacement3D(MbCartPoint3D(0, 0, rebar.getElevationOffset())));
    product->m_Representation = m_bodies.createShape(*axis, diameter, rebar.getBodyColor());
    m_run.addElement(product, rebar);
    // Read after addElement, as nothing here sets m_Name before.
    product->m_ObjectType = product->m_Name;
    product->m_SteelGrade = context.getProjectStyles().getReinforcementClassName(
        style.getParameter(RebarParameter::ReinforcementClass).asUInt());
    product->m_NominalDiameter = diameter;
    // The area of a full circle: a diameter of 12 gives about 113.1.
    product->m_CrossSectionArea = std::numbers::pi / 4 * diameter * diameter;
    product->m_BarLength = axis->GetMetricLength();
    product->m_BarRole = IfcReinforcingBarRoleEnum::NOTDEFINED;

    m_run.exportMaterial(product, style.getParameter(RebarParameter::Sandwich).asUInt());
    ifc::CIfcUserAttributesExporter userAttributes(context);
    userAttributes.addUserAttributes(rebar);
    userAttributes.addUserAttributes(style.getUserAttributes());
    userAttributes.exportTo(product);
}

void exportRebars(const ElementExport& run)
{
    CIfcRebarExporter exporter(run);
    run.forEach<drawing::CRebar>([&](const drawing::CRebar& rebar) { exporter.exportRebar(rebar); });
}

} // namespace aec
