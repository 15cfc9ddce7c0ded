#pragma once

#include "ifc2x3/Forward.h"
#include "model/openings/WindowStyleDesc.h"

namespace aec {

class ElementImport;

// What a file says of the style of a window; its body is left to the caller. The style is parametric when the file
// says that its parameters take precedence, and they describe the whole window. The caller forbids it when the window
// has another body than they give. The style of a window without one has the host's name for it.
CWindowStyleDesc importWindowStyle(const ElementImport& run, const std::shared_ptr<IfcWindow>& window,
                                   bool mayBeParametric = true);

} // namespace aec
