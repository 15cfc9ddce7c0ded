#pragma once

class CItemIdSet;

namespace aec {

class ITransaction;

// Routes, and devices that are mounted on nothing, stand on no level. They belong to the storeys in which they are.
//
// Before levels go, and other objects with them: returns which of these are lost as well. Those are the devices there,
// routes that run in no other storey, and routes whose ends are joined to nothing but what is lost. Any other route
// loses the pieces at its ends that run there, with what sits on them; a piece that reaches into another storey stays.
CItemIdSet takeServicesOfStoreys(const CItemIdSet& levelIds, const CItemIdSet& lostIds, ITransaction& transaction);

} // namespace aec
