/*
 * Derives axes, plan projection, swept section and section box of a beam from its space curve, and
 * compares and copies beams. The curve's heights count from the foot of the beam: getSweptSection
 * lifts them to the level, the absolute getters to the model. The geometry getters dereference the
 * curve, so setBaseline3D has to come before them.
 */
#include "model/elements/Beam.h"

#include "aecmath/Curves3D.h"
#include "kernel/Line.h"
#include "model/elements/AltitudeGetter.h"

namespace aec::drawing {

bool isVerticalLine(const MbCurve3D& curve)
{
    // The tangent at one end speaks for the whole curve only if it is straight. Upward and
    // downward lines both count.
    return curve.IsStraight() && curve.GetLimitTangent(1).Colinear(MbVector3D::zAxis);
}

SPtr<MbCurve> getPlanProjection(const MbCurve3D& curve)
{
    if (!isVerticalLine(curve))
        return curve.GetProjection(MbPlacement3D());
    const MbCartPoint3D start = curve.GetLimitPoint(1);
    // A column from (100, 200, 0) to (100, 200, 3000) becomes a segment that starts and ends at
    // (100, 200).
    return new MbLineSegment({start.x, start.y}, {start.x, start.y});
}

SPtr<MbCurve> CBeam::getBaseline2D() const
{
    return getPlanProjection(*m_baseline);
}

SPtr<MbCurve3D> CBeam::getAbsoluteBaseline3D(const IObjectProvider& provider) const
{
    return aecmath::makeOffset(*m_baseline, {0, 0, CAltitudeGetter(provider).getAbsoluteBaseElevation(*this)});
}

SPtr<MbCurve3D> CBeam::getCentreAxis() const
{
    // The shift leads from the beam's own anchor to anchor 1, the centred one. getMassCentreAxis
    // does the same with anchor 9.
    return makeShiftedAxis(getSectionAnchorShift(*getSectionProfile(), getSectionAnchor(), 1), *m_baseline,
                           getSectionPlacement());
}

SPtr<MbCurve3D> CBeam::getAbsoluteCentreAxis(const IObjectProvider& provider) const
{
    return aecmath::makeOffset(*getCentreAxis(), {0, 0, CAltitudeGetter(provider).getAbsoluteBaseElevation(*this)});
}

SPtr<MbCurve3D> CBeam::getMassCentreAxis() const
{
    return makeShiftedAxis(getSectionAnchorShift(*getSectionProfile(), getSectionAnchor(), 9), *m_baseline,
                           getSectionPlacement());
}

SweptSection CBeam::getSweptSection() const
{
    SweptSection swept{
        getSectionProfile(),
        aecmath::calculateShapeSectionProfilePlacement(*m_baseline, m_baseline->GetTMin(), getSectionPlacement()),
        m_baseline};
    swept.move({0, 0, getPlacementZ() + getElevationOffset()});
    return swept;
}

MbRect CBeam::getSectionRect() const
{
    const PlacedSection section = getPlacedSection();
    MbRect rect;
    // Holes lie inside the outer contour and can't widen the box. Each contour is measured as
    // placed, so a turned section gets the box of its turned shape.
    for (const SPtr<const MbRegion>& region : section.regions)
        region->GetOutContour()->AddYourGabaritMtr(rect, section.placement.GetMatrixFrom());
    return rect;
}

void CBeam::removeConnection(const MbCartPoint3D& point, std::uint32_t id)
{
    // Point and id must both match: a beam that is joined to another at two points keeps the other
    // connection.
    std::erase(m_connections, BeamConnection{point, id});
}

bool CBeam::isReinforcementSupported() const
{
    // Without a style source the profile isn't looked at and the answer is yes.
    return !getStyleSource() || getSectionProfile()->getProfileType() == eSectionProfileType::Rectangle;
}

bool CBeam::isDegenerate() const
{
    return !m_baseline || aecmath::MetricPrecise(m_baseline->GetMetricLength()) < 1.0;
}

AttributeSet CBeam::getConditionalAttributesB() const
{
    // A closed curve has no ends to cut.
    if (m_baseline && m_baseline->IsClosed())
        return {eAttribute::BeamFirstEndKind, eAttribute::BeamSecondEndKind};
    return {};
}

void CBeam::setElevationOffset(double offset)
{
    // The rise must be taken before the base class stores the new offset, or it would be 0. The
    // connections are in model coordinates: going from 100 to 250 moves a point at 3100 to 3250.
    const double rise = offset - getElevationOffset();
    CShapeClass::setElevationOffset(offset);
    for (BeamConnection& connection : m_connections)
        connection.point.z += rise;
}

bool CBeam::isSameType(const IModelObject& other) const
{
    return CShapeClass::isSameType(other) && hasSameValues(other, {eAttribute::BeamStyleId, eAttribute::BeamMaterial,
                                                                   eAttribute::BeamReinforcementStyleId});
}

bool CBeam::isEqualData(const IModelObject& other) const
{
    const auto* beam = shapeCast<CBeam>(&other);
    // Connections are compared in order and by their points alone; their ids are left to
    // isEqualIds.
    return beam && CShapeClass::isEqualData(other) &&
           hasSameValues(other, {eAttribute::BeamAngle, eAttribute::BeamFirstEndKind, eAttribute::BeamSecondEndKind}) &&
           aecmath::areEqualCurves(m_baseline.get(), beam->m_baseline.get()) &&
           std::equal(
               m_connections.begin(), m_connections.end(), beam->m_connections.begin(), beam->m_connections.end(),
               [](const BeamConnection& a, const BeamConnection& b) { return aecmath::isEqual(a.point, b.point); });
}

bool CBeam::isEqualIds(const IModelObject& other) const
{
    const auto* beam = shapeCast<CBeam>(&other);
    return beam && m_connections == beam->m_connections && CShapeClass::isEqualIds(other);
}

void CBeam::copyDataTo(CBeam& target) const
{
    CShapeClass::copyDataTo(target);
    // Both beams now point to one curve. A later setBaseline3D replaces the pointer of one beam
    // and leaves the other's alone.
    target.m_baseline = m_baseline;
}

} // namespace aec::drawing
