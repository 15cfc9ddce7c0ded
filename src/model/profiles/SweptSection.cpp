#include "model/profiles/SweptSection.h"

#include "aecmath/Curves3D.h"
#include "kernel/Arc3D.h"
#include "kernel/Cube.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"

namespace aec {

void SweptSection::move(const MbVector3D& by)
{
    frame.Move(by);
    way = aecmath::makeOffset(*way, by);
}

SPtr<MbSolid> SweptSection::makeBody() const
{
    std::vector<SPtr<MbContour>> contours;
    for (const SPtr<const MbRegion>& region : profile->getRegions())
        contours.insert(contours.end(), region->GetContours().begin(), region->GetContours().end());
    const MbSweptData figure(frame, std::move(contours));
    if (way->IsStraight())
        return ExtrusionSolid(figure, way->GetLimitTangent(1), {way->GetMetricLength()});
    if (way->IsA() == st_Arc3D) {
        const auto& arc = static_cast<const MbArc3D&>(*way);
        if (arc.IsCircle())
            return RevolutionSolid(figure, {arc.GetCentre(), arc.GetPlacement().GetAxisZ()}, {arc.GetAngle()});
    }
    return EvolutionSolid(figure, *way);
}

MbCube SweptSection::getGabarit() const
{
    MbCube box;
    if (!way->IsStraight()) {
        if (const SPtr<MbSolid> body = makeBody())
            body->AddYourGabaritMtr(box, MbMatrix3D());
        return box;
    }
    for (const SPtr<const MbRegion>& region : profile->getRegions())
        MakeCurve3D(*region->GetOutContour(), frame)->AddYourGabaritMtr(box, MbMatrix3D());
    if (!box.IsEmpty()) {
        MbCube end = box;
        end.Move(way->GetLimitPoint(2) - way->GetLimitPoint(1));
        box |= end;
    }
    return box;
}

} // namespace aec
