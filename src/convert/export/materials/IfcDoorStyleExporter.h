#pragma once

#include "ifc2x3/Forward.h"
#include "model/openings/PlaceholderDescriptor.h"

#include <memory>

namespace aec {

class CProjectExportContext;

// Gives every door its IfcDoorStyle. Doors share one when parameters describe them completely and are the same, or when
// they look the same.
class CIfcDoorStyleExporter
{
public:
    explicit CIfcDoorStyleExporter(CProjectExportContext& context) : m_context(context) {}

    // The relation that the door is to join. `faceOffset` leads from the face of the wall at which the door is placed,
    // into the wall, to the side of its body that is nearer to the right face.
    std::shared_ptr<IfcRelDefinesByType>
    exportDoorStyle(const drawing::CDoor& door, drawing::CDoorPlaceholderDescriptor descriptor, double faceOffset);

private:
    using Relation = std::shared_ptr<IfcRelDefinesByType>;
    struct Description
    {
        CDoorStyleDesc style;
        double liningOffset;
        double height; // from which the transom counts; 0 without one
        Relation relation;
    };

    CProjectExportContext& m_context;
    std::vector<Description> m_byDescription;
    drawing::PlaceholderTable<drawing::CDoorPlaceholderDescriptor, Relation> m_byPlaceholder;
};

} // namespace aec
