#pragma once

#include "model/storage/ChangesCollector.h"

namespace aec {

class IShapeStorage;

// Commits into the storage, which holds no phantom and no invalid objects.
class CShapeStorageSynchronizer final : public CChangesCollector
{
public:
    // The provider is the storage's own view of its objects.
    CShapeStorageSynchronizer(IShapeEvents& events, const IObjectProvider& provider, IShapeStorage& storage)
        : CChangesCollector(events, provider), m_storage(storage)
    {}

    void setPhantomState(const CItemIdSet& ids, bool isPhantom) override;
    void setValidState(const CItemIdSet& ids, bool isValid) override;
    void flush() override;
    void check() const override;
    // The same for a storage from which these ids have been removed.
    void checkWithout(const CItemIdSet& ids) const;

private:
    IShapeStorage& m_storage;
};

} // namespace aec
