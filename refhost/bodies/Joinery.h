#pragma once

#include "hostapi/IShapeGeometrySource.h"
#include "kernel/Color.h"
#include "kernel/Placement3D.h"
#include "model/openings/Joinery.h"

class MbSolid;

namespace refhost {

// Brings bodies from the level into the coordinates of a placement on it.
void moveInto(const MbPlacement3D& place, aec::PlaceholderGeometry& geometry);

// Adds a board that stands along a line in plan, in an opening of this width. Nothing where there is no room.
void addBoard(std::vector<SPtr<const MbSolid>>& solids, const aec::drawing::Board& board, double width,
              const MbContour& line, const std::optional<MbColor>& color = {});

} // namespace refhost
