#pragma once

#include "model/reinforcement/RebarSegment.h"

#include <memory>

class MbContour3D;
class MbSurface;

namespace aec {

// The axis of a bar before it is bent: its segments in order, in coordinates of its own. Once shared it doesn't change;
// another axis is another object.
class CRebarBaselineData
{
public:
    CRebarBaselineData() = default;
    explicit CRebarBaselineData(std::vector<RebarSegment> segments) : m_segments(std::move(segments)) {}

    bool empty() const { return m_segments.empty(); }
    size_t size() const { return m_segments.size(); }
    auto begin() const { return m_segments.begin(); }
    auto end() const { return m_segments.end(); }
    const RebarSegment& front() const { return m_segments.front(); }
    const RebarSegment& back() const { return m_segments.back(); }
    void append(RebarSegment segment) { m_segments.push_back(std::move(segment)); }

    // Where the bar starts and ends. Fails for an empty one.
    const RebarVertex& frontPoint() const;
    const RebarVertex& backPoint() const;

    void move(const MbVector3D& shift);
    void transform(const MbMatrix3D& matrix);
    CRebarBaselineData transformed(const MbMatrix3D& matrix) const;

    SPtr<MbContour3D> toContour() const;

    // Adds the pieces of a curve, without bends at their joints. Curves on surfaces must lie on a plane or a cylinder.
    void appendCurve(const MbCurve3D* pCurve);

    // Orders shapes of bars, not bars: by the number of segments, then by the vertices that each of them has.
    friend bool operator<(const CRebarBaselineData& a, const CRebarBaselineData& b);

private:
    std::vector<RebarSegment> m_segments;
};

// What the host makes of a curve or of segments.
struct PlacedRebarBaseline
{
    std::shared_ptr<const CRebarBaselineData> m_baselineData;
    MbMatrix3D m_matrix; // from the coordinates of the data into those of the model
};

// A straight line in the parameters of a surface, which in space is a line, an arc or a whole turn.
SPtr<MbCurve3D> surfaceLineToCurve3D(const MbSurface& surface, const MbCurve& line);

} // namespace aec
