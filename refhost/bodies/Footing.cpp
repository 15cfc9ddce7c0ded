/*
 * Builds the bodies of footings under single supports and under walls. Single footings are stacked
 * from upright blocks over their contours. Wall footings are extruded over the region of their
 * sides when these are upright, and otherwise swept as a trapezoid along the centreline. No cuts
 * are made here, so the uncut and the finished body are the same solid.
 */
#include "kernel/Boolean.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/WallFooting.h"
#include "model/openings/Hole.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

namespace {

SPtr<MbSolid> makePart(const SPtr<MbContour>& outline, double bottom, double height)
{
    return ExtrusionSolid({MbPlacement3D(MbCartPoint3D(0, 0, bottom)), outline}, MbVector3D::zAxis, {height});
}

} // namespace

// An upper part of its own takes the upper half.
Bodies makeBodies(const drawing::CSingleFooting& footing, const IObjectProvider& objects)
{
    const double bottom = CAltitudeGetter(objects).getAbsoluteBaseElevation(footing), height = footing.getHeight();
    // Form 1 is one block over the lower contour, at full height.
    if (footing.getForm() == 1) {
        const SPtr<MbSolid> block = makePart(footing.getLowerContour(), bottom, height);
        return {block, block};
    }
    // With the bottom at -1000 and a height of 600, the lower part ends at -700 and the upper one
    // goes on from there to -400.
    const SPtr<MbSolid> lower = makePart(footing.getLowerContour(), bottom, height / 2);
    const SPtr<MbSolid> upper = makePart(footing.getUpperContour(), bottom + height / 2, height / 2);
    // Without an upper part the lower one stands alone; without a lower one there is no body.
    const SPtr<MbSolid> body = lower && upper ? UnionResult(*lower, std::vector{upper}, bo_Union) : lower;
    return {body, body};
}

// Joints count only where the sides are upright.
Bodies makeBodies(const drawing::CWallFooting& footing, const IObjectProvider& objects)
{
    const MbRect1D heights = getAbsoluteVerticalExtent(footing, objects);
    const double height = heights.GetScale(), lower = footing.getLowerWidth() / 2, upper = footing.getUpperWidth() / 2;
    SPtr<MbSolid> body;
    // The region of the sides can be extruded as it is, but it can't give sloping faces.
    if (lower == upper) {
        body = ExtrusionSolid({MbPlacement3D(MbCartPoint3D(0, 0, heights.min)), *footing.getSides().getRegion()},
                              MbVector3D::zAxis, {height});
    } else {
        // The centreline is laid at the underside, so the section can rise from zero.
        const SPtr<MbCurve3D> way =
            MakeCurve3D(*footing.getCenterline().curve(), MbPlacement3D(MbCartPoint3D(0, 0, heights.min)));
        const MbVector3D along = way->GetLimitTangent(1);
        // Widths of 600 below and 400 above with a height of 300 give (-300, 0), (300, 0), (200,
        // 300) and (-200, 300).
        const MbCartPoint corners[] = {{-lower, 0}, {lower, 0}, {upper, height}, {-upper, height}};
        // The cross product with the vertical lies level and across the run, so x of the section
        // measures width and y measures height.
        body = EvolutionSolid({MbPlacement3D(along | MbVector3D::zAxis, MbVector3D::zAxis, way->GetLimitPoint(1)),
                               MbContour::Polyline(corners, true)},
                              *way);
    }
    return {body, body};
}

} // namespace refhost
