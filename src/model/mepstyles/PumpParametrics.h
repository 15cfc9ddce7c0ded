#pragma once

#include "model/mepstyles/ParameterTypes.h"

namespace aec {

// A round body about its own axis, which runs along Y or stands upright, with two nipples. The frame of a lying pump
// and the base of a standing one raise it. Dimensions that have only a number are the host's own.
struct MepEquipment2PumpParametrics
{
    enum class ePumpOrientation : std::uint32_t
    {
        Horizontal = 0,
        Vertical = 1
    };
    enum class eNippleFace : std::uint32_t // where it points to
    {
        MinusX = 0,
        PlusZ = 1,
        PlusX = 2,
        MinusZ = 3,
        MinusY = 4,
        PlusY = 5
    };

    struct PumpNipple
    {
        Length dimension1 = 0;
        // Where on the body's section it begins, row by row from the upper left; 4 is the axis.
        std::uint32_t anchor = 4;
        eNippleFace face = eNippleFace::MinusX;
        Length axialOffset = 0;   // along the body, of a nipple at its side
        Length lateralLength = 0; // of a nipple at the side
        Length radialOffset = 0;  // from the axis, of a nipple at an end
        Length endLength = 0;     // of a nipple at an end

        bool operator==(const PumpNipple&) const = default;
    };
    struct Support
    {
        Length dimensions[4]{};
        Length height = 0;

        bool operator==(const Support&) const = default;
    };

    ePumpOrientation orientation = ePumpOrientation::Horizontal;
    std::uint32_t driveConnection = 0; // 1: direct drive, else a coupling
    Length bodyDiameter = 200;
    Length bodyLength = 100;
    PumpNipple nipple1{80, 4, eNippleFace::MinusY, 60, 140, 60, 95};
    PumpNipple nipple2{50, 1, eNippleFace::PlusZ, 50, 195, 125, 140};
    Support frameParams{{140, 550, 300, 540}, 300};
    std::uint32_t withoutFrame = 0;
    std::uint32_t hasBase = 1;
    Support baseParams{{100, 400, 1100, 0}, 200};
    PipePortParameters port1{eConnectorType::Flanged, 80, eThreadSize{3}, eFlowDirection::Sink, eSystemType::None};
    PipePortParameters port2{eConnectorType::Flanged, 50, eThreadSize{3}, eFlowDirection::Source, eSystemType::None};

    double getElevation() const; // of the body's axis, or of a standing body's middle
    MbPlacement3D getNipplePlacement(const PumpNipple& nipple) const; // at its end
    std::vector<Connector> getConnectors() const;
    bool operator==(const MepEquipment2PumpParametrics&) const = default;
};

struct MepEquipment2NonparametricPumpParametrics
{
    Guid geometryId = DefaultGeometryId;
    std::optional<Length> connectionSize{};

    bool operator==(const MepEquipment2NonparametricPumpParametrics&) const = default;
};

} // namespace aec
