/*
 * Finds or writes the window style for a window, with one set of lining properties and one set for
 * each panel. A window goes one of two ways: if parameters and a standard layout describe it
 * completely, its style is looked up by description, otherwise by its placeholder descriptor.
 * Mirroring is applied first, so the description compared and written is that of the window as it
 * finally stands. On a miss, the panels and the lining are created, handed to the style together,
 * and the resulting relation is remembered for later windows.
 */
#include "convert/export/materials/IfcWindowStyleExporter.h"

#include "aecmath/Curves.h"
#include "convert/core/WindowLayout.h"
#include "convert/export/materials/FillingStyleExport.h"
#include "ifc2x3/IfcWindowLiningProperties.h"
#include "ifc2x3/IfcWindowPanelProperties.h"
#include "ifc2x3/IfcWindowStyle.h"
#include "kernel/Contour.h"
#include "model/openings/Window.h"

namespace aec {

namespace {

using Position = IfcWindowPanelPositionEnum;

// All panels of a style get the same frame sizes; only the type, the operation and the position
// differ. A default sash is passed for a panel that has no sash.
std::shared_ptr<IfcWindowPanelProperties> createPanelProperties(CProjectExportContext& context,
                                                                const CWindowStyleDesc& style, const SashDesc& sash,
                                                                const Position& position)
{
    const auto panel = context.insertOwnRoot<IfcWindowPanelProperties>();
    panel->m_Name = getSashTypeName(context.getNameProvider(), sash.type);
    panel->m_OperationType = getPanelOperation(sash.type, sash.orientation);
    panel->m_PanelPosition = position;
    setSize(panel->m_FrameDepth, style.frameDepth);
    setSize(panel->m_FrameThickness, style.frameThickness);
    return panel;
}

std::shared_ptr<IfcWindowLiningProperties> createLiningProperties(CProjectExportContext& context,
                                                                  const CWindowStyleDesc& style, bool hasLayout)
{
    const auto lining = context.insertOwnRoot<IfcWindowLiningProperties>();
    lining->m_Name = L"Window Lining Properties";
    setSize(lining->m_LiningDepth, style.liningDepth);
    // Tests what was just stored and not the style, so a thickness is written only beside a depth.
    if (lining->m_LiningDepth)
        setSize(lining->m_LiningThickness, style.liningThickness);
    setSize(lining->m_TransomThickness, style.transomThickness);
    setSize(lining->m_MullionThickness, style.mullionThickness);
    // Without a layout the offsets stay unset, since no standard arrangement tells which line they
    // would belong to.
    if (!hasLayout)
        return lining;
    const FrameLines lines(style);
    const auto setOffset = [&](IfcPPOptional<IfcNormalisedRatioMeasure>& offset, eFrameLine line) {
        // A line that the style lacks leaves its offset unset, which is different from an offset
        // of 0.
        if (lines[line])
            offset = *lines[line];
    };
    setOffset(lining->m_FirstTransomOffset, eFrameLine::FirstTransom);
    setOffset(lining->m_SecondTransomOffset, eFrameLine::SecondTransom);
    setOffset(lining->m_FirstMullionOffset, eFrameLine::FirstMullion);
    setOffset(lining->m_SecondMullionOffset, eFrameLine::SecondMullion);
    return lining;
}

SashDesc findSash(const CWindowStyleDesc& style, const MbRect& rect)
{
    for (const SashDesc& sash : style.sashes)
        if (aecmath::isEqual(sash.rect, rect, 1e-6))
            return sash;
    // No sash fills this part of the frame. The default one still yields a panel, so the number of
    // panels keeps to the layout.
    return {};
}

PropertySets createPanels(CProjectExportContext& context, const CWindowStyleDesc& style, const WindowLayout* layout)
{
    PropertySets panels;
    if (!layout) {
        for (const SashDesc& sash : style.sashes)
            panels.push_back(createPanelProperties(context, style, sash, Position::NOTDEFINED));
        // Imposts divide the window, so at least one panel more than there are imposts is written.
        // One horizontal and two vertical imposts ask for 4 panels: two sashes are followed by two
        // default ones. If there are more sashes than that, nothing is added.
        while (panels.size() < style.horizontalImposts.size() + style.verticalImposts.size() + 1)
            panels.push_back(createPanelProperties(context, style, {}, Position::NOTDEFINED));
    } else if (layout->panels.size() == 1) {
        // The only panel takes the first sash without comparing rectangles, so a sash that doesn't
        // fill the frame exactly is still found.
        const SashDesc sash = style.sashes.empty() ? SashDesc() : style.sashes.front();
        panels.push_back(createPanelProperties(context, style, sash, layout->panels[0].position));
    } else {
        const FrameLines lines(style);
        for (const WindowLayout::Panel& panel : layout->panels)
            panels.push_back(
                createPanelProperties(context, style, findSash(style, panel.getRect(lines)), panel.position));
    }
    return panels;
}

std::shared_ptr<IfcRelDefinesByType> createStyle(CProjectExportContext& context, const CWindowStyleDesc& style,
                                                 const WindowLayout* layout, bool doParametersTakePrecedence)
{
    PropertySets sets = createPanels(context, style, layout);
    // The lining goes to the front of the sets, ahead of the panels. The layout pointer is passed
    // as a flag here: null means that there are no offsets.
    sets.insert(sets.begin(), createLiningProperties(context, style, layout));
    return exportFillingStyle<IfcWindowStyle>(
        context, style,
        IfcWindowStyleOperationEnum(layout ? layout->operation : IfcWindowStyleOperationEnum::USERDEFINED),
        doParametersTakePrecedence, std::move(sets));
}

} // namespace

CIfcWindowStyleExporter::Relation
CIfcWindowStyleExporter::exportWindowStyle(const drawing::CWindow& window,
                                           drawing::CWindowPlaceholderDescriptor descriptor)
{
    // A mirrored export changes the descriptor itself, so the lookup by placeholder sees the
    // mirrored style, too.
    if (m_context.isMirrored())
        descriptor.style = descriptor.style.makeMirroredStyle();
    constexpr int mirrored = 2;
    const bool isMirrored = window.getOpeningSide() == mirrored;
    // Comes on top of the mirroring above, so for a window of this opening side in a mirrored
    // export the style is mirrored twice.
    const CWindowStyleDesc style = isMirrored ? descriptor.style.makeMirroredStyle() : descriptor.style;
    // Parameters tell everything only if neither placeholder flag is set and the cutting baseline
    // combines into a single segment. Anything else is shared by its looks.
    const bool isPlain = style.isParametric() && !window.getSecondPlaceholderFlag() &&
                         !window.getFirstPlaceholderFlag() &&
                         aecmath::getCombinedContour(*window.getCuttingBaseline())->GetSegmentsCount() == 1;
    const WindowLayout* layout = windowLayoutKind(style);
    // Files have no sashes that meet without a mullion.
    if (isPlain && layout && style.sashes.size() <= layout->panels.size()) {
        // Searched one by one, because descriptions are only compared for equality here. The
        // mirrored style is the key, so a left window and a mirrored right one can share.
        for (const auto& [known, relation] : m_byDescription)
            if (known == style)
                return relation;
        return m_byDescription.emplace_back(style, createStyle(m_context, style, layout, true)).second;
    }

    if (const Relation* known = m_byPlaceholder.find(descriptor))
        return *known;
    // A body of its own keeps the layout that it came with.
    const bool isDescribed = !style.isParametric() && !style.sashes.empty();
    // For a parametric window that got here the layout is withheld, so its operation is
    // USERDEFINED and its panels have no position. Parameters don't take precedence on this path,
    // unlike the one above.
    return m_byPlaceholder.add(descriptor, createStyle(m_context, style, isDescribed ? layout : nullptr, false));
}

} // namespace aec
