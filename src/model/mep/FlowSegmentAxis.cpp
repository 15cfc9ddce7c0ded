/*
 * Derives the run of a segment from its route each time it is asked for. The route's path is
 * trimmed between the components at the ends, moved by the offsets if there are any, and then
 * rounded at the corners unless the duct is rectangular. Ports are placed on that finished axis,
 * whereas the centre is taken from the sharp one without offsets. Sizes and bend radii come from
 * the style of the segment, by its kind.
 */
#include "model/mep/FlowSegmentAxis.h"

#include "aecmath/Contours.h"
#include "aecmath/Curves3D.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IShapeGeometrySource.h"
#include "kernel/Fillet.h"
#include "kernel/Line3D.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/storage/IObjectProvider.h"

#include <glog/logging.h>

#include <numbers>

namespace aec {

namespace {

const CMepRoute* findRouteOf(const CFlowSegment& segment, const IObjectProvider& provider)
{
    return segment.isRouted() ? findRoute(provider, segment.getRouteId()) : nullptr;
}

// Takes one offset for each corner, both ends included, and needs at least one. Neighbouring
// pieces share the offset of their corner, so the moved axis stays connected.
SPtr<MbCurve3D> moveAxis(const SPtr<MbCurve3D>& axis, const std::vector<MbVector3D>& offsets)
{
    const auto moved = [](const MbCurve3D& line, const MbVector3D& start, const MbVector3D& end) {
        return new MbLineSegment3D(line.GetLimitPoint(1) + start, line.GetLimitPoint(2) + end);
    };
    // A single line has no inner corners, so just the first and the last offset matter.
    if (axis->IsA() == st_LineSegment3D)
        return moved(*axis, offsets.front(), offsets.back());

    const std::vector<SPtr<MbCurve3D>> pieces = aecmath::getSimpleCurves(axis);
    // Three pieces need four offsets. With another number they can't be matched to corners, and
    // the first one serves for the whole axis.
    if (offsets.size() != pieces.size() + 1)
        return aecmath::makeOffset(*axis, offsets.front());
    std::vector<SPtr<MbCurve3D>> result;
    for (std::size_t i = 0; i < pieces.size(); ++i)
        result.push_back(moved(*pieces[i], offsets[i], offsets[i + 1]));
    return new MbContour3D(std::move(result));
}

// The radii with which the corners of an axis can be rounded: the wanted one, or less where two bends share a piece
// that is too short for both.
std::vector<double> fitBendRadii(const std::vector<SPtr<MbCurve3D>>& pieces, double radius)
{
    // Needs at least one piece, as the count is unsigned; bendAxis calls this with two or more.
    const std::size_t corners = pieces.size() - 1;
    std::vector<double> lengths; // that each bend takes from its pieces
    for (std::size_t i = 0; i < corners; ++i) {
        const double turn = pieces[i]->GetLimitTangent(2).Angle(pieces[i + 1]->GetLimitTangent(1));
        const bool isBend = turn < std::numbers::pi - aecmath::AnglePrecise::epsilon(); // else it runs back
        // A bend of radius r through an angle a begins r * tan(a / 2) before the corner. At 90
        // degrees a radius of 100 takes 100 from both pieces. For a piece that runs straight back
        // the tangent would grow without bound, so it counts as taking nothing.
        lengths.push_back(isBend ? radius * std::tan(turn / 2) : 0);
    }
    std::vector<double> radii(corners, radius);
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const double taken = (i > 0 ? lengths[i - 1] : 0) + (i < corners ? lengths[i] : 0);
        const double length = pieces[i]->GetMetricLength();
        if (taken <= length)
            continue;
        // Both bends of a short piece shrink in the same proportion. Two square bends of radius
        // 100 want 200 of a piece of 150, so each gets 100 * 150 / 200 = 75. A corner keeps the
        // smaller result of its two pieces. The first and the last piece have one corner only,
        // hence the limits of the loop.
        for (std::size_t corner = i > 0 ? i - 1 : 0; corner <= std::min(i, corners - 1); ++corner)
            radii[corner] = std::min(radii[corner], radius * length / taken);
    }
    return radii;
}

SPtr<MbCurve3D> bendAxis(const SPtr<MbCurve3D>& axis, const CFlowSegment& segment)
{
    const std::vector<SPtr<MbCurve3D>> pieces = aecmath::joinStraightCurves(aecmath::getSimpleCurves(axis));
    const SPtr<MbContour3D> sharp = aecmath::createContour3D(pieces);
    const double radius = getSegmentBendRadius(segment);
    // Without a corner or a radius there is nothing to round. This also keeps fitBendRadii from
    // getting fewer than two pieces.
    if (pieces.size() < 2 || aecmath::MetricPrecise(radius) <= 0)
        return sharp;

    const std::vector<double> radii = fitBendRadii(pieces, radius);
    const SPtr<MbContour3D> bent = CreateContourFillets(*sharp, radii);
    const bool isSound = bent && bent->IsSmoothConnected();
    // The warning covers two cases: bends made with a smaller radius, which are still used, and
    // bends that failed, for which the sharp axis is returned.
    if (!isSound || std::ranges::any_of(radii, [&](double fitting) { return fitting < radius; }))
        LOG(WARNING) << "Segment " << segment.getId().getItemId() << " has no room for bends of " << radius << " mm";
    return isSound ? bent : sharp;
}

const IAecStyleSource& stylesOf(const CFlowSegment& segment)
{
    return *segment.getStyleSource();
}

// The circuit style only names its conductor style, so this takes two lookups. Like getPipe and
// getDuctStyle it casts unchecked: the caller must know the kind of the segment.
ConductorParameters getConductor(const CFlowSegment& circuit)
{
    const IAecStyleSource& styles = stylesOf(circuit);
    const auto style =
        styles.getLineElectricalCircuitStyle(static_cast<const CLineElectricalCircuit&>(circuit).getStyleId());
    return styles.getConductorStyle(style.getParameters().conductorStyleId).getParameters();
}

PipeParameters getPipe(const CFlowSegment& pipe)
{
    return stylesOf(pipe).getMepPipeStyle(static_cast<const CMepPipe&>(pipe).getStyleId()).getParameters();
}

CAirDuctStyleDescription getDuctStyle(const CFlowSegment& duct)
{
    return stylesOf(duct).getAirDuctStyle(static_cast<const CAirDuct&>(duct).getStyleId());
}

} // namespace

RoutedAxis getRoutedFlowSegmentAxis(const CFlowSegment& segment, const IObjectProvider& provider,
                                    const ISegmentOffsetSource* offsets)
{
    const CMepRoute* route = findRouteOf(segment, provider);
    if (!route)
        return {};
    const MbCurve3D& path = *route->getPath();
    // An end without an item, or with one that has no ends on this path, keeps the limit of the
    // route.
    RoutedAxis axis{nullptr, path.GetTMin(), path.GetTMax()};
    const auto findEnds = [&](bool hasItem, std::uint32_t id) {
        const auto* item = hasItem ? shapeCast<CRouteBasedShape>(provider.get(id)) : nullptr;
        return item ? findPipeEnds(*item, path) : std::nullopt;
    };
    // The segment begins where its start item ends and stops where its end item begins. With items
    // from 0.9 to 1.1 and from 2.4 to 2.6 it runs from 1.1 to 2.4.
    if (const auto ends = findEnds(segment.hasStartItem(), segment.getStartItemId()))
        axis.start = ends->after.t;
    if (const auto ends = findEnds(segment.hasEndItem(), segment.getEndItemId()))
        axis.end = ends->before.t;
    if (axis.start >= axis.end || path.CalculateLength(axis.start, axis.end) <= c_leastPipe)
        return {}; // the components leave no room
    axis.curve = path.Trimmed(axis.start, axis.end);
    if (!axis.curve)
        return {};

    // Only the curve moves; start and end remain parameters of the route's own path.
    if (const auto moves = offsets ? offsets->getOffsets(segment.getId()) : std::vector<MbVector3D>(); !moves.empty())
        axis.curve = moveAxis(axis.curve, moves);
    return axis;
}

SPtr<MbCurve3D> getFlowSegmentAxis(const CFlowSegment& segment, const IObjectProvider& provider,
                                   const ISegmentOffsetSource* offsets)
{
    if (segment.hasDummyPosition())
        return new MbLineSegment3D(segment.getDummyPosition(), segment.getDummyPosition());
    const SPtr<MbCurve3D> axis = getRoutedFlowSegmentAxis(segment, provider, offsets).curve;
    // The kind is tested before getDuctStyle, whose cast holds for ducts alone.
    const bool isSharp = axis && segment.getSegmentKind() == eSegmentKind::AirDuct &&
                         getDuctStyle(segment).getSectionParameters().section == eDuctSection::Rectangular;
    return !axis || isSharp ? axis : bendAxis(axis, segment);
}

std::optional<MbCartPoint3D> getFlowSegmentCenter(const CFlowSegment& segment, const IObjectProvider& provider)
{
    // A segment with neither position fails here, so ask hasPosition first.
    if (!segment.isRouted())
        return segment.getDummyPosition();
    const SPtr<MbCurve3D> axis = getRoutedFlowSegmentAxis(segment, provider).curve;
    return axis ? std::optional(aecmath::getMiddlePoint(*axis)) : std::nullopt;
}

std::vector<MbPlacement3D> getFlowSegmentPortPlacements(const CFlowSegment& segment, const IObjectProvider& provider,
                                                        const ISegmentOffsetSource* offsets)
{
    const SPtr<MbCurve3D> axis = getFlowSegmentAxis(segment, provider, offsets);
    if (!axis)
        return {};
    return {{axis->GetLimitPoint(1), axis->GetLimitTangent(1)}, {axis->GetLimitPoint(2), axis->GetLimitTangent(2)}};
}

MbPlacement3D getFlowSegmentStart(const CFlowSegment& segment, const SPtr<MbCurve3D>& axis,
                                  const IObjectProvider& provider)
{
    MbPlacement3D start = aecmath::createRoutePlacement(axis->GetLimitTangent(1));
    // On a vertical axis "up" gives no direction for Y. The segment's own runs are tried first,
    // then those of the whole route, seen from the middle of the axis. If neither helps, the
    // placement stays as createRoutePlacement made it.
    if (start.GetAxisZ().Colinear(MbVector3D::zAxis)) {
        const SPtr<MbContour3D> own = aecmath::createContour3D(aecmath::getSimpleCurves(axis));
        if (!aecmath::tuneToNearestRun(start, axis->GetLimitPoint(1), *own))
            if (const CMepRoute* route = findRouteOf(segment, provider))
                aecmath::tuneToNearestRun(start, aecmath::getMiddlePoint(*axis), *route->getPath());
    }
    // The placement was made from a direction alone, so its origin is set last.
    start.SetOrigin(axis->GetLimitPoint(1));
    return start;
}

double getSegmentOuterSize(const CFlowSegment& segment)
{
    switch (segment.getSegmentKind()) {
    case eSegmentKind::Pipe:
        return getPipe(segment).outerDiameter;
    case eSegmentKind::AirDuct: {
        const DuctSectionParameters section = getDuctStyle(segment).getSectionParameters();
        return section.section == eDuctSection::Circular ? section.diameter : std::max(section.width, section.height);
    }
    case eSegmentKind::LineElectricalCircuit:
        return getCircuitProfileDiameter(static_cast<const CLineElectricalCircuit&>(segment));
    }
    return 0;
}

double getSegmentBendRadius(const CFlowSegment& segment)
{
    switch (segment.getSegmentKind()) {
    case eSegmentKind::Pipe:
        return getPipe(segment).bendRadius;
    case eSegmentKind::AirDuct:
        return getDuctStyle(segment).getSectionParameters().bendRadius;
    case eSegmentKind::LineElectricalCircuit: {
        const ConductorParameters conductor = getConductor(segment);
        // The factor applies to one conductor, not to the bundle: 4 times 10 mm gives 40 mm.
        return conductor.bendRadiusFactor * conductor.outerDiameter;
    }
    }
    return 0;
}

double getSectionRotation(const CFlowSegment& segment)
{
    const auto* duct = shapeCast<CAirDuct>(&segment);
    return duct ? duct->getRotation() * std::numbers::pi / 180 : 0;
}

double getCircuitProfileDiameter(const CLineElectricalCircuit& circuit)
{
    const auto style = stylesOf(circuit).getLineElectricalCircuitStyle(circuit.getStyleId());
    // Three conductors of 5 mm give 2.154 * 5 = 10.77 mm.
    return getBundleFactor(style.getParameters().conductorCount) * getConductor(circuit).outerDiameter;
}

double getBundleFactor(std::uint32_t conductorCount)
{
    // Indexed by the count itself, so entry 0 is there for a circuit without conductors.
    static constexpr double factors[] = {1, 1, 2, 2.154, 2.414, 2.701};
    if (conductorCount < std::size(factors))
        return factors[conductorCount];
    constexpr double filledShare = 0.7; // of a large bundle's area
    // n conductors of diameter 1 fill that share of a circle of diameter D when n = 0.7 * D * D.
    // Seven give the root of 10, about 3.16.
    return std::sqrt(conductorCount / filledShare);
}

} // namespace aec
