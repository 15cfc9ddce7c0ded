#pragma once

#include "kernel/Curve3D.h"

template <class Curve>
class CurveChain;

// A chain of space curves with the parameters 0..n: segment k covers k..k+1. A new contour is empty. Segments are
// shared with whoever else holds them; a contour added to a contour adds its segments. Gaps and segments without length
// are taken as they are.
class MbContour3D final : public MbCurve3D
{
public:
    MbContour3D() = default;
    explicit MbContour3D(std::vector<SPtr<MbCurve3D>> segments);
    MbContour3D(const MbContour3D& other);

    SPtr<MbContour3D> Duplicate() const { return Clone(); }

    size_t GetSegmentsCount() const { return m_segments.size(); }
    const SPtr<MbCurve3D>& GetSegment(size_t index) const { return m_segments[index]; }
    const std::vector<SPtr<MbCurve3D>>& GetSegments() const { return m_segments; }
    void AddSegment(SPtr<MbCurve3D> curve); // a null curve adds nothing

    // Segment and parameter on it, for a parameter of the contour; and the way back.
    std::pair<size_t, double> FindSegment(double t) const;
    double GetContourParameter(size_t index, double segmentParameter) const;

    // All neighbours run into each other at no more than this angle.
    bool IsSmoothConnected(double angle = Math::angleRegion) const;

    MbeSpaceType IsA() const override { return st_Contour3D; }
    void Transform(const MbMatrix3D& matrix) override;
    bool IsSame(const MbCurve3D& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;
    double GetTMin() const override { return 0; }
    double GetTMax() const override { return double(m_segments.size()); }
    bool IsClosed() const override;
    bool IsStraight() const override;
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
    MbContour3D* Clone() const override { return new MbContour3D(*this); }

private:
    CurveChain<MbCurve3D> Chain() const;

    std::vector<SPtr<MbCurve3D>> m_segments;
};
