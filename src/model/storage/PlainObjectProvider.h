#pragma once

#include "model/storage/CarrierIndex.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ShapeTypeIndex.h"

namespace aec {

// The base of providers whose objects are all valid and none a phantom. They keep the indices in step with their
// objects.
class CPlainObjectProvider : public IObjectProvider
{
public:
    const CItemIdSet& getIdsByType(std::uint64_t typeCode) const override { return m_types.getIds(typeCode); }
    std::vector<std::uint64_t> getTypeCodes() const override { return m_types.getTypeCodes(); }
    CItemIdSet getAllIds() const override { return m_types.getIds(0); }
    CItemIdSet getCarriedIds(const CItemIdSet& carrierIds) const override
    {
        return m_carriers.getCarriedIds(carrierIds, *this);
    }
    CItemIdSet getNonPhantomIds() const override { return getAllIds(); }
    bool hasPhantoms() const override { return false; }
    bool isPhantom(std::uint32_t) const override { return false; }
    bool isValid(std::uint32_t) const override { return true; }

protected:
    CShapeTypeIndex m_types;
    CCarrierIndex m_carriers;
};

} // namespace aec
