#pragma once

#include "model/reinforcement/RebarBaselineData.h"

class MbContour3D;

// The bent axis of a bar, a pipe or a duct: the segments of a baseline, each led past its vertices at their axis
// offsets, with a round bend at every joint.
namespace aec {

// The direction is the normal of the plane in which the bar is bent; a vertex with a positive axis offset has the axis
// on the side of (way x direction). The zero vector stands for the plane of the baseline itself, and positive offsets
// then lead to the inner side of its first bend.
//
// Every piece has as curve name the index of the segment that it comes from, and a bend that of the segment before it;
// degenerate segments are left out and don't count. A lone segment comes as it is. Where a bend doesn't fit, the joint
// stays sharp, or a straight piece closes the gap. An empty baseline gives an empty contour, one of degenerate segments
// null.
SPtr<MbContour3D> makeRebarFilletContour(const CRebarBaselineData& baseline, double diameter,
                                         const MbVector3D& direction = {});

// The normal of the first segments that lie in a plane; straight up for a straight bar.
MbVector3D rebarPlaneNormal(const CRebarBaselineData& baseline);

// The steps on the way. The first gives one segment at its axis offsets, which grow by the extra offset to either side,
// or null. The second takes the curves with the segments from which they come.
SPtr<MbCurve3D> makeRebarSegmentCurve(const RebarSegment& segment, double extraOffset, const MbVector3D& direction,
                                      const MbCurve3D* previous);
SPtr<MbContour3D> joinRebarCurvesWithFillets(const std::vector<SPtr<MbCurve3D>>& curves,
                                             const std::vector<RebarSegment>& segments, double barRadius);

} // namespace aec
