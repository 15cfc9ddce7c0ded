#pragma once

#include "model/elements/LinearShape.h"

#include <memory>
#include <optional>

// Joints of walls, railings and wall footings. Where the baselines of linear shapes of one storey meet, the shapes are
// given ends that fit each other, and each records its connections with the others.
namespace aec {

class CModelChanges;
class CObjectSet;
class IObjectProvider;
class ITransaction;
class IValidationResult;

namespace drawing {

// Takes changed linear shapes out of all their joints and joins them anew, with each other and with those of their kind
// in the environment. Degenerate ones are invalid and stay alone.
std::shared_ptr<IValidationResult> validateLinearShapes(const CItemIdSet& objects, const CItemIdSet& environment,
                                                        ITransaction& transaction);

// The verdict alone; nothing is changed.
std::shared_ptr<IValidationResult> checkLinearShapes(const CItemIdSet& objects, const IObjectProvider& provider);

// After changes: linear shapes that have another form, or meet others than before, are joined anew. Returns those that
// got other sides, heights or neighbours, and those that are gone.
CItemIdSet settleJoints(const CModelChanges& changes);

// Joins the linear shapes of the first set with each other and with those of the second: new ones with those that are
// there already. Walls that stand on each other are connected as well, whatever their levels. Both sets belong to the
// transaction; what else they hold takes no part.
void connectLinearShapes(const CObjectSet& first, const CObjectSet& second, ITransaction& transaction);

// Takes the linear shapes of the set out of all their connections and joins those that stay anew.
void disconnectLinearShapes(const CObjectSet& shapes, ITransaction& transaction);

// Records a connection on both shapes.
void connect(CLinearShape& a, CLinearShape& b, const MbCartPoint& point, ePointConnectionType type);

// Whether the shape records a connection with the other at a point: anywhere and of any type unless these are given.
bool hasConnection(const CLinearShape& shape, const CLinearShape& other, const std::optional<MbCartPoint>& point = {},
                   std::optional<ePointConnectionType> type = {});

CItemIdSet getPointConnectedShapeIds(const CLinearShape& shape);
CItemIdSet getPointConnectedShapeIdsAt(const CLinearShape& shape, const MbCartPoint& point, ePointConnectionType type);
CItemIdSet getCurveConnectedShapeIds(const CLinearShape& shape);

} // namespace drawing
} // namespace aec
