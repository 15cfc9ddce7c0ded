#pragma once

#include "model/mepstyles/ParameterTypes.h"

#include <map>

namespace aec {

// A box from 0 to its width, depth and height, with nipples on one of its faces. Each of its ports is one of eleven:
// which a boiler has and where follows from its type and options.
struct MepEquipment2BoilerParametrics
{
    enum class eNippleMountPlacement : std::uint32_t
    {
        MountBottom = 0,
        MountTop = 1,
        MountPlusX = 2,
        MountMinusX = 3
    };

    std::uint32_t boilerKind = 1;              // the host's own
    std::uint32_t boilerType = 0;              // 0 to 3: 0 and 2 have a flue, 3 heats drinking water, too
    std::uint32_t hasExtraPorts = 0;           // 1: a second circuit
    Uncompared<std::uint32_t> usePorts01 = 0u; // else the first circuit has the ports 2 and 3; not for type 3
    Length width = 400;
    Length height = 700;
    Length depth = 300;
    eNippleMountPlacement nippleMountPlacement = eNippleMountPlacement::MountBottom;
    Length nippleLength = 25;
    std::vector<double> nippleDiameters{15, 15, 21, 21, 21, 21, 21, 21, 15, 21, 150}; // by port
    std::map<int, PipePortParameters> portParameters = getDefaultPorts();

    std::vector<int> getPresentPorts() const; // in ascending order
    std::vector<double> getPresentNippleDiameters() const;
    std::vector<Connector> getConnectors() const; // of the present ports
    // From the end of a port's nipple to the body.
    MbVector3D getNippleBackVector(const PipePortParameters& port) const;
    bool operator==(const MepEquipment2BoilerParametrics&) const = default;

    static std::map<int, PipePortParameters> getDefaultPorts();
};

// Four ports on the face at x = faceX.
struct MepEquipment2PlateHeatExchangerParametrics
{
    static constexpr PipePortParameters port(eFlowDirection direction)
    {
        return {eConnectorType::Flanged, 50, eThreadSize{3}, direction, eSystemType::Heating};
    }

    Length width = 300;
    Length faceX = 600;
    Length height = 990;
    Length nippleLength = 50;
    Length portSpacingY = 150;
    Length portSpacingZ = 650;
    Length lowerPortHeight = 200;
    std::uint32_t option1 = 0;
    std::uint32_t options[4]{50, 50, 50, 50};
    PipePortParameters port1 = port(eFlowDirection::Sink);
    PipePortParameters port2 = port(eFlowDirection::Source);
    PipePortParameters port3 = port(eFlowDirection::Source);
    PipePortParameters port4 = port(eFlowDirection::Sink);

    std::vector<Connector> getConnectors() const;
    bool operator==(const MepEquipment2PlateHeatExchangerParametrics&) const = default;
};

struct MepEquipment2NonparametricBoilerParametrics : BodyParametrics
{};

struct MepEquipment2NonparametricPlateHeatExchangerParametrics : BodyParametrics
{};

} // namespace aec
