#include "model/elements/Roof.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"
#include "model/elements/Wall.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

using aec::drawing::CRoof;
using aec::drawing::CWall;
using aecmath::LineSegment;

constexpr double c_kneeHeight = 650;

std::uint32_t addWall(const House& house, HouseMaterial material, double thickness, double height,
                      const aecmath::CElement2D& baseline)
{
    return house.project.add<CWall>([&](CWall& wall) {
        wall.setLevelId(house.atticLevel);
        wall.setMaterialId(material);
        wall.setThickness(thickness);
        wall.setHeight(height);
        wall.setGlobalBaseline(baseline);
    });
}

} // namespace

// Hipped, but for a gable in the west; round over the bay. The gable wall and the inner wall reach up to it.
void addRoof(const House& house)
{
    const MbCartPoint southWest(0, 0), southEast(10000, 0), northEast(10000, 8000), northWest(0, 8000), bay(7000, 4000);
    addWall(house, OuterWall, 400, c_kneeHeight, LineSegment(southWest, southEast));
    addWall(house, OuterWall, 400, c_kneeHeight, aecmath::ArcByCenter(southEast, bay, northEast, true));
    addWall(house, OuterWall, 400, c_kneeHeight, LineSegment(northEast, northWest));
    const std::uint32_t gable = addWall(house, OuterWall, 400, 5000, LineSegment(northWest, southWest));
    addWall(house, InnerWall, 150, 5000, LineSegment({6000, 0}, {6000, 8000}));
    house.project.connectWalls();
    house.project.addOpening({.point = {0, 4000, 0}, .supportWallId = gable}, {{.height = 1300, .width = 1500}}, 900);

    house.project.add<CRoof>([&](CRoof& roof) {
        const SPtr<MbContour> outline = new MbContour;
        outline->SegmentsAdd(new MbLineSegment(southWest, southEast));
        outline->SegmentsAdd(new MbArc(bay, southEast, northEast, 1));
        outline->SegmentsAdd(new MbLineSegment(northEast, northWest));
        outline->SegmentsAdd(new MbLineSegment(northWest, southWest));
        const aec::drawing::SlopeInfo eave{35, 600, 0}, overGable{std::nullopt, 500, std::nullopt};
        roof.setLevelId(house.atticLevel);
        roof.setMaterialId(Roof);
        roof.setAreaShapeValue(240);
        roof.setElevationOffset(c_kneeHeight + 20 + 200 * std::tan(35 * std::numbers::pi / 180)); // on a plate
        roof.setGlobalBaseline(aecmath::CElement2D(outline));
        roof.setSlopesInfo({eave, eave, eave, overGable});
    });
}

} // namespace refhost
