/*
 * Builds the chain of entities that gives a representation item its colour: colour and shading,
 * surface style, style assignment, styled item. For ordinary colours the chain up to the
 * assignment is kept in the context's colour table and shared, while the styled item at its end is
 * new on each call. Glazing goes through the same helpers but bypasses the table. The remaining
 * functions find the colours to use, from a solid's faces or from the layers of a sandwich.
 */
#include "convert/export/materials/IfcStyledItemExporter.h"

#include "convert/export/ProjectExportContext.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcColourRgb.h"
#include "ifc2x3/IfcPresentationStyleAssignment.h"
#include "ifc2x3/IfcStyledItem.h"
#include "ifc2x3/IfcSurfaceStyle.h"
#include "ifc2x3/IfcSurfaceStyleRendering.h"
#include "kernel/Solid.h"
#include "model/elements/Sandwich.h"

namespace aec {

namespace {

template <class Shading>
std::shared_ptr<Shading> createShading(CProjectExportContext& context, MbColor color)
{
    // IFC wants ratios from 0 to 1, so a byte of 51 becomes 0.2 and 255 becomes 1. The divisor
    // must stay a floating-point number, or integer division would leave only 0 and 1.
    const auto rgb = context.insertEntity<IfcColourRgb>();
    rgb->m_Red = color.Red() / 255.0;
    rgb->m_Green = color.Green() / 255.0;
    rgb->m_Blue = color.Blue() / 255.0;
    auto shading = context.insertEntity<Shading>();
    shading->m_SurfaceColour = rgb;
    return shading;
}

std::shared_ptr<IfcPresentationStyleAssignment> createAssignment(CProjectExportContext& context,
                                                                 const std::shared_ptr<IfcSurfaceStyleShading>& shading)
{
    // Makes a new style each time; sharing is up to the caller. Both sides are styled, so the
    // colour doesn't depend on which way a face is turned.
    const auto style = context.insertEntity<IfcSurfaceStyle>();
    style->m_Side = IfcSurfaceSide::BOTH;
    style->m_Styles = {shading};
    auto assignment = context.insertEntity<IfcPresentationStyleAssignment>();
    assignment->m_Styles = {style};
    return assignment;
}

std::shared_ptr<IfcStyledItem> createItem(CProjectExportContext& context,
                                          const std::shared_ptr<IfcPresentationStyleAssignment>& assignment,
                                          const std::shared_ptr<IfcRepresentationItem>& item)
{
    auto styled = context.insertEntity<IfcStyledItem>();
    styled->m_Item = item;
    styled->m_Styles = {assignment};
    return styled;
}

} // namespace

std::optional<MbColor> getWholeColor(const MbSolid& body)
{
    // A colour of the body itself wins without a look at the faces. An empty body returns here,
    // too, because there is no face 0 to read below.
    if (body.GetColor() || body.IsEmpty())
        return body.GetColor();
    const std::optional<MbColor>& first = body.GetShell()->GetTag(0).color;
    // The optionals are compared, so a face without a colour differs from a coloured one. If no
    // face has a colour, they agree and the result is still empty.
    for (size_t i = 1; i < body.GetFacesCount(); ++i)
        if (body.GetShell()->GetTag(i).color != first)
            return std::nullopt;
    return first;
}

std::shared_ptr<IfcStyledItem>
CIfcStyledItemExporter::createStyledItem(MbColor color, const std::shared_ptr<IfcRepresentationItem>& item) const
{
    // A reference to the slot in the table, which is null for a new colour; assigning to it below
    // is what makes the next call share the style.
    auto& assignment = m_context.getColors()[color.Color()];
    if (!assignment && color.Transparency() == 0) {
        assignment = createAssignment(m_context, createShading<IfcSurfaceStyleShading>(m_context, color));
    } else if (!assignment) {
        // Plain shading has no transparency in IFC2x3, so a colour that lets light pass needs the
        // rendering subtype.
        const auto rendering = createShading<IfcSurfaceStyleRendering>(m_context, color);
        rendering->m_Transparency = color.Transparency() / 255.0;
        rendering->m_ReflectanceMethod = IfcReflectanceMethodEnum::NOTDEFINED;
        assignment = createAssignment(m_context, rendering);
    }
    return createItem(m_context, assignment, item);
}

std::shared_ptr<IfcStyledItem>
CIfcStyledItemExporter::createGlazingStyledItem(MbColor color, const std::shared_ptr<IfcRepresentationItem>& item) const
{
    // Kept out of the colour table, since an ordinary item of the same colour would otherwise pick
    // up the glass reflectance, or a pane would lose it.
    const auto glass = createShading<IfcSurfaceStyleRendering>(m_context, color);
    glass->m_Transparency = color.Transparency() / 255.0;
    glass->m_DiffuseColour = IfcNormalisedRatioMeasure(0.6);
    glass->m_SpecularColour = IfcNormalisedRatioMeasure(1.0);
    glass->m_ReflectanceMethod = IfcReflectanceMethodEnum::GLASS;
    return createItem(m_context, createAssignment(m_context, glass), item);
}

void exportColor(CProjectExportContext& context, const std::optional<MbColor>& color,
                 const std::vector<std::shared_ptr<IfcRepresentationItem>>& items)
{
    // The returned items can be dropped, as they are already inserted and refer to what they
    // colour.
    if (color)
        for (const auto& item : items)
            CIfcStyledItemExporter(context).createStyledItem(*color, item);
}

std::vector<std::uint32_t> getLayeredMaterialColors(std::uint32_t sandwichId, const IAecStyleSource& styles,
                                                    std::uint32_t defaultColor)
{
    if (sandwichId == c_emptyStyleId)
        return {defaultColor};
    std::vector<std::uint32_t> colors;
    // One colour for each layer, in the order of the layers, so an index into the result is that
    // of the layer. Neighbours of equal colour aren't merged.
    for (const SandwichLayer& layer : styles.getSandwich(sandwichId)._layers)
        colors.push_back(layer.materialId == c_emptyMaterialId ? defaultColor
                                                               : styles.getMaterial(layer.materialId).color);
    return colors;
}

} // namespace aec
