/*
 * Describes a stairway by values that do not depend on where its baseline lies, so that equal
 * shapes can be found and one carried onto the other. createDescriptor copies the sizes, moves the
 * baseline into a frame at its own start and keeps that frame apart as the placement. The
 * comparison can therefore leave the placement out, and getTransitionMatrix uses just the
 * placements to lead from one stairway to its equal.
 */
#include "model/elements/StairwayDescriptor.h"

#include "aecmath/Curves.h"
#include "aecmath/Rotation.h"
#include "model/elements/Stairway.h"
#include "model/storage/IObjectProvider.h"

namespace aec::drawing {

bool operator==(const CStairwayDescriptor& a, const CStairwayDescriptor& b)
{
    using aecmath::isEqual;
    return a.alignment == b.alignment && isEqual(a.height, b.height) && isEqual(a.width, b.width) &&
           a.stepCount == b.stepCount && isEqual(a.stepLength, b.stepLength) && isEqual(a.stepHeight, b.stepHeight) &&
           aecmath::areEqualCurves(a.curve.get(), b.curve.get()) && a.form == b.form &&
           isEqual(a.thickness, b.thickness) && isEqual(a.baselineOffset, b.baselineOffset);
}

std::shared_ptr<const CStairwayDescriptor> createDescriptor(std::uint32_t id, const IObjectProvider& objects)
{
    const auto* stairway = shapeCast<CStairway>(objects.get(id));
    AEC_ASSERT(stairway);
    auto descriptor =
        std::make_shared<CStairwayDescriptor>(CStairwayDescriptor{.alignment = stairway->getAlignment(),
                                                                  .height = stairway->getHeight(),
                                                                  .width = stairway->getWidth(),
                                                                  .stepCount = stairway->getStepCount(),
                                                                  .stepLength = stairway->getStepLength(),
                                                                  .stepHeight = stairway->getStepHeight(),
                                                                  .form = stairway->getForm(),
                                                                  .thickness = stairway->getThickness(),
                                                                  .baselineOffset = stairway->getBaselineOffset(),
                                                                  .placement = {},
                                                                  .curve = nullptr});
    // A baseline that starts at (1000, 500) is kept as one that starts at (0, 0). Without a curve,
    // the placement stays the default one.
    if (const SPtr<MbCurve>& curve = stairway->getLocalBaseline().curve()) {
        descriptor->placement = aecmath::getCurvePlacement(*curve, curve->GetTMin());
        const MbMatrix into = descriptor->placement.GetMatrixInto();
        // Transform changes a curve in place, so the stairway's own baseline must be duplicated
        // first. When there is nothing to move, the descriptor shares that curve instead.
        const SPtr<MbCurve> framed = into.IsSingle() ? curve : curve->Duplicate();
        if (!into.IsSingle())
            framed->Transform(into);
        descriptor->curve = framed;
    }
    return descriptor;
}

MbMatrix3D getTransitionMatrix(const CStairwayDescriptor& first, const CStairwayDescriptor& second)
{
    // The placements are in each stairway's own coordinates, so where the stairways themselves
    // stand is not part of this matrix.
    return aecmath::toMatrix3D(aecmath::getTransitionMatrix(first.placement, second.placement));
}

} // namespace aec::drawing
