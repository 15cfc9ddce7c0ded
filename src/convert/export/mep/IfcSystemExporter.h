#pragma once

#include "ifc2x3/Forward.h"

#include <cstdint>
#include <map>
#include <memory>

namespace aec {

class CProjectExportContext;

// Writes the MEP systems of a project, each when its first member comes: a group that serves the building.
class CIfcSystemExporter
{
public:
    explicit CIfcSystemExporter(CProjectExportContext& context) : m_context(context) {}

    // Elements and ports belong to systems. The caller adds none of them twice.
    void addElementToSystem(const std::shared_ptr<IfcObjectDefinition>& element, std::uint32_t systemStyleId);

private:
    std::shared_ptr<IfcRelAssignsToGroup> createSystem(std::uint32_t systemStyleId);

    CProjectExportContext& m_context;
    std::map<std::uint32_t, std::shared_ptr<IfcRelAssignsToGroup>> m_systems;
};

} // namespace aec
