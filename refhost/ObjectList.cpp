#include "refhost/ObjectList.h"

#include "aecmath/Precise.h"
#include "base/Text.h"
#include "kernel/Model.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "refhost/Project.h"

#include <iomanip>
#include <sstream>

namespace refhost {

using namespace aec;

namespace {

double getVolume(const MbModel& model)
{
    double volume = 0;
    for (size_t i = 0; i < model.ItemsCount(); ++i)
        if (const auto* solid = dynamic_cast<const MbSolid*>(model.GetItem(i).get()))
            volume += solid->GetVolume();
    return volume;
}

// What is known of an object, as far as its kind has it.
struct Line
{
    std::string kind = "Object";
    std::wstring name;
    std::uint32_t levelId = ReservedItemId::ItemNoName;
    MbCube box;
    double volume = 0; // mm3
};

Line describe(const IModelObject& object)
{
    Line line;
    if (const auto* level = shapeCast<drawing::CLevel>(&object)) {
        line.kind = "Level";
        line.name = level->getName() + L" at " + level->formatElevation();
    } else if (const auto* mesh = shapeCast<drawing::CIfcMeshShape>(&object)) {
        line.kind = common::toUtf8(mesh->getClassName());
        line.name = mesh->getName();
        line.levelId = mesh->getLevelId();
        if (const auto model = mesh->findModel()) {
            line.box = mesh->getLocalGabarit();
            line.volume = getVolume(*model);
        }
    }
    return line;
}

} // namespace

std::string listObjects(const Project& project)
{
    std::ostringstream out;
    out << std::fixed;
    const IObjectProvider& objects = project.objects();
    for (const std::uint32_t id : objects.getAllIds()) {
        const Line line = describe(*objects.get(id));
        out << id << "  " << std::left << std::setw(24) << line.kind << "  " << common::toUtf8(line.name);
        if (const auto* level = shapeCast<drawing::CLevel>(objects.get(line.levelId)))
            out << "  on " << common::toUtf8(level->getName());
        if (!line.box.IsEmpty())
            out << std::setprecision(0) << "  " << line.box.GetLengthX() << " x " << line.box.GetLengthY() << " x "
                << line.box.GetLengthZ() << " mm" << std::setprecision(3) << "  " << line.volume * 1e-9 << " m3";
        out << "\n";
    }
    return out.str();
}

} // namespace refhost
