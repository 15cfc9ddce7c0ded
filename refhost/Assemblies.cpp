/*
 * Keeps named groups of objects, each in a scene of its own together with the levels it needs. add
 * gathers the levels, fills the scene and then measures the box from it, with heights counted from
 * the lowest level; get finds the group again by the id that add returned.
 */
#include "refhost/Assemblies.h"

#include "base/Guid.h"
#include "model/activities/GabaritCalculator.h"
#include "model/core/LevelBasedShape.h"
#include "model/elements/Level.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ShapeContainer.h"

namespace refhost {

using namespace aec;

Guid Assemblies::add(const std::wstring& name, const std::wstring& mark, const IObjectProvider& objects,
                     const CItemIdSet& ids)
{
    CItemIdSet content = ids;
    // Stays empty until a level is found; zero would be a real elevation.
    std::optional<double> base;
    for (const std::uint32_t id : ids)
        if (const auto* shape = shapeCast<CLevelBasedShape>(objects.get(id)))
            if (const auto* level = shapeCast<drawing::CLevel>(objects.get(shape->getLevelId()))) {
                content.insert(level->getId());
                base = std::min(base.value_or(level->getElevation()), level->getElevation());
            }
    if (!base) { // all are of kinds that know no level: that below them counts
        MbCube box;
        for (const IModelObject* object : CObjectSet(objects, ids))
            box |= calculateGabarit(*object, objects);
        std::uint32_t below = 0;
        for (const std::uint32_t id : objects.getIdsByType(drawing::CLevel::c_typeCode)) {
            const double elevation = shapeCast<drawing::CLevel>(objects.get(id))->getElevation();
            // Seeks the highest level not above the bottom of the box: with the bottom at 3100 and
            // levels at 0, 3000 and 6000 it ends at 3000.
            if (elevation <= box.pmin.z && elevation >= base.value_or(elevation)) {
                base = elevation;
                below = id;
            }
        }
        if (base)
            content.insert(below);
    }

    const Guid guid = createGuid();
    Assembly& assembly = m_assemblies[guid];
    assembly.name = name;
    assembly.mark = mark;
    drawing::CShapesPtrContainer container;
    container.addAll(CObjectSet(objects, content));
    assembly.scene.resetObjects(container);
    for (const IModelObject* object : CObjectSet(assembly.getObjects(), CObjectSet::Content::All))
        assembly.box |= calculateGabarit(*object, assembly.getObjects());
    // With the base at 3000, a box from 3000 to 6000 becomes 0 to 3000. Without a base it stays.
    if (!assembly.box.IsEmpty())
        assembly.box.Move({0, 0, -base.value_or(0)});
    return guid;
}

const IAssemblyDefinition& Assemblies::get(const Guid& assembly) const
{
    // Stands in for unknown ids; its box is empty, so isEmpty is true.
    static const Assembly empty;
    const auto found = m_assemblies.find(assembly);
    return found == m_assemblies.end() ? empty : found->second;
}

} // namespace refhost
