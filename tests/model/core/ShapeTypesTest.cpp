/*
 * Checks the lookup tables of shape classes, style kinds and default colours, and the packed key
 * that ties a shape class to a colour. The shape checks walk a hand-written list of rows and
 * collect codes, guids and attribute ids in sets, so a duplicate shows up as a failed insert. The
 * spot checks pin single rows to literal values, which catches swapped rows that uniqueness alone
 * would let through. The colour checks chain two lookups: a type guid gives a patch code, and a
 * key made from that code and a sub-code gives the colour.
 */
#include "model/core/ShapeTypes.h"
#include "model/core/DefaultColors.h"
#include "model/core/ItemPatches.h"
#include "model/core/StyleTypes.h"

#include <set>

using namespace aec;

// All rows of the table, read once.
static const std::vector<ShapeType>& allTypes()
{
    using namespace ShapeTypes;
    // The list is kept by hand: a class missing here is not checked at all, so a new class needs a
    // row here and a higher count in the first test. The function-local static is filled on the
    // first call, and later calls return the same vector.
    static const std::vector<ShapeType> types = {Level,
                                                 DummyHole,
                                                 Column,
                                                 RailingByObject,
                                                 Door,
                                                 Window,
                                                 Stairway,
                                                 Wall,
                                                 Railing,
                                                 Floor,
                                                 Opening,
                                                 Roof,
                                                 Room,
                                                 Axis,
                                                 Section,
                                                 Facade,
                                                 Ramp,
                                                 SheetLine,
                                                 EmbeddedView,
                                                 SheetHatch,
                                                 SheetText,
                                                 LinearDimension,
                                                 SheetElevationMark,
                                                 RadialDimension,
                                                 DiametralDimension,
                                                 AngularDimension,
                                                 SheetAxis,
                                                 SheetSection,
                                                 SheetMark,
                                                 EmbeddedShape,
                                                 IfcMeshShape,
                                                 SingleFooting,
                                                 WallFooting,
                                                 Rebar,
                                                 BuildingElementShape,
                                                 Beam,
                                                 SheetCallout,
                                                 Connection,
                                                 SectionProfileShape,
                                                 RegionShape,
                                                 LogicConstraintShape,
                                                 EmbeddedTabularShape,
                                                 AssemblyShape,
                                                 Line3D,
                                                 Hatch,
                                                 MepRoute,
                                                 RoutePoint,
                                                 PlumbingFixture,
                                                 MepEquipment2,
                                                 AirEquipment,
                                                 TextShape,
                                                 PipeAccessory,
                                                 Plate,
                                                 PipeComponent,
                                                 MepPipe,
                                                 AirDuct,
                                                 AirAccessory,
                                                 AirComponent,
                                                 LightFixture,
                                                 WiringAccessory,
                                                 DistributionBoard,
                                                 LineElectricalCircuit};
    return types;
}

TEST(ShapeTypes, EveryClassHasItsOwnCodeGuidAndAttributes)
{
    // The sets live across the whole loop, so each row is compared with all rows before it.
    std::set<TypeCode> codes;
    std::set<Guid> guids;
    std::set<eAttribute> attributes;
    for (const ShapeType& type : allTypes()) {
        // Adds the code of the current row to any failure message below, since the expectations
        // themselves do not tell which class broke.
        SCOPED_TRACE(type.code);
        EXPECT_TRUE(codes.insert(type.code).second);
        EXPECT_FALSE(isNilGuid(type.guid));
        // The list of a type holds its ancestors as well as itself: it starts at the common root
        // and must also contain the type's own code.
        EXPECT_EQ(*type.list.begin(), BaseTypes::AnyObject);
        EXPECT_TRUE(type.list.has(type.code));
        // Both kinds of railings are one to the host, their mark included.
        if (type.code == ShapeTypes::RailingByObject.code)
            continue;
        // UndefinedType is a shared placeholder, so rows that carry it are exempt from uniqueness;
        // any other guid may occur once.
        if (type.guid != ShapeTypes::UndefinedType) {
            EXPECT_TRUE(guids.insert(type.guid).second);
        }
        // All four roles go into one set. An attribute id therefore fails both when two classes
        // share it and when one class uses it in two roles, such as level and elevation.
        for (const eAttribute code :
             {type.attributes.level, type.attributes.elevation, type.attributes.mark, type.attributes.material}) {
            // None marks a role the class does not have and may repeat freely.
            if (code != eAttribute::None) {
                EXPECT_TRUE(attributes.insert(code).second) << int(code);
            }
        }
    }
    // Codes are inserted before the railing exception, so RailingByObject is counted too.
    EXPECT_EQ(codes.size(), 62u);
}

TEST(ShapeTypes, SpotValues)
{
    using namespace ShapeTypes;
    EXPECT_EQ(guidToString(Wall), "25b159cb-e436-4907-9439-e2a391ead019");
    EXPECT_EQ(guidToString(LineElectricalCircuit), "b9479865-7baa-49d0-9302-42caafda22c7");
    // The two railings share a guid but not a code, which is why the loop above leaves one of them
    // out of the guid and attribute checks.
    EXPECT_EQ(Railing.guid, RailingByObject.guid);
    EXPECT_TRUE(Wall.list.has(BaseTypes::LinearShape) && Wall.list.has(BaseTypes::BaselineBasedShape));
    // Membership covers a type's own line of ancestors, not other classes: a wall is a LinearShape
    // but no railing.
    EXPECT_FALSE(Wall.list.has(Railing.code));
    EXPECT_TRUE(Door.list.has(BaseTypes::Hole) && Window.list.has(BaseTypes::Hole));
    EXPECT_EQ(Wall.attributes.level, eAttribute::WallLevelId);
    EXPECT_EQ(Beam.attributes.elevation, eAttribute::BeamElevation);
    EXPECT_EQ(AirDuct.attributes.mark, eAttribute::AirDuctMark);
    EXPECT_EQ(Plate.attributes.material, eAttribute::PlateMaterial);
}

TEST(StyleTypes, EveryKindHasItsOwnGuid)
{
    std::set<Guid> guids;
    // The valid kinds are the numbers 0 to 29 without gaps. A new kind moves this limit, the
    // last-row check and the throwing value 30 below.
    for (int type = 0; type < 30; ++type)
        EXPECT_TRUE(guids.insert(getStyleTypeGuid(eStyleType(type))).second);
    // An empty Guid is the nil one, so no kind may map to it; even Undefined has an id of its own.
    EXPECT_FALSE(guids.contains({}));
    EXPECT_EQ(getStyleTypeGuid(eStyleType::Undefined), StyleTypes::UndefinedStyle);
    EXPECT_EQ(guidToString(getStyleTypeGuid(eStyleType(29))), "cb825bf3-15ae-4190-821c-8ad314951ada");
    EXPECT_THROW(getStyleTypeGuid(eStyleType(30)), std::runtime_error);
}

TEST(DefaultColors, FollowFromThePatch)
{
    // Each row names a class, a sub-code and the colour expected for them; the name is only
    // printed on failure.
    const struct
    {
        const char* name;
        Guid type;
        int subCode;
        std::uint32_t color;
    } cases[] = {
        {"building element", ShapeTypes::BuildingElementShape, 0, 0xFFBFBFBF},
        {"wall", ShapeTypes::Wall, 0, 0xFFFFF8CE},
        {"pane of a window", ShapeTypes::Window, 30, 0xFFDCE8FC},
        {"railing", ShapeTypes::Railing, 23, 0xFFBFBFBF},
        {"rebar", ShapeTypes::Rebar, 5, 0xFF4D6478},
        {"board", ShapeTypes::DistributionBoard, 0, 0xFFD3D3D3},
    };
    for (const auto& row : cases)
        EXPECT_EQ(getDefaultColor(ItemPatchKey(getItemPatchCodeByTypeGuid(row.type), 0, row.subCode)), row.color)
            << row.name;

    // Having a patch code does not imply having a colour: Level maps to 5, yet looking up the
    // colour of key 5 throws.
    EXPECT_EQ(getItemPatchCodeByTypeGuid(ShapeTypes::Level), 5);
    EXPECT_THROW(getDefaultColor(ItemPatchKey(5)), std::runtime_error);
    // A missing colour is reported by an exception, not replaced by a fallback, and a class
    // without a patch code, such as SheetMark, fails one step earlier.
    EXPECT_THROW(getDefaultColor(ItemPatchKey(11, 0, 28)), std::runtime_error);
    EXPECT_THROW(getItemPatchCodeByTypeGuid(ShapeTypes::SheetMark), std::runtime_error);
}

TEST(ItemPatchKey, PacksAndOrders)
{
    ItemPatchKey key(1, 2, 3, 0xABCD, 0x1234);
    // The upper bits are set after both halves, and the halves must come back unchanged. The value
    // is negative to show that its sign survives the packing.
    key.setUpperBits(-7);
    EXPECT_EQ(key.getFirstHalf(), 0xABCD);
    EXPECT_EQ(key.getSecondHalf(), 0x1234);
    EXPECT_EQ(key.getUpperBits(), -7);
    // The whole key keeps the leading codes 1 and 2 and drops sub-code 3 along with the rest.
    EXPECT_EQ(key.getWhole(true), ItemPatchKey(1, 2));
    // The flag selects one of two distinct whole forms: a key made whole with true does not count
    // as whole under false.
    EXPECT_TRUE(key.getWhole(false).isWhole(false) && key.getWhole(true).isWhole(true));
    EXPECT_FALSE(key.isWhole(true) || key.getWhole(true).isWhole(false));
    // The first code is compared before the others and as a signed number, so -1 sorts before 1
    // despite the larger codes behind it.
    EXPECT_LT(ItemPatchKey(-1, 9, 9), ItemPatchKey(1));
    // With the leading codes equal, sub-code 2 sorts before 3. The call returns a changed key and
    // leaves the original at 3.
    EXPECT_LT(key.withSubCode(2), key);
}
