/*
 * Measures which part of its walls an opening covers and places a door or window body within that
 * thickness. findFaces gathers the widths and both face contours, the constructor splits the
 * placeholder offset into a part inside the thinnest wall and a remainder, and the side of the
 * body is then a parallel of the right face.
 */
#include "model/openings/HolePlaceholder.h"

#include "aecmath/Curves.h"
#include "base/Exceptions.h"
#include "model/openings/Hole.h"
#include "model/openings/HoleContour.h"
#include "model/openings/HoleInfo.h"

namespace aec::drawing {

SPtr<MbContour> offsetContour(const MbContour& contour, double distance)
{
    const std::vector<SPtr<MbContour>> pieces = OffsetContour(contour, distance);
    return pieces.empty() ? nullptr : aecmath::getCombinedContour(*pieces.front());
}

CHolePlaceholder::Faces findFaces(const CHole& hole, const IObjectProvider& provider)
{
    const HoleInfo info = createBaseInfo(hole, provider);
    CHolePlaceholder::Faces faces;
    // The minima start at the largest number so that the first piece replaces them; the maxima
    // start from the zero defaults.
    faces.minLeftThickness = faces.minRightThickness = MB_MAXDOUBLE;
    for (const CHoleSegmentInfo& piece : info) {
        faces.minLeftThickness = std::min(faces.minLeftThickness, piece.commonInfo.leftThickness);
        faces.minRightThickness = std::min(faces.minRightThickness, piece.commonInfo.rightThickness);
        faces.maxLeftThickness = std::max(faces.maxLeftThickness, piece.commonInfo.leftThickness);
        faces.maxRightThickness = std::max(faces.maxRightThickness, piece.commonInfo.rightThickness);
    }
    // One normal serves the whole opening, taken from the chord between its two ends, even when it
    // runs round a corner. This needs at least one piece.
    faces.normal =
        MbDirection(info.front().commonInfo.baseline.beginPoint(), info.back().commonInfo.baseline.endPoint())
            .Perpendicular();

    const CHoleContour contour = createBaseContour(hole, provider);
    if (contour.hasGaps()) {
        // The smaller width is used on both sides, so the contours stay inside all walls. Least
        // widths of 100 and 150 with greatest ones of 120 and 150 give contours at 100 and extras
        // of 20 and 50.
        const double common = std::min(faces.minLeftThickness, faces.minRightThickness);
        const SPtr<MbContour> baseline = hole.getCuttingBaseline();
        faces.left = offsetContour(*baseline, common);
        faces.right = offsetContour(*baseline, -common);
        faces.extraLeftThickness = faces.maxLeftThickness - common;
        faces.extraRightThickness = faces.maxRightThickness - common;
    } else {
        faces.left = contour.getFullLeftSide();
        faces.right = contour.getFullRightSide();
    }
    return faces;
}

CHolePlaceholder::CHolePlaceholder(Faces faces, double placeholderOffset) : m_faces(std::move(faces))
{
    if (!m_faces.left || !m_faces.right)
        AEC_THROW(AecException, L"Offset contour don`t created");
    // With least widths of 100 and 150 the limit is 200: an offset of 250 splits into 200 and 50,
    // one of -30 into 0 and -30.
    const double thinnest = 2 * std::min(m_faces.minLeftThickness, m_faces.minRightThickness);
    m_clampedOffset = std::clamp(placeholderOffset, 0.0, thinnest);
    m_excessOffset = placeholderOffset - m_clampedOffset;
}

SPtr<MbContour> CHolePlaceholder::offsetRightSide(double distance) const
{
    return offsetContour(*m_faces.right, distance);
}

} // namespace aec::drawing
