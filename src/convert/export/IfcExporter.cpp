/*
 * Turns a project into an IFC2X3 STEP file. The whole model is built in memory before the disk is
 * touched, so an exception during the conversion leaves an existing target as it was. One context
 * collects everything: project data and levels go in first, then the elements, then the content of
 * assemblies, and the finishing steps close it. Only then does writeFile put the text in place.
 */
#include "convert/export/IfcExporter.h"

#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/export/AssemblyExport.h"
#include "convert/export/ElementExport.h"
#include "convert/export/IfcProjectExporter.h"
#include "convert/export/UnfinishedFile.h"
#include "convert/export/mep/IfcPortsRelationMaker.h"
#include "hostapi/IShapeGeometrySource.h"
#include "ifc2x3/IfcPPWriterSTEP.h"
#include "ifc2x3/step/Text.h"
#include "model/core/ObjectIdentity.h"
#include "model/elements/AssemblyShape.h"

#include <boost/filesystem/fstream.hpp>
#include <boost/filesystem/operations.hpp>

#include <ctime>

namespace aec {

namespace {

void writeHeader(const std::string& fileName, IfcPPModel& model)
{
    std::string name;
    // The header below sets quotes around the time but not around the name, so those of the name
    // have to come from encodeText.
    step::encodeText(common::toWide(fileName), name);

    const std::time_t now = std::time(nullptr);
    // A struct of its own for localtime_r, as localtime would use one that all threads share. The
    // time is local and is written without an offset.
    std::tm local{};
    localtime_r(&now, &local);
    wchar_t time[80];
    std::wcsftime(time, std::size(time), L"%Y-%m-%dT%H:%M:%S", &local);

    model.setFileHeader(L"ISO-10303-21;\n"
                        L"HEADER;\n"
                        L"FILE_DESCRIPTION(('ViewDefinition [CoordinationView]'),'2;1');\n"
                        L"FILE_NAME(" +
                        common::toWide(name) + L",'" + time +
                        L"',(''),('',''),'','','');\n"
                        L"FILE_SCHEMA(('IFC2X3'));\n"
                        L"ENDSEC;\n");
    model.setIfcSchemaVersion(IfcPPSchemaVersion::IFC2X3);
}

void writeModel(const IfcPPModel& model, const boost::filesystem::path& path)
{
    boost::filesystem::ofstream file(path, std::ios::binary);
    if (!file)
        AEC_THROW(IfcExporterException, L"Unknown file error");
    IfcPPWriterSTEP().writeModelToStream(file, model);
    // Buffered text may reach the disk only on closing, so an error such as a full disk can show
    // up as late as here. That is why the stream is tested again afterwards.
    file.close();
    if (!file)
        AEC_THROW(IfcExporterException, L"The file could not be written completely");
}

// Writes beside the target and moves the finished file there, so that the target is always whole. What is no ordinary
// file, such as a pipe, is written directly.
void writeFile(const IfcPPModel& model, const boost::filesystem::path& target)
{
    namespace fs = boost::filesystem;
    boost::system::error_code error;
    const fs::file_status status = fs::status(target, error);
    if (fs::exists(status) && !fs::is_regular_file(status))
        return writeModel(model, target);
    // Moving a file over a protected one would work.
    if (fs::exists(status) && !fs::ofstream(target, std::ios::app))
        AEC_THROW(IfcExporterException, L"Unknown file error");

    // Follows symbolic links, so that the move replaces the file a link leads to and not the link.
    // It also puts the unfinished file next to the real one, since a rename can't cross file
    // systems. A target that doesn't exist yet can't be resolved and is taken as it is.
    const fs::path place = fs::exists(status) ? fs::canonical(target) : target;
    const CUnfinishedFile part(place);
    writeModel(model, part.getPath());
    // The new file takes over the permissions of the one it replaces. If that fails the export
    // goes on, because rename sets error anew.
    if (fs::exists(status))
        fs::permissions(part.getPath(), status.permissions(), error);
    fs::rename(part.getPath(), place, error);
    if (error)
        AEC_THROW(IfcExporterException, L"Unknown file error");
}

} // namespace

// The assembly source and the geometry factory may be null, and assemblies are then only logged as
// skipped. The settings and the GUID generator are required by exportProject.
CIfcExporter::CIfcExporter(const CIfcExportSettings* settings, const IShapeGeometrySourceFactory* geometrySourceFactory,
                           const IAssemblySource* assemblySource, const IModelObjectFactory* objectFactory,
                           IGuidGenerator* guidGenerator)
    : m_pSettings(settings),
      m_geometrySourceFactory(geometrySourceFactory),
      m_assemblySource(assemblySource),
      m_objectFactory(objectFactory),
      m_guidGenerator(guidGenerator)
{}

void CIfcExporter::exportToIfc(const IProject* project, const boost::filesystem::path& target,
                               const CIfcExportSettings&)
{
    const auto model = std::make_shared<IfcPPModel>();
    writeHeader(target.filename().string(), *model);
    exportProject(*project, model);
    writeFile(*model, target);
}

void CIfcExporter::exportProject(const IProject& project, const std::shared_ptr<IfcPPModel>& model) const
{
    AEC_ASSERT(m_pSettings);
    const ProjectServices services = project.getServices();
    CProjectExportContext context(model, services, m_objectFactory, *m_guidGenerator);
    exportProjectData(project, *m_pSettings, context);
    exportLevels(*services.objectProvider, context);

    const ElementExport run{.context = context,
                            .objects = *services.objectProvider,
                            .geometry = *services.geometrySource,
                            .relations = services.geometrySource->getRelationsSource(),
                            .connectors = services.connectorsProvider,
                            .styleTemplates = services.styleTemplateSource,
                            .parentId = ReservedItemId::ItemNoName};
    exportElements(run);
    if (m_assemblySource && m_geometrySourceFactory)
        exportAssemblies(run, *m_assemblySource, *m_geometrySourceFactory);
    else
        run.forEach<drawing::CAssemblyShape>([](const drawing::CAssemblyShape& instance) {
            ElementExport::logSkipped("Assembly", instance, "the host gives no content of assemblies");
        });
    // Comes after the assemblies because their content goes through the same context. The context
    // is finished last, as the ports step still works with it.
    context.keep<CIfcPortsRelationMaker>(context).finish();
    context.finish();
}

} // namespace aec
