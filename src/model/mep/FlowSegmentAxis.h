#pragma once

#include "kernel/Curve3D.h"
#include "model/mep/FlowSegment.h"

// Where pipes, ducts and circuits run, and how thick they are. A routed segment follows its route from the port of one
// component to that of the next.
namespace aec {

class IObjectProvider;
class ISegmentOffsetSource;

// The part of the route that a segment takes, with sharp corners. The parameters are those of the route.
struct RoutedAxis
{
    SPtr<MbCurve3D> curve; // null for a segment on no route
    double start = 0;
    double end = 0;
};
RoutedAxis getRoutedFlowSegmentAxis(const CFlowSegment& segment, const IObjectProvider& provider,
                                    const ISegmentOffsetSource* offsets = nullptr);

// The axis with its bends, sharp in rectangular ducts. Where the bend radius of the style doesn't fit, the largest does
// that fits. A segment at its dummy position has an axis without length, one without position none.
SPtr<MbCurve3D> getFlowSegmentAxis(const CFlowSegment& segment, const IObjectProvider& provider,
                                   const ISegmentOffsetSource* offsets = nullptr);

// Half way. Nothing for a segment whose route is gone.
std::optional<MbCartPoint3D> getFlowSegmentCenter(const CFlowSegment& segment, const IObjectProvider& provider);

// The start and the end of the axis, both looking along it. Empty for a segment without axis.
std::vector<MbPlacement3D> getFlowSegmentPortPlacements(const CFlowSegment& segment, const IObjectProvider& provider,
                                                        const ISegmentOffsetSource* offsets = nullptr);

// Where the section of a segment is swept from: Z along the axis, Y up, or on a riser as the run next to it carries it
// over.
MbPlacement3D getFlowSegmentStart(const CFlowSegment& segment, const SPtr<MbCurve3D>& axis,
                                  const IObjectProvider& provider);

// What the style says of the section; in mm and radians.
double getSegmentOuterSize(const CFlowSegment& segment); // a diameter, or the longer side
double getSegmentBendRadius(const CFlowSegment& segment);
double getSectionRotation(const CFlowSegment& segment); // about the axis

// The circle round the conductors of a circuit. One without conductors is as thick as if it had one.
double getCircuitProfileDiameter(const CLineElectricalCircuit& circuit);
double getBundleFactor(std::uint32_t conductorCount); // its diameter, in those of a conductor; near for more than five

} // namespace aec
