/*
 * Calculates where products lie, relative to one another, to a level or to the origin of the
 * import. Chains of local placements are followed up to the frame that both sides share. The site
 * and then the building must be set before global placements are asked for, since each moves the
 * origin and the building also leaves its offset on the site.
 */
#include "convert/import/IfcPlacementImporter.h"

#include "convert/core/IfcImportError.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcProduct.h"

#include <set>

namespace aec::ifc {

namespace {

const IfcObjectPlacement* getFrame(const IfcObjectPlacement* placement)
{
    const auto* local = dynamic_cast<const IfcLocalPlacement*>(placement);
    return local ? local->m_PlacementRelTo.get() : nullptr;
}

// The lowest placement that both are or count from.
const IfcObjectPlacement* findCommonFrame(const IfcObjectPlacement* one, const IfcObjectPlacement* other)
{
    // If a wall and a slab both count from a storey, this gives the storey; null stands for the
    // world. The two sets also stop the loops when placements count from each other in a ring.
    std::set<const IfcObjectPlacement*> frames, visited;
    while (other && frames.insert(other).second)
        other = getFrame(other);
    while (one && !frames.count(one) && visited.insert(one).second)
        one = getFrame(one);
    return frames.count(one) ? one : nullptr;
}

} // namespace

MbPlacement3D CIfcPlacementImporter::calculateIn(const IfcObjectPlacement* frame, const Placement& placement) const
{
    // A product without a placement counts as lying exactly in the frame.
    if (placement.get() == frame || !placement)
        return {};
    if (const auto local = std::dynamic_pointer_cast<IfcLocalPlacement>(placement)) {
        try {
            return calculateGlobalPlacement(*local, m_factors, frame);
        } catch (const std::exception&) {
            // Named below by the placement that the product has, not by the one that failed in the chain.
        }
    }
    IFC_IMPORT_THROW(*placement, L"Not supported placement type");
}

MbPlacement3D CIfcPlacementImporter::calculate(const Placement& placement, const Placement& reference) const
{
    // What lies above the common frame would cancel out, so both sides are calculated just up to
    // it.
    const IfcObjectPlacement* frame = findCommonFrame(placement.get(), reference.get());
    return calculateRelativePlacement(calculateIn(frame, placement), calculateIn(frame, reference));
}

void CIfcPlacementImporter::setSite(const IfcProduct& site)
{
    calculateIn(nullptr, site.m_ObjectPlacement); // throws when it can't be read
    m_origin = site.m_ObjectPlacement;
}

void CIfcPlacementImporter::setBuilding(const IfcProduct& building)
{
    if (!building.m_ObjectPlacement) // then its products count from the site
        return;
    // Needs the site's placement, so it comes before the origin moves to the building. Of the
    // shift only the height is kept: an origin of (5000, 3000, 200) becomes (0, 0, 200), while the
    // directions of the axes stay.
    m_onSite = calculate(building.m_ObjectPlacement, m_origin);
    m_onSite.SetOrigin({0, 0, m_onSite.GetOrigin().z});
    m_origin = building.m_ObjectPlacement;
}

MbPlacement3D CIfcPlacementImporter::getGlobalPlacement(const IfcProduct& product) const
{
    // With an unrotated building 200 above the site, a product 3000 above the building's origin
    // lies at 3200.
    return calculate(product.m_ObjectPlacement, m_origin) * m_onSite;
}

MbPlacement3D CIfcPlacementImporter::getRelativePlacement(const IfcProduct& product, const IfcProduct& reference) const
{
    return calculate(product.m_ObjectPlacement, reference.m_ObjectPlacement);
}

MbPlacement3D CIfcPlacementImporter::getPlacementOnLevel(const IfcProduct& product, const drawing::CLevel& level) const
{
    // A level belongs to the model and has no IFC placement, so the two can't share a frame and
    // are compared in global terms.
    return calculateRelativePlacement(getGlobalPlacement(product), makeLevelPlacement(level));
}

} // namespace aec::ifc
