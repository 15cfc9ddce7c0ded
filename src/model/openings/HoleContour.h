#pragma once

#include "aecmath/Sides.h"

#include <vector>

namespace aec {

class IObjectProvider;

namespace drawing {

class CHole;

// What an opening covers in plan: a band for each wall that it runs through, each linked to the next.
class CHoleContour
{
public:
    explicit CHoleContour(std::vector<aecmath::CSides> sides) : m_sides(std::move(sides)) {}

    const std::vector<aecmath::CSides>& getSides() const { return m_sides; }

    // One side of the whole opening, from its first band to its last. Where bands don't meet, a line leads over.
    SPtr<MbContour> getFullLeftSide() const;
    SPtr<MbContour> getFullRightSide() const;
    bool hasGaps() const;

    // The outline of all bands together. Null when they cover nothing.
    SPtr<MbContour> getRegionContour() const;

private:
    std::vector<aecmath::CSides> m_sides;
};

// Through the thickness of the walls that carry the opening; and through all walls that it cuts, wider by the extension
// in mm, half of it on each side. Not for an opening that isn't coupled with walls. Throws InvalidArgException for a
// round wall that is too tight for a straight cut.
CHoleContour createBaseContour(const CHole& hole, const IObjectProvider& provider);
CHoleContour createHullContour(const CHole& hole, const IObjectProvider& provider, double extension = 0);

} // namespace drawing
} // namespace aec
