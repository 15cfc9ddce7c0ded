#pragma once

#include "model/mepstyles/BoilerParametrics.h"
#include "model/mepstyles/PumpParametrics.h"

// Equipment that pipes end at, in its own axes: Z is up, and the back, where a wall may be, is on the side of +Y.
// Dimensions that have only a number are the host's own.
namespace aec {

// The usual joint: threaded, for a pipe of 20 mm.
constexpr PipePortParameters threadedPort(eFlowDirection direction, eSystemType system)
{
    return {eConnectorType::Threaded, 20, eThreadSize{3}, direction, system};
}

struct MepEquipment2OtherParametrics : BodyParametrics
{};

struct MepEquipment2FaucetParametrics
{
    std::uint32_t mounting = 1;   // 1: on a deck, else on a wall
    std::uint32_t faucetType = 3; // 3: on a deck, with both inlets close together under the body
    Length inletSpacing = 150;
    Length dimensions[4]{900, 300, 150, 200};
    PipePortParameters port1 = threadedPort(eFlowDirection::Sink, eSystemType::HotWater);
    PipePortParameters port2 = threadedPort(eFlowDirection::Sink, eSystemType::ColdWater);

    std::vector<Connector> getConnectors() const;
    bool operator==(const MepEquipment2FaucetParametrics&) const = default;
};

// A bar along Y with outlets below.
struct MepEquipment2ManifoldParametrics
{
    std::uint32_t outletNumber = 3;
    Length dimension1 = 32;
    Length dimension2 = 21;
    Length endOffset = 29; // of the first and the last outlet from the ends
    Length outletSpacing = 36;
    Length outletDepth = 34;
    PipePortParameters inletPort = threadedPort(eFlowDirection::Sink, eSystemType::None);
    PipePortParameters endPort = threadedPort(eFlowDirection::Source, eSystemType::None);
    PipePortParameters outletPort{eConnectorType::Threaded, 20, eThreadSize{2}, eFlowDirection::Source,
                                  eSystemType::None};

    std::vector<Connector> getConnectors() const; // the two ends, then the outlets
    bool operator==(const MepEquipment2ManifoldParametrics&) const = default;
};

struct MepEquipment2WashingMachineParametrics
{
    Length width = 595;
    Length depth = 585;
    Length height = 850;
    PipePortParameters port1 = threadedPort(eFlowDirection::Sink, eSystemType::ColdWater);
    PipePortParameters port2 = threadedPort(eFlowDirection::Sink, eSystemType::HotWater);
    PipePortParameters port3{eConnectorType::Socket, 20, eThreadSize{12}, eFlowDirection::Source, eSystemType::None};

    std::vector<Connector> getConnectors() const; // on the back
    bool operator==(const MepEquipment2WashingMachineParametrics&) const = default;
};

// From x = 0 to the width, from y = 0 to the depth.
struct MepEquipment2RadiatorParametrics
{
    enum class eSide : std::uint32_t
    {
        MinusX = 0,
        PlusX = 1,
        Bottom = 2 // and any other number
    };

    Length width = 800;
    Length height = 570;
    Length depth = 100;
    eSide side1 = eSide::MinusX;
    eSide side2 = eSide::MinusX;
    Length height1 = 470; // of the connections at the ends
    Length height2 = 100;
    Length offset1 = 750; // of the connections at the bottom, from x = 0
    Length offset2 = 700;
    Length dimension1 = 21;
    Length nippleLength = 25;
    PipePortParameters port1 = threadedPort(eFlowDirection::Sink, eSystemType::Heating);
    PipePortParameters port2 = threadedPort(eFlowDirection::Source, eSystemType::Heating);

    std::vector<Connector> getConnectors() const;
    bool operator==(const MepEquipment2RadiatorParametrics&) const = default;
};

// Lies in its axes like a radiator.
struct MepEquipment2TowelRadiatorParametrics
{
    enum class eTowelRadiatorConnection : std::uint32_t
    {
        LeftSide = 0,
        RightSide = 1,
        Bottom = 2,
        Top = 3,
        Back = 4
    };

    Length width = 432;
    Length height = 800;
    Length depth = 32;
    eTowelRadiatorConnection connectionSide = eTowelRadiatorConnection::LeftSide;
    Length connectionHeight = 0; // of the lower one at a side, or of both on the back
    Length dimension1 = 21;
    Length nippleLength = 25;
    Length connectionSpacing = 400;
    PipePortParameters port = threadedPort(eFlowDirection::SourceAndSink, eSystemType::None); // but for its direction

    std::vector<Connector> getConnectors() const; // the lower or left one first
    bool operator==(const MepEquipment2TowelRadiatorParametrics&) const = default;
};

struct MepEquipment2ExpansionVesselParametrics
{
    Length diameter = 215;
    Length height = 250;
    Length nippleDiameter = 21;
    Length nippleDepth = 25; // its end below the origin
    PipePortParameters port = threadedPort(eFlowDirection::Sink, eSystemType::None);

    std::vector<Connector> getConnectors() const;
    bool operator==(const MepEquipment2ExpansionVesselParametrics&) const = default;
};

struct MepEquipment2NonparametricFaucetParametrics
{
    std::optional<std::uint32_t> oMounting{};
    std::optional<std::uint32_t> oFaucetType{};
    Guid geometryId = DefaultGeometryId;

    bool operator==(const MepEquipment2NonparametricFaucetParametrics&) const = default;
};

struct MepEquipment2NonparametricWashingMachineParametrics : BodyParametrics
{};

struct MepEquipment2NonparametricRadiatorParametrics : BodyParametrics
{};

struct MepEquipment2NonparametricTowelRadiatorParametrics : BodyParametrics
{};

struct MepEquipment2NonparametricExpansionVesselParametrics : BodyParametrics
{};

// The order is the host's.
using MepEquipment2Parametrics =
    std::variant<MepEquipment2OtherParametrics, MepEquipment2FaucetParametrics, MepEquipment2ManifoldParametrics,
                 MepEquipment2PumpParametrics, MepEquipment2WashingMachineParametrics,
                 MepEquipment2NonparametricFaucetParametrics, MepEquipment2NonparametricPumpParametrics,
                 MepEquipment2NonparametricWashingMachineParametrics, MepEquipment2RadiatorParametrics,
                 MepEquipment2NonparametricRadiatorParametrics, MepEquipment2TowelRadiatorParametrics,
                 MepEquipment2NonparametricTowelRadiatorParametrics, MepEquipment2ExpansionVesselParametrics,
                 MepEquipment2NonparametricExpansionVesselParametrics, MepEquipment2PlateHeatExchangerParametrics,
                 MepEquipment2NonparametricPlateHeatExchangerParametrics, MepEquipment2BoilerParametrics,
                 MepEquipment2NonparametricBoilerParametrics>;

// What the parameters say of the connectors; none for a stored body.
std::vector<Connector> getConnectors(const MepEquipment2Parametrics& parametrics);

} // namespace aec
