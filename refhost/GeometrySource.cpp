#include "refhost/GeometrySource.h"

#include "kernel/Solid.h"

namespace refhost {

SPtr<MbSolid> GeometrySource::cutByRoofs(const MbSolid& solid, const CItemIdSet&) const
{
    return SPtr<MbSolid>(static_cast<MbSolid*>(solid.Duplicate().get()));
}

} // namespace refhost
