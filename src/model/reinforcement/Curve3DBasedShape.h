#pragma once

#include "model/core/LevelBasedShape.h"
#include "model/reinforcement/RebarBaselineData.h"

namespace aec::drawing {

// An object whose geometry is a curve in space: a bar. Baseline and curve stand in coordinates of their own, from which
// the matrix leads into those of the level; the placement has no part in it. Copies share both.
class CCurve3DBasedShape : public CLevelBasedShape
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::Curve3DBasedShape;
    using Baseline = std::shared_ptr<const CRebarBaselineData>;

    const Baseline& getRebarBaselineData() const { return m_rebarBaselineData; } // may be null
    // Drops the curve. Fails, and changes nothing, when the last segment is degenerate.
    void setRebarBaselineData(Baseline baselineData, const MbMatrix3D& matrix);

    // The baseline as a contour, in the coordinates of the level or in its own; null until it is set.
    SPtr<const MbCurve3D> getCurve3D() const;
    const SPtr<const MbCurve3D>& getLocalCurve3D() const { return m_spCurve3D; }
    void setCurve3D(SPtr<const MbCurve3D> curve) { m_spCurve3D = std::move(curve); }

    MbMatrix3D getMatrix() const override { return m_matrix; }
    void setMatrix(const MbMatrix3D& matrix) { m_matrix = matrix; }

    bool isEqualData(const IModelObject& other) const override; // only with the very same baseline
    bool isEqualIds(const IModelObject& other) const override;
    void copyDataTo(CCurve3DBasedShape& target) const;

protected:
    using CLevelBasedShape::CLevelBasedShape;

    SPtr<const MbCurve3D> placed(const SPtr<const MbCurve3D>& curve) const;

private:
    Baseline m_rebarBaselineData;
    SPtr<const MbCurve3D> m_spCurve3D;
    MbMatrix3D m_matrix;
};

} // namespace aec::drawing
