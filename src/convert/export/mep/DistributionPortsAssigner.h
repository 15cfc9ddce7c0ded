#pragma once

#include "convert/export/mep/IfcPortsRelationMaker.h"
#include "kernel/Matrix3D.h"
#include "model/mepstyles/Connector.h"

namespace aec {

class CIfcSystemExporter;
class CSystemGetter;
class IModelObject;
struct ElementExport;

// Gives MEP elements their ports.
class CDistributionPortsAssigner
{
public:
    CDistributionPortsAssigner(const ElementExport& run, const CSystemGetter& systemGetter,
                               CIfcSystemExporter& systems);

    // The matrix leads from the coordinates in which the connectors are placed into those of the element.
    void assign(const std::shared_ptr<IfcElement>& element, const IModelObject& object,
                const std::vector<Connector>& connectors, const MbMatrix3D& toElement = {});
    // One for each connector: nothing where neither the port nor the system of the object says it.
    std::vector<std::optional<eFlowDirection>> getFlowDirections(const IModelObject& object,
                                                                 const std::vector<Connector>& connectors) const;

private:
    const ElementExport& m_run;
    const CSystemGetter& m_systemGetter;
    CIfcSystemExporter& m_systems;
    CIfcPortsRelationMaker& m_joints; // of the whole export
};

} // namespace aec
