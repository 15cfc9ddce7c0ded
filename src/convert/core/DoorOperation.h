#pragma once

#include "ifc2x3/Types.h"
#include "model/openings/DoorStyleDesc.h"

// What files call the ways in which doors open, as tables for both directions.
namespace aec {

// A door with one leaf, or with two that open alike towards different sides.
struct DoorOperation
{
    IfcDoorStyleOperationEnum::Value operation;
    eDoorLeafKind kind;
    std::size_t leafs;
    // Of the only leaf, or of the one that lies on the left: its hand in a door whose opening side is 1, and the place
    // of its panel. A leaf without a hand has none.
    std::optional<std::uint32_t> side;
    IfcDoorPanelPositionEnum::Value position;
};

// Null when there is no such operation.
const DoorOperation* findDoorOperation(const IfcDoorStyleOperationEnum& operation);
// The side counts for one leaf only.
const DoorOperation* findDoorOperation(eDoorLeafKind kind, std::size_t leafs, std::uint32_t side);

IfcDoorPanelOperationEnum getPanelOperation(eDoorLeafKind kind);
eDoorLeafKind getLeafKind(const IfcDoorPanelOperationEnum& operation);

} // namespace aec
