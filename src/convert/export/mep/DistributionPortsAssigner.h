#pragma once

#include "convert/export/mep/IfcPortsRelationMaker.h"
#include "kernel/Matrix3D.h"
#include "model/mepstyles/Connector.h"

namespace aec {

class CIfcSystemExporter;
class CSystemGetter;
class IModelObject;
struct ElementExport;

// Gives MEP elements their ports, and joins those that meet in the building.
class CDistributionPortsAssigner
{
public:
    CDistributionPortsAssigner(const ElementExport& run, const CSystemGetter& systemGetter,
                               CIfcSystemExporter& systems);

    // The connectors are placed in the coordinates of the element; the matrix leads from there into those of the model.
    void assign(const std::shared_ptr<IfcElement>& element, const IModelObject& object,
                const std::vector<Connector>& connectors, const MbMatrix3D& matrix);
    // One for each connector: nothing where neither the port nor the system of the object says it.
    std::vector<std::optional<eFlowDirection>> getFlowDirections(const IModelObject& object,
                                                                 const std::vector<Connector>& connectors) const;

    void finish() { m_joints.finish(); } // after the last element

private:
    const ElementExport& m_run;
    const CSystemGetter& m_systemGetter;
    CIfcSystemExporter& m_systems;
    CIfcPortsRelationMaker m_joints;
};

} // namespace aec
