#include "convert/import/elements/OpeningExtrusion.h"

#include "convert/import/IfcImportContext.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRepresentation.h"
#include "kernel/Region.h"

namespace aec {

std::vector<OpeningExtrusion> readOpeningExtrusions(const IfcOpeningElement& opening, const drawing::CLevel& level,
                                                    const CIfcImportContext& context)
{
    const ifc::CIfcMeasureFactorsProvider& factors = context.getMeasureFactors();
    const MbPlacement3D placement = context.getPlacementImporter().getPlacementOnLevel(opening, level);
    const CIfcRepresentationGetter getter(opening, context);
    std::vector<OpeningExtrusion> extrusions;
    for (const SIfcRepresentationAndLocation& body : getter.getBodyRepresentations())
        for (const auto& item : body.representation->m_Items) {
            const auto source = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(item);
            const auto solid = makeMappedSweptSolid(source, body.location);
            if (!solid)
                return {};
            const auto regions = CIfcProfileDefImporter::importIfcProfileAsRegions(*solid->getSweptArea(), factors);
            const MbPlacement3D plane = solid->getSolidPlacement(factors) * placement;
            const MbVector3D way =
                solid->getExtrusionDirection(plane) * ifc::requiredLength(*source, source->m_Depth, factors);
            if (regions.size() != 1 || regions[0]->GetContoursCount() != 1 || !way.Colinear(plane.Normal()))
                return {};
            extrusions.push_back({regions[0]->GetOutContour(), plane, way});
        }
    return extrusions;
}

} // namespace aec
