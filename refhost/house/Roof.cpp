#include "model/elements/Roof.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

using aec::drawing::CRoof;

// Hipped, but for a gable in the west; round over the bay.
void addRoof(const House& house)
{
    const MbCartPoint southWest(0, 0), southEast(10000, 0), northEast(10000, 8000), northWest(0, 8000), bay(7000, 4000);
    house.project.addOpening({.point = {0, 4000, 0}, .supportWallId = house.atticGable},
                             {{.height = 1300, .width = 1500}}, 900);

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
