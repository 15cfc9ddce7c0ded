#pragma once

#include "kernel/Contour.h"
#include "kernel/Placement3D.h"

namespace aec {

class IObjectProvider;

namespace drawing {

class CHole;

// Where the body of a door or a window stands in the thickness of its walls. All of it lies in plan, in the coordinates
// of the level; contours run as the opening does.
//
// The placeholder offset of the opening counts from its right face. What lies outside of the thinnest wall is the
// excess: the body is laid out at the face and then moved out of the wall.
class CHolePlaceholder
{
public:
    // What an opening covers of its walls. The widths are those from the cutting baseline to both faces.
    struct Faces
    {
        SPtr<MbContour> left, right;
        double minLeftThickness = 0, minRightThickness = 0;
        double maxLeftThickness = 0, maxRightThickness = 0;
        // How far the walls reach beyond the contours, which lie within all of them when these don't meet.
        double extraLeftThickness = 0, extraRightThickness = 0;
        MbVector normal; // across the walls, to the left
    };

    // Throws an AecException without both contours.
    CHolePlaceholder(Faces faces, double placeholderOffset);

    const Faces& getFaces() const { return m_faces; }
    double getClampedOffset() const { return m_clampedOffset; }
    double getExcessOffset() const { return m_excessOffset; }
    MbVector getExcessShift() const { return m_faces.normal * m_excessOffset; }

    // The side of the body that is nearer to the right face, before the excess. Null when a round wall is too tight.
    SPtr<MbContour> getNearFaceContour() const { return offsetRightSide(m_clampedOffset); }

protected:
    SPtr<MbContour> offsetRightSide(double distance) const;

private:
    Faces m_faces;
    double m_clampedOffset, m_excessOffset;
};

// Not for an opening that isn't coupled with walls. Where a round wall is too tight for it a contour is missing, or it
// throws an AecException.
CHolePlaceholder::Faces findFaces(const CHole& hole, const IObjectProvider& provider);

// A parallel of a contour as one piece, or null.
SPtr<MbContour> offsetContour(const MbContour& contour, double distance);

} // namespace drawing
} // namespace aec
