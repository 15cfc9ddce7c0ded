#pragma once

#include "kernel/Boolean.h"

namespace aec {

// Booleans of imported bodies. Curved ones come out with flat faces, which follow them closely: exact cuts take ten to
// twenty times as long, and there are files with thousands of cut beams. What isn't touched stays curved. Null when
// there is no answer, as the code tells.
SPtr<MbSolid> combineBodies(const MbSolid& solid, std::span<const SPtr<MbSolid>> tools, OperationType operation,
                            MbeBooleanCode* code = nullptr);
// The part on one side of a plane; see CutSolid.
SPtr<MbSolid> cutBody(const MbSolid& solid, const MbSurface& plane, int side);

// Cuts openings, each given by its solids, out of the solids of a body. Solids that an opening swallows are removed,
// even the last one. Answers which openings could be cut; those without solids can't.
std::vector<bool> cutOpenings(std::vector<SPtr<MbSolid>>& body,
                              const std::vector<std::vector<SPtr<MbSolid>>>& openings);

} // namespace aec
