/*
 * Default measurements for space curves, built on the point and derivative functions: lengths and
 * nearest points are found numerically, and the placement is taken from GetPlaneCurve, so a curve
 * without a plane has none.
 */
#include "kernel/Curve3D.h"

#include "kernel/Numeric.h"

MbVector3D MbCurve3D::Tangent(double t) const
{
    MbVector3D tangent = FirstDer(t);
    tangent.Normalize();
    return tangent;
}

double MbCurve3D::Curvature(double t) const
{
    const MbVector3D first = FirstDer(t);
    const double speed = first.Length();
    // The cross product's length has no sign, since space knows no left turn; zero speed gives 0
    // instead of a division by zero.
    return speed > 0 ? (first | SecondDer(t)).Length() / (speed * speed * speed) : 0;
}

double MbCurve3D::CalculateLength(double t1, double t2) const
{
    return std::abs(numeric::Integrate([this](double t) { return FirstDer(t).Length(); }, t1, t2));
}

bool MbCurve3D::DistanceAlong(double& t, double length, int sense) const
{
    return numeric::WalkAlong(*this, t, sense > 0 ? length : -length);
}

double MbCurve3D::NearPointProjection(const MbCartPoint3D& point, bool) const
{
    return numeric::NearestParameter(*this, GetTMin(), GetTMax(), point, 64);
}

std::optional<MbPlacement3D> MbCurve3D::GetPlacement() const
{
    const auto plane = GetPlaneCurve();
    return plane ? std::optional(plane->placement) : std::nullopt;
}
