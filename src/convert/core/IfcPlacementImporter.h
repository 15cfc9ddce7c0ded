#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <memory>

namespace aec {

namespace drawing {
class CLevel;
}

namespace ifc {

class CIfcMeasureFactorsProvider;

// Where imported products stand: relative to the file's site. A placement that can't be read throws an
// IfcImportException that names it; a product without one stands at the file's origin.
class CIfcPlacementImporter
{
public:
    explicit CIfcPlacementImporter(const CIfcMeasureFactorsProvider& factors) : m_factors(factors) {}

    // That of the site.
    void setBasePlacement(const MbPlacement3D& placement) { m_basePlacement = placement; }

    // In the file's world coordinates; the placement may be null.
    MbPlacement3D tryCalculateGlobalPlacement(const std::shared_ptr<IfcObjectPlacement>& placement) const;

    MbPlacement3D getGlobalPlacement(const IfcProduct& product) const;
    MbPlacement3D getRelativePlacement(const IfcProduct& product, const IfcProduct& reference) const;
    MbPlacement3D getPlacementOnLevel(const IfcProduct& product, const drawing::CLevel& level) const;

private:
    const CIfcMeasureFactorsProvider& m_factors;
    MbPlacement3D m_basePlacement;
};

} // namespace ifc
} // namespace aec
