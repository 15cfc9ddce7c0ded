/*
 * Gives a wall a set of shape representations and checks which of them the getter picks and where
 * mapped items put their content. For each case read() wraps the given instances in a small STEP
 * text, loads it into a new model and makes a getter for the wall. The tests then query the
 * getter, and one of them also passes the factors of the context to the solid that it found.
 * Coordinates in the texts are metres, expected ones millimetres.
 */
#include "base/Exceptions.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "hostapi/IModelObjectFactory.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcPPReaderSTEP.h"
#include "ifc2x3/IfcProfileDef.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcWall.h"
#include "model/core/ModelObject.h"

using namespace aec;

namespace {

struct Representations : testing::Test
{
    // #1 is the wall, #2 its shape with these representations.
    CIfcRepresentationGetter read(const std::string& representations, const std::string& instances)
    {
        // Every call starts with an empty model, so a test may use the same instance numbers
        // again. Only #1 and #2 are taken.
        const auto model = std::make_shared<IfcPPModel>();
        IfcPPReaderSTEP().readStreamData("DATA;\n#1=IFCWALL('',$,$,$,$,$,#2,$);\n#2=IFCPRODUCTDEFINITIONSHAPE($,$,(" +
                                             representations + "));\n" + instances + "ENDSEC;\n",
                                         *model);
        // Kept in the fixture because a test still needs its factors after read() has returned.
        // The next read() replaces it, so the factors have to be asked for before that.
        context = std::make_unique<CIfcImportContext>(model, factory);
        return CIfcRepresentationGetter(*model->getEntities<IfcWall>().at(0), *context);
    }

    // The context has to be given a factory, but this one makes no objects. It is declared before
    // the context and is therefore destroyed after it.
    struct : IModelObjectFactory
    {
        std::unique_ptr<IModelObject> createObject(std::uint64_t) const override { return nullptr; }
    } factory;
    std::unique_ptr<CIfcImportContext> context;
};

} // namespace

// The name must match exactly, so #10 with its small b is passed over, and #11 is no body because
// of its type. That makes #12 the first usable one; #13 would do as well but comes later.
TEST_F(Representations, TheFirstUsableOfEachKindIsTaken)
{
    const auto getter =
        read("#10,#11,#12,#13,#14,#15,#16", "#10=IFCSHAPEREPRESENTATION($,'body','Brep',());\n"
                                            "#11=IFCSHAPEREPRESENTATION($,'Body','Curve2D',());\n"
                                            "#12=IFCSHAPEREPRESENTATION($,'Body','Brep',());\n"
                                            "#13=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',());\n"
                                            "#14=IFCSHAPEREPRESENTATION($,'FootPrint','GeometricCurveSet',());\n"
                                            "#15=IFCSHAPEREPRESENTATION($,'Facetation','Brep',());\n"
                                            "#16=IFCSHAPEREPRESENTATION($,'Axis','Curve2D',());\n");
    // Has to stop the test if the list is empty, as the next lines read its first element.
    ASSERT_EQ(getter.getBodyRepresentations().size(), 1u);
    EXPECT_EQ(getter.getBodyRepresentations()[0].representation->m_entity_id, 12);
    // The representation belongs to the wall directly, without a mapped item, so there is no
    // location.
    EXPECT_EQ(getter.getBodyRepresentations()[0].location, std::nullopt);
    EXPECT_EQ(getter.getFootPrintRepresentation()->m_entity_id, 14);
    EXPECT_EQ(getter.getAxisRepresentation()->m_entity_id, 16);
    EXPECT_FALSE(getter.hasFacetationRepresentation());
}

TEST_F(Representations, MappedItemsPutTheOriginOnTheTarget)
{
    // An extrusion, mapped from (1, 0, 0) to (10, 0, 0) at twice the size, and all that again by (0, 100, 0).
    const auto getter = read("#10", "#10=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#11));\n"
                                    "#11=IFCMAPPEDITEM(#12,#13);\n"
                                    "#12=IFCREPRESENTATIONMAP(#30,#20);\n"
                                    "#13=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#14,$,$);\n"
                                    "#14=IFCCARTESIANPOINT((0.,100.,0.));\n"
                                    "#20=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#21));\n" // carelessly
                                    "#21=IFCMAPPEDITEM(#22,#23);\n"
                                    "#22=IFCREPRESENTATIONMAP(#25,#40);\n"
                                    "#23=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#24,2.,$);\n"
                                    "#24=IFCCARTESIANPOINT((10.,0.,0.));\n"
                                    "#25=IFCAXIS2PLACEMENT3D(#26,$,$);\n"
                                    "#26=IFCCARTESIANPOINT((1.,0.,0.));\n"
                                    "#30=IFCAXIS2PLACEMENT3D(#31,$,$);\n"
                                    "#31=IFCCARTESIANPOINT((0.,0.,0.));\n"
                                    "#40=IFCSHAPEREPRESENTATION($,'Body','SweptSolid',(#41));\n"
                                    "#41=IFCEXTRUDEDAREASOLID($,#30,#42,5.);\n"
                                    "#42=IFCDIRECTION((0.,0.,1.));\n");
    // The solid is reached through two maps. #20 calls itself SweptSolid, yet its only item is a
    // mapped one, so the type alone doesn't tell whether a map has to be followed.
    const auto solid = getter.getSweptSolidBody();
    ASSERT_TRUE(solid);
    // The file says no unit, so its lengths are metres.
    const MbPlacement3D placement = solid->getSolidPlacement(context->getMeasureFactors());
    // In metres the inner map takes x to 10 + 2 * (x - 1), so 1 goes to 10 and 2 goes to 12. The
    // outer map then adds 100 to y.
    EXPECT_EQ(placement.GetPointFrom({1000, 0, 0}), MbCartPoint3D(10000, 100000, 0));
    EXPECT_EQ(placement.GetPointFrom({2000, 0, 0}), MbCartPoint3D(12000, 100000, 0));
    EXPECT_EQ(solid->getProfileScale(context->getMeasureFactors(), {}), MbVector(2, 2));
}

// What lies flat may be mapped in its plane, and from an origin that isn't given.
TEST_F(Representations, MappedItemsMayStayInThePlane)
{
    // The origin is subtracted before the target is added: 10 - 1 = 9 metres with #25. Without an
    // origin nothing is subtracted, which leaves 10.
    for (const auto& [origin, x] : {std::pair("#25", 9000), {"$", 10000}}) {
        const auto getter = read("#10", "#10=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#11));\n"
                                        "#11=IFCMAPPEDITEM(#12,#13);\n"
                                        "#12=IFCREPRESENTATIONMAP(" +
                                            std::string(origin) +
                                            ",#40);\n"
                                            "#13=IFCCARTESIANTRANSFORMATIONOPERATOR2D($,$,#14,$);\n"
                                            "#14=IFCCARTESIANPOINT((10.,5.));\n"
                                            "#25=IFCAXIS2PLACEMENT2D(#26,$);\n"
                                            "#26=IFCCARTESIANPOINT((1.,0.));\n"
                                            "#40=IFCSHAPEREPRESENTATION($,'Body','Brep',());\n");
        ASSERT_EQ(getter.getBodyRepresentations().size(), 1u);
        // The map works in X and Y only, so the height of 7 must come back unchanged.
        EXPECT_EQ(getter.getBodyRepresentations()[0].location->GetPointFrom({0, 0, 7}), MbCartPoint3D(x, 5000, 7));
    }
}

TEST_F(Representations, BrokenMappingsFail)
{
    const std::string start = "#10=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#11));\n";
    EXPECT_THROW(read("#10", start + "#11=IFCMAPPEDITEM($,$);\n"), IfcImportException);
    // #12 maps #10, the very representation that holds the item, so following it would never end.
    // The other instances are complete, which leaves the circle as the cause of the error.
    EXPECT_THROW(read("#10", start + "#11=IFCMAPPEDITEM(#12,#13);\n"
                                     "#12=IFCREPRESENTATIONMAP(#14,#10);\n"
                                     "#13=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#15,$,$);\n"
                                     "#14=IFCAXIS2PLACEMENT3D(#15,$,$);\n"
                                     "#15=IFCCARTESIANPOINT((0.,0.,0.));\n"),
                 IfcImportException);

    // Each of forty representations maps the next one twice.
    std::string doubled = "#1001=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#1003,$,$);\n"
                          "#1002=IFCAXIS2PLACEMENT3D(#1003,$,$);\n"
                          "#1003=IFCCARTESIANPOINT((0.,0.,0.));\n"
                          "#50=IFCSHAPEREPRESENTATION($,'Body','Brep',());\n";
    // Representations take the numbers 10 to 49, and their items and maps start at 110, 210 and
    // 310, so none collide. The last map leads to #50, which maps nothing. There is no circle
    // here, but following every path would reach #50 2^40 times, about 10^12, so the getter has to
    // give up long before that.
    for (int i = 10; i < 50; ++i) {
        const std::string item = std::to_string(100 + i), other = std::to_string(300 + i),
                          map = std::to_string(200 + i);
        doubled += "#" + std::to_string(i) + "=IFCSHAPEREPRESENTATION($,'Body','MappedRepresentation',(#" + item +
                   ",#" + other + "));\n#" + item + "=IFCMAPPEDITEM(#" + map + ",#1001);\n#" + other +
                   "=IFCMAPPEDITEM(#" + map + ",#1001);\n#" + map + "=IFCREPRESENTATIONMAP(#1002,#" +
                   std::to_string(i + 1) + ");\n";
    }
    EXPECT_THROW(read("#10", doubled), IfcImportException);
}
