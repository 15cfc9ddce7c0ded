#include "aecmath/Solids.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcSweptDiskSolid.h"
#include "kernel/Curve3D.h"
#include "kernel/Solid.h"

#include <numbers>

namespace aec::ifc {

// The whole directrix is swept: the parameters of the solid, where a file gives others, are known to be unreliable.
// Only those of a bare circle are read, since it has no other way to say which arc of it is meant.
SPtr<MbSolid> CIfcMbSolidImporter::convertSweptDisk(const IfcSweptDiskSolid& solid) const
{
    SPtr<MbCurve3D> directrix =
        CIfcCurveImporter::convert3D(required(solid, solid.m_Directrix, L"No directrix"), m_factors);
    if (solid.m_Directrix->m_entity_enum == IFCCIRCLE && solid.m_StartParam != nullptr && solid.m_EndParam != nullptr) {
        const double from = solid.m_StartParam->m_value * m_factors.getAngleFactor(),
                     to = solid.m_EndParam->m_value * m_factors.getAngleFactor();
        const double turn = 2 * std::numbers::pi, way = to > from ? to - from : to - from + turn; // past the start
        if (way > Math::AngleEps && way < turn - Math::AngleEps)
            directrix = directrix->Trimmed(from, from + way);
    }
    if (directrix->IsDegenerate())
        IFC_IMPORT_THROW(solid, L"No baseline");
    const double radius = m_factors.getLength(required(solid, solid.m_Radius, L"No radius"));
    double inner = solid.m_InnerRadius != nullptr ? m_factors.getLength(solid.m_InnerRadius) : 0;
    if (inner > radius)
        IFC_IMPORT_THROW(solid, L"Incorrect inner radius");
    if (inner == radius)
        inner = 0;
    return aecmath::createSweptDiskSolid(radius, inner > 0 ? radius - inner : 0, *directrix);
}

} // namespace aec::ifc
