#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Color.h"

#include <cstdint>
#include <memory>

namespace aec {

// What an imported object can be made of: the kinds of sandwiches that suit it, as bits.
namespace SandwichUse {
inline constexpr std::uint32_t Any = 0; // for products that stay as they came: whatever the file says
inline constexpr std::uint32_t Wall = 1;
inline constexpr std::uint32_t Slab = 4;
inline constexpr std::uint32_t Roof = 8;
inline constexpr std::uint32_t OneLayer = 114; // every other kind; of several materials, the thickest layer's
} // namespace SandwichUse

// Finds the sandwich of an imported object.
class IIfcAecMaterialSource
{
public:
    virtual ~IIfcAecMaterialSource() = default;
    // 1, the empty sandwich, when the file gives no usable material.
    virtual std::uint32_t getSandwichId(std::uint32_t use, const std::shared_ptr<IfcObjectDefinition>& object) = 0;
    // For one layer: the object's material in this colour.
    virtual std::uint32_t getSandwichId(const std::shared_ptr<IfcObjectDefinition>& object, MbColor color) = 0;
    // What getPlaceholderColor will answer when the project has the sandwich; 0 without a colour.
    virtual std::uint32_t getColor(std::uint32_t sandwichId) const = 0;
};

} // namespace aec
