/*
 * Unrolls the form of an opening along a contour in plan. An opening with one segment takes its
 * whole form, stretched if the wall is round. Otherwise the cut pieces of the walls are fitted
 * onto the contour one after another, sorted into lower and upper ones, and joined into a closed
 * outline.
 */
#include "model/openings/HolePlaceholderActualForm.h"

#include "aecmath/Curves.h"
#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "kernel/Line.h"
#include "model/openings/Hole.h"
#include "model/openings/HoleInfo.h"

#include <deque>

namespace aec::drawing {

namespace {

// Where the reference contour passes a point of a centre line.
double findParameter(const MbContour& reference, const MbCurve& baseline, const MbCartPoint& point)
{
    // The contour may have several segments similar to the centre line, so the one nearest to the
    // point wins. The result is a parameter of the whole contour, not of that segment.
    double distance = MB_MAXDOUBLE, parameter = 0;
    for (const SPtr<MbCurve>& segment : aecmath::getSimpleCurves(reference))
        if (aecmath::curvesAreSimilar(*segment, baseline)) {
            const MbCartPoint onSegment = segment->PointOn(segment->PointProjection(point));
            if (const double d = onSegment.DistanceToPoint(point); d < distance) {
                distance = d;
                parameter = reference.PointProjection(onSegment);
            }
        }
    if (distance == MB_MAXDOUBLE)
        AEC_THROW(AecException, L"The walls of an opening don't run along the contour");
    return parameter;
}

// Carries a piece of the form from its wall onto the contour.
MbMatrix fitPiece(const CCleanPartInfo& piece, const MbContour& reference)
{
    const MbCurve& baseline = *piece.baseline.curve();
    const double from = findParameter(reference, baseline, piece.baseline.beginPoint()),
                 to = findParameter(reference, baseline, piece.baseline.endPoint());
    MbMatrix fit;
    // The scale has to come before the move, or the start would be stretched too. For a baseline
    // of 1000 whose part of the contour is 1200 long and starts at 500, x = 250 becomes 300 and
    // then 800.
    fit.ScaleX(reference.CalculateLength(from, to) / piece.baseline.length());
    fit.Move({reference.CalculateLength(reference.GetTMin(), from), 0});
    return fit;
}

double getBottom(const MbCurve& curve)
{
    MbRect box;
    curve.AddYourGabaritMtr(box, MbMatrix());
    return box.bottom;
}

// One closed contour of pieces that follow each other, with a line wherever two of them don't meet.
SPtr<MbContour> joinPieces(const std::deque<SPtr<MbContour>>& pieces)
{
    SPtr<MbContour> outline = new MbContour;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        // The index wraps round, so the last piece is joined to the first and the outline closes.
        // A single open piece is closed onto itself.
        const MbContour& next = *pieces[(i + 1) % pieces.size()];
        outline->SegmentsAdd(pieces[i]);
        if (pieces[i]->GetEndPoint() != next.GetStartPoint()) {
            SPtr<MbCurve> line = new MbLineSegment(pieces[i]->GetEndPoint(), next.GetStartPoint());
            // The joining line takes over the name of the curve that it leads to.
            line->SetCurveName(next.GetSegment(0)->GetCurveName());
            outline->SegmentsAdd(std::move(line));
        }
    }
    return outline;
}

} // namespace

SPtr<MbContour> CHolePlaceholderActualForm::getActualForm(const MbContour& reference) const
{
    const HoleInfo info = createBaseInfo(m_hole, m_provider);
    if (info.size() == 1) {
        SPtr<MbContour> form = m_hole.getFormContour();
        // A parallel of a straight baseline is as long as the baseline itself; only that of an arc
        // is longer or shorter.
        if (form && info[0].cleanPartInfo && info[0].cleanPartInfo->baseline.asArc()) {
            MbMatrix stretch;
            stretch.ScaleX(reference.GetMetricLength() / info[0].cleanPartInfo->baseline.length());
            form->Transform(stretch);
        }
        return form;
    }

    // The outline runs along the lower pieces first and comes back along the upper ones.
    std::deque<SPtr<MbContour>> pieces;
    for (const CHoleSegmentInfo& segment : info) {
        // A wall without a straight part adds nothing; joinPieces bridges the place with a line.
        if (!segment.cleanPartInfo || segment.cleanPartInfo->cuttedContour.empty())
            continue;
        const MbMatrix fit = fitPiece(*segment.cleanPartInfo, reference);
        std::vector<SPtr<MbContour>> parts;
        for (const SPtr<MbContour>& part : segment.cleanPartInfo->cuttedContour.getCuttedSegments()) {
            // Fitted as a copy, so that the record of the wall keeps its own coordinates.
            parts.push_back(part->Duplicate());
            parts.back()->Transform(fit);
        }
        if (parts.empty() || parts.size() > 2)
            AEC_THROW(AecException, L"A wall has more than one piece of the opening's form");
        // Afterwards the upper piece is first and the lower one last.
        if (parts.size() == 2 && getBottom(*parts[0]) < getBottom(*parts[1]))
            std::swap(parts[0], parts[1]);
        // Upper pieces go to the front and lower ones to the back, which turns the upper ones
        // round in order. Three walls with two pieces each give U3 U2 U1 L1 L2 L3, a loop once the
        // end meets the beginning. A wall with a single piece adds it at the back only.
        if (parts.size() == 2)
            pieces.push_front(parts[0]);
        pieces.push_back(parts.back());
    }
    return pieces.empty() ? nullptr : joinPieces(pieces);
}

} // namespace aec::drawing
