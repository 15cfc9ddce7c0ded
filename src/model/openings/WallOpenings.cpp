/*
 * Keeps openings and the walls that carry them linked when either changes. The validating
 * functions gather the affected openings, lay some of them anew where needed, judge them and write
 * owner links for the valid ones. Laying anew comes before judging, since the verdict reads the
 * walls and heights of the new place. Settling a change wraps this: it remembers the old places,
 * validates, puts back those that came out empty and then lets openings without owners look for a
 * wall.
 */
#include "model/openings/WallOpenings.h"

#include "aecmath/Precise.h"
#include "model/elements/Wall.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePositionParamSolver.h"
#include "model/openings/OwnerLinks.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ValidationResult.h"

#include <map>

namespace aec::drawing {

namespace {

CItemIdSet selectHoles(const IObjectProvider& provider, const CItemIdSet& ids)
{
    return filterByTypes(provider, ids, {CHole::c_typeCode}).getIds();
}

CItemIdSet selectWalls(const IObjectProvider& provider, const CItemIdSet& ids)
{
    return filterByTypes(provider, ids, {CWall::c_typeCode}).getIds();
}

// The openings among the changed objects, and others that stand in a neighbouring wall and may run into a changed one.
struct Affected
{
    CItemIdSet walls;
    CItemIdSet holes;
    CItemIdSet otherHoles;

    Affected(const CItemIdSet& objects, const ITransaction& transaction)
        : walls(selectWalls(transaction, objects) | selectWalls(transaction.getBase(), objects)), // they may be gone
          holes(selectHoles(transaction, objects))
    {
        // Neighbours are taken from the state before the change as well as from the present one: a
        // wall that was moved or removed may have left some behind, and their openings may have
        // run into it.
        CItemIdSet neighbours;
        for (const std::uint32_t id : walls)
            for (const IModelObject* state : {transaction.get(id), transaction.getBaseObject(id)})
                if (const auto* wall = shapeCast<CWall>(state))
                    neighbours |= wall->getConnectedShapeIds();
        for (const IModelObject* wall : CObjectSet(transaction, selectWalls(transaction, neighbours - walls)))
            for (const std::uint32_t id : wall->getOwnedIds()) {
                const auto* hole = shapeCast<CHole>(transaction.get(id));
                // With walls 1 and 2 changed, an opening in 2 and 3 is taken, as wall 3 can still
                // carry it. One in 1 and 2 alone is not: reanchorOnOtherWalls leaves out the
                // changed walls and would have none to offer.
                if (hole && !holes.has(id) && !walls.includes(hole->getBaseData().getWallIds()))
                    otherHoles.insert(id);
            }
    }
};

bool overlapsItsWallsVertically(const CHole& hole, const IObjectProvider& provider)
{
    const MbRect1D heights = getAbsoluteVerticalExtent(hole, provider);
    const CItemIdSet walls = hole.getBaseData().getWallIds();
    // One wall at the right height is enough: an opening from 900 to 2100 in walls from 0 to 800
    // and from 0 to 3000 passes by the second. An opening without walls fails, since there is
    // nothing to find.
    return std::any_of(walls.begin(), walls.end(), [&](std::uint32_t id) {
        const auto* wall = shapeCast<CWall>(provider.get(id));
        return wall && aecmath::areRectsOverlapped(getAbsoluteVerticalExtent(*wall, provider), heights);
    });
}

std::shared_ptr<IValidationResult> judge(const CItemIdSet& holes, const CItemIdSet& excludedWalls,
                                         const IObjectProvider& provider)
{
    CItemIdSet valid;
    for (const std::uint32_t id : holes) {
        // The cast is not checked, so each id must name an opening that this provider has.
        // Affected ensures it by selecting from the same transaction.
        const auto& hole = *shapeCast<CHole>(provider.get(id));
        if (!hole.isDegenerate() && !excludedWalls.includes(hole.getBaseData().getWallIds()) &&
            overlapsItsWallsVertically(hole, provider))
            valid.insert(id);
    }
    return std::make_shared<CValidationSingleResult>(valid, holes - valid, holes - valid);
}

void unlink(const CItemIdSet& holes, ITransaction& transaction)
{
    for (const std::uint32_t id : holes)
        setOwners(id, {}, transaction);
}

void reanchor(std::uint32_t holeId, const CItemIdSet& walls, ITransaction& transaction)
{
    auto& hole = *shapeCast<CHole>(transaction.getForModify(holeId));
    applyHolePosition(hole, CHolePositionParamSolver(transaction).calculateForMovedWalls(hole, walls), transaction);
}

// On the walls that didn't change.
void reanchorOnOtherWalls(const Affected& affected, ITransaction& transaction)
{
    // An opening in walls 2 and 3, of which 2 has changed, is given wall 3 alone to be laid on.
    for (const std::uint32_t id : affected.otherHoles)
        reanchor(id, shapeCast<CHole>(transaction.get(id))->getBaseData().getWallIds() - affected.walls, transaction);
}

std::shared_ptr<IValidationResult> judgeAndLink(const Affected& affected, const CItemIdSet& environment,
                                                const CItemIdSet& excludedWalls, ITransaction& transaction)
{
    // Reads the place at the time of the call, so it must run after the openings were laid anew.
    const auto getWalls = [&](std::uint32_t holeId) {
        return selectWalls(transaction, shapeCast<CHole>(transaction.get(holeId))->getBaseData().getAllShapeIds());
    };
    const auto result = std::make_shared<CValidationComplexResult>();
    const auto others = judge(affected.otherHoles, excludedWalls, transaction);
    for (const std::uint32_t id : others->getValidObjects())
        setOwners(id, getWalls(id), transaction);
    result->addResult(others);
    const auto changed = judge(affected.holes, excludedWalls, transaction);
    // Unlike the openings of neighbours, which are linked with all their walls, a changed one is
    // linked only within the environment. If it stands in walls 5 and 6 and only 5 is in the
    // environment, it gets 5.
    for (const std::uint32_t id : changed->getValidObjects())
        setOwners(id, getWalls(id).intersection(environment), transaction);
    result->addResult(changed);
    return result;
}

void adopt(const CItemIdSet& holes, ITransaction& transaction)
{
    CItemIdSet adopted, walls;
    for (const std::uint32_t id : selectHoles(transaction, holes)) {
        const auto& known = *shapeCast<CHole>(transaction.get(id));
        // Without a place there is nothing to search from, an opening with owners needs no new
        // wall, and a degenerate one would fail the verdict anyway.
        if (known.getBaseData().empty() || !known.getOwnedIds().empty() || known.isDegenerate())
            continue;
        const HolePositionParam position = CHolePositionParamSolver(transaction).calculateFromPlacement(known);
        if (position.supportWallId == ReservedItemId::ItemNoName)
            continue;
        auto& opening = *shapeCast<CHole>(transaction.getForModify(id));
        // The point is given in the coordinates of the level, so level and z have to change
        // together, before the position is applied.
        opening.setLevelId(shapeCast<CWall>(transaction.get(position.supportWallId))->getLevelId());
        opening.setPlacementZ(position.point.z);
        applyHolePosition(opening, position, transaction);
        adopted.insert(id);
        walls |= opening.getBaseData().getAllShapeIds();
    }
    // The walls just reached serve as the environment; without them the intersection in
    // judgeAndLink would leave the openings no owners.
    if (!adopted.empty())
        validateAfterChange(adopted, walls, {}, transaction);
}

} // namespace

std::shared_ptr<IValidationResult> validateAfterChange(const CItemIdSet& objects, const CItemIdSet& environment,
                                                       const CItemIdSet& excludedWalls, ITransaction& transaction)
{
    // Changed openings are judged where they stand; only those of neighbours are laid anew.
    const Affected affected(objects, transaction);
    reanchorOnOtherWalls(affected, transaction);
    return judgeAndLink(affected, environment | objects, excludedWalls, transaction);
}

std::shared_ptr<IValidationResult> validateReanchoringHoles(const CItemIdSet& objects, const CItemIdSet& environment,
                                                            const CItemIdSet& excludedWalls, ITransaction& transaction)
{
    // Must come before unlink: openings of neighbours are found through the ids that their walls
    // own, and unlink takes these away.
    const Affected affected(objects, transaction);
    // Links are written again for valid openings only, so one that fails here ends without owners.
    // That is the state adopt looks for.
    unlink(affected.holes | affected.otherHoles, transaction);
    for (const std::uint32_t id : affected.holes)
        reanchor(id, (environment | objects) - excludedWalls, transaction);
    reanchorOnOtherWalls(affected, transaction);
    return judgeAndLink(affected, environment | objects, excludedWalls, transaction);
}

std::shared_ptr<IValidationResult> validateDroppingHolesOffWalls(const CItemIdSet& objects, ITransaction& transaction)
{
    const Affected affected(objects, transaction);
    unlink(affected.holes | affected.otherHoles, transaction);
    // One of the changed walls is enough to keep the place. An opening with none gets no position,
    // fails the verdict and stays unlinked.
    for (const std::uint32_t id : affected.holes)
        if (!shapeCast<CHole>(transaction.get(id))->getBaseData().getWallIds().intersects(affected.walls))
            applyHolePosition(*shapeCast<CHole>(transaction.getForModify(id)), std::nullopt, transaction);
    reanchorOnOtherWalls(affected, transaction);
    return judgeAndLink(affected, objects, {}, transaction);
}

std::shared_ptr<IValidationResult> checkChanged(const CItemIdSet& objects, const CItemIdSet& excludedWalls,
                                                const ITransaction& transaction)
{
    const Affected affected(objects, transaction);
    // Nothing may be laid anew here, so openings of neighbours are judged at the place they have
    // now.
    return judge(affected.holes | affected.otherHoles, excludedWalls, transaction);
}

void adoptOpenings(ITransaction& transaction)
{
    adopt(transaction.getIdsByType(CHole::c_typeCode), transaction);
}

namespace {

// The changed openings and those of the changed walls are laid anew. One that finds no place any more keeps the one it
// had, though nothing is cut there: the next change may bring its wall back.
void updateWallOpenings(const CItemIdSet& changed, ITransaction& transaction)
{
    const CItemIdSet walls = selectWalls(transaction, changed);
    CItemIdSet near = changed | transaction.getCarriedIds(changed);
    for (const IModelObject* wall : CObjectSet(transaction, walls))
        near |= wall->getOwnedIds();
    // Copies, taken before validation, because laying anew may empty the place of an opening.
    std::map<std::uint32_t, CHoleSpreadingData> places;
    for (const IModelObject* hole : CObjectSet(transaction, selectHoles(transaction, near)))
        places.emplace(hole->getId(), shapeCast<CHole>(hole)->getBaseData());
    validateReanchoringHoles(changed | near, transaction.getIdsByType(CWall::c_typeCode), {}, transaction);
    // A restored place without owners lets adopt try this opening again, now or after a later
    // change.
    for (auto& [id, place] : places)
        if (shapeCast<CHole>(transaction.get(id))->getBaseData().empty())
            shapeCast<CHole>(transaction.getForModify(id))->setBaseData(std::move(place));
    // If no wall has changed, only the openings handled here can need a new one, and the search
    // stays with them.
    if (walls.empty())
        adopt(near, transaction);
    else
        adoptOpenings(transaction); // also those that have waited for a wall
}

} // namespace

CItemIdSet settleWallOpenings(const CItemIdSet& walls, const CModelChanges& changes)
{
    CItemIdSet changed = walls, lost;
    const CItemIdSet moved = changes.getMovedIds(); // with their walls
    for (const std::uint32_t id : changes.getChangedIds(CHole::c_typeCode) - moved) {
        const auto *before = changes.getBefore<CHole>(id), *now = changes.getNow<CHole>(id);
        // A new opening has no earlier state and counts as changed. One with equal data on the
        // same level is left alone.
        if (!before || !before->isEqualData(*now) || before->getLevelId() != now->getLevelId())
            changed.insert(id);
    }
    if (!changed.empty())
        updateWallOpenings(changed, changes.now);
    // Has to follow the update, when openings taken over by another wall have owners again. An
    // opening in two walls that loses one and is still linked with the other is not reported.
    for (const std::uint32_t wall : changes.getRemovedIds(CWall::c_typeCode))
        for (const std::uint32_t id : changes.getBefore<CWall>(wall)->getOwnedIds())
            if (const auto* hole = changes.getNow<CHole>(id); hole && hole->getOwnedIds().empty())
                lost.insert(id);
    return lost;
}

void unlinkChangedHoles(const CItemIdSet& objects, ITransaction& transaction)
{
    const Affected affected(objects, transaction);
    unlink(affected.holes, transaction);
    // A neighbour's opening is touched only if a changed wall is among its owners. It then loses
    // all its links: owned by 2 and 3 with 2 changed, it is left with neither.
    for (const std::uint32_t id : affected.otherHoles)
        if (transaction.get(id)->getOwnedIds().intersects(affected.walls))
            setOwners(id, {}, transaction);
}

} // namespace aec::drawing
