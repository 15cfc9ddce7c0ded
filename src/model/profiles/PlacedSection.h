#pragma once

#include "kernel/Placement.h"
#include "kernel/Region.h"

#include <vector>

class MbCurve3D;

namespace aec {

class CAbstractSectionProfile;

// The point of a section that an element puts on its axis: 0 to 2 left, centre and right at half height, 3 to 5 along
// the top, 6 to 8 along the bottom of the section's box, 9 its centre of mass; moved back by the offsets in mm.
struct SectionAnchor
{
    int kind = 1;
    double offsetX = 0;
    double offsetY = 0;
};

// In the section's own coordinates. Fails for any other kind.
MbCartPoint getSectionAnchorPoint(const CAbstractSectionProfile& profile, const SectionAnchor& anchor);
// From there to the point of another kind.
MbVector getSectionAnchorShift(const CAbstractSectionProfile& profile, const SectionAnchor& anchor, int targetKind);

// Where a section lies when its anchor point stands on the origin and it is turned about it, in radians.
MbPlacement placeSection(const CAbstractSectionProfile& profile, const SectionAnchor& anchor, double angle);

// A section as an element has it: the shape in its own coordinates, and where these lie. Sections are drawn as one sees
// them who looks along the axis of the element; for a column, from above.
struct PlacedSection
{
    MbPlacement placement;
    std::vector<SPtr<const MbRegion>> regions;
    std::vector<SPtr<const MbCurve>> contours;
};
PlacedSection makePlacedSection(const CAbstractSectionProfile& profile, const MbPlacement& placement);
bool isEmpty(const PlacedSection& section); // without an area

// The axis moved by a vector of the section's own coordinates. The section lies where `placement` says.
SPtr<MbCurve3D> makeShiftedAxis(const MbVector& shift, const MbCurve3D& axis, const MbPlacement& placement);

} // namespace aec
