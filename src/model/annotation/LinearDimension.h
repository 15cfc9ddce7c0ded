#pragma once

#include "model/annotation/Dimension.h"

#include <array>
#include <optional>

namespace aec::drawing {

// The distance between two points, measured along a dimension line. An extension line leads to it from each point, at a
// right angle: a direction and a length, which is called its offset. Without them the line runs through the points.
//
// Sides are 0 and 1. Where a setter recomputes, the other side's extension line is made to end on the same dimension
// line; it stays as it is while a point is missing.
class CLinearDimension final : public CLengthDimension<CLinearDimension, ShapeTypes::LinearDimension>
{
public:
    static auto members(auto& dimension) { return std::tie(dimension.m_sides, dimension.m_textPosition); }

    explicit CLinearDimension(const ObjectHost& host) : CLengthDimension(host) { updateText(); }

    std::optional<MbCartPoint> getBasePoint(std::size_t index) const;
    void setBasePoint(std::size_t index, const MbCartPoint& point);
    void setBasePoints(const MbCartPoint& first, const MbCartPoint& second);
    void removeBasePoint(std::size_t index); // and both extension lines

    std::optional<double> getOffset(std::size_t index) const { return side(index).offset; }
    void setOffset(std::size_t index, double offset, bool recompute); // fails for a side without a direction
    std::optional<MbVector> getDirection(std::size_t index) const { return side(index).direction; }
    void setDirection(std::size_t index, const MbVector& direction, bool recompute);
    void clearOffsets();
    void clearDirections();

    std::optional<MbVector> getOffsetVector(std::size_t index) const;
    std::optional<MbCartPoint> getDimensionLinePoint(std::size_t index) const;
    MbVector getDimensionLineDirection() const; // of length 1; 0 while a point is missing

    std::optional<MbCartPoint> getTextPosition() const;
    void setTextPosition(const MbCartPoint& point);
    void resetTextPosition(); // to the middle of the dimension line
    bool isTextOnDimensionLine() const;
    bool isTextAtCentre() const;

    using CDimension::getGabarit;
    MbCube getGabarit() const override;
    std::wstring getMeasuredText() const override;

private:
    struct Side
    {
        std::optional<MbCartPoint> basePoint{};
        std::optional<MbVector> direction{}; // of length 1
        std::optional<double> offset{};

        friend bool operator==(const Side& a, const Side& b)
        {
            return a.basePoint == b.basePoint && a.direction == b.direction && aecmath::isEqual(a.offset, b.offset);
        }
    };

    const Side& side(std::size_t index) const;
    Side& side(std::size_t index) { return const_cast<Side&>(std::as_const(*this).side(index)); }

    // Leads the extension line of a side to the dimension line through a point.
    void extendTo(std::size_t index, const MbCartPoint& point, const MbVector& lineDirection,
                  const MbVector& directionWithoutLength);

    std::array<Side, 2> m_sides;
    std::optional<MbCartPoint> m_textPosition;
};

} // namespace aec::drawing
