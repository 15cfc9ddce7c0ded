#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "ifc2x3/IfcSite.h"
#include "model/storage/ITransaction.h"

namespace aec {

// The ground, when the site has a body; it stands on the lowest level.
void importSites(ElementImport& run)
{
    run.forEach<IfcSite>([&](const std::shared_ptr<IfcSite>& site) {
        const CIfcRepresentationGetter representations(*site, run.context);
        if (!representations.hasBodyRepresentation() && !representations.hasFacetationRepresentation())
            return;
        ifc::MeshShapeRules rules;
        rules.isProductOnly = true;
        rules.level = &ifc::getLowestImportedLevel(run.context, run.target);
        ifc::importAsMeshShape(run, site, rules);
    });
}

} // namespace aec
