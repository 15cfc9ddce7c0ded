/*
 * The straight curves in space, a line kept as an axis and a segment kept as two ends, behind the
 * common interface for space curves. The line measures its parameter in length, while the segment
 * spreads 0 to 1 over its whole extent, so parameters can't be passed from one to the other.
 * Trimming leads from the line to a segment, and projecting leads from either to a plane curve, or
 * to null where that would be a mere point.
 */
#pragma once

#include "kernel/Curve3D.h"

// An unbounded line; the parameter is the distance from its origin.
class MbLine3D final : public MbCurve3D
{
public:
    MbLine3D(const MbCartPoint3D& point, const MbVector3D& direction) : m_axis(point, direction) {}

    // Clone returns the concrete type, so the copy needs no cast; the pointer takes over the new
    // object.
    SPtr<MbLine3D> Duplicate() const { return Clone(); }

    const MbCartPoint3D& GetOrigin() const { return m_axis.origin; }
    const MbVector3D& GetDirection() const { return m_axis.direction; }

    MbeSpaceType IsA() const override { return st_Line3D; }
    void Transform(const MbMatrix3D& matrix) override;
    bool IsSame(const MbCurve3D& other, double accuracy = Math::LengthEps) const override;
    // An unbounded line adds nothing, so a box gathered from lines alone stays as it was passed
    // in.
    void AddYourGabaritMtr(MbCube&, const MbMatrix3D&) const override {}
    double GetTMin() const override { return -MB_MAXDOUBLE; }
    double GetTMax() const override { return MB_MAXDOUBLE; }
    bool IsClosed() const override { return false; }
    bool IsStraight() const override { return true; }
    MbCartPoint3D PointOn(double t) const override { return m_axis.origin + m_axis.direction * t; }
    MbVector3D FirstDer(double) const override { return m_axis.direction; }
    MbVector3D SecondDer(double) const override { return {}; }
    double CalculateLength(double t1, double t2) const override { return std::abs(t2 - t1); }
    // Can't fail, as there is no end to run past. A sense of 0 counts as backwards, and a negative
    // length turns the way round.
    bool DistanceAlong(double& t, double length, int sense = 1) const override
    {
        t += sense > 0 ? length : -length;
        return true;
    }
    double NearPointProjection(const MbCartPoint3D& p, bool = true) const override
    {
        return (p - m_axis.origin) * m_axis.direction;
    }
    // A straight curve lies in countless planes, so there is no single one to name.
    std::optional<MbPlaneCurve> GetPlaneCurve() const override { return std::nullopt; }
    SPtr<MbCurve> GetProjection(const MbPlacement3D& placement) const override;
    // Only the direction turns; the point at t moves to -t, and the origin keeps parameter 0.
    void Inverse() override { m_axis.direction = -m_axis.direction; }
    SPtr<MbCurve3D> Trimmed(double t1, double t2, int sense = 1) const override; // a line segment

protected:
    MbLine3D* Clone() const override { return new MbLine3D(*this); }

private:
    // The direction must have length 1: PointOn, CalculateLength and NearPointProjection all take
    // the parameter for a distance and never divide by its length.
    MbAxis3D m_axis;
};

// A straight piece; the parameter runs from 0 to 1. It may have no length.
class MbLineSegment3D final : public MbCurve3D
{
public:
    MbLineSegment3D(const MbCartPoint3D& from, const MbCartPoint3D& to) : m_point1(from), m_point2(to) {}
    // `class` declares the plane segment on the spot, so this header doesn't have to include its
    // definition.
    MbLineSegment3D(const class MbLineSegment& segment, const MbPlacement3D& placement);

    SPtr<MbLineSegment3D> Duplicate() const { return Clone(); }

    const MbCartPoint3D& GetPoint1() const { return m_point1; }
    const MbCartPoint3D& GetPoint2() const { return m_point2; }
    MbCartPoint3D GetCentre() const { return (m_point1 + m_point2) * 0.5; }

    MbeSpaceType IsA() const override { return st_LineSegment3D; }
    void Transform(const MbMatrix3D& matrix) override;
    bool IsSame(const MbCurve3D& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;
    double GetTMin() const override { return 0; }
    double GetTMax() const override { return 1; }
    bool IsClosed() const override { return false; }
    bool IsStraight() const override { return true; }
    MbCartPoint3D PointOn(double t) const override;
    // As long as the segment itself, and zero when both ends coincide; divide by its length only
    // after checking that.
    MbVector3D FirstDer(double) const override { return m_point2 - m_point1; }
    MbVector3D SecondDer(double) const override { return {}; }
    double CalculateLength(double t1, double t2) const override;
    bool DistanceAlong(double& t, double length, int sense = 1) const override;
    // Gives a parameter, not a distance. Unless extended, it stays within 0 to 1, so a point
    // beyond an end yields that end.
    double NearPointProjection(const MbCartPoint3D& point, bool extended = false) const override;
    std::optional<MbPlaneCurve> GetPlaneCurve() const override { return std::nullopt; }
    SPtr<MbCurve> GetProjection(const MbPlacement3D& placement) const override;
    void Inverse() override { std::swap(m_point1, m_point2); }
    SPtr<MbCurve3D> Trimmed(double t1, double t2, int sense = 1) const override;

protected:
    MbLineSegment3D* Clone() const override { return new MbLineSegment3D(*this); }

private:
    // Parameter 0 is here and 1 at m_point2. The two may be equal, which is why methods that
    // divide by the length check it first.
    MbCartPoint3D m_point1;
    MbCartPoint3D m_point2;
};
