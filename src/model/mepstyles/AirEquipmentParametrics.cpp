/*
 * Works out where ducts join air terminals, cowls, range hoods and fans, and for hoods and fans
 * also with which ports. A joint's Z axis points out of the equipment, so a nipple's length is
 * added by moving the placement along that axis. Hoods and fans build their ports here, because
 * their number, order or flow direction follows from the parameters. A fan hands the request on to
 * the kind that it holds.
 */
#include "model/mepstyles/AirEquipmentParametrics.h"

#include "base/Assertion.h"

namespace aec {

static const MbVector3D X = MbVector3D::xAxis, Y = MbVector3D::yAxis, Z = MbVector3D::zAxis;

// A joint under the origin.
static MbPlacement3D placeBelow(double depth)
{
    return {{0, 0, -depth}, -Z, X};
}

MbPlacement3D AirEquipmentAirTerminalParametrics::getNipplePlacement() const
{
    // Without a plenum the nipple stands on the body itself and faces up.
    if (!oPlenum)
        return {X, Y, {0, 0, height}};

    const PlenumParams& box = *oPlenum;
    // A side nipple is measured from half the box's height: an elevation of 25, a sizeZ of 200 and
    // an offset of 10 give 25 + 100 + 10 = 135.
    const double along = box.nippleOffset1, up = box.elevation + box.sizeZ / 2 + box.nippleOffset2;
    switch (box.nipplePosition) {
    case ePlenumNipplePosition::Top:
        return {X, Y, {box.nippleOffset1, box.nippleOffset2, box.elevation + box.sizeZ}};
    case ePlenumNipplePosition::PlusX:
        // These placements are given by their x and y axes, whose cross product is the Z axis. The
        // pairs are chosen so that it points out of the box: here -Z by Y gives +X.
        return {-Z, Y, {box.centerX + box.sizeX / 2, along, up}};
    case ePlenumNipplePosition::MinusX:
        return {Z, Y, {box.centerX - box.sizeX / 2, along, up}};
    case ePlenumNipplePosition::MinusY:
        return {X, Z, {along, box.centerY - box.sizeY / 2, up}};
    case ePlenumNipplePosition::PlusY:
        return {X, -Z, {along, box.centerY + box.sizeY / 2, up}};
    }
    AEC_FAIL("Unknown nipple position");
}

Placements AirEquipmentAirTerminalParametrics::getConnectorPlacements() const
{
    MbPlacement3D placement = getNipplePlacement();
    // With the defaults and no plenum the joint ends up at z = 25 + 100 = 125.
    placement.Move(placement.GetAxisZ() * nippleLength);
    return {placement};
}

Placements AirEquipmentVentCowlCapParametrics::getConnectorPlacements()
{
    return {placeBelow(0)};
}

Placements AirEquipmentAntiDowndraftCowlParametrics::getConnectorPlacements()
{
    return {placeBelow(0)};
}

// A column of nipples from the back to the front, or a single one in the middle.
static void addNipples(Placements& placements, int count, const MbCartPoint3D& middle, double reach)
{
    for (int i = 0; i < count; ++i) {
        // A single nipple is treated apart, as count - 1 would be a division by zero. Three
        // nipples with a reach of 200 stand at 200, 0 and -200.
        const double y = count == 1 ? 0 : reach - i * 2 * reach / (count - 1);
        placements.emplace_back(MbCartPoint3D(middle.x, y, middle.z));
    }
}

Placements AirEquipmentRangehoodParametrics::getSupplyPlacements(const MbRect& section) const
{
    Placements placements;
    if (airMode == eRangehoodAirMode::ExhaustOnly)
        return placements;

    const bool isTwoSided = mountType == eMountType::TwoSided;
    // A one-sided hood runs from x = 0 to its length, a two-sided one to half its length on either
    // side of the origin.
    double run = isTwoSided ? length / 2 : double(length);
    if (supplyAtThird != 0)
        run *= airMode == eRangehoodAirMode::SupplyAndExhaust ? 2. / 3 : 1. / 3;
    // The nipple's edge keeps 50 from the end of the run. The default hood with a section of 100
    // gives x = 1000 - 50 - 50 = 900; at a third, with exhaust, the run shrinks to 667 and x to
    // 567.
    const double x = run - 50 - section.Width() / 2, z = height + nippleLength;
    const double reach = depth / 2 - 50 - section.Height() / 2;

    // With an odd number the extra nipple stays on the +X side: 3 are split into 2 and 1.
    const int onOtherSide = isTwoSided ? supplyNippleCount / 2 : 0;
    addNipples(placements, supplyNippleCount - onOtherSide, {x, 0, z}, reach);
    addNipples(placements, onOtherSide, {-x, 0, z}, reach);
    return placements;
}

Placements AirEquipmentRangehoodParametrics::getExhaustPlacements(const MbRect& section) const
{
    Placements placements;
    if (airMode != eRangehoodAirMode::SupplyOnly) {
        // The exhaust is at the origin's end, 50 clear of it, or on the middle line between two
        // hoods.
        const double x = mountType == eMountType::TwoSided ? 0 : section.Width() / 2 + 50;
        addNipples(placements, exhaustNippleCount, {x, 0, height + nippleLength},
                   depth / 2 - 50 - section.Height() / 2);
    }
    return placements;
}

std::vector<Connector> AirEquipmentRangehoodParametrics::getConnectors() const
{
    const AirPortParameters supply(eAirConnectorType::SlipOn, 100, eFlowDirection::Sink, eSystemType::SupplyAir);
    const AirPortParameters exhaust(eAirConnectorType::SlipOn, 100, eFlowDirection::Source, eSystemType::ExhaustAir);
    std::vector<Connector> connectors;
    // The nipples are placed for the same section that their port gets, so that the clearances
    // hold for it.
    for (const MbPlacement3D& placement : getSupplyPlacements(getSectionRect(supply.channelGeometry)))
        connectors.push_back({placement, supply});
    for (const MbPlacement3D& placement : getExhaustPlacements(getSectionRect(exhaust.channelGeometry)))
        connectors.push_back({placement, exhaust});
    return connectors;
}

std::vector<Connector> RoofFanParametrics::getConnectors() const
{
    // The origin is under the base but the depth counts from the fan on top of it: a depth of 500
    // over a base of 300 puts the joint at z = -200.
    return {{placeBelow(ductDepth - (oBase ? double(oBase->height) : 0)),
             AirPortParameters(eAirConnectorType::Flanged, 450, 450, eFlowDirection::DeterminedByInstance,
                               eSystemType::None)}};
}

std::vector<Connector> VoluteFanParametrics::getConnectors() const
{
    // Hand 1 mirrors the outlet to -X and also reverses the turn below, so that a positive angle
    // leads away from the outlet's side for both hands.
    const double side = hand == 1 ? -1 : 1;
    MbPlacement3D inlet({0, -inletOffsetY, axisHeight}, -Y, X);
    MbPlacement3D outlet({side * outletOffsetX, 0, axisHeight + outletHeight}, Z, X);
    const MbAxis3D wheel({0, 0, axisHeight}, Y);
    // The inlet's origin lies on the wheel's axis, so turning the housing moves only the outlet,
    // while the inlet just spins in place. Unturned, the default outlet is at x = -200 and z = 410
    // + 240 = 650.
    for (MbPlacement3D* placement : {&inlet, &outlet})
        placement->Rotate(wheel, -side * rotationAngle * std::numbers::pi / 180);

    return {
        {inlet, AirPortParameters(eAirConnectorType::Flanged, 315, eFlowDirection::Sink, eSystemType::None)},
        {outlet, AirPortParameters(eAirConnectorType::Flanged, 220, 220, eFlowDirection::Source, eSystemType::None)}};
}

std::vector<Connector> AirEquipmentFanParametrics::getConnectors() const
{
    return std::visit([](const auto& fan) { return fan.getConnectors(); }, kind);
}

} // namespace aec
