#include "model/elements/Room.h"
#include "aecmath/Contours.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Column.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "refhost/Project.h"

using namespace aec;
using namespace aec::drawing;

// A room of 4800 by 3800 between walls, and what stands in it.
TEST(Room, IsWhatStandsInItLeavesFree)
{
    refhost::Project project(L"House");
    const MbCartPoint corners[] = {{0, 0}, {5000, 0}, {5000, 4000}, {0, 4000}};
    for (int i = 0; i < 4; ++i)
        project.add<CWall>([&](CWall& wall) {
            wall.setThickness(200);
            wall.setGlobalBaseline(aecmath::LineSegment(corners[i], corners[(i + 1) % 4]));
        });
    project.connectWalls();
    const std::uint32_t id = project.add<CRoom>([](CRoom& room) { room.setSeedPoint(MbCartPoint(1000, 1000)); });
    const auto getArea = [&] {
        project.findRooms();
        return project.get<CRoom>(id).getArea() / 1e6;
    };
    EXPECT_NEAR(getArea(), 18.24, 1e-9);

    const CParametrizedSectionProfile profile(aecmath::ProfileRectangleDesc{400, 400});
    const std::uint32_t post = project.styles()
                                   .getSectionStyles(eStyleType::eColumnStyle)
                                   .registerStyle({getStyleTypeGuid(eStyleType::eColumnStyle), 0, L"Post", profile});
    const auto addColumn = [&](const MbCartPoint3D& foot) {
        project.add<CColumn>([&](CColumn& column) {
            column.setStyleId(post);
            column.setPlacement(MbPlacement3D(foot));
        });
    };
    addColumn({3000, 2000, 0}); // stands free
    EXPECT_NEAR(getArea(), 18.24, 1e-9);
    addColumn({100, 100, 0}); // a quarter of it stands in the room
    addColumn({4900, 3900, -3000});
    EXPECT_NEAR(getArea(), 18.24 - 0.04, 1e-9);
    project.add<CSingleFooting>([](CSingleFooting& footing) {
        footing.setPlacement(MbPlacement3D({2500, 100, 0}));
        footing.setAttributes(
            {{eAttribute::SingleFootingLowerWidth, 500.}, {eAttribute::SingleFootingLowerDepth, 500.}});
    });
    EXPECT_NEAR(getArea(), 18.24 - 0.04 - 0.125, 1e-9);
}
