#pragma once

#include "ifc2x3/Forward.h"
#include "model/mepstyles/Connector.h"

#include <memory>

namespace aec {

class CProjectExportContext;

// Writes a port with its number and, when its parameters are known, a property set of them. The caller relates it to
// its element.
std::shared_ptr<IfcDistributionPort> exportDistributionPort(CProjectExportContext& context, std::size_t number,
                                                            const std::optional<PortParameters>& parameters,
                                                            std::optional<eFlowDirection> direction,
                                                            const std::shared_ptr<IfcObjectPlacement>& placement);

} // namespace aec
