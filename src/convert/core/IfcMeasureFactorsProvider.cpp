/*
 * Keeps the factors from the units of a file to those of the model and applies them to single
 * measures. Reading a file calls for the factors to be set first; until then all are 1.
 */
#include "convert/core/IfcMeasureFactorsProvider.h"

#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "ifc2x3/Types.h"

namespace aec::ifc {

// Overwrites the area and volume factors, so units of their own must be set after this call. For
// metres, 1000 gives 1e6 and 1e9.
void CIfcMeasureFactorsProvider::setFactors(double angle, double length)
{
    m_angle = angle;
    m_length = length;
    setAreaAndVolumeFactors(length * length, length * length * length);
}

void CIfcMeasureFactorsProvider::setAreaAndVolumeFactors(double area, double volume)
{
    m_area = area;
    m_volume = volume;
}

void CIfcMeasureFactorsProvider::failOutOfRange()
{
    AEC_THROW(IfcImportException, L"A length or coordinate is out of range");
}

double CIfcMeasureFactorsProvider::getAngle(const IfcPPOptional<IfcPlaneAngleMeasure>& angle) const
{
    AEC_ASSERT(angle != nullptr);
    return angle->getValue(m_angle);
}

double CIfcMeasureFactorsProvider::getLength(const IfcPPOptional<IfcLengthMeasure>& measure) const
{
    AEC_ASSERT(measure != nullptr);
    // Lengths share the range check with coordinates; areas and volumes have none.
    return toMillimetres(measure->m_value);
}

double CIfcMeasureFactorsProvider::getArea(const IfcPPOptional<IfcAreaMeasure>& measure) const
{
    AEC_ASSERT(measure != nullptr);
    return measure->getValue(m_area);
}

double CIfcMeasureFactorsProvider::getVolume(const IfcPPOptional<IfcVolumeMeasure>& measure) const
{
    AEC_ASSERT(measure != nullptr);
    return measure->getValue(m_volume);
}

} // namespace aec::ifc
