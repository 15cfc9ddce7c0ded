#pragma once

#include "aecmath/Curves.h"
#include "kernel/Point3D.h"
#include "model/core/ObjectIdentity.h"
#include "model/openings/HoleSpreadingData.h"

namespace aec {

class IObjectProvider;

namespace drawing {

class CHole;

// Where an opening stands on a wall.
struct HolePositionParam
{
    // On the centre line of the wall, in the coordinates of the level. z is that of the placement which the opening has
    // there: walls above and below are looked for at this height.
    MbCartPoint3D point;
    aecmath::eBypassDirection direction = aecmath::e_Forward; // with the centre line or against it
    // From the point to the middle of the opening, positive along the centre line. At most half the width.
    double offset = 0;
    std::uint32_t supportWallId = ReservedItemId::ItemNoName;
    bool isOffsetAlongCurve = true; // else measured on the chord; the same but for a straight cut in a round wall
};

// Lays openings along walls. One that cuts straight stays in its wall; any other goes on into the walls that are joined
// to it, and round their corners. Past a free end it goes straight on. Walls above and below that it reaches are cut as
// well.
class CWallHoleCoupling
{
public:
    explicit CWallHoleCoupling(const IObjectProvider& provider) : m_provider(provider) {}

    // Empty where the opening finds no place; a failure of the geometry is logged. Where several walls meet, those of
    // the given ids come first.
    CHoleSpreadingData collect(const CHole& hole, const HolePositionParam& position,
                               const CItemIdSet& preferredWallIds = {}) const;

    // The same; the walls that the opening has now come first.
    CHoleSpreadingData recollect(const CHole& hole, const HolePositionParam& position) const;

private:
    const IObjectProvider& m_provider;
};

} // namespace drawing
} // namespace aec
