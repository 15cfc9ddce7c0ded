#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

class MbSurface;

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// The base surfaces of half spaces.
class CIfcSurfaceImporter
{
public:
    explicit CIfcSurfaceImporter(const CIfcMeasureFactorsProvider& factors) : m_factors(factors) {}

    // A plane. Null for swept and bounded surfaces; all others throw an IfcImportException.
    SPtr<MbSurface> import(const IfcSurface& surface) const;

private:
    const CIfcMeasureFactorsProvider& m_factors;
};

} // namespace aec::ifc
