#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Contour.h"
#include "kernel/Placement3D.h"

#include <vector>

namespace aec {

class CIfcImportContext;

namespace drawing {
class CLevel;
}

// A body of an opening: an outline, carried straight out of its plane. All of it in the coordinates of the level.
struct OpeningExtrusion
{
    SPtr<MbContour> profile; // in the XY plane of the placement
    MbPlacement3D placement;
    MbVector3D way;
};

// What an opening of a file takes out of its wall, whether the file gives it as extrusions or as bodies of faces. Empty
// when there is anything but extrusions of plain outlines.
std::vector<OpeningExtrusion> readOpeningExtrusions(const IfcOpeningElement& opening, const drawing::CLevel& level,
                                                    const CIfcImportContext& context);

} // namespace aec
