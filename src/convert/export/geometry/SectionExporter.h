#pragma once

#include "hostapi/StyleType.h"
#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"
#include "kernel/Placement3D.h"

#include <map>
#include <memory>

namespace aec {

class CProjectExportContext;
struct SweptSection;

// Writes the bodies of columns, beams and plates as what they are: sections that go along a way. Profiles are written
// once for each place that a section has in its elements, also when these stand in many instances of an assembly. One
// exporter serves one kind of element.
class CSectionExporter
{
public:
    CSectionExporter(CProjectExportContext& context, eStyleType styleType);

    // Straight ways and circular arcs can be written.
    static bool canExport(const SweptSection& section);

    // Null for what can't be written so; then leave the faces of the body. Seen from the placement, in whose XY plane
    // the section begins, with its own coordinates at the position. The style gives the profile its name.
    std::shared_ptr<IfcSweptAreaSolid> exportBody(const SweptSection& section, std::uint32_t styleId,
                                                  const MbPlacement3D& placement, const MbPlacement& position);

private:
    std::shared_ptr<IfcProfileDef> exportProfile(const SweptSection& section, std::uint32_t styleId,
                                                 const MbPlacement& position);

    struct Less
    {
        bool operator()(const MbPlacement& a, const MbPlacement& b) const;
    };
    using StyleProfiles = std::map<std::uint32_t, std::map<MbPlacement, std::shared_ptr<IfcProfileDef>, Less>>;
    struct Profiles : std::map<eStyleType, StyleProfiles>
    {};

    CProjectExportContext& m_context;
    eStyleType m_styleType;
    StyleProfiles& m_profiles;
};

} // namespace aec
