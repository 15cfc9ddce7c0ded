/*
 * Holds a baseline, its curve and a matrix, and hands the curve out moved by that matrix. A new
 * baseline clears the curve, so setCurve3D has to follow setRebarBaselineData.
 */
#include "model/reinforcement/Curve3DBasedShape.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"

namespace aec::drawing {

void CCurve3DBasedShape::setRebarBaselineData(Baseline baselineData, const MbMatrix3D& matrix)
{
    AEC_ASSERT(!baselineData || baselineData->empty() || !baselineData->back().isDegenerate());
    m_spCurve3D = nullptr;
    m_rebarBaselineData = std::move(baselineData);
    m_matrix = matrix;
}

SPtr<const MbCurve3D> CCurve3DBasedShape::getCurve3D() const
{
    return placed(m_spCurve3D);
}

SPtr<const MbCurve3D> CCurve3DBasedShape::placed(const SPtr<const MbCurve3D>& curve) const
{
    // An identity matrix gives back the stored curve itself. Otherwise a duplicate is moved, so
    // that the stored one, which copies share, stays in its own coordinates.
    if (!curve || m_matrix.IsSingle())
        return curve;
    const SPtr<MbCurve3D> copy = curve->Duplicate();
    copy->Transform(m_matrix);
    return copy;
}

bool CCurve3DBasedShape::isEqualData(const IModelObject& other) const
{
    const auto* shape = shapeCast<CCurve3DBasedShape>(&other);
    // The stored curve takes no part, so a shape without one can equal a shape that has it.
    return shape && m_rebarBaselineData == shape->m_rebarBaselineData && aecmath::isEqual(m_matrix, shape->m_matrix) &&
           CLevelBasedShape::isEqualData(other);
}

bool CCurve3DBasedShape::isEqualIds(const IModelObject& other) const
{
    return shapeCast<CCurve3DBasedShape>(&other) && CLevelBasedShape::isEqualIds(other);
}

void CCurve3DBasedShape::copyDataTo(CCurve3DBasedShape& target) const
{
    CLevelBasedShape::copyDataTo(target);
    target.m_rebarBaselineData = m_rebarBaselineData;
    target.m_spCurve3D = m_spCurve3D;
    target.m_matrix = m_matrix;
}

} // namespace aec::drawing
