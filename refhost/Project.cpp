#include "refhost/Project.h"

#include "base/Exceptions.h"
#include "base/Text.h"
#include "convert/core/IfcExporterCreator.h"
#include "convert/core/IfcImporterCreator.h"
#include "hostapi/IAssemblySource.h"
#include "hostapi/IShapeValidator.h"
#include "hostapi/ITerminalMounter.h"
#include "model/activities/ShapesMover.h"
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
#include "model/elements/BuildingElementStyle.h"
#include "model/elements/Column.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Plate.h"
#include "model/elements/Railing.h"
#include "model/elements/Ramp.h"
#include "model/elements/Roof.h"
#include "model/elements/Room.h"
#include "model/elements/Sandwich.h"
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
#include "model/openings/AreaOpenings.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/WallOpenings.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"
#include "model/reinforcement/Connection.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "model/rooms/AutomaticRooms.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ValidationResult.h"
#include "refhost/AttachedRailing.h"
#include "refhost/Floors.h"

#include <boost/filesystem/fstream.hpp>

#include <cerrno>
#include <cstring>

namespace refhost {

using aec::drawing::CAreaShape;
using aec::drawing::CHole;
using aec::drawing::CLinearShape;

namespace {

template <class Shape>
std::unique_ptr<aec::IModelObject> make(const aec::ObjectHost& host)
{
    return std::make_unique<Shape>(host);
}

// A row for each class of model objects that the project can hold.
constexpr struct
{
    const char* name;
    aec::TypeCode code;
    std::unique_ptr<aec::IModelObject> (*make)(const aec::ObjectHost&);
} c_classes[] = {
    {"Level", aec::drawing::CLevel::c_typeCode, make<aec::drawing::CLevel>},
    {"Imported", aec::drawing::CIfcMeshShape::c_typeCode, make<aec::drawing::CIfcMeshShape>},
    {"Roof", aec::drawing::CRoof::c_typeCode, make<aec::drawing::CRoof>},
    {"Wall", aec::drawing::CWall::c_typeCode, make<aec::drawing::CWall>},
    {"Column", aec::drawing::CColumn::c_typeCode, make<aec::drawing::CColumn>},
    {"Beam", aec::drawing::CBeam::c_typeCode, make<aec::drawing::CBeam>},
    {"Plate", aec::drawing::CPlate::c_typeCode, make<aec::drawing::CPlate>},
    {"Slab", CFloor::c_typeCode, make<CFloor>},
    {"Slab opening", COpening::c_typeCode, make<COpening>},
    {"Stair", aec::drawing::CStairway::c_typeCode, make<aec::drawing::CStairway>},
    {"Ramp", aec::drawing::CRamp::c_typeCode, make<aec::drawing::CRamp>},
    {"Railing", aec::drawing::CRailing::c_typeCode, make<aec::drawing::CRailing>},
    {"Railing", CAttachedRailing::c_typeCode, make<CAttachedRailing>},
    {"Room", aec::drawing::CRoom::c_typeCode, make<aec::drawing::CRoom>},
    {"Footing", aec::drawing::CSingleFooting::c_typeCode, make<aec::drawing::CSingleFooting>},
    {"Wall footing", aec::drawing::CWallFooting::c_typeCode, make<aec::drawing::CWallFooting>},
    {"Element", aec::drawing::CBuildingElementShape::c_typeCode, make<aec::drawing::CBuildingElementShape>},
    {"Assembly", aec::drawing::CAssemblyShape::c_typeCode, nullptr}, // needs the assemblies, too
    {"Rebar", aec::drawing::CRebar::c_typeCode, make<aec::drawing::CRebar>},
    {"Reinforced joint", aec::CConnection::c_typeCode, make<aec::CConnection>},
    {"Door", aec::drawing::CDoor::c_typeCode, make<aec::drawing::CDoor>},
    {"Window", aec::drawing::CWindow::c_typeCode, make<aec::drawing::CWindow>},
    {"Route", aec::CMepRoute::c_typeCode, make<aec::CMepRoute>},
    {"Route point", aec::CRoutePoint::c_typeCode, make<aec::CRoutePoint>},
    {"Pipe", aec::CMepPipe::c_typeCode, make<aec::CMepPipe>},
    {"Duct", aec::CAirDuct::c_typeCode, make<aec::CAirDuct>},
    {"Circuit", aec::CLineElectricalCircuit::c_typeCode, make<aec::CLineElectricalCircuit>},
    {"Pipe accessory", aec::CPipeAccessory::c_typeCode, make<aec::CPipeAccessory>},
    {"Pipe fitting", aec::CPipeComponent::c_typeCode, make<aec::CPipeComponent>},
    {"Duct accessory", aec::CAirAccessory::c_typeCode, make<aec::CAirAccessory>},
    {"Duct fitting", aec::CAirComponent::c_typeCode, make<aec::CAirComponent>},
    {"Equipment", aec::CMepEquipment2::c_typeCode, make<aec::CMepEquipment2>},
    {"Air equipment", aec::CAirEquipment::c_typeCode, make<aec::CAirEquipment>},
    {"Plumbing fixture", aec::CPlumbingFixture::c_typeCode, make<aec::CPlumbingFixture>},
    {"Light fixture", aec::CLightFixture::c_typeCode, make<aec::CLightFixture>},
    {"Wiring accessory", aec::CWiringAccessory::c_typeCode, make<aec::CWiringAccessory>},
    {"Distribution board", aec::CDistributionBoard::c_typeCode, make<aec::CDistributionBoard>},
    {"Grid axis", aec::drawing::CAxis::c_typeCode, make<aec::drawing::CAxis>},
    {"Section", aec::drawing::CSection::c_typeCode, make<aec::drawing::CSection>},
    {"Facade", aec::drawing::CFacade::c_typeCode, make<aec::drawing::CFacade>},
    {"Linear dimension", aec::drawing::CLinearDimension::c_typeCode, make<aec::drawing::CLinearDimension>},
    {"Radius", aec::drawing::CRadialDimension::c_typeCode, make<aec::drawing::CRadialDimension>},
    {"Diameter", aec::drawing::CDiametralDimension::c_typeCode, make<aec::drawing::CDiametralDimension>},
    {"Angle", aec::drawing::CAngularDimension::c_typeCode, make<aec::drawing::CAngularDimension>},
    {"Line", aec::drawing::CLine3D::c_typeCode, make<aec::drawing::CLine3D>},
    {"Text", aec::drawing::CTextShape::c_typeCode, make<aec::drawing::CTextShape>},
    {"Region", aec::drawing::CRegionShape::c_typeCode, make<aec::drawing::CRegionShape>},
    {"Profile drawing", aec::drawing::CSectionProfileShape::c_typeCode, make<aec::drawing::CSectionProfileShape>},
    {"View", aec::CEmbeddedView::c_typeCode, make<aec::CEmbeddedView>},
    {"Drawing", aec::drawing::CEmbeddedShape::c_typeCode, make<aec::drawing::CEmbeddedShape>},
    {"Table", aec::drawing::CEmbeddedTabularShape::c_typeCode, make<aec::drawing::CEmbeddedTabularShape>},
    {"Sheet axis", aec::drawing::CSheetAxis::c_typeCode, make<aec::drawing::CSheetAxis>},
    {"Sheet section", aec::drawing::CSheetSection::c_typeCode, make<aec::drawing::CSheetSection>},
    {"Sheet hatch", aec::CSheetHatch::c_typeCode, make<aec::CSheetHatch>},
    {"Sheet line", aec::CSheetLine::c_typeCode, make<aec::CSheetLine>},
    {"Sheet text", aec::CSheetText::c_typeCode, make<aec::CSheetText>},
    {"Sheet mark", aec::drawing::CSheetMark::c_typeCode, make<aec::drawing::CSheetMark>},
    {"Callout", aec::drawing::CSheetCallout::c_typeCode, make<aec::drawing::CSheetCallout>},
    {"Elevation mark", aec::drawing::CSheetElevationMark::c_typeCode, make<aec::drawing::CSheetElevationMark>},
};

class SeededGuids final : public aec::IGuidGenerator
{
public:
    explicit SeededGuids(const aec::Guid& seed) : m_device(seed) {}
    aec::Guid generate() override
    {
        aec::Guid guid;
        for (std::uint8_t& byte : guid.bytes)
            byte = static_cast<std::uint8_t>(m_device.draw());
        return guid;
    }

private:
    common::CDeterministicRandomDevice m_device;
};

// Finds every object valid.
class Validator final : public aec::IShapeValidator
{
    std::shared_ptr<aec::IValidationResult> validate(std::uint64_t, const aec::COperationEnvironment&,
                                                     aec::ITransaction&) const override
    {
        return aec::makeEmptyValidationResult();
    }
    std::shared_ptr<aec::IValidationResult> validateDependents(std::uint64_t, const aec::COperationEnvironment&,
                                                               const CItemIdSet&, aec::ITransaction&) const override
    {
        return aec::makeEmptyValidationResult();
    }
};

class GeometrySources final : public aec::IShapeGeometrySourceFactory
{
public:
    explicit GeometrySources(const aec::IAecStyleSource& styles) : m_styles(styles) {}
    std::unique_ptr<aec::IShapeGeometrySource> createSource(const aec::IObjectProvider& objects, const CItemIdSet&,
                                                            aec::ICancelable&) const override
    {
        return std::make_unique<GeometrySource>(objects, m_styles);
    }

private:
    const aec::IAecStyleSource& m_styles;
};

class NoMounter final : public activity::ITerminalMounter
{
    std::optional<activity::TerminalMounting> mount(const MbCartPoint3D&) const override { return std::nullopt; }
};

// Openings go where their only floor goes.
void updateAreaOpenings(const CAreaShape& before, const CAreaShape& now, aec::ITransaction& transaction)
{
    if (before.getLevelId() == now.getLevelId() && before.getPlacement() == now.getPlacement() &&
        before.getElevationOffset() == now.getElevationOffset() &&
        before.getAreaShapeValue() == now.getAreaShapeValue() && before.getLocalBaseline() == now.getLocalBaseline())
        return;
    CItemIdSet changed{now.getId()};
    if (before.getLevelId() != now.getLevelId())
        for (const std::uint32_t id : now.getOwnedIds())
            if (auto* opening = aec::shapeCast<COpening>(transaction.getForModify(id));
                opening && opening->getOwnedIds() == CItemIdSet{now.getId()}) {
                opening->setLevelId(now.getLevelId());
                changed.insert(id);
            }
    aec::drawing::validateOpenings(changed, transaction.getAllIds() - changed, transaction);
}

} // namespace

Project::Project(std::wstring name) : m_name(std::move(name))
{
    m_styles.addKind<aec::Material>();
    m_styles.addKind<aec::Sandwich>();
    m_styles.addKind<aec::CReinforcementUnitStyle>();
    m_styles.addReinforcementUnitStyles();
    m_styles.addKind<aec::CDoorStyleDesc>();
    m_styles.addKind<aec::CWindowStyleDesc>();
    m_styles.addKind<aec::CBuildingElementStyle>();
    m_styles.addKind<aec::TextStyleDescription>();
    m_styles.addKind<aec::MarkStyleDescription>();
    m_styles.addMepKinds(m_texts);
}

Project::~Project() = default;

std::unique_ptr<aec::IModelObject> Project::createObject(std::uint64_t typeCode) const
{
    const aec::ObjectHost host{&m_styles, &m_attributes, &m_userAttributes};
    if (typeCode == aec::drawing::CAssemblyShape::c_typeCode)
        return std::make_unique<aec::drawing::CAssemblyShape>(host, &m_assemblies);
    for (const auto& row : c_classes)
        if (row.code == typeCode)
            return row.make(host);
    return nullptr;
}

void Project::connect(std::uint64_t typeCode)
{
    const auto transaction = m_scene.createTransaction();
    const aec::CObjectSet shapes(*transaction, aec::CObjectSet::Content::All, {typeCode});
    aec::drawing::connectLinearShapes(shapes, {*transaction, aec::CObjectSet::Content::Empty}, *transaction);
    m_scene.commitTransaction(nullptr, *transaction);
}

void Project::updateAfterChange(std::uint32_t changedId, aec::ITransaction& transaction)
{
    const aec::IModelObject &before = *transaction.getBaseObject(changedId), &now = *transaction.get(changedId);
    if (aec::shapeCast<CAreaShape>(&now))
        return updateAreaOpenings(*aec::shapeCast<CAreaShape>(&before), *aec::shapeCast<CAreaShape>(&now), transaction);

    const CItemIdSet changed{changedId};
    const auto differ = [](const auto& a, const auto& b) {
        const MbRect1D from = a.getVerticalExtent(), to = b.getVerticalExtent();
        return a.getLevelId() != b.getLevelId() || from.min != to.min || from.max != to.max;
    };
    const auto *shape = aec::shapeCast<CLinearShape>(&now), *oldShape = aec::shapeCast<CLinearShape>(&before);
    const auto *hole = aec::shapeCast<CHole>(&now), *oldHole = aec::shapeCast<CHole>(&before);
    const bool hasOtherSides = shape && shape->getSides() != oldShape->getSides();
    if (shape ? !hasOtherSides && !differ(*shape, *oldShape)
              : !hole || (hole->getRepresentation() == oldHole->getRepresentation() && !differ(*hole, *oldHole)))
        return;

    if (hasOtherSides || (shape && shape->getLevelId() != oldShape->getLevelId())) {
        const CItemIdSet others = transaction.getIdsByType(now.getTypeCode()) - changed;
        aec::drawing::disconnectLinearShapes({transaction, changed}, transaction);
        aec::drawing::connectLinearShapes({transaction, changed}, {transaction, others}, transaction);
    }
    const CItemIdSet openings =
        aec::filterByTypes(transaction, now.getOwnedIds() | changed, {CHole::c_typeCode}).getIds();
    const CItemIdSet walls = transaction.getIdsByType(aec::drawing::CWall::c_typeCode);
    aec::drawing::validateReanchoringHoles(openings | changed, walls, {}, transaction);
}

void Project::connectWalls()
{
    connect(aec::drawing::CWall::c_typeCode);
}

void Project::connectWallFootings()
{
    connect(aec::drawing::CWallFooting::c_typeCode);
}

bool Project::move(const CItemIdSet& ids, const MbVector3D& by)
{
    const Validator validator;
    const auto transaction = m_scene.createTransaction();
    // Walls that leave others behind are taken out of their joints, and joined anew where they come to stand.
    const auto findWalls = [&](auto isWanted) {
        CItemIdSet walls;
        for (const aec::IModelObject* object : filterByTypes(*transaction, ids, {CLinearShape::c_typeCode}))
            if (isWanted(aec::shapeCast<CLinearShape>(object)->getConnectedShapeIds()))
                walls.insert(object->getId());
        return walls;
    };
    const CItemIdSet leaving = findWalls([&](const CItemIdSet& partners) { return !ids.includes(partners); });
    aec::drawing::disconnectLinearShapes({*transaction, leaving}, *transaction);
    if (!aec::CShapesMover(validator, nullptr).move(ids, by, *transaction))
        return false;
    const CItemIdSet alone = findWalls([](const CItemIdSet& partners) { return partners.empty(); });
    for (const aec::TypeCode type : {aec::drawing::CWall::c_typeCode, aec::drawing::CWallFooting::c_typeCode}) {
        const CItemIdSet arriving = filterByTypes(*transaction, alone, {type}).getIds();
        const CItemIdSet others = transaction->getIdsByType(type) - arriving;
        if (!arriving.empty())
            aec::drawing::connectLinearShapes({*transaction, arriving}, {*transaction, others}, *transaction);
    }
    m_scene.commitTransaction(nullptr, *transaction);
    return true;
}

std::uint32_t Project::addOpening(const aec::drawing::HolePositionParam& position,
                                  const aec::CHoleParametricRepresentation& form, double elevation,
                                  const Filling& filling)
{
    const auto transaction = m_scene.createTransaction();
    auto object = createObject(filling.type);
    auto& opening = *aec::shapeCast<aec::drawing::CHole>(object.get());
    opening.setStyleId(filling.styleId);
    opening.setPlaceholderOffset(filling.offset);
    if (const auto* wall = aec::shapeCast<aec::drawing::CWall>(transaction->get(position.supportWallId)))
        opening.setLevelId(wall->getLevelId());
    opening.setElevationOffset(elevation);
    opening.setRepresentation(form);
    opening.updateBaseData(position, *transaction);
    const CItemIdSet walls = opening.getBaseData().getAllShapeIds();
    const std::uint32_t id = transaction->create(std::move(object));
    aec::drawing::validateAfterChange({id}, walls, {}, *transaction);
    m_scene.commitTransaction(nullptr, *transaction);
    return id;
}

void Project::connectAreaOpenings()
{
    const auto transaction = m_scene.createTransaction();
    aec::drawing::validateOpenings(transaction->getAllIds(), {}, *transaction);
    m_scene.commitTransaction(nullptr, *transaction);
}

void Project::findRooms()
{
    const auto transaction = m_scene.createTransaction();
    aec::drawing::updateAutomaticRoomsAfterMove(transaction->getIdsByType(aec::drawing::CRoom::c_typeCode),
                                                *transaction);
    m_scene.commitTransaction(nullptr, *transaction);
}

aec::Guid Project::makeAssembly(const std::wstring& name, const CItemIdSet& ids, const std::wstring& mark)
{
    const aec::Guid assembly = m_assemblies.add(name, mark, objects(), ids);
    const auto transaction = m_scene.createTransaction();
    for (const std::uint32_t id : ids)
        transaction->remove(id);
    m_scene.commitTransaction(nullptr, *transaction);
    return assembly;
}

GeometrySource& Project::geometry() const
{
    if (!m_geometry || m_geometryVersion != m_scene.getVersion()) {
        m_geometry.emplace(objects(), m_styles);
        m_geometryVersion = m_scene.getVersion();
    }
    return *m_geometry;
}

std::string Project::getClassName(const aec::IModelObject& object)
{
    if (const auto* hole = aec::shapeCast<aec::drawing::CHole>(&object); hole && !hole->hasPlaceholder())
        return "Opening";
    for (const auto& row : c_classes)
        if (row.code == object.getTypeCode())
            return row.name;
    return "Object";
}

aec::ProjectServices Project::getServices() const
{
    aec::ProjectServices services;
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
    exportToIfc(target, aec::createGuid());
}

void Project::exportToIfc(const boost::filesystem::path& target, const aec::Guid& seed) const
{
    const Validator validator;
    GeometrySources geometrySources(m_styles);
    NoMounter mounter;
    SeededGuids guids(seed);
    aec::CIfcExporterCreatorProvider::create()
        ->create(&m_settings, &geometrySources, &m_assemblies, &validator, this, nullptr, mounter, &guids)
        ->exportToIfc(this, target, m_settings);
}

void Project::importFromIfc(const boost::filesystem::path& source)
{
    const auto file = std::make_shared<boost::filesystem::ifstream>(source, std::ios::binary);
    file->peek(); // a folder can be opened, but not read
    if (!file->is_open() || file->bad())
        AEC_THROW(aec::InvalidArgException,
                  common::toWide(source.string() + " can't be read: " + std::strerror(errno)));
    importFromIfc(file);
}

void Project::importFromIfc(const std::shared_ptr<std::istream>& source)
{
    const Validator validator;
    NoMounter mounter;
    aec::CIfcImporterCreatorProvider::create()
        ->create(this, &validator, &m_imports, nullptr, nullptr, mounter)
        ->import(source, this);
}

} // namespace refhost
