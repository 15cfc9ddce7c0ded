#pragma once

#include "model/mep/ConstraintContourEditor.h"
#include "model/mep/MepRouteMoveVectors.h"
#include "model/mep/RouteChanges.h"

namespace aec {

// Reshapes routes whose ends are moved, and those that branch off them, so that all stay joined.
class CMepRouteModifier
{
public:
    // The moves say which routes go as a whole. How far the ends really go is said in solve().
    CMepRouteModifier(const RouteEndMoves& moves, const IObjectProvider& provider);

    // Moves a segment aside. Its neighbours stretch, and lead its corners along it where they run aslant.
    void pull(const CMepRoute& route, std::size_t segment, const MbVector3D& move);

    // Lets ends slide along routes that stay, where the others of the route leave that to be wished for. What an end
    // gains by it is added to the vectors of its route.
    void attachToParentRoutes(CMepRouteMoveVectors& vectors);

    // The routes that change; nothing when the ends can't go there.
    std::optional<std::vector<RouteChange>> solve(const RouteEndMoves& moves);

private:
    cce::CPoint addRoute(const CMepRoute& route, RouteEnd end);
    void addRoute(const CMepRoute& route, std::size_t firstCorner, std::size_t lastCorner);
    void addBranch(const CMepRoute& route, std::size_t firstCorner, const RouteBranch& branch);
    void attachToParentRoute(const CMepRoute& route, RouteEnd end, CMoveVectors& vectors);
    cce::CPoint getEndPoint(std::uint32_t routeId, RouteEnd end) const;

    const RouteEndMoves m_moves;
    const IObjectProvider& m_provider;
    cce::CConstraintContourEditor m_editor;
    std::map<std::uint32_t, cce::CRoute> m_routes;
    std::map<std::pair<std::uint32_t, RouteEnd>, CMoveVectors> m_pulledVectors; // of the runs next to these ends
};

} // namespace aec
