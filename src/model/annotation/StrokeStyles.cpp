#include "model/annotation/StrokeStyles.h"

#include "kernel/Point3D.h"
#include "model/annotation/HatchPatterns.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <tuple>

namespace aec {

namespace {

// In the order in which the renderer sorts, up to the dashes.
auto keysBeforeDashes(const StrokeFillStyle& s)
{
    const auto number = [](std::uint32_t value) { return std::int32_t(value); };
    return std::tuple(s.drawOrder, number(s.drawFlags), number(s.mode), number(s.highlightKind), number(s.strokeKind),
                      s.width, number(s.widthKind), number(s.hatchStyle), s.color, s.fillColor, s.hatchAngle,
                      s.hatchScale, number(s.patternId), number(s.overlayKind));
}

auto keysAfterDashes(const StrokeFillStyle& s)
{
    return std::tuple(std::int32_t(s.auxValue), s.auxFlag1, s.auxFlag2);
}

bool hasDashes(const LineDescription& description)
{
    return description.dashPattern != DashPattern{};
}

StrokeFillStyle hatched(const HatchDescription& hatch, StrokeFillStyle style)
{
    style.hatchStyle = hatch.style;
    style.hatchAngle = float(hatch.angle);
    style.hatchScale = float(hatch.scale);
    return style;
}

// The stroke of a state with another mark for what counts as selected.
StrokeFillStyle stateStroke(const DisplayState& state, bool isSelected)
{
    const bool isHighlighted = hasDisplayStateFlag(state, DisplayState::Highlighted);
    return {
        .drawOrder = getDrawOrderByFlags(isSelected, isHighlighted, hasDisplayStateFlag(state, DisplayState::Ghost)),
        .drawFlags = getBaseDrawFlags(state),
        .mode = state.mode,
        .highlightKind = getHighlightKind(state),
        .strokeKind = 1,
        .width = 1,
        .widthKind = 2,
        .color = getStateColor(state),
        .patternId = 1,
        .overlayKind = getOverlayKind(hasDisplayStateFlag(state, DisplayState::Ghost),
                                      hasDisplayStateFlag(state, DisplayState::Marked), isSelected, isHighlighted),
    };
}

std::uint32_t lineWidthKind(const DisplayState& state)
{
    return hasDisplayStateFlag(state, DisplayState::Highlighted) ? 5 : 3;
}

std::uint32_t overlayHighlightKind(const DisplayState& state, std::uint32_t color)
{
    return color >> 24 == 0 ? getHighlightKind(state) : hasDisplayStateFlag(state, DisplayState::Selected) ? 3 : 0;
}

} // namespace

bool operator<(const StrokeFillStyle& a, const StrokeFillStyle& b)
{
    if (const auto first = keysBeforeDashes(a), second = keysBeforeDashes(b); first != second)
        return first < second;
    for (std::size_t i = 0; i + 1 < a.dashPattern.size(); ++i)
        if (std::abs(a.dashPattern[i] - b.dashPattern[i]) >= 0.01f)
            return a.dashPattern[i] < b.dashPattern[i];
    return keysAfterDashes(a) < keysAfterDashes(b);
}

bool isDefaultStroke(const StrokeFillStyle& style)
{
    const StrokeFillStyle plain{.drawOrder = style.drawOrder, .drawFlags = style.drawFlags};
    return !(style < plain) && !(plain < style);
}

std::uint32_t recognizeDashPattern(const LineDescription& description)
{
    const DashPattern& dashes = description.dashPattern;
    return !hasDashes(description) ? 0 : dashes[1] + dashes[3] + dashes[5] + dashes[7] == 0 ? 1 : findLineType(dashes);
}

bool isLineDrawn(std::uint32_t id, const IDrawStyleSource& source, std::uint32_t value, bool alternate)
{
    if (alternate)
        return !source.hasAlternateLineOverride(id, value, alternate) ||
               hasDashes(source.getAlternateLineDescription(id));
    return !source.hasLineOverride(id, value, alternate) || hasDashes(source.getLineDescription(id));
}

std::uint32_t getOverlayKind(bool isGhost, bool isMarked, bool isSelected, bool isHighlighted)
{
    if (isGhost || isMarked)
        return 2;
    return isHighlighted ? 1 : isSelected ? 2 : 0;
}

std::uint32_t getOverlayFlag(bool isGhost, bool isMarked, bool isSelected, bool isHighlighted)
{
    return isGhost || isMarked || isSelected || isHighlighted;
}

StrokeFillStyle makeDefaultStroke()
{
    return {};
}

StrokeFillStyle makeStateStroke(const DisplayState& state, bool withRelated)
{
    return stateStroke(state, hasDisplayStateFlag(state, withRelated ? DisplayState::Selected | DisplayState::Related
                                                                     : DisplayState::Selected));
}

StrokeFillStyle makeWidthStroke(const DisplayState& state, double width, bool emphasise)
{
    StrokeFillStyle style = makeStateStroke(state, false);
    style.width = float(width);
    style.widthKind = 3;
    style.overlayKind = emphasise && hasDisplayStateFlag(state, c_marks | DisplayState::Marked);
    return style;
}

StrokeFillStyle makeDescribedStroke(const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source,
                                    bool alternate)
{
    if (!source)
        return makeStateStroke(state, false);
    if (!source->has(id))
        return {.drawFlags = getBaseDrawFlags(state)};
    const LineDescription line = alternate ? source->getAlternateLineDescription(id) : source->getLineDescription(id);
    const bool isSelected = hasDisplayStateFlag(state, DisplayState::Selected | DisplayState::Related);
    StrokeFillStyle style = stateStroke(state, isSelected);
    style.strokeKind = 4;
    style.width = float(line.width);
    style.widthKind = line.widthKind;
    style.alternate = alternate;
    if (!isSelected && !hasDisplayStateFlag(state, DisplayState::Highlighted)) {
        style.patternId = recognizeDashPattern(line);
        if (!line.noOwnColor)
            style.color = line.color;
    }
    return style;
}

StrokeFillStyle makeSourceStroke(const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source)
{
    StrokeFillStyle style = makeDescribedStroke(state, id, source, false);
    if (source && !source->has(id))
        return style;
    style.strokeKind = 4;
    style.widthKind = lineWidthKind(state);
    if (!source)
        style.width = 0.5;
    return style;
}

StrokeFillStyle makeColoredStroke(const DisplayState& state, float width, std::uint32_t color, std::uint32_t patternId)
{
    return {
        .drawOrder = getDrawOrderByDisplayState(state, false),
        .drawFlags = getBaseDrawFlags(state),
        .highlightKind = getHighlightKind(state),
        .strokeKind = 4,
        .width = width,
        .widthKind = lineWidthKind(state),
        .color = hasDisplayStateFlag(state, DisplayState::Selected) ? getStateColor({.flags = DisplayState::Selected})
                                                                    : color,
        .patternId = patternId,
        .overlayKind = hasDisplayStateFlag(state, c_marks) ? 2u : 0u,
    };
}

StrokeFillStyle makeDescriptionStroke(const LineDescription& description, const DisplayState& state)
{
    return {
        .drawFlags = getBaseDrawFlags(state),
        .mode = state.mode,
        .width = float(description.width),
        .widthKind = 3,
        .color = getStateColorOr(state, description.color),
        .dashPattern = description.dashPattern,
    };
}

StrokeFillStyle makeDescriptionOverlayStroke(const LineDescription& description, const DisplayState& state)
{
    StrokeFillStyle style = makeStateStroke(state, false);
    style.drawOrder += 50;
    style.strokeKind = 4;
    style.width = float(description.width);
    style.widthKind = 3;
    style.color = getStateColorOr(state, description.color);
    style.patternId = recognizeDashPattern(description);
    style.overlayKind = 0;
    style.alternate = true;
    return style;
}

StrokeFillStyle makeOverlayStroke(const DisplayState& state, std::uint32_t displayMode, float width,
                                  std::uint32_t color, std::uint32_t patternIndex, std::uint32_t auxValue)
{
    return {
        .drawOrder = getDrawOrderByDisplayState(state, false) + normalizeDisplayMode(displayMode),
        .drawFlags = getOverlayDrawFlags(state),
        .highlightKind = overlayHighlightKind(state, color),
        .width = width,
        .widthKind = lineWidthKind(state),
        .color = color >> 24 == 0 ? getStateColor({}) : color,
        .dashPattern = getDashPattern(patternIndex),
        .auxValue = auxValue,
    };
}

StrokeFillStyle makeOverlayFill(const DisplayState& state)
{
    return {
        .drawOrder = getDrawOrderByDisplayState(state, false) + 3,
        .drawFlags = getOverlayDrawFlags(state),
        .highlightKind = hasDisplayStateFlag(state, DisplayState::Selected) ? 3u : 0u,
        .hatchStyle = e_SolidHatch,
        .color = 0xFF000000,
    };
}

StrokeFillStyle makeMutedStroke(const DisplayState& state, bool useGrey)
{
    StrokeFillStyle style = withoutDrawFlags(makeStateStroke(stripFlag16(state), false), 0xFC0);
    style.color = getStateColorWithFallback(state, useGrey, c_mediumGrey);
    return style;
}

StrokeFillStyle makeForcedStroke(const DisplayState& state, bool force)
{
    return force || hasDisplayStateFlag(state, c_marks) ? withoutDrawFlags(makeStateStroke(state, false), 0x7C0)
                                                        : makeDefaultStroke();
}

StrokeFillStyle makeForcedWidthStroke(const DisplayState& state, double width, bool force)
{
    return force || hasDisplayStateFlag(state, c_marksAndRelated)
               ? withoutDrawFlags(makeWidthStroke(state, width, hasDisplayStateFlag(state, DisplayState::Ghost)), 0x7C0)
               : makeDefaultStroke();
}

StrokeFillStyle makeAxisStroke(const DisplayState& state, const MbVector3D& axis, bool on)
{
    if (!on)
        return makeDefaultStroke();
    StrokeFillStyle style = withoutDrawFlags(makeStateStroke(stripFlag16(state), false), 0xFC0);
    style.color = getDirectionColor(axis);
    return style;
}

StrokeFillStyle makeHatchStroke(const HatchDescription& hatch, const DisplayState& state)
{
    return hatched(hatch, {.drawFlags = getBaseDrawFlagsNoBit1(state),
                           .highlightKind = getHighlightKind(state),
                           .color = getStateColor({})});
}

StrokeFillStyle makeColoredHatchStroke(const HatchDescription& hatch, std::uint32_t color, const DisplayState& state)
{
    return hatched(hatch, {.drawOrder = hasDisplayStateFlag(state, DisplayState::Ghost) ? 172u : 2u,
                           .drawFlags = getOverlayDrawFlags(state),
                           .color = color});
}

StrokeFillStyle makeHatchOutline(const HatchDescription& hatch, std::uint32_t color, const DisplayState& state)
{
    return hatched(hatch, {.drawFlags = 0x27, .highlightKind = getHighlightKind(state), .color = color});
}

StrokeFillStyle makeHatchBoundary(const HatchDescription& hatch, std::uint32_t fillColor, const DisplayState& state)
{
    return {
        .drawFlags = getBaseDrawFlagsNoBit1(state),
        .mode = state.mode,
        .hatchStyle = hatch.style == e_NoHatch ? std::uint32_t(e_InnerHatch) : hatch.style,
        .color = getStateColor(state),
        .fillColor = fillColor,
        .hatchAngle = float(hatch.scale),
        .hatchScale = float(hatch.angle),
    };
}

HatchFillStyle makeHatchFill(const HatchDescription& hatch, std::uint32_t color, std::uint32_t backgroundColor,
                             const DisplayState& state)
{
    return {
        .drawFlags = getBaseDrawFlagsNoBit1(state),
        .mode = state.mode,
        .highlightKind = getHighlightKind(state),
        .hatchStyle = hatch.style,
        .hatchAngle = float(hatch.angle),
        .hatchScale = float(hatch.scale),
        .color = color,
        .backgroundColor = backgroundColor,
        .defined = true,
    };
}

HatchFillStyle makeSourceHatchFill(const HatchDescription& hatch, std::uint32_t color, std::uint32_t backgroundColor,
                                   const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source)
{
    HatchFillStyle style = makeHatchFill(hatch, color, backgroundColor, state);
    if (!source)
        return style;
    style.defined = source->has(id);
    if (!style.defined)
        return style;
    const HatchDescription own = source->getHatchDescription(id);
    style.color = hasDisplayStateFlag(state, c_marksAndRelated) ? getStateColor(state) : own.color;
    if (own.style != e_AutoHatch) {
        style.hatchStyle = own.style;
        style.hatchAngle = float(own.scale);
        style.hatchScale = float(own.angle);
    }
    if (style.hatchStyle == e_SolidHatch)
        style.backgroundColor = style.color;
    return style;
}

namespace {

// Thin lines above all objects.
StrokeFillStyle guide(std::uint64_t drawOrder, float width, std::uint32_t color, std::uint32_t patternId,
                      std::uint32_t overlayKind)
{
    return {.drawOrder = drawOrder,
            .drawFlags = 0x27,
            .strokeKind = 1,
            .width = width,
            .widthKind = 2,
            .color = color,
            .patternId = patternId,
            .overlayKind = overlayKind};
}

StrokeFillStyle flagged(std::uint64_t drawOrder, std::uint32_t flags, float width, std::uint32_t color)
{
    return {.drawOrder = drawOrder,
            .drawFlags = flags | 7,
            .width = width,
            .widthKind = 2,
            .color = color,
            .dashPattern = getDashPattern(1)};
}

} // namespace

// clang-format off
StrokeFillStyle makeGuideStroke() { return guide(0, 1.25, c_lightGrey, 1, 2); }
StrokeFillStyle makeTopStroke(std::uint32_t color) { return guide(600, 1, color, 1, 4); }
StrokeFillStyle makeHighStroke(std::uint32_t color) { return guide(400, 1, color, 2, 2); }
StrokeFillStyle makeFreeDirectionStroke() { return guide(300, 2, getDirectionColor(MbVector3D(1, 1, 1)), 2, 2); }
StrokeFillStyle makeAmberStroke() { return guide(400, 2, 0xFFDBBA00, 2, 2); }
StrokeFillStyle makeFlaggedGuide(std::uint32_t flags) { return flagged(500, flags, 1.25, c_lightGrey); }
StrokeFillStyle makeFlaggedTopStroke(std::uint32_t color, std::uint32_t flags) { return flagged(600, flags, 1, color); }
// clang-format on

StrokeFillStyle makeSelectionTopStroke(const DisplayState& state, std::uint32_t color)
{
    return hasDisplayStateFlag(state, DisplayState::Ghost | DisplayState::Selected) ? makeTopStroke(color)
                                                                                    : makeDefaultStroke();
}

StrokeFillStyle makeHighlightBlack(const DisplayState& state)
{
    return hasDisplayStateFlag(state, c_marks) ? guide(200, 1, 0xFF000000, 2, 2) : makeDefaultStroke();
}

StrokeFillStyle makeInactiveStroke()
{
    StrokeFillStyle style = guide(170, 0.2f, getStateColor({.flags = DisplayState::Ghost}), 1, 2);
    style.highlightKind = 2;
    style.strokeKind = 4;
    style.widthKind = 3;
    return clearAuxFlag1(style);
}

StrokeFillStyle makeGreySolidFill()
{
    return {.drawFlags = 0x47, .hatchStyle = e_SolidHatch, .color = getStateColor({})};
}

StrokeFillStyle makeGreyPatternStroke(std::uint32_t patternIndex)
{
    return {.drawFlags = 0x47,
            .width = 0.2f,
            .widthKind = 3,
            .color = getStateColor({}),
            .dashPattern = getDashPattern(patternIndex)};
}

StrokeFillStyle markSecondary(StrokeFillStyle style)
{
    if (style.drawFlags || style.strokeKind)
        style.strokeKind = 2;
    return style;
}

StrokeFillStyle clearAuxFlag1(StrokeFillStyle style)
{
    style.auxFlag1 = false;
    return style;
}

StrokeFillStyle emphasiseKind(StrokeFillStyle style)
{
    if (style.strokeKind)
        style.strokeKind = 5;
    return style;
}

StrokeFillStyle setDrawOrderPreview(StrokeFillStyle style, bool front)
{
    style.drawOrder = front ? 20 : 30;
    return style;
}

StrokeFillStyle setMode(StrokeFillStyle style, std::uint32_t mode)
{
    style.drawFlags = mode == 1 ? (style.drawFlags & ~7u) | 1 : (style.drawFlags | 6) & ~1u;
    style.mode = mode;
    return style;
}

StrokeFillStyle ghost(const StrokeFillStyle& style, const DisplayState& state, bool active, bool keepOutline,
                      bool withRelated)
{
    if (!active)
        return style;
    if (isHighlighted(state, withRelated))
        return withoutDrawFlags(style, 0x7C0);
    return keepOutline ? withoutDrawFlags(style, 0x7C6) : makeDefaultStroke();
}

StrokeFillStyle ghostUnlessMarked(const StrokeFillStyle& style, const DisplayState& state, bool active)
{
    if (!active)
        return style;
    return isHighlighted(state, true) ? withoutDrawFlags(style, 0x400) : makeDefaultStroke();
}

} // namespace aec
