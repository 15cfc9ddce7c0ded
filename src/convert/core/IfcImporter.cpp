/*
 * Reads a whole IFC file from a stream into a model and turns it into objects of the project. The
 * import copies the stream into memory, parseFile checks the schema and builds the model, and
 * importModel runs the element importers on a transaction target. The importers work on one
 * context, whose base placement has to be set before they start. The result sink comes last, so an
 * exception on the way means that it receives nothing.
 */
#include "convert/core/IfcImporter.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/core/ElementImport.h"
#include "convert/core/IfcImportLogger.h"
#include "convert/core/ImportShift.h"
#include "convert/import/geometry/IfcBuildingElementModelImporter.h"
#include "convert/import/materials/IfcSandwichImporter.h"
#include "hostapi/IImportTarget.h"
#include "ifc2x3/IfcPPReaderSTEP.h"
#include "ifc2x3/IfcSite.h"
#include "model/storage/ITransaction.h"

#include <glog/logging.h>

#include <sstream>

namespace aec {

namespace {

// Logs before it throws, so that the reason is in the log whatever the host does with the
// exception. As it never returns, the cases in parseFile need no break after it.
template <class Exception>
[[noreturn]] void refuse(const wchar_t* message)
{
    LOG(ERROR) << common::toUtf8(message);
    AEC_THROW(Exception, message);
}

std::shared_ptr<IfcPPModel> parseFile(std::string content)
{
    auto model = std::make_shared<IfcPPModel>();
    IfcPPReaderSTEP reader;
    reader.setMessageCallBack(nullptr, [](void*, std::shared_ptr<IfcPPMessage> message) {
        if (message && message->m_type == IfcPPMessage::Error)
            LOG(ERROR) << common::toUtf8(message->m_text);
    });
    reader.removeComments(content);
    // The header comes first because it tells the schema, and a file with the wrong one is refused
    // before its data is parsed. Inverse attributes have to wait for the data, since an entity may
    // refer to one that stands further down.
    reader.readStreamHeader(content, *model);
    switch (model->getIfcSchemaVersion()) {
    case IfcPPSchemaVersion::Undefined:
        refuse<IfcImportBadFileEx>(L"This is not an IFC file");
    case IfcPPSchemaVersion::Other:
        refuse<IfcImportUnsupportedIFCVersionEx>(L"This schema version is not supported. Only IFC 2x3 is supported.");
    case IfcPPSchemaVersion::IFC2X3:
        break;
    }
    reader.readStreamData(content, *model);
    model->resolveInverseAttributes();
    return model;
}

// The placement of the file's site, from which all others count; that of the world when it can't be read.
MbPlacement3D getImportGlobalPlacement(const CIfcImportContext& context)
{
    // This check lies outside the try block because several sites must end the import, while a
    // single site with an unreadable placement is only logged.
    const auto sites = context.getEntitiesOfType<IfcSite>();
    if (sites.size() > 1)
        refuse<IfcImportBadFileEx>(L"Ifc file should have maximum one instance of IfcSite (CV-2x3-141                 "
                                   L"http://www.buildingsmart-tech.org/implementation/ifc-implementation/"
                                   L"ifc-impl-agreements/cv-2x3-141)");
    if (sites.empty())
        return {};
    try {
        return context.getPlacementImporter().getGlobalPlacement(*sites.front());
    } catch (const std::exception& error) {
        CIfcImportLogger::logImportError(error, *sites.front());
        return {};
    }
}

} // namespace

CIfcImporter::CIfcImporter(const IModelObjectFactory* objectFactory, const CShapesMover& mover,
                           IImportResultSink* resultSink)
    : m_objectFactory(objectFactory), m_mover(mover), m_resultSink(resultSink)
{}

void CIfcImporter::import(const std::shared_ptr<std::istream>& source, const IProject* project)
{
    std::ostringstream copy;
    // Inserting an empty stream also counts as a failure, since no character is written. So a
    // failure means a broken read only if there is some content; an empty text goes on to
    // parseFile, which finds no schema in it.
    const bool isWhole = bool(copy << source->rdbuf());
    std::string content = std::move(copy).str();
    if (!isWhole && !content.empty()) // nothing at all is refused below
        refuse<IfcImportBadFileEx>(L"The file can't be read to its end");
    importModel(parseFile(std::move(content)), *project);
}

void CIfcImporter::importModel(const std::shared_ptr<IfcPPModel>& model, const IProject& project) const
{
    const ProjectServices services = project.getServices();
    const std::shared_ptr<ITransaction> target = services.importTargetSource->createTarget();
    // The deleter runs even for a null pointer, so the target is released on every way out,
    // exceptions included. Locals are destroyed in reverse order: the context, the importers and
    // the run, declared below, are gone before the release.
    const std::shared_ptr<void> release(nullptr, [&](void*) { services.importTargetSource->releaseTarget(target); });

    CIfcImportContext context(model, *m_objectFactory);
    // The argument is evaluated first, so the placement of the site is worked out while the base
    // isn't set yet.
    context.placementImporter().setBasePlacement(getImportGlobalPlacement(context));

    CIfcSandwichImporter materials(context, *services.styleSource, *services.texts);
    CIfcBuildingElementModelImporter bodies(context, *services.geometryModelStorage);
    ElementImport run(context, services, *target, bodies, materials);
    importElements(run);
    materials.commit(); // before the host's validators look at objects that name what is in it
    run.commit();
    // The shift needs the ids of all imported objects and therefore follows the importers. It must
    // also precede the sink, which would otherwise get the shapes where the file has them.
    shiftImportedShapes(context.getImportedObjectIds(), m_mover, *target);
    m_resultSink->accept(*target);
}

} // namespace aec
