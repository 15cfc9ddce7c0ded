#pragma once

#include "ifc2x3/Forward.h"
#include "model/openings/PlaceholderDescriptor.h"

#include <memory>

namespace aec {

class CProjectExportContext;

// Gives every window its IfcWindowStyle. Windows share one when parameters describe them completely and are the same,
// or when they look the same.
class CIfcWindowStyleExporter
{
public:
    explicit CIfcWindowStyleExporter(CProjectExportContext& context) : m_context(context) {}

    // The relation that the window is to join.
    std::shared_ptr<IfcRelDefinesByType> exportWindowStyle(const drawing::CWindow& window,
                                                           drawing::CWindowPlaceholderDescriptor descriptor);

private:
    using Relation = std::shared_ptr<IfcRelDefinesByType>;

    CProjectExportContext& m_context;
    std::vector<std::pair<CWindowStyleDesc, Relation>> m_byDescription;
    drawing::PlaceholderTable<drawing::CWindowPlaceholderDescriptor, Relation> m_byPlaceholder;
};

} // namespace aec
