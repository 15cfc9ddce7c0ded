#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Color.h"

#include <memory>
#include <optional>

class MbFaceShell;
class MbPolygonShell;

namespace aec {

class CProjectExportContext;

namespace ifc {

// The faces of a body as polygons: flat ones as they are, holes included, curved ones as flat pieces. Corners are one
// point for all faces. All entities are inserted.
class CIfcMbFaceShellExporter
{
public:
    // An IfcClosedShell or an IfcOpenShell; null when no face is left. A face whose colour isn't that of the whole is
    // coloured by itself.
    static std::shared_ptr<IfcConnectedFaceSet> exportFaceShell(CProjectExportContext& context,
                                                                const MbPolygonShell& polygons,
                                                                const std::optional<MbColor>& wholeColor);
};

} // namespace ifc
} // namespace aec
