// The entry points of the shared library. Dorvane.map lists what hosts can see.

#include "convert/export/IfcExporter.h"
#include "convert/import/IfcImporter.h"

#include <boost/serialization/singleton.hpp>

namespace aec {

// The host gets a creator, and from it exporters. The class holds no state, so one creator can
// make many. The parameters without a name belong to the interface but have no effect on the
// exporter.
std::unique_ptr<IIfcExporterCreator> CIfcExporterCreatorProvider::create()
{
    class Creator final : public IIfcExporterCreator
    {
        std::unique_ptr<IIfcExporter> create(const CIfcExportSettings* settings,
                                             IShapeGeometrySourceFactory* geometrySourceFactory,
                                             const IAssemblySource* assemblySource, const IShapeValidator*,
                                             const IModelObjectFactory* objectFactory, const IObjectsValidator*,
                                             activity::ITerminalMounter&, IGuidGenerator* guidGenerator) const override
        {
            return std::make_unique<CIfcExporter>(settings, geometrySourceFactory, assemblySource, objectFactory,
                                                  guidGenerator);
        }
    };
    return std::make_unique<Creator>();
}

// Works like the exporter's provider, with one difference in what it demands: the shape validator
// is dereferenced at once and so must not be null, whereas the objects validator is passed on as a
// pointer.
std::unique_ptr<IIfcImporterCreator> CIfcImporterCreatorProvider::create()
{
    class Creator final : public IIfcImporterCreator
    {
        std::unique_ptr<IIfcImporter> create(const IModelObjectFactory* objectFactory,
                                             const IShapeValidator* shapeValidator, IImportResultSink* resultSink,
                                             const IObjectsValidator* objectsValidator, const void*,
                                             activity::ITerminalMounter&) const override
        {
            return std::make_unique<CIfcImporter>(objectFactory, CShapesMover(*shapeValidator, objectsValidator),
                                                  resultSink);
        }
    };
    return std::make_unique<Creator>();
}

// Hosts that use the serialization library share its lock with this one.
using boost::serialization::singleton_module;
// Nothing calls through these pointers. The attribute keeps them in the object file although no
// code refers to them, and with them the references to lock and unlock.
[[gnu::used]] void (singleton_module::*const c_setLock[])() = {&singleton_module::lock, &singleton_module::unlock};
// Apart from the other two because it returns bool and so has another pointer type.
[[gnu::used]] bool (singleton_module::*const c_isLocked)() = &singleton_module::is_locked;

} // namespace aec
