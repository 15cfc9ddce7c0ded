#pragma once

#include "kernel/RefItem.h"

#include <memory>

class MbCurve3D;

namespace aec {

class CRebarBaselineData;
struct PlacedRebarBaseline;

// Bends bars. The provider outlives the rebars.
class IRebarGeometryProvider
{
public:
    virtual ~IRebarGeometryProvider() = default;

    // Never null and without degenerate segments. A circle lies in the XY plane of the result. The flag is true in all
    // calls of the library; a host that calls CRebarGeometrySource with false decides what that means.
    virtual PlacedRebarBaseline makeBaselineFromCurve(const MbCurve3D& curve, bool flag) const = 0;
    virtual PlacedRebarBaseline makeBaselineFromSegments(const CRebarBaselineData& segments, bool flag) const = 0;

    // The axis without and with its bends, in local coordinates: a contour. The second is null when the bar can't be
    // bent this way.
    virtual SPtr<MbCurve3D> makeCurve(const std::shared_ptr<const CRebarBaselineData>& baseline) const = 0;
    virtual SPtr<MbCurve3D> makeFilletCurve(const std::shared_ptr<const CRebarBaselineData>& baseline,
                                            double diameter) const = 0;
};

} // namespace aec
