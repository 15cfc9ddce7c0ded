/*
 * Writes the objects of a project as text, one line each or counted by kind. Both lists walk the
 * ids of the project's object provider and name an object through getKind, which prefers the class
 * name that an imported mesh brings along. Sizes come from the object's box and volumes from its
 * body, in mm and mm3, and are turned into m3 only when printed.
 */
#include "refhost/ObjectList.h"

#include "aecmath/Solids.h"
#include "base/Text.h"
#include "hostapi/IAecStyleSource.h"
#include "model/activities/FabricatedObjectNameCreator.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/Project.h"

#include <iomanip>
#include <map>
#include <sstream>

namespace refhost {

using namespace aec;

// An imported mesh carries its own model, so the project's geometry isn't asked for it. For other
// objects only the primary solid counts. No model, geometry or solid gives 0, which can't be told
// from an empty body.
double getVolume(const Project& project, const IModelObject& object)
{
    if (const auto* imported = shapeCast<drawing::CIfcMeshShape>(&object)) {
        const auto model = imported->findModel();
        return model ? aecmath::calculateVolume(*model) : 0;
    }
    const IShapeGeometry* geometry = project.geometry().findShapeGeometry(object.getId());
    const auto body = geometry ? geometry->getPrimarySolid() : nullptr;
    return body ? body->GetVolume() : 0;
}

namespace {

std::string getKind(const IModelObject& object)
{
    if (const auto* imported = shapeCast<drawing::CIfcMeshShape>(&object))
        return common::toUtf8(imported->getClassName());
    return Project::getClassName(object);
}

// How the leaves of a door or the sashes of a window open.
std::string describeOpening(const IModelObject& object, const ProjectServices& services)
{
    std::string text;
    // The first name is set off by two spaces, like a column, and later ones by a comma: names A
    // and B give "  A, B". With nothing added the text stays empty and leaves no gap in the line.
    const auto add = [&](const std::wstring& name) { text += (text.empty() ? "  " : ", ") + common::toUtf8(name); };
    if (const auto* door = shapeCast<drawing::CDoor>(&object); door && door->hasPlaceholder()) {
        const CDoorStyleDesc style = services.styleSource->getDoorStyle(door->getStyleId());
        for (const DoorLeafDesc& leaf : style.getLeafs())
            add(getLeafKindName(*services.texts, leaf.kind));
    }
    if (const auto* window = shapeCast<drawing::CWindow>(&object); window && window->hasPlaceholder()) {
        const CWindowStyleDesc style = services.styleSource->getWindowStyle(window->getStyleId());
        for (const SashDesc& sash : style.sashes)
            if (sash.type != eSashType::Undefined)
                add(getSashTypeName(*services.texts, sash.type));
    }
    return text;
}

} // namespace

// The services are fetched once, before the loop, and the name creator keeps to their texts and
// styles.
std::string listObjects(const Project& project)
{
    std::ostringstream out;
    out << std::fixed;
    const IObjectProvider& objects = project.objects();
    const ProjectServices services = project.getServices();
    const CFabricatedObjectNameCreator names(*services.texts, *services.styleSource);
    for (const std::uint32_t id : objects.getAllIds()) {
        const IModelObject& object = *objects.get(id);
        out << id << "  " << std::left << std::setw(24) << getKind(object) << "  "
            << (names.canCreateName(object) ? common::toUtf8(names.createName(object)) : "")
            << describeOpening(object, services);
        // Objects that aren't level based, or whose level id leads to no CLevel, just go without
        // this column.
        if (const auto* shape = shapeCast<CLevelBasedShape>(&object))
            if (const auto* level = shapeCast<drawing::CLevel>(objects.get(shape->getLevelId())))
                out << "  on " << common::toUtf8(level->getName());
        // An object with an empty box gets neither size nor volume. The precision stays set in the
        // stream, so it has to go back to 0 for each object after the 3 digits of the last volume.
        // A body of 3000 x 240 x 2500 mm has 1.8e9 mm3 and prints as 1.800 m3.
        if (const MbCube box = getGabaritOnLevel(object, objects); !box.IsEmpty())
            out << std::setprecision(0) << "  " << box.GetLengthX() << " x " << box.GetLengthY() << " x "
                << box.GetLengthZ() << " mm" << std::setprecision(3) << "  " << getVolume(project, object) * 1e-9
                << " m3";
        out << "\n";
    }
    return out.str();
}

// The map sorts the lines by kind. The suffix keeps imported meshes apart from objects of the
// project's own classes that have the same name.
std::string countObjects(const Project& project)
{
    std::map<std::string, int> kinds;
    for (const std::uint32_t id : project.objects().getAllIds()) {
        const IModelObject& object = *project.objects().get(id);
        ++kinds[getKind(object) + (shapeCast<drawing::CIfcMeshShape>(&object) ? " (mesh shape)" : "")];
    }
    std::ostringstream out;
    for (const auto& [kind, count] : kinds)
        out << std::setw(6) << count << "  " << kind << "\n";
    return out.str();
}

} // namespace refhost
