/*
 * Reads the dimensions of the standard profiles into descriptors and has the geometry library draw
 * them. createProfileContour picks the type, readAs leads to the matching readProfileDesc, the
 * library draws the shape around its own origin and place moves it to the profile's position.
 * Roundings are settled while reading, so whoever calls readProfileDesc directly gets the same
 * values that the outline is drawn with. A shape that can't be drawn comes back as null and is
 * refused by the calling import function.
 */
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/IfcProfileDefImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAsymmetricIShapeProfileDef.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcCShapeProfileDef.h"
#include "ifc2x3/IfcCircleHollowProfileDef.h"
#include "ifc2x3/IfcCraneRailAShapeProfileDef.h"
#include "ifc2x3/IfcCraneRailFShapeProfileDef.h"
#include "ifc2x3/IfcEllipseProfileDef.h"
#include "ifc2x3/IfcLShapeProfileDef.h"
#include "ifc2x3/IfcRectangleHollowProfileDef.h"
#include "ifc2x3/IfcRoundedRectangleProfileDef.h"
#include "ifc2x3/IfcTShapeProfileDef.h"
#include "ifc2x3/IfcTrapeziumProfileDef.h"
#include "ifc2x3/IfcUShapeProfileDef.h"
#include "ifc2x3/IfcZShapeProfileDef.h"
#include "kernel/Region.h"

#include <glog/logging.h>

// The standard profiles: their dimensions as the file gives them, their outlines as the geometry library draws them.
namespace aec {

namespace {

using Factors = ifc::CIfcMeasureFactorsProvider;
using Length = IfcPPOptional<IfcPositiveLengthMeasure>;
using Angle = IfcPPOptional<IfcPlaneAngleMeasure>;

// Reads the dimensions of one profile.
struct Dimensions
{
    // Both members are references, so a reader must not outlive the profile and the factors. The
    // methods below keep it as a local.
    const IfcPPEntity& profile;
    const Factors& factors;

    // For dimensions that the shape can't do without. A missing one is reported against the
    // profile, where orZero would quietly give 0.
    double operator()(const IfcPPOptional<IfcLengthMeasure>& length) const
    {
        return ifc::requiredLength(profile, length, factors);
    }
    // The two overloads choose the length or the angle factor by the type of the measure, so a
    // slope isn't scaled like a length. A result of 0 means no rounding or no slope.
    double orZero(const Length& length) const { return length ? factors.getLength(length) : 0; }
    double orZero(const Angle& angle) const { return angle ? factors.getAngle(angle) : 0; }
};

// Files round corners more than there is room for. Then the rounding that is in the way is left out, or all of them.
template <class Desc, class Create>
Desc withFittingRoundings(const IfcPPEntity& profile, const Desc& desc, Create create,
                          std::initializer_list<double Desc::*> roundings)
{
    // The contours that create returns here serve as a test and are thrown away. The caller draws
    // the shape again from the descriptor it gets back.
    Desc sharp = desc;
    for (double Desc::*const rounding : roundings)
        sharp.*rounding = 0;
    // The descriptor stays as it is in two cases: it can be drawn, or it can't be drawn even with
    // sharp corners. In the second case the roundings aren't the cause, and the later drawing
    // gives null.
    if (create(desc) || !create(sharp))
        return desc;
    LOG(INFO) << "Import from IFC: roundings that don't fit are left out (profile #" << profile.m_entity_id << ")";
    // The order of the list matters, as the first rounding whose removal helps is the one that
    // goes. With edge and fillet listed, the shape is tried without the edge rounding, then
    // without the fillet, and at last without both.
    for (double Desc::*const rounding : roundings) {
        // Each try starts from the full descriptor, so one rounding is missing at a time. If two
        // of three don't fit, all three are dropped.
        Desc other = desc;
        other.*rounding = 0;
        if (create(other))
            return other;
    }
    // Known to work, since the check at the top has drawn it.
    return sharp;
}

// A corner of a rectangle has room for half of its shorter side.
double fittingRounding(double width, double height, double radius)
{
    // A rectangle of 200 by 100 with a radius of 80 gets 50, which turns its short sides into half
    // circles.
    return std::min(radius, std::min(width, height) / 2);
}

// The shape where the file puts it.
template <class Shape>
SPtr<Shape> place(SPtr<Shape> shape, const IfcParameterizedProfileDef& profile, const Factors& factors)
{
    // Serves contours and regions alike. Null goes through untouched, so the callers needn't check
    // before placing.
    if (shape && profile.m_Position)
        shape->Transform(ifc::convertAxis2Placement2D(*profile.m_Position, factors).GetMatrixFrom());
    return shape;
}

// The static type chosen here decides which overload of readProfileDesc runs, and nothing checks
// the cast. The type must match m_entity_enum: a rounded rectangle read as IfcRectangleProfileDef
// would lose its rounding without an error.
template <class Profile>
auto readAs(const IfcProfileDef& profile, const Factors& factors)
{
    return CIfcProfileDefImporter::readProfileDesc(static_cast<const Profile&>(profile), factors);
}

// Draws the shape without regard to m_Position, which place applies afterwards. Null means that
// the dimensions don't make a shape.
SPtr<MbContour> createProfileContour(const IfcProfileDef& profile, const Factors& factors)
{
    switch (profile.m_entity_enum) {
    case IFCCIRCLEPROFILEDEF:
        // A circle is drawn as an ellipse with two equal diameters.
        return aecmath::createEllipseShapeContour(readAs<IfcCircleProfileDef>(profile, factors));
    case IFCELLIPSEPROFILEDEF:
        return aecmath::createEllipseShapeContour(readAs<IfcEllipseProfileDef>(profile, factors));
    case IFCRECTANGLEPROFILEDEF:
        return aecmath::createRectangleShapeContour(readAs<IfcRectangleProfileDef>(profile, factors));
    case IFCROUNDEDRECTANGLEPROFILEDEF:
        return aecmath::createRoundedRectangleShapeContour(readAs<IfcRoundedRectangleProfileDef>(profile, factors));
    case IFCISHAPEPROFILEDEF:
        return aecmath::createIShapeContour(readAs<IfcIShapeProfileDef>(profile, factors));
    case IFCASYMMETRICISHAPEPROFILEDEF:
        return aecmath::createAsymmetricIShapeContour(readAs<IfcAsymmetricIShapeProfileDef>(profile, factors));
    case IFCLSHAPEPROFILEDEF:
        return aecmath::createLShapeContour(readAs<IfcLShapeProfileDef>(profile, factors));
    case IFCUSHAPEPROFILEDEF:
        return aecmath::createUShapeContour(readAs<IfcUShapeProfileDef>(profile, factors));
    case IFCTSHAPEPROFILEDEF:
        return aecmath::createTShapeContour(readAs<IfcTShapeProfileDef>(profile, factors));
    case IFCCSHAPEPROFILEDEF:
        return aecmath::createCShapeContour(readAs<IfcCShapeProfileDef>(profile, factors));
    case IFCZSHAPEPROFILEDEF:
        return aecmath::createZShapeContour(readAs<IfcZShapeProfileDef>(profile, factors));
    case IFCTRAPEZIUMPROFILEDEF: {
        const auto d = readAs<IfcTrapeziumProfileDef>(profile, factors);
        // The bottom side is centred on the origin, and the top's offset counts from the bottom's
        // left corner. With a bottom of 100, a top of 60, an offset of 20 and a height of 40 the
        // corners are (-50, -20), (50, -20), (30, 20) and (-30, 20).
        const double left = -d.BottomXDim / 2, top = left + d.TopXOffset, y = d.YDim / 2;
        const MbCartPoint corners[] = {{left, -y}, {-left, -y}, {top + d.TopXDim, y}, {top, y}};
        return MbContour::Polyline(corners, true); // a triangle when one side has no length
    }
    case IFCCRANERAILASHAPEPROFILEDEF:
        return aecmath::createCraneRailAShapeContour(readAs<IfcCraneRailAShapeProfileDef>(profile, factors));
    case IFCCRANERAILFSHAPEPROFILEDEF:
        return aecmath::createCraneRailFShapeContour(readAs<IfcCraneRailFShapeProfileDef>(profile, factors));
    default:
        // Also reached for profiles with holes or several pieces when importIfcProfileAsContour is
        // asked for them.
        IFC_IMPORT_THROW(profile, L"This type of parameterized profile is not supported.");
    }
}

} // namespace

SPtr<MbContour> CIfcProfileDefImporter::importIfcParameterizedProfileAsContour_internal(const IfcProfileDef& profile,
                                                                                        const Factors& factors)
{
    // Has to run before the cast in the next line. It throws for types that aren't parameterized
    // profiles, so the cast is reached with the right ones.
    SPtr<MbContour> contour = createProfileContour(profile, factors);
    return place(std::move(contour), static_cast<const IfcParameterizedProfileDef&>(profile), factors);
}

SPtr<MbRegion> CIfcProfileDefImporter::createProfileRegion(const IfcRectangleHollowProfileDef& profile,
                                                           const Factors& factors)
{
    // Null from the library passes through place, and importIfcProfileAsRegions throws for it.
    return place(aecmath::createHollowRectangleShapeContour(readProfileDesc(profile, factors)), profile, factors);
}

SPtr<MbRegion> CIfcProfileDefImporter::createProfileRegion(const IfcCircleHollowProfileDef& profile,
                                                           const Factors& factors)
{
    return place(aecmath::createHollowCircleShapeContour(readProfileDesc(profile, factors)), profile, factors);
}

aecmath::ProfileEllipseDesc CIfcProfileDefImporter::readProfileDesc(const IfcCircleProfileDef& profile,
                                                                    const Factors& factors)
{
    // The descriptor wants full diameters where the file gives a radius: 50 becomes 100 by 100.
    const double diameter = 2 * Dimensions{profile, factors}(profile.m_Radius);
    return {diameter, diameter};
}

aecmath::ProfileEllipseDesc CIfcProfileDefImporter::readProfileDesc(const IfcEllipseProfileDef& profile,
                                                                    const Factors& factors)
{
    const Dimensions read{profile, factors};
    // Semi-axes are doubled for the same reason, so 60 and 40 become 120 by 80.
    return {2 * read(profile.m_SemiAxis1), 2 * read(profile.m_SemiAxis2)};
}

aecmath::ProfileRectangleDesc CIfcProfileDefImporter::readProfileDesc(const IfcRectangleProfileDef& profile,
                                                                      const Factors& factors)
{
    const Dimensions read{profile, factors};
    return {read(profile.m_XDim), read(profile.m_YDim)};
}

aecmath::ProfileRoundedRectangleDesc
CIfcProfileDefImporter::readProfileDesc(const IfcRoundedRectangleProfileDef& profile, const Factors& factors)
{
    const Dimensions read{profile, factors};
    const double width = read(profile.m_XDim), height = read(profile.m_YDim);
    // A radius that is too large is cut down to what fits, not dropped as withFittingRoundings
    // does with the other shapes.
    return {width, height, fittingRounding(width, height, read(profile.m_RoundingRadius))};
}

aecmath::ProfileIShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcIShapeProfileDef& profile,
                                                                   const Factors& factors)
{
    const Dimensions read{profile, factors};
    using Desc = aecmath::ProfileIShapeDesc;
    // Filled by position, so the values must keep the order of the descriptor's members: width
    // before depth here.
    const Desc desc{read(profile.m_OverallWidth), read(profile.m_OverallDepth), read(profile.m_WebThickness),
                    read(profile.m_FlangeThickness), read.orZero(profile.m_FilletRadius)};
    return withFittingRoundings(profile, desc, aecmath::createIShapeContour, {&Desc::FilletRadius});
}

aecmath::AsymmetricIShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcAsymmetricIShapeProfileDef& profile,
                                                                      const Factors& factors)
{
    const Dimensions read{profile, factors};
    // Read up front because it also stands in for the top flange's thickness when the file leaves
    // that out. With a FlangeThickness of 12 and no TopFlangeThickness both flanges are 12 thick.
    const double bottomThickness = read(profile.m_FlangeThickness);
    using Desc = aecmath::AsymmetricIShapeDesc;
    const Desc desc{.OverallDepth = read(profile.m_OverallDepth),
                    .WebThickness = read(profile.m_WebThickness),
                    .OverallWidth = read(profile.m_OverallWidth),
                    .TopFlangeWidth = read(profile.m_TopFlangeWidth),
                    .FlangeThickness = bottomThickness,
                    .TopFlangeThickness =
                        profile.m_TopFlangeThickness ? read(profile.m_TopFlangeThickness) : bottomThickness,
                    .FilletRadius = read.orZero(profile.m_FilletRadius),
                    .TopFlangeFilletRadius = read.orZero(profile.m_TopFlangeFilletRadius)};
    // The two fillets are tried one by one, so a fitting one survives when the other is too large.
    return withFittingRoundings(profile, desc, aecmath::createAsymmetricIShapeContour,
                                {&Desc::FilletRadius, &Desc::TopFlangeFilletRadius});
}

aecmath::ProfileLShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcLShapeProfileDef& profile,
                                                                   const Factors& factors)
{
    const Dimensions read{profile, factors};
    // Needed twice: an L without a width has equal legs, so a depth of 80 alone gives 80 by 80.
    const double depth = read(profile.m_Depth);
    using Desc = aecmath::ProfileLShapeDesc;
    const Desc desc{.Depth = depth,
                    .Width = profile.m_Width ? read(profile.m_Width) : depth,
                    .Thickness = read(profile.m_Thickness),
                    .FilletRadius = read.orZero(profile.m_FilletRadius),
                    .EdgeRadius = read.orZero(profile.m_EdgeRadius),
                    .LegSlope = read.orZero(profile.m_LegSlope)};
    // The edge rounding is listed first. Where leaving out either one would help, the fillet is
    // kept.
    return withFittingRoundings(profile, desc, aecmath::createLShapeContour, {&Desc::EdgeRadius, &Desc::FilletRadius});
}

aecmath::ProfileUShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcUShapeProfileDef& profile,
                                                                   const Factors& factors)
{
    const Dimensions read{profile, factors};
    using Desc = aecmath::ProfileUShapeDesc;
    // The designated members have to follow the order in which the descriptor declares them, or
    // this doesn't compile. A missing slope is read as an angle of 0, which leaves the flanges
    // with parallel faces.
    const Desc desc{.Depth = read(profile.m_Depth),
                    .FlangeWidth = read(profile.m_FlangeWidth),
                    .WebThickness = read(profile.m_WebThickness),
                    .FlangeThickness = read(profile.m_FlangeThickness),
                    .FilletRadius = read.orZero(profile.m_FilletRadius),
                    .EdgeRadius = read.orZero(profile.m_EdgeRadius),
                    .FlangeSlope = read.orZero(profile.m_FlangeSlope)};
    return withFittingRoundings(profile, desc, aecmath::createUShapeContour, {&Desc::EdgeRadius, &Desc::FilletRadius});
}

aecmath::ProfileTShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcTShapeProfileDef& profile,
                                                                   const Factors& factors)
{
    const Dimensions read{profile, factors};
    using Desc = aecmath::ProfileTShapeDesc;
    const Desc desc{.Depth = read(profile.m_Depth),
                    .FlangeWidth = read(profile.m_FlangeWidth),
                    .WebThickness = read(profile.m_WebThickness),
                    .FlangeThickness = read(profile.m_FlangeThickness),
                    .FilletRadius = read.orZero(profile.m_FilletRadius),
                    .FlangeEdgeRadius = read.orZero(profile.m_FlangeEdgeRadius),
                    .WebEdgeRadius = read.orZero(profile.m_WebEdgeRadius),
                    .WebSlope = read.orZero(profile.m_WebSlope),
                    .FlangeSlope = read.orZero(profile.m_FlangeSlope)};
    // With three roundings the fillet is the last to be given up on its own. If the web edge and
    // the flange edge are both too large, no single removal helps and the T is drawn sharp.
    return withFittingRoundings(profile, desc, aecmath::createTShapeContour,
                                {&Desc::WebEdgeRadius, &Desc::FlangeEdgeRadius, &Desc::FilletRadius});
}

aecmath::ProfileCShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcCShapeProfileDef& profile,
                                                                   const Factors& factors)
{
    const Dimensions read{profile, factors};
    using Desc = aecmath::ProfileCShapeDesc;
    const Desc desc{read(profile.m_Depth), read(profile.m_Width), read(profile.m_WallThickness), read(profile.m_Girth),
                    read.orZero(profile.m_InternalFilletRadius)};
    return withFittingRoundings(profile, desc, aecmath::createCShapeContour, {&Desc::InternalFilletRadius});
}

aecmath::ProfileZShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcZShapeProfileDef& profile,
                                                                   const Factors& factors)
{
    const Dimensions read{profile, factors};
    using Desc = aecmath::ProfileZShapeDesc;
    const Desc desc{.Depth = read(profile.m_Depth),
                    .FlangeWidth = read(profile.m_FlangeWidth),
                    .WebThickness = read(profile.m_WebThickness),
                    .FlangeThickness = read(profile.m_FlangeThickness),
                    .FilletRadius = read.orZero(profile.m_FilletRadius),
                    .EdgeRadius = read.orZero(profile.m_EdgeRadius)};
    return withFittingRoundings(profile, desc, aecmath::createZShapeContour, {&Desc::EdgeRadius, &Desc::FilletRadius});
}

aecmath::ProfileTrapeziumShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcTrapeziumProfileDef& profile,
                                                                           const Factors& factors)
{
    const Dimensions read{profile, factors};
    // The order must suit createProfileContour, which takes these values by name. The offset is a
    // plain length, not a positive one: with a bottom of 100 and an offset of -20 the top begins
    // at x = -70, left of the bottom's corner at -50.
    return {read(profile.m_BottomXDim), read(profile.m_TopXDim), read(profile.m_YDim), read(profile.m_TopXOffset)};
}

aecmath::ProfileCraneRailAShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcCraneRailAShapeProfileDef& profile,
                                                                            const Factors& factors)
{
    const Dimensions read{profile, factors};
    using Desc = aecmath::ProfileCraneRailAShapeDesc;
    // The radius is the one dimension that may be missing. Any other gap is reported, as the rail
    // couldn't be drawn without it.
    const Desc desc{.OverallHeight = read(profile.m_OverallHeight),
                    .BaseWidth2 = read(profile.m_BaseWidth2),
                    .Radius = read.orZero(profile.m_Radius),
                    .HeadWidth = read(profile.m_HeadWidth),
                    .HeadDepth2 = read(profile.m_HeadDepth2),
                    .HeadDepth3 = read(profile.m_HeadDepth3),
                    .WebThickness = read(profile.m_WebThickness),
                    .BaseWidth4 = read(profile.m_BaseWidth4),
                    .BaseDepth1 = read(profile.m_BaseDepth1),
                    .BaseDepth2 = read(profile.m_BaseDepth2),
                    .BaseDepth3 = read(profile.m_BaseDepth3)};
    return withFittingRoundings(profile, desc, aecmath::createCraneRailAShapeContour, {&Desc::Radius});
}

aecmath::ProfileCraneRailFShapeDesc CIfcProfileDefImporter::readProfileDesc(const IfcCraneRailFShapeProfileDef& profile,
                                                                            const Factors& factors)
{
    const Dimensions read{profile, factors};
    using Desc = aecmath::ProfileCraneRailFShapeDesc;
    const Desc desc{.OverallHeight = read(profile.m_OverallHeight),
                    .HeadWidth = read(profile.m_HeadWidth),
                    .Radius = read.orZero(profile.m_Radius),
                    .HeadDepth2 = read(profile.m_HeadDepth2),
                    .HeadDepth3 = read(profile.m_HeadDepth3),
                    .WebThickness = read(profile.m_WebThickness),
                    .BaseDepth1 = read(profile.m_BaseDepth1),
                    .BaseDepth2 = read(profile.m_BaseDepth2)};
    // As for the other rail, a radius without enough room ends up as 0.
    return withFittingRoundings(profile, desc, aecmath::createCraneRailFShapeContour, {&Desc::Radius});
}

aecmath::ProfileHollowRectangleDesc CIfcProfileDefImporter::readProfileDesc(const IfcRectangleHollowProfileDef& profile,
                                                                            const Factors& factors)
{
    const Dimensions read{profile, factors};
    const double width = read(profile.m_XDim), height = read(profile.m_YDim), wall = read(profile.m_WallThickness);
    // The outer radius is limited by the outline, the inner one by the hole, which is smaller by a
    // wall on either side. For 200 by 100 with a wall of 10 the limits are 50 and 40.
    const double outer = fittingRounding(width, height, read.orZero(profile.m_OuterFilletRadius));
    // The test below compares both roundings along the corner's diagonal. With a wall of 10 and a
    // sharp hole, an outer radius of 50 gives 1.414 * 40 = 56.6, which is at least 50, so the
    // inner radius becomes 40. An outer radius of 20 gives 14.1, less than 20, and the hole stays
    // sharp. The new radius fits the hole, because the outer one is at most half of the shorter
    // side.
    double inner = fittingRounding(width - 2 * wall, height - 2 * wall, read.orZero(profile.m_InnerFilletRadius));
    // A hole whose corners would stand out of the rounded outline is rounded with it.
    if (const double parallel = outer - wall; std::numbers::sqrt2 * (parallel - inner) >= outer - inner)
        inner = parallel;
    // The inner radius comes before the outer one in this descriptor. Swapping them would still
    // compile.
    return {width, height, wall, inner, outer};
}

aecmath::ProfileHollowCircleDesc CIfcProfileDefImporter::readProfileDesc(const IfcCircleHollowProfileDef& profile,
                                                                         const Factors& factors)
{
    const Dimensions read{profile, factors};
    // The radius goes in as it is, in contrast to the full circle, whose descriptor takes
    // diameters.
    return {read(profile.m_Radius), read(profile.m_WallThickness)};
}

} // namespace aec
