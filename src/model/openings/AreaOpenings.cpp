#include "model/openings/AreaOpenings.h"

#include "model/elements/AltitudeGetter.h"
#include "model/elements/AreaShape.h"
#include "model/openings/AreaRelations.h"
#include "model/openings/OwnerLinks.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ValidationResult.h"

#include <map>

namespace aec::drawing {

namespace {

CItemIdSet selectOpenings(const IObjectProvider& provider, const CItemIdSet& ids)
{
    return filterByTypes(provider, ids, {ShapeTypes::Opening.code}).getIds();
}

using Owners = std::map<std::uint32_t, CItemIdSet>;

Owners findOwners(const CItemIdSet& openings, const CItemIdSet& candidates, const IObjectProvider& provider)
{
    Owners owners;
    for (const auto& [opening, host] :
         relateOpenings({provider, openings},
                        filterByTypes(provider, candidates, {ShapeTypes::Floor.code, ShapeTypes::Roof.code}))
             .pairs)
        owners[opening].insert(host);
    return owners;
}

void adoptOwnerLevel(std::uint32_t openingId, ITransaction& transaction)
{
    const CItemIdSet& owners = transaction.get(openingId)->getOwnedIds();
    const auto* owner = owners.size() == 1 ? shapeCast<CLevelBasedShape>(transaction.get(*owners.begin())) : nullptr;
    if (!owner || owner->getLevelId() == shapeCast<CAreaShape>(transaction.get(openingId))->getLevelId())
        return;
    auto& opening = *shapeCast<CAreaShape>(transaction.getForModify(openingId));
    const CAltitudeGetter heights(transaction);
    opening.setPlacementZ(opening.getPlacementZ() + heights.getAltitude(opening) - heights.getAltitude(*owner));
    opening.setLevelId(owner->getLevelId());
}

} // namespace

std::shared_ptr<IValidationResult> validateOpenings(const CItemIdSet& objects, const CItemIdSet& environment,
                                                    ITransaction& transaction)
{
    const CItemIdSet openings = selectOpenings(transaction, objects);
    Owners owners = findOwners(openings, objects | environment, transaction);
    CItemIdSet valid, degenerate;
    for (const std::uint32_t id : openings) {
        setOwners(id, owners[id], transaction);
        if (!owners[id].empty())
            valid.insert(id);
        else if (transaction.get(id)->isDegenerate())
            degenerate.insert(id);
    }

    // Others may have come into a changed floor, or out of it.
    CItemIdSet others = environment;
    for (const IModelObject* object : CObjectSet(transaction, objects))
        others |= object->getOwnedIds();
    others = selectOpenings(transaction, others) - openings;
    owners = findOwners(others, objects, transaction);
    for (const std::uint32_t id : others)
        setOwners(id, (transaction.get(id)->getOwnedIds() - objects) | owners[id], transaction);

    for (const std::uint32_t id : openings | others)
        adoptOwnerLevel(id, transaction);
    return std::make_shared<CValidationSingleResult>(valid, openings - valid, degenerate);
}

} // namespace aec::drawing
