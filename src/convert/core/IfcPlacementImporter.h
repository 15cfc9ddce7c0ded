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
// IfcImportException that names it; a product without one stands at the file's origin. Placements with a frame in
// common are compared there: the national coordinates in which many sites stand leave too few digits for joints to
// meet.
class CIfcPlacementImporter
{
public:
    explicit CIfcPlacementImporter(const CIfcMeasureFactorsProvider& factors) : m_factors(factors) {}

    void setSite(const IfcProduct& site);

    MbPlacement3D getGlobalPlacement(const IfcProduct& product) const;
    MbPlacement3D getRelativePlacement(const IfcProduct& product, const IfcProduct& reference) const;
    MbPlacement3D getPlacementOnLevel(const IfcProduct& product, const drawing::CLevel& level) const;

private:
    using Placement = std::shared_ptr<IfcObjectPlacement>;
    // Null is the world, for all of these.
    MbPlacement3D calculate(const Placement& placement, const Placement& reference) const;
    MbPlacement3D calculateIn(const IfcObjectPlacement* frame, const Placement& placement) const;

    const CIfcMeasureFactorsProvider& m_factors;
    Placement m_site;
};

} // namespace ifc
} // namespace aec
