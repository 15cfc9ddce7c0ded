/*
 * Turns profile definitions into closed contours or regions with holes. Both import functions
 * switch on the entity type: arbitrary, centre line, composite and derived profiles are built
 * here, the standard shapes come from importIfcParameterizedProfileAsContour_internal and
 * createProfileRegion. Derived and composite profiles recurse into their parent or parts, and a
 * derived one is transformed afterwards. An arbitrary outline that fails the validity check gets a
 * second chance through a boolean union before the profile is refused with an exception.
 */
#include "convert/import/geometry/IfcProfileDefImporter.h"

#include "aecmath/Contours.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcTransformationOperator.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcArbitraryProfileDefWithVoids.h"
#include "ifc2x3/IfcBoundedCurve.h"
#include "ifc2x3/IfcCenterLineProfileDef.h"
#include "ifc2x3/IfcCircleHollowProfileDef.h"
#include "ifc2x3/IfcCompositeProfileDef.h"
#include "ifc2x3/IfcDerivedProfileDef.h"
#include "ifc2x3/IfcRectangleHollowProfileDef.h"
#include "kernel/Line.h"

namespace aec {

namespace {

using Factors = ifc::CIfcMeasureFactorsProvider;

// An outline or a hole. It is closed by definition, so the last side is added where a file leaves it out.
SPtr<MbContour> importBoundary(const IfcCurve& curve, const Factors& factors)
{
    SPtr<MbContour> contour = CIfcContourImporter::convert(curve, factors);
    aecmath::removeContourGaps(*contour, true);
    // A single segment gets no closing side. A full circle is closed already, and a lone open arc
    // stays open, so the IsClosed checks refuse it later.
    if (contour->GetSegmentsCount() > 1)
        contour->CloseByLineSeg();
    return contour;
}

// The outline with its holes, as the file gives them.
SPtr<MbRegion> importArbitraryProfile(const IfcArbitraryClosedProfileDef& profile, const Factors& factors)
{
    // The outline has to go in first: withoutOverlaps takes the contours from index 1 on as holes.
    std::vector<SPtr<MbContour>> contours{importBoundary(ifc::required(profile, profile.m_OuterCurve), factors)};
    if (const auto* withVoids = dynamic_cast<const IfcArbitraryProfileDefWithVoids*>(&profile))
        for (const auto& curve : withVoids->m_InnerCurves)
            contours.push_back(importBoundary(*curve, factors));
    return new MbRegion(std::move(contours));
}

// Outlines of real files run back along themselves, where a slit leads to a hole, or cross themselves by a rounding
// error. This gives the same area without such places; nothing when the outline is open or really crosses itself.
std::vector<SPtr<MbRegion>> untangle(const SPtr<MbRegion>& region)
{
    for (const SPtr<MbContour>& contour : region->GetContours())
        if (!contour->IsClosed())
            return {};
    // A union of one region with nothing else changes no area, but makes the kernel build the
    // boundary anew. The result can be several regions.
    std::vector<SPtr<MbRegion>> parts = BooleanRegions({&region, 1}, {}, bo_Union);
    const double area = region->GetArea();
    // An outline of 2,000,000 mm² may change by up to 2,000 mm². A larger difference gives an
    // empty result, which both callers end up refusing.
    return std::abs(aecmath::regionsArea(parts) - area) <= area / 1000 ? parts : std::vector<SPtr<MbRegion>>();
}

// Holes that overlap each other, or reach over the outline.
std::vector<SPtr<MbRegion>> withoutOverlaps(const SPtr<MbRegion>& region)
{
    const SPtr<MbRegion> outline = new MbRegion(region->GetOutContour());
    std::vector<SPtr<MbRegion>> holes;
    for (std::size_t i = 1; i < region->GetContoursCount(); ++i)
        holes.push_back(new MbRegion(region->GetContours()[i]));
    // Subtracted together, holes count their common area once. An outline of 100 by 100 with two
    // holes of 20 by 20 that share a strip of 10 by 20 keeps 9400, while deducting each hole in
    // full gives 9200. The comparison below relies on GetArea doing the latter.
    std::vector<SPtr<MbRegion>> rest = BooleanRegions({&outline, 1}, holes, bo_Difference);
    // When the areas agree, the region is handed back as it was read. Otherwise the rest can be
    // several regions, or none when the holes use up the outline.
    return std::abs(aecmath::regionsArea(rest) - region->GetArea()) <= region->GetArea() / 1000 ? std::vector{region}
                                                                                                : rest;
}

// Leads from the parent profile's coordinates to those of the derived one, so it is applied after
// the parent has been converted.
MbMatrix matrixOf(const IfcDerivedProfileDef& profile, const Factors& factors)
{
    return ifc::convertCartesianTransformationOperator2D(ifc::required(profile, profile.m_Operator), factors)
        .GetMatrixFrom();
}

// A band along a curve.
SPtr<MbRegion> importCenterLineProfile(const IfcCenterLineProfileDef& profile, const Factors& factors)
{
    const SPtr<MbContour> center = CIfcContourImporter::convert(ifc::required(profile, profile.m_Curve), factors);
    const double half = ifc::requiredLength(profile, profile.m_Thickness, factors) / 2;
    const SPtr<MbCurve> left = center->Offset(half), right = center->Offset(-half);
    // The null is turned into an exception by the last loop of importIfcProfileAsRegions.
    if (!left || !right)
        return nullptr;
    // A closed curve gives a ring. With a circle of radius 100 and a thickness of 10 the sides
    // have radii of 105 and 95. Which of them is the left one depends on the direction of the
    // curve, so the larger area decides which is the outline.
    if (center->IsClosed()) {
        std::vector<SPtr<MbContour>> sides{new MbContour(left), new MbContour(right)};
        if (std::abs(sides[0]->GetArea()) < std::abs(sides[1]->GetArea()))
            std::swap(sides[0], sides[1]);
        return new MbRegion(std::move(sides));
    }
    const SPtr<MbContour> outline = new MbContour(right);
    // Must come before the connecting line is made, since that line starts where the right side
    // ends and needs the left side's far end. For a centre from (0, 0) to (100, 0), 10 thick, with
    // the right side at y = -5, the outline runs (0, -5), (100, -5), (100, 5), (0, 5) and back.
    left->Inverse();
    outline->SegmentsAdd(new MbLineSegment(right->GetEndPoint(), left->GetStartPoint()));
    outline->SegmentsAdd(left);
    outline->CloseByLineSeg();
    return new MbRegion(outline);
}

} // namespace

bool CIfcProfileDefImporter::isContourValid(const MbContour* contour)
{
    return contour && contour->IsClosed() && !contour->IsSelfIntersect();
}

bool CIfcProfileDefImporter::isRegionValid(const MbRegion* region)
{
    return region && std::all_of(region->GetContours().begin(), region->GetContours().end(),
                                 [](const SPtr<MbContour>& contour) { return isContourValid(contour.get()); });
}

// Profiles with voids, hollow, centre line and composite ones have no case here and none in
// createProfileContour, whose default throws.
SPtr<MbContour> CIfcProfileDefImporter::importIfcProfileAsContour(const IfcProfileDef& profile, const Factors& factors)
{
    // Held for the whole call, so it spans the recursion into parent profiles. For standard
    // profiles importIfcProfileAsRegions already holds one on the same profile.
    const ifc::CIfcNestingGuard guard(profile);
    SPtr<MbContour> contour;
    switch (profile.m_entity_enum) {
    case IFCARBITRARYCLOSEDPROFILEDEF: {
        const auto region = importArbitraryProfile(static_cast<const IfcArbitraryClosedProfileDef&>(profile), factors);
        contour = region->GetOutContour();
        if (isRegionValid(region.get()))
            break;
        // A slit that leads to a hole becomes a region with two contours, which one outline can't
        // express. Then the invalid contour stays and the check after the switch throws.
        if (const auto parts = untangle(region); parts.size() == 1 && parts[0]->GetContoursCount() == 1)
            contour = parts[0]->GetOutContour();
        break;
    }
    case IFCDERIVEDPROFILEDEF: {
        const auto& derived = static_cast<const IfcDerivedProfileDef&>(profile);
        contour = importIfcProfileAsContour(ifc::required(profile, derived.m_ParentProfile), factors);
        contour->Transform(matrixOf(derived, factors));
        break;
    }
    default:
        contour = importIfcParameterizedProfileAsContour_internal(profile, factors);
    }
    if (!isContourValid(contour.get()))
        IFC_IMPORT_THROW(profile, L"Profile contour is not valid.");
    return contour;
}

std::vector<SPtr<MbRegion>> CIfcProfileDefImporter::importIfcProfileAsRegions(const IfcProfileDef& profile,
                                                                              const Factors& factors)
{
    const ifc::CIfcNestingGuard guard(profile);
    std::vector<SPtr<MbRegion>> regions;
    switch (profile.m_entity_enum) {
    case IFCARBITRARYCLOSEDPROFILEDEF:
    case IFCARBITRARYPROFILEDEFWITHVOIDS:
        // Profiles with voids derive from the closed ones, so the cast holds for both types.
        regions = {importArbitraryProfile(static_cast<const IfcArbitraryClosedProfileDef&>(profile), factors)};
        if (!isRegionValid(regions.front().get()))
            regions = untangle(regions.front());
        else if (regions.front()->GetContoursCount() > 1)
            regions = withoutOverlaps(regions.front());
        // Empty when untangle gave up, or when the holes left nothing of the outline.
        if (regions.empty())
            IFC_IMPORT_THROW(profile, profile.m_entity_enum == IFCARBITRARYCLOSEDPROFILEDEF
                                          ? L"Profile contour is not valid."
                                          : L"Profile region is not valid.");
        break;
    case IFCRECTANGLEHOLLOWPROFILEDEF:
        regions.push_back(createProfileRegion(static_cast<const IfcRectangleHollowProfileDef&>(profile), factors));
        break;
    case IFCCIRCLEHOLLOWPROFILEDEF:
        regions.push_back(createProfileRegion(static_cast<const IfcCircleHollowProfileDef&>(profile), factors));
        break;
    case IFCCENTERLINEPROFILEDEF:
        regions.push_back(importCenterLineProfile(static_cast<const IfcCenterLineProfileDef&>(profile), factors));
        break;
    case IFCCOMPOSITEPROFILEDEF:
        // Nested composites are flattened into one list. One part that can't be converted makes
        // the whole composite fail.
        for (const auto& part : static_cast<const IfcCompositeProfileDef&>(profile).m_Profiles)
            for (SPtr<MbRegion>& region : importIfcProfileAsRegions(*part, factors))
                regions.push_back(std::move(region));
        break;
    case IFCDERIVEDPROFILEDEF: {
        const auto& derived = static_cast<const IfcDerivedProfileDef&>(profile);
        regions = importIfcProfileAsRegions(ifc::required(profile, derived.m_ParentProfile), factors);
        // A mirroring operator reverses the direction of the contours, which SetCorrect below
        // restores.
        for (const SPtr<MbRegion>& region : regions)
            region->Transform(matrixOf(derived, factors));
        break;
    }
    default:
        regions.push_back(new MbRegion(importIfcProfileAsContour(profile, factors)));
    }
    // Hollow and centre line profiles can give null here. A composite without parts passes through
    // as an empty list, with no exception.
    for (const SPtr<MbRegion>& region : regions) {
        if (!region)
            IFC_IMPORT_THROW(profile, L"Profile region is not valid.");
        region->SetCorrect();
    }
    return regions;
}

} // namespace aec
