#pragma once

#include "ifc2x3/Forward.h"
#include "model/core/ShapeTypes.h"
#include "model/mepstyles/SystemType.h"

namespace aec::ifc {

// How the predefined types of slabs divide. A landing is neither.
bool isFloorSlabType(const IfcSlabTypeEnum& type);
bool isRoofSlabType(const IfcSlabTypeEnum& type);

// MEP products that are more than their class says, judged by the type that they are defined by.
bool isPipeAccessory(const IfcProduct& product);
bool isAirAccessory(const IfcProduct& product);
bool isWiringAccessory(const IfcProduct& product);

// The kind of model object that a product stands for when it is kept as a mesh shape.
const ShapeType& getRepresentedShapeType(const IfcProduct& product);

// Whether a product belongs to pipes, ducts or cables. What says nothing of it counts to pipes.
eSystemTypeGroup getSystemTypeGroup(const IfcProduct& product);

} // namespace aec::ifc
