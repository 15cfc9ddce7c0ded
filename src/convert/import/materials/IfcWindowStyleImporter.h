#pragma once

#include "ifc2x3/Forward.h"
#include "model/openings/WindowStyleDesc.h"

namespace aec {

class ElementImport;

// Which parameters make a style parametric when they describe the whole window.
enum class eParameters
{
    None,
    WithPrecedence, // those of which the file says that they take it
    All,
};

// What a file says of the style of a window; its body is left to the caller, who wants no parameters when the window
// has another body than they give. The style of a window without one has the host's name for it.
CWindowStyleDesc importWindowStyle(const ElementImport& run, const std::shared_ptr<IfcWindow>& window,
                                   eParameters parameters = eParameters::WithPrecedence);

} // namespace aec
