/*
 * Turns elements of a project into assemblies, places instances of these and checks what comes
 * out, for the most part in the exported IFC text. To compare geometry, such a text is read back
 * into products with body and place, and each body is reduced to its box and its centre of volume.
 * Making an assembly takes the content out of the project, so whatever serves as the original is
 * exported or measured before that.
 */
#include "aecmath/Solids.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/elements/IfcMeshShapeGeometryImporter.h"
#include "ifc2x3/IfcDoorStyle.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcElementType.h"
#include "ifc2x3/IfcRelContainedInSpatialStructure.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcSpatialStructureElement.h"
#include "ifc2x3/IfcSystem.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Sweep.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/mep/FlowSegment.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/RebarBaselineData.h"
#include "model/reinforcement/RebarGeometrySource.h"
#include "refhost/ExportedFile.h"
#include "refhost/Measure.h"
#include "refhost/Network.h"
#include "refhost/SampleHouse.h"

#include <gmock/gmock.h>

#include <numbers>

using namespace refhost::test;
namespace ShapeTypes = aec::ShapeTypes;
using aec::drawing::CAssemblyShape;
using aec::drawing::CLevel;
using aec::drawing::CWall;
using refhost::Project;

namespace {

// A product that an exported file places in the building, as an import reads its body.
struct PlacedProduct
{
    std::shared_ptr<IfcProduct> product;
    SPtr<const MbModel> body;
    // Leads from the coordinates of the body to those of the whole building.
    MbMatrix3D place;
};

class PlacedProducts
{
public:
    explicit PlacedProducts(const std::string& text)
    {
        IfcPPReaderSTEP().readStreamData(text, *m_model);
        // The link from an element to its storey is an inverse attribute, which is empty until
        // this call. getStorey depends on it.
        m_model->resolveInverseAttributes();
        const aec::CIfcImportContext context(m_model, m_host);
        // Ends with the constructor. The bodies live on through the counted pointers in the list.
        refhost::ModelStorage bodies;
        aec::CIfcBuildingElementModelImporter modelImporter(context, bodies);
        const aec::CIfcMeshShapeGeometryImporter importer(context, modelImporter);
        // The order of this map becomes the order of the list, and the comparison of instances
        // with their originals goes by index.
        for (const auto& [id, entity] : m_model->getMapIfcEntities()) {
            const auto product = std::dynamic_pointer_cast<IfcProduct>(entity);
            // Storeys and the like have no body, so there is nothing to compare.
            if (product && product->m_Representation)
                all.push_back({product, bodies.getModel(importer.importGeometry(product).modelId),
                               context.getPlacementImporter().getGlobalPlacement(*product).GetMatrixFrom()});
        }
    }

    template <class Entity>
    auto count() const
    {
        const auto& entities = m_model->getMapIfcEntities();
        return std::count_if(entities.begin(), entities.end(),
                             [](const auto& entity) { return dynamic_cast<const Entity*>(entity.second.get()); });
    }

    std::vector<PlacedProduct> all;

private:
    std::shared_ptr<IfcPPModel> m_model = std::make_shared<IfcPPModel>();
    Project m_host;
};

// The middle tells a body from its mirror image.
struct Look
{
    MbCube box;
    MbCartPoint3D middle;

    Look(const MbModel& body, const MbMatrix3D& place)
    {
        // The box is taken in the building's coordinates right away, while the middle is found in
        // those of the body and moved afterwards.
        body.AddYourGabaritMtr(box, place);
        MbVector3D sum;
        double volume = 0;
        for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(body)) {
            // Weighs each centre with its volume. Two solids with volumes 1 and 3, whose centres
            // lie at x = 0 and x = 4, give 12 / 4 = 3.
            sum += (solid->GetCentre() - MbCartPoint3D()) * solid->GetVolume();
            volume += solid->GetVolume();
        }
        // A body without solids keeps the origin as its middle, which also avoids a division by
        // zero. Two such bodies are told apart by their boxes alone.
        if (volume > 0)
            middle = (MbCartPoint3D() + sum * (1 / volume)) * place;
    }
    friend bool operator==(const Look& a, const Look& b)
    {
        // Writing numbers as text and going back through an inverse matrix costs some digits.
        constexpr double accuracy = 0.01;
        return a.box.pmin.IsSame(b.box.pmin, accuracy) && a.box.pmax.IsSame(b.box.pmax, accuracy) &&
               a.middle.IsSame(b.middle, accuracy);
    }
    // Lets a failed comparison show both boxes and middles in the test's output.
    friend std::ostream& operator<<(std::ostream& out, const Look& look)
    {
        for (const MbCartPoint3D& p : {look.box.pmin, look.box.pmax, look.middle})
            out << "(" << p.x << ", " << p.y << ", " << p.z << ") ";
        return out;
    }
};

// Nothing for what stands in another element, such as an opening, and for rooms.
std::wstring getStorey(const IfcProduct& product)
{
    // A room is no IfcElement, so the cast gives null. An opening passes the cast but has no
    // relation to a storey.
    const auto* element = dynamic_cast<const IfcElement*>(&product);
    const auto relation = element ? element->m_ContainedInStructure.first() : nullptr;
    return relation ? textOf(relation->m_RelatingStructure->m_Name) : std::wstring();
}

// All that assemblies may hold.
constexpr const aec::ShapeType* c_kinds[] = {
    &ShapeTypes::Wall,
    &ShapeTypes::Door,
    &ShapeTypes::Window,
    &ShapeTypes::Floor,
    &ShapeTypes::Opening,
    &ShapeTypes::Roof,
    &ShapeTypes::Room,
    &ShapeTypes::Column,
    &ShapeTypes::Beam,
    &ShapeTypes::Plate,
    &ShapeTypes::Stairway,
    &ShapeTypes::Ramp,
    &ShapeTypes::Railing,
    &ShapeTypes::RailingByObject,
    &ShapeTypes::SingleFooting,
    &ShapeTypes::WallFooting,
    &ShapeTypes::Rebar,
    &ShapeTypes::BuildingElementShape,
    &ShapeTypes::IfcMeshShape,
    &ShapeTypes::AssemblyShape,
    &ShapeTypes::MepPipe,
    &ShapeTypes::AirDuct,
    &ShapeTypes::PipeComponent,
    &ShapeTypes::AirComponent,
    &ShapeTypes::PipeAccessory,
    &ShapeTypes::AirAccessory,
    &ShapeTypes::MepEquipment2,
    &ShapeTypes::AirEquipment,
    &ShapeTypes::LightFixture,
    &ShapeTypes::PlumbingFixture,
    &ShapeTypes::WiringAccessory,
    &ShapeTypes::DistributionBoard,
    &ShapeTypes::LineElectricalCircuit,
};

// The sample house has nearly every kind of element. What it hasn't are a bar that lies by itself and an element that
// an import left as it came.
void addHouse(Project& project)
{
    // Has to come first, because both additions stand on a level of this house.
    buildSampleHouse(project);
    const std::uint32_t ground = *project.objects().getIdsByType(CLevel::c_typeCode).begin();
    project.add<aec::drawing::CRebar>([&](aec::drawing::CRebar& bar) {
        bar.setLevelId(ground);
        bar.setStyleId(aec::eStyleType::eReinforcementUnitStyle,
                       project.styles().getReinforcementUnitStyleId(12, 1, 1));
        aec::CRebarBaselineData way;
        // The bar rises by 500 over its length of 3000, so it isn't parallel to any axis.
        way.append({{{0, 0, 0}, 0}, {{3000, 0, 500}, 0}});
        aec::CRebarGeometrySource(*project.getServices().rebarGeometryProvider, way).applyTo(bar);
    });
    // An L, which isn't symmetric. Its centre lies at (125, 75) and the middle of its box at (150,
    // 100). Mirrored within the same box along x, the centre would be at 175, and so the mistake
    // shows.
    const MbCartPoint corners[] = {{0, 0}, {300, 0}, {300, 100}, {100, 100}, {100, 200}, {0, 200}};
    const SPtr<MbModel> model = new MbModel;
    model->AddItem(ExtrusionSolid({MbPlacement3D(), MbContour::Polyline(corners, true)}, {0, 0, 1}, {50, 0}));
    // The shape refers to its body by id, so the body has to be in the storage first.
    const aec::Guid modelId = project.styles().modelStorage().addModel(model);
    project.add<aec::drawing::CIfcMeshShape>([&](aec::drawing::CIfcMeshShape& shape) {
        shape.init({}, L"IfcCovering", {});
        shape.setModelId(modelId);
        shape.setLevelId(ground);
        // The shape lies askew, so each part of a rotation matters. The two directions are at
        // right angles, as they must be: 1 * 2 + 1 * 0 + 2 * -1 = 0.
        shape.setPlacement(MbPlacement3D(MbCartPoint3D(1000, 2000, 300), MbVector3D(1, 1, 2), MbVector3D(2, 0, -1)));
    });
}

// The elevation is added to the heights of level and placement. The assembly needn't exist; one of
// the tests below relies on that.
std::uint32_t addInstance(Project& project, const aec::Guid& assembly, std::uint32_t level, const MbPlacement3D& place,
                          double elevation = 0)
{
    return project.add<CAssemblyShape>([&](CAssemblyShape& instance) {
        instance.setAssemblyId(assembly);
        instance.setLevelId(level);
        instance.setPlacement(place);
        instance.setElevationOffset(elevation);
    });
}

} // namespace

// Whatever an assembly holds stands where its instance puts it.
TEST(Assemblies, PutEverythingInItsPlace)
{
    Project house(L"House");
    addHouse(house);
    // Keeps the test honest: a kind that the house lacks would otherwise pass without having been
    // looked at.
    for (const aec::ShapeType* kind : c_kinds)
        EXPECT_FALSE(house.objects().getIdsByType(kind->code).empty()) << kind->code;
    // Has to be exported here, while the elements still stand in the project by themselves.
    const PlacedProducts definition(exportText(house));

    const CItemIdSet levels = house.objects().getIdsByType(CLevel::c_typeCode);
    CItemIdSet content = house.objects().getAllIds();
    // The levels stay in the project, since the instances need them to stand on.
    content -= levels;
    const aec::Guid assembly = house.makeAssembly(L"House", content);
    constexpr double storey = 3000, offset = 150, angle = std::numbers::pi / 6;
    MbPlacement3D turned(MbCartPoint3D(30000, 5000, 0));
    turned.Rotate(MbAxis3D(turned.GetOrigin(), MbVector3D::zAxis), angle);
    // With x reversed and y and z kept, the axes are left-handed, which makes this a mirror image.
    // The turn that follows keeps it one.
    MbPlacement3D mirrored(MbMatrix3D({-1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {70000, -4000, 100}));
    mirrored.Rotate(MbAxis3D(mirrored.GetOrigin(), MbVector3D::zAxis), angle);
    const struct
    {
        const char* name;
        std::uint32_t level;
        MbPlacement3D place;
        // What level and elevation offset together add to the placement.
        double height;
    } instances[] = {
        {"straight", *levels.begin(), {}, 0},
        {"turned", *levels.begin(), turned, offset},
        {"mirrored", *std::next(levels.begin()), mirrored, storey},
    };
    // The turned instance gets its height by the offset. The mirrored one has it from standing on
    // the next level and so gets none here.
    for (const auto& instance : instances)
        addInstance(house, assembly, instance.level, instance.place, instance.height == offset ? offset : 0);

    const ExportedFile file(house);
    const PlacedProducts placed(file.text);
    const std::size_t count = definition.all.size();
    // An export that lost most of the house would otherwise agree with itself.
    ASSERT_GT(count, 100u);
    // The originals have left the project, so the file has the three instances and nothing else
    // with a body.
    ASSERT_EQ(placed.all.size(), std::size(instances) * count);
    // Types and systems are shared: three instances bring no more of them than the house alone.
    EXPECT_EQ(placed.count<IfcElementType>(), definition.count<IfcElementType>());
    EXPECT_EQ(placed.count<IfcSystem>(), definition.count<IfcSystem>());
    for (std::size_t i = 0; i < placed.all.size(); ++i) {
        // The products come instance by instance, each time in the order of the original. With 120
        // products for each, number 250 would be product 10 of the third instance.
        const auto& instance = instances[i / count];
        const PlacedProduct &original = definition.all[i % count], &copy = placed.all[i];
        MbMatrix3D matrix = instance.place.GetMatrixFrom();
        // Lifts along the vertical of the building, after the placement has done its turning.
        matrix.Move({0, 0, instance.height});
        SCOPED_TRACE(std::string(instance.name) + " " + copy.product->className());
        EXPECT_EQ(textOf(copy.product->m_Name), textOf(original.product->m_Name));
        // Div gives the inverse, so this takes the copy back to where the original stood. One
        // expected look then serves all instances, turned or mirrored.
        EXPECT_EQ(Look(*copy.body, copy.place * matrix.Div()), Look(*original.body, original.place));
        const std::wstring storey = house.get<CLevel>(instance.level).getName();
        // Parts belong to the storey of their instance and not to the one they had before. Those
        // that had none still have none.
        EXPECT_EQ(getStorey(*copy.product), getStorey(*original.product).empty() ? L"" : storey);
    }
}

// Neither an empty level below nor the lack of any level lifts what is put back where it was.
TEST(Assemblies, CountHeightsFromTheLowestLevelInUse)
{
    for (const bool isWall : {true, false}) {
        Project project;
        const std::uint32_t cellar = project.add<CLevel>([](CLevel&level) { level.setElevation(-3000); }),
                            upper = project.add<CLevel>([](CLevel&level) { level.setElevation(3000); });
        // The empty cellar goes into the assembly with the wall. If heights were counted from its
        // -3000, the wall would be 6000 above the base and end at 3000 + 6000 = 9000 instead of
        // 3000.
        CItemIdSet content{cellar};
        if (isWall) {
            content.insert(project.add<CWall>([&](CWall& wall) {
                wall.setLevelId(upper);
                wall.setGlobalBaseline(aecmath::LineSegment({0, 0}, {3000, 0}));
            }));
        } else {
            const refhost::Network water(project, aec::eSystemType::ColdWater);
            // The pipe has its height of 3500 from the route and no level at all. Simply adding
            // the level of the instance would put it at 6500.
            const std::uint32_t route = water.addRoute({{0, 0, 3500}, {3000, 0, 3500}});
            content = {route, water.addSegment<aec::CMepPipe>(route)};
        }
        const PlacedProducts before(exportText(project));
        addInstance(project, project.makeAssembly(L"Part", content), upper, {});
        const PlacedProducts after(exportText(project));
        // Stops before the first elements are read. In the second round the route is in the
        // content too, but only the pipe has a body in the file.
        ASSERT_TRUE(before.all.size() == 1 && after.all.size() == 1);
        EXPECT_EQ(Look(*after.all[0].body, after.all[0].place), Look(*before.all[0].body, before.all[0].place));
    }
}

// Seen in a mirror, a door that has its hinges on the right has them on the left.
TEST(Assemblies, ExchangeTheHandsOfDoorsInAMirror)
{
    Project project;
    const std::uint32_t level = project.add<CLevel>([](CLevel&) {});
    const std::uint32_t wall = project.add<CWall>([&](CWall& part) {
        part.setLevelId(level);
        part.setGlobalBaseline(aecmath::LineSegment({0, 0}, {3000, 0}));
    });
    aec::CDoorStyleDesc style;
    style.setLeafs({{.kind = aec::eDoorLeafKind::Swinging}});
    const std::uint32_t door =
        project.addOpening({.point = {1500, 0, 0}, .supportWallId = wall}, {{.height = 2100, .width = 900}}, 0,
                           {aec::drawing::CDoor::c_typeCode, project.styles().add(style)});
    const aec::Guid assembly = project.makeAssembly(L"Cabin", {wall, door});
    addInstance(project, assembly, level, {});
    // Only y is reversed, so this is the one mirror image among the three. The shift by 9000 keeps
    // it away from the others.
    addInstance(project, assembly, level, MbPlacement3D(MbMatrix3D({1, 0, 0}, {0, -1, 0}, {0, 0, 1}, {0, 9000, 0})));
    addInstance(project, assembly, level, MbPlacement3D(MbCartPoint3D(0, 5000, 0)));

    const ExportedFile file(project);
    const auto types = file.get<IfcDoorStyle>();
    // The two instances that aren't mirrored share a style, so three doors need two.
    ASSERT_EQ(types.size(), 2u);
    EXPECT_EQ(types[0]->m_OperationType, IfcDoorStyleOperationEnum::SINGLE_SWING_RIGHT);
    EXPECT_EQ(types[1]->m_OperationType, IfcDoorStyleOperationEnum::SINGLE_SWING_LEFT);
}

// What stays is whole without the parts that go.
TEST(Assemblies, TakeWallsOutOfTheirJoints)
{
    Project project;
    const std::uint32_t level = project.add<CLevel>([](CLevel&) {});
    const auto addWall = [&](const MbCartPoint& from, const MbCartPoint& to) {
        return project.add<CWall>([&](CWall& wall) {
            wall.setLevelId(level);
            wall.setThickness(200);
            wall.setGlobalBaseline(aecmath::LineSegment(from, to));
        });
    };
    // The walls meet at (3000, 0), and the test follows what becomes of that corner.
    const std::uint32_t goes = addWall({0, 0}, {3000, 0}), stays = addWall({3000, 0}, {3000, 4000});
    const auto getFaceLength = [&] {
        // The baseline measures 4000. Any other length of the face comes from the joint.
        return aec::shapeCast<CWall>(project.objects().get(stays))->getSides().getLeftCurve()->GetMetricLength();
    };
    project.connectWalls();
    // Without a joint to begin with, the check for 4000 further down would prove nothing.
    EXPECT_NE(getFaceLength(), 4000);
    const std::uint32_t window =
        project.addOpening({.point = {3000, 2000, 0}, .supportWallId = stays}, {{.height = 1000, .width = 900}}, 900);
    const std::uint32_t other =
        project.addOpening({.point = {1500, 0, 0}, .supportWallId = goes}, {{.height = 1000, .width = 900}}, 900);
    const auto getSize = [&](std::uint32_t id) {
        const MbCube box = calculateGabarit(*project.objects().get(id), project.objects());
        // A difference of corners, so the sizes of a wall and of its copy elsewhere can be
        // compared.
        return box.pmax - box.pmin;
    };
    const MbVector3D size = getSize(goes);
    // The outer side reaches half the thickness beyond the corner: 3000 + 200 / 2.
    EXPECT_NEAR(size.x, 3100, 1e-6); // a mitre
    // The window is named here, but its wall isn't. It stays with the wall, as the owned ids show.
    const aec::Guid wing = project.makeAssembly(L"Wing", {goes, window});
    EXPECT_EQ(getFaceLength(), 4000);
    EXPECT_EQ(project.objects().get(stays)->getOwnedIds(), CItemIdSet({window}));

    EXPECT_TRUE(project.move({stays}, {500, 0, 0}));

    // What goes has its own openings, also those that nobody named.
    EXPECT_EQ(project.objects().get(other), nullptr);
    // The part in the assembly keeps the mitre it had in the joint; only the wall that stays gets
    // its square end back.
    EXPECT_EQ(getSize(addInstance(project, wing, level, MbPlacement3D(MbCartPoint3D(0, -9000, 0)))), size);
    // One is the window in the wall that stays, the other the opening that went along with its
    // wall.
    EXPECT_EQ(ExportedFile(project).get<IfcRelVoidsElement>().size(), 2u);
}

// An instance has name, mark and extents from its assembly, as long as that is there.
TEST(Assemblies, GiveTheirInstancesNameMarkAndExtents)
{
    Project project;
    const std::uint32_t level = project.add<CLevel>([](CLevel& storey) { storey.setElevation(3000); });
    const std::uint32_t wall = project.add<CWall>([&](CWall& part) {
        part.setLevelId(level);
        part.setThickness(200);
        part.setHeight(2500);
        part.setGlobalBaseline(aecmath::LineSegment({1000, 0}, {5000, 0}));
    });
    const aec::Guid assembly = project.makeAssembly(L"Screen", {wall}, L"A-1");
    EXPECT_FALSE(project.objects().get(wall));

    const std::uint32_t id = addInstance(project, assembly, level, MbPlacement3D(MbCartPoint3D(0, 0, 100)), 50);
    // The changes are made to a clone, so the instance in the project remains as it was for the
    // comparisons at the end.
    const std::unique_ptr<aec::IModelObject> copy = project.objects().get(id)->clone();
    auto& instance = *aec::shapeCast<CAssemblyShape>(copy.get());
    instance.setInsertPointPlacement(1); // the middle
    const MbCube box = calculateGabarit(instance, project.objects());
    // The wall is 4000 long, 200 thick and 2500 high, and with the insert point in the middle it
    // extends 2000 and 100 to either side. Its bottom is at 3000 for the level + 100 for the
    // placement + 50 for the offset = 3150, its top at 5650.
    expectBox(box, {-2000, -100, 3150}, {2000, 100, 5650});
    EXPECT_EQ(instance.getAssemblyName(), L"Screen");
    EXPECT_EQ(instance.getMark(), L"A-1");
    EXPECT_TRUE(instance.isUpright());

    // The mark can't be changed here, and a change that tries to leaves everything as it was.
    EXPECT_THROW(instance.setMark(L"B"), std::runtime_error);
    EXPECT_THROW(instance.setAttributes(
                     {{aec::eAttribute::AssemblyShapeMark, L"B"}, {aec::eAttribute::AssemblyShapeElevation, 0.}}),
                 std::runtime_error);
    // The elevation was in the same refused call and didn't become 0.
    EXPECT_EQ(instance.getElevationOffset(), 50);

    // The id in braces is the form in which the attribute is understood.
    instance.setAttributes({{aec::eAttribute::AssemblyShapeAssemblyId, L"{" + guidToWString(assembly) + L"}"}});
    EXPECT_TRUE(instance.isEqual(*instance.clone()));
    EXPECT_EQ(instance.getResolvedAssemblyId(), assembly);
    // The name of the assembly doesn't serve as its id. The instance then has no assembly, and
    // with it go mark, extents and the likeness to the other instance.
    instance.setAttributes({{aec::eAttribute::AssemblyShapeAssemblyId, L"Screen"}});
    EXPECT_TRUE(instance.isEmpty());
    EXPECT_EQ(instance.getMark(), L"");
    EXPECT_FALSE(instance.isSameType(*project.objects().get(id)));
    EXPECT_TRUE(calculateGabarit(instance, project.objects()).IsEmpty());

    instance.setAttributes(project.objects().get(id)->getAttributes()); // all of another instance, as hosts store them
    EXPECT_TRUE(instance.isEqual(*project.objects().get(id)));
}

// In another one, too.
TEST(Assemblies, AreLeftOutWhenTheyAreGone)
{
    Project project;
    const std::uint32_t level = project.add<CLevel>([](CLevel&) {});
    // No assembly has been made with this id, nor with the one in the next line.
    const std::uint32_t gone = addInstance(project, aec::Guid{{1}}, level, {});
    const std::uint32_t inner = addInstance(project, aec::Guid{{2}}, level, {});
    // The inner instance is now part of an assembly itself, so the export meets it only by way of
    // the outer one. It must still be named by its own id.
    addInstance(project, project.makeAssembly(L"Outer", {inner}), level, {});
    const Log log;
    EXPECT_NO_THROW(ExportedFile{project});
    for (const std::uint32_t id : {gone, inner})
        EXPECT_THAT(log.lines, testing::Contains("Export to IFC: Assembly (id=" + std::to_string(id) +
                                                 ") was skipped because the project doesn't hold its content"));
}
