#pragma once

#include "aecmath/Profiles.h"
#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"

#include <memory>
#include <span>

namespace aec {

class CProjectExportContext;

// Cross-sections as profiles of a file, for IfcExtrudedAreaSolid and its kin; all entities are inserted. Standard
// profiles take a right-handed orthonormal placement, outlines lie where they are.
class CIfcProfileDefExporter
{
public:
    using Placement = MbPlacement;

    static std::shared_ptr<IfcRectangleProfileDef>
    exportRectangleProfile(CProjectExportContext&, const aecmath::ProfileRectangleDesc&, const Placement& = {});
    static std::shared_ptr<IfcCircleProfileDef> exportCircleProfile(CProjectExportContext&, double radius,
                                                                    const Placement& = {});
    // A circle when both axes are equal.
    static std::shared_ptr<IfcParameterizedProfileDef>
    exportEllipseProfile(CProjectExportContext&, const aecmath::ProfileEllipseDesc&, const Placement& = {});
    static std::shared_ptr<IfcTShapeProfileDef>
    exportTShapeProfile(CProjectExportContext&, const aecmath::ProfileTShapeDesc&, const Placement& = {});
    static std::shared_ptr<IfcIShapeProfileDef>
    exportIShapeProfile(CProjectExportContext&, const aecmath::ProfileIShapeDesc&, const Placement& = {});
    static std::shared_ptr<IfcLShapeProfileDef>
    exportLShapeProfile(CProjectExportContext&, const aecmath::ProfileLShapeDesc&, const Placement& = {});
    static std::shared_ptr<IfcUShapeProfileDef>
    exportUShapeProfile(CProjectExportContext&, const aecmath::ProfileUShapeDesc&, const Placement& = {});
    static std::shared_ptr<IfcTrapeziumProfileDef>
    exportTrapeziumProfile(CProjectExportContext&, const aecmath::ProfileTrapeziumShapeDesc&, const Placement& = {});

    // A closed contour that doesn't cross itself: a circle or an ellipse when it is one, else its outline.
    static std::shared_ptr<IfcProfileDef> exportContourProfile(CProjectExportContext&, const MbContour& contour);
    // The same of at least two segments.
    static std::shared_ptr<IfcArbitraryClosedProfileDef> exportArbitraryClosedProfile(CProjectExportContext&,
                                                                                      const MbContour& contour);
    // A region with holes.
    static std::shared_ptr<IfcArbitraryProfileDefWithVoids> exportArbitraryProfileWithVoids(CProjectExportContext&,
                                                                                            const MbRegion& region);
    // One or more regions with or without holes.
    static std::shared_ptr<IfcProfileDef> exportRegionsProfile(CProjectExportContext&,
                                                               std::span<const SPtr<const MbRegion>> regions);
};

} // namespace aec
