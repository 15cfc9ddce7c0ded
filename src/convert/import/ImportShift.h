#pragma once

class CItemIdSet;

namespace aec {

class CShapesMover;
class ITransaction;

// Moves what was imported together: the middle of its bottom comes to the model's origin. With one level the level
// comes to height 0 as well; several keep their heights, and then nothing moves up or down.
void shiftImportedShapes(const CItemIdSet& ids, const CShapesMover& mover, ITransaction& target);

} // namespace aec
