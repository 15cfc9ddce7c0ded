#pragma once

#include "kernel/Curve.h"

#include <array>
#include <cstdint>

class MbArc;
class MbContour;
class MbLineSegment;

namespace aecmath {

// The two ends of a curve, of an element and of a band.
enum class eEndPoints
{
    Begin = 0,
    End = 1,
};

constexpr eEndPoints invertEndPointType(eEndPoints end)
{
    return end == eEndPoints::Begin ? eEndPoints::End : eEndPoints::Begin;
}

// The direction, in parameters, that leads out of a curve at an end.
constexpr int outsideDirectionByTip(eEndPoints end)
{
    return end == eEndPoints::Begin ? -1 : 1;
}

enum class Element2DType
{
    Empty = 0,
    LineSegment = 1,
    Circle = 2, // a whole circle or ellipse: it has no ends
    Arc = 3,
    Contour = 4, // also one of a single segment
    Other = 5,   // an unbounded line or a free curve
};

struct EmptyElement
{};
inline constexpr EmptyElement Empty{};

// What baselines, centre lines, axes and outlines are made of: one plane curve, or nothing. It is a value: copies have
// curves of their own. It runs as its curve runs, from the lowest parameter to the highest.
class CElement2D
{
public:
    CElement2D() = default;
    CElement2D(EmptyElement) {}
    explicit CElement2D(SPtr<MbCurve> curve); // takes the curve over; null gives an empty element
    CElement2D(const CElement2D& other);
    CElement2D(CElement2D&&) noexcept = default;
    CElement2D& operator=(const CElement2D& other);
    CElement2D& operator=(CElement2D&&) noexcept = default;

    CElement2D clone() const { return *this; }

    Element2DType type() const;
    bool isEmpty() const { return !m_curve; }
    static bool isEmpty(const CElement2D& element) { return element.isEmpty(); }
    bool isClosed() const; // a whole circle or a closed contour

    // The element's own curve, null when it is empty. Change a duplicate.
    const SPtr<MbCurve>& curve() const { return m_curve; }

    // The curve as what it is, or null.
    SPtr<MbLineSegment> asLineSegment() const;
    SPtr<MbArc> asArc() const; // an arc or a whole circle
    SPtr<MbArc> asCircle() const;
    SPtr<MbContour> asContour() const;

    // The segment of a contour that has this name, or null.
    SPtr<MbCurve> getContourSegment(std::uint32_t name) const;

    // 0 and the origin for an empty element.
    double length() const;
    double tBegin() const;
    double tEnd() const;
    MbCartPoint limitPoint(eEndPoints end) const;
    MbCartPoint beginPoint() const { return limitPoint(eEndPoints::Begin); }
    MbCartPoint endPoint() const { return limitPoint(eEndPoints::End); }
    bool isPointOn(const MbCartPoint& point) const;

    MbRect getGabarit(const MbMatrix& matrix = {}) const; // empty for an empty element

    // All in place.
    void transform(const MbMatrix& matrix);
    void move(const MbVector& v);
    void move(double dx, double dy) { move({dx, dy}); }
    void rotate(double angle, const MbCartPoint& centre);
    void inverse();

    // Keeps the piece between two parameters, which may lie beyond the ends. It runs from the first to the second:
    // along the curve for sense 1, against it for sense -1. A piece without length leaves the element empty.
    void trimm(double from, double to, int sense);

    // The same kind and the same geometry, running the same way. Two empty elements are equal.
    friend bool operator==(const CElement2D& a, const CElement2D& b);

private:
    SPtr<MbCurve> m_curve;
};

// An element of a copy of the curve; a null curve gives an empty one.
CElement2D Element2DFromCurve(const SPtr<MbCurve>& curve);

CElement2D LineSegment(const MbCartPoint& from, const MbCartPoint& to); // may have no length
CElement2D Line(const MbCartPoint& point, double angle);                // unbounded

// From one point to the other about a centre, counter-clockwise when `direction` is true. The first point fixes the
// radius.
CElement2D ArcByCenter(const MbCartPoint& from, const MbCartPoint& centre, const MbCartPoint& to, bool direction);

// A contour that is only a place.
SPtr<MbContour> PointContour(const MbCartPoint& point);

// The frame of a text: a turned rectangle given by its lower left corner.
class CRectangle
{
public:
    CRectangle() = default;
    CRectangle(const MbCartPoint& position, double width, double height, double angle)
        : m_position(position), m_width(width), m_height(height), m_angle(angle)
    {}

    const MbCartPoint& getPosition() const { return m_position; }
    double getWidth() const { return m_width; }
    double getHeight() const { return m_height; }
    double getAngle() const { return m_angle; } // radians

    void move(const MbVector& v) { m_position += v; }

    std::array<MbCartPoint, 4> toPoints() const; // counter-clockwise from the position
    SPtr<MbContour> toContour() const;

    friend bool operator==(const CRectangle& a, const CRectangle& b);

private:
    MbCartPoint m_position;
    double m_width = 0;
    double m_height = 0;
    double m_angle = 0;
};

} // namespace aecmath
