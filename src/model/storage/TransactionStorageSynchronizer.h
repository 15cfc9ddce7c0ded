/*
 * Declares a changes collector that flushes into the transaction given at construction, which must
 * outlive it.
 */
#pragma once

#include "model/storage/ChangesCollector.h"

namespace aec {

class ITransaction;

// Commits into another transaction, the scene's open operation.
class CTransactionStorageSynchronizer final : public CChangesCollector
{
public:
    CTransactionStorageSynchronizer(IShapeEvents& events, ITransaction& parent);

    void setPhantomState(const CItemIdSet& ids, bool isPhantom) override;
    void setValidState(const CItemIdSet& ids, bool isValid) override;
    void flush() override;
    void check() const override;

private:
    ITransaction& m_parent;
    // The latest state set for an id replaces the earlier one; flush() doesn't touch the validity
    // of ids absent here.
    std::map<std::uint32_t, bool> m_validity;
    CItemIdSet m_phantom;
    CItemIdSet m_notPhantom;
};

} // namespace aec
