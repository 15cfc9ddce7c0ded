#pragma once

#include "kernel/Point3D.h"
#include "model/core/ItemIdSet.h"

#include <map>

namespace aec {

class CModelChanges;
class CObjectSet;
class ITransaction;

namespace drawing {

// What is to become of the beams that meet at one point.
struct BeamConnectionPoint
{
    CItemIdSet toConnect; // with each other
    CItemIdSet toDetach;  // from all beams, here and elsewhere
};
using BeamConnectionMap = std::map<MbCartPoint3D, BeamConnectionPoint>;

// Where the axes of the first beams cross each other and those of the second ones. Beams that run on top of each other
// aren't connected.
BeamConnectionMap collectBeamIntersections(const CObjectSet& first, const CObjectSet& second);

// For beams that go: where they are connected now. The beams that they leave behind stay connected with each other.
BeamConnectionMap collectBeamConnections(const CObjectSet& beams);

void processBeamConnections(const BeamConnectionMap& points, ITransaction& transaction);

// For beams that are gone or elsewhere now, or have another axis. Other objects among these count for nothing.
void reconnectBeams(const CItemIdSet& ids, ITransaction& transaction);
void settleBeams(const CModelChanges& changes);

} // namespace drawing
} // namespace aec
