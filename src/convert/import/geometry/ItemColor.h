#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Color.h"

#include <optional>

namespace aec::ifc {

// The surface colour that a file gives an item, or the body that an item was cut from.
std::optional<MbColor> getItemColor(const IfcRepresentationItem& item);

std::optional<MbColor> getMaterialColor(const IfcMaterial& material);

} // namespace aec::ifc
