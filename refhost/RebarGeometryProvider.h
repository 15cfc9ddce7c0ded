#pragma once

#include "hostapi/IRebarGeometryProvider.h"

namespace refhost {

// Leaves bars as they are given: with the bends of their curve, or those that the vertices of their segments ask for.
class RebarGeometryProvider final : public aec::IRebarGeometryProvider
{
public:
    aec::PlacedRebarBaseline makeBaselineFromCurve(const MbCurve3D& curve, bool) const override;
    aec::PlacedRebarBaseline makeBaselineFromSegments(const aec::CRebarBaselineData& segments, bool) const override;
    SPtr<MbCurve3D> makeCurve(const std::shared_ptr<const aec::CRebarBaselineData>& baseline) const override;
    SPtr<MbCurve3D> makeFilletCurve(const std::shared_ptr<const aec::CRebarBaselineData>& baseline,
                                    double diameter) const override;
};

} // namespace refhost
