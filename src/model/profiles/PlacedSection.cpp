/*
 * Finds the anchor point of a section in its own coordinates and derives shifts and placements
 * from it. A placement brings that point to the origin, turned by the given angle. It can then be
 * kept with the profile's regions and curves, or carry a shift from the section's plane into
 * space.
 */
#include "model/profiles/PlacedSection.h"

#include "aecmath/Curves3D.h"
#include "base/Assertion.h"
#include "model/core/PlacementBinding.h"
#include "model/profiles/SectionProfile.h"

namespace aec {

MbCartPoint getSectionAnchorPoint(const CAbstractSectionProfile& profile, const SectionAnchor& anchor)
{
    if (anchor.kind < 0 || anchor.kind > 9)
        AEC_FAIL("");
    const auto [width, height] = profile.getSize();
    // The box is taken as centred on the section's origin: at a width of 200, kind 0 with offsetX
    // 10 gives (-110, 0).
    const MbCartPoint point = anchor.kind == 9
                                  ? profile.getCenter()
                                  : getAnchorPoint(anchor.kind, {-width / 2, -height / 2, width / 2, height / 2});
    return point - MbVector(anchor.offsetX, anchor.offsetY);
}

MbVector getSectionAnchorShift(const CAbstractSectionProfile& profile, const SectionAnchor& anchor, int targetKind)
{
    // The target has no offsets, so for the anchor's own kind the shift is just its offsets.
    return getSectionAnchorPoint(profile, {.kind = targetKind}) - getSectionAnchorPoint(profile, anchor);
}

MbPlacement placeSection(const CAbstractSectionProfile& profile, const SectionAnchor& anchor, double angle)
{
    const MbCartPoint point = getSectionAnchorPoint(profile, anchor);
    MbPlacement placement;
    // Turning about the anchor point leaves it in place, so the move by its old coordinates still
    // brings it to the origin.
    placement.Rotate(point, angle);
    placement.Move(MbCartPoint() - point);
    return placement;
}

PlacedSection makePlacedSection(const CAbstractSectionProfile& profile, const MbPlacement& placement)
{
    return {placement, profile.getRegions(), profile.getSectionCurves()};
}

bool isEmpty(const PlacedSection& section)
{
    return section.regions.empty();
}

SPtr<MbCurve3D> makeShiftedAxis(const MbVector& shift, const MbCurve3D& axis, const MbPlacement& placement)
{
    const MbPlacement3D section = aecmath::calculateShapeSectionProfilePlacement(axis, axis.GetTMin(), placement);
    return aecmath::makeOffset(axis, MbVector3D(shift, section));
}

} // namespace aec
