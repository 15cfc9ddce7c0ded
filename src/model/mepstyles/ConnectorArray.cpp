/*
 * Converts between connectors, whose port parameters are a variant, and pairs typed for one
 * network. Two templates do the work for pipes and ducts alike, and the public functions choose
 * the type. Order and count are kept both ways, so an index means the same port in either list.
 */
#include "model/mepstyles/ConnectorArray.h"

#include "base/Assertion.h"

namespace aec {

namespace {

template <class Parameters>
std::vector<std::pair<MbPlacement3D, Parameters>> toPorts(const std::vector<Connector>& connectors)
{
    std::vector<std::pair<MbPlacement3D, Parameters>> ports;
    ports.reserve(connectors.size());
    for (const Connector& connector : connectors) {
        const auto* pPortParameters = std::get_if<Parameters>(&connector.portParameters);
        // get_if gives null for another kind of port, which must be caught before the pointer is
        // followed.
        AEC_ASSERT(pPortParameters);
        ports.emplace_back(connector.placement, *pPortParameters);
    }
    return ports;
}

template <class Port>
std::vector<Connector> toConnectors(const std::vector<Port>& ports)
{
    std::vector<Connector> connectors;
    connectors.reserve(ports.size());
    // The pairs don't carry hasPlace, so it takes its default here: a port without a place comes
    // back as having one.
    for (const auto& [placement, parameters] : ports)
        connectors.push_back({placement, parameters});
    return connectors;
}

} // namespace

std::vector<MbPlacement3D> connectorsToPlacements(const std::vector<Connector>& connectors)
{
    std::vector<MbPlacement3D> placements;
    placements.reserve(connectors.size());
    for (const Connector& connector : connectors)
        placements.push_back(connector.placement);
    return placements;
}

std::vector<PipePort> connectorsToPipePorts(const std::vector<Connector>& connectors)
{
    return toPorts<PipePortParameters>(connectors);
}

std::vector<AirPort> connectorsToAirPorts(const std::vector<Connector>& connectors)
{
    return toPorts<AirPortParameters>(connectors);
}

std::vector<Connector> pipePortsToConnectors(const std::vector<PipePort>& ports)
{
    return toConnectors(ports);
}

std::vector<Connector> airPortsToConnectors(const std::vector<AirPort>& ports)
{
    return toConnectors(ports);
}

} // namespace aec
