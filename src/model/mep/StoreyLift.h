#pragma once

namespace aec {

class IConnectorsProvider;
class ITransaction;
struct MepNetwork;

// Brings a network to its equipment after storeys have got other heights. What belongs to a storey goes with it, and
// upright pipes between storeys stretch or shorten. Where one has no length left, what it joins makes room.
//
// False when not all could stay joined; then nothing has moved.
bool liftNetwork(const MepNetwork& network, const IConnectorsProvider& connectors, ITransaction& transaction);

} // namespace aec
