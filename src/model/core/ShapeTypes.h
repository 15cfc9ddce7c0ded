/*
 * Describes classes of model objects by compile-time rows: a number, the chain of bases, a type
 * GUID and the codes of common attributes. The list of a BaseType is that of its own base plus its
 * code, and a ShapeType copies such a list and puts its own code at the end. A search or cast then
 * only has to look for a number in the list. Because lists are copied during initialization, a
 * base has to be declared before whatever derives from it. CShapeClass takes a row by reference as
 * a template argument, which works because the rows are inline constants with one address
 * throughout the program.
 */
#pragma once

#include "base/Guid.h"
#include "hostapi/StyleType.h"
#include "model/core/AttributeCodes.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace aec {

// A number for every class of model objects; 0 stands for any model object.
using TypeCode = std::uint64_t;

// The codes of a class: 0, those of its bases, its own. Searches and casts go by this list.
class TypeList
{
public:
    // The unused places stay 0, which is also the code of any model object, so the size and not a
    // zero marks the end.
    constexpr explicit TypeList(TypeCode code) : m_codes{code}, m_size(1) {}
    // Appends to a copy, so the order runs from the most general class to the class itself: a wall
    // gets 0, 97, 2, 11, 14, 15.
    constexpr TypeList(const TypeList& bases, TypeCode code) : TypeList(bases)
    {
        m_codes[m_size++] = code; // a constant with too many codes doesn't compile
    }

    constexpr const TypeCode* begin() const { return m_codes.data(); }
    constexpr const TypeCode* end() const { return m_codes.data() + m_size; }
    constexpr std::size_t size() const { return m_size; }
    // True for the class itself as well as for its bases. For a wall has(14) and has(15) are true,
    // but has(12), the area shapes, is false.
    constexpr bool has(TypeCode code) const { return std::find(begin(), end(), code) != end(); }

private:
    // The longest chains below, such as that of a wall, take 6 of the 8 places, so two more levels
    // fit before this number has to grow.
    std::array<TypeCode, 8> m_codes{};
    std::size_t m_size;
};

// An abstract class of model objects.
struct BaseType
{
    TypeCode code;
    TypeList list;

    // For a root: the list holds nothing but its own code. AnyObject is made this way, and the
    // other bases get its 0 through the second constructor.
    constexpr explicit BaseType(TypeCode typeCode) : code(typeCode), list(typeCode) {}
    constexpr BaseType(TypeCode typeCode, const BaseType& base) : code(typeCode), list(base.list, typeCode) {}
    // Lets a base stand where a plain code is wanted, as in the c_typeCode of an abstract class.
    constexpr operator TypeCode() const { return code; }
};

// The attribute that holds the id of an object's style.
struct StyleAttribute
{
    eStyleType type = eStyleType::Undefined;
    eAttribute attribute = eAttribute::None;
};

// The attributes that nearly every class has, each under a code of its own.
struct CommonAttributes
{
    // The order of these fields matters, since many rows fill them by position. Level, elevation
    // and mark have the same type, so swapping them would compile and mix up the codes.
    eAttribute level = eAttribute::None; // repeats the level id
    eAttribute elevation = eAttribute::None;
    eAttribute mark = eAttribute::None;
    StyleAttribute style{};                 // of the styles that are made for this class
    eAttribute material = eAttribute::None; // id of the layered material
    eAttribute reinforcement = eAttribute::None;
    StyleAttribute secondStyle{}; // of classes that use two kinds of styles

    // All styles of the class. The attribute is None for those that it doesn't have.
    constexpr std::array<StyleAttribute, 4> getStyles() const
    {
        // The first two pairs name their kind even when the class lacks the attribute, so test the
        // attribute and not the type. A door gives eSandwiches with None, eReinforcementStyle with
        // DoorReinforcementStyleId, its door style, and last a pair of Undefined and None.
        return {{{eStyleType::eSandwiches, material},
                 {eStyleType::eReinforcementStyle, reinforcement},
                 style,
                 secondStyle}};
    }
};

// What tells a class of model objects from the others. Goes wherever its type GUID is asked for.
struct ShapeType
{
    TypeCode code;
    TypeList list;
    // Not a unique key: Railing and RailingByObject share one, and several rows have
    // UndefinedType. The code is what tells such classes apart.
    Guid guid;
    CommonAttributes attributes;

    constexpr ShapeType(TypeCode typeCode, const BaseType& base, const Guid& typeGuid, CommonAttributes common = {})
        : code(typeCode), list(base.list, typeCode), guid(typeGuid), attributes(common)
    {}
    constexpr ShapeType(TypeCode typeCode, const BaseType& base, const char* typeGuid, CommonAttributes common = {})
        : ShapeType(typeCode, base, guidFromString(typeGuid), common)
    {}
    // The reference points into the row and is valid as long as the row is; those below last for
    // the whole program.
    constexpr operator const Guid&() const { return guid; }
};

namespace BaseTypes {
// Bases and concrete classes draw from one series of codes, so a new number has to be free in
// both; a duplicate would make has() answer true for a foreign class. The numbers give no order of
// rank: LevelBasedShape is 2 but derives from PlacementBasedShape, which is 97.
inline constexpr BaseType AnyObject{0};
inline constexpr BaseType WorkplaneShape{21, AnyObject};
inline constexpr BaseType FlowSegment{78, AnyObject};
inline constexpr BaseType RouteBasedShape{81, AnyObject};
inline constexpr BaseType Accessory{93, RouteBasedShape};
inline constexpr BaseType FlowComponent{96, RouteBasedShape};
inline constexpr BaseType PlacementBasedShape{97, AnyObject};
inline constexpr BaseType LevelBasedShape{2, PlacementBasedShape};
inline constexpr BaseType Hole{3, LevelBasedShape};            // doors and windows
inline constexpr BaseType AttachedRailing{8, LevelBasedShape}; // of a stair or ramp, as hosts know it
inline constexpr BaseType BaselineBasedShape{11, LevelBasedShape};
inline constexpr BaseType AreaShape{12, BaselineBasedShape};
inline constexpr BaseType LinearShape{14, BaselineBasedShape};
inline constexpr BaseType Curve3DBasedShape{46, LevelBasedShape};
inline constexpr BaseType Dimension{85, LevelBasedShape}; // those that measure a line
} // namespace BaseTypes

// A row for each class: code, base, type GUID, and the attributes for level, elevation, mark, style, material and
// reinforcement.
// Floor, Opening and Hatch are classes of the host.
namespace ShapeTypes {

using namespace BaseTypes;
using enum eAttribute;
using enum eStyleType;

// The type GUID of the classes that hosts don't tell apart.
inline constexpr Guid UndefinedType = guidFromString("4267C8F9-5155-4F43-868F-2FF20D126977");

// clang-format off
inline constexpr ShapeType Level{1, AnyObject, "56D25FE6-E5A8-4FD5-A4B3-95707E577406"};
// Not under Hole: the list is 0, 97, 2, 4, so a search for holes passes it by.
inline constexpr ShapeType DummyHole{4, LevelBasedShape, UndefinedType};
inline constexpr ShapeType Column{5, LevelBasedShape, "6442F45C-2C3C-4B73-94A2-4BC2327A9E13",
    {ColumnLevelId, ColumnElevation, ColumnMark, {eColumnStyle, ColumnStyleId}, ColumnMaterial,
     ColumnReinforcementStyleId}};
// Derives from AttachedRailing, so a search for linear shapes finds Railing but not this class.
// Level and elevation stay None, although the list contains LevelBasedShape.
inline constexpr ShapeType RailingByObject{6, AttachedRailing, "B08BB92D-4D03-4578-99AB-A94786E7E252",
    {.mark = RailingMark}};
// None keeps the place of the material, so that the reinforcement code falls into the sixth.
inline constexpr ShapeType Door{9, Hole, "A69AA734-C596-4A16-BCFE-D6BCE046FC8A",
    {DoorLevelId, DoorElevation, DoorMark, {eDoorStyle, DoorStyleId}, None, DoorReinforcementStyleId}};
inline constexpr ShapeType Window{10, Hole, "2054CCFA-0967-48A2-A34F-64462BC31A6C",
    {WindowLevelId, WindowElevation, WindowMark, {eWindowStyle, WindowStyleId}, None, WindowReinforcementStyleId}};
// The empty braces keep the place of the style, which stays Undefined with the attribute None.
inline constexpr ShapeType Stairway{13, BaselineBasedShape, "F633B82B-3D78-4B62-970C-0D3B1EB961A1",
    {StairwayLevelId, StairwayElevation, StairwayMark, {}, StairwayMaterial}};
inline constexpr ShapeType Wall{15, LinearShape, "25B159CB-E436-4907-9439-E2A391EAD019",
    {WallLevelId, WallElevation, WallMark, {}, WallMaterial, WallReinforcementStyleId}};
inline constexpr ShapeType Railing{16, LinearShape, "B08BB92D-4D03-4578-99AB-A94786E7E252",
    {RailingLevelId, RailingElevation, RailingMark}};
inline constexpr ShapeType Floor{17, AreaShape, "3AD143A0-8E81-428A-9BA6-DF6A6985BF5B",
    {FloorLevelId, FloorElevation, FloorMark, {}, FloorMaterial}};
// No attributes are given, so all codes are None and none of the pairs from getStyles can be used.
inline constexpr ShapeType Opening{18, AreaShape, "35BC427A-4733-4317-AA48-74B916151CB8"};
inline constexpr ShapeType Roof{19, AreaShape, "41668350-D266-4BF8-AD99-A9CB87E20725",
    {RoofLevelId, RoofElevation, RoofMark, {}, RoofMaterial}};
inline constexpr ShapeType Room{20, AreaShape, "4A83D127-0EFD-44D6-8D81-FF35BE6DC3FC",
    {RoomLevelId, RoomElevation}};
inline constexpr ShapeType Axis{22, WorkplaneShape, "6D4D29F6-0461-4DF0-86F7-898C0BB96D7B"};
inline constexpr ShapeType Section{23, WorkplaneShape, "090589B4-90A5-4279-8FF3-46954743A7BE"};
inline constexpr ShapeType Facade{24, WorkplaneShape, "93BBB137-0514-4F6E-B7A5-38F7CBEC63AD"};
inline constexpr ShapeType Ramp{25, BaselineBasedShape, "1549D2A6-04DD-41D8-8110-737F16D9FF7E",
    {RampLevelId, RampElevation, RampMark, {}, RampMaterial}};
inline constexpr ShapeType SheetLine{27, AnyObject, "681CABAF-4469-438E-83D7-1EFD664EDA6B"};
inline constexpr ShapeType EmbeddedView{28, AnyObject, "4A09414C-9003-4FAA-9CBA-ED84D0DF511C",
    {.style = {eEmbeddedShapeStyle, EmbeddedViewStyleId}}};
inline constexpr ShapeType SheetHatch{29, AnyObject, "4E3B2178-EE5B-4943-AEB7-644A27298006"};
inline constexpr ShapeType SheetText{30, AnyObject, "688CCE66-411F-44A2-A5CC-149BDDE3169C"};
// DimensionTextStyleId serves the linear, radial, diametral and angular dimensions, so the
// attribute alone doesn't tell which class an object has.
inline constexpr ShapeType LinearDimension{31, Dimension, "DC82CA1A-A0C3-4A1A-AEFB-A7D720DD3A09",
    {.style = {eTextStyle, DimensionTextStyleId}}};
inline constexpr ShapeType SheetElevationMark{32, Dimension, UndefinedType,
    {.style = {eTextStyle, SheetElevationMarkTextStyleId}}};
inline constexpr ShapeType RadialDimension{33, Dimension, "377C2FDA-9411-43AC-A6C6-0E3B520BE721",
    {.style = {eTextStyle, DimensionTextStyleId}}};
inline constexpr ShapeType DiametralDimension{34, Dimension, "2AABE3A4-A29E-4534-A9F5-0F070FEE240C",
    {.style = {eTextStyle, DimensionTextStyleId}}};
// Directly under LevelBasedShape, so has(85) is false here but true for linear, radial and
// diametral dimensions.
inline constexpr ShapeType AngularDimension{35, LevelBasedShape, "96788994-B7FC-41D7-8A99-D674543E9237",
    {.style = {eTextStyle, DimensionTextStyleId}}};
inline constexpr ShapeType SheetAxis{36, AnyObject, "71892CE3-A114-4857-B477-828500656549",
    {.style = {eTextStyle, SheetAxisTextStyleId}}};
inline constexpr ShapeType SheetSection{37, AnyObject, UndefinedType,
    {.style = {eTextStyle, SheetSectionTextStyleId}}};
// Fills both places for styles: getStyles gives the text style third and the mark style fourth.
inline constexpr ShapeType SheetMark{38, AnyObject, UndefinedType,
    {.style = {eTextStyle, SheetMarkTextStyleId}, .secondStyle = {eMarkStyle, SheetMarkStyleId}}};
// Has the same kind of style as EmbeddedView, but keeps its id under another attribute.
inline constexpr ShapeType EmbeddedShape{40, AnyObject, "B58F3284-8626-47CD-942C-605AD68236F0",
    {.style = {eEmbeddedShapeStyle, EmbeddedShapeStyleId}}};
inline constexpr ShapeType IfcMeshShape{43, LevelBasedShape, UndefinedType,
    {IFCMeshShapeLevelId, IFCMeshShapeElevation, IFCMeshShapeMark}};
inline constexpr ShapeType SingleFooting{44, LevelBasedShape, "9A1A673A-1464-4A34-B891-A5B980CC7D81",
    {SingleFootingLevelId, SingleFootingElevation, SingleFootingMark, {}, SingleFootingMaterial,
     SingleFootingReinforcementStyleId}};
inline constexpr ShapeType WallFooting{45, LinearShape, "0E8A3447-D7E8-4C5A-B2B9-74016714D42C",
    {WallFootingLevelId, WallFootingElevation, WallFootingMark, {}, WallFootingMaterial,
     WallFootingReinforcementStyleId}};
// The unit style stands in the place of the class's own style, so getStyles gives it third, while
// the pair for eReinforcementStyle has None.
inline constexpr ShapeType Rebar{47, Curve3DBasedShape, "52A36ED9-4555-43DA-AA7E-76059B8201C1",
    {RebarLevelId, RebarElevation, RebarMark, {eReinforcementUnitStyle, RebarStyleId}}};
inline constexpr ShapeType BuildingElementShape{48, LevelBasedShape, "FEC64235-265E-4CCC-9F1D-B519411A2757",
    {BuildingElementShapeLevelId, BuildingElementShapeElevation, BuildingElementShapeMark,
     {eBuildingElementStyle, BuildingElementShapeStyleId}}};
// Not a linear shape, unlike walls, wall footings and railings: the list is 0, 97, 2, 50.
inline constexpr ShapeType Beam{50, LevelBasedShape, "8BF48383-393C-4ED7-8F77-AB576E31A7FA",
    {BeamLevelId, BeamElevation, BeamMark, {eBeamStyle, BeamStyleId}, BeamMaterial, BeamReinforcementStyleId}};
inline constexpr ShapeType SheetCallout{51, AnyObject, UndefinedType,
    {.style = {eTextStyle, SheetCalloutTextStyleId}}};
inline constexpr ShapeType Connection{52, AnyObject, "A7CACAA3-6F8C-4EE0-9FF1-049F95BD0E6C"};
inline constexpr ShapeType SectionProfileShape{53, AnyObject, "3AEB80BE-9B59-4124-9F8D-CE8D40AF9CD0"};
inline constexpr ShapeType RegionShape{55, AnyObject, "975D3BAB-988E-460E-B395-A782A2482994"};
inline constexpr ShapeType LogicConstraintShape{58, AnyObject, "0F580B64-6B18-4B87-831F-F96EA205DC5D"};
inline constexpr ShapeType EmbeddedTabularShape{62, AnyObject, UndefinedType};
inline constexpr ShapeType AssemblyShape{65, LevelBasedShape, "5571AC48-9FAC-11E7-ABC4-CEC278B6B50A",
    {AssemblyShapeLevelId, AssemblyShapeElevation, AssemblyShapeMark}};
inline constexpr ShapeType Line3D{69, LevelBasedShape, "D453A350-85A7-4608-B829-D9C5DB1BB0F1",
    {Line3DLevelId, Line3DElevation}};
// This GUID differs from that of Line3D in the last four digits only.
inline constexpr ShapeType Hatch{70, LevelBasedShape, "D453A350-85A7-4608-B829-D9C5DB1B5555"};
inline constexpr ShapeType MepRoute{72, AnyObject, "A796EBE4-B1F8-47B5-AEE8-84EAA61E7422",
    {.style = {eMepSystemStyle, MepRouteSystemStyleId}}};
inline constexpr ShapeType RoutePoint{73, LevelBasedShape, "D032B7D6-6A3F-4113-8EB1-8553CAAFB1A5",
    {RoutePointLevelId, RoutePointElevation}};
inline constexpr ShapeType PlumbingFixture{74, LevelBasedShape, "746F6C45-D77D-416A-8FC4-A3DC6DCC2091",
    {PlumbingFixtureLevelId, PlumbingFixtureElevation, PlumbingFixtureMark,
     {ePlumbingFixtureStyle, PlumbingFixtureStyleId}}};
inline constexpr ShapeType MepEquipment2{75, LevelBasedShape, "E08677C1-DFAA-4875-B9AF-34C65624D1B9",
    {MepEquipmentLevelId, MepEquipmentElevation, MepEquipmentMark, {eMepEquipmentStyle, MepEquipmentStyleId}}};
inline constexpr ShapeType AirEquipment{76, LevelBasedShape, "8DB08978-61BE-4675-9E1D-82E69C676D6C",
    {AirEquipmentLevelId, AirEquipmentElevation, AirEquipmentMark, {eAirEquipmentStyle, AirEquipmentStyleId}}};
inline constexpr ShapeType TextShape{77, LevelBasedShape, "FF6B1972-A8A5-4530-B7C2-E8171DA97063",
    {TextShapeLevelId, TextShapeElevation}};
// The list is 0, 81, 93, 79. It has no LevelBasedShape, and level and elevation stay None.
inline constexpr ShapeType PipeAccessory{79, Accessory, "1AE7E052-44B8-404B-880B-1B5EAC538B5A",
    {.mark = PipeAccessoryMark, .style = {ePipeAccessoryStyle, PipeAccessoryStyleId}}};
inline constexpr ShapeType Plate{82, LevelBasedShape, "8120F039-1078-47FA-8EB7-3FE95665B0A7",
    {PlateLevelId, PlateElevation, PlateMark, {ePlateStyle, PlateStyleId}, PlateMaterial}};
inline constexpr ShapeType PipeComponent{83, FlowComponent, "B3CFD604-5AFE-41BE-87E0-6F35F0A3B49B",
    {.mark = PipeComponentMark, .style = {ePipeComponentStyle, PipeComponentStyleId}}};
// Shares FlowSegment with ducts and electrical circuits, so has(78) finds all three.
inline constexpr ShapeType MepPipe{84, FlowSegment, "4A5A1437-E99F-49E6-BF8E-C48AD6D5EF91",
    {.mark = MepPipeMark, .style = {eMepPipeStyle, MepPipeStyleId}}};
inline constexpr ShapeType AirDuct{92, FlowSegment, "CFC4DAF5-8A73-4510-9B2D-20444772DD31",
    {.mark = AirDuctMark, .style = {eAirDuctStyle, AirDuctStyleId}}};
inline constexpr ShapeType AirAccessory{94, Accessory, "3336DE2D-F0D8-45AA-9D76-0CF8E4BD5626",
    {.mark = AirAccessoryMark, .style = {eAirAccessoryStyle, AirAccessoryStyleId}}};
inline constexpr ShapeType AirComponent{95, FlowComponent, "45725794-AB21-4835-8167-0FEE3038534E",
    {.mark = AirComponentMark, .style = {eAirComponentStyle, AirComponentStyleId}}};
// Has a placement but isn't level-based: the list is 0, 97, 98, so has(97) is true and has(2)
// false.
inline constexpr ShapeType LightFixture{98, PlacementBasedShape, "FE7CFFD1-00E0-4FE7-8901-9AD7D6B137D2",
    {.mark = LightFixtureMark, .style = {eLightFixtureStyle, LightFixtureStyleId}}};
inline constexpr ShapeType WiringAccessory{99, PlacementBasedShape, "32E24484-81EC-410C-BDC1-E274C0FF9F02",
    {.mark = WiringAccessoryMark, .style = {eWiringAccessoryStyle, WiringAccessoryStyleId}}};
inline constexpr ShapeType DistributionBoard{100, PlacementBasedShape, "94660B6D-EC98-4041-88F3-EDEC169447A5",
    {.mark = DistributionBoardMark, .style = {eDistributionBoardStyle, DistributionBoardStyleId}}};
inline constexpr ShapeType LineElectricalCircuit{101, FlowSegment, "B9479865-7BAA-49D0-9302-42CAAFDA22C7",
    {.mark = LineElectricalCircuitMark, .style = {eLineElectricalCircuitStyle, LineElectricalCircuitStyleId}}};
// clang-format on

} // namespace ShapeTypes

} // namespace aec
