#pragma once

#include "aecmath/HoleForms.h"

#include <cstdint>

namespace aec {

// How an opening cuts its walls. Stored in the host's files.
enum class eCuttingMode : std::uint32_t
{
    Straight = 1, // along the chord between the ends of its base, in one wall
    Along = 2,    // along the centre lines of its walls, round corners too
};

// The outline of an opening as seen on the wall. All sizes are in mm and kept whatever the kind; the last two count
// only for arcs and for trapezes, and never as more than the height.
struct CHoleParametricForm
{
    aecmath::ePrimitiveForm kind = aecmath::ePrimitiveForm::Rectangle;
    double height = 0;
    double width = 0;
    double arcHeight = 0;
    double trapezeHeight = 0;

    // Closed, counter-clockwise, from x = 0 to the width and from the bottom up. Null without width or height.
    SPtr<MbContour> createContour(double bottom) const;

    CHoleParametricForm cloneMirrored() const; // left and right exchanged

    // Sizes that the kind doesn't use don't count.
    friend bool operator==(const CHoleParametricForm& a, const CHoleParametricForm& b);
};

struct CHoleParametricRepresentation
{
    CHoleParametricForm form;
    eCuttingMode cuttingMode = eCuttingMode::Straight;

    friend bool operator==(const CHoleParametricRepresentation&, const CHoleParametricRepresentation&) = default;
};

} // namespace aec
