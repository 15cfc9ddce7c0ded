#pragma once

#include "kernel/Point3D.h"
#include "model/core/ItemIdSet.h"

#include <map>

namespace aec {
class ITransaction;
}

namespace activity {

// Moves the routes of equipment, fixtures and electrical devices that are about to move, so that all stay joined. Where
// everything that hangs together moves, its routes move as they are. Where a part of it stays, the routes between are
// reshaped, and an object goes only as far as they allow, unless the wall or the level that it stands on takes it
// along.
class CTerminalPositionSolver
{
public:
    // The ids are those of all objects that move. False, and nothing is changed, when the routes can't follow.
    bool solve(const CItemIdSet& ids, const MbVector3D& by, aec::ITransaction& transaction);

    // The terminals among the objects, and how far each of them goes. They are still where they were.
    const std::map<std::uint32_t, MbVector3D>& getMoves() const { return m_moves; }
    // Moves with what it is mounted on.
    bool isCarried(std::uint32_t id) const { return m_carriedIds.has(id); }
    // The routes that moved or changed, with the fittings and accessories that they took along.
    const CItemIdSet& getFollowedIds() const { return m_followedIds; }

private:
    std::map<std::uint32_t, MbVector3D> m_moves;
    CItemIdSet m_carriedIds;
    CItemIdSet m_followedIds;
};

} // namespace activity
