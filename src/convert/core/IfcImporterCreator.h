#pragma once

#include <istream>
#include <memory>

namespace activity {
class ITerminalMounter;
}

// The way into the library for hosts that import:
//
//     auto importer = aec::CIfcImporterCreatorProvider::create()->create(&factory, ...);
//     importer->import(std::make_shared<std::ifstream>("house.ifc"), &project);
namespace aec {

class IImportResultSink;
class IModelObjectFactory;
class IObjectsValidator;
class IProject;
class IShapeValidator;

class IIfcImporter
{
public:
    virtual ~IIfcImporter() = default;
    // Reads an IFC2X3 file into the project. Throws IfcImportBadFileEx for a file that is no IFC file or has several
    // sites, and IfcImportUnsupportedIFCVersionEx for another schema. After these and any other exception the project
    // has the objects that it had. Of what came with the file, styles and models may stay: the host may drop those that
    // nothing names, or undo the call as one step.
    virtual void import(const std::shared_ptr<std::istream>& source, const IProject* project) = 0;
};

class IIfcImporterCreator
{
public:
    virtual ~IIfcImporterCreator() = default;
    // The host keeps all arguments alive as long as the importer. The objects validator may be null; the fifth argument
    // and the mounter aren't used.
    virtual std::unique_ptr<IIfcImporter> create(const IModelObjectFactory* objectFactory,
                                                 const IShapeValidator* shapeValidator, IImportResultSink* resultSink,
                                                 const IObjectsValidator* objectsValidator, const void* unused,
                                                 ::activity::ITerminalMounter& terminalMounter) const = 0;
};

class __attribute__((visibility("default"))) CIfcImporterCreatorProvider
{
public:
    static std::unique_ptr<IIfcImporterCreator> create();
};

} // namespace aec
