#pragma once

#include "ifc2x3/Forward.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace aec {

namespace ifc {
class CIfcMeasureFactorsProvider;
}

// What a file says that an object is made of: a layer set, a list of materials or a single one.
struct AbstractIfcLayerSet
{
    struct Layer
    {
        std::shared_ptr<IfcMaterial> material; // may be null
        double thickness = 0;                  // in mm; 0 when the file gives none
    };

    int entityId = 0; // of the layer set, list or material, which many objects share
    std::wstring name;
    std::vector<Layer> layers; // at least one
    bool isList = false;       // several materials in no order

    double getThickness() const;
    // The material of the thickest layer, for objects that can have only one.
    std::shared_ptr<IfcMaterial> getMainMaterial() const;
};

namespace ifc {

// The object's own material, otherwise that of its type, otherwise the one that all its parts share. Nothing when a
// file has none, or one without content.
std::optional<AbstractIfcLayerSet> findLayerSet(const IfcObjectDefinition& object,
                                                const CIfcMeasureFactorsProvider& factors);

} // namespace ifc
} // namespace aec
