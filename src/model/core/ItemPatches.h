#pragma once

#include "base/Guid.h"

#include <compare>
#include <cstdint>

// Item patches group model objects for display and colour: levels, walls, columns, each kind of MEP objects.
namespace aec {

class IModelObject;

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
