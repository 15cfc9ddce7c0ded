#pragma once

#include <boost/filesystem/path.hpp>

#include <memory>

namespace activity {
class ITerminalMounter;
}

// The way into the library for hosts that export:
//
//     auto exporter = aec::CIfcExporterCreatorProvider::create()->create(&settings, ...);
//     exporter->exportToIfc(&project, "house.ifc", settings);
namespace aec {

class IAssemblySource;
class IGuidGenerator;
class IModelObjectFactory;
class IObjectsValidator;
class IProject;
class IShapeGeometrySourceFactory;
class IShapeValidator;
struct CIfcExportSettings;

class IIfcExporter
{
public:
    virtual ~IIfcExporter() = default;
    // Writes the project, or throws and leaves the target as it was. Objects that can't be written are left out, and
    // only ERROR lines of the log name them. The file grows in the target's folder under a hidden name,
    // ".house.ifc.xxxxxxxx.unfinished". When the process is killed, it stays there until the next export to this
    // target. The person, organisation and application that the file names are those of the settings given to the
    // creator, not of these.
    virtual void exportToIfc(const IProject* project, const boost::filesystem::path& target,
                             const CIfcExportSettings& settings) = 0;
};

class IIfcExporterCreator
{
public:
    virtual ~IIfcExporterCreator() = default;
    // The host keeps all arguments alive as long as the exporter. Without a geometry source factory or an assembly
    // source, which may be null, assemblies are left out. Exports don't use the validators, null or not, or the
    // mounter.
    virtual std::unique_ptr<IIfcExporter>
    create(const CIfcExportSettings* settings, IShapeGeometrySourceFactory* geometrySourceFactory,
           const IAssemblySource* assemblySource, const IShapeValidator* shapeValidator,
           const IModelObjectFactory* objectFactory, const IObjectsValidator* objectsValidator,
           ::activity::ITerminalMounter& terminalMounter, IGuidGenerator* guidGenerator) const = 0;
};

class __attribute__((visibility("default"))) CIfcExporterCreatorProvider
{
public:
    static std::unique_ptr<IIfcExporterCreator> create();
};

} // namespace aec
