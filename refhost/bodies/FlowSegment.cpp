#include "model/mep/FlowSegmentAxis.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves3D.h"
#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Contour.h"
#include "kernel/Sweep.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

namespace {

using namespace aec;

SPtr<MbSolid> makeRectangularDuct(const CAirDuct& duct, const DuctSectionParameters& section, const MbCurve3D& axis)
{
    MbPlacement3D placement = aecmath::createRoutePlacement(axis.GetLimitTangent(1));
    placement.SetOrigin(axis.GetLimitPoint(1));
    placement.Rotate({placement.GetOrigin(), placement.GetAxisZ()}, getSectionRotation(duct));
    const double inside = 2 * section.wallThickness;
    const MbRect inner = getSectionRect(RectSides{section.width - inside, section.height - inside});
    std::vector<SPtr<MbContour>> figure{
        aecmath::createRectContour(getSectionRect(RectSides{section.width, section.height}))};
    if (!inner.IsEmpty())
        figure.push_back(aecmath::createRectContour(inner));
    return EvolutionSolid({placement, figure}, axis);
}

SPtr<MbSolid> makeSegment(const CFlowSegment& segment, const MbCurve3D& axis)
{
    const IAecStyleSource& styles = *segment.getStyleSource();
    double wall = 0;
    if (const auto* pipe = shapeCast<CMepPipe>(&segment)) {
        const PipeParameters sizes = styles.getMepPipeStyle(pipe->getStyleId()).getParameters();
        wall = (sizes.outerDiameter - sizes.innerDiameter) / 2;
    } else if (const auto* duct = shapeCast<CAirDuct>(&segment)) {
        const auto section = styles.getAirDuctStyle(duct->getStyleId()).getSectionParameters();
        if (section.section == eDuctSection::Rectangular)
            return makeRectangularDuct(*duct, section, axis);
        wall = section.wallThickness;
    }
    return aecmath::createSweptDiskSolid(getSegmentOuterSize(segment) / 2, wall, axis);
}

} // namespace

Bodies makeBodies(const CFlowSegment& segment, const IObjectProvider& objects)
{
    const SPtr<MbCurve3D> axis = getFlowSegmentAxis(segment, objects);
    const SPtr<MbSolid> body = axis && !axis->IsDegenerate() ? makeSegment(segment, *axis) : nullptr;
    return {body, body};
}

} // namespace refhost
