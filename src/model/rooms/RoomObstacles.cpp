#include "model/rooms/RoomObstacles.h"

#include "aecmath/Contours.h"
#include "aecmath/Rotation.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Column.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"

namespace aec::drawing {

std::optional<RoomObstacle> findRoomObstacle(const IModelObject& object, const IObjectProvider& model)
{
    double height = 0;
    if (shapeCast<CWall>(&object) || shapeCast<CWallFooting>(&object)) // railings bound nothing
        height = shapeCast<CLinearShape>(&object)->getHeight();
    else if (const auto* column = shapeCast<CColumn>(&object))
        height = column->getHeight();
    else if (const auto* footing = shapeCast<CSingleFooting>(&object))
        height = footing->getHeight();
    else if (const auto* room = shapeCast<CRoom>(&object); room && !room->isAutomaticRoom())
        height = room->getHeight();
    else
        return std::nullopt;
    const auto& shape = *shapeCast<CLevelBasedShape>(&object);
    const double foot = CAltitudeGetter(model).getAbsoluteBaseElevation(shape);
    return RoomObstacle{&shape, {foot, foot + height}};
}

MbRect RoomObstacle::getBox() const
{
    if (const auto* linear = shapeCast<CLinearShape>(shape)) {
        MbRect box;
        linear->getSides().addYourGabaritMtr(box, {});
        return box;
    }
    return aecmath::getRegionsGabarit(getPlan());
}

std::vector<SPtr<MbRegion>> RoomObstacle::getPlan() const
{
    std::vector<SPtr<MbRegion>> plan;
    const auto add = [&](SPtr<MbRegion> region) {
        if (region)
            plan.push_back(std::move(region));
    };
    if (const auto* linear = shapeCast<CLinearShape>(shape)) {
        add(linear->getSides().getRegion());
    } else if (const auto* footing = shapeCast<CSingleFooting>(shape)) {
        add(new MbRegion(footing->getLowerContour()));
    } else if (const auto* column = shapeCast<CColumn>(shape)) {
        const SweptSection section = column->getSweptSection();
        for (const SPtr<const MbRegion>& part : section.profile->getRegions()) {
            add(part->Duplicate());
            plan.back()->Transform(aecmath::toMatrix2D(section.frame.GetMatrixFrom()));
        }
    } else if (const auto* room = shapeCast<CRoom>(shape); room && room->getContour()) {
        add(new MbRegion(room->getContour()->Duplicate()));
    }
    return plan;
}

} // namespace aec::drawing
