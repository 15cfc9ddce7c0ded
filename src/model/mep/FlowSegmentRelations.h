#pragma once

#include "model/core/ItemIdSet.h"
#include "model/core/ShapeTypes.h"

#include <memory>

namespace aec {

class CFlowSegment;
class IObjectProvider;
class ITransaction;
class IValidationResult;

// Keeps the segments of one class true to their routes and to the fittings between which they run.
class CFlowSegmentRelations
{
public:
    explicit CFlowSegmentRelations(TypeCode segmentType) : m_segmentType(segmentType) {}

    // A segment is valid while its route carries such segments, leaves it some length, and passes through the items at
    // its ends. Empty when the provider has none of the ids.
    static std::shared_ptr<IValidationResult> validate(const CItemIdSet& ids, const CItemIdSet& removedIds,
                                                       const IObjectProvider& provider);

    // Leads the segments that ended at a changed item on to the next one on their route. Phantoms count when they are
    // to be checked.
    void fix(const CItemIdSet& changedIds, ITransaction& transaction, const CItemIdSet& idsToCheck = {}) const;

    std::shared_ptr<IValidationResult> fixAndValidate(const CItemIdSet& idsToCheck, const CItemIdSet& changedIds,
                                                      ITransaction& transaction) const;

private:
    TypeCode m_segmentType;
};

// Pipes lie on routes of pipe systems, and so on. False for a segment whose route is gone; fails for a route without
// system type.
bool isSegmentKindOfRouteGroup(const CFlowSegment& segment, const IObjectProvider& provider);

} // namespace aec
