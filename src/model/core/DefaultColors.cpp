#include "model/core/DefaultColors.h"

#include "base/Assertion.h"
#include "model/core/ItemPatches.h"

namespace aec {

std::uint32_t getDefaultColor(const ItemPatchKey& key)
{
    constexpr std::int32_t Any = -1;
    static constexpr struct
    {
        std::int32_t itemPatch;
        std::int32_t subCode;
        std::uint32_t color;
    } colors[] = {
        {6, Any, 0xFFE9D9D1},  {7, Any, 0xFF000000},  {8, Any, 0xFFFFFAD9},  {9, Any, 0xFFFFFAD9},
        {10, 30, 0xFFDCE8FC},  {10, 33, 0xFF665151},  {10, 43, 0xFF665151},  {10, 45, 0xFF665151},
        {11, 25, 0xFF665151},  {11, 26, 0xFF665151},  {11, 27, 0xFF665151},  {11, 30, 0xFFDCE8FC},
        {11, 43, 0xFF665151},  {11, 45, 0xFF665151},  {12, Any, 0xFFFFF8CE}, {13, Any, 0xFFC59E8B},
        {17, 23, 0xFFBFBFBF},  {17, 24, 0xFFBFBFBF},  {17, 43, 0xFFBFBFBF},  {17, 45, 0xFFBFBFBF},
        {18, 23, 0xFFBFBFBF},  {18, 24, 0xFFBFBFBF},  {18, 43, 0xFFBFBFBF},  {18, 45, 0xFFBFBFBF},
        {19, Any, 0xFFB39D92}, {20, Any, 0xFF000000}, {21, Any, 0xFFC59E8B}, {22, Any, 0xFFBFBFBF},
        {24, Any, 0xFF8D6C5C}, {25, Any, 0xFF8D6C5C}, {26, Any, 0xFF4D6478}, {27, Any, 0xFF4D6478},
        {28, Any, 0xFF4D6478}, {29, Any, 0xFF4D6478}, {30, Any, 0xFF4D6478}, {31, Any, 0xFF4D6478},
        {51, Any, 0xFFD3D3D3}, {52, Any, 0xFFD3D3D3}, {57, Any, 0xFFFFFFFF}, {58, Any, 0xFFFF0000},
        {62, Any, 0xFF4D6478}, {63, Any, 0xFF4D6478}, {64, Any, 0xFFD3D3D3}, {65, Any, 0xFFD3D3D3},
        {66, Any, 0xFFD3D3D3}, {67, Any, 0xFF7C7C7C}, {68, 23, 0xFFBFBFBF},  {68, 24, 0xFFBFBFBF},
        {68, 43, 0xFFBFBFBF},  {68, 45, 0xFFBFBFBF},  {69, 23, 0xFFBFBFBF},  {69, 24, 0xFFBFBFBF},
        {69, 43, 0xFFBFBFBF},  {69, 45, 0xFFBFBFBF},  {73, Any, 0xFFD3D3D3}, {74, Any, 0xFFD3D3D3},
        {75, Any, 0xFFD3D3D3}, {76, Any, 0xFFD3D3D3}, {77, Any, 0xFFD3D3D3}, {78, Any, 0xFFD3D3D3},
        {79, Any, 0xFFD3D3D3},
    };
    for (const auto& row : colors)
        if (row.itemPatch == key.itemPatch && (row.subCode == Any || row.subCode == key.subCode))
            return row.color;
    AEC_FAIL("");
}

} // namespace aec
