/*
 * Turns the base data of an opening into bands, each a baseline with a thickness to its left and
 * right. makeHoleBands follows the centre lines segment by segment, while makeStraightBand lays a
 * single band along the chord and, in a round wall, calculates how far it must reach to get
 * through both faces. connectHoleSides then makes side curves of the bands and links neighbours
 * that meet. The order of the segments is kept throughout, so band and sides with the same index
 * belong together.
 */
#include "model/openings/HoleBands.h"

#include "aecmath/Curves.h"
#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "kernel/Arc.h"
#include "model/elements/LinearShape.h"
#include "model/joints/StackedWalls.h"
#include "model/openings/Hole.h"
#include "model/openings/WallLegs.h"
#include "model/storage/IObjectProvider.h"

namespace aec::drawing {

using CSegment = CHoleSpreadingData::CSegment;

namespace {

CSegmentCommonInfo makeBand(const CSegment& segment, const IObjectProvider& provider, eHoleWalls walls,
                            double extension)
{
    // For Base the set of upper shapes is empty, so the interval is that of the carrying wall
    // alone.
    LinearShapesInterval interval = getUpperLinearShapesInterval(
        segment.wallId, walls == eHoleWalls::Hull ? segment.upperShapeIds : CItemIdSet(), provider);
    // The interval is seen along the wall, the band along the opening. Where these run against
    // each other, 100 on the left and 200 on the right become 200 and 100.
    if (segment.isReversed)
        std::swap(interval.left, interval.right);
    // The extension is added on both sides, so the band grows by twice its value.
    return {segment.getElement(), interval.left + extension, interval.right + extension};
}

bool hasWall(const CSegment& segment, const IObjectProvider& provider)
{
    // An id that leads to something other than a linear shape counts as a missing wall, too.
    return shapeCast<CLinearShape>(provider.get(segment.wallId)) != nullptr;
}

[[noreturn]] void failWithoutWall()
{
    AEC_THROW(InvalidArgException, L"The walls of the opening don't exist any longer");
}

// From the chord of an opening to both faces of a round wall, in mm.
struct RoundReach
{
    // Both are measured square to the chord: inner towards the centre of the circle, outer away
    // from it.
    double inner = 0;
    double outer = 0;
};

// The chord has its ends on the given arc. Nothing for a wall that is too tight or has no leg about the same centre.
std::optional<RoundReach> reachThrough(const CLinearShape& wall, const MbCurve& arc, double width,
                                       eOuterLimit outerLimit)
{
    const auto legs = WallLegs(wall).actual;
    const auto leg = std::ranges::find_if(
        legs, [&](const aecmath::CElement2D& line) { return aecmath::curvesAreSimilar(*line.curve(), arc); });
    if (leg == legs.end())
        return std::nullopt;
    // The radius of the wall's own leg, which may differ from that of the given arc, as walls
    // above or below can have another thickness or centre line.
    const double middle = leg->curve()->GetRadius();
    const double innerRadius = middle - wall.getThickness() / 2, outerRadius = middle + wall.getThickness() / 2;
    // Half the width has to be less than the inner radius, or the sides of the opening wouldn't
    // meet the inner face and the root below would have no positive argument. An inner radius of
    // 500 is already too tight for a width of 1000.
    if (aecmath::MetricPrecise(2 * innerRadius) <= width)
        return std::nullopt;
    // From the centre to the chord, and to where the sides of the opening meet a face.
    const auto distanceOn = [&](double circle) { return std::sqrt(circle * circle - width * width / 4); };
    const double chord = distanceOn(arc.GetRadius());
    // For a width of 1200, an arc of radius 1000 and a wall 200 thick about it, the chord lies 800
    // from the centre. The inner face is met at about 671, so inner is about 129. The outer face
    // is met at about 922, which gives 122 for Ends, while Middle reaches the full radius of 1100
    // and gives 300.
    return RoundReach{chord - distanceOn(innerRadius),
                      (outerLimit == eOuterLimit::Middle ? outerRadius : distanceOn(outerRadius)) - chord};
}

} // namespace

std::vector<CSegmentCommonInfo> makeHoleBands(const CHole& hole, const IObjectProvider& provider, eHoleWalls walls,
                                              double extension)
{
    AEC_ASSERT(!hole.getBaseData().empty());
    std::vector<CSegmentCommonInfo> bands;
    for (const CSegment& segment : hole.getBaseData().getSegments())
        if (hasWall(segment, provider))
            bands.push_back(makeBand(segment, provider, walls, extension));
    if (bands.empty())
        failWithoutWall();
    return bands;
}

CSegmentCommonInfo makeStraightBand(const CHole& hole, const IObjectProvider& provider, eHoleWalls walls,
                                    eOuterLimit outerLimit, double extension)
{
    // A straight cut is defined for a single segment; callers must not ask for it when the opening
    // runs through several.
    AEC_ASSERT(hole.getBaseData().size() == 1);
    const CSegment& segment = hole.getBaseData().getSegments()[0];
    if (!hasWall(segment, provider))
        failWithoutWall();
    const aecmath::CElement2D element = segment.getElement();
    // In a straight wall the chord is the centre line itself, so the plain band will do.
    if (element.type() == aecmath::Element2DType::LineSegment)
        return makeBand(segment, provider, walls, extension);
    if (!element.asArc())
        AEC_THROW(AecException, L"Unexpected parent type of wall center line");

    // Empty both for a missing wall and for one that can't be cut straight. The carrying wall then
    // makes the method throw, whereas a wall above or below is passed over.
    const auto reachOf = [&](std::uint32_t id) -> std::optional<RoundReach> {
        const auto* wall = shapeCast<CLinearShape>(provider.get(id));
        return wall ? reachThrough(*wall, *element.curve(), hole.getFormWidth(), outerLimit) : std::nullopt;
    };
    std::optional<RoundReach> reach = reachOf(segment.wallId);
    if (!reach)
        AEC_THROW(InvalidArgException, L"Hole can not be straight in this wall");
    // The larger reach on each side wins, so that the one band gets through the thickest of the
    // walls that count.
    if (walls == eHoleWalls::Hull)
        for (const std::uint32_t id : segment.upperShapeIds)
            if (const auto upper = reachOf(id))
                reach = {std::max(reach->inner, upper->inner), std::max(reach->outer, upper->outer)};

    // Positive curvature turns left, so the centre, and with it the inner face, lies on the left
    // of the chord. In a right turn the two reaches change places.
    const bool turnsLeft = element.curve()->Curvature(element.tBegin()) > 0; // the inside is on the left
    return {aecmath::LineSegment(element.beginPoint(), element.endPoint()),
            (turnsLeft ? reach->inner : reach->outer) + extension,
            (turnsLeft ? reach->outer : reach->inner) + extension};
}

std::vector<aecmath::CSides> connectHoleSides(const std::vector<CSegmentCommonInfo>& bands)
{
    std::vector<aecmath::CSides> sides;
    for (const CSegmentCommonInfo& band : bands)
        sides.emplace_back(*band.baseline.curve(), band.leftThickness, band.rightThickness);
    // A single band is left out, as its next one would be itself. With more, the remainder leads
    // from the last band back to the first, which closes a ring.
    for (std::size_t i = 0; bands.size() > 1 && i < bands.size(); ++i) {
        const std::size_t next = (i + 1) % bands.size();
        const MbCartPoint point = bands[i].baseline.endPoint();
        // Neighbours that don't meet stay unlinked and keep their own ends. In an open run this
        // also keeps the last band from being tied to the first.
        if (bands[next].baseline.beginPoint() == point)
            aecmath::CSidesLinker::linkSides(sides[i], aecmath::eEndPoints::End, sides[next],
                                             aecmath::eEndPoints::Begin, point);
    }
    return sides;
}

} // namespace aec::drawing
