/*
 * Turns a flat section and a way into a solid, its volume and its bounding box. A straight way is
 * told apart first, then a circular arc where that matters, and the rest goes through a general
 * sweep. Volume and box are worked out without a solid where they can be, so a change to how the
 * body is placed has to be matched in those shortcuts.
 */
#include "model/profiles/SweptSection.h"

#include "aecmath/Curves3D.h"
#include "kernel/Arc3D.h"
#include "kernel/Cube.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"

namespace aec {

namespace {

MbAxis3D axisOf(const MbArc3D& arc)
{
    return {arc.GetCentre(), arc.GetPlacement().GetAxisZ()};
}

} // namespace

void SweptSection::move(const MbVector3D& by)
{
    frame.Move(by);
    // The curve is held as const and may be shared, so it is replaced, not moved in place.
    way = aecmath::makeOffset(*way, by);
}

const MbArc3D* SweptSection::findArc() const
{
    // The type alone doesn't settle it, since an arc of an ellipse has the same type but no single
    // radius to turn by.
    const auto* arc = way->IsA() == st_Arc3D ? static_cast<const MbArc3D*>(way.get()) : nullptr;
    return arc && arc->IsCircle() ? arc : nullptr;
}

SPtr<MbSolid> SweptSection::makeBody() const
{
    if (way->IsStraight()) {
        const SPtr<const MbSolid> prism = profile->getPrism(way->GetMetricLength());
        if (!prism)
            return nullptr;
        MbPlacement3D bottom = frame;
        // The prism rises along the frame's Z, so for a way against Z it starts from the far end
        // instead. With Z up and a way from 0 to -3, the start moves to -3 and the prism fills -3
        // to 0.
        if (const MbVector3D along = way->GetLimitPoint(2) - way->GetLimitPoint(1); along * frame.GetAxisZ() < 0)
            bottom.Move(along);
        const SPtr<MbSolid> body = prism->Duplicate();
        body->Transform(bottom.GetMatrixFrom());
        return body;
    }
    const MbSweptData figure(frame, getContours(profile->getRegions()));
    if (const MbArc3D* arc = findArc())
        return RevolutionSolid(figure, axisOf(*arc), {arc->GetAngle()});
    return EvolutionSolid(figure, *way);
}

// The area times the way of its centre of mass.
double SweptSection::getVolume() const
{
    if (way->IsStraight())
        return profile->getArea() * way->GetMetricLength();
    if (const MbArc3D* arc = findArc()) {
        const MbCartPoint3D center = frame.PointOn(profile->getCenter());
        // An area of 2 whose centre lies 3 from the axis, turned by 1.57 radians, gives 2 * 3 *
        // 1.57 = 9.42.
        return profile->getArea() * center.DistanceToPoint(axisOf(*arc).PointProjection(center)) * arc->GetAngle();
    }
    const SPtr<MbSolid> body = makeBody();
    return body ? body->GetVolume() : 0;
}

MbCube SweptSection::getGabarit() const
{
    MbCube box;
    if (!way->IsStraight()) {
        if (const SPtr<MbSolid> body = makeBody())
            body->AddYourGabaritMtr(box, MbMatrix3D());
        return box;
    }
    // Holes can't widen the box, so the outer contours are enough.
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
