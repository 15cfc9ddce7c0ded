#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Cube.h"
#include "model/mepstyles/Connector.h"

#include <vector>

namespace aec {

class CIfcImportContext;

namespace ifc {

// The ports of an element as connectors, in the element's coordinates and in the order of their numbers; ports that are
// all without one are ordered by their places. Connectors that are known from the element's type take over what the
// ports say of them; one that is of a duct for one and of a pipe for the other throws an IfcImportException.
//
// What a port doesn't tell is as in the default: its place, and the kind of its parameters.
std::vector<Connector> importDistributionPorts(const CIfcImportContext& context, const IfcElement& element,
                                               const std::vector<Connector>& known, const Connector& byDefault);
// The ports themselves, in the same order.
std::vector<std::shared_ptr<IfcDistributionPort>> getOrderedPorts(const CIfcImportContext& context,
                                                                  const IfcElement& element);

// For ports that have no place: in the middle below the body, pointing down. The body is in the element's coordinates.
Connector makeDefaultPort(const MbCube& body, const PortParameters& parameters);

} // namespace ifc
} // namespace aec
