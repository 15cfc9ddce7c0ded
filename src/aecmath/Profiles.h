#pragma once

#include "kernel/RefItem.h"

class MbContour;
class MbRegion;

// The standard section profiles by their dimensions, in mm and radians.
//
// Outlines are closed and counter-clockwise, and look as IFC2x3 draws the classes of the same names, Y up. All are
// centred on their box; files have the trapezium elsewhere (getTrapeziumBottomMiddle). Radii of 0 give sharp corners. A
// sloped flange or leg has its thickness in its middle. A builder answers null for dimensions that don't make a shape.
namespace aecmath {

struct ProfileRectangleDesc
{
    double Width = 300;
    double Height = 300;
    bool operator==(const ProfileRectangleDesc&) const = default;
};

struct ProfileRoundedRectangleDesc
{
    double XDim = 0;
    double YDim = 0;
    double RoundingRadius = 0;
    bool operator==(const ProfileRoundedRectangleDesc&) const = default;
};

// Full axes, not half ones. Equal axes give a circle.
struct ProfileEllipseDesc
{
    double Width = 300;
    double Depth = 300;
    bool operator==(const ProfileEllipseDesc&) const = default;
};

struct ProfileIShapeDesc
{
    double Width = 300;
    double Depth = 400;
    double WebThickness = 100;
    double FlangeThickness = 100;
    double FilletRadius = 0;
    bool operator==(const ProfileIShapeDesc&) const = default;
};

// OverallWidth, FlangeThickness and FilletRadius are those of the bottom flange.
struct AsymmetricIShapeDesc
{
    double OverallDepth = 0;
    double WebThickness = 0;
    double OverallWidth = 0;
    double TopFlangeWidth = 0;
    double FlangeThickness = 0;
    double TopFlangeThickness = 0;
    double FilletRadius = 0;
    double TopFlangeFilletRadius = 0;
    bool operator==(const AsymmetricIShapeDesc&) const = default;
};

// The legs lie on the left and on the bottom edge of the box; the slope thins both towards their ends.
struct ProfileLShapeDesc
{
    double Depth = 300;
    double Width = 300;
    double Thickness = 100;
    double FilletRadius = 0;
    double EdgeRadius = 0;
    double LegSlope = 0;
    bool operator==(const ProfileLShapeDesc&) const = default;
};

// Open to the right.
struct ProfileUShapeDesc
{
    double Depth = 400;
    double FlangeWidth = 300;
    double WebThickness = 100;
    double FlangeThickness = 100;
    double FilletRadius = 0;
    double EdgeRadius = 0;
    double FlangeSlope = 0;
    bool operator==(const ProfileUShapeDesc&) const = default;
};

// The flange lies on top. Sloped, it has its thickness half way from the middle to its ends.
struct ProfileTShapeDesc
{
    double Depth = 400;
    double FlangeWidth = 300;
    double WebThickness = 100;
    double FlangeThickness = 100;
    double FilletRadius = 0;
    double FlangeEdgeRadius = 0;
    double WebEdgeRadius = 0;
    double WebSlope = 0;
    double FlangeSlope = 0;
    bool operator==(const ProfileTShapeDesc&) const = default;
};

// A lipped channel, open to the right.
struct ProfileCShapeDesc
{
    double Depth = 0;
    double Width = 0;
    double WallThickness = 0;
    double Girth = 0;
    double InternalFilletRadius = 0;
    bool operator==(const ProfileCShapeDesc&) const = default;
};

// Like the letter: the top flange points to the left, the bottom one to the right. Each is measured over the web.
struct ProfileZShapeDesc
{
    double Depth = 0;
    double FlangeWidth = 0;
    double WebThickness = 0;
    double FlangeThickness = 0;
    double FilletRadius = 0;
    double EdgeRadius = 0;
    bool operator==(const ProfileZShapeDesc&) const = default;
};

// The offset of the top edge's left end from that of the bottom edge may be negative.
struct ProfileTrapeziumShapeDesc
{
    double BottomXDim = 300;
    double TopXDim = 200;
    double YDim = 300;
    double TopXOffset = 50;
    bool operator==(const ProfileTrapeziumShapeDesc&) const = default;
};

// The base grows thicker from its edges (BaseWidth2 wide) over BaseWidth4 to the web.
struct ProfileCraneRailAShapeDesc
{
    double OverallHeight = 0;
    double BaseWidth2 = 0;
    double Radius = 0;
    double HeadWidth = 0;
    double HeadDepth2 = 0;
    double HeadDepth3 = 0;
    double WebThickness = 0;
    double BaseWidth4 = 0;
    double BaseDepth1 = 0;
    double BaseDepth2 = 0;
    double BaseDepth3 = 0;
    bool operator==(const ProfileCraneRailAShapeDesc&) const = default;
};

// The base is as wide as the head.
struct ProfileCraneRailFShapeDesc
{
    double OverallHeight = 0;
    double HeadWidth = 0;
    double Radius = 0;
    double HeadDepth2 = 0;
    double HeadDepth3 = 0;
    double WebThickness = 0;
    double BaseDepth1 = 0;
    double BaseDepth2 = 0;
    bool operator==(const ProfileCraneRailFShapeDesc&) const = default;
};

struct ProfileHollowRectangleDesc
{
    double XDim = 0;
    double YDim = 0;
    double WallThickness = 0;
    double InnerFilletRadius = 0;
    double OuterFilletRadius = 0;
    bool operator==(const ProfileHollowRectangleDesc&) const = default;
};

struct ProfileHollowCircleDesc
{
    double Radius = 0;
    double WallThickness = 0;
    bool operator==(const ProfileHollowCircleDesc&) const = default;
};

// A right angle at the lower left corner, Length along X and Width along Y.
struct ProfileTriangleShapeDesc
{
    double Length = 300;
    double Width = 200;
    bool operator==(const ProfileTriangleShapeDesc&) const = default;
};

// Gusset plates: PlateLength along X and PlateWidth along Y, less corners of BevelLength x BevelWidth. One bevel cuts
// the upper right corner, two cut both right corners, four cut all.
struct ProfileOneBevelGussetPlateDesc
{
    double BevelLength = 400;
    double PlateLength = 500;
    double BevelWidth = 300;
    double PlateWidth = 400;
    bool operator==(const ProfileOneBevelGussetPlateDesc&) const = default;
};
struct ProfileTwoBevelGussetPlateDesc
{
    double BevelLength = 200;
    double PlateLength = 300;
    double BevelWidth = 150;
    double PlateWidth = 500;
    bool operator==(const ProfileTwoBevelGussetPlateDesc&) const = default;
};
struct ProfileFourBevelGussetPlateDesc
{
    double BevelLength = 200;
    double PlateLength = 600;
    double BevelWidth = 150;
    double PlateWidth = 500;
    bool operator==(const ProfileFourBevelGussetPlateDesc&) const = default;
};

SPtr<MbContour> createRectangleShapeContour(const ProfileRectangleDesc& desc);
SPtr<MbContour> createRoundedRectangleShapeContour(const ProfileRoundedRectangleDesc& desc);
SPtr<MbContour> createEllipseShapeContour(const ProfileEllipseDesc& desc);
SPtr<MbContour> createIShapeContour(const ProfileIShapeDesc& desc);
SPtr<MbContour> createAsymmetricIShapeContour(const AsymmetricIShapeDesc& desc);
SPtr<MbContour> createLShapeContour(const ProfileLShapeDesc& desc);
SPtr<MbContour> createUShapeContour(const ProfileUShapeDesc& desc);
SPtr<MbContour> createTShapeContour(const ProfileTShapeDesc& desc);
SPtr<MbContour> createCShapeContour(const ProfileCShapeDesc& desc);
SPtr<MbContour> createZShapeContour(const ProfileZShapeDesc& desc);
SPtr<MbContour> createTrapeziumShapeContour(const ProfileTrapeziumShapeDesc& desc);
// The x of the middle of its bottom edge, where files have the origin.
double getTrapeziumBottomMiddle(const ProfileTrapeziumShapeDesc& desc);
SPtr<MbContour> createCraneRailAShapeContour(const ProfileCraneRailAShapeDesc& desc);
SPtr<MbContour> createCraneRailFShapeContour(const ProfileCraneRailFShapeDesc& desc);
SPtr<MbContour> createTriangleShapeContour(const ProfileTriangleShapeDesc& desc);
SPtr<MbContour> createOneBevelGussetPlateContour(const ProfileOneBevelGussetPlateDesc& desc);
SPtr<MbContour> createTwoBevelGussetPlateContour(const ProfileTwoBevelGussetPlateDesc& desc);
SPtr<MbContour> createFourBevelGussetPlateContour(const ProfileFourBevelGussetPlateDesc& desc);

// Contour 0 is the outline, contour 1 the hole.
SPtr<MbRegion> createHollowRectangleShapeContour(const ProfileHollowRectangleDesc& desc);
SPtr<MbRegion> createHollowCircleShapeContour(const ProfileHollowCircleDesc& desc);

} // namespace aecmath
