#include "model/mep/RouteBasedShapeOperations.h"

#include "aecmath/Curves3D.h"
#include "base/Assertion.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/FlowSegmentRelations.h"
#include "model/mep/MepRoute.h"
#include "model/mep/MepRouteFinder.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteBasedShapePlacer.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ValidationResult.h"

namespace aec {

bool placeOnRoutes(CRouteBasedShape& shape, const MbCartPoint3D& point, const CMepRouteFinder& routes,
                   const IObjectProvider& provider)
{
    const std::uint32_t routeId = routes.findRouteIdByPoint(shape.getSystemTypeGroup(), point);
    const std::vector<RoutePlacementCandidate> candidates = getPlacementCandidates(point, shape, routeId, provider);
    if (candidates.empty()) {
        MbPlacement3D placement = shape.getPlacement();
        placement.SetOrigin(point);
        shape.setPlacement(placement);
        shape.setRoutes({}, eRoutePlacement::None);
        return false;
    }
    const RoutePlacementCandidate& chosen = candidates[shape.getPlacementIndex() % candidates.size()];
    shape.setPlacement(chosen.placement);
    shape.setRoutes(chosen.routeIds, eRoutePlacement::Attached);
    return true;
}

void refreshPlacementIndex(CRouteBasedShape& shape, const IObjectProvider& provider)
{
    if (shape.getRoutePlacement() != eRoutePlacement::Attached)
        return;
    const MbCartPoint3D point = shape.getPlacement().GetOrigin();
    const CMepRouteFinder routes(provider, shape.getRouteIds());
    const std::uint32_t routeId = routes.findRouteIdByPoint(shape.getSystemTypeGroup(), point);
    const std::vector<RoutePlacementCandidate> candidates = getPlacementCandidates(point, shape, routeId, provider);
    const auto present = std::ranges::find(candidates, shape.getPlacement(), &RoutePlacementCandidate::placement);
    if (present == candidates.end())
        return;
    shape.setPlacementIndex(std::uint64_t(present - candidates.begin()));
    shape.setRoutes(present->routeIds, shape.getRoutePlacement());
}

void splitFlowSegmentsAtShape(std::uint32_t shapeId, ITransaction& transaction, const CItemIdSet& ignoredIds)
{
    const auto* shape = shapeCast<CRouteBasedShape>(transaction.get(shapeId));
    AEC_ASSERT(shape);
    const MbCartPoint3D point = shape->getPlacement().GetOrigin();
    const CItemIdSet routeIds = shape->getRouteIds();
    const auto isHere = [&](const MbCartPoint3D& other) { return other.IsSame(point, c_onRoute); };
    const auto isAt = [&](std::uint32_t itemId) {
        const auto* item = shapeCast<CRouteBasedShape>(transaction.get(itemId));
        return item && isHere(item->getPlacement().GetOrigin());
    };

    const CRouteContents contents(transaction, routeIds);
    CItemIdSet touched;
    for (const std::uint32_t routeId : routeIds) {
        const CMepRoute* route = findRoute(transaction, routeId);
        if (!route || !findOnRoute(*route->getPath(), point))
            continue;
        const auto [before, after] =
            getAdjacentRouteItems(routeId, point, contents, {.excluded = ignoredIds | CItemIdSet{shapeId}});
        const CItemIdSet segments = contents.getFlowSegmentsBetween(routeId, before, after);
        if (segments.empty() || isAt(before) || isAt(after))
            continue;
        touched |= segments;
        const auto real = std::ranges::find_if(segments, [&](std::uint32_t id) { return !transaction.isPhantom(id); });
        auto& first =
            *shapeCast<CFlowSegment>(transaction.getForModify(real == segments.end() ? *segments.begin() : *real));
        if (isHere(getRouteEndPoint(*route, RouteEnd::Source))) {
            first.setRoutedPosition(routeId, shapeId, after);
            continue;
        }
        first.setRoutedPosition(routeId, before, shapeId);
        if (isHere(getRouteEndPoint(*route, RouteEnd::Target)))
            continue;
        std::unique_ptr<IModelObject> second = first.cloneData();
        static_cast<CFlowSegment&>(*second).setRoutedPosition(routeId, shapeId, after);
        touched.insert(transaction.create(std::move(second)));
    }
    const CItemIdSet phantoms = transaction.getAllIds() - transaction.getNonPhantomIds();
    touched |= filterByTypes(transaction, phantoms, {CFlowSegment::c_typeCode}).getIds();
    for (const std::uint32_t id : CFlowSegmentRelations::validate(touched, {}, transaction)->getInvalidObjects())
        transaction.remove(id);
}

void joinFlowSegmentsAtShapes(const CItemIdSet& shapeIds, ITransaction& transaction)
{
    joinFlowSegmentsAtShapes(shapeIds, transaction, transaction);
}

void joinFlowSegmentsAtShapes(const CItemIdSet& shapeIds, const IObjectProvider& before, ITransaction& transaction)
{
    CItemIdSet routeIds;
    for (const std::uint32_t id : shapeIds)
        if (const auto* shape = shapeCast<CRouteBasedShape>(before.get(id)))
            for (const std::uint32_t routeId : shape->getRouteIds())
                if (findRoute(before, routeId) && findRoute(transaction, routeId))
                    routeIds.insert(routeId);
    const CRouteContents contents(transaction, routeIds), contentsBefore(before, routeIds);
    const CItemIdSet segmentIds = contents.getFlowSegments(routeIds);
    CItemIdSet lostIds;
    for (const TypeCode type : {CMepPipe::c_typeCode, CAirDuct::c_typeCode, CLineElectricalCircuit::c_typeCode}) {
        const CItemIdSet ids = filterByTypes(transaction, segmentIds, {type}).getIds();
        CFlowSegmentRelations(type).fixOnRoutes(routeIds, shapeIds, transaction, ids);
        lostIds |= CFlowSegmentRelations::validate(ids, shapeIds, transaction)->getInvalidObjects();
    }

    // Those before the shapes were led on. One that began at a shape is needed only where there was none before it.
    const auto fillsGap = [&](std::uint32_t id) {
        const auto& segment = *shapeCast<CFlowSegment>(transaction.get(id));
        const std::uint32_t routeId = segment.getRouteId(), startId = segment.getStartItemId();
        if (!shapeIds.has(startId))
            return false;
        const auto stops = getRouteStops(routeId, contentsBefore, {.excluded = shapeIds - CItemIdSet{startId}});
        const auto start = std::ranges::find(stops, startId, &RouteStop::itemId);
        if (start == stops.end())
            return false;
        const std::uint32_t last = start[-1].itemId,
                            next = getNextRouteItem(routeId, last, contents, {.excluded = shapeIds});
        if (!contents.getFlowSegmentsBetween(routeId, last, next).empty())
            return false;
        static_cast<CFlowSegment*>(transaction.getForModify(id))->setRoutedPosition(routeId, last, next);
        return CFlowSegmentRelations::validate({id}, shapeIds, transaction)->getInvalidObjects().empty();
    };
    for (const std::uint32_t id : lostIds)
        if (!fillsGap(id))
            transaction.remove(id);
}

} // namespace aec
