/*
 * Places the ports of equipment from the dimensions in its record. Each connector pairs a point
 * with the direction out of the body, and a nipple shifts the point along that direction. The free
 * getConnectors at the end finds the record in use and calls its method.
 */
#include "model/mepstyles/MepEquipment2Parametrics.h"

#include "base/Assertion.h"

namespace aec {

static const MbVector3D X = MbVector3D::xAxis, Y = MbVector3D::yAxis, Z = MbVector3D::zAxis;

std::vector<Connector> MepEquipment2FaucetParametrics::getConnectors() const
{
    if (mounting != 1)
        return {{{{0, 60, 0}, Y}, port1}, {{{inletSpacing, 60, 0}, Y}, port2}};
    // The inlets sit 25 mm apart about the origin, and inletSpacing is not used. On a wall
    // faucetType has no say.
    if (faucetType == 3)
        return {{{{-12.5, 0, 0}, -Z}, port1}, {{{12.5, 0, 0}, -Z}, port2}};
    return {{{{0, 0, 0}, -Z}, port1}, {{{inletSpacing, 0, 0}, -Z}, port2}};
}

std::vector<Connector> MepEquipment2ManifoldParametrics::getConnectors() const
{
    // outletNumber is unsigned, so zero less one would wrap round to a huge length.
    AEC_ASSERT(outletNumber > 0);
    const double length = (outletNumber - 1) * outletSpacing + 2 * endOffset;
    std::vector<Connector> connectors{{{{0, 0, 0}, -Y}, inletPort}, {{{0, length, 0}, Y}, endPort}};
    // With the defaults the bar is 2 * 36 + 2 * 29 = 130 long and the outlets are at y = 29, 65
    // and 101, the last again 29 from its end.
    for (std::uint32_t i = 0; i < outletNumber; ++i)
        connectors.push_back({{{0, endOffset + i * outletSpacing, -outletDepth}, -Z}, outletPort});
    return connectors;
}

std::vector<Connector> MepEquipment2WashingMachineParametrics::getConnectors() const
{
    // The origin is in the middle of the width and the depth, unlike a radiator's. By default the
    // upper two are at x = -59.5 and 59.5, y = 292.5, z = 765.
    return {{{{-0.1 * width, depth / 2, 0.9 * height}, Y}, port1},
            {{{0.1 * width, depth / 2, 0.9 * height}, Y}, port2},
            {{{0, depth / 2, 0.1 * height}, Y}, port3}};
}

std::vector<Connector> MepEquipment2RadiatorParametrics::getConnectors() const
{
    // The height counts only at the ends and the offset only at the bottom, so one of the two is
    // ignored.
    const auto place = [this](eSide side, double connectionHeight, double offset) -> MbPlacement3D {
        switch (side) {
        case eSide::MinusX:
            return {{-nippleLength, depth / 2, connectionHeight}, -X};
        case eSide::PlusX:
            return {{width + nippleLength, depth / 2, connectionHeight}, X};
        default:
            return {{offset, depth / 2, -nippleLength}, -Z};
        }
    };
    return {{place(side1, height1, offset1), port1}, {place(side2, height2, offset2), port2}};
}

std::vector<Connector> MepEquipment2TowelRadiatorParametrics::getConnectors() const
{
    // One stored port serves for both connections, and its own direction is overwritten.
    PipePortParameters inlet = port, outlet = port;
    inlet.oFlowDirection = eFlowDirection::Sink;
    outlet.oFlowDirection = eFlowDirection::Source;

    // By default left is (432 - 400) / 2 = 16 and right is 416, which centres the pair on the
    // width.
    const double y = depth / 2, lower = connectionHeight, upper = connectionHeight + connectionSpacing,
                 left = (width - connectionSpacing) / 2, right = (width + connectionSpacing) / 2;
    switch (connectionSide) {
    case eTowelRadiatorConnection::LeftSide:
        return {{{{-nippleLength, y, lower}, -X}, outlet}, {{{-nippleLength, y, upper}, -X}, inlet}};
    case eTowelRadiatorConnection::RightSide:
        return {{{{width + nippleLength, y, lower}, X}, outlet}, {{{width + nippleLength, y, upper}, X}, inlet}};
    case eTowelRadiatorConnection::Bottom:
        return {{{{left, y, -nippleLength}, -Z}, inlet}, {{{right, y, -nippleLength}, -Z}, outlet}};
    case eTowelRadiatorConnection::Top:
        return {{{{left, y, height + nippleLength}, Z}, inlet}, {{{right, y, height + nippleLength}, Z}, outlet}};
    case eTowelRadiatorConnection::Back:
        return {{{{left, y + nippleLength, lower}, Y}, inlet}, {{{right, y + nippleLength, lower}, Y}, outlet}};
    }
    // Each enumerator returns above, so only a number outside the enum gets here.
    AEC_FAIL("Unknown side of a towel radiator");
}

std::vector<Connector> MepEquipment2ExpansionVesselParametrics::getConnectors() const
{
    return {{{{0, 0, -nippleDepth}, -Z}, port}};
}

std::vector<Connector> getConnectors(const MepEquipment2Parametrics& parametrics)
{
    return std::visit(
        [](const auto& record) {
            // std::visit needs the same return type from every alternative, hence the explicit
            // empty vector.
            if constexpr (requires { record.getConnectors(); })
                return record.getConnectors();
            else
                return std::vector<Connector>();
        },
        parametrics);
}

} // namespace aec
