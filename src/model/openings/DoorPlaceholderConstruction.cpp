/*
 * Derives contours and placements for the body of a door from the faces of its hole and its
 * placeholder offset, both handed to the base class on construction. The leaf kind selects the
 * side contour and the end at which the door begins, so callers should pass the same kind to both
 * functions.
 */
#include "model/openings/DoorPlaceholderConstruction.h"

#include "aecmath/Curves.h"
#include "base/Exceptions.h"
#include "model/openings/Door.h"

namespace aec::drawing {

CDoorPlaceholderConstruction::CDoorPlaceholderConstruction(const CDoor& door, const IObjectProvider& provider)
    : CHolePlaceholder(findFaces(door, provider), door.getPlaceholderOffset())
{}

SPtr<MbContour> CDoorPlaceholderConstruction::getOffsetContour() const
{
    SPtr<MbContour> contour = getNearFaceContour();
    if (!contour)
        AEC_THROW(AecException, L"The wall is too tight for the door");
    contour->Move(getExcessShift());
    return contour;
}

const SPtr<MbContour>& CDoorPlaceholderConstruction::getSideContour(const LeafKind& kind) const
{
    return hasLeafKind0or3(kind) ? getFaces().right : getFaces().left;
}

MbPlacement CDoorPlaceholderConstruction::makeCurveEndPlacement(const MbCurve& side, const LeafKind& kind)
{
    if (hasLeafKind0or3(kind))
        return aecmath::getCurvePlacement(side, side.GetTMin());
    // The tangent is reversed so that X points into the door: a side from (0, 0) to (900, 0) gives
    // the origin (900, 0) and X (-1, 0).
    return MbPlacement(side.GetEndPoint(), -side.Tangent(side.GetTMax()));
}

MbPlacement3D CDoorPlaceholderConstruction::makePlaceholderPlacement(double z) const
{
    const MbCurve& side = *getFaces().right;
    const MbVector along = side.Tangent(side.GetTMin());
    const MbCartPoint origin = side.GetStartPoint() + getFaces().normal * (getClampedOffset() + getExcessOffset());
    return {MbCartPoint3D(origin.x, origin.y, z), MbVector3D::zAxis, MbVector3D(along.x, along.y, 0)};
}

} // namespace aec::drawing
