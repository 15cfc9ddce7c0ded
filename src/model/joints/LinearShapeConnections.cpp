/*
 * Turns changes of linear shapes into joints that fit again, working on the objects of a
 * transaction. settleJoints picks the shapes whose joints no longer hold and hands them to
 * validateLinearShapes, which takes them out of their joints, sorts out degenerate ones and joins
 * the rest anew. The solver only says which shapes meet at which points; applyJoints then fetches
 * these shapes for modification and runs the passes of the connector over them. Connections are
 * recorded on both partners, so whatever takes a shape out has to clear the partner's record too.
 * Where the state before the change matters, it is read from the base of the transaction.
 */
#include "model/joints/LinearShapeConnections.h"

#include "aecmath/Curves.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Wall.h"
#include "model/joints/LinearShapeConnectionSolver.h"
#include "model/joints/LinearShapeConnector.h"
#include "model/joints/MeshWalls.h"
#include "model/joints/StackedWalls.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ValidationResult.h"

#include <map>
#include <ranges>
#include <set>

namespace aec {
namespace drawing {

namespace {

// Each is joined with its own kind alone.
constexpr const ShapeType* c_joinedTypes[] = {&ShapeTypes::Wall, &ShapeTypes::WallFooting, &ShapeTypes::Railing};

// Callers in applyJoints use the result at once, so there the id must be that of a linear shape
// which the transaction still holds.
CLinearShape* getForModify(ITransaction& transaction, std::uint32_t id)
{
    return shapeCast<CLinearShape>(transaction.getForModify(id));
}

using Shapes = std::vector<CLinearShape*>;
using JointsById = std::map<std::uint32_t, std::vector<const LinearShapesJoint*>>;

// Walls that stand in for meshes take part in the joints. They must live until these are made.
std::vector<std::unique_ptr<CWall>> addStandIns(const std::vector<LinearShapesJoint>& joints,
                                                std::vector<Shapes>& members, double widest,
                                                const ITransaction& transaction)
{
    // One member is enough to tell the level, as the shapes of a joint are of one storey. Each
    // joint must have at least one shape, or front() has nothing to return.
    CItemIdSet levels;
    MbRect area;
    for (std::size_t i = 0; i < joints.size(); ++i) {
        levels.insert(members[i].front()->getLevelId());
        area |= joints[i].point;
    }
    // So far the area spans the bare points, and with a single joint it has no size at all. The
    // greatest thickness widens it to meshes that lie beside a point.
    area.Enlarge(widest);
    const CMeshWalls meshWalls(transaction, transaction.getIdsByType(CIfcMeshShape::c_typeCode), levels, area);
    std::vector<std::unique_ptr<CWall>> standIns;
    for (std::size_t i = 0; i < joints.size(); ++i)
        if (const auto* wall = shapeCast<CWall>(members[i].front()))
            for (std::unique_ptr<CWall>& standIn : meshWalls.makeStandIns(joints[i].point, *wall)) {
                // The raw pointer is taken before the move, which would leave standIn empty. It
                // stays valid while standIns grows, because only the owning pointers are moved and
                // not the walls.
                members[i].push_back(standIn.get());
                standIns.push_back(std::move(standIn));
            }
    return standIns;
}

// A step is a shape so short that its joints may share one place. These are the joints of all that may be one.
JointsById findJointsOfSteps(const std::vector<LinearShapesJoint>& joints, const std::vector<Shapes>& members,
                             double widest)
{
    // The greatest thickness of all makes this a generous choice: with 300 as the widest, shapes
    // up to 600 long are kept. findNextShapes narrows it down for each neighbour. The map points
    // into the list of joints, which must not change while the map is in use.
    JointsById found;
    for (std::size_t i = 0; i < joints.size(); ++i)
        for (const CLinearShape* shape : members[i])
            if (shape->getGlobalBaseline().length() <= 2 * widest)
                found[shape->getId()].push_back(&joints[i]);
    return found;
}

// What goes on at the other end of a step, and nothing for other shapes.
std::vector<const CLinearShape*> findNextShapes(const CLinearShape& shape, const MbCartPoint& point,
                                                const JointsById& jointsOfSteps, const IObjectProvider& provider)
{
    const auto joints = jointsOfSteps.find(shape.getId());
    if (joints == jointsOfSteps.end())
        return {};
    const aecmath::CElement2D& baseline = shape.getGlobalBaseline();
    // From here on all is about the far end of the step, opposite to the joint at the given point.
    const MbCartPoint end = baseline.limitPoint(aecmath::invertEndPointType(shape.getEndByPoint(point)));
    // Two sources are needed. Connections tell of joints that are recorded already, while the
    // joints being applied may not have come to that end yet and so have recorded nothing there.
    CItemIdSet ids;
    for (const PointConnection& connection : shape.getPointConnections())
        if (connection.isAt(end))
            ids.insert(connection.shapeId);
    for (const LinearShapesJoint* joint : joints->second)
        if (joint->point.IsSame(end, aecmath::wallMeetingTolerance))
            ids |= CItemIdSet(joint->shapes.begin(), joint->shapes.end());
    ids.erase(shape.getId());
    std::vector<const CLinearShape*> next;
    for (const std::uint32_t id : ids)
        next.push_back(shapeCast<CLinearShape>(provider.get(id)));
    // A null is dropped first, before its thickness is read. The length is then measured against
    // each neighbour's own thickness: a step of 500 leads on to a shape 300 thick, since 500 is
    // within 600, but not to one 200 thick, where the limit is 400. A shape that passes the far
    // end without ending there doesn't continue the step either.
    std::erase_if(next, [&](const CLinearShape* other) {
        return !other || baseline.length() > 2 * other->getThickness() ||
               !aecmath::isEndPoint(other->getGlobalBaseline(), end, aecmath::wallMeetingTolerance);
    });
    return next;
}

// Each pass goes over all joints before the next one begins, as LinearShapeConnector.h asks for.
void applyJoints(const std::vector<LinearShapesJoint>& joints, ITransaction& transaction)
{
    if (joints.empty())
        return;
    std::vector<Shapes> members(joints.size());
    double widest = 0;
    for (std::size_t i = 0; i < joints.size(); ++i)
        for (const std::uint32_t id : joints[i].shapes) {
            members[i].push_back(getForModify(transaction, id));
            widest = std::max(widest, members[i].back()->getThickness());
        }
    const auto standIns = addStandIns(joints, members, widest, transaction);
    const JointsById jointsOfSteps = findJointsOfSteps(joints, members, widest);

    const auto forEachJoint = [&](const auto& pass) {
        for (std::size_t i = 0; i < joints.size(); ++i)
            pass(members[i], joints[i].point);
    };
    // The order matters. First the old connections among the shapes of a joint go and straight
    // ends are drawn out, so that the sides are long enough to be cut. Then the sides are joined,
    // and only after that can it be told which ends have found no corner or tee and may overlap
    // others. Centre lines come last, as they end at the final cuts.
    forEachJoint(prolongEnds);
    for (const auto join : {connectSides, partOverlaps})
        forEachJoint([&](const Shapes& shapes, const MbCartPoint& point) {
            // The next shapes are looked up at each call and not in advance, so connections that
            // earlier joints of the same pass have recorded are seen.
            join(shapes, point,
                 [&](const CLinearShape& shape) { return findNextShapes(shape, point, jointsOfSteps, transaction); });
        });
    forEachJoint(connectCenterlines);

    for (const std::unique_ptr<CWall>& standIn : standIns)
        for (const std::uint32_t id : getPointConnectedShapeIds(*standIn))
            if (shapeCast<CLinearShape>(transaction.get(id))) // not another mesh
                getForModify(transaction, id)->removeConnectionsWith(standIn->getId());
}

using WallEnds = std::set<std::pair<std::uint32_t, aecmath::eEndPoints>>;

// Ends of walls at others that an import has kept as meshes: those that are joined with them, or all that touch them.
WallEnds findEndsAtMeshes(const CItemIdSet& ids, const CItemIdSet& meshIds, const IObjectProvider& objects,
                          bool all = false)
{
    // Without meshes no wall is collected and the search ends early. Walls with an empty baseline
    // are left out, as they have no ends to look at.
    CItemIdSet levels;
    MbRect area;
    std::vector<const CWall*> walls;
    if (!meshIds.empty())
        for (const std::uint32_t id : ids)
            if (const auto* wall = shapeCast<CWall>(objects.get(id)); wall && !wall->getGlobalBaseline().isEmpty()) {
                walls.push_back(wall);
                levels.insert(wall->getLevelId());
                area |= wall->getGlobalBaseline().getGabarit();
            }
    if (walls.empty())
        return {};
    WallEnds ends;
    const CMeshWalls meshes(objects, meshIds, levels, area);
    for (const CWall* wall : walls)
        for (const auto end : {aecmath::eEndPoints::Begin, aecmath::eEndPoints::End})
            if (const MbCartPoint point = wall->getLimitPoint(end);
                all ? meshes.touch(point, wall->getLevelId()) : !meshes.makeStandIns(point, *wall).empty())
                ends.emplace(wall->getId(), end);
    return ends;
}

// Joints of those ends that meet no other wall.
std::vector<LinearShapesJoint> findLoneJoints(WallEnds ends, const std::vector<LinearShapesJoint>& others,
                                              const IObjectProvider& objects)
{
    // The point is where the end lies in these objects now, even if the end was found in an
    // earlier state. Each id must therefore be that of a wall that still exists here.
    const auto getPoint = [&](std::uint32_t id, aecmath::eEndPoints end) {
        return shapeCast<CWall>(objects.get(id))->getLimitPoint(end);
    };
    // An end is dropped only if its wall takes part in the joint and the end itself lies at the
    // joint's point. A wall that is joined at its beginning can so still have a lone joint at its
    // end.
    if (!ends.empty())
        for (const LinearShapesJoint& joint : others)
            for (const std::uint32_t id : joint.shapes)
                for (const auto end : {aecmath::eEndPoints::Begin, aecmath::eEndPoints::End})
                    if (const auto found = ends.find({id, end});
                        found != ends.end() && joint.point.IsSame(getPoint(id, end), aecmath::wallMeetingTolerance))
                        ends.erase(found);
    std::vector<LinearShapesJoint> joints;
    for (const auto& [id, end] : ends)
        joints.push_back({getPoint(id, end), {id}});
    return joints;
}

// Its ends still fit its neighbours, if these came along.
bool isSameButMoved(const CLinearShape& before, const CLinearShape& now)
{
    // A copy of the old shape is put at the new placement. If its sides then equal the present
    // ones, nothing but the placement has changed: a wall shifted by 500 passes, one made longer
    // by 500 doesn't.
    const std::unique_ptr<IModelObject> moved = before.clone();
    auto& shape = static_cast<CLinearShape&>(*moved);
    shape.setPlacement(now.getPlacement());
    return shape.getSides() == now.getSides() && before.getLevelId() == now.getLevelId();
}

// Whether it was raised, or lowered, and what it is joined with wasn't, or not by as much.
bool hasRisenAlone(const CLinearShape& shape, const CModelChanges& changes)
{
    // The rise is that of the lower edge. A shape that is new or gone counts as not risen, so a
    // wall raised by 200 beside a new partner has risen alone, while one whose partners all rose
    // by 200 hasn't.
    const auto getRise = [&](std::uint32_t id) {
        const auto *before = changes.getBefore<CLinearShape>(id), *now = changes.getNow<CLinearShape>(id);
        return aecmath::MetricPrecise(before && now ? now->getVerticalExtent().min - before->getVerticalExtent().min
                                                    : 0);
    };
    return std::ranges::any_of(getPointConnectedShapeIds(shape),
                               [&](std::uint32_t partner) { return getRise(partner) != getRise(shape.getId()); });
}

// Short walls that were steps beside one of this thickness, or are some now.
CItemIdSet findStepsBeside(const CLinearShape& shape, double thickness, const CModelChanges& changes)
{
    // The caller passes the greater of the old and the new thickness, which covers both cases. If
    // a wall goes from 300 to 200, a partner 500 long was a step before (limit 600) and is none
    // now (limit 400), and its joints have to be made anew.
    CItemIdSet steps;
    for (const std::uint32_t id : getPointConnectedShapeIds(shape))
        if (const auto* partner = changes.getNow<CLinearShape>(id);
            partner && partner->getGlobalBaseline().length() <= 2 * thickness)
            steps.insert(id);
    return steps;
}

// Those of the shapes that have come to others, or have left some, or pass them at another height.
CItemIdSet selectWithOtherPartners(const CItemIdSet& shapes, const IObjectProvider& objects)
{
    CItemIdSet found;
    for (const ShapeType* type : c_joinedTypes) {
        const CObjectSet own = filterByTypes(objects, shapes, {type->code});
        if (own.isEmpty())
            continue;
        // It is the partner's record that is asked. A shape whose own record names a partner that
        // doesn't name it in return counts as not joined.
        const auto isJoined = [&](std::uint32_t id, std::uint32_t partnerId, const MbCartPoint& point) {
            const auto* partner = shapeCast<CLinearShape>(objects.get(partnerId));
            return partner && hasConnection(*partner, *shapeCast<CLinearShape>(objects.get(id)), point);
        };
        const auto shareHeight = [&](std::uint32_t id, std::uint32_t partnerId) {
            return aecmath::areRectsOverlapped(shapeCast<CLinearShape>(objects.get(id))->getVerticalExtent(),
                                               shapeCast<CLinearShape>(objects.get(partnerId))->getVerticalExtent());
        };
        // Pairs of a shape and a partner that it meets at a shared height. They are kept for the
        // check in the other direction below.
        std::set<std::pair<std::uint32_t, std::uint32_t>> meeting;
        const CObjectSet others(objects, objects.getIdsByType(type->code) - own.getIds());
        for (const LinearShapesJoint& joint : solveConnections(own, others))
            for (const std::uint32_t id : joint.shapes)
                for (const std::uint32_t partner : joint.shapes)
                    if (own.has(id) && partner != id && shareHeight(id, partner)) {
                        meeting.emplace(id, partner);
                        if (!isJoined(id, partner, joint.point))
                            found.insert(id);
                    }
        // The reverse check: each recorded connection must belong to a pair that still meets, and
        // the partner must record it at the same point. This finds shapes that have left a partner
        // or no longer share a height with it.
        for (const std::uint32_t id : own.getIds())
            for (const PointConnection& connection : shapeCast<CLinearShape>(objects.get(id))->getPointConnections())
                if (!meeting.contains({id, connection.shapeId}) || !isJoined(id, connection.shapeId, connection.point))
                    found.insert(id);
    }
    return found;
}

// Closes corners in which walls stood that an import had kept as meshes. Where another one stands, all stays as it is.
CItemIdSet closeCornersOfMeshes(const CModelChanges& changes)
{
    ITransaction& model = changes.now;
    const CItemIdSet& walls = model.getIdsByType(CWall::c_typeCode);
    // The removed meshes exist only in the base, so the ends are looked for there, with the walls
    // as they stood before the change.
    WallEnds ends = findEndsAtMeshes(walls, changes.getRemovedIds(CIfcMeshShape::c_typeCode), model.getBase(), true);
    if (ends.empty())
        return {};
    // This second search uses the present model. An end that touches a mesh there is taken off the
    // list and keeps its form.
    for (const auto& end : findEndsAtMeshes(walls, model.getIdsByType(CIfcMeshShape::c_typeCode), model, true))
        ends.erase(end);
    CItemIdSet ids;
    for (const auto& [id, end] : ends)
        ids.insert(id);
    std::vector<LinearShapesJoint> joints = solveConnections({model, ids}, {model, walls - ids});
    // findLoneJoints returns a list of its own before anything is appended, so joints can be read
    // and extended in one statement.
    std::ranges::move(findLoneJoints(ends, joints, model), std::back_inserter(joints));
    applyJoints(joints, model);
    return ids;
}

// The shapes may be gone already.
void disconnect(const CItemIdSet& ids, ITransaction& transaction)
{
    // Both states are asked, because a removed shape has its connections only in the base, and one
    // that was changed may have others now than it had there.
    CItemIdSet partners;
    for (const std::uint32_t id : ids)
        for (const IModelObject* state : {transaction.get(id), transaction.getBaseObject(id)})
            if (const auto* shape = shapeCast<CLinearShape>(state))
                partners |= shape->getConnectedShapeIds();
    CObjectSet leaving(transaction, CObjectSet::Content::Empty);
    leaving |= ids;
    std::vector<LinearShapesJoint> joints;
    for (const ShapeType* type : c_joinedTypes)
        std::ranges::move(
            solveDisconnections(leaving, filterByTypes(transaction, partners - ids, {type->code}).getIds()),
            std::back_inserter(joints));

    // Shapes without connections are not even opened for modification.
    const auto getJoined = [&](std::uint32_t id) {
        const auto* shape = shapeCast<CLinearShape>(transaction.get(id));
        const bool isJoined =
            shape && !shape->getConnectedShapeIds().empty(); // or else its ends may be those of a file
        return isJoined ? getForModify(transaction, id) : nullptr;
    };
    // This has to come before the connections are cleared, since they tell which ends have joints
    // and are to be restored. Cleared first, the shapes would also no longer pass getJoined.
    for (const std::uint32_t id : ids)
        if (CLinearShape* shape = getJoined(id))
            shape->updateCenterlineAndSides(); // leaves ends without joints as they are
    for (const std::uint32_t id : ids)
        if (CLinearShape* shape = getJoined(id))
            shape->clearConnections();
    // A partner known only from the base may have no connection with the leaving shapes any more;
    // then the intersection is empty and it isn't altered.
    for (const std::uint32_t id : partners - ids)
        if (CLinearShape* partner = getJoined(id))
            for (const std::uint32_t leavingId : partner->getConnectedShapeIds().intersection(ids))
                partner->removeConnectionsWith(leavingId);
    // Comes last, so that the remaining shapes are joined with each other after all records of the
    // leaving ones are gone.
    applyJoints(joints, transaction);
}

} // namespace

void connectLinearShapes(const CObjectSet& first, const CObjectSet& second, ITransaction& transaction)
{
    std::vector<LinearShapesJoint> joints = solveConnections(first, second);
    // Ends at meshes, and those that have just left one and are free again.
    const IObjectProvider& before = transaction.getBase();
    WallEnds ends = findEndsAtMeshes(first.getIds(), transaction.getIdsByType(CIfcMeshShape::c_typeCode), transaction);
    // An end that was at a mesh before the change may need its plain form back. Ends found in both
    // states are kept once, as this is a set.
    ends.merge(findEndsAtMeshes(first.getIds(), before.getIdsByType(CIfcMeshShape::c_typeCode), before));
    std::ranges::move(findLoneJoints(ends, joints, transaction), std::back_inserter(joints));
    applyJoints(joints, transaction);
    connectStackedWalls(first, second, transaction);
}

void disconnectLinearShapes(const CObjectSet& shapes, ITransaction& transaction)
{
    disconnect(shapes.getIds(), transaction);
}

std::shared_ptr<IValidationResult> checkLinearShapes(const CItemIdSet& objects, const IObjectProvider& provider)
{
    // Objects that the filter leaves out appear in neither set.
    CItemIdSet valid, degenerate;
    for (const IModelObject* shape : filterByTypes(provider, objects, {CLinearShape::c_typeCode}))
        (shape->isDegenerate() ? degenerate : valid).insert(shape->getId());
    return std::make_shared<CValidationSingleResult>(valid, degenerate, degenerate);
}

std::shared_ptr<IValidationResult> validateLinearShapes(const CItemIdSet& objects, const CItemIdSet& environment,
                                                        ITransaction& transaction)
{
    // Done ahead of the check, so that shapes found degenerate are out of their joints as well.
    disconnect(objects, transaction);
    const auto result = checkLinearShapes(objects, transaction);
    for (const ShapeType* type : c_joinedTypes) {
        // Only valid shapes are joined again. All of the given objects are taken out of the
        // environment, or else a degenerate one could come back into a joint as a partner.
        const CObjectSet changed = filterByTypes(transaction, result->getValidObjects(), {type->code});
        if (!changed.getIds().empty())
            connectLinearShapes(changed, filterByTypes(transaction, environment - objects, {type->code}), transaction);
    }
    return result;
}

CItemIdSet settleJoints(const CModelChanges& changes)
{
    const CItemIdSet changed = changes.getChangedIds(CLinearShape::c_typeCode), moved = changes.getMovedIds();
    // Removed shapes are included so that their former partners get their ends back; disconnect
    // finds these partners in the base.
    CItemIdSet anew = changes.getRemovedIds(CLinearShape::c_typeCode);
    for (const std::uint32_t id : changed) {
        const auto *before = changes.getBefore<CLinearShape>(id), *now = changes.getNow<CLinearShape>(id);
        // New shapes are always joined anew, as are those with another form or level. For a moved
        // shape a change of height matters only if its partners didn't rise with it. For one that
        // wasn't moved, any other vertical extent is enough.
        if (!before || !isSameButMoved(*before, *now) ||
            (moved.has(id) ? hasRisenAlone(*now, changes) : before->getVerticalExtent() != now->getVerticalExtent()))
            anew.insert(id);
        if (before && before->getThickness() != now->getThickness())
            anew |= findStepsBeside(*now, std::max(before->getThickness(), now->getThickness()), changes);
    }
    // Only the shapes not chosen yet are tested, as this needs a search for joints and the others
    // are redone anyway.
    anew |= selectWithOtherPartners(changed - anew, changes.now);
    if (!anew.empty())
        validateLinearShapes(anew, changes.now.getIdsByType(CLinearShape::c_typeCode), changes.now);
    // Runs even if no linear shape has changed, since removing a mesh alone can free the ends of
    // walls.
    anew |= closeCornersOfMeshes(changes);
    // Covers what was changed or lifted without being in anew. For the shapes that
    // validateLinearShapes joins, connectLinearShapes has already called connectStackedWalls.
    return anew | updateStackedWalls((changed | changes.liftedIds) - anew, changes.now);
}

// Both records get the same point and type, which is why selectWithOtherPartners can rely on the
// partner's one.
void connect(CLinearShape& a, CLinearShape& b, const MbCartPoint& point, ePointConnectionType type)
{
    a.addPointConnection(point, b.getId(), type);
    b.addPointConnection(point, a.getId(), type);
}

// Reads the record of the first shape alone, so the order of the arguments matters if the two
// records may differ. One single connection has to meet all the conditions given.
bool hasConnection(const CLinearShape& shape, const CLinearShape& other, const std::optional<MbCartPoint>& point,
                   std::optional<ePointConnectionType> type)
{
    const auto& connections = shape.getPointConnections();
    return std::any_of(connections.begin(), connections.end(), [&](const PointConnection& connection) {
        return connection.shapeId == other.getId() && (!point || connection.isAt(*point)) &&
               (!type || connection.type == *type);
    });
}

// A partner that is joined at both ends is listed once.
CItemIdSet getPointConnectedShapeIds(const CLinearShape& shape)
{
    CItemIdSet ids;
    for (const PointConnection& connection : shape.getPointConnections())
        ids.insert(connection.shapeId);
    return ids;
}

CItemIdSet getPointConnectedShapeIdsAt(const CLinearShape& shape, const MbCartPoint& point, ePointConnectionType type)
{
    CItemIdSet ids;
    for (const PointConnection& connection : shape.getPointConnections())
        if (connection.isAt(point) && connection.type == type)
            ids.insert(connection.shapeId);
    return ids;
}

CItemIdSet getCurveConnectedShapeIds(const CLinearShape& shape)
{
    CItemIdSet ids;
    for (const CurveConnection& connection : shape.getCurveConnections())
        ids.insert(connection.shapeId);
    return ids;
}

} // namespace drawing
} // namespace aec
