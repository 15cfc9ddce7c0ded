/*
 * Gives spatial lines, text blocks, plan areas and section profile pieces the operations that need
 * geometry, such as placing, moving and projecting. Curves and regions are held through pointers
 * to const, so a move builds a changed object and swaps the pointer instead of altering what a
 * copy may share. A text block has no stored corners: they follow from its placement, width and
 * height.
 */
#include "model/annotation/DrawnShapes.h"

#include "aecmath/Curves3D.h"
#include "aecmath/Rotation.h"
#include "base/Assertion.h"
#include "kernel/Line.h"
#include "model/elements/AltitudeGetter.h"

namespace aec::drawing {

using aecmath::MetricPrecise;

SPtr<MbCurve3D> CLine3D::getAbsoluteCurve(const IObjectProvider& provider) const
{
    AEC_ASSERT(m_curve != nullptr);
    return aecmath::makeOffset(*m_curve, {0, 0, CAltitudeGetter(provider).getAbsoluteBaseElevation(*this)});
}

SPtr<MbCurve> CLine3D::getPlanCurve() const
{
    AEC_ASSERT(m_curve != nullptr);
    if (SPtr<MbCurve> projection = m_curve->GetProjection(MbPlacement3D()))
        return projection;
    // Without a projection the line is taken as vertical, so one end is enough to give its point
    // in plan.
    const MbCartPoint3D foot = m_curve->GetLimitPoint(1);
    return new MbLineSegment({foot.x, foot.y}, {foot.x, foot.y});
}

bool CLine3D::isDegenerate() const
{
    return !m_curve || MetricPrecise(m_curve->GetMetricLength()) < aecmath::Constants::MINIMAL_LENGTH;
}

void CLine3D::move(const MbVector3D& by)
{
    if (m_curve)
        m_curve = aecmath::makeOffset(*m_curve, by);
}

void CTextShape::setRectangle(const aecmath::CRectangle& rectangle)
{
    const MbDirection along(rectangle.getAngle());
    // The y axis is x turned a quarter to the left: for along (0, 1) it is (-1, 0). The height
    // comes from the old placement, which this call replaces.
    const MbVector3D x(along.x, along.y, 0), y(-along.y, along.x, 0);
    setPlacement({x, y, {rectangle.getPosition().x, rectangle.getPosition().y, getPlacementZ()}});
    m_width = rectangle.getWidth();
    m_height = rectangle.getHeight();
}

std::array<MbCartPoint, 4> CTextShape::getOutline() const
{
    const MbMatrix matrix = aecmath::toMatrix2D(getPlacement().GetMatrixFrom());
    return {MbCartPoint() * matrix, MbCartPoint(m_width, 0) * matrix, MbCartPoint(m_width, m_height) * matrix,
            MbCartPoint(0, m_height) * matrix};
}

bool CTextShape::isDegenerate() const
{
    return MetricPrecise(m_width) < 1 || MetricPrecise(m_height) < 1;
}

void CRegionShape::setRegion(const SPtr<const MbPlaneItem>& region)
{
    m_region = region ? region->Duplicate() : nullptr;
}

void CRegionShape::move(const MbVector& by)
{
    if (!m_region)
        return;
    const SPtr<MbPlaneItem> moved = m_region->Duplicate();
    moved->Move(by);
    m_region = moved;
}

void CSectionProfileShape::setKindFromCode(std::uint32_t code)
{
    // The subtraction is unsigned, so a code below 53 would wrap round to a huge kind.
    AEC_ASSERT(code == 53 || code == 54);
    m_kind = code - 53;
}

int CSectionProfileShape::getKindGroup() const
{
    AEC_ASSERT(m_kind <= c_noKind);
    return m_kind == c_noKind ? 0 : 1;
}

bool CSectionProfileShape::isSameType(const IModelObject& other) const
{
    const auto* shape = shapeCast<CSectionProfileShape>(&other);
    return shape && m_kind == shape->m_kind;
}

} // namespace aec::drawing
