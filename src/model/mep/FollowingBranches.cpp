// The place at which a branch is joined goes with its main, and a tee keeps its angle. So where the main gets another
// direction, the first piece of the branch turns with it. Its other pieces keep their directions, and the nearest ones
// stretch until the far end of the branch is where it was. What they can't do is left to the tee, which slides along
// the main, and at last to the first piece, which leans aside of the main: the tee can turn about that.
//
// A free end stays as well as it can while the branch only has to stretch. Else the whole branch turns with the main,
// as one does that is joined to it at both ends.
#include "model/mep/FollowingBranches.h"

#include "aecmath/Curves3D.h"
#include "model/mep/ConstraintContourEditor.h"
#include "model/mep/MoveVectors.h"
#include "model/mep/RouteChanges.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/ITransaction.h"

#include <unordered_map>

namespace aec {

namespace {

MbVector3D getUnit(MbVector3D vector)
{
    vector.Normalize();
    return vector;
}

// Drains fall a little, and the fittings on them are square: what is nearly level or upright counts as such.
MbVector3D makeSquare(const MbVector3D& direction)
{
    constexpr double least = aecmath::Constants::ROUTE_PORT_ANGLE_PRECISION_SIN;
    const MbVector3D rise(0, 0, direction.z), run = direction - rise;
    return getUnit(rise.Length() <= least ? run : run.Length() <= least ? rise : direction);
}

// The shortest one.
MbMatrix3D makeTurn(const MbVector3D& from, const MbVector3D& to)
{
    MbVector3D axis = from | to;
    if (axis.IsZero())
        axis = from.Colinear(MbVector3D::zAxis) ? MbVector3D::xAxis : MbVector3D::zAxis;
    MbMatrix3D turn;
    turn.Rotate(MbAxis3D(MbCartPoint3D(), axis), from.Angle(to));
    return turn;
}

class CFollowingBranch
{
public:
    // The end was at a place of the main, and the far end goes to a point.
    CFollowingBranch(const CMepRoute& route, RouteEnd end, const RouteChange& main, double t, const MbCartPoint3D& goal,
                     const IObjectProvider& model)
        : m_route(route),
          m_model(model),
          m_main(main),
          m_t(t),
          m_goal(goal),
          m_end(end),
          m_farEnd(getOtherEnd(end)),
          m_firstPiece(end == RouteEnd::Source ? 0 : route.getPath()->GetSegmentsCount() - 1),
          m_isFree(!model.get(getRouteTerminal(route, m_farEnd).itemId))
    {
        const TurnedPiece under = main.getPiecesAt(t).front();
        const MbCartPoint3D joint = getRouteEndPoint(route, end);
        m_along = makeSquare(under.now);
        m_move = makeTurn(makeSquare(under.before), m_along);
        m_move.Move(joint + main.getMoveAt(t) - joint * m_move);
    }

    RouteChange follow(bool canSlide) const
    {
        const SPtr<MbContour3D> whole = m_route.getPath()->Duplicate();
        whole->Transform(m_move);
        const std::vector<std::uint32_t>& ids = m_route.getRoutePath().pointIds;
        const bool turns = !getWay(*whole).Colinear(getWay(*m_route.getPath()));
        if (m_isFree ? turns : whole->GetLimitPoint(int(m_farEnd)).IsSame(m_goal))
            return {m_route, m_model, {whole, ids}};

        std::vector<SPtr<MbCurve3D>> pieces = m_route.getPath()->Duplicate()->GetSegments();
        const SPtr<MbCurve3D>& first = whole->GetSegment(m_firstPiece);
        const MbVector3D move =
            first->GetLimitPoint(int(m_farEnd)) - pieces[m_firstPiece]->GetLimitPoint(int(m_farEnd));
        for (const SPtr<MbCurve3D>& piece : pieces)
            piece->Move(move);
        pieces[m_firstPiece] = first;
        const RoutePath turned(new MbContour3D(std::move(pieces)), ids);
        std::optional<RouteChange> change = canSlide ? stretch(turned, true) : std::nullopt;
        if (!change)
            change = stretch(turned, false);
        return change ? *change : RouteChange(m_route, m_model, m_route.getRoutePath());
    }

private:
    MbVector3D getWay(const MbContour3D& path) const { return path.GetSegment(m_firstPiece)->GetLimitTangent(1); }

    // Brings the far end to its goal.
    std::optional<RouteChange> stretch(const RoutePath& path, bool canSlide) const
    {
        cce::CConstraintContourEditor editor;
        const cce::CRoute route = editor.createRoute(path);
        const cce::CSegment& first = route.segments[m_firstPiece];
        CMoveVectors ways;
        const auto leadsOut = [&](const MbVector3D& way) { // by so much that little of it is enough
            const MbVector3D rest = way - ways.project(way);
            return rest.Length() > 0.5 && ways.add(rest);
        };
        for (std::size_t i = 0; i < route.segments.size(); ++i) {
            const std::size_t piece = m_end == RouteEnd::Source ? i : m_firstPiece - i;
            if (leadsOut(path.curve->GetSegment(piece)->GetLimitTangent(1)))
                editor.setStretchable(route.segments[piece], true);
        }
        const auto [joint, end] = m_end == RouteEnd::Source ? std::pair(route.getFirstPoint(), route.getLastPoint())
                                                            : std::pair(route.getLastPoint(), route.getFirstPoint());
        const MbVector3D toGoal = m_goal - editor.getPoint(end);
        if (m_isFree) {
            editor.movePointIfPossible(end, toGoal);
            canSlide = false;
        } else {
            editor.movePoint(end, toGoal);
        }
        if (canSlide && !m_main.isCorner(m_t) && leadsOut(m_along)) {
            const MbContour3D& main = *m_main.getPath().curve;
            const auto piece = main.FindSegment(main.NearPointProjection(editor.getPoint(joint))).first;
            editor.putOnSegment(joint, *main.GetSegment(piece));
        } else {
            editor.fix(joint);
        }
        if (!m_isFree)
            for (const MbVector3D& aside : {getUnit(m_along | getWay(*path.curve)), m_along, MbVector3D::xAxis,
                                            MbVector3D::yAxis, MbVector3D::zAxis})
                if (leadsOut(aside))
                    editor.addLean(first, aside);
        if (!editor.solve())
            return std::nullopt;

        std::vector<MbVector3D> moves;
        for (std::size_t i = 0; i <= route.segments.size(); ++i) {
            const MbVector3D move = editor.getPoint(route.getCorner(i)) - m_route.getPath()->PointOn(double(i));
            moves.push_back(move.IsZero(c_leastMove) ? MbVector3D() : move);
        }
        const bool stays = std::ranges::all_of(moves, [](const MbVector3D& move) { return move.Length2() == 0; });
        return RouteChange(m_route, m_model, stays ? m_route.getRoutePath() : editor.toPath(route), std::move(moves));
    }

    const CMepRoute& m_route;
    const IObjectProvider& m_model;
    const RouteChange& m_main;
    const double m_t;
    const MbCartPoint3D m_goal;
    const RouteEnd m_end;
    const RouteEnd m_farEnd;
    const std::size_t m_firstPiece;
    const bool m_isFree; // at the far end
    MbVector3D m_along;  // the main
    MbMatrix3D m_move;   // of what is fixed to the main
};

class CFollowingBranches
{
public:
    CFollowingBranches(const ITransaction& model, bool canTeesSlide) : m_model(model), m_canTeesSlide(canTeesSlide) {}

    void follow(const RouteChange& main)
    {
        const auto [place, isNew] = m_places.try_emplace(main.getRouteId(), m_changes.size());
        if (isNew)
            m_changes.push_back(main);
        else
            m_changes[place->second] = main;
        for (const RouteBranch& joint : getRouteBranches(*findRoute(m_model, main.getRouteId()), m_model)) {
            const CMepRoute& branch = *findRoute(m_model, joint.routeId);
            const auto t = findPlace(branch, joint.end, main);
            if (!t || (main.getMoveAt(*t).Length2() == 0 && !main.getPiecesAt(*t).front().isTurned()))
                continue;
            if (const RouteChange* known = findChange(joint.routeId)) { // in a ring it may have followed its other end
                const bool isJoined = findOnRoute(*main.getPath().curve, getEnd(*known, joint.end)).has_value();
                if (isJoined || known == &m_changes.front() || ++m_repeats > c_mostRepeats)
                    continue;
            }
            const MbCartPoint3D goal = findGoal(branch, getOtherEnd(joint.end));
            follow(CFollowingBranch(branch, joint.end, main, *t, goal, m_model).follow(m_canTeesSlide));
        }
    }

    std::vector<RouteChange> takeChanges() { return std::move(m_changes); }

private:
    static constexpr int c_mostRepeats = 100; // rings can hold each other for ever

    static MbCartPoint3D getEnd(const RouteChange& change, RouteEnd end)
    {
        return change.getPath().curve->GetLimitPoint(int(end));
    }

    RouteChange* findChange(std::uint32_t routeId)
    {
        const auto found = m_places.find(routeId);
        return found == m_places.end() ? nullptr : &m_changes[found->second];
    }

    // Where the end of a branch was on its main. Nothing for one that was put elsewhere by itself.
    std::optional<double> findPlace(const CMepRoute& branch, RouteEnd end, const RouteChange& main) const
    {
        const MbCartPoint3D point = getRouteEndPoint(branch, end);
        const CMepRoute* before = findRoute(m_model.getBase(), branch.getId());
        const bool hasOwnPlace = before && !getRouteEndPoint(*before, end).IsSame(point, c_onRoute);
        return hasOwnPlace ? std::nullopt : findOnRoute(main.getOldPath(), point);
    }

    MbCartPoint3D findGoal(const CMepRoute& branch, RouteEnd end)
    {
        if (const RouteChange* change = findChange(branch.getId()))
            return getEnd(*change, end);
        const std::uint32_t mainId = getRouteTerminal(branch, end).itemId;
        const RouteChange* known = findChange(mainId);
        const auto main = known ? std::optional(*known) : findRouteChange(mainId, m_model);
        const auto t = main ? findPlace(branch, end, *main) : std::nullopt;
        return getRouteEndPoint(branch, end) + (t ? main->getMoveAt(*t) : MbVector3D());
    }

    const ITransaction& m_model;
    const bool m_canTeesSlide;
    std::vector<RouteChange> m_changes;                      // that of the main first
    std::unordered_map<std::uint32_t, std::size_t> m_places; // of the changes, by route
    int m_repeats = 0;
};

} // namespace

std::vector<RouteChange> followMain(const RouteChange& main, bool canTeesSlide, const ITransaction& model)
{
    CFollowingBranches branches(model, canTeesSlide);
    branches.follow(main);
    return branches.takeChanges();
}

} // namespace aec
