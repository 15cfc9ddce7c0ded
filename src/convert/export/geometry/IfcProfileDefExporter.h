#pragma once

#include "aecmath/Profiles.h"
#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

class MbArc;

namespace aec {

class CAbstractSectionProfile;
class CProjectExportContext;

// Cross-sections as profiles of a file, for IfcExtrudedAreaSolid and its kin; all entities are inserted. Standard
// profiles take a right-handed orthonormal placement, outlines lie where they are.
class CIfcProfileDefExporter
{
public:
    using Placement = MbPlacement;
    using Profile = std::shared_ptr<IfcProfileDef>;

    // Any section of the model, with its coordinates at the placement.
    static Profile exportProfile(CProjectExportContext&, const CAbstractSectionProfile&, const Placement& = {},
                                 const std::optional<std::wstring>& name = {});

    static Profile exportRectangleProfile(CProjectExportContext&, const aecmath::ProfileRectangleDesc&,
                                          const Placement& = {});
    // The radius is at most half of the shorter side.
    static Profile exportRoundedRectangleProfile(CProjectExportContext&, const aecmath::ProfileRectangleDesc&,
                                                 double roundingRadius, const Placement& = {});
    static Profile exportCircleProfile(CProjectExportContext&, double radius, const Placement& = {});
    // A circle when both axes are equal.
    static Profile exportEllipseProfile(CProjectExportContext&, const aecmath::ProfileEllipseDesc&,
                                        const Placement& = {});
    static Profile exportTShapeProfile(CProjectExportContext&, const aecmath::ProfileTShapeDesc&,
                                       const Placement& = {});
    static Profile exportIShapeProfile(CProjectExportContext&, const aecmath::ProfileIShapeDesc&,
                                       const Placement& = {});
    static Profile exportLShapeProfile(CProjectExportContext&, const aecmath::ProfileLShapeDesc&,
                                       const Placement& = {});
    static Profile exportUShapeProfile(CProjectExportContext&, const aecmath::ProfileUShapeDesc&,
                                       const Placement& = {});
    static Profile exportTrapeziumProfile(CProjectExportContext&, const aecmath::ProfileTrapeziumShapeDesc&,
                                          const Placement& = {});

    // A full circle or ellipse, where it lies.
    static Profile exportArcProfile(CProjectExportContext&, const MbArc& arc);
    // A closed contour that doesn't cross itself: a circle or an ellipse when it is one, else its outline.
    static Profile exportContourProfile(CProjectExportContext&, const MbContour& contour);
    // The same of at least two segments.
    static Profile exportArbitraryClosedProfile(CProjectExportContext&, const MbContour& contour);
    // A region with holes.
    static Profile exportArbitraryProfileWithVoids(CProjectExportContext&, const MbRegion& region);
    // One or more regions with or without holes.
    static Profile exportRegionsProfile(CProjectExportContext&, std::span<const SPtr<const MbRegion>> regions);

    static Profile exportCompositeProfile(CProjectExportContext&, std::vector<Profile> profiles); // at least two
    // The parent moved, turned or made larger.
    static Profile exportDerivedProfile(CProjectExportContext&, const Profile& parent,
                                        const std::shared_ptr<IfcCartesianTransformationOperator2D>&);
};

} // namespace aec
