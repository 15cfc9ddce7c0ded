#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Point3D.h"

#include <map>
#include <memory>
#include <vector>

namespace aec {

class CProjectExportContext;
struct StatedJoint;

// Joins the ports of elements that meet: those that lie at one place in the building, be it in an assembly or not.
class CIfcPortsRelationMaker
{
public:
    explicit CIfcPortsRelationMaker(CProjectExportContext& context) : m_context(context) {}

    // A port without a place joins none. Fails for a place that is out of range, which costs the element.
    void add(const std::shared_ptr<IfcDistributionPort>& port, const std::shared_ptr<IfcElement>& element);
    // One end of a joint that a file stated. Ports with such a joint join no others.
    void addJoint(std::uint32_t objectId, const StatedJoint& joint, const std::shared_ptr<IfcDistributionPort>& port);
    void finish(); // after the last port of the whole export

private:
    struct Port
    {
        std::shared_ptr<IfcDistributionPort> entity;
        const IfcElement* element;
        MbCartPoint3D point; // in the building
    };
    using Ports = std::vector<std::shared_ptr<IfcDistributionPort>>;
    using PortName = std::pair<std::uint32_t, std::size_t>; // the id of its object, and its index

    CProjectExportContext& m_context;
    std::vector<Port> m_ports;
    std::map<std::pair<PortName, PortName>, std::pair<Ports, Ports>> m_statedJoints; // several for those in assemblies
};

} // namespace aec
