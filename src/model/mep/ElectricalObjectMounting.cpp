/*
 * Finds a new host for a device at its present origin, and stores the host and the placement
 * together or neither.
 */
#include "model/mep/ElectricalObjectMounting.h"

#include "aecmath/Precise.h"
#include "hostapi/ITerminalMounter.h"
#include "model/mep/ElectricalObjectPlacementCalculator.h"
#include "model/mep/ElectricalObjects.h"
#include "model/storage/ITransaction.h"

namespace aec {

void remountElectricalObject(std::uint32_t id, const activity::ITerminalMounter& mounter, ITransaction& transaction)
{
    auto& device = static_cast<CElectricalObject&>(*transaction.getForModify(id));
    // The old host is dropped first, so that both early returns below leave the device without
    // one.
    device.setOwnedIds({});
    const MbPlacement3D placement = device.getPlacement();
    const auto mounting = mounter.mount(placement.GetOrigin());
    if (!mounting)
        return;
    const MbPlacement3D mounted = CElectricalObjectPlacementCalculator(transaction)
                                      .calculate(placement.GetOrigin(), mounting->hostId, mounting->faceNormal);
    // Cables end at the device's ports, which turning would shift, so only an unchanged placement
    // is accepted here.
    if (!device.getRouteIds().empty() && !aecmath::isEqual(mounted, placement))
        return;
    device.setOwnedIds({mounting->hostId});
    device.setPlacement(mounted);
}

} // namespace aec
