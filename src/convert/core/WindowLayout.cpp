/*
 * Matches window styles with the window and panel operations of IFC, in both directions. Layouts
 * describe imposts and panels by named frame lines instead of numbers. FrameLines takes the
 * numbers from a style, and windowLayoutKind places each layout's imposts on them to compare them
 * with the real ones; findWindowLayout starts from the operation instead. For single sashes,
 * getPanelOperation and convertPanelOperationType search one table from opposite sides.
 */
#include "convert/core/WindowLayout.h"

#include "aecmath/Precise.h"

#include <algorithm>

namespace aec {

namespace {

// Built once, on the first call, and const from then on, so the pointers to its rows that the two
// searches return stay valid.
const std::vector<WindowLayout>& getLayouts()
{
    using enum eFrameLine;
    using enum IfcWindowPanelPositionEnum::Value;
    using Operation = IfcWindowStyleOperationEnum;
    // Lines count from the start: T1 is the lower transom. So {RIGHT, M1, Start, End, End} reaches
    // from the first mullion to the end over the full height, and the impost {M1, T1, End} is a
    // mullion that stands on the transom.
    constexpr eFrameLine M1 = FirstMullion, M2 = SecondMullion, T1 = FirstTransom, T2 = SecondTransom;
    // A panel is left, bottom, right, top; an impost its position, start and end.
    static const std::vector<WindowLayout> c_layouts = {
        {Operation::SINGLE_PANEL, {}, {}, {{MIDDLE, Start, Start, End, End}}},
        {Operation::DOUBLE_PANEL_VERTICAL,
         {{M1, Start, End}},
         {},
         {{LEFT, Start, Start, M1, End}, {RIGHT, M1, Start, End, End}}},
        {Operation::DOUBLE_PANEL_HORIZONTAL,
         {},
         {{T1, Start, End}},
         {{TOP, Start, T1, End, End}, {BOTTOM, Start, Start, End, T1}}},
        {Operation::TRIPLE_PANEL_VERTICAL,
         {{M1, Start, End}, {M2, Start, End}},
         {},
         {{LEFT, Start, Start, M1, End}, {MIDDLE, M1, Start, M2, End}, {RIGHT, M2, Start, End, End}}},
        {Operation::TRIPLE_PANEL_HORIZONTAL,
         {},
         {{T1, Start, End}, {T2, Start, End}},
         {{TOP, Start, T2, End, End}, {MIDDLE, Start, T1, End, T2}, {BOTTOM, Start, Start, End, T1}}},
        {Operation::TRIPLE_PANEL_BOTTOM,
         {{M1, T1, End}},
         {{T1, Start, End}},
         {{LEFT, Start, T1, M1, End}, {RIGHT, M1, T1, End, End}, {BOTTOM, Start, Start, End, T1}}},
        {Operation::TRIPLE_PANEL_TOP,
         {{M1, Start, T1}},
         {{T1, Start, End}},
         {{TOP, Start, T1, End, End}, {LEFT, Start, Start, M1, T1}, {RIGHT, M1, Start, End, T1}}},
        {Operation::TRIPLE_PANEL_LEFT,
         {{M1, Start, End}},
         {{T1, M1, End}},
         {{LEFT, Start, Start, M1, End}, {TOP, M1, T1, End, End}, {BOTTOM, M1, Start, End, T1}}},
        {Operation::TRIPLE_PANEL_RIGHT,
         {{M1, Start, End}},
         {{T1, Start, M1}},
         {{TOP, Start, T1, M1, End}, {BOTTOM, Start, Start, M1, T1}, {RIGHT, M1, Start, End, End}}},
    };
    return c_layouts;
}

// Works on a copy, so the style keeps its own order. Layouts count imposts by rising position, and
// a style may list them otherwise.
std::vector<ImpostDesc> sortByPosition(std::vector<ImpostDesc> imposts)
{
    std::sort(imposts.begin(), imposts.end(),
              [](const ImpostDesc& a, const ImpostDesc& b) { return a.position < b.position; });
    return imposts;
}

bool hasImposts(const std::vector<WindowLayout::Impost>& expected, const std::vector<ImpostDesc>& imposts,
                const FrameLines& lines)
{
    // The lines come from these same imposts, so it is start and end that tell layouts apart: with
    // one mullion and one transom, the mullion runs from T1 to End for TRIPLE_PANEL_BOTTOM and
    // from Start to T1 for TRIPLE_PANEL_TOP. Lists of different length are unequal.
    return std::equal(expected.begin(), expected.end(), imposts.begin(), imposts.end(),
                      [&](const WindowLayout::Impost& a, const ImpostDesc& b) { return a.place(lines) == b; });
}

// The order matters for writing: a fixed sash becomes FIXEDCASEMENT, so a REMOVABLECASEMENT that
// was read is written as that too.
constexpr struct
{
    IfcWindowPanelOperationEnum::Value operation;
    eSashType type;
    eSashOrientation orientation = eSashOrientation::RightHand;
} c_operations[] = {
    // Of several rows for one sash the first is written.
    {IfcWindowPanelOperationEnum::FIXEDCASEMENT, eSashType::Fixed},
    {IfcWindowPanelOperationEnum::REMOVABLECASEMENT, eSashType::Fixed},
    {IfcWindowPanelOperationEnum::SIDEHUNGRIGHTHAND, eSashType::SideHung},
    {IfcWindowPanelOperationEnum::SIDEHUNGLEFTHAND, eSashType::SideHung, eSashOrientation::LeftHand},
    {IfcWindowPanelOperationEnum::TILTANDTURNRIGHTHAND, eSashType::TiltAndTurn},
    {IfcWindowPanelOperationEnum::TILTANDTURNLEFTHAND, eSashType::TiltAndTurn, eSashOrientation::LeftHand},
    {IfcWindowPanelOperationEnum::TOPHUNG, eSashType::TopHung},
    {IfcWindowPanelOperationEnum::BOTTOMHUNG, eSashType::BottomHung},
    {IfcWindowPanelOperationEnum::PIVOTHORIZONTAL, eSashType::PivotHorizontal},
    {IfcWindowPanelOperationEnum::PIVOTVERTICAL, eSashType::PivotVertical},
    {IfcWindowPanelOperationEnum::SLIDINGHORIZONTAL, eSashType::SlidingHorizontal},
    {IfcWindowPanelOperationEnum::SLIDINGVERTICAL, eSashType::SlidingVertical},
    {IfcWindowPanelOperationEnum::OTHEROPERATION, eSashType::Other},
};

// For other types the hand must not count: their rows hold only the default, so a top-hung sash
// marked as left-handed would find none.
constexpr bool hasHand(eSashType type)
{
    return type == eSashType::SideHung || type == eSashType::TiltAndTurn;
}

} // namespace

FrameLines::FrameLines(const CWindowStyleDesc& style)
{
    // Vertical imposts at 1200 and 600 give a first mullion at 600 and a second at 1200. A line
    // without an impost isn't assigned, and a third impost is ignored; no layout has that many.
    const auto set = [&](std::vector<ImpostDesc> imposts, eFrameLine first, eFrameLine second) {
        imposts = sortByPosition(std::move(imposts));
        if (!imposts.empty())
            (*this)[first] = imposts[0].position;
        if (imposts.size() > 1)
            (*this)[second] = imposts[1].position;
    };
    set(style.verticalImposts, eFrameLine::FirstMullion, eFrameLine::SecondMullion);
    set(style.horizontalImposts, eFrameLine::FirstTransom, eFrameLine::SecondTransom);
}

// Null for an operation without a row, such as USERDEFINED.
const WindowLayout* findWindowLayout(const IfcWindowStyleOperationEnum& operation)
{
    for (const WindowLayout& layout : getLayouts())
        if (layout.operation == operation)
            return &layout;
    return nullptr;
}

// A style without imposts matches SINGLE_PANEL, the only row where both lists are empty. Null when
// the division is none of those in the table.
const WindowLayout* windowLayoutKind(const CWindowStyleDesc& style)
{
    const FrameLines lines(style);
    const std::vector<ImpostDesc> mullions = sortByPosition(style.verticalImposts),
                                  transoms = sortByPosition(style.horizontalImposts);
    for (const WindowLayout& layout : getLayouts())
        if (layout.mullions.size() == mullions.size() && layout.transoms.size() == transoms.size() &&
            hasImposts(layout.mullions, mullions, lines) && hasImposts(layout.transoms, transoms, lines))
            return &layout;
    return nullptr;
}

IfcWindowPanelOperationEnum getPanelOperation(eSashType type, eSashOrientation orientation)
{
    for (const auto& row : c_operations)
        if (row.type == type && (!hasHand(type) || row.orientation == orientation))
            return row.operation;
    // Reached for Undefined, which has no row.
    return IfcWindowPanelOperationEnum::NOTDEFINED;
}

std::pair<eSashType, eSashOrientation> convertPanelOperationType(const IfcWindowPanelOperationEnum& operation)
{
    for (const auto& row : c_operations)
        if (row.operation == operation)
            return {row.type, row.orientation};
    // The counterpart of NOTDEFINED above: an operation without a row becomes Undefined and is
    // written as NOTDEFINED again.
    return {eSashType::Undefined, eSashOrientation::RightHand};
}

} // namespace aec
