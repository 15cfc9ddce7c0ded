#include "model/mepstyles/PipeComponentParametrics.h"

namespace aec {

Placements PipeComponentReducerParametrics::getConnectorPlacements() const
{
    const double length = inletLength + transitionLength + outletLength;
    const double rise = isEccentric ? (inletDiameter - outletDiameter) / 2 : 0;
    return {{MbCartPoint3D(), -MbVector3D::xAxis}, {{length, 0, rise}, MbVector3D::xAxis}};
}

Placements PipeComponentCrossingParametrics::getConnectorPlacements() const
{
    // Each side of the step takes two bends of 45 degrees, whose radius is one and a half diameters, and what the slope
    // between them needs for the height.
    const double step =
        isStraight ? 0 : 1.5 * diameter / std::tan(3 * std::numbers::pi / 8) + height / std::tan(std::numbers::pi / 4);
    const double inlet = inletLength + step + (length - 2 * step - inletLength - outletLength) / 2;
    return placeInRun(inlet, length - inlet);
}

} // namespace aec
