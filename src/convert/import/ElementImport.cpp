/*
 * Keeps the books on which entity became which object while elements are imported. Results gather
 * in m_pending, and importEntity hands them to the context when the entity is done, whether it
 * succeeded or failed. In between, attempt can undo the objects of a failed try, because m_pending
 * then holds the results of that try alone.
 */
#include "convert/import/ElementImport.h"

#include "convert/core/IfcImportError.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/IfcObjectRelations.h"
#include "ifc2x3/IfcObjectDefinition.h"
#include "model/core/Aspects.h"
#include "model/storage/ITransaction.h"

#include <glog/logging.h>

namespace aec {

std::uint32_t ElementImport::addObject(const IfcPPEntity& entity, std::unique_ptr<IModelObject> object,
                                       const std::set<int>& importedParts, const std::set<int>& failedParts)
{
    if (context.isImported(entity.m_entity_id)) // else the whole import would end when the results are joined
        IFC_IMPORT_THROW(entity, L"Another object has come from this entity");
    const std::uint32_t id = target.create(std::move(object));
    addEntity(entity, id, importedParts, failedParts);
    return id;
}

void ElementImport::addEntity(const IfcPPEntity& entity, std::uint32_t objectId, const std::set<int>& importedParts,
                              const std::set<int>& failedParts)
{
    m_pending.add(entity.m_entity_id, objectId);
    // A part that already has an object keeps it, whether that came from this entity or an earlier
    // one.
    for (const int part : importedParts)
        if (!m_pending.isImported(part) && !context.isImported(part))
            m_pending.add(part, objectId);
    for (const int part : failedParts)
        m_pending.addErrorSkipped(part);
}

void ElementImport::takeBack(std::uint32_t objectId)
{
    target.remove(objectId);
    // An object that isn't among the pending results came from an entity already merged, so the
    // context has to give it up.
    if (!m_pending.refuseObject(objectId))
        context.refuseObject(objectId);
}

void ElementImport::importMark(const IfcObject& source, IModelObject& object) const
{
    if (auto* marked = dynamic_cast<drawing::IShapeForMarking*>(&object))
        marked->setMark(context.isFileFromTuvel() ? ifc::importMark(source) : std::wstring());
}

bool ElementImport::attempt(const IfcPPEntity& entity, const std::function<void()>& import)
{
    // Earlier results are set aside, so that a failing try inside another one takes back just its
    // own objects.
    CIfcImportResult before = std::exchange(m_pending, {});
    bool isDone = true;
    try {
        import();
    } catch (const std::exception& error) {
        CIfcImportLogger::logImportError(error, entity);
        // A set, because several entities can share an object. If a stair 7 and its parts 8 and 9
        // all became object 40, it must be removed once, not three times.
        std::set<std::uint32_t> added;
        for (const auto& imported : m_pending.getImported())
            added.insert(imported.second);
        for (const std::uint32_t id : added)
            target.remove(id);
        m_pending = {};
        isDone = false;
    }
    before.merge(m_pending);
    m_pending = std::move(before);
    return isDone;
}

bool ElementImport::attempt(const char* failure, const std::function<void()>& step)
{
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        LOG(ERROR) << failure << ": " << error.what();
        return false;
    }
}

void ElementImport::importEntity(const IfcPPEntity& entity, const std::function<void()>& import)
{
    if (!attempt(entity, import)) {
        // Has to follow the attempt, which clears m_pending when it fails.
        m_pending.addErrorSkipped(entity.m_entity_id);
        if (const auto* object = dynamic_cast<const IfcObjectDefinition*>(&entity))
            for (const auto& part : ifc::getAggregatedParts(*object))
                m_pending.addErrorSkipped(part->m_entity_id);
    }
    // The exchange also leaves m_pending empty for the next entity.
    context.mergeResult(std::exchange(m_pending, {}));
}

} // namespace aec
