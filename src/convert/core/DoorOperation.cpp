/*
 * Translates between IFC door operations and the kind, number and side of the leafs by searching
 * two constant tables from the top. The pointers handed out refer to rows of the first table, so
 * they stay valid and nobody has to free them.
 */
#include "convert/core/DoorOperation.h"

namespace aec {

namespace {

using Operation = IfcDoorStyleOperationEnum;
using Panel = IfcDoorPanelOperationEnum;
using Position = IfcDoorPanelPositionEnum;
using enum eDoorLeafKind;

// Each row has the operation, kind, number of leafs, side and panel position. Rows without a side
// fit either one.
constexpr DoorOperation c_operations[] = {
    {Operation::SINGLE_SWING_LEFT, Swinging, 1, 1, Position::LEFT},
    {Operation::SINGLE_SWING_RIGHT, Swinging, 1, 0, Position::RIGHT},
    {Operation::DOUBLE_SWING_LEFT, DoubleActing, 1, 1, Position::LEFT},
    {Operation::DOUBLE_SWING_RIGHT, DoubleActing, 1, 0, Position::RIGHT},
    {Operation::SLIDING_TO_RIGHT, Sliding, 1, 1, Position::RIGHT},
    {Operation::SLIDING_TO_LEFT, Sliding, 1, 0, Position::LEFT},
    {Operation::FOLDING_TO_RIGHT, Folding, 1, 1, Position::RIGHT},
    {Operation::FOLDING_TO_LEFT, Folding, 1, 0, Position::LEFT},
    {Operation::REVOLVING, Revolving, 1, std::nullopt, Position::MIDDLE},
    {Operation::ROLLINGUP, RollingUp, 1, std::nullopt, Position::MIDDLE},
    {Operation::DOUBLE_DOOR_SINGLE_SWING, Swinging, 2, 1, Position::LEFT},
    {Operation::DOUBLE_DOOR_DOUBLE_SWING, DoubleActing, 2, 1, Position::LEFT},
    {Operation::DOUBLE_DOOR_SLIDING, Sliding, 2, 0, Position::LEFT},
    {Operation::DOUBLE_DOOR_FOLDING, Folding, 2, 0, Position::LEFT},
};

constexpr struct
{
    eDoorLeafKind kind;
    Panel::Value operation;
} c_leafs[] = {
    {Folding, Panel::FOLDING},      {Revolving, Panel::REVOLVING},     {Swinging, Panel::SWINGING},
    {Sliding, Panel::SLIDING},      {RollingUp, Panel::ROLLINGUP},     {DoubleActing, Panel::DOUBLE_ACTING},
    {Undefined, Panel::NOTDEFINED}, {UserDefined, Panel::USERDEFINED},
};

} // namespace

const DoorOperation* findDoorOperation(const IfcDoorStyleOperationEnum& operation)
{
    // Operations without a row give null, so callers have to check.
    for (const DoorOperation& row : c_operations)
        if (row.operation == operation)
            return &row;
    return nullptr;
}

const DoorOperation* findDoorOperation(eDoorLeafKind kind, std::size_t leafs, std::uint32_t side)
{
    // With more than one leaf the side is ignored: two sliding leafs give DOUBLE_DOOR_SLIDING for
    // side 0 and 1 alike. One sliding leaf gives SLIDING_TO_RIGHT for side 1 only. Combinations
    // without a row, such as two revolving leafs, give null.
    for (const DoorOperation& row : c_operations)
        if (row.kind == kind && row.leafs == leafs && (leafs > 1 || !row.side || row.side == side))
            return &row;
    return nullptr;
}

IfcDoorPanelOperationEnum getPanelOperation(eDoorLeafKind kind)
{
    for (const auto& row : c_leafs)
        if (row.kind == kind)
            return row.operation;
    return Panel::USERDEFINED;
}

eDoorLeafKind getLeafKind(const IfcDoorPanelOperationEnum& operation)
{
    // Not the exact reverse of getPanelOperation: Undefined becomes NOTDEFINED there, but
    // NOTDEFINED comes back as UserDefined, like any operation without a row.
    for (const auto& row : c_leafs)
        if (row.operation == operation && row.kind != Undefined)
            return row.kind;
    return UserDefined;
}

} // namespace aec
