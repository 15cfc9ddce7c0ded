#pragma once

#include "kernel/Curve3D.h"

#include <cstdint>
#include <vector>

namespace aec {

// A point where a bar is bent or ends.
struct RebarVertex
{
    MbCartPoint3D m_point;
    double m_filletRadius = 0; // of the bend between the segment that starts here and the one before it
    double m_axisOffset = 0;   // from the point to the bar's axis; the sign says to which side of the way

    RebarVertex transformed(const MbMatrix3D& matrix) const { return {m_point * matrix, m_filletRadius, m_axisOffset}; }
    friend bool operator==(const RebarVertex& a, const RebarVertex& b);
};

enum class RebarSegmentType : std::uint32_t
{
    None = 0,
    LineSegment = 1, // start, end
    Arc = 2,         // start, the point half way, end
    Circle = 3,      // a point of the circle, its centre; the circle lies parallel to the XY plane
};

// One piece of a bar's axis, given by its vertices.
class RebarSegment
{
public:
    explicit RebarSegment(RebarSegmentType type = RebarSegmentType::None) : m_type(type) {}
    RebarSegment(const RebarVertex& p1, const RebarVertex& p2, bool isLine = true); // or else a circle
    RebarSegment(const RebarVertex& p1, const RebarVertex& p2, const RebarVertex& p3);

    // From a line segment or an arc; every vertex gets the two values. Throws std::logic_error for other curves.
    explicit RebarSegment(const MbCurve3D* pSeg, double filletRadius = 0, double axisOffset = 0);

    RebarSegmentType type() const { return m_type; }
    void setType(RebarSegmentType type) { m_type = type; }
    size_t size() const { return m_vertices.size(); }
    const RebarVertex& vertex(size_t index) const { return m_vertices.at(index); }
    std::vector<MbCartPoint3D> points() const;
    void clear();

    void move(const MbVector3D& shift);
    void transform(const MbMatrix3D& matrix);
    RebarSegment transformed(const MbMatrix3D& matrix) const;

    bool isDegenerate() const;

    // An arc through points of one line comes as a line.
    SPtr<MbCurve3D> toCurve() const;

    // Cuts a length off one end; a negative one prolongs it. A circle stays as it is.
    void trim(double length, bool atStart);

private:
    std::vector<RebarVertex> m_vertices;
    RebarSegmentType m_type;
};

// The point half way on the arc from the first point through the second to the third.
MbCartPoint3D arcMiddlePoint(const MbCartPoint3D& p1, const MbCartPoint3D& p2, const MbCartPoint3D& p3);

} // namespace aec
