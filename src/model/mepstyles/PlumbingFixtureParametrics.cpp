/*
 * Places the outlets and supplies of sanitary fixtures, each as a point and the direction it
 * faces. Where a fixture has both, the outlet comes first. Many offsets are fixed numbers, so a
 * change of size moves only the coordinates computed from a field. The sink, shower and urinal
 * derive a value in a helper first.
 */
#include "model/mepstyles/PlumbingFixtureParametrics.h"

#include <algorithm>

namespace aec {

static const MbVector3D X = MbVector3D::xAxis, Y = MbVector3D::yAxis, Z = MbVector3D::zAxis;

Placements PlumbingFixtureToiletPanParametrics::getConnectorPlacements() const
{
    // The top of the supply is level with the spillover: 400 - 40 / 2 = 380.
    return {{{0, -100, 150}, Y}, {{0, 0, spilloverLevel - supplyDiameter.value / 2}, Y}};
}

Placements PlumbingFixtureWashBasinParametrics::getConnectorPlacements() const
{
    return {{{0, -0.2 * depth - 50 - 25, -height}, -Z}};
}

Placements PlumbingFixtureBathParametrics::getConnectorPlacements() const
{
    return {{{0, -275, drainHeight}, -Z}};
}

double PlumbingFixtureSinkParametrics::getShare() const
{
    static constexpr double factors[2][3] = {{1, 1. / 3, 1. / 2}, {1. / 2, 1. / 4, 1. / 3}};
    // Types other than 2 and 3 share the last column. The defaults give 1/2 of 820, which is 410.
    const int column = sinkType == 2 ? 0 : sinkType == 3 ? 1 : 2;
    // The test keeps the index inside the table; from 2 up the bowl takes the whole width.
    return (bowlShare < 2 ? factors[bowlShare][column] : 1) * width;
}

MbCartPoint3D PlumbingFixtureSinkParametrics::getDrainPoint() const
{
    // The default share of 410 gives x = 350 / 2 - 75 = 100.
    return {(getShare() - 60) / 2 - 25 - 50, -135, -depth};
}

Placements PlumbingFixtureSinkParametrics::getConnectorPlacements() const
{
    MbCartPoint3D drain = getDrainPoint();
    // This share has a fixed x, which getDrainPoint by itself doesn't return.
    if (bowlShare == 1)
        drain.x = -105;
    return {{drain, -Z}};
}

double PlumbingFixtureShowerParametrics::getDepth() const
{
    // A rise of 200 over a height of 140 gives 60, and one of 100 gives 0 rather than -40.
    return aecmath::MetricPrecise(rise) > 0 ? std::max(rise - height, 0.) : 0;
}

Placements PlumbingFixtureShowerParametrics::getConnectorPlacements() const
{
    return {{{15 - width / 2 + 25 + 50, -90, getDepth()}, -Z}};
}

Placements PlumbingFixtureFloorDrainParametrics::getConnectorPlacements() const
{
    if (outletKind == eOutletKind::Bottom)
        return {{{0, 0, -(bodyDepth + coverThickness)}, -Z}};
    return {{{outletLength, 0, -outletDepth}, X}};
}

Placements PlumbingFixtureRoofDrainParametrics::getConnectorPlacements() const
{
    if (outletKind == eOutletKind::Bottom)
        return {{{0, 0, -bodyDepth}, -Z}};
    return {{{outletLength, 0, -outletDepth}, X}};
}

Placements PlumbingFixtureBidetParametrics::getConnectorPlacements() const
{
    return {{{0, -100, 150}, Y}, {{0, 0, height - 20}, Y}};
}

std::optional<double> PlumbingFixtureUrinalParametrics::getOutletOffset() const
{
    constexpr double radius = 30;
    const double a = width / 2;
    if (a < radius)
        return std::nullopt;

    const double b = depth - 2 * radius;
    const double n = std::sqrt(b * b + a * a - radius * radius); // of a positive number, as a >= radius

    // A s^2 + B s + C = 0, the positive root.
    const double A = radius * radius - a * a, B = 2 * radius * radius * n,
                 C = radius * radius * (n * n) - radius * radius * (a * a);
    double s = 0;
    // A width of 60 makes A zero, and the quadratic formula would divide by it.
    if (aecmath::MetricPrecise::equal(A, 0)) {
        if (aecmath::MetricPrecise::equal(B, 0))
            return std::nullopt;
        s = -C / B;
    } else {
        const double discriminant = B * B - 4 * A * C;
        if (discriminant < 0)
            return std::nullopt;
        const double root = std::sqrt(discriminant);
        // The default size gives s of about 49.7.
        s = (-B - root) / (2 * A);
        if (s <= 0)
            s = (root - B) / (2 * A);
        if (aecmath::MetricPrecise(s) <= 0)
            return std::nullopt;
    }
    const double side = s + n;
    // This is the radius of the circle inscribed in a triangle with two such sides and the width
    // as its base: the area over half the perimeter. By default 298.0 * 180 / 528.2 is about
    // 101.6.
    return std::sqrt(side * side - a * a) * a / ((side + side + width) / 2);
}

Placements PlumbingFixtureUrinalParametrics::getConnectorPlacements() const
{
    // A bowl without an offset still has its supply at y = 30.
    return {{{0, 0, 30}, Y}, {{0, getOutletOffset().value_or(0) + 30, height - 30}, Y}};
}

} // namespace aec
