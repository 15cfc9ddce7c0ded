#pragma once

#include "model/elements/LinearShape.h"

#include <memory>
#include <optional>

// Joints of walls, railings and wall footings. Where the baselines of linear shapes of one storey meet, the shapes are
// given ends that fit each other, and each records its connections with the others.
//
// Nothing of this follows by itself when a host changes the model. updateAfterChange, moveObjects and removeObjects see
// to all of it for one change (activities/ObjectChanges.h, activities/ObjectRemoval.h). Who changes many objects at
// once can make the single calls instead, before the transaction is committed:
//
//   changed                                        call
//   sides or level of a wall, railing or footing   validateLinearShapes
//   with whom of its storey it shares a height     validateLinearShapes
//   heights of a wall, height of its level         updateStackedWalls
//   sides, heights or level of a wall              then also updateWallOpenings (WallOpenings.h)
//   form, heights or level of an opening in it     updateWallOpenings
//   walls split or copied                          adoptOpenings (WallOpenings.h)
//   a floor, a roof or an opening in them          validateOpenings (AreaOpenings.h)
//   walls round automatic rooms                    updateRoomsAfterChange (AutomaticRooms.h)
//   style or turn of equipment, height of a level  reattachRoutes (MovesWithRoutes.h) for what has ports
//   axis, height or level of a beam                reconnectBeams (BeamConnectionsProcessor.h)
//   what imported doors, bars or devices hang on   moveFollowers (Followers.h)
//   the place of anything                          CShapesMover moves it with all that hangs on it
//
// The openings of a wall are those whose base data names it, also when it is too low for them at the moment.
// Before a wall is removed: disconnectLinearShapes, and unlinkChangedHoles (WallOpenings.h). Before a floor, a roof or
// an opening in them is: unlinkOpenings (AreaOpenings.h). Before a beam is: disconnectBeams. What is taken elsewhere
// together, as into an assembly, asks for validateDroppingHolesOffWalls (WallOpenings.h).
namespace aec {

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

// Those of the shapes that meet others of their kind, whether they are joined or not.
CItemIdSet selectMeeting(const CItemIdSet& shapes, const CItemIdSet& others, const IObjectProvider& provider);

// Connects walls anew with those on which they stand and those that stand on them. Their joints and shapes stay as they
// are. Returns the walls that got other connections.
CItemIdSet updateStackedWalls(const CItemIdSet& walls, ITransaction& transaction);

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
