#pragma once

#include "aecmath/Precise.h"
#include "kernel/RefItem.h"
#include "model/mepstyles/SystemType.h"

#include <optional>
#include <variant>

class MbContour;

// Where pipes, ducts and cables join an MEP object. Lengths are in mm.
namespace aec {

enum class eFlowDirection : std::uint32_t
{
    SourceAndSink = 0,
    Sink = 1,   // into the object
    Source = 2, // out of it
    DeterminedByInstance = 3
};

enum class eConnectorType : std::uint32_t
{
    Welded = 0,
    Flanged = 1,
    Compression = 2,
    Socket = 3,
    Threaded = 4,
    Glued = 5,
    Soldered = 6,
    Pressed = 7,
    Grooved = 8,
    Other = 9
};

enum class eAirConnectorType : std::uint32_t
{
    Drawband = 0,
    SlipOn = 1,
    DriveSlip = 2,
    Welded = 3,
    Flanged = 4,
    Other = 5
};

// 14 sizes from 1/4" to 6".
enum class eThreadSize : std::uint32_t
{
};

std::optional<double> threadSizeToDiameter(eThreadSize size); // nothing for a number that is no size

struct PipePortParameters
{
    std::optional<eConnectorType> oConnectorType;
    std::optional<std::uint32_t> oDiameter;   // counts unless the joint is threaded
    std::optional<eThreadSize> oThreadSize{}; // counts when it is
    std::optional<eFlowDirection> oFlowDirection;
    eSystemType systemType = eSystemType::None;

    constexpr PipePortParameters() = default;
    constexpr PipePortParameters(eConnectorType type, std::uint32_t diameter, std::optional<eThreadSize> threadSize,
                                 eFlowDirection direction, eSystemType system)
        : oConnectorType(type),
          oDiameter(diameter),
          oThreadSize(threadSize),
          oFlowDirection(direction),
          systemType(system)
    {}

    std::optional<double> getNominalDiameter() const;

    friend bool operator==(const PipePortParameters& a, const PipePortParameters& b);
};

struct Diameter
{
    double diameter = 0;

    friend constexpr bool operator==(const Diameter& a, const Diameter& b)
    {
        return aecmath::MetricPrecise::equal(a.diameter, b.diameter);
    }
};

struct RectSides
{
    double width = 0;
    double height = 0;

    friend constexpr bool operator==(const RectSides& a, const RectSides& b)
    {
        return aecmath::MetricPrecise::equal(a.width, b.width) && aecmath::MetricPrecise::equal(a.height, b.height);
    }
};

using ChannelGeometry = std::variant<std::monostate, Diameter, RectSides>;

struct AirPortParameters
{
    std::optional<eAirConnectorType> oConnectorType;
    ChannelGeometry channelGeometry;
    std::optional<eFlowDirection> oFlowDirection;
    eSystemType systemType = eSystemType::None;

    constexpr AirPortParameters() = default;
    constexpr AirPortParameters(eAirConnectorType type, double diameter, eFlowDirection direction, eSystemType system)
        : oConnectorType(type), channelGeometry(Diameter{diameter}), oFlowDirection(direction), systemType(system)
    {}
    constexpr AirPortParameters(eAirConnectorType type, double width, double height, eFlowDirection direction,
                                eSystemType system)
        : oConnectorType(type), channelGeometry(RectSides{width, height}), oFlowDirection(direction), systemType(system)
    {}

    friend bool operator==(const AirPortParameters&, const AirPortParameters&) = default;
};

inline constexpr bool isDiameter(const ChannelGeometry& geometry)
{
    return std::holds_alternative<Diameter>(geometry);
}
inline constexpr bool isRectSides(const ChannelGeometry& geometry)
{
    return std::holds_alternative<RectSides>(geometry);
}

constexpr AirPortParameters getDefaultRoundAirPortParameters()
{
    return {eAirConnectorType::SlipOn, 100, eFlowDirection::SourceAndSink, eSystemType::None};
}
constexpr AirPortParameters getDefaultRectAirPortParameters()
{
    return {eAirConnectorType::Flanged, 100, 100, eFlowDirection::SourceAndSink, eSystemType::None};
}

// The section of a duct in the XY plane of its port, about the origin, with the width along X. Empty, or null, for a
// port without section.
MbRect getSectionRect(const ChannelGeometry& geometry);
SPtr<MbContour> createSectionContour(const ChannelGeometry& geometry);

struct ElectricalPortParameters
{
    std::optional<eFlowDirection> oFlowDirection = eFlowDirection::SourceAndSink;
    eSystemType systemType = eSystemType::None;

    friend constexpr bool operator==(const ElectricalPortParameters&, const ElectricalPortParameters&) = default;
};

using PortParameters = std::variant<PipePortParameters, AirPortParameters, ElectricalPortParameters>;

// One port of an object, in the coordinates of the object or of its style. The Z axis points out of the object, along
// the pipe that joins it.
struct Connector
{
    MbPlacement3D placement{};
    PortParameters portParameters{};
    bool hasPlace = true; // false for a port that a file puts nowhere: the placement is where one may look for it

    friend bool operator==(const Connector&, const Connector&) = default;
};

} // namespace aec
