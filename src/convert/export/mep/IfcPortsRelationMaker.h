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

    void add(const std::shared_ptr<IfcDistributionPort>& port); // one without a place joins none
    void finish();                                              // after the last port of the whole export

private:
    CProjectExportContext& m_context;
    std::vector<std::shared_ptr<IfcDistributionPort>> m_ports;
};

} // namespace aec
