#pragma once

#include "kernel/Curve.h"
#include "kernel/Matrix3D.h"
#include "kernel/Placement.h"

#include <memory>

namespace aec {

class IObjectProvider;

namespace drawing {

// All that fixes the shape of a stairway but not where it stands. Stairways with equal descriptors have equal bodies,
// each in the frame of its descriptor.
struct CStairwayDescriptor
{
    int alignment;
    double height;
    double width;
    int stepCount;
    double stepLength;
    double stepHeight;
    int form;
    double thickness;
    double baselineOffset;
    MbPlacement placement;     // where the baseline starts, in the stairway's coordinates
    SPtr<const MbCurve> curve; // the baseline, as that frame sees it; null when there is none

    // Whatever the placements.
    friend bool operator==(const CStairwayDescriptor& a, const CStairwayDescriptor& b);
};

// Fails when the id is none of a stairway.
std::shared_ptr<const CStairwayDescriptor> createDescriptor(std::uint32_t id, const IObjectProvider& objects);

// Carries the frame of the first onto that of the second.
MbMatrix3D getTransitionMatrix(const CStairwayDescriptor& first, const CStairwayDescriptor& second);

} // namespace drawing
} // namespace aec
