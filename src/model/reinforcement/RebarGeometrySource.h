#pragma once

#include "model/reinforcement/RebarBaselineData.h"

namespace aec {

class IRebarGeometryProvider;

namespace drawing {
class CCurve3DBasedShape;
class CRebar;
class CReinforcementUnitItem;
} // namespace drawing

// Raw geometry of a bar, a curve or segments, that the host turns into the bar's own. The curve is only needed until
// then. A bar and an item must have their style before, since the bends depend on the diameter.
class CRebarGeometrySource
{
public:
    CRebarGeometrySource(const IRebarGeometryProvider& provider, SPtr<const MbCurve3D> curve)
        : m_provider(provider), m_curve(std::move(curve))
    {}
    CRebarGeometrySource(const IRebarGeometryProvider& provider, CRebarBaselineData segments,
                         const MbMatrix3D& matrix = {})
        : m_provider(provider), m_segments(std::move(segments)), m_matrix(matrix)
    {}

    // The flag goes to the host's provider as it is.
    PlacedRebarBaseline getPlacedBaseline(bool flag = true) const;

    void applyTo(drawing::CRebar& rebar, bool flag = true) const;
    void applyBaselineTo(drawing::CCurve3DBasedShape& shape, bool flag = true) const; // without bends
    void applyToUnitItem(drawing::CReinforcementUnitItem& item) const;

private:
    const IRebarGeometryProvider& m_provider;
    CRebarBaselineData m_segments;
    SPtr<const MbCurve3D> m_curve; // when there is one, it counts instead of the segments
    MbMatrix3D m_matrix;           // after that of the host
};

} // namespace aec
