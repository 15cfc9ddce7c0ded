#pragma once

#include "model/mepstyles/Connector.h"

#include <vector>

// The ports of pipes or of ducts alone, and the connectors that they are.
namespace aec {

using PipePort = std::pair<MbPlacement3D, PipePortParameters>;
using AirPort = std::pair<MbPlacement3D, AirPortParameters>;

std::vector<MbPlacement3D> connectorsToPlacements(const std::vector<Connector>& connectors);

// Both fail for a connector of another network.
std::vector<PipePort> connectorsToPipePorts(const std::vector<Connector>& connectors);
std::vector<AirPort> connectorsToAirPorts(const std::vector<Connector>& connectors);

std::vector<Connector> pipePortsToConnectors(const std::vector<PipePort>& ports);
std::vector<Connector> airPortsToConnectors(const std::vector<AirPort>& ports);

} // namespace aec
