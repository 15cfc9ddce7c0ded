/*
 * Works out how terminals move by a vector and changes the routes joined to them. Networks that
 * move whole are shifted rigidly, and the others go through moveWithRoutes, which may fail. Route
 * changes from both are collected and made together at the end.
 */
#include "model/mep/TerminalPositionSolver.h"

#include "model/core/LevelBasedShape.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MovesWithRoutes.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

#include <unordered_set>

namespace activity {

using namespace aec;

namespace {

CItemIdSet getSupports(std::uint32_t id, const IObjectProvider& provider)
{
    if (const auto* shape = shapeCast<CLevelBasedShape>(provider.get(id)))
        return {shape->getLevelId()};
    return collectHostElements({id}, provider);
}

} // namespace

bool CTerminalPositionSolver::solve(const CItemIdSet& ids, const MbVector3D& by, ITransaction& transaction)
{
    *this = {};
    const CItemIdSet terminals = filterRouteTerminals(ids, transaction);
    for (const std::uint32_t id : terminals) {
        m_moves.emplace(id, by);
        // A terminal without supports is not carried, hence the check for an empty set.
        if (const CItemIdSet supports = getSupports(id, transaction); !supports.empty() && ids.includes(supports))
            m_carriedIds.insert(id);
    }
    if (by.Length2() == 0)
        return true;

    std::map<std::uint32_t, MbVector3D> partly; // terminals of networks that stay in part
    std::vector<RouteChange> changes;
    std::unordered_set<std::uint32_t> seen;
    for (const std::uint32_t id : terminals | filterByTypes(transaction, ids, {CMepRoute::c_typeCode}).getIds()) {
        // One network can be reached from several chosen objects, so its members are marked to
        // handle it once.
        if (seen.contains(id))
            continue;
        const MepNetwork network = collectNetwork(id, transaction);
        seen.insert(network.terminals.begin(), network.terminals.end());
        seen.insert(network.routes.begin(), network.routes.end());
        // Terminals alone bring their routes along if no end is free. With a free end, the routes
        // must be chosen too.
        const bool bringsAll = ids.includes(network.routes) || (!network.hasFreeEnds && !network.terminals.empty());
        if (bringsAll && ids.includes(network.terminals)) {
            for (const std::uint32_t routeId : network.routes)
                if (const CMepRoute* route = findRoute(transaction, routeId))
                    changes.push_back(makeRigidChange(*route, by, transaction));
        } else {
            // Only chosen terminals get the vector here; the rest is left to moveWithRoutes.
            for (const std::uint32_t terminalId : network.terminals.intersection(terminals))
                partly.emplace(terminalId, by);
        }
    }
    if (!partly.empty()) {
        auto moved = moveWithRoutes(std::move(partly), m_carriedIds, transaction);
        if (!moved)
            return false;
        // These moves replace the plain vector entered above and may add further terminals.
        for (const auto& [id, move] : moved->moves)
            m_moves[id] = move;
        std::ranges::move(moved->changes, std::back_inserter(changes));
    }
    auto followed = changeRoutes(changes, transaction);
    if (!followed)
        return false;
    m_followedIds = std::move(*followed);
    return true;
}

} // namespace activity
