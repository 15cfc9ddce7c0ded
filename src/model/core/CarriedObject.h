#pragma once

#include "model/core/ItemIdSet.h"

namespace aec {

// An object that lies on others: fittings and pipes on routes, devices on walls. Providers find it through them.
class ICarriedObject
{
public:
    virtual ~ICarriedObject() = default;
    virtual CItemIdSet getCarrierIds() const = 0;
};

} // namespace aec
