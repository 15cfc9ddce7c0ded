/*
 * Holds what the exporters of one project share and decides what ends up in the file. Exporters
 * insert entities into the model and register products under their parent and object ids, by which
 * others find them later. Entities of a failed attempt are remembered as ranges of entity ids:
 * lookups pass over them until finish() removes them from the model. The project entities must be
 * set before roots are made or containers are asked for, since these take the owner history and
 * the building from them.
 */
#include "convert/export/ProjectExportContext.h"

#include "base/Assertion.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/materials/IfcStylesExporter.h"
#include "hostapi/IGuidGenerator.h"
#include "ifc2x3/GuidText.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcBuildingElement.h"
#include "ifc2x3/IfcBuildingStorey.h"
#include "ifc2x3/IfcGeometricRepresentationContext.h"
#include "ifc2x3/IfcOwnerHistory.h"
#include "ifc2x3/IfcPresentationLayerAssignment.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRepresentation.h"
#include "model/core/ObjectIdentity.h"
#include "model/elements/Level.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {
// A GlobalId has 22 characters of 6 bits each, the first of which carries only 2 of the 128 bits.
std::wstring toGlobalId(const Guid& guid)
{
    char text[24];
    getString64FromGuid(guid, text);
    return {text, text + 22};
}
} // namespace

// The generator and the object factory aren't owned and have to outlive the context.
CProjectExportContext::CProjectExportContext(std::shared_ptr<IfcPPModel> model, const ProjectServices& services,
                                             const IModelObjectFactory* objectFactory, IGuidGenerator& guidGenerator)
    : m_model(std::move(model)), m_services(services), m_objectFactory(objectFactory), m_guidGenerator(guidGenerator)
{}

// Defined here, where the class behind the pointer to the styles exporter is complete; the header
// only declares it.
CProjectExportContext::~CProjectExportContext() = default;

// A second call for the same root would insert nothing but replace its GlobalId with a new one.
void CProjectExportContext::insertRoot(const std::shared_ptr<IfcRoot>& root)
{
    insertEntity(root);
    identify(*root, makeGlobalId());
}

// An object whose attempt failed may be registered again, which replaces the entry. The entry is
// set after the insertion, so that when this throws no new entity is registered.
void CProjectExportContext::addObjectEntity(std::uint32_t parentId, std::uint32_t objectId,
                                            const std::shared_ptr<IfcPPEntity>& entity)
{
    std::shared_ptr<IfcPPEntity>& known = m_objectEntities[{parentId, objectId}];
    AEC_ASSERT(!known || isTakenBack(*known));
    insertEntity(entity);
    known = entity;
}

// Records the ids given since lastId as one range. If an inner attempt failed with 11 to 15 and
// the outer one, begun after 5, fails at 20, the inner range is dropped and 6 to 20 takes its
// place. So the ranges stay ascending and apart, which the search in isTakenBack needs.
void CProjectExportContext::takeBackAfter(int lastId)
{
    if (m_model->getLastId() == lastId)
        return;
    while (!m_failedAttempts.empty() && m_failedAttempts.back().first > lastId) // parts of this one
        m_failedAttempts.pop_back();
    m_failedAttempts.push_back({lastId + 1, m_model->getLastId()});
}

bool CProjectExportContext::isTakenBack(const IfcPPEntity& entity) const
{
    // Finds the first range that doesn't end before the id; the id is in it if the range has begun
    // by then. With 6 to 20 and 31 to 40, the id 25 finds the second range but lies before its
    // start.
    const auto attempt = std::ranges::lower_bound(m_failedAttempts, entity.m_entity_id, {}, &AttemptedEntities::last);
    return attempt != m_failedAttempts.end() && attempt->first <= entity.m_entity_id;
}

// An entry can also be null, when the insertion in addObjectEntity threw. That counts as not
// registered, like an entity that was taken back.
std::shared_ptr<IfcPPEntity> CProjectExportContext::findObjectEntity(std::uint32_t parentId,
                                                                     std::uint32_t objectId) const
{
    const auto found = m_objectEntities.find({parentId, objectId});
    return found == m_objectEntities.end() || !found->second || isTakenBack(*found->second) ? nullptr : found->second;
}

std::shared_ptr<IfcProduct> CProjectExportContext::getProduct(std::uint32_t parentId, std::uint32_t objectId) const
{
    return std::dynamic_pointer_cast<IfcProduct>(findObjectEntity(parentId, objectId));
}

std::shared_ptr<IfcBuildingElement> CProjectExportContext::getBuildingElement(std::uint32_t parentId,
                                                                              std::uint32_t objectId) const
{
    return std::dynamic_pointer_cast<IfcBuildingElement>(findObjectEntity(parentId, objectId));
}

// Inside an assembly the id belongs to the assembly's own levels and could match a level of the
// project by chance.
std::shared_ptr<IfcBuildingStorey> CProjectExportContext::getBuildingStorey(std::uint32_t levelId) const
{
    return m_assemblyPlace
               ? nullptr
               : std::dynamic_pointer_cast<IfcBuildingStorey>(findObjectEntity(ReservedItemId::ItemNoName, levelId));
}

std::shared_ptr<IfcObjectPlacement> CProjectExportContext::getObjectPlacement(std::uint32_t parentId,
                                                                              std::uint32_t objectId) const
{
    const auto ifcObj = getProduct(parentId, objectId);
    AEC_ASSERT(ifcObj);
    return ifcObj->m_ObjectPlacement;
}

// Inside an assembly the given level is ignored: all content goes to the storey of the instance,
// or to the building if that level has none.
std::shared_ptr<IfcSpatialStructureElement> CProjectExportContext::getContainer(std::uint32_t levelId) const
{
    const std::uint32_t id = m_assemblyPlace ? m_assemblyPlace->levelId : levelId;
    const auto storey =
        std::dynamic_pointer_cast<IfcSpatialStructureElement>(findObjectEntity(ReservedItemId::ItemNoName, id));
    return storey ? storey : m_entities.building;
}

// A level at 3000 gives 0 when it has a storey, whose placement is the parent then, and 3000 when
// its objects go directly into the building. Inside an assembly this is the height of the
// instance's level; the heights of the assembly's own levels are in getTransformation.
double CProjectExportContext::getHeightInContainer(std::uint32_t levelId) const
{
    if (m_assemblyPlace)
        levelId = m_assemblyPlace->levelId;
    const auto* level = getContainer(levelId) == m_entities.building && m_services.objectProvider
                            ? shapeCast<drawing::CLevel>(m_services.objectProvider->get(levelId))
                            : nullptr;
    return level ? level->getElevation() : 0;
}

MbMatrix3D CProjectExportContext::getTransformation(std::uint32_t levelId) const
{
    if (!m_assemblyPlace)
        return {};
    MbMatrix3D ontoBase;
    if (const auto* level = shapeCast<drawing::CLevel>(m_assemblyPlace->content->get(levelId)))
        ontoBase.Move({0, 0, level->getElevation() - m_assemblyPlace->baseElevation});
    // The left matrix acts first: the level is raised to its height above the base, by 3000 for a
    // level at 4000 and a base at 1000, and then the instance's matrix applies. A level that the
    // content doesn't have adds no height.
    return ontoBase * m_assemblyPlace->matrix;
}

void CProjectExportContext::exportMark(const std::shared_ptr<IfcObject>& object, const std::wstring& mark)
{
    if (mark.empty())
        return;
    ifc::CIfcPropertiesMaker properties(*this);
    properties.addLabel(L"Mark", mark);
    properties.exportTo(object, L"Identity Data");
}

// Made at the first request and kept, so that all exporters share what it has already written.
IIfcMaterialSource& CProjectExportContext::getStylesExporter()
{
    if (!m_stylesExporter)
        m_stylesExporter = std::make_unique<CIfcStylesExporter>(*this);
    return *m_stylesExporter;
}

// The items may include representations of attempts that fail later; finish() drops them.
void CProjectExportContext::addToPresentationLayer(const IfcProductRepresentation& shape)
{
    auto& items = m_entities.presentationLayer->m_AssignedItems;
    items.insert(items.end(), shape.m_Representations.begin(), shape.m_Representations.end());
}

std::shared_ptr<IfcAxis2Placement3D> CProjectExportContext::getWorldCoordinateSystem() const
{
    AEC_ASSERT(m_entities.geometricContext != nullptr);
    return std::dynamic_pointer_cast<IfcAxis2Placement3D>(m_entities.geometricContext->m_WorldCoordinateSystem);
}

// The relation is shared with the caller, who can go on adding members until finish().
void CProjectExportContext::insertWhenFilled(const std::shared_ptr<IfcRelDefines>& relation)
{
    m_openRelations.push_back(relation);
}

// The order matters. Relations go in first, so that the leftovers are removed from a model that
// already has them. The layer comes last, because it may be empty once its removed items are gone.
// Afterwards no attempt is remembered and lookups would no longer pass over failed objects, so
// nothing may be exported after this.
void CProjectExportContext::finish()
{
    for (const auto& relation : m_openRelations)
        if (!relation->m_RelatedObjects.empty())
            insertEntity(relation);
    m_openRelations.clear();
    auto& layerItems = m_entities.presentationLayer->m_AssignedItems;
    if (!m_failedAttempts.empty()) {
        removeLeftovers(*m_model, std::exchange(m_failedAttempts, {}));
        // An id of 0 marks what was taken out of the model; the layer must not refer to it.
        std::erase_if(layerItems, [](const auto& item) { return item->m_entity_id == 0; });
    }
    if (!layerItems.empty())
        insertEntity(m_entities.presentationLayer);
}

// The first GUID of the host also becomes the seed for makeOwnGlobalId.
std::wstring CProjectExportContext::makeGlobalId()
{
    const Guid guid = m_guidGenerator.generate();
    if (!m_ownGuids)
        m_ownGuids.emplace(guid);
    return toGlobalId(guid);
}

// If the host hasn't been asked yet, one of its GUIDs is drawn just for the seed. Each call
// continues the sequence, so an additional relation or type shifts the GlobalIds of all that are
// made after it.
std::wstring CProjectExportContext::makeOwnGlobalId()
{
    if (!m_ownGuids)
        makeGlobalId();
    Guid guid;
    for (std::uint8_t& byte : guid.bytes)
        byte = static_cast<std::uint8_t>(m_ownGuids->draw());
    return toGlobalId(guid);
}

// Takes the owner history as it is at this moment; a root made before setProjectEntities would get
// none.
void CProjectExportContext::identify(IfcRoot& root, std::wstring globalId) const
{
    root.m_GlobalId = std::move(globalId);
    root.m_OwnerHistory = m_entities.ownerHistory;
}

} // namespace aec
