// What Project does to the model, with all that has to follow a change.
#include "aecmath/Contours.h"
#include "kernel/Region.h"
#include "model/activities/ShapesMover.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Beam.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/joints/BeamConnectionsProcessor.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MovesWithRoutes.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteBasedShapeOperations.h"
#include "model/mep/RoutePlaces.h"
#include "model/openings/AreaOpenings.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePositionParamSolver.h"
#include "model/openings/WallOpenings.h"
#include "model/rooms/AutomaticRooms.h"
#include "model/rooms/RoomPositionValidator.h"
#include "model/storage/ObjectSet.h"
#include "refhost/Floors.h"
#include "refhost/Project.h"
#include "refhost/Validator.h"

#include <map>

namespace refhost {

using namespace aec;
using namespace aec::drawing;

namespace {

template <class Shape>
bool hasOtherHeights(const Shape& before, const Shape& now)
{
    const MbRect1D from = before.getVerticalExtent(), to = now.getVerticalExtent();
    return before.getLevelId() != now.getLevelId() || from.min != to.min || from.max != to.max;
}

// Openings that have lost their wall go to the one that stands there now: the other half of a wall that was split, or
// the copy of a wall on the storey of the copy.
void adoptOpenings(ITransaction& model)
{
    CItemIdSet adopted, walls;
    for (const std::uint32_t id : model.getIdsByType(CHole::c_typeCode)) {
        const auto& known = *shapeCast<CHole>(model.get(id));
        if (known.getBaseData().empty() || !known.getOwnedIds().empty() || known.isDegenerate())
            continue;
        const HolePositionParam position = CHolePositionParamSolver(model).calculateFromPlacement(known);
        if (position.supportWallId == ReservedItemId::ItemNoName)
            continue;
        auto& opening = *shapeCast<CHole>(model.getForModify(id));
        applyHolePosition(opening, position, model);
        adopted.insert(id);
        walls |= opening.getBaseData().getAllShapeIds();
    }
    if (!adopted.empty())
        validateAfterChange(adopted, walls, {}, model);
}

// Of changed walls, or themselves changed. One that finds no place any more keeps the one it had, though nothing is cut
// there: the next change may bring its wall back.
void updateWallOpenings(const CItemIdSet& changed, ITransaction& model)
{
    std::map<std::uint32_t, CHoleSpreadingData> places;
    CItemIdSet objects = changed;
    for (const std::uint32_t id : model.getIdsByType(CHole::c_typeCode)) {
        const CHoleSpreadingData& place = shapeCast<CHole>(model.get(id))->getBaseData();
        if (changed.has(id) || place.getWallIds().intersects(changed) ||
            model.get(id)->getOwnedIds().intersects(changed)) {
            places.emplace(id, place);
            objects.insert(id);
        }
    }
    validateReanchoringHoles(objects, model.getIdsByType(CWall::c_typeCode), {}, model);
    for (auto& [id, place] : places)
        if (shapeCast<CHole>(model.get(id))->getBaseData().empty())
            shapeCast<CHole>(model.getForModify(id))->setBaseData(std::move(place));
    adoptOpenings(model);
}

double getSharedArea(const CRoom& a, const CRoom& b)
{
    const SPtr<MbRegion> first = a.getRegion(), second = b.getRegion();
    double area = 0;
    for (const SPtr<MbRegion>& part : BooleanRegions({&first, 1}, {&second, 1}, bo_Intersect))
        area += part->GetArea();
    return area;
}

// A place in what a room had and neither walls nor other rooms have now.
std::optional<MbCartPoint> findFreePlace(const CRoom& before, const IObjectProvider& objects)
{
    const SPtr<MbRegion> had = before.getRegion();
    std::vector<SPtr<MbRegion>> taken;
    for (const IModelObject* object :
         filterByTypes(objects, objects.getAllIds(), {CWall::c_typeCode, CRoom::c_typeCode})) {
        if (shapeCast<CLevelBasedShape>(object)->getLevelId() != before.getLevelId())
            continue;
        const auto* room = shapeCast<CRoom>(object);
        const SPtr<MbRegion> region = room ? room->getRegion() : shapeCast<CWall>(object)->getSides().getRegion();
        if (region && region->GetArea() > 0 && region->GetGabarit().IsIntersect(had->GetGabarit()))
            taken.push_back(region);
    }
    const auto parts = BooleanRegions({&had, 1}, taken, bo_Difference);
    const auto largest = std::ranges::max_element(parts, {}, [](const auto& part) { return part->GetArea(); });
    return largest == parts.end() ? std::nullopt : aecmath::getAnyPointInsideContour(*(*largest)->GetOutContour());
}

// Where a wall has passed the seed of a room, two seeds stand in one space, and one of the rooms is empty. That which
// had less of the space goes on in the rest of its own.
void reseatRooms(const CItemIdSet& rooms, ITransaction& model)
{
    const auto getRoom = [&](std::uint32_t id) { return shapeCast<CRoom>(model.get(id)); };
    const auto getBefore = [&](std::uint32_t id) {
        const auto* room = shapeCast<CRoom>(model.getBaseObject(id));
        const bool isSeated =
            room && !room->isContourDegenerate() && room->getSeedPoint() == getRoom(id)->getSeedPoint();
        return isSeated ? room : nullptr;
    };
    CItemIdSet reseated;
    for (const std::uint32_t emptied : rooms) {
        const CRoom *before = getBefore(emptied), &now = *getRoom(emptied);
        if (!before || !now.isAutomaticRoom() || !now.isContourDegenerate())
            continue;
        const auto holder = std::ranges::find_if(rooms, [&](std::uint32_t id) {
            const CRoom& room = *getRoom(id);
            return room.getLevelId() == now.getLevelId() && !room.isContourDegenerate() &&
                   room.getRegion()->PointLocation(*now.getSeedPoint()) == loc_InItem;
        });
        std::uint32_t leaving = emptied;
        if (const CRoom* holderBefore = holder == rooms.end() ? nullptr : getBefore(*holder);
            holderBefore && getSharedArea(*before, *getRoom(*holder)) > getSharedArea(*holderBefore, *getRoom(*holder)))
            leaving = *holder;
        if (const auto place = findFreePlace(*getBefore(leaving), model)) {
            shapeCast<CRoom>(model.getForModify(leaving))->setSeedPoint(place);
            reseated |= {leaving, emptied};
        }
    }
    updateAutomaticRoomsAfterMove(reseated, model);
}

// Automatic rooms get the outlines that changed walls and footings leave them. Those that touch none keep theirs.
void updateRooms(ITransaction& model)
{
    MbRect plan;
    MbRect1D heights;
    for (const std::uint32_t id :
         model.getCreatedIds() | model.getModifiedIds() | model.getMovedIds() | model.getRemovedIds())
        for (const IModelObject* object : {model.getBaseObject(id), model.get(id)})
            if (const auto* shape = shapeCast<CLinearShape>(object); shape && shape->getContour()) {
                plan |= shape->getContour()->GetGabarit();
                MbRect1D extent = shape->getVerticalExtent();
                extent.Move(CAltitudeGetter(model).getAltitude(*shape));
                heights.Include(extent);
            }
    CItemIdSet rooms;
    for (const std::uint32_t id : model.getIdsByType(CRoom::c_typeCode)) {
        const auto& room = *shapeCast<CRoom>(model.get(id));
        const double floor = getAbsoluteHeights(room, model).min;
        if (floor >= heights.min - Math::LengthEps && floor <= heights.max &&
            (room.isContourDegenerate() || room.getContour()->GetGabarit().IsIntersect(plan, Math::LengthEps)))
            rooms.insert(id);
    }
    updateAutomaticRoomsAfterMove(rooms, model);
    reseatRooms(rooms, model);
}

// Walls and footings are joined anew, and take their openings along.
void updateAfterChange(const CLinearShape& before, const CLinearShape& now, ITransaction& model)
{
    const bool hasOtherSides = before.getSides() != now.getSides();
    if (!hasOtherSides && !hasOtherHeights(before, now))
        return;
    const CItemIdSet changed{now.getId()};
    if (hasOtherSides || before.getLevelId() != now.getLevelId())
        validateLinearShapes(changed, model.getIdsByType(now.getTypeCode()), model);
    else
        updateStackedWalls(changed, model);
    updateWallOpenings(changed, model);
    updateRooms(model);
}

void updateAfterChange(const CHole& before, const CHole& now, ITransaction& model)
{
    if (before.getRepresentation() != now.getRepresentation() || hasOtherHeights(before, now))
        updateWallOpenings({now.getId()}, model);
}

// Openings go where their only floor goes, and through all of it as before.
void updateAfterChange(const CAreaShape& before, const CAreaShape& now, ITransaction& model)
{
    if (before.getLevelId() == now.getLevelId() && before.getPlacement() == now.getPlacement() &&
        before.getElevationOffset() == now.getElevationOffset() &&
        before.getAreaShapeValue() == now.getAreaShapeValue() && before.getLocalBaseline() == now.getLocalBaseline())
        return;
    CItemIdSet changed{now.getId()};
    const MbRect1D from = before.getZRange(), to = now.getZRange();
    const double rise =
        now.getPlacementZ() + now.getElevationOffset() - before.getPlacementZ() - before.getElevationOffset();
    for (const std::uint32_t id : now.getOwnedIds()) {
        const auto* known = shapeCast<COpening>(model.get(id));
        if (!known || known->getOwnedIds() != CItemIdSet{now.getId()})
            continue;
        auto& opening = *shapeCast<COpening>(model.getForModify(id));
        const MbRect1D hole = opening.getZRange();
        const bool isOpenAbove = hole.max >= from.max - Math::LengthEps,
                   isOpenBelow = hole.min <= from.min + Math::LengthEps;
        const double top = isOpenAbove ? std::max(hole.max + rise, to.max) : hole.max + rise;
        const double bottom = isOpenBelow ? std::min(hole.min + rise, to.min) : hole.min + rise;
        opening.setLevelId(now.getLevelId());
        opening.setPlacementZ(opening.getPlacementZ() + top - hole.max);
        opening.setAreaShapeValue(top - bottom);
        changed.insert(id);
    }
    validateOpenings(changed, model.getAllIds() - changed, model);
}

// Fittings and accessories go with the corners of their route. Where they can't, they leave it, and its pipes run on.
void updateAfterChange(const CMepRoute& before, const CMepRoute& now, ITransaction& model)
{
    if (!before.getPath() || !now.getPath() || before.getRoutePath() == now.getRoutePath())
        return;
    const std::uint32_t id = now.getId();
    RouteChange change{id, now.getRoutePath(), {}};
    const auto getCorner = [](const MbContour3D& path, std::size_t i) {
        return i == 0 ? path.GetLimitPoint(1) : path.GetSegment(i - 1)->GetLimitPoint(2);
    };
    if (const std::size_t count = before.getPath()->GetSegmentsCount(); count == now.getPath()->GetSegmentsCount()) {
        for (std::size_t i = 0; i <= count; ++i)
            change.cornerMoves.push_back(getCorner(*now.getPath(), i) - getCorner(*before.getPath(), i));
        auto& route = *shapeCast<CMepRoute>(model.getForModify(id));
        route.setRoutePath(before.getRoutePath());
        if (changeRoutes({change}, model))
            return;
        route.setRoutePath(change.path);
    }
    CItemIdSet left;
    for (const std::uint32_t item : model.getCarriedIds({id}))
        if (const auto* shape = shapeCast<CRouteBasedShape>(model.get(item));
            shape && shape->getRoutePlacement() == eRoutePlacement::Attached &&
            !getRouteStretch(*shape, *change.path.curve))
            left.insert(item);
    joinFlowSegmentsAtShapes(left, model);
    for (const std::uint32_t item : left)
        shapeCast<CRouteBasedShape>(model.getForModify(item))->setRoutes({}, eRoutePlacement::None);
}

CItemIdSet findObjectsOnLevel(std::uint32_t levelId, const IObjectProvider& objects)
{
    CItemIdSet found;
    for (const IModelObject* object : filterByTypes(objects, objects.getAllIds(), {CLevelBasedShape::c_typeCode}))
        if (shapeCast<CLevelBasedShape>(object)->getLevelId() == levelId)
            found.insert(object->getId());
    return found;
}

void updateAfterChange(const CRoom& before, const CRoom& now, ITransaction& model)
{
    if (before.getSeedPoint() != now.getSeedPoint() || hasOtherHeights(before, now))
        updateAutomaticRoomsAfterMove(findObjectsOnLevel(now.getLevelId(), model), model);
}

// What an object can't be without.
CItemIdSet getSupports(const IModelObject& object)
{
    if (const auto* segment = shapeCast<CFlowSegment>(&object))
        return segment->isRouted() ? CItemIdSet{segment->getRouteId()} : CItemIdSet();
    if (const auto* shape = shapeCast<CRouteBasedShape>(&object))
        return shape->getRouteIds();
    if (const auto* railing = shapeCast<CRailingByObject>(&object))
        return {railing->getHostReference().hostId};
    if (const auto* hole = shapeCast<CHole>(&object); hole && hole->getOwnedIds().empty()) // too long for its wall now
        return hole->getBaseData().getWallIds();
    const bool isOpeningOrFilling =
        shapeCast<CHole>(&object) || shapeCast<COpening>(&object) || shapeCast<CIfcMeshShape>(&object);
    return isOpeningOrFilling ? object.getOwnedIds() : CItemIdSet();
}

// What has no other support than these objects.
CItemIdSet findSupported(const CItemIdSet& ids, const IObjectProvider& objects)
{
    CItemIdSet found;
    for (const IModelObject* object : CObjectSet(objects, CObjectSet::Content::All))
        if (const CItemIdSet supports = getSupports(*object); !supports.empty() && ids.includes(supports))
            found.insert(object->getId());
    return found;
}

void disconnectBeams(const CItemIdSet& ids, ITransaction& model)
{
    processBeamConnections(collectBeamConnections(filterByTypes(model, ids, {CBeam::c_typeCode})), model);
}

// Beams that are elsewhere now, or have another axis.
void reconnectBeams(const CItemIdSet& ids, ITransaction& model)
{
    const CItemIdSet beams = filterByTypes(model, ids, {CBeam::c_typeCode}).getIds();
    if (beams.empty())
        return;
    for (const std::uint32_t id : beams) // their points may have moved with them; partners know the old ones
        shapeCast<CBeam>(model.getForModify(id))
            ->setConnections(shapeCast<CBeam>(model.getBaseObject(id))->getConnections());
    disconnectBeams(beams, model);
    const CItemIdSet others = model.getIdsByType(CBeam::c_typeCode) - beams;
    processBeamConnections(collectBeamIntersections({model, beams}, {model, others}), model);
}

// Before objects go.
void unlink(const CItemIdSet& ids, ITransaction& model)
{
    joinFlowSegmentsAtShapes(filterByTypes(model, ids, {CRouteBasedShape::c_typeCode}).getIds(), model);
    disconnectBeams(ids, model);
    disconnectLinearShapes({model, ids}, model);
    unlinkChangedHoles(ids, model);
    unlinkOpenings(ids, model);
}

} // namespace

void Project::commit(CScene& scene, ITransaction& changes)
{
    if (scene.isOperationRunning())
        scene.commitToOperation(changes);
    else
        scene.commitTransaction(nullptr, changes);
}

void Project::updateAfterChange(std::uint32_t changedId, ITransaction& model) const
{
    const IModelObject &before = *model.getBaseObject(changedId), &now = *model.get(changedId);
    const auto update = [&]<class Shape>(const Shape* changed) {
        if (changed)
            refhost::updateAfterChange(*shapeCast<Shape>(&before), *changed, model);
    };
    update(shapeCast<CLinearShape>(&now));
    update(shapeCast<CHole>(&now));
    update(shapeCast<CAreaShape>(&now));
    update(shapeCast<CRoom>(&now));
    update(shapeCast<CMepRoute>(&now));
    const CItemIdSet joined = shapeCast<CLevel>(&now) ? findObjectsOnLevel(changedId, model) : CItemIdSet{changedId};
    if (shapeCast<CLevel>(&now))
        updateWallOpenings(updateStackedWalls(joined, model), model);
    reconnectBeams(joined, model);
    // Network by network, so that one that can't follow doesn't hold up the others.
    CItemIdSet done;
    for (const std::uint32_t id : joined) {
        if (done.has(id))
            continue;
        const CItemIdSet network = collectConnectedTerminals(id, model).intersection(joined);
        if (!reattachRoutes(network, m_connectors, model)) // then those that can
            for (const std::uint32_t terminal : network)
                reattachRoutes({terminal}, m_connectors, model);
        done |= network;
    }
}

void Project::connect(std::uint64_t typeCode)
{
    edit([&](ITransaction& model) {
        const CObjectSet shapes(model, CObjectSet::Content::All, {typeCode});
        connectLinearShapes(shapes, {model, CObjectSet::Content::Empty}, model);
        adoptOpenings(model);
    });
}

void Project::connectWalls()
{
    connect(CWall::c_typeCode);
}

void Project::connectWallFootings()
{
    connect(CWallFooting::c_typeCode);
}

bool Project::move(const CItemIdSet& ids, const MbVector3D& by)
{
    const Validator validator;
    const auto transaction = m_scene.createTransaction();
    // Walls that leave others behind are taken out of their joints, and joined anew where they come to stand.
    const auto findWalls = [&](auto isWanted) {
        CItemIdSet walls;
        for (const IModelObject* object : filterByTypes(*transaction, ids, {CLinearShape::c_typeCode}))
            if (isWanted(shapeCast<CLinearShape>(object)->getConnectedShapeIds()))
                walls.insert(object->getId());
        return walls;
    };
    const CItemIdSet leaving = findWalls([&](const CItemIdSet& partners) { return !ids.includes(partners); });
    disconnectLinearShapes({*transaction, leaving}, *transaction);
    if (!CShapesMover(validator, nullptr).move(ids, by, *transaction))
        return false;
    const CItemIdSet alone = findWalls([](const CItemIdSet& partners) { return partners.empty(); });
    validateLinearShapes(alone, transaction->getIdsByType(CLinearShape::c_typeCode), *transaction);
    updateWallOpenings(leaving | alone, *transaction);
    updateRooms(*transaction);
    reconnectBeams(ids, *transaction);
    commit(m_scene, *transaction);
    return true;
}

void Project::remove(const CItemIdSet& ids)
{
    edit([&](ITransaction& model) {
        CItemIdSet removed = ids, owned;
        for (const std::uint32_t level : filterByTypes(model, ids, {CLevel::c_typeCode}).getIds())
            removed |= findObjectsOnLevel(level, model);
        removed |= findSupported(removed, model);
        for (const IModelObject* object : CObjectSet(model, removed))
            owned |= object->getOwnedIds();
        const CItemIdSet openings = filterByTypes(model, owned - removed, {CHole::c_typeCode}).getIds();
        unlink(removed, model);
        const CItemIdSet walls = model.getIdsByType(CWall::c_typeCode) - removed;
        removed |= validateReanchoringHoles(openings, walls, removed, model)->getInvalidObjects();
        removed |= findSupported(removed, model); // what stands in the openings
        for (const std::uint32_t id : removed)
            if (model.get(id))
                model.remove(id);
        updateRooms(model);
    });
}

std::uint32_t Project::addOpening(const HolePositionParam& position, const CHoleParametricRepresentation& form,
                                  double elevation, const Filling& filling)
{
    std::uint32_t id = 0;
    edit([&](ITransaction& model) {
        auto object = createObject(filling.type);
        auto& opening = *shapeCast<CHole>(object.get());
        opening.setStyleId(filling.styleId);
        opening.setPlaceholderOffset(filling.offset);
        if (const auto* wall = shapeCast<CWall>(model.get(position.supportWallId)))
            opening.setLevelId(wall->getLevelId());
        opening.setElevationOffset(elevation);
        opening.setRepresentation(form);
        opening.updateBaseData(position, model);
        const CItemIdSet walls = opening.getBaseData().getAllShapeIds();
        id = model.create(std::move(object));
        validateAfterChange({id}, walls, {}, model);
    });
    return id;
}

void Project::connectAreaOpenings()
{
    edit([](ITransaction& model) { validateOpenings(model.getAllIds(), {}, model); });
}

void Project::findRooms()
{
    edit([](ITransaction& model) { updateAutomaticRoomsAfterMove(model.getIdsByType(CRoom::c_typeCode), model); });
}

Guid Project::makeAssembly(const std::wstring& name, const CItemIdSet& ids, const std::wstring& mark)
{
    const auto elsewhere = m_scene.createTransaction(); // isn't committed
    CItemIdSet content = ids | findSupported(ids, objects()), leaving;
    for (const IModelObject* object : CObjectSet(objects(), ids)) {
        if (const CItemIdSet supports = getSupports(*object); !supports.empty() && !supports.intersects(ids))
            content.erase(object->getId());
        if (const auto* shape = shapeCast<CLinearShape>(object); shape && !ids.includes(shape->getConnectedShapeIds()))
            leaving.insert(shape->getId());
    }
    for (const std::uint32_t id : leaving) { // their ends stay as they look
        auto& shape = *shapeCast<CLinearShape>(elsewhere->getForModify(id));
        for (const std::uint32_t partner : shape.getConnectedShapeIds() - ids)
            shape.removeConnectionsWith(partner);
    }
    validateDroppingHolesOffWalls(content, *elsewhere);

    const Guid assembly = m_assemblies.add(name, mark, *elsewhere, content);
    edit([&](ITransaction& model) {
        unlink(content, model);
        for (const std::uint32_t id : content)
            if (model.get(id))
                model.remove(id);
    });
    return assembly;
}

} // namespace refhost
