#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <vector>

class MbItem;

namespace aec {

class IModelObject;
struct ElementExport;

struct PlacedItems
{
    MbPlacement3D placement; // of the product on its level
    std::vector<std::shared_ptr<IfcRepresentationItem>> items;
};

// A body that leaves as the host has made it, seen from where the product stands on its level.
std::vector<std::shared_ptr<IfcRepresentationItem>> exportHostBody(const ElementExport& run, const IModelObject& object,
                                                                   const MbItem& body, const MbPlacement3D& onLevel);

// For an object that tells no place for it: the product stands in the middle of the body.
PlacedItems exportCentredHostBody(const ElementExport& run, const IModelObject& object, const MbItem& body);

} // namespace aec
