#pragma once

#include "kernel/BooleanOperands.h"

// Marks the faces that no other operand cuts as done, and gives those of them that belong to the result: without
// points, their corners are numbers of the operands' table. Only for bodies that are closed and don't overlap
// themselves.
MbPolygonShell settlePatches(BooleanOperands& operands);
