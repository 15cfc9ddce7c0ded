/*
 * Turns one connector of an MEP object into a port entity. The direction is translated, the number
 * becomes the name, the given placement is taken over, and the port is registered with the context
 * before its property set is related to it. The alternative held by the parameters picks the name
 * of the set and decides whether a joint is written. Without a direction the attribute stays
 * unset, and without parameters there is no set.
 */
#include "convert/export/mep/IfcDistributionPortExporter.h"

#include "base/Exceptions.h"
#include "convert/core/MepPropertyNames.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcObjectPlacement.h"
#include "ifc2x3/IfcPropertySet.h"

namespace aec {

namespace {

// Three of the host's values have a counterpart. DeterminedByInstance throws, as does a value
// outside the enumeration, so the caller has to resolve the direction of the instance first or
// pass none at all.
IfcFlowDirectionEnum convertFlowDirection(eFlowDirection direction)
{
    switch (direction) {
    case eFlowDirection::SourceAndSink:
        return IfcFlowDirectionEnum::SOURCEANDSINK;
    case eFlowDirection::Sink:
        return IfcFlowDirectionEnum::SINK;
    case eFlowDirection::Source:
        return IfcFlowDirectionEnum::SOURCE;
    case eFlowDirection::DeterminedByInstance:
        AEC_THROW(IfcExporterException, L"You should provide actual flow direction");
    }
    AEC_THROW(IfcExporterException, L"Unknown flow direction");
}

// What is neither a pipe nor an air port falls through to the electrical set, which holds the
// number alone. A further alternative in the variant would land there too, without a complaint
// from the compiler.
std::shared_ptr<IfcPropertySet> exportParameters(CProjectExportContext& context, std::size_t number,
                                                 const PortParameters& parameters)
{
    ifc::CIfcPropertiesMaker properties(context);
    properties.addInteger(mep::c_portNumber, int(number));
    const auto addJoint = [&](const auto& port) {
        if (port.oConnectorType)
            properties.addEnumeratedValue(mep::c_joint, mep::getJointText(*port.oConnectorType));
    };
    if (const auto* pipe = std::get_if<PipePortParameters>(&parameters)) {
        addJoint(*pipe);
        return properties.makePropertySet(mep::c_pipePortSet);
    }
    if (const auto* air = std::get_if<AirPortParameters>(&parameters)) {
        addJoint(*air);
        return properties.makePropertySet(mep::c_ductPortSet);
    }
    return properties.makePropertySet(mep::c_electricalPortSet);
}

} // namespace

std::shared_ptr<IfcDistributionPort> exportDistributionPort(CProjectExportContext& context, std::size_t number,
                                                            const std::optional<PortParameters>& parameters,
                                                            std::optional<eFlowDirection> direction,
                                                            const std::shared_ptr<IfcObjectPlacement>& placement)
{
    auto port = std::make_shared<IfcDistributionPort>();
    if (direction)
        port->m_FlowDirection = convertFlowDirection(*direction);
    port->m_Name = std::to_wstring(number);
    port->m_ObjectPlacement = placement;
    context.insertRoot(port);
    if (parameters)
        ifc::CIfcRelationsMaker(context).createRelDefinesByProperties(port,
                                                                      exportParameters(context, number, *parameters));
    return port;
}

} // namespace aec
