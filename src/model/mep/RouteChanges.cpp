/*
 * Works out how a route gets from its old path to a new one, and writes that change into a
 * transaction. A change holds one move for each corner of the old path; without these, each place
 * is matched with the new path by position and direction. The queries for moves, pieces and
 * sections all rest on that distinction. changeRoutes comes last: it finds the shapes that follow,
 * refuses before it writes anything, then moves the shapes and after them the routes.
 */
#include "model/mep/RouteChanges.h"

#include "aecmath/Curves3D.h"
#include "kernel/LinkedPoints.h"
#include "model/mep/FollowingShapes.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/ITransaction.h"

namespace aec {

namespace {

// Rounds a tiny move down to exactly zero, so that later tests such as Length2() == 0 can be
// exact.
MbVector3D getMove(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    const MbVector3D move = to - from;
    return move.IsZero(c_leastMove) ? MbVector3D() : move;
}

// A route that was already this short doesn't count, so it can still be moved.
bool losesItsLength(const RouteChange& change)
{
    return change.getOldPath().GetMetricLength() > c_leastPipe &&
           change.getPath().curve->GetMetricLength() <= c_leastPipe;
}

// A path of n segments has corners 0 to n: 0 is its start, i the end of segment i - 1.
MbCartPoint3D getCorner(const MbContour3D& path, std::size_t i)
{
    return i == 0 ? path.GetLimitPoint(1) : path.GetSegment(i - 1)->GetLimitPoint(2);
}

} // namespace

RouteChange::RouteChange(const CMepRoute& route, const IObjectProvider& model, RoutePath path,
                         std::vector<MbVector3D> cornerMoves)
    : m_route(&route), m_model(&model), m_path(std::move(path)), m_cornerMoves(std::move(cornerMoves))
{
    const std::size_t count = getOldPath().GetSegmentsCount();
    // Corners are paired by number, which needs equal counts of segments. Otherwise the list stays
    // empty, and the other methods search the new path instead.
    if (m_cornerMoves.empty() && m_path.curve->GetSegmentsCount() == count)
        for (std::size_t i = 0; i <= count; ++i)
            m_cornerMoves.push_back(getMove(getCorner(getOldPath(), i), getCorner(*m_path.curve, i)));
}

std::optional<MbVector3D> RouteChange::getRigidMove() const
{
    // Reads the first move, so hasSameCorners() has to be asked before this runs.
    const auto isFirst = [&](const MbVector3D& move) { return (move - m_cornerMoves[0]).Length2() == 0; };
    return hasSameCorners() && std::ranges::all_of(m_cornerMoves, isFirst) ? std::optional(m_cornerMoves[0])
                                                                           : std::nullopt;
}

bool RouteChange::hasOwnPlace(const CRouteBasedShape& shape) const
{
    const auto* before = shapeCast<CRouteBasedShape>(m_model->get(shape.getId()));
    return before && before != &shape && !aecmath::isEqual(before->getPlacement(), shape.getPlacement());
}

bool RouteChange::isCorner(double t) const
{
    const PathPlace place = getPathPlace(*m_route, t);
    return hasSameCorners() && (place.isAtStart() || place.isAtEnd());
}

TurnedPiece RouteChange::getPiece(std::size_t segment) const
{
    // A segment of (10, 0, 0) whose end alone moves by (0, 10, 0) becomes (10, 10, 0), a turn of
    // 45 degrees.
    MbVector3D before = getSegmentVector(*m_route, segment),
               now = before + (m_cornerMoves[segment + 1] - m_cornerMoves[segment]);
    if (now.IsZero())
        now = before; // it has lost its length, and still has its direction
    before.Normalize();
    now.Normalize();
    return {before, now};
}

MbVector3D RouteChange::getMoveAt(double t) const
{
    if (!hasSameCorners())
        return findMoveToPath(t);
    const PathPlace place = getPathPlace(*m_route, t);
    const MbVector3D &atStart = m_cornerMoves[place.segment], &atEnd = m_cornerMoves[place.segment + 1];
    if (place.isAtStart() || place.isAtEnd())
        return place.isAtStart() ? atStart : atEnd;
    const MbVector3D parting = atEnd - atStart;
    // Equal moves shift the whole segment, and would make findStillPoint divide by zero.
    if (parting.Length2() == 0)
        return atStart;
    const auto findStillPoint = [&] { // as a fraction of the segment
        if (touchesCorner(t, place.segment))
            return 0.;
        if (touchesCorner(t, place.segment + 1))
            return 1.;
        // The fraction s at which atStart + parting * s is shortest. With moves of -2 and 6 across
        // the segment, parting is 8 and s is 16 / 64 = 0.25; with 2 and 6 it is -0.5, which clamps
        // to the start.
        return std::clamp(-(atStart * parting) / parting.Length2(), 0., 1.);
    };
    const double still = findStillPoint();
    const double distance = (place.fraction - still) * getSegmentVector(*m_route, place.segment).Length();
    const TurnedPiece piece = getPiece(place.segment);
    // Beyond the move of the still point only the turn of the piece counts. If the end is pulled
    // straight out by 10, a fitting halfway stays put; if fittings fill the way to that end alone,
    // the still point is 1 and it moves by the full 10.
    const MbVector3D move = atStart + parting * still + (piece.now - piece.before) * distance;
    return move.IsZero(c_leastMove) ? MbVector3D() : move;
}

std::vector<TurnedPiece> RouteChange::getPiecesAt(double t) const
{
    const PathPlace place = getPathPlace(*m_route, t);
    // At an inner corner the range grows to the neighbour: the start of segment 2 gives pieces 1
    // and 2, and so does the end of segment 1.
    const std::size_t first = place.segment - (place.isAtStart() && place.segment > 0),
                      last = place.segment + (place.isAtEnd() && place.segment + 1 < getOldPath().GetSegmentsCount());
    std::vector<TurnedPiece> pieces;
    for (std::size_t i = first; i <= last; ++i)
        pieces.push_back(hasSameCorners() ? getPiece(i) : findPieceOfPath(i, getOldPath().PointOn(t) + getMoveAt(t)));
    return pieces;
}

// On a path with other corners: the piece at a point of it that runs most nearly the same way.
TurnedPiece RouteChange::findPieceOfPath(std::size_t segment, const MbCartPoint3D& point) const
{
    const MbVector3D before = getOldPath().GetSegment(segment)->GetLimitTangent(1);
    // Starts as zero, so a piece at right angles never wins. A piece drawn the other way round is
    // flipped, lest a reversed path count as a turn.
    MbVector3D now;
    for (const SPtr<MbCurve3D>& piece : m_path.curve->GetSegments())
        if (const MbVector3D along = piece->GetLimitTangent(1);
            findOnRoute(*piece, point) && std::abs(along * before) > std::abs(now * before))
            now = along * before < 0 ? -along : along;
    return {before, now.IsZero() ? before : now};
}

TurnedPiece RouteChange::getSectionAt(double t) const
{
    const auto getAxis = [](const MbContour3D& path, const MbCartPoint3D& point, const MbVector3D& along) {
        MbPlacement3D section = aecmath::createRoutePlacement(along);
        // Direction alone doesn't settle how a vertical pipe is turned about itself, so the old
        // and the new section each look at their own path.
        if (along.Colinear(MbVector3D::zAxis))
            aecmath::tuneToNearestRun(section, point, path);
        return section.GetAxisY();
    };
    const TurnedPiece along = getPiecesAt(t).front();
    const MbCartPoint3D point = getOldPath().PointOn(t);
    return {getAxis(getOldPath(), point, along.before), getAxis(*m_path.curve, point + getMoveAt(t), along.now)};
}

// Whether fittings sit one at the other from a place to a corner, without a pipe between.
bool RouteChange::touchesCorner(double t, std::size_t corner) const
{
    const MbContour3D& path = getOldPath();
    // Filled on the first call and kept, even if empty, so the model is searched once for each
    // change.
    if (!m_stretches) {
        m_stretches.emplace();
        for (const std::uint32_t id : m_model->getCarriedIds({getRouteId()}))
            if (const auto* shape = shapeCast<CRouteBasedShape>(m_model->get(id));
                shape && shape->getRoutePlacement() == eRoutePlacement::Attached)
                if (const auto stretch = getRouteStretch(*shape, path))
                    m_stretches->push_back(*stretch);
    }
    const double place = path.CalculateLength(path.GetTMin(), t);
    RouteStretch row{place, place};
    // A stretch qualifies if it reaches beyond the row and the gap to it is less than c_leastPipe.
    // Once taken in it no longer reaches beyond, so the loop ends. From a place at 40, stretches
    // 38 to 45 and 45 to 52 make a row that touches a corner at 52.
    const auto isNext = [&](const RouteStretch& other) {
        return (other.first < row.first || other.last > row.last) && other.last > row.first - c_leastPipe &&
               other.first < row.last + c_leastPipe;
    };
    for (auto next = std::ranges::find_if(*m_stretches, isNext); next != m_stretches->end();
         next = std::ranges::find_if(*m_stretches, isNext))
        row = {std::min(row.first, next->first), std::max(row.last, next->last)};
    // A corner's number is also its parameter on the contour, as each segment takes up one unit.
    const double length = path.CalculateLength(path.GetTMin(), double(corner));
    return row.first < length + c_leastPipe && row.last > length - c_leastPipe;
}

// To a path with other corners: from a corner to the next of these, from anywhere else to the next piece that runs the
// same way, if there is one.
MbVector3D RouteChange::findMoveToPath(double t) const
{
    const MbContour3D& path = *m_path.curve;
    const MbCartPoint3D point = getOldPath().PointOn(t);
    const PathPlace place = getPathPlace(*m_route, t);
    const MbVector3D along = getSegmentVector(*m_route, place.segment);
    const bool isCorner = (place.isAtStart() && place.segment > 0) ||
                          (place.isAtEnd() && place.segment + 1 < getOldPath().GetSegmentsCount());
    std::vector<MbCartPoint3D> places;
    for (std::size_t i = 0; i < path.GetSegmentsCount(); ++i) {
        const MbCurve3D& piece = *path.GetSegment(i);
        if (isCorner && i > 0)
            places.push_back(piece.GetLimitPoint(1));
        if (!isCorner && piece.GetLimitTangent(1).Colinear(along, linked::c_parallel))
            places.push_back(piece.PointOn(piece.NearPointProjection(point)));
    }
    if (places.empty())
        places.push_back(path.PointOn(path.NearPointProjection(point)));
    // A piece beside it comes before the end of a nearer one.
    const auto isElsewhere = [&](const MbCartPoint3D& p) {
        // Measures how far p lies ahead of or behind the point. For a point at (50, 0, 0) on a run
        // along X, (50, 30, 0) is beside it; (40, 0, 0) is nearer but lies 10 behind, and gives
        // way if that is more than c_onRoute.
        return std::abs((p - point) * along) > c_onRoute * along.Length();
    };
    if (!isCorner && !std::ranges::all_of(places, isElsewhere))
        std::erase_if(places, isElsewhere);
    return getMove(
        point, *std::ranges::min_element(places, {}, [&](const MbCartPoint3D& p) { return point.DistanceToPoint(p); }));
}

std::optional<RouteChange> findRouteChange(std::uint32_t id, const ITransaction& transaction)
{
    const CMepRoute *before = findRoute(transaction.getBase(), id), *now = findRoute(transaction, id);
    if (!before || !now || before->getRoutePath() == now->getRoutePath())
        return std::nullopt;
    // The change points at the route in the base of the transaction, which must outlive it.
    return RouteChange(*before, transaction.getBase(), now->getRoutePath());
}

RouteChange makeRigidChange(const CMepRoute& route, const MbVector3D& move, const IObjectProvider& model)
{
    const SPtr<MbContour3D> moved = route.getPath()->Duplicate();
    moved->Move(move);
    RoutePath path = route.getRoutePath();
    path.curve = moved;
    // Giving the moves outright keeps them exactly equal, as getRigidMove() needs; taken from
    // coordinates they could differ by rounding.
    return {route, model, path, std::vector(moved->GetSegmentsCount() + 1, move)};
}

std::optional<CItemIdSet> changeRoutes(const std::vector<RouteChange>& changes, ITransaction& transaction)
{
    if (changes.empty())
        return CItemIdSet();
    // The grounds to refuse are checked before the first write. A refusal differs from an empty
    // set, which says that there was nothing to do.
    const FollowingShapes shapes = findFollowingShapes(changes, transaction);
    if (!shapes.lost.empty() || std::ranges::any_of(changes, losesItsLength))
        return std::nullopt;

    std::vector<std::uint32_t> moved;
    for (const auto& [id, move] : shapes.moves) {
        const std::unique_ptr<IModelObject> shape = transaction.get(id)->clone();
        MbPlacement3D placement = static_cast<CRouteBasedShape&>(*shape).getPlacement();
        placement.Transform(move);
        static_cast<CRouteBasedShape&>(*shape).setPlacement(placement);
        transaction.transform(*shape, move);
        moved.push_back(id);
    }
    for (const RouteChange& change : changes) {
        const std::uint32_t id = change.getRouteId();
        moved.push_back(id);
        const std::unique_ptr<IModelObject> route = transaction.get(id)->clone();
        // After findRouteChange the change holds the very curve that the transaction's route has,
        // so only the shapes had to follow. The route still counts as moved.
        if (static_cast<CMepRoute&>(*route).getPath() == change.getPath().curve)
            continue; // it was drawn anew
        static_cast<CMepRoute&>(*route).setRoutePath(change.getPath());
        if (const auto move = change.getRigidMove()) {
            MbMatrix3D matrix;
            matrix.Move(*move);
            transaction.transform(*route, matrix);
        } else {
            transaction.modify(id, *route);
        }
    }
    return CItemIdSet(moved.begin(), moved.end());
}

} // namespace aec
