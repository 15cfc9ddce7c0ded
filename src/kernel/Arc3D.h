#pragma once

#include "kernel/Arc.h"
#include "kernel/Curve3D.h"

// A circle or an ellipse in space, whole or a piece of it. It stands in an orthonormal, right-handed frame and always
// runs counter-clockwise about the frame's Z axis, so that its parameter is the angle from the frame's X axis; an arc
// that is reversed turns its frame over.
class MbArc3D final : public MbCurve3D
{
public:
    // The plane arc set into the XY plane of the placement.
    MbArc3D(const MbArc& arc, const MbPlacement3D& placement);

    // From angle 0 to the given one, radius A along the placement's X axis and B along Y.
    MbArc3D(const MbPlacement3D& placement, double radiusA, double radiusB, double angle);

    // About the centre, by the right-hand rule round the normal for sense 1 and against it for -1; a full circle for 0
    // or when both points are the same.
    MbArc3D(const MbCartPoint3D& centre, const MbCartPoint3D& from, const MbCartPoint3D& to, const MbVector3D& normal,
            int sense);

    // From the first point through the second to the third; or the whole circle through them, from the first point on.
    // Null for points on one line.
    static SPtr<MbArc3D> Create(const MbCartPoint3D& p1, const MbCartPoint3D& p2, const MbCartPoint3D& p3,
                                bool closed = false);

    SPtr<MbArc3D> Duplicate() const { return Clone(); }

    const MbCartPoint3D& GetCentre() const { return m_placement.GetOrigin(); }
    double GetRadius() const { return m_radiusA; } // of a circular arc
    double GetRadiusA() const { return m_radiusA; }
    double GetRadiusB() const { return m_radiusB; }
    bool IsCircle(double eps = METRIC_PRECISION) const { return std::abs(m_radiusA - m_radiusB) <= eps; }
    const MbPlacement3D& GetPlacement() const { return m_placement; }
    double GetTrim1() const { return m_trim1; } // the angles at both ends; the second is the greater
    double GetTrim2() const { return m_trim2; }
    double GetAngle() const { return m_trim2 - m_trim1; } // above 0 and up to 2 pi

    MbeSpaceType IsA() const override { return st_Arc3D; }
    void Transform(const MbMatrix3D& matrix) override;
    bool IsSame(const MbCurve3D& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;
    double GetTMin() const override { return m_trim1; }
    double GetTMax() const override { return m_trim2; }
    bool IsClosed() const override;
    MbCartPoint3D PointOn(double t) const override;
    MbVector3D FirstDer(double t) const override;
    MbVector3D SecondDer(double t) const override;
    double CalculateLength(double t1, double t2) const override;
    bool DistanceAlong(double& t, double length, int sense = 1) const override;
    double NearPointProjection(const MbCartPoint3D& point, bool extended = false) const override;
    std::optional<MbPlaneCurve> GetPlaneCurve() const override;
    SPtr<MbCurve> GetProjection(const MbPlacement3D& placement) const override;
    void Inverse() override;
    SPtr<MbCurve3D> Trimmed(double t1, double t2, int sense = 1) const override;

protected:
    MbArc3D* Clone() const override { return new MbArc3D(*this); }

private:
    // The arc in the placement's XY plane, with the same parameters.
    MbArc ToPlane() const { return {m_radiusA, m_radiusB, MbPlacement(), m_trim1, m_trim2, 1}; }

    MbPlacement3D m_placement;
    double m_radiusA = 0;
    double m_radiusB = 0;
    double m_trim1 = 0;
    double m_trim2 = 0;
};
