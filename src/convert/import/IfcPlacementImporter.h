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
//
// Many sites and buildings stand in national coordinates, which leave too few digits for joints to meet. So placements
// with a frame in common are compared there, and once the building is known all is told from below or above the site's
// origin, whatever the building's place on the site.
class CIfcPlacementImporter
{
public:
    explicit CIfcPlacementImporter(const CIfcMeasureFactorsProvider& factors) : m_factors(factors) {}

    void setSite(const IfcProduct& site);
    void setBuilding(const IfcProduct& building);

    MbPlacement3D getGlobalPlacement(const IfcProduct& product) const;
    MbPlacement3D getRelativePlacement(const IfcProduct& product, const IfcProduct& reference) const;
    MbPlacement3D getPlacementOnLevel(const IfcProduct& product, const drawing::CLevel& level) const;

private:
    using Placement = std::shared_ptr<IfcObjectPlacement>;
    // Null is the world, for all of these.
    MbPlacement3D calculate(const Placement& placement, const Placement& reference) const;
    MbPlacement3D calculateIn(const IfcObjectPlacement* frame, const Placement& placement) const;

    const CIfcMeasureFactorsProvider& m_factors;
    Placement m_origin;     // of the site or the building
    MbPlacement3D m_onSite; // of that origin
};

} // namespace ifc
} // namespace aec
