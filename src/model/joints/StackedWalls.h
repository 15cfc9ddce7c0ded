#pragma once

#include "model/core/ItemIdSet.h"

// Walls that stand on each other, whatever their levels. They record the pieces of their baselines that they share, and
// openings may go through both.
namespace aec {

class CObjectSet;
class IObjectProvider;
class ITransaction;

namespace drawing {

// Connects the walls of the first set with each other and with those of the second.
void connectStackedWalls(const CObjectSet& first, const CObjectSet& second, ITransaction& transaction);

// Connects walls anew with those on which they stand and those that stand on them. Their joints and shapes stay as they
// are. Returns the walls that got other connections.
CItemIdSet updateStackedWalls(const CItemIdSet& walls, ITransaction& transaction);

} // namespace drawing

// How far a shape and those that stand on it reach to the left and to the right of its centre line, in mm. All their
// baselines count as lying on each other. Every id must be that of a linear shape.
struct LinearShapesInterval
{
    double left = 0;
    double right = 0;
};
LinearShapesInterval getUpperLinearShapesInterval(std::uint32_t baseShapeId, const CItemIdSet& upperShapeIds,
                                                  const IObjectProvider& provider);

} // namespace aec
