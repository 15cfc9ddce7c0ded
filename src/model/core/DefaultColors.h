#pragma once

#include <cstdint>

namespace aec {

struct ItemPatchKey;

// The colour of objects without a material colour: ARGB, alpha in the top byte. Fails for a patch without a colour and
// for an unknown part of doors, windows and railings.
std::uint32_t getDefaultColor(const ItemPatchKey& key);

} // namespace aec
