/*
 * Gathers the elements passing through a storey in one relation, which is made with the first of
 * them.
 */
#include "convert/export/IfcSpatialReferenceCollector.h"

#include "convert/export/IfcRelationsMaker.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcRelReferencedInSpatialStructure.h"

namespace aec {

void CIfcSpatialReferenceCollector::addElement(const std::shared_ptr<IfcBuildingStorey>& storey,
                                               const std::shared_ptr<IfcProduct>& element)
{
    // An unseen storey gets a null entry here; the reference lets the else branch fill it in
    // place.
    auto& relation = m_relations[storey->m_entity_id];
    if (relation)
        relation->m_RelatedElements.push_back(element);
    else
        relation = ifc::CIfcRelationsMaker(m_context).createRelReferencedInSpatialStructure(element, storey);
}

} // namespace aec
