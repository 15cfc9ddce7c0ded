/*
 * Derives the ports of a boiler from its type and options, and places a connector at the end of
 * each port's nipple. A table for each type says where ports sit; the list of present ports and
 * the connectors both read it with the same filter for extra ports, and must go on agreeing
 * because the spacing depends on the count. The condensate and flue ports are outside these tables
 * and are placed separately. The plate heat exchanger at the end has a fixed pattern of four
 * ports.
 */
#include "model/mepstyles/BoilerParametrics.h"

#include "base/Assertion.h"

#include <algorithm>
#include <span>

namespace aec {

namespace {

using Mount = MepEquipment2BoilerParametrics::eNippleMountPlacement;

// Negative, so that they can't clash with real port numbers; getPortNumber turns them into 0 and 1
// or 2 and 3.
constexpr int First = -1, Second = -2; // of the first circuit
constexpr int Condensate = 8, FlueGas = 10;

// Where a port is on its face: in a row of evenly spaced slots on the top or the bottom, counted from the middle one,
// or at a part of the height on a side.
struct BoilerPort
{
    int port;
    double slot;
    double height;
    bool isExtra = false;
};

std::span<const BoilerPort> getRow(std::uint32_t boilerType)
{
    static constexpr BoilerPort type0[] = {
        {First, 1, 0.25}, {Second, -1, 0.9}, {6, -2, 0.375, true}, {7, 2, 0.575, true}, {9, 0, 0.15}};
    static constexpr BoilerPort types1and2[] = {
        {First, 1, 0.15}, {Second, 0, 0.9}, {6, -1, 0.275, true}, {7, 2, 0.475, true}};
    static constexpr BoilerPort type3[] = {{0, 0, 0.15},   {1, -1, 0.9},        {2, 1, 0.475},
                                           {3, -2, 0.275}, {4, 2, 0.775, true}, {5, -3, 0.575, true}};
    switch (boilerType) {
    case 0:
        return type0;
    case 1:
    case 2:
        return types1and2;
    case 3:
        return type3;
    }
    AEC_FAIL("Wrong boiler type!");
}

int getPortNumber(const BoilerPort& port, std::uint32_t usePorts01)
{
    if (port.port >= 0)
        return port.port;
    // The comparison adds 1 for the second port: without usePorts01, Second becomes 2 + 1 = 3.
    return (usePorts01 != 0 ? 0 : 2) + (port.port == Second);
}

MbVector3D getMountAxis(Mount mount)
{
    switch (mount) {
    case Mount::MountBottom:
        return -MbVector3D::zAxis;
    case Mount::MountTop:
        return MbVector3D::zAxis;
    case Mount::MountPlusX:
        return MbVector3D::xAxis;
    case Mount::MountMinusX:
        return -MbVector3D::xAxis;
    }
    AEC_FAIL("Wrong boiler nippel mount placement!");
}

bool hasFlueGasPort(std::uint32_t boilerType)
{
    return boilerType == 0 || boilerType == 2;
}

} // namespace

std::map<int, PipePortParameters> MepEquipment2BoilerParametrics::getDefaultPorts()
{
    using enum eFlowDirection;
    const auto threaded = [](std::uint32_t diameter, eFlowDirection direction, eSystemType system) {
        return PipePortParameters(eConnectorType::Threaded, diameter, eThreadSize(diameter == 15 ? 2 : 3), direction,
                                  system);
    };
    return {
        {0, threaded(15, Sink, eSystemType::ColdWater)},
        {1, threaded(15, Source, eSystemType::HotWater)},
        {2, threaded(21, Sink, eSystemType::Heating)},
        {3, threaded(21, Source, eSystemType::Heating)},
        {4, threaded(21, Sink, eSystemType::Heating)},
        {5, threaded(21, Source, eSystemType::Heating)},
        {6, threaded(21, Source, eSystemType::Heating)},
        {7, threaded(21, Sink, eSystemType::Heating)},
        {Condensate, threaded(15, Source, eSystemType::Sewage)},
        {9, threaded(21, Sink, eSystemType::HotWaterReturn)},
        {FlueGas, {eConnectorType::Socket, 150, eThreadSize{3}, Source, eSystemType::OtherPipes}},
    };
}

// Type 0 without extra ports and with usePorts01 = 0 gives 2, 3, 8, 9, 10. The sort is needed
// because the tables are in no numeric order and the condensate goes in first.
std::vector<int> MepEquipment2BoilerParametrics::getPresentPorts() const
{
    std::vector<int> ports{Condensate};
    for (const BoilerPort& port : getRow(boilerType))
        if (!port.isExtra || hasExtraPorts == 1)
            ports.push_back(getPortNumber(port, usePorts01));
    if (hasFlueGasPort(boilerType))
        ports.push_back(FlueGas);
    std::sort(ports.begin(), ports.end());
    return ports;
}

// In the order of getPresentPorts. The list of diameters needs an entry for each present port
// number, as at() throws otherwise.
std::vector<double> MepEquipment2BoilerParametrics::getPresentNippleDiameters() const
{
    std::vector<double> diameters;
    for (const int port : getPresentPorts())
        diameters.push_back(nippleDiameters.at(port));
    return diameters;
}

std::vector<Connector> MepEquipment2BoilerParametrics::getConnectors() const
{
    const MbVector3D axis = getMountAxis(nippleMountPlacement);
    const bool onSide = axis.x != 0;
    // The points where nipples leave the body.
    const auto atSide = [&](double part) {
        return MbCartPoint3D(axis.x > 0 ? double(width) : 0, depth / 2, part * height);
    };
    const auto inRow = [&](double x) { return MbCartPoint3D(x, depth / 2, axis.z > 0 ? double(height) : 0); };

    // All ports but the flue share the width.
    const bool hasFlueGas = hasFlueGasPort(boilerType);
    // Still counts the condensate, which has no slot in the row. So n ports in the row divide the
    // width into n + 1 equal parts, with a gap at both ends.
    const int count = static_cast<int>(getPresentPorts().size()) - hasFlueGas;
    // Shifts the slots so that the leftmost present one becomes 1. Type 0 without extra ports has
    // count 4 and middle 2: slots -1, 0 and 1 land at 1, 2 and 3 quarters of the width, 100, 200
    // and 300 of 400. The count is odd for the other types, so the integer divisions are exact.
    const double middleSlot = boilerType == 0 ? count / 2. : boilerType == 3 ? (count + 1) / 2 : (count - 1) / 2;

    // The map sorts by port number, so the connectors come out in the order of getPresentPorts.
    std::map<int, MbPlacement3D> nipples;
    for (const BoilerPort& port : getRow(boilerType))
        if (!port.isExtra || hasExtraPorts == 1) {
            const MbCartPoint3D start = onSide ? atSide(port.height) : inRow((middleSlot + port.slot) * width / count);
            nipples[getPortNumber(port, usePorts01)] = {start, axis};
        }
    // Unless the nipples are on a side, the condensate leaves downwards even from a boiler with
    // its row on top. Two thirds of the depth keeps it clear of the row, which is at half the
    // depth.
    nipples[Condensate] =
        onSide ? MbPlacement3D(atSide(0.05), axis) : MbPlacement3D({width / 2, depth * 2 / 3, 0}, -MbVector3D::zAxis);
    // With the row on top, the flue leaves through the back instead, one diameter below the top
    // edge: 700 - 150 = 550. Otherwise it goes up from the middle of the top.
    if (hasFlueGas)
        nipples[FlueGas] =
            axis.z > 0 ? MbPlacement3D({width / 2, depth, height - nippleDiameters.at(FlueGas)}, MbVector3D::yAxis)
                       : MbPlacement3D({width / 2, depth / 2, height}, MbVector3D::zAxis);

    std::vector<Connector> connectors;
    for (auto& [port, nipple] : nipples) {
        const auto parameters = portParameters.find(port);
        AEC_ASSERT(parameters != portParameters.end());
        // Up to here the placements are on the body; connectors belong at the outer end of the
        // nipple.
        nipple.Move(nipple.GetAxisZ() * nippleLength);
        connectors.push_back({nipple, parameters->second});
    }
    return connectors;
}

// Reverses the directions chosen in getConnectors, and has to change with them. The port is known
// only by its system type, so the flue must have OtherPipes and the condensate Sewage.
MbVector3D MepEquipment2BoilerParametrics::getNippleBackVector(const PipePortParameters& port) const
{
    const MbVector3D axis = getMountAxis(nippleMountPlacement);
    if (port.systemType == eSystemType::OtherPipes) // the flue
        return (axis.z > 0 ? -MbVector3D::yAxis : -MbVector3D::zAxis) * nippleLength;
    if (port.systemType == eSystemType::Sewage && axis.z > 0)
        return MbVector3D::zAxis * nippleLength;
    return -axis * nippleLength;
}

std::vector<Connector> MepEquipment2PlateHeatExchangerParametrics::getConnectors() const
{
    // Side picks the column and rise the height. By default x is 600 + 50 = 650, y is 75 or 225,
    // and z is 200 or 850.
    const auto nipple = [&](double side, double rise) {
        return MbPlacement3D({faceX + nippleLength, width / 2 + side * portSpacingY / 2, lowerPortHeight + rise},
                             MbVector3D::xAxis);
    };
    return {{nipple(-1, portSpacingZ), port1},
            {nipple(-1, 0), port2},
            {nipple(1, portSpacingZ), port3},
            {nipple(1, 0), port4}};
}

} // namespace aec
