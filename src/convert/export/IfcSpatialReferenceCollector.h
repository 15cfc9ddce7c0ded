#pragma once

#include "ifc2x3/Forward.h"

#include <map>
#include <memory>

namespace aec {

class CProjectExportContext;

// Elements that run through storeys other than the one they belong to, such as a vertical pipe. Each of these storeys
// gets one relation with all its passing elements, in the order of the calls.
class CIfcSpatialReferenceCollector
{
public:
    explicit CIfcSpatialReferenceCollector(CProjectExportContext& context) : m_context(context) {}
    void addElement(const std::shared_ptr<IfcBuildingStorey>& storey, const std::shared_ptr<IfcProduct>& element);

private:
    CProjectExportContext& m_context;
    std::map<int, std::shared_ptr<IfcRelReferencedInSpatialStructure>> m_relations; // by the storey's entity id
};

} // namespace aec
