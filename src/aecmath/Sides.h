#pragma once

#include "aecmath/Element2D.h"
#include "aecmath/Precise.h"
#include "kernel/Rect.h"

#include <optional>
#include <span>

class MbLine;
class MbRegion;

namespace aecmath {

// The band that a wall, a flight or an opening covers along a curve. Its outline runs counter-clockwise: the right side
// from begin to end, the end curve, the left side BACK from end to begin, the begin curve. Cross curves are straight
// until the band is linked to others. Copies have curves of their own.
//
// The band of a closed curve is a ring, whose outline runs along a slit at the seam.
class CSides
{
public:
    CSides() = default;
    CSides(const MbCurve& curve, double leftWidth, double rightWidth)
    {
        resetToSimpleContour(curve, leftWidth, rightWidth);
    }
    CSides(const CSides& other);
    CSides(CSides&&) noexcept = default;
    CSides& operator=(const CSides& other);
    CSides& operator=(CSides&&) noexcept = default;

    // The band that covers this region and runs along the curve, within it or beside it; its ends may have any form. No
    // band when the outline hasn't one side on the left and one on the right, both parallel to the curve.
    static CSides fromRegion(const MbRegion& region, const MbCurve& along, double eps = meetingTolerance);

    // Makes the band anew, with square ends. False, and no band, where the curve turns too tightly for the widths. A
    // negative width is taken as it is: the band exists but isn't valid.
    bool resetToSimpleContour(const MbCurve& curve, double leftWidth, double rightWidth);

    bool initialized() const { return m_left && m_right; }
    bool isComplited() const { return initialized() && m_begin && m_end; }
    bool isValid() const; // complete, and covers some area on the proper side

    const SPtr<MbCurve>& getRightCurve() const { return m_right; }
    const SPtr<MbCurve>& getEndCurve() const { return m_end; }
    const SPtr<MbCurve>& getLeftCurve() const { return m_left; }
    const SPtr<MbCurve>& getBeginCurve() const { return m_begin; }

    // The closed outline, null for an incomplete band. Its side segments carry the names of toSimpleName.
    SPtr<MbContour> getContour() const;

    // What the band covers; that of a closed curve has a hole. Null for an incomplete band.
    SPtr<MbRegion> getRegion() const;

    // The name of the left side (part 0) or of the right side (part 1) in the outline.
    static std::uint32_t toSimpleName(int part) { return std::uint32_t(part) + 1; }

    // The parallel of a side (part 0 left, 1 right), moved into the band by a distance. Null where there is none.
    SPtr<MbCurve> getOffsetFromEdge(int part, double distance) const;

    // The parameters of a curve along the band between which the band has its full width: from where the joint at its
    // begin ends to where the one at its end starts. Degenerate when the two overlap.
    MbRect1D getCleanParams(const CElement2D& baseline) const;

    void transform(const MbMatrix& matrix); // mirrored, its left side becomes the right one
    void addYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const;

    friend bool operator==(const CSides& a, const CSides& b);

private:
    friend class CSidesLinker;

    SPtr<MbCurve> m_left;
    SPtr<MbCurve> m_right;
    SPtr<MbCurve> m_begin;
    SPtr<MbCurve> m_end;
};

// Shapes the ends of bands so that they meet without overlap and without gap. An operation that answers false has
// changed nothing.
class CSidesLinker
{
public:
    // A mitre between the ends of two bands that meet at a point. Where one goes straight on from the other, both end
    // square there, with a step when they differ in width. False when they lie on each other or when a side is too
    // short for the joint.
    static bool linkSides(CSides& a, eEndPoints endA, CSides& b, eEndPoints endB, const MbCartPoint& point);

    // The same corner where the first band is the higher one, so that its end is to be seen above the other: it runs on
    // to the far face of that one, which ends on it. A mitre where that isn't possible.
    static bool linkPast(CSides& higher, eEndPoints endOfHigher, CSides& lower, eEndPoints endOfLower,
                         const MbCartPoint& point);

    // A tee: the band ends on the side of the target from which it comes.
    static bool linkToSides(CSides& sides, eEndPoints end, const CSides& target, const MbCartPoint& point);

    // The band ends on two others that are linked with each other at the point.
    static bool linkToSides(CSides& sides, eEndPoints end, const CSides& a, eEndPoints endA, const CSides& b,
                            eEndPoints endB, const MbCartPoint& point);

    // Takes away what others cover at the ends of the band.
    static bool giveWay(CSides& sides, std::span<const SPtr<MbRegion>> others);

    // The band ends on a line.
    static bool linkToLine(CSides& sides, eEndPoints end, const MbLine& line, const MbCartPoint& point);

    // A square end at the point, as if the band were linked to nothing.
    static bool resetSidesEnd(CSides& sides, eEndPoints end, const MbCartPoint& point);

private:
    struct Access;
};

// What a joint takes of a band: the piece between the last full cross-section and the slanted end. Nothing at a square
// end.
class CSidesButt
{
public:
    CSidesButt(const CSides& sides, eEndPoints end) : m_sides(sides), m_end(end) {}

    SPtr<MbContour> getContour() const; // counter-clockwise; empty at a square end

    // The piece of a curve along the band that lies in the joint, up to the end of the curve; and its parameters.
    CElement2D getButtBaseline(const CElement2D& baseline) const;
    MbRect1D getParamsOnBaseline(const CElement2D& baseline) const;

    // How far the joint reaches into the band, measured from its point.
    double getDistanceToExternalLimit(const MbCartPoint& point) const;

    // How far from the joint a point of the band lies; negative in the joint.
    double getDistanceToInternalLimit(const MbCartPoint& point) const;

private:
    CSides m_sides;
    eEndPoints m_end;
};

// Where a curve along a band, prolonged if need be, meets the outline of the band nearest to one of its ends.
std::optional<MbCartPoint> findEndAtSidesContour(const MbCurve& curve, eEndPoints end, const MbContour& contour);

// Trims or prolongs that end to there. A copy of the curve when there is no such place, or nothing would be left.
SPtr<MbCurve> pullCurveToSidesContour(const MbCurve& curve, eEndPoints end, const MbContour& contour);

} // namespace aecmath
