// The boolean results of a file, and the half spaces that cut its bodies.
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/IfcImportLogger.h"
#include "convert/import/geometry/BodyBooleans.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/IfcSurfaceImporter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBooleanClippingResult.h"
#include "ifc2x3/IfcBoundedCurve.h"
#include "ifc2x3/IfcPolygonalBoundedHalfSpace.h"
#include "ifc2x3/IfcSurface.h"
#include "kernel/Contour.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"
#include "kernel/Sweep.h"

namespace aec::ifc {

namespace {

const IfcRepresentationItem& operandOf(const IfcBooleanResult& result, const IfcBooleanOperand& operand)
{
    return required(result, std::dynamic_pointer_cast<IfcRepresentationItem>(operand));
}

OperationType operationOf(const IfcBooleanResult& result)
{
    if (result.m_entity_enum == IFCBOOLEANCLIPPINGRESULT)
        return bo_Difference;
    switch (required(result, result.m_Operator).m_enum) {
    case IfcBooleanOperator::UNION:
        return bo_Union;
    case IfcBooleanOperator::INTERSECTION:
        return bo_Intersect;
    default:
        return bo_Difference;
    }
}

} // namespace

SPtr<MbSolid> CIfcMbSolidImporter::convertBooleanResult(const IfcBooleanResult& result) const
{
    const SPtr<MbSolid> first = convert(operandOf(result, result.m_FirstOperand));
    try {
        if (SPtr<MbSolid> combined = combine(*first, operandOf(result, result.m_SecondOperand), result))
            return combined;
        IFC_IMPORT_THROW(result, L"The boolean operation leaves no body");
    } catch (const std::exception& error) {
        if (!m_keepFirstOperandOnFailure)
            throw;
        CIfcImportLogger::logImportError(error, result);
        return first;
    }
}

SPtr<MbSolid> CIfcMbSolidImporter::combine(const MbSolid& solid, const IfcRepresentationItem& tool,
                                           const IfcBooleanResult& result) const
{
    const OperationType operation = operationOf(result);
    const auto* halfSpace = dynamic_cast<const IfcHalfSpaceSolid*>(&tool);
    if (!halfSpace) {
        const SPtr<MbSolid> tools[] = {convert(tool)};
        return combineBodies(solid, tools, operation);
    }
    if (operation == bo_Union)
        IFC_IMPORT_THROW(result, L"A half space can't be added to a body");
    if (halfSpace->m_entity_enum != IFCPOLYGONALBOUNDEDHALFSPACE)
        return clip(solid, *halfSpace, operation == bo_Intersect);
    const SPtr<MbSolid> tools[] = {
        makeBoundedHalfSpace(solid, static_cast<const IfcPolygonalBoundedHalfSpace&>(*halfSpace))};
    return tools[0] ? combineBodies(solid, tools, operation) : operation == bo_Difference ? solid.Duplicate() : nullptr;
}

// The agreement flag says that the normal points away from the half space. The box around a boxed one only hints at
// how much of it is needed.
SPtr<MbSolid> CIfcMbSolidImporter::clip(const MbSolid& solid, const IfcHalfSpaceSolid& halfSpace,
                                        bool keepsHalfSpace) const
{
    const SPtr<MbSurface> surface = CIfcSurfaceImporter(m_factors).import(required(halfSpace, halfSpace.m_BaseSurface));
    if (!surface)
        IFC_IMPORT_THROW(halfSpace, L"Only planes can bound a half space");
    const bool isBehind = required(halfSpace, halfSpace.m_AgreementFlag);
    return cutBody(solid, *surface, isBehind == keepsHalfSpace ? -1 : 1);
}

// As much of the half space as the solid can reach: the prism over the polygon, which has no ends, as long as the
// solid and cut by the plane. Null when none of it reaches there.
SPtr<MbSolid> CIfcMbSolidImporter::makeBoundedHalfSpace(const MbSolid& solid,
                                                        const IfcPolygonalBoundedHalfSpace& halfSpace) const
{
    MbPlacement3D position = convertAxis2Placement3D(required(halfSpace, halfSpace.m_Position), m_factors);
    const SPtr<MbContour> boundary =
        CIfcContourImporter::convert(required(halfSpace, halfSpace.m_PolygonalBoundary), m_factors);
    MbCube cube;
    solid.CalculateLocalGabarit(position.GetMatrixInto(), cube);
    const double margin = 1 + 0.2 * cube.GetLengthZ();
    const SPtr<MbSolid> prism =
        ExtrusionSolid({position, boundary}, position.GetAxisZ(), {cube.pmax.z + margin, margin - cube.pmin.z});
    if (!prism)
        IFC_IMPORT_THROW(halfSpace, L"The boundary of the half space has no area");
    return clip(*prism, halfSpace, true);
}

} // namespace aec::ifc
