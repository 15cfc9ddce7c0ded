/*
 * Finds the patch code of an object by asking ever more general sources. Two casts pick out the
 * railings that follow another object, then an object that implements IItemPatchOwner answers for
 * itself, and for the rest a constant table leads from the type guid to the patch. The lookup by
 * guid can be called alone, but it knows nothing of the first two sources.
 */
#include "model/core/ItemPatches.h"

#include "base/Assertion.h"
#include "model/core/ModelObject.h"

namespace aec {

// The order decides where several answers would fit: an object that casts to 8 gets
// RailingByObject even if it also casts to 7, owns a patch or has a type guid with a row in the
// table.
std::int32_t getItemPatchCode(const IModelObject& object)
{
    // Railings that follow a stairway or a ramp are of one of two kinds.
    if (object.castTo(8))
        return ItemPatch::RailingByObject;
    if (object.castTo(7))
        return ItemPatch::SecondRailingByObject;
    // The owner's answer is returned as it is, without a look at the table, so its class needs no
    // row there.
    if (const auto* owner = dynamic_cast<const IItemPatchOwner*>(&object))
        return owner->getItemPatch();
    return getItemPatchCodeByTypeGuid(object.getTypeGuid());
}

// Never gives RailingByObject, SecondRailingByObject, PipeRoute, DuctRoute or CableRoute: these
// have no row, as the guid alone doesn't tell them. Use getItemPatchCode where an object is at
// hand.
std::int32_t getItemPatchCodeByTypeGuid(const Guid& typeGuid)
{
    // A new class with a fixed patch needs a row here, or both functions end in the failure below
    // for it.
    static constexpr struct
    {
        Guid typeGuid;
        std::int32_t patch;
    } patches[] = {
        {ShapeTypes::Level, ItemPatch::Level},
        {ShapeTypes::Wall, ItemPatch::Wall},
        {ShapeTypes::Column, ItemPatch::Column},
        {ShapeTypes::Beam, ItemPatch::Beam},
        {ShapeTypes::Floor, ItemPatch::Floor},
        {ShapeTypes::Opening, ItemPatch::Opening},
        {ShapeTypes::Roof, ItemPatch::Roof},
        {ShapeTypes::Ramp, ItemPatch::Ramp},
        {ShapeTypes::Stairway, ItemPatch::Stairway},
        {ShapeTypes::Door, ItemPatch::Door},
        {ShapeTypes::Window, ItemPatch::Window},
        {ShapeTypes::Railing, ItemPatch::Railing},
        {ShapeTypes::SingleFooting, ItemPatch::SingleFooting},
        {ShapeTypes::WallFooting, ItemPatch::WallFooting},
        {ShapeTypes::Room, ItemPatch::Room},
        {ShapeTypes::RoutePoint, ItemPatch::RoutePoint},
        {ShapeTypes::PlumbingFixture, ItemPatch::PlumbingFixture},
        {ShapeTypes::AssemblyShape, ItemPatch::AssemblyShape},
        {ShapeTypes::BuildingElementShape, ItemPatch::BuildingElementShape},
        {ShapeTypes::Axis, ItemPatch::Axis},
        {ShapeTypes::Section, ItemPatch::Section},
        {ShapeTypes::Facade, ItemPatch::Facade},
        {ShapeTypes::Rebar, ItemPatch::Rebar},
        {ShapeTypes::Connection, ItemPatch::Connection},
        {ShapeTypes::LinearDimension, ItemPatch::LinearDimension},
        {ShapeTypes::RadialDimension, ItemPatch::RadialDimension},
        {ShapeTypes::DiametralDimension, ItemPatch::DiametralDimension},
        {ShapeTypes::AngularDimension, ItemPatch::AngularDimension},
        {ShapeTypes::Line3D, ItemPatch::Line3D},
        {ShapeTypes::Hatch, ItemPatch::Hatch},
        {ShapeTypes::MepEquipment2, ItemPatch::MepEquipment2},
        {ShapeTypes::AirEquipment, ItemPatch::AirEquipment},
        {ShapeTypes::TextShape, ItemPatch::TextShape},
        {ShapeTypes::MepPipe, ItemPatch::MepPipe},
        {ShapeTypes::AirDuct, ItemPatch::AirDuct},
        {ShapeTypes::PipeAccessory, ItemPatch::PipeAccessory},
        {ShapeTypes::AirAccessory, ItemPatch::AirAccessory},
        {ShapeTypes::Plate, ItemPatch::Plate},
        {ShapeTypes::PipeComponent, ItemPatch::PipeComponent},
        {ShapeTypes::AirComponent, ItemPatch::AirComponent},
        {ShapeTypes::LogicConstraintShape, ItemPatch::LogicConstraintShape},
        {ShapeTypes::RegionShape, ItemPatch::RegionShape},
        {ShapeTypes::SectionProfileShape, ItemPatch::SectionProfileShape},
        {ShapeTypes::LineElectricalCircuit, ItemPatch::LineElectricalCircuit},
        {ShapeTypes::LightFixture, ItemPatch::LightFixture},
        {ShapeTypes::WiringAccessory, ItemPatch::WiringAccessory},
        {ShapeTypes::DistributionBoard, ItemPatch::DistributionBoard},
    };
    // The first row with the guid decides, so a second row for the same guid would have no effect.
    // ShapeTypes::Wall passes the row of Level and gives 12.
    for (const auto& row : patches)
        if (row.typeGuid == typeGuid)
            return row.patch;
    AEC_FAIL("Should be implemented.");
}

} // namespace aec
