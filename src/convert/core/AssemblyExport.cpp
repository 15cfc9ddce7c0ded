/*
 * Exports the assembly instances of a run together with their content, to any depth. For each
 * instance the exporter finds the content's objects and geometry, sets the assembly place in the
 * shared context, exports the elements and then the assemblies inside, and puts the former place
 * back. One exporter serves the whole recursion, so geometry sources, open marks and the id
 * counter are shared by all levels.
 */
#include "convert/core/AssemblyExport.h"

#include "convert/core/ElementExport.h"
#include "convert/core/LevelIndex.h"
#include "hostapi/IAssemblySource.h"
#include "hostapi/IShapeGeometrySource.h"
#include "model/elements/AssemblyShape.h"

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

class CAssemblyExporter
{
public:
    CAssemblyExporter(const IAssemblySource& assemblies, const IShapeGeometrySourceFactory& factory)
        : m_assemblies(assemblies), m_factory(factory)
    {}

    void exportInstances(const ElementExport& run)
    {
        run.forEach<CAssemblyShape>([&](const CAssemblyShape& instance) { exportInstance(run, instance); });
    }

private:
    struct Content
    {
        // Made at the first instance and used again for further ones of the same assembly.
        std::unique_ptr<IShapeGeometrySource> geometry;
        bool isOpen = false; // being written
    };

    void exportInstance(const ElementExport& run, const CAssemblyShape& instance);

    const IAssemblySource& m_assemblies;
    const IShapeGeometrySourceFactory& m_factory;
    CCancelHelper m_cancelHelper;
    // Exporting an instance adds entries for inner assemblies while it holds a reference to its
    // own, which a std::map keeps valid. Declared after m_cancelHelper, so the sources are
    // destroyed before it.
    std::map<Guid, Content> m_contents;
    std::uint32_t m_lastParentId = 0; // of assemblies in others, counted down from the highest id
};

void CAssemblyExporter::exportInstance(const ElementExport& run, const CAssemblyShape& instance)
{
    const Guid id = instance.getResolvedAssemblyId();
    if (isNilGuid(id))
        return run.logSkipped("Assembly", instance, "the project doesn't hold its content");
    Content& content = m_contents[id];
    // If A holds B and B holds A, the inner A finds its content still open and is skipped, which
    // ends the recursion.
    if (content.isOpen)
        return run.logSkipped("Assembly", instance, "it is a part of itself");
    const IObjectProvider& objects = m_assemblies.get(id).getObjects();
    if (!content.geometry)
        content.geometry = m_factory.createSource(objects, objects.getNonPhantomIds(), m_cancelHelper);

    CProjectExportContext& context = run.context;
    MbMatrix3D matrix = instance.getMatrix();
    matrix.Move({0, 0, instance.getElevationOffset()});
    // Has a value only inside another assembly. It must be read before the new place replaces it,
    // as it is needed for the level, the parent id and the restoring at the end. All inner content
    // gets the level of the outermost instance.
    const auto outer = context.getAssemblyPlace();
    context.setAssemblyPlace(AssemblyPlace{.content = &objects,
                                           .baseElevation = CLevelIndex(objects).getLowestLevel().elevation,
                                           .levelId = outer ? outer->levelId : instance.getLevelId(),
                                           .matrix = matrix * context.getTransformation(instance.getLevelId())});
    content.isOpen = true;
    // An inner instance is exported again for each placement of the outer assembly, always with
    // the same item id, so it gets a number from the counter instead. The first is 0xFFFFFFFF, as
    // 0 wraps around.
    const ElementExport contentRun{.context = context,
                                   .objects = objects,
                                   .geometry = *content.geometry,
                                   .relations = content.geometry->getRelationsSource(),
                                   .connectors = run.connectors,
                                   .styleTemplates = run.styleTemplates,
                                   .spatialReferences = run.spatialReferences,
                                   .parentId = outer ? --m_lastParentId : instance.getId().getItemId()};
    exportElements(contentRun);
    exportInstances(contentRun);
    content.isOpen = false;
    context.setAssemblyPlace(outer);
}

} // namespace

void exportAssemblies(const ElementExport& run, const IAssemblySource& assemblies,
                      const IShapeGeometrySourceFactory& geometrySourceFactory)
{
    CAssemblyExporter(assemblies, geometrySourceFactory).exportInstances(run);
}

} // namespace aec
