/*
 * Gives a product's placement relative to m_basePlacement, to another product or to a level. World
 * placements come from tryCalculateGlobalPlacement, and calculateRelativePlacement then expresses
 * one in the other. getPlacementOnLevel builds on getGlobalPlacement, so the level's elevation
 * counts from the base placement.
 */
#include "convert/core/IfcPlacementImporter.h"

#include "convert/core/IfcImportError.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcProduct.h"

namespace aec::ifc {

MbPlacement3D
CIfcPlacementImporter::tryCalculateGlobalPlacement(const std::shared_ptr<IfcObjectPlacement>& placement) const
{
    if (!placement)
        return {};
    if (const auto local = std::dynamic_pointer_cast<IfcLocalPlacement>(placement)) {
        try {
            return calculateGlobalPlacement(*local, m_factors);
        } catch (const std::exception&) {
            // Named below by the placement that the product has, not by the one that failed in the chain.
        }
    }
    IFC_IMPORT_THROW(*placement, L"Not supported placement type");
}

MbPlacement3D CIfcPlacementImporter::getGlobalPlacement(const IfcProduct& product) const
{
    return calculateRelativePlacement(tryCalculateGlobalPlacement(product.m_ObjectPlacement), m_basePlacement);
}

MbPlacement3D CIfcPlacementImporter::getRelativePlacement(const IfcProduct& product, const IfcProduct& reference) const
{
    // The base placement would cancel out between the two, so it isn't applied.
    return calculateRelativePlacement(tryCalculateGlobalPlacement(product.m_ObjectPlacement),
                                      tryCalculateGlobalPlacement(reference.m_ObjectPlacement));
}

MbPlacement3D CIfcPlacementImporter::getPlacementOnLevel(const IfcProduct& product, const drawing::CLevel& level) const
{
    // Unrotated, a product 3200 above the base on a level at 3000 gets a height of 200.
    return calculateRelativePlacement(getGlobalPlacement(product), makeLevelPlacement(level));
}

} // namespace aec::ifc
