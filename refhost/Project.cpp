/*
 * Makes model objects, keeps their bodies in step with the model and passes the project to the
 * library's IFC exporter and importer. One table ties type codes to names and make functions, and
 * serves both createObject and getClassName. Bodies are cached in a single GeometrySource, which
 * geometry() replaces after a stored change, a new style version or during a running operation. An
 * export makes geometry sources of its own and draws its GUIDs from a seed, while an import works
 * through m_imports, which commits its transaction on acceptance.
 */
#include "refhost/Project.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/core/IfcExporterCreator.h"
#include "convert/core/IfcImporterCreator.h"
#include "hostapi/IAssemblySource.h"
#include "hostapi/ITerminalMounter.h"
#include "model/annotation/AngularDimension.h"
#include "model/annotation/DrawnShapes.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/LinearDimension.h"
#include "model/annotation/RoundDimensions.h"
#include "model/annotation/SheetAxes.h"
#include "model/annotation/SheetElevationMark.h"
#include "model/annotation/SheetLayerObjects.h"
#include "model/annotation/SheetMarks.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Beam.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/Column.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Plate.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Ramp.h"
#include "model/elements/Roof.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Stairway.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/joints/LinearShapeConnections.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RoutePoint.h"
#include "model/openings/Door.h"
#include "model/openings/Window.h"
#include "model/reinforcement/Connection.h"
#include "model/reinforcement/Rebar.h"
#include "refhost/Floors.h"
#include "refhost/Validator.h"

#include <boost/filesystem/fstream.hpp>

#include <cerrno>
#include <cstring>

namespace refhost {

using namespace aec;
using namespace aec::drawing;

namespace {

// A railing that follows a stairway or a ramp.
class CAttachedRailing final : public CShapeClass<CAttachedRailing, CRailingByObject, ShapeTypes::RailingByObject>
{
public:
    using CShapeClass::CShapeClass;
};

// A class of model objects that the project can hold.
struct ObjectClass
{
    // Not a key: both railing classes are called "Railing".
    const char* name;
    TypeCode code;
    // Null where an ObjectHost isn't enough to make the object; createObject has to handle such a
    // code before it searches the table.
    std::unique_ptr<IModelObject> (*make)(const ObjectHost&);
};

// The lambda captures nothing, so it converts to a plain function pointer and the table can be
// constexpr.
template <class Shape>
constexpr ObjectClass row(const char* name)
{
    return {name, Shape::c_typeCode,
            [](const ObjectHost& host) -> std::unique_ptr<IModelObject> { return std::make_unique<Shape>(host); }};
}

// Lookups go by type code and take the first match, so a code belongs in one row only. A class
// needs a row here before Project::add can make it; without one, getClassName falls back to
// "Object".
constexpr ObjectClass c_classes[] = {
    row<CLevel>("Level"),
    row<CIfcMeshShape>("Imported"),
    row<CRoof>("Roof"),
    row<CWall>("Wall"),
    row<CColumn>("Column"),
    row<CBeam>("Beam"),
    row<CPlate>("Plate"),
    row<CFloor>("Slab"),
    row<COpening>("Slab opening"),
    row<CStairway>("Stair"),
    row<CRamp>("Ramp"),
    row<CRailing>("Railing"),
    row<CAttachedRailing>("Railing"),
    row<CRoom>("Room"),
    row<CSingleFooting>("Footing"),
    row<CWallFooting>("Wall footing"),
    row<CBuildingElementShape>("Element"),
    {"Assembly", CAssemblyShape::c_typeCode, nullptr}, // needs the assemblies, too
    row<CRebar>("Rebar"),
    row<CConnection>("Reinforced joint"),
    row<CDoor>("Door"),
    row<CWindow>("Window"),
    row<CMepRoute>("Route"),
    row<CRoutePoint>("Route point"),
    row<CMepPipe>("Pipe"),
    row<CAirDuct>("Duct"),
    row<CLineElectricalCircuit>("Circuit"),
    row<CPipeAccessory>("Pipe accessory"),
    row<CPipeComponent>("Pipe fitting"),
    row<CAirAccessory>("Duct accessory"),
    row<CAirComponent>("Duct fitting"),
    row<CMepEquipment2>("Equipment"),
    row<CAirEquipment>("Air equipment"),
    row<CPlumbingFixture>("Plumbing fixture"),
    row<CLightFixture>("Light fixture"),
    row<CWiringAccessory>("Wiring accessory"),
    row<CDistributionBoard>("Distribution board"),
    row<CAxis>("Grid axis"),
    row<CSection>("Section"),
    row<CFacade>("Facade"),
    row<CLinearDimension>("Linear dimension"),
    row<CRadialDimension>("Radius"),
    row<CDiametralDimension>("Diameter"),
    row<CAngularDimension>("Angle"),
    row<CLine3D>("Line"),
    row<CTextShape>("Text"),
    row<CRegionShape>("Region"),
    row<CSectionProfileShape>("Profile drawing"),
    row<CEmbeddedView>("View"),
    row<CEmbeddedShape>("Drawing"),
    row<CEmbeddedTabularShape>("Table"),
    row<CSheetAxis>("Sheet axis"),
    row<CSheetSection>("Sheet section"),
    row<CSheetHatch>("Sheet hatch"),
    row<CSheetLine>("Sheet line"),
    row<CSheetText>("Sheet text"),
    row<CSheetMark>("Sheet mark"),
    row<CSheetCallout>("Callout"),
    row<CSheetElevationMark>("Elevation mark"),
};

// Fills GUIDs with bytes from a random device that starts at the seed. Equal seeds give equal
// sequences, so a GUID depends on how many were drawn before it: one more call early in an export
// shifts all that follow.
class SeededGuids final : public IGuidGenerator
{
public:
    explicit SeededGuids(const Guid& seed) : m_device(seed) {}
    Guid generate() override
    {
        Guid guid;
        for (std::uint8_t& byte : guid.bytes)
            byte = static_cast<std::uint8_t>(m_device.draw());
        return guid;
    }

private:
    common::CDeterministicRandomDevice m_device;
};

// Gives the exporter a new GeometrySource over the objects it passes in, apart from the one that
// geometry() keeps. The id set and the cancel handle are ignored; bodies are made as they are
// asked for.
class GeometrySources final : public IShapeGeometrySourceFactory
{
public:
    explicit GeometrySources(const IAecStyleSource& styles) : m_styles(styles) {}
    std::unique_ptr<IShapeGeometrySource> createSource(const IObjectProvider& objects, const CItemIdSet&,
                                                       ICancelable&) const override
    {
        return std::make_unique<GeometrySource>(objects, m_styles);
    }

private:
    const IAecStyleSource& m_styles;
};

// Finds no mounting at any point. The exporter and the importer are given this object where the
// project has no mounter to offer.
class NoMounter final : public activity::ITerminalMounter
{
    std::optional<activity::TerminalMounting> mount(const MbCartPoint3D&) const override { return std::nullopt; }
};

} // namespace

Project::Project(std::wstring name) : m_name(std::move(name)), m_styles(m_texts)
{
    // From here on stored changes mark the bodies as stale. m_changes is declared before m_scene
    // and so is destroyed after it, which keeps the listener alive as long as the scene.
    m_scene.getSceneObservers().addListener(&m_changes);
}

Project::~Project() = default;

// The object is given pointers to this project's styles and attributes, so it must not outlive the
// project. A type code without a row gives null.
std::unique_ptr<IModelObject> Project::createObject(std::uint64_t typeCode) const
{
    const ObjectHost host{&m_styles, &m_attributes, &m_userAttributes};
    // Has to come before the loop, because the table's row for assemblies has no make function to
    // call.
    if (typeCode == CAssemblyShape::c_typeCode)
        return std::make_unique<CAssemblyShape>(host, &m_assemblies);
    for (const auto& row : c_classes)
        if (row.code == typeCode)
            return row.make(host);
    return nullptr;
}

GeometrySource& Project::geometry() const
{
    const bool isOperationRunning = m_scene.isOperationRunning(); // shows more than what is stored
    // m_changes.any starts as true, so the first call fills the optional before it is
    // dereferenced. The version catches changes of styles, which the scene's observer isn't told
    // of: bodies made at version 7 are dropped by the call that finds 8.
    if (isOperationRunning || m_changes.any || m_geometryVersion != m_styles.getVersion()) {
        // The old source ends here with all its bodies, so pointers to them from an earlier call
        // are no longer good.
        m_geometry.emplace(objects(), m_styles);
        m_geometryVersion = m_styles.getVersion();
        // Stays true during an operation, so that the first call after it builds once more.
        // Otherwise bodies from a cancelled operation could pass for those of the stored model.
        m_changes.any = isOperationRunning;
    }
    return *m_geometry;
}

std::string Project::getClassName(const IModelObject& object)
{
    // Comes before the table, so that a hole with nothing standing in it isn't called a door or a
    // window after its type code.
    if (const auto* hole = shapeCast<CHole>(&object); hole && !hole->hasPlaceholder())
        return "Opening";
    for (const auto& row : c_classes)
        if (row.code == object.getTypeCode())
            return row.name;
    return "Object";
}

// The pointers lead into this project and end with it. Ask again after a change of the model or a
// style, since it is the call of geometry() in here that replaces stale bodies.
ProjectServices Project::getServices() const
{
    ProjectServices services;
    services.objectProvider = &objects();
    services.geometrySource = &geometry();
    services.styleSource = &m_styles;
    services.texts = &m_texts;
    services.userAttributeRegistry = &m_userAttributes;
    services.styleTemplateSource = &m_styleTemplates;
    services.connectorsProvider = &m_connectors;
    services.importTargetSource = &m_imports;
    services.rebarGeometryProvider = &m_rebarGeometry;
    services.geometryModelStorage = &m_styles.modelStorage();
    return services;
}

void Project::exportToIfc(const boost::filesystem::path& target) const
{
    exportToIfc(target, createGuid());
}

// The helpers are locals that the exporter gets by address or reference, so they have to live
// until the whole chain of calls is done.
void Project::exportToIfc(const boost::filesystem::path& target, const Guid& seed) const
{
    const Validator validator;
    GeometrySources geometrySources(m_styles);
    NoMounter mounter;
    SeededGuids guids(seed);
    CIfcExporterCreatorProvider::create()
        ->create(&m_settings, &geometrySources, &m_assemblies, &validator, this, nullptr, mounter, &guids)
        ->exportToIfc(this, target, m_settings);
}

void Project::importFromIfc(const boost::filesystem::path& source)
{
    const auto file = std::make_shared<boost::filesystem::ifstream>(source, std::ios::binary);
    // An empty file only reaches its end here, which isn't bad(), so it goes on to the importer.
    file->peek(); // a folder can be opened, but not read
    if (!file->is_open() || file->bad())
        AEC_THROW(InvalidArgException, common::toWide(source.string() + " can't be read: " + std::strerror(errno)));
    importFromIfc(file);
}

void Project::importFromIfc(const std::shared_ptr<std::istream>& source)
{
    const Validator validator;
    NoMounter mounter;
    // m_imports is both where the importer gets its transaction and what commits it in accept. If
    // the import throws before that, nothing has reached the scene.
    CIfcImporterCreatorProvider::create()
        ->create(this, &validator, &m_imports, nullptr, nullptr, mounter)
        ->import(source, this);
}

} // namespace refhost
