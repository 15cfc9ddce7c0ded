#pragma once

#include "model/openings/WallHoleCoupling.h"

#include <optional>

namespace aec::drawing {

// Finds again where an opening stands. Its base data only says where it ran when it was last coupled with its walls.
class CHolePositionParamSolver
{
public:
    explicit CHolePositionParamSolver(const IObjectProvider& provider) : m_provider(provider) {}

    // On that of the given walls which has the middle of the opening, or most nearly so. The opening keeps its place
    // along the wall: its distance from the end that the wall still has, or from the start of one that was moved as a
    // whole. Nothing when no wall has anything left of it.
    std::optional<HolePositionParam> calculateForMovedWalls(const CHole& hole, const CItemIdSet& movedWallIds) const;

    // The same place, described from a point of the opening on one of its walls.
    HolePositionParam calculateAtPoint(const CHole& hole, const MbCartPoint3D& point, std::uint32_t wallId) const;

    // On the wall that now stands where its middle is, in the coordinates of the wall's level. Those of the opening's
    // storey come first, and of these the newest one, which may be a copy of another. Without one there is no support
    // wall.
    HolePositionParam calculateFromPlacement(const CHole& hole) const;

    // From the wall in which the middle of the opening lies, and moved along it, at most to its end. Nothing without
    // base data.
    std::optional<HolePositionParam> calculateFromBaseData(const CHole& hole, const MbVector& move = {}) const;

private:
    const IObjectProvider& m_provider;
};

// Couples the opening anew, if it can with the walls that it has, and puts it on their level. Without a position it
// loses its place.
void applyHolePosition(CHole& hole, const std::optional<HolePositionParam>& position, const IObjectProvider& provider);

} // namespace aec::drawing
