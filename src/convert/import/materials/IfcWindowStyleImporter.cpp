/*
 * Describes the style of a window from the type that the file relates to it. The operation of the
 * type selects a layout, the lining tells where its mullions and transoms stand, and the panels
 * tell how the sashes open. Offsets that are missing or wrong don't stop the import: the style is
 * then not parametric and its layout is spaced evenly. Whether it is parametric must be settled
 * before the sashes, lengths and material are read, since each of these depends on it.
 */
#include "convert/import/materials/IfcWindowStyleImporter.h"

#include "aecmath/Precise.h"
#include "convert/core/IfcImportError.h"
#include "convert/core/WindowLayout.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/materials/FillingProperties.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcWindow.h"
#include "ifc2x3/IfcWindowLiningProperties.h"
#include "ifc2x3/IfcWindowPanelProperties.h"
#include "ifc2x3/IfcWindowStyle.h"

namespace aec {

namespace {

using Properties = FillingProperties<IfcWindowLiningProperties, IfcWindowPanelProperties>;

// The offsets that the layout needs.
FrameLines readLines(const IfcWindowStyle& style, const IfcWindowLiningProperties* lining, const WindowLayout& layout)
{
    FrameLines lines;
    const auto read = [&](const std::vector<WindowLayout::Impost>& imposts, const auto& first, const auto& second) {
        // A layout without imposts never gets into the loop, and so needs neither offsets nor a
        // lining.
        for (std::size_t i = 0; i < imposts.size(); ++i) {
            const auto& offset = i == 0 ? first : second;
            if (!lining || !(lining->*offset))
                IFC_IMPORT_THROW(style, L"Not enought mullion and transom offset parameters for this operation type");
            const double value = (lining->*offset)->m_value;
            // Offsets are shares of the whole, from 0 to 1, and the second must lie beyond the
            // first. After 0.3, a second of 0.6 passes, while 0.3 and 0.2 throw. The entry read
            // here was filled in the round for i = 0.
            const double least = i == 0 ? 0 : *lines[imposts[0].position];
            if (aecmath::MetricPrecise(value) < least || aecmath::MetricPrecise(value) > 1 ||
                (i > 0 && aecmath::MetricPrecise::equal(value, least)))
                IFC_IMPORT_THROW(style, L"Incorrect mullion and transom offset values");
            lines[imposts[i].position] = value;
        }
    };
    using Lining = IfcWindowLiningProperties;
    read(layout.mullions, &Lining::m_FirstMullionOffset, &Lining::m_SecondMullionOffset);
    read(layout.transoms, &Lining::m_FirstTransomOffset, &Lining::m_SecondTransomOffset);
    return lines;
}

// All panels as large as each other, for a window whose body shows where they really are.
FrameLines makeEvenLines(const WindowLayout& layout)
{
    FrameLines lines;
    // One impost stands at 1/2, two stand at 1/3 and 2/3.
    for (const auto& imposts : {layout.mullions, layout.transoms})
        for (std::size_t i = 0; i < imposts.size(); ++i)
            lines[imposts[i].position] = double(i + 1) / double(imposts.size() + 1);
    return lines;
}

void setLayout(CWindowStyleDesc& style, const Properties& properties, const WindowLayout& layout,
               const FrameLines& lines)
{
    for (const WindowLayout::Impost& mullion : layout.mullions)
        style.verticalImposts.push_back(mullion.place(lines));
    for (const WindowLayout::Impost& transom : layout.transoms)
        style.horizontalImposts.push_back(transom.place(lines));
    for (const WindowLayout::Panel& place : layout.panels) {
        SashDesc sash{place.getRect(lines)};
        // The first panel that fits and has an operation wins. In a layout of one panel its
        // position isn't compared, so a file that gives another one still gets its sash.
        for (const auto& panel : properties.panels)
            if (panel->m_OperationType && (layout.panels.size() == 1 || panel->m_PanelPosition == place.position)) {
                std::tie(sash.type, sash.orientation) = convertPanelOperationType(*panel->m_OperationType);
                break;
            }
        // A sash of no known type only says that the window is divided like this.
        if (sash.type != eSashType::Undefined || !style.isParametric())
            style.sashes.push_back(sash);
    }
}

// A window with a lining and one panel is divided in no other way, whatever its operation is called.
const WindowLayout* findLayout(const IfcWindowStyle& source, const Properties& properties, eParameters parameters)
{
    if (parameters == eParameters::All && properties.lining && properties.panels.size() == 1)
        return findWindowLayout(IfcWindowStyleOperationEnum::SINGLE_PANEL);
    return source.m_OperationType ? findWindowLayout(*source.m_OperationType) : nullptr;
}

void readStyle(const ElementImport& run, const IfcWindowStyle& source, eParameters parameters, CWindowStyleDesc& style)
{
    const Properties properties(source);
    const WindowLayout* layout = findLayout(source, properties, parameters);
    // With eParameters::None this is false whatever the file says, but the layout is still read to
    // show how the window is divided.
    const bool mayBeParametric = parameters == eParameters::All || (parameters == eParameters::WithPrecedence &&
                                                                    source.m_ParameterTakesPrecedence == true);
    std::optional<FrameLines> lines;
    if (layout) {
        try {
            lines = readLines(source, properties.lining.get(), *layout);
        } catch (const IfcImportException& error) {
            // Worth a message only if the file gives its parameters precedence and the caller
            // would have used them. In other cases the even lines take over silently.
            if (mayBeParametric && source.m_ParameterTakesPrecedence == true)
                CIfcImportLogger::logImportError(error, source);
        }
    }
    style.name = textOf(source.m_Name);
    // This has to come before setLayout and the lengths below. The first drops sashes of unknown
    // type from a parametric style, the others choose by it what stands for a missing length.
    // Without a layout there are no lines, and so no parametric style.
    style.setParametric(mayBeParametric && lines);
    if (layout)
        setLayout(style, properties, *layout, lines ? *lines : makeEvenLines(*layout));

    // In a parametric style each missing length gets the lining depth of a fresh description,
    // whichever of the six it is. In another style it stays unset.
    const std::optional<double> unknown = style.isParametric() ? CWindowStyleDesc().liningDepth : std::nullopt;
    const auto read = [&](const auto* set, auto member) {
        const auto length = set ? readLength(set->*member, run.context) : std::nullopt;
        return length ? length : unknown;
    };
    const IfcWindowLiningProperties* lining = properties.lining.get();
    // The frame sizes come from the first panel alone, even when there are several.
    const IfcWindowPanelProperties* panel = properties.panels.empty() ? nullptr : properties.panels.front().get();
    style.liningDepth = read(lining, &IfcWindowLiningProperties::m_LiningDepth);
    style.liningThickness = read(lining, &IfcWindowLiningProperties::m_LiningThickness);
    style.mullionThickness = read(lining, &IfcWindowLiningProperties::m_MullionThickness);
    style.transomThickness = read(lining, &IfcWindowLiningProperties::m_TransomThickness);
    style.frameDepth = read(panel, &IfcWindowPanelProperties::m_FrameDepth);
    style.frameThickness = read(panel, &IfcWindowPanelProperties::m_FrameThickness);
}

} // namespace

CWindowStyleDesc importWindowStyle(const ElementImport& run, const std::shared_ptr<IfcWindow>& window,
                                   eParameters parameters)
{
    CWindowStyleDesc style;
    // The cast gives null both for a window without a type and for one whose type is of another
    // class, and both get the host's name.
    const auto source = std::dynamic_pointer_cast<IfcWindowStyle>(ifc::getRelatingType(*window));
    if (source) {
        readStyle(run, *source, parameters, style);
    } else {
        style.name = run.services.texts->getText(38);
        style.setParametric(false);
    }
    // A parametric style takes the main material only, while any other may have a sandwich of
    // several layers.
    style.materialId =
        run.materials.getSandwichId(style.isParametric() ? SandwichUse::OneLayer : SandwichUse::Any, window);
    return style;
}

} // namespace aec
