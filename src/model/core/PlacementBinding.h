#pragma once

#include "kernel/Matrix3D.h"
#include "model/core/Attribute.h"

struct MbCube;
struct MbRect;

namespace aec {

class CPlacementBasedShape;

// Keeps the rotation of a shape's placement and three attributes in step: the Euler angles about the vertical, a
// horizontal and again the vertical axis, in degrees. Where the second is 0 or 180 the other two turn about the same
// axis; the third is then 0 and can't be edited.
//
// A constant of the shape's class, which calls updatePlacementFromAttributes in its constructor,
// updateAttributesFromPlacement after a move, applyAngleAttributes in setAttributes and collectDisabledAngleAttributes
// in getConditionalAttributesA.
class CPlacementBinding
{
public:
    constexpr CPlacementBinding(CEnumAttribute firstAngle, CEnumAttribute secondAngle, CEnumAttribute thirdAngle)
        : m_firstAngle(firstAngle), m_secondAngle(secondAngle), m_thirdAngle(thirdAngle)
    {}

    constexpr CEnumAttribute getFirstAngleAttribute() const { return m_firstAngle; }
    constexpr CEnumAttribute getSecondAngleAttribute() const { return m_secondAngle; }
    constexpr CEnumAttribute getThirdAngleAttribute() const { return m_thirdAngle; }

    void updateAttributesFromPlacement(CPlacementBasedShape& shape) const;

    // Turns the shape to the host's default angles, at the origin of the model.
    void updatePlacementFromAttributes(CPlacementBasedShape& shape) const;

    // Turns the shape as the changes say, about its own origin, and gives back the changes that are then to be set.
    AttributeMap applyAngleAttributes(CPlacementBasedShape& shape, const AttributeMap& changes) const;

    void collectDisabledAngleAttributes(const CPlacementBasedShape& shape, AttributeSet& attributes) const;

private:
    CEnumAttribute m_firstAngle;
    CEnumAttribute m_secondAngle;
    CEnumAttribute m_thirdAngle;
};

// The point of a rectangle that an anchor code stands for: 0 to 2 left, centre and right at half height, 3 to 5 along
// the top, 6 to 8 along the bottom, 9 and 10 the origin.
MbCartPoint getAnchorPoint(int anchor, const MbRect& rect);

// Moves the anchor point of a box, seen from above, to (x, y).
MbMatrix3D makeAnchorMoveMatrix(int anchor, const MbCube& box, double x, double y);

} // namespace aec
