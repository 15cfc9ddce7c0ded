/*
 * Finds the colour for a patch key in a constant table that is read from top to bottom. A row fits
 * when it lists the patch and, if it names sub-codes, the key's sub-code as well. The first row
 * that fits decides, and a key that fits none ends in the failure after the loop.
 */
#include "model/core/DefaultColors.h"

#include "base/Assertion.h"
#include "model/core/ItemPatches.h"

namespace aec {

std::uint32_t getDefaultColor(const ItemPatchKey& key)
{
    using namespace ItemPatch;
    static constexpr struct
    {
        std::uint32_t color;
        std::initializer_list<std::int32_t> patches;
        std::initializer_list<std::int32_t> parts{}; // sub-codes; without any the patch has one colour
    } rows[] = {
        {0xFFE9D9D1, {Floor}},
        {0xFF000000, {Opening, Room}},
        {0xFFFFFAD9, {Column, Beam}},
        {0xFFFFF8CE, {Wall}},
        {0xFFDCE8FC, {Door, Window}, {30}},
        {0xFF665151, {Door}, {33, 43, 45}},
        {0xFF665151, {Window}, {25, 26, 27, 43, 45}},
        {0xFFC59E8B, {Stairway, Ramp}},
        {0xFFBFBFBF, {Railing, 18, RailingByObject, SecondRailingByObject}, {23, 24, 43, 45}},
        {0xFFB39D92, {Roof}},
        {0xFFBFBFBF, {BuildingElementShape}},
        {0xFF8D6C5C, {SingleFooting, WallFooting}},
        {0xFF4D6478, {Rebar, 27, 28, 29, 30, 31, 62, 63}},
        {0xFF7C7C7C, {Plate}},
        {0xFFFF0000, {AssemblyShape}},
        {0xFFFFFFFF, {PlumbingFixture}},
        {0xFFD3D3D3,
         {MepEquipment2, AirEquipment, MepPipe, AirDuct, LineElectricalCircuit, PipeAccessory, AirAccessory,
          PipeComponent, AirComponent, LightFixture, WiringAccessory, DistributionBoard}},
    };
    const auto has = [](std::initializer_list<std::int32_t> codes, std::int32_t code) {
        return std::ranges::find(codes, code) != codes.end();
    };
    // A Door with sub-code 33 passes the row for 30 and gets 0xFF665151 from the next one. A Door
    // with sub-code 0 fits no row, while a Wall gets its colour whatever the sub-code.
    for (const auto& row : rows)
        if (has(row.patches, key.itemPatch) && (row.parts.size() == 0 || has(row.parts, key.subCode)))
            return row.color;
    AEC_FAIL("");
}

} // namespace aec
