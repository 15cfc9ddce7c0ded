#pragma once

#include "model/core/ItemIdSet.h"

namespace aec {

class IModelObject;
class IObjectProvider;
class ITransaction;

// Takes objects out of a building that stays whole, with what can't be without them: all that stands on a level and the
// pipes, ducts and cables that run in its storey, openings of walls and slabs and the devices that are mounted on them,
// railings of stairs, pipes of routes. Their neighbours are joined without them, and pipes run on where a valve was.
void removeObjects(const CItemIdSet& ids, ITransaction& transaction);

// What the object can't be without. Nothing for one that stands by itself.
CItemIdSet getSupports(const IModelObject& object);
// What has no other support than these objects, or than others that stand on them: the window in an opening of a wall.
CItemIdSet findSupported(const CItemIdSet& ids, const IObjectProvider& objects);

// Before objects go elsewhere: nothing else knows them any longer.
void unlinkObjects(const CItemIdSet& ids, ITransaction& transaction);

} // namespace aec
