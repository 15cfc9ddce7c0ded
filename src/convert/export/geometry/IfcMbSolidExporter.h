#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Point3D.h"

#include <memory>
#include <vector>

class MbMesh;
class MbSolid;

namespace aec {

class CProjectExportContext;

namespace ifc {

// Bodies as items of a representation, inserted, with their colours.
class CIfcMbSolidExporter
{
public:
    using Items = std::vector<std::shared_ptr<IfcRepresentationItem>>;

    // One item for each part: an IfcFacetedBrep, or an IfcFaceBasedSurfaceModel for a sheet.
    static Items exportSolid(CProjectExportContext& context, const MbSolid& solid);
    static Items exportMesh(CProjectExportContext& context, const MbMesh& mesh);

    // A profile carried along a direction, given like the profile in the coordinates of the representation.
    static std::shared_ptr<IfcExtrudedAreaSolid>
    createExtrudedAreaSolid(CProjectExportContext& context, const std::shared_ptr<IfcProfileDef>& profile, double depth,
                            const MbVector3D& direction = MbVector3D::zAxis);
    // Turned about an axis whose point lies in the profile's plane, z = 0; the angle in radians.
    static std::shared_ptr<IfcRevolvedAreaSolid>
    createRevolvedAreaSolid(CProjectExportContext& context, const std::shared_ptr<IfcProfileDef>& profile,
                            const MbVector3D& axisDirection, const MbCartPoint3D& revolutionAxisPoint, double angle);
};

} // namespace ifc
} // namespace aec
