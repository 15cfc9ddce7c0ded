/*
 * Checks how strokes, hatch fills, faces, text styles and the named colour list are derived from
 * display states and from what a drawing source describes. Source plays the document: it knows id
 * 1 alone and hands out one fixed line and one fixed hatch, so an expected value can be traced
 * back to either of them or to the state. The styles are also checked for their ordering, where
 * close dash lengths must count as equal.
 */
#include "hostapi/IMui.h"
#include "model/annotation/NamedColorList.h"
#include "model/annotation/RenderStyles.h"

#include <gtest/gtest.h>

using namespace aec;

namespace {

// Answers has() with true for id 1 only, which lets a test reach the default stroke by asking for
// id 2. The alternate line is an empty description, unlike the normal one.
struct Source : IDrawStyleSource
{
    LineDescription line{.dashPattern = {8, 2}, .width = 0.7, .color = 0xFF112233, .widthKind = 3};
    HatchDescription hatch{.style = e_AutoHatch, .color = 0xFF445566, .scale = 2, .angle = 45};

    bool has(std::uint32_t id) const override { return id == 1; }
    LineDescription getLineDescription(std::uint32_t) const override { return line; }
    LineDescription getAlternateLineDescription(std::uint32_t) const override { return {}; }
    HatchDescription getHatchDescription(std::uint32_t) const override { return hatch; }
    bool hasLineOverride(std::uint32_t, std::uint32_t, bool) const override { return true; }
    bool hasAlternateLineOverride(std::uint32_t, std::uint32_t, bool) const override { return true; }
};

// Equality as an ordered container sees it: neither style comes before the other, even if some of
// their fields differ.
bool isEquivalent(const StrokeFillStyle& a, const StrokeFillStyle& b)
{
    return !(a < b) && !(b < a);
}

} // namespace

TEST(StrokeStyles, ComeFromStatesAndDescriptions)
{
    const StrokeFillStyle plain = makeStateStroke({}, false);
    EXPECT_EQ(plain.drawFlags, 0xFE7u);
    EXPECT_EQ(plain.patternId, 1u);
    EXPECT_EQ(plain.overlayKind, 0u);

    const Source source;
    // The source's dashes {8, 2} are recognised as pattern 2; without them the plain stroke above
    // has pattern 1.
    EXPECT_EQ(makeDescribedStroke({}, 1, &source, false).patternId, 2u);
    EXPECT_EQ(makeDescribedStroke({}, 1, &source, false).color, source.line.color);
    const StrokeFillStyle selected =
        makeDescribedStroke(DisplayState{.flags = DisplayState::Selected}, 1, &source, false);
    // Selection overrides the source's pattern and colour, but the width of 0.7 still comes from
    // the source.
    EXPECT_EQ(selected.patternId, 1u);
    EXPECT_EQ(selected.color, getStateColor({.flags = DisplayState::Selected}));
    EXPECT_EQ(selected.width, 0.7f);
    EXPECT_TRUE(isDefaultStroke(makeDescribedStroke({}, 2, &source, false)));
    EXPECT_EQ(makeSourceStroke({}, 1, nullptr).width, 0.5f);
    EXPECT_TRUE(isLineDrawn(1, source, 0, false) && !isLineDrawn(1, source, 0, true));

    const HatchDescription wanted{.style = 4, .scale = 3, .angle = 30};
    const HatchFillStyle fill = makeSourceHatchFill(wanted, 1, 2, {}, 1, &source);
    // Style and angle are the wanted ones, 4 and 30, not the source's; the colour, which wanted
    // leaves out, is taken from the source.
    EXPECT_TRUE(fill.hatchStyle == 4 && fill.hatchAngle == 30 && fill.color == source.hatch.color && fill.defined);

    // Clearing 0x7C6 from 0xFE7 leaves 0x821. With the fourth argument false, the next check gets
    // the default stroke instead.
    EXPECT_EQ(ghost(plain, {}, true, true, false).drawFlags, 0xFE7u & ~0x7C6u);
    EXPECT_TRUE(isDefaultStroke(ghost(plain, {}, true, false, false)));
    EXPECT_EQ(ghostUnlessMarked(plain, {.extra = true}, true).drawFlags, 0xBE7u);
    // Mode 1 clears the bits 0x006 and mode 2 the bit 0x001, so the two modes switch off different
    // parts of 0xFE7.
    EXPECT_EQ(setMode(plain, 1).drawFlags, 0xFE1u);
    EXPECT_EQ(setMode(plain, 2).drawFlags, 0xFE6u);
}

TEST(StrokeStyles, KnowDashesAndSortByThem)
{
    // No dashes give 0 and dashes that match no known pattern give 1. The match is tight: 2.0001
    // in place of 2 is already enough to turn pattern 2 into 1.
    const struct
    {
        DashPattern dashes;
        std::uint32_t id;
    } cases[] = {{{}, 0},
                 {{3}, 1},
                 {{8, 2}, 2},
                 {{8, 2.0001f}, 1},
                 {{5, 2}, 1},
                 {{10, 1.5, 1.5, 1.5, 5}, 3},
                 {{1.4f, 1.5, 0.1f}, 4}};
    for (const auto& [dashes, id] : cases)
        EXPECT_EQ(recognizeDashPattern({.dashPattern = dashes}), id) << dashes[0];

    const StrokeFillStyle style{.dashPattern = {8, 2}};
    // The ordering is looser than the recognition: 8.005 counts as 8, while 8.02 comes after it.
    // The alternate flag and the 7 behind the zeros have no influence.
    EXPECT_TRUE((isEquivalent(style, {.alternate = true, .dashPattern = {8.005f, 2, 0, 0, 0, 0, 0, 7}})));
    EXPECT_TRUE((style < StrokeFillStyle{.dashPattern = {8.02f, 2}}));
    // The draw order is compared before the width, and in the next line the size before the marker
    // kind, since kind 3 with size 1 precedes kind 2 with size 2.
    EXPECT_TRUE((StrokeFillStyle{.width = 5} < StrokeFillStyle{.drawOrder = 1}));
    EXPECT_TRUE((MarkerStyle{.markerKind = 3, .size = 1} < MarkerStyle{.markerKind = 2, .size = 2}));
}

TEST(RenderStyles, DrawFacesByWhatTheyBelongTo)
{
    // Patches 10 and 49 share order and flags and differ only in kind. The flags 0x826 of patch 26
    // are 0xFE6 without 0x7C0.
    const struct
    {
        int patch;
        std::uint64_t order;
        std::uint32_t flags, kind;
    } cases[] = {
        {26, 400, 0x826, 1}, {12, 200, 0xFE6, 1}, {10, 300, 0xFE6, 4}, {49, 300, 0xFE6, 5}, {19, 100, 0xFE6, 1}};
    for (const auto& [patch, order, flags, kind] : cases) {
        const FaceStyle face = makeItemPatchFace(patch);
        EXPECT_TRUE(face.drawOrder == order && face.drawFlags == flags && face.faceKind == kind) << patch;
    }
    // The faded state replaces the order 7 of the given face with 0.
    EXPECT_EQ(makeStateFace({.drawOrder = 7, .drawFlags = 0x20}, DisplayState{.flags = DisplayState::Faded}).drawOrder,
              0u);

    const std::wstring name(40, L'x');
    // Of the 40 characters 31 remain, and the copy must end in a zero, because the wstring
    // constructor reads up to it.
    EXPECT_EQ(std::wstring(copyFontName(name).data()), name.substr(0, 31));
    EXPECT_FALSE(makeTextBlockStyle({}, 1, 1, {}).highlightColor);
    EXPECT_EQ(makeTextBlockStyle(DisplayState{.flags = DisplayState::Highlighted}, 1, 1, {}).highlightColor,
              0xFF333333);
}

TEST(NamedColorList, HoldsEachColourOnce)
{
    struct Texts : IMui
    {
        // Returning the id as text makes a name show which text it was loaded from, such as 42
        // below.
        std::wstring getText(std::uint32_t id) const override { return std::to_wstring(id); }
        std::wstring formatText(std::uint32_t, const std::vector<std::wstring>&) const override { return {}; }
    } texts;
    CNamedColorList colors(texts);
    colors.addBasicColors();
    EXPECT_FALSE(colors.addColor(0xFF808080));
    // The result is true if at least one colour was new, so the repeated 0xFFFF8000 doesn't spoil
    // it.
    EXPECT_TRUE(colors.addColors({0xFFFF8000, 0xFFFF8000, 0x80FF8000}));
    // The colour alone decides what is a duplicate: Orange is refused because 0xFFFF8000 is
    // already there, and the entry keeps the name made from its components, 255, 128, 0. An empty
    // list adds nothing and gives false.
    EXPECT_FALSE(colors.addEntries({{0xFFFF8000, L"Orange"}}) || colors.addColors({}));
    const auto entries = colors.getColors();
    EXPECT_EQ(entries.size(), 7u);
    EXPECT_EQ(std::next(entries.begin(), 1)->name, L"42");
    EXPECT_EQ(std::next(entries.begin(), 5)->name, L"255, 128, 0");
}
