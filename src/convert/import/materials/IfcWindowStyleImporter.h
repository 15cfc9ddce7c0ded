#pragma once

#include "ifc2x3/Forward.h"
#include "model/openings/WindowStyleDesc.h"

namespace aec {

class ElementImport;

// What a file says of the style of a window; its body is left to the caller. The style is parametric when its
// parameters describe the whole window. That is so in files of this system, and for windows that have no body: other
// programs build other bodies from the same parameters. The style of a window without one has the host's name for it.
CWindowStyleDesc importWindowStyle(const ElementImport& run, const std::shared_ptr<IfcWindow>& window);

} // namespace aec
