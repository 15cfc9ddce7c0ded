/*
 * Pins down how display state flags turn into colours, draw flags and drawing order, how two
 * states compare, and how colours are mixed. The main table sends one flag combination per row
 * through six functions; the other checks cover payloads, fallback colours and rounding to bytes.
 * The states are plain values without shared data, so the tests may run in any order.
 */
#include "model/annotation/DisplayState.h"

#include "kernel/Point3D.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace aec;

TEST(DisplayState, SaysHowAnObjectIsDrawn)
{
    // The rows with several bits show how flags combine: 6 has a colour, kind and order that
    // neither 2 nor 4 has, while 5 looks like 1 but takes the order 120 of 4. Adding 16 to 0 or 1
    // clears 0x20 from the draw flags and 0x80 from the overlay flags, as 0xFE7 becomes 0xFC7.
    const struct
    {
        std::uint32_t flags, color, kind, drawFlags, overlayFlags;
        std::uint64_t order;
    } cases[] = {
        {0, 0xFF666666, 0, 0xFE7, 0x487, 0},    {1, 0xFF333333, 2, 0x027, 0x087, 170},
        {2, 0xFFFF36FF, 3, 0xFE7, 0x487, 100},  {4, 0xFF333333, 4, 0xFE7, 0x487, 120},
        {6, 0xFFD633D6, 5, 0xFE7, 0x487, 150},  {5, 0xFF333333, 2, 0x027, 0x087, 120},
        {16, 0xFF666666, 0, 0xFC7, 0x407, 0},   {17, 0xFF333333, 2, 0x007, 0x007, 170},
        {18, 0xFFFF36FF, 3, 0xFE7, 0x487, 100}, // what is selected isn't faded
    };
    for (const auto& c : cases) {
        const DisplayState state{.flags = c.flags};
        EXPECT_EQ(getStateColor(state), c.color) << c.flags;
        EXPECT_EQ(getHighlightKind(state), c.kind) << c.flags;
        EXPECT_EQ(getBaseDrawFlags(state), c.drawFlags) << c.flags;
        // Each drawFlags value in the table is odd, so subtracting 1 clears just the lowest bit:
        // 0xFE7 becomes 0xFE6.
        EXPECT_EQ(getBaseDrawFlagsNoBit1(state), c.drawFlags - 1) << c.flags;
        EXPECT_EQ(getOverlayDrawFlags(state), c.overlayFlags) << c.flags;
        EXPECT_EQ(getDrawOrderByDisplayState(state, false), c.order) << c.flags;
    }
    EXPECT_EQ(getDrawOrderByDisplayState({.flags = DisplayState::Related}, true), 100u);
    EXPECT_TRUE(isPlain({.flags = DisplayState::Faded}));
    EXPECT_FALSE(isPlain({.flags = DisplayState::Marked}));
    EXPECT_TRUE(isHighlighted({.extra = true}, true));
    EXPECT_FALSE(isHighlighted({.extra = true}, false));
    EXPECT_EQ(keepFadeFlags({.flags = 4 + 16}).flags, 16u);
    // When both fade flags are set, 1 displaces 16; the 2 is dropped.
    EXPECT_EQ(keepFadeFlags({.flags = 1 + 2 + 16}).flags, 1u);
}

TEST(DisplayState, IsComparedWithItsPayload)
{
    struct Payload : IDisplayStatePayload
    {
        explicit Payload(int n) : number(n) {}
        bool isEqual(const IDisplayStatePayload& other) const override
        {
            // The cast is unchecked, so it relies on both states carrying this Payload type, as
            // they do in this test.
            return number == static_cast<const Payload&>(other).number;
        }
        int number;
    };
    // Two separate allocations with the same number: they are equal only if the comparison goes
    // through isEqual and not by pointer.
    const DisplayState one{.payload = std::make_shared<Payload>(1)}, other{.payload = std::make_shared<Payload>(1)};
    EXPECT_EQ(one, other);
    EXPECT_NE(one, DisplayState{.payload = std::make_shared<Payload>(2)});
    EXPECT_NE(one, DisplayState());
    // Flag 0 asks for a state with nothing set, and extra alone is enough to make the answer
    // false.
    EXPECT_TRUE(hasDisplayStateFlag({}, 0));
    EXPECT_FALSE(hasDisplayStateFlag({.extra = true}, 0));
}

TEST(DisplayState, MixesColors)
{
    // Flag 16 lightens the fallback: a black channel becomes 0xB3, which is 179, or 0.7 of 255
    // rounded up from 178.5.
    EXPECT_EQ(getStateColorWithFallback({.flags = 16}, false, 0xFF000000), 0xFFB3B3B3);
    EXPECT_EQ(getStateColorWithFallback({.flags = 17}, false, 0xFF000000), 0xFF333333);
    EXPECT_EQ(getStateColorOrOwn({.flags = 4}, 0xFF112233), 0xFF112233);
    // An own colour with zero alpha counts as no colour, so the state's colour is used instead.
    EXPECT_EQ(getStateColorOrOwn({.flags = 4}, 0x00112233), 0xFF333333);
    EXPECT_EQ(blendColors(0xFFFF0000, 0xFF0000FF, 1), 0xFFFF0000);

    // Values are rounded, so 0.5 gives 127.5 and then 128, and limited to 0 to 255. NaN and 1e30
    // are here because converting them straight to an integer is undefined in C++.
    const std::pair<float, int> components[] = {{0, 0},  {0.5f, 128}, {1, 255},    {1.01f, 255},
                                                {-1, 0}, {NAN, 0},    {1e30f, 255}};
    for (const auto& [component, byte] : components)
        EXPECT_EQ(colorComponentToByte(component), byte) << component;

    EXPECT_EQ(getDirectionColor(MbVector3D(0, 0, -5)), 0xFF3F82FF);
    EXPECT_EQ(getDirectionColor(MbVector3D(1, 1, 0)), 0xFFC982FF);
}
