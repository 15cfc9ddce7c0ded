/*
 * Checks the small readers that the import is built on: points, directions and vectors,
 * properties, marks and quantities, and the search for the solid beneath a chain of cuts. Each
 * test writes a few STEP entities as text, parses them into a model and passes entities, picked by
 * their id, to the function under test. Where the text is in metres, a factor of 1000 turns
 * lengths into millimetres. Marks and quantities hang on relations, so that test resolves the
 * inverse attributes before it reads.
 */
#include "convert/StepText.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "ifc2x3/IfcAxis1Placement.h"
#include "ifc2x3/IfcBooleanResult.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcProperty.h"
#include "ifc2x3/IfcSweptAreaSolid.h"
#include "ifc2x3/IfcVector.h"
#include "ifc2x3/IfcWall.h"

using namespace aec::ifc;

namespace {
// Gives null both for an unknown id and for an entity of another class, since the cast is a
// dynamic one.
template <class Entity>
std::shared_ptr<Entity> find(const StepText& file, int id)
{
    return std::dynamic_pointer_cast<Entity>(file.model.findEntity(id));
}
} // namespace

TEST(CommonAlgo, ReadsPointsAndDirections)
{
    const StepText metres("#1=IFCCARTESIANPOINT((1.,2.,3.));#2=IFCDIRECTION((3.,4.));#3=IFCDIRECTION((2.,0.,0.));"
                          "#4=IFCVECTOR(#3,3.);#5=IFCVECTOR(#2,5.);#6=IFCAXIS1PLACEMENT(#1,$);"
                          "#7=IFCCARTESIANPOINT((1.));#8=IFCDIRECTION((1.));",
                          1000);
    const auto point = find<IfcCartesianPoint>(metres, 1), lonely = find<IfcCartesianPoint>(metres, 7);
    const auto flat = find<IfcDirection>(metres, 2), spatial = find<IfcDirection>(metres, 3),
               single = find<IfcDirection>(metres, 8);
    EXPECT_EQ(makePoint3D(point, metres.factors), MbCartPoint3D(1000, 2000, 3000));
    EXPECT_EQ(makePoint2D(point, metres.factors), MbCartPoint(1000, 2000)); // the third coordinate doesn't count
    // Directions come back with length 1 and without the unit factor: (3, 4) has length 5 and
    // gives (0.6, 0.8).
    EXPECT_EQ(makeVector2D(flat), MbVector(0.6, 0.8));
    EXPECT_EQ(makeVector2D(spatial), MbVector(1, 0));
    EXPECT_EQ(makeVector3D(flat), MbVector3D(0.6, 0.8, 0));
    // The vector's own length replaces that of its direction: (2, 0, 0) becomes (1, 0, 0), times 3
    // m is 3000, not 6000.
    EXPECT_EQ(convertVector3D(metres.get<IfcVector>(4), metres.factors), MbVector3D(3000, 0, 0));
    EXPECT_EQ(convertVector2D(metres.get<IfcVector>(5), metres.factors), MbVector(3000, 4000));
    const MbAxis3D axis = convertAxis1Placement(metres.get<IfcAxis1Placement>(6), metres.factors);
    // The placement leaves its axis out, for which z is the default.
    EXPECT_EQ(axis.direction, MbVector3D(0, 0, 1));

    // One coordinate is too few even for 2D, and it must fail rather than be filled up with zeros.
    EXPECT_EQ(importError([&] { makePoint2D(lonely, metres.factors); }), L"Wrong point dimension");
    EXPECT_EQ(importError([&] { makePoint3D(lonely, metres.factors); }), L"Wrong point dimension");
    EXPECT_EQ(importError([&] { makeVector3D(single); }), L"Wrong direction dimension");
    EXPECT_EQ(importError([&] { makeVector2D(single); }), L"Wrong direction dimension");
    EXPECT_EQ(importError([&] { makeDirection2D(single); }), L"Wrong direction dimension");
}

TEST(CommonAlgo, ReadsPropertiesOfExactlyTheKindAskedFor)
{
    const StepText file("#1=IFCPROPERTYSINGLEVALUE('a',$,IFCREAL(2.5),$);"
                        "#2=IFCPROPERTYSINGLEVALUE('a',$,IFCLENGTHMEASURE(2.5),$);"
                        "#3=IFCPROPERTYSINGLEVALUE('A',$,$,$);"
                        "#4=IFCPROPERTYENUMERATEDVALUE('b',$,(IFCLABEL('X'),IFCLABEL(''),IFCINTEGER(1)),$);",
                        1000);
    std::vector<std::shared_ptr<IfcProperty>> properties;
    for (const int id : {1, 2, 3, 4})
        properties.push_back(find<IfcProperty>(file, id));
    const auto& [real, length, empty, enumerated] =
        std::tie(properties[0], properties[1], properties[2], properties[3]);
    // Two properties are called 'a'; the first in the list wins.
    EXPECT_EQ(findPropertyByName(properties, L"a"), real);
    // Names are compared with case, so 'b' is no match.
    EXPECT_EQ(findPropertyByName(properties, L"B"), nullptr);

    EXPECT_EQ(getPropertyValue<IfcReal>(*real).m_value, 2.5);
    // The value is still in the file's unit; the factors are applied in a separate step.
    EXPECT_EQ(file.factors.getLength(getPropertyValue<IfcLengthMeasure>(*length)), 2500);
    // Of the three values the empty label and the integer are left out, without an error.
    EXPECT_EQ(getPropertyTexts(*enumerated), std::vector<std::wstring>{L"X"});
    // Both hold 2.5, but a length must not pass for a bare number, as its unit would be lost.
    EXPECT_EQ(importError([&] { getPropertyValue<IfcReal>(*length); }), L"Unexpected property type");
    // A property without a value has an error of its own, so it can be told from one of the wrong
    // type.
    EXPECT_EQ(importError([&] { getPropertyValue<IfcReal>(*empty); }), L"Invalid nominal value");
    EXPECT_EQ(importError([&] { getPropertyValue<IfcLabel>(*enumerated); }), L"Unexpected property type");
    EXPECT_EQ(importError([&] { getPropertyTexts(*real); }), L"Unexpected property type");
}

TEST(CommonAlgo, ReadsMarksAndQuantities)
{
    StepText file(
        "#1=IFCWALL('1',$,$,$,$,$,$,$);#2=IFCWALL('2',$,$,$,$,$,$,$);#3=IFCWALL('3',$,$,$,$,$,$,$);"
        "#10=IFCPROPERTYSINGLEVALUE('Mark',$,IFCLABEL('W-1'),$);"
        "#11=IFCPROPERTYSINGLEVALUE('Mark',$,IFCTEXT('W-2'),$);"
        "#12=IFCPROPERTYSINGLEVALUE('Mark',$,IFCIDENTIFIER('W-3'),$);"
        "#20=IFCPROPERTYSET('20',$,'Identity Data',$,(#10));#21=IFCPROPERTYSET('21',$,'Identity Data',$,(#11));"
        "#22=IFCPROPERTYSET('22',$,'Identity Data',$,(#12));"
        "#30=IFCRELDEFINESBYPROPERTIES('30',$,$,$,(#1),#20);#31=IFCRELDEFINESBYPROPERTIES('31',$,$,$,(#2),#21);"
        "#32=IFCRELDEFINESBYPROPERTIES('32',$,$,$,(#3),#22);"
        "#40=IFCQUANTITYLENGTH('Length',$,$,2.);#41=IFCQUANTITYAREA('Area',$,$,3.);"
        "#42=IFCQUANTITYVOLUME('Volume',$,$,0.5);#43=IFCELEMENTQUANTITY('43',$,$,$,$,(#40,#41,#42));"
        "#44=IFCRELDEFINESBYPROPERTIES('44',$,$,$,(#1),#43);",
        1000);
    // The walls don't refer to their property sets; the relations #30 to #32 and #44 refer to
    // both. Without this step nothing could be found from a wall.
    file.model.resolveInverseAttributes();
    EXPECT_EQ(importMark(file.get<IfcWall>(1)), L"W-1");
    EXPECT_EQ(importMark(file.get<IfcWall>(2)), L"W-2");
    // A label and a text are taken as a mark. An identifier is not, and gives an empty string
    // instead of an error.
    EXPECT_EQ(importMark(file.get<IfcWall>(3)), L"");

    const CIfcQuantitiesReader quantities(file.get<IfcWall>(1), file.factors);
    EXPECT_EQ(quantities.getLength(L"Length"), 2000);
    // The factor applies once per dimension: 3 * 1000^2 = 3e6 and 0.5 * 1000^3 = 5e8.
    EXPECT_EQ(quantities.getArea(L"Area"), 3e6);
    EXPECT_EQ(quantities.getVolume(L"Volume"), 5e8);
    EXPECT_EQ(quantities.getLength(L"length"), std::nullopt);
    // A quantity must match in name and in kind. The area is there, but asked for as a length it
    // counts as missing.
    EXPECT_EQ(quantities.getLength(L"Area"), std::nullopt);
}

TEST(CommonAlgo, FindsTheSolidThatCutsStartFrom)
{
    const StepText file("#1=IFCEXTRUDEDAREASOLID($,$,$,1.);#2=IFCHALFSPACESOLID($,.T.);"
                        "#3=IFCBOOLEANRESULT(.DIFFERENCE.,#1,#2);#4=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#3,#2);"
                        "#5=IFCBOOLEANRESULT(.DIFFERENCE.,#2,#1);#6=IFCBOOLEANRESULT(.UNION.,#6,#1);");
    // Follows the first operand down: #4 to #3 to #1.
    EXPECT_EQ(getFirstSweptAreaSolid(file.get<IfcBooleanResult>(4)), file.model.findEntity(1));
    // The first operand is a half space. The extrusion in second place is what gets subtracted, so
    // it doesn't count.
    EXPECT_EQ(getFirstSweptAreaSolid(file.get<IfcBooleanResult>(5)), nullptr);
    // #6 names itself as its first operand, so the search has to notice the circle and end with
    // null.
    EXPECT_EQ(getFirstSweptAreaSolid(file.get<IfcBooleanResult>(6)), nullptr);
}
