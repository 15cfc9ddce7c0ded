#pragma once

#include "ifc2x3/Forward.h"

#include <memory>

namespace aec {

class IModelObject;
struct MepExport;

// What files say of fans and of the ends of ducts on the element itself, since it follows from the system that they
// serve. Null for all other objects.
std::shared_ptr<IfcPropertySet> exportAirPropertySet(const MepExport& mep, const IModelObject& object);

} // namespace aec
