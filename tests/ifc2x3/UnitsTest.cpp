/*
 * Feeds short STEP texts to the reader and checks the conversion factors that the model's unit
 * converter then reports, for lengths, angles, areas and volumes. The cases run from plain SI
 * units to units defined through other units, with a missing factor or in a circle. The last test
 * stands apart: it checks the 22-character text form of GUIDs against known pairs and checks that
 * generated ones differ.
 */
#include "ifc2x3/GuidText.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcPPReaderSTEP.h"

#include <gtest/gtest.h>

#include <numbers>
#include <set>

TEST(Units, FactorsToMetresAndRadians)
{
    const double degree = std::numbers::pi / 180;
    // The assignment names #2 and #3, so those are the units under test and higher numbers are
    // what they refer to. A factor multiplies its own base unit: 304.8 by MILLI METRE gives 304.8
    // * 0.001 = 0.3048. Where the factor is $, the expected value comes from the name, in either
    // case of letters. In the last case #2 leads to #4 and back to #2, so the reader has to stop
    // and leave the factor at 1.
    const struct
    {
        const char* what;
        const char* units;
        double length, angle;
    } cases[] = {
        {"no units", "", 1, 1},
        {"millimetres", "#2=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);#3=IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN.);",
         0.001, 1},
        {"inches by metres, degrees",
         "#2=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'INCH',#4);#4=IFCMEASUREWITHUNIT(IFCLENGTHMEASURE(0.0254),#5);"
         "#5=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);#3=IFCCONVERSIONBASEDUNIT($,.PLANEANGLEUNIT.,'DEGREE',#6);"
         "#6=IFCMEASUREWITHUNIT(IFCPLANEANGLEMEASURE(0.0174532925199433),#7);#7=IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN."
         ");",
         0.0254, degree},
        {"feet by millimetres",
         "#2=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'FOOT',#4);#4=IFCMEASUREWITHUNIT(IFCRATIOMEASURE(304.8),#5);"
         "#5=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);#3=IFCSIUNIT(*,.AREAUNIT.,$,.SQUARE_METRE.);",
         0.3048, 1},
        {"a factor that is missing",
         "#2=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'Foot',$);#3=IFCCONVERSIONBASEDUNIT($,.PLANEANGLEUNIT.,'degree',$);",
         0.3048, degree},
        {"units that define each other",
         "#2=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'A',#4);#4=IFCMEASUREWITHUNIT(IFCREAL(2.),#2);", 1, 1},
    };
    for (const auto& c : cases) {
        // With empty units, #2 and #3 are referred to but never defined; reading must still
        // succeed and leave both factors at 1.
        const std::string content =
            "DATA;#1=IFCUNITASSIGNMENT((#2,#3));#8=IFCPROJECT('',$,$,$,$,$,$,$,#1);" + std::string(c.units) + "ENDSEC;";
        IfcPPModel model;
        IfcPPReaderSTEP().readStreamData(content, model);
        EXPECT_NEAR(model.getUnitConverter().getLengthInMeterFactor(), c.length, 1e-15) << c.what;
        EXPECT_NEAR(model.getUnitConverter().getAngleInRadianFactor(), c.angle, 1e-15) << c.what;
    }
}

TEST(Units, AreasAndVolumesHaveTheirOwn)
{
    const std::string millimetres = "#2=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);";
    const std::string cubicFeet = "#4=IFCCONVERSIONBASEDUNIT($,.VOLUMEUNIT.,'CUBIC FOOT',";
    // Without units of their own, areas and volumes follow the length: 0.001 squared is 1e-6 and
    // cubed is 1e-9. A prefix is raised with the metre, so DECI on CUBIC_METRE is 0.1 cubed, 1e-3.
    // The 0.028 differs on purpose from 0.3048 cubed, about 0.0283, which shows that a given
    // factor goes before the name.
    const struct
    {
        const char* what;
        std::string units;
        double area, volume;
    } cases[] = {
        {"none", millimetres, 1e-6, 1e-9},
        {"cubic metres", millimetres + "#4=IFCSIUNIT(*,.VOLUMEUNIT.,$,.CUBIC_METRE.);", 1e-6, 1},
        {"prefixes",
         "#3=IFCSIUNIT(*,.AREAUNIT.,.MILLI.,.SQUARE_METRE.);#4=IFCSIUNIT(*,.VOLUMEUNIT.,.DECI.,.CUBIC_METRE.);", 1e-6,
         1e-3},
        {"by factor",
         cubicFeet + "#5);#5=IFCMEASUREWITHUNIT(IFCVOLUMEMEASURE(0.028),#6);#6=IFCSIUNIT(*,.VOLUMEUNIT.,$,"
                     ".CUBIC_METRE.);",
         1, 0.028},
        {"by name", cubicFeet + "$);", 1, 0.3048 * 0.3048 * 0.3048},
    };
    for (const auto& c : cases) {
        IfcPPModel model;
        IfcPPReaderSTEP().readStreamData("DATA;#1=IFCUNITASSIGNMENT((#2,#3,#4));" + c.units + "ENDSEC;", model);
        // The tolerance is relative because a fixed 1e-9 would let a volume factor of 0 pass for
        // 1e-9.
        EXPECT_NEAR(model.getUnitConverter().getAreaInSquareMeterFactor(), c.area, 1e-9 * c.area) << c.what;
        EXPECT_NEAR(model.getUnitConverter().getVolumeInCubicMeterFactor(), c.volume, 1e-9 * c.volume) << c.what;
    }
}

TEST(GuidText, CompressesGuids)
{
    // Each character carries 6 bits, and 22 of them hold 132, so the first has just the top 2 bits
    // of the 128: all ones start with 3, not $. In the third case the byte 01 gives "01", and
    // 234567 splits into 8, 52, 21, 39, written "8qLd".
    const struct
    {
        const char* guid;
        const char* text;
    } cases[] = {
        {"00000000-0000-0000-0000-000000000000", "0000000000000000000000"},
        {"ffffffff-ffff-ffff-ffff-ffffffffffff", "3$$$$$$$$$$$$$$$$$$$$$"},
        {"01234567-89ab-cdef-0123-456789abcdef", "018qLdYQlDxm4ZHMU9gytl"},
    };
    for (const auto& c : cases) {
        // Room for 22 characters and the terminating zero that the string comparison relies on.
        char buffer[24];
        getString64FromGuid(aec::guidFromString(c.guid), buffer);
        EXPECT_STREQ(buffer, c.text);
    }
    // A set drops duplicates, so a size of 100 means that no two of the generated texts were
    // equal.
    std::set<std::wstring> made;
    for (int i = 0; i < 100; ++i)
        made.insert(CreateCompressedGuidString22());
    EXPECT_EQ(made.size(), 100u);
    EXPECT_EQ(made.begin()->size(), 22u);
}
