/*
 * Builds slabs and their openings as upright extrusions of an outline between two heights. A floor
 * is made whole first and then loses the bodies of the openings it owns, which gives its uncut and
 * its finished body. Openings go through the same steps, so they can be shown by themselves or
 * serve as cutters.
 */
#include "aecmath/Contours.h"
#include "kernel/Boolean.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/elements/AltitudeGetter.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/Floors.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;

namespace {

// The base elevation is the upper face and the area shape value reaches down from it: 3000 and 200
// give the heights 2800 to 3000.
MbRect1D getHeights(const CFlatShape& shape, const IObjectProvider& objects)
{
    const double top = CAltitudeGetter(objects).getAbsoluteBaseElevation(shape);
    return {top - shape.getAreaShapeValue(), top};
}

} // namespace

SPtr<MbSolid> makeFlatBody(const CFlatShape& shape, const MbRect1D& heights)
{
    if (shape.isDegenerate() || shape.isContourSelfIntersecting())
        return nullptr;
    // Closing the gaps changes the contour, so it is done on a copy and not on the shape's own.
    const SPtr<MbContour> outline = shape.getContour()->Duplicate();
    aecmath::removeContourGaps(*outline, true); // arcs end beside corners that were rounded
    return ExtrusionSolid({MbPlacement3D(MbCartPoint3D(0, 0, heights.min)), outline}, MbVector3D::zAxis,
                          {heights.GetScale()});
}

SPtr<MbSolid> cutByOpenings(const SPtr<MbSolid>& body, const IModelObject& owner, const IObjectProvider& objects)
{
    if (!body)
        return nullptr;
    const MbCube box = body->GetGabarit();
    std::vector<SPtr<MbSolid>> openings;
    for (const std::uint32_t id : owner.getOwnedIds())
        if (const auto* opening = shapeCast<COpening>(objects.get(id))) {
            // No skin stays where the opening ends at a face.
            constexpr double reach = 5;
            // In a slab from 2800 to 3000, an opening of the same heights is cut from 2795 to
            // 3005. One that ends at 2900 keeps that end, so a recess stays as deep as it was
            // drawn.
            MbRect1D heights = getHeights(*opening, objects);
            if (heights.min < box.pmin.z + reach)
                heights.min -= reach;
            if (heights.max > box.pmax.z - reach)
                heights.max += reach;
            openings.push_back(makeFlatBody(*opening, heights));
        }
    // Without openings the same solid comes back, so the uncut and the finished body of a floor
    // may be one object.
    return openings.empty() ? body : UnionResult(*body, openings, bo_Difference);
}

Bodies makeBodies(const CFloor& floor, const IObjectProvider& objects)
{
    const SPtr<MbSolid> body = makeFlatBody(floor, getHeights(floor, objects));
    return {body, cutByOpenings(body, floor, objects)};
}

Bodies makeBodies(const COpening& opening, const IObjectProvider& objects)
{
    const SPtr<MbSolid> body = makeFlatBody(opening, getHeights(opening, objects));
    return {body, body};
}

} // namespace refhost
