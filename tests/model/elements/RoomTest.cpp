/*
 * Checks what a room derives from its outline and holes: perimeter, area, volume, label point and
 * box. The outline is in millimetres, while texts and attributes are in metres, square metres and
 * cubic metres. Some values are stored when the outline is set and others worked out when asked
 * for, so the order of the setters matters in these tests.
 */
#include "model/elements/Room.h"

#include "aecmath/Contours.h"
#include "model/BuildingTest.h"
#include "model/activities/GabaritCalculator.h"

using namespace aec;
using namespace aec::drawing;
using aecmath::CElement2D;

namespace {

struct Room : test::BuildingTest
{
    CRoom room{host};

    static SPtr<MbContour> outline(const std::vector<MbCartPoint>& corners)
    {
        return MbContour::Polyline(corners, true);
    }
    static SPtr<MbContour> rectangle(const MbRect& rect) { return aecmath::createRectContour(rect); }
    // Reads the stored attribute in cubic metres, unlike getVolume, which answers in cubic
    // millimetres.
    double volume() const { return room.getAttribute(eAttribute::RoomVolume).asDouble(); }
};

} // namespace

TEST_F(Room, MeasuresItself)
{
    EXPECT_TRUE(room.isDegenerate());
    room.setGlobalBaseline(CElement2D(rectangle({0, 0, 4000, 5000})));
    EXPECT_FALSE(room.isDegenerate());
    EXPECT_EQ(room.getPerimeterText(), L"18,00");
    EXPECT_EQ(room.getAreaText(), L"20,00");
    EXPECT_NEAR(room.getArea(), 2e7, 1e-3);
    // 4000 * 5000 * 3000, with the height that a new room has.
    EXPECT_NEAR(room.getVolume(), 6e10, 1);
    room.setHeight(2500);
    EXPECT_NEAR(volume(), 60, 1e-9); // until the outline is set again
    room.setLocalBaseline(room.getLocalBaseline());
    EXPECT_NEAR(volume(), 50, 1e-9);
    room.setAttributes(CRoom(host).getAttributes()); // of a room without an outline
    // The new room brings its height of 3000 along, but the volume is worked out from the outline
    // that this room keeps: 20 * 3 = 60.
    EXPECT_NEAR(volume(), 60, 1e-9);

    // A hole takes its area away, whichever way it runs, and adds its edge.
    for (const bool isClockwise : {true, false}) {
        const SPtr<MbContour> hole = rectangle({1000, 1000, 2000, 2000});
        if (isClockwise)
            hole->Inverse();
        room.setRegion(MbRegion({rectangle({0, 0, 4000, 5000}), hole}));
        // 18 + 4 for the edges and 20 - 1 for the area.
        EXPECT_EQ(room.getPerimeterText(), L"22,00");
        EXPECT_EQ(room.getAreaText(), L"19,00");
    }

    room.setHoles({});
    // The closed line crosses itself. Such an outline counts as having no size, so even the
    // perimeter is 0 although its edges have a length.
    room.setGlobalBaseline(CElement2D(outline({{0, 0}, {5000, 4000}, {5000, 0}, {0, 4000}})));
    EXPECT_EQ(room.getPerimeterText() + L" " + room.getAreaText(), L"0,00 0,00");
    EXPECT_EQ(room.getVolume(), 0);
    EXPECT_ANY_THROW(room.setGlobalBaseline(aecmath::LineSegment({0, 0}, {5000, 0})));
    room.setAttribute(eAttribute::RoomArea, -3.456);
    // The text drops the sign and rounds to two digits.
    EXPECT_EQ(room.getAreaText(), L"3,46");
}

TEST_F(Room, HasALabelInside)
{
    // The centroid of this thin angle is near (1287, 1287), far outside it, so it would not do as
    // a label point. The ring below has the same trouble with its centre in the hole.
    const SPtr<MbContour> angle = outline({{0, 0}, {5000, 0}, {5000, 100}, {100, 100}, {100, 5000}, {0, 5000}});
    room.setGlobalBaseline(CElement2D(angle));
    EXPECT_EQ(angle->PointLocation(room.getLabelPoint()), loc_InItem);
    const MbRegion ring({rectangle({0, 0, 5000, 5000}), rectangle({1000, 1000, 4000, 4000})});
    room.setRegion(ring);
    EXPECT_EQ(ring.PointLocation(room.getLabelPoint()), loc_InItem);
    // The point found for the label is not kept as one that was set.
    EXPECT_FALSE(room.hasLabelPoint());
    room.setLabelPoint({9000, 1000});
    EXPECT_EQ(room.getLabelPoint(), MbCartPoint(9000, 1000));
    room.setElevationOffset(100);
    EXPECT_EQ(getGabaritOnLevel(room, model).pmin, MbCartPoint3D(0, 0, 100));
    // A label point that was set may lie outside the room, and the box then reaches out to it:
    // 9000 instead of 5000.
    EXPECT_EQ(getGabaritOnLevel(room, model).pmax, MbCartPoint3D(9000, 5000, 3100));
}

TEST_F(Room, TakesItsPointsAndHolesAlong)
{
    room.setRegion(MbRegion({rectangle({0, 0, 4000, 5000}), rectangle({1000, 1000, 2000, 2000})}));
    room.setSeedPoint(MbCartPoint(500, 500));
    room.setLabelPoint({3000, 3000});
    const auto copy = room.cloneData();
    EXPECT_TRUE(copy->isEqual(room));

    room.movePoints({100, 0});
    EXPECT_EQ(room.getSeedPoint(), MbCartPoint(600, 500));
    EXPECT_EQ(room.getLabelPoint(), MbCartPoint(3100, 3000));
    EXPECT_EQ(room.getHoles()[0]->GetGabarit().left, 1100);
    EXPECT_FALSE(copy->isEqual(room));
    // The holes are held by pointer, so a clone that took over the pointers would have moved to
    // 1100 as well.
    EXPECT_EQ(shapeCast<CRoom>(copy.get())->getHoles()[0]->GetGabarit().left, 1000); // not shared
}

TEST_F(Room, IsSoundWithoutAnOutlineWhenItIsAutomatic)
{
    // A seed point alone is enough for a room to be valid, even at the origin. Its contour is
    // still degenerate and its box empty.
    room.setSeedPoint(MbCartPoint());
    EXPECT_FALSE(room.isDegenerate());
    EXPECT_TRUE(room.isContourDegenerate());
    EXPECT_TRUE(getGabaritOnLevel(room, model).IsEmpty());
}
