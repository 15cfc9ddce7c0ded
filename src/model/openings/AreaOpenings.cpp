/*
 * Links openings with the floors and roofs whose space they share, and moves them when such a
 * shape changes. After a batch of changes, shapes that kept their place and links are passed over,
 * openings follow the changed shape that carries them, and the changed set is linked against the
 * rest of the model. The order matters: owners are found from geometry, then the links are
 * written, and last an opening adopts the level of a sole owner, which it reads from those links.
 */
#include "model/openings/AreaOpenings.h"

#include "model/elements/AltitudeGetter.h"
#include "model/elements/AreaShape.h"
#include "model/openings/AreaRelations.h"
#include "model/openings/OwnerLinks.h"
#include "model/storage/ModelChanges.h"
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

// An opening that shares space with no host gets no entry, and judge relies on that: it takes the
// presence of a key as proof of an owner.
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

// The second set holds the openings without an owner, the third those among them that are
// degenerate, so such an opening is in both.
std::shared_ptr<IValidationResult> judge(const CItemIdSet& openings, const Owners& owners,
                                         const IObjectProvider& provider)
{
    CItemIdSet valid, degenerate;
    for (const std::uint32_t id : openings)
        if (owners.contains(id))
            valid.insert(id);
        else if (provider.get(id)->isDegenerate())
            degenerate.insert(id);
    return std::make_shared<CValidationSingleResult>(valid, openings - valid, degenerate);
}

// Reads the stored links and not the geometry, so it also finds openings that a changed floor no
// longer reaches.
CItemIdSet getOwnedOpenings(const CItemIdSet& objects, const IObjectProvider& provider)
{
    CItemIdSet owned;
    for (const IModelObject* object : CObjectSet(provider, objects))
        owned |= object->getOwnedIds();
    return selectOpenings(provider, owned);
}

// An opening belongs to the floor or roof that had it alone last.
void link(std::uint32_t openingId, const CItemIdSet& owners, ITransaction& transaction)
{
    setOwners(openingId, owners, transaction);
    const std::uint32_t known = shapeCast<CAreaShape>(transaction.get(openingId))->getHostId();
    // With the single owner 5 the host becomes 5. If 9 joins, it stays 5; if 5 then drops out, it
    // becomes 9. Without owners it is reset to ItemNoName.
    const std::uint32_t host = owners.size() == 1  ? *owners.begin()
                               : owners.has(known) ? known
                                                   : std::uint32_t(ReservedItemId::ItemNoName);
    if (host != known)
        shapeCast<CAreaShape>(transaction.getForModify(openingId))->setHostId(host);
}

// Has to run after link, since the opening's owned ids are its owners. With none or several there
// is no single level to adopt.
void adoptOwnerLevel(std::uint32_t openingId, ITransaction& transaction)
{
    const CItemIdSet& owners = transaction.get(openingId)->getOwnedIds();
    const auto* owner = owners.size() == 1 ? shapeCast<CLevelBasedShape>(transaction.get(*owners.begin())) : nullptr;
    if (!owner || owner->getLevelId() == shapeCast<CAreaShape>(transaction.get(openingId))->getLevelId())
        return;
    auto& opening = *shapeCast<CAreaShape>(transaction.getForModify(openingId));
    const CAltitudeGetter heights(transaction);
    // At Z 100 on an altitude of 3000, with the owner at 0, the new Z is 3100, so the height in
    // the model stays. This is worked out before setLevelId, while the opening still has its old
    // level.
    opening.setPlacementZ(opening.getPlacementZ() + heights.getAltitude(opening) - heights.getAltitude(*owner));
    opening.setLevelId(owner->getLevelId());
}

bool isAtSamePlace(const CAreaShape& a, const CAreaShape& b)
{
    return a.getLevelId() == b.getLevelId() && a.getPlacement() == b.getPlacement() &&
           a.getElevationOffset() == b.getElevationOffset() && a.getAreaShapeValue() == b.getAreaShapeValue() &&
           a.getLocalBaseline() == b.getLocalBaseline();
}

// Openings go where the floor goes to which they belong, and through all of it as before, unless they have a new height
// of their own. Returns those that went.
CItemIdSet takeOpeningsAlong(const CAreaShape& before, const CAreaShape& now, ITransaction& transaction)
{
    CItemIdSet gone;
    const MbRect1D from = before.getZRange(), to = now.getZRange();
    const double rise =
        now.getPlacementZ() + now.getElevationOffset() - before.getPlacementZ() - before.getElevationOffset();
    for (const std::uint32_t id : now.getOwnedIds()) {
        const auto *known = shapeCast<CAreaShape>(transaction.get(id)),
                   *was = shapeCast<CAreaShape>(transaction.getBaseObject(id));
        // Left alone are openings without a base object, with a range or level already changed, or
        // with other carriers than this shape.
        if (!known || !was || known->getZRange() != was->getZRange() || known->getLevelId() != was->getLevelId() ||
            known->getCarrierIds() != CItemIdSet{now.getId()})
            continue;
        auto& opening = *shapeCast<CAreaShape>(transaction.getForModify(id));
        const MbRect1D hole = opening.getZRange();
        // An edge at or beyond the floor's face follows that face, another one the rise of the
        // floor. If a floor from -200 to 0 grows down to -300 without a rise, a hole from -200 to
        // 0 grows with it, while one from -100 to 0 stays as it is.
        const double top = hole.max + (hole.max >= from.max - Math::LengthEps ? to.max - from.max : rise),
                     bottom = hole.min + (hole.min <= from.min + Math::LengthEps ? to.min - from.min : rise);
        opening.setLevelId(now.getLevelId());
        opening.setPlacementZ(opening.getPlacementZ() + top - hole.max);
        opening.setAreaShapeValue(top - bottom);
        gone.insert(id);
    }
    return gone;
}

} // namespace

std::shared_ptr<IValidationResult> validateOpenings(const CItemIdSet& objects, const CItemIdSet& environment,
                                                    ITransaction& transaction)
{
    const CItemIdSet openings = selectOpenings(transaction, objects);
    Owners owners = findOwners(openings, objects | environment, transaction);
    // The verdict has to come before the links: owners[id] below adds an empty entry for an
    // opening without an owner, which judge would count as valid.
    const auto result = judge(openings, owners, transaction);
    for (const std::uint32_t id : openings)
        link(id, owners[id], transaction);

    // Others may have come into a changed floor, or out of it.
    const CItemIdSet others =
        (selectOpenings(transaction, environment) | getOwnedOpenings(objects, transaction)) - openings;
    // Links to unchanged shapes are kept, so the changed ones alone are tested. An opening owned
    // by 1 and 2 that no longer meets the changed floor 1 gets {1, 2} - {1} = {2}, and with it a
    // sole owner.
    owners = findOwners(others, objects, transaction);
    for (const std::uint32_t id : others)
        link(id, (transaction.get(id)->getOwnedIds() - objects) | owners[id], transaction);

    for (const std::uint32_t id : openings | others)
        adoptOwnerLevel(id, transaction);
    return result;
}

std::shared_ptr<IValidationResult> checkOpenings(const CItemIdSet& objects, const CItemIdSet& environment,
                                                 const ITransaction& transaction)
{
    const CItemIdSet openings = selectOpenings(transaction, objects);
    return judge(openings, findOwners(openings, objects | environment, transaction), transaction);
}

void settleAreaOpenings(const CModelChanges& changes)
{
    const CItemIdSet moved = changes.getMovedIds(); // with their openings
    constexpr TypeCode types[] = {ShapeTypes::Floor.code, ShapeTypes::Roof.code, ShapeTypes::Opening.code};
    CItemIdSet changed;
    for (const TypeCode type : types)
        for (const std::uint32_t id : changes.getChangedIds(type)) {
            const auto *before = changes.getBefore<CAreaShape>(id), *now = changes.getNow<CAreaShape>(id);
            if (before && isAtSamePlace(*before, *now) && before->getOwnedIds() == now->getOwnedIds())
                continue;
            changed.insert(id);
            // Shapes in moved have brought their openings already; taking them along again would
            // shift them twice. Openings that went are linked anew, too.
            if (before && !moved.has(id))
                changed |= takeOpeningsAlong(*before, *now, changes.now);
        }
    if (changed.empty())
        return;
    CItemIdSet all;
    for (const TypeCode type : types)
        all |= changes.now.getIdsByType(type);
    validateOpenings(changed, all - changed, changes.now);
}

// Openings in objects lose all their owners. The others lose just the owners in objects; if a
// single one is left, they move onto its level.
void unlinkOpenings(const CItemIdSet& objects, ITransaction& transaction)
{
    const CItemIdSet openings = selectOpenings(transaction, objects);
    const CItemIdSet others = getOwnedOpenings(objects, transaction) - openings;
    for (const std::uint32_t id : openings)
        link(id, {}, transaction);
    for (const std::uint32_t id : others) {
        link(id, transaction.get(id)->getOwnedIds() - objects, transaction);
        adoptOwnerLevel(id, transaction);
    }
}

} // namespace aec::drawing
