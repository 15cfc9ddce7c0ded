#include "aecmath/Solids.h"
#include "kernel/Arc3D.h"
#include "kernel/Contour.h"
#include "kernel/Contour3D.h"
#include "kernel/Line3D.h"
#include "kernel/Sweep.h"

#include <numbers>

namespace aecmath {

namespace {

constexpr double fullTurn = 2 * std::numbers::pi;

// Into how many straight pieces a circular arc falls that none of them leaves it by more than `sag`, nor turns by more
// than a sixteenth of a circle; but never into more than there are degrees.
int countPieces(double radius, double angle, double sag)
{
    const double turn = sag < radius ? 2 * std::acos(1 - sag / radius) : fullTurn;
    return int(std::ceil(angle / std::clamp(turn, fullTurn / 360, fullTurn / 16) - Math::AngleEps));
}

// As straight pieces that are longer than the given length. Those of an arc are together as long as the arc, so that
// the body keeps its volume: their inner corners lie a little outside it.
SPtr<MbContour3D> straighten(const MbContour3D& way, double shortest)
{
    const SPtr<MbContour3D> straight = new MbContour3D;
    MbCartPoint3D last = way.GetLimitPoint(1);
    for (const SPtr<MbCurve3D>& segment : way.GetSegments()) {
        const auto* arc = dynamic_cast<const MbArc3D*>(segment.get());
        const int count = arc ? countPieces(arc->GetRadiusA(), arc->GetAngle(), 0.5) : 1;
        const double half = arc ? arc->GetAngle() / (2 * count) : 0;
        const double reach = count > 1 ? (count * half / std::sin(half) - 1) / (count - 1) : 1;
        for (int i = 1; i <= count; ++i) {
            MbCartPoint3D next = segment->PointOn(std::lerp(segment->GetTMin(), segment->GetTMax(), double(i) / count));
            if (i < count)
                next = arc->GetCentre() + (next - arc->GetCentre()) * reach;
            if (next.DistanceToPoint(last) <= shortest)
                continue;
            straight->AddSegment(new MbLineSegment3D(last, next));
            last = next;
        }
    }
    return straight;
}

// On the inside of a bend the disk's edge takes a short cut; each piece must be longer than that of both its ends.
bool canGetRound(const MbContour3D& way, double radius)
{
    double before = 0;
    for (size_t i = 0; i < way.GetSegmentsCount(); ++i) {
        const MbVector3D along = way.GetSegment(i)->GetLimitTangent(2);
        const bool isLast = i + 1 == way.GetSegmentsCount();
        const double turn = isLast ? 0 : along.Angle(way.GetSegment(i + 1)->GetLimitTangent(1));
        const double after = radius * std::tan(turn / 2);
        if (way.GetSegment(i)->GetMetricLength() <= before + after)
            return false;
        before = after;
    }
    return true;
}

// A polygon of the same area. Disks of many metres come from files that have lost their unit.
SPtr<MbContour> makeDisk(double radius)
{
    const int count = countPieces(radius, fullTurn, std::max(0.25, radius / 1000));
    const double turn = fullTurn / count, corner = radius * std::sqrt(turn / std::sin(turn));
    std::vector<MbCartPoint> points;
    for (int i = 0; i < count; ++i)
        points.emplace_back(corner * std::cos(i * turn), corner * std::sin(i * turn));
    return MbContour::Polyline(points, true);
}

// Bars have many bends, and buildings many bars: with flat faces they take a hundredth of the time. Where a bend is too
// sharp for the disk to get round, its corners are thinned out. A way that stays within the disk's width becomes
// straight.
SPtr<MbSolid> sweepFlat(double radius, double inner, const MbContour3D& way)
{
    for (const double shortest : {Math::LengthEps, radius / 2, 2 * radius}) {
        const SPtr<MbContour3D> straight = straighten(way, shortest);
        if (straight->GetSegmentsCount() == 0)
            straight->AddSegment(new MbLineSegment3D(way.GetLimitPoint(1), way.GetLimitPoint(2)));
        if (shortest <= radius && !canGetRound(*straight, 1.05 * radius))
            continue;
        const MbPlacement3D start(straight->GetLimitPoint(1), straight->GetLimitTangent(1));
        std::vector<SPtr<MbContour>> disk{makeDisk(radius)};
        if (inner > 0)
            disk.push_back(makeDisk(inner));
        if (SPtr<MbSolid> solid = MitredSolid({start, std::move(disk)}, *straight))
            return solid;
    }
    return nullptr;
}

} // namespace

SPtr<MbSolid> createSweptDiskSolid(double radius, double wall, const MbCurve3D& directrix)
{
    if (radius <= 0)
        return nullptr;
    const double inner = wall > 0 && wall < radius ? radius - wall : 0;
    const auto* contour = dynamic_cast<const MbContour3D*>(&directrix);
    const auto* arc = dynamic_cast<const MbArc3D*>(&directrix);
    const bool isEllipse = arc && !arc->IsCircle(); // the engine would take many seconds for a tube along one
    if (!contour && !isEllipse)
        return SweptDiskSolid(radius, inner, directrix);
    SPtr<MbSolid> solid = sweepFlat(radius, inner, contour ? *contour : MbContour3D({directrix.Duplicate()}));
    if (solid)
        solid->SetDiskSweep(MbDiskSweep{directrix.Duplicate(), radius, inner});
    return solid;
}

} // namespace aecmath
