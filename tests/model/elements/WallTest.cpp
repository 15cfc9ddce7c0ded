/*
 * Checks a single wall that has no neighbours: where its body lies beside the baseline, how
 * placement and baseline act on each other, which input is refused and what counts when walls are
 * compared. Every test starts from a wall 300 thick on a baseline of 5000 along X. Bad sizes throw
 * at once, while a bad baseline is accepted and makes the wall degenerate.
 */
#include "base/Exceptions.h"
#include "kernel/Contour.h"
#include "model/BuildingTest.h"

using namespace aec;
using namespace aec::drawing;
using aecmath::ArcByCenter;
using aecmath::CElement2D;
using aecmath::LineSegment;

namespace {

struct Wall : test::BuildingTest
{
    CWall wall{host};

    Wall()
    {
        wall.setThickness(300);
        wall.setGlobalBaseline(LineSegment({0, 0}, {5000, 0}));
    }
};

// Grows an empty box by the contour under the identity matrix. The contour is in global
// coordinates already, so the placement of the wall shows in the result.
MbRect extents(const CWall& wall)
{
    MbRect box;
    wall.getContour()->AddYourGabaritMtr(box, MbMatrix());
    return box;
}

} // namespace

TEST_F(Wall, StandsBesideItsBaseline)
{
    const struct
    {
        const char* name;
        int alignment;
        // A positive offset moves the body to the right of the direction of the baseline, here
        // towards negative y: 0 to 300 becomes -50 to 250.
        double offset, yMin, yMax;
    } cases[] = {
        {"right of the baseline", 0, 0, -300, 0},
        {"centred", 1, 0, -150, 150},
        {"left of the baseline", 2, 0, 0, 300},
        {"left of it, moved to the right", 2, 50, -50, 250},
        {"an unknown alignment is centred", 7, 0, -150, 150},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        wall.setAttributes({{eAttribute::WallAlignment, c.alignment}, {eAttribute::WallOffset, c.offset}});
        EXPECT_TRUE(aecmath::isEqual(extents(wall), {0, c.yMin, 5000, c.yMax}));
        EXPECT_FALSE(wall.isDegenerate());
    }
}

TEST_F(Wall, FollowsItsPlacement)
{
    wall.setPlacement(MbPlacement3D({0, 0, 500}));
    // A local baseline is relative to the placement and is carried along when that changes.
    wall.setLocalBaseline(LineSegment({0, 0}, {4000, 0}));
    const MbPlacement3D placement({1000, 0, 500}, MbVector3D(0, 0, 1),
                                  MbVector3D(0, 1, 0)); // a quarter turn to the left
    wall.setPlacement(placement);
    // The local X axis now points along the global Y axis, so the end at (4000, 0) lands at (1000,
    // 4000).
    EXPECT_EQ(wall.getGlobalBaseline(), LineSegment({1000, 0}, {1000, 4000}));
    EXPECT_EQ(wall.getCenterline(), wall.getGlobalBaseline());
    EXPECT_TRUE(aecmath::isEqual(extents(wall), {850, 0, 1150, 4000}));

    wall.setElevationOffset(100);
    // The placement at 500 plus the offset of 100, and the height of 3000 above it.
    EXPECT_EQ(wall.getVerticalExtent().min, 600);
    EXPECT_EQ(wall.getVerticalExtent().max, 3600);

    wall.setGlobalBaseline(LineSegment({0, 0}, {5000, 0}));
    // A global baseline takes the turn and the shift in plan out of the placement and leaves its
    // height.
    EXPECT_EQ(wall.getPlacement(), MbPlacement3D({0, 0, 500}));

    // The Y axis is reversed and the origin moved to y = 1000, so the baseline lies there and the
    // body is 150 to both sides. A mirrored wall is still valid.
    wall.setPlacement(MbPlacement3D(MbMatrix3D({1, 0, 0}, {0, -1, 0}, {0, 0, 1}, {0, 1000, 0}))); // mirrored
    EXPECT_TRUE(aecmath::isEqual(extents(wall), {0, 850, 5000, 1150}));
    EXPECT_FALSE(wall.isDegenerate());
    wall.setPlacement(MbPlacement3D({0, 0, 500}));
    EXPECT_EQ(wall.getLocalBaseline(), wall.getGlobalBaseline());
}

TEST_F(Wall, RefusesWhatIsNoWall)
{
    EXPECT_THROW(wall.setThickness(1e-9), InvalidArgException);
    EXPECT_THROW(wall.setHeight(0), InvalidArgException);
    // A refused value leaves the former one in place.
    EXPECT_EQ(wall.getThickness(), 300);

    EXPECT_TRUE(CWall(host).isDegenerate());
    // No curve at all, a line shorter than 1, and an arc with a radius of 100, on whose inner side
    // half the thickness, 150, would reach past the centre.
    for (const CElement2D& baseline :
         {CElement2D(), LineSegment({0, 0}, {0.9, 0}), ArcByCenter({100, 0}, {0, 0}, {0, 100}, true)}) {
        wall.setGlobalBaseline(baseline);
        EXPECT_TRUE(wall.isDegenerate()) << int(baseline.type());
    }
}

TEST_F(Wall, TurnsItsLayers)
{
    EXPECT_EQ(wall.getLayerDirection(), 1);
    wall.flipLayerDirection();
    EXPECT_EQ(wall.getLayerDirection(), 2);
    wall.flipLayerDirection();
    wall.setGlobalBaseline(ArcByCenter({5000, 0}, {0, 0}, {0, 5000}, true));
    EXPECT_EQ(wall.getLayerDirection(), 1);
    // Begin and end coincide, so this is a full circle. It gets the second direction without being
    // flipped.
    wall.setGlobalBaseline(ArcByCenter({5000, 0}, {0, 0}, {5000, 0}, true));
    EXPECT_EQ(wall.getLayerDirection(), 2);
}

TEST_F(Wall, KnowsItsMarkAndStyles)
{
    // Style 1 stands for no material and no reinforcement, as the checks below show.
    const std::map<eStyleType, std::uint32_t> none{{eStyleType::eSandwiches, 1}, {eStyleType::eReinforcementStyle, 1}};
    EXPECT_EQ(wall.getStyles(), none);
    EXPECT_FALSE(wall.isMaterialSet());
    EXPECT_FALSE(wall.getLayeredMaterial());
    EXPECT_FALSE(wall.isReinforced(model));
    EXPECT_THROW(wall.getStyleId(eStyleType::eDoorStyle), std::runtime_error);

    wall.setMark(L"W-12");
    wall.setStyleId(eStyleType::eSandwiches, 57);
    wall.setReinforcementStyleId(3);
    EXPECT_EQ(wall.getAttribute(eAttribute::WallMark).asString(), L"W-12");
    // The material of a wall is its sandwich style under another name, so both calls reach the
    // same value.
    EXPECT_EQ(wall.getMaterialId(), 57);
    EXPECT_TRUE(wall.isReinforced(model));
    wall.resetMaterialId();
    EXPECT_EQ(wall.getAttribute(eAttribute::WallMaterial).asInt(), 1);
}

TEST_F(Wall, IsVisitedAsALinearShape)
{
    // Takes just the overload for linear shapes. The using declaration keeps the others, which the
    // override would hide, and a wall has to arrive here although it is a more special class.
    struct Visitor : IConstShapeVisitor
    {
        using IConstShapeVisitor::visit;
        void visit(const CLinearShape& shape) override { visited = &shape; }
        const CLinearShape* visited = nullptr;
    } visitor;
    wall.accept(visitor);
    EXPECT_EQ(visitor.visited, &wall);
}

TEST_F(Wall, IsComparedWithOthers)
{
    wall.setIdentity(100007, {}, {});
    const std::unique_ptr<IModelObject> other = wall.cloneData();
    CWall& copy = *shapeCast<CWall>(other.get());
    EXPECT_TRUE(copy.getId().isNoName());
    // A clone of the data has no id of its own, and isEqual must not mind that.
    EXPECT_TRUE(wall.isEqual(copy));

    const auto compare = [&] {
        // Data, ids and type are compared apart. The mark and the elevation count as data alone,
        // the material as an id and part of the type, and the height as data and part of the type.
        return std::array{wall.isEqualData(copy), wall.isEqualIds(copy), wall.isSameType(copy)};
    };
    copy.setMark(L"W-12");
    EXPECT_EQ(compare(), (std::array{false, true, true}));
    copy.setMark(L"");
    copy.setMaterialId(5);
    EXPECT_EQ(compare(), (std::array{true, false, false}));
    // Undoes the change before, so that a comparison sees one difference at a time.
    copy.assign(wall);
    copy.setHeight(2500);
    EXPECT_EQ(compare(), (std::array{false, true, false}));
    copy.assign(wall);
    copy.setElevationOffset(50);
    EXPECT_EQ(compare(), (std::array{false, true, true}));
    EXPECT_EQ(wall.getElevationOffset(), 0);
}
