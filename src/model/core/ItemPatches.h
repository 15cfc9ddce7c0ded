#pragma once

#include "base/Guid.h"

#include <compare>
#include <cstdint>

// Item patches group model objects for display and colour: levels, walls, columns, each kind of MEP objects.
namespace aec {

class IModelObject;

// The patches that have a name here: those of the library's classes. Hosts know more.
namespace ItemPatch {
enum : std::int32_t
{
    Level = 5,
    Floor = 6,
    Opening = 7,
    Column = 8,
    Beam = 9,
    Door = 10,
    Window = 11,
    Wall = 12,
    Stairway = 13,
    Section = 14,
    Facade = 15,
    Axis = 16,
    Railing = 17,
    Roof = 19,
    Room = 20,
    Ramp = 21,
    BuildingElementShape = 22,
    SingleFooting = 24,
    WallFooting = 25,
    Rebar = 26,
    RegionShape = 34,
    LinearDimension = 36,
    RadialDimension = 38,
    DiametralDimension = 39,
    AngularDimension = 40,
    SectionProfileShape = 43,
    LogicConstraintShape = 44,
    Connection = 49,
    MepEquipment2 = 51,
    AirEquipment = 52,
    RoutePoint = 56,
    PlumbingFixture = 57,
    AssemblyShape = 58,
    Line3D = 59,
    Hatch = 60,
    TextShape = 61,
    MepPipe = 64,
    PipeAccessory = 65,
    PipeComponent = 66,
    Plate = 67,
    RailingByObject = 68,
    SecondRailingByObject = 69,
    PipeRoute = 70,
    DuctRoute = 71,
    CableRoute = 72,
    AirDuct = 73,
    AirAccessory = 74,
    AirComponent = 75,
    LineElectricalCircuit = 76,
    LightFixture = 77,
    WiringAccessory = 78,
    DistributionBoard = 79,
};
} // namespace ItemPatch

struct ItemPatchKey
{
    std::int32_t itemPatch = 0;
    std::int32_t secondCode = 0;
    std::int32_t subCode = 0; // a part of the patch, such as the leaf of a door
    std::int64_t packedPair = 0;

    constexpr explicit ItemPatchKey(std::int32_t patch, std::int32_t second = 0, std::int32_t sub = 0,
                                    std::int64_t packed = 0)
        : itemPatch(patch), secondCode(second), subCode(sub), packedPair(packed)
    {}
    constexpr ItemPatchKey(std::int32_t patch, std::int32_t second, std::int32_t sub, std::uint16_t firstHalf,
                           std::uint16_t secondHalf)
        : ItemPatchKey(patch, second, sub, std::int64_t(firstHalf) << 16 | secondHalf)
    {}

    // The key of the patch as a whole.
    constexpr ItemPatchKey getWhole(bool keepSecondCode) const
    {
        return ItemPatchKey(itemPatch, keepSecondCode ? secondCode : 0);
    }
    constexpr ItemPatchKey withSubCode(std::int32_t sub) const
    {
        return ItemPatchKey(itemPatch, secondCode, sub, packedPair);
    }
    constexpr bool isWhole(bool ignoreSecondCode) const
    {
        return subCode == 0 && (ignoreSecondCode || secondCode == 0);
    }

    constexpr std::uint16_t getFirstHalf() const { return static_cast<std::uint16_t>(packedPair >> 16); }
    constexpr std::uint16_t getSecondHalf() const { return static_cast<std::uint16_t>(packedPair); }
    constexpr std::int32_t getUpperBits() const { return static_cast<std::int32_t>(packedPair >> 32); }
    constexpr void setUpperBits(std::int32_t bits)
    {
        packedPair = std::int64_t(bits) << 32 | static_cast<std::uint32_t>(packedPair);
    }

    friend constexpr auto operator<=>(const ItemPatchKey&, const ItemPatchKey&) = default;
};

// For objects whose patch doesn't follow from their class: a route takes it from the system it carries.
class IItemPatchOwner
{
public:
    virtual std::int32_t getItemPatch() const = 0;

protected:
    ~IItemPatchOwner() = default;
};

// Both fail for classes that have no patch.
std::int32_t getItemPatchCode(const IModelObject& object);
std::int32_t getItemPatchCodeByTypeGuid(const Guid& typeGuid);

} // namespace aec
