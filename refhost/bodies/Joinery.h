#pragma once

#include "hostapi/IShapeGeometrySource.h"
#include "kernel/Color.h"
#include "kernel/Contour.h"
#include "kernel/Placement3D.h"
#include "model/openings/HoleRepresentation.h"

class MbSolid;

namespace aec::drawing {
class CHole;
}

namespace refhost {

inline constexpr MbColor c_glass(200, 225, 235, 190);

// Brings bodies from the level into the coordinates of a placement on it.
void moveInto(const MbPlacement3D& place, aec::PlaceholderGeometry& geometry);

// Boards and frames that stand in an opening, along a line in plan. Their outlines are drawn as one sees the opening: x
// from 0 to its width, y from the level up. How deep they stand counts from the line to its left, in mm.
class Joinery
{
public:
    using Outlines = std::vector<SPtr<MbContour>>;

    Joinery(const aec::drawing::CHole& hole, SPtr<const MbContour> line);

    // The outline of the opening, made smaller on all sides but the lower one, and there.
    SPtr<MbContour> makeOutline(double inset, double lowerInset) const;
    // A part of it, in fractions of the opening's width and height, within another outline.
    SPtr<MbContour> makePart(const MbRect& part, const MbContour& within) const;

    // What the others leave of some outlines.
    static Outlines subtract(const Outlines& from, const Outlines& others);

    // These add nothing where there is no room. Holes may be null, which cut nothing.
    void addBoard(std::vector<SPtr<const MbSolid>>& solids, const SPtr<MbContour>& outline, double from, double to,
                  std::optional<MbColor> color = {}) const;
    void addFrame(std::vector<SPtr<const MbSolid>>& solids, const SPtr<MbContour>& outer, const Outlines& holes,
                  double from, double to, std::optional<MbColor> color = {}) const;

private:
    SPtr<MbSolid> makeBoard(const MbContour& outline, double from, double to,
                            std::span<const SPtr<MbContour>> holes = {}) const;

    aec::CHoleParametricForm m_form;
    double m_bottom;
    SPtr<const MbContour> m_line;
};

} // namespace refhost
