#pragma once

#include "aecmath/Sides.h"

#include <vector>

namespace aec {

namespace drawing {
class CWall;
}

// A wall of a file that is to be one of the model, with the band that it covers in the file.
struct ImportedWall
{
    drawing::CWall* wall;
    const aecmath::CSides* sides;
};

// The model joins walls whose baselines meet. Those of a file end at the axis of the next wall, at its face or beyond
// it, also where that wall stays a mesh. Afterwards the baselines of walls that touch meet, and all others end with the
// body of their wall.
void endBaselines(const std::vector<ImportedWall>& walls);

} // namespace aec
