#include "model/core/ObjectIdentity.h"

#include <tuple>

namespace aec {

bool operator<(const ObjectIdentity& a, const ObjectIdentity& b)
{
    return std::tie(a.m_ordinalId, a.m_itemId, a.m_guid) < std::tie(b.m_ordinalId, b.m_itemId, b.m_guid);
}

} // namespace aec
