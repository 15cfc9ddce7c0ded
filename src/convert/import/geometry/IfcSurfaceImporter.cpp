/*
 * Turns the surface entity of a file into a kernel surface by testing its type from the most
 * specific to the most general; the first match decides between a plane, null and an exception.
 */
#include "convert/import/geometry/IfcSurfaceImporter.h"

#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBoundedSurface.h"
#include "ifc2x3/IfcPlane.h"
#include "ifc2x3/IfcSweptSurface.h"
#include "kernel/Surface.h"

namespace aec::ifc {

SPtr<MbSurface> CIfcSurfaceImporter::import(const IfcSurface& surface) const
{
    if (const auto* plane = dynamic_cast<const IfcPlane*>(&surface))
        return new MbPlane(convertAxis2Placement3D(required(*plane, plane->m_Position), m_factors));
    // Has to follow the test for planes: a plane is an elementary surface too and would be refused
    // here.
    if (dynamic_cast<const IfcElementarySurface*>(&surface))
        IFC_IMPORT_THROW(surface, L"Unexpected elementary surface type");
    if (dynamic_cast<const IfcSweptSurface*>(&surface) || dynamic_cast<const IfcBoundedSurface*>(&surface))
        return nullptr;
    IFC_IMPORT_THROW(surface, L"Unexpected surface type");
}

} // namespace aec::ifc
