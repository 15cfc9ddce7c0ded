#pragma once

#include "kernel/Curve.h"
#include "kernel/Placement3D.h"
#include "kernel/SpaceItem.h"

#include <cstdint>
#include <utility>
#include <vector>

// A plane curve and the plane in which it lies.
struct MbPlaneCurve
{
    SPtr<MbCurve> curve;
    MbPlacement3D placement;
};

// A curve in space. Parameters are those of MbCurve, and mean the prolonged curve outside the range.
class MbCurve3D : public MbSpaceItem
{
public:
    SPtr<MbCurve3D> Duplicate() const { return Clone(); }

    virtual MbeSpaceType IsA() const = 0;

    // The same kind and the same geometry, running the same way.
    virtual bool IsSame(const MbCurve3D& other, double accuracy = Math::LengthEps) const = 0;

    // A tag that the curve keeps through copies, transformations and trims.
    std::uint32_t GetCurveName() const { return m_name; }
    void SetCurveName(std::uint32_t name) { m_name = name; }

    virtual double GetTMin() const = 0;
    virtual double GetTMax() const = 0;
    double GetTMid() const { return (GetTMin() + GetTMax()) / 2; }
    virtual bool IsClosed() const = 0;

    virtual MbCartPoint3D PointOn(double t) const = 0;
    virtual MbVector3D FirstDer(double t) const = 0;
    virtual MbVector3D SecondDer(double t) const = 0;
    MbVector3D Tangent(double t) const; // of length 1, or 0 on a curve without length
    double Curvature(double t) const;   // never negative

    MbCartPoint3D GetLimitPoint(int number) const { return PointOn(number == 1 ? GetTMin() : GetTMax()); } // 1 or 2
    MbVector3D GetLimitTangent(int number) const { return Tangent(number == 1 ? GetTMin() : GetTMax()); }

    // True for a chain whose pieces all lie on one line, too.
    virtual bool IsStraight() const { return false; }
    bool IsDegenerate(double eps = Math::metricPrecision) const { return !(GetMetricLength() > eps); }

    double GetMetricLength() const { return CalculateLength(GetTMin(), GetTMax()); }
    virtual double CalculateLength(double t1, double t2) const; // never negative

    // Moves t by a length, towards growing parameters for a positive sense. A negative length goes the other way. False
    // and t as it was for a curve without length.
    virtual bool DistanceAlong(double& t, double length, int sense = 1) const;

    // The parameter of the nearest point, on the curve or on the prolonged curve.
    virtual double NearPointProjection(const MbCartPoint3D& point, bool extended = false) const;

    double DistanceToPoint(const MbCartPoint3D& p) const { return PointOn(NearPointProjection(p)).DistanceToPoint(p); }
    bool IsPointOn(const MbCartPoint3D& p, double eps = Math::metricPrecision) const
    {
        return DistanceToPoint(p) <= eps;
    }

    // The plane of a curve that lies in one, and the curve in that plane with the same parameters. Nothing for a curve
    // in no plane; a straight one has no plane of its own either.
    virtual std::optional<MbPlaneCurve> GetPlaneCurve() const = 0;
    std::optional<MbPlacement3D> GetPlacement() const;

    // The curve as seen along the normal of the placement, in its XY plane. Null when only a point is left of it.
    virtual SPtr<MbCurve> GetProjection(const MbPlacement3D& placement) const = 0;

    // Reverses the direction.
    virtual void Inverse() = 0;

    // As MbCurve::Trimmed.
    virtual SPtr<MbCurve3D> Trimmed(double t1, double t2, int sense = 1) const = 0;

protected:
    MbCurve3D* Clone() const override = 0;

private:
    std::uint32_t m_name = 0;
};

// A plane curve laid into the XY plane of a placement, its names included: a contour gives an MbContour3D.
SPtr<MbCurve3D> MakeCurve3D(const MbCurve& curve, const MbPlacement3D& placement);

// The projection of any smooth curve, followed within 0.001 mm; null when only a point is left.
SPtr<MbCurve> FollowProjection(const MbCurve3D& curve, const MbPlacement3D& placement);

// Where two space curves come nearest: the parameters and the distance there.
struct MbNearestPoints
{
    double t1 = 0;
    double t2 = 0;
    double distance = 0;
};

// Each curve may be taken prolonged. Parallel lines answer with any of their nearest pairs. Nothing for a curve without
// points.
std::optional<MbNearestPoints> NearestPoints(const MbCurve3D& first, bool extended1, const MbCurve3D& second,
                                             bool extended2);

// The places where two space curves come within eps of each other, as parameters of both, in ascending order on the
// first. Curves that run on top of each other don't meet.
std::vector<std::pair<double, double>> CurveCurveIntersection(const MbCurve3D& first, const MbCurve3D& second,
                                                              double eps = Math::metricRegion);
