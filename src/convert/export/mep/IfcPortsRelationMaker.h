#pragma once

#include "ifc2x3/Forward.h"

#include <memory>
#include <vector>

namespace aec {

class CProjectExportContext;

// Joins the ports of elements that meet: those that lie at one place in the building, be it in an assembly or not.
class CIfcPortsRelationMaker
{
public:
    explicit CIfcPortsRelationMaker(CProjectExportContext& context) : m_context(context) {}

    // A port without a place joins none.
    void add(const std::shared_ptr<IfcDistributionPort>& port, const std::shared_ptr<IfcElement>& element);
    void finish(); // after the last port of the whole export

private:
    struct Port
    {
        std::shared_ptr<IfcDistributionPort> entity;
        const IfcElement* element;
    };

    CProjectExportContext& m_context;
    std::vector<Port> m_ports;
};

} // namespace aec
