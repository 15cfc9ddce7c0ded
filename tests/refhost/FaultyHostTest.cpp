// A host that is out of order now and then, with projects that are odd anyway. Whatever it answers, an export writes a
// valid file in which each object is whole or absent, and the log names those that are absent.
#include "base/Exceptions.h"
#include "convert/core/IfcExporterCreator.h"
#include "hostapi/IConnectorsProvider.h"
#include "hostapi/IGuidGenerator.h"
#include "hostapi/IStyleTemplateSource.h"
#include "hostapi/ITerminalMounter.h"
#include "hostapi/IfcExportSettings.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcFaceBasedSurfaceModel.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcPort.h"
#include "ifc2x3/IfcRelConnectsPortToElement.h"
#include "ifc2x3/IfcRelContainedInSpatialStructure.h"
#include "ifc2x3/IfcRelDecomposes.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "kernel/Triangulation.h"
#include "model/elements/Railing.h"
#include "model/elements/Ramp.h"
#include "model/mep/Equipment.h"
#include "model/mepstyles/Connector.h"
#include "model/reinforcement/ReinforcementUnit.h"
#include "refhost/DescribedProducts.h"
#include "refhost/IfcText.h"
#include "refhost/Network.h"
#include "refhost/RandomProject.h"
#include "refhost/WrappedStyles.h"

#include <gmock/gmock.h>

#include <cmath>
#include <regex>

using namespace aec;
using refhost::test::CRandomProject;
using refhost::test::CWrappedStyles;
using refhost::test::describeProducts;
using refhost::test::ExportedFile;
using refhost::test::exportText;

namespace {

// Says when the host fails.
class CFaults
{
public:
    // The same seed gives the same run of failures as long as the host is asked the same questions
    // in the same order.
    CFaults(unsigned seed, int rarity) : m_random(seed), m_rarity(rarity) {}

    // Throws when the host fails.
    void check()
    {
        if (!isDue())
            return;
        // About half of the failures are exceptions of the application and the others plain
        // standard ones, so an export has to cope with both.
        if (isDue(2))
            AEC_THROW(InternalErrorException, L"The host is out of order");
        throw std::runtime_error("the host has no answer");
    }
    // The test for 0 comes first, since a distribution from 1 to 0 would be invalid. With a rarity
    // of 30, one call in 30 is due on average.
    bool isDue() { return m_rarity > 0 && isDue(m_rarity); }

private:
    bool isDue(int rarity) { return std::uniform_int_distribution(1, rarity)(m_random) == 1; }

    std::mt19937 m_random;
    int m_rarity; // one call of so many fails; 0 for none
};

// Passes requests on to the sound source by way of source(), which may throw first. It names
// itself as geometry source, so that the solids of styles take the same way.
class CFaultyStyles final : public CWrappedStyles, public IStyleGeometrySource
{
public:
    CFaultyStyles(IAecStyleSource& styles, CFaults& faults) : m_styles(styles), m_faults(faults) {}

    const IStyleGeometrySource& getStyleGeometrySource() const override { return *this; }
    SPtr<const MbSolid> getStyleSolid(eStyleType type, std::uint32_t id) const override
    {
        return source().getStyleGeometrySource().getStyleSolid(type, id);
    }

private:
    IAecStyleSource& source() const override
    {
        m_faults.check();
        return m_styles;
    }

    IAecStyleSource& m_styles;
    CFaults& m_faults;
};

// What the host gives as the shape of an object. OftenNull adds null answers to the exceptions;
// Meshes withholds solids and gives a triangulation as the item.
enum class Bodies
{
    Sound,
    OftenNull,
    Meshes // where the project has solids
};

// Fails in what it is asked about single objects and styles.
class CFaultyHost final : public IProject,
                          public IShapeGeometrySource,
                          public IConnectorsProvider,
                          public IStyleTemplateSource,
                          public IGuidGenerator
{
public:
    // Keeps a reference to the faults and uses the services of the project, so both must outlive
    // the host. m_services has to stay declared before m_styles, which is built from its
    // styleSource.
    CFaultyHost(const refhost::Project& project, CFaults& faults, Bodies bodies)
        : m_services(project.getServices()),
          m_faults(faults),
          m_bodies(bodies),
          m_styles(*m_services.styleSource, faults)
    {}

    std::wstring getName() const override { return L"Faulty"; }
    ProjectServices getServices() const override
    {
        // A copy of the project's services in which four are replaced by this host or its styles;
        // the others come straight from the project.
        ProjectServices services = m_services;
        services.geometrySource = const_cast<CFaultyHost*>(this);
        services.connectorsProvider = const_cast<CFaultyHost*>(this);
        services.styleTemplateSource = const_cast<CFaultyHost*>(this);
        services.styleSource = const_cast<CFaultyStyles*>(&m_styles);
        return services;
    }
    // Counts from 1 in each host instead of drawing random numbers, so that a run can be repeated.
    Guid generate() override { return offsetGuid({}, ++m_guidCount); }

    const IShapeGeometry* findShapeGeometry(std::uint32_t id) const override
    {
        // The null is decided first; only if there is none does geometry() get its chance to
        // throw.
        return isNull() ? nullptr : wrap(geometry().findShapeGeometry(id));
    }
    const IShapeGeometry* getShapeGeometry(std::uint32_t id, MbMatrix3D& matrix) const override
    {
        return isNull() ? nullptr : wrap(geometry().getShapeGeometry(id, matrix));
    }
    std::unique_ptr<PlaceholderGeometry> getPlaceholderGeometry(std::uint32_t id, MbMatrix3D& matrix) const override
    {
        return isNull() ? nullptr : geometry().getPlaceholderGeometry(id, matrix);
    }
    std::vector<std::shared_ptr<const drawing::CReinforcementUnit>> getReinforcement(std::uint32_t id,
                                                                                     MbMatrix3D& matrix) const override
    {
        return geometry().getReinforcement(id, matrix);
    }
    const IBeamSymbolicGeometry* getBeamSymbolicGeometry(std::uint32_t id) const override
    {
        return isNull() ? nullptr : geometry().getBeamSymbolicGeometry(id);
    }
    SPtr<MbSolid> cutByRoofs(const MbSolid& solid, const CItemIdSet& roofs) const override
    {
        return isNull() ? nullptr : geometry().cutByRoofs(solid, roofs);
    }
    const IRelationsSource& getRelationsSource() const override
    {
        // Goes past geometry() and so past its check: fetching the relations between objects
        // doesn't fail.
        return m_services.geometrySource->getRelationsSource();
    }
    const ISegmentOffsetSource* getSegmentOffsetSource() const override { return nullptr; }
    std::vector<Connector> getConnectors(const IModelObject& object) const override
    {
        m_faults.check();
        return m_services.connectorsProvider->getConnectors(object);
    }
    const CStyleTemplate& getStyleTemplate(const Guid& id) const override
    {
        m_faults.check();
        return m_services.styleTemplateSource->getStyleTemplate(id);
    }

private:
    // Has a body, or only some of what bodies are asked for.
    struct Geometry final : IShapeGeometry
    {
        // Holds references to the host and the sound geometry. The faults are asked anew at each
        // question, so with OftenNull an object may have a primary solid and yet no solid.
        Geometry(const CFaultyHost& owner, const IShapeGeometry& sound) : host(owner), geometry(sound) {}

        SPtr<const MbSolid> getPrimarySolid() const override
        {
            return hasSolid() ? geometry.getPrimarySolid() : nullptr;
        }
        SPtr<const MbSolid> getSolid() const override { return hasSolid() ? geometry.getSolid() : nullptr; }
        SPtr<const MbItem> getItem() const override
        {
            // The mesh is made from the primary solid of the sound geometry, which must exist
            // here.
            if (host.m_bodies == Bodies::Meshes)
                return SPtr<const MbItem>(CalculateMesh(*geometry.getPrimarySolid()));
            return host.isNull() ? nullptr : geometry.getItem();
        }
        const GeometryInstance<CompositeGeometry>* getPart(const GeometryPartId& part) const override
        {
            return host.isNull() ? nullptr : geometry.getPart(part);
        }

        bool hasSolid() const { return host.m_bodies != Bodies::Meshes && !host.isNull(); }

        const CFaultyHost& host;
        const IShapeGeometry& geometry;
    };

    // Asks the faults only for OftenNull. In the other modes no number is drawn for it, so the run
    // of exceptions isn't shifted.
    bool isNull() const { return m_bodies == Bodies::OftenNull && m_faults.isDue(); }
    IShapeGeometrySource& geometry() const
    {
        m_faults.check();
        return *m_services.geometrySource;
    }
    const IShapeGeometry* wrap(const IShapeGeometry* sound) const
    {
        // One wrapper for each sound geometry, made at the first question. A std::map doesn't move
        // its nodes, so pointers that were handed out stay valid while others are added. Null
        // stays null.
        return sound ? &m_geometry.try_emplace(sound, *this, *sound).first->second : nullptr;
    }

    ProjectServices m_services;
    CFaults& m_faults;
    Bodies m_bodies;
    CFaultyStyles m_styles;
    std::uint32_t m_guidCount = 0;
    mutable std::map<const IShapeGeometry*, Geometry> m_geometry;
};

using Lines = std::vector<std::string>;

// Also gives what the log says.
ExportedFile exportToFile(const refhost::Project& project, unsigned seed, int rarity, Bodies bodies, Lines& lines)
{
    // Runs one export with a fresh host and log, then reads the file back. Rarity 0 with sound
    // bodies gives the undisturbed file to compare with.
    return ExportedFile(exportText([&](const boost::filesystem::path& path) {
        struct : activity::ITerminalMounter
        {
            std::optional<activity::TerminalMounting> mount(const MbCartPoint3D&) const override { return {}; }
        } mounter;
        // Stands before the export to catch its messages, which are copied out before it goes out
        // of scope.
        const refhost::test::Log log;
        CFaults faults(seed, rarity);
        CFaultyHost host(project, faults, bodies);
        const CIfcExportSettings settings;
        CIfcExporterCreatorProvider::create()
            ->create(&settings, nullptr, nullptr, nullptr, &project, nullptr, mounter, &host)
            ->exportToIfc(&host, path, settings);
        lines = log.lines;
    }));
}

// The products that stand in no other, each for an object of the model, but for the bars of reinforced ones.
std::ptrdiff_t countObjects(const ExportedFile& file)
{
    const auto& entities = file.model.getMapIfcEntities();
    return std::count_if(entities.begin(), entities.end(), [](const auto& entity) {
        const auto* element = dynamic_cast<const IfcElement*>(entity.second.get());
        // Parts hang on their owner by m_Decomposes and openings by m_VoidsElements, so neither is
        // counted here.
        return element && !element->m_ContainedInStructure.empty() && element->m_entity_enum != IFCREINFORCINGBAR;
    });
}

// How many others an entity belongs to that must belong to one.
std::size_t countOwners(const IfcPPEntity& entity)
{
    // Comes before the test for IfcElement, because an opening is an element too but belongs to
    // the one that it cuts.
    if (const auto* opening = dynamic_cast<const IfcOpeningElement*>(&entity))
        return opening->m_VoidsElements.size();
    // An element stands in a storey or in another element: the sum is 2 if both claim it and 0 if
    // it is lost.
    if (const auto* element = dynamic_cast<const IfcElement*>(&entity))
        return element->m_ContainedInStructure.size() + element->m_Decomposes.size();
    if (const auto* port = dynamic_cast<const IfcPort*>(&entity))
        return port->m_ContainedIn.size();
    if (const auto* group = dynamic_cast<const IfcGroup*>(&entity))
        return group->m_IsGroupedBy.size();
    if (const auto* body = dynamic_cast<const IfcShapeRepresentation*>(&entity))
        return body->m_OfProductRepresentation.size() + body->m_RepresentationMap.size();
    // Entities of other types need no owner and pass as if they had one.
    return 1;
}

// Of the objects of which a log says more than another one.
std::set<std::string> findIds(const Lines& log, const Lines& other)
{
    // Catches the digits, for example 17 from "(id=17)". Lines that the other log has too are
    // skipped, and several lines about one object count once.
    const std::regex pattern(R"(\(id=(\d+)\))");
    std::set<std::string> ids;
    for (const std::string& line : log)
        if (std::smatch match; !std::ranges::count(other, line) && std::regex_search(line, match, pattern))
            ids.insert(match[1]);
    return ids;
}

} // namespace

// --gtest_random_seed=N makes others.
TEST(FaultyHost, CostsOnlyTheObjectsOfWhichItFails)
{
    constexpr unsigned count = 50;
    // Each random seed has a range of its own: 0 gives projects 0 to 49 and 3 gives 150 to 199.
    const unsigned first = count * unsigned(GTEST_FLAG_GET(random_seed));
    for (unsigned seed = first; seed < first + count; ++seed) {
        const CRandomProject random(seed);
        Lines soundLog, log;
        const ExportedFile sound = exportToFile(random.project, seed, 0, Bodies::Sound, soundLog);
        const std::multiset<std::string> products = describeProducts(sound);
        for (const Bodies bodies : {Bodies::Sound, Bodies::OftenNull}) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << (bodies == Bodies::Sound ? "" : " with nulls"));
            // One question in 30 fails on average. The project is that of the sound export, so
            // differences come from the faults alone.
            const ExportedFile file = exportToFile(random.project, seed, 30, bodies, log);
            EXPECT_THAT(file.findUnsetAttributes(),
                        testing::IsSubsetOf({"IfcRelConnectsPathElements.RelatedPriorities",
                                             "IfcRelConnectsPathElements.RelatingPriorities"}));
            for (const auto& solid : file.get<IfcExtrudedAreaSolid>())
                EXPECT_GT(solid->m_Depth->m_value, 0);
            // Catches halves such as an opening without its wall or a body without a product, left
            // behind when an object was given up midway.
            for (const auto& [id, entity] : file.model.getMapIfcEntities())
                EXPECT_EQ(countOwners(*entity), 1u) << '#' << id << ' ' << entity->className();

            // Missing objects must not outnumber those newly named in the log. Fewer may be
            // missing, as an object can be mentioned and still be written.
            EXPECT_LE(countObjects(sound) - countObjects(file), std::ssize(findIds(log, soundLog)))
                << "something got lost in silence";
            // A null body may leave a product in the file that looks different, so only exceptions
            // are held to the stricter test below.
            if (bodies == Bodies::OftenNull)
                continue;
            std::vector<std::string> halves;
            // Both multisets are sorted, as set_difference needs. What remains are products that
            // the sound export doesn't have, so ones that were written differently.
            std::ranges::set_difference(describeProducts(file), products, std::back_inserter(halves));
            EXPECT_THAT(halves, testing::IsEmpty());
        }
    }
}

TEST(FaultyHost, MayHaveNothingButMeshes)
{
    refhost::Project project;
    const refhost::Network air(project, eSystemType::SupplyAir);
    air.addSegment<CAirDuct>(air.addRoute({{0, 0, 0}, {2000, 0, 0}}), refhost::Network::c_end, refhost::Network::c_end,
                             project.styles().add(CAirDuctStyleDescription(
                                 0, L"Flat", DuctSectionParameters{.section = eDuctSection::Rectangular})));
    const auto radiator = project.styles().add(CMepEquipment2Style(eMepEquipment2Category::Radiator));
    project.add<CMepEquipment2>([&](CMepEquipment2& equipment) { equipment.setStyleId(radiator); });
    Lines log;
    const ExportedFile file = exportToFile(project, 0, 0, Bodies::Meshes, log);
    // The duct and the radiator, each with a mesh as its body.
    EXPECT_EQ(countObjects(file), 2);
    EXPECT_EQ(file.get<IfcFaceBasedSurfaceModel>().size(), 2u);
}

TEST(FaultyHost, MayHaveSenselessNumbers)
{
    refhost::Project project;
    // After the loop this is the id of the second shape, the one at infinity, which the log has to
    // name.
    std::uint32_t id = 0;
    for (const double x : {0., std::numeric_limits<double>::infinity()})
        id = project.add<drawing::CIfcMeshShape>([&](drawing::CIfcMeshShape& shape) {
            shape.init(ShapeTypes::UndefinedType, L"IfcCovering", {});
            shape.setPlacement(MbPlacement3D(MbCartPoint3D(x, 0, 0)));
        });
    project.add<drawing::CRailing>([](drawing::CRailing& railing) {
        railing.setHeight(std::nan(""));
        railing.setGlobalBaseline(aecmath::LineSegment({0, 0}, {1000, 0}));
    });
    project.add<drawing::CRamp>([](drawing::CRamp& ramp) {
        ramp.setHeight(std::nan(""));
        ramp.setGlobalBaseline(aecmath::LineSegment({0, 0}, {1000, 0}));
    });
    project.add<CMepEquipment2>([&](CMepEquipment2& radiator) {
        radiator.setStyleId(project.styles().add(CMepEquipment2Style(eMepEquipment2Category::Radiator)));
        // Finite, but its square is beyond the range of a double.
        radiator.setPlacement(MbPlacement3D(MbCartPoint3D(1e300, 0, 0)));
    });
    Lines log;
    // Five objects went in and one comes out.
    EXPECT_EQ(countObjects(exportToFile(project, 0, 0, Bodies::Sound, log)), 1);
    EXPECT_THAT(log, testing::Contains("Export to IFC: IfcMeshShape (id=" + std::to_string(id) +
                                       ") can't be written: A number is not finite"));
}
