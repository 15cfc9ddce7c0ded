#pragma once

#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"

#include <cstdint>

class MbSolid;

// What an object has from its style.
namespace aec {

class IModelObject;

// These fail for an object without an MEP style, or whose style says nothing of it.
std::uint32_t getStyledShapeMaterialId(const IModelObject& object);
SPtr<const MbSolid> getStyledShapeGeometry(const IModelObject& object); // null for a style without a body
bool isStyledShapeRotatable(const IModelObject& object);                // fittings and accessories only
MbPlacement3D getStyledShapeRotationPlacement(const IModelObject& object);

} // namespace aec
