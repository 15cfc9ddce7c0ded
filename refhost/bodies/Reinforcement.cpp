/*
 * Lays the bars of walls, footings, columns and beams: grids in walls and single footings, cages
 * of stirrups and corner bars in the rest. The last layBars rejects what has no reinforcement,
 * raises the caller's matrix to the element's height and hands over to the function for its type.
 * An item is one bar axis with a matrix for each place where it is repeated, so equal bars are
 * gathered before an item is made. Openings cut the bars of walls, and roofs shorten walls and
 * columns.
 */
#include "refhost/bodies/Reinforcement.h"

#include "aecmath/Precise.h"
#include "hostapi/IAecStyleSource.h"
#include "kernel/Region.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/Roof.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/openings/Hole.h"
#include "model/reinforcement/RebarGeometrySource.h"
#include "model/reinforcement/ReinforcementUnit.h"
#include "model/reinforcement/ReinforcementUnitStyle.h"
#include "model/reinforcement/Stirrup.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/RebarGeometryProvider.h"
#include "refhost/bodies/Bodies.h"

#include <map>
#include <numbers>

namespace refhost {

using namespace aec;

namespace {

using Item = std::shared_ptr<drawing::CReinforcementUnitItem>;
using drawing::eReinforcementItemType;
using drawing::Matrices;

// In mm.
constexpr double c_cover = 25, c_spacing = 200;
constexpr double c_bar = 12, c_stirrup = 8;    // diameters
// 25 + 12 / 2 = 31.
constexpr double c_edge = c_cover + c_bar / 2; // from the surface to the axis of the first bar

Item makeItem(const IModelObject& element, double diameter, const CRebarBaselineData& axis, const Matrices& placements)
{
    static const RebarGeometryProvider provider;
    IAecStyleSource& styles = *element.getStyleSource();
    const std::uint32_t styleId = styles.getReinforcementUnitStyleId(diameter, 1, c_emptyStyleId);
    auto item = std::make_shared<drawing::CReinforcementUnitItem>(styles.getReinforcementUnitStyle(styleId));
    CRebarGeometrySource(provider, axis).applyToUnitItem(*item);
    item->setPlacements(placements);
    return item;
}

CRebarBaselineData makeStraight(const MbCartPoint3D& from, const MbCartPoint3D& to)
{
    CRebarBaselineData axis;
    axis.append(RebarSegment(RebarVertex{from}, RebarVertex{to}));
    return axis;
}

// Equal steps of no more than the spacing.
std::vector<double> divide(double from, double to)
{
    // From 0 to 1010 there are 6 steps of about 168 and so 7 places. There is at least one step,
    // so from and to come back even when to is not beyond from; whoever needs room between them
    // has to check before.
    const int count = std::max(1, int(std::ceil((to - from) / c_spacing)));
    std::vector<double> places;
    for (int i = 0; i <= count; ++i)
        places.push_back(std::lerp(from, to, double(i) / count));
    return places;
}

Matrices moveAlong(const MbVector3D& direction, const std::vector<double>& places)
{
    Matrices matrices;
    for (const double place : places)
        matrices.push_back(MbMatrix3D(MbPlacement3D(MbCartPoint3D() + direction * place)));
    return matrices;
}

// Across the way: X to the left, Y up, Z along it.
Matrices standAt(const MbCurve& way, const std::vector<double>& places)
{
    Matrices matrices;
    for (const double length : places) {
        double t = way.GetTMin();
        way.DistanceAlong(t, length);
        const MbCartPoint place = way.PointOn(t);
        const MbVector left = way.Normal(t);
        matrices.push_back(MbMatrix3D(
            MbPlacement3D(MbVector3D(left.x, left.y, 0), MbVector3D::zAxis, MbCartPoint3D(place.x, place.y, 0))));
    }
    return matrices;
}

// In equal steps.
Matrices standAlong(const MbCurve& way, double fromEnds)
{
    // A way of 3000 with 39 kept at each end is divided from 39 to 2961, in 15 steps of 194.8.
    return standAt(way, divide(fromEnds, way.GetMetricLength() - fromEnds));
}

// Along a part of the way, so far to the left of it, at the given heights. Null where there is no room for them.
Item makeLongBars(const IModelObject& element, const MbCurve& way, double left, const std::vector<double>& heights,
                  const MbRect1D& part)
{
    // Both start at the beginning of the curve, as part holds lengths from there, which
    // DistanceAlong turns into parameters. The part is trimmed before the offset, so its ends are
    // measured on the way itself and not on the shifted line.
    double from = way.GetTMin(), to = from;
    way.DistanceAlong(from, part.min);
    way.DistanceAlong(to, part.max);
    const SPtr<MbCurve> line = way.Trimmed(from, to), bar = line ? line->Offset(left) : nullptr;
    if (!bar)
        return nullptr;
    CRebarBaselineData axis;
    axis.appendCurve(MakeCurve3D(*bar, MbPlacement3D()).get());
    return makeItem(element, c_bar, axis, moveAlong(MbVector3D::zAxis, heights));
}

ReinforcementUnits makeUnit(ReinforcementUnitType type, std::vector<Item> items, const MbMatrix3D& place = {})
{
    // makeLongBars may return null, and its callers pass that on; it is dropped here.
    std::erase(items, nullptr);
    const auto unit = std::make_shared<drawing::CReinforcementUnit>(0, type);
    unit->addItems(eReinforcementItemType::Bars, items);
    unit->addPlacement(place);
    return {unit};
}

// The lowest underside of some roofs over each place in plan, in the building.
std::vector<double> findUndersides(const CItemIdSet& roofs, const IObjectProvider& objects,
                                   const std::vector<MbCartPoint>& places)
{
    // A place with no roof over it keeps this value, which the callers take as no limit.
    std::vector<double> lowest(places.size(), MB_MAXDOUBLE);
    for (const std::uint32_t id : roofs) {
        const auto& roof = *shapeCast<drawing::CRoof>(objects.get(id));
        for (const auto& face : roof.getRoofData().faces) {
            // A copy is moved, so the roof's own data stay in its coordinates.
            const SPtr<MbCurveBoundedSurface> plane = face->Duplicate();
            plane->Transform(CAltitudeGetter(objects).getMatrix(roof));
            const MbRegion outline(plane->GetContours().front());
            for (std::size_t i = 0; i < places.size(); ++i) {
                const auto point =
                    plane->GetPlanePlacement()->LineIntersectionPoint({places[i].x, places[i].y, 0}, MbVector3D::zAxis);
                if (point && outline.PointLocation(plane->PointProjection(*point), aecmath::wallMeetingTolerance) !=
                                 loc_OutOfItem)
                    lowest[i] = std::min(lowest[i], point->z);
            }
        }
    }
    return lowest;
}

// What bars of a wall keep clear of: an opening or the space over a roof with their cover, along the wall's way and up
// from its foot.
struct Gap
{
    MbRect1D along, up;
};

std::vector<Gap> findGaps(const drawing::CWall& wall, const MbCurve& way, const CItemIdSet& roofs,
                          const IObjectProvider& objects)
{
    std::vector<Gap> gaps;
    for (const std::uint32_t id : wall.getOwnedIds())
        if (const auto* hole = shapeCast<drawing::CHole>(objects.get(id)); hole && !hole->isDegenerate()) {
            const SPtr<MbContour> base = hole->getCuttingBaseline();
            const auto placeOf = [&](const MbCartPoint& end) {
                return way.CalculateLength(way.GetTMin(), way.PointProjection(end));
            };
            // The baseline of the hole may run against the wall, hence minmax. A hole from 1000 to
            // 2000 becomes a gap from 969 to 2031.
            const auto [from, to] = std::minmax({placeOf(base->GetStartPoint()), placeOf(base->GetEndPoint())});
            const MbRect1D heights = hole->getVerticalExtent();
            const double foot = wall.getVerticalExtent().min, middle = placeOf(hole->getBaseMiddlePoint());
            const MbRect1D up(heights.min - foot - c_edge, heights.max - foot + c_edge);
            // With a way of 10000 and the hole's ends at 300 and 9700, a middle near 0 or 10000
            // shows that the hole lies across the start. It gives the gaps 0 to 331 and 9669 to
            // 10000, not the long stretch between.
            if (way.IsClosed() && (middle < from || middle > to)) { // across the start of a round wall
                gaps.push_back({{0, from + c_edge}, up});
                gaps.push_back({{to - c_edge, way.GetMetricLength()}, up});
            } else
                gaps.push_back({{from - c_edge, to + c_edge}, up});
        }

    if (roofs.empty())
        return gaps;

    // Under a slope the bars end in steps, each as low as the lowest of its corners.
    const std::vector<double> steps = divide(0, way.GetMetricLength());
    std::vector<MbCartPoint> corners;
    for (const double step : steps) {
        double t = way.GetTMin();
        way.DistanceAlong(t, step);
        // Two corners for each step, one on either face. The four from 2 * i on are thus the
        // corners of the stretch between steps i and i + 1, which the loop below counts on.
        for (const double side : {-0.5, 0.5})
            corners.push_back(way.PointOn(t) + MbVector(way.Normal(t)) * (side * wall.getThickness()));
    }
    const std::vector<double> undersides = findUndersides(roofs, objects, corners);
    const double bottom = getAbsoluteVerticalExtent(wall, objects).min;
    for (std::size_t i = 0; i + 1 < steps.size(); ++i) {
        const double lowest = std::ranges::min(std::span(undersides).subspan(2 * i, 4));
        // The undersides are heights in the building, so the wall's bottom comes off: 2800 over a
        // bottom of 0 leaves bars up to 2769. The stretches overlap by 1 on each side because
        // cutBars compares strictly, and a bar right at a step would otherwise fall into neither.
        gaps.push_back({{steps[i] - 1, steps[i + 1] + 1}, {lowest - bottom - c_edge, MB_MAXDOUBLE}});
    }
    return gaps;
}

// What the gaps leave of equal bars, by where the pieces begin and end: the places of the bars that have them.
using Pieces = std::map<std::pair<double, double>, std::vector<double>>;
Pieces cutBars(const std::vector<double>& bars, const MbRect1D& whole, std::vector<Gap> gaps, MbRect1D Gap::*across,
               MbRect1D Gap::*lengthwise)
{
    constexpr double shortest = 100;
    // from only moves forward, so the gaps must come in the order in which they begin.
    std::ranges::sort(gaps, {}, [&](const Gap& gap) { return (gap.*lengthwise).min; });
    Pieces pieces;
    for (const double bar : bars) {
        double from = whole.min;
        const auto addPiece = [&](double to) {
            if (to - from > shortest)
                pieces[{from, to}].push_back(bar);
        };
        // A bar from 31 to 4969 with a gap from 969 to 2031 leaves 31 to 969 and 2031 to 4969.
        // Where gaps overlap, from keeps the furthest end, and the next piece has a negative
        // length and is not added. A gap beyond the end puts from past whole.max, so the last call
        // adds nothing twice.
        for (const Gap& gap : gaps)
            if ((gap.*across).min < bar && bar < (gap.*across).max) {
                addPiece(std::min((gap.*lengthwise).min, whole.max));
                from = std::max(from, (gap.*lengthwise).max);
            }
        addPiece(whole.max);
    }
    return pieces;
}

// The upright bars inside, the lying ones towards the faces.
ReinforcementUnits layBars(const drawing::CWall& wall, const CItemIdSet& roofs, const IObjectProvider& objects)
{
    const MbCurve& way = *wall.getCenterline().curve();
    // In a wall of 200 the lying bars have their axes at 69 from the middle and the upright ones
    // at 57, one diameter further in, so they touch but do not cross.
    const double face = wall.getThickness() / 2 - c_edge;
    const MbRect1D along(c_edge, way.GetMetricLength() - c_edge), up(c_edge, wall.getHeight() - c_edge);
    const std::vector<Gap> gaps = findGaps(wall, way, roofs, objects);
    // The same gaps serve both directions: lying bars are placed by height and cut along the wall,
    // upright ones the other way round.
    const Pieces lying = cutBars(divide(up.min, up.max), along, gaps, &Gap::up, &Gap::along),
                 upright = cutBars(divide(along.min, along.max), up, gaps, &Gap::along, &Gap::up);
    std::vector<Item> items;
    for (const double side : {1, -1}) {
        const double inside = side * (face - c_bar);
        for (const auto& [ends, heights] : lying)
            items.push_back(makeLongBars(wall, way, side * face, heights, {ends.first, ends.second}));
        // In the frames of standAt X goes to the left and Y up, so inside is the x of the bar and
        // its ends are y.
        for (const auto& [ends, places] : upright)
            items.push_back(makeItem(wall, c_bar, makeStraight({inside, ends.first, 0}, {inside, ends.second, 0}),
                                     standAt(way, places)));
    }
    return makeUnit(ReinforcementUnitType::Grid, items);
}

// Inside the cover of a section.
Item makeStirrups(const IModelObject& element, const MbRect& section, const Matrices& placements)
{
    // 33 from the surface is where the corner bars begin: their axes lie at 39, half a bar further
    // in. The bend has the radius of such a bar.
    constexpr double inside = c_cover + c_stirrup, bend = c_bar / 2;
    const Stirrup stirrup{section.left + inside,
                          section.right - inside,
                          section.bottom + inside,
                          section.top - inside,
                          bend,
                          bend,
                          c_stirrup / 2,
                          {}};
    return makeItem(element, c_stirrup, makeJoggledStirrupBaseline(stirrup), placements);
}

// Stirrups, and a bar in each of their corners.
ReinforcementUnits layBars(const drawing::CWallFooting& footing)
{
    const MbCurve& way = *footing.getCenterline().curve();
    // The narrower of the two widths, so that the cage fits at the bottom and at the top.
    const double width = std::min(footing.getLowerWidth(), footing.getUpperWidth()), height = footing.getHeight();
    const double corner = c_edge + c_stirrup;
    const MbRect1D part(c_edge, way.GetMetricLength() - c_edge);
    return makeUnit(ReinforcementUnitType::Cage,
                    {makeStirrups(footing, {-width / 2, 0, width / 2, height}, standAlong(way, corner)),
                     makeLongBars(footing, way, width / 2 - corner, {corner, height - corner}, part),
                     makeLongBars(footing, way, corner - width / 2, {corner, height - corner}, part)});
}

// The same along straight columns and beams; a round section has the cage of the square in it.
template <class Shape>
ReinforcementUnits layBarsAlong(const Shape& shape, double cutDepth, double cutAtEnd = 0)
{
    const SweptSection section = shape.getSweptSection();
    if (!shape.isReinforcementSupported() || !section.way->IsStraight())
        return {};
    const bool isRound = section.profile->getProfileType() != eSectionProfileType::Rectangle;
    // The half side of the square in a circle: a diameter of 400 gives 141.4. Whatever is not a
    // rectangle is treated as round.
    const double part = isRound ? std::numbers::sqrt2 / 4 : 0.5;
    const SectionSize size = section.profile->getSize();
    const double x = part * size.width, y = part * size.height, corner = c_edge + c_stirrup;
    // The frame's Z may point against the way; then the places are counted towards its negative
    // side.
    const double sense = section.way->GetLimitTangent(1) * section.frame.GetAxisZ() > 0 ? 1 : -1;
    // cutDepth comes off both ends, cutAtEnd only the far one. A column of 3000 that loses 250 to
    // a roof has its stirrups from 39 to 2711.
    const double from = corner + cutDepth, to = section.way->GetMetricLength() - from - cutAtEnd;
    if (to <= from)
        return {};
    const std::vector<double> places = divide(from, to);
    Matrices corners;
    for (const double side : {-1, 1})
        for (const double end : {-1, 1})
            corners.push_back(MbMatrix3D(MbPlacement3D(MbCartPoint3D(side * (x - corner), end * (y - corner), 0))));
    const MbVector3D along = MbVector3D::zAxis * sense;
    // The long bars run from the first stirrup to the last, and corners repeats them four times.
    return makeUnit(
        ReinforcementUnitType::Cage,
        {makeStirrups(shape, {-x, -y, x, y}, moveAlong(along, places)),
         makeItem(shape, c_bar,
                  makeStraight(MbCartPoint3D() + along * places.front(), MbCartPoint3D() + along * places.back()),
                  corners)},
        section.frame.GetMatrixFrom());
}

// How much roofs take from the top of a column.
double findRoofCut(const drawing::CColumn& column, const CItemIdSet& roofs, const IObjectProvider& objects)
{
    const SweptSection section = column.getSweptSection();
    const SectionSize size = section.profile->getSize();
    std::vector<MbCartPoint> corners;
    for (const double x : {-0.5, 0.5})
        for (const double y : {-0.5, 0.5}) {
            const MbCartPoint3D corner = section.frame.GetPointFrom({x * size.width, y * size.height, 0});
            corners.emplace_back(corner.x, corner.y);
        }
    const double top = section.way->GetLimitPoint(2).z + CAltitudeGetter(objects).getAltitude(column);
    // With a top at 3000 and the lowest underside at 2750 the cut is 250. A roof that is higher,
    // or none at all, gives a negative difference, which becomes 0.
    return std::max(0., top - std::ranges::min(findUndersides(roofs, objects, corners)));
}

ReinforcementUnits layBars(const drawing::CSingleFooting& footing)
{
    const double x = footing.getLowerWidth() / 2 - c_edge, y = footing.getLowerDepth() / 2 - c_edge;
    MbMatrix3D place = footing.getMatrix();
    place.Move({0, 0, footing.getElevationOffset()});
    // The second layer lies right on the first: the axes are at 31 and 43 above the underside, one
    // diameter apart.
    const double low = c_edge, high = low + c_bar;
    return makeUnit(
        ReinforcementUnitType::Grid,
        {makeItem(footing, c_bar, makeStraight({-x, 0, low}, {x, 0, low}), moveAlong(MbVector3D::yAxis, divide(-y, y))),
         makeItem(footing, c_bar, makeStraight({0, -y, high}, {0, y, high}),
                  moveAlong(MbVector3D::xAxis, divide(-x, x)))},
        place);
}

} // namespace

ReinforcementUnits layBars(const IModelObject& element, const CItemIdSet& roofs, const IObjectProvider& objects,
                           MbMatrix3D& matrix)
{
    const auto* reinforced = dynamic_cast<const IReinforcedShape*>(&element);
    // An element without a reinforcement style gets no bars. On this return the matrix stays as
    // the caller gave it.
    if (!reinforced || reinforced->getReinforcementStyleId() == c_emptyStyleId || element.isDegenerate())
        return {};
    const CAltitudeGetter altitudes(objects);
    matrix.Move({0, 0, altitudes.getAltitude(element)});
    if (const auto* footing = shapeCast<drawing::CSingleFooting>(&element))
        return layBars(*footing);
    if (const auto* column = shapeCast<drawing::CColumn>(&element))
        return layBarsAlong(*column, 0, findRoofCut(*column, roofs, objects));
    // The depth of the end cuts is kept free at both ends of the beam.
    if (const auto* beam = shapeCast<drawing::CBeam>(&element))
        return layBarsAlong(*beam, getEndCuts(*beam).depth);
    // The bars of a wall or a wall footing are counted from its foot, so the lower end of its
    // extent is added to the altitude. Columns and beams have returned before this, as their units
    // are placed by the frame of their section.
    if (const auto* shape = shapeCast<drawing::CLinearShape>(&element))
        matrix.Move({0, 0, shape->getVerticalExtent().min});
    if (const auto* wall = shapeCast<drawing::CWall>(&element))
        return layBars(*wall, roofs, objects);
    const auto* footing = shapeCast<drawing::CWallFooting>(&element);
    return footing ? layBars(*footing) : ReinforcementUnits();
}

} // namespace refhost
