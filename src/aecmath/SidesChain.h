#pragma once

#include "aecmath/Sides.h"

#include <vector>

namespace aecmath {

// Where a line lies across a flight of the given width. Positions are measured from the middle, positive to the left.
struct LinePositionInObject
{
    double position = 0;
    double width = 0;
};

// One segment of a chain: its band, and lines along it.
class CSidesChainItem
{
public:
    // The outline as an element. Its segments CSides::toSimpleName(0) and (1) are the left side, which runs back, and
    // the right side. Empty when the segment turns too tightly for its width.
    CElement2D getContour() const;

    // The line at a position: 0, the middle line, or one that was asked for with CSidesChain::addLine.
    const CElement2D& getLine(double position) const;

    const CSides& getSides() const { return m_sides; }

private:
    friend class CSidesChain;

    struct Line
    {
        double position;
        CElement2D element;
    };

    CSides m_sides;
    std::vector<Line> m_lines;
};

// The bands along a baseline of several segments, as stairs have them: one after another, joined at the corners.
class CSidesChain
{
public:
    // The position is that of the baseline itself.
    CSidesChain(const CElement2D& baseline, const LinePositionInObject& position);

    bool initialized() const { return !m_items.empty(); } // there is a baseline
    bool areAllSegmentsInitialized() const;               // and each of its segments has a middle line and a band

    // Asks for one more line at a position. Before link.
    void addLine(double position);

    // Joins neighbouring bands and lines, so that they meet at the corners.
    void link();

    const std::vector<CSidesChainItem>& getSegments() const { return m_items; }

    // For each segment: its band is joined to that of the next. The last one's isn't.
    const std::vector<bool>& getLinkState() const { return m_linked; }

    // The length of the line at a position over all segments.
    double getLineLength(double position) const;

private:
    std::vector<CSidesChainItem> m_items;
    std::vector<bool> m_linked;
};

} // namespace aecmath
