#pragma once

#include "kernel/Curve.h"
#include "kernel/Placement.h"

// A circle or an ellipse, whole or a piece of it.
//
// The arc stands in a frame that is always orthonormal and right-handed: its radii lie along the frame's axes, its ends
// are angles (eccentric ones, for an ellipse) from the frame's X axis. An arc given in a left-handed, scaled or skew
// frame is turned into such a one when it is made or transformed. The curve's parameter is the angle for an arc that
// runs counter-clockwise (sense 1), and the negative angle for one that runs clockwise (sense -1).
class MbArc final : public MbCurve
{
public:
    // Full circles and a full ellipse, counter-clockwise. In a left-handed placement the ellipse runs clockwise.
    explicit MbArc(double radius) : MbArc(MbCartPoint(), radius) {}
    MbArc(const MbCartPoint& centre, double radius);
    MbArc(double radiusA, double radiusB, const MbPlacement& placement);

    // From one angle to another, sense 1 counter-clockwise and -1 clockwise as the placement sees it.
    MbArc(const MbCartPoint& centre, double radius, double angle1, double angle2, int sense);
    MbArc(double radiusA, double radiusB, const MbPlacement& placement, double angle1, double angle2, int sense);

    // From one point to another about a centre; one point twice gives a full circle. The first point fixes the radius,
    // unless it is given.
    MbArc(const MbCartPoint& centre, const MbCartPoint& from, const MbCartPoint& to, int sense);
    MbArc(const MbCartPoint& centre, double radius, const MbCartPoint& from, const MbCartPoint& to, int sense);

    SPtr<MbArc> Duplicate() const { return Clone(); }

    const MbCartPoint& GetCentre() const { return m_centre; }
    double GetRadius() const { return m_radiusA; } // of a circular arc
    double GetRadiusA() const { return m_radiusA; }
    double GetRadiusB() const { return m_radiusB; }
    bool IsCircle(double eps = METRIC_PRECISION) const { return std::abs(m_radiusA - m_radiusB) <= eps; }

    MbPlacement GetPlacement() const { return MbPlacement(m_centre, m_axisX); }
    double GetMajorAxisAngle() const { return m_axisX.DirectionAngle(); } // of the axis on which radius A lies

    double GetTrim1() const { return m_trim1; } // the angle at the start
    double GetTrim2() const { return m_trim1 + m_sense * m_sweep; }
    double GetAngle() const { return m_sweep; } // what the arc covers, above 0 and up to 2 pi
    int GetSense() const { return m_sense; }
    bool IsClockwise() const { return m_sense < 0; }

    MbePlaneType IsA() const override { return pt_Arc; }
    void Transform(const MbMatrix& matrix) override;
    bool IsSame(const MbPlaneItem& other, double accuracy = Math::LengthEps) const override;
    void FindExtrema(const MbVector& direction, std::vector<double>& params) const override;
    double GetTMin() const override { return m_sense * m_trim1; }
    double GetTMax() const override { return m_sense * m_trim1 + m_sweep; }
    bool IsClosed() const override;
    MbCartPoint PointOn(double t) const override;
    MbVector FirstDer(double t) const override;
    MbVector SecondDer(double t) const override;
    double CalculateLength(double t1, double t2) const override;
    bool DistanceAlong(double& t, double length, int sense = 1) const override;
    double PointProjection(const MbCartPoint& point, bool extended = false) const override;
    void Inverse() override;
    SPtr<MbCurve> Trimmed(double t1, double t2, int sense = 1) const override;
    SPtr<MbCurve> Offset(double distance) const override;

protected:
    MbArc* Clone() const override { return new MbArc(*this); }

private:
    // The ellipse centre + u cos(angle) + v sin(angle), whose radii u and v need be neither equal nor at a right angle.
    void Init(MbVector u, MbVector v, double angle1, double sweep, int sense);

    MbCartPoint m_centre;
    MbDirection m_axisX;
    double m_radiusA = 0;
    double m_radiusB = 0;
    double m_trim1 = 0;
    double m_sweep = 0;
    int m_sense = 1;
};
