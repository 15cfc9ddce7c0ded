#pragma once

#include "model/core/ItemIdSet.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RoutePlaces.h"

namespace aec {

class ITransaction;

// Which way a piece of a route ran, and runs now. Both have length 1.
struct TurnedPiece
{
    MbVector3D before;
    MbVector3D now;

    bool isTurned() const { return before * now < 0 || !before.Colinear(now); }
};

// A route on its way to a new path.
class RouteChange
{
public:
    // The model has the route as it was, with what sat on it, and keeps both as long as the change is asked for moves.
    // Without moves of the corners the route is drawn anew.
    RouteChange(const CMepRoute& route, const IObjectProvider& model, RoutePath path,
                std::vector<MbVector3D> cornerMoves = {});

    std::uint32_t getRouteId() const { return m_route->getId(); }
    const IObjectProvider& getModel() const { return *m_model; }
    const MbContour3D& getOldPath() const { return *m_route->getPath(); }
    const RoutePath& getPath() const { return m_path; }

    // How far a place on the old path goes, and with it whatever sits or branches off there. It goes with the corner
    // that it is at, or up to which fittings sit one at the other; else it keeps its distance from the point of its
    // segment that moves least: an end, unless these part or meet.
    MbVector3D getMoveAt(double t) const;
    // The pieces that meet at a place on the old path: one, or two at a corner.
    std::vector<TurnedPiece> getPiecesAt(double t) const;
    // How the section of a pipe lies there: its Y axis, aside of the first piece.
    TurnedPiece getSectionAt(double t) const;
    bool isCorner(double t) const;
    std::optional<MbVector3D> getRigidMove() const; // when all corners move alike

    // Whether a fitting or an accessory isn't where it was on the old path.
    bool hasOwnPlace(const CRouteBasedShape& shape) const;

private:
    // Else each place looks for its own on the new path.
    bool hasSameCorners() const { return !m_cornerMoves.empty(); }
    TurnedPiece getPiece(std::size_t segment) const;
    TurnedPiece findPieceOfPath(std::size_t segment, const MbCartPoint3D& point) const;
    bool touchesCorner(double t, std::size_t corner) const;
    MbVector3D findMoveToPath(double t) const;

    const CMepRoute* m_route;
    const IObjectProvider* m_model;
    RoutePath m_path;
    std::vector<MbVector3D> m_cornerMoves; // of the old path, ends included; empty for a path with other corners
    mutable std::optional<std::vector<RouteStretch>> m_stretches; // of what sat on the old path
};

// How the transaction has drawn a route anew. Nothing for one that runs as before.
std::optional<RouteChange> findRouteChange(std::uint32_t id, const ITransaction& transaction);

RouteChange makeRigidChange(const CMepRoute& route, const MbVector3D& move, const IObjectProvider& model);

// Gives the routes their new paths and takes along the fittings and accessories on them, turned as their pieces are.
// Returns the routes and shapes that moved; nothing, and the model is as it was, when a shape would be lost.
std::optional<CItemIdSet> changeRoutes(const std::vector<RouteChange>& changes, ITransaction& transaction);

} // namespace aec
