#pragma once

#include <cstdint>
#include <memory>

struct MbVector;
struct MbVector3D;

// How an object is drawn while it is selected, highlighted or faded: the colours, the order and the parts of it that
// hosts draw. Colours have alpha in the highest byte, then red, green, blue.
namespace aec {

// What a host adds to a state on its own account.
class IDisplayStatePayload
{
public:
    virtual ~IDisplayStatePayload() = default;
    virtual bool isEqual(const IDisplayStatePayload& other) const = 0;
};

struct DisplayState
{
    enum Flag : std::uint32_t
    {
        Ghost = 1, // dark, and only a few parts of it
        Selected = 2,
        Highlighted = 4,
        Related = 8, // to what is selected
        Faded = 16,
        Marked = 128
    };

    std::uint32_t flags = 0;
    std::uint32_t mode = 2;
    bool extra = false; // marked beside the flags
    std::shared_ptr<const IDisplayStatePayload> payload{};

    friend bool operator==(const DisplayState& a, const DisplayState& b);
};

// The flags that make an object stand out.
inline constexpr std::uint32_t c_marks = DisplayState::Ghost | DisplayState::Selected | DisplayState::Highlighted;
inline constexpr std::uint32_t c_marksAndRelated = c_marks | DisplayState::Related;

// Any of the flags. None at all stands for the plain state, without the extra mark.
bool hasDisplayStateFlag(const DisplayState& state, std::uint32_t mask);
bool isHighlighted(const DisplayState& state, bool withRelated);
bool isPlain(const DisplayState& state);

// New states from the flags alone. What is selected isn't faded.
DisplayState stripFlag16(const DisplayState& state);
DisplayState stripFlag16IfSelected(const DisplayState& state); // otherwise the same state
DisplayState keepFadeFlags(const DisplayState& state);         // ghosts and what is faded

// Hosts know these by their numbers.
std::uint32_t getHighlightKind(const DisplayState& state);
std::uint32_t normalizeDisplayMode(std::uint32_t mode); // 1 to 3, or 0 for all others
bool isOutsideDisplayModes(std::uint32_t mode);

// What has a higher number is drawn later.
std::uint64_t getDrawOrderByFlags(bool isSelected, bool isHighlighted, bool isGhost);
std::uint64_t getDrawOrderByDisplayState(const DisplayState& state, bool withRelated);

// The parts that are drawn, as a mask; never 0.
std::uint32_t getBaseDrawFlags(const DisplayState& state);
std::uint32_t getBaseDrawFlagsNoBit1(const DisplayState& state);
std::uint32_t getOverlayDrawFlags(const DisplayState& state);

inline constexpr std::uint32_t c_lightGrey = 0xFFCCCCCC, c_mediumGrey = 0xFFB4B4B4, c_darkGrey = 0xFF999999;

std::uint32_t getStateColor(const DisplayState& state);
// With the colour for what is in no special state.
std::uint32_t getStateColorOr(const DisplayState& state, std::uint32_t color);
// The colour for all but what is selected; without alpha it counts for nothing.
std::uint32_t getStateColorOrOwn(const DisplayState& state, std::uint32_t color);
// Faded towards white.
std::uint32_t getStateColorWithFallback(const DisplayState& state, bool useGrey, std::uint32_t fallback);

// One colour for each axis, and one for all other directions.
std::uint32_t getDirectionColor(const MbVector& direction);
std::uint32_t getDirectionColor(const MbVector3D& direction);

// The first colour by the share t, the second by the rest; opaque.
std::uint32_t blendColors(std::uint32_t a, std::uint32_t b, float t);
std::uint8_t colorComponentToByte(float component); // from 0 to 1; others count as the nearer of the two

} // namespace aec
