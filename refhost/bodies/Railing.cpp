/*
 * Builds a railing from equal square posts and a rail swept over them, both for one on its own
 * baseline and for one on a ramp or a stair. The two makeBodies reduce their railing to a line in
 * plan with a function for the height of its foot, and makeRailing does the rest. On a host that
 * function comes from a slope, which measures how far along the centre line a place lies. The edge
 * and the centre line therefore have to be in the same coordinates whenever heights are asked for.
 */
#include "model/elements/Railing.h"
#include "aecmath/Rotation.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/RailingByObjectBaselineGetter.h"
#include "model/elements/Ramp.h"
#include "model/elements/Stairway.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/bodies/Bodies.h"

namespace refhost {

using namespace aec;
using drawing::CRailing;
using drawing::CRailingByObject;
using drawing::CRamp;
using drawing::CStairway;

namespace {

constexpr double c_postWidth = 40;
constexpr double c_spacing = 1000; // of the posts on stairs and ramps

SPtr<MbContour> makeRectangle(double width, double height)
{
    const double x = width / 2, y = height / 2;
    const MbCartPoint corners[] = {{-x, -y}, {x, -y}, {x, y}, {-x, y}};
    return MbContour::Polyline(corners, true);
}

// A line in plan, and how high the posts stand at its places; all in model coordinates.
struct RailingLine
{
    aecmath::CElement2D plan;
    // Takes a parameter of plan's curve, not a length along it.
    std::function<double(double t)> foot;

    MbCartPoint3D at(double t) const
    {
        const MbCartPoint point = plan.curve()->PointOn(t);
        return {point.x, point.y, foot(t)};
    }
};

std::shared_ptr<const SolidDefinition> define(std::uint8_t id, const SPtr<MbSolid>& solid)
{
    auto definition = std::make_shared<SolidDefinition>();
    definition->solid = solid;
    // The first byte tells the definitions of one railing apart: 1 is the post, 2 the rail.
    definition->id.bytes[0] = id;
    return definition;
}

SPtr<MbSolid> sweepRail(const MbContour3D& way)
{
    // The section's X lies level across the way and its Y points up: along (1, 0, 0), across is
    // (0, 1, 0) and the other axis (0, 0, 1). The way must not begin upright, or across would be
    // null.
    const MbVector3D along = way.GetLimitTangent(1), across = MbVector3D::zAxis | along;
    return MitredSolid({MbPlacement3D(across, along | across, way.GetLimitPoint(1)),
                        makeRectangle(CRailing::getRailWidth(), CRailing::getRailHeight())},
                       way);
}

// Arcs are followed in short pieces.
SPtr<MbSolid> makeRail(const RailingLine& line, double height)
{
    const SPtr<MbContour> contour = line.plan.asContour();
    const auto count = contour ? int(contour->GetSegmentsCount()) : 1;
    SPtr<MbContour3D> way(new MbContour3D);
    MbCartPoint3D last = line.at(line.plan.tBegin());
    for (int i = 0; i < count; ++i) {
        const int pieces = (contour ? contour->GetSegment(i) : line.plan.curve())->IsStraight() ? 1 : 24;
        for (int piece = 1; piece <= pieces; ++piece) {
            // Each segment has an equal share of the parameters, whatever its length. Of 3
            // segments, piece 12 of 24 in the second gives (1 + 0.5) / 3 = 0.5, the middle of the
            // range.
            const double part = (i + double(piece) / pieces) / count;
            const MbCartPoint3D next = line.at(std::lerp(line.plan.tBegin(), line.plan.tEnd(), part));
            way->AddSegment(new MbLineSegment3D(last, next));
            last = next;
        }
    }
    way->Move({0, 0, height});
    // One sweep with mitres is tried first. If it gives nothing, each segment is swept alone and
    // the pieces are merged.
    if (SPtr<MbSolid> rail = sweepRail(*way))
        return rail;
    std::vector<SPtr<MbSolid>> pieces; // of a line that turns nearly straight back
    for (const SPtr<MbCurve3D>& segment : way->GetSegments())
        pieces.push_back(sweepRail(MbContour3D({segment})));
    return AggregateSolids(pieces);
}

// Equal posts under a rail.
Bodies makeRailing(const RailingLine& line, double spacing, double height)
{
    const std::vector<double> posts = drawing::calculatePostParameters(line.plan, spacing);
    if (posts.size() < 2 || height <= CRailing::getRailHeight())
        return {};
    // The rail lies on the posts within the full height: of 1000 with a rail of 50, the posts take
    // 950 and the axis of the rail lies at 975.
    const double postHeight = height - CRailing::getRailHeight();
    const SPtr<MbSolid> post =
        ExtrusionSolid({{}, makeRectangle(c_postWidth, c_postWidth)}, MbVector3D::zAxis, {postHeight});
    const SPtr<MbSolid> rail = makeRail(line, height - CRailing::getRailHeight() / 2);
    if (!post || !rail) // of a height that is no number
        return {};
    // The parts share one post and place it by matrix, while the merged body needs a moved copy
    // for each place. The rail is in model coordinates already and gets no matrix.
    const auto postDefinition = define(1, post);
    auto postsPart = std::make_shared<CompositeGeometry>(), railPart = std::make_shared<CompositeGeometry>();
    railPart->solids.emplace_back(define(2, rail));
    std::vector<SPtr<MbSolid>> all{rail};
    for (const double t : posts) {
        const MbDirection tangent = line.plan.curve()->Tangent(t);
        const MbPlacement3D place(line.at(t), MbVector3D::zAxis, MbVector3D(tangent.x, tangent.y, 0));
        postsPart->solids.emplace_back(postDefinition, place.GetMatrixFrom());
        all.push_back(post->Duplicate());
        all.back()->Transform(place.GetMatrixFrom());
    }
    const SPtr<MbSolid> body = AggregateSolids(all);
    return {.uncut = body,
            .finished = body,
            .parts = {{GeometryParts::Railing[0], CompositeInstance(postsPart)},
                      {GeometryParts::Railing[1], CompositeInstance(railPart)}}};
}

// A ramp or a flight of a stair, which rises along its centre line.
struct Slope
{
    SPtr<MbCurve> centreLine;
    double foot, rise; // how high it begins, and what it rises by for each millimetre

    double getHeight(const MbCartPoint& beside) const
    {
        const double t = centreLine->PointProjection(beside);
        return foot + rise * centreLine->CalculateLength(centreLine->GetTMin(), t);
    }

    // An edge in pieces that rise evenly. Outside of a corner it is longer than the centre line, and rises half as fast
    // beside the steps that turn.
    SPtr<MbContour> cutBesideCorners(const MbCurve& edge) const
    {
        const double begin = edge.GetTMin(), end = edge.GetTMax();
        double first = begin, second = end;
        // Suppose the edge begins 500 before the centre line does. All of these 500 project to its
        // start, so first goes to twice that, 1000. The centre line has run 500 by then, and a
        // piece that rises evenly over the 1000 rises half as fast. Inside a corner the start
        // projects to the edge's own begin, and first stays there.
        edge.DistanceAlong(first, 2 * edge.CalculateLength(begin, edge.PointProjection(centreLine->GetStartPoint())));
        edge.DistanceAlong(second, 2 * edge.CalculateLength(edge.PointProjection(centreLine->GetEndPoint()), end), -1);
        // On an edge of 1500 with 500 over at both ends, first is 1000 and second 500; both cuts
        // then move to 750.
        const double middle = (first + second) / 2; // where the corners of a short flight share it
        SPtr<MbContour> pieces(new MbContour);
        double from = begin;
        // A piece that is too short is left out and from stays, so the next piece takes it in.
        for (const double to : {std::min(first, middle), std::max(second, middle), end})
            if (edge.CalculateLength(from, to) > Math::bodyPrecision) {
                pieces->SegmentsAdd(edge.Trimmed(from, to));
                from = to;
            }
        return pieces;
    }
};

Slope getSlope(const CRamp& ramp)
{
    const SPtr<MbCurve> line = ramp.getCentreCurve();
    return {line, 0, ramp.getHeight() / line->GetMetricLength()};
}

Slope getSlope(const CStairway& stairway, std::uint32_t segmentName)
{
    const SPtr<MbContour> centreLine = stairway.getCentreLineContour();
    const auto& flights = centreLine->GetSegments();
    const size_t index = *stairway.getSegmentIndexByName(segmentName);
    const double rise = stairway.getStepHeight() / stairway.getStepLength();
    double foot = 0;
    // All segments before this one count as risen: with steps of 150 by 300 the rise is 0.5, and
    // 3000 of earlier length put the foot at 1500.
    for (size_t i = 0; i < index; ++i)
        foot += rise * flights[i]->GetMetricLength();
    return {flights[index], foot, rise};
}

} // namespace

Bodies makeBodies(const CRailing& railing, const IObjectProvider& objects)
{
    const double bottom = CAltitudeGetter(objects).getAbsoluteBaseElevation(railing);
    // The lambda refers to bottom, which is enough, as the line is used only during this call.
    return makeRailing({railing.getGlobalBaseline(), [&](double) { return bottom; }}, railing.getSpacing(),
                       railing.getHeight());
}

// It rises with its host, at each place as the centre line does beside it. On a stair the posts go down into the
// treads, so that they are all equal.
Bodies makeBodies(const CRailingByObject& railing, const IObjectProvider& objects)
{
    const drawing::RailingHostReference& reference = railing.getHostReference();
    const IModelObject* host = objects.get(reference.hostId);
    const auto* stairway = shapeCast<CStairway>(host);
    const auto* ramp = shapeCast<CRamp>(host);
    if ((!stairway && !ramp) || host->isDegenerate())
        return {};
    const aecmath::CElement2D plan = getRailingByObjectBaseline(reference, railing.getOffset(), objects);
    if (plan.isEmpty() || plan.curve()->IsDegenerate())
        return {};

    const CAltitudeGetter altitudes(objects);
    Slope slope = ramp ? getSlope(*ramp) : getSlope(*stairway, std::uint32_t(reference.segmentName));
    // The matrix used below is one in plan, so the altitude has to come in through the foot. The
    // edge is cut while it and the centre line are still in the host's coordinates; then both are
    // moved, because getFoot projects points of the one to the other.
    slope.foot += altitudes.getAltitude(railing);
    aecmath::CElement2D line(slope.cutBesideCorners(*plan.curve()));
    const MbMatrix toModel = aecmath::toMatrix2D(altitudes.getMatrix(railing));
    line.transform(toModel);
    slope.centreLine->Transform(toModel);
    const auto getFoot = [&](double t) {
        // Each piece of the line takes 1 of the parameter. At the very end of 3 pieces t is 3, and
        // the limit keeps piece at 2 instead of a fourth one. At 1.25 the height is a quarter of
        // the way from that at 1 to that at 2.
        const double piece = std::min(std::floor(t), line.tEnd() - 1);
        return std::lerp(slope.getHeight(line.curve()->PointOn(piece)),
                         slope.getHeight(line.curve()->PointOn(piece + 1)), t - piece);
    };
    return makeRailing({line, getFoot}, c_spacing, railing.getHeight() + (stairway ? stairway->getStepHeight() : 0));
}

} // namespace refhost
