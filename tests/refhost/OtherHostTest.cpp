// A host that answers as the interfaces allow and `refhost` doesn't. What its files say is the same.
#include "convert/core/IfcExporterCreator.h"
#include "convert/core/IfcImporterCreator.h"
#include "hostapi/CompositeGeometry.h"
#include "hostapi/IGeometryModelStorage.h"
#include "hostapi/IImportTarget.h"
#include "hostapi/IShapeGeometrySource.h"
#include "hostapi/ITerminalMounter.h"
#include "ifc2x3/IfcRelationship.h"
#include "kernel/Model.h"
#include "model/activities/GabaritCalculator.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/WindowStyleDesc.h"
#include "model/reinforcement/ReinforcementUnit.h"
#include "refhost/DescribedProducts.h"
#include "refhost/IfcText.h"
#include "refhost/Measure.h"
#include "refhost/ObjectList.h"
#include "refhost/SampleHouse.h"
#include "refhost/Validator.h"
#include "refhost/WrappedStyles.h"

#include <gmock/gmock.h>

#include <deque>
#include <regex>

using namespace aec;
using refhost::Project;
using refhost::test::ExportedFile;

namespace {

// Bodies may be kept in any coordinates that a matrix leads out of.
const MbMatrix3D c_stretched({2, 0, 0}, {0.3, 0.5, 0}, {0, 0, 4}, {1000, -500, 300});

// Gives the body as it must be stored so that c_stretched brings it back to its place. The axes of
// that matrix have the determinant 2 * 0.5 * 4 = 4, so a body of volume 8 is kept as one of volume
// 2.
SPtr<const MbSolid> shrink(const SPtr<const MbSolid>& solid)
{
    // Null passes through, so lists and definitions with gaps can be run through here unchecked.
    if (!solid)
        return nullptr;
    // The source still uses its solid, so the transform goes to a duplicate.
    const SPtr<MbSolid> body = solid->Duplicate();
    body->Transform(c_stretched.Div());
    return body;
}

// Bodies in the coordinates of the model, or in stretched ones of their own where they may be, and in pieces.
class COtherBodies final : public IShapeGeometrySource
{
public:
    explicit COtherBodies(IShapeGeometrySource& bodies) : m_bodies(bodies) {}
    // The parameter is empty after the move, so the reference has to come from m_own. That works
    // because m_own is declared, and so initialised, before m_bodies.
    explicit COtherBodies(std::unique_ptr<IShapeGeometrySource> bodies) : m_own(std::move(bodies)), m_bodies(*m_own) {}

    const IShapeGeometry* findShapeGeometry(std::uint32_t id) const override
    {
        const IShapeGeometry* geometry = m_bodies.findShapeGeometry(id);
        // The wrapper is made at the first request and handed out again later. It refers to the
        // geometry of the source, which therefore has to stay alive and in place as long as this
        // object is used.
        return geometry ? &m_geometry.try_emplace({id, false}, *geometry, false).first->second : nullptr;
    }
    const IShapeGeometry* getShapeGeometry(std::uint32_t id, MbMatrix3D& matrix) const override
    {
        const IShapeGeometry* geometry = m_bodies.findShapeGeometry(id);
        // Odd ids stay in the coordinates of the model and leave the matrix as the caller set it.
        // Id 8 comes shrunk with c_stretched, id 7 as it is, so one export meets both kinds.
        if (!geometry || id % 2)
            return findShapeGeometry(id);
        matrix = c_stretched;
        // The flag in the key keeps the shrunk wrapper apart from the plain one, as both may be
        // asked for under the same id.
        return &m_geometry.try_emplace({id, true}, *geometry, true).first->second;
    }
    std::unique_ptr<PlaceholderGeometry> getPlaceholderGeometry(std::uint32_t id, MbMatrix3D& matrix) const override
    {
        auto geometry = m_bodies.getPlaceholderGeometry(id, matrix);
        if (!geometry)
            return nullptr;
        // The new matrix first undoes what shrink does and then applies the matrix of the source,
        // so c_stretched stands on the left. Swapped, the bodies would land elsewhere.
        matrix = c_stretched * matrix;
        const auto change = [](PlaceholderGeometry::Solids& solids) {
            std::ranges::transform(solids, solids.begin(), shrink);
            // A null after the real bodies, so a reader has to skip gaps. An empty list becomes a
            // list of one null.
            solids.push_back(nullptr);
        };
        std::ranges::for_each(geometry->groups, change);
        for (PlaceholderGeometry::Leaf& leaf : geometry->leaves) {
            change(leaf.body);
            change(leaf.glazing);
        }
        return geometry;
    }
    // The units come already placed in the model. The caller's matrix isn't written, so it has to
    // keep the value the caller gave it.
    std::vector<std::shared_ptr<const drawing::CReinforcementUnit>> getReinforcement(std::uint32_t id,
                                                                                     MbMatrix3D&) const override
    {
        MbMatrix3D inModel;
        auto units = m_bodies.getReinforcement(id, inModel);
        for (auto& unit : units) {
            // The units are shared and const, so the placing is done on copies. Changing them in
            // place would move the reinforcement of the source too.
            const auto copy = std::make_shared<drawing::CReinforcementUnit>(*unit);
            copy->transform(inModel);
            unit = copy;
        }
        return units;
    }
    const IBeamSymbolicGeometry* getBeamSymbolicGeometry(std::uint32_t id) const override
    {
        return m_bodies.getBeamSymbolicGeometry(id);
    }
    SPtr<MbSolid> cutByRoofs(const MbSolid& solid, const CItemIdSet& roofs) const override
    {
        return m_bodies.cutByRoofs(solid, roofs);
    }
    const IRelationsSource& getRelationsSource() const override { return m_bodies.getRelationsSource(); }
    const ISegmentOffsetSource* getSegmentOffsetSource() const override { return m_bodies.getSegmentOffsetSource(); }

private:
    // One geometry of the source, seen either in the coordinates of the model or shrunk. It owns
    // nothing of the source, only the parts it has made itself.
    struct Geometry final : IShapeGeometry
    {
        Geometry(const IShapeGeometry& ofModel, bool isInOwnCoordinates)
            : geometry(ofModel), isShrunk(isInOwnCoordinates)
        {}

        SPtr<const MbSolid> place(const SPtr<const MbSolid>& solid) const { return isShrunk ? shrink(solid) : solid; }
        SPtr<const MbSolid> getPrimarySolid() const override { return place(geometry.getPrimarySolid()); }
        // In its own coordinates the geometry has no such solid, so a caller must manage with the
        // primary solid, the item or the parts.
        SPtr<const MbSolid> getSolid() const override { return isShrunk ? nullptr : geometry.getSolid(); }
        SPtr<const MbItem> getItem() const override
        {
            const SPtr<MbModel> model = new MbModel;
            // The primary solid is already shrunk where it has to be, so the pieces need no
            // further change. It must exist. A body of two separate lumps gives a model of two
            // groups with one solid in each, so a reader has to go down two levels.
            for (const SPtr<MbSolid>& piece : DetachParts(*getPrimarySolid())) {
                const SPtr<MbModel> group = new MbModel;
                group->AddItem(piece);
                model->AddItem(group);
            }
            return model;
        }
        // Of bodies that their places stretch to what they are.
        const CompositeInstance* getPart(const GeometryPartId& id) const override
        {
            const CompositeInstance* part = geometry.getPart(id);
            if (!part)
                return nullptr;
            // The matrix of the part stays as it was, since the stretching is undone inside, at
            // the solids. That is why isShrunk isn't asked here. Another call for the same part
            // adds another copy.
            return &parts.emplace_back(std::make_shared<CompositeGeometry>(stretch(*part->m_pDefinition)),
                                       part->matrix);
        }
        // Takes the part by value, so the definition that the source shares isn't touched. Goes
        // down through the inner parts to any depth.
        static CompositeGeometry stretch(CompositeGeometry part)
        {
            // A solid under matrix M becomes the shrunk solid under c_stretched * M, which is the
            // same body in the same place. The definition keeps its id.
            for (auto& solid : part.solids)
                solid = GeometryInstance<SolidDefinition>(
                    std::make_shared<SolidDefinition>(shrink(solid.m_pDefinition->solid), solid.m_pDefinition->id),
                    c_stretched * solid.matrix);
            // A solid whose definition is made with no body, which a reader has to pass over.
            part.solids.emplace_back(std::make_shared<SolidDefinition>());
            // Inner parts keep their matrices, because the change is complete within their
            // definitions.
            for (auto& inner : part.parts)
                inner =
                    CompositeInstance(std::make_shared<CompositeGeometry>(stretch(*inner.m_pDefinition)), inner.matrix);
            return part;
        }

        const IShapeGeometry& geometry;
        const bool isShrunk;
        // A deque, because getPart gives out pointers to its elements and adding at the end
        // doesn't move them. In a vector the earlier pointers would dangle once it grew.
        mutable std::deque<CompositeInstance> parts;
    };

    // Null when the source is borrowed. Must stay above m_bodies, which may refer to what it
    // holds.
    std::unique_ptr<IShapeGeometrySource> m_own;
    IShapeGeometrySource& m_bodies;
    // Filled by const lookups, hence mutable. Map nodes don't move when others are added, so the
    // pointers given out last as long as this object.
    mutable std::map<std::pair<std::uint32_t, bool>, Geometry> m_geometry;
};

// The next id is the highest one plus one, and stays so until the new styles are there.
template <class Style>
struct Counting final : IStyles<Style>
{
    Style getStyle(std::uint32_t id) const override { return styles->getStyle(id); }
    std::map<std::uint32_t, Style> getStyles() const override { return styles->getStyles(); }
    void addStyles(const std::map<std::uint32_t, Style>& added) override { styles->addStyles(added); }
    std::uint32_t takeNextId() override
    {
        const auto known = getStyles();
        // The map is sorted, so its last key is the highest: 1, 2 and 7 give 8. Asking twice
        // before addStyles gives 8 twice, so whoever adds several styles at once has to count on
        // from there.
        return known.empty() ? 2 : known.rbegin()->first + 1;
    }

    // Not owned. Set by getStylesOf before the object is handed out, and needed by every method
    // above.
    IStyles<Style>* styles = nullptr;
};

// Passes styles on to the project's own source, but with other ids for new ones, and stores models
// one group deeper than they were given.
class COtherStyles final : public refhost::test::CWrappedStyles, public IGeometryModelStorage
{
public:
    explicit COtherStyles(refhost::StyleSource& styles) : m_styles(styles) {}

    const IGeometryModelStorage& getModelStorage() const override { return *this; }
    SPtr<const MbModel> getModel(const Guid& id) const override { return m_styles.modelStorage().getModel(id); }
    Guid addModel(const SPtr<const MbModel>& model) override
    {
        // The model read back by its id is this group, not the one that was passed in, so a reader
        // must look for the bodies inside. The duplicate keeps the stored model apart from the
        // caller's.
        const SPtr<MbModel> group = new MbModel;
        group->AddItem(model->Duplicate());
        return m_styles.modelStorage().addModel(group);
    }

private:
    IAecStyleSource& source() const override { return m_styles; }
    IAnyStyles& getStylesOf(const std::type_info& type) const override
    {
        // The qualified name calls the base version; a plain call would come back here without
        // end. Types that have no Counting below get this list as it is.
        IAnyStyles* styles = &CWrappedStyles::getStylesOf(type);
        const auto count = [&]<class Style>(Counting<Style>& counting) {
            if (type != typeid(Style))
                return;
            // The order matters: the list of the base is stored first, then replaced as the
            // result. The other way round the counter would refer to itself. The cast relies on
            // the type check above it.
            counting.styles = static_cast<IStyles<Style>*>(styles);
            styles = &counting;
        };
        // Tries the kinds one after another. They are all different types, so at most one of them
        // matches.
        std::apply([&](auto&... kinds) { (count(kinds), ...); }, m_kinds);
        return *styles;
    }

    refhost::StyleSource& m_styles;
    // Mutable, as the const getStylesOf sets their pointers and returns references to them.
    mutable std::tuple<Counting<Material>, Counting<Sandwich>, Counting<CDoorStyleDesc>, Counting<CWindowStyleDesc>,
                       Counting<CPlumbingFixtureStyle>, Counting<CMepEquipment2Style>, Counting<CAirEquipmentStyle>,
                       Counting<CMepSystemStyleDescription>>
        m_kinds;
};

// Plays the roles that the exporter and the importer ask of a host, around a project that holds
// the data. What is imported ends up in that project, so this object can be gone afterwards.
class COtherHost final : public IProject,
                         public IModelObjectFactory,
                         public IShapeGeometrySourceFactory,
                         public IImportResultSink,
                         public IGuidGenerator,
                         public activity::ITerminalMounter
{
public:
    explicit COtherHost(Project& project) : m_project(project), m_bodies(project.geometry()), m_styles(project.styles())
    {}

    std::string exportText()
    {
        return refhost::test::exportText([&](const boost::filesystem::path& path) {
            // Settings and assemblies are the project's own, so differences in the file can come
            // only from how this host answers.
            const CIfcExportSettings& settings = m_project.settings();
            CIfcExporterCreatorProvider::create()
                ->create(&settings, this, &m_project.assemblies(), nullptr, this, nullptr, *this, this)
                ->exportToIfc(this, path, settings);
        });
    }
    void importText(const std::string& text)
    {
        const auto stream = std::make_shared<std::istringstream>(text);
        // With eofbit among the exceptions, merely reaching the end of the text throws. Reading
        // until the stream fails isn't enough here; the reader has to be ready for the exception.
        stream->exceptions(std::ios::failbit | std::ios::badbit | std::ios::eofbit);
        const refhost::Validator validator;
        CIfcImporterCreatorProvider::create()
            ->create(this, &validator, this, nullptr, nullptr, *this)
            ->import(stream, this);
    }

private:
    std::wstring getName() const override { return m_project.getName(); }
    ProjectServices getServices() const override
    {
        // The other services stay the project's. The style source and the model storage are the
        // same object, so they have to be replaced together.
        ProjectServices services = m_project.getServices();
        services.geometrySource = &m_bodies;
        services.styleSource = &m_styles;
        services.geometryModelStorage = &m_styles;
        return services;
    }
    // New objects are as the user made the last ones.
    std::unique_ptr<IModelObject> createObject(std::uint64_t typeCode) const override
    {
        auto object = m_project.createObject(typeCode);
        // Values left over from earlier work. Where the file says nothing of, say, a rebar mark,
        // the importer has to clear it, or the object keeps B-1 and can differ from the one the
        // plain host made.
        if (object)
            object->setAttributes({{eAttribute::WallReinforcementStyleId, 2},
                                   {eAttribute::ColumnReinforcementStyleId, 2},
                                   {eAttribute::BeamReinforcementStyleId, 2},
                                   {eAttribute::WindowReinforcementStyleId, 2},
                                   {eAttribute::WindowFirstPlaceholderFlag, true},
                                   {eAttribute::WindowSecondPlaceholderFlag, true},
                                   {eAttribute::RebarElevation, 250.},
                                   {eAttribute::RebarMark, L"B-1"}});
        return object;
    }
    std::unique_ptr<IShapeGeometrySource> createSource(const IObjectProvider& objects, const CItemIdSet&,
                                                       ICancelable&) const override
    {
        // The new source has no other owner, so COtherBodies takes it over. It works on the
        // objects passed in, which needn't be those of the project yet.
        return std::make_unique<COtherBodies>(std::make_unique<refhost::GeometrySource>(objects, m_project.styles()));
    }
    void accept(ITransaction& target) override { m_project.scene().commitTransaction(nullptr, target); }
    Guid generate() override { return createGuid(); }
    // No mounting at any point, an answer that callers have to accept.
    std::optional<activity::TerminalMounting> mount(const MbCartPoint3D&) const override { return {}; }

    Project& m_project;
    mutable COtherBodies m_bodies;
    mutable COtherStyles m_styles;
};

// The number of pieces may differ.
void expectSameProducts(const ExportedFile& file, const ExportedFile& expected)
{
    // Turns a file into a sorted bag of lines, in which equal products count as often as they
    // occur.
    const auto describe = [](const ExportedFile& one) {
        std::multiset<std::string> products;
        // "Body 3 in 2 colours" and "Body 1 in 2 colours" both become "Body", so the number of
        // colours isn't compared either.
        for (const std::string& product : refhost::test::describeProducts(one))
            products.insert(std::regex_replace(product, std::regex("Body \\d+ in \\d+ colours"), "Body"));
        // Relationships go in by class name alone. That finds one too many or too few of a class,
        // but not what they connect.
        for (const auto& [id, entity] : one.model.getMapIfcEntities())
            if (dynamic_cast<const IfcRelationship*>(entity.get()))
                products.insert(entity->className());
        return products;
    };
    std::vector<std::string> different;
    // Needs both sides sorted, which a multiset is. A line found three times in one file and twice
    // in the other is left once, so the failure message shows just the lines without a partner.
    std::ranges::set_symmetric_difference(describe(file), describe(expected), std::back_inserter(different));
    EXPECT_THAT(different, testing::IsEmpty());
}

void expectSameShapes(const Project& project, const Project& expected)
{
    const CItemIdSet ids = project.objects().getAllIds(), expectedIds = expected.objects().getAllIds();
    // Has to stop the function, since the loop checks the end of one set and steps through both.
    ASSERT_EQ(ids.size(), expectedIds.size());
    // Objects are paired by their position among the ids, as the ids themselves may differ. Both
    // projects must therefore have got their objects in the same order.
    for (auto id = ids.begin(), other = expectedIds.begin(); id != ids.end(); ++id, ++other) {
        const IModelObject &object = *project.objects().get(*id), &model = *expected.objects().get(*other);
        SCOPED_TRACE(Project::getClassName(model) + ' ' + std::to_string(*other));
        EXPECT_EQ(object.getTypeCode(), model.getTypeCode());
        const MbCube box = calculateGabarit(model, expected.objects());
        refhost::test::expectBox(calculateGabarit(object, project.objects()), box.pmin, box.pmax, 0.1);
        const double volume = getVolume(expected, model);
        // Allows 0.3 percent: a volume of 2 may be off by 0.006. For a volume of zero the
        // tolerance is zero too.
        EXPECT_NEAR(getVolume(project, object), volume, 0.003 * volume);
    }
}

} // namespace

TEST(OtherHost, HasTheSameFiles)
{
    Project house(L"House");
    refhost::buildSampleHouse(house);
    // The same house, written once by the plain host and once by the other one.
    const ExportedFile file(house), other(COtherHost(house).exportText());
    expectSameProducts(other, file);

    Project expected, project, copy;
    refhost::test::importText(expected, file.text);
    // Both files are read by the plain host, so a difference here comes from the export.
    refhost::test::importText(project, other.text);
    expectSameShapes(project, expected);
    // Now the other host reads the plain file, so a difference comes from the import.
    COtherHost(copy).importText(file.text);
    expectSameShapes(copy, expected);
    // The plain host writes both projects out again, which also compares products and
    // relationships that boxes and volumes don't show.
    expectSameProducts(ExportedFile(copy), ExportedFile(expected));
}
