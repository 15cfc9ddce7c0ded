#pragma once

#include "model/storage/ShapesCopyResult.h"

#include <optional>

struct MbVector3D;

namespace aec {

class CShapesMover;
class ITransaction;

// Copies objects to another place, with what can't be without them (ObjectRemoval.h says what that is) and what hangs
// on them. A level brings all that stands on it, and pipes their whole route; the pipes of a storey, which stand on no
// level, are to be named. The copies are joined as their originals are, and know nothing of these. Nothing when the
// mover can't; then the transaction is of no use any more.
std::optional<CShapesCopyResult> copyObjects(const CItemIdSet& ids, const MbVector3D& by, const CShapesMover& mover,
                                             ITransaction& transaction);

} // namespace aec
