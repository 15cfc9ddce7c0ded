/*
 * Reduces an extruded solid to a plan, a bottom and a height when it runs along the z axis of the
 * level. The solid's placement is first combined with that of the product, and all later steps use
 * the result.
 */
#include "convert/import/geometry/UprightExtrusion.h"

#include "aecmath/Rotation.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcProduct.h"

namespace aec {

std::optional<UprightExtrusion> readUprightExtrusion(const IfcProduct& product, const CIfcMappedSweptSolid& solid,
                                                     const MbPlacement3D& productOnLevel,
                                                     const ifc::CIfcMeasureFactorsProvider& factors)
{
    const MbPlacement3D placement = solid.getSolidPlacement(factors) * productOnLevel;
    const double depth = ifc::requiredLength(product, solid.getExtrudedAreaSolid()->m_Depth, factors);
    const MbVector3D way = solid.getExtrusionDirection(placement) * depth;
    // Both must be vertical: a tilted profile carried straight up has no level bottom.
    if (!way.Colinear(MbVector3D::zAxis) || !placement.Normal().Colinear(MbVector3D::zAxis))
        return std::nullopt;

    // Downwards the origin is the top: with z 3000 and way.z -200 the bottom is 2800 and the
    // height 200.
    UprightExtrusion extrusion{nullptr, placement.GetOrigin().z + std::min(way.z, 0.0), std::abs(way.z)};
    const auto regions = CIfcProfileDefImporter::importIfcProfileAsRegions(*solid.getSweptArea(), factors);
    // Otherwise the plan stays null, while bottom and height still hold.
    if (regions.size() == 1) {
        extrusion.plan = regions.front()->Duplicate();
        extrusion.plan->Transform(aecmath::toMatrix2D(placement.GetMatrixFrom()));
    }
    return extrusion;
}

} // namespace aec
