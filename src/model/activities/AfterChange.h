#pragma once

class CItemIdSet;

namespace aec {

class IConnectorsProvider;
class ITransaction;

// Lets a building settle after any change: walls are joined, openings lie in them, rooms have their outlines, pipes run
// on. Whoever changes a building writes only what is to be other than before, in as many steps as he likes, then calls
// this, and commits:
//
//     shapeCast<CWall>(transaction.getForModify(id))->setThickness(240);
//     updateAfterChange({}, connectors, transaction);
//
// What has settled stays as it is when this is called again. The added ids are mostly none: they name objects that are
// in the model already and still have to settle, as those of an earlier transaction that was committed without this.
void updateAfterChange(const CItemIdSet& addedIds, const IConnectorsProvider& connectors, ITransaction& transaction);

} // namespace aec
