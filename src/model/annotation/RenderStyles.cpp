/*
 * Turns a display state, and for faces an item patch, into the records that a renderer draws
 * markers, faces, points and texts with. A maker sets the fields it cares about and leaves the
 * rest at the defaults of the struct. Faces are built in steps: a base by patch, then the changes
 * for the state, then the visibility. Nothing is kept between calls, so equal input gives equal
 * records as long as the helpers and interfaces answer alike.
 */
#include "model/annotation/RenderStyles.h"

#include "model/core/ItemPatches.h"

#include <algorithm>
#include <tuple>

namespace aec {

namespace {

// Selection outweighs fading: a state with both flags counts as unfaded.
bool isUnfaded(const DisplayState& state)
{
    return !hasDisplayStateFlag(state, DisplayState::Faded) || hasDisplayStateFlag(state, DisplayState::Selected);
}

// Floors and roofs get the lowest number and rebar the highest; patches not named here lie between
// walls and rebar.
std::uint64_t faceDrawOrder(std::int32_t patch)
{
    switch (patch) {
    case ItemPatch::Floor:
    case ItemPatch::Roof:
        return 100;
    case ItemPatch::Wall:
        return 200;
    case ItemPatch::Rebar:
        return 400;
    default:
        return 300;
    }
}

// The one list of fields by which markers are compared, both for order and for equality with the
// default. A field added to MarkerStyle has to be added here too, or two markers that differ in it
// alone count as the same.
auto keys(const MarkerStyle& s)
{
    // Compared as signed numbers: a value with its top bit set, such as 0x80000000, becomes
    // negative and sorts before 0. The colour is left unsigned.
    const auto number = [](std::uint32_t value) { return std::int32_t(value); };
    return std::tuple(s.drawOrder, number(s.drawFlags), number(s.mode), number(s.highlightKind), s.size,
                      number(s.markerKind), s.secondSize, s.factor, s.color, s.highlighted, s.auxFlag);
}

} // namespace

bool operator<(const MarkerStyle& a, const MarkerStyle& b)
{
    // Compares field by field in the order of keys(). A NaN among the floats would break the
    // strict ordering that sorted containers need.
    return keys(a) < keys(b);
}

bool isDefaultMarker(const MarkerStyle& style)
{
    // The flags are copied into the default marker before comparing, so they cancel out. The draw
    // order and all other fields must have their default values.
    return keys(style) == keys({.drawFlags = style.drawFlags});
}

MarkerStyle makeStateMarker(const DisplayState& state)
{
    return {.drawFlags = getBaseDrawFlags(state),
            .markerKind = 2,
            .size = 5,
            .secondSize = 4,
            .color = getStateColor(state),
            .highlighted = hasDisplayStateFlag(state, c_marksAndRelated)};
}

MarkerStyle makeSizedMarker(const DisplayState& state, float size)
{
    // Starts from the state marker, so flags, colour, highlighting and the second size of 4 follow
    // it; only kind and size differ.
    MarkerStyle style = makeStateMarker(state);
    style.markerKind = 3;
    style.size = size;
    return style;
}

MarkerStyle makeAmberMarker()
{
    return {.drawFlags = 0x27, .markerKind = 2, .size = 5, .color = 0xFFDBBA00, .highlighted = true};
}

MarkerStyle makeDescribedMarker(const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source)
{
    // Without a source there is no line description to take width and colour from, so the plain
    // state marker stands in.
    if (!source)
        return makeStateMarker(state);
    const LineDescription line = source->getAlternateLineDescription(id);
    // Bit 0x100 is taken out of the base flags, whatever the state. The described colour gives way
    // to the state's colour when the state has marks.
    return {.drawFlags = getBaseDrawFlags(state) & ~0x100u,
            .highlightKind = getHighlightKind(state),
            .markerKind = 3,
            .size = float(line.width),
            .secondSize = 4,
            .color = hasDisplayStateFlag(state, c_marksAndRelated) ? getStateColor(state) : line.color};
}

MarkerStyle makeOverlayMarker(const DisplayState& state, std::uint32_t displayMode, float size, std::uint32_t color,
                              float secondSize)
{
    // A colour whose alpha byte is 0 takes the highlight kind of the state. Any other colour is
    // highlighted with kind 3 when selected and not at all otherwise: 0x00FF0000 goes the first
    // way, 0xFFFF0000 the second.
    const std::uint32_t selectedKind = hasDisplayStateFlag(state, DisplayState::Selected) ? 3 : 0;
    return {.drawOrder = getDrawOrderByDisplayState(state, false) + normalizeDisplayMode(displayMode),
            .drawFlags = getOverlayDrawFlags(state),
            .highlightKind = color >> 24 == 0 ? getHighlightKind(state) : selectedKind,
            .markerKind = 3,
            .size = size,
            .secondSize = secondSize,
            .color = color};
}

MarkerStyle makeMutedMarker(const DisplayState& state, bool useGrey)
{
    return {.drawFlags = 0x27,
            .markerKind = 2,
            .size = 5,
            .color = getStateColorWithFallback(state, useGrey, c_mediumGrey),
            .highlighted = hasDisplayStateFlag(state, c_marksAndRelated)};
}

MarkerStyle makeGreyMarker()
{
    // The colour is that of a default display state, so this marker looks the same whatever state
    // its object is in.
    return {.drawFlags = 0x47, .markerKind = 3, .size = 0.8f, .secondSize = 4, .color = getStateColor({})};
}

FaceStyle makeItemPatchFace(std::int32_t patch)
{
    FaceStyle style{.drawOrder = faceDrawOrder(patch), .drawFlags = 0xFE6, .faceKind = 1};
    // Tested first, so a patch of group A keeps face kind 1 and gets fewer flags; the kinds 4 and
    // 5 are for the patches tested after it.
    if (isPatchGroupA(patch))
        style.drawFlags = 0x826;
    else if (patch == ItemPatch::Opening || patch == ItemPatch::Door || patch == ItemPatch::Window ||
             patch == ItemPatch::BuildingElementShape)
        style.faceKind = 4;
    else if (patch == ItemPatch::Connection)
        style.faceKind = 5;
    return style;
}

FaceStyle makeStateFace(const FaceStyle& base, const DisplayState& state)
{
    FaceStyle style = base;
    // Flags are only ever taken away. Fading clears 0x20 and a ghost clears 0xFC0: from 0xFE6 a
    // faded face keeps 0xFC6, a ghost 0x026, and a faded ghost 0x006.
    style.drawFlags &=
        ~((isUnfaded(state) ? 0 : 0x20u) | (hasDisplayStateFlag(state, DisplayState::Ghost) ? 0xFC0u : 0));
    // With no flag left, the default style is returned, so the draw order and face kind of the
    // base are dropped as well.
    if (style.drawFlags == 0)
        return {};
    style.mode = state.mode;
    // Replaces the kind that the patch asked for, so a door or window seen as a ghost has kind 2
    // instead of 4.
    if (hasDisplayStateFlag(state, DisplayState::Ghost))
        style.faceKind = 2;
    return style;
}

FaceStyle makeItemPatchStateFace(const DisplayState& state, std::int32_t patch)
{
    return makeStateFace(makeItemPatchFace(patch), state);
}

FaceStyle makeVisibleItemPatchFace(const DisplayState& state, std::int32_t patch, const IPatchVisibility* visibility)
{
    FaceStyle style = makeItemPatchStateFace(state, patch);
    // A hidden face keeps its draw order and flags; kind 0 alone marks it. Without a visibility
    // object the face counts as visible.
    if (visibility && !visibility->isVisible(patch, state))
        style.faceKind = 0;
    return style;
}

FaceStyle makeItemPatchFaceForState(const DisplayState& state, std::int32_t patch)
{
    // Here the flags come from the state, not from the patch; the patch decides the draw order
    // alone.
    return {.drawOrder = faceDrawOrder(patch),
            .drawFlags = getBaseDrawFlagsNoBit1(state),
            .faceKind = hasDisplayStateFlag(state, DisplayState::Ghost) ? 2u : 1u};
}

FaceStyle makeFace(const DisplayState& state)
{
    return {.drawFlags = getBaseDrawFlags(state),
            .faceKind = hasDisplayStateFlag(state, DisplayState::Ghost) ? 2u : 6u};
}

bool isPatchGroupA(std::int32_t patch)
{
    return patch == ItemPatch::Rebar || isPatchGroupB(patch);
}

bool isPatchGroupB(std::int32_t patch)
{
    return (patch >= 27 && patch <= 31) || patch == 62 || patch == 63;
}

bool isPatchGroupC(std::int32_t patch)
{
    return patch == 32 || patch == 45 || patch == 46;
}

bool isColumnOrWallKindPatch(const ItemPatchKey& key)
{
    // A column counts with any sub code, a wall only with 21 or 14.
    return key.itemPatch == ItemPatch::Column ||
           (key.itemPatch == ItemPatch::Wall && (key.subCode == 21 || key.subCode == 14));
}

bool isLevelOrWorkplanePatch(std::int32_t patch)
{
    // The range test relies on the numeric order of the ItemPatch constants: what is numbered
    // between Section and Axis belongs to it, both ends included.
    return patch == ItemPatch::Level || (patch >= ItemPatch::Section && patch <= ItemPatch::Axis);
}

PointStyle makePoint(const DisplayState& state)
{
    return {.drawFlags = 0xFE7, .pointSize = 24, .unfaded = isUnfaded(state)};
}

PointStyle makeThinPoint(const DisplayState& state)
{
    return {.drawFlags = 0x21, .pointSize = 24, .unfaded = isUnfaded(state)};
}

PointStyle makeSizedPoint(const DisplayState& state, std::uint32_t size)
{
    return {
        .drawFlags = 0xFE7, .pointSize = size, .unfaded = isUnfaded(state), .highlightKind = getHighlightKind(state)};
}

PointStyle makeLargePoint(const DisplayState& state)
{
    return {.drawFlags = 0xFE7, .pointSize = 27, .unfaded = isUnfaded(state)};
}

FontName copyFontName(const std::wstring& name)
{
    FontName result{};
    // Copies at most 31 characters, so the last of the 32 places stays zero and the name is
    // terminated. A name of 40 characters loses its last 9; an empty one gives zeros throughout.
    std::copy_n(name.begin(), std::min(name.size(), result.size() - 1), result.begin());
    return result;
}

TextStyle makeStateText(const DisplayState& state, double size, const std::wstring& fontName)
{
    return {.drawFlags = getBaseDrawFlags(state),
            .mode = state.mode,
            .fontName = copyFontName(fontName),
            .color = getStateColor(state),
            .highlighted = hasDisplayStateFlag(state, c_marksAndRelated),
            .size = float(size),
            .textOptions = 17};
}

TextStyle makeEmphasisText(const DisplayState& state, bool emphasised)
{
    // Sets neither size nor font name, so they stay at 0 and empty, as they do in makeMutedText.
    return {.drawFlags = 0x27,
            .color = getStateColorWithFallback(state, emphasised, c_darkGrey),
            .highlighted = hasDisplayStateFlag(state, c_marksAndRelated),
            .emphasised = emphasised};
}

TextStyle makeMutedText(const DisplayState& state, bool useGrey)
{
    return {.drawFlags = 0x27,
            .color = getStateColorWithFallback(state, useGrey, c_mediumGrey),
            .highlighted = hasDisplayStateFlag(state, c_marksAndRelated)};
}

TextStyle makeGreyText(float size, std::uint64_t textOptions)
{
    return {.drawFlags = 0x47, .color = getStateColor({}), .size = size, .textOptions = textOptions};
}

TextBlockStyle makeTextBlockStyle(const DisplayState& state, double width, double height, const MbMatrix& transform)
{
    TextBlockStyle style{.drawFlags = getBaseDrawFlags(state),
                         .mode = state.mode,
                         .transform = transform,
                         .width = float(width),
                         .height = float(height)};
    // Kind and colour of the highlight are set together; without marks the colour stays empty
    // rather than black.
    if (hasDisplayStateFlag(state, c_marks)) {
        style.highlightKind = 3;
        style.highlightColor = getStateColor(state);
    }
    return style;
}

TextBlockStyle makeTextBlockStyleFor(const TextBlock& block, const DisplayState& state)
{
    // Only the extent of the bounds goes into the style, not their position; the place comes from
    // the transform alone.
    return makeTextBlockStyle(state, block.bounds.Width(), block.bounds.Height(), block.transform);
}

TextBlockStyle makeOverlayTextBlockStyle(const DisplayState& state, std::uint32_t displayMode, double width,
                                         double height, float depth, const MbMatrix& transform, bool overlay)
{
    // The mode of the state is not passed on and no highlight colour is set; selection shows in
    // the highlight kind alone. The display mode raises the draw order.
    return {.drawOrder = getDrawOrderByDisplayState(state, false) + normalizeDisplayMode(displayMode),
            .drawFlags = getOverlayDrawFlags(state),
            .highlightKind = hasDisplayStateFlag(state, DisplayState::Selected) ? 3u : 0u,
            .transform = transform,
            .width = float(width),
            .height = float(height),
            .depth = depth,
            .overlay = overlay};
}

} // namespace aec
