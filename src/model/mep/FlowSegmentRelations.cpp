/*
 * Checks segments against their routes and end items, and repairs those whose end item has
 * changed. The repair finds the routes through the changed items, then the segments on them, and
 * gives each affected segment a new end while its start stays. Changed ids serve as removed ids in
 * the validation that follows, so whatever still refers to one of them comes out invalid.
 */
#include "model/mep/FlowSegmentRelations.h"

#include "model/mep/FlowSegmentAxis.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ValidationResult.h"

namespace aec {

namespace {

bool isOnRoute(std::uint32_t itemId, std::uint32_t routeId, const IObjectProvider& provider)
{
    const auto* item = shapeCast<CRouteBasedShape>(provider.get(itemId));
    return item && item->getRouteIds().has(routeId);
}

bool isValid(const CFlowSegment& segment, const CItemIdSet& removedIds, const IObjectProvider& provider)
{
    // A segment at a dummy position is invalid too, as is one whose route can't be found.
    if (!segment.isRouted() || !isSegmentKindOfRouteGroup(segment, provider) || removedIds.has(segment.getRouteId()))
        return false;
    if (!getRoutedFlowSegmentAxis(segment, provider).curve)
        return false;
    // A removed item may still be in the provider, so its id is checked as well as its place on
    // the route.
    const auto isValidItem = [&](std::uint32_t id) {
        return !removedIds.has(id) && isOnRoute(id, segment.getRouteId(), provider);
    };
    return (!segment.hasStartItem() || isValidItem(segment.getStartItemId())) &&
           (!segment.hasEndItem() || isValidItem(segment.getEndItemId()));
}

} // namespace

bool isSegmentKindOfRouteGroup(const CFlowSegment& segment, const IObjectProvider& provider)
{
    const auto* route = segment.isRouted() ? shapeCast<CMepRoute>(provider.get(segment.getRouteId())) : nullptr;
    if (!route)
        return false;
    if (route->getSystemTypeGroup() == eSystemTypeGroup::None)
        AEC_FAIL("Unknown system type group");
    return segment.getSystemTypeGroup() == route->getSystemTypeGroup();
}

std::shared_ptr<IValidationResult> CFlowSegmentRelations::validate(const CItemIdSet& ids, const CItemIdSet& removedIds,
                                                                   const IObjectProvider& provider)
{
    const CObjectSet objects(provider, ids);
    if (objects.isEmpty())
        return makeEmptyValidationResult();
    CItemIdSet valid, invalid;
    // Objects that aren't flow segments appear in neither set. Segments of every kind are judged,
    // not just those of m_segmentType.
    for (const IModelObject* object : objects)
        if (const auto* segment = shapeCast<CFlowSegment>(object))
            (isValid(*segment, removedIds, provider) ? valid : invalid).insert(object->getId());
    return std::make_shared<CValidationSingleResult>(std::move(valid), std::move(invalid));
}

void CFlowSegmentRelations::fix(const CItemIdSet& changedIds, ITransaction& transaction,
                                const CItemIdSet& idsToCheck) const
{
    CItemIdSet routeIds;
    for (const std::uint32_t id : changedIds)
        if (const auto* shape = shapeCast<CRouteBasedShape>(transaction.get(id)))
            routeIds |= shape->getRouteIds();
    // Routes that are themselves among the changed ids are left out, and their segments with them.
    routeIds -= changedIds;
    if (routeIds.empty())
        return;

    const CRouteContents contents(transaction, routeIds);
    for (const std::uint32_t id : contents.getFlowSegments(routeIds) - changedIds) {
        const auto* segment = shapeCast<CFlowSegment>(transaction.get(id));
        // A segment that starts at a changed item is left alone, because the one before it takes
        // over its stretch. With items 11, 12 and 13 and a change of 12, the segment from 11 to 12
        // now goes to 13, and the one from 12 to 13 stays as it was.
        if (!segment || segment->getTypeCode() != m_segmentType || !segment->hasEndItem() ||
            changedIds.has(segment->getStartItemId()))
            continue;
        const std::uint32_t routeId = segment->getRouteId(), startId = segment->getStartItemId(),
                            endId = segment->getEndItemId();
        // An end item that is unchanged and still on the route needs no successor.
        if (!findRoute(transaction, routeId) || (!changedIds.has(endId) && isOnRoute(endId, routeId, transaction)))
            continue;
        const std::uint32_t nextId = getNextRouteItem(routeId, startId, contents, {changedIds, idsToCheck});
        static_cast<CFlowSegment*>(transaction.getForModify(id))->setRoutedPosition(routeId, startId, nextId);
    }
}

std::shared_ptr<IValidationResult> CFlowSegmentRelations::fixAndValidate(const CItemIdSet& idsToCheck,
                                                                         const CItemIdSet& changedIds,
                                                                         ITransaction& transaction) const
{
    // The repair has to come first, or segments that can be led on would be reported as invalid
    // for their old end item.
    fix(changedIds, transaction, idsToCheck);
    return validate(idsToCheck, changedIds, transaction);
}

} // namespace aec
