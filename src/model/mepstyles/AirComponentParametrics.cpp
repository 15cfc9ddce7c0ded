/*
 * Places the ends of transitions and bends, which depend on the duct sections in their ports as
 * well as on their own dimensions. A transition starts at the origin, while a bend has its origin
 * where the axes of its legs cross. Sections are read through getSection, which throws for a port
 * that is not an air port.
 */
#include "model/mepstyles/AirComponentParametrics.h"

#include "base/Assertion.h"
#include "model/core/PlacementBinding.h"

namespace aec {

namespace {

const ChannelGeometry& getSection(const PortParameters& port)
{
    return std::get<AirPortParameters>(port).channelGeometry;
}

} // namespace

Placements AirComponentTransitionParametrics::getConnectorPlacements(const std::vector<PortParameters>& ports) const
{
    double across = horizontalOffset, up = verticalOffset;
    if (!ports.empty()) {
        // With alignment 7, an inlet 200 high and an outlet 100 high, up grows by -50 - (-100) =
        // 50, which brings both tops to 100.
        const MbCartPoint inlet = getAnchorPoint(int(alignment), getSectionRect(getSection(ports.front())));
        const MbCartPoint outlet = getAnchorPoint(int(alignment), getSectionRect(getSection(ports.back())));
        across += outlet.x - inlet.x;
        up += outlet.y - inlet.y;
    }
    const double end = inletLength + outletLength + length;
    return {{MbCartPoint3D(), -MbVector3D::xAxis}, {{end, -across, up}, MbVector3D::xAxis}};
}

bool isOffsetTransition(const AirComponentTransitionParametrics& transition)
{
    return transition.alignment != 1 || transition.horizontalOffset != Length() ||
           transition.verticalOffset != Length();
}

Placements AirComponentBendParametrics::getConnectorPlacements(const std::vector<PortParameters>& ports) const
{
    AEC_ASSERT(ports.size() == 2);
    double bentRadius = radius;
    if (const auto* sides = std::get_if<RectSides>(&getSection(ports[0]));
        sides && getSection(ports[0]) == getSection(ports[1])) {
        if (rectBendKind == eRectBendKind::LegLengths)
            return {placeAtAngle(firstLegLength, angle + 180), placeAtAngle(secondLegLength, 0)};
        // A sharp corner has an inner radius of 0, so its centre line turns at half the width.
        bentRadius = sides->width / 2 + (rectBendKind == eRectBendKind::InnerRadius ? double(innerRadius) : 0);
    }
    // Dividing by 360 halves the angle on the way to radians: at 90 degrees tan 45 = 1, and a
    // radius of 100 gives legs of 100.
    const double leg = std::tan(angle * std::numbers::pi / 360) * bentRadius;
    return {placeAtAngle(leg + firstExtension, angle + 180), placeAtAngle(leg + secondExtension, 0)};
}

} // namespace aec
