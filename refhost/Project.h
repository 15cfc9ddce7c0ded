#pragma once

#include "base/Assertion.h"
#include "base/RandomDevice.h"
#include "hostapi/IGuidGenerator.h"
#include "hostapi/IImportTarget.h"
#include "hostapi/IModelObjectFactory.h"
#include "hostapi/IProject.h"
#include "hostapi/IfcExportSettings.h"
#include "model/activities/AfterChange.h"
#include "model/activities/ObjectChanges.h"
#include "model/core/ModelObject.h"
#include "model/core/ShapeTypes.h"
#include "model/elements/Sandwich.h"
#include "model/openings/HoleRepresentation.h"
#include "model/openings/WallHoleCoupling.h"
#include "model/storage/ITransaction.h"
#include "model/storage/Scene.h"
#include "model/storage/ShapeEvents.h"
#include "refhost/Assemblies.h"
#include "refhost/AttributeDefaults.h"
#include "refhost/Connectors.h"
#include "refhost/GeometrySource.h"
#include "refhost/RebarGeometryProvider.h"
#include "refhost/StyleSource.h"
#include "refhost/StyleTemplates.h"
#include "refhost/Texts.h"
#include "refhost/UserAttributes.h"

#include <boost/filesystem/path.hpp>

namespace refhost {

// A project in memory, with everything that the library asks of a host, and with the library's two calls:
//
//     Project project(L"House");
//     project.add<aec::drawing::CLevel>([](auto& level) { level.setName(L"Ground floor"); });
//     project.exportToIfc("house.ifc");
//
// What takes more than one call:
//
//   new walls, slabs, openings in slabs     connectWalls, connectAreaOpenings and findRooms, once all are there
//   a wall that is dragged                  `change` it together with the walls that end on it
//   a boiler in the place of another one    Network::join for each of its pipes
//   a roof with another number of edges     CRoof::setSlopesInfo in the same `change`
class Project final : public aec::IProject, public aec::IModelObjectFactory
{
public:
    explicit Project(std::wstring name = {});
    ~Project() override;

    // Equal projects with equal seeds export equal files, but for the time. Without a seed all GlobalIds are new, so
    // that none of them ever stands for two objects.
    void exportToIfc(const boost::filesystem::path& target) const;
    void exportToIfc(const boost::filesystem::path& target, const aec::Guid& seed) const;
    // Throws when the file is refused; the project then stays as it was.
    void importFromIfc(const boost::filesystem::path& source);
    void importFromIfc(const std::shared_ptr<std::istream>& source);

    // An object that is in the model, good until that changes. Throws when there is none with this id and class.
    template <class Shape>
    const Shape& get(std::uint32_t id) const
    {
        return found(aec::shapeCast<Shape>(objects().get(id)));
    }
    // All objects of a class, in the order in which they were made.
    template <class Shape>
    std::vector<const Shape*> getAll() const
    {
        std::vector<const Shape*> shapes;
        for (const std::uint32_t id : objects().getIdsByType(Shape::c_typeCode))
            shapes.push_back(&get<Shape>(id));
        return shapes;
    }

    // A new object, filled by the function. Returns its id.
    template <class Shape, class Fill>
    std::uint32_t add(Fill fill)
    {
        auto object = createObject(Shape::c_typeCode);
        fill(static_cast<Shape&>(*object));
        std::uint32_t id = 0;
        edit([&](aec::ITransaction& model) { id = model.create(std::move(object)); });
        return id;
    }

    // Changes an object. A wall keeps its joints, its openings go where it goes, as those of floors and roofs do, and
    // automatic rooms get the outlines that it leaves them. Pipes, ducts and cables follow what they are joined to as
    // far as they can, also when its level is raised:
    //
    //     project.change<aec::drawing::CWall>(id, [](auto& wall) { wall.setThickness(240); });
    template <class Shape, class Change>
    void change(std::uint32_t id, Change change)
    {
        this->change<Shape>(CItemIdSet{id}, change);
    }
    // Several in one step, so that nothing follows what is only half done: a partition with the walls that end on it.
    template <class Shape, class Change>
    void change(const CItemIdSet& ids, Change change)
    {
        step([&](aec::ITransaction& model) {
            for (const std::uint32_t id : ids)
                change(found(dynamic_cast<Shape*>(model.getForModify(id))));
        });
    }

    // Takes objects out of the model, with what can't be without them: all that stands on a level, openings of walls
    // and slabs, railings of stairs, pipes of routes. Their neighbours are joined without them, and pipes run on where
    // a valve was.
    void remove(const CItemIdSet& ids);

    // One step of changes of any kind, and all that follows them: activities/AfterChange.h says what that is.
    template <class Change>
    void step(Change change)
    {
        edit([&](aec::ITransaction& model) {
            change(model);
            aec::updateAfterChange({}, m_connectors, model);
        });
    }

    // The same without what follows.
    //
    //     project.edit([&](aec::ITransaction& model) { model.create(std::move(wall)); });
    template <class Change>
    void edit(Change change)
    {
        const auto transaction = m_scene.createTransaction();
        change(*transaction);
        commit(m_scene, *transaction);
    }

    // Joins all walls that meet, also with those that stand on each other.
    void connectWalls();
    void connectWallFootings();

    // What stands in an opening: a door or a window of a style. Without a style it stays open.
    struct Filling
    {
        aec::TypeCode type = aec::ShapeTypes::Window.code;
        std::uint32_t styleId = aec::c_emptyStyleId;
        double offset = 0; // from the right face of the wall
    };

    // An opening, laid along a wall. The elevation is that of its lower edge above the level of the wall. Returns its
    // id.
    std::uint32_t addOpening(const aec::drawing::HolePositionParam& position,
                             const aec::CHoleParametricRepresentation& form, double elevation, const Filling& filling);
    std::uint32_t addOpening(const aec::drawing::HolePositionParam& position,
                             const aec::CHoleParametricRepresentation& form, double elevation = 0)
    {
        return addOpening(position, form, elevation, {});
    }

    // Moves objects with all that hangs on them; walls are joined anew with those that they leave and meet. Equipment
    // goes as far as its pipes can follow, which may be nowhere. False, and everything is as it was, when they would
    // break.
    bool move(const CItemIdSet& ids, const MbVector3D& by);

    // Copies objects to another place, with what hangs on them: pipes with their route, a level with all that stands on
    // it, which pipes don't. The copies are joined as their originals are. Answers who is whose copy; nobody, and
    // nothing was copied, when pipes would break.
    //
    //     project.copy({groundFloor}, {0, 0, 3000});
    aec::CShapesCopyResult copy(const CItemIdSet& ids, const MbVector3D& by);

    // Links the openings in slabs and roofs with those that they cut.
    void connectAreaOpenings();

    // Gives the automatic rooms the outlines that the walls round them leave.
    void findRooms();

    // Takes objects out of the model and makes an assembly of them, with what can't be without them and the levels on
    // which they stand. It comes back wherever a CAssemblyShape refers to it. An opening whose wall stays stays there,
    // and so does a pipe without its route.
    aec::Guid makeAssembly(const std::wstring& name, const CItemIdSet& ids, const std::wstring& mark = {});

    // As they are in the operation that the scene has open, if any. All changes go into it, and with it when it is
    // cancelled. Styles and materials aren't part of it: what changes in them stays.
    const aec::IObjectProvider& objects() const { return m_scene.getActualObjectProvider(); }
    aec::drawing::CScene& scene() { return m_scene; }
    StyleSource& styles() { return m_styles; }
    StyleTemplates& styleTemplates() { return m_styleTemplates; }
    UserAttributes& userAttributes() { return m_userAttributes; }
    const Assemblies& assemblies() const { return m_assemblies; }
    aec::CIfcExportSettings& settings() { return m_settings; }

    // The bodies of the objects, good until the model or a style changes.
    GeometrySource& geometry() const;

    std::wstring getName() const override { return m_name; }
    aec::ProjectServices getServices() const override;
    std::unique_ptr<aec::IModelObject> createObject(std::uint64_t typeCode) const override;
    static std::string getClassName(const aec::IModelObject& object);

private:
    // Imports fill a transaction, which the scene commits when they succeed.
    struct Imports final : aec::IImportTargetSource, aec::IImportResultSink
    {
        explicit Imports(aec::drawing::CScene& importedInto) : scene(importedInto) {}
        std::shared_ptr<aec::ITransaction> createTarget() override { return scene.createTransaction(); }
        void releaseTarget(const std::shared_ptr<aec::ITransaction>&) override {}
        void accept(aec::ITransaction& target) override { commit(scene, target); }

        aec::drawing::CScene& scene;
    };

    // Whether the stored model has changed since its bodies were asked for.
    struct StoredChanges final : aec::ISceneObserver
    {
        void onBeforeStorageChanged(const CItemIdSet&, const CItemIdSet&, const CItemIdSet&) override {}
        void onStorageChanged(const CItemIdSet&, const CItemIdSet&, const CItemIdSet&) override { any = true; }
        void onShapesRefreshed(const CItemIdSet&) override { any = true; }

        bool any = true;
    };

    template <class Shape>
    static Shape& found(Shape* object)
    {
        AEC_ASSERT(object && "the model has no such object");
        return *object;
    }
    static void commit(aec::drawing::CScene& scene, aec::ITransaction& changes);
    void settleAll(std::uint64_t typeCode); // objects of a type, as if they had just been made

    std::wstring m_name;
    aec::CIfcExportSettings m_settings{L"Tuvel Reference Host", L"Example Ltd", L"Example", L"1.0"};
    Texts m_texts;

    // Model objects use what stands above the scene until they end.
    mutable AttributeDefaults m_attributes;
    mutable UserAttributes m_userAttributes;
    mutable StyleSource m_styles;
    mutable StyleTemplates m_styleTemplates;
    mutable RebarGeometryProvider m_rebarGeometry;
    mutable Connectors m_connectors;
    Assemblies m_assemblies;
    mutable StoredChanges m_changes;
    aec::drawing::CScene m_scene;
    mutable std::optional<GeometrySource> m_geometry;
    mutable std::uint64_t m_geometryVersion = 0; // of the styles, as the bodies show them
    mutable Imports m_imports{m_scene};
};

} // namespace refhost
