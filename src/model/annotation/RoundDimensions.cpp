#include "model/annotation/RoundDimensions.h"

#include "aecmath/Rotation.h"
#include "base/Assertion.h"
#include "kernel/Line.h"

namespace aec::drawing {

using aecmath::fromPlacement;
using aecmath::toPlacement;

std::optional<MbCartPoint> CRadialDimension::getCenter() const
{
    return fromPlacement(m_oCenter, getPlacement());
}

void CRadialDimension::setCenter(const MbCartPoint& centre)
{
    m_oCenter = toPlacement(centre, getPlacement());
}

void CRadialDimension::setRadiusVector(const MbVector& vector)
{
    m_radiusVector = vector;
    updateText();
}

MbCartPoint CRadialDimension::fromCentre(const MbVector& vector) const
{
    AEC_ASSERT(m_oCenter);
    return fromPlacement(*m_oCenter + vector, getPlacement());
}

MbCartPoint CRadialDimension::getArrowPoint() const
{
    return fromCentre(m_radiusVector);
}

MbCartPoint CRadialDimension::getLeaderEnd() const
{
    const bool hasLeader = !m_radiusVector.IsDegenerate() && !m_leaderDirection.IsDegenerate();
    return fromCentre(hasLeader ? m_radiusVector + m_leaderDirection * m_leaderLength : MbVector());
}

MbCartPoint CRadialDimension::getTextPosition() const
{
    AEC_ASSERT(m_oCenter);
    return fromPlacement(m_textPosition, getPlacement());
}

void CRadialDimension::setTextPosition(const MbCartPoint& point)
{
    m_textPosition = toPlacement(point, getPlacement());
}

void CRadialDimension::resetTextPosition()
{
    setTextPosition((getLeaderEnd() + getArrowPoint()) * 0.5);
}

bool CRadialDimension::isTextOnDimensionLine() const
{
    return MbLine(getLeaderEnd(), getArrowPoint()).IsPointOn(getTextPosition());
}

MbCube CRadialDimension::getGabarit() const
{
    MbRect rect;
    if (m_oCenter)
        (rect |= *getCenter()) |= getArrowPoint();
    return aecmath::toFlatBox(rect, getPlacementZ());
}

std::wstring CRadialDimension::getMeasuredText() const
{
    return L"R" + formatLength(getRadius());
}

bool CRadialDimension::isDegenerate() const
{
    return m_oCenter && (m_radiusVector.IsDegenerate() || m_leaderDirection.IsDegenerate());
}

std::optional<MbCartPoint> CDiametralDimension::getCenter() const
{
    return fromPlacement(m_oCenter, getPlacement());
}

void CDiametralDimension::setCenter(const MbCartPoint& centre)
{
    m_oCenter = toPlacement(centre, getPlacement());
}

MbVector CDiametralDimension::getRadiusVector(std::size_t index) const
{
    AEC_ASSERT(index == 0 || index == 1);
    const MbVector vector = m_radiusVector * aecmath::toMatrix2D(getPlacement().GetMatrixFrom());
    return index == 1 ? -vector : vector;
}

void CDiametralDimension::setRadiusVector(std::size_t index, const MbVector& vector)
{
    m_radiusVector = index == 1 ? -vector : vector;
    updateText();
}

MbCartPoint CDiametralDimension::getEndPoint(std::size_t index) const
{
    AEC_ASSERT(m_oCenter);
    return *getCenter() + getRadiusVector(index);
}

MbCartPoint CDiametralDimension::getTextPosition() const
{
    AEC_ASSERT(m_oCenter);
    return fromPlacement(m_textPosition, getPlacement());
}

void CDiametralDimension::setTextPosition(const MbCartPoint& point)
{
    m_textPosition = toPlacement(point, getPlacement());
}

void CDiametralDimension::resetTextPosition()
{
    AEC_ASSERT(m_oCenter);
    m_textPosition = *m_oCenter;
}

bool CDiametralDimension::isTextOnDimensionLine() const
{
    return MbLine(getEndPoint(0), getEndPoint(1)).IsPointOn(getTextPosition());
}

MbCube CDiametralDimension::getGabarit() const
{
    MbRect rect;
    if (m_oCenter)
        ((rect |= getEndPoint(0)) |= getEndPoint(1)) |= getTextPosition();
    return aecmath::toFlatBox(rect, getPlacementZ());
}

std::wstring CDiametralDimension::getMeasuredText() const
{
    return L"\u2300" + formatLength(2 * getRadius());
}

bool CDiametralDimension::isDegenerate() const
{
    return m_oCenter && m_radiusVector.IsDegenerate();
}

} // namespace aec::drawing
