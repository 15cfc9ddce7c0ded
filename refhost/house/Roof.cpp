#include "model/elements/Roof.h"
#include "kernel/Arc.h"
#include "kernel/Contour.h"
#include "kernel/Line.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

using aec::drawing::CRoof;

// Hipped, but for a gable in the west; round over the bay. The wing has its eaves at the floor of the attic and its
// gable in the south.
void addRoof(const House& house)
{
    const MbCartPoint southWest(0, 0), southEast(10000, 0), northEast(10000, 8000), northWest(0, 8000), bay(7000, 4000);
    house.project.add<CRoof>([&](CRoof& roof) {
        const MbCartPoint corners[] = {
            northWest,           southWest, c_wing.GetVertex(3), c_wing.GetVertex(0), c_wing.GetVertex(1),
            c_wing.GetVertex(2), southEast};
        const SPtr<MbContour> outline = MbContour::Polyline(corners, false);
        outline->SegmentsAdd(new MbArc(bay, southEast, northEast, 1));
        outline->SegmentsAdd(new MbLineSegment(northEast, northWest));
        const aec::drawing::SlopeInfo eave{35, 600, 0}, wingEave{35, 400, -c_kneeHeight},
            gable{std::nullopt, 500, std::nullopt};
        roof.setLevelId(house.atticLevel);
        roof.setMaterialId(Roof);
        roof.setAreaShapeValue(240);
        roof.setElevationOffset(c_kneeHeight + 20 + 200 * std::tan(35 * std::numbers::pi / 180)); // on a plate
        roof.setGlobalBaseline(aecmath::CElement2D(outline));
        roof.setSlopesInfo({gable, eave, wingEave, gable, wingEave, eave, eave, eave});
    });
}

} // namespace refhost
