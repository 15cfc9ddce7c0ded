/*
 * Strings the segments of a composite curve together into one plane contour, in the order in which
 * they are listed. Each parent curve is converted on its own, turned when its sense is reversed,
 * and appended unless it has no extent. Only then are the gaps closed, the small ones first and
 * what is left by extra lines, and the finished contour is tested for crossing itself.
 */
#include "convert/import/geometry/IfcCompositeCurveImporter.h"

#include "aecmath/Contours.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcCompositeCurveSegment.h"
#include "kernel/Line.h"

namespace aec::ifc {

namespace {

bool isContinuous(const IfcCompositeCurveSegment& segment)
{
    return required(segment, segment.m_Transition) != IfcTransitionCode::DISCONTINUOUS;
}

SPtr<MbCurve> importSegment(const IfcCompositeCurveSegment& segment, const CIfcMeasureFactorsProvider& factors)
{
    const IfcCurve& parent = required(segment, segment.m_ParentCurve);
    // A trimmed curve skips the contour importer, which would wrap even a single arc in a contour
    // of its own.
    const SPtr<MbCurve> curve = parent.m_entity_enum == IFCTRIMMEDCURVE ? CIfcCurveImporter::convert(parent, factors)
                                                                        : CIfcContourImporter::convert(parent, factors);
    if (segment.m_SameSense == false)
        curve->Inverse();
    return curve;
}

} // namespace

SPtr<MbContour> importCompositeCurve(const IfcCompositeCurve& curve, const CIfcMeasureFactorsProvider& factors)
{
    // A parent curve may be composite again and lead back here, so the guard lives until the
    // return.
    const CIfcNestingGuard guard(curve);
    const auto& segments = curve.m_Segments;
    if (segments.empty())
        IFC_IMPORT_THROW(curve, L"A required attribute is missing");
    const SPtr<MbContour> contour = new MbContour;
    for (const auto& segment : segments) {
        const SPtr<MbCurve> piece = importSegment(*segment, factors);
        // A whole circle among other pieces is an arc from a point to itself: nothing.
        if (piece->IsDegenerate() || (segments.size() > 1 && piece->IsClosed()))
            continue;
        // Files mistake the sense of segments; what fits turned round is turned round.
        if (!contour->AddCurveWithRuledCheck(piece, 1e-3))
            contour->SegmentsAdd(piece);
    }

    // A last segment that doesn't claim to go on can still end where the first one starts; a
    // single segment isn't tested for that.
    const bool closed = isContinuous(*segments.back()) ||
                        (contour->GetSegmentsCount() > 1 &&
                         contour->GetEndPoint().IsSame(contour->GetStartPoint(), aecmath::getGreatestGap(*contour)));
    aecmath::removeContourGaps(*contour, closed);
    for (size_t i = 1; i < contour->GetSegmentsCount(); ++i) { // larger gaps are sides that were left out
        const MbCartPoint from = contour->GetSegment(i - 1)->GetEndPoint(),
                          to = contour->GetSegment(i)->GetStartPoint();
        // The line takes index i and the segment behind it moves up, so i is raised once more to
        // pass both. With a gap before segment 1, the line becomes 1, the old 1 becomes 2, and the
        // loop goes on with 3.
        if (!from.IsSame(to))
            contour->InsertSegment(i++, new MbLineSegment(from, to));
    }
    if (curve.m_SelfIntersect != IfcPPLogicalEnum::True && contour->IsSelfIntersect())
        IFC_IMPORT_THROW(curve, L"Contour build failed! Selfintersect contour.");
    return contour;
}

} // namespace aec::ifc
