#pragma once

#include "kernel/Curve.h"

#include <functional>
#include <vector>

// A smooth curve through points: between neighbours a cubic that has the given tangents (first derivatives) at both.
class MbHermit final : public MbCurve
{
public:
    // One growing parameter and one tangent for each of at least two points; else null.
    static SPtr<MbHermit> Create(std::vector<double> params, std::vector<MbCartPoint> points,
                                 std::vector<MbVector> tangents, bool closed = false);

    // Follows any smooth curve within 0.001 mm: `at` gives its point and first derivative between t1 and t2.
    struct Sample
    {
        MbCartPoint point;
        MbVector tangent;
    };
    static SPtr<MbHermit> Follow(const std::function<Sample(double)>& at, double t1, double t2);

    // The parallel curve of any smooth curve, to the left for a positive distance; null where it would turn back.
    static SPtr<MbHermit> Parallel(const MbCurve& curve, double distance);

    SPtr<MbHermit> Duplicate() const { return Clone(); }

    MbePlaneType IsA() const override { return pt_Hermit; }
    void Transform(const MbMatrix& matrix) override;
    bool IsSame(const MbPlaneItem& other, double accuracy = Math::LengthEps) const override;
    void FindExtrema(const MbVector& direction, std::vector<double>& params) const override;
    double GetTMin() const override { return m_knots.front().t; }
    double GetTMax() const override { return m_knots.back().t; }
    bool IsClosed() const override;
    MbCartPoint PointOn(double t) const override;
    MbVector FirstDer(double t) const override;
    MbVector SecondDer(double t) const override;
    double CalculateLength(double t1, double t2) const override;
    double PointProjection(const MbCartPoint& point, bool extended = false) const override;
    void Inverse() override;
    SPtr<MbCurve> Trimmed(double t1, double t2, int sense = 1) const override;
    SPtr<MbCurve> Offset(double distance) const override { return Parallel(*this, distance); }

protected:
    MbHermit* Clone() const override { return new MbHermit(*this); }

private:
    MbHermit() = default;

    struct Knot
    {
        double t;
        MbCartPoint point;
        MbVector tangent;
    };

    // The place before and behind a parameter, and how far it lies between them.
    struct Place;
    Place Find(double t) const;

    std::vector<Knot> m_knots;
};
