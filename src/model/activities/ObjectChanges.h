#pragma once

#include "model/storage/ShapesCopyResult.h"

#include <optional>

struct MbVector3D;

namespace aec {

class CShapesMover;
class ITransaction;

// What users do to whole objects. Each takes along what hangs on these (Followers.h says what that is), and nothing
// else: AfterChange.h has what follows.

// False when the mover can't; then the transaction is of no use any more.
bool moveObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover, ITransaction& transaction);

// Copies objects to another place. A level brings all that stands on it, and pipes their whole route; the pipes of a
// storey, which stand on no level, are to be named. An opening by itself goes along its wall, and isn't copied when it
// would stay where it is. The copies know nothing of the originals. Nothing when the mover can't; then the transaction
// is of no use any more.
std::optional<CShapesCopyResult> copyObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover,
                                             ITransaction& transaction);

// A level goes with all that stands on it, and with the pipes, ducts and cables that run in its storey.
void removeObjects(const CItemIdSet& ids, ITransaction& transaction);

} // namespace aec
