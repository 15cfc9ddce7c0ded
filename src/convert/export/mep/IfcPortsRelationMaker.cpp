#include "convert/export/mep/IfcPortsRelationMaker.h"

#include "aecmath/CoincidentPoints.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcLocalPlacement.h"

namespace aec {

namespace {
constexpr double c_tolerance = 0.01; // mm, since files round their coordinates
} // namespace

void CIfcPortsRelationMaker::add(const std::shared_ptr<IfcDistributionPort>& port)
{
    if (port->m_ObjectPlacement)
        m_ports.push_back(port);
}

void CIfcPortsRelationMaker::finish()
{
    std::erase_if(m_ports, [&](const auto& port) { return m_context.isTakenBack(*port); });
    const IfcObjectPlacement* building = m_context.getBuilding()->m_ObjectPlacement.get();
    std::vector<MbCartPoint3D> points;
    for (const auto& port : m_ports)
        points.push_back(ifc::calculateGlobalPlacement(dynamic_cast<const IfcLocalPlacement&>(*port->m_ObjectPlacement),
                                                       m_context.getMeasureFactors(), building)
                             .GetOrigin());
    const ifc::CIfcRelationsMaker relations(m_context);
    for (const auto& [first, second] : aecmath::findCoincidentPoints(points, c_tolerance))
        relations.createRelConnectsPorts(m_ports[first], m_ports[second]);
}

} // namespace aec
