/*
 * Declares the style records handed to a renderer and the functions that make them from a display
 * state. The records are plain values with defaults, and a maker names only the fields it changes.
 * Faces pass through two or three functions, with IPatchVisibility as an optional last say; the
 * other records are made in one or two calls. Numbers for kinds and flags are passed on as they
 * are, without a check.
 */
#pragma once

#include "kernel/Placement3D.h"
#include "kernel/Rect.h"
#include "model/annotation/FormattedText.h"
#include "model/annotation/StrokeStyles.h"

#include <array>

// More records for a host's renderer, as in StrokeStyles.h: markers, faces, points and texts.
namespace aec {

struct ItemPatchKey;

// --- Markers

struct MarkerStyle
{
    // The makers use designated initialisers, which must follow the order of declaration, so
    // moving a field can stop them from compiling. The defaults also define what isDefaultMarker
    // accepts.
    std::uint64_t drawOrder = 0;
    std::uint32_t drawFlags = 0;
    std::uint32_t mode = 0;
    std::uint32_t highlightKind = 0;
    std::uint32_t markerKind = 0;
    // Size and factor start at 1, the second size at 0. makeAmberMarker and makeMutedMarker leave
    // the second size at 0.
    float size = 1;
    float secondSize = 0;
    float factor = 1;
    std::uint32_t color = 0xFF000000;
    bool highlighted = false;
    bool auxFlag = true;
};
bool operator<(const MarkerStyle& a, const MarkerStyle& b); // the size comes before the kind
bool isDefaultMarker(const MarkerStyle& style);             // apart from its flags

// Base for makeSizedMarker and fallback of makeDescribedMarker, so a change to it shows in those
// as well.
MarkerStyle makeStateMarker(const DisplayState& state);
MarkerStyle makeSizedMarker(const DisplayState& state, float size);
MarkerStyle makeAmberMarker();
// The source may be null; it is used during the call only.
MarkerStyle makeDescribedMarker(const DisplayState& state, std::uint32_t id, const IDrawStyleSource* source);
MarkerStyle makeOverlayMarker(const DisplayState& state, std::uint32_t displayMode, float size, std::uint32_t color,
                              float secondSize);
MarkerStyle makeMutedMarker(const DisplayState& state, bool useGrey);
MarkerStyle makeGreyMarker();

// --- Faces, by the item patch of their object

struct FaceStyle
{
    std::uint64_t drawOrder = 0;
    std::uint32_t drawFlags = 0;
    std::uint32_t mode = 0;
    // No maker declared here sets this; it stays 0 unless the caller fills it.
    std::uint32_t faceValue = 0;
    // 0 is both the default and the mark of a hidden face, see makeVisibleItemPatchFace.
    std::uint32_t faceKind = 0;
    bool auxFlagA = true;
    bool auxFlagB = true;
};

// Whether the faces of a patch are seen in a state.
class IPatchVisibility
{
public:
    virtual ~IPatchVisibility() = default;
    // Asked once for each face style that is made, with the same patch and state as the style.
    virtual bool isVisible(std::int32_t patch, const DisplayState& state) const = 0;
};

FaceStyle makeItemPatchFace(std::int32_t patch);
// Works on a copy of the base. The result can be a default style, with kind 0, when no draw flag
// survives the state.
FaceStyle makeStateFace(const FaceStyle& base, const DisplayState& state);
FaceStyle makeItemPatchStateFace(const DisplayState& state, std::int32_t patch);
FaceStyle makeVisibleItemPatchFace(const DisplayState& state, std::int32_t patch, const IPatchVisibility* visibility);
// Unlike makeItemPatchStateFace, takes its flags from the state and knows only the kinds 1 and 2.
FaceStyle makeItemPatchFaceForState(const DisplayState& state, std::int32_t patch);
FaceStyle makeFace(const DisplayState& state);

// Decides in makeItemPatchFace which patches get the reduced flags 0x826.
bool isPatchGroupA(std::int32_t patch); // reinforcement and group B
bool isPatchGroupB(std::int32_t patch);
bool isPatchGroupC(std::int32_t patch);
bool isColumnOrWallKindPatch(const ItemPatchKey& key);
bool isLevelOrWorkplanePatch(std::int32_t patch);

// --- Points

struct PointStyle
{
    std::uint32_t drawFlags = 0;
    std::uint32_t unused = 0;
    std::uint32_t pointSize = 0;
    // True also for a faded state if it is selected.
    bool unfaded = false;
    bool auxFlag = true;
    std::uint32_t highlightKind = 0;
};

PointStyle makePoint(const DisplayState& state);
PointStyle makeThinPoint(const DisplayState& state);
// The only one of the four that sets the highlight kind; points from the others keep 0.
PointStyle makeSizedPoint(const DisplayState& state, std::uint32_t size);
PointStyle makeLargePoint(const DisplayState& state);

// --- Texts

using FontName = std::array<wchar_t, 32>; // ends with zeros
// Cuts longer names to 31 characters to keep room for the closing zero.
FontName copyFontName(const std::wstring& name);

struct TextStyle
{
    std::uint64_t drawOrder = 0;
    std::uint32_t drawFlags = 0;
    std::uint32_t mode = 0;
    std::uint32_t highlightKind = 0;
    FontName fontName{};
    std::uint32_t color = 0xFF000000;
    bool textFlag0 = false;
    bool highlighted = false;
    bool textFlag2 = true;
    bool emphasised = false;
    // Stays 0 in the emphasis and muted texts, so whoever needs a size there has to set it
    // afterwards.
    float size = 0;
    std::uint64_t textOptions = 0;
};

TextStyle makeStateText(const DisplayState& state, double size, const std::wstring& fontName);
TextStyle makeEmphasisText(const DisplayState& state, bool emphasised);
TextStyle makeMutedText(const DisplayState& state, bool useGrey);
TextStyle makeGreyText(float size, std::uint64_t textOptions);

// A block of text at its place.
struct TextBlock
{
    FormattedText text{};
    MbRect bounds{};
    MbMatrix transform{};
    // Not read by makeTextBlockStyleFor, which goes by the bounds and the transform.
    MbPlacement3D placement{};
};

struct TextBlockStyle
{
    std::uint64_t drawOrder = 0;
    std::uint32_t drawFlags = 0;
    std::uint32_t mode = 0;
    std::uint32_t highlightKind = 0;
    MbMatrix transform{};
    // The makers convert to float before storing, so the value is rounded to float precision: 0.1
    // is kept as about 0.1000000015.
    double width = 0; // these two hold floats
    double height = 0;
    float depth = 0;
    bool blockFlag = true;
    bool overlay = false;
    // Empty means that there is no highlight colour; makeTextBlockStyle fills it only for a state
    // with marks.
    std::optional<std::uint32_t> highlightColor{};
};

TextBlockStyle makeTextBlockStyle(const DisplayState& state, double width, double height, const MbMatrix& transform);
TextBlockStyle makeTextBlockStyleFor(const TextBlock& block, const DisplayState& state);
TextBlockStyle makeOverlayTextBlockStyle(const DisplayState& state, std::uint32_t displayMode, double width,
                                         double height, float depth, const MbMatrix& transform, bool overlay);

} // namespace aec
