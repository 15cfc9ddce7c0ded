/*
 * Translates the flags of a display state into colours, drawing order, highlight numbers and masks
 * of parts. The functions share no changing state, so they can be called in any order, and they
 * read flags through hasDisplayStateFlag. Where several flags are set, precedence decides: for
 * highlight kinds and state colours a ghost comes before selection, while in the drawing order
 * selection and highlighting come before a ghost.
 */
#include "model/annotation/DisplayState.h"

#include "kernel/Point.h"
#include "kernel/Point3D.h"

#include <algorithm>

namespace aec {

namespace {

constexpr std::uint32_t c_stateGrey = 0xFF666666, c_stateDark = 0xFF333333, c_selection = 0xFFFF36FF,
                        c_selectionHighlight = 0xFFD633D6, c_axisX = 0xFFFA6660, c_axisY = 0xFF3A9900,
                        c_axisZ = 0xFF3F82FF, c_freeDirection = 0xFFC982FF;

bool isShownFaded(const DisplayState& state)
{
    return hasDisplayStateFlag(state, DisplayState::Faded) && !hasDisplayStateFlag(state, DisplayState::Selected);
}

// Fading drops bit 0x20 of the base masks, and a ghost loses bits 0x40 to 0x800. So 0xFE7 becomes
// 0x27 for a ghost, and 0x07 for a faded one, which still isn't 0.
std::uint32_t getDrawFlags(const DisplayState& state, std::uint32_t faded, std::uint32_t full)
{
    constexpr std::uint32_t notForGhosts = 0xFC0;
    return (isShownFaded(state) ? faded : full) & ~(hasDisplayStateFlag(state, DisplayState::Ghost) ? notForGhosts : 0);
}

} // namespace

bool operator==(const DisplayState& a, const DisplayState& b)
{
    if (a.flags != b.flags || a.mode != b.mode || a.extra != b.extra)
        return false;
    // Two payloads are compared by content. If either is missing, the pointers are equal only when
    // both are null.
    return a.payload && b.payload ? a.payload->isEqual(*b.payload) : a.payload == b.payload;
}

bool hasDisplayStateFlag(const DisplayState& state, std::uint32_t mask)
{
    // One matching flag is enough for a mask of several. Mode and payload don't count for the
    // plain state.
    return mask ? (state.flags & mask) != 0 : state.flags == 0 && !state.extra;
}

bool isHighlighted(const DisplayState& state, bool withRelated)
{
    return hasDisplayStateFlag(state, c_marks) ||
           (withRelated && (hasDisplayStateFlag(state, DisplayState::Related) || state.extra));
}

// Neither fading nor the extra mark counts here: flags 16 alone are still plain.
bool isPlain(const DisplayState& state)
{
    return !isHighlighted(state, false) && !hasDisplayStateFlag(state, DisplayState::Related | DisplayState::Marked);
}

// Only the flags are carried over; mode returns to 2, and the extra mark and payload are dropped.
DisplayState stripFlag16(const DisplayState& state)
{
    return {.flags = state.flags & ~DisplayState::Faded};
}

DisplayState stripFlag16IfSelected(const DisplayState& state)
{
    return hasDisplayStateFlag(state, DisplayState::Selected) ? stripFlag16(state) : state;
}

// Flags 19, a selected and faded ghost, lose the fading first and give 1; flags 17 stay 17.
DisplayState keepFadeFlags(const DisplayState& state)
{
    return {.flags = stripFlag16IfSelected(state).flags & (DisplayState::Ghost | DisplayState::Faded)};
}

std::uint32_t getHighlightKind(const DisplayState& state)
{
    // Asked first, so flags 7 give 2 and not 5.
    if (hasDisplayStateFlag(state, DisplayState::Ghost))
        return 2;
    const bool isHighlighted = hasDisplayStateFlag(state, DisplayState::Highlighted);
    if (hasDisplayStateFlag(state, DisplayState::Selected))
        return isHighlighted ? 5 : 3;
    return isHighlighted ? 4 : 0;
}

std::uint32_t normalizeDisplayMode(std::uint32_t mode)
{
    return mode <= 3 ? mode : 0;
}

// Not the opposite of normalizeDisplayMode: 4 and the greatest number become 0 there, yet aren't
// outside here.
bool isOutsideDisplayModes(std::uint32_t mode)
{
    return mode == 0 || (mode >= 5 && mode != ~0u);
}

// A ghost counts only when it is neither selected nor highlighted. Alone it has the highest
// number, 170, but a selected ghost gets 100.
std::uint64_t getDrawOrderByFlags(bool isSelected, bool isHighlighted, bool isGhost)
{
    if (isSelected)
        return isHighlighted ? 150 : 100;
    return isHighlighted ? 120 : isGhost ? 170 : 0;
}

std::uint64_t getDrawOrderByDisplayState(const DisplayState& state, bool withRelated)
{
    // With withRelated, a related object ranks like a selected one: flags 8 give 100 instead of 0.
    return getDrawOrderByFlags(
        hasDisplayStateFlag(state, DisplayState::Selected | (withRelated ? DisplayState::Related : 0u)),
        hasDisplayStateFlag(state, DisplayState::Highlighted), hasDisplayStateFlag(state, DisplayState::Ghost));
}

std::uint32_t getBaseDrawFlags(const DisplayState& state)
{
    return getDrawFlags(state, 0xFC7, 0xFE7);
}

std::uint32_t getBaseDrawFlagsNoBit1(const DisplayState& state)
{
    return getDrawFlags(state, 0xFC6, 0xFE6);
}

// A plain state gives 0x487, a faded one 0x407, a ghost 0x87 and a faded ghost 0x07.
std::uint32_t getOverlayDrawFlags(const DisplayState& state)
{
    return (hasDisplayStateFlag(state, DisplayState::Ghost) ? 0 : 0x400) | (isShownFaded(state) ? 0x07 : 0x87);
}

std::uint32_t getStateColor(const DisplayState& state)
{
    return getStateColorOr(state, c_stateGrey);
}

std::uint32_t getStateColorOr(const DisplayState& state, std::uint32_t color)
{
    if (hasDisplayStateFlag(state, DisplayState::Ghost))
        return c_stateDark;
    const bool isHighlighted = hasDisplayStateFlag(state, DisplayState::Highlighted);
    if (hasDisplayStateFlag(state, DisplayState::Selected))
        return isHighlighted ? c_selectionHighlight : c_selection;
    return isHighlighted ? c_stateDark : color;
}

std::uint32_t getStateColorOrOwn(const DisplayState& state, std::uint32_t color)
{
    // A colour with alpha 0 is replaced by the state's colour, grey by default. With any other
    // alpha, ghosts and highlighted objects keep their own colour.
    if (color >> 24 == 0)
        return getStateColor(state);
    return hasDisplayStateFlag(state, DisplayState::Selected) ? c_selection : color;
}

std::uint32_t getStateColorWithFallback(const DisplayState& state, bool useGrey, std::uint32_t fallback)
{
    const std::uint32_t color = getStateColorOr(state, useGrey ? c_stateGrey : fallback);
    // Selection doesn't prevent fading here, unlike in the draw masks; only a ghost does.
    const bool isFaded =
        hasDisplayStateFlag(state, DisplayState::Faded) && !hasDisplayStateFlag(state, DisplayState::Ghost);
    // Keeps 0.3 of the colour and takes 0.7 of white: 0xFF666666 becomes 0xFFD1D1D1.
    return isFaded ? blendColors(color, 0xFFFFFFFF, 0.3f) : color;
}

std::uint32_t getDirectionColor(const MbVector& direction)
{
    // Compared within an angular tolerance, so a direction that is off by a rounding error still
    // gets the axis colour.
    if (direction.Colinear(MbVector::xAxis, Math::AngleEps))
        return c_axisX;
    return direction.Colinear(MbVector::yAxis, Math::AngleEps) ? c_axisY : c_freeDirection;
}

std::uint32_t getDirectionColor(const MbVector3D& direction)
{
    if (direction.Colinear(MbVector3D::xAxis, Math::angleRegion))
        return c_axisX;
    if (direction.Colinear(MbVector3D::yAxis, Math::angleRegion))
        return c_axisY;
    return direction.Colinear(MbVector3D::zAxis, Math::angleRegion) ? c_axisZ : c_freeDirection;
}

std::uint32_t blendColors(std::uint32_t a, std::uint32_t b, float t)
{
    // Alpha is set here and the loop covers only the three colour bytes, so the alpha of both
    // inputs is ignored.
    std::uint32_t color = 0xFF000000;
    for (const int shift : {0, 8, 16}) {
        const auto part = [&](std::uint32_t from) { return static_cast<float>(from >> shift & 0xFF) / 255; };
        color |= std::uint32_t(colorComponentToByte((1 - t) * part(b) + t * part(a))) << shift;
    }
    return color;
}

std::uint8_t colorComponentToByte(float component)
{
    // Adding 0.5 rounds to the nearest byte: 0.5 gives 128. Limiting to 1 first keeps the result
    // within 255, and NaN fails the comparison and gives 0.
    return component > 0 ? static_cast<std::uint8_t>(std::min(component, 1.f) * 255 + 0.5f) : 0;
}

} // namespace aec
