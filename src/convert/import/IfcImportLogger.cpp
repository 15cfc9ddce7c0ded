/*
 * Writes the report of an import through glog: an opening banner, a line for each error passed in,
 * a summary, a closing banner. It keeps no state, so the order of the lines is that of the calls;
 * the import context makes the first and the last two. The summary gives the counts first and then
 * lists the entities left out, so that they can be found in the file by id.
 */
#include "convert/import/IfcImportLogger.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/import/IfcImportResult.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcSlab.h"

#include <glog/logging.h>

namespace aec {

namespace {

// The class, with what distinguishes slabs and openings: "IfcSlab[.ROOF.]".
std::string getIfcObjectTypeName(const IfcPPEntity& entity)
{
    // A slab without a predefined type, or an opening whose object type is neither of the two
    // below, gets the bare class name.
    std::string kind;
    if (const auto* slab = dynamic_cast<const IfcSlab*>(&entity); slab && slab->m_PredefinedType != nullptr)
        kind = slab->m_PredefinedType->getStepText();
    if (const auto* opening = dynamic_cast<const IfcOpeningElement*>(&entity))
        if (opening->m_ObjectType == L"Opening" || opening->m_ObjectType == L"Recess")
            kind = common::toUtf8(textOf(opening->m_ObjectType));
    return kind.empty() ? entity.className() : std::string(entity.className()) + "[" + kind + "]";
}

// Each id must belong to an entity of this model, because the result of findEntity is dereferenced
// at once. An empty set leaves just the heading.
void logObjects(const char* heading, const std::set<int>& ids, const IfcPPModel& model)
{
    LOG(INFO) << "\n";
    LOG(INFO) << heading;
    for (const int id : ids)
        LOG(INFO) << " Object type: " << getIfcObjectTypeName(*model.findEntity(id)) << " Object id: " << id;
}

} // namespace

void CIfcImportLogger::logImportStarted(const std::wstring& fileName)
{
    LOG(INFO) << "\n";
    LOG(INFO) << "\n";
    LOG(INFO) << "==========IFC IMPORT STARTED==========";
    LOG(INFO) << "IFC FILE NAME: " << common::toUtf8(fileName);
}

void CIfcImportLogger::logImportFinished()
{
    LOG(INFO) << "==========IFC IMPORT FINISHED==========";
    LOG(INFO) << "\n";
    LOG(INFO) << "\n";
}

void CIfcImportLogger::logImportSummary(const CIfcImportResult& result, const std::set<int>& unsupported,
                                        const IfcPPModel& model)
{
    LOG(INFO) << "\n";
    LOG(INFO) << "Imported ifc objects count: " << result.getImported().size();
    LOG(INFO) << "Skipped due to AEC model validation count: " << result.getValidationSkipped().size();
    LOG(INFO) << "Skipped due to import errors count: " << result.getErrorSkipped().size();
    LOG(INFO) << "Unsupported objects count: " << unsupported.size();
    logObjects("Skipped due to AEC model validation objects: ", result.getValidationSkipped(), model);
    logObjects("Skipped due to import errors objects: ", result.getErrorSkipped(), model);
    logObjects("Unsupported objects: ", unsupported, model);
}

void CIfcImportLogger::logImportError(const std::exception& error, const IfcPPObject& entity)
{
    // The failure may lie deeper than the entity being imported, for instance in the placement of
    // a wall. Class and id are both switched by isNamed, or the line would pair the class of one
    // entity with the id of another. An empty class name means that the exception names no entity.
    const auto* importError = dynamic_cast<const IfcImportException*>(&error);
    const bool isNamed = importError && !importError->getClassName().empty();
    LOG(ERROR) << "Import error: " << common::toUtf8(messageOf(error))
               << " Object type: " << (isNamed ? importError->getClassName() : entity.className())
               << " Object id: " << (isNamed ? importError->getEntityId() : entity.m_entity_id);
}

} // namespace aec
