#pragma once

#include "ifc2x3/IfcPPEntity.h"

#include <memory>
#include <string_view>

// A new entity of the class with this name, spelled as in the schema: "IfcCovering". For an abstract class it is one of
// the nearest base that isn't. Null when there is no such class.
std::shared_ptr<IfcPPEntity> makeIfcEntity(std::string_view className);
