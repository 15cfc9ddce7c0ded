#include "model/activities/SymbolicGeometryAlgo.h"

#include "aecmath/Curves3D.h"
#include "hostapi/IShapeGeometrySource.h"

namespace aec {

SymbolCurves getBeamAxisCurves(std::uint32_t id, const IShapeGeometrySource& source)
{
    const IBeamSymbolicGeometry* beam = source.getBeamSymbolicGeometry(id);
    return beam ? beam->getAxisGeometry() : SymbolCurves();
}

SymbolCurves getBeamSectionCurvesAt(std::uint32_t id, const IShapeGeometrySource& source, double t)
{
    const IBeamSymbolicGeometry* beam = source.getBeamSymbolicGeometry(id);
    if (!beam)
        return {};
    std::vector<SPtr<const MbCurve>> section;
    MbPlacement3D placement;
    beam->getSectionAt(t, section, placement);
    return aecmath::make3D(section, placement);
}

bool isAxisAlongNormal(const SymbolCurves& axis, const MbPlacement3D& placement)
{
    return !axis.empty() && axis.front()->IsA() == st_LineSegment3D &&
           axis.front()->GetLimitTangent(1).Colinear(placement.Normal());
}

} // namespace aec
