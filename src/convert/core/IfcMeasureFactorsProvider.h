#pragma once

#include "ifc2x3/IfcPPAttributes.h"

#include <cmath>

struct IfcAreaMeasure;
struct IfcLengthMeasure;
struct IfcPlaneAngleMeasure;
struct IfcVolumeMeasure;

namespace aec::ifc {

// Turns the measures of a file into those of the model: millimetres and radians. A measure that is unset is a broken
// invariant.
class CIfcMeasureFactorsProvider
{
public:
    // Radians and millimetres in one unit of the file. Areas and volumes are powers of the length until they are set.
    void setFactors(double angle, double length);
    // Square and cubic millimetres.
    void setAreaAndVolumeFactors(double area, double volume);
    double getAngleFactor() const { return m_angle; }

    // Fails beyond a million million metres, where numbers no longer tell millimetres apart: a body of that size makes
    // booleans endless and, since all that is imported comes to the origin together, carries the others away.
    double toMillimetres(double value) const
    {
        const double length = value * m_length;
        if (!(std::abs(length) < 1e15))
            failOutOfRange();
        return length;
    }

    double getAngle(const IfcPPOptional<IfcPlaneAngleMeasure>& angle) const;
    double getLength(const IfcPPOptional<IfcLengthMeasure>& measure) const;
    double getArea(const IfcPPOptional<IfcAreaMeasure>& measure) const;
    double getVolume(const IfcPPOptional<IfcVolumeMeasure>& measure) const;

private:
    [[noreturn]] static void failOutOfRange();

    double m_angle = 1;
    double m_length = 1;
    double m_area = 1;
    double m_volume = 1;
};

} // namespace aec::ifc
