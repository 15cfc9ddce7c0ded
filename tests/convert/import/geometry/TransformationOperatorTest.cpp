/*
 * Checks the placements that come out of STEP operators and planes, above all when parts of them
 * are missing. The tests share a few directions and one point, append an operator or a surface to
 * them and compare the axes and the origin of the result. A direction only says where to point, so
 * its length must not show, while coordinates are multiplied by the length factor, which two of
 * the tests set to 1000.
 */
#include "convert/StepText.h"
#include "convert/import/geometry/IfcSurfaceImporter.h"
#include "convert/import/geometry/IfcTransformationOperator.h"
#include "ifc2x3/IfcCartesianTransformationOperator2D.h"
#include "ifc2x3/IfcCartesianTransformationOperator3D.h"
#include "ifc2x3/IfcSurface.h"
#include "kernel/Surface.h"

using namespace aec;

namespace {

// #1 to #3 are X, Y and Z, #4 to #6 point against them, #7 lies between X and Y; #8 is the point (1, 2, 3).
const std::string directions = "#1=IFCDIRECTION((1.,0.,0.));#2=IFCDIRECTION((0.,5.,0.));#3=IFCDIRECTION((0.,0.,1.));"
                               "#4=IFCDIRECTION((-1.,0.,0.));#5=IFCDIRECTION((0.,-1.,0.));#6=IFCDIRECTION((0.,0.,-1.));"
                               "#7=IFCDIRECTION((1.,1.,0.));#8=IFCCARTESIANPOINT((1.,2.,3.));";

// Missing axes are worked out from those given, and no right-handed system is forced: with axis 2
// alone, pointing to -Y, X stays and the plan is mirrored, not turned. #7 as axis 2 becomes Y,
// since its part along X is taken off.
TEST(TransformationOperatorTest, DerivesMissingAxes)
{
    const MbVector3D x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
    const struct
    {
        const char* axes; // 1 and 2, and 3
        MbVector3D x, y, z;
    } cases[] = {
        {"$,$,$", x, y, z},    {"#2,$,$", y, -x, z}, {"$,#1,$", -y, x, z},   {"#1,#5,$", x, -y, z}, // mirrors the plan
        {"$,#5,$", x, -y, z},  {"$,#7,$", x, y, z},  {"#4,#2,#3", -x, y, z}, {"#1,#3,$", x, z, -y}, // stands upright
        {"#1,$,#2", x, -z, y}, {"$,#3,#1", y, z, x}, {"#1,#2,#6", x, y, -z}, {"#1,#7,#3", x, y, z}, // to a right angle
    };
    for (const auto& test : cases) {
        const std::string axes = test.axes;
        // Origin and scale stand between axis 2 and axis 3 in the entity, so the row is divided at
        // its last comma: "#1,$,#2" becomes (#1,$,#8,$,#2).
        const StepText file(directions + "#9=IFCCARTESIANTRANSFORMATIONOPERATOR3D(" + axes.substr(0, axes.rfind(',')) +
                                ",#8,$" + axes.substr(axes.rfind(',')) + ");",
                            1000);
        const MbPlacement3D result = ifc::convertCartesianTransformationOperator3D(
            file.get<IfcCartesianTransformationOperator3D>(9), file.factors);
        EXPECT_TRUE(result.IsSame(MbPlacement3D(MbMatrix3D(test.x, test.y, test.z, {1000, 2000, 3000})))) << axes;
    }
}

TEST(TransformationOperatorTest, PutsTheScaleIntoTheAxes)
{
    const StepText file(directions + "#9=IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#8,1.5,$,$,0.5);"
                                     "#10=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#8,3.,$);"
                                     "#11=IFCCARTESIANTRANSFORMATIONOPERATOR2DNONUNIFORM($,$,#8,$,3.);");
    // With no axes given, X, Y and Z keep their directions, so one component of each is its whole
    // length, the scale.
    const auto scale3D = [&](int id) {
        const MbPlacement3D result = ifc::convertCartesianTransformationOperator3D(
            file.get<IfcCartesianTransformationOperator3D>(id), file.factors);
        return MbVector3D(result.GetAxisX().x, result.GetAxisY().y, result.GetAxisZ().z);
    };
    // A missing second scale takes the value of the first, here 1.5; the first itself counts as 1
    // when left out, as in #11.
    EXPECT_EQ(scale3D(9), MbVector3D(1.5, 1.5, 0.5));
    EXPECT_EQ(scale3D(10), MbVector3D(3, 3, 3));
    const MbPlacement flat =
        ifc::convertCartesianTransformationOperator2D(file.get<IfcCartesianTransformationOperator2D>(11), file.factors);
    EXPECT_EQ(flat.GetAxisX(), MbVector(1, 0));
    EXPECT_EQ(flat.GetAxisY(), MbVector(0, 3));
}

TEST(SurfaceImporterTest, MakesPlanesAndNothingElse)
{
    const StepText file(directions + "#10=IFCAXIS2PLACEMENT3D(#8,#2,$);#11=IFCPLANE(#10);#12=IFCPLANE($);"
                                     "#13=IFCRECTANGULARTRIMMEDSURFACE(#11,0.,0.,1.,1.,.T.,.T.);",
                        1000);
    const ifc::CIfcSurfaceImporter importer(file.factors);
    const auto plane = importer.import(file.get<IfcSurface>(11))->GetPlanePlacement();
    EXPECT_TRUE(plane->GetOrigin().IsSame({1000, 2000, 3000}));
    // #2 is five long, yet the normal has the length 1.
    EXPECT_EQ(plane->GetAxisZ(), MbVector3D(0, 1, 0));
    // A surface of another kind gives a null result, whereas a plane without its place is an
    // error.
    EXPECT_FALSE(importer.import(file.get<IfcSurface>(13)));
    EXPECT_EQ(importError([&] { importer.import(file.get<IfcSurface>(12)); }), L"A required attribute is missing");
}

} // namespace
