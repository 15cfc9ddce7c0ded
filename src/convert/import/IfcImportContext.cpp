/*
 * Keeps the state that one import shares. Construction takes the units from the model and finds
 * out which program wrote the file; importers then merge their results in, and the destructor logs
 * the totals. Unsupported elements aren't recorded but computed as what the result doesn't
 * mention.
 */
#include "convert/import/IfcImportContext.h"

#include "convert/import/IfcImportLogger.h"
#include "ifc2x3/IfcApplication.h"
#include "ifc2x3/step/Schema.h"
#include "model/core/ItemIdSet.h"

#include <glog/logging.h>

namespace aec {

CIfcImportContext::CIfcImportContext(std::shared_ptr<IfcPPModel> model, const IModelObjectFactory& objectFactory)
    : m_model(std::move(model)), m_objectFactory(objectFactory)
{
    CIfcImportLogger::logImportStarted(m_model->getFileName());
    const UnitConverter& units = m_model->getUnitConverter();
    // The model's factors lead to metres, the import works in mm: a file in mm has the length
    // factor 0.001 and gets 1 here, one in metres gets 1000.
    m_measureFactors.setFactors(units.getAngleInRadianFactor(), units.getLengthInMeterFactor() * 1000);
    m_measureFactors.setAreaAndVolumeFactors(units.getAreaInSquareMeterFactor() * 1e6,
                                             units.getVolumeInCubicMeterFactor() * 1e9);

    const auto applications = getEntitiesOfType<IfcApplication>();
    // The application with the lowest id decides; a file that names none counts as foreign.
    m_isFromTuvel = !applications.empty() &&
                    textOf(applications.front()->m_ApplicationFullName).find(L"Tuvel") != std::wstring::npos;
}

CIfcImportContext::~CIfcImportContext()
{
    // An exception leaving a destructor would end the process. Caught here, it costs the summary,
    // and the closing banner still follows.
    try {
        CIfcImportLogger::logImportSummary(m_result, getUnsupportedElementIds(), *m_model);
    } catch (const std::exception& error) {
        LOG(ERROR) << "The summary of the import failed: " << error.what();
    }
    CIfcImportLogger::logImportFinished();
}

CItemIdSet CIfcImportContext::getImportedObjectIds() const
{
    std::vector<std::uint32_t> ids;
    for (const auto& imported : m_result.getImported())
        ids.push_back(imported.second);
    return CItemIdSet(ids.begin(), ids.end());
}

std::set<int> CIfcImportContext::getUnsupportedElementIds() const
{
    std::set<int> ids;
    for (const auto& [id, entity] : m_model->getMapIfcEntities())
        if (step::isKindOf(entity->m_entity_enum, IFCELEMENT) && entity->m_entity_enum != IFCELEMENTASSEMBLY &&
            entity->m_entity_enum != IFCVIRTUALELEMENT && !m_result.isImported(id) && !m_result.isSkipped(id))
            ids.insert(ids.end(), id);
    return ids;
}

} // namespace aec
