/*
 * Copies objects so that the copies refer to each other as the originals do. The set is widened
 * first, then everything is cloned, which fills the map from original to copy that all later steps
 * read. Each copy then has its references translated through that map, kind by kind, and is put on
 * the copied level if there is one. Last, all copies are moved together; a failed move gives no
 * result.
 */
#include "model/activities/ObjectCopies.h"

#include "model/activities/ObjectChanges.h"
#include "model/activities/ObjectRemoval.h"
#include "model/activities/ShapesIdFilter.h"
#include "model/activities/ShapesMover.h"
#include "model/elements/Level.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/SystemMember.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/openings/Hole.h"
#include "model/openings/OwnerLinks.h"
#include "model/openings/WallOpenings.h"
#include "model/profiles/LogicConstraintShape.h"
#include "model/reinforcement/Connection.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"

namespace aec {

using namespace drawing;

namespace {

// Each step works on what the earlier ones found: a level brings its walls, these their openings,
// and the last search what is supported by all of them.
CItemIdSet findAllToCopy(CItemIdSet ids, const IObjectProvider& objects)
{
    // These come with all that they stand on or join, or not at all.
    ids -= objects.getIdsByType(CConnection::c_typeCode) | objects.getIdsByType(CRailingByObject::c_typeCode);
    for (const std::uint32_t level : filterByTypes(objects, ids, {CLevel::c_typeCode}).getIds())
        ids |= findObjectsOnLevel(level, objects);
    // For a segment its supports stand for the route, so one pipe brings its route along.
    for (const IModelObject* segment : filterByTypes(objects, ids, {CFlowSegment::c_typeCode}))
        ids |= getSupports(*segment);
    ids |= findOpeningsOfWalls(ids, objects);
    ids |= objects.getCarriedIds(ids);
    return ids | findSupported(ids, objects);
}

// A point index means something only together with its item, so an end whose item isn't copied
// becomes an empty terminal.
RouteTerminal getCopy(const RouteTerminal& end, const CShapesCopyResult& copies)
{
    const std::uint32_t id = copies.getCopyId(end.itemId);
    return id == ReservedItemId::ItemNoName ? RouteTerminal() : RouteTerminal{id, end.pointIndex};
}

// The same place in the copies of the walls. The opening ends with them where it ran on into others.
CHoleSpreadingData getCopy(const CHoleSpreadingData& place, const CShapesCopyResult& copies)
{
    // No segment is dropped. If an opening runs through walls 5 and 6 and only 5 is copied, as 12,
    // the first segment names 12 and the second names no wall and counts as an extension.
    std::vector<CHoleSpreadingData::CSegment> segments = place.getSegments();
    for (CHoleSpreadingData::CSegment& segment : segments) {
        segment.wallId = copies.getCopyId(segment.wallId);
        segment.upperShapeIds = copies.getCopyIds(segment.upperShapeIds);
        segment.isExtension |= segment.wallId == ReservedItemId::ItemNoName;
    }
    return {std::move(segments), copies.getCopyIds(place.getButtWallIds())};
}

// Lets a copy name other copies where the original names what they were made of. An opening that is copied without its
// wall stays in that.
void nameCopies(const IModelObject& original, const CShapesCopyResult& copies, ITransaction& transaction)
{
    // Needs the complete map, so it may run only when all copies are created. References are read
    // from the original or from the still unchanged copy.
    IModelObject& copy = *transaction.getForModify(copies.getCopyId(original.getId()));
    if (findAspect<ICarriedObject>(&original))
        copy.setOwnedIds(copies.getCopyIds(original.getOwnedIds()));
    // The copy still has the base data of its original here, so it is tested against the ids of
    // what was copied, before setBaseData replaces them.
    if (auto* hole = shapeCast<CHole>(&copy); hole && isInWalls(*hole, copies.getCopiedIds())) {
        hole->setBaseData(getCopy(hole->getBaseData(), copies));
        setOwners(copy.getId(), copies.getCopyIds(original.getOwnedIds()), transaction);
    }
    if (auto* railing = shapeCast<CRailingByObject>(&copy)) {
        // Only the id of the host changes; segment name and side hold for the copied host as well.
        const RailingHostReference host = railing->getHostReference();
        railing->setHostReference({copies.getCopyId(host.hostId), host.segmentName, host.side});
        railing->setFirstLinkedId(copies.getCopyId(railing->getFirstLinkedId()));
        railing->setSecondLinkedId(copies.getCopyId(railing->getSecondLinkedId()));
    }
    if (auto* route = shapeCast<CMepRoute>(&copy))
        route->setTerminals(
            {getCopy(route->getTerminals().source, copies), getCopy(route->getTerminals().target, copies)});
    // A segment without a route has no ids to translate and keeps its position.
    if (auto* segment = shapeCast<CFlowSegment>(&copy); segment && segment->isRouted())
        segment->setRoutedPosition(copies.getCopyId(segment->getRouteId()), copies.getCopyId(segment->getStartItemId()),
                                   copies.getCopyId(segment->getEndItemId()));
    if (auto* shape = shapeCast<CRouteBasedShape>(&copy)) {
        // If none of its routes is copied, the shape is no longer placed on one. Otherwise it
        // keeps its kind of placement.
        const CItemIdSet routes = copies.getCopyIds(shape->getRouteIds());
        shape->setRoutes(routes, routes.empty() ? eRoutePlacement::None : shape->getRoutePlacement());
    }
    if (auto* terminal = dynamic_cast<IRouteTerminal*>(&copy))
        terminal->setRouteIds(copies.getCopyIds(terminal->getRouteIds()));
    if (auto* member = dynamic_cast<IMepSystemMember*>(&copy)) {
        std::vector<StatedJoint> joints = member->getStatedJoints();
        // The suffix is the id of the first copy in the map, the same for the whole operation. If
        // that is 57, two ports named "A" both become "A 57": they stay joined with each other,
        // but not with the originals.
        for (StatedJoint& joint : joints) // two ports with one name are joined
            joint.name += L' ' + std::to_wstring(copies.getCopies().begin()->second);
        member->setStatedJoints(joints);
    }
    if (auto* joint = shapeCast<CConnection>(&copy)) {
        std::vector<ConnectedElements> elements = joint->getConnectedElements();
        for (ConnectedElements& joined : elements) {
            joined.first.ids = copies.getCopyIds(joined.first.ids);
            if (joined.second)
                joined.second->ids = copies.getCopyIds(joined.second->ids);
        }
        // For a joint getSupports gives its parents. The copy has to let go of those of the
        // original before it gets the copied elements.
        joint->removeParentIds(getSupports(original));
        joint->setConnectedElements(std::move(elements));
    }
    if (auto* constraint = shapeCast<CLogicConstraintShape>(&copy))
        constraint->remapIds(copies.getCopies());
}

} // namespace

std::optional<CShapesCopyResult> copyObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover,
                                             ITransaction& transaction)
{
    CShapesCopyResult copies;
    const CObjectSet originals(transaction, findAllToCopy(ids, transaction));
    // This fills the map completely before the first copy is translated.
    for (const std::uint32_t id : originals.getIdsOrderedByOrdinal())
        copies.addCopy(id, transaction.create(transaction.get(id)->cloneData()));
    for (const auto& [id, copyId] : copies.getCopies()) {
        nameCopies(*transaction.get(id), copies, transaction);
        IModelObject& copy = *transaction.getForModify(copyId);
        if (auto* level = shapeCast<CLevel>(&copy))
            level->setElevation(level->getElevation() + by.z);
        // It stands where the original does until all are moved.
        if (auto* shape = shapeCast<CLevelBasedShape>(&copy))
            if (const std::uint32_t level = copies.getCopyId(shape->getLevelId());
                level != ReservedItemId::ItemNoName) {
                // An object whose level isn't copied keeps that level and needs no correction.
                // Otherwise the raised level would lift it: with z = 2800 it is lowered by 2800
                // here, and the move below brings that back once.
                shape->setLevelId(level);
                moveAlone(copy, {0, 0, -by.z});
            }
    }
    if (!moveObjects(copies.getCopyIds(), by, mover, transaction))
        return {};
    return copies;
}

} // namespace aec
