/*
 * Puts doors and windows into walls and checks what an export says of them and what an import
 * makes of that. The fixture adds a straight wall and helpers for styles and openings; tests
 * export a project with ExportedFile to look at entities, or take the text into a second project
 * with importText and compare the two. A recurring question is whether a style comes back as
 * parameters, told by isParametric(), or keeps its body because parameters can't describe it.
 * Lengths are in millimetres, while leaves, sashes and imposts are placed by fractions of the
 * opening.
 */
#include "ifc2x3/IfcDoor.h"
#include "ifc2x3/IfcDoorLiningProperties.h"
#include "ifc2x3/IfcDoorPanelProperties.h"
#include "ifc2x3/IfcDoorStyle.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcPresentationLayerAssignment.h"
#include "ifc2x3/IfcRectangleProfileDef.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcWallStandardCase.h"
#include "ifc2x3/IfcWindow.h"
#include "ifc2x3/IfcWindowLiningProperties.h"
#include "ifc2x3/IfcWindowPanelProperties.h"
#include "ifc2x3/IfcWindowStyle.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/ExportedFile.h"
#include "refhost/ExportedProducts.h"
#include "refhost/Measure.h"
#include "refhost/WallText.h"

#include <gmock/gmock.h>

#include <regex>

using namespace aec;
using namespace refhost::test;
using aecmath::ePrimitiveForm;
using drawing::CDoor;
using drawing::CWall;
using drawing::CWindow;
using refhost::Project;

namespace {

constexpr MbColor c_greenGlass(90, 130, 100, 128), c_white(255, 255, 255);

// A wall along X, 300 thick, and styles to put into it.
struct Fillings : testing::Test
{
    // Adds a style and returns the id by which openings refer to it. The name is set first, so
    // fill may still replace it.
    template <class Style, class Fill>
    std::uint32_t addStyle(const wchar_t* name, Fill fill)
    {
        Style style;
        style.name = name;
        fill(style);
        return project.styles().add(style);
    }
    std::uint32_t addDoorStyle(const wchar_t* name, const std::vector<DoorLeafDesc>& leafs)
    {
        return addStyle<CDoorStyleDesc>(name, [&](CDoorStyleDesc& style) {
            style.setLeafs(leafs);
            style.lining.isPresent = true;
        });
    }
    std::uint32_t addWindowStyle(const std::function<void(CWindowStyleDesc&)>& fill = [](auto&) {})
    {
        return addStyle<CWindowStyleDesc>(L"Two lights", [&](CWindowStyleDesc& style) {
            // Runs first, so the glass, mullion and sashes below replace whatever it sets for
            // them. Callers use it for the material and the leaf colour.
            fill(style);
            style.glassColor = c_greenGlass;
            // A mullion at 0.4 of the width over the full height; in a window of 1200 it stands at
            // 480. The sashes below end and begin at the same 0.4, so that both descriptions
            // agree.
            style.verticalImposts = {{0.4, 0, 1}};
            style.sashes = {{{0, 0, 0.4, 1}, eSashType::SideHung, eSashOrientation::LeftHand},
                            {{0.4, 0, 1, 1}, eSashType::Fixed}};
        });
    }
    template <class Hole>
    std::uint32_t add(double x, const CHoleParametricForm& form, std::uint32_t style, double offset,
                      aecmath::eBypassDirection direction = aecmath::e_Forward)
    {
        // x is measured along the wall, which starts at 0. The type code of Hole makes the filling
        // a door or a window, and offset is its distance from the face of the wall.
        return project.addOpening({.point = {x, 0, 0}, .direction = direction, .supportWallId = wall}, {form}, 0,
                                  {Hole::c_typeCode, style, offset});
    }

    Project project;
    // The initialisers run in the order of declaration. The wall takes its level from this field,
    // so the project and the level must stay in front of it.
    std::uint32_t level = project.add<drawing::CLevel>([](auto&) {});
    // At 3000, which is also the height that the expected wall volume of 8100e6 counts on: 9000 *
    // 300 * 3000.
    std::uint32_t upper = project.add<drawing::CLevel>([](auto& storey) { storey.setElevation(3000); });
    std::uint32_t wall = project.add<CWall>([&](CWall& straight) {
        straight.setLevelId(level);
        straight.setThickness(300);
        straight.setGlobalBaseline(aecmath::LineSegment({0, 0}, {9000, 0}));
    });
};

// Follows m_PlacementRelTo up to the outermost placement. The own placement is the left factor and
// that of the parent the right one. Without turns the origins simply add up: an opening at 2000 in
// a wall at 500 comes to 2500.
MbPlacement3D toWorld(const std::shared_ptr<IfcObjectPlacement>& placement)
{
    const auto local = std::dynamic_pointer_cast<IfcLocalPlacement>(placement);
    // Ends the recursion: a null placement fails the cast too and gives the default placement.
    if (!local)
        return {};
    const auto place = std::dynamic_pointer_cast<IfcAxis2Placement3D>(local->m_RelativePlacement);
    const auto read = [](const auto& numbers) { return MbVector3D(numbers[0], numbers[1], numbers[2]); };
    return MbPlacement3D(MbCartPoint3D() + read(place->m_Location->m_Coordinates),
                         read(place->m_Axis->m_DirectionRatios), read(place->m_RefDirection->m_DirectionRatios)) *
           toWorld(local->m_PlacementRelTo);
}

// Origin and X axis, as numbers to compare.
std::vector<double> getPlace(const IfcProduct& product)
{
    const MbPlacement3D place = toWorld(product.m_ObjectPlacement);
    const MbCartPoint3D& origin = place.GetOrigin();
    // The direction is multiplied by 1000, so that one tolerance of 1e-3 for all five numbers
    // still catches a turn by a few millionths.
    return {origin.x, origin.y, origin.z, place.GetAxisX().x * 1000, place.GetAxisX().y * 1000};
}

} // namespace

TEST_F(Fillings, PutADoorIntoItsOpening)
{
    add<CDoor>(2000, {.height = 2100, .width = 900},
               addDoorStyle(L"Oak", {{.side = 1, .kind = eDoorLeafKind::Swinging}}), 0);
    const ExportedFile file(project);
    EXPECT_THAT(file.findUnsetAttributes(), testing::IsEmpty());
    const auto door = file.get<IfcDoor>().at(0);
    EXPECT_EQ(door->m_Name, L"Door Oak 900 mm x 2100 mm");
    EXPECT_EQ(door->m_OverallWidth->m_value, 900);
    EXPECT_EQ(door->m_OverallHeight->m_value, 2100);
    EXPECT_EQ(door->m_Representation->m_Representations.at(1)->m_LayerAssignments.first(), nullptr);
    const auto fills = file.get<IfcRelFillsElement>();
    ASSERT_EQ(fills.size(), 1u);
    EXPECT_EQ(fills[0]->m_RelatedBuildingElement, door);
    const auto voids = file.get<IfcRelVoidsElement>();
    ASSERT_EQ(voids.size(), 1u);
    // The door and the wall have to meet in the same opening: one relation fills it, the other
    // cuts it out of the wall.
    EXPECT_EQ(voids[0]->m_RelatedOpeningElement, fills[0]->m_RelatingOpeningElement);
    // The whole wall is 9000 * 300 * 3000 = 8100e6, and the door takes 900 * 2100 * 300 = 567e6 of
    // it. What the cut stands out beyond the faces must not be counted.
    EXPECT_NEAR(getNumbers(*file.get<IfcWallStandardCase>().at(0)).at(L"NetVolume"), 8100e6 - 567e6, 1);

    const auto body = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(
        fills[0]->m_RelatingOpeningElement->m_Representation->m_Representations.at(0)->m_Items.at(0));
    const auto profile = std::dynamic_pointer_cast<IfcRectangleProfileDef>(body->m_SweptArea);
    EXPECT_EQ(profile->m_XDim->m_value, 900);
    EXPECT_EQ(profile->m_YDim->m_value, 2100);
    // The wall is 300 thick and the cut stands out by 5 at each face, so it starts at -5 and is
    // 310 deep.
    EXPECT_EQ(body->m_Depth->m_value, 310);
    EXPECT_THAT(body->m_Position->m_Location->m_Coordinates, testing::ElementsAre(0, -5, 0));
}

// The cut goes from the chord of its width on the inner face to the outermost point of the outer one. It reaches
// further out than through a straight wall, because readers draw round walls with corners.
TEST_F(Fillings, GoThroughRoundWalls)
{
    // The baseline is the middle of the wall, so its faces are at 4850 and 5150.
    constexpr double radius = 5000, inner = radius - 150, half = 600;
    const std::uint32_t round = project.add<CWall>([&](CWall& shape) {
        shape.setLevelId(level);
        shape.setThickness(300);
        shape.setGlobalBaseline(aecmath::ArcByCenter({radius, 9000}, {0, 9000}, {-radius, 9000}, true));
    });
    // The outermost point of the baseline, at 9000 + 5000. The opening reaches 600 to each side of
    // it.
    project.addOpening({.point = {0, 9000 + radius, 0}, .supportWallId = round}, {{.height = 1500, .width = 2 * half}},
                       900, {CWindow::c_typeCode, addWindowStyle(), 100});
    const ExportedFile file(project);
    const auto opening = file.get<IfcOpeningElement>().at(0);
    const auto body =
        std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(opening->m_Representation->m_Representations[0]->m_Items[0]);
    const double reach = -body->m_Position->m_Location->m_Coordinates[1];
    // Without what stands out, the cut runs from the chord at sqrt(4850^2 - 600^2), about 4812.7,
    // to 5150. That is about 337.3, more than the thickness of 300.
    EXPECT_NEAR(body->m_Depth->m_value - 2 * reach, radius + 150 - std::sqrt(inner * inner - half * half), 1e-6);
    EXPECT_GE(reach, 5);
    EXPECT_EQ(file.get<IfcRelFillsElement>().size(), 1u);
}

// The round wall continues the straight one at (9000, 0) with a radius of 3000. The windows are
// 2000 wide and sit at this joint, and none may get lost whatever its offset.
TEST_F(Fillings, StandBeforeAndBehindWallsThatBend)
{
    project.add<CWall>([&](CWall& round) {
        round.setLevelId(level);
        round.setThickness(300);
        round.setGlobalBaseline(aecmath::ArcByCenter({9000, 0}, {9000, 3000}, {12000, 3000}, true));
    });
    project.connectWalls();
    const std::uint32_t style = addWindowStyle();
    // Before the face, inside the wall and 30 beyond its far face.
    for (const double offset : {-30., 60., 330.}) // from the face; the walls are 300 thick
        project.addOpening({.point = {9000, 0, 0}, .supportWallId = wall},
                           {{.height = 1300, .width = 2000}, eCuttingMode::Along}, 900,
                           {CWindow::c_typeCode, style, offset});
    EXPECT_EQ(ExportedFile(project).get<IfcWindow>().size(), 3u);
}

// Files have no parameters for these, so the body counts.
TEST_F(Fillings, KeepSashesThatMeetWithoutAMullion)
{
    const std::uint32_t style = addStyle<CWindowStyleDesc>(L"French casement", [](CWindowStyleDesc& casement) {
        // The sashes meet at 0.5 while verticalImposts stays empty, so there is no mullion whose
        // offset could tell where the division is.
        casement.sashes = {{{0, 0, 0.5, 1}, eSashType::SideHung}, {{0.5, 0, 1, 1}, eSashType::SideHung}};
    });
    add<CWindow>(2000, {.height = 1500, .width = 1200}, style, 100);
    const ExportedFile file(project);
    EXPECT_EQ(file.get<IfcWindowStyle>().at(0)->m_ParameterTakesPrecedence, false);
    EXPECT_EQ(file.get<IfcWindowPanelProperties>().size(), 2u);
}

// Two windows of the same style and size must share one style, one relation to it and one body
// that both map. Only the relations that fill openings are needed for each.
TEST_F(Fillings, ShareStylesAndBodies)
{
    const std::uint32_t style = addWindowStyle();
    for (const double x : {1000., 4000.})
        add<CWindow>(x, {.height = 1500, .width = 1200}, style, 100);
    const ExportedFile file(project);
    const auto styles = file.get<IfcWindowStyle>();
    ASSERT_EQ(styles.size(), 1u);
    EXPECT_EQ(styles[0]->m_OperationType, IfcWindowStyleOperationEnum::DOUBLE_PANEL_VERTICAL);
    // Unlike the casement without a mullion, this division can be told by parameters, so they may
    // take precedence.
    EXPECT_EQ(styles[0]->m_ParameterTakesPrecedence, true);
    EXPECT_EQ(file.get<IfcRelDefinesByType>().at(0)->m_RelatedObjects.size(), 2u);
    EXPECT_EQ(file.get<IfcWindowLiningProperties>().at(0)->m_FirstMullionOffset->m_value, 0.4);
    const auto panels = file.get<IfcWindowPanelProperties>();
    ASSERT_EQ(panels.size(), 2u);
    EXPECT_EQ(panels[0]->m_PanelPosition, IfcWindowPanelPositionEnum::LEFT);
    EXPECT_EQ(panels[0]->m_OperationType, IfcWindowPanelOperationEnum::SIDEHUNGLEFTHAND);
    EXPECT_EQ(panels[1]->m_PanelPosition, IfcWindowPanelPositionEnum::RIGHT);
    EXPECT_EQ(panels[1]->m_OperationType, IfcWindowPanelOperationEnum::FIXEDCASEMENT);
    EXPECT_EQ(file.get<IfcRepresentationMap>().size(), 1u);
    EXPECT_EQ(file.get<IfcMappedItem>().size(), 2u);
    EXPECT_EQ(file.get<IfcRelFillsElement>().size(), 2u);
}

// Turned openings, mirrored forms, both faces of the wall and places outside of it.
TEST_F(Fillings, StandWhereTheyStoodAfterATripThroughAFile)
{
    const std::uint32_t swinging = addDoorStyle(L"Swinging", {{.side = 1, .kind = eDoorLeafKind::Swinging}}),
                        sliding = addDoorStyle(L"Sliding", {{.side = 1, .kind = eDoorLeafKind::Sliding}});
    add<CDoor>(1000, {.height = 2100, .width = 900}, swinging, 40, aecmath::e_Backward);
    add<CDoor>(2500, {.height = 2100, .width = 900}, sliding, 25);
    // Before the face of the wall, while the window at 330 below is beyond its far face.
    add<CDoor>(7800, {.height = 2100, .width = 900}, swinging, -20);
    add<CWindow>(4000, {ePrimitiveForm::LeftHalfArc, 1500, 1200, 400}, addWindowStyle(), 80, aecmath::e_Backward);
    add<CWindow>(6000, {ePrimitiveForm::LeftHalfArc, 1500, 1200, 400}, addWindowStyle(), 330);
    const ExportedFile before(project);

    Project copy;
    const Log log;
    importText(copy, before.text);
    EXPECT_THAT(log.errors, testing::IsEmpty());
    EXPECT_EQ(copy.getAll<CDoor>().size(), 3u);
    EXPECT_EQ(copy.getAll<CWindow>().size(), 2u);
    const ExportedFile after(copy);

    std::map<std::pair<std::wstring, int>, double> offsets;
    // Compares the places of all products of one type in both files. The pointer is null and only
    // carries the type.
    const auto compare = [&]<class Product>(const Product*) {
        const auto a = before.get<Product>(), b = after.get<Product>();
        ASSERT_EQ(a.size(), b.size());
        std::vector<std::vector<double>> placesA, placesB;
        for (std::size_t i = 0; i < a.size(); ++i) {
            placesA.push_back(getPlace(*a[i]));
            placesB.push_back(getPlace(*b[i]));
        }
        // The import moves a building to the origin.
        const auto wallA = getPlace(*before.get<IfcWallStandardCase>()[0]),
                   wallB = getPlace(*after.get<IfcWallStandardCase>()[0]);
        // Takes the origin of the wall from the first three numbers, so that only the place
        // relative to the wall counts. The other two are a direction, which doesn't change when a
        // building is moved.
        for (std::size_t i = 0; i < a.size(); ++i)
            for (std::size_t k = 0; k < 3; ++k) {
                placesA[i][k] -= wallA[k];
                placesB[i][k] -= wallB[k];
            }
        // Products needn't have the same order in both files; sorting pairs them.
        std::sort(placesA.begin(), placesA.end());
        std::sort(placesB.begin(), placesB.end());
        for (std::size_t i = 0; i < a.size(); ++i)
            EXPECT_THAT(placesB[i], testing::Pointwise(testing::DoubleNear(1e-3), placesA[i]));
    };
    compare((const IfcDoor*)nullptr);
    compare((const IfcWindow*)nullptr);
    compare((const IfcOpeningElement*)nullptr);
    // Places could also be right with a body that was merely kept, so the door styles must have
    // come back as parameters too.
    for (const auto& doorStyle : copy.getAll<CDoor>())
        EXPECT_TRUE(copy.styles().getDoorStyle(doorStyle->getStyleId()).isParametric());

    // A second import of the same file finds its styles, and the project that wrote it has them.
    for (Project* known : {&copy, &project}) {
        const auto& styles = known->styles().getStyles<CDoorStyleDesc>();
        const std::size_t count = styles.getStyles().size();
        importText(*known, before.text);
        EXPECT_EQ(styles.getStyles().size(), count);
    }
}

// Files of other programs show the colours on the body alone.
TEST_F(Fillings, FollowTheirParametersWhoeverWroteThem)
{
    const std::uint32_t red = project.styles().add(Material{.name = L"Paint", .color = 0xFFFF0000});
    const std::uint32_t material = project.styles().add(
        Sandwich{._layers = {{red, std::nullopt}}, .name = L"Paint", .sandwichType = Sandwich::c_oneLayerTypes});
    // The first door has a casing and no leaf colour, the others a leaf colour and no casing, so
    // that the loop below can tell by the index what to expect.
    const auto addDoor = [&](double x, eDoorLeafKind kind, bool hasCasing, double offset) {
        const std::uint32_t style = addStyle<CDoorStyleDesc>(L"Door", [&](CDoorStyleDesc& door) {
            door.setLeafs({{.kind = kind}});
            door.lining.isPresent = true;
            door.casing.kind = hasCasing ? CDoorStyleDesc::Casing::Described : CDoorStyleDesc::Casing::None;
            door.materialId = material;
            door.glassColor = c_greenGlass;
            if (!hasCasing)
                door.leafColor = c_white;
        });
        add<CDoor>(x, {.height = 2100, .width = 900}, style, offset);
    };
    addDoor(1000, eDoorLeafKind::Swinging, true, 0);
    addDoor(2500, eDoorLeafKind::Swinging, false, 40);
    addDoor(4000, eDoorLeafKind::Sliding, false, 25);
    const std::uint32_t windowStyle = addWindowStyle([&](CWindowStyleDesc& window) {
        window.materialId = material;
        window.leafColor = c_white;
    });
    add<CWindow>(6000, {.height = 1500, .width = 1200}, windowStyle, 80);
    const std::string text = exportText(project);
    // Takes out a word and the lines that give materials a representation. The dot stops at the
    // end of a line, so such a match covers one entity.
    const std::regex ownWords("Tuvel|#\\d+=IFCMATERIALDEFINITIONREPRESENTATION.*\n");
    // First the file as it was written, then without these words. Both must give the same doors
    // and window.
    for (const std::string& file : {text, std::regex_replace(text, ownWords, "")}) {
        Project copy;
        importText(copy, file);
        const auto before = project.getAll<CDoor>(), after = copy.getAll<CDoor>();
        ASSERT_EQ(after.size(), before.size());
        for (std::size_t i = 0; i < after.size(); ++i) {
            const CDoorStyleDesc style = copy.styles().getDoorStyle(after[i]->getStyleId());
            EXPECT_TRUE(style.isParametric()) << i;
            EXPECT_EQ(getPlaceholderColor(style.materialId, copy.styles(), 0), 0xFFFF0000) << i;
            // All three styles were given glass, but it is expected back only with the sliding
            // door.
            const bool hasPane = style.getCommonLeafKind() == eDoorLeafKind::Sliding;
            EXPECT_EQ(style.glassColor, hasPane ? std::optional(c_greenGlass) : std::nullopt) << i;
            EXPECT_EQ(style.leafColor, i == 0 ? std::nullopt : std::optional(c_white)) << i;
            EXPECT_NEAR(after[i]->getPlaceholderOffset(), before[i]->getPlaceholderOffset(), 1e-3) << i;
        }
        const CWindow& window = *copy.getAll<CWindow>().at(0);
        const CWindowStyleDesc style = copy.styles().getWindowStyle(window.getStyleId());
        EXPECT_TRUE(style.isParametric());
        EXPECT_EQ(style.glassColor, c_greenGlass);
        EXPECT_EQ(findLeafColor(style, copy.styles()), c_white);
        // The leaf colour depends on the material as well: with an empty one in its place, the
        // same style has no colour to be found.
        CWindowStyleDesc changed = style;
        changed.materialId = copy.styles().add(Sandwich());
        EXPECT_EQ(findLeafColor(changed, copy.styles()), std::nullopt);
        EXPECT_EQ(getPlaceholderColor(style.materialId, copy.styles(), 0), 0xFFFF0000);
        EXPECT_NEAR(window.getPlaceholderOffset(), 80, 1e-3);
    }
}

// Files have a single panel for leaves about which nothing is known.
TEST_F(Fillings, KeepBothLeavesWhateverTheirKind)
{
    using enum eDoorLeafKind;
    // Two leaves, from 0 to 0.5 and from 0.5 to 1, both of a kind that files can't name. The style
    // has to come back with its body, since a single panel would lose a leaf.
    add<CDoor>(
        4000, {.height = 2100, .width = 1600},
        addDoorStyle(L"Double", {{.end = 0.5, .kind = UserDefined}, {.start = 0.5, .side = 1, .kind = UserDefined}}),
        0);
    Project copy;
    importText(copy, exportText(project));
    EXPECT_FALSE(copy.styles().getDoorStyle(copy.getAll<CDoor>().at(0)->getStyleId()).isParametric());
}

// The parameters of files can't say how a door bends with its wall, so that it keeps its body instead.
TEST_F(Fillings, KeepTheirPlaceInRoundWalls)
{
    Project house;
    const std::uint32_t storey = house.add<drawing::CLevel>([](auto&) {});
    const std::uint32_t round = house.add<CWall>([&](CWall& shape) {
        shape.setLevelId(storey);
        shape.setThickness(300);
        // A half circle of radius 3000 around the origin, with its top at (0, 3000), where the
        // door goes.
        shape.setGlobalBaseline(aecmath::ArcByCenter({3000, 0}, {0, 0}, {-3000, 0}, true));
    });
    CDoorStyleDesc style;
    style.setLeafs({{.kind = eDoorLeafKind::Sliding}});
    house.addOpening({.point = {0, 3000, 0}, .supportWallId = round},
                     {{.height = 2100, .width = 1200}, eCuttingMode::Along}, 0,
                     {CDoor::c_typeCode, house.styles().add(style), 150});

    // From the corner of the wall's box to that of the door's.
    const auto getPlace = [](const Project& project) {
        const std::uint32_t doorId = project.getAll<CDoor>().at(0)->getId();
        MbMatrix3D matrix;
        const auto geometry = project.geometry().getPlaceholderGeometry(doorId, matrix);
        // Grows with each solid that is measured, first those of the groups and then those of the
        // leaves.
        MbCube door;
        const auto measure = [&](const PlaceholderGeometry::Solids& solids) {
            for (const auto& solid : solids)
                solid->AddYourGabaritMtr(door, matrix);
        };
        std::ranges::for_each(geometry->groups, measure);
        for (const auto& leaf : geometry->leaves)
            measure(leaf.body);
        const std::uint32_t wallId = project.getAll<CWall>().at(0)->getId();
        // The difference of two corners doesn't change when an import moves the building, so both
        // projects can be compared directly.
        return door.pmin - project.geometry().findShapeGeometry(wallId)->getSolid()->GetGabarit().pmin;
    };
    Project copy;
    importText(copy, exportText(house));
    EXPECT_LT((getPlace(copy) - getPlace(house)).Length(), 0.1);
}

// What the standard calls the ways of opening.
TEST_F(Fillings, NameTheirOperations)
{
    using Operation = IfcDoorStyleOperationEnum;
    using enum eDoorLeafKind;
    // Two leaves of one kind that meet at 0.5, with side 0 for the first and side 1 for the
    // second.
    const auto pair = [](eDoorLeafKind kind) {
        return std::vector<DoorLeafDesc>{{.end = 0.5, .side = 0, .kind = kind},
                                         {.start = 0.5, .side = 1, .kind = kind}};
    };
    const struct
    {
        std::vector<DoorLeafDesc> leafs;
        // Changes the hand of the same leaf: a swinging one with side 1 gives SINGLE_SWING_LEFT
        // for opening side 1 and SINGLE_SWING_RIGHT for 2.
        int openingSide;
        Operation::Value operation;
        std::vector<IfcDoorPanelPositionEnum::Value> positions;
    } cases[] = {
        {{{.side = 1, .kind = Swinging}}, 1, Operation::SINGLE_SWING_LEFT, {IfcDoorPanelPositionEnum::LEFT}},
        {{{.side = 1, .kind = Swinging}}, 2, Operation::SINGLE_SWING_RIGHT, {IfcDoorPanelPositionEnum::RIGHT}},
        {{{.side = 0, .kind = DoubleActing}}, 1, Operation::DOUBLE_SWING_RIGHT, {IfcDoorPanelPositionEnum::RIGHT}},
        {{{.side = 1, .kind = Sliding}}, 1, Operation::SLIDING_TO_RIGHT, {IfcDoorPanelPositionEnum::RIGHT}},
        {{{.side = 0, .kind = Folding}}, 1, Operation::FOLDING_TO_LEFT, {IfcDoorPanelPositionEnum::LEFT}},
        {{{.kind = Revolving}}, 1, Operation::REVOLVING, {IfcDoorPanelPositionEnum::MIDDLE}},
        {pair(Swinging),
         1,
         Operation::DOUBLE_DOOR_SINGLE_SWING,
         {IfcDoorPanelPositionEnum::LEFT, IfcDoorPanelPositionEnum::RIGHT}},
        {pair(Sliding),
         1,
         Operation::DOUBLE_DOOR_SLIDING,
         {IfcDoorPanelPositionEnum::LEFT, IfcDoorPanelPositionEnum::RIGHT}},
        {{{.end = 0.3, .kind = Swinging},
          {.start = 0.3, .end = 0.7, .kind = Sliding},
          {.start = 0.7, .kind = Swinging}},
         1,
         Operation::USERDEFINED,
         {IfcDoorPanelPositionEnum::LEFT, IfcDoorPanelPositionEnum::MIDDLE, IfcDoorPanelPositionEnum::RIGHT}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(int(expected.operation));
        const std::uint32_t id =
            add<CDoor>(4000, {.height = 2100, .width = 900}, addDoorStyle(L"Door", expected.leafs), 0);
        project.change<CDoor>(id, [&](CDoor& door) { door.setOpeningSide(expected.openingSide); });

        const ExportedFile file(project);
        EXPECT_EQ(file.get<IfcDoorStyle>().at(0)->m_OperationType, expected.operation);
        // In the order of the file, which has to be that of the leaves.
        std::vector<IfcDoorPanelPositionEnum::Value> positions;
        for (const auto& panel : file.get<IfcDoorPanelProperties>())
            positions.push_back(*panel->m_PanelPosition);
        EXPECT_EQ(positions, expected.positions);

        // The operation tells what panels leave open: their width, place or kind, or all.
        const std::regex panel("(#\\d+=IFCDOORPANELPROPERTIES\\(.*),([^,]+),[^,]+,([^,]+),\\$\\);");
        // $1 runs up to the operation, $2 is the operation and $3 the place; the width between
        // them is matched but not kept. In a replacement $$ gives a single $, which stands for no
        // value in the file. The texts drop the width alone, then also the place, then the
        // operation instead, and at last the whole panel.
        for (const char* other : {"$1,$2,$$,$3,$$);", "$1,$2,$$,.NOTDEFINED.,$$);", "$1,.NOTDEFINED.,$$,$3,$$);", ""}) {
            Project copy;
            importText(copy, std::regex_replace(file.text, panel, other));
            EXPECT_EQ(ExportedFile(copy).get<IfcDoorStyle>().at(0)->m_OperationType, expected.operation) << other;
        }

        // The next case must find only its own door in the file.
        project.edit([&](ITransaction& model) { model.remove(id); });
    }
}

// The standard wants some sizes of a lining in pairs, and all of them above 0.
TEST_F(Fillings, HaveBothSizesOfALiningOrNone)
{
    // Each case leaves sizes open or sets one to 0: a threshold without sizes, a lining with one
    // of two, a transom and a casing with a 0.
    const std::function<void(CDoorStyleDesc&)> cases[] = {
        [](CDoorStyleDesc& door) { door.threshold.isPresent = true; },
        [](CDoorStyleDesc& door) {
            door.lining = {true, 50., std::nullopt};
        },
        [](CDoorStyleDesc& door) {
            door.transom = {CDoorStyleDesc::Transom::Straight, 0., 500.};
        },
        [](CDoorStyleDesc& door) {
            door.casing = {CDoorStyleDesc::Casing::Described, 20., 0.};
        },
    };
    // The distance from the start of the array is the index, so the doors stand at 1000, 3000,
    // 5000 and 7000 and don't overlap with a width of 900.
    for (const auto& change : cases)
        add<CDoor>(1000 + 2000 * (&change - cases), {.height = 2100, .width = 900},
                   addStyle<CDoorStyleDesc>(L"Door",
                                            [&](CDoorStyleDesc& door) {
                                                door.setLeafs({{.kind = eDoorLeafKind::Swinging}});
                                                change(door);
                                            }),
                   0);
    const ExportedFile file(project);
    const auto linings = file.get<IfcDoorLiningProperties>();
    // The four styles have the same name but differ, so none may be merged with another.
    ASSERT_EQ(linings.size(), std::size(cases));
    // A threshold that is merely present must get both sizes.
    EXPECT_TRUE(linings[0]->m_ThresholdThickness && linings[0]->m_ThresholdDepth);
    for (const auto& lining : linings) {
        // A depth may stand alone, but a thickness needs a depth. Transom and casing have both
        // sizes or neither.
        EXPECT_TRUE(lining->m_LiningDepth || !lining->m_LiningThickness);
        EXPECT_EQ(bool(lining->m_TransomThickness), bool(lining->m_TransomOffset));
        EXPECT_EQ(bool(lining->m_CasingThickness), bool(lining->m_CasingDepth));
    }
}

// Every way in which the standard divides a window, out and in again.
TEST_F(Fillings, KeepTheDivisionOfWindows)
{
    using Operation = IfcWindowStyleOperationEnum;
    const struct
    {
        // Each impost is its position, its start and its end as fractions. TRIPLE_PANEL_BOTTOM,
        // for example, has a transom at 0.3 over the full width and a mullion from 0.3 to 1 above
        // it, so the light below is undivided.
        std::vector<ImpostDesc> mullions, transoms;
        Operation::Value operation;
        std::size_t panels;
    } cases[] = {
        {{}, {}, Operation::SINGLE_PANEL, 1},
        {{{0.4, 0, 1}}, {}, Operation::DOUBLE_PANEL_VERTICAL, 2},
        {{}, {{0.7, 0, 1}}, Operation::DOUBLE_PANEL_HORIZONTAL, 2},
        {{{0.7, 0, 1}, {0.3, 0, 1}}, {}, Operation::TRIPLE_PANEL_VERTICAL, 3},
        {{}, {{0.3, 0, 1}, {0.7, 0, 1}}, Operation::TRIPLE_PANEL_HORIZONTAL, 3},
        {{{0.5, 0.3, 1}}, {{0.3, 0, 1}}, Operation::TRIPLE_PANEL_BOTTOM, 3},
        {{{0.5, 0, 0.7}}, {{0.7, 0, 1}}, Operation::TRIPLE_PANEL_TOP, 3},
        {{{0.4, 0, 1}}, {{0.6, 0.4, 1}}, Operation::TRIPLE_PANEL_LEFT, 3},
        {{{0.4, 0, 1}}, {{0.6, 0, 0.4}}, Operation::TRIPLE_PANEL_RIGHT, 3},
        {{{0.5, 0, 1}}, {{0.5, 0, 1}}, Operation::USERDEFINED, 3}, // a cross
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(int(expected.operation));
        // Only imposts are given and no sashes, so the panels in the file have to follow from the
        // division.
        const std::uint32_t style = addStyle<CWindowStyleDesc>(L"Window", [&](CWindowStyleDesc& window) {
            window.verticalImposts = expected.mullions;
            window.horizontalImposts = expected.transoms;
        });
        const std::uint32_t id = add<CWindow>(4000, {.height = 1500, .width = 1200}, style, 60);
        const ExportedFile file(project);
        EXPECT_EQ(file.get<IfcWindowStyle>().at(0)->m_OperationType, expected.operation);
        EXPECT_EQ(file.get<IfcWindowPanelProperties>().size(), expected.panels);

        Project copy;
        importText(copy, file.text);
        const CWindowStyleDesc back = copy.styles().getWindowStyle(copy.getAll<CWindow>().at(0)->getStyleId());
        // Only the cross has no operation of its own in the standard, so it alone must not come
        // back as parameters.
        EXPECT_EQ(back.isParametric(), expected.operation != Operation::USERDEFINED);
        if (back.isParametric()) {
            // The order may change: one case lists its mullions at 0.7 and then 0.3.
            EXPECT_THAT(back.verticalImposts, testing::UnorderedElementsAreArray(expected.mullions));
            EXPECT_THAT(back.horizontalImposts, testing::UnorderedElementsAreArray(expected.transoms));
        }

        // Otherwise at(0) in the next turn could be the style of this window.
        project.edit([&](ITransaction& model) { model.remove(id); });
    }
}

// A window whose body isn't where its parameters put it keeps the body, and the style what it says of the ways to open
// it.
TEST(FillingImport, KeepsBodiesThatParametersDoNotGive)
{
    // An opening of 1000 by 1500 and 400 deep around y = 125, so it goes through the wall. It uses
    // numbers such as #12, #100 and #114, which the building and the wall must define.
    const std::string opening = "#130=IFCRELVOIDSELEMENT('7',$,$,$,#100,#131);\n"
                                "#131=IFCOPENINGELEMENT('8',$,$,$,$,#132,#134,$);\n"
                                "#132=IFCLOCALPLACEMENT(#101,#133);\n"
                                "#133=IFCAXIS2PLACEMENT3D(#138,#12,#14);\n"
                                "#134=IFCPRODUCTDEFINITIONSHAPE($,$,(#135));\n"
                                "#135=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#136));\n"
                                "#136=IFCEXTRUDEDAREASOLID(#140,#114,#12,1500.);\n"
                                "#138=IFCCARTESIANPOINT((2000.,125.,800.));\n"
                                "#140=IFCRECTANGLEPROFILEDEF(.AREA.,$,#142,1000.,400.);\n"
                                "#142=IFCAXIS2PLACEMENT2D(#143,$);\n"
                                "#143=IFCCARTESIANPOINT((0.,0.));\n";
    // The window's body is 50 deep around the same line, so from y = 100 to 150, while its lining
    // is 60 deep. The style says by .T. that parameters take precedence, and its operation has two
    // panels of which only one is described.
    const std::string filling = "#170=IFCRELFILLSELEMENT('9',$,$,$,#131,#171);\n"
                                "#171=IFCWINDOW('10',$,'A window',$,$,#172,#174,$,$,$);\n"
                                "#172=IFCLOCALPLACEMENT(#132,#114);\n"
                                "#174=IFCPRODUCTDEFINITIONSHAPE($,$,(#176));\n"
                                "#176=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#177));\n"
                                "#177=IFCEXTRUDEDAREASOLID(#178,#114,#12,1500.);\n"
                                "#178=IFCRECTANGLEPROFILEDEF(.AREA.,$,#142,1000.,50.);\n"
                                "#180=IFCRELDEFINESBYTYPE('11',$,$,$,(#171),#181);\n"
                                "#182=IFCWINDOWLININGPROPERTIES('13',$,$,$,60.,60.,$,50.,$,$,0.4,$,$);\n"
                                "#183=IFCWINDOWPANELPROPERTIES('14',$,$,$,.TOPHUNG.,.LEFT.,$,$,$);\n"
                                "#181=IFCWINDOWSTYLE('12',$,'Two lights',$,$,(#182,#183),$,$,.WOOD.,"
                                ".DOUBLE_PANEL_VERTICAL.,.T.,.F.);\n";
    // Only the filling differs between the imports; building, wall and opening stay the same. No
    // import may log an error, even if the parameters don't fit the body.
    const auto import = [&](Project& project, const std::string& text) {
        const Log log;
        project.importFromIfc(makeFile(c_building + makeWall(0, 250, 24) + opening + text));
        EXPECT_THAT(log.errors, testing::IsEmpty());
    };

    Project project;
    import(project, filling);
    const CWindow& window = *project.getAll<CWindow>().at(0);
    const CWindowStyleDesc style = project.styles().getWindowStyle(window.getStyleId());
    EXPECT_EQ(style.name, L"Two lights");
    // The file gives precedence to the parameters, yet the body wins because they don't lead to
    // it.
    EXPECT_FALSE(style.isParametric());
    EXPECT_TRUE(style.hasModel());
    EXPECT_NEAR(window.getPlaceholderOffset(), 100, 1e-6); // from the face at y = 0 to the body at y = 100
    const ExportedFile file(project);
    const auto exported = file.get<IfcWindowStyle>().at(0);
    // The division and the way of opening survive as information, but the precedence is now false,
    // so that readers use the body.
    EXPECT_EQ(exported->m_OperationType, IfcWindowStyleOperationEnum::DOUBLE_PANEL_VERTICAL);
    EXPECT_EQ(exported->m_ParameterTakesPrecedence, false);
    EXPECT_EQ(file.get<IfcWindowLiningProperties>().at(0)->m_FirstMullionOffset->m_value, 0.4);
    EXPECT_EQ(file.get<IfcWindowPanelProperties>().at(0)->m_OperationType, IfcWindowPanelOperationEnum::TOPHUNG);

    // It fills an opening of another size.
    project.change<CWindow>(window.getId(),
                            [](CWindow& changed) { changed.setRepresentation({{.height = 1800, .width = 800}}); });
    Project copy;
    importText(copy, exportText(project));
    const CWindowStyleDesc back = copy.styles().getWindowStyle(copy.getAll<CWindow>().at(0)->getStyleId());
    MbCube box;
    findModel(back, *copy.getAll<CWindow>().at(0), copy.styles())
        ->AddYourGabaritMtr(box, back.modelPlacement.GetMatrixFrom());
    // The body of 1000 by 1500 is fitted to the new opening of 800 by 1800, while its depth of 50
    // stays.
    expectBox(box, {0, 0, 0}, {800, 50, 1800});

    // Where they put it, but with another surface: a shutter of slats.
    const std::string fixed =
        replaced(replaced(replaced(filling, "$,60.,60.,", "$,50.,200.,"), ".TOPHUNG.", ".FIXEDCASEMENT."),
                 ".DOUBLE_PANEL_VERTICAL.", ".SINGLE_PANEL.");
    // One slat fills the whole height and matches what the parameters give. 15 slats have the same
    // box but a larger surface, so the parameters don't describe them.
    for (const int slats : {1, 15}) {
        std::ostringstream text;
        std::string items;
        for (int i = 0; i < slats; ++i) {
            // Each slat takes three numbers from 200 on: point, placement and solid. The solid is
            // the third, so the list reads #202,#205 and so on.
            items += (i > 0 ? ",#" : "#") + std::to_string(202 + 3 * i);
            // The slats stand on each other: 15 of them are 1500 / 15 = 100 high each, and the
            // last starts at 1400. The division is one of integers, so a count that doesn't divide
            // 1500 would leave a gap at the top. At y = 25 the profile, 50 deep around its centre,
            // reaches from 0 to 50.
            text << numbered(200 + 3 * i,
                             "@=IFCCARTESIANPOINT((0.,25.," + std::to_string(1500 / slats * i) +
                                 ".));\n@1=IFCAXIS2PLACEMENT3D(@,$,$);\n@2=IFCEXTRUDEDAREASOLID(#178,@1,#12," +
                                 std::to_string(1500 / slats) + ".);\n");
        }
        Project shutter;
        import(shutter, replaced(fixed, "(#177)", "(" + items + ")") + text.str());
        const std::uint32_t id = shutter.getAll<CWindow>().at(0)->getStyleId();
        EXPECT_EQ(shutter.styles().getWindowStyle(id).isParametric(), slats == 1);
    }

    // Without a body only the parameters are left.
    Project bare;
    import(bare, replaced(filling, "#172,#174,$,$,$", "#172,$,$,$,$"));
    // With no body to contradict them, the parameters are enough for a parametric style.
    EXPECT_TRUE(bare.styles().getWindowStyle(bare.getAll<CWindow>().at(0)->getStyleId()).isParametric());
}
