/*
 * Connects ports in pairs, in two rounds. Before that, add collects the ports with their places in
 * building coordinates, and addJoint files both ends of each stated joint under a common key. Then
 * finish joins the stated ends, strikes them from the candidates, and pairs the rest by place. It
 * sees just what has been collected by then, so it has to run last.
 */
#include "convert/export/mep/IfcPortsRelationMaker.h"

#include "aecmath/CoincidentPoints.h"
#include "aecmath/Precise.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcDistributionPort.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "model/elements/SystemMember.h"

#include <set>

namespace aec {

void CIfcPortsRelationMaker::add(const std::shared_ptr<IfcDistributionPort>& port,
                                 const std::shared_ptr<IfcElement>& element)
{
    if (const auto place = std::dynamic_pointer_cast<IfcLocalPlacement>(port->m_ObjectPlacement))
        m_ports.push_back({port, element.get(),
                           ifc::calculateGlobalPlacement(*place, m_context.getMeasureFactors(),
                                                         m_context.getBuilding()->m_ObjectPlacement.get())
                               .GetOrigin()});
}

void CIfcPortsRelationMaker::addJoint(std::uint32_t objectId, const StatedJoint& joint,
                                      const std::shared_ptr<IfcDistributionPort>& port)
{
    // Both ends must arrive at the same key. For a joint from port 0 of object 5 to port 1 of
    // object 9, the first end files under {5, 0}, {9, 1}; the other end has {9, 1} as its own name
    // and puts it second.
    const PortName own{objectId, joint.port}, partner{joint.partnerId, joint.partnerPort};
    if (joint.isFirst)
        m_statedJoints[{own, partner}].first.push_back(port);
    else
        m_statedJoints[{partner, own}].second.push_back(port);
}

void CIfcPortsRelationMaker::finish()
{
    const ifc::CIfcRelationsMaker relations(m_context);
    std::set<const IfcDistributionPort*> joined;
    // Ends with the same key are matched in the order of their arrival, and a surplus on one side
    // gets no partner here: three first ends and two second ones give two pairs.
    for (const auto& [names, ends] : m_statedJoints)
        for (std::size_t i = 0; i < std::min(ends.first.size(), ends.second.size()); ++i)
            if (!m_context.isTakenBack(*ends.first[i]) && !m_context.isTakenBack(*ends.second[i])) {
                relations.createRelConnectsPorts(ends.second[i], ends.first[i]);
                joined.insert({ends.first[i].get(), ends.second[i].get()});
            }
    // Without this, a port joined above could get a second partner by its place.
    std::erase_if(m_ports, [&](const Port& port) {
        return joined.contains(port.entity.get()) || m_context.isTakenBack(*port.entity);
    });
    std::vector<MbCartPoint3D> points;
    for (const Port& port : m_ports)
        points.push_back(port.point);
    // Both ports of a coupling without length lie where its pipes meet: each of them joins one. So the elements with
    // the most ports come first, and all in the order in which they were added: points of a turned building have none.
    for (std::vector<std::size_t>& place : aecmath::findCoincidentPoints(points, aecmath::meetingTolerance)) {
        std::map<const IfcElement*, int> counts;
        for (const std::size_t i : place)
            ++counts[m_ports[i].element];
        std::ranges::sort(place, {}, [&](std::size_t i) { return std::pair(-counts[m_ports[i].element], i); });
        std::vector<const Port*> open; // the last port of each chain
        for (const std::size_t index : place) {
            const Port& port = m_ports[index];
            // A port joins the first open port of another element and then stands open itself.
            // With coupling C and pipes A and B at one place, the order is C0, C1, A, B: C0 and C1
            // both stay open, A joins C0, and B joins C1.
            const auto other = std::ranges::find_if(open, [&](const Port* o) { return o->element != port.element; });
            if (other != open.end()) {
                relations.createRelConnectsPorts((*other)->entity, port.entity);
                open.erase(other);
            }
            open.push_back(&port);
        }
    }
}

} // namespace aec
