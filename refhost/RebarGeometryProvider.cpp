/*
 * Turns curves and segments into bar baselines, and baselines back into curves. A placed baseline
 * is a list of segments with a matrix that puts it in space. A full circle gets the matrix of its
 * arc; other curves are split into segments and pass through makeBaselineFromSegments, which
 * leaves the matrix at its default.
 */
#include "refhost/RebarGeometryProvider.h"

#include "kernel/Arc3D.h"
#include "kernel/Contour3D.h"
#include "model/reinforcement/RebarFilletContour.h"

namespace refhost {

using namespace aec;

PlacedRebarBaseline RebarGeometryProvider::makeBaselineFromCurve(const MbCurve3D& curve, bool flag) const
{
    // A ring stands in its own plane.
    const auto* contour = dynamic_cast<const MbContour3D*>(&curve);
    // Unwraps a contour of one segment, so that a circle is recognised with or without a contour
    // around it.
    const MbCurve3D& only = contour && contour->GetSegmentsCount() == 1 ? *contour->GetSegment(0) : curve;
    if (const auto* arc = dynamic_cast<const MbArc3D*>(&only); arc && arc->IsClosed()) {
        const double radius = arc->GetRadius();
        CRebarBaselineData ring;
        // A ring is one segment from the rim to the centre: radius 100 gives (100, 0, 0) and (0,
        // 0, 0) in the plane of the arc.
        ring.append(RebarSegment(RebarVertex{{radius, 0, 0}}, RebarVertex{{0, 0, 0}}, false));
        return {std::make_shared<CRebarBaselineData>(std::move(ring)), arc->GetPlacement().GetMatrixFrom()};
    }
    CRebarBaselineData segments;
    segments.appendCurve(&curve);
    return makeBaselineFromSegments(segments, flag);
}

// Drops segments without extent. If none is left, the baseline is empty but not null.
PlacedRebarBaseline RebarGeometryProvider::makeBaselineFromSegments(const CRebarBaselineData& segments, bool) const
{
    auto baseline = std::make_shared<CRebarBaselineData>();
    for (const RebarSegment& segment : segments)
        if (!segment.isDegenerate())
            baseline->append(segment);
    return {baseline, {}};
}

SPtr<MbCurve3D> RebarGeometryProvider::makeCurve(const std::shared_ptr<const CRebarBaselineData>& baseline) const
{
    return baseline->toContour();
}

SPtr<MbCurve3D> RebarGeometryProvider::makeFilletCurve(const std::shared_ptr<const CRebarBaselineData>& baseline,
                                                       double diameter) const
{
    const SPtr<MbContour3D> contour = makeRebarFilletContour(*baseline, diameter);
    // An empty contour becomes null too, so callers have one case to test.
    return contour && contour->GetSegmentsCount() > 0 ? contour : nullptr;
}

} // namespace refhost
