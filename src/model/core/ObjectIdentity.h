#pragma once

#include "base/Guid.h"
#include "model/core/OrdinalId.h"

#include <cstdint>

namespace aec {

namespace ReservedItemId {
inline constexpr std::uint32_t ItemNoName = 100000; // no object; the ids of objects lie above
} // namespace ReservedItemId

// Who an object is: its key in the storage, its GUID, its place in the order of creation. Stands for the item id
// wherever one is asked for.
class ObjectIdentity
{
public:
    ObjectIdentity() = default;
    explicit ObjectIdentity(std::uint32_t itemId, const Guid& guid = {}, const common::COrdinalId& ordinalId = {})
        : m_itemId(itemId), m_guid(guid), m_ordinalId(ordinalId)
    {}

    std::uint32_t getItemId() const { return m_itemId; }
    operator std::uint32_t() const { return m_itemId; }
    const Guid& getGuid() const { return m_guid; }
    const common::COrdinalId& getOrdinalId() const { return m_ordinalId; }
    bool isNoName() const { return m_itemId == ReservedItemId::ItemNoName; }

    friend bool operator==(const ObjectIdentity&, const ObjectIdentity&) = default;

    // In the order of creation.
    friend bool operator<(const ObjectIdentity& a, const ObjectIdentity& b);

private:
    std::uint32_t m_itemId = ReservedItemId::ItemNoName;
    Guid m_guid;
    common::COrdinalId m_ordinalId;
};

} // namespace aec
