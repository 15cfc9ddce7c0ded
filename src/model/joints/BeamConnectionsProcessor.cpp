/*
 * Keeps the connections that beams store of each other in line with where their axes cross. A
 * collector first maps each point to the beams to connect or detach there, then
 * processBeamConnections() writes this into the beams through the transaction. For changed beams,
 * reconnectBeams() clears the old connections on both sides before it looks for crossings anew.
 * settleBeams() feeds it the ids from a set of changes.
 */
#include "model/joints/BeamConnectionsProcessor.h"

#include "aecmath/Curves3D.h"
#include "base/Assertion.h"
#include "kernel/Cube.h"
#include "model/elements/Beam.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"

#include <algorithm>

namespace aec::drawing {

namespace {

// Curve and box are worked out once per beam, as each may be compared with many others.
struct Axis
{
    std::uint32_t id;
    bool isFirst; // of the first set
    SPtr<const MbCurve3D> curve;
    MbCube box;
};

void addAxes(std::vector<Axis>& axes, const CObjectSet& beams, bool areFirst)
{
    for (const IModelObject* object : beams)
        if (const auto* beam = shapeCast<CBeam>(object); beam && beam->getBaseline3D()) {
            Axis axis{object->getId(), areFirst, beam->getAbsoluteBaseline3D(beams.getProvider()), {}};
            axis.curve->AddYourGabaritMtr(axis.box, MbMatrix3D());
            axes.push_back(std::move(axis));
        }
}

void addIntersectionConnections(BeamConnectionMap& points, const Axis& a, const Axis& b)
{
    const auto crossings = CurveCurveIntersection(*a.curve, *b.curve, aecmath::meetingTolerance);
    // One common stretch is enough to drop the pair, even if the axes also cross elsewhere.
    if (crossings.empty() ||
        !aecmath::calculateCurves3DCommonIntervals(*a.curve, *b.curve, aecmath::meetingTolerance).common.empty())
        return;
    // Pairs that share a point add up in one entry: A with B and A with C give {A, B, C}.
    for (const auto& crossing : crossings)
        points[a.curve->PointOn(crossing.first)].toConnect |= CItemIdSet{a.id, b.id};
}

std::vector<CBeam*> getBeamsInCreationOrder(const CItemIdSet& ids, ITransaction& transaction)
{
    std::vector<CBeam*> beams;
    for (const std::uint32_t id : ids) {
        IModelObject* pShape = transaction.getForModify(id);
        AEC_ASSERT(nullptr != pShape);
        auto* pBeam = shapeCast<CBeam>(pShape);
        AEC_ASSERT(nullptr != pBeam);
        beams.push_back(pBeam);
    }
    // Connections are added in this order, so it follows the creation of the beams and not the
    // order of the id set.
    std::sort(beams.begin(), beams.end(),
              [](const CBeam* a, const CBeam* b) { return a->getOrdinalId() < b->getOrdinalId(); });
    return beams;
}

} // namespace

// Only beams whose boxes touch can meet. Sorted by where these begin along x, each beam has such partners among the
// next ones alone.
BeamConnectionMap collectBeamIntersections(const CObjectSet& first, const CObjectSet& second)
{
    std::vector<Axis> axes;
    addAxes(axes, first, true);
    addAxes(axes, second, false);
    std::sort(axes.begin(), axes.end(), [](const Axis& a, const Axis& b) { return a.box.pmin.x < b.box.pmin.x; });

    BeamConnectionMap points;
    const double eps = aecmath::meetingTolerance;
    for (auto a = axes.begin(); a != axes.end(); ++a)
        for (auto b = a + 1; b != axes.end() && b->box.pmin.x <= a->box.pmax.x + eps; ++b)
            if ((a->isFirst || b->isFirst) && a->id != b->id && a->box.IsIntersect(b->box, eps))
                addIntersectionConnections(points, *a, *b);
    return points;
}

BeamConnectionMap collectBeamConnections(const CObjectSet& beams)
{
    BeamConnectionMap points;
    for (const IModelObject* object : beams)
        if (const auto* beam = shapeCast<CBeam>(object))
            for (const BeamConnection& connection : beam->getConnections()) {
                BeamConnectionPoint& point = points[connection.point];
                // If A goes and was joined with B and C at a point, that point gets toDetach {A}
                // and toConnect {B, C}.
                point.toDetach.insert(object->getId());
                if (!beams.getIds().has(connection.id))
                    point.toConnect.insert(connection.id);
            }
    return points;
}

void processBeamConnections(const BeamConnectionMap& points, ITransaction& transaction)
{
    for (const auto& [point, beams] : points) {
        const std::vector<CBeam*> connected = getBeamsInCreationOrder(beams.toConnect, transaction);
        const std::vector<CBeam*> detached = getBeamsInCreationOrder(beams.toDetach, transaction);
        for (CBeam* beam : connected) {
            // Old entries at this point go first, so that beams which are connected already don't
            // get the same one twice.
            for (const CBeam* other : connected)
                beam->removeConnection(point, other->getId());
            for (const CBeam* other : detached)
                beam->removeConnection(point, other->getId());
        }
        // Both sides store a connection, so three beams make six entries.
        for (CBeam* beam : connected)
            for (const CBeam* other : connected)
                if (other != beam)
                    beam->addConnection({point, other->getId()});
        // This clears their connections at all points, not just this one. It comes last, so it
        // wins for a beam that is in both sets.
        for (CBeam* beam : detached)
            beam->clearConnections();
    }
}

void reconnectBeams(const CItemIdSet& ids, ITransaction& transaction)
{
    // Partners know the old points.
    const CObjectSet before = filterByTypes(transaction.getBase(), ids, {CBeam::c_typeCode});
    // Partners lose only their entries for the given beams and stay connected with each other.
    for (const auto& [point, beams] : collectBeamConnections(before))
        for (const std::uint32_t id : beams.toConnect)
            if (auto* partner = shapeCast<CBeam>(transaction.getForModify(id)))
                for (const std::uint32_t other : beams.toDetach)
                    partner->removeConnection(point, other);
    const CObjectSet now = filterByTypes(transaction, ids, {CBeam::c_typeCode});
    if (now.isEmpty())
        return;
    for (const std::uint32_t id : now.getIds())
        shapeCast<CBeam>(transaction.getForModify(id))->clearConnections();
    const CItemIdSet others = transaction.getIdsByType(CBeam::c_typeCode) - now.getIds();
    processBeamConnections(collectBeamIntersections(now, {transaction, others}), transaction);
}

void settleBeams(const CModelChanges& changes)
{
    // Lifted ids aren't selected by type here, as reconnectBeams() filters for beams itself.
    reconnectBeams(changes.getChangedIds(CBeam::c_typeCode) | changes.getRemovedIds(CBeam::c_typeCode) |
                       changes.liftedIds,
                   changes.now);
}

} // namespace aec::drawing
