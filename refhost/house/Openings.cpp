/*
 * Cuts the doors and windows into the walls and fills them with joinery. The styles are registered
 * once and their ids handed on together; one function then places what both storeys share, and the
 * openings that differ follow singly. An opening names its wall by id, so the shell has to be
 * there before.
 */
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/elements/Sandwich.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

using aec::CDoorStyleDesc;
using aec::CWindowStyleDesc;
using aec::DoorLeafDesc;
using aec::eDoorLeafKind;
using aec::eSashType;

// Ids of styles.
struct JoineryStyles
{
    std::uint32_t oneSash, twoSashes, threeSashes, shopWindow;
    std::uint32_t entrance, innerDoor, slidingDoor, foldingDoor;
};

// fill sets what differs between styles and runs before add, so that the style is complete when it
// gets its id.
template <class Style, class Fill>
std::uint32_t addStyle(StyleSource& styles, const wchar_t* name, std::uint32_t material, Fill fill)
{
    Style style;
    style.name = name;
    style.materialId = material;
    fill(style);
    return styles.add(style);
}

// Sashes side by side, each as wide as the others.
void setSashes(CWindowStyleDesc& style, std::initializer_list<eSashType> types)
{
    // The rects are fractions of the window, so three sashes are 1/3 wide and begin at 0, 1/3 and
    // 2/3. The list must not be empty, as the last sash is touched at the end.
    const double width = 1. / double(types.size());
    double left = 0;
    for (const eSashType type : types) {
        // The first sash has the frame on its left, so three sashes get two imposts, at 1/3 and
        // 2/3.
        if (left > 0)
            style.verticalImposts.push_back({left, 0, 1});
        style.sashes.push_back({{left, 0, left + width, 1}, type});
        left += width;
    }
    // Adding up thirds can miss 1 by a rounding error, so the last edge is set to it exactly.
    style.sashes.back().rect.right = 1;
}

// A pane in a box frame, 2 by 1.3 metres, that stands out of the wall.
aec::Guid addShopWindow(StyleSource& styles)
{
    // rect is seen from the front, while from and to run through the wall: the profile lies at y =
    // to and is extruded back by to - from, for a frame bar from 120 by 160 to -40.
    const auto makeBox = [](const MbRect& rect, double from, double to, MbColor color) {
        const MbCartPoint corners[] = {rect.GetVertex(0), rect.GetVertex(1), rect.GetVertex(2), rect.GetVertex(3)};
        const MbPlacement3D upright(MbVector3D::xAxis, MbVector3D::zAxis, {0, to, 0});
        const SPtr<MbSolid> box =
            ExtrusionSolid({upright, MbContour::Polyline(corners, true)}, -MbVector3D::yAxis, {to - from});
        box->SetColor(color);
        return box;
    };
    const MbColor frame(70, 80, 90), glass(200, 225, 235, 190);
    const SPtr<MbModel> model = new MbModel;
    // The uprights stand between the lower and the upper bar, from 60 to 1240, so that no corner
    // is filled twice.
    for (const MbRect& bar :
         {MbRect(0, 0, 2000, 60), MbRect(0, 1240, 2000, 1300), MbRect(0, 60, 60, 1240), MbRect(1940, 60, 2000, 1240)})
        model->AddItem(makeBox(bar, -40, 120, frame));
    model->AddItem(makeBox({60, 60, 1940, 1240}, 0, 20, glass));
    return styles.modelStorage().addModel(model);
}

JoineryStyles addStyles(StyleSource& styles)
{
    const std::uint32_t white = addMaterial(styles, L"White paint", 0xFFF4F4F0),
                        oak = addMaterial(styles, L"Oak", 0xFFA8783C);
    JoineryStyles ids{};
    ids.oneSash = addStyle<CWindowStyleDesc>(
        styles, L"Tilt and turn", white, [](CWindowStyleDesc& style) { setSashes(style, {eSashType::TiltAndTurn}); });
    ids.twoSashes = addStyle<CWindowStyleDesc>(styles, L"Casement and fixed light", white, [](CWindowStyleDesc& style) {
        setSashes(style, {eSashType::SideHung, eSashType::Fixed});
    });
    ids.threeSashes = addStyle<CWindowStyleDesc>(styles, L"Bay window", white, [](CWindowStyleDesc& style) {
        setSashes(style, {eSashType::SideHung, eSashType::Fixed, eSashType::SideHung});
        style.sashes.front().orientation = aec::eSashOrientation::LeftHand;
    });
    ids.shopWindow = addStyle<CWindowStyleDesc>(styles, L"Shop window", white, [&](CWindowStyleDesc& style) {
        style.setParametric(false);
        style.setModelId(addShopWindow(styles));
    });
    ids.entrance = addStyle<CDoorStyleDesc>(styles, L"Entrance", oak, [](CDoorStyleDesc& style) {
        // Start and end are fractions of the width: at 1600 each leaf gets 800.
        style.setLeafs({{.end = 0.5, .side = 0, .kind = eDoorLeafKind::Swinging},
                        {.start = 0.5, .side = 1, .kind = eDoorLeafKind::Swinging}});
        style.lining.isPresent = true;
        style.threshold.isPresent = true;
        style.transom.kind = CDoorStyleDesc::Transom::Straight;
    });
    ids.innerDoor = addStyle<CDoorStyleDesc>(styles, L"Inner door", oak, [](CDoorStyleDesc& style) {
        style.setLeafs({{.side = 1, .kind = eDoorLeafKind::Swinging}});
        style.lining.isPresent = true;
        style.casing.kind = CDoorStyleDesc::Casing::Described;
    });
    ids.slidingDoor = addStyle<CDoorStyleDesc>(styles, L"Sliding door", white, [](CDoorStyleDesc& style) {
        style.setLeafs({{.side = 1, .kind = eDoorLeafKind::Sliding}});
        style.lining.isPresent = true;
    });
    ids.foldingDoor = addStyle<CDoorStyleDesc>(styles, L"Folding door", white, [](CDoorStyleDesc& style) {
        style.setLeafs({{.end = 0.5, .side = 0, .kind = eDoorLeafKind::Folding},
                        {.start = 0.5, .side = 1, .kind = eDoorLeafKind::Folding}});
        style.lining.isPresent = true;
    });
    return ids;
}

// The 0 behind the profile is the sill, so a door begins at the foot of its wall.
void addDoor(Project& project, std::uint32_t wallId, const MbCartPoint& middle, std::uint32_t style, double width,
             double offset, double height = 2100)
{
    project.addOpening({.point = {middle.x, middle.y, 0}, .supportWallId = wallId},
                       {{.height = height, .width = width}}, 0, {aec::drawing::CDoor::c_typeCode, style, offset});
}

// The height is fixed at 1300, like that of the shop window's model, so the top is at 900 + 1300 =
// 2200.
void addWindow(Project& project, std::uint32_t wallId, const MbCartPoint& middle, std::uint32_t style,
               double width = 1500)
{
    // Along the wall, so that it is round in the bay.
    project.addOpening({.point = {middle.x, middle.y, 0}, .supportWallId = wallId},
                       {{.height = 1300, .width = width}, aec::eCuttingMode::Along}, 900,
                       {aec::drawing::CWindow::c_typeCode, style, 120});
}

// The openings that all storeys have, for walls that are joined.
void addOpeningsOfStorey(Project& project, const Storey& storey, const JoineryStyles& styles)
{
    addDoor(project, storey.south, {3200, 0}, styles.innerDoor, 900, 0); // into the wing
    addWindow(project, storey.wingSouth, {c_wing.GetCenter().x, c_wing.bottom}, styles.threeSashes, 2400);
    addWindow(project, storey.wingWest, {c_wing.left, c_wing.GetCenter().y}, styles.oneSash);
    // The bay is an arc round (7000, 4000) through (10000, 0), so its radius is 5000 and its
    // middle lies at x = 12000.
    addWindow(project, storey.bay, {12000, 4000}, styles.threeSashes, 4000);
    addWindow(project, storey.north, {8000, 8000}, styles.oneSash);
    addWindow(project, storey.north, {2000, 8000}, styles.oneSash);
    // The partition stands at y = 4500 and each window in the middle of a stretch beside it: 6250
    // between 4500 and 8000, 2250 between 0 and 4500.
    addWindow(project, storey.west, {0, 6250}, styles.twoSashes);
    addWindow(project, storey.west, {0, 2250}, styles.twoSashes);
    addDoor(project, storey.inner, {storey.innerWallX, 3500}, styles.innerDoor, 900, 0);
}

} // namespace

void addOpenings(const House& house)
{
    Project& project = house.project;
    const JoineryStyles styles = addStyles(project.styles());
    addOpeningsOfStorey(project, house.ground, styles);
    addOpeningsOfStorey(project, house.upper, styles);
    // The inner doors at y = 3500 lead to the rooms south of the partitions, these two to those
    // north of them. Even the wider one, from 4800 to 6200, stays clear of the partition's face at
    // 4575.
    addDoor(project, house.ground.inner, {house.ground.innerWallX, 5500}, styles.slidingDoor, 900, 20);
    addDoor(project, house.upper.inner, {house.upper.innerWallX, 5500}, styles.foldingDoor, 1400, 20);
    addDoor(project, house.ground.south, {8000, 0}, styles.entrance, 1600, 100, 2500);
    // The width has to be the 2000 of the model, which is not parametric.
    addWindow(project, house.upper.south, {8000, 0}, styles.shopWindow, 2000);
    addWindow(project, house.atticGable, {0, 4000}, styles.twoSashes);
}

} // namespace refhost
