#pragma once

namespace aec {

class CModelChanges;
class IConnectorsProvider;

// Lets pipes, ducts and cables follow what the transaction has changed. Routes go to the ports of equipment that was
// moved, turned, given another style or raised with its storey. What sits on a route that was drawn anew, or branches
// off it, goes along, and turns where its piece got another direction. The pipes that ended at a fitting or an
// accessory are joined where it has left them, and cut where it sits now.
//
// What can't follow stays. A fitting leaves a route that no longer passes through it; one that joins several routes, or
// whose new place is taken, goes back instead. What has followed already stays as it is, so a second call changes
// nothing.
void settleServices(const IConnectorsProvider& connectors, const CModelChanges& changes);

} // namespace aec
