#pragma once

#include "base/Exceptions.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/materials/IIfcAecMaterialSource.h"
#include "hostapi/IModelObjectFactory.h"
#include "hostapi/IProject.h"
#include "model/core/ModelObject.h"
#include "model/elements/Sandwich.h"

#include <functional>

namespace aec {

class CIfcBuildingElementModelImporter;
class ITransaction;

// What the element importers work with.
//
// A new kind of element needs one file in convert/import/elements, with a function that takes all its entities, and one
// row in ElementImporters.cpp:
//
//     void importColumns(ElementImport& run)
//     {
//         run.forEach<IfcColumn>([&](const std::shared_ptr<IfcColumn>& column) {
//             auto object = ...;                                 // throw when the column can't be read
//             run.addObject(*column, std::move(object));
//         });
//     }
class ElementImport
{
public:
    ElementImport(CIfcImportContext& importContext, const ProjectServices& projectServices, ITransaction& importTarget,
                  CIfcBuildingElementModelImporter& bodyImporter, IIfcAecMaterialSource& materialSource)
        : context(importContext),
          services(projectServices),
          target(importTarget),
          bodies(bodyImporter),
          materials(materialSource)
    {}

    CIfcImportContext& context;
    const ProjectServices& services;
    ITransaction& target; // has the levels and all that was imported before
    CIfcBuildingElementModelImporter& bodies;
    IIfcAecMaterialSource& materials;

    // Every entity of exactly this class that isn't imported yet, in ascending id. Whatever exception one of them ends
    // in, it costs only that one: the error is logged, what was added for the entity is taken back, the entity and its
    // parts count as skipped by error.
    template <class Entity, class Import>
    void forEach(Import import)
    {
        for (const std::shared_ptr<Entity>& entity : context.getEntitiesOfType<Entity>())
            if (!context.isImported(entity->m_entity_id))
                importEntity(*entity, [&] { import(entity); });
    }

    // A new object of the host, not in the model yet. A class of the host is known by its type and a base class:
    // run.createObject<CAreaShape>(ShapeTypes::Floor.code).
    template <class Shape>
    std::unique_ptr<Shape> createObject(TypeCode type = Shape::c_typeCode) const
    {
        std::unique_ptr<IModelObject> object = context.getObjectFactory().createObject(type);
        auto* shape = shapeCast<Shape>(object.get());
        if (!shape)
            AEC_THROW(InternalErrorException, L"The host makes no objects of type " + std::to_wstring(type));
        // The user may have new objects reinforced. A file has bars instead.
        if constexpr (requires { shape->setReinforcementStyleId(c_emptyStyleId); })
            shape->setReinforcementStyleId(c_emptyStyleId);
        object.release();
        return std::unique_ptr<Shape>(shape);
    }

    // Puts the object into the model, as what became of the entity, and returns its id. More entities may have gone
    // into the same object, such as the parts of a stair; others may have failed on the way.
    std::uint32_t addObject(const IfcPPEntity& entity, std::unique_ptr<IModelObject> object,
                            const std::set<int>& importedParts = {}, const std::set<int>& failedParts = {});

    // The same for an entity that goes into an object which was added before.
    void addEntity(const IfcPPEntity& entity, std::uint32_t objectId, const std::set<int>& importedParts = {},
                   const std::set<int>& failedParts = {});

    // Removes an object that was added and then found invalid. What became it counts as skipped by validation, without
    // an error in the log, unless it becomes another object now:
    //
    //     const std::uint32_t id = run.addObject(*column, std::move(object));
    //     if (!validate({id}, run.target)->getValidObjects().has(id)) {
    //         run.takeBack(id);
    //         ifc::importAsMeshShape(run, column);
    //     }
    void takeBack(std::uint32_t objectId);

    // For an entity that can be imported in more than one way: false when this one ended in an exception, which is
    // logged. The objects that it added go again; what it changed in others stays.
    bool attempt(const IfcPPEntity& entity, const std::function<void()>& import);
    // The same for one way that makes an object: null when there is none.
    template <class Make>
    std::invoke_result_t<Make> tryToMake(const IfcPPEntity& entity, Make make)
    {
        std::invoke_result_t<Make> object{};
        attempt(entity, [&] { object = make(); });
        return object;
    }

    // For what is done with many objects at once: false when it ended in an exception, which is logged. What it has
    // changed by then stays.
    static bool attempt(const char* failure, const std::function<void()>& step);

    // Gives an object that can have one the mark of the file's. Only files of this system have marks.
    void importMark(const IfcObject& source, IModelObject& object) const;

    // For styles and whatever else the objects name: the project gets it when the whole import has succeeded.
    void commitAtEnd(std::function<void()> commit) { m_commits.push_back(std::move(commit)); }
    void commit() const
    {
        for (const auto& commit : m_commits)
            commit();
    }

private:
    void importEntity(const IfcPPEntity& entity, const std::function<void()>& import);

    CIfcImportResult m_pending; // of the entity that is being imported
    std::vector<std::function<void()>> m_commits;
};

using ElementImporter = void(ElementImport&);

// Runs the importers of all kinds, in their order.
void importElements(ElementImport& run);

} // namespace aec
