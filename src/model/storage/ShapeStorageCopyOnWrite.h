#pragma once

#include "model/storage/IObjectProvider.h"

#include <memory>
#include <unordered_map>

namespace aec {

// Shows the objects of a provider, except those that it was asked to keep: of these it shows its own copy, with the
// phantom and validity state of the moment when it was made.
class CShapeStorageCopyOnWrite final : public IObjectProvider
{
public:
    explicit CShapeStorageCopyOnWrite(const IObjectProvider& base);
    ~CShapeStorageCopyOnWrite() override;

    const IModelObject* get(std::uint32_t id) const override;
    // These are what the provider has now: copies that only this object still has aren't among them.
    const CItemIdSet& getIdsByType(std::uint64_t typeCode) const override;
    std::vector<std::uint64_t> getTypeCodes() const override;
    CItemIdSet getAllIds() const override;
    CItemIdSet getCarriedIds(const CItemIdSet& carrierIds) const override;
    CItemIdSet getNonPhantomIds() const override;
    // The copy, made by the first call. The provider must have the object.
    IModelObject* getForModify(std::uint32_t id);
    void getForModify(const CItemIdSet& ids);
    CItemIdSet getCopiedIds() const;
    // Whether only the copy is left: the provider has lost the object since.
    bool isOnlyCopy(std::uint32_t id) const;

    const IObjectProvider& getBase() const { return *m_pObjectProvider; }
    bool hasPhantoms() const override;
    bool isPhantom(std::uint32_t id) const override;
    bool isValid(std::uint32_t id) const override;

private:
    struct Copy
    {
        std::unique_ptr<IModelObject> object;
        bool isPhantom;
        bool isValid;
    };

    const IObjectProvider* m_pObjectProvider;
    std::unordered_map<std::uint32_t, Copy> m_copies;
};

} // namespace aec
