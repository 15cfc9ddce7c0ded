#pragma once

#include "base/Guid.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What elements are made of. An element names a sandwich, a sandwich names the material of each of its layers.
namespace aec {

class IAecStyleSource;

using MaterialId = std::uint32_t;

// Id 1 means that no material, or no sandwich, was chosen.
inline constexpr MaterialId c_emptyMaterialId = 1;
inline constexpr std::uint32_t c_emptyStyleId = 1;

struct Material
{
    MaterialId id = 0;
    Guid guid{};
    std::wstring name{};
    std::uint32_t color = 0xFF808080; // alpha in the highest byte (255 is opaque), then red, green, blue
    std::uint32_t hatchingStyle = 0;
    double hatchingScale = 100;
    double hatchingAngle = 0;
    double massDensity = 0.7;         // kg/m3; the default says that it is unknown
    double thermalConductivity = 0.7; // W/(m K); likewise

    // The same material, whatever its id and GUID are.
    friend bool operator==(const Material& a, const Material& b);
};

struct SandwichLayer
{
    MaterialId materialId = c_emptyMaterialId;
    std::optional<double> thickness; // in mm; the variable layer has none and takes what the others leave

    friend bool operator==(const SandwichLayer&, const SandwichLayer&) = default;
};

struct Sandwich
{
    // The bits of `sandwichType` that mark the types of one layer.
    static constexpr std::uint32_t c_oneLayerTypes = 0x72;

    std::uint32_t id = 0;
    std::vector<SandwichLayer> _layers{};
    std::wstring name{};
    std::uint32_t sandwichType = 0; // the kinds of elements it is made for, as bits
    Guid guid{};

    // A sandwich of a one-layer type must have exactly one.
    bool isOneLayer() const;
    MaterialId getOneLayerMaterialId() const;       // only for these
    bool isList() const;                            // materials without an order: several layers, none with a thickness
    const SandwichLayer* findVariableLayer() const; // the first one without thickness, or null
    MaterialId getVariableLayerMaterialId() const;  // of that, which must exist

    double getDefinedThickness() const;
    double getThicknessBeforeVariableLayer() const;
    double getThicknessAfterVariableLayer() const;

    // One for each layer, in an element that is `total` thick. Layers that don't fit are cut to what is left.
    std::vector<double> getLayerThicknesses(double total) const;

    // The same layers under the same name, for the same elements.
    friend bool operator==(const Sandwich& a, const Sandwich& b);
};

// The colour of a sandwich, alpha in the highest byte: that of its variable layer, else the default.
std::uint32_t getPlaceholderColor(std::uint32_t sandwichId, const IAecStyleSource& styles, std::uint32_t defaultColor);

} // namespace aec
