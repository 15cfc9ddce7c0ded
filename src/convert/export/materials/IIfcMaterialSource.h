#pragma once

#include "ifc2x3/Forward.h"
#include "ifc2x3/IfcPPAttributes.h"

#include <cstdint>
#include <memory>

namespace aec {

// Writes the materials of exported elements, each once.
class IIfcMaterialSource
{
public:
    virtual ~IIfcMaterialSource() = default;
    // For elements of one material. Of several layers the one without a thickness of its own gives it. Id 1 gives the
    // default material.
    virtual std::shared_ptr<IfcMaterial> exportOneLayerMaterial(std::uint32_t sandwichId) = 0;
    // `thickness` is that of the whole element: the layer without a thickness of its own takes what the others leave.
    virtual std::shared_ptr<IfcMaterialLayerSet> exportMultiLayerMaterial(std::uint32_t sandwichId,
                                                                          double thickness) = 0;
    // For products that an import left as they were: one material, a list of materials or a layer set.
    virtual IfcMaterialSelect exportMaterial(std::uint32_t sandwichId, double thickness) = 0;
};

} // namespace aec
