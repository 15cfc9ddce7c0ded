#pragma once

class CItemIdSet;

namespace aec {

class CModelChanges;
class IObjectProvider;

// What goes where other objects go: IModelObject::getCarrierIds tells what an object hangs on.

// All that goes along when these move: openings with the wall in which their middle lies, fittings with any of their
// routes, all else when all goes that it hangs on.
CItemIdSet findFollowers(const CItemIdSet& ids, const IObjectProvider& objects);
// All that can't be without these: what hangs on nothing else.
CItemIdSet findSupported(const CItemIdSet& ids, const IObjectProvider& objects);

// After changes: doors, windows and other parts from files, bars, and devices on walls follow what they hang on, where
// that has another place than before and they haven't.
void settleFollowers(const CModelChanges& changes);

} // namespace aec
