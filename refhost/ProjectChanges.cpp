// What Project does to the model. What has to follow is the model's business: activities/AfterChange.h.
#include "model/activities/Followers.h"
#include "model/activities/ObjectChanges.h"
#include "model/activities/ShapesMover.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/openings/Hole.h"
#include "model/openings/WallOpenings.h"
#include "model/storage/ObjectSet.h"
#include "refhost/Project.h"
#include "refhost/Validator.h"

namespace refhost {

using namespace aec;
using namespace aec::drawing;

// Changes made while an operation runs go into that operation; otherwise they are committed as a
// transaction of their own.
void Project::commit(CScene& scene, ITransaction& changes)
{
    if (scene.isOperationRunning())
        scene.commitToOperation(changes);
    else
        scene.commitTransaction(nullptr, changes);
}

// Treats each object of one type as changed and lets updateAfterChange work out what follows, in a
// single edit. The four functions below differ only in the type code that they pass.
void Project::settleAll(std::uint64_t typeCode)
{
    edit([&](ITransaction& model) { updateAfterChange(model.getIdsByType(typeCode), m_connectors, model); });
}

void Project::connectWalls()
{
    settleAll(CWall::c_typeCode);
}

void Project::connectWallFootings()
{
    settleAll(CWallFooting::c_typeCode);
}

void Project::connectAreaOpenings()
{
    settleAll(ShapeTypes::Opening.code);
}

void Project::findRooms()
{
    settleAll(CRoom::c_typeCode);
}

// Returns false when moveObjects refuses; the transaction is then dropped uncommitted, so the
// model stays as it was.
bool Project::move(const CItemIdSet& ids, const MbVector3D& by)
{
    const Validator validator;
    const auto transaction = m_scene.createTransaction();
    if (!moveObjects(ids, by, CShapesMover(validator), *transaction))
        return false;
    // Runs before the commit, so that the move and what follows from it are committed together.
    updateAfterChange({}, m_connectors, *transaction);
    commit(m_scene, *transaction);
    return true;
}

// If copyObjects yields nothing, the result is empty and nothing is committed.
CShapesCopyResult Project::copy(const CItemIdSet& ids, const MbVector3D& by)
{
    const Validator validator;
    const auto transaction = m_scene.createTransaction();
    const auto copies = copyObjects(ids, by, CShapesMover(validator), *transaction);
    if (!copies)
        return {};
    updateAfterChange({}, m_connectors, *transaction);
    commit(m_scene, *transaction);
    return *copies;
}

void Project::remove(const CItemIdSet& ids)
{
    step([&](ITransaction& model) { removeObjects(ids, model); });
}

// The id is set inside the step and read after it, as the object gets one only from create.
std::uint32_t Project::addOpening(const HolePositionParam& position, const CHoleParametricRepresentation& form,
                                  double elevation, const Filling& filling)
{
    std::uint32_t id = 0;
    step([&](ITransaction& model) {
        // The type of the filling has to be one whose object is a CHole, as the result of the cast
        // is used unchecked.
        auto object = createObject(filling.type);
        auto& opening = *shapeCast<CHole>(object.get());
        opening.setStyleId(filling.styleId);
        opening.setPlaceholderOffset(filling.offset);
        // An opening whose support isn't a wall keeps the level that it was created with.
        if (const auto* wall = shapeCast<CWall>(model.get(position.supportWallId)))
            opening.setLevelId(wall->getLevelId());
        opening.setElevationOffset(elevation);
        opening.setRepresentation(form);
        opening.updateBaseData(position, model);
        // Gives the object away, so all its properties are set before this.
        id = model.create(std::move(object));
    });
    return id;
}

// Moves objects out of the project into a new assembly. They are prepared in a transaction of
// their own, so that cutting their connections doesn't show in the project, where they are then
// removed.
Guid Project::makeAssembly(const std::wstring& name, const CItemIdSet& ids, const std::wstring& mark)
{
    const auto elsewhere = m_scene.createTransaction(); // isn't committed
    CItemIdSet content = ids | findSupported(ids, objects()), leaving;
    for (const IModelObject* object : CObjectSet(objects(), ids)) {
        // An object whose carriers all stay behind stays too. With ids {5} and carrier 4, object 5
        // is dropped from the content; with ids {4, 5} it is kept.
        if (const CItemIdSet carriers = object->getCarrierIds(); !carriers.empty() && !carriers.intersects(ids))
            content.erase(object->getId());
        // Collects the shapes that are connected with at least one shape outside the ids.
        if (const auto* shape = shapeCast<CLinearShape>(object); shape && !ids.includes(shape->getConnectedShapeIds()))
            leaving.insert(shape->getId());
    }
    for (const std::uint32_t id : leaving) { // their ends stay as they look
        auto& shape = *shapeCast<CLinearShape>(elsewhere->getForModify(id));
        // Cuts only the connections that lead outside: if shape 1 is connected with 2 and 7 and
        // the ids are {1, 2}, just the one with 7 goes.
        for (const std::uint32_t partner : shape.getConnectedShapeIds() - ids)
            shape.removeConnectionsWith(partner);
    }
    validateDroppingHolesOffWalls(content, *elsewhere);

    // Has to come before the removal, while the objects still exist, and reads them from the
    // transaction in which the connections are cut.
    const Guid assembly = m_assemblies.add(name, mark, *elsewhere, content);
    remove(content);
    return assembly;
}

} // namespace refhost
