/*
 * Builds pipes and ducts by sweeping their section along the axis of the segment. The axis comes
 * from the route, but its ends may have to move to the ports of eccentric fittings; makeBodies
 * hands a SegmentOffsets to the axis calculation for this. The offsets are measured between the
 * real port and the point on the route where the pipe would end.
 */
#include "model/mep/FlowSegmentAxis.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves3D.h"
#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Contour.h"
#include "kernel/Sweep.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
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
    // Turns the section about the direction in which the duct sets out, before it is swept.
    placement.Rotate({placement.GetOrigin(), placement.GetAxisZ()}, getSectionRotation(duct));
    // The wall is taken off on both sides: 400 by 200 with a wall of 1 leaves 398 by 198 inside.
    const double inside = 2 * section.wallThickness;
    const MbRect inner = getSectionRect(RectSides{section.width - inside, section.height - inside});
    std::vector<SPtr<MbContour>> figure{
        aecmath::createRectContour(getSectionRect(RectSides{section.width, section.height}))};
    // The inner contour makes the duct hollow. An empty one is left out, and the duct becomes a
    // full bar.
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
        // An outer diameter of 110 and an inner one of 100 give a wall of 5.
        wall = (sizes.outerDiameter - sizes.innerDiameter) / 2;
    } else if (const auto* duct = shapeCast<CAirDuct>(&segment)) {
        const auto section = styles.getAirDuctStyle(duct->getStyleId()).getSectionParameters();
        if (section.section == eDuctSection::Rectangular)
            return makeRectangularDuct(*duct, section, axis, objects);
        wall = section.wallThickness;
    }
    // The disk takes a radius, the outer size is a diameter. Segments that are neither pipes nor
    // ducts arrive with a wall of 0.
    return aecmath::createSweptDiskSolid(getSegmentOuterSize(segment) / 2, wall, *axis);
}

// From where a pipe ends on its route to where the port of the fitting really is.
MbVector3D getPortOffset(const IModelObject* object, const MbCurve3D& path, PipeEnd PipeEnds::*end)
{
    // An object that is null or no route-based shape has no ends, so it falls through to the zero
    // offset below.
    const auto* fitting = shapeCast<CRouteBasedShape>(object);
    const std::optional<PipeEnds> ends = fitting ? findPipeEnds(*fitting, path) : std::nullopt;
    const PipeEnd onRoute = ends ? (*ends).*end : PipeEnd();
    if (!onRoute.port)
        return {};
    // The port number belongs to the placements on the route, not to the list of real connectors,
    // so the real port is found by its direction. Without a match the offset is zero.
    const MbVector3D outwards = getConnectorPlacements(fitting)[*onRoute.port].GetAxisZ();
    for (const Connector& port : Connectors().getConnectors(*fitting))
        if (port.placement.GetAxisZ() == outwards)
            return port.placement.GetOrigin() * fitting->getMatrix() - path.PointOn(onRoute.t);
    return {};
}

} // namespace

std::vector<MbVector3D> SegmentOffsets::getOffsets(std::uint32_t segmentId) const
{
    const auto* segment = shapeCast<CFlowSegment>(m_objects.get(segmentId));
    const SPtr<MbCurve3D> axis = segment ? getRoutedFlowSegmentAxis(*segment, m_objects).curve : nullptr;
    if (!axis)
        return {};
    // One offset for each corner point of the axis, ends included: three simple curves have four.
    // Those between the ends stay zero.
    std::vector<MbVector3D> offsets(aecmath::getSimpleCurves(axis).size() + 1);
    const MbCurve3D& path = *findRoute(m_objects, segment->getRouteId())->getPath();
    // The segment starts where the route goes on after its first fitting, and ends where it comes
    // up to the last one, hence after here and before below.
    offsets.front() = getPortOffset(m_objects.get(segment->getStartItemId()), path, &PipeEnds::after);
    offsets.back() = getPortOffset(m_objects.get(segment->getEndItemId()), path, &PipeEnds::before);
    // An empty list means that nothing moves, as it does for a segment without an axis.
    return offsets.front().IsZero() && offsets.back().IsZero() ? std::vector<MbVector3D>() : offsets;
}

Bodies makeBodies(const CFlowSegment& segment, const IObjectProvider& objects)
{
    const SegmentOffsets offsets(objects);
    const SPtr<MbCurve3D> axis = getFlowSegmentAxis(segment, objects, &offsets);
    // An axis that is missing or has shrunk to nothing gives null bodies instead of a failed
    // sweep.
    const SPtr<MbSolid> body = axis && !axis->IsDegenerate() ? makeSegment(segment, axis, objects) : nullptr;
    return {body, body};
}

} // namespace refhost
