#pragma once

#include "aecmath/Rotation.h"
#include "base/Assertion.h"
#include "model/annotation/Dimension.h"

#include <optional>

// Dimensions of circles and arcs. Vectors count from the centre, in the axes of the placement; what needs the centre
// fails without one.
namespace aec::drawing {

// What both have in common: a circle and a text.
template <class Shape, const ShapeType& type>
class CRoundDimension : public CLengthDimension<Shape, type>
{
public:
    std::optional<MbCartPoint> getCenter() const { return aecmath::fromPlacement(m_oCenter, this->getPlacement()); }
    void setCenter(const MbCartPoint& centre) { m_oCenter = aecmath::toPlacement(centre, this->getPlacement()); }
    void resetCenter() { m_oCenter.reset(); }
    double getRadius() const { return m_radiusVector.Length(); }

    MbCartPoint getTextPosition() const
    {
        AEC_ASSERT(m_oCenter);
        return aecmath::fromPlacement(m_textPosition, this->getPlacement());
    }
    void setTextPosition(const MbCartPoint& point)
    {
        m_textPosition = aecmath::toPlacement(point, this->getPlacement());
    }

protected:
    using CLengthDimension<Shape, type>::CLengthDimension;

    std::optional<MbCartPoint> m_oCenter;
    MbVector m_radiusVector; // of a diameter: to end 0
    MbCartPoint m_textPosition;
};

// A radius: "R500". From the point on the circle a leader goes on to the text.
class CRadialDimension final : public CRoundDimension<CRadialDimension, ShapeTypes::RadialDimension>
{
public:
    static auto members(auto& dimension)
    {
        return std::tie(dimension.m_oCenter, dimension.m_radiusVector, dimension.m_leaderDirection,
                        dimension.m_leaderLength, dimension.m_textPosition);
    }

    explicit CRadialDimension(const ObjectHost& host) : CRoundDimension(host) { updateText(); }

    const MbVector& getRadiusVector() const { return m_radiusVector; } // to the point on the circle
    void setRadiusVector(const MbVector& vector);
    const MbVector& getLeaderDirection() const { return m_leaderDirection; }
    void setLeaderDirection(const MbVector& direction) { m_leaderDirection = MbDirection(direction); }
    double getLeaderLength() const { return m_leaderLength; }
    void setLeaderLength(double length) { m_leaderLength = length; }

    MbCartPoint getArrowPoint() const; // on the circle
    MbCartPoint getLeaderEnd() const;  // the centre as long as there is no leader

    void resetTextPosition(); // to the middle of the leader
    bool isTextOnDimensionLine() const;

    using CDimension::getGabarit;
    MbCube getGabarit() const override;
    std::wstring getMeasuredText() const override;
    bool isDegenerate() const override;

private:
    MbCartPoint fromCentre(const MbVector& vector) const;

    MbVector m_leaderDirection;
    double m_leaderLength = 0;
};

// A diameter, from one point of the circle through the centre to the other.
class CDiametralDimension final : public CRoundDimension<CDiametralDimension, ShapeTypes::DiametralDimension>
{
public:
    static auto members(auto& dimension)
    {
        return std::tie(dimension.m_oCenter, dimension.m_radiusVector, dimension.m_textPosition);
    }

    explicit CDiametralDimension(const ObjectHost& host) : CRoundDimension(host) { updateText(); }

    // To the ends 0 and 1, which lie opposite. Taken in the axes of the placement, given in those of the level.
    MbVector getRadiusVector(std::size_t index) const;
    void setRadiusVector(std::size_t index, const MbVector& vector);
    MbCartPoint getEndPoint(std::size_t index) const;

    void resetTextPosition(); // to the centre
    bool isTextOnDimensionLine() const;

    using CDimension::getGabarit;
    MbCube getGabarit() const override;
    std::wstring getMeasuredText() const override;
    bool isDegenerate() const override;
};

} // namespace aec::drawing
