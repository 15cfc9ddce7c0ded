#pragma once

#include "kernel/Placement.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/HolePlaceholder.h"

#include <optional>

namespace aec::drawing {

class CDoor;

// Where the body of a door stands. Leaves that fold or slide are seen from the right face of the wall, all others from
// the left one: such a door looks against the direction of its opening.
class CDoorPlaceholderConstruction : public CHolePlaceholder
{
public:
    using LeafKind = std::optional<eDoorLeafKind>; // the common one of the style

    CDoorPlaceholderConstruction(const CDoor& door, const IObjectProvider& provider);

    // The side of the body that is nearer to the right face.
    SPtr<MbContour> getOffsetContour() const;

    const SPtr<MbContour>& getSideContour(const LeafKind& kind) const;

    // At the end of a side contour where the door begins, X along the door.
    static MbPlacement makeCurveEndPlacement(const MbCurve& side, const LeafKind& kind);

    // Of the body of the style, with the lower edge of the opening at z.
    MbPlacement3D makePlaceholderPlacement(double z) const;
};

} // namespace aec::drawing
