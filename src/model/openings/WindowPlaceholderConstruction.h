#pragma once

#include "aecmath/Element2D.h"
#include "model/openings/HolePlaceholder.h"

#include <optional>

namespace aec::drawing {

class CWindow;

// Where the lining of a window stands, and the sills before and behind it. The lining begins at the near face; its
// depth is that of the style, 0 when the style gives none. The outward sill lies at the right face of the wall, the
// inner one at the left.
class CWindowPlaceholderConstruction : public CHolePlaceholder
{
public:
    CWindowPlaceholderConstruction(std::optional<double> liningDepth, const CWindow& window,
                                   const IObjectProvider& provider);
    // In a plain piece of wall.
    CWindowPlaceholderConstruction(std::optional<double> liningDepth, const aecmath::CElement2D& wallBaseline,
                                   double wallThickness, double placeholderOffset);

    // The middle line of the lining, before and after the excess. Null as for the near face.
    SPtr<MbContour> getOffsetContour() const { return offsetRightSide(getClampedOffset() + m_liningDepth / 2); }
    SPtr<MbContour> getShiftedOffsetContour() const;

    // At the start of the near face, X along the window, with the lower edge of the opening at z.
    MbPlacement3D makeLiningPlacement(double z) const;

    bool isLiningProtruding() const; // out of the thinnest wall

    // From the lining to the outer edge of a sill.
    double getInnerSillWidth() const { return getInnerSillReach() + c_innerOverhang; }
    double getOutwardSillLength() const;

    struct SillContours
    {
        SPtr<MbContour> full, crease; // the inner sill, and the strip along its edge that is bent down
    };
    // Nothing where a round wall leaves no room.
    std::optional<SillContours> getSillContours() const;
    static constexpr double getSillCreaseWidth() { return 20; }

    // The edge at which the outward sill begins, as a whole and only its longest piece.
    SPtr<MbContour> getFullOutwardSillBaseline() const;
    SPtr<MbContour> getOutwardSillLongestSegment() const;
    // Its cross-section: x from the lining, negative outwards, y upwards.
    SPtr<MbContour> getOutwardSillProfile() const;

private:
    static constexpr double c_innerOverhang = 100;

    double getLiningFar() const { return getClampedOffset() + m_liningDepth; }
    double getInnerSillReach() const;
    void correctForRoundWall(const CWindow& window, const IObjectProvider& provider);

    double m_liningDepth;
    double m_outwardSillExtra = 40; // beyond the right face
    double m_innerSillExtra = 0;
};

} // namespace aec::drawing
