#pragma once

#include "kernel/PlaneItem.h"

#include <cstdint>
#include <optional>
#include <vector>

// A curve in the plane. It runs from its lowest parameter to its highest. A line segment has the parameters 0..1, an
// arc its angle, a contour 0..n with one unit for each of its n segments.
//
// Parameters outside the range are allowed wherever a parameter is taken: they mean the curve prolonged past its ends
// (a segment along its line, an arc round its circle, an open contour along its end segments), and go on round a closed
// one.
class MbCurve : public MbPlaneItem
{
public:
    SPtr<MbCurve> Duplicate() const { return Clone(); }
    SPtr<MbCurve> InverseDuplicate() const;

    // A tag that the curve keeps through copies, transformations, trims, offsets and region booleans.
    std::uint32_t GetCurveName() const { return m_name; }
    void SetCurveName(std::uint32_t name) { m_name = name; }

    virtual double GetTMin() const = 0;
    virtual double GetTMax() const = 0;
    double GetTMid() const { return (GetTMin() + GetTMax()) / 2; }
    virtual bool IsClosed() const = 0;
    bool IsPeriodic() const { return IsClosed(); }
    double GetPeriod() const { return IsClosed() ? GetTMax() - GetTMin() : 0; }
    double CorrectParameter(double t) const; // into the range, round a closed curve, else to the nearer end

    virtual MbCartPoint PointOn(double t) const = 0;
    virtual MbVector FirstDer(double t) const = 0;
    virtual MbVector SecondDer(double t) const = 0;
    MbDirection Tangent(double t) const { return FirstDer(t); }
    MbDirection Normal(double t) const { return Tangent(t).Perpendicular(); } // to the left
    double Curvature(double t) const;                                         // positive when it turns left

    MbCartPoint GetStartPoint() const { return PointOn(GetTMin()); }
    MbCartPoint GetEndPoint() const { return PointOn(GetTMax()); }
    MbCartPoint GetLimitPoint(int number) const { return number == 1 ? GetStartPoint() : GetEndPoint(); } // 1 or 2
    MbDirection GetLimitTangent(int number) const { return Tangent(number == 1 ? GetTMin() : GetTMax()); }
    MbCartPoint GetMiddlePoint() const; // half way by length

    // Of an arc; nothing and 0 for any other curve.
    std::optional<MbCartPoint> GetCentre() const;
    double GetRadius() const;

    virtual bool IsStraight() const { return false; }
    bool IsDegenerate(double eps = Math::LengthEps) const { return !(GetMetricLength() > eps); }

    double GetMetricLength() const { return CalculateLength(GetTMin(), GetTMax()); }
    virtual double CalculateLength(double t1, double t2) const; // never negative

    // Moves t by a length, towards growing parameters for a positive sense. A negative length goes the other way. False
    // and t as it was for a curve without length.
    virtual bool DistanceAlong(double& t, double length, int sense = 1) const;

    // The parameter of the nearest point, on the curve or on the prolonged curve.
    virtual double PointProjection(const MbCartPoint& point, bool extended = false) const = 0;

    // The nearest point of the curve that sees the given one at a right angle.
    std::optional<double> SmallestPerpendicular(const MbCartPoint& point) const;

    double DistanceToPoint(const MbCartPoint& p) const { return PointOn(PointProjection(p)).DistanceToPoint(p); }
    bool IsPointOn(const MbCartPoint& p, double eps = Math::LengthEps) const { return DistanceToPoint(p) <= eps; }

    // Inside means enclosed, whichever way the curve runs.
    MbeLocation PointLocation(const MbCartPoint& point, double eps = Math::LengthEps) const;

    // Every point of this curve is within the distance of the other.
    bool IsSpaceNear(const MbCurve& other, double distance) const;

    void AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const override;

    // Adds the parameters within the range at which the curve turns back as seen along the direction.
    virtual void FindExtrema(const MbVector&, std::vector<double>&) const {}

    // Reverses the direction.
    virtual void Inverse() = 0;

    // The piece from t1 to t2, along the curve for sense 1 and against it for sense -1; the piece runs from t1 to t2.
    // On a closed curve the two senses give the two complementary pieces, and the way may lead through the seam. Null
    // for a piece without length.
    virtual SPtr<MbCurve> Trimmed(double t1, double t2, int sense = 1) const = 0;

    // The parallel curve, to the left for a positive distance. Null when an arc would shrink to nothing. A contour is
    // offset as a whole, its corners joined; see OffsetContour for one that falls apart.
    virtual SPtr<MbCurve> Offset(double distance) const = 0;

protected:
    MbCurve* Clone() const override = 0;

private:
    std::uint32_t m_name = 0;
};
