#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <vector>

class MbCurve3D;
class MbPlacement;
class MbRegion;
class MbSolid;

namespace aec {

class CProjectExportContext;

namespace ifc {

// Flat bodies with no more faces than this leave as these faces: any program reads them, and they are short enough.
inline constexpr size_t c_fewFaces = 24;

// Bodies as items of a representation, inserted, with their colours.
class CIfcMbSolidExporter
{
public:
    using Items = std::vector<std::shared_ptr<IfcRepresentationItem>>;

    // One item for each part: an IfcFacetedBrep, with voids when it is hollow, an IfcFaceBasedSurfaceModel for a sheet,
    // or an IfcExtrudedAreaSolid for one whose curved or many faces come from its outline: a round column then stays
    // round, and a wall with round holes takes a fifth of the space.
    static Items exportSolid(CProjectExportContext& context, const MbSolid& solid);

    // A profile carried along a direction; both are given in the placement.
    static std::shared_ptr<IfcExtrudedAreaSolid>
    createExtrudedAreaSolid(CProjectExportContext& context, const std::shared_ptr<IfcProfileDef>& profile, double depth,
                            const MbVector3D& direction = MbVector3D::zAxis, const MbPlacement3D& placement = {});
    // An upright body: its plan and the placement from which it is seen lie on the level.
    static std::shared_ptr<IfcExtrudedAreaSolid> createExtrudedAreaSolid(CProjectExportContext& context,
                                                                         const MbRegion& plan,
                                                                         const MbPlacement& placement, double height);
    // Turned about an axis whose point lies in the profile's plane, z = 0; the angle in radians.
    static std::shared_ptr<IfcRevolvedAreaSolid>
    createRevolvedAreaSolid(CProjectExportContext& context, const std::shared_ptr<IfcProfileDef>& profile,
                            const MbVector3D& axisDirection, const MbCartPoint3D& revolutionAxisPoint, double angle);
    // A disk, or a tube when the inner radius is above 0, carried along lines and arcs.
    static std::shared_ptr<IfcSweptDiskSolid> createSweptDiskSolid(CProjectExportContext& context, const MbCurve3D& way,
                                                                   double radius, double innerRadius = 0);
};

} // namespace ifc
} // namespace aec
