#pragma once

#include "kernel/Contour.h"

#include <cstdint>
#include <vector>

// The outlines of openings as one sees them on the wall: x runs along the wall from the start of the opening, y is the
// height.
namespace aecmath {

// --- Forms. Each is closed and counter-clockwise and fills a box from (0, bottom) to (width, bottom + height).
// Segments are named 1 at the bottom, 2 on the right, 3 on top and 4 on the left. Null when width or height isn't above
// 0.

SPtr<MbContour> createRectContour(double width, double height, double bottom);
SPtr<MbContour> createEllipticalContour(double width, double height, double bottom); // without names

// An arc over the whole width that rises by `arcHeight`.
SPtr<MbContour> createArcContour(double width, double height, double arcHeight, double bottom);

// The left or the right half of such an arc: the left one rises from the left edge to its crown on the right edge.
SPtr<MbContour> createSemiArcContour(double width, double height, double arcHeight, double bottom, bool left);

// A gable that rises by `trapezeHeight` to the middle. It has two segments on top.
SPtr<MbContour> createTrapezeContour(double width, double height, double trapezeHeight, double bottom);

// The left or the right half of a gable: the left one rises from the left edge to the right one.
SPtr<MbContour> createHalfTrapezeContour(double width, double height, double trapezeHeight, double bottom, bool left);

// --- Recognising a form

enum class ePrimitiveForm : std::uint32_t
{
    Rectangle = 1,
    Ellipse = 2,
    Arc = 3,
    LeftHalfArc = 4,
    RightHalfArc = 5,
    Trapeze = 6,
    LeftTrapeze = 7,
    RightTrapeze = 8,
};

struct FormAnalysisResult
{
    ePrimitiveForm kind;
    double angle;     // of the form's x axis, 0..2 pi; its up is (-sin, cos)
    double parameter; // arc height or trapeze height, in mm
};

// All the ways in which a closed contour is one of the forms above, turned: every angle at which it stands on one of
// its sides, the smallest first. Whatever is a rectangle is nothing else. Empty when it has none of the forms.
std::vector<FormAnalysisResult> tryToFindPrimitiveForm(const MbContour& contour);

// --- Cutting a form by verticals

// A piece of a closed outline between two verticals, or a whole outline that nothing has cut.
class CCuttedContour
{
public:
    CCuttedContour() = default; // empty
    explicit CCuttedContour(const SPtr<MbContour>& contour);
    CCuttedContour(SPtr<MbContour> contour, std::vector<SPtr<MbContour>> cuttedSegments)
        : m_contour(std::move(contour)), m_segments(std::move(cuttedSegments))
    {}

    bool empty() const { return !m_contour; }
    const SPtr<MbContour>& getContour() const { return m_contour; }

    // The open pieces of the original outline, without the cuts; a whole outline is one piece.
    const std::vector<SPtr<MbContour>>& getCuttedSegments() const { return m_segments; }

    void move(const MbVector& v);

private:
    // Never changed in place, so that copies can share them.
    SPtr<MbContour> m_contour;
    std::vector<SPtr<MbContour>> m_segments;
};

// The part of a closed contour between the verticals x0 and x1, moved to begin at x = 0 if asked to. Empty when nothing
// lies there. Of several parts the largest counts.
CCuttedContour verticallyCutContourPart(const MbContour& contour, double x0, double x1, bool startAtZero);

// From the lowest to the highest point of a closed contour on a vertical; degenerate where it has none.
MbRect1D verticallyLinePartInContour(const MbContour& contour, double x);

} // namespace aecmath
