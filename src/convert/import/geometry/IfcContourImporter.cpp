/*
 * Picks the conversion of a plane curve by its entity type and makes sure that the result is a
 * contour. Composite and Bezier curves have importers that build one themselves; the simpler
 * curves come from the curve importer and are wrapped. Composite curves call back into this
 * function for their parent curves, so they can be nested.
 */
#include "convert/import/geometry/IfcContourImporter.h"

#include "convert/core/IfcImportError.h"
#include "convert/import/geometry/IfcBezierCurveImporter.h"
#include "convert/import/geometry/IfcCompositeCurveImporter.h"
#include "convert/import/geometry/IfcCurveImporter.h"
#include "ifc2x3/IfcBezierCurve.h"
#include "ifc2x3/IfcCompositeCurve.h"
#include "kernel/Contour.h"

namespace aec {

SPtr<MbContour> CIfcContourImporter::convert(const IfcCurve& curve, const ifc::CIfcMeasureFactorsProvider& factors)
{
    switch (curve.m_entity_enum) {
    case IFCCOMPOSITECURVE:
    case IFC2DCOMPOSITECURVE:
        return ifc::importCompositeCurve(static_cast<const IfcCompositeCurve&>(curve), factors);
    case IFCBEZIERCURVE:
    case IFCRATIONALBEZIERCURVE:
        return ifc::importBezierCurve(static_cast<const IfcBezierCurve&>(curve), factors);
    case IFCPOLYLINE:
    case IFCTRIMMEDCURVE:
    case IFCCIRCLE:
    case IFCELLIPSE:
        return new MbContour(ifc::CIfcCurveImporter::convert(curve, factors));
    default:
        IFC_IMPORT_THROW(curve, L"This type of curve is not supported in contour importer.");
    }
}

} // namespace aec
