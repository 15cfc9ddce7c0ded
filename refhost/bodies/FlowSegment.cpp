#include "model/mep/FlowSegmentAxis.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves3D.h"
#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Contour.h"
#include "kernel/Sweep.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/Connectors.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

namespace {

using namespace aec;

SPtr<MbSolid> makeRectangularDuct(const CAirDuct& duct, const DuctSectionParameters& section,
                                  const SPtr<MbCurve3D>& axis, const IObjectProvider& objects)
{
    MbPlacement3D placement = getFlowSegmentStart(duct, axis, objects);
    placement.Rotate({placement.GetOrigin(), placement.GetAxisZ()}, getSectionRotation(duct));
    const double inside = 2 * section.wallThickness;
    const MbRect inner = getSectionRect(RectSides{section.width - inside, section.height - inside});
    std::vector<SPtr<MbContour>> figure{
        aecmath::createRectContour(getSectionRect(RectSides{section.width, section.height}))};
    if (!inner.IsEmpty())
        figure.push_back(aecmath::createRectContour(inner));
    return EvolutionSolid({placement, figure}, *axis);
}

SPtr<MbSolid> makeSegment(const CFlowSegment& segment, const SPtr<MbCurve3D>& axis, const IObjectProvider& objects)
{
    const IAecStyleSource& styles = *segment.getStyleSource();
    double wall = 0;
    if (const auto* pipe = shapeCast<CMepPipe>(&segment)) {
        const PipeParameters sizes = styles.getMepPipeStyle(pipe->getStyleId()).getParameters();
        wall = (sizes.outerDiameter - sizes.innerDiameter) / 2;
    } else if (const auto* duct = shapeCast<CAirDuct>(&segment)) {
        const auto section = styles.getAirDuctStyle(duct->getStyleId()).getSectionParameters();
        if (section.section == eDuctSection::Rectangular)
            return makeRectangularDuct(*duct, section, axis, objects);
        wall = section.wallThickness;
    }
    return aecmath::createSweptDiskSolid(getSegmentOuterSize(segment) / 2, wall, *axis);
}

// From where a fitting has a port on its route to where the port really is.
MbVector3D getPortOffset(const IModelObject* object, const MbCartPoint3D& portOnRoute)
{
    const auto* fitting = shapeCast<CRouteBasedShape>(object);
    if (!fitting)
        return {};
    const std::vector<MbPlacement3D> onRoute = getConnectorPlacements(fitting);
    const std::vector<Connector> ports = Connectors().getConnectors(*fitting);
    const MbMatrix3D matrix = fitting->getMatrix();
    for (std::size_t i = 0; i < onRoute.size(); ++i)
        if ((onRoute[i].GetOrigin() * matrix).IsSame(portOnRoute, getRouteTolerance(onRoute[i])))
            for (const Connector& port : ports)
                if (port.placement.GetAxisZ() == onRoute[i].GetAxisZ())
                    return port.placement.GetOrigin() * matrix - portOnRoute;
    return {};
}

} // namespace

std::vector<MbVector3D> SegmentOffsets::getOffsets(std::uint32_t segmentId) const
{
    const auto* segment = shapeCast<CFlowSegment>(m_objects.get(segmentId));
    const SPtr<MbCurve3D> axis = segment ? getRoutedFlowSegmentAxis(*segment, m_objects).curve : nullptr;
    if (!axis)
        return {};
    std::vector<MbVector3D> offsets(aecmath::getSimpleCurves(axis).size() + 1);
    offsets.front() = getPortOffset(m_objects.get(segment->getStartItemId()), axis->GetLimitPoint(1));
    offsets.back() = getPortOffset(m_objects.get(segment->getEndItemId()), axis->GetLimitPoint(2));
    return offsets.front().IsZero() && offsets.back().IsZero() ? std::vector<MbVector3D>() : offsets;
}

Bodies makeBodies(const CFlowSegment& segment, const IObjectProvider& objects)
{
    const SegmentOffsets offsets(objects);
    const SPtr<MbCurve3D> axis = getFlowSegmentAxis(segment, objects, &offsets);
    const SPtr<MbSolid> body = axis && !axis->IsDegenerate() ? makeSegment(segment, axis, objects) : nullptr;
    return {body, body};
}

} // namespace refhost
