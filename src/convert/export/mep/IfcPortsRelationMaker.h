#pragma once

#include "ifc2x3/Forward.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace aec {

class CProjectExportContext;
struct StatedJoint;

// Joins the ports of elements that meet: those that lie at one place in the building, be it in an assembly or not.
class CIfcPortsRelationMaker
{
public:
    explicit CIfcPortsRelationMaker(CProjectExportContext& context) : m_context(context) {}

    // A port without a place joins none.
    void add(const std::shared_ptr<IfcDistributionPort>& port, const std::shared_ptr<IfcElement>& element);
    // One end of a joint that a file stated. Ports with such a joint join no others.
    void addJoint(const StatedJoint& joint, const std::shared_ptr<IfcDistributionPort>& port);
    void finish(); // after the last port of the whole export

private:
    struct Port
    {
        std::shared_ptr<IfcDistributionPort> entity;
        const IfcElement* element;
    };
    using Ports = std::vector<std::shared_ptr<IfcDistributionPort>>;

    CProjectExportContext& m_context;
    std::vector<Port> m_ports;
    std::map<std::wstring, std::pair<Ports, Ports>> m_statedJoints; // by name; copied elements share it
};

} // namespace aec
