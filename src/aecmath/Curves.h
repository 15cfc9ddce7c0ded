#pragma once

#include "aecmath/Element2D.h"
#include "aecmath/Precise.h"
#include "kernel/Curve.h"
#include "kernel/Intersection.h"

#include <utility>
#include <vector>

class MbContour;

// Questions about plane curves that come up wherever walls, stairs, roofs and openings meet. Points, parameters,
// lengths and projections of a single curve are the curve's own business.
namespace aecmath {

// The side to which an opening runs on its wall: with the centre line or against it.
enum eBypassDirection : int
{
    e_Forward = 1,
    e_Backward = -1,
};
constexpr eBypassDirection invertDirection(eBypassDirection direction)
{
    return direction == e_Forward ? e_Backward : e_Forward;
}

// --- Ends

inline MbCartPoint getLimitPoint(const MbCurve& curve, eEndPoints end)
{
    return end == eEndPoints::Begin ? curve.GetStartPoint() : curve.GetEndPoint();
}
inline double getLimitParam(const MbCurve& curve, eEndPoints end)
{
    return end == eEndPoints::Begin ? curve.GetTMin() : curve.GetTMax();
}
inline MbDirection getLimitTangent(const MbCurve& curve, eEndPoints end) // as the curve runs
{
    return curve.GetLimitTangent(end == eEndPoints::Begin ? 1 : 2);
}
inline bool isEndPoint(const CElement2D& element, const MbCartPoint& point, double eps)
{
    return !element.isEmpty() && (element.beginPoint().IsSame(point, eps) || element.endPoint().IsSame(point, eps));
}

// The end of the curve that the point is, or that is nearer to it.
eEndPoints getEndByPoint(const MbCurve& curve, const MbCartPoint& point);

// --- Places on a curve

// Along the curve, never negative.
double distanceBetween2Points(const MbCurve& curve, const MbCartPoint& p, const MbCartPoint& q);

// How far to the left of a curve a point lies; beyond the ends the curve counts as prolonged.
double getOffsetFromCurve(const MbCurve& curve, const MbCartPoint& point);

// Moves a parameter by a length in the given direction (1 or -1, a negative length turns it round) and stops at the end
// of the curve.
double shiftParamOnCurve(const MbCurve& curve, double t, double length, int direction);

// The range of parameters that a curve covers on another one, in the order in which it runs. All of it when both are
// closed.
std::pair<double, double> curveOnCurveProjection(const MbCurve& curve, const MbCurve& base);

// A frame at a place of the curve: X along the tangent, Y to the left.
MbPlacement getCurvePlacement(const MbCurve& curve, double t);

// --- Comparing. Null curves are allowed: two are equal, one is not.

bool areEqualCurves(const MbCurve* a, const MbCurve* b, bool mayBeReversed = false, double eps = defaultTolerance);

// Equal after moving and turning one of them in the plane.
bool areEqualTransformedCurves(const MbCurve* a, const MbCurve* b, double eps = defaultTolerance);

// One could be the parallel of a piece of the other: lines of one direction, arcs of one centre.
bool curvesAreSimilar(const MbCurve& a, const MbCurve& b);

bool isAcuteAngle(const MbVector& a, const MbVector& b);
bool isAcuteAngleWithCurve(const MbVector& direction, const MbCurve& curve, const MbCartPoint& point); // its normal

// The two curves, which share a stretch or nearly do, run the same way there.
bool isSameDirection(const MbCurve& a, const MbCurve& b);

// The angle between two curves as they leave a joint, each from the given end: 0 when they leave side by side, pi when
// one goes on where the other comes from.
double getCurvesAngle(const MbCurve& a, eEndPoints endA, const MbCurve& b, eEndPoints endB);

// --- Meetings. The tolerance is that of what meets: see Precise.h.

// Crossings of two curves prolonged past their ends, a segment to its line and an arc to its circle, ordered along the
// first. None for lines that are parallel, also when only rounding makes them cross.
std::vector<MbCrossPoint> intersectionCurvesContinued(const MbCurve& a, const MbCurve& b);

// Where two elements cross or touch, ends included, ordered along the first. Common stretches give their ends.
std::vector<MbCartPoint> getElement2DIntersections(const CElement2D& a, const CElement2D& b, double eps);

// The stretches that two elements share, as pieces of the first, in its order. Touching in a point is none.
std::vector<CElement2D> getCommonParts(const CElement2D& a, const CElement2D& b, double eps);
bool hasCommonParts(const CElement2D& a, const CElement2D& b, double eps);

// --- New curves

// Prolongs a curve beyond both ends: a line by more than any building measures, an arc to its full circle.
SPtr<MbCurve> createExtendedCurve(const MbCurve& curve);

// A copy in which neighbours that continue one line or one arc are one segment. Segments without length go.
SPtr<MbContour> getCombinedContour(const MbCurve& curve);

// The simple curves of a contour, in order; any other curve is one itself.
std::vector<SPtr<MbCurve>> getSimpleCurves(const MbCurve& curve);

} // namespace aecmath
