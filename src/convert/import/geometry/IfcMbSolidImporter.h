#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

class MbSolid;

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// The bodies of a file as solids, in mm, in the coordinates of the representation they stand in. What gives no body
// throws an IfcImportException that names the entity; the answer is never null.
class CIfcMbSolidImporter
{
public:
    // When a boolean operation fails, the log says so and the first operand is the answer; or the operation throws.
    explicit CIfcMbSolidImporter(const CIfcMeasureFactorsProvider& factors, bool keepFirstOperandOnFailure = true)
        : m_factors(factors), m_keepFirstOperandOnFailure(keepFirstOperandOnFailure)
    {}

    // Solid models, boolean results, CSG primitives and surface models are bodies. Bounding boxes aren't, but can be
    // converted as well.
    static bool isBody(const IfcRepresentationItem& item);
    static bool hasBody(const IfcRepresentation& representation);
    SPtr<MbSolid> convert(const IfcRepresentationItem& item) const;

private:
    SPtr<MbSolid> convertItem(const IfcRepresentationItem& item) const;
    SPtr<MbSolid> convertExtrusion(const IfcExtrudedAreaSolid& solid) const;
    SPtr<MbSolid> convertRevolution(const IfcRevolvedAreaSolid& solid) const;
    SPtr<MbSolid> convertPrimitive(const IfcCsgPrimitive3D& primitive) const;

    SPtr<MbSolid> convertSweptDisk(const IfcSweptDiskSolid& solid) const;

    // In IfcMbSolidImporterBooleans.cpp.
    SPtr<MbSolid> convertBooleanResult(const IfcBooleanResult& last) const;
    SPtr<MbSolid> combineWithHalfSpace(const MbSolid& solid, const IfcBooleanResult& result) const;
    SPtr<MbSolid> clip(const MbSolid& solid, const IfcHalfSpaceSolid& halfSpace, bool keepsHalfSpace) const;
    SPtr<MbSolid> makeBoundedHalfSpace(const MbSolid& solid, const IfcPolygonalBoundedHalfSpace& halfSpace) const;

    const CIfcMeasureFactorsProvider& m_factors;
    const bool m_keepFirstOperandOnFailure;
};

} // namespace aec::ifc
