/*
 * Holds the value with which each attribute of a new object starts, in one map keyed by the
 * attribute's code. The constructor writes the whole table; afterwards getDefaultValue,
 * getInitialValue and has read the same map, and setDefaultValue replaces a value or adds one. A
 * value set later therefore counts for all callers from then on, and the literals of the table are
 * no longer to be had from this object.
 */
#include "refhost/AttributeDefaults.h"

#include "model/core/ObjectIdentity.h"
#include "model/mep/SystemType.h"
#include "model/openings/HoleRepresentation.h"
#include "refhost/Floors.h"

namespace refhost {

using aec::eAttribute;

// Assigns the table in one go, grouped by class of object. An attribute without a row is one that
// has denies until setDefaultValue brings it in, so a new attribute needs its row here. Not all
// starting values are found in this table: the floor's thickness has no row among the floor's
// attributes and starts at 200 in CFlatShape, whereas the roof's thickness has one. Doors and
// windows have rows for their width and height, but under the names of form parameters.
AttributeDefaults::AttributeDefaults()
{
    // Stands in each row that holds the id of a level, so a new object names no level of the model
    // until someone sets one. It is unsigned, like the ids that the object provider takes, and the
    // constant's type goes into the row with it. Light fixtures, wiring accessories and
    // distribution boards have neither a level nor an elevation among their rows.
    constexpr unsigned noLevel = aec::ReservedItemId::ItemNoName;
    // Serves for styles, materials, reinforcement styles and the sandwiches of IFC meshes alike.
    // It is 1 and not 0, so a test for a missing style must not compare with zero. Alignments,
    // opening sides, forms and several placements also start at 1, but those rows write the number
    // out because it means something else there; a change of this constant must leave them alone.
    // The style of a rebar writes its 1 out too and would not follow such a change.
    constexpr int noStyle = 1;
    // The cast turns the enumerator into a plain number, which is what the rows hold. Equipment
    // for pipes and for air and plumbing fixtures take it as an int; light fixtures, wiring
    // accessories and distribution boards take it as unsigned, hence the casts in their rows. The
    // system type of a route point starts at a written 0 and does not use this constant, so a
    // change here does not reach it.
    constexpr int noSystem = int(aec::eSystemType::None);
    // Used for assemblies, equipment, plumbing and light fixtures, wiring accessories and
    // distribution boards. Their insert point offsets start at zero, so nothing shifts the body
    // away from that origin. Columns, beams and building elements start with placement 1 instead.
    // As with the system type, some rows need the number as int and others as unsigned.
    constexpr int ownOrigin = 9; // the body stands with its origin at the placement
    // The C++ type of a literal matters as much as its number: 0. is a double, 1 an int, 1u an
    // unsigned, false a bool and L"" a text. The same kind of attribute can differ between
    // classes, as the placement of a column is 1u and that of a beam 1, so the type of a new row
    // cannot be taken from a similar row of another class. The third and fourth form parameters of
    // doors and windows are filled although a rectangle needs only two, so a change of form finds
    // a number there. The host's own c_openingMark shares the map, so its code must differ from
    // all others here.
    m_values = {
        {eAttribute::LevelName, L"Level"},

        {eAttribute::WallHeight, 3000.},
        {eAttribute::WallThickness, 200.},
        {eAttribute::WallElevation, 0.},
        {eAttribute::WallAlignment, 1},
        {eAttribute::WallOffset, 0.},
        {eAttribute::WallLayerDirection, 1},
        {eAttribute::WallLevelId, noLevel},
        {eAttribute::WallMaterial, noStyle},
        {eAttribute::WallReinforcementStyleId, noStyle},
        {eAttribute::WallMark, L""},

        {eAttribute::ColumnStyleId, noStyle},
        {eAttribute::ColumnHeight, 3000.},
        {eAttribute::ColumnAngle, 0.},
        {eAttribute::ColumnElevation, 0.},
        {eAttribute::ColumnLevelId, noLevel},
        {eAttribute::ColumnInsertPointPlacement, 1u},
        {eAttribute::ColumnOffsetX, 0.},
        {eAttribute::ColumnOffsetY, 0.},
        {eAttribute::ColumnMaterial, noStyle},
        {eAttribute::ColumnReinforcementStyleId, noStyle},
        {eAttribute::ColumnMark, L""},

        {eAttribute::BeamStyleId, noStyle},
        {eAttribute::BeamElevation, 0.},
        {eAttribute::BeamInsertPointPlacement, 1},
        {eAttribute::BeamOffsetX, 0.},
        {eAttribute::BeamOffsetY, 0.},
        {eAttribute::BeamAngle, 0.},
        {eAttribute::BeamLevelId, noLevel},
        {eAttribute::BeamFirstEndKind, 1u},
        {eAttribute::BeamSecondEndKind, 1u},
        {eAttribute::BeamMaterial, noStyle},
        {eAttribute::BeamReinforcementStyleId, noStyle},
        {eAttribute::BeamMark, L""},

        {eAttribute::PlateStyleId, noStyle},
        {eAttribute::PlateThickness, 10.},
        {eAttribute::PlateElevation, 0.},
        {eAttribute::PlateOffsetX, 0.},
        {eAttribute::PlateOffsetY, 0.},
        {eAttribute::PlateBaselinePlacement, 1u},
        {eAttribute::PlateFirstAngle, 0.},
        {eAttribute::PlateSecondAngle, 0.},
        {eAttribute::PlateThirdAngle, 0.},
        {eAttribute::PlateLevelId, noLevel},
        {eAttribute::PlateMaterial, noStyle},
        {eAttribute::PlateMark, L""},

        {eAttribute::FloorElevation, 0.},
        {eAttribute::FloorLevelId, noLevel},
        {eAttribute::FloorMaterial, noStyle},
        {eAttribute::FloorMark, L""},
        {c_openingMark, L""},
        {eAttribute::RoofThickness, 200.},
        {eAttribute::RoofElevation, 0.},
        {eAttribute::RoofSlopeKind, 1},
        {eAttribute::RoofSlopeAngle, 30.},
        {eAttribute::RoofSlopeElevation, 0.},
        {eAttribute::RoofSlopeOverhang, 0.},
        {eAttribute::RoofLevelId, noLevel},
        {eAttribute::RoofMaterial, noStyle},
        {eAttribute::RoofMark, L""},

        {eAttribute::DoorForm, int(aecmath::ePrimitiveForm::Rectangle)},
        {eAttribute::DoorCuttingMode, unsigned(aec::eCuttingMode::Straight)},
        {eAttribute::DoorFirstFormParameter, 2100.}, // height
        {eAttribute::DoorSecondFormParameter, 900.}, // width
        {eAttribute::DoorThirdFormParameter, 300.},  // of arcs
        {eAttribute::DoorFourthFormParameter, 300.}, // of trapezes
        {eAttribute::DoorElevation, 0.},
        {eAttribute::DoorPlaceholderOffset, 0.},
        {eAttribute::DoorOpeningSide, 1},
        {eAttribute::DoorLevelId, noLevel},
        {eAttribute::DoorStyleId, noStyle},
        {eAttribute::DoorReinforcementStyleId, noStyle},
        {eAttribute::DoorMark, L""},
        {eAttribute::RoomNumber, L""},
        {eAttribute::RoomName, L""},
        {eAttribute::RoomPerimeter, 0.},
        {eAttribute::RoomArea, 0.},
        {eAttribute::RoomVolume, 0.},
        {eAttribute::RoomHeight, 3000.},
        {eAttribute::RoomElevation, 0.},
        {eAttribute::RoomLevelId, noLevel},

        {eAttribute::WindowForm, int(aecmath::ePrimitiveForm::Rectangle)},
        {eAttribute::WindowCuttingMode, unsigned(aec::eCuttingMode::Straight)},
        {eAttribute::WindowFirstFormParameter, 1500.},  // height
        {eAttribute::WindowSecondFormParameter, 1200.}, // width
        {eAttribute::WindowThirdFormParameter, 300.},   // of arcs
        {eAttribute::WindowFourthFormParameter, 300.},  // of trapezes
        {eAttribute::WindowElevation, 0.},
        {eAttribute::WindowPlaceholderOffset, 0.},
        {eAttribute::WindowFirstPlaceholderFlag, false},  // inner sill
        {eAttribute::WindowSecondPlaceholderFlag, false}, // outward sill
        {eAttribute::WindowOpeningSide, 1},
        {eAttribute::WindowLevelId, noLevel},
        {eAttribute::WindowStyleId, noStyle},
        {eAttribute::WindowReinforcementStyleId, noStyle},
        {eAttribute::WindowMark, L""},

        {eAttribute::SingleFootingForm, 1}, // a block
        {eAttribute::SingleFootingUpperWidth, 600.},
        {eAttribute::SingleFootingUpperDepth, 600.},
        {eAttribute::SingleFootingLowerWidth, 1200.},
        {eAttribute::SingleFootingLowerDepth, 1200.},
        {eAttribute::SingleFootingHeight, 500.},
        {eAttribute::SingleFootingAngle, 0.},
        {eAttribute::SingleFootingElevation, 0.},
        {eAttribute::SingleFootingLevelId, noLevel},
        {eAttribute::SingleFootingMaterial, noStyle},
        {eAttribute::SingleFootingReinforcementStyleId, noStyle},
        {eAttribute::SingleFootingMark, L""},

        {eAttribute::WallFootingForm, 1},
        {eAttribute::WallFootingHeight, 400.},
        {eAttribute::WallFootingUpperWidth, 400.},
        {eAttribute::WallFootingLowerWidth, 600.},
        {eAttribute::WallFootingElevation, 0.},
        {eAttribute::WallFootingAlignment, 1},
        {eAttribute::WallFootingOffset, 0.},
        {eAttribute::WallFootingLevelId, noLevel},
        {eAttribute::WallFootingMaterial, noStyle},
        {eAttribute::WallFootingReinforcementStyleId, noStyle},
        {eAttribute::WallFootingMark, L""},

        {eAttribute::AssemblyShapeAssemblyId, L""},
        {eAttribute::AssemblyShapeElevation, 0.},
        {eAttribute::AssemblyShapeLevelId, noLevel},
        {eAttribute::AssemblyShapeInsertPointPlacement, unsigned(ownOrigin)},
        {eAttribute::AssemblyShapeInsertPointX, 0.},
        {eAttribute::AssemblyShapeInsertPointY, 0.},
        {eAttribute::AssemblyShapeFirstAngle, 0.},
        {eAttribute::AssemblyShapeSecondAngle, 0.},
        {eAttribute::AssemblyShapeThirdAngle, 0.},
        {eAttribute::AssemblyShapeMark, L""},

        {eAttribute::BuildingElementShapeStyleId, noStyle},
        {eAttribute::BuildingElementShapeInsertPointPlacement, 1},
        {eAttribute::BuildingElementShapeInsertPointX, 0.},
        {eAttribute::BuildingElementShapeInsertPointY, 0.},
        {eAttribute::BuildingElementShapeFirstAngle, 0.},
        {eAttribute::BuildingElementShapeSecondAngle, 0.},
        {eAttribute::BuildingElementShapeThirdAngle, 0.},
        {eAttribute::BuildingElementShapeElevation, 0.},
        {eAttribute::BuildingElementShapeLevelId, noLevel},
        {eAttribute::BuildingElementShapeMark, L""},

        {eAttribute::RebarStyleId, 1},
        {eAttribute::RebarElevation, 0.},
        {eAttribute::RebarLevelId, noLevel},
        {eAttribute::RebarFirstOfPair, 0.},
        {eAttribute::RebarSecondOfPair, 0.},
        {eAttribute::RebarMark, L""},
        {eAttribute::PointConnectionReinforcementStyleId, noStyle},
        {eAttribute::CurveConnectionReinforcementStyleId, noStyle},
        {eAttribute::CurveConnectionLength, 500.},

        {eAttribute::IFCMeshShapeClassName, L""},
        {eAttribute::IFCMeshShapeName, L""},
        {eAttribute::IFCMeshShapeElevation, 0.},
        {eAttribute::IFCMeshShapeLevelId, noLevel},
        {eAttribute::IFCMeshShapeWallSandwich, noStyle},
        {eAttribute::IFCMeshShapeFloorSandwich, noStyle},
        {eAttribute::IFCMeshShapeRoofSandwich, noStyle},
        {eAttribute::IFCMeshShapeSandwich, noStyle},
        {eAttribute::IFCMeshShapeMark, L""},

        {eAttribute::MepRouteSystemStyleId, noStyle},
        {eAttribute::RoutePointName, L""},
        {eAttribute::RoutePointSystemType, 0},
        {eAttribute::RoutePointSystemTypeGroup, 0},
        {eAttribute::RoutePointElevation, 0.},
        {eAttribute::RoutePointLevelId, noLevel},
        {eAttribute::MepPipeStyleId, noStyle},
        {eAttribute::MepPipeMark, L""},
        {eAttribute::AirDuctStyleId, noStyle},
        {eAttribute::AirDuctRotation, 0.},
        {eAttribute::AirDuctMark, L""},
        {eAttribute::LineElectricalCircuitStyleId, noStyle},
        {eAttribute::LineElectricalCircuitMark, L""},
        {eAttribute::PipeAccessoryStyleId, noStyle},
        {eAttribute::PipeAccessoryRotation, 0.},
        {eAttribute::PipeAccessoryMark, L""},
        {eAttribute::AirAccessoryStyleId, noStyle},
        {eAttribute::AirAccessoryRotation, 0.},
        {eAttribute::AirAccessoryMark, L""},
        {eAttribute::PipeComponentStyleId, noStyle},
        {eAttribute::PipeComponentRotation, 0.},
        {eAttribute::PipeComponentMark, L""},
        {eAttribute::AirComponentStyleId, noStyle},
        {eAttribute::AirComponentRotation, 0.},
        {eAttribute::AirComponentMark, L""},

        {eAttribute::MepEquipmentStyleId, noStyle},
        {eAttribute::MepEquipmentSystemType, noSystem},
        {eAttribute::MepEquipmentInsertPointPlacement, ownOrigin},
        {eAttribute::MepEquipmentInsertPointX, 0.},
        {eAttribute::MepEquipmentInsertPointY, 0.},
        {eAttribute::MepEquipmentFirstAngle, 0.},
        {eAttribute::MepEquipmentSecondAngle, 0.},
        {eAttribute::MepEquipmentThirdAngle, 0.},
        {eAttribute::MepEquipmentElevation, 0.},
        {eAttribute::MepEquipmentLevelId, noLevel},
        {eAttribute::MepEquipmentMark, L""},

        {eAttribute::AirEquipmentStyleId, noStyle},
        {eAttribute::AirEquipmentSystemType, noSystem},
        {eAttribute::AirEquipmentInsertPointPlacement, ownOrigin},
        {eAttribute::AirEquipmentInsertPointX, 0.},
        {eAttribute::AirEquipmentInsertPointY, 0.},
        {eAttribute::AirEquipmentFirstAngle, 0.},
        {eAttribute::AirEquipmentSecondAngle, 0.},
        {eAttribute::AirEquipmentThirdAngle, 0.},
        {eAttribute::AirEquipmentElevation, 0.},
        {eAttribute::AirEquipmentLevelId, noLevel},
        {eAttribute::AirEquipmentMark, L""},

        {eAttribute::PlumbingFixtureStyleId, noStyle},
        {eAttribute::PlumbingFixtureSystemType, noSystem},
        {eAttribute::PlumbingFixtureInsertPointPlacement, ownOrigin},
        {eAttribute::PlumbingFixtureInsertPointX, 0.},
        {eAttribute::PlumbingFixtureInsertPointY, 0.},
        {eAttribute::PlumbingFixtureFirstAngle, 0.},
        {eAttribute::PlumbingFixtureSecondAngle, 0.},
        {eAttribute::PlumbingFixtureThirdAngle, 0.},
        {eAttribute::PlumbingFixtureElevation, 0.},
        {eAttribute::PlumbingFixtureLevelId, noLevel},
        {eAttribute::PlumbingFixtureMark, L""},

        {eAttribute::LightFixtureStyleId, noStyle},
        {eAttribute::LightFixtureSystemType, unsigned(noSystem)},
        {eAttribute::LightFixtureInsertPointPlacement, unsigned(ownOrigin)},
        {eAttribute::LightFixtureInsertPointX, 0.},
        {eAttribute::LightFixtureInsertPointY, 0.},
        {eAttribute::LightFixtureRotation, 0.},
        {eAttribute::LightFixtureMark, L""},

        {eAttribute::WiringAccessoryStyleId, noStyle},
        {eAttribute::WiringAccessorySystemType, unsigned(noSystem)},
        {eAttribute::WiringAccessoryInsertPointPlacement, unsigned(ownOrigin)},
        {eAttribute::WiringAccessoryInsertPointX, 0.},
        {eAttribute::WiringAccessoryInsertPointY, 0.},
        {eAttribute::WiringAccessoryRotation, 0.},
        {eAttribute::WiringAccessoryMark, L""},

        {eAttribute::DistributionBoardStyleId, noStyle},
        {eAttribute::DistributionBoardSystemType, unsigned(noSystem)},
        {eAttribute::DistributionBoardInsertPointPlacement, unsigned(ownOrigin)},
        {eAttribute::DistributionBoardInsertPointX, 0.},
        {eAttribute::DistributionBoardInsertPointY, 0.},
        {eAttribute::DistributionBoardRotation, 0.},
        {eAttribute::DistributionBoardMark, L""},
    };
}

// Gives what the map holds now, not what the constructor wrote: after setDefaultValue with 2700.
// for WallHeight the answer is 2700 and no longer 3000. getInitialValue comes through here as
// well, so the default and the initial value of an attribute cannot differ. The value is returned
// as a copy, and changing it leaves the map as it was; only setDefaultValue reaches the map.
aec::CValue AttributeDefaults::getDefaultValue(aec::CEnumAttribute attribute) const
{
    // The library's helper decides what comes back for an attribute without a row. A caller who
    // must tell a missing attribute from one whose value is an empty text or zero should ask has
    // first. Being const, this method cannot add a row by asking, as the index operator in
    // setDefaultValue does.
    return aec::getAttributeValueFromMap(m_values, attribute);
}

} // namespace refhost
