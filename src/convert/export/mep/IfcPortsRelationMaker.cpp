#include "convert/export/mep/IfcPortsRelationMaker.h"

#include "aecmath/CoincidentPoints.h"
#include "convert/core/IfcRelationsMaker.h"
#include "ifc2x3/IfcDistributionPort.h"

namespace aec {

void CIfcPortsRelationMaker::add(const MbCartPoint3D& point, const std::shared_ptr<IfcDistributionPort>& port)
{
    m_points.push_back(point);
    m_ports.push_back(port);
}

void CIfcPortsRelationMaker::finish()
{
    const ifc::CIfcRelationsMaker relations(m_context);
    for (const auto& [first, second] : aecmath::findCoincidentPoints(m_points))
        relations.createRelConnectsPorts(m_ports[first], m_ports[second]);
}

} // namespace aec
