/*
 * Writes assemblies by setting a place in the context for each instance, running the ordinary
 * element exporters over its content, and then doing the same for the instances inside that
 * content. The recursion carries a chain of the enclosing assemblies, which ends cycles. Geometry
 * sources are kept by assembly id while the exporter lives. The place in the context is shared
 * state: it is replaced before the content is written and set back afterwards.
 */
#include "convert/export/AssemblyExport.h"

#include "convert/export/ElementExport.h"
#include "hostapi/IAssemblySource.h"
#include "hostapi/IShapeGeometrySource.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Level.h"
#include "model/elements/LevelIndex.h"
#include "model/storage/ObjectSet.h"

#include <atomic>

namespace aec {

namespace {

using drawing::CAssemblyShape;

class CCancelHelper final : public ICancelable
{
public:
    void cancel() override { m_isCancelled = true; }
    bool isCancelled() const override { return m_isCancelled; }

private:
    std::atomic<bool> m_isCancelled = false;
};

// See IAssemblyDefinition.
double getBaseElevation(const IObjectProvider& objects)
{
    // Only levels that some shape refers to count. With shapes on levels at 3.0 and 6.0 and an
    // unused level at 0.0, the result is 3.0. The lowest level of the index decides only when no
    // shape has a level that can be found.
    std::optional<double> lowest;
    for (const IModelObject* object : CObjectSet(objects, CObjectSet::Content::All))
        if (const auto* shape = shapeCast<CLevelBasedShape>(object))
            if (const auto* level = shapeCast<drawing::CLevel>(objects.get(shape->getLevelId())))
                lowest = std::min(lowest.value_or(level->getElevation()), level->getElevation());
    return lowest.value_or(CLevelIndex(objects).getLowestLevel().elevation);
}

class CAssemblyExporter
{
public:
    CAssemblyExporter(const IAssemblySource& assemblies, const IShapeGeometrySourceFactory& factory)
        : m_assemblies(assemblies), m_factory(factory)
    {}

    // The assembly to which the run belongs, in others.
    struct Nesting
    {
        Guid assembly;
        const Nesting* outer;

        // When A holds B and B holds A, the chain at the inner A is B, then A, so the inner A is
        // found and skipped.
        bool has(const Guid& id) const { return assembly == id || (outer && outer->has(id)); }
    };

    void exportInstances(const ElementExport& run, const Nesting* nesting = nullptr)
    {
        run.forEach<CAssemblyShape>([&](const CAssemblyShape& instance) { exportInstance(run, instance, nesting); });
    }

private:
    void exportInstance(const ElementExport& run, const CAssemblyShape& instance, const Nesting* outer);

    const IAssemblySource& m_assemblies;
    const IShapeGeometrySourceFactory& m_factory;
    // Declared before m_geometry, so that it outlives the sources created with it.
    CCancelHelper m_cancelHelper;
    std::map<Guid, std::unique_ptr<IShapeGeometrySource>> m_geometry; // of the assemblies' content
    // The first nested instance gets 4294967295, since the unsigned 0 wraps round, and the next
    // one 4294967294. Its own id wouldn't do, as that comes up again each time the assembly around
    // it is placed.
    std::uint32_t m_lastParentId = 0; // of assemblies in others, counted down from the highest id
};

void CAssemblyExporter::exportInstance(const ElementExport& run, const CAssemblyShape& instance, const Nesting* outer)
{
    const Guid id = instance.getResolvedAssemblyId();
    if (isNilGuid(id))
        return run.logSkipped("Assembly", instance, "the project doesn't hold its content");
    if (outer && outer->has(id))
        return run.logSkipped("Assembly", instance, "it is a part of itself");
    const IObjectProvider& objects = m_assemblies.get(id).getObjects();
    // A reference into the map, so that the new source is there for later instances. If
    // createSource throws, the slot stays null and the next instance tries again.
    std::unique_ptr<IShapeGeometrySource>& geometry = m_geometry[id];
    if (!geometry)
        geometry = m_factory.createSource(objects, objects.getNonPhantomIds(), m_cancelHelper);

    CProjectExportContext& context = run.context;
    MbMatrix3D matrix = instance.getMatrix();
    matrix.Move({0, 0, instance.getElevationOffset()});
    const auto place = context.getAssemblyPlace();
    // A nested instance takes over the storey of the outermost one. The argument is complete
    // before the call is made, so getTransformation still runs under the enclosing place.
    context.setAssemblyPlace(AssemblyPlace{.content = &objects,
                                           .baseElevation = getBaseElevation(objects),
                                           .levelId = place ? place->levelId : instance.getLevelId(),
                                           .matrix = matrix * context.getTransformation(instance.getLevelId())});
    const ElementExport contentRun{.context = context,
                                   .objects = objects,
                                   .geometry = *geometry,
                                   .relations = geometry->getRelationsSource(),
                                   .connectors = run.connectors,
                                   .styleTemplates = run.styleTemplates,
                                   .parentId = place ? --m_lastParentId : instance.getId().getItemId()};
    exportElements(contentRun);
    const Nesting nesting{id, outer};
    exportInstances(contentRun, &nesting);
    context.setAssemblyPlace(place);
}

} // namespace

void exportAssemblies(const ElementExport& run, const IAssemblySource& assemblies,
                      const IShapeGeometrySourceFactory& geometrySourceFactory)
{
    CAssemblyExporter(assemblies, geometrySourceFactory).exportInstances(run);
}

} // namespace aec
