/*
 * Gathers what the body of a door or window looks like into a descriptor that can be compared.
 * Both createDescriptor overloads get the baseline from their placeholder construction, let
 * describe fill in what doors and windows have in common, and then set the sizes, which differ in
 * meaning between the two. isSame decides whether two bodies can be shared.
 */
#include "model/openings/PlaceholderDescriptor.h"

#include "aecmath/Curves.h"
#include "base/Exceptions.h"
#include "model/openings/Door.h"
#include "model/openings/DoorPlaceholderConstruction.h"
#include "model/openings/HoleInfo.h"
#include "model/openings/Window.h"
#include "model/openings/WindowPlaceholderConstruction.h"
#include "model/storage/IObjectProvider.h"

namespace aec::drawing {

template <class Style>
bool PlaceholderDescriptor<Style>::isSame(const PlaceholderDescriptor& other) const
{
    // Lengths are compared with the metric tolerance, and the curves apart from where they lie.
    // Lists of sizes of different length are unequal, so a door through one wall never matches one
    // through two.
    return style == other.style && color == other.color && openingSide == other.openingSide &&
           isPhantom == other.isPhantom && aecmath::MetricPrecise::equal(placeholderOffset, other.placeholderOffset) &&
           std::equal(sizes.begin(), sizes.end(), other.sizes.begin(), other.sizes.end(),
                      aecmath::MetricPrecise::equal) &&
           aecmath::areEqualTransformedCurves(baseline.get(), other.baseline.get()) &&
           aecmath::areEqualTransformedCurves(form.get(), other.form.get());
}

// The body of isSame is in this source, so each style that is compared needs its instance here.
template struct PlaceholderDescriptor<CDoorStyleDesc>;
template struct PlaceholderDescriptor<CWindowStyleDesc>;

namespace {

constexpr std::uint32_t c_black = 0xFF000000;

template <class Style>
PlaceholderDescriptor<Style> describe(const CHole& hole, const Style& style, const IObjectProvider& provider,
                                      const IAecStyleSource& styles, SPtr<const MbContour> baseline)
{
    // Checked first because the table reads the baseline's length without a test for null.
    if (!baseline)
        AEC_THROW(MathException, L"Can not create descriptor without frame baseline.");
    // The sizes stay empty for the caller to fill.
    return {.style = style,
            .color = getPlaceholderColor(style.materialId, styles, c_black),
            .form = hole.getFormContour(),
            .baseline = std::move(baseline),
            .placeholderOffset = hole.getPlaceholderOffset(),
            .openingSide = hole.getOpeningSide(),
            .isPhantom = provider.isPhantom(hole.getId()),
            .sizes = {}};
}

} // namespace

CDoorPlaceholderDescriptor createDescriptor(const CDoor& door, const CDoorStyleDesc& style,
                                            const IObjectProvider& provider, const IAecStyleSource& styles)
{
    auto descriptor =
        describe(door, style, provider, styles, CDoorPlaceholderConstruction(door, provider).getNearFaceContour());
    // One entry for each piece of the base, in order: a door that runs from a wall of 200 into one
    // of 300 gets 200, 300.
    for (const CHoleSegmentInfo& piece : createBaseInfo(door, provider))
        descriptor.sizes.push_back(piece.commonInfo.leftThickness + piece.commonInfo.rightThickness);
    return descriptor;
}

CWindowPlaceholderDescriptor createDescriptor(const CWindow& window, const CWindowStyleDesc& style,
                                              const IObjectProvider& provider, const IAecStyleSource& styles)
{
    const CWindowPlaceholderConstruction construction(style.liningDepth, window, provider);
    auto descriptor = describe(window, style, provider, styles, construction.getOffsetContour());
    // Both entries are kept even without a sill, so that an inner sill is never compared with an
    // outer one.
    descriptor.sizes = {window.getFirstPlaceholderFlag() ? construction.getInnerSillWidth() : 0,
                        window.getSecondPlaceholderFlag() ? construction.getOutwardSillLength() : 0};
    return descriptor;
}

} // namespace aec::drawing
