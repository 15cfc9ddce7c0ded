#include "model/core/ItemPatches.h"

#include "base/Assertion.h"
#include "model/core/ModelObject.h"

namespace aec {

std::int32_t getItemPatchCode(const IModelObject& object)
{
    if (object.castTo(8))
        return 68;
    if (object.castTo(7))
        return 69;
    if (const auto* owner = dynamic_cast<const IItemPatchOwner*>(&object))
        return owner->getItemPatch();
    return getItemPatchCodeByTypeGuid(object.getTypeGuid());
}

std::int32_t getItemPatchCodeByTypeGuid(const Guid& typeGuid)
{
    static constexpr struct
    {
        Guid typeGuid;
        std::int32_t patch;
    } patches[] = {
        {ShapeTypes::Level, 5},
        {ShapeTypes::Wall, 12},
        {ShapeTypes::Column, 8},
        {ShapeTypes::Beam, 9},
        {ShapeTypes::Floor, 6},
        {ShapeTypes::Opening, 7},
        {ShapeTypes::Roof, 19},
        {ShapeTypes::Ramp, 21},
        {ShapeTypes::Stairway, 13},
        {ShapeTypes::Door, 10},
        {ShapeTypes::Window, 11},
        {ShapeTypes::Railing, 17},
        {ShapeTypes::SingleFooting, 24},
        {ShapeTypes::WallFooting, 25},
        {ShapeTypes::Room, 20},
        {ShapeTypes::RoutePoint, 56},
        {ShapeTypes::PlumbingFixture, 57},
        {ShapeTypes::AssemblyShape, 58},
        {ShapeTypes::BuildingElementShape, 22},
        {ShapeTypes::Axis, 16},
        {ShapeTypes::Section, 14},
        {ShapeTypes::Facade, 15},
        {ShapeTypes::Rebar, 26},
        {ShapeTypes::Connection, 49},
        {ShapeTypes::LinearDimension, 36},
        {ShapeTypes::RadialDimension, 38},
        {ShapeTypes::DiametralDimension, 39},
        {ShapeTypes::AngularDimension, 40},
        {ShapeTypes::Line3D, 59},
        {ShapeTypes::Hatch, 60},
        {ShapeTypes::MepEquipment2, 51},
        {ShapeTypes::AirEquipment, 52},
        {ShapeTypes::TextShape, 61},
        {ShapeTypes::MepPipe, 64},
        {ShapeTypes::AirDuct, 73},
        {ShapeTypes::PipeAccessory, 65},
        {ShapeTypes::AirAccessory, 74},
        {ShapeTypes::Plate, 67},
        {ShapeTypes::PipeComponent, 66},
        {ShapeTypes::AirComponent, 75},
        {ShapeTypes::LogicConstraintShape, 44},
        {ShapeTypes::RegionShape, 34},
        {ShapeTypes::SectionProfileShape, 43},
        {ShapeTypes::LineElectricalCircuit, 76},
        {ShapeTypes::LightFixture, 77},
        {ShapeTypes::WiringAccessory, 78},
        {ShapeTypes::DistributionBoard, 79},
    };
    for (const auto& row : patches)
        if (row.typeGuid == typeGuid)
            return row.patch;
    AEC_FAIL("Should be implemented.");
}

} // namespace aec
