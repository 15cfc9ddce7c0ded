/*
 * Checks section profiles through their parameters, sizes, areas and contours, then through
 * placement on an anchor point and storage in a style description. Parametrized kinds derive their
 * geometry from a descriptor of numbers, whereas the user-defined one takes outer contours and
 * holes as given. Expected values are worked out by hand from round dimensions, and one table
 * relies on the descriptors' defaults, so changing a default fails here.
 */
#include "aecmath/Contours.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/PlacedSection.h"
#include "model/profiles/SectionStyleDescription.h"
#include "model/profiles/UserDefinedSectionProfile.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace aec;

namespace {

using Rectangle = CParametrizedSectionProfile<aecmath::ProfileRectangleDesc>;
using Ellipse = CParametrizedSectionProfile<aecmath::ProfileEllipseDesc>;
using IShape = CParametrizedSectionProfile<aecmath::ProfileIShapeDesc>;
using LShape = CParametrizedSectionProfile<aecmath::ProfileLShapeDesc>;

constexpr Guid c_width = guidFromString("31907AA2-D5F6-4261-9AF2-89C2DF9345D0");
constexpr Guid c_height = guidFromString("C7D26A7C-E516-4AE4-A586-20F46B67FB7F");

// The base class pointer lets one table hold different template instances, each with the default
// dimensions of its descriptor.
template <class Desc>
std::shared_ptr<CAbstractSectionProfile> make()
{
    return std::make_shared<CParametrizedSectionProfile<Desc>>();
}

SPtr<MbContour> rectangle(double left, double bottom, double right, double top)
{
    return aecmath::createRectContour({left, bottom, right, top});
}

} // namespace

TEST(SectionProfile, EveryKindOffersItsDimensions)
{
    using std::numbers::pi;
    // The text lists parameters in the order of getParameterIds, so a changed order fails too.
    // Areas follow from the dimensions: the T is a 300 x 100 flange and a 300 x 100 web, 6e4. A
    // gusset plate is its rectangle less a triangle for each bevel: 500 x 400 - 400 x 300 / 2 =
    // 14e4 with one, 600 x 500 - 4 * (200 x 150 / 2) = 24e4 with four.
    const struct
    {
        std::shared_ptr<CAbstractSectionProfile> profile;
        const wchar_t* parameters;
        std::uint32_t type, nameId;
        double width, height, area;
        size_t curves;
    } cases[] = {
        {make<aecmath::ProfileRectangleDesc>(), L"Width=300 Height=300 ", 0, 202, 300, 300, 9e4, 1},
        {make<aecmath::ProfileEllipseDesc>(), L"Width=300 Depth=300 ", 1, 203, 300, 300, pi * 150 * 150, 1},
        {make<aecmath::ProfileTShapeDesc>(),
         L"Depth=400 FlangeWidth=300 WebThickness=100 FlangeThickness=100 FilletRadius=0 FlangeEdgeRadius=0 "
         L"WebEdgeRadius=0 WebSlope=0 FlangeSlope=0 ",
         2, 204, 300, 400, 6e4, 2},
        {make<aecmath::ProfileIShapeDesc>(),
         L"Width=300 Depth=400 WebThickness=100 FlangeThickness=100 FilletRadius=0 ", 3, 205, 300, 400, 8e4, 3},
        {make<aecmath::ProfileLShapeDesc>(),
         L"Depth=300 Width=300 Thickness=100 FilletRadius=0 EdgeRadius=0 LegSlope=0 ", 4, 206, 300, 300, 5e4, 2},
        {make<aecmath::ProfileUShapeDesc>(),
         L"Depth=400 FlangeWidth=300 WebThickness=100 FlangeThickness=100 FilletRadius=0 EdgeRadius=0 FlangeSlope=0 ",
         5, 207, 300, 400, 8e4, 3},
        {make<aecmath::ProfileTrapeziumShapeDesc>(), L"BottomXDim=300 TopXDim=200 YDim=300 TopXOffset=50 ", 6, 222, 300,
         300, 75e3, 0},
        {make<aecmath::ProfileTriangleShapeDesc>(), L"Length=300 Width=200 ", 7, 208, 300, 200, 3e4, 0},
        {make<aecmath::ProfileOneBevelGussetPlateDesc>(),
         L"BevelLength=400 PlateLength=500 BevelWidth=300 PlateWidth=400 ", 8, 210, 500, 400, 14e4, 0},
        {make<aecmath::ProfileTwoBevelGussetPlateDesc>(),
         L"BevelLength=200 PlateLength=300 BevelWidth=150 PlateWidth=500 ", 9, 211, 300, 500, 12e4, 0},
        {make<aecmath::ProfileFourBevelGussetPlateDesc>(),
         L"BevelLength=200 PlateLength=600 BevelWidth=150 PlateWidth=500 ", 10, 212, 600, 500, 24e4, 0},
        {std::make_shared<CUserDefinedSectionProfile>(), L"", 11, 213, 0, 0, 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        std::wstring parameters, name;
        double value = 0;
        for (const Guid& id : c.profile->getParameterIds()) {
            EXPECT_TRUE(c.profile->getParameterName(id, name) && c.profile->getParameterValue(id, value));
            // The cast cuts fractions off, so a default of 299.9 would read 299.
            parameters += name + L"=" + std::to_wstring(int(value)) + L" ";
        }
        EXPECT_EQ(parameters, c.parameters);
        EXPECT_EQ(std::uint32_t(c.profile->getProfileType()), c.type);
        EXPECT_EQ(c.profile->getProfileTypeNameId(), c.nameId);
        EXPECT_NEAR(c.profile->getSize().width, c.width, 1e-9);
        EXPECT_NEAR(c.profile->getSize().height, c.height, 1e-9);
        EXPECT_NEAR(c.profile->getArea(), c.area, 1e-3);
        EXPECT_EQ(c.profile->getSectionCurves().size(), c.curves);
        EXPECT_EQ(c.profile->getContainerCode(), 3);
        // Equal to its copy, and to no other kind, even one with the same numbers.
        for (const auto& other : cases)
            EXPECT_EQ(c.profile->clone()->isEqual(*other.profile), &c == &other);
    }
    const Rectangle beam({200, 300});
    EXPECT_TRUE(beam.isEqual(Rectangle({200, 300 + 1e-9}))); // as a file in metres has it
    EXPECT_FALSE(beam.isEqual(Rectangle({200, 300.1})));
}

TEST(SectionProfile, FollowsItsParameters)
{
    Rectangle profile({300, 200});
    EXPECT_EQ(profile.getArea(), 6e4);
    // The area has been asked for once already, so a stored result must not survive the change:
    // 400 x 200 = 8e4.
    EXPECT_TRUE(profile.setParameterValue(c_width, 400));
    EXPECT_EQ(profile.getSize().width, 400);
    EXPECT_EQ(profile.getArea(), 8e4);

    // The same parameter has another place in another kind, or none.
    double value = -1;
    // Lookup goes by id, not by position: the width is first in a rectangle but second in an
    // angle, where the first place would give 100.
    EXPECT_TRUE(LShape({.Depth = 100, .Width = 80, .Thickness = 8}).getParameterValue(c_width, value));
    EXPECT_EQ(value, 80);
    std::wstring name = L"as it was";
    // Both kinds have a depth instead of a height. A failed lookup returns false and leaves its
    // output argument alone, so value still holds the 80 read from the angle.
    EXPECT_FALSE(Ellipse().getParameterName(c_height, name));
    EXPECT_FALSE(IShape().getParameterValue(c_height, value));
    EXPECT_EQ(name, L"as it was");
    EXPECT_EQ(value, 80);

    // A negative width has to throw by the time the regions are asked for.
    EXPECT_THROW(Rectangle({-1, 200}).getRegions(), std::runtime_error);
}

TEST(SectionProfile, CanBeDrawn)
{
    // Outer contours come first, then holes: 100 x 50 - 20 x 20 = 4600.
    CUserDefinedSectionProfile profile({rectangle(10, 0, 110, 50)}, {rectangle(50, 20, 70, 40)});
    EXPECT_EQ(profile.getRegions().size(), 1);
    EXPECT_NEAR(profile.getArea(), 4600, 1e-9);

    // Centred, it lies about its origin, and the placement tells where it was.
    MbPlacement placement;
    // The middle of the bounding box counts, not the centre of mass. Holes move with the outline:
    // the one about (60, 30) ends about (0, 5).
    EXPECT_TRUE(profile.centerProfile(&placement));
    EXPECT_EQ(placement, MbPlacement(MbCartPoint(60, 25)));
    EXPECT_EQ(profile.getContours(true).front()->GetWeightCentre(), MbCartPoint(0, 5));
    EXPECT_FALSE(CUserDefinedSectionProfile().centerProfile(&placement));

    // A part in a hollow is whole, whether it fills it or has a hollow of its own.
    const SPtr<MbContour> tube = rectangle(0, 0, 100, 100), hollow = rectangle(10, 10, 90, 90);
    // The hollow tube has 100 x 100 - 80 x 80 = 3600. Filling it adds 6400, the small tube 20 x 20
    // - 10 x 10 = 300. The second case lists inner contours first, so the result can't depend on
    // their order.
    EXPECT_NEAR(CUserDefinedSectionProfile({tube, hollow}, {hollow}).getArea(), 10000, 1e-6);
    EXPECT_NEAR(
        CUserDefinedSectionProfile({rectangle(40, 40, 60, 60), tube}, {rectangle(45, 45, 55, 55), hollow}).getArea(),
        3900, 1e-6);

    // A region gives an outline and its holes; null ones and empty ones are passed over.
    const SPtr<MbRegion> region = new MbRegion({rectangle(0, 0, 9, 9), rectangle(1, 1, 2, 2), rectangle(3, 3, 4, 4)});
    CUserDefinedSectionProfile imported;
    imported.setContoursFromRegions({nullptr, region, new MbRegion});
    EXPECT_EQ(imported.getContours(false).size(), 1);
    EXPECT_EQ(imported.getContours(true).size(), 2);
    EXPECT_TRUE(imported.areContoursClosed());
    EXPECT_FALSE(imported.isEqual(profile));

    // A clone is the same profile, a copy another one of the same shape.
    profile.setProfileId(7);
    // The profile id doesn't count in isEqual: the clone keeps 7, the copy starts at 0, and both
    // equal the original.
    const auto clone = profile.clone(), copy = profile.copy();
    EXPECT_TRUE(clone->isEqual(profile) && copy->isEqual(profile));
    EXPECT_EQ(clone->getProfileId(), 7);
    EXPECT_EQ(copy->getProfileId(), 0);
    EXPECT_THROW(profile.setParameterValue(c_width, 1), std::runtime_error);
}

TEST(SectionProfile, StandsOnItsAnchorPoint)
{
    const Rectangle profile({400, 600});
    const double quarterTurn = std::numbers::pi / 2;
    // The expected origin is the offset less the anchor point, both turned by the angle. For kind
    // 6 the point is the corner (-200, -300), which gives (200, 300). For kind 2 it is (200, 0),
    // and (-200, 0) after a quarter turn is (0, -200).
    const struct
    {
        SectionAnchor anchor;
        double angle;
        MbCartPoint origin;
    } cases[] = {
        {{.kind = 1}, 0, {0, 0}},
        {{.kind = 4}, 0, {0, -300}},
        {{.kind = 6}, 0, {200, 300}},
        {{.kind = 1, .offsetX = 100}, quarterTurn, {0, 100}},
        {{.kind = 2}, quarterTurn, {0, -200}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(placeSection(profile, c.anchor, c.angle), MbPlacement(c.origin, c.angle)) << c.anchor.kind;
    EXPECT_THROW(placeSection(profile, {.kind = 10}, 0), std::runtime_error);

    // The centre of mass of an angle lies off its middle.
    const LShape angle({.Depth = 300, .Width = 300, .Thickness = 100});
    // The upright leg is 100 x 300 about (-100, 0), the rest of the lower one 200 x 100 about (50,
    // -100). Both coordinates come to -2e6 / 5e4 = -40 from the middle of the box.
    const double center = (3e4 * -100 + 2e4 * 50) / 5e4;
    EXPECT_EQ(getSectionAnchorPoint(angle, {.kind = 9}), MbCartPoint(center, (3e4 * 0 + 2e4 * -100) / 5e4));
    EXPECT_EQ(getSectionAnchorShift(angle, {.kind = 6}, 1), MbVector(150, 150));
}

TEST(SectionStyleDescription, KeepsItsSection)
{
    const SectionStyleDescription none;
    // Reading a missing profile throws instead of giving null, yet descriptions without one can
    // still be compared.
    EXPECT_THROW(none.getSectionProfile(), std::runtime_error);
    EXPECT_THROW(SectionStyleDescription().setSectionProfile(nullptr), std::runtime_error);

    Rectangle profile({300, 200});
    const SectionStyleDescription style(StyleTypes::UndefinedStyle, 2, L"300 x 200", profile);
    SectionStyleDescription other(StyleTypes::UndefinedStyle, 3, L"300 x 200", profile, createGuid());
    // Changed after both styles were built from it: they need a profile of their own, or the width
    // below would be 1.
    profile.setParameterValue(c_width, 1);
    EXPECT_EQ(style.getSectionProfile()->getSize().width, 300);
    EXPECT_EQ(style, other); // whatever the ids are

    SectionStyleDescription copy = style;
    // A new profile in the copy must not reach the description it was copied from.
    copy.setSectionProfile(std::make_shared<Ellipse>());
    EXPECT_EQ(style.getSectionProfile()->getProfileType(), eSectionProfileType::Rectangle);
    EXPECT_FALSE(copy == style);
    EXPECT_FALSE(none == style);
    EXPECT_EQ(none, SectionStyleDescription());
}
