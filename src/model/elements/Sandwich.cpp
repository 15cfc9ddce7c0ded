/*
 * Answers questions about layered build-ups: which layer is variable, how thick the layers are in
 * a given element, and which colour stands for the whole. A layer without a thickness is variable,
 * and the other queries build on that test. The layers are read in their stored order, and nothing
 * here changes them.
 */
#include "model/elements/Sandwich.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "hostapi/IAecStyleSource.h"

#include <algorithm>
#include <tuple>

namespace aec {

namespace {

// A thickness of 0 is still a defined one; only a missing value makes a layer variable.
bool isVariable(const SandwichLayer& layer)
{
    return !layer.thickness;
}

template <class Iterator>
double sumThicknesses(Iterator from, Iterator to)
{
    double sum = 0;
    for (; from != to; ++from)
        sum += from->thickness.value_or(0);
    return sum;
}

} // namespace

bool operator==(const Material& a, const Material& b)
{
    const auto data = [](const Material& m) {
        return std::tie(m.name, m.color, m.hatchingStyle, m.hatchingScale, m.hatchingAngle, m.massDensity,
                        m.thermalConductivity);
    };
    return data(a) == data(b);
}

// Layers are compared by material id, so two materials with equal data but different ids make the
// sandwiches differ.
bool operator==(const Sandwich& a, const Sandwich& b)
{
    return a.name == b.name && a._layers == b._layers && a.sandwichType == b.sandwichType;
}

bool Sandwich::isOneLayer() const
{
    if (!(sandwichType & c_oneLayerTypes))
        return false;
    AEC_ASSERT(_layers.size() == 1);
    return true;
}

MaterialId Sandwich::getOneLayerMaterialId() const
{
    AEC_ASSERT(isOneLayer());
    return _layers.front().materialId;
}

bool Sandwich::isList() const
{
    return _layers.size() > 1 && std::all_of(_layers.begin(), _layers.end(), isVariable);
}

const SandwichLayer* Sandwich::findVariableLayer() const
{
    const auto layer = std::find_if(_layers.begin(), _layers.end(), isVariable);
    return layer == _layers.end() ? nullptr : &*layer;
}

MaterialId Sandwich::getVariableLayerMaterialId() const
{
    const SandwichLayer* layer = findVariableLayer();
    AEC_ASSERT(layer);
    return layer->materialId;
}

double Sandwich::getDefinedThickness() const
{
    return sumThicknesses(_layers.begin(), _layers.end());
}

double Sandwich::getThicknessBeforeVariableLayer() const
{
    return sumThicknesses(_layers.begin(), std::find_if(_layers.begin(), _layers.end(), isVariable));
}

double Sandwich::getThicknessAfterVariableLayer() const
{
    // Searching from the back stops at the last variable layer, where the method above stops at
    // the first. For 100, variable, 50 they give 100 and 50. With no variable layer both return
    // the full defined thickness.
    return sumThicknesses(_layers.rbegin(), std::find_if(_layers.rbegin(), _layers.rend(), isVariable));
}

// The layers are served in order, so a shortage hits the later ones. For 100, variable, 50 a total
// of 240 gives 100, 90, 50, and a total of 120 gives 100, 0, 20. Without a variable layer, any
// surplus goes to no layer.
std::vector<double> Sandwich::getLayerThicknesses(double total) const
{
    using Length = aecmath::MetricPrecise;
    const double defined = getDefinedThickness();
    double left = total;
    std::vector<double> thicknesses;
    for (const SandwichLayer& layer : _layers) {
        // A layer that fits exactly, within the tolerance, takes what is left instead of its own
        // thickness, so no tiny remainder passes to the next one.
        if (layer.thickness)
            thicknesses.push_back(Length(left) > Length(*layer.thickness) ? *layer.thickness : left);
        else
            thicknesses.push_back(Length(total) > Length(defined) ? total - defined : 0);
        left -= thicknesses.back();
    }
    return thicknesses;
}

std::uint32_t getPlaceholderColor(std::uint32_t sandwichId, const IAecStyleSource& styles, std::uint32_t defaultColor)
{
    if (sandwichId == c_emptyStyleId)
        return defaultColor;
    // The local copy must outlive the layer pointer, which points into it.
    const Sandwich sandwich = styles.getSandwich(sandwichId);
    const SandwichLayer* layer = sandwich.findVariableLayer();
    return layer && layer->materialId != c_emptyMaterialId ? styles.getMaterial(layer->materialId).color : defaultColor;
}

} // namespace aec
