/*
 * Turns an IFC stream into objects of a project. The text is read whole and parsed into an entity
 * graph, the origin is set, the element importers fill a target, and after the commits the shapes
 * are shifted and the target goes to the result sink. An error that makes the whole file unusable
 * is logged and thrown before the sink is reached, while an unreadable placement of the site or
 * building is just logged.
 */
#include "convert/import/IfcImporter.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/import/ElementImport.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/ImportShift.h"
#include "convert/import/geometry/IfcBuildingElementModelImporter.h"
#include "convert/import/materials/IfcSandwichImporter.h"
#include "hostapi/IImportTarget.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcPPReaderSTEP.h"
#include "ifc2x3/IfcSite.h"
#include "model/storage/ITransaction.h"

#include <glog/logging.h>

#include <algorithm>
#include <istream>

namespace aec {

namespace {

// Logs first, so that the reason is on record whatever the caller does with the exception. Because
// it never returns, the cases in parseFile that call it need no break.
template <class Exception>
[[noreturn]] void refuse(const wchar_t* message)
{
    LOG(ERROR) << common::toUtf8(message);
    AEC_THROW(Exception, message);
}

// Takes memory once for all that the stream says is left: growing step by step costs more than reading.
std::string readToEnd(std::istream& source)
{
    std::string content;
    std::size_t size = 0;
    while (source) {
        // in_avail may give 0 or -1 when the buffer can't tell what is left; the floor of 65536
        // bytes keeps the loop moving then.
        const std::streamsize left = std::max<std::streamsize>(source.rdbuf()->in_avail(), 1 << 16);
        content.resize(size + std::size_t(left) + 1); // one more, to meet the end at once
        // With 100000 bytes left, 100001 are asked for and 100000 arrive. The short read sets the
        // end and fail bits, which ends the loop after one pass.
        source.read(content.data() + size, left + 1);
        size += std::size_t(source.gcount());
    }
    content.resize(size);
    return content;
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
    reader.readStreamHeader(content, *model);
    // The header alone tells the version, so a file of another schema is refused before its data
    // is parsed.
    switch (model->getIfcSchemaVersion()) {
    case IfcPPSchemaVersion::Undefined:
        refuse<IfcImportBadFileEx>(L"This is not an IFC file");
    case IfcPPSchemaVersion::Other:
        refuse<IfcImportUnsupportedIFCVersionEx>(L"This schema version is not supported. Only IFC 2x3 is supported.");
    case IfcPPSchemaVersion::IFC2X3:
        break;
    }
    reader.readStreamData(content, *model);
    // A STEP file doesn't store inverse attributes such as IsDefinedBy or HasOpenings. They can be
    // filled only when the entities on both sides have been read.
    model->resolveInverseAttributes();
    return model;
}

// All placements count from that of the file's site, or from the world when it can't be read.
void setOrigin(CIfcImportContext& context)
{
    const auto sites = context.getEntitiesOfType<IfcSite>();
    if (sites.size() > 1)
        refuse<IfcImportBadFileEx>(L"Ifc file should have maximum one instance of IfcSite (CV-2x3-141                 "
                                   L"http://www.buildingsmart-tech.org/implementation/ifc-implementation/"
                                   L"ifc-impl-agreements/cv-2x3-141)");
    ifc::CIfcPlacementImporter& placements = context.placementImporter();
    // Used for the site before the building, whose offset is calculated from the site's placement.
    // A failure leaves the origin as it was, and the import goes on. Of several buildings the
    // first one counts.
    const auto set = [&](const auto& products, auto setPlace) {
        try {
            if (!products.empty())
                (placements.*setPlace)(*products.front());
        } catch (const std::exception& error) {
            CIfcImportLogger::logImportError(error, *products.front());
        }
    };
    set(sites, &ifc::CIfcPlacementImporter::setSite);
    set(context.getEntitiesOfType<IfcBuilding>(), &ifc::CIfcPlacementImporter::setBuilding);
}

} // namespace

CIfcImporter::CIfcImporter(const IModelObjectFactory* objectFactory, const CShapesMover& mover,
                           IImportResultSink* resultSink)
    : m_objectFactory(objectFactory), m_mover(mover), m_resultSink(resultSink)
{}

void CIfcImporter::import(const std::shared_ptr<std::istream>& source, const IProject* project)
{
    std::istream reader(source->rdbuf()); // the own state of a stream may throw at the end
    std::string content = readToEnd(reader);
    // Reaching the end sets just the end and fail bits; the bad bit means that the buffer itself
    // failed, so the content may be cut short.
    if (reader.bad())
        refuse<IfcImportBadFileEx>(L"The file can't be read to its end");
    importModel(parseFile(std::move(content)), *project);
}

void CIfcImporter::importModel(const std::shared_ptr<IfcPPModel>& model, const IProject& project) const
{
    const ProjectServices services = project.getServices();
    const std::shared_ptr<ITransaction> target = services.importTargetSource->createTarget();
    // A shared_ptr calls its deleter even for a null pointer, so this releases the target on every
    // way out, exceptions included. Being declared before the context and the importers, it runs
    // after they are destroyed.
    const std::shared_ptr<void> release(nullptr, [&](void*) { services.importTargetSource->releaseTarget(target); });

    // Lives to the end of the function, so the summary is logged after the sink has accepted the
    // target, or when an exception ends the import.
    CIfcImportContext context(model, *m_objectFactory);
    setOrigin(context);

    CIfcSandwichImporter materials(context, *services.styleSource, *services.texts);
    CIfcBuildingElementModelImporter bodies(context, *services.geometryModelStorage);
    ElementImport run(context, services, *target, bodies, materials);
    importElements(run);
    materials.commit(); // before the host's validators look at objects that name what is in it
    run.commit();
    // The ids are taken as the result stands after both commits, and the sink gets the shapes
    // already shifted.
    shiftImportedShapes(context.getImportedObjectIds(), m_mover, *target);
    m_resultSink->accept(*target);
}

} // namespace aec
