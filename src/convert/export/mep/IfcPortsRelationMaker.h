#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Point3D.h"

#include <memory>
#include <vector>

namespace aec {

class CProjectExportContext;

// Joins the ports of elements that meet: those that lie at one place in the building.
class CIfcPortsRelationMaker
{
public:
    explicit CIfcPortsRelationMaker(CProjectExportContext& context) : m_context(context) {}

    void add(const MbCartPoint3D& point, const std::shared_ptr<IfcDistributionPort>& port); // in model coordinates
    void finish();                                                                          // after the last port

private:
    CProjectExportContext& m_context;
    std::vector<MbCartPoint3D> m_points;
    std::vector<std::shared_ptr<IfcDistributionPort>> m_ports;
};

} // namespace aec
