/*
 * Writes plane figures as profiles: with parameters for the known kinds of sections and for
 * circles and ellipses, with outlines for the rest. exportProfile goes by the kind of the section,
 * and kinds without a case fall back to their regions. exportRegionsProfile goes by the contours
 * of each region and joins several regions in a composite. Profiles with parameters carry a
 * position, while those of outlines have none, so their curves must already lie in the final
 * coordinates. Each method inserts what it makes and returns it.
 */
#include "convert/export/geometry/IfcProfileDefExporter.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/geometry/IfcContourExporter.h"
#include "ifc2x3/IfcArbitraryProfileDefWithVoids.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcCartesianTransformationOperator2D.h"
#include "ifc2x3/IfcCircleHollowProfileDef.h"
#include "ifc2x3/IfcCircleProfileDef.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "ifc2x3/IfcCompositeProfileDef.h"
#include "ifc2x3/IfcDerivedProfileDef.h"
#include "ifc2x3/IfcEllipseProfileDef.h"
#include "ifc2x3/IfcIShapeProfileDef.h"
#include "ifc2x3/IfcLShapeProfileDef.h"
#include "ifc2x3/IfcPolyline.h"
#include "ifc2x3/IfcRectangleProfileDef.h"
#include "ifc2x3/IfcRoundedRectangleProfileDef.h"
#include "ifc2x3/IfcTShapeProfileDef.h"
#include "ifc2x3/IfcTrapeziumProfileDef.h"
#include "ifc2x3/IfcUShapeProfileDef.h"
#include "kernel/Arc.h"
#include "kernel/Region.h"
#include "model/profiles/ParameterizedSectionProfile.h"

namespace aec {

namespace {

using Context = CProjectExportContext;

// The type AREA stands for the filled figure rather than its outline. The overload with a
// placement builds on this one, so the profiles of this exporter share that type.
template <class Profile>
std::shared_ptr<Profile> insertProfile(Context& context)
{
    auto profile = context.insertEntity<Profile>();
    profile->m_ProfileType = IfcProfileTypeEnum::AREA;
    return profile;
}

// For profiles that have a position. Outlines, composites and derived profiles use the overload
// above.
template <class Profile>
std::shared_ptr<Profile> insertProfile(Context& context, const MbPlacement& placement)
{
    const auto position = ifc::createIfcAxis2Placement2D(context, placement);
    auto profile = insertProfile<Profile>(context);
    profile->m_Position = position;
    return profile;
}

// Unset for a sharp corner.
IfcPPOptional<IfcPositiveLengthMeasure> rounding(double radius)
{
    // An IfcPositiveLengthMeasure must be above 0, so a radius of 0 can't be written as a value. A
    // negative one is dropped likewise.
    return radius > 0 ? IfcPPOptional<IfcPositiveLengthMeasure>(radius) : nullptr;
}

// Long outlines of lines alone are polylines, which take a third of the space.
std::shared_ptr<IfcCurve> exportOutline(Context& context, const MbContour& contour)
{
    const auto& segments = contour.GetSegments();
    const auto isLine = [](const SPtr<MbCurve>& segment) { return segment->IsA() == pt_LineSegment; };
    // The polyline begins at 13 segments. Twelve lines, or forty segments with one arc among them,
    // leave as a composite curve.
    if (segments.size() <= 12 || !std::all_of(segments.begin(), segments.end(), isLine))
        return ifc::CIfcContourExporter::exportCompositeCurve(context, contour);
    auto line = context.makeEntity<IfcPolyline>();
    // Start points are enough, as each segment begins where the one before it ends. The first
    // point is then added again to close the line, as the same entity: 13 segments give 14 entries
    // but 13 points. The contour has to be closed for this.
    for (const SPtr<MbCurve>& segment : segments)
        line->m_Points.push_back(ifc::makeIfcCartesianPoint2D(context, segment->GetStartPoint()));
    line->m_Points.push_back(line->m_Points.front());
    context.insertEntity(line);
    return line;
}

// An outline that is one circle or ellipse, or null.
const MbArc* asArc(const MbContour& contour)
{
    // The ends of the arc aren't looked at. The contour must be closed, so that a lone arc runs
    // all the way round.
    const bool isArc = contour.GetSegmentsCount() == 1 && contour.GetSegment(0)->IsA() == pt_Arc;
    // The pointer belongs to the contour and is valid only as long as that keeps the segment.
    return isArc ? static_cast<const MbArc*>(contour.GetSegment(0).get()) : nullptr;
}

// Of a round tube, else null.
CIfcProfileDefExporter::Profile exportHollowCircle(Context& context, const MbRegion& region)
{
    // The first contour is taken as the outside and the second as the hole, in the same order as
    // in exportArbitraryProfileWithVoids.
    const MbArc* outside = asArc(*region.GetContour(0));
    const MbArc* inside = region.GetContoursCount() == 2 ? asArc(*region.GetContour(1)) : nullptr;
    // The entity has one position for both circles, so they must share their centre. A tube with
    // an eccentric or elliptic hole gets null here and is written with outlines.
    if (!outside || !inside || !outside->IsCircle() || !inside->IsCircle() ||
        !(outside->GetCentre() == inside->GetCentre()))
        return nullptr;
    auto profile = insertProfile<IfcCircleHollowProfileDef>(context, outside->GetPlacement());
    profile->m_Radius = outside->GetRadius();
    // Radii of 50 and 45 give a wall of 5.
    profile->m_WallThickness = outside->GetRadius() - inside->GetRadius();
    return profile;
}

template <class Desc>
const Desc& descriptionOf(const CAbstractSectionProfile& section)
{
    // The cast to a reference throws std::bad_cast if the section has another description, so each
    // case in exportSection must name the one that belongs to its type.
    return dynamic_cast<const CParametrizedSectionProfile<Desc>&>(section).getDescription();
}

// The type selects both the description to read and the method that writes it. A kind added to the
// enumeration needs its own case here, or it leaves as plain regions.
CIfcProfileDefExporter::Profile exportSection(Context& context, const CAbstractSectionProfile& section,
                                              const MbPlacement& placement)
{
    using Exporter = CIfcProfileDefExporter;
    switch (section.getProfileType()) {
    case eSectionProfileType::Rectangle:
        return Exporter::exportRectangleProfile(context, descriptionOf<aecmath::ProfileRectangleDesc>(section),
                                                placement);
    case eSectionProfileType::Ellipse:
        return Exporter::exportEllipseProfile(context, descriptionOf<aecmath::ProfileEllipseDesc>(section), placement);
    case eSectionProfileType::TShape:
        return Exporter::exportTShapeProfile(context, descriptionOf<aecmath::ProfileTShapeDesc>(section), placement);
    case eSectionProfileType::IShape:
        return Exporter::exportIShapeProfile(context, descriptionOf<aecmath::ProfileIShapeDesc>(section), placement);
    case eSectionProfileType::LShape:
        return Exporter::exportLShapeProfile(context, descriptionOf<aecmath::ProfileLShapeDesc>(section), placement);
    case eSectionProfileType::UShape:
        return Exporter::exportUShapeProfile(context, descriptionOf<aecmath::ProfileUShapeDesc>(section), placement);
    case eSectionProfileType::Trapezium:
        return Exporter::exportTrapeziumProfile(context, descriptionOf<aecmath::ProfileTrapeziumShapeDesc>(section),
                                                placement);
    default: // files know no such kinds
        std::vector<SPtr<const MbRegion>> regions;
        for (const SPtr<const MbRegion>& region : section.getRegions()) {
            // Profiles from regions take no placement, so it is worked into the points. This
            // happens in a duplicate, because the region belongs to the section.
            const SPtr<MbRegion> placed = region->Duplicate();
            placed->Transform(placement.GetMatrixFrom());
            regions.push_back(placed);
        }
        // At least one region is expected here; exportRegionsProfile asserts it.
        return Exporter::exportRegionsProfile(context, regions);
    }
}

} // namespace

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportProfile(Context& context,
                                                                      const CAbstractSectionProfile& section,
                                                                      const Placement& placement,
                                                                      const std::optional<std::wstring>& name)
{
    Profile profile = exportSection(context, section, placement);
    // Set on the outermost profile, whichever kind it is: a section of several regions has its
    // name on the composite and not on the parts.
    if (name)
        profile->m_ProfileName = *name;
    return profile;
}

CIfcProfileDefExporter::Profile
CIfcProfileDefExporter::exportRectangleProfile(Context& context, const aecmath::ProfileRectangleDesc& desc,
                                               const Placement& placement)
{
    // An IfcRectangleProfileDef lies centred on its position, so the placement has to be the
    // middle of the section and not a corner.
    auto profile = insertProfile<IfcRectangleProfileDef>(context, placement);
    profile->m_XDim = desc.Width;
    profile->m_YDim = desc.Height;
    return profile;
}

CIfcProfileDefExporter::Profile
CIfcProfileDefExporter::exportRoundedRectangleProfile(Context& context, const aecmath::ProfileRectangleDesc& desc,
                                                      double roundingRadius, const Placement& placement)
{
    // Neither side may be shorter than two radii: 200 by 100 allows up to 50, where the short
    // sides turn into half circles. The tolerance lets a radius of exactly half a side pass
    // despite rounding.
    AEC_ASSERT((aecmath::MetricPrecise(roundingRadius) <= aecmath::MetricPrecise(desc.Width * 0.5)) &&
               "Rounding radius > width / 2");
    AEC_ASSERT((aecmath::MetricPrecise(roundingRadius) <= aecmath::MetricPrecise(desc.Height * 0.5)) &&
               "Rounding radius > height / 2");
    auto profile = insertProfile<IfcRoundedRectangleProfileDef>(context, placement);
    profile->m_XDim = desc.Width;
    profile->m_YDim = desc.Height;
    profile->m_RoundingRadius = roundingRadius;
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportCircleProfile(Context& context, double radius,
                                                                            const Placement& placement)
{
    auto profile = insertProfile<IfcCircleProfileDef>(context, placement);
    profile->m_Radius = radius;
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportEllipseProfile(Context& context,
                                                                             const aecmath::ProfileEllipseDesc& desc,
                                                                             const Placement& placement)
{
    // Width and depth are full lengths, so a quarter of their sum is the mean radius: 100 and 100
    // give 50. Lengths that differ by less than the metric tolerance count as a circle, too.
    if (aecmath::MetricPrecise::equal(desc.Width, desc.Depth))
        return exportCircleProfile(context, (desc.Width + desc.Depth) / 4, placement);
    auto profile = insertProfile<IfcEllipseProfileDef>(context, placement);
    // The entity wants half lengths: a section of 300 by 200 gets 150 and 100, the first along the
    // x axis of the placement.
    profile->m_SemiAxis1 = desc.Width / 2;
    profile->m_SemiAxis2 = desc.Depth / 2;
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportTShapeProfile(Context& context,
                                                                            const aecmath::ProfileTShapeDesc& desc,
                                                                            const Placement& placement)
{
    auto profile = insertProfile<IfcTShapeProfileDef>(context, placement);
    profile->m_Depth = desc.Depth;
    profile->m_FlangeWidth = desc.FlangeWidth;
    profile->m_WebThickness = desc.WebThickness;
    profile->m_FlangeThickness = desc.FlangeThickness;
    // Radii of 0 are left unset, whereas the slopes below are passed on as they are, 0 included.
    profile->m_FilletRadius = rounding(desc.FilletRadius);
    profile->m_FlangeEdgeRadius = rounding(desc.FlangeEdgeRadius);
    profile->m_WebEdgeRadius = rounding(desc.WebEdgeRadius);
    profile->m_WebSlope = desc.WebSlope;
    profile->m_FlangeSlope = desc.FlangeSlope;
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportIShapeProfile(Context& context,
                                                                            const aecmath::ProfileIShapeDesc& desc,
                                                                            const Placement& placement)
{
    // The entity describes both flanges at once, so one width and one flange thickness serve the
    // top and the bottom.
    auto profile = insertProfile<IfcIShapeProfileDef>(context, placement);
    profile->m_OverallWidth = desc.Width;
    profile->m_OverallDepth = desc.Depth;
    profile->m_WebThickness = desc.WebThickness;
    profile->m_FlangeThickness = desc.FlangeThickness;
    profile->m_FilletRadius = rounding(desc.FilletRadius);
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportLShapeProfile(Context& context,
                                                                            const aecmath::ProfileLShapeDesc& desc,
                                                                            const Placement& placement)
{
    // Both legs share one thickness; depth and width are their outer lengths.
    auto profile = insertProfile<IfcLShapeProfileDef>(context, placement);
    profile->m_Depth = desc.Depth;
    profile->m_Width = desc.Width;
    profile->m_Thickness = desc.Thickness;
    profile->m_FilletRadius = rounding(desc.FilletRadius);
    profile->m_EdgeRadius = rounding(desc.EdgeRadius);
    profile->m_LegSlope = desc.LegSlope;
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportUShapeProfile(Context& context,
                                                                            const aecmath::ProfileUShapeDesc& desc,
                                                                            const Placement& placement)
{
    // One width, thickness and slope hold for both flanges, so a section with unequal flanges
    // can't be written this way.
    auto profile = insertProfile<IfcUShapeProfileDef>(context, placement);
    profile->m_Depth = desc.Depth;
    profile->m_FlangeWidth = desc.FlangeWidth;
    profile->m_WebThickness = desc.WebThickness;
    profile->m_FlangeThickness = desc.FlangeThickness;
    profile->m_FilletRadius = rounding(desc.FilletRadius);
    profile->m_EdgeRadius = rounding(desc.EdgeRadius);
    profile->m_FlangeSlope = desc.FlangeSlope;
    return profile;
}

CIfcProfileDefExporter::Profile
CIfcProfileDefExporter::exportTrapeziumProfile(Context& context, const aecmath::ProfileTrapeziumShapeDesc& desc,
                                               const Placement& placement)
{
    // The entity is positioned by the middle of its bottom edge, so a copy of the placement moves
    // along its own x axis. If that middle lies at 20, the origin moves by 20 in the direction of
    // the axis, also when the section is turned; nothing is moved along y.
    Placement origin = placement;
    origin.Move(placement.GetAxisX() * aecmath::getTrapeziumBottomMiddle(desc));
    auto profile = insertProfile<IfcTrapeziumProfileDef>(context, origin);
    profile->m_BottomXDim = desc.BottomXDim;
    profile->m_TopXDim = desc.TopXDim;
    profile->m_YDim = desc.YDim;
    profile->m_TopXOffset = desc.TopXOffset;
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportArcProfile(Context& context, const MbArc& arc)
{
    // Doubled because the description holds full lengths, which exportEllipseProfile halves again.
    // Radii of 50 and 50 go in as 100 by 100 and return as a circle of 50, so circles need no case
    // of their own.
    return exportEllipseProfile(context, {2 * arc.GetRadiusA(), 2 * arc.GetRadiusB()}, arc.GetPlacement());
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportContourProfile(Context& context, const MbContour& contour)
{
    const MbArc* arc = asArc(contour);
    // A lone arc has to branch off here, since exportArbitraryClosedProfile asserts more than one
    // segment. It also keeps its centre and radii as parameters.
    return arc ? exportArcProfile(context, *arc) : exportArbitraryClosedProfile(context, contour);
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportArbitraryClosedProfile(Context& context,
                                                                                     const MbContour& contour)
{
    // The caller answers for these conditions: a closed outline of at least two segments that
    // doesn't cross itself beyond the metric tolerance. exportContourProfile meets the second for
    // arcs by sending a lone one elsewhere.
    AEC_ASSERT(contour.IsClosed() && "Contour is unclosed!");
    AEC_ASSERT((contour.GetSegmentsCount() > 1) && "Contour is a simple curve! Convert simple profile instead.");
    AEC_ASSERT(!contour.IsSelfIntersect(aecmath::MetricPrecise::epsilon()) && "self-intersected contour");
    const auto curve = exportOutline(context, contour);
    auto profile = insertProfile<IfcArbitraryClosedProfileDef>(context);
    profile->m_OuterCurve = curve;
    return profile;
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportArbitraryProfileWithVoids(Context& context,
                                                                                        const MbRegion& region)
{
    AEC_ASSERT(region.GetContoursCount() > 1 &&
               "Region consists of one contour. Use export ArbitraryClosedProfile instead.");
    std::vector<std::shared_ptr<IfcCurve>> curves;
    // Each contour chooses its own kind of curve, so a long outline of lines may be a polyline
    // while a round hole in it is a composite curve of one segment.
    for (const SPtr<MbContour>& contour : region.GetContours())
        curves.push_back(exportOutline(context, *contour));
    auto profile = insertProfile<IfcArbitraryProfileDefWithVoids>(context);
    profile->m_OuterCurve = curves.front();
    // The rest are holes: three contours give one outer curve and two inner ones. With a single
    // contour the list would be empty, which the assert above excludes.
    profile->m_InnerCurves.assign(curves.begin() + 1, curves.end());
    return profile;
}

CIfcProfileDefExporter::Profile
CIfcProfileDefExporter::exportRegionsProfile(Context& context, std::span<const SPtr<const MbRegion>> regions)
{
    AEC_ASSERT(!regions.empty());
    std::vector<std::shared_ptr<IfcProfileDef>> profiles;
    for (const SPtr<const MbRegion>& region : regions) {
        // Goes from the simplest form to the most general. The tube is tried before the outlines
        // with voids, because those would accept its two circles as well and lose the radii as
        // parameters.
        if (region->GetContoursCount() == 1)
            profiles.push_back(exportContourProfile(context, *region->GetContour(0)));
        else if (const auto tube = exportHollowCircle(context, *region))
            profiles.push_back(tube);
        else
            profiles.push_back(exportArbitraryProfileWithVoids(context, *region));
    }
    // A single region returns its own profile. The composite is kept for two or more, the least
    // that an IfcCompositeProfileDef may hold.
    return profiles.size() == 1 ? profiles.front() : exportCompositeProfile(context, std::move(profiles));
}

CIfcProfileDefExporter::Profile CIfcProfileDefExporter::exportCompositeProfile(Context& context,
                                                                               std::vector<Profile> profiles)
{
    auto composite = insertProfile<IfcCompositeProfileDef>(context);
    // Only refers to the parts, so these must have been inserted before, as the other methods here
    // do.
    composite->m_Profiles = std::move(profiles);
    return composite;
}

CIfcProfileDefExporter::Profile
CIfcProfileDefExporter::exportDerivedProfile(Context& context, const Profile& parent,
                                             const std::shared_ptr<IfcCartesianTransformationOperator2D>& move)
{
    // Refers to the parent instead of copying it, so one parent can serve several derived profiles
    // with different operators. The type of a derived profile has to be that of its parent, so the
    // parent must be an AREA, too.
    auto derived = insertProfile<IfcDerivedProfileDef>(context);
    derived->m_ParentProfile = parent;
    derived->m_Operator = move;
    return derived;
}

} // namespace aec
