/*
 * Reduces the bodies of an opening to outlines with a straight way out of their plane, in the
 * coordinates of the level. Extruded solids are read from their profile and depth; other bodies
 * are turned into a solid, moved to the level and split into parts, in which an extrusion is
 * sought. Both paths feed one list, and the first item that doesn't fit empties it, so that a
 * caller doesn't take a part of the opening for the whole.
 */
#include "convert/import/elements/OpeningExtrusion.h"

#include "convert/core/ExtrudedBody.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRepresentation.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"

namespace aec {

namespace {

// Nothing for an outline with holes.
std::optional<OpeningExtrusion> readExtrusion(const std::shared_ptr<IfcExtrudedAreaSolid>& source,
                                              const std::optional<MbPlacement3D>& location,
                                              const MbPlacement3D& placement,
                                              const ifc::CIfcMeasureFactorsProvider& factors)
{
    const CIfcMappedSweptSolid solid(source, location);
    const auto regions = CIfcProfileDefImporter::importIfcProfileAsRegions(*solid.getSweptArea(), factors);
    const MbPlacement3D plane = solid.getSolidPlacement(factors) * placement;
    const MbVector3D way = solid.getExtrusionDirection(plane) * ifc::requiredLength(*source, source->m_Depth, factors);
    // One region with one contour means neither holes nor separate pieces. A way that leans
    // against the normal is refused too, since the result stands for an outline carried straight
    // out of its plane.
    if (regions.size() != 1 || regions[0]->GetContoursCount() != 1 || !way.Colinear(plane.Normal()))
        return std::nullopt;
    return OpeningExtrusion{regions[0]->GetOutContour(), plane, way};
}

std::optional<OpeningExtrusion> findExtrusion(const MbSolid& part)
{
    const auto body = ifc::findExtrusion(part);
    if (!body || body->figure->GetContoursCount() != 1)
        return std::nullopt;
    // The part was moved to the level before, so its placement is used as it is. The height
    // becomes the length of the way.
    return OpeningExtrusion{body->figure->GetOutContour(), body->placement, body->placement.Normal() * body->height};
}

} // namespace

std::vector<OpeningExtrusion> readOpeningExtrusions(const IfcOpeningElement& opening, const drawing::CLevel& level,
                                                    const CIfcImportContext& context)
{
    const ifc::CIfcMeasureFactorsProvider& factors = context.getMeasureFactors();
    const MbPlacement3D placement = context.getPlacementImporter().getPlacementOnLevel(opening, level);
    const CIfcRepresentationGetter getter(opening, context);
    std::vector<OpeningExtrusion> extrusions;
    const auto add = [&](std::optional<OpeningExtrusion> extrusion) {
        if (extrusion)
            extrusions.push_back(std::move(*extrusion));
        // Moving the value out leaves the optional engaged, so this still tells whether there was
        // an extrusion.
        return extrusion.has_value();
    };
    for (const SIfcRepresentationAndLocation& body : getter.getBodyRepresentations())
        for (const auto& item : body.representation->m_Items) {
            if (const auto source = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(item)) {
                if (!add(readExtrusion(source, body.location, placement, factors)))
                    return {};
                continue;
            }
            if (!item || !ifc::CIfcMbSolidImporter::isBody(*item))
                return {};
            const SPtr<MbSolid> solid = ifc::CIfcMbSolidImporter(factors).convert(*item);
            // The location inside the representation applies first, then the placement of the
            // opening on the level. For extruded solids readExtrusion does this through the
            // placements.
            solid->Transform((body.location ? *body.location * placement : placement).GetMatrixFrom());
            for (const SPtr<MbSolid>& part : DetachParts(*solid))
                if (!add(findExtrusion(*part)))
                    return {};
        }
    return extrusions;
}

} // namespace aec
