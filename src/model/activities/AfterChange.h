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
// What has settled stays as it is when this is called again. The ids are of objects that other transactions have added
// and left alone.
void updateAfterChange(const CItemIdSet& ids, const IConnectorsProvider& connectors, ITransaction& transaction);

} // namespace aec
