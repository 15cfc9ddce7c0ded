#include "model/core/ShapeTypes.h"

#include <set>

using namespace aec;

// All rows of the table, read once.
static const std::vector<ShapeType>& allTypes()
{
    using namespace ShapeTypes;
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
    std::set<TypeCode> codes;
    std::set<Guid> guids;
    std::set<eAttribute> attributes;
    for (const ShapeType& type : allTypes()) {
        SCOPED_TRACE(type.code);
        EXPECT_TRUE(codes.insert(type.code).second);
        EXPECT_FALSE(isNilGuid(type.guid));
        EXPECT_EQ(*type.list.begin(), BaseTypes::AnyObject);
        EXPECT_TRUE(type.list.has(type.code));
        // Both kinds of railings are one to the host, their mark included.
        if (type.code == ShapeTypes::RailingByObject.code)
            continue;
        if (type.guid != ShapeTypes::UndefinedType) {
            EXPECT_TRUE(guids.insert(type.guid).second);
        }
        for (const eAttribute code :
             {type.attributes.level, type.attributes.elevation, type.attributes.mark, type.attributes.material}) {
            if (code != eAttribute::None) {
                EXPECT_TRUE(attributes.insert(code).second) << int(code);
            }
        }
    }
    EXPECT_EQ(codes.size(), 62u);
}

TEST(ShapeTypes, SpotValues)
{
    using namespace ShapeTypes;
    EXPECT_EQ(guidToString(Wall), "25b159cb-e436-4907-9439-e2a391ead019");
    EXPECT_EQ(guidToString(LineElectricalCircuit), "b9479865-7baa-49d0-9302-42caafda22c7");
    EXPECT_EQ(Railing.guid, RailingByObject.guid);
    EXPECT_TRUE(Wall.list.has(BaseTypes::LinearShape) && Wall.list.has(BaseTypes::BaselineBasedShape));
    EXPECT_FALSE(Wall.list.has(Railing.code));
    EXPECT_TRUE(Door.list.has(BaseTypes::Hole) && Window.list.has(BaseTypes::Hole));
    EXPECT_EQ(Wall.attributes.level, eAttribute::WallLevelId);
    EXPECT_EQ(Beam.attributes.elevation, eAttribute::BeamElevation);
    EXPECT_EQ(AirDuct.attributes.mark, eAttribute::AirDuctMark);
    EXPECT_EQ(Plate.attributes.material, eAttribute::PlateMaterial);
}
