#pragma once

#include "kernel/Color.h"
#include "kernel/RefItem.h"
#include "model/elements/Sandwich.h"

class MbModel;

namespace aec {

class IAecStyleSource;

// The material that a file gives to an object besides the colours of its body. These show until the user gives the
// object another material, or the material another colour. Bodies of several colours yield only to another material.
struct BodyMaterial
{
    std::uint32_t id = c_emptyStyleId;    // of a sandwich
    std::optional<std::uint32_t> color{}; // as getPlaceholderColor has it; none for a body of several colours

    bool isStill(std::uint32_t sandwichId, const IAecStyleSource& styles) const;
    friend bool operator==(const BodyMaterial&, const BodyMaterial&) = default;
};

// Besides that of its panes, which are what one sees through between other parts.
bool hasOneColor(const MbModel& model);

// A copy in another colour, or in none, so that the material gives it. Panes keep theirs.
SPtr<MbModel> paint(const MbModel& model, const std::optional<MbColor>& color);

} // namespace aec
