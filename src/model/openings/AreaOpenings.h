#pragma once

#include <memory>

class CItemIdSet;

namespace aec {

class CModelChanges;
class ITransaction;
class IValidationResult;

namespace drawing {

// Openings in floors and roofs, after a change; WallOpenings.h has those in walls. An opening belongs to every floor
// and roof with which it shares a part of the plan and of the height; they own the ids of each other. One with a single
// owner moves onto its level and stays where it is.
//
// `objects` are what was changed, `environment` what else may be linked with them. The result speaks of the changed
// openings: those without an owner are invalid.
std::shared_ptr<IValidationResult> validateOpenings(const CItemIdSet& objects, const CItemIdSet& environment,
                                                    ITransaction& transaction);

// After changes of floors, roofs or the openings in them: openings go where the floor goes to which they belong, and
// through all of it as before. Then all are linked.
void settleAreaOpenings(const CModelChanges& changes);

// The verdict alone; nothing is changed.
std::shared_ptr<IValidationResult> checkOpenings(const CItemIdSet& objects, const CItemIdSet& environment,
                                                 const ITransaction& transaction);

// Before openings, floors or roofs go: nothing else knows them any longer.
void unlinkOpenings(const CItemIdSet& objects, ITransaction& transaction);

} // namespace drawing
} // namespace aec
