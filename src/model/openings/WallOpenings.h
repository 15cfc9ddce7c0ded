#pragma once

#include <memory>

class CItemIdSet;

namespace aec {

class CModelChanges;
class IObjectProvider;
class ITransaction;
class IValidationResult;

// Openings in walls and the walls that carry them, after a change. An opening is valid when it is sound, reaches the
// height of one of its walls and stands in a wall that isn't excluded. A valid one owns the ids of its walls, and they
// own its id.
//
// `objects` are what was changed, openings and walls; `environment` is what else valid openings may be linked with. The
// result also speaks of the openings of neighbouring walls, which may run on into the changed ones. An invalid opening
// keeps its links.
namespace drawing {

// Openings that run from other walls into the changed ones are laid anew, then all are judged and linked.
std::shared_ptr<IValidationResult> validateAfterChange(const CItemIdSet& objects, const CItemIdSet& environment,
                                                       const CItemIdSet& excludedWalls, ITransaction& transaction);

// The same, but the changed openings are laid anew as well, on the changed walls and those of the environment.
std::shared_ptr<IValidationResult> validateReanchoringHoles(const CItemIdSet& objects, const CItemIdSet& environment,
                                                            const CItemIdSet& excludedWalls, ITransaction& transaction);

// After changes: lays the openings of these walls anew, and those that were changed themselves. Returns the openings of
// removed walls that no other wall has taken over.
CItemIdSet settleWallOpenings(const CItemIdSet& walls, const CModelChanges& changes);

// Openings that have lost their wall go to the one that stands there now: the other half of a wall that was split, the
// copy of a wall on the storey of the copy, or the wall of the storey to which they were lifted.
void adoptOpenings(ITransaction& transaction);

// For walls and openings that go elsewhere together: the openings are linked with these walls alone. One that stands in
// none of them loses its place, and is invalid.
std::shared_ptr<IValidationResult> validateDroppingHolesOffWalls(const CItemIdSet& objects, ITransaction& transaction);

// The verdict alone; nothing is changed.
std::shared_ptr<IValidationResult> checkChanged(const CItemIdSet& objects, const CItemIdSet& excludedWalls,
                                                const ITransaction& transaction);

// Before openings or walls go: nothing else knows them any longer.
void unlinkChangedHoles(const CItemIdSet& objects, ITransaction& transaction);

} // namespace drawing
} // namespace aec
