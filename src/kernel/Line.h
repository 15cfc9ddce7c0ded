/*
 * Two straight curves in the plane: an unbounded line held as origin and direction, and a segment
 * held as its two ends. Both answer the same curve interface, but their parameters differ in
 * scale: a step of 1 is a unit of length on the line and the whole piece on the segment. A
 * parameter taken from one therefore means something else on the other. Everything else, such as
 * derivatives and lengths, is worked out from those two members on demand, so reversing or
 * transforming leaves nothing stale.
 */
#pragma once

#include "kernel/Curve.h"

// An unbounded line; the parameter is the distance from its origin.
class MbLine final : public MbCurve
{
public:
    MbLine(const MbCartPoint& point, const MbDirection& direction) : m_origin(point), m_direction(direction) {}
    // Parameter 0 lies at `from` and grows towards `to`: from (1, 0) to (4, 0), `to` is at 3.
    MbLine(const MbCartPoint& from, const MbCartPoint& to) : MbLine(from, MbDirection(from, to)) {}

    SPtr<MbLine> Duplicate() const { return Clone(); }

    const MbCartPoint& GetOrigin() const { return m_origin; }
    const MbDirection& GetDirection() const { return m_direction; }

    // 1 left of the line, 0 on it, -1 right of it.
    int PointRelative(const MbCartPoint& point, double eps = Math::LengthEps) const;

    MbePlaneType IsA() const override { return pt_Line; }
    void Transform(const MbMatrix& matrix) override;
    bool IsSame(const MbPlaneItem& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const override;
    double GetTMin() const override { return -MB_MAXDOUBLE; }
    double GetTMax() const override { return MB_MAXDOUBLE; }
    bool IsClosed() const override { return false; }
    bool IsStraight() const override { return true; }
    MbCartPoint PointOn(double t) const override { return m_origin + m_direction * t; }
    MbVector FirstDer(double) const override { return m_direction; }
    MbVector SecondDer(double) const override { return {}; }
    // Holds only while the direction has length 1. The order of the parameters doesn't matter: 5
    // and 2 give 3.
    double CalculateLength(double t1, double t2) const override { return std::abs(t2 - t1); }
    bool DistanceAlong(double& t, double length, int sense = 1) const override;
    // The dot product is the signed distance of the foot from the origin: origin (1, 0), direction
    // (1, 0) and p (4, 7) give 3. The flag has no effect, as there are no ends to stop at.
    double PointProjection(const MbCartPoint& p, bool = true) const override { return (p - m_origin) * m_direction; }
    // The origin stays, so the point that was at t is at -t afterwards; parameters kept from
    // before must change sign.
    void Inverse() override { m_direction = -m_direction; }
    SPtr<MbCurve> Trimmed(double t1, double t2, int sense = 1) const override; // a line segment
    SPtr<MbCurve> Offset(double distance) const override;

protected:
    MbLine* Clone() const override { return new MbLine(*this); }

private:
    MbCartPoint m_origin;
    MbDirection m_direction;
};

// A straight piece; the parameter runs from 0 to 1. It may have no length.
class MbLineSegment final : public MbCurve
{
public:
    MbLineSegment(const MbCartPoint& from, const MbCartPoint& to) : m_point1(from), m_point2(to) {}

    SPtr<MbLineSegment> Duplicate() const { return Clone(); }

    const MbCartPoint& GetPoint1() const { return m_point1; }
    const MbCartPoint& GetPoint2() const { return m_point2; }
    MbCartPoint GetCentre() const { return (m_point1 + m_point2) * 0.5; }
    MbDirection GetDirection() const { return {m_point1, m_point2}; }
    // Tests the direction, not the difference in height, so the length of the segment doesn't
    // loosen or tighten the tolerance.
    bool IsHorizontal(double eps = Math::paramEpsilon) const { return std::abs(GetDirection().y) <= eps; }
    bool IsVertical(double eps = Math::paramEpsilon) const { return std::abs(GetDirection().x) <= eps; }
    bool IsParallel(const MbLineSegment& other, double eps = Math::AngleEps) const // either way
    {
        return GetDirection().Colinear(other.GetDirection(), eps);
    }

    MbePlaneType IsA() const override { return pt_LineSegment; }
    void Transform(const MbMatrix& matrix) override;
    bool IsSame(const MbPlaneItem& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const override;
    double GetTMin() const override { return 0; }
    double GetTMax() const override { return 1; }
    bool IsClosed() const override { return false; }
    bool IsStraight() const override { return true; }
    MbCartPoint PointOn(double t) const override;
    // Not a unit vector: its length is that of the segment, since the parameter covers it in one
    // step. From (0, 0) to (4, 3) it is (4, 3), of length 5.
    MbVector FirstDer(double) const override { return m_point2 - m_point1; }
    MbVector SecondDer(double) const override { return {}; }
    double CalculateLength(double t1, double t2) const override;
    bool DistanceAlong(double& t, double length, int sense = 1) const override;
    // The default here is the opposite of the line's. Default arguments go by the static type, so
    // a call through MbCurve doesn't pick up this one.
    double PointProjection(const MbCartPoint& point, bool extended = false) const override;
    // The point at t is at 1 - t afterwards, 0.25 becoming 0.75.
    void Inverse() override { std::swap(m_point1, m_point2); }
    SPtr<MbCurve> Trimmed(double t1, double t2, int sense = 1) const override;
    SPtr<MbCurve> Offset(double distance) const override;

protected:
    MbLineSegment* Clone() const override { return new MbLineSegment(*this); }

private:
    MbCartPoint m_point1;
    MbCartPoint m_point2;
};
