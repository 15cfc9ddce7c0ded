#pragma once

#include "kernel/Curve.h"

#include <span>
#include <utility>
#include <vector>

template <class Curve>
class CurveChain;

// A chain of curves, itself a curve with the parameters 0..n: segment k covers k..k+1. A new contour is empty. Segments
// are shared with whoever else holds them; a contour added to a contour adds its segments.
class MbContour final : public MbCurve
{
public:
    MbContour() = default;
    explicit MbContour(SPtr<MbCurve> curve, bool same = true); // same: the curve itself, else a copy
    explicit MbContour(std::vector<SPtr<MbCurve>> segments);
    MbContour(const MbContour& other);

    // Straight segments between points, back to the first when closed. A point given twice in a row counts once.
    static SPtr<MbContour> Polyline(std::span<const MbCartPoint> points, bool closed);

    SPtr<MbContour> Duplicate() const { return Clone(); }

    size_t GetSegmentsCount() const { return m_segments.size(); }
    const SPtr<MbCurve>& GetSegment(size_t index) const { return m_segments[index]; }
    const std::vector<SPtr<MbCurve>>& GetSegments() const { return m_segments; }
    MbCartPoint GetBegSegmentPoint(size_t index) const { return m_segments[index]->GetStartPoint(); }

    // Segment and parameter on it, for a parameter of the contour; and the way back.
    std::pair<size_t, double> FindSegment(double t) const;
    double GetContourParameter(size_t index, double segmentParameter) const;

    // Appends a curve that begins where the contour ends (within 0.0005). False for a null curve or one that doesn't.
    bool AddSegment(SPtr<MbCurve> curve);

    // Appends whatever is given.
    void SegmentsAdd(SPtr<MbCurve> curve);

    // Joins a curve to the end or to the start of the chain, turned round when it needs to be. A curve that the contour
    // already holds is left out. False when it fits neither end.
    bool AddCurveWithRuledCheck(SPtr<MbCurve> curve, double eps = Math::LengthEps);

    void InsertSegment(size_t index, SPtr<MbCurve> curve);
    void DeleteSegment(size_t index);

    // Adds a line segment back to the start, unless the contour is closed.
    void CloseByLineSeg();

    // Brings the ends of neighbouring segments together, and with `closed` the last end to the start, unless they lie
    // further apart.
    void RemoveGaps(double largest, bool closed);

    std::vector<std::uint32_t> GetSegmentsNames() const;
    void SetSegmentsNames(std::span<const std::uint32_t> names);

    // Every segment begins where the one before it ends; the first one too, when the contour is closed.
    bool IsClosedContinuousC0(double eps = Math::LengthEps) const;

    // Parts of the contour meet other than where neighbours join: a crossing, a corner on another segment, two corners
    // at one place, segments that run back on each other. Segments without length don't count.
    bool IsSelfIntersect(double eps = Math::LengthEps) const;

    bool IsAnyCurvilinear() const;

    // Signed: positive counter-clockwise. An open contour counts as closed by a straight line.
    double GetArea() const;
    int GetSense() const; // 1 counter-clockwise, -1 clockwise, 0 without area
    MbCartPoint GetWeightCentre() const;

    MbePlaneType IsA() const override { return pt_Contour; }
    void Transform(const MbMatrix& matrix) override;
    bool IsSame(const MbPlaneItem& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbRect& rect, const MbMatrix& matrix) const override;
    double GetTMin() const override { return 0; }
    double GetTMax() const override { return double(m_segments.size()); }
    bool IsClosed() const override;
    bool IsStraight() const override;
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
    MbContour* Clone() const override { return new MbContour(*this); }

private:
    CurveChain<MbCurve> Chain() const;

    std::vector<SPtr<MbCurve>> m_segments;
};

// The parallel contours, to the left for a positive distance, corners joined by prolonging their sides. None when the
// contour shrinks to nothing, several when it falls apart. Segments keep the names of those they come from; a piece
// that had to be put in between two has the name of the one before it.
std::vector<SPtr<MbContour>> OffsetContour(const MbContour& contour, double distance);
