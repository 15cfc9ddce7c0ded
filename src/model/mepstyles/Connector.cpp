/*
 * Works out the size of a port: the nominal diameter of a pipe and the section of a duct. Pipe
 * ports are compared by nominal diameter, which for a threaded joint comes from the table of
 * thread sizes.
 */
#include "model/mepstyles/Connector.h"

#include "aecmath/Contours.h"

namespace aec {

std::optional<double> threadSizeToDiameter(eThreadSize size)
{
    static constexpr double diameters[] = {8, 10, 15, 20, 25, 32, 40, 50, 65, 80, 90, 100, 125, 150};
    const auto index = static_cast<std::size_t>(size);
    // The enum can hold any number: 3 gives 20 mm, 14 is past the table and gives nothing.
    return index < std::size(diameters) ? std::optional(diameters[index]) : std::nullopt;
}

std::optional<double> PipePortParameters::getNominalDiameter() const
{
    // The joint type decides which field counts, so without one even a given oDiameter is not
    // used.
    if (!oConnectorType)
        return std::nullopt;
    if (*oConnectorType == eConnectorType::Threaded)
        return oThreadSize ? threadSizeToDiameter(*oThreadSize) : std::nullopt;
    return oDiameter ? std::optional<double>(*oDiameter) : std::nullopt;
}

bool operator==(const PipePortParameters& a, const PipePortParameters& b)
{
    // An oDiameter of 20 or 25 makes no difference between threaded ports.
    return aecmath::isEqual(a.getNominalDiameter(), b.getNominalDiameter()) && a.oConnectorType == b.oConnectorType &&
           a.oFlowDirection == b.oFlowDirection && a.systemType == b.systemType;
}

MbRect getSectionRect(const ChannelGeometry& geometry)
{
    const auto rect = [](double width, double height) {
        // Sides of 200 and 100 give -100, -50, 100, 50.
        return MbRect(-width / 2, -height / 2, width / 2, height / 2);
    };
    if (const auto* round = std::get_if<Diameter>(&geometry))
        return rect(round->diameter, round->diameter);
    if (const auto* sides = std::get_if<RectSides>(&geometry))
        return rect(sides->width, sides->height);
    return {};
}

SPtr<MbContour> createSectionContour(const ChannelGeometry& geometry)
{
    if (const auto* round = std::get_if<Diameter>(&geometry))
        return aecmath::createCircleContour(round->diameter);
    return isRectSides(geometry) ? aecmath::createRectContour(getSectionRect(geometry)) : nullptr;
}

} // namespace aec
