/*
 * Builds the text of small IFC models for tests. A constant holds units, two storeys and wall
 * materials, one function writes the entities of a single wall, and another swaps pieces of text
 * to make variants. The wall refers to #4, #6, #7, #12 and #14 of the constant, so the two texts
 * have to be joined before the references resolve. New entities in a test must keep clear of the
 * numbers used in both.
 */
#pragma once

#include "refhost/IfcText.h"

#include <gtest/gtest.h>

namespace refhost::test {

// In mm. Two storeys, so that an import doesn't change heights; the materials of walls.
inline const std::string c_building = "#1=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);\n"
                                      "#2=IFCUNITASSIGNMENT((#1));\n"
                                      "#3=IFCPROJECT('0000000000000000000001',$,$,$,$,$,$,$,#2);\n"
                                      "#4=IFCCARTESIANPOINT((0.,0.,0.));\n"
                                      "#5=IFCAXIS2PLACEMENT3D(#4,$,$);\n"
                                      "#6=IFCBUILDINGSTOREY('2',$,'Ground',$,$,#7,$,$,.ELEMENT.,0.);\n"
                                      "#7=IFCLOCALPLACEMENT($,#5);\n"
                                      "#8=IFCBUILDINGSTOREY('3',$,'Upper',$,$,#9,$,$,.ELEMENT.,$);\n"
                                      "#9=IFCLOCALPLACEMENT($,#10);\n"
                                      "#10=IFCAXIS2PLACEMENT3D(#11,$,$);\n"
                                      "#11=IFCCARTESIANPOINT((0.,0.,6000.));\n"
                                      "#12=IFCDIRECTION((0.,0.,1.));\n"
                                      "#13=IFCDIRECTION((0.,0.,-1.));\n"
                                      "#14=IFCDIRECTION((1.,0.,0.));\n"
                                      "#20=IFCMATERIAL('Brick');\n"
                                      "#21=IFCMATERIALLAYER(#20,100.,$);\n"
                                      "#22=IFCMATERIALLAYER(#20,150.,$);\n"
                                      "#23=IFCMATERIALLAYERSET((#21,#22),'Outer wall');\n"
                                      "#24=IFCMATERIALLAYERSETUSAGE(#23,.AXIS2.,.POSITIVE.,0.);\n"
                                      "#25=IFCMATERIALLAYERSETUSAGE(#23,.AXIS2.,.NEGATIVE.,0.);\n"
                                      "#26=IFCMATERIALLAYERSETUSAGE(#23,.AXIS2.,.POSITIVE.,-125.);\n"
                                      "#27=IFCMATERIALLAYERSETUSAGE(#23,.AXIS3.,.POSITIVE.,0.);\n"
                                      "#28=IFCMATERIALLAYERSETUSAGE($,.AXIS2.,.POSITIVE.,0.);\n";

// A standard wall, 5000 long and 3000 high, whose body lies between two distances to the left of its axis. Its entities
// have the numbers from #100 on.
inline std::string makeWall(double right, double left, int material)
{
    // The rectangle is placed by its centre, so the two distances become a width and a middle:
    // right 0 and left 250 give a width of 250 centred at 125. A left that isn't greater than
    // right gives no positive width. The fixed notation keeps a decimal point in whole numbers,
    // which a real needs in this file format.
    std::ostringstream out;
    out << std::fixed << "#100=IFCWALLSTANDARDCASE('4',$,'Wall',$,$,#101,#104,$);\n"
        << "#101=IFCLOCALPLACEMENT(#7,#102);\n"
        << "#102=IFCAXIS2PLACEMENT3D(#4,#12,#14);\n"
        << "#104=IFCPRODUCTDEFINITIONSHAPE($,$,(#105,#109));\n"
        << "#105=IFCSHAPEREPRESENTATION($,'Axis','Curve2D',(#106));\n"
        << "#106=IFCPOLYLINE((#107,#108));\n"
        << "#107=IFCCARTESIANPOINT((0.,0.));\n"
        << "#108=IFCCARTESIANPOINT((5000.,0.));\n"
        << "#109=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#110));\n"
        << "#110=IFCEXTRUDEDAREASOLID(#111,#114,#12,3000.);\n"
        << "#111=IFCRECTANGLEPROFILEDEF(.AREA.,$,#112,5000.," << left - right << ");\n"
        << "#112=IFCAXIS2PLACEMENT2D(#113,$);\n"
        << "#113=IFCCARTESIANPOINT((2500.," << (left + right) / 2 << "));\n"
        << "#114=IFCAXIS2PLACEMENT3D(#4,$,$);\n"
        << "#120=IFCRELCONTAINEDINSPATIALSTRUCTURE('5',$,$,$,(#100),#6);\n";
    // The material is the entity number to refer to, so 24 writes #24. With 0 the wall has no
    // material relation at all.
    if (material)
        out << "#121=IFCRELASSOCIATESMATERIAL('6',$,$,$,(#100),#" << material << ");\n";
    return out.str();
}

// With another text wherever the first one stands, which has to be there.
inline std::string replaced(std::string text, const std::string& from, const std::string& to)
{
    std::size_t at = text.find(from);
    // This check doesn't end the test. If the text is absent, the failure names it, the loop is
    // skipped and the text comes back unchanged.
    EXPECT_NE(at, std::string::npos) << from;
    // The search goes on behind the inserted text, so a replacement may contain what it replaces:
    // "#4" to "#40" doesn't grow without end. Matches are plain text, so "#1" is also found at the
    // start of "#10".
    for (; at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

} // namespace refhost::test
