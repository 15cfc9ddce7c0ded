#pragma once

#include "base/RandomDevice.h"
#include "convert/core/IfcMeasureFactorsProvider.h"
#include "convert/export/CoordinatesTable.h"
#include "convert/export/ExportLeftovers.h"
#include "hostapi/IProject.h"
#include "ifc2x3/Forward.h"
#include "ifc2x3/IfcPPModel.h"
#include "kernel/Matrix3D.h"

#include <map>
#include <optional>
#include <string>
#include <typeindex>

namespace aec {

class IGuidGenerator;
class IIfcMaterialSource;
class IModelObjectFactory;

// The instance of an assembly whose content is being written.
struct AssemblyPlace
{
    const IObjectProvider* content; // with levels of its own
    double baseElevation;           // of the level from which the assembly's coordinates count
    std::uint32_t levelId;          // of the instance; its storey has all the content
    MbMatrix3D matrix;              // from the assembly's coordinates into those of this level
};

// What a map has for a key, made when it is asked for first. Nothing is kept when that fails.
template <class Map, class Make>
typename Map::mapped_type& getOrMake(Map& map, const typename Map::key_type& key, const Make& make)
{
    const auto known = map.find(key);
    return known != map.end() ? known->second : map.emplace(key, make()).first->second;
}

// The state of one export: the IFC model, who wrote what into it, and what all products refer to.
//
//     auto column = context.insertRoot<IfcColumn>();
//     column->m_ObjectPlacement = aec::ifc::createPlacementOnLevel(context, levelId, placement);
//     context.addObjectEntity(parentId, id, column);
class CProjectExportContext
{
public:
    // What every product refers to. The layer gets into the file when something was assigned to it.
    struct ProjectEntities
    {
        std::shared_ptr<IfcOwnerHistory> ownerHistory;
        std::shared_ptr<IfcProject> project;
        std::shared_ptr<IfcBuilding> building;
        std::shared_ptr<IfcGeometricRepresentationContext> geometricContext; // "Model"
        std::shared_ptr<IfcGeometricRepresentationSubContext> axisContext, footPrintContext;
        std::shared_ptr<IfcPresentationLayerAssignment> presentationLayer;
    };

    CProjectExportContext(std::shared_ptr<IfcPPModel> model, const ProjectServices& services,
                          const IModelObjectFactory* objectFactory, IGuidGenerator& guidGenerator);
    ~CProjectExportContext();

    // An entity that isn't inserted yet.
    template <class Entity>
    std::shared_ptr<Entity> makeEntity() const
    {
        return m_model->makeEntity<Entity>();
    }
    // Entities may be filled after they were inserted. Inserting one again changes nothing.
    void insertEntity(const std::shared_ptr<IfcPPEntity>& entity) { m_model->insertEntity(entity); }
    template <class Entity>
    std::shared_ptr<Entity> insertEntity()
    {
        auto entity = makeEntity<Entity>();
        m_model->insertEntity(entity);
        return entity;
    }
    // The same for products, property sets and quantities, with a GlobalId of the host and the owner history.
    template <class Root>
    std::shared_ptr<Root> insertRoot()
    {
        auto root = makeEntity<Root>();
        insertRoot(std::shared_ptr<IfcRoot>(root));
        return root;
    }
    void insertRoot(const std::shared_ptr<IfcRoot>& root);
    // The same for relations and types, whose GlobalIds the host doesn't know.
    template <class Root>
    std::shared_ptr<Root> insertOwnRoot()
    {
        auto root = makeOwnRoot<Root>();
        insertEntity(root);
        return root;
    }
    // And not inserted.
    template <class Root>
    std::shared_ptr<Root> makeOwnRoot()
    {
        auto root = makeEntity<Root>();
        identify(*root, makeOwnGlobalId());
        return root;
    }

    // Calls what writes one object. When it throws, all that it wrote is taken back: its products are no longer found,
    // and finish() takes its entities out of the file, but for those that others use as well.
    template <class Write>
    void attempt(const Write& write)
    {
        const int last = m_model->getLastId();
        const std::optional<AssemblyPlace> place = m_assemblyPlace;
        try {
            write();
        } catch (...) {
            takeBackAfter(last);
            m_assemblyPlace = place;
            throw;
        }
    }

    // Whether a failed attempt wrote it.
    bool isTakenBack(const IfcPPEntity& entity) const;

    // Inserts the entity and registers it for a model object, once. The parent is ReservedItemId::ItemNoName for the
    // project's own objects, the assembly instance for the content of one.
    void addObjectEntity(std::uint32_t parentId, std::uint32_t objectId, const std::shared_ptr<IfcPPEntity>& entity);
    bool hasObjectEntity(std::uint32_t parentId, std::uint32_t objectId) const
    {
        return findObjectEntity(parentId, objectId) != nullptr;
    }
    // Null when there is none, or one of another kind.
    std::shared_ptr<IfcBuildingElement> getBuildingElement(std::uint32_t parentId, std::uint32_t objectId) const;
    std::shared_ptr<IfcProduct> getProduct(std::uint32_t parentId, std::uint32_t objectId) const;
    // The content of assemblies has no storeys.
    std::shared_ptr<IfcBuildingStorey> getBuildingStorey(std::uint32_t levelId) const;
    // The registered product must exist.
    std::shared_ptr<IfcObjectPlacement> getObjectPlacement(std::uint32_t parentId, std::uint32_t objectId) const;
    // Where an object on this level belongs: its storey, or the building when the level has none.
    std::shared_ptr<IfcSpatialStructureElement> getContainer(std::uint32_t levelId) const;
    // And how high the level lies in that: 0 in its own storey.
    double getHeightInContainer(std::uint32_t levelId) const;

    // "Mark" in "Identity Data". An empty mark leaves no trace.
    void exportMark(const std::shared_ptr<IfcObject>& object, const std::wstring& mark);

    void setProjectEntities(ProjectEntities entities) { m_entities = std::move(entities); }
    const std::shared_ptr<IfcOwnerHistory>& getOwnerHistory() const { return m_entities.ownerHistory; }
    const std::shared_ptr<IfcProject>& getProject() const { return m_entities.project; }
    const std::shared_ptr<IfcBuilding>& getBuilding() const { return m_entities.building; }
    const std::shared_ptr<IfcGeometricRepresentationContext>& getGeometricContext() const
    {
        return m_entities.geometricContext;
    }
    const std::shared_ptr<IfcGeometricRepresentationSubContext>& getAxisContext() const
    {
        return m_entities.axisContext;
    }
    const std::shared_ptr<IfcGeometricRepresentationSubContext>& getFootPrintContext() const
    {
        return m_entities.footPrintContext;
    }
    const std::shared_ptr<IfcPresentationLayerAssignment>& getPresentationLayer() const
    {
        return m_entities.presentationLayer;
    }
    // Assigns all representations of a shape to the layer.
    void addToPresentationLayer(const IfcProductRepresentation& shape);
    std::shared_ptr<IfcAxis2Placement3D> getWorldCoordinateSystem() const;

    // Nothing while the objects of the project itself are written. What exporters do with PlacementExport.h,
    // getContainer and createProductShape gets into its place by itself.
    const std::optional<AssemblyPlace>& getAssemblyPlace() const { return m_assemblyPlace; }
    void setAssemblyPlace(std::optional<AssemblyPlace> place) { m_assemblyPlace = std::move(place); }
    // From where an object stands on its level to where it stands on its storey: the identity outside of assemblies.
    MbMatrix3D getTransformation(std::uint32_t levelId) const;
    bool isMirrored() const { return m_assemblyPlace && m_assemblyPlace->matrix.Determinant() < 0; }

    // What exporters keep from one assembly instance to the next, such as bodies that many objects share. Made from the
    // arguments at the first call.
    template <class Kept, class... Arguments>
    Kept& keep(Arguments&&... arguments)
    {
        std::shared_ptr<void>& kept = m_kept[typeid(Kept)];
        if (!kept)
            kept = std::make_shared<Kept>(std::forward<Arguments>(arguments)...);
        return *static_cast<Kept*>(kept.get());
    }

    const ifc::CIfcMeasureFactorsProvider& getMeasureFactors() const { return m_measureFactors; } // all 1
    const IAecStyleSource& getProjectStyles() const { return *m_services.styleSource; }
    const IUserAttributeRegistry& getAttributeDefinitions() const { return *m_services.userAttributeRegistry; }
    const IMui& getNameProvider() const { return *m_services.texts; }
    const IModelObjectFactory* getObjectFactory() const { return m_objectFactory; }

    // Materials and layer sets, each written once.
    IIfcMaterialSource& getStylesExporter();

    // For those who make points, directions and colours, to write equal ones once.
    CCoordinatesTable& getCoordinates() { return m_coordinates; }
    std::map<std::uint32_t, std::shared_ptr<IfcPresentationStyleAssignment>>& getColors() { return m_colors; }

    // Puts a relation into the file if it has members by the end of the export.
    void insertWhenFilled(const std::shared_ptr<IfcRelDefines>& relation);
    // After the last exporter.
    void finish();

private:
    void takeBackAfter(int lastId);
    std::shared_ptr<IfcPPEntity> findObjectEntity(std::uint32_t parentId, std::uint32_t objectId) const;
    // From the host.
    std::wstring makeGlobalId();
    // From a sequence that follows from the host's first one, so that equal exports are equal.
    std::wstring makeOwnGlobalId();
    void identify(IfcRoot& root, std::wstring globalId) const;

    std::shared_ptr<IfcPPModel> m_model;
    std::map<std::pair<std::uint32_t, std::uint32_t>, std::shared_ptr<IfcPPEntity>> m_objectEntities;
    std::vector<AttemptedEntities> m_failedAttempts;
    ProjectEntities m_entities;
    std::vector<std::shared_ptr<IfcRelDefines>> m_openRelations;
    ifc::CIfcMeasureFactorsProvider m_measureFactors;
    ProjectServices m_services;
    const IModelObjectFactory* m_objectFactory;
    IGuidGenerator& m_guidGenerator;
    std::optional<common::CDeterministicRandomDevice> m_ownGuids;
    std::optional<AssemblyPlace> m_assemblyPlace;
    std::map<std::type_index, std::shared_ptr<void>> m_kept;
    CCoordinatesTable m_coordinates;
    std::map<std::uint32_t, std::shared_ptr<IfcPresentationStyleAssignment>> m_colors;
    std::unique_ptr<IIfcMaterialSource> m_stylesExporter;
};

} // namespace aec
