#pragma once

#include "aecmath/Profiles.h"
#include "ifc2x3/Forward.h"

#include <vector>

namespace aec {

namespace ifc {
class CIfcMeasureFactorsProvider;
}

// The profiles of a file as outlines in their own plane, in mm. What can't be converted throws an IfcImportException
// that names the profile.
class CIfcProfileDefImporter
{
public:
    using Factors = ifc::CIfcMeasureFactorsProvider;

    // One closed outline that doesn't cross itself, never null. Profiles with holes or of several pieces are refused.
    static SPtr<MbContour> importIfcProfileAsContour(const IfcProfileDef& profile, const Factors& factors);

    // Every profile that has an area: outlines counter-clockwise, holes clockwise.
    static std::vector<SPtr<MbRegion>> importIfcProfileAsRegions(const IfcProfileDef& profile, const Factors& factors);

    // Closed contours that don't cross themselves. Null isn't valid, a region without contours is.
    static bool isContourValid(const MbContour* contour);
    static bool isRegionValid(const MbRegion* region);

    // The dimensions of the standard profiles. Optional ones that the file leaves out are 0, unless the schema says
    // what they are then.
    static aecmath::ProfileEllipseDesc readProfileDesc(const IfcCircleProfileDef&, const Factors&);
    static aecmath::ProfileEllipseDesc readProfileDesc(const IfcEllipseProfileDef&, const Factors&);
    static aecmath::ProfileRectangleDesc readProfileDesc(const IfcRectangleProfileDef&, const Factors&);
    static aecmath::ProfileRoundedRectangleDesc readProfileDesc(const IfcRoundedRectangleProfileDef&, const Factors&);
    static aecmath::ProfileIShapeDesc readProfileDesc(const IfcIShapeProfileDef&, const Factors&);
    static aecmath::AsymmetricIShapeDesc readProfileDesc(const IfcAsymmetricIShapeProfileDef&, const Factors&);
    static aecmath::ProfileLShapeDesc readProfileDesc(const IfcLShapeProfileDef&, const Factors&);
    static aecmath::ProfileUShapeDesc readProfileDesc(const IfcUShapeProfileDef&, const Factors&);
    static aecmath::ProfileTShapeDesc readProfileDesc(const IfcTShapeProfileDef&, const Factors&);
    static aecmath::ProfileCShapeDesc readProfileDesc(const IfcCShapeProfileDef&, const Factors&);
    static aecmath::ProfileZShapeDesc readProfileDesc(const IfcZShapeProfileDef&, const Factors&);
    static aecmath::ProfileTrapeziumShapeDesc readProfileDesc(const IfcTrapeziumProfileDef&, const Factors&);
    static aecmath::ProfileCraneRailAShapeDesc readProfileDesc(const IfcCraneRailAShapeProfileDef&, const Factors&);
    static aecmath::ProfileCraneRailFShapeDesc readProfileDesc(const IfcCraneRailFShapeProfileDef&, const Factors&);
    static aecmath::ProfileHollowRectangleDesc readProfileDesc(const IfcRectangleHollowProfileDef&, const Factors&);
    static aecmath::ProfileHollowCircleDesc readProfileDesc(const IfcCircleHollowProfileDef&, const Factors&);

private:
    // The standard profiles, where the file puts them. Null for dimensions that don't make a shape.
    static SPtr<MbContour> importIfcParameterizedProfileAsContour_internal(const IfcProfileDef&, const Factors&);
    static SPtr<MbRegion> createProfileRegion(const IfcRectangleHollowProfileDef&, const Factors&);
    static SPtr<MbRegion> createProfileRegion(const IfcCircleHollowProfileDef&, const Factors&);
};

} // namespace aec
