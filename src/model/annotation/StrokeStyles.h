#pragma once

#include "model/annotation/DashPattern.h"
#include "model/annotation/DisplayState.h"

// How a host's renderer draws lines, outlines and hatched areas: records that it sorts by, and who makes them from the
// state of an object. What the numbers do to a line is the renderer's business.
namespace aec {

// The hatches that mean something here; HatchPatterns.h names them all.
enum eHatchStyle : std::uint32_t
{
    e_NoHatch = 0,
    e_InnerHatch = 1,
    e_SolidHatch = 2,
    e_AutoHatch = 13, // the one that the caller wants
};

struct StrokeFillStyle
{
    std::uint64_t drawOrder = 0;
    std::uint32_t drawFlags = 0;
    std::uint32_t mode = 0;
    std::uint32_t highlightKind = 0;
    std::uint32_t strokeKind = 0;
    float width = 0;
    std::uint32_t widthKind = 0;
    std::uint32_t hatchStyle = e_NoHatch;
    std::uint32_t color = 0;
    std::uint32_t fillColor = 0;
    float hatchAngle = 0;
    float hatchScale = 1;
    std::uint32_t patternId = 0; // 0 no stroke, 1 solid, 2 to 7 of getDashPattern
    std::uint32_t overlayKind = 0;
    bool alternate = false; // from the alternate line description
    DashPattern dashPattern{};
    std::uint32_t auxValue = 1;
    bool auxFlag1 = true;
    bool auxFlag2 = true;
};

// The renderer's order: `alternate` and the last dash don't count, and dashes only when they differ by 0.01.
bool operator<(const StrokeFillStyle& a, const StrokeFillStyle& b);
bool isDefaultStroke(const StrokeFillStyle& style); // apart from order and flags

struct HatchFillStyle
{
    std::uint64_t drawOrder = 0;
    std::uint32_t drawFlags = 0;
    std::uint32_t mode = 0;
    std::uint32_t highlightKind = 0;
    bool empty = false;
    std::uint32_t hatchStyle = e_NoHatch;
    float hatchAngle = 0;
    float hatchScale = 1;
    std::uint32_t color = 0;
    std::uint32_t backgroundColor = 0;
    bool auxFlag1 = false;
    bool auxFlag2 = false;
    bool defined = false;
};

// What a host says of the lines and hatches of an item.
struct LineDescription
{
    DashPattern dashPattern{};
    double width = 0;
    bool noOwnColor = false;
    std::uint32_t color = 0;
    std::uint32_t widthKind = 0;
};
struct HatchDescription
{
    std::uint32_t style = e_NoHatch;
    std::uint32_t color = 0;
    double scale = 1;
    double angle = 0;
};

class IDrawStyleSource
{
public:
    virtual ~IDrawStyleSource() = default;
    virtual bool has(std::uint32_t id) const = 0;
    virtual LineDescription getLineDescription(std::uint32_t id) const = 0;
    virtual LineDescription getAlternateLineDescription(std::uint32_t id) const = 0;
    virtual HatchDescription getHatchDescription(std::uint32_t id) const = 0;
    virtual bool hasLineOverride(std::uint32_t id, std::uint32_t value, bool alternate) const = 0;
    virtual bool hasAlternateLineOverride(std::uint32_t id, std::uint32_t value, bool alternate) const = 0;
};

// 0 for no line, 1 for a solid one and for any pattern that isn't known.
std::uint32_t recognizeDashPattern(const LineDescription& description);
bool isLineDrawn(std::uint32_t id, const IDrawStyleSource& source, std::uint32_t value, bool alternate);

std::uint32_t getOverlayKind(bool isGhost, bool isMarked, bool isSelected, bool isHighlighted);
std::uint32_t getOverlayFlag(bool isGhost, bool isMarked, bool isSelected, bool isHighlighted);

// --- Strokes of objects in a state. The source may be null.

StrokeFillStyle makeDefaultStroke();
StrokeFillStyle makeStateStroke(const DisplayState& state, bool withRelated);
StrokeFillStyle makeWidthStroke(const DisplayState& state, double width, bool emphasise);
StrokeFillStyle makeDescribedStroke(const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source,
                                    bool alternate);
StrokeFillStyle makeSourceStroke(const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source);
StrokeFillStyle makeColoredStroke(const DisplayState& state, float width, std::uint32_t color, std::uint32_t patternId);
StrokeFillStyle makeDescriptionStroke(const LineDescription& description, const DisplayState& state);
StrokeFillStyle makeDescriptionOverlayStroke(const LineDescription& description, const DisplayState& state);
StrokeFillStyle makeOverlayStroke(const DisplayState& state, std::uint32_t displayMode, float width,
                                  std::uint32_t color, std::uint32_t patternIndex, std::uint32_t auxValue);
StrokeFillStyle makeOverlayFill(const DisplayState& state);
StrokeFillStyle makeMutedStroke(const DisplayState& state, bool useGrey);
StrokeFillStyle makeForcedStroke(const DisplayState& state, bool force);
StrokeFillStyle makeForcedWidthStroke(const DisplayState& state, double width, bool force);
// In the colour of an axis; the default stroke when it is off.
StrokeFillStyle makeAxisStroke(const DisplayState& state, const MbVector3D& axis, bool on);

// --- Hatches

StrokeFillStyle makeHatchStroke(const HatchDescription& hatch, const DisplayState& state);
StrokeFillStyle makeColoredHatchStroke(const HatchDescription& hatch, std::uint32_t color, const DisplayState& state);
StrokeFillStyle makeHatchOutline(const HatchDescription& hatch, std::uint32_t color, const DisplayState& state);
// These two hand the renderer the scale as angle and the angle as scale, as it expects of them.
StrokeFillStyle makeHatchBoundary(const HatchDescription& hatch, std::uint32_t fillColor, const DisplayState& state);
HatchFillStyle makeSourceHatchFill(const HatchDescription& hatch, std::uint32_t color, std::uint32_t backgroundColor,
                                   const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source);
HatchFillStyle makeHatchFill(const HatchDescription& hatch, std::uint32_t color, std::uint32_t backgroundColor,
                             const DisplayState& state);

// --- Strokes of guides and previews

StrokeFillStyle makeGuideStroke();
StrokeFillStyle makeTopStroke(std::uint32_t color);
StrokeFillStyle makeSelectionTopStroke(const DisplayState& state, std::uint32_t color);
StrokeFillStyle makeHighStroke(std::uint32_t color);
StrokeFillStyle makeFreeDirectionStroke();
StrokeFillStyle makeAmberStroke();
StrokeFillStyle makeFlaggedGuide(std::uint32_t flags);
StrokeFillStyle makeFlaggedTopStroke(std::uint32_t color, std::uint32_t flags);
StrokeFillStyle makeHighlightBlack(const DisplayState& state);
StrokeFillStyle makeInactiveStroke();
StrokeFillStyle makeGreySolidFill();
StrokeFillStyle makeGreyPatternStroke(std::uint32_t patternIndex);

// --- Changed copies

// These three work on every record with draw flags.
template <class Style>
Style withoutDrawFlags(Style style, std::uint32_t flags)
{
    style.drawFlags &= ~flags;
    return style;
}
template <class Style>
Style keepOutlineOnly(const Style& style, bool keepBit8)
{
    return withoutDrawFlags(style, keepBit8 ? 0x6C0 : 0x7C0);
}
template <class Style>
Style removeFlags920(const Style& style)
{
    return withoutDrawFlags(style, 0x920);
}
template <class Style>
Style removeFlags360(const Style& style)
{
    return withoutDrawFlags(style, 0x360);
}

StrokeFillStyle markSecondary(StrokeFillStyle style);
StrokeFillStyle clearAuxFlag1(StrokeFillStyle style);
StrokeFillStyle emphasiseKind(StrokeFillStyle style);
StrokeFillStyle setDrawOrderPreview(StrokeFillStyle style, bool front);
StrokeFillStyle setMode(StrokeFillStyle style, std::uint32_t mode);
StrokeFillStyle ghost(const StrokeFillStyle& style, const DisplayState& state, bool active, bool keepOutline,
                      bool withRelated);
StrokeFillStyle ghostUnlessMarked(const StrokeFillStyle& style, const DisplayState& state, bool active);

} // namespace aec
