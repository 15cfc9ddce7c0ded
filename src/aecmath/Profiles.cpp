/*
 * Turns the dimensions of standard profiles into closed contours around the origin. Each builder
 * first has allPositive check its sizes and the differences that must stay open, then lists its
 * corners counter-clockwise and passes them to outline, which drops repeated corners, tests the
 * ring and rounds it. Symmetrical profiles go through mirroredToLeft on the way, and ellipses need
 * no corners at all. Hollow profiles build an outer and an inner contour and join them to a region
 * in hollow. Null stands for dimensions that give no valid shape.
 */
#include "aecmath/Profiles.h"

#include "kernel/Arc.h"
#include "kernel/Fillet.h"
#include "kernel/Region.h"

#include <algorithm>

// Every outline is a ring of corners, each with the radius that rounds it. Profiles that are the same on both sides of
// the Y axis give their right half from the bottom up.
namespace aecmath {

namespace {

// A radius left out is 0 and keeps the corner sharp.
struct Corner
{
    double x = 0;
    double y = 0;
    double radius = 0;
};

using Corners = std::vector<Corner>;

Corners mirroredToLeft(Corners half)
{
    // Goes back over the right half from the top down, so that the ring stays counter-clockwise.
    // (50, -100), (50, 100) is followed by (-50, 100), (-50, -100).
    for (size_t i = half.size(); i-- > 0;)
        half.push_back({-half[i].x, half[i].y, half[i].radius});
    return half;
}

bool allPositive(std::initializer_list<double> sizes)
{
    // Callers also pass differences, such as a flange width less the web thickness, to make sure
    // that one part leaves room for another.
    return std::all_of(sizes.begin(), sizes.end(), [](double size) { return size > Math::LengthEps; });
}

// Null when the corners cross each other or a radius doesn't fit.
SPtr<MbContour> outline(const Corners& corners)
{
    std::vector<MbCartPoint> points;
    std::vector<double> radii;
    for (const Corner& corner : corners) {
        const MbCartPoint p(corner.x, corner.y);
        // Of corners that coincide the first one stays, with its radius. bevelledPlate relies on
        // this for the corners that it doesn't cut.
        if (!points.empty() && points.back() == p)
            continue;
        points.push_back(p);
        radii.push_back(std::max(corner.radius, 0.0));
    }
    // The ring closes by itself, so a last corner that equals the first would give a side without
    // length. Radii and points must stay in step.
    if (points.size() > 1 && points.back() == points.front()) {
        points.pop_back();
        radii.pop_back();
    }
    const SPtr<MbContour> sharp = MbContour::Polyline(points, true);
    // Corners listed clockwise are refused as well, so the order in each builder matters.
    if (sharp->GetSegmentsCount() < 3 || sharp->IsSelfIntersect() || sharp->GetSense() != 1)
        return nullptr;
    if (std::none_of(radii.begin(), radii.end(), [](double r) { return r > Math::LengthEps; }))
        return sharp;
    // Radii of {5, 0, 0, 7} for corners 0 to 3 become {0, 0, 7, 5}. There are at least three
    // corners here, so the step by one is valid.
    std::rotate(radii.begin(), radii.begin() + 1, radii.end()); // the joint at the start comes last
    return CreateContourFillets(*sharp, radii);
}

// Where two lines meet, each given by a point and its slope along the axis named.
MbCartPoint meeting(const MbCartPoint& flat, double risePerX, const MbCartPoint& steep, double shiftPerY)
{
    // y = flat.y + risePerX * (x - flat.x) and x = steep.x + shiftPerY * (y - steep.y)
    const double y = (flat.y + risePerX * (steep.x - shiftPerY * steep.y - flat.x)) / (1 - risePerX * shiftPerY);
    // Without slopes this is simply (steep.x, flat.y). Parallel lines, where risePerX * shiftPerY
    // is 1, must not be passed.
    return {steep.x + shiftPerY * (y - steep.y), y};
}

SPtr<MbContour> rectangle(double width, double height, double radius)
{
    if (!allPositive({width, height}))
        return nullptr;
    const double x = width / 2, y = height / 2;
    // A radius of 0 gives the sharp rectangle.
    return outline({{-x, -y, radius}, {x, -y, radius}, {x, y, radius}, {-x, y, radius}});
}

} // namespace

SPtr<MbContour> createRectangleShapeContour(const ProfileRectangleDesc& d)
{
    return rectangle(d.Width, d.Height, 0);
}

SPtr<MbContour> createRoundedRectangleShapeContour(const ProfileRoundedRectangleDesc& d)
{
    return rectangle(d.XDim, d.YDim, d.RoundingRadius);
}

SPtr<MbContour> createEllipseShapeContour(const ProfileEllipseDesc& d)
{
    if (!allPositive({d.Width, d.Depth}))
        return nullptr;
    // The dimensions are full ones, the arc takes half axes.
    return new MbContour(SPtr<MbCurve>(new MbArc(d.Width / 2, d.Depth / 2, MbPlacement())));
}

SPtr<MbContour> createIShapeContour(const ProfileIShapeDesc& d)
{
    // The values are matched to the fields of AsymmetricIShapeDesc by position alone: the bottom
    // flange's width, thickness and radius come before those of the top flange in each pair.
    return createAsymmetricIShapeContour({d.Depth, d.WebThickness, d.Width, d.Width, d.FlangeThickness,
                                          d.FlangeThickness, d.FilletRadius, d.FilletRadius});
}

SPtr<MbContour> createAsymmetricIShapeContour(const AsymmetricIShapeDesc& d)
{
    // The last three keep a clear height between the flanges and make both flanges wider than the
    // web.
    if (!allPositive({d.OverallDepth, d.WebThickness, d.OverallWidth, d.TopFlangeWidth, d.FlangeThickness,
                      d.TopFlangeThickness, d.OverallDepth - d.FlangeThickness - d.TopFlangeThickness,
                      d.OverallWidth - d.WebThickness, d.TopFlangeWidth - d.WebThickness}))
        return nullptr;
    const double y = d.OverallDepth / 2, web = d.WebThickness / 2, bottom = d.OverallWidth / 2,
                 top = d.TopFlangeWidth / 2;
    // A depth of 200, flanges of 100 by 10 and a web of 6 give (50, -100), (50, -90), (3, -90),
    // (3, 90), (50, 90), (50, 100), and then the left half.
    return outline(mirroredToLeft({{bottom, -y},
                                   {bottom, -y + d.FlangeThickness},
                                   {web, -y + d.FlangeThickness, d.FilletRadius},
                                   {web, y - d.TopFlangeThickness, d.TopFlangeFilletRadius},
                                   {top, y - d.TopFlangeThickness},
                                   {top, y}}));
}

SPtr<MbContour> createLShapeContour(const ProfileLShapeDesc& d)
{
    if (!allPositive({d.Depth, d.Width, d.Thickness, d.Depth - d.Thickness, d.Width - d.Thickness}))
        return nullptr;
    const double x = d.Width / 2, y = d.Depth / 2, slope = std::tan(d.LegSlope);
    // Thickness holds where the inner faces cross the axes, and both legs grow thinner towards
    // their ends. A depth and width of 100, a thickness of 10 and a slope of 0.1 leave 5 at the
    // ends and put the inner corner at about (-36.4, -36.4).
    const MbCartPoint inner = meeting({0, -y + d.Thickness}, -slope, {-x + d.Thickness, 0}, -slope);
    return outline({{-x, -y},
                    {x, -y},
                    {x, -y + d.Thickness - slope * x, d.EdgeRadius},
                    {inner.x, inner.y, d.FilletRadius},
                    {-x + d.Thickness - slope * y, y, d.EdgeRadius},
                    {-x, y}});
}

SPtr<MbContour> createUShapeContour(const ProfileUShapeDesc& d)
{
    if (!allPositive({d.Depth, d.FlangeWidth, d.WebThickness, d.FlangeThickness, d.Depth - 2 * d.FlangeThickness,
                      d.FlangeWidth - d.WebThickness}))
        return nullptr;
    const double x = d.FlangeWidth / 2, y = d.Depth / 2, slope = std::tan(d.FlangeSlope), web = -x + d.WebThickness;
    // FlangeThickness holds at the middle of the flange width. With a depth of 200, a width of 80,
    // a web of 8, a flange of 12 and a slope of 0.1, edge is 92 and root 84.8: the flange is 8
    // thick at its tip and 15.2 at the web.
    const double edge = y - d.FlangeThickness + slope * x, root = y - d.FlangeThickness + slope * web;
    return outline({{-x, -y},
                    {x, -y},
                    {x, -edge, d.EdgeRadius},
                    {web, -root, d.FilletRadius},
                    {web, root, d.FilletRadius},
                    {x, edge, d.EdgeRadius},
                    {x, y},
                    {-x, y}});
}

SPtr<MbContour> createTShapeContour(const ProfileTShapeDesc& d)
{
    if (!allPositive({d.Depth, d.FlangeWidth, d.WebThickness, d.FlangeThickness, d.Depth - d.FlangeThickness,
                      d.FlangeWidth - d.WebThickness}))
        return nullptr;
    // The web grows thinner downwards, the flange outwards.
    const double x = d.FlangeWidth / 2, y = d.Depth / 2, flange = std::tan(d.FlangeSlope), web = std::tan(d.WebSlope);
    // The given thicknesses hold halfway out along the flange and at half the depth of the web;
    // both faces are drawn through these points.
    const MbCartPoint underside(x / 2, y - d.FlangeThickness), side(d.WebThickness / 2, 0);
    // With sloping faces the inner corner lies on neither of the nominal thickness lines, so it
    // has to be computed.
    const MbCartPoint inner = meeting(underside, flange, side, web);
    return outline(mirroredToLeft({{side.x - web * y, -y, d.WebEdgeRadius},
                                   {inner.x, inner.y, d.FilletRadius},
                                   {x, underside.y + flange * x / 2, d.FlangeEdgeRadius},
                                   {x, y}}));
}

SPtr<MbContour> createCShapeContour(const ProfileCShapeDesc& d)
{
    // With an inner radius of 0 the outer corner stays sharp too.
    const double t = d.WallThickness;
    // The wall is bent: the outer radius goes round the inner one.
    const double x = d.Width / 2, y = d.Depth / 2, in = d.InternalFilletRadius, out = in > 0 ? in + t : 0;
    // A Girth no greater than the wall can't form a lip. If the other sizes fail here, the test
    // below refuses the profile as well, because it asks for a Girth above the wall.
    if (d.Girth <= t + Math::LengthEps && allPositive({t, d.Width - t, d.Depth - 2 * t})) // a channel without lips
        return outline({{-x, -y, out},
                        {x, -y},
                        {x, -y + t},
                        {-x + t, -y + t, in},
                        {-x + t, y - t, in},
                        {x, y - t},
                        {x, y},
                        {-x, y, out}});
    // The last size keeps a gap between the tips of the two lips.
    if (!allPositive({d.Depth, d.Width, t, d.Girth - t, d.Width - 2 * t, d.Depth / 2 - d.Girth}))
        return nullptr;
    // Runs along the outer face to the tip of the lower lip, back along the inner face to the
    // upper lip and out again. The open side is on the right.
    return outline({{-x, -y, out},
                    {x, -y, out},
                    {x, -y + d.Girth},
                    {x - t, -y + d.Girth},
                    {x - t, -y + t, in},
                    {-x + t, -y + t, in},
                    {-x + t, y - t, in},
                    {x - t, y - t, in},
                    {x - t, y - d.Girth},
                    {x, y - d.Girth},
                    {x, y, out},
                    {-x, y, out}});
}

SPtr<MbContour> createZShapeContour(const ProfileZShapeDesc& d)
{
    if (!allPositive({d.Depth, d.FlangeWidth, d.WebThickness, d.FlangeThickness, d.Depth - 2 * d.FlangeThickness,
                      d.FlangeWidth - d.WebThickness}))
        return nullptr;
    // FlangeWidth counts from the far face of the web. A width of 60 and a web of 6 put the web
    // between -3 and 3 and the flange's tip at 57.
    const double web = d.WebThickness / 2, x = d.FlangeWidth - web, y = d.Depth / 2, flange = y - d.FlangeThickness;
    // The lower flange points right and the upper one left, each corner having its partner half a
    // turn about the origin.
    return outline({{-web, -y},
                    {x, -y},
                    {x, -flange, d.EdgeRadius},
                    {web, -flange, d.FilletRadius},
                    {web, y},
                    {-x, y},
                    {-x, flange, d.EdgeRadius},
                    {-web, flange, d.FilletRadius}});
}

double getTrapeziumBottomMiddle(const ProfileTrapeziumShapeDesc& d)
{
    // The bottom edge is taken from 0 to BottomXDim here, and the top may reach past it on either
    // side. The result is where the middle of the bottom lies once the whole extent is centred.
    const double left = std::min(0.0, d.TopXOffset), right = std::max(d.BottomXDim, d.TopXOffset + d.TopXDim);
    return (d.BottomXDim - left - right) / 2;
}

SPtr<MbContour> createTrapeziumShapeContour(const ProfileTrapeziumShapeDesc& d)
{
    if (!allPositive({d.BottomXDim, d.TopXDim, d.YDim}))
        return nullptr;
    // The x of the bottom's left end. A bottom of 100 and a top of 120 offset by 20 extend from 0
    // to 140, so the middle is at -20 and zero at -70; the shape then spans -70 to 70.
    const double zero = getTrapeziumBottomMiddle(d) - d.BottomXDim / 2, y = d.YDim / 2;
    return outline(
        {{zero, -y}, {zero + d.BottomXDim, -y}, {zero + d.TopXOffset + d.TopXDim, y}, {zero + d.TopXOffset, y}});
}

// A base that grows thicker towards the web, and a head whose underside rises to it.
SPtr<MbContour> createCraneRailAShapeContour(const ProfileCraneRailAShapeDesc& d)
{
    double base[] = {d.BaseDepth1, d.BaseDepth2, d.BaseDepth3};
    // The depths are used by size, whatever order they come in: the smallest at the outer edge,
    // the greatest at the web.
    std::sort(std::begin(base), std::end(base));
    // The smaller head depth belongs to the outer edge, so that the underside never falls towards
    // it.
    const auto [headEdge, headRoot] = std::minmax(d.HeadDepth2, d.HeadDepth3);
    const auto [baseMiddle, baseWidth] = std::minmax(d.BaseWidth4, d.BaseWidth2);
    // Includes the web's free height between head and base at their thickest.
    if (!allPositive({d.OverallHeight, baseWidth, baseMiddle, d.HeadWidth, headEdge, d.WebThickness, base[0],
                      d.OverallHeight - headRoot - base[2], baseMiddle - d.WebThickness, d.HeadWidth - d.WebThickness}))
        return nullptr;
    const double y = d.OverallHeight / 2, web = d.WebThickness / 2, head = d.HeadWidth / 2;
    return outline(mirroredToLeft({{baseWidth / 2, -y},
                                   {baseWidth / 2, -y + base[0]},
                                   {baseMiddle / 2, -y + base[1]},
                                   {web, -y + base[2]},
                                   {web, y - headRoot},
                                   {head, y - headEdge},
                                   {head, y, d.Radius}}));
}

SPtr<MbContour> createCraneRailFShapeContour(const ProfileCraneRailFShapeDesc& d)
{
    const auto [headEdge, headRoot] = std::minmax(d.HeadDepth2, d.HeadDepth3);
    const auto [baseEdge, baseRoot] = std::minmax(d.BaseDepth1, d.BaseDepth2);
    if (!allPositive({d.OverallHeight, d.HeadWidth, headEdge, d.WebThickness, baseEdge,
                      d.OverallHeight - headRoot - baseRoot, d.HeadWidth - d.WebThickness}))
        return nullptr;
    const double y = d.OverallHeight / 2, web = d.WebThickness / 2, head = d.HeadWidth / 2;
    // The base is as wide as the head; HeadWidth serves for both. Only the upper corners of the
    // head are rounded.
    return outline(mirroredToLeft({{head, -y},
                                   {head, -y + baseEdge},
                                   {web, -y + baseRoot},
                                   {web, y - headRoot},
                                   {head, y - headEdge},
                                   {head, y, d.Radius}}));
}

SPtr<MbContour> createTriangleShapeContour(const ProfileTriangleShapeDesc& d)
{
    if (!allPositive({d.Length, d.Width}))
        return nullptr;
    const double x = d.Length / 2, y = d.Width / 2;
    // The right angle is at the lower left.
    return outline({{-x, -y}, {x, -y}, {-x, y}});
}

namespace {

// A plate whose corners are cut: lower right, upper right, upper left, lower left.
template <class Desc>
SPtr<MbContour> bevelledPlate(const Desc& d, bool lowerRight, bool upperRight, bool upperLeft, bool lowerLeft)
{
    // Two cuts on the lower or on the upper edge have to share its length.
    const bool both = (lowerRight && lowerLeft) || (upperRight && upperLeft);
    const double a = d.BevelLength, b = d.BevelWidth, x = d.PlateLength / 2, y = d.PlateWidth / 2;
    // Cuts that just meet are allowed. The corners then coincide and outline drops one of them.
    if (!allPositive({a, b, x, y}) || a * (both ? 2 : 1) > 2 * x || b * (lowerRight && upperRight ? 2 : 1) > 2 * y)
        return nullptr;
    // A corner that isn't cut yields the same point twice. On a plate of 200 by 100, a cut of 30
    // by 20 at the upper right gives (100, 30) and (70, 50).
    const auto cut = [](bool is, double size) { return is ? size : 0; };
    return outline({{-x + cut(lowerLeft, a), -y},
                    {x - cut(lowerRight, a), -y},
                    {x, -y + cut(lowerRight, b)},
                    {x, y - cut(upperRight, b)},
                    {x - cut(upperRight, a), y},
                    {-x + cut(upperLeft, a), y},
                    {-x, y - cut(upperLeft, b)},
                    {-x, -y + cut(lowerLeft, b)}});
}

} // namespace

SPtr<MbContour> createOneBevelGussetPlateContour(const ProfileOneBevelGussetPlateDesc& desc)
{
    return bevelledPlate(desc, false, true, false, false);
}
SPtr<MbContour> createTwoBevelGussetPlateContour(const ProfileTwoBevelGussetPlateDesc& desc)
{
    // Both cuts are on the right, so together they must fit into PlateWidth.
    return bevelledPlate(desc, true, true, false, false);
}
SPtr<MbContour> createFourBevelGussetPlateContour(const ProfileFourBevelGussetPlateDesc& desc)
{
    return bevelledPlate(desc, true, true, true, true);
}

namespace {

// `room` is what the walls leave between them. Without any there is no hole.
SPtr<MbRegion> hollow(const SPtr<MbContour>& outer, const SPtr<MbContour>& inner, double room)
{
    const bool isFull = room <= Math::LengthEps;
    // A missing inner contour is an error only where there is room for a hole, for instance when
    // its radius doesn't fit.
    if (!outer || (!inner && !isFull))
        return nullptr;
    if (isFull)
        return new MbRegion(outer);
    // A hole runs against the outer contour. This turns the caller's contour itself, so it must be
    // one made for this call.
    inner->Inverse();
    return new MbRegion({outer, inner});
}

} // namespace

SPtr<MbRegion> createHollowRectangleShapeContour(const ProfileHollowRectangleDesc& d)
{
    if (!allPositive({d.WallThickness}))
        return nullptr;
    // A section of 100 by 60 with walls of 5 leaves 90 by 50. Walls of 30 leave no height, and the
    // section becomes solid.
    const double width = d.XDim - 2 * d.WallThickness, height = d.YDim - 2 * d.WallThickness;
    return hollow(rectangle(d.XDim, d.YDim, d.OuterFilletRadius), rectangle(width, height, d.InnerFilletRadius),
                  std::min(width, height));
}

SPtr<MbRegion> createHollowCircleShapeContour(const ProfileHollowCircleDesc& d)
{
    if (!allPositive({d.WallThickness}))
        return nullptr;
    const double outer = 2 * d.Radius, inner = outer - 2 * d.WallThickness;
    // Equal axes make the ellipse a circle. A radius of 50 and a wall of 5 give diameters of 100
    // and 90.
    return hollow(createEllipseShapeContour({outer, outer}), createEllipseShapeContour({inner, inner}), inner);
}

} // namespace aecmath
