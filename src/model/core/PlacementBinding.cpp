/*
 * Converts both ways between the rotation in a shape's placement and three angle attributes in
 * degrees, and finds anchor points on rectangles. Angles become a matrix that is set as the
 * placement; the other way, the matrix is split into angles that are written with a notification.
 * Going there and back may change the numbers, since one rotation can be written with several sets
 * of angles.
 */
#include "model/core/PlacementBinding.h"

#include "aecmath/Precise.h"
#include "aecmath/Rotation.h"
#include "base/Assertion.h"
#include "hostapi/IAttributeDescriptionMap.h"
#include "kernel/Cube.h"
#include "model/core/PlacementBasedShape.h"
#include "values/Value.h"

#include <numbers>

namespace aec {

namespace {

constexpr double degree = std::numbers::pi / 180;

MbPlacement3D rotatedPlacement(double first, double second, double third)
{
    return MbPlacement3D(aecmath::getRotationMatrixByEulerAngles(first * degree, second * degree, third * degree));
}

} // namespace

void CPlacementBinding::updateAttributesFromPlacement(CPlacementBasedShape& shape) const
{
    const auto angles = aecmath::getEulerAnglesByRotationMatrix(shape.getPlacement().GetMatrixFrom());
    shape.setAttributeAndNotify(m_firstAngle, aecmath::gradNormalize(angles.first / degree));
    shape.setAttributeAndNotify(m_secondAngle, aecmath::gradNormalize(angles.second / degree));
    shape.setAttributeAndNotify(m_thirdAngle, aecmath::gradNormalize(angles.third / degree));
}

void CPlacementBinding::updatePlacementFromAttributes(CPlacementBasedShape& shape) const
{
    const IAttributeDescriptionMap& host = *shape.getHost().attributeDescriptionMap;
    const double second = host.getDefaultValue(m_secondAngle).asDouble();
    const double first = host.getDefaultValue(m_firstAngle).asDouble();
    const double third = aecmath::isUpright(second * degree) ? 0 : host.getDefaultValue(m_thirdAngle).asDouble();
    shape.setPlacement(rotatedPlacement(first, second, third));
    // Reads the angles back from the matrix, so that the attributes hold its normalized notation
    // even where the defaults were another one for the same turn.
    updateAttributesFromPlacement(shape);
}

AttributeMap CPlacementBinding::applyAngleAttributes(CPlacementBasedShape& shape, const AttributeMap& changes) const
{
    AttributeMap result = changes;
    if (!result.contains(m_firstAngle) && !result.contains(m_secondAngle) && !result.contains(m_thirdAngle))
        return result;

    // An angle that the changes leave out keeps the shape's present value, so one changed angle
    // still gives a full rotation.
    const auto angle = [&](CEnumAttribute code) {
        const auto change = changes.find(code);
        return (change == changes.end() ? shape.getAttribute(code) : change->second).asDouble();
    };
    const double second = angle(m_secondAngle);
    double first = angle(m_firstAngle);
    double third = angle(m_thirdAngle);
    if (aecmath::isUpright(second * degree)) {
        // Folds the third angle into the first so that the turn stays the same: 30, 0, 20 becomes
        // 50, 0, 0, while 30, 180, 20 becomes 10, 180, 0, because the half turn reverses the sense
        // of the third.
        first = aecmath::gradNormalize(std::cos(second * degree) > 0 ? first + third : first - third);
        third = 0;
    }
    // All three: the placement writes others for the same turn when the second lies outside of 0 to 180.
    result.insert_or_assign(m_firstAngle, first);
    result.insert_or_assign(m_secondAngle, second);
    result.insert_or_assign(m_thirdAngle, third);

    MbPlacement3D placement = rotatedPlacement(first, second, third);
    // The angles say nothing about where the shape stands; without this line a turn would also
    // move it.
    placement.SetOrigin(shape.getPlacement().GetOrigin());
    shape.setPlacement(placement);
    return result;
}

void CPlacementBinding::collectDisabledAngleAttributes(const CPlacementBasedShape& shape,
                                                       AttributeSet& attributes) const
{
    if (aecmath::isUpright(shape.getAttribute(m_secondAngle).asDouble() * degree))
        attributes.insert(m_thirdAngle);
}

MbCartPoint getAnchorPoint(int anchor, const MbRect& rect)
{
    // Has to come before the lookup: 9 / 3 is 3, past the end of y.
    if (anchor == 9 || anchor == 10)
        return {0, 0};
    if (anchor < 0 || anchor > 10)
        AEC_FAIL("");
    const double x[] = {rect.left, rect.GetCenter().x, rect.right};
    const double y[] = {rect.GetCenter().y, rect.top, rect.bottom};
    // The remainder picks the column and the quotient the row: 5 gives x[2] and y[1], the top
    // right corner.
    return {x[anchor % 3], y[anchor / 3]};
}

MbMatrix3D makeAnchorMoveMatrix(int anchor, const MbCube& box, double x, double y)
{
    // An empty box counts as a point at the origin, so the shift is then x and y themselves,
    // whatever the anchor.
    const MbRect plan = box.IsEmpty() ? MbRect(0, 0, 0, 0) : MbRect(box.pmin.x, box.pmin.y, box.pmax.x, box.pmax.y);
    const MbCartPoint point = getAnchorPoint(anchor, plan);
    MbMatrix3D matrix;
    matrix.Move({x - point.x, y - point.y, 0});
    return matrix;
}

} // namespace aec
