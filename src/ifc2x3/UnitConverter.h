#pragma once

class IfcPPModel;

// The units of a file. One that names no unit of a kind counts as written in metres, powers of its length unit, or
// radians.
class UnitConverter
{
public:
    // From the IfcUnitAssignment of the model's project.
    void readUnits(const IfcPPModel& model);

    // Metres in one length unit of the file: 0.001 for millimetres.
    double getLengthInMeterFactor() const { return m_length; }
    // Square and cubic metres in one unit of area or volume. Many files in millimetres have volumes in cubic metres.
    double getAreaInSquareMeterFactor() const { return m_area; }
    double getVolumeInCubicMeterFactor() const { return m_volume; }
    // Radians in one plane angle unit of the file.
    double getAngleInRadianFactor() const { return m_angle; }

private:
    double m_length = 1;
    double m_area = 1;
    double m_volume = 1;
    double m_angle = 1;
};
